"""The gold workshop: gold for nothing now and then, and more of it for gems."""
from kit import *
from rules.functions import is_open
from rules.role import role

FUNCTION, DOT = 157, 29
FREE, AGAIN = 1, 8 * HOUR  # the way that costs nothing, and how long until it can be used again
PAID = {2: ("freeGold1Num", 5), 3: ("freeGold2Num", 2)}  # the constant with the price, and how often a day


def workshop(game):
    state = game.state("goldWorkshop")
    if state.get("day") != this_day():
        state.update(day=this_day(), left={str(way): times for way, (_, times) in PAID.items()})
    return state


@dot(DOT)
def gold_waits(game):
    return is_open(game, FUNCTION) and workshop(game).get("freeAt", 0) <= now()


@rule
def CG_Show_Goldmetallurgy(game, request):
    state = workshop(game)
    yield "GC_Show_Goldmetallurgy", {"surplusTime": max(0, state.get("freeAt", 0) - now()),
                                     "domondTimes2": state["left"]["2"], "domondTimes3": state["left"]["3"]}


@rule
def CG_Receive_Goldmetallurgy(game, request):
    state, way = workshop(game), request.type
    if way == FREE:
        if state.get("freeAt", 0) > now():
            raise Refused()
        state["freeAt"] = now() + AGAIN
    elif way in PAID and state["left"][str(way)]:
        state["left"][str(way)] -= 1
        game.pay(Kind.Diamond, 0, getattr(constants(), PAID[way][0]))
    else:
        raise Refused()
    vip = next(iter(table("VipPrivilegeTemplateVO").where(vipLv=role(game)["vipLv"])), None)
    bonus = getattr(vip, f"gold{way}RewardRatio") if vip else 0
    base = getattr(table("PlayerExpTemplateVO")[role(game)["lv"]], f"getGold{way}")
    yield "GC_Receive_Goldmetallurgy"
    yield "GC_Sys_Reward", {"rewardList": [game.give(Kind.Silver, 0, base * (WHOLE + bonus) // WHOLE)]}
