"""Four small events: red envelopes with gifts and with a share of the bought gems, the masquerade with boxes for what is bought and
spent, the exchanges of things, and the bargain that any purchase completes."""
from clock import fitting
from kit import *
from rules import activities, mail
from rules.activities import edition, required
from rules.charge import purchase

STARS, BACK, MASQUERADE, TRADE, GEAR = 360, 361, 378, 31, 381  # types of activities
ENVELOPE_DAYS, SHARE = 7, 10  # one in so many bought gems comes back, on the days after
GIFTS = [403, 407, 401, 402]  # items in the envelopes of the stars, which come one every evening
BOXES = [  # gems to buy, gems to spend, rewards
    (300, 0, [(Kind.Silver, 1, 30000)]), (1000, 0, [(Kind.NormalItem, 201, 4)]), (3000, 0, [(Kind.NormalItem, 202, 3)]),
    (0, 300, [(Kind.NormalItem, 104, 8)]), (0, 1000, [(Kind.NormalItem, 1002, 40)]), (0, 3000, [(Kind.NormalItem, 202, 2)]),
    (3000, 3000, [(Kind.NormalItem, 405, 1), (Kind.Diamond, 0, 500)])]
RUNS, COMPLETED, TAKEN = 1, 2, 3  # the status of the bargain
BARGAIN_DAYS = 2
MASQUERADE_DOT, ENVELOPE_DOT = 25, 216


def day_within(activity):
    return this_day() - day_of(activity["startTime"]) + 1


