"""Offers that end soon, most of them for money."""
import random

from kit import *
from rules import activities, mail
from rules.charge import purchase
from rules.role import level_at, role

OPEN, READY, DONE = 0, 1, 2  # a rewardState
REBATE, FLASH, CHAIN, STAGES, PRIZE, HERO_EVENT, THANKS, FESTIVAL = 457, 365, 459, 364, 382, 458, 35, 479  # types of activities
FLASH_DOT = 225
ADVICE_TAKEN = 3  # a lvRecommend
POINTS_PER_PRICE = 10  # of the offers by level, for each unit of money
AWAY = 7 * DAY  # then the player is welcomed back


def paid(activity):
    """Prices end in .99, and goals are round."""
    return round(activity.get("paid", 0))


activities.PARAMS[REBATE] = lambda game: str(paid(activities.of_type(game, REBATE)))


@activities.shows(REBATE)
def show_rebate(game, activity, fields):
    total = paid(activity)
    fields["param"] = str(total)
    for step in fields["activityItemBeanList"]:
        need = int(step["progress"].split("#")[1])
        step["progress"] = f"{total}#{need}"
        step["rewardState"] = step["rewardState"] or int(total >= need)


@activities.shows(FLASH)
def show_flash(game, activity, fields):
    for box in fields["activityItemBeanList"]:
        box["rewardState"] = box["rewardState"] or int(paid(activity) >= int(box["progress"].split("#")[0]))


@dot(FLASH_DOT)
def flash_box_waits(game):
    activity = activities.of_type(game, FLASH)
    return activity and any(box["rewardState"] == READY for box in activities.detail(game, activity)["activityItemBeanList"])


@purchase
def count_money(game, product):
    for type in (REBATE, FLASH):
        with activities.of_purchase(game, type) as activity:
            if activity:
                activity["paid"] = activity.get("paid", 0) + product.chargeRmb
                game.push(activity["kind"], activities.detail(game, activity))
    amounts = game.fields("GC_Loading_Role", "roleResBean")
    amounts["lvPreferential"] += round(product.chargeRmb * POINTS_PER_PRICE)
    game.push("GC_Update_RoleRes", {"roleResBean": amounts})


@purchase
def chain_gift(game, product):
    activity = activities.of_type(game, CHAIN)
    gifts = activities.detail(game, activity)["activityItemBeanList"] if activity else []
    gift = next((each for each in gifts if each["rewardState"] == OPEN), None)
    if gift and gift["param"].split("|")[0] == str(product.statusID):
        gift["rewardState"] = DONE
        game.push(activity["kind"], activities.detail(game, activity))
        game.push("GC_Sys_Reward", {"rewardList": game.give_all(gift["itemRewardList"])})
        return True


@purchase
def stage_gift(game, product):
    activity = activities.of_type(game, STAGES)
    shown = activities.detail(game, activity) if activity else {"charge": 0}
    if shown["charge"] != product.statusID or shown["isGet"]:
        return False
    gifts = shown["seckillGifList"]
    place = next(place for place, gift in enumerate(gifts) if gift["id"] == shown["activityItemId"])
    rewards = game.give_all(gifts[place]["rewardList"])
    if place + 1 < len(gifts):
        shown.update(activityItemId=gifts[place + 1]["id"], charge=gifts[place + 1]["chargeId"])
    else:
        shown["isGet"] = 1
    game.push(activity["kind"], shown)
    game.push("GC_Sys_Reward", {"rewardList": rewards})
    return True


@at_login
def GC_Show_SeckillGift_Detail(game):
    activity = activities.of_type(game, STAGES)
    if activity:
        yield activities.detail(game, activity) | {"islogin": 1}


@rule
def CG_Show_SeckillGift(game, request):
    activity = activities.of_type(game, STAGES)
    if activity:
        activities.detail(game, activity)["isShow"] = int(request.isShow != 0)
    yield "GC_Show_SeckillGift"


# A small card, which the limited offers sell: something at once, and more every day.
SMALL_CARD, DAYS_PART = 447, 3  # the type of activity; where an entry's `param` tells the days
SMALL_CARD_DAILY = Kind.Diamond, 0, 100


@purchase
def begin_small_card(game, product):
    activity = activities.of_type(game, SMALL_CARD)
    for entry in activities.entries(game, activity).values() if activity else ():
        if entry["jumpTo"] == str(product.statusID):
            game.state("smallCard").update(next=this_day() + 1, end=this_day() + 1 + int(entry["param"].split("|")[DAYS_PART]))


