"""The web server: login centre, centre server, resource server and game server under one address."""
import random
import re
import threading
import urllib.parse
from http.server import BaseHTTPRequestHandler, ThreadingHTTPServer

from faults import Faults, damaged, happens, meant

SERVER_ID = 1
LARGEST_REQUEST = 1 << 20

# What the login centre's scripts answer that do not log in.
TEXTS = {
    "registerFetchIdentifyCode.py": "2100&",
    "findPassWordFetchIdentifyCode.py": "2300&",
    "findPassWord.py": "2400&",
    "getStopNotice.py": "0&",
    "activeIDFA.py": "0&",
    "clientNotice.py": "",
}
# What success is called by those that do; the others say 0.
LOGGED_IN = {"phoneRegister.py": 2200, "newPhoneRegister.py": 2600}


class Server(ThreadingHTTPServer):
    daemon_threads = True
    request_queue_size = 64

    def __init__(self, port, game, content, faults):
        super().__init__(("127.0.0.1", port), Handler)
        self.game, self.content, self.faults = game, content, faults
        self.restarted = threading.Event()  # ends what waits; those after it wait for another one
        self.last_reply = b""

    @property
    def url(self):
        return f"http://127.0.0.1:{self.server_port}"

    def restart(self):
        """What is on its way is lost; logins and the player's state have been kept."""
        self.restarted.set()
        self.restarted = threading.Event()


class Handler(BaseHTTPRequestHandler):
    protocol_version = "HTTP/1.1"
    wbufsize = -1  # head and body leave together, or each reply waits for the network's patience

    def do_GET(self):
        path, _, query = self.path.partition("?")
        path = urllib.parse.unquote(path).lstrip("/")
        self.query = dict(urllib.parse.parse_qsl(query, keep_blank_values=True))
        size = int(self.headers.get("Content-Length") or 0)
        if not 0 <= size <= LARGEST_REQUEST:
            self.close_connection = True
            return self.send(413)
        self.body = self.rfile.read(size)

        if path in self.PLACES:
            self.PLACES[path](self)
        elif path.startswith("content/"):
            self.send_file(path.removeprefix("content/"))
        elif path.startswith("statistics/"):
            self.send(200)
        elif path in TEXTS:
            self.send(200, TEXTS[path])
        elif path.endswith(".py"):
            self.send(200, self.login_reply(LOGGED_IN.get(path, 0)))
        else:
            self.send(404)

    do_POST = do_GET

    # Centre server and login centre.

    def center(self):
        url = self.server.url
        self.send(200, f"100;{url}/;{url}/content;{url}/statistics;{self.query.get('branch', 'sample')}")

    def server_list(self):
        self.send(200, f"200;{SERVER_ID},Lamplight Quay,127.0.0.1,{self.server.server_port},1,0")

    def login_reply(self, code):
        """There is one player: any account and password will do."""
        player = self.server.game.player
        with self.server.game.lock:
            player.refresh()
        role = player.fields("GC_Loading_Role", "roleInfoBean")
        server = f"{SERVER_ID}|{role.get('name', '')}|{role.get('lv', 0)}|{role.get('image', 0)}"
        return f"{code}&{player.state['uid']}&lantern&{server}"

    # Game server.

    def check_login(self):
        packing = self.server.game.packing
        self.send(200, f"0&&&0&{self.server.game.log_in()}&{packing.compress:d}&{packing.scramble:d}")

    def gm_command(self):
        print("GM command:", self.query.get("command"), flush=True)
        self.send(200)

    def post(self):
        restarted, faults = self.server.restarted, self.server.faults
        reply = self.server.game.reply(self.body)
        if reply is None:
            return self.send(403)
        if restarted.wait(random.random() * faults.delay) or happens(faults.lose):
            print("a reply is lost", flush=True)
            self.close_connection = True
            return
        own, reply = reply, self.server.last_reply if happens(faults.repeat) else reply
        self.server.last_reply = own
        if happens(faults.scramble):
            reply = damaged(reply)
        self.send(200, reply, int(random.random() * len(reply)) if happens(faults.cut) else None)

    # For those who test.

    def misbehave(self):
        """/misbehave?lose=20&delay=3, and restart=1 or forget=1."""
        words = dict(self.query)
        restart, forget = words.pop("restart", None), words.pop("forget", None)
        try:
            self.server.faults = self.server.faults.changed(words)
        except ValueError as error:
            return self.send(400, f"{error}\n")
        if forget:
            self.server.game.forget()
        if restart:
            self.server.restart()
        print("from now on:", self.server.faults, flush=True)
        self.send(200, f"{self.server.faults}\n")

    # Resource server.

    def send_file(self, name):
        """What the packer made serves all platforms, and its map is the newest one of every branch."""
        faults = self.server.faults
        name = re.sub("^(Android|IOS|Windows)/+", "", name)
        name = re.sub("^BundleMap-.*[.]txt$", "InPackBundleMap.txt", name)
        path = (self.server.content / name).resolve()
        if not path.is_relative_to(self.server.content) or not path.is_file() or meant(faults.missing, name):
            return self.send(404)
        data = path.read_bytes()
        if meant(faults.change, name):
            data = damaged(data)
        if meant(faults.stall, name):
            self.send(200, data, len(data) // 2, stalls=True)
        else:
            self.send(200, data, len(data) // 2 if meant(faults.stop, name) else None)

    def send(self, status, body=b"", end=None, stalls=False):
        """With `end`, the body breaks off there although more was announced."""
        body = body.encode() if isinstance(body, str) else body
        self.send_response(status)
        self.send_header("Content-Length", str(len(body)))
        self.end_headers()
        self.wfile.write(body[:end])
        if stalls:
            self.wfile.flush()
            self.server.restarted.wait()
        if end is not None:
            self.close_connection = True

    PLACES = {
        "center": center,
        "clientGameServerData.py": server_list,
        "checkLogin": check_login,
        "gmCommand": gm_command,
        "hr": post,
        "misbehave": misbehave,
    }

    def log_request(self, code="-", size="-"):
        """Queries hold passwords, and the game tells what it answers."""