@rule
def CG_GET_RECHARGE_GIFT_DATA(game, request):
    activity = required(game, BACK)
    bought = edition(game, "envelopes", activity).get("bought", {})
    yield "GC_GET_RECHARGE_GIFT_DATA", {
        "day": ENVELOPE_DAYS, "afterDay": min(day_within(activity), ENVELOPE_DAYS), "lastTime": (activity["endTime"] - now()) // 1000,
        "desc": "envelopes_back_about",
        "beanList": [{"day": int(day), "diamond": gems // SHARE} for day, gems in bought.items()]}


def send_envelopes(game, activity, last_day):
    """The gems of each day up to this one, once."""
    state = edition(game, "envelopes", activity)
    paid = state.setdefault("paid", {})
    for day, gems in state.get("bought", {}).items():
        due = gems // SHARE - paid.get(day, 0)
        if due > 0 and int(day) <= last_day:
            paid[day] = gems // SHARE
            with game.at(day_begins(day_of(activity["startTime"]) + int(day) - 1)):
                mail.send(game, "function_red_envelopes", "Envelopes_Mail", [reward(Kind.Diamond, 0, due)], day)


@after("CG_Sys_GetTime")
def send_todays_envelope(game, name):
    activity = activities.of_type(game, BACK)
    if activity:
        send_envelopes(game, activity, day_within(activity))


@activities.left(BACK)
def send_last_envelopes(game, activity):
    """Also those for the days after the event, before its next edition begins."""
    send_envelopes(game, activity, ENVELOPE_DAYS)
    return []


def star_gifts(activity):
    """One each evening, whenever the event has begun."""
    first = day_of(activity["startTime"])
    return {id: day_begins(first + place) + 14 * HOUR for place, id in enumerate(GIFTS)}


@dot(ENVELOPE_DOT)
def gift_waits(game):
    activity = activities.of_type(game, STARS)
    if not activity:
        return False
    taken = edition(game, "starGifts", activity).get("taken", [])
    return any(id not in taken and time <= now() for id, time in star_gifts(activity).items())


@rule
def CG_GET_STARGIFTBAG_DATA(game, request):
    activity = required(game, STARS)
    taken = edition(game, "starGifts", activity).get("taken", [])
    yield "GC_GET_STARGIFTBAG_DATA", {
        "activityId": activity["activityId"], "startTime": fitting(activity["startTime"] // 1000),
        "endTime": fitting(activity["endTime"] // 1000), "desc": "envelopes_star_about",
        "beanList": [{"itemId": id, "picId": table("ItemTemplateVO")[id].piture, "status": int(id in taken), "time": fitting(time // 1000)}
                     for id, time in star_gifts(activity).items()]}


@rule
def CG_GET_STARGIFTBAG(game, request):
    activity = required(game, STARS)
    taken, time = edition(game, "starGifts", activity).setdefault("taken", []), star_gifts(activity).get(request.itemId)
    if request.itemId in taken or not time or time > now():
        raise Refused()
    taken.append(request.itemId)
    game.give(Kind.GoodieBag, request.itemId, 1)
    yield "GC_GET_STARGIFTBAG", {"itemId": request.itemId}


def progress(game, activity):
    state = edition(game, "masquerade", activity)
    return {"recharge": state.get("bought", 0), "cost": activities.since_it_began(game, activity, "gems spent"),
            "taken": state.setdefault("taken", [])}


def masquerade(game):
    """The running event, and what the player has done in it."""
    activity = required(game, MASQUERADE)
    return activity, progress(game, activity)


@activities.left(STARS)
def left_gifts(game, activity):
    taken = edition(game, "starGifts", activity).setdefault("taken", [])
    waiting = [id for id in star_gifts(activity) if id not in taken]
    taken += waiting
    return [reward(Kind.GoodieBag, id, 1) for id in waiting]


def ready_boxes(done):
    return [id for id, (buy, spend, _) in enumerate(BOXES, 1)
            if id not in done["taken"] and done["recharge"] >= buy and done["cost"] >= spend]


@dot(MASQUERADE_DOT)
def box_waits(game):
    activity = activities.of_type(game, MASQUERADE)
    return bool(activity) and bool(ready_boxes(progress(game, activity)))


@activities.left(MASQUERADE)
def left_boxes(game, activity):
    done = progress(game, activity)
    waiting = ready_boxes(done)
    done["taken"] += waiting
    return [reward(*each) for id in waiting for each in BOXES[id - 1][2]]


@rule
def CG_Show_Belles(game, request):
    activity, done = masquerade(game)
    yield "GC_Show_Belles", {
        "recharge": done["recharge"], "cost": done["cost"], "beginTime": activity["startTime"], "endTime": activity["endTime"],
        "list": [{"id": id, "recharge": buy, "cost": spend, "status": int(id in done["taken"]),
                  "rewardList": [reward(*each) for each in rewards]} for id, (buy, spend, rewards) in enumerate(BOXES, 1)]}


@rule
def CG_Get_Belles_Award(game, request):
    _, done = masquerade(game)
    if not 1 <= request.id <= len(BOXES) or request.id in done["taken"]:
        raise Refused()
    buy, spend, rewards = BOXES[request.id - 1]
    if done["recharge"] < buy or done["cost"] < spend:
        raise Refused()
    done["taken"].append(request.id)
    game.give_all(rewards)
    yield "GC_Get_Belles_Award", {"id": request.id}


def trade(game):
    activity = activities.of_type(game, TRADE)
    done = edition(game, "trade", activity).setdefault("done", {}) if activity else {}
    return {"activityId": TRADE, "lastTime": activities.time_left(game, TRADE) // 1000,
            "infoList": [{"activityId": TRADE, "exchangeId": int(id), "exchangeNum": count} for id, count in done.items()]}


@at_login
def GC_Exchange_Data(game):
    yield trade(game)


@rule
def CG_Exchange_Data(game, request):
    yield "GC_Exchange_Data", trade(game)


@rule
def CG_Request_Exchange(game, request):
    row = table("ActivityExchangeTemplateVO")[request.exchangeId]
    done = edition(game, "trade", required(game, TRADE)).setdefault("done", {})
    done[str(row.exchangeId)] = done.get(str(row.exchangeId), 0) + 1
    if done[str(row.exchangeId)] > row.time:
        raise Refused()
    for cost in row.costs:
        game.pay(*cost)
    game.give(row.rewardType, row.rewardId, row.rewardNum)
    yield "GC_Request_Exchange", {"activityId": TRADE, "exchangeId": row.exchangeId}


@rule
def CG_Do_Equip_Exchage(game, request):
    required(game, GEAR)
    row = table("EquipExchangeTemplateVO")[request.id]
    game.pay(row.itemType1, row.itemId1, row.itemNum1)
    game.give(row.rewardType, row.rewardId, row.rewardNum)
    yield "GC_Do_Equip_Exchage", {"id": row.exchangeId}


def bargain(game):
    """One after the other, or after some `pauseDays` of the player's file, in which there is none. What was paid for comes by mail."""
    state, offers = game.state("bargain"), [row.saleID for row in table("SaleList").rows]
    if state.get("end", 0) <= now():
        if state.get("status") == COMPLETED:
            state["status"] = TAKEN
            with game.at(state["end"]):
                mail.send(game, "City_Bargain", "Event_MailLeftText",
                          [reward(*each) for each in table("SaleList")[state["offer"]].rewards if each[0]])
        if state.get("end", 0) + state.get("pauseDays", 0) * DAY > now():
            return {}
        following = offers.index(state["offer"]) + 1 if state.get("offer") in offers else 0
        state.update(end=now() + BARGAIN_DAYS * DAY, status=RUNS, offer=offers[following % len(offers)])
    return {"seckillid": state["offer"], "surplustime": state["end"] - now(), "status": state["status"]}


@after("*")
def tell_of_the_next_bargain(game, name):
    """The client asks for it when one has ended, but not after a pause."""
    state = game.player.state.get("bargain", {})
    if game.login.dots and "pauseDays" in state and state["end"] <= now() and bargain(game):
        game.push("GC_Get_SeckillCharge", bargain(game))


@at_login
def GC_Get_SeckillCharge(game):
    yield bargain(game)


@rule
def CG_Open_Charge(game, request):
    yield "GC_Get_SeckillCharge", bargain(game) if "offer" in game.state("bargain") else {}


@rule
def CG_Get_SeckillReward(game, request):
    if game.state("bargain").get("status") != COMPLETED:
        raise Refused()
    game.state("bargain")["status"] = TAKEN
    game.give_all(table("SaleList")[game.state("bargain")["offer"]].rewards)
    yield "GC_Get_SeckillReward"


@purchase
def count_purchase(game, row):
    for type, topic in ((BACK, "envelopes"), (MASQUERADE, "masquerade")):
        with activities.of_purchase(game, type) as activity:
            if not activity:
                continue
            state = edition(game, topic, activity)
            if type == MASQUERADE:
                state["bought"] = state.get("bought", 0) + row.awardNum
            else:
                days, next_day = state.setdefault("bought", {}), str(min(day_within(activity) + 1, ENVELOPE_DAYS))
                days[next_day] = days.get(next_day, 0) + row.awardNum
    state, moment = game.state("bargain"), game.moment or now()
    if "offer" in state and state["end"] <= moment:
        bargain(game)  # the next one
    if state.get("status") == RUNS and moment < state["end"]:
        state["status"] = COMPLETED
        game.push("GC_Get_SeckillCharge", bargain(game))
