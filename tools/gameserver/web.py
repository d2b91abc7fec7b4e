"""The web server: login centre, centre server, resource server and game server under one address."""
import json
import random
import re
import sys
import threading
import traceback
import urllib.parse
from http.server import BaseHTTPRequestHandler, ThreadingHTTPServer

import clock
import kit
import services
from faults import damaged, happens, meant
from game import MANNERS
from login_centre import HOME, LoginCentre, server_list
from player import FIRST_UID, Accounts
from samples import merge

LARGEST_REQUEST, LARGEST_UPLOAD = 1 << 20, 16 << 20


class Site:
    """What all exchanges share. The game may come later than the first of them; whoever asks for it waits."""

    def __init__(self, content, faults):
        self.content, self.faults = content, faults
        self.has_game = threading.Event()
        self.port = 0
        self.restarted = threading.Event()  # ends what waits; those after it wait for another one
        self.last_reply = b""

    @property
    def game(self):
        self.has_game.wait()
        return self._game

    @game.setter
    def game(self, game):
        self._game = game
        self.has_game.set()

    @property
    def faults(self):
        return self._faults

    @faults.setter
    def faults(self, faults):
        self._faults, clock.ahead = faults, faults.ahead

    @property
    def url(self):
        return f"http://127.0.0.1:{self.port}"

    def restart(self):
        """What is on its way is lost; logins and the players' state have been kept."""
        self.restarted.set()
        self.restarted = threading.Event()


