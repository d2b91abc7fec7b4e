"""The player's name, which nobody else has."""
import itertools
import random

from kit import *
from rules.people import population, strangers
from rules.role import role

NAMES = ("Candle", "Lantern", "Ember", "Thistle", "Copper", "Velvet", "Winter"), ("wick", "moth", "fiddle", "wing", "song", "thorn")
NAME_TAKEN = -9014  # a row of the error table


def names(game):
    """Those of all others, in small letters."""
    known = population.neighbours(game)
    return {(known[key]["name"] if key in known else strangers.name(key)).lower() for key in population.everybody(game)}


@rule
def CG_ReFreshname(game, request):
    """Proposes another free one each time."""
    state, taken = game.state("rename"), names(game)
    free = {name for name in map("".join, itertools.product(*NAMES)) if name.lower() not in taken}
    state["proposed"] = random.choice(sorted(free - {state.get("proposed"), role(game)["name"]}))
    yield "GC_ReFreshname", {"name": state["proposed"]}


@rule
def CG_Rename(game, request):
    count, costs = role(game)["renamecount"], table("PlayerRenameTemplateVO")
    if count not in costs:
        raise Refused()
    if not request.name.strip() or request.name.strip().lower() in names(game):
        raise Refused(NAME_TAKEN)
    if costs[count].cost:
        game.pay(Kind.Diamond, 0, costs[count].cost)
    role(game)["renamecount"] += 1
    role(game)["name"] = request.name
    yield "GC_Rename", {"name": request.name}
    yield "GC_Update_Role", {"roleInfoBean": role(game)}
