"""Reports of past fights between players. Which fight it was follows from the report's id."""
import random

from fights import fight
from kit import *
from rules.formations import line_up
from rules.heroes import find
from rules.rivals import rival, team

REPORT_WON, REPORT_LOST = 35, 36
SIZES = (6, 6, 5, 3, 8)  # of the line-ups, by the id; the eighth hero waits in the second team


def own_team(game, size, id):
    heroes = [find(game, key) for _, key in sorted(line_up(game).items())]
    return (heroes + team(game, -id, size))[:size]


@rule
def CG_PVP_Battle_Report(game, request):
    id = request.pvpBattleId
    size, other = SIZES[id % len(SIZES)], rival(game, id)
    role = game.fields("GC_Loading_Role", "roleInfoBean")
    result = fight(own_team(game, size, id), team(game, id, size), id)
    yield "GC_Grab_Result", {"status": REPORT_WON if result["iswin"] else REPORT_LOST, "result": 1, "rewardsList": []}
    yield "GC_PVP_Battle", result | {
        "battleId": id, "myName": role["name"], "myLv": role["lv"], "myImage": role["image"],
        "myHeadFrameId": role["headframeId"], "enemyName": other["name"], "enemyLv": other["level"],
        "enemyImage": other.get("image", 1), "otherHeadFrameId": 0, "isHiddenPower": 0}


@rule
def CG_PVP_Battle_Report_Other(game, request):
    yield from CG_PVP_Battle_Report(game, request)
