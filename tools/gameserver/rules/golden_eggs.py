"""The golden eggs: a clutch of eight, each broken with more hammers than the one before."""
import random

from clock import until_day
from kit import *
from rules import activities, bag
from rules.people import contests, who

EVENT, DOT = 362, 214  # a type of activity, and its dot
EGGS = 8  # of a clutch
FROM_EGG = 18  # the type of a reward push
GIFT = 6  # hammers for the first look of each day
FULL, AWARD = 100, (Kind.NormalItem, 202, 2)  # points that earn the award
KEPT = 40  # finds
OTHERS_FINDS, EVERY = 20, 15 * MINUTE  # that are told, and how often there is another one
# One may take fresh eggs until the gems are among them, so more than 400 would pay for all hammers.
GREAT = [(Kind.Diamond, 0, 300), (Kind.NormalItem, 202, 3), (Kind.Hero, 10135, 1)]
OTHERS = [(Kind.Silver, 1, 30000), (Kind.Silver, 1, 80000), (Kind.NormalItem, 201, 1), (Kind.NormalItem, 104, 5), (Kind.NormalItem, 110, 3),
          (Kind.Diamond, 0, 50), (Kind.Diamond, 0, 120), (Kind.NormalItem, 109, 4), (Kind.NormalItem, 1002, 40), (Kind.NormalItem, 205, 2)]


def eggs(game):
    state = activities.edition(game, "golden_eggs", activities.required(game, EVENT))
    state.setdefault("points", 0)
    state.setdefault("finds", [])
    if "prizes" not in state:
        lay(state)
    return state


def lay(state):
    """A fresh clutch with one great prize."""
    great = random.choice(GREAT)
    prizes = [great] + random.sample(OTHERS, EGGS - 1)
    state["prizes"] = [{"id": id, "isImportant": int(prize is great), "isEffectsShow": int(prize is great), "awardItem": reward(*prize)}
                       for id, prize in enumerate(prizes, 1)]
    state["broken"] = []


def today(game):
    return game.state("golden_eggs_today", this_day)


def clutch(game):
    state, (kind, id, count) = eggs(game), AWARD
    return {"itemType": kind, "itemId": id, "itemNum": count, "refresh": today(game).get("refreshes", 0),
            "integral": state["points"], "integralMax": FULL, "lastTime": activities.time_left(game, EVENT),
            "freeRefreshTime": until_day(this_day() + 1), "awardList": state["prizes"], "eggList": state["broken"]}


@dot(DOT)
def egg_waits(game):
    """The day's hammers, a full row of points, or enough hammers for the next egg."""
    if not activities.of_type(game, EVENT):
        return False
    state = eggs(game)
    hammers = sum(stack["count"] for stack in bag.stacks(game, bag.ITEM_BAG) if stack["itemId"] == hammer())
    next_hit = table("ruriConsumeTemplateVO").get(len(state["broken"]) + 1)
    return "seen" not in today(game) or state["points"] >= FULL or bool(next_hit) and hammers >= next_hit.consumeNum


@rule
def CG_Show_Egg_Data(game, request):
    eggs(game)
    if "seen" not in today(game):
        today(game)["seen"] = True
        game.give(Kind.NormalItem, hammer(), GIFT)
    yield "GC_Show_Egg_Data", clutch(game) | {"list": [reward(*prize) for prize in GREAT]}


def hammer():
    return int(table("ruriConsTemplateVO")[1].consume.split(",")[0])


@rule
def CG_Egg_Frenzy(game, request):
    """Breaks the egg of a seat, or for seat 0 all that are still whole."""
    state = eggs(game)
    whole = [seat for seat in range(1, EGGS + 1) if all(egg["seat"] != seat for egg in state["broken"])]
    seats = [seat for seat in whole if request.seat in (0, seat)]
    if not seats:
        raise Refused()
    won = []
    for seat in seats:
        hit = table("ruriConsumeTemplateVO")[len(state["broken"]) + 1]
        game.pay(Kind.NormalItem, hammer(), hit.consumeNum)
        left = [prize for prize in state["prizes"] if all(egg["id"] != prize["id"] for egg in state["broken"])]
        found = random.choice(left)
        state["broken"].append(found | {"seat": seat})
        state["points"] += hit.integral
        won += game.give_all([found["awardItem"]])
    state["finds"] = (state["finds"] + won)[-KEPT:]
    yield "GC_Sys_Reward", {"type": FROM_EGG, "rewardList": won}
    yield "GC_Egg_Frenzy", {"integral": state["points"], "eggList": state["broken"]}


@rule
def CG_Refresh_Egg_Data(game, request):
    state, rules, used = eggs(game), table("ruriConsTemplateVO")[1], today(game).get("refreshes", 0)
    if len(state["broken"]) < EGGS:  # else they are for nothing in any case
        if used < rules.freeNum:
            today(game)["refreshes"] = used + 1
        else:
            game.pay(Kind.Diamond, 0, rules.refresh)
    lay(state)
    yield "GC_Refresh_Egg_Data", clutch(game)


@activities.left(EVENT)
def left_awards(game, activity):
    state = activities.edition(game, "golden_eggs", activity)
    times, state["points"] = divmod(state.get("points", 0), FULL)
    kind, id, count = AWARD
    return [reward(kind, id, count * times)]


@rule
def CG_Egg_Score_Award(game, request):
    state = eggs(game)
    if state["points"] < FULL:
        raise Refused()
    state["points"] -= FULL
    yield "GC_Egg_Score_Award", {"integral": state["points"]}
    yield "GC_Sys_Reward", {"rewardList": game.give_all([AWARD])}


@rule
def CG_Egg_Log_Award(game, request):
    finds = contests.lately("golden eggs", EVERY, OTHERS_FINDS, activities.required(game, EVENT)["startTime"])
    yield "GC_Egg_Log_Award", {"myLogList": eggs(game)["finds"], "otherLogList": [
        {"userName": who(game, key).name, "awardItem": reward(*chance.choice(OTHERS + GREAT[:2]))} for _, key, chance in finds]}
