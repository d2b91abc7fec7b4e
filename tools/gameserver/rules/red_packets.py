"""A neighbour's red packet lies in the chat. Its shares are taken one by one, the player's among them."""
import random

from kit import *
from rules import chat
from rules.friends import was_here
from rules.role import role
from rules.shared import rivals

CHANNEL, TAKE_SHARE = 2, 1  # of the chat; what a request does, which otherwise only looks
DOT = 226
SHARES, LARGEST, SMALLEST = 6, 9000, 1200  # of a packet


def packets(game):
    return game.state("redPackets")


def share(game, key, place, time):
    was_here(game, key, time)
    return rivals.shown(game, key, "ChargeFeeRewardBean", robTime=time, itemType=Kind.Silver,
                        itemNum=SMALLEST + (place * 7 + 3) % 5 * (LARGEST - SMALLEST) // 4)


@after("CG_Sys_GetTime")
def neighbour_gives(game, name):
    """Once a day. The neighbours are quick to take some shares."""
    state = packets(game)
    if state.get("day") == this_day() or not chat.chat(game)["lines"]:  # the chat's own talk comes first
        return
    givers = random.Random(this_day()).sample(list(rivals.neighbours(game)), 4)
    line = chat.say(game, givers[0], "", CHANNEL)
    line["giftKey"] = game.new_key()
    state.update(day=this_day(), key=line["giftKey"], taken=[
        share(game, each, place, now()) for place, each in enumerate(givers[1:4])])
    chat.tell(game, line)


def opened(game, key):
    if packets(game).get("key") != key:
        raise Refused()
    return packets(game)["taken"]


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
    yield "GC_Rob_ChargeFee", {
        "chargeFeeCount": SHARES, "robCount": len(taken), "robCostTime": 0,
        "chargeFeeRewardList": [each | {"robBest": int(each["itemNum"] == most)} for each in reversed(taken)]}


@rule
def CG_Click_Best_ChargeFee(game, request):
    mine = own(game, opened(game, request.giftKey))
    if not mine:
        raise Refused()
    mine["clickBest"] = 1
    yield "GC_Click_Best_ChargeFee"
    yield "GC_WorldOut_Content", chat.content(game, [chat.say(game, role(game)["roleKey"], request.bestContext)])
