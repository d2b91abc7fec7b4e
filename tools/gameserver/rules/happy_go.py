"""The outing: an event in which the player throws dice to go three times around a board, and plays rock, paper, scissors for a
hero's favour."""
import random

from kit import *
from rules import activities

OUTING = 366  # the activity's type
ROUNDS, CELLS = 3, 16
AGAIN, DUEL, DOUBLE, ITEM = 2, 3, 4, 5  # the roadType of a cell
LOST, WON, DRAWN = 0, 1, 2  # a duel
READY, DONE = 1, 2  # a rewardState
DOT = 215


def board(game):
    activity = activities.required(game, OUTING)
    return activity, activities.detail(game, activity)


def walk(cell, steps):
    """The number of the cell that is reached, which counts on through all rounds. The last one ends where it began."""
    last = ROUNDS * CELLS + 1
    return min(cell + steps, last)


@activities.shows(OUTING)
def count_throws(game, activity, fields):
    thrown = activity.get("throws", 0)
    for box in fields["activityItemBeanList"]:
        box["param"] = str(thrown)
        box["rewardState"] = box["rewardState"] or int(thrown >= int(box["progress"]))
    if activity.get("day") != this_day():
        activity["day"], fields["count"] = this_day(), 0


@dot(DOT)
def throw_waits(game):
    """A free one, or a chest."""
    activity = activities.of_type(game, OUTING)
    if not activity:
        return False
    shown = activities.detail(game, activity)
    return (shown["count"] < constants().happyGOFreeTime and shown["gridId"] <= ROUNDS * CELLS
            or any(box["rewardState"] == READY for box in shown["activityItemBeanList"]))


@rule
def CG_HappyGo_Dice(game, request):
    activity, shown = board(game)
    if shown["gridId"] > ROUNDS * CELLS or shown["fingerGuessingId"]:
        raise Refused()
    if shown["count"] < constants().happyGOFreeTime:
        shown["count"] += 1
    else:
        game.pay(Kind.NormalItem, constants().happyGOItemId, 1)
    activity["throws"] = activity.get("throws", 0) + 1
    thrown = random.randint(1, 6)
    shown["gridId"] = walk(shown["gridId"], thrown)
    row = table("HappyGoTemplateVO")[shown["gridId"]]
    if row.roadType == ITEM:
        game.give(row.itemType, row.itemId, row.itemNum * (2 if shown["isDouble"] else 1))
        # The client lists what was found by the cells' ids, to which this constant is added where it was doubled.
        shown["allReward"].append(row.ID + (constants().chance if shown["isDouble"] else 0))
    if row.roadType == AGAIN:
        shown["count"] -= 1
    if row.roadType == DUEL:
        shown["fingerGuessingId"] = row.ID
    # It is spent by the next thing, whatever lies between.
    shown["isDouble"] = int(row.roadType == DOUBLE or row.roadType != ITEM and bool(shown["isDouble"]))
    yield "GC_HappyGo_Dice", {"stepNum": thrown, "gridId": shown["gridId"]}


@rule
def CG_HappyGo_Finger_Guessing(game, request):
    activity, shown = board(game)
    if not shown["fingerGuessingId"]:
        raise Refused()
    prize = table("HappyGoScoreTemplateVO")[1]
    shown["fingerGuessingId"], result = 0, WON if random.randrange(WHOLE) < prize.odds else random.choice((LOST, DRAWN))
    if result == WON:
        shown["favor"] += prize.score
    reached = [step for step in shown["activityItemfavorList"]
               if step["rewardState"] != DONE and shown["favor"] >= int(step["progress"])]
    for step in reached:
        step["rewardState"] = DONE
        game.give_all(step["itemRewardList"])
    yield "GC_HappyGo_Finger_Guessing", {"staus": result, "favor": shown["favor"],
                                         "activityItemId": [step["activityItemId"] for step in reached]}
