"""A game server for one machine, to try every screen with: python3 tools/gameserver --help"""
import argparse
import pathlib
import random

from faults import Faults
from game import Game
from packets import Packing
from player import Player
from web import Server

ROOT = pathlib.Path(__file__).resolve().parents[2]


def main():
    options = argparse.ArgumentParser(prog="gameserver", description=__doc__.partition(",")[0] + ".")
    options.add_argument("--port", type=int, default=8100, help="0: any free one")
    options.add_argument("--player", type=pathlib.Path, default=ROOT / "build/player.json",
                         help="the player's state; made from the sample if it is not there")
    options.add_argument("--sample", type=pathlib.Path, default=ROOT / "tools/gameserver/players/keeper.json")
    options.add_argument("--content", type=pathlib.Path, default=ROOT / "build/content",
                         help="the folder that the resource server offers")
    options.add_argument("--no-compression", action="store_true")
    options.add_argument("--no-scrambling", action="store_true")
    options.add_argument("--misbehave", nargs="+", default=[], metavar="FAULT=VALUE",
                         help="such as lose=20 delay=3; while the server runs: /misbehave?lose=0")
    options.add_argument("--seed", type=int, help="the same one misbehaves the same way")
    arguments = options.parse_args()
    random.seed(arguments.seed)
    try:
        faults = Faults().changed(dict(word.split("=", 1) for word in arguments.misbehave))
    except ValueError as error:
        options.error(str(error))

    packing = Packing(not arguments.no_compression, not arguments.no_scrambling)
    game = Game(Player(arguments.player, arguments.sample), packing)
    server = Server(arguments.port, game, arguments.content.resolve(), faults)
    print(f"{server.url}/center  player: {arguments.player}", flush=True)
    try:
        server.serve_forever()
    except KeyboardInterrupt:
        pass


main()
