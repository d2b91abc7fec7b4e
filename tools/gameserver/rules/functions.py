"""Which functions of the game are open for the player."""
from kit import *


def are_all_open(game):
    """Whether a tester has opened them, whatever the role's level."""
    return game.player.state.get("functions", {}).get("all", False)


def is_open(game, id):
    """For a dot, which leads nowhere while its function is closed."""
    withheld = any(id in ids for ids in game.player.withheld.values())
    return not withheld and (are_all_open(game) or
                             game.fields("GC_Loading_Role", "roleInfoBean")["lv"] >= table("NewFunctionTemplateVO")[id].openLv)


def was_open(game, id, moment):
    """Whether the player had the level by then."""
    return is_open(game, id) and game.state("levels").get(str(table("NewFunctionTemplateVO")[id].openLv), 0) <= moment


def open_functions(game, above=0):
    """Those that the role's level has reached and the game does not withhold, as an answer's fields.
    After a level-up, `above` is the level before."""
    level = game.player.shown("GC_Loading_Role").get("roleInfoBean", {}).get("lv", 0)
    withheld = {id for ids in game.player.withheld.values() for id in ids}
    everything = are_all_open(game)
    opened = [row for row in table("NewFunctionTemplateVO").rows
              if row.ID not in withheld and (not above if everything else above < row.openLv <= level)]
    return {"openFunctionList": [{"openFunctionId": row.ID} for row in sorted(opened, key=lambda row: row.openLv)]}
