"""The dots that the server lights. Each topic has its own, as a @dot, whose function may also say which parts of the
topic are lit, by their number."""
from kit import *
from kit import DOTS


OFTEN = 10_000  # milliseconds after which all dots are looked at again, since time lights some


def entries(game, kinds=DOTS, only_changed=False):
    known, listed = game.login.dots, []
    for kind in kinds:
        game.player.look_anew()
        lit = game.step(DOTS[kind])
        game.login.dots_by[kind] = set(game.player.looked_at)
        parts = lit if isinstance(lit, dict) else {}
        gone = {part: False for (of, part), shone in known.items() if of == kind and part and shone and part not in parts}
        for part, shines in {**gone, 0: any(parts.values()) if parts else lit, **parts}.items():
            if not only_changed or known.get((kind, part), False) != bool(shines):
                listed.append({"type": kind, "param1": part, "isLight": int(bool(shines))})
            known[kind, part] = bool(shines)
    return {"redPointsList": listed}


def touched(game):
    """The kinds of dots that go by what has changed since they were looked at."""
    login, now_known = game.login, game.player.as_now()
    before, login.known = login.known, now_known
    if not before or not 0 <= now() - login.dots_at < OFTEN:
        login.dots_at = now()
        return DOTS
    changed = {name for old, new in zip(before, now_known) for name in old.keys() | new.keys() if old.get(name) != new.get(name)}
    return [kind for kind in DOTS if changed & login.dots_by.get(kind, changed)]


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
    changed = entries(game, touched(game), only_changed=True)
    if changed["redPointsList"]:
        game.push("GC_Red_Point", changed)
