"""A letter about the player's time in the game, and a gift for each day of the event."""
from kit import *
from rules import activities
from rules.friends import circle
from rules.heroes import owned
from rules.role import role

LETTER = 464  # a type of activity
DOT = 65
FIRST_DAY, DAYS, HEROES, FRIENDS, STAGE, VIP = 0, 1, 3, 5, 6, 9  # kinds of facts
WORDS = 20, 21, 22  # lines of the letter that tell no fact
NOT_YET, READY, TAKEN = range(3)  # the status of a gift


def facts(game):
    info, war = role(game), game.fields("GC_Loading_Role", "roleWarBean")
    event = activities.of_type(game, LETTER)
    written = day_of(event["startTime"]) if event else this_day()  # the date on the letter
    known = {FIRST_DAY: info["creatTime"], DAYS: max(0, written - day_of(info["creatTime"])), HEROES: len(owned(game)),
             FRIENDS: len(circle(game)["friends"]), STAGE: war["maxTongguanWave"], VIP: info["vipLv"]}
    return [{"type": kind, "param": [str(value)]} for kind, value in known.items()] + [{"type": kind, "param": []} for kind in WORDS]


def days(game, event=None):
    event = event or activities.of_type(game, LETTER)
    if not event:
        return []
    taken, today = activities.edition(game, "letter", event).setdefault("taken", []), this_day() - day_of(event["startTime"]) + 1
    return [{"status": TAKEN if row.ID in taken else READY if row.daysLanding <= today else NOT_YET,
             "timeCoinId": row.goldCoinId, "vipRewardId": row.otherRewardId} for row in table("LetterDailyRewardTemplateVO").rows]


@dot(DOT)
def gift_waits(game):
    return any(day["status"] == READY for day in days(game))


def gift(game, day):
    coins, more = table("LetterTimeCoinTemplateVO")[day["timeCoinId"]], table("LetterVipRewardTemplateVO")[day["vipRewardId"]]
    return [(coins.itemType, coins.itemId, coins.itemCount)] + (list(more.rewards) if role(game)["vipLv"] >= more.vipLevel else [])


@activities.left(LETTER, title="function_letters")
def left_gifts(game, event):
    waiting = {number: day for number, day in enumerate(days(game, event), 1) if day["status"] == READY}
    activities.edition(game, "letter", event)["taken"] += waiting
    return [reward(*each) for day in waiting.values() for each in gift(game, day) if each[0]]


@rule
def CG_Show_LetterInfo_List(game, request):
    yield "GC_Show_LetterInfo", {"letterTime": now(), "letterBean": facts(game), "LetterRewardBean": days(game)}


@rule
def CG_Letter_GetReward(game, request):
    known = days(game)
    if not 1 <= request.rewardDays <= len(known) or known[request.rewardDays - 1]["status"] != READY:
        raise Refused()
    event, day = activities.of_type(game, LETTER), known[request.rewardDays - 1]
    activities.edition(game, "letter", event)["taken"].append(request.rewardDays)
    yield "GC_Letter_GetReward", {"LetterRewardBean": days(game)}
    yield "GC_Sys_Reward", {"rewardList": game.give_all(gift(game, day))}
