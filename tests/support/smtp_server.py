# A mail server for tests: port, folder for what it takes, certificate and key. Knows ann with the password "secret", and
# ends a connection after twenty mails.
import asyncio
import os
import ssl
import sys

from aiosmtpd.controller import Controller
from aiosmtpd.smtp import AuthResult

port, folder, certificate, key = int(sys.argv[1]), *sys.argv[2:]


class Taker:
    count = 0

    async def handle_MAIL(self, server, session, envelope, address, options):
        session.mails = getattr(session, "mails", 0) + 1
        if session.mails > 20:
            asyncio.get_running_loop().call_later(0.01, server.transport.close)
            return "421 too many messages, closing connection"
        envelope.mail_from = address
        return "250 OK"

    async def handle_RCPT(self, server, session, envelope, address, options):
        if "silent" in address:
            await asyncio.sleep(3600)
        if "refused" in address:
            return "550 no such mailbox"
        if "busy" in address:
            return "450 try again"
        envelope.rcpt_tos.append(address)
        return "250 OK"

    async def handle_DATA(self, server, session, envelope):
        if any("spam" in address for address in envelope.rcpt_tos):
            return "554 looks like spam"
        self.count += 1
        with open(f"{folder}/{self.count}.part", "wb") as file:
            head = f"X-For: {' '.join(envelope.rcpt_tos)}\r\nX-Peer: {session.peer[1]}\r\nReturn-Path: <{envelope.mail_from}>\r\n"
            file.write(head.encode() + envelope.original_content)
        os.rename(f"{folder}/{self.count}.part", f"{folder}/{self.count}.eml")
        if any("slow" in address for address in envelope.rcpt_tos):
            await asyncio.sleep(3600)
        return "250 taken"


def check(server, session, envelope, mechanism, login):
    return AuthResult(success=(login.login, login.password) == (b"ann", b"secret"), handled=False)


tls = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
tls.load_cert_chain(certificate, key)
Controller(Taker(), hostname="127.0.0.1", port=port, tls_context=tls, require_starttls=True, authenticator=check,
           auth_required=True, ready_timeout=60).start()
sys.stdin.read()
