"""What the server can be told when it is started, and its beginning and end."""
import argparse
import contextlib
import os
import pathlib
import random
import socket
import sys
import threading
import time

try:
    import snappy  # noqa: F401
except ImportError:
    # Debian's own Python has the module; another one on PATH may not.
    DEBIANS = "/usr/bin/python3"
    if sys.executable == DEBIANS or not os.path.exists(DEBIANS):
        print("python3-snappy is missing: tools/install-packages installs it", file=sys.stderr)
        sys.exit(127)  # which tells the game, as it would if Python itself were missing
    os.execv(DEBIANS, [DEBIANS, *sys.argv])

import clock
import pipe
from faults import Faults
from fields import Codec
from game import Game
from packets import Packing
from player import FIRST_UID, Accounts
from samples import Samples
from web import Server, Site

ROOT = pathlib.Path(__file__).resolve().parents[2]
LAST_REQUEST = 5  # seconds that what a game asked before its end may take

ABOUT = """\
A game server for one machine. It is login centre, centre server, resource server and game server in one,
and prints the address of its centre server.

A player's file in the --data folder holds the fields of answers, and may be changed while the server runs: "answers":
{"GC_Join_Club": {"feedback": -5}} refuses, and schema/messages lists all answers and their fields."""
MORE = f"""\
what it can do wrong:
{Faults.explained()}

while it runs, a browser at /misbehave?lose=0&delay=3 changes that, and
  /misbehave?restart=1   loses what is on its way
  /misbehave?forget=1    refuses packets until the next login"""


def main():
    options = argparse.ArgumentParser(prog="gameserver", description=ABOUT, epilog=MORE,
                                      formatter_class=argparse.RawDescriptionHelpFormatter)
    options.add_argument("--port", type=int, default=8100, help="8100 if not given; 0: any free one")
    options.add_argument("--listening", action="store_true", help="the standard input is the socket to serve on")
    options.add_argument("--pipe", action="store_true", help="no port: serves its parent, as pipe.py describes")
    options.add_argument("--parent", type=int, metavar="ID", help="ends when this process, which started it, does")
    options.add_argument("--player", default="keeper", metavar="NAME",
                         help="the sample player that a new account begins as, keeper if not given")
    options.add_argument("--data", type=pathlib.Path, metavar="FOLDER",
                         help="keeps accounts and players there; without it they last as long as the server")
    options.add_argument("--content", type=pathlib.Path, default=ROOT / "build/content", metavar="FOLDER",
                         help="what the resource server offers, build/content if not given")
    options.add_argument("--no-compression", action="store_true", help="packets are not compressed")
    options.add_argument("--no-scrambling", action="store_true", help="packets are not scrambled")
    options.add_argument("--misbehave", nargs="+", default=[], metavar="FAULT=VALUE", help="such as lose=20 delay=3")
    options.add_argument("--seed", type=int, help="the same one misbehaves the same way")
    arguments = options.parse_args()
    random.seed(arguments.seed)
    switch_interval = sys.getswitchinterval()
    sys.setswitchinterval(0.0002)  # seconds, or each answer waits for the reading
    try:
        faults = Faults().changed(dict(word.partition("=")[::2] for word in arguments.misbehave))
        site = Site(arguments.content.resolve(), faults)
        serving = None if arguments.pipe else serve(arguments, site)
        codec = Codec()
        if arguments.data:
            clock.steady = clock.SteadyClock(arguments.data / "clock.json")
        accounts = Accounts(Samples(codec), arguments.player, arguments.data)
        game = Game(codec, accounts, Packing(not arguments.no_compression, not arguments.no_scrambling))
        if not arguments.pipe:
            Accounts(accounts.samples, arguments.player).player(FIRST_UID)  # a mistake in the samples shows at once
        site.game = game
    except (ValueError, OSError) as error:
        sys.exit(f"gameserver: {error}")
    sys.setswitchinterval(switch_interval)
    if arguments.parent:
        threading.Thread(target=end_with, args=(arguments.parent, site.game), daemon=True).start()
    with contextlib.suppress(KeyboardInterrupt, BrokenPipeError):
        if serving:
            print(f"{site.url}/center  player: {arguments.player}", flush=True)
            serving.join()
        else:
            replies = sys.stdout.buffer
            with open(os.devnull, "w") as nowhere, contextlib.redirect_stdout(nowhere):
                pipe.serve(site, replies)


def serve(arguments, site):
    """Begins at once: a client is sent to its servers and its content while the game is still being read."""
    listening = socket.socket(fileno=0) if arguments.listening else None
    serving = threading.Thread(target=Server(arguments.port, site, listening).serve_forever, daemon=True)
    serving.start()
    return serving


def end_with(parent, game):
    while os.getppid() == parent:
        time.sleep(0.2)
    game.lock.own.acquire(timeout=LAST_REQUEST)
    os._exit(0)
