"""A SQL Server that knows nobody ("refuses"), one that never answers ("silent"), or one that answers every statement with 1
("answers", or "old": of many years ago). That one ends the connection once for each text with the word Gone, or at the end of a
transaction after Unheard, or once it has answered Restart; it falls silent at Silent and ends itself at Away. Once is a record that
it gives only once. Prints its port."""
import socket
import struct
import sys


def answer(connection, body):
    connection.sendall(struct.pack(">BBHHBB", 4, 1, 8 + len(body), 0, 1, 0) + body)


def counted(text):
    return struct.pack("B", len(text)) + text.encode("utf-16le")


done = b"\xfd" + struct.pack("<HHQ", 0x10, 0, 1)


def row(value):
    return b"\x81" + struct.pack("<HIHB", 1, 0, 0, 0x38) + counted("Value") + b"\xd1" + struct.pack("<i", value) + done


listener = socket.create_server(("127.0.0.1", 0))
print(listener.getsockname()[1], flush=True)
held, gone, unheard, given = [], set(), False, False
while True:
    connection, _ = listener.accept()
    held.append(connection)
    if "silent" in sys.argv:
        continue
    while header := connection.recv(8):
        kind, _, length = struct.unpack(">BBH", header[:4])
        text = connection.recv(length - 8, socket.MSG_WAITALL).decode("utf-16le", "replace")
        if kind == 0x12:  # what it speaks: version 16, no encryption
            answer(connection, struct.pack(">BHHBHHB", 0, 11, 6, 1, 17, 1, 0xFF) + bytes([16, 0, 0, 0, 0, 0, 2]))
        elif "refuses" in sys.argv:
            error = struct.pack("<IBBH", 18456, 1, 14, 29) + "Login failed for user 'jdoe'.".encode("utf-16le")
            error += counted("SALES01") + struct.pack("<BI", 0, 1)
            answer(connection, b"\xaa" + struct.pack("<H", len(error)) + error + b"\xfd" + struct.pack("<HHQ", 2, 0, 0))
        elif kind == 0x10:
            known = b"\x01\x74\x00\x00\x04" + counted("Microsoft SQL Server") + bytes([6 if "old" in sys.argv else 15, 0, 7, 208])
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
        elif unheard and ("COMMIT" in text or "ROLLBACK" in text):
            unheard = False
            connection.close()
            break
        else:
            unheard |= "Unheard" in text
            answer(connection, row(0 if given and "Once" in text else 1))
            given |= "Once" in text
            if "Restart" in text:
                connection.close()
                break
