"""The anniversary week: a gift for each of its days."""
from kit import *
from rules import activities
from rules.activities import READY, TAKEN, edition

WEEK = 499  # a type of activity
DOT = 92
GIFTS = [(Kind.Silver, 1, 30000), (Kind.NormalItem, 201, 2), (Kind.Diamond, 0, 100), (Kind.NormalItem, 205, 3), (Kind.NormalItem, 202, 1),
         (Kind.Diamond, 0, 200), (Kind.NormalItem, 202, 3)]


@activities.shows(WEEK)
def week(game, activity, fields):
    taken, day = edition(game, "anniversaryWeek", activity).setdefault("taken", []), this_day() - day_of(activity["startTime"]) + 1
    fields["activityItemBeanList"] = [
        {"activityItemId": number, "rewardState": TAKEN if number in taken else READY if number <= day else 0,
         "itemRewardList": [reward(*gift)]} for number, gift in enumerate(GIFTS, 1)]


@dot(DOT)
def gift_waits(game):
    return activities.is_ready(game, WEEK)


@activities.claims(WEEK)
def take_gift(game, activity, entry, count):
    if entry["rewardState"] != READY:
        raise Refused()
    edition(game, "anniversaryWeek", activity)["taken"].append(entry["activityItemId"])
    return game.give_all(entry["itemRewardList"])
