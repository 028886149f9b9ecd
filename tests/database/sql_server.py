"""A SQL Server that knows nobody, or one that never answers ("silent"). Prints its port."""
import socket
import struct
import sys


def answer(connection, body):
    connection.sendall(struct.pack(">BBHHBB", 4, 1, 8 + len(body), 0, 1, 0) + body)


listener = socket.create_server(("127.0.0.1", 0))
print(listener.getsockname()[1], flush=True)
held = []
while True:
    connection, _ = listener.accept()
    held.append(connection)
    if "silent" in sys.argv:
        continue
    while header := connection.recv(8):
        kind, _, length = struct.unpack(">BBH", header[:4])
        connection.recv(length - 8, socket.MSG_WAITALL)
        if kind == 0x12:  # what it speaks: version 16, no encryption
            answer(connection, struct.pack(">BHHBHHB", 0, 11, 6, 1, 17, 1, 0xFF) + bytes([16, 0, 0, 0, 0, 0, 2]))
        else:
            text, server = "Login failed for user 'jdoe'.", "SALES01"
            error = struct.pack("<IBBH", 18456, 1, 14, len(text)) + text.encode("utf-16le")
            error += struct.pack("B", len(server)) + server.encode("utf-16le") + struct.pack("<BI", 0, 1)
            answer(connection, b"\xaa" + struct.pack("<H", len(error)) + error + b"\xfd" + struct.pack("<HHQ", 2, 0, 0))
