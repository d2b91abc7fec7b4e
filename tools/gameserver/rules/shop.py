"""Goods that are bought from the shops' table, such as the refills of stamina."""
from clock import until_day
from kit import *
from rules import activities
from rules.role import role

NO_LIMIT, DAY_LIMIT, WEEK_LIMIT = 1, 3, 4  # a row's shopModel
GIFT_SHOP = 9
MOST_AT_ONCE = 9999  # as in the dialog, since each piece may have another price
OFFERS = 1000  # goods from this id on have their days of a better price
TOKENS = 22010, 27010  # for bets: with cheaper ones, the surest would gain
BETTER = 8000, 7500, 9000, 5000  # what is then left of it: the first share that is a whole number


def purchases(game):
    """By goods id. Daily and weekly limits begin anew."""
    state, goods = game.state("mall"), table("PvPshopTemplateVO")
    for limit, period, current in ((DAY_LIMIT, "day", this_day()), (WEEK_LIMIT, "week", this_week())):
        if state.get(period) != current:
            kept = {id: count for id, count in state.get("bought", {}).items()
                    if int(id) in goods and goods[int(id)].shopModel != limit}
            state.update({period: current, "bought": kept})
    return state["bought"]


def mall_info(game, row):
    bought = purchases(game).get(str(row.ID), 0)
    # Of ten such goods, one is cheaper today and another one is marked as selling well.
    has_offers = row.ID > OFFERS and row.shopType != GIFT_SHOP and row.ID not in TOKENS
    lot = (row.ID * 7 + this_day()) % 10 if has_offers else -1
    left = WHOLE if lot else next((share for share in BETTER if row.originalPrice * share % WHOLE == 0), WHOLE)
    return {"shopId": row.ID, "mallType": row.shopType, "buyCount": bought, "incrementBuyCount": bought,
            "isDiscount": int(left < WHOLE), "discount": left, "isHotSale": int(lot == 1)}


def renewals():
    """When each shop with limits sells more again."""
    models = {}
    for row in table("PvPshopTemplateVO").rows:
        models.setdefault(row.shopType, set()).add(row.shopModel)
    next_week = (this_week() + 1) * 7 + 1
    return [{"shopId": shop, "endTime": until_day(this_day() + 1 if DAY_LIMIT in limits else next_week)}
            for shop, limits in models.items() if limits & {DAY_LIMIT, WEEK_LIMIT}]


def unit_price(row, bought):
    """Some goods cost more the more of them the player has bought."""
    steps = bought // row.increasingParameter if row.isIncreasing == 1 and row.increasingParameter else 0
    return row.originalPrice + steps * row.increasingPrice


@at_login
def GC_Show_Mall_List(game):
    yield {"mallInfoList": [mall_info(game, row) for row in table("PvPshopTemplateVO").rows],
           "mallEndTimeBeanList": renewals()}


@rule
def CG_Request_Mall_List(game, request):
    yield "GC_Show_Mall_List", next(GC_Show_Mall_List(game))


def check_event(game, row):
    """What belongs to an event is sold only while that runs."""
    event = table("EventGoodsTemplateVO").get(row.itemID) if row.itemType == Kind.NormalItem else None
    if event:
        activities.required(game, event.activityType)


@rule
def CG_Buy_Mall(game, request):
    row, vip = table("PvPshopTemplateVO").get(request.shopId), role(game)["vipLv"]
    if not row or row.chargeID or not 1 <= request.count <= MOST_AT_ONCE or vip < row.vip or role(game)["lv"] < row.levelLimit:
        raise Refused()
    check_event(game, row)
    info = mall_info(game, row)
    before = info["buyCount"]
    after = before + request.count
    if row.shopModel != NO_LIMIT and after > row[f"v{vip}" if vip else "purchaseQuantity"]:
        raise Refused()
    price = sum(unit_price(row, bought) for bought in range(before, after))
    game.pay(row.sellType, row.sellID, price * info["discount"] // WHOLE)
    gained = game.give(row.itemType, row.itemID, row.theNumber * request.count)
    purchases(game)[str(row.ID)] = after
    yield "GC_Buy_Mall", {"mallInfo": mall_info(game, row)}
    yield "GC_Sys_Reward", {"rewardList": [gained]}
