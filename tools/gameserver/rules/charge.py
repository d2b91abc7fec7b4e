"""Purchases for money, of which none moves here: a direct charge is granted, and so is an order once the client asks
for its goods."""
from kit import *
from rules import mail

CARD_DAYS = {1: 30, 2: 36500, 3: 7}  # by the product's isMonthCard
FIRST_CARDS = {4: 1, 5: 3}  # for newcomers: the card that such a product buys
UNUSED, RUNS = 0, 1  # a card's status
WAITS, DELIVERED = 0, 1  # an order's status
PURCHASES = []  # functions that run for each


def purchase(function):
    """function(game, row) runs for each product that is paid, and returns True if it has handed that one out."""
    PURCHASES.append(function)
    return function


def cards(game):
    """One for each card that is sold, bought or not."""
    held = game.fields("GC_Show_MonthCard_Info")["monthCardList"]
    for row in table("ChargeTemplateVO").rows:
        if row.isMonthCard and all(card["rechargeId"] != row.statusID for card in held):
            held.append({"rechargeId": row.statusID, "status": UNUSED, "endTime": 0, "historyBuyTimes": 0})
    for card in held:
        card["status"] = RUNS if card["endTime"] > now() else UNUSED
    return held


def pay_days(game, card):
    """The card's gems come by mail, also for the days on which the player was away."""
    row = next(iter(table("ChargeTemplateVO").where(statusID=card["rechargeId"])))
    paid, id = game.state("cards").setdefault("paid", {}), str(row.statusID)
    last = min(this_day(), day_of(card["endTime"]) - 1) if card["endTime"] else 0
    days = last - paid.get(id, this_day() - 1)
    if days > 0 and row.monthCardDailyGet:
        moment = day_begins(last) if id in paid else now()  # the first ones come with the card
        paid[id] = last
        with game.at(moment):
            mail.send(game, row.nameLangId, "charge_card_mail", [reward(Kind.Diamond, 0, row.monthCardDailyGet * days)])
    if id in paid and card["endTime"] <= now():
        del paid[id]
        with game.at(card["endTime"]):
            mail.send(game, row.nameLangId, "charge_card_ended", [])


@at_login
def GC_Show_MonthCard_Info(game):
    for card in cards(game):
        pay_days(game, card)
    yield {"monthCardList": cards(game)}


@purchase
def extend_card(game, row):
    """A card runs on from its end."""
    kind = FIRST_CARDS.get(row.isMonthCard, row.isMonthCard)
    if kind not in CARD_DAYS:
        return
    status = next(iter(table("ChargeTemplateVO").where(isMonthCard=kind))).statusID
    card = next(each for each in cards(game) if each["rechargeId"] == status)
    if card["endTime"] <= now():
        game.state("cards").setdefault("paid", {}).pop(str(status), None)
    card["endTime"] = max(card["endTime"], now()) + CARD_DAYS[kind] * DAY
    card["historyBuyTimes"] += 1
    card["status"] = RUNS
    game.push("GC_Update_MonthCard_Info", {"monthCardList": card})
    pay_days(game, card)


def deliver(game, row):
    """Gives the player what he has paid for. One pop-up shows the gems and VIP points together with the goods."""
    bought = game.give_all([(Kind.Diamond, 0, row.awardNum + row.notFirstGive), (Kind.vipnumber, 0, row.getVIPExp)])
    before = len(game.pushed)
    served = [follow(game, row) for follow in PURCHASES]
    if not row.awardNum and not any(served):  # whatever has sold it is over
        raise Refused(GONE)
    if row.awardNum and all(name != "GC_Sys_Reward" for name, _ in game.pushed[before:]):
        game.push("GC_Sys_Reward", {"rewardList": []})
    notices = [fields for name, fields in game.pushed[before:] if name == "GC_Sys_Reward"]
    if notices:
        notices[-1]["rewardList"] = summed(notices[-1]["rewardList"] + [each for each in bought if each["rewardCount"]])


def is_delivered(game, row):
    """Otherwise nothing has changed."""
    before, pushed = game.player.as_now(), list(game.pushed)
    try:
        deliver(game, row)
        return True
    except Refused:
        game.player.go_back(before)
        game.pushed[:] = pushed
        return False


def gems_for(price):
    """What the gem pack of this price brings. Where there is none, it is as much as the next smaller one for its price."""
    pack = max((row for row in table("ChargeTemplateVO").rows if row.notFirstGive and row.chargeRmb <= price),
               key=lambda row: row.chargeRmb)
    return (pack.awardNum + pack.notFirstGive) * round(price) // round(pack.chargeRmb)  # they end in .99


def is_for_sale(game, status):
    """Whether an order for this product can be taken, before anybody pays for it."""
    before = game.player.as_now()
    sold = any(row.vipLimit <= game.fields("GC_Loading_Role", "roleInfoBean")["vipLv"] and is_delivered(game, row)
               for row in table("ChargeTemplateVO").where(statusID=status)[:1])
    game.player.go_back(before)
    return sold


@rule
def CG_Charge_Direct(game, request):
    row = table("ChargeTemplateVO").get(request.chargeId)
    if not row:
        raise Refused()
    deliver(game, row)


@rule
def CG_Check_Charge_Status(game, request):
    last, states = game.state("orders").get("last", 0), []
    for order in request.chargeNoInfoList:
        placed = game.state("orders").get("open", {}).pop(str(order["chargeNo"]), None)
        product, moment = placed if isinstance(placed, list) else (placed, now())  # an older save
        for row in table("ChargeTemplateVO").where(statusID=product)[:1]:
            with game.at(moment):  # what a purchase brings along is promised when it is ordered
                delivered = is_delivered(game, row)
            if not delivered:  # over by now, or paid twice
                mail.send(game, row.nameLangId, "Charge_Late",
                          [reward(Kind.Diamond, 0, gems_for(row.chargeRmb)), reward(Kind.vipnumber, 0, row.getVIPExp)])
        states.append({"chargeNo": order["chargeNo"], "status": DELIVERED if order["chargeNo"] <= last else WAITS})
    yield "GC_Check_Charge_Status", {"chargeNoStateInfoList": states}
