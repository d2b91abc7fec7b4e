"""The horoscope: draws from a board of eight prizes, on which the player chooses the hero and the artifact."""
import random

from clock import free_again
from kit import *
from rules import activities
from rules.functions import open_functions
from rules.heroes import has_met

FUNCTION = 210
HERO, ARTIFACT = 1, 2  # places of the board; each has the reward group of its number
PLACES = range(1, 9)


@activities.total("wishes")
def wishes(game):
    return game.player.state.get("horoscope", {}).get("wishes", 0)


def settings():
    return table("vowConstantTemplateVO")[1]


def choices(place):
    return table("vowRewardGroupTemplateVO").where(rewardGroupId=place)


def board(game):
    """The row that lies on each place. After some time others come where there are any, but what the player has chosen stays."""
    state = game.state("horoscope")
    if state.get("until", 0) <= now():
        before = state.get("places", {})
        kept = {place: before[str(place)] for place in (HERO, ARTIFACT) if before.get(str(place)) in {row.id for row in choices(place)}}
        others = {place: [row.id for row in choices(place) if row.id != before.get(str(place))] for place in PLACES}
        state.update(until=free_again(settings().refreshTime),
                     places={str(place): kept.get(place) or random.choice(others[place] or [before[str(place)]]) for place in PLACES})
    return {int(place): table("vowRewardGroupTemplateVO")[id] for place, id in state["places"].items()}


def shown(row):
    return reward(row.itemType, row.itemId, row.num)


def is_open(game):
    return any(each["openFunctionId"] == FUNCTION for each in open_functions(game)["openFunctionList"])


@at_login
def GC_Vow_Open_Status(game):
    game.state("horoscope")["open"] = is_open(game)
    yield {"status": int(is_open(game))}


@after("*")
def open_with_level(game, name):
    if game.player.state.get("horoscope", {}).get("open") is False and is_open(game):
        game.push("GC_Vow_Open_Status", next(GC_Vow_Open_Status(game)))


@rule
def CG_Show_VowDetail(game, request):
    rows = board(game)
    yield "GC_Show_VowDetail", {"refreshEndTime": game.state("horoscope")["until"] - now(), "vowIndexInfoList": [
        {"index": place, "group": row.rewardGroupId, "reward": shown(row),
         "rewardList": [shown(each) for each in choices(place)] if place in (HERO, ARTIFACT) else []} for place, row in rows.items()]}


def pay(game, times):
    _, item, count = map(int, (settings().oneDraw if times == 1 else settings().tenDraw).split("|"))
    held = sum(stack["count"] for stack in game.fields("GC_Show_ItemBagInfo_List")["showItemBagList"] if stack["itemId"] == item)
    if held >= count:
        return game.pay(Kind.NormalItem, item, count)
    game.pay(Kind.Diamond, 0, settings().payDiamond * times)


@rule
def CG_Vow_Luck_Draw(game, request):
    if request.count not in (1, 10):
        raise Refused()
    pay(game, request.count)
    game.state("horoscope")["wishes"] = wishes(game) + request.count
    rows, prizes = board(game), []
    shown_chances = [row.refreshFalse for row in rows.values()]
    for place in random.choices(list(rows), shown_chances, k=request.count):
        row = rows[place]
        hero = row.itemId if row.itemType == Kind.Hero else 0
        prizes.append({"heroId": hero, "isNew": int(hero > 0 and not has_met(game, hero)), "pos": place, "addRewardData": shown(row)})
        game.give(row.itemType, row.itemId, row.num)
    yield "GC_Vow_Luck_Draw", {"addRewardDataList": prizes}


@rule
def CG_Vow_Switch_AwardData(game, request):
    if request.index not in (HERO, ARTIFACT) or not 1 <= request.awardIndex <= len(choices(request.index)):
        raise Refused()
    old, new = board(game)[request.index], choices(request.index)[request.awardIndex - 1]
    game.state("horoscope")["places"][str(request.index)] = new.id
    yield "GC_Vow_Switch_AwardData", {"index": request.index, "awardIndex": request.awardIndex, "newGroup": new.rewardGroupId,
                                      "oldRewardData": shown(old), "newRewardData": shown(new)}
