"""Special offers: some rows of their table, drawn anew each day. Neighbours buy from the same stock."""
import random

from clock import until_day
from kit import *
from rules.role import role

SHOWN = 8  # offers a day


def left(shop, row):
    """Of the day's stock. Of some goods the neighbours buy all before the day is over."""
    chance = random.Random(f"{this_day()} {shop} {row.ID}")
    stock, pace = chance.randint((row.stock + 2) // 3, row.stock), chance.uniform(0.2, 1.5)
    return max(stock - int(stock * pace * (1 - until_day(this_day() + 1) / DAY)), 0)


def offers(game, shop):
    state = game.state("specialOffers").setdefault(str(shop), {})
    if state.get("day") != this_day():
        later = {(row.itemType, row.itemID) for row in table("MysticalShopTemplateVO").rows if row.lvmin > role(game)["lv"]}
        lot = random.Random(this_day() * 100 + shop)
        # The more weight a row has, the likelier it is drawn. What is for later, as the mystery shop's table tells, only fills up
        # a club's few goods.
        drawn = sorted(table("OnSaleShopTemplateVO").where(shopType=shop), reverse=True,
                       key=lambda row: ((row.itemType, row.itemID) not in later, lot.random() ** (1 / max(row.weight, 1))))[:SHOWN]
        state.update(day=this_day(), offers=[{"shopId": row.ID, "isBuy": 0} for row in sorted(drawn, key=lambda row: row.ID)])
    for offer in state["offers"]:
        offer["count"] = max(left(shop, table("OnSaleShopTemplateVO")[offer["shopId"]]) - offer["isBuy"], 0)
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
    if not offer or offer["isBuy"]:
        raise Refused()
    if not offer["count"]:
        raise Refused(GONE)
    row = table("OnSaleShopTemplateVO")[request.shopId]
    if role(game)["clubLv"] < row.clubLevel:
        raise Refused()
    game.pay(row.coinType, 0, row.price)
    gained = game.give(row.itemType, row.itemID, row.theNumber)
    offer.update(isBuy=1, count=offer["count"] - 1)
    yield "GC_Buy_SpecialPriceShop", {"shopType": request.shopType, "specialPriceShopInfo": offer}
    yield "GC_Sys_Reward", {"rewardList": [gained]}