@after("CG_Sys_GetTime")
def pay_small_card(game, name):
    """By mail, also for the days on which the player was away."""
    card = game.player.state.get("smallCard")
    if card:
        for _ in mail.owed(game, card["next"], min(this_day() + 1, card["end"]), lambda day: day_begins(day - 1)):
            mail.send(game, "Small_Card", "charge_card_mail", [reward(*SMALL_CARD_DAILY)])
        card["next"] = max(card["next"], min(this_day() + 1, card["end"]))
        if this_day() >= card["end"]:
            del game.player.state["smallCard"]
            with game.at(day_begins(card["end"])):
                mail.send(game, "Small_Card", "charge_card_ended", [])


# The grand prize, in two halves with a wait between. The second one brings the first along again.
PRIZE_PRODUCT, PRIZE_WAIT = 3821, 10 * MINUTE
TOLD = 2  # on odd days the price would be a secret until a wait ends, but here nobody waits before the first half
HALVES = [(Kind.Diamond, 0, 300), (Kind.NormalItem, 201, 3)], [(Kind.Diamond, 0, 600), (Kind.NormalItem, 202, 1)]


def prize(game):
    """Of the day, but whoever has the first half keeps his claim to the second."""
    return game.state("grandPrize", None if game.state("grandPrize").get("bought") == 1 else this_day)


@activities.renewed(PRIZE)
def offer_prize_anew(game, activity):
    prize(game).clear()  # though the day is the same


@rule
def CG_Show_Favorable_Data(game, request):
    state = prize(game) if activities.of_type(game, PRIZE) else {}
    left = state.get("until", 0) - now() if state.get("bought", 0) == 1 else -1
    yield "GC_Show_Favorable_Data", {
        "day": TOLD, "buyNum": state.get("bought", 0), "rechargeId": PRIZE_PRODUCT, "lastTime": max(left, -1),
        "desc": "GrandPrize_About",
        "list1": [reward(*each) for each in HALVES[0]], "list2": [reward(*each) for each in HALVES[1]]}


@purchase
def half_a_prize(game, product):
    if product.statusID != PRIZE_PRODUCT:
        return False
    activities.required(game, PRIZE)
    state = prize(game)
    if state.get("bought", 0) > 1 or state.get("until", 0) > now():
        raise Refused()
    state.update(bought=state.get("bought", 0) + 1, until=now() + PRIZE_WAIT, period=this_day())
    game.give_all(HALVES[0] if state["bought"] == 1 else HALVES[0] + HALVES[1])
    game.push("GC_Buy_Favorable_Item", {"buyNum": state["bought"]})
    return True


# Gifts whose content the player chooses.
def tiers(game):
    """The gifts from the cheapest on; none for whoever has never had the event. Each opens the next one."""
    if all(each["type"] != FESTIVAL for each in game.state("activities").values()):
        return []
    return sorted(game.fields("GC_RoyalTreasure_Show_ILR")["royalTreasureDataList"], key=lambda tier: tier["chargeId"])


@activities.renewed(FESTIVAL)
def sell_gifts_anew(game, activity):
    game.fields("GC_RoyalTreasure_Show_ILR").update(startTime=activity["startTime"], endTime=activity["endTime"])
    for tier in tiers(game):
        tier["rewardstate"] = OPEN
        for each in tier["itemRewardList"]:
            each["rewardState"] = 0


@rule
def CG_RoyalTreasure_GetReward_ILR(game, request):
    activities.required(game, FESTIVAL)
    before = None
    for tier in tiers(game):
        if tier["activityItemId"] == request.activityItemId:
            break
        before = tier
    else:
        raise Refused()
    pool = {each["id"]: each for each in tier["itemRewardList"]}
    chosen = set(request.Ids)
    if (tier["rewardstate"] != OPEN or before and before["rewardstate"] == OPEN or len(request.Ids) != len(chosen)
            or len(chosen) != tier["rewardCount"] or not chosen <= pool.keys()):
        raise Refused()
    for id in chosen:
        pool[id]["rewardState"] = 1
    tier["rewardstate"] = READY
    yield "GC_RoyalTreasure_GetReward_ILR", {"activityItemId": tier["activityItemId"]}


@purchase
def chosen_gift(game, product):
    """Its price also buys gems, but nobody pays for those alone."""
    for tier in tiers(game):
        if tier["chargeId"] == product.statusID:
            activities.required(game, FESTIVAL)
            if tier["rewardstate"] != READY:
                raise Refused(GONE)
            tier["rewardstate"] = DONE
            game.push("GC_RoyalTreasure_Show_ILR", game.fields("GC_RoyalTreasure_Show_ILR"))
            game.push("GC_Sys_Reward", {"rewardList": game.give_all(
                [each for each in tier["itemRewardList"] if each["rewardState"]])})
            return True


