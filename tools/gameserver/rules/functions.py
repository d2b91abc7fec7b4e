"""Which functions of the game are open for the player."""
from kit import *


def are_all_open(game):
    """Whether a tester has opened them, whatever the role's level."""
    return game.player.state.get("functions", {}).get("all", False)


def levels_of(game):
    """The role's level and its VIP level, each of which opens functions."""
    info = game.player.shown("GC_Loading_Role").get("roleInfoBean", {})
    return info.get("lv", 0), info.get("vipLv", 0)


def is_reached(row, levels):
    level, vip = levels
    return level >= row.openLv or 0 < row.openVIP <= vip


def is_open(game, id):
    """For a dot, which leads nowhere while its function is closed."""
    withheld = any(id in ids for ids in game.player.withheld.values())
    return not withheld and (are_all_open(game) or is_reached(table("NewFunctionTemplateVO")[id], levels_of(game)))


def was_open(game, id, moment):
    """Whether the player had the level by then."""
    return is_open(game, id) and game.state("levels").get(str(table("NewFunctionTemplateVO")[id].openLv), 0) <= moment


def open_functions(game, before=None):
    """Those that the role has reached and the game does not withhold, as an answer's fields.
    After a level-up, only what it has opened since `before`, which `levels_of` gave then."""
    levels = levels_of(game)
    withheld = {id for ids in game.player.withheld.values() for id in ids}
    everything = are_all_open(game)
    opened = [row for row in table("NewFunctionTemplateVO").rows
              if row.ID not in withheld and (everything or is_reached(row, levels)) and
              not (before and (everything or is_reached(row, before)))]
    return {"openFunctionList": [{"openFunctionId": row.ID} for row in sorted(opened, key=lambda row: row.openLv)]}
