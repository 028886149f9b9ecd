# The maker's update server for tests: port, folder, certificate, key. Encrypted; knows "12345678" with "12345".
import os
import socket
import socketserver
import ssl
import sys

port, folder, certificate, key = int(sys.argv[1]), *sys.argv[2:]
tls = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
tls.load_cert_chain(certificate, key)


class Client(socketserver.BaseRequestHandler):
    def handle(self):
        connection, place, user, inside, data = self.request, "/", "", False, None
        lines = connection.makefile("rb")

        def say(text):
            connection.sendall(text.encode() + b"\r\n")

        say("220 ready")
        while line := lines.readline().decode().strip():
            command, _, argument = line.partition(" ")
            command = command.upper()
            path = os.path.normpath(folder + "/" + place + "/" + argument)
            if command == "AUTH":
                say("234 go on encrypted")
                connection = tls.wrap_socket(connection, server_side=True)
                lines = connection.makefile("rb")
            elif command == "USER":
                user = argument
                say("331 password")
            elif command == "PASS":
                inside = isinstance(connection, ssl.SSLSocket) and (user, argument) == ("12345678", "12345")
                say("230 welcome" if inside else "530 no")
            elif command in ("PBSZ", "PROT", "TYPE"):
                say("200 fine")
            elif not inside:
                say("530 log in first")
            elif command == "PWD":
                say(f'257 "{place}"')
            elif command == "CWD":
                place = argument if argument.startswith("/") else place.rstrip("/") + "/" + argument
                say("250 there" if os.path.isdir(folder + place) else "550 no such folder")
            elif command == "EPSV":
                data = socket.create_server(("127.0.0.1", 0))
                say(f"229 entering (|||{data.getsockname()[1]}|)")
            elif command == "SIZE" and os.path.isfile(path):
                say(f"213 {os.path.getsize(path)}")
            elif command == "RETR" and os.path.isfile(path):
                say("150 here it comes")
                with tls.wrap_socket(data.accept()[0], server_side=True) as stream, open(path, "rb") as file:
                    stream.sendall(file.read())
                    stream.unwrap()
                say("226 done")
            elif command == "QUIT":
                say("221 bye")
                return
            else:
                say("550 no")


class Server(socketserver.ThreadingTCPServer):
    allow_reuse_address = True
    daemon_threads = True


Server(("127.0.0.1", port), Client).serve_forever()
