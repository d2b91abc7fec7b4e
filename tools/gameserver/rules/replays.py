"""Reports of past fights between players. Which fight it was follows from the report's id."""

from fights import fight
from kit import *
from rules.formations import line_up
from rules.heroes import find
from rules.pantheon import GC_Show_Pantheon_Info
from rules.rivals import rival, team

REPORT_WON, REPORT_LOST = 35, 36
PETS = (7, 101, 103, 0)
TOP_LEVEL = 120
SIZES = (6, 6, 5, 3, 8)  # of the line-ups, by the id; the eighth hero waits in the second team


def own_team(game, size, id):
    heroes = [find(game, key) for _, key in sorted(line_up(game).items())]
    return (heroes + team(game, -id, size, heroes[0]["lv"] if heroes else None))[:size]


def statues(game, id):
    """The player's, and those of an opponent, who has up to four."""
    own = [statue for statue in next(GC_Show_Pantheon_Info(game))["statueInfoList"] if statue.get("isEnable")]
    others = [{"statueId": row.id, "statueLv": 4} for row in table("statueTemplateVO").rows[1:1 + id % 5]]
    return [{"statueId": statue["statueId"], "statueLv": statue["statueLv"]} for statue in own], others


def recorded(game, id, own, others, name, image):
    """A fight that the client replays, as fields of GC_PVP_Battle."""
    role = game.fields("GC_Loading_Role", "roleInfoBean")
    own_statues, other_statues = statues(game, id)
    return fight(own, others, id) | {
        "battleId": id, "myName": role["name"], "myLv": role["lv"], "myImage": role["image"],
        "myHeadFrameId": role["headframeId"], "enemyName": name, "enemyLv": role["lv"],
        "enemyImage": image, "otherHeadFrameId": 0, "isHiddenPower": 0,
        "myStatueInfoList": own_statues, "enemyStatueInfoList": other_statues,
        "myGodBeast": {"petId": PETS[id % 4]}, "enemyGodBeast": {"petId": PETS[id // 4 % 4]}}


@rule
def CG_PVP_Battle_Report(game, request):
    id = request.pvpBattleId
    size, other = SIZES[id % len(SIZES)], rival(game, id)
    own = own_team(game, size, id)
    level = sum(hero["lv"] for hero in own) // size
    others = team(game, id, size, min(level * 3 // 2, TOP_LEVEL) if id % 3 == 2 else level)
    result = recorded(game, id, own, others, other["name"], other["image"])
    yield "GC_Grab_Result", {"status": REPORT_WON if result["iswin"] else REPORT_LOST, "result": 1, "rewardsList": []}
    yield "GC_PVP_Battle", result


@rule
def CG_PVP_Battle_Report_Other(game, request):
    yield from CG_PVP_Battle_Report(game, request)
