"""A SQL Server that knows nobody, one that never answers ("silent"), or one that answers every statement with 1 ("answers"). That one
ends the connection once for each text with the word Gone, falls silent at Silent and ends itself at Away. After a text with Stored,
or Unstored, the commit is done, or isn't, and never answered; with Unheard the next login isn't, either. Prints its port."""
import socket
import struct
import sys


def answer(connection, body):
    connection.sendall(struct.pack(">BBHHBB", 4, 1, 8 + len(body), 0, 1, 0) + body)


def counted(text):
    return struct.pack("B", len(text)) + text.encode("utf-16le")


def refuse(connection, number, text):
    error = struct.pack("<IBBH", number, 1, 14, len(text)) + text.encode("utf-16le") + counted("SALES01") + struct.pack("<BI", 0, 1)
    answer(connection, b"\xaa" + struct.pack("<H", len(error)) + error + b"\xfd" + struct.pack("<HHQ", 2, 0, 0))


done = b"\xfd" + struct.pack("<HHQ", 0x10, 0, 1)
one = b"\x81" + struct.pack("<HIHB", 1, 0, 0, 0x38) + counted("Value") + b"\xd1" + struct.pack("<i", 1) + done
listener = socket.create_server(("127.0.0.1", 0))
print(listener.getsockname()[1], flush=True)
held, gone, work = [], set(), ""
while True:
    connection, _ = listener.accept()
    if "Unheard" in work and "COMMIT" in work:
        work = "Stored"
        connection.close()
        continue
    held.append(connection)
    if "silent" in sys.argv:
        continue
    while header := connection.recv(8):
        kind, _, length = struct.unpack(">BBH", header[:4])
        text = connection.recv(length - 8, socket.MSG_WAITALL).decode("utf-16le", "replace")
        if kind == 2:  # an older protocol, after a login that nobody heard
            connection.close()
            break
        if kind == 0x12:  # what it speaks: version 16, no encryption
            answer(connection, struct.pack(">BHHBHHB", 0, 11, 6, 1, 17, 1, 0xFF) + bytes([16, 0, 0, 0, 0, 0, 2]))
        elif "answers" not in sys.argv:
            refuse(connection, 18456, "Login failed for user 'jdoe'.")
        elif kind == 0x10:
            known = b"\x01\x74\x00\x00\x04" + counted("Microsoft SQL Server") + bytes([15, 0, 7, 208])
            latin = b"\xe3\x08\x00\x07\x05\x09\x04\xd0\x00\x34\x00"  # its character set
            answer(connection, latin + b"\xad" + struct.pack("<H", len(known)) + known + done)
        elif "Away" in text:
            sys.exit()
        elif "Silent" in text:
            break
        elif "Gone" in text and text not in gone:
            gone.add(text)
            connection.close()
            break
        elif "COMMIT" in text and "tored" in work:
            work += "COMMIT"
            connection.close()
            break
        elif "CFG_StoredWork" in text and "Stored" in work:
            refuse(connection, 2627, "Violation of PRIMARY KEY constraint.")
        else:
            work = text if "Shelf" in text else work
            answer(connection, one)
