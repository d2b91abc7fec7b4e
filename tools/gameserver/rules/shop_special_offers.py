"""Special offers: some rows of their table, drawn anew each day. Neighbours buy from the same stock."""
import random

from clock import until_day
from kit import *
from rules.role import role

SHOWN = 8  # offers a day


def offers(game, shop):
    state = game.state("specialOffers").setdefault(str(shop), {})
    if state.get("day") != this_day():
        later = {(row.itemType, row.itemID) for row in table("MysticalShopTemplateVO").rows if row.lvmin > role(game)["lv"]}
        lot = random.Random(this_day() * 100 + shop)
        # The more weight a row has, the likelier it is drawn. What is for later, as the mystery shop's table tells, only fills up
        # a club's few goods.
        drawn = sorted(table("OnSaleShopTemplateVO").where(shopType=shop), reverse=True,
                       key=lambda row: ((row.itemType, row.itemID) not in later, lot.random() ** (1 / max(row.weight, 1))))[:SHOWN]
        state.update(day=this_day(), offers=[{"shopId": row.ID, "isBuy": 0, "count": lot.randint(row.stock // 3, row.stock)}
                                             for row in sorted(drawn, key=lambda row: row.ID)])
    return state["offers"]


def shown(game, shop):
    return {"shopType": shop, "reFreshcdTime": until_day(this_day() + 1), "specialPriceShopInfoList": offers(game, shop)}


@rule
def CG_Show_SpecialPriceShop(game, request):
    yield "GC_Show_SpecialPriceShop", shown(game, request.shopType)


@rule
def CG_Refresh_SpecialPriceShop(game, request):
    yield "GC_Show_SpecialPriceShop", shown(game, request.shopType)


@rule
def CG_Buy_SpecialPriceShop(game, request):
    offer = next((each for each in offers(game, request.shopType) if each["shopId"] == request.shopId), None)
    if not offer or offer["isBuy"] or not offer["count"]:
        raise Refused()
    row = table("OnSaleShopTemplateVO")[request.shopId]
    if role(game)["clubLv"] < row.clubLevel:
        raise Refused()
    game.pay(row.coinType, 0, row.price)
    gained = game.give(row.itemType, row.itemID, row.theNumber)
    offer.update(isBuy=1, count=offer["count"] - 1)
    yield "GC_Buy_SpecialPriceShop", {"shopType": request.shopType, "specialPriceShopInfo": offer}
    yield "GC_Sys_Reward", {"rewardList": [gained]}
