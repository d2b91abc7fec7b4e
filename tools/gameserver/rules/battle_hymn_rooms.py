"""The practice rooms of the battle hymn, in which heroes look for soul stones for some hours."""
import random

from kit import *
from rules import battle_hymn, heroes, soul_gear
from rules.role import role

COLLECT, RECALL = 2, 3  # how a stay in a room ends
DOT = 55
ATTACHED = 0  # what a room brings beside its stones
ATTACHED_COUNTS = {Kind.Silver: 5000, Kind.NormalItem: 3}
EVERY_TYPE = (6, 7)  # days on which the bonus is for all


def runs(game):
    """The busy rooms, by id."""
    return game.state("hymn_rooms").setdefault("runs", {})


def verse(game):
    """The row of the verse that the player has reached. It decides how many rooms he may use, and which."""
    return table("elegyOutpostTemplateVO")[battle_hymn.hymn(game)["verse"]]


def shown(run):
    fields = {name: value for name, value in run.items() if name != "end"}
    return fields | {"cdTime": max(run["end"] - now(), 0)}


def told(game):
    """The fields that tell when the next room is done."""
    return {"cdTime": min([run["end"] - now() for run in runs(game).values() if run["end"] > now()], default=0)}


@dot(DOT)
def box_waits(game):
    return any(run["end"] <= now() for run in runs(game).values())


@at_login
def GC_Elegy_Auto_Red_Cd(game):
    yield told(game)


@rule
def CG_Elegy_Auto_Init(game, request):
    yield "GC_Elegy_Auto_Init", {"elegyAutoBeanList": [shown(run) for run in runs(game).values()]}


def suits(room, team):
    """Whether these heroes may go there. Each condition needs a hero of its own; the hardest one chooses first."""
    stars = sorted(table("HeroTemplateVO")[hero["heroId"]].star for hero in team)
    if len(team) > room.maximum or sum(stars) < room.totalStarNum:
        return False
    for wanted in sorted(room.heroStarNum, reverse=True):
        fitting = next((star for star in stars if star >= wanted), None)
        if fitting is None:
            return False
        stars.remove(fitting)
    return True


def pay(game, offer):
    """For more finds: with items, or with gems if the player has too few of them."""
    row = table("elegyAutoPayTemplateVO")[offer]
    if role(game)["vipLv"] < row.needVip:
        raise Refused()
    held = sum(stack["count"] for stack in game.fields("GC_Show_ItemBagInfo_List")["showItemBagList"] if stack["itemId"] == row.itemID)
    if held >= row.num:
        return game.pay(row.PaymentType, row.itemID, row.num)
    game.pay(row.replaceType, 0, row.replaceNum)


def mark(game, keys, room):
    """Notes with the heroes in which room they are, 0 for none."""
    team = [hero for hero in heroes.owned(game) if hero["key"] in keys]
    for hero in team:
        hero["elegyAutoId"] = room
    heroes.push_heroes(game, team)


@rule
def CG_Elegy_Auto_Start(game, request):
    wish = request.elegyAutoBean
    room, keys = table("elegyAutoHouseTemplateVO").get(wish["houseId"]), [key for key in wish["heroIdList"] if key > 0]
    team = [heroes.find(game, key) for key in set(keys)]
    if (not room or len(team) < len(keys) or room.outpostID >= verse(game).ID or str(room.ID) in runs(game)
            or len(runs(game)) >= verse(game).houseNum or any(hero.get("elegyAutoId") for hero in team) or not suits(room, team)):
        raise Refused()
    if wish["useItemType"]:
        pay(game, wish["useItemType"])
    mark(game, keys, room.ID)
    run = {"houseId": room.ID, "heroIdList": keys, "useItemType": wish["useItemType"], "startTime": now(), "end": now() + room.totalTime}
    runs(game)[str(room.ID)] = run
    yield "GC_Elegy_Auto_Start", {"elegyAutoBean": shown(run)}
    yield "GC_Elegy_Auto_Red_Cd", told(game)


def bonus(run, row):
    """In ten-thousandths: of the day on which the heroes went there, and of what was paid."""
    day = table("elegyAutoWeekTemplateVO")[weekday_of(day_of(run["startTime"]))]
    paid = table("elegyAutoPayTemplateVO")[run["useItemType"]].mainSpeedUp if run["useItemType"] else 0
    return paid + (day.mainSpeedUp if day.ID in EVERY_TYPE or set(day.typeID) & set(row.mainTypeID) else 0)


def found(run):
    """Stones of the room's sets, and useful things."""
    room = table("elegyAutoHouseTemplateVO")[run["houseId"]]
    count, rest = divmod(room.totalTime // room.mainTime * (WHOLE + bonus(run, room)), WHOLE)
    sets = dict(zip(room.mainTypeID, room.mainStar))
    stones = [row.id for row in table("SecStoneConfigureTemplateVO").rows if sets.get(row.typeID) == row.starLv]
    useful = table("elegyAutoPreviewTemplateVO").where(houseID=room.ID, main=ATTACHED)
    things = random.choices(useful, k=room.totalTime // room.viceTime)
    return ([(Kind.Yuhun, random.choice(stones), 1) for _ in range(count + (random.randrange(WHOLE) < rest))],
            [(row.itemType, row.itemID, ATTACHED_COUNTS[row.itemType]) for row in things])


@rule
def CG_Elegy_Auto_Receieve_Reward(game, request):
    run = runs(game).pop(str(request.houseId), None)
    if not run or request.type not in (COLLECT, RECALL) or (request.type == COLLECT) != (run["end"] <= now()):
        raise Refused()
    if request.type == COLLECT:
        soul_gear.check_room(game)
    mark(game, run["heroIdList"], 0)
    stones, things = found(run) if request.type == COLLECT else ([], [])
    main, attached = game.give_all(stones), summed(game.give_all(things))
    yield "GC_Elegy_Auto_Receieve_Reward", {"type": request.type, "houseId": request.houseId, "mainRewardDataList": main,
                                            "viceRewardDataList": attached}
    yield "GC_Elegy_Auto_Red_Cd", told(game)
    if main:
        yield "GC_Sys_Reward", {"rewardList": main + attached}
