"""The dots that the server lights. Each topic has its own, as a @dot."""
from kit import *
from kit import DOTS


def entries(game, only_changed=False):
    known, listed = game.login.dots, []
    for kind, is_lit in DOTS.items():
        lit = int(bool(is_lit(game)))
        if not only_changed or known.get(kind, 0) != lit:
            listed.append({"type": kind, "isLight": lit})
        known[kind] = lit
    return {"redPointsList": listed}


@at_login
def GC_Red_Point(game):
    yield entries(game)


@rule
def CG_Red_Point(game, request):
    yield "GC_Red_Point", entries(game)


@after("*")
def update_dots(game, name):
    changed = entries(game, only_changed=True)
    if changed["redPointsList"]:
        game.push("GC_Red_Point", changed)
