"""Packs for money or gems: those that activities list, and the resident ones, which begin anew by themselves."""
from clock import until_day
from kit import *
from rules import activities, charge_operator_gift, mail
from rules.charge import purchase
from rules.role import role

DAILY, WEEKLY, MONTHLY, GROWTH, LEVEL, CHOICE = 189, 151, 152, 153, 156, 217  # types of activities
BOXES, BAGS, DEALS = activities.BOXES, 461, 367
EVER = 36500  # days
UNLOCKED = LEVEL, activities.STAGE_PACKS, activities.TOWER_PACKS, activities.VIP_PACKS
DAYS = {DAILY: 1, WEEKLY: 7, MONTHLY: 28, GROWTH: 7, CHOICE: 28} | dict.fromkeys(UNLOCKED, EVER)
FOR_ITEM = 2  # a gift's mode
CAN_BUY, BOUGHT, NOT_REACHED = 0, 1, 2  # a gift's status
OPEN, READY, DONE = 0, 1, 2  # a rewardState
CHOOSING, RUNNING = 1, 2  # whether the player still chooses a pack
CHOSEN_FOR = 3 * DAY  # how long a pack that was chosen can be bought
EXCHANGES = {1: 446, 2: 468}  # types of activities, by the number that a request gives
TOTAL_PRIZE = (Kind.Diamond, 0, 500)  # for the money that all packs have brought together
PRIZE_DOT, BIG_PRIZE = 72, 2  # a part of the dot
BAG_DOT = 63
DOT, FREE_GIFTS = 70, {1: WEEKLY, 2: MONTHLY, 7: DAILY}  # by the part of the dot