# Offers by level, for the points that come with purchases.
def level_offers(game):
    return [row for row in table("LevelRecommendTemplateVO").rows if row.level <= role(game)["lv"]]


def offers_end(game):
    """They run for three days whenever the player has reached the level of another one."""
    state, newest = game.state("levelOffers"), max((row.level for row in level_offers(game)), default=0)
    if newest != state.get("newest", 0):
        state.update(newest=newest, end=now() + 3 * DAY)
    return state["end"] if newest else 0


def running_offers(game):
    """The newest one's level, or 0."""
    return game.state("levelOffers")["newest"] if offers_end(game) > now() else 0


def advice(game):
    """The row of what a purchase of enough gems brings along at this level, once."""
    row = table("LevelRecommendTemplateVO").get(level_at(game, game.moment or now()))
    return row if row and row.level not in game.state("levelOffers").setdefault("advised", []) else None


@at_login
def GC_Show_Recommend_Preferential(game):
    state = game.state("levelOffers")
    state.update(told=bool(advice(game)), shown=running_offers(game))
    yield {"lvRecommend": int(state["told"]), "lvPreferential": int(state["shown"] > 0)}


@after("*")
def tell_of_offers(game, name):
    """When they begin and end, since the city has a button for them."""
    state = game.player.state.get("levelOffers", {})
    if "shown" in state and state["shown"] != running_offers(game):
        state["shown"] = running_offers(game)
        game.push("GC_Show_Recommend_Preferential", {"lvRecommend": int(bool(advice(game))), "lvPreferential": int(state["shown"] > 0)})


@after("*")
def tell_of_advice(game, name):
    """A new level may bring some, and ends that of the one before."""
    state = game.player.state.get("levelOffers", {})
    if "told" in state and state["told"] != bool(advice(game)):
        state["told"] = not state["told"]
        game.push("GC_Update_Level_Recommend", {"lvRecommend": int(state["told"])})


@purchase
def follow_advice(game, product):
    row = advice(game)
    if row and product.awardNum >= row.chargeID:
        game.state("levelOffers")["advised"].append(row.level)
        game.state("levelOffers")["told"] = False
        game.push("GC_Update_Level_Recommend", {"lvRecommend": ADVICE_TAKEN})
        game.push("GC_Sys_Reward", {"rewardList": game.give_all(row.rewards)})


@rule
def CG_Show_Level_Preferential(game, request):
    taken = game.state("levelOffers").setdefault("taken", [])
    yield "GC_Show_Level_Preferential", {
        "preferentialTime": max(offers_end(game) - now(), 0),
        "preferentialLv": max((row.level for row in level_offers(game)), default=0),
        "lvPreferentialList": [{"lv": level, "status": 1} for level in taken]}


@rule
def CG_Reward_Level_Preferential(game, request):
    taken = game.state("levelOffers").setdefault("taken", [])
    row = next((row for row in level_offers(game) if row.level == request.level), None)
    amounts = game.fields("GC_Loading_Role", "roleResBean")
    if not row or row.level in taken or offers_end(game) <= now() or amounts["lvPreferential"] < row.value:
        raise Refused()
    amounts["lvPreferential"] -= row.value
    taken.append(row.level)
    game.push("GC_Update_RoleRes", {"roleResBean": amounts})
    yield "GC_Reward_Level_Preferential", {"preferentialTime": offers_end(game) - now(),
                                           "lvPreferential": {"lv": row.level, "status": 1}}
    yield "GC_Sys_Reward", {"rewardList": game.give_all([(row.itemType, row.itemID, row.itemNum)])}


# Thanks for the days played.
FOR_DAYS, FOR_LEVEL, FOR_VIP, DRAW, BAG = range(1, 6)  # what a request collects
DRAWS = 7  # one a day; the last opens the bag
THANKS_DOT = 85


def days_played(game):
    """Until the event has ended, for whoever is thanked by mail."""
    event = next((each for each in game.state("activities").values() if each["type"] == THANKS), None)
    return (min(now(), event["endTime"] - 1 if event else now()) - role(game)["creatTime"]) // DAY + 1


def thanks(game):
    state = activities.latest(game, "thanks", THANKS)
    state.setdefault("taken", [])
    state.setdefault("drawn", [])
    return state


