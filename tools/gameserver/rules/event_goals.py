"""Events that reward what the player does anyway."""
from kit import *
from rules.activities import is_ready, measure
from rules.recruit import BATCHES, ledger
from rules.role import role

LEVELS, RECRUITS, EVENINGS, SPENDING, AUDITIONS = 5, 18, 24, 304, 492  # types of activities
ENTRY_DOTS = {LEVELS: 35, EVENINGS: 36, RECRUITS: 46}
CENTRE_DOT = 2


@measure(LEVELS)
def level(game, activity):
    return role(game)["lv"]


@measure(RECRUITS, AUDITIONS)
def recruits(game, activity):
    return sum(times * (10 if int(id) in BATCHES else 1) for id, times in ledger(game)["draws"].items())


@measure(EVENINGS)
def days_seen(game, activity):
    days = game.state("eventCounts").setdefault("days", [])
    if this_day() not in days:
        days.append(this_day())
    return sum(day >= day_of(activity["startTime"]) for day in days)


@measure(SPENDING)
def gems_spent(game, activity):
    return game.state("spent").get("gems", 0)


for type, kind in ENTRY_DOTS.items():
    dot(kind)(lambda game, type=type: is_ready(game, type))


@dot(CENTRE_DOT)
def something_can_be_claimed(game):
    return any(is_ready(game, type) for type in (*ENTRY_DOTS, SPENDING))
