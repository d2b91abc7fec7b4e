"""The dots that the server lights. Each topic has its own, as a @dot, whose function may also say which parts of the
topic are lit, by their number."""
from kit import *
from kit import DOTS


def entries(game, only_changed=False):
    known, listed = game.login.dots, []
    for kind, is_lit in DOTS.items():
        lit = is_lit(game)
        parts = lit if isinstance(lit, dict) else {}
        gone = {part: False for (of, part), shone in known.items() if of == kind and part and shone and part not in parts}
        for part, shines in {**gone, 0: any(parts.values()) if parts else lit, **parts}.items():
            if not only_changed or known.get((kind, part), False) != bool(shines):
                listed.append({"type": kind, "param1": part, "isLight": int(bool(shines))})
            known[kind, part] = bool(shines)
    return {"redPointsList": listed}


@at_login
def GC_Red_Point(game):
    yield entries(game)


@rule
def CG_Red_Point(game, request):
    yield "GC_Red_Point", entries(game)


@after("*")
def update_dots(game, name):
    if not game.login.dots:  # the login tells all of them at its end
        return
    changed = entries(game, only_changed=True)
    if changed["redPointsList"]:
        game.push("GC_Red_Point", changed)