@rule
def CG_Show_FeedBack_Data(game, request):
    state = thanks(game)
    taken, drawn = state["taken"], state["drawn"]
    yield "GC_Show_FeedBack_Data", {
        "timeDay": days_played(game), "drawNum": len(drawn), "timeStatus": int(FOR_DAYS in taken),
        "levelStatus": int(FOR_LEVEL in taken), "vipStatus": int(FOR_VIP in taken),
        "drawStatus": int(state.get("day") == this_day()), "giftStatus": int(BAG in taken),
        "lastTime": activities.time_left(game, THANKS), "drawRewardList": state.get("shown", [])}


def thanks_for(game, type):
    times = {FOR_DAYS: days_played(game), FOR_LEVEL: role(game)["lv"]}.get(type, 0)
    if type == FOR_VIP:
        return [reward(Kind.Diamond, 0, 100 + 50 * role(game)["vipLv"])]
    if type == BAG:
        return [reward(Kind.Diamond, 0, 1000), reward(Kind.NormalItem, 202, 2)]
    return [reward(row.itemType, row.itemId, row.itemNum * times) for row in table("AnniversaryTemplateVO").where(activityType=type)]


def untaken_thanks(game):
    taken, drawn = thanks(game)["taken"], thanks(game)["drawn"]
    return [type for type in (FOR_DAYS, FOR_LEVEL, FOR_VIP, *[BAG] * (len(drawn) >= DRAWS)) if type not in taken]


@dot(THANKS_DOT)
def thanks_wait(game):
    state = thanks(game)
    return activities.of_type(game, THANKS) and (
        untaken_thanks(game) or len(state["drawn"]) < DRAWS and state.get("day") != this_day())


@activities.left(THANKS, title="Thanks_Title")
def left_thanks(game, activity):
    waiting = untaken_thanks(game)
    thanks(game)["taken"] += waiting
    return [each for type in waiting for each in thanks_for(game, type)]


@rule
def CG_Get_FeedBack_Award(game, request):
    activities.required(game, THANKS)
    state = thanks(game)
    taken, drawn = state["taken"], state["drawn"]
    if request.type in taken:
        raise Refused()
    if request.type == DRAW:
        if state.get("day") == this_day() or len(drawn) >= DRAWS:
            raise Refused()
        state["day"] = this_day()
        drawn.append(this_day())
        pool = table("WinAnniversaryTemplateVO").rows
        picked = random.choices(pool, [row.chance for row in pool], k=len(drawn))
        rewards = state["shown"] = [reward(row.itemType, row.itemId, row.itemNum) for row in picked]
    else:
        if request.type == BAG and len(drawn) < DRAWS or request.type not in (FOR_DAYS, FOR_LEVEL, FOR_VIP, BAG):
            raise Refused()
        taken.append(request.type)
        rewards = thanks_for(game, request.type)
    yield "GC_Get_FeedBack_Award", {"type": request.type, "drawRewardList": game.give_all(rewards)}


# Somebody who was away for long.
WELCOME = [(Kind.Diamond, 0, 300), (Kind.Silver, 0, 30000), (Kind.NormalItem, 201, 5)]


@at_login
def GC_Comeback_Role(game):
    state = game.state("comeback")
    if now() - state.get("seen", now()) >= AWAY:
        state["offered"] = True
    state["seen"] = now()
    if state.get("offered"):
        yield {"status": 1, "bean": {"id": 1, "minDay": 7, "list": [reward(*each) for each in WELCOME]}}


@rule
def CG_Comeback_Role(game, request):
    if not game.state("comeback").pop("offered", False):
        raise Refused()
    yield "GC_Comeback_Role", {"status": 0}
    yield "GC_Sys_Reward", {"rewardList": game.give_all(WELCOME)}


@activities.shows(HERO_EVENT)
def count_heroes(game, activity, fields):
    """A goal's progress is "text#camp#0#target#reached"; what has no target is for all goals of a camp."""
    forms = [table("HeroTemplateVO")[hero["heroId"]] for hero in game.fields("GC_HeroDetailedList_Show")["showHeroDetailedList"]]
    reached = {}
    for goal in fields["activityItemBeanList"]:
        parts = goal["progress"].split("#")
        if len(parts) == 5:
            owned = min(sum(form.campType == int(parts[1]) for form in forms), int(parts[3]))
            goal["progress"] = "#".join([*parts[:4], str(owned)])
            done = owned == int(parts[3])
            reached.setdefault(parts[1], []).append(done)
            goal["rewardState"] = goal["rewardState"] or int(done)
    for goal in fields["activityItemBeanList"]:
        parts = goal["progress"].split("#")
        if len(parts) == 2:
            goal["rewardState"] = goal["rewardState"] or int(all(reached.get(parts[1], [False])))
