"""Goods that are bought from the shops' table, such as the refills of stamina."""
from kit import *
from rules.role import role

NO_LIMIT, DAY_LIMIT = 1, 3  # a row's shopModel


def purchases(game):
    """By goods id. Daily limits begin anew each day."""
    state = game.state("mall")
    if state.get("day") != this_day():
        kept = {id: count for id, count in state.get("bought", {}).items()
                if table("PvPshopTemplateVO")[int(id)].shopModel != DAY_LIMIT}
        state.update(day=this_day(), bought=kept)
    return state["bought"]


def mall_info(game, row):
    bought = purchases(game).get(str(row.ID), 0)
    return {"shopId": row.ID, "mallType": row.shopType, "buyCount": bought, "incrementBuyCount": bought}


def unit_price(row, bought):
    steps = bought // row.increasingParameter if row.isIncreasing == 1 and row.increasingParameter else 0
    return row.originalPrice + steps * row.increasingPrice


@at_login
def GC_Show_Mall_List(game):
    yield {"mallInfoList": [mall_info(game, row) for row in table("PvPshopTemplateVO").rows]}


@rule
def CG_Request_Mall_List(game, request):
    yield "GC_Show_Mall_List", next(GC_Show_Mall_List(game))


@rule
def CG_Buy_Mall(game, request):
    row, vip = table("PvPshopTemplateVO").get(request.shopId), role(game)["vipLv"]
    if not row or request.count < 1 or vip < row.vip:
        raise Refused()
    before = mall_info(game, row)["buyCount"]
    after = before + request.count
    if row.shopModel != NO_LIMIT and after > row[f"v{vip}" if vip else "purchaseQuantity"]:
        raise Refused()
    game.pay(row.sellType, row.sellID, sum(unit_price(row, bought) for bought in range(before, after)))
    game.give(row.itemType, row.itemID, row.theNumber * request.count)
    purchases(game)[str(row.ID)] = after
    yield "GC_Buy_Mall", {"mallInfo": mall_info(game, row)}
