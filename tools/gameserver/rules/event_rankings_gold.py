"""The golden list: rankings by the gems that players buy and spend, in three tiers and for each day. The prizes
come by mail when the event or the day ends."""
import collections

from clock import until_day
from kit import *
from rules import activities, mail
from rules.charge import purchase
from rules.people import contests, population
from rules.role import role

EVENT = 379
# The lists by their types: those of a day, and with their tiers, of which 0 is the highest, those of the whole event.
DAYS, TIERS = (1, 2), {3: 0, 4: 1, 5: 2, 6: 0, 7: 1, 8: 2}
OF_SPENDERS = (2, 6, 7, 8)  # those by gems that were spent; the others go by gems that were bought
ENTER = 20000, 5000, 800  # gems for each tier, from the highest
SHOWN = 20  # places, which are those that are paid
# Gems of those others in the end who have enough for a tier. A day's are what they have grown by.
UNIT = 10
TIERS_ENDS = *range(64000, 20000, -12000), *range(16000, 5000, -1900), *range(4000, 799, -200)
PRIZES = [(1, 1200, 6), (2, 800, 4), (4, 500, 3), (11, 200, 1)]  # first place, gems, tickets


def event(game):
    """The running one, or the last."""
    return next((each for each in game.state("activities").values() if each["type"] == EVENT), None)


def counted(game, type):
    """Gems bought or spent since the event, or the day, has begun."""
    kind = "gems spent" if type in OF_SPENDERS else "gems bought"
    if type in TIERS:
        return activities.since_it_began(game, event(game), kind)
    day = game.state("gold_list_day", this_day)
    day.setdefault("startTime", now())
    day.setdefault("edition", [event(game)[name] for name in ("startTime", "endTime")])
    day.setdefault("before", day.pop("totals", None) or activities.totals(game))  # as older saves call it
    return activities.since_it_began(game, day, kind)


@after("CG_Sys_GetTime")
def begin_to_count(game, _):
    """With the day, not only when the player looks at the list."""
    if activities.of_type(game, EVENT):
        for type in DAYS:
            counted(game, type)
    return []


@activities.total("gems bought")
def gems_bought(game):
    return game.state("bought").get("gems", 0)


@purchase
def buy_gems(game, product):
    game.state("bought")["gems"] = game.state("bought").get("gems", 0) + product.awardNum


def gems(game, kind, start, end, moment=None):
    """Those of the others since an edition of the event has begun."""
    contest = contests.Contest(f"gems {kind}", start, end, unit=UNIT, ends=TIERS_ENDS)
    return contests.have_done(game, contest, population.at_home(game), moment)


def of_day(game, kind, day):
    """The others' on a day, during which one edition can have followed another."""
    running, counts = [event(game)[name] for name in ("startTime", "endTime")], collections.Counter()
    for start, end in {tuple(running), tuple(game.state("gold_list_day").get("edition", running))}:
        counts.update(gems(game, kind, start, end, min(now(), day_begins(day + 1))))
        counts.subtract(gems(game, kind, start, end, day_begins(day)))
    return counts


def standing(game, type, day=None):
    """A list shows who has enough gems for its tier, and not yet enough for the one above."""
    kind, own = "spent" if type in OF_SPENDERS else "bought", counted(game, type)
    if type in DAYS:
        others, least, most = of_day(game, kind, day or this_day()), 1, 10 ** 9
    else:
        others, tier = gems(game, kind, event(game)["startTime"], event(game)["endTime"]), TIERS[type]
        least, most = ENTER[tier], ENTER[tier - 1] if tier else 10 ** 9
    return contests.standing(game, {key: value for key, value in {**others, role(game)["roleKey"]: own}.items() if least <= value < most},
                             SHOWN)


def prizes(type):
    share = 4 if type in DAYS else 1 + TIERS.get(type, 0)
    return [(first, [reward(Kind.Diamond, 0, gems // share // 10 * 10), reward(Kind.NormalItem, 202, max(tickets // share, 1))])
            for first, gems, tickets in PRIZES]


@rule
def CG_Show_Caton_Open_Data(game, request):
    runs = int(bool(activities.of_type(game, EVENT)))
    yield "GC_Show_Caton_Open_Data", {"recharge": runs, "cost": runs}


@rule
def CG_Show_Caton_Data(game, request):
    activities.required(game, EVENT)
    if request.type not in (*DAYS, *TIERS):
        raise Refused()
    stand, ends = standing(game, request.type), event(game)["endTime"] - now()
    yield "GC_Show_Caton_Data", {
        "type": request.type, "myRank": stand.place, "value": counted(game, request.type), "palace": ENTER[0],
        "metropolitan": ENTER[1], "provincial": ENTER[2],
        "lastTime": min(ends, until_day(this_day() + 1)) if request.type in DAYS else ends,
        "list": contests.ranking(game, "CatonRankInfo", stand.listed, "value")}


@rule
def CG_Show_Caton_Award(game, request):
    yield "GC_Show_Caton_Award", {"type": request.type, "list": [
        {"rank": first, "rewardList": things} for first, things in [*prizes(request.type), (SHOWN + 1, [])]]}


def send_prizes(game, types, text, day=None):
    for type in types:
        place = standing(game, type, day).place
        if 1 <= place <= SHOWN:
            won = [things for first, things in prizes(type) if first <= place][-1]
            mail.send(game, "GoldListRanking_Consume" if type in OF_SPENDERS else "GoldListRanking_Charge", text, won, place)


@closes("gold_list_day", this_day)
def day_ends(game):
    send_prizes(game, DAYS, "GoldList_Mail", day_of(game.state("gold_list_day").get("startTime", now() - DAY)))


@activities.left(EVENT)
def event_ends(game, activity):
    send_prizes(game, TIERS, "GoldList_MailEnd")
    return []
