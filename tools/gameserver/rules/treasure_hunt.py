"""The treasure hunt: places that are searched for their own keys or for gems, and luck that grows until it brings a prize."""
import random

from clock import free_again, free_left
from kit import *
from rules.people import contests, who
from rules.role import privileges, role

COUNTED, TIMED = 1, 2  # a place's freeType
NEWS, INTERVAL = 10, 11 * MINUTE  # how many finds are told; how often others have one
LUCK, CRITICAL, FACTOR = (3, 6), 0.1, 3  # that a find brings; how often it brings that many times as much


def places():
    return table("LotteryTemplateVO")


def draw(rows):
    return random.choices(rows, [row.weight for row in rows])[0]


def hunt(game):
    """The state of the hunt. Luck runs out if nothing is added to it for some time."""
    state = game.state("treasure_hunt")
    if "prop" not in state:
        state.update(luck=0, gained=0, free={}, prop=table("luckyPropsTemplateVO").where(isFirst=1)[0].ID)
    if now() >= state["gained"] + constants().treasureHuntCountdown:
        state["luck"] = 0
    return state


def today(game):
    return game.state("treasure_hunt_today", this_day)


def free(game, place):
    left = place.freeNum - today(game).get(str(place.ID), 0) if place.freeType == COUNTED else 0
    waits = free_left(hunt(game)["free"].get(str(place.ID), 0), place.freeCD) if place.freeType == TIMED or left else 0
    return {"leftTimes": left, "freeCdTime": waits}


def is_free(game, place):
    state = free(game, place)
    return not state["freeCdTime"] and (place.freeType == TIMED or state["leftTimes"] > 0)


def overview(game):
    state = hunt(game)
    return {"luck": state["luck"], "luckypropsid": state["prop"], "luckypropcount": today(game).get("exchanged", 0),
            "luckLastTime": state["gained"], "lotteryList": [{"id": place.ID} | free(game, place) for place in places().rows]}


@rule
def CG_Show_Lottery(game, request):
    yield "GC_Show_Lottery", overview(game)


def pay(game, place, times):
    if times == 1 and is_free(game, place):
        today(game)[str(place.ID)] = today(game).get(str(place.ID), 0) + 1
        hunt(game)["free"][str(place.ID)] = free_again(place.freeCD)
        return
    needed, gems = (place.itemNum, place.oneNum) if times == 1 else (place.itemTenNum, place.tenNum)
    bag = game.fields("GC_Show_ItemBagInfo_List")["showItemBagList"]
    if place.isDiamond and sum(stack["count"] for stack in bag if stack["itemId"] == place.itemID) < needed:
        game.pay(Kind.Diamond, 0, gems)
    else:
        game.pay(place.itemType, place.itemID, needed)


def gain_luck(game, times):
    """What each find brings. A full bar pays its prize, and another one takes its place, for which the rest of the luck counts."""
    state, gains = hunt(game), []
    for _ in range(times):
        critical = random.random() < CRITICAL
        gains.append({"luck": random.randint(*LUCK) * (FACTOR if critical else 1), "criticalStrike": int(critical)})
    state.update(luck=state["luck"] + sum(gain["luck"] for gain in gains), gained=now())
    while state["luck"] >= (prize := table("luckyPropsTemplateVO")[state["prop"]]).luckyValue:
        game.give(prize.itemType, prize.itemID, prize.itemNum)
        game.push("GC_Get_Luck_Prop_Id", {"luckyPropsId": prize.ID})
        state.update(luck=state["luck"] - prize.luckyValue, prop=draw(table("luckyPropsTemplateVO").rows).ID)
    return gains


def news(game):
    """The latest great finds, the player's own among them."""
    found, drops = list(hunt(game).get("finds", [])), table("ItemLibraryTemplateVO").where(isImportant=1)
    for time, key, chance in contests.lately("treasures", INTERVAL, NEWS):
        found.append({"msgId": chance.choice(drops).ID, "roleName": who(game, key).name, "msgTime": time})
    return "GC_Get_Lottery_BroadCast", {"lotteryMsgList": sorted(found, key=lambda find: -find["msgTime"])[:NEWS]}


@rule
def CG_Get_Lottery_BroadCast(game, request):
    yield news(game)


@rule
def CG_Lottery(game, request):
    place = places()[request.id]
    if request.times not in (1, 10):
        raise Refused()
    pay(game, place, request.times)
    found = [draw(table("ItemLibraryTemplateVO").where(libraryID=place.library)) for _ in range(request.times)]
    game.give_all([(row.itemType, row.itemID, row.itemNum) for row in found])
    gains, state = gain_luck(game, request.times), hunt(game)
    yield "GC_Lottery", {"id": place.ID, "luck": state["luck"], "luckypropsid": state["prop"], "lotteryLuckList": gains,
                         "lotteryRewardList": [{"itemType": row.itemType, "itemId": row.itemID, "itemCount": row.itemNum}
                                               for row in found]} | free(game, place)
    if great := [{"msgId": row.ID, "roleName": role(game)["name"], "msgTime": now()} for row in found if row.isImportant]:
        state["finds"] = (great + state.get("finds", []))[:NEWS]
        yield news(game)


@rule
def CG_Ref_Prop(game, request):
    """The prize is exchanged, and the luck for it is gone."""
    state, exchanged = hunt(game), today(game).get("exchanged", 0)
    paid = exchanged + 1 - privileges(game).treasureTimes
    if paid > 0:
        prices = table("luckyRefreshTemplateVO")
        game.pay(Kind.Diamond, 0, prices[min(paid, len(prices))].cost)
    today(game)["exchanged"] = exchanged + 1
    others = [row for row in table("luckyPropsTemplateVO").rows if row.ID != state["prop"]]
    state.update(luck=0, prop=draw(others).ID)
    yield "GC_Ref_Prop", {"luckypropsid": state["prop"]}
    yield "GC_Show_Lottery", overview(game)
