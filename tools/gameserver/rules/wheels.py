"""The wheel of fortune, whose pool of gems grows with each spin, and the wheel of the interval, where players watch adverts."""
import random

from kit import *
from rules import activities
from rules.people import contests, who
from rules.role import role

WHEEL, INTERVAL = 27, 487  # types of activities
TOKEN, TOKENS = 205, 1  # the item that a spin costs, and how many
SPINS_PAID_OF_TEN = 9
POINTS, TO_POOL = 10, 10  # that a spin brings, and the gems that it adds to the pool
FREE_AFTER = DAY // 3  # until the next free spin
WHEEL_DOT = 11
RECORDS, EVERY = 20, 20 * MINUTE  # prizes that are told, and how often somebody else wins one
FIRST_POOL = 8000  # gems, of which a spin wins fewer than it costs
# Kind, id, count and chance in hundredths of a percent. Of gems the count is a share of the pool.
SLOTS = [(Kind.Diamond, 0, 3000, 20), (Kind.Silver, 1, 20000, 2200), (Kind.NormalItem, 201, 1, 1800), (Kind.Diamond, 0, 100, 600),
         (Kind.NormalItem, 104, 5, 2000), (Kind.Diamond, 0, 1000, 80), (Kind.NormalItem, 202, 1, 500), (Kind.Silver, 1, 50000, 1000),
         (Kind.NormalItem, 1002, 20, 1500), (Kind.Diamond, 0, 300, 300)]
# Of the interval's wheel.
PRIZES = [(Kind.Silver, 1, 15000), (Kind.Diamond, 0, 30), (Kind.NormalItem, 104, 3), (Kind.NormalItem, 201, 1), (Kind.Diamond, 0, 80),
          (Kind.NormalItem, 202, 1)]
# Its states, of which the game sends the one it shows with each turn. This server never uses the first two.
PLAIN, ADVERT, FREE, AGAIN, NO_MORE = range(5)
SPINS_A_DAY = 3
GIFT, FOR_GIFT = (Kind.Silver, 1, 8000), -2  # once a day on the way to the little game, and the state that asks for it
INTERVAL_DOT = 86


def slot(kind, id, count, chance=0):
    """A prize as the wheel shows it. Many gems glitter."""
    return reward(kind, id, count) | {"flicker": int(kind == Kind.Diamond and count >= 1000), "pfr": chance}


def wheel(game):
    state = game.state("wheel")
    state.setdefault("gems", min(state.pop("pool", FIRST_POOL), FIRST_POOL))  # older saves have a pool that was far too full
    state.setdefault("free", 0)
    state.setdefault("won", [])
    return state


def record(name, prize, time):
    """An entry of the list that tells who has won what."""
    return {"humanName": name, "time": time} | {field: prize[field] for field in ("rewardKind", "rewardId", "rewardCount")}


def everybody(game):
    """What the player and the others have won, the latest first."""
    without_gems, running = [each for each in SLOTS if each[0] != Kind.Diamond], activities.of_type(game, WHEEL)
    others = [record(who(game, key).name, slot(*chance.choice(without_gems)), time)
              for time, key, chance in contests.lately("wheel", EVERY, RECORDS, running["startTime"] if running else 0)]
    return sorted(wheel(game)["won"] + others, key=lambda each: -each.get("time", 0))[:RECORDS]


def shown(game):
    state = wheel(game)
    return {"trurnTableScore": game.fields("GC_Loading_Role", "roleResBean")["turntableEssence"],
            "freeTime": activities.time_left(game, WHEEL), "poolDiamond": state["gems"],
            "remainFreeTime": max(state["free"] - now(), 0), "personRecordList": contests.told(state["won"]),
            "serverRecordList": contests.told(everybody(game))}


@rule
def CG_Show_TurnTable(game, request):
    yield "GC_Show_TurnTable", shown(game) | {
        "oneTurnCost": TOKENS, "tenTurnCost": TOKENS * SPINS_PAID_OF_TEN, "oneTurnScore": POINTS, "oneTurnGivePool": TO_POOL,
        "isShowPfr": 1, "rewardItemDataList": [slot(*each) for each in SLOTS]}


@dot(WHEEL_DOT)
def free_spin_waits(game):
    return bool(activities.of_type(game, WHEEL)) and wheel(game)["free"] <= now()


@activities.total("spins")
def spins(game):
    return game.player.state.get("wheel", {}).get("spins", 0)


@rule
def CG_Play_TurnTable(game, request):
    state = wheel(game)
    activities.required(game, WHEEL)
    if request.playCount not in (1, 10):
        raise Refused()
    if request.playCount == 1 and state["free"] <= now():
        state["free"] = now() + FREE_AFTER
    else:
        game.pay(Kind.NormalItem, TOKEN, TOKENS * (SPINS_PAID_OF_TEN if request.playCount == 10 else 1))
    state["spins"] = spins(game) + request.playCount
    prizes = []
    for _ in range(request.playCount):
        kind, id, count, _ = random.choices(SLOTS, [each[3] for each in SLOTS])[0]
        if kind == Kind.Diamond:
            count = state["gems"] * count // WHOLE
            state["gems"] -= count
        state["gems"] += TO_POOL
        game.give(kind, id, count)
        prizes.append(slot(kind, id, count))
    game.give(Kind.RouletteScore, 0, POINTS * request.playCount)
    state["won"] = ([record(role(game)["name"], prize, now()) for prize in reversed(prizes)] + state["won"])[:RECORDS]
    yield "GC_Play_TurnTable", shown(game) | {"rewardItemDataList": prizes}


def interval(game, prize):
    state = game.state("intervalWheel", this_day)
    used = state.setdefault("used", 0)
    running = activities.of_type(game, INTERVAL)
    return "GC_Turntable_Details", {
        "itemId": prize, "chouNum": used, "chouCount": SPINS_A_DAY, "state": NO_MORE if used == SPINS_A_DAY else AGAIN if used else FREE,
        "endTime": running["endTime"] if running else 0, "items": [slot(*each) for each in PRIZES],
        "optionalData": b"" if state.get("gift") else b"\1"}


@rule
def CG_Open_Plate(game, request):
    yield interval(game, -1)


@rule
def CG_Transfer_Plate(game, request):
    state = game.state("intervalWheel", this_day)
    activities.required(game, INTERVAL)
    if request.type == FOR_GIFT:
        if state.get("gift"):
            raise Refused()
        state["gift"] = True
        yield interval(game, -1)
        yield "GC_Sys_Reward", {"rewardList": [game.give(*GIFT)]}
        return
    if state.get("used", 0) >= SPINS_A_DAY or request.type not in (PLAIN, ADVERT, FREE, AGAIN):
        raise Refused()
    state["used"] = state.get("used", 0) + 1
    prize = random.randrange(len(PRIZES))
    game.give(*PRIZES[prize])
    yield interval(game, prize)


@dot(INTERVAL_DOT)
def free_turn_waits(game):
    return bool(activities.of_type(game, INTERVAL)) and not game.state("intervalWheel", this_day).get("used")
