"""A first purchase at a good price, within some days of the role's beginning, and gifts on the days after it."""
from kit import *
from rules import campaign
from rules.charge import purchase
from rules.functions import is_open
from rules.role import role

OPEN, DONE = 0, 1  # whether it was bought
FUNCTION = 6
OFFER = 6  # the kind of pop-up


def offer():
    return table("firstChargeConsTemplateVO")[1]


def shown(game):
    """`days` is today's gift, collected or not. After the last one it stands behind them all, and waits."""
    state = game.state("firstPurchase")
    collected = state.get("collected", [])
    waits = this_day() not in collected or len(collected) >= offer().claimTimes
    return {"chargeFirst": DONE if "bought" in state else OPEN, "days": len(collected) + waits, "status": int(waits),
            "surplusTime": role(game)["creatTime"] + offer().failureTime}


@at_login
def GC_Charge_First_By_Day(game):
    yield shown(game)


@after(campaign.STAGE_LOST)
def offer_after_a_defeat(game, name):
    """Once. The offer opens when he comes back to the map from his heroes."""
    state = game.state("firstPurchase")
    if is_open(game, FUNCTION) and not {"bought", "offered"} & state.keys() and shown(game)["surplusTime"] > now():
        state["offered"] = this_day()
        game.push("GC_Send_Dialog", {"typeList": [OFFER]})


@purchase
def first_purchase(game, product):
    state = game.state("firstPurchase")
    if product.statusID != offer().statusID or "bought" in state or shown(game)["surplusTime"] <= now():
        return False
    state["bought"] = this_day()
    gift = table("giftTemplateVO")[table("ItemTemplateVO")[constants().firstRecharge].useID]
    game.push("GC_Sys_Reward", {"rewardList": game.give_all(gift.rewards)})
    game.push("GC_Charge_First_By_Day", shown(game))
    return True


@rule
def CG_Charge_First_Draw(game, request):
    state, record = game.state("firstPurchase"), shown(game)
    if record["chargeFirst"] != DONE or not record["status"] or record["days"] > offer().claimTimes:
        raise Refused()
    state.setdefault("collected", []).append(this_day())
    yield "GC_Charge_First"
    yield "GC_Charge_First_By_Day", shown(game)
    yield "GC_Sys_Reward", {"rewardList": game.give_all(offer().rewards)}
