"""Gifts for members of the game hall, a paid membership of the platform that messages call the blue diamond."""
from kit import *
from rules.role import role

WELCOME, DAILY, LUXURY, YEARLY, GROWTH = range(1, 6)  # a gift's rewardType
FIELDS = {WELCOME: "guideGift", DAILY: "dailyGift", LUXURY: "luxuryDailyGift", YEARLY: "annuityDailyGift"}
MISSED, READY, TAKEN = 0, 1, 2  # the status of a gift
LUXURIOUS, YEARLONG = 32, 128  # bits of a membership's state


def status(game, row):
    """Daily gifts are there again the next day."""
    member, level = role(game)["showBuleVipState"], role(game)["showBuleVipLevel"]
    deserved = {WELCOME: level > 0, DAILY: row.lvl == level, LUXURY: member & LUXURIOUS, YEARLY: member & YEARLONG,
                GROWTH: level > 0 and role(game)["lv"] >= row.lvl}[row.rewardType]
    if not deserved:
        return MISSED
    state = game.state("hallGifts") if row.rewardType in (WELCOME, GROWTH) else game.state("hallGiftsToday", this_day)
    return TAKEN if row.id in state.get("taken", []) else READY


def shown(game):
    rows = table("qqPrivilegeTemplateVO").rows
    return {"showBuleVipState": role(game)["showBuleVipState"], "showBuleVipLevel": role(game)["showBuleVipLevel"],
            "growthGiftList": [{"giftId": row.id, "rewardState": status(game, row)} for row in rows if row.rewardType == GROWTH],
            **{field: max(status(game, row) for row in rows if row.rewardType == type) for type, field in FIELDS.items()}}


def take(game, rows):
    rewards = []
    for row in rows:
        state = game.state("hallGifts" if row.rewardType in (WELCOME, GROWTH) else "hallGiftsToday")
        state.setdefault("taken", []).append(row.id)
        rewards += game.give_all(row.rewards)
    yield "GC_Show_Blue_Diamond_Info", shown(game)
    yield "GC_Sys_Reward", {"rewardList": summed(rewards)}


@rule
def CG_Show_Blue_Diamond_Info(game, request):
    yield "GC_Show_Blue_Diamond_Info", shown(game)


@rule
def CG_Fetch_Blue_Diamond_Reward(game, request):
    row = table("qqPrivilegeTemplateVO").get(request.giftId)
    if not row or status(game, row) != READY:
        raise Refused()
    yield from take(game, [row])


@rule
def CG_OneKey_Fetch_Reward(game, request):
    ready = [row for row in table("qqPrivilegeTemplateVO").rows if status(game, row) == READY]
    if not ready:
        raise Refused()
    yield from take(game, ready)
