"""What VIP levels bring: a gift every day, and gifts for money."""
from kit import *
from rules import shop
from rules.charge import purchase
from rules.role import privileges, role

GIFT_SHOP = 20
GIFT_DOT = 13


def gift(game):
    """The day's, of the player's level, which has the row after its number; 0 if there is none."""
    return privileges(game).vipDailyGift


@dot(GIFT_DOT)
def gift_waits(game):
    return bool(gift(game)) and "level" not in game.state("vipGift", this_day)


@rule
def CG_Show_VipDailyGift(game, request):
    yield "GC_Show_VipDailyGift", {"isDraw": int("level" in game.state("vipGift", this_day))}


@rule
def CG_Draw_VipDailyGift(game, request):
    state, level = game.state("vipGift", this_day), role(game)["vipLv"]
    if "level" in state:
        raise Refused()
    state["level"] = level
    yield "GC_Draw_VipDailyGift", {"isDraw": 1}
    inside = table("giftTemplateVO")[table("ItemTemplateVO")[gift(game)].useID].rewards
    yield "GC_Sys_Reward", {"rewardList": game.give_all(inside)}


@purchase
def gift_for_money(game, product):
    for row in table("PvPshopTemplateVO").where(shopType=GIFT_SHOP, chargeID=product.statusID):
        bought = shop.purchases(game)
        bought[str(row.ID)] = bought.get(str(row.ID), 0) + 1
        game.push("GC_Buy_Mall", {"mallInfo": shop.mall_info(game, row)})
        game.push("GC_Sys_Reward", {"rewardList": [game.give(row.itemType, row.itemID, row.theNumber)]})
        return True