def period(game, type):
    """What was bought since a period's first day. Weeks begin on Monday."""
    first = (this_day() - 1) // DAYS[type] * DAYS[type] + 1
    state = game.state("packs").setdefault(str(type), {})
    if state.get("first") != first:
        prizes = int(state.get("money", 0) // table("RefreshConstantTemplateVO")[1].amountMoney)
        ended = state.get("first", first) + DAYS[type]
        state.clear()
        state.update(first=first, bought={})
        if prizes:
            with game.at(day_begins(ended)):
                mail.send_left(game, "event_choice_01", [TOTAL_PRIZE] * prizes)
    return state


@after("CG_Sys_GetTime")
def end_choice(game, _):
    """What was earned comes by mail with the period's end, not once the player looks there again."""
    period(game, CHOICE)


def end_of(state, type):
    return now() + until_day(state["first"] + DAYS[type])


def gifts(type):
    return table("GiftsTemplateVO").where(TypeID=type)


def unlocked_packs(game, type):
    """(row, end) of those on sale: each for a day once the player has got so far."""
    since = game.state("levels") if type == LEVEL else game.state("milestones").get(str(type), {})
    ends = [(row, since.get(str(row.openCondition), 0) + DAY) for row in gifts(type)]
    bought = period(game, type)["bought"]
    return [(row, end) for row, end in ends if end > now() and bought.get(str(row.ID), 0) < row.Limit]


def gift_list(game, type):
    """How far each pack has been bought. A growth pack opens once those before it are sold out."""
    if type in UNLOCKED:
        return [{"id": row.ID, "status": CAN_BUY, "getBugTimes": 0, "surplusTime": end} for row, end in unlocked_packs(game, type)]
    state, beans, waits = period(game, type), [], False
    for row in gifts(type):
        bought = state["bought"].get(str(row.ID), 0)
        reached = type != GROWTH or role(game)["lv"] >= row.openCondition and not waits
        waits = waits or type == GROWTH and bought < row.Limit
        status = NOT_REACHED if not reached else CAN_BUY if bought < row.Limit else BOUGHT
        beans.append({"id": row.ID, "status": status, "getBugTimes": bought, "surplusTime": end_of(state, type) - now()})
    return beans


def resident(game, type):
    """The answer that shows a resident activity."""
    state = period(game, type)
    shown = {"activityId": type, "startTime": end_of(state, type) - DAYS[type] * DAY, "endTime": end_of(state, type)}
    if type != CHOICE:
        return "GC_Resident_Activity", shown | {"activityGiftBeanList": gift_list(game, type)}
    chosen = state.get("chosen", {})
    if chosen and chosen["end"] <= now():
        chosen = state["chosen"] = {}
    fields = {"status": CHOOSING, "activityId": type, "totalMoney": f"{state.get('money', 0):g}",
              "activityGiftBeanList": gift_list(game, type)}
    if chosen:
        row = table("GiftsTemplateVO")[chosen["id"]]
        bought = state["bought"].get(str(row.ID), 0)
        fields |= {"status": RUNNING, "sourceGiftId": row.ID, "itemRewardList": {
            "startTime": chosen["end"] - CHOSEN_FOR, "endTime": min(chosen["end"], shown["endTime"]), "limitTimes": row.Limit,
            "activityGiftBeanList": {"id": row.statusID, "getBugTimes": bought},
            "addRewardData": [reward(*each) for each in row.rewards]}}
    return "GC_ResetCopy_ActivityInfo", fields


@dot(DOT)
def something_is_free(game):
    def waits(row):
        is_free = row.mode == FOR_ITEM and not row.costitemNum
        return is_free and period(game, row.TypeID)["bought"].get(str(row.ID), 0) < row.Limit

    return {part: any(map(waits, gifts(type))) for part, type in FREE_GIFTS.items()}


def hand_out(game, row):
    """Gives the player what is in a pack that has been paid."""
    if row.TypeID in UNLOCKED and row.ID not in [pack.ID for pack, _ in unlocked_packs(game, row.TypeID)]:
        raise Refused(GONE)
    bought = period(game, row.TypeID)["bought"]
    bought[str(row.ID)] = bought.get(str(row.ID), 0) + 1
    if bought[str(row.ID)] > row.Limit:
        raise Refused()
    rewards = game.give_all(row.rewards)
    game.push(*resident(game, row.TypeID))
    game.push("GC_Sys_Reward", {"rewardList": rewards})


@after("*")
def offer_unlocked_packs(game, name):
    """At once, since the client asks only when it comes to the city, but not while a fight is still to be shown."""
    if not game.login.dots or name == "CG_Tower_Fight" or not (game.player.state.get("levels") or game.player.state.get("milestones")):
        return
    for type in UNLOCKED:
        offered, told = [row.ID for row, _ in unlocked_packs(game, type)], game.state("packsOffered")
        if offered != told.get(str(type), []):
            told[str(type)] = offered
            game.push(*resident(game, type))


@rule
def CG_Resident_Info(game, request):
    """The page of growth packs would be empty before the first of them has opened."""
    has_grown = any(pack["status"] != NOT_REACHED for pack in gift_list(game, GROWTH))
    types = [type for type in DAYS if type != GROWTH or has_grown]
    yield "GC_Resident_Info", {"functionIdList": types, "endTime": [end_of(period(game, type), type) for type in types],
                               "giftKeyList": charge_operator_gift.keys(game)}


@rule
def CG_Resident_Activity(game, request):
    if request.activityId in DAYS:
        yield resident(game, request.activityId)


@rule
def CG_Resident_GiftBuy(game, request):
    row = next(iter(table("GiftsTemplateVO").where(statusID=request.statusId)), None)
    if not row or row.mode != FOR_ITEM:
        raise Refused()
    game.pay(row.coinType, 0, row.costitemNum)
    hand_out(game, row)
    yield "GC_Resident_GiftBuy"


@rule
def CG_ResetCopy_Activity(game, request):
    state = period(game, CHOICE)
    if state.get("chosen") or request.giftsId not in [bean["id"] for bean in gift_list(game, CHOICE) if bean["status"] == CAN_BUY]:
        raise Refused()
    state["chosen"] = {"id": request.giftsId, "end": now() + CHOSEN_FOR}
    yield resident(game, CHOICE)


def choice_prize_waits(game):
    return period(game, CHOICE).get("money", 0) >= table("RefreshConstantTemplateVO")[1].amountMoney


@rule
def CG_ResetCopy_GetTotalAward(game, request):
    if not choice_prize_waits(game):
        raise Refused()
    period(game, CHOICE)["money"] -= table("RefreshConstantTemplateVO")[1].amountMoney
    yield resident(game, CHOICE)
    yield "GC_ResetCopy_GetTotalAward"
    yield "GC_Sys_Reward", {"rewardList": [game.give(*TOTAL_PRIZE)]}


@purchase
def resident_pack(game, product):
    """Whatever is paid fills the bar of the packs that can be chosen."""
    state = period(game, CHOICE)
    state["money"] = state.get("money", 0) + round(product.chargeRmb)
    packs = table("GiftsTemplateVO").where(statusID=product.statusID)
    for row in packs:
        hand_out(game, row)
    game.push(*resident(game, CHOICE))
    return bool(packs)


def is_pack(activity, entry):
    """Others lead elsewhere, by numbers that may be those of products."""
    return activity["type"] in (BOXES, BAGS) or "#" in str(entry.get("progress"))


def listed_packs(game, product):
    """(activity, entry) of what this product buys."""
    for activity in activities.running(game).values():
        if "kind" in activity:
            for entry in activities.entries(game, activity).values():
                if is_pack(activity, entry) and str(product.statusID) in (entry.get("jumpTo"), str(entry.get("statusId"))):
                    yield activity, entry


def take(activity, entry):
    """Marks one as bought."""
    if activity["type"] == BOXES and entry["rewardState"] == READY:
        entry["rewardState"] = DONE
    elif activity["type"] == BAGS and entry["rewardState"] == READY:
        entry["progress"] -= 1
        entry["rewardState"] = READY if entry["progress"] else DONE
    elif "#" in str(entry["progress"]):
        bought, limit = map(int, entry["progress"].split("#"))
        if bought >= limit:
            raise Refused()
        entry["progress"] = f"{bought + 1}#{limit}"
    else:
        raise Refused()


@purchase
def listed_pack(game, product):
    packs = list(listed_packs(game, product))
    for activity, entry in packs:
        take(activity, entry)
        shown = activities.detail(game, activity)
        if activity["type"] == BOXES and all(box["rewardState"] == DONE for box in shown["activityItemBeanList"]):
            shown["globalRewardState"] = READY
        rewards = entry.get("itemRewardList") or [slot["itemReward"] for slot in entry["giftPosList"]]
        game.push(activity["kind"], shown)
        game.push("GC_Sys_Reward", {"rewardList": game.give_all(rewards)})
    return bool(packs)


@activities.renewed(DEALS)
def begin_with_the_day(game, activity):
    """As all else that is new every day."""
    activity.update(startTime=day_begins(this_day()), endTime=day_begins(this_day() + 1))


@purchase
def day_deal(game, product):
    deal, activity = table("DayRechargeTemplateVO").get(product.statusID), activities.of_type(game, DEALS)
    if not deal or not activity:
        return False
    shown = activities.detail(game, activity)
    if deal.ID in shown["charge"]:
        raise Refused()
    shown["charge"].append(deal.ID)
    game.give(deal.itemType, deal.itemId, deal.itemNum)
    game.push(activity["kind"], shown)
    game.push("GC_Trigger_Daily_Deal", {"charge": deal.ID})
    game.push("GC_Sys_Reward", {"rewardList": []})  # of what the purchase itself gives
    return True


@rule
def CG_Every_Day_Charge_Reward(game, request):
    activity = activities.of_type(game, BOXES)
    shown = activities.detail(game, activity) if activity else {}
    if shown.get("globalRewardState") != READY:
        raise Refused()
    rewards = activities.for_all(activity, shown)
    yield "GC_Every_Day_Charge_Reward", {"state": DONE}
    yield "GC_Sys_Reward", {"rewardList": game.give_all(rewards)}


@dot(PRIZE_DOT)
def big_prize_waits(game):
    activity = activities.of_type(game, BOXES)
    return {BIG_PRIZE: bool(activity) and activities.detail(game, activity).get("globalRewardState") == READY}


@dot(BAG_DOT)
def free_bag_waits(game):
    activity = activities.of_type(game, BAGS)
    return bool(activity) and any(not bag["statusId"] and bag["rewardState"] != DONE for bag in activities.entries(game, activity).values())


@activities.left(BAGS)
def left_bags(game, activity):
    """A free one comes with the first choice for each place, if nobody has made another."""
    for bag in activities.entries(game, activity).values():
        if not bag["statusId"] and bag["rewardState"] == OPEN:
            for place in filter(is_chosen, bag["giftPosList"]):
                choices = table("GiftBagBoxTemplateVO").where(boxID=place["boxId"])
                put(place, next(row for row in choices if row.vipOpen <= role(game)["vipLv"]))
            bag["rewardState"] = READY
    return activities.left_ready(game, activity)


def is_chosen(place):
    """What else a bag holds is fixed."""
    return place["boxId"]


def put(place, row):
    place["itemReward"] = reward(row.itemType, row.itemId, row.item)


@rule
def CG_CustomizedGiftSelect(game, request):
    """One choice for each of those places, in their order."""
    activity = activities.running(game).get(request.activityId)
    bag = activities.entries(game, activity).get(request.activityItemId) if activity else None
    if not bag or "giftPosList" not in bag:
        raise Refused()
    places = list(filter(is_chosen, bag["giftPosList"]))
    if bag["rewardState"] == DONE or len(places) != len(request.giftBagBoxId):
        raise Refused()
    for place, choice in zip(places, request.giftBagBoxId):
        row = table("GiftBagBoxTemplateVO").get(choice)
        if not row or row.boxID != place["boxId"] or role(game)["vipLv"] < row.vipOpen:
            raise Refused()
        put(place, row)
    bag["rewardState"] = READY
    yield activity["kind"], activities.detail(game, activity)


@rule
def CG_Exchange_Activity(game, request):
    activity = activities.of_type(game, EXCHANGES.get(request.type))
    entry = activities.entries(game, activity).get(request.index) if activity else None
    if not entry:
        raise Refused()
    yield "GC_Exchange_Activity"
    yield from activities.claimed(game, activity, [entry])


@rule
def CG_Select_ActivityItem_Reward(game, request):
    activity = activities.running(game).get(request.activityId)
    target = activities.entries(game, activity).get(request.activityItemId) if activity else None
    if not target or target["rewardState"] == DONE or "optionalItemLibList" not in target:
        raise Refused()
    for pick in request.selectItem:
        places, choice = target["optionalItemLibList"], pick["libPosId"] - 1
        place = places[pick["activityItemPos"] - 1] if 0 < pick["activityItemPos"] <= len(places) else {}
        if place.get("libId") != pick["libId"] or not 0 <= choice < len(place["itemRewardList"]):
            raise Refused()
        place["itemReward"] = place["itemRewardList"][choice]
    yield "GC_Select_ActivityItem_Reward"
    yield activity["kind"], activities.detail(game, activity)


@at_login
def GC_Show_Activity_Box(game):
    yield {"box_state": int(game.state("dailyGift").get("day") == this_day())}


@rule
def CG_Show_Activity_Box(game, request):
    yield "GC_Show_Activity_Box", *GC_Show_Activity_Box(game)


@rule
def CG_Get_Activity_Box(game, request):
    if game.state("dailyGift").get("day") == this_day():
        raise Refused()
    game.state("dailyGift")["day"] = this_day()
    yield "GC_Get_Activity_Box"
    yield "GC_Sys_Reward", {"rewardList": game.give_all([(Kind.Diamond, 0, 20), (Kind.Silver, 0, 3000)])}