class Exchange:
    """One request and its reply. The carrier adds `site`, `send` and `lose`."""

    def route(self, address, body):
        path, _, query = address.partition("?")
        self.query, self.body = dict(urllib.parse.parse_qsl(query, keep_blank_values=True)), body
        try:
            self.serve(urllib.parse.unquote(path).lstrip("/"))
        except ConnectionError:
            raise
        except Exception as error:  # a mistake in a rule or a sample
            place = traceback.extract_tb(error.__traceback__)[-1]
            text = f"{error!r} at {place.filename}:{place.lineno}"
            print("gameserver failed:", text, file=sys.stderr, flush=True)  # also for those who only play
            self.send(500, text)

    def serve(self, path):
        if path in self.PLACES:
            self.PLACES[path](self)
        elif path.startswith("content/"):
            self.send_file(path.removeprefix("content/"))
        elif path.startswith(("statistics/", "support/")):
            self.send(200)
        elif path in LoginCentre.SCRIPTS:
            self.run_script(LoginCentre.SCRIPTS[path])
        elif path in services.PLACES:
            self.run_service(services.PLACES[path])
        else:
            self.send(404)

    # Centre server and login centre.

    def center(self):
        url = self.site.url
        accepted = "100"
        fields = [accepted, f"{url}/", f"{url}/content", f"{url}/statistics", self.query.get("branch", "sample")]
        self.send(200, ";".join(fields + [""] * 8 + [f"{url}/support/"]))  # between them: no newer version

    def server_list(self):
        self.send(200, server_list(self.site.port))

    @property
    def form(self):
        return self.query | dict(urllib.parse.parse_qsl(self.body.decode(errors="replace")))

    def run_script(self, script):
        with self.site.game.lock:
            reply = script(self.site.game.centre, self.form)
        self.send(200, reply)

    def run_service(self, service):
        with self.site.game.lock:
            reply = service(self.site.game, self.form)
        self.send(403) if reply is None else self.send(200, reply)

    # Game server.

    @property
    def uid(self):
        return int(self.query.get("uid") or FIRST_UID)

    def check_login(self):
        game, server = self.site.game, int(self.query.get("serverId") or HOME)
        with game.lock:
            refusal, guest = game.centre.admit(self.uid, self.query.get("usercode", ""), server)
        if refusal:
            return self.send(200, str(refusal))
        login = game.log_in(self.uid, server, self.query.get("language"))
        self.send(200, f"0&&&{guest:d}&{login}&{game.packing.compress:d}&{game.packing.scramble:d}")

    def gm_command(self):
        """What the tester's console sends."""
        line = self.query.get("command", "")
        done = self.site.game.command(self.uid, line)
        print("GM command:", line, "" if done else "(refused)", flush=True)
        self.send(200 if done else 400)

    def post(self):
        restarted, faults = self.site.restarted, self.site.faults
        reply = self.site.game.reply(self.uid, self.body)
        if reply is None:
            return self.send(403)
        if not reply or restarted.wait(random.random() * faults.delay) or happens(faults.lose):
            print("a reply is lost", flush=True)
            return self.lose()
        own, reply = reply, self.site.last_reply if happens(faults.repeat) else reply
        self.site.last_reply = own
        if happens(faults.scramble):
            reply = damaged(reply)
        self.send(200, reply, int(random.random() * len(reply)) if happens(faults.cut) else None)

    # For those who test.

    def misbehave(self):
        """/misbehave?lose=20&delay=3, and restart=1 or forget=1."""
        words = dict(self.query)
        restart, forget = words.pop("restart", None), words.pop("forget", None)
        try:
            self.site.faults = self.site.faults.changed(words)
        except ValueError as error:
            return self.send(400, f"{error}\n")
        if forget:
            self.site.game.forget()
        if restart:
            self.site.restart()
        print("from now on:", self.site.faults, flush=True)
        self.send(200, f"{self.site.faults}\n")

    def begin(self):
        """/test/begin?player=veteran: forgets all accounts, without touching their files. Each beginning is alike."""
        game = self.site.game
        random.seed(1)
        self.site.faults = type(self.site.faults)()  # first, since the player's times are told from now
        with game.lock:
            game.accounts = Accounts(game.accounts.samples, self.query["player"])
            game.accounts.player(FIRST_UID)
            game.centre = LoginCentre(game.accounts)
            game.logins, game.manner, game.heard, game.dealt, game.is_strict = {}, "usual", [], [], True
        self.send(200)

    def renew_events(self):
        """/test/renew: all events of the player begin anew after their end, whatever his file says."""
        for activity in self.site.game.accounts.player(self.newest()).state.get("activities", {}).values():
            activity["renews"] = True
        self.send(200)

    def sign_in(self):
        """/test/sign_in: a login reply for the first account, which is made if there is none."""
        self.run_script(LoginCentre.sample_login)

    def set_manner(self):
        """/test/manner?is=empty"""
        self.site.game.manner = MANNERS[MANNERS.index(self.query["is"])]
        self.send(200)

    def requests(self):
        """/test/requests: those that came since it was last asked, one a line."""
        heard, self.site.game.heard = self.site.game.heard or [], []
        self.send(200, "".join(line + "\n" for line in heard))

    def dealings(self):
        """/test/dealings: what was paid and given since it was last asked, as lines of kind, id and change."""
        dealt, self.site.game.dealt = self.site.game.dealt or [], []
        self.send(200, "".join(f"{int(kind)} {id} {change}\n" for kind, id, change in dealt))

    def give(self):
        """/test/give?kind=2&id=0&count=500: to the player, if there is a way to. It comes with the next reply."""
        with self.site.game.lock:
            login = self.site.game.logins[self.newest()]
            turn = kit.Turn(login.player, login)
            kind, id, count = (int(self.query[word]) for word in ("kind", "id", "count"))
            if kind in kit.HOLDINGS:
                turn.give(kind, id, count)
            self.site.game.push_later(turn)
        self.send(200)

    def given_answer(self):
        """The answer ?name=GC_X as the player would get it, with the posted fields in place of its own."""
        name, player = self.query["name"], self.site.game.accounts.player(self.newest())
        given = player.samples.checked("the test", name, json.loads(self.body))
        return name, player, merge(json.loads(json.dumps(player.shown(name))), given)

    def newest(self):
        """Who has signed in last."""
        return next(reversed(self.site.game.logins), FIRST_UID)

    def set_answer(self):
        """/test/set?name=GC_X: the player's from now on."""
        with self.site.game.lock:
            name, player, values = self.given_answer()
            player.answers[name] = values
        self.send(200)

    def set_state(self):
        """/test/state?topic=daily_trials: what only rules read of it, with the posted fields in place of its own."""
        with self.site.game.lock:
            state = self.site.game.accounts.player(self.newest()).state
            state[self.query["topic"]] = merge(state.get(self.query["topic"], {}), json.loads(self.body))
        self.send(200)

    def push_answer(self):
        """/test/push?name=GC_X: comes with the next reply."""
        with self.site.game.lock:
            name, _, values = self.given_answer()
            self.site.game.logins[self.newest()].pushed.append(self.site.game.message(name, values))
        self.send(200)

    # Resource server.

    def send_file(self, name):
        """What the packer made serves all platforms, and its map is the newest one of every branch."""
        faults = self.site.faults
        name = re.sub("^(Android|IOS|Windows)/+", "", name)
        name = re.sub("^BundleMap-.*[.]txt$", "InPackBundleMap.txt", name)
        path = (self.site.content / name).resolve()
        if not path.is_relative_to(self.site.content) or not path.is_file() or meant(faults.missing, name):
            return self.send(404)
        data = path.read_bytes()
        if meant(faults.change, name):
            data = damaged(data)
        if meant(faults.stall, name):
            self.send(200, data, len(data) // 2, stalls=True)
        else:
            self.send(200, data, len(data) // 2 if meant(faults.stop, name) else None)

    PLACES = {
        "center": center,
        "clientGameServerData.py": server_list,
        "checkLogin": check_login,
        "gmCommand": gm_command,
        "hr": post,
        "misbehave": misbehave,
        "test/begin": begin,
        "test/sign_in": sign_in,
        "test/renew": renew_events,
        "test/manner": set_manner,
        "test/requests": requests,
        "test/dealings": dealings,
        "test/give": give,
        "test/set": set_answer,
        "test/state": set_state,
        "test/push": push_answer,
    }


class Server(ThreadingHTTPServer):
    daemon_threads = True
    request_queue_size = 64

    def __init__(self, port, site, listening=None):
        super().__init__(("127.0.0.1", port), Handler, bind_and_activate=listening is None)
        if listening:
            self.socket.close()
            self.socket = listening
        self.site, site.port = site, self.socket.getsockname()[1]


class Handler(Exchange, BaseHTTPRequestHandler):
    protocol_version = "HTTP/1.1"
    wbufsize = -1  # head and body leave together, or each reply waits for the network's patience

    def do_GET(self):
        self.site = self.server.site
        size = int(self.headers.get("Content-Length") or 0)
        if not 0 <= size <= (LARGEST_UPLOAD if self.command == "PUT" else LARGEST_REQUEST):
            self.close_connection = True
            return self.send(413)
        self.route(self.path, self.rfile.read(size))

    do_POST = do_PUT = do_GET

    def send(self, status, body=b"", end=None, stalls=False):
        """With `end`, the body breaks off there although more was announced."""
        body = body.encode() if isinstance(body, str) else body
        self.send_response(status)
        self.send_header("Content-Length", str(len(body)))
        self.end_headers()
        self.wfile.write(body[:end])
        if stalls:
            self.wfile.flush()
            self.site.restarted.wait()
        if end is not None:
            self.close_connection = True

    def lose(self):
        self.close_connection = True

    def log_request(self, code="-", size="-"):
        """Queries hold passwords, and the game tells what it answers."""
