"""Purchases for money, of which none moves here: a direct charge is granted, and so is an order once the client asks
for its goods."""
from kit import *

CARD_DAYS = {1: 30, 2: 36500, 3: 7}  # by the product's isMonthCard
WAITS, DELIVERED = 0, 1
PURCHASES = []


def purchase(function):
    """function(game, row) runs for each product that is paid, and does nothing if it isn't its own."""
    PURCHASES.append(function)
    return function


@purchase
def extend_card(game, row):
    """A card runs on from its end."""
    if row.isMonthCard not in CARD_DAYS:
        return
    cards = game.fields("GC_Show_MonthCard_Info")["monthCardList"]
    card = next((each for each in cards if each["rechargeId"] == row.statusID), None)
    if not card:
        card = {"rechargeId": row.statusID, "status": 0, "endTime": 0, "historyBuyTimes": 0}
        cards.append(card)
    card["endTime"] = max(card["endTime"], now()) + CARD_DAYS[row.isMonthCard] * DAY
    card["historyBuyTimes"] += 1
    game.push("GC_Update_MonthCard_Info", {"monthCardList": card})


def deliver(game, row):
    game.give(Kind.Diamond, 0, row.awardNum)
    game.give(Kind.vipnumber, 0, row.getVIPExp)
    for follow in PURCHASES:
        follow(game, row)


@rule
def CG_Charge_Direct(game, request):
    row = table("ChargeTemplateVO").get(request.chargeId)
    if not row:
        raise Refused()
    deliver(game, row)


@rule
def CG_Check_Charge_Status(game, request):
    orders = game.state("orders")
    last, waiting = orders.get("last", 0), orders.get("open", {})
    states = []
    for order in request.chargeNoInfoList:
        product = waiting.pop(str(order["chargeNo"]), None)
        for row in table("ChargeTemplateVO").where(statusID=product)[:1]:
            deliver(game, row)
        states.append({"chargeNo": order["chargeNo"], "status": DELIVERED if order["chargeNo"] <= last else WAITS})
    yield "GC_Check_Charge_Status", {"chargeNoStateInfoList": states}
