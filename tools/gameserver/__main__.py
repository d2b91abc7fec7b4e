"""A game server for one machine, to try every screen with: python3 tools/gameserver --help"""
import argparse
import os
import pathlib
import random
import sys

try:
    import snappy  # noqa: F401
except ImportError:
    # Debian's own Python has the module; another one on PATH may not.
    DEBIANS = "/usr/bin/python3"
    if sys.executable == DEBIANS or not os.path.exists(DEBIANS):
        sys.exit("python3-snappy is missing: tools/install-packages installs it")
    os.execv(DEBIANS, [DEBIANS, *sys.argv])

from faults import Faults
from fields import Codec
from game import Game
from packets import Packing
from player import Player
from web import Server

ROOT = pathlib.Path(__file__).resolve().parents[2]

ABOUT = """\
A game server for one machine. It is login centre, centre server, resource server and game server in one, takes
any account and password, and prints the address of its centre server.

The player's file holds the fields of answers, and may be changed while the server runs: "answers":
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
    options.add_argument("--player", type=pathlib.Path, default=ROOT / "build/player.json", metavar="FILE",
                         help="the player's state, build/player.json if not given")
    options.add_argument("--sample", type=pathlib.Path, default=ROOT / "tools/gameserver/players/keeper.json",
                         metavar="FILE", help="what the player begins with when there is no such file")
    options.add_argument("--content", type=pathlib.Path, default=ROOT / "build/content", metavar="FOLDER",
                         help="what the resource server offers, build/content if not given")
    options.add_argument("--no-compression", action="store_true", help="packets are not compressed")
    options.add_argument("--no-scrambling", action="store_true", help="packets are not scrambled")
    options.add_argument("--misbehave", nargs="+", default=[], metavar="FAULT=VALUE", help="such as lose=20 delay=3")
    options.add_argument("--seed", type=int, help="the same one misbehaves the same way")
    arguments = options.parse_args()
    random.seed(arguments.seed)
    try:
        faults = Faults().changed(dict(word.partition("=")[::2] for word in arguments.misbehave))
        codec = Codec()
        game = Game(codec, Player(arguments.player, arguments.sample, codec),
                    Packing(not arguments.no_compression, not arguments.no_scrambling))
        server = Server(arguments.port, game, arguments.content.resolve(), faults)
    except (ValueError, OSError) as error:
        sys.exit(f"gameserver: {error}")
    print(f"{server.url}/center  player: {arguments.player}", flush=True)
    try:
        server.serve_forever()
    except KeyboardInterrupt:
        pass


main()
