"""The server without a network: a parent process asks on the standard input and reads the standard output.

    to the server:  SIZE PATH?QUERY \\n  body
    from it:        STATUS SIZE \\n      body      status 0: the reply is lost
"""
import sys

from web import Exchange


class Piped(Exchange):
    def __init__(self, site):
        self.site, self.status, self.reply = site, 0, b""

    def send(self, status, body=b"", end=None, stalls=False):
        if end is None:
            self.status, self.reply = status, body.encode() if isinstance(body, str) else body

    def lose(self):
        pass


def serve(site, out):
    while line := sys.stdin.buffer.readline():
        size, path = line.decode().rstrip("\n").split(" ", 1)
        exchange = Piped(site)
        exchange.route(path, sys.stdin.buffer.read(int(size)))
        out.write(b"%d %d\n" % (exchange.status, len(exchange.reply)) + exchange.reply)
        out.flush()
