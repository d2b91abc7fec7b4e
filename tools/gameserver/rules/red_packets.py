"""A neighbour's red packet lies in the chat. Its shares are taken one by one, the player's among them."""
import random

from kit import *
from rules import chat
from rules.friends import was_here
from rules.people import population, who
from rules.role import role

CHANNEL, TAKE_SHARE = 2, 1  # of the chat; what a request does, which otherwise only looks
DOT = 226
SHARES, LARGEST, SMALLEST = 6, 9000, 1200  # of a packet
QUICK, TAKEN_EVERY = 3, 10 * MINUTE  # neighbours who take theirs at once; when the others come


def packets(game):
    return game.state("redPackets")


def share(game, key, place, time):
    was_here(game, key, time)
    return {"uid": key, "robTime": time, "itemType": Kind.Silver,
            "itemNum": SMALLEST + (place * 7 + 3) % 5 * (LARGEST - SMALLEST) // 4}


@after("CG_Sys_GetTime", "CG_Update_Role")
def neighbour_gives(game, name):
    """Once a day. Some neighbours are quick to take their shares."""
    state = packets(game)
    if state.get("day") == this_day() or not chat.chat(game)["lines"]:  # the chat's own talk comes first
        return
    giver, *takers = company(game, this_day())
    line = chat.say(game, giver, "", CHANNEL)
    line["giftKey"] = game.new_key()
    state.update(day=this_day(), key=line["giftKey"], since=now(), taken=[
        share(game, each, place, now()) for place, each in enumerate(takers[:QUICK])])
    chat.tell(game, line)


def company(game, day):
    """Who gives that day's packet, and who takes of it beside the player."""
    return random.Random(day).sample(list(population.neighbours(game)), SHARES)


def opened(game, key):
    """The shares that are taken by now. The player's is left to him."""
    state = packets(game)
    if state.get("key") != key:
        raise Refused()
    taken, since = state["taken"], state.setdefault("since", now())
    for late, each in enumerate(company(game, state["day"])[1 + QUICK:], 1):
        if since + late * TAKEN_EVERY <= now() and all(known["uid"] != each for known in taken):
            taken.append(share(game, each, len(taken), since + late * TAKEN_EVERY))
    taken.sort(key=lambda each: each["robTime"])
    return taken


def own(game, taken):
    return next((each for each in taken if each["uid"] == role(game)["roleKey"]), None)


def has_share(game, taken):
    return len(taken) < SHARES and not own(game, taken)


@dot(DOT)
def share_waits(game):
    state = packets(game)
    return state.get("day") == this_day() and has_share(game, state["taken"])


@rule
def CG_Show_ChargeFee(game, request):
    yield "GC_Show_ChargeFee", {"chargeFeeRobState": int(has_share(game, opened(game, request.giftKey)))}


@rule
def CG_Rob_ChargeFee(game, request):
    taken = opened(game, request.giftKey)
    if request.chargeFeeOper == TAKE_SHARE and has_share(game, taken):
        mine = share(game, role(game)["roleKey"], len(taken), now())
        taken.append(mine)
        game.give(Kind.Silver, 0, mine["itemNum"])
    most = max(each["itemNum"] for each in taken)
    emptied = taken[-1]["robTime"] - packets(game)["since"] if len(taken) == SHARES else 0
    yield "GC_Rob_ChargeFee", {
        "chargeFeeCount": SHARES, "robCount": len(taken), "robCostTime": emptied,
        "chargeFeeRewardList": [each | who(game, each["uid"]).shown("ChargeFeeRewardBean", robBest=int(each["itemNum"] == most))
                                for each in reversed(taken)]}


@rule
def CG_Click_Best_ChargeFee(game, request):
    mine = own(game, opened(game, request.giftKey))
    if not mine:
        raise Refused()
    mine["clickBest"] = 1
    yield "GC_Click_Best_ChargeFee"
    yield "GC_WorldOut_Content", chat.content(game, [chat.say(game, role(game)["roleKey"], request.bestContext)])
