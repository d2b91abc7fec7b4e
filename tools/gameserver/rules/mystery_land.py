"""The mystery land: a hero walks a road by dice, and something waits at many of its points."""
import random

from kit import *
from rules import activities, heroes

EVENT = 34  # the type of the activity
START, LAST = 1, 35  # points
HAND_GAME = 1  # the type of an event: a game of rock, paper, scissors
FIRST_HAND, LAST_HAND = 2, 4  # each of the three hands beats the next one
WON, LOST, DRAWN = 2, 3, 4  # the groups of columns with what a game of hands brings
SIDES = 6


def land(game):
    """An ended journey is over with its day, and so are the prices of starting anew. One that the event's end interrupts goes on
    with the next event."""
    activities.required(game, EVENT)
    state = game.state("mystery_land")
    state.setdefault("heroKey", 0)
    if state["heroKey"] and all(hero["key"] != state["heroKey"] for hero in heroes.owned(game)):
        state.update(point=LAST, dice=0, moldeId=0)  # he is gone, and his journey is over, as at the castle
    if state.get("day") != this_day():
        state.update(day=this_day(), resetNum=0, buyNum=0)
        if not state["heroKey"] or is_end(state["point"]):
            begin(state)
    return state


def begin(state):
    state.update(heroKey=0, point=START, dice=0, moldeId=0)


def point_row(point):
    return table("MysteryLandPathTemplateVO")[point]


def ways(point):
    return [int(each) for each in str(point_row(point).nextPointId).split("|") if int(each)]


def is_end(point):
    return not ways(point)


def oil(game):
    """What the hero's lantern burns: each throw of the dice costs some."""
    return game.fields("GC_Loading_Role", "roleResBean")["treasure"]


def most(game, state):
    """As much oil as fits into the hero's lantern. One who is gone has none."""
    walker = next((hero for hero in heroes.owned(game) if hero["key"] == state["heroKey"]), None)
    return table("MysteryLandHeroTemplateVO")[table("HeroTemplateVO")[walker["heroId"]].star].lifeNum if walker else 0


def recover(game, state):
    """New oil comes by the hour while the lantern is not full. Returns what is left until then."""
    each, full = constants().mysteryLandLifeRecover, most(game, state) if state["heroKey"] else 0
    since = state.setdefault("since", now())
    gained = min((now() - since) // each, max(full - oil(game), 0))
    if gained:
        game.give(Kind.MysteryLandStrength, 0, gained)
        state["since"] = since = since + gained * each
    if oil(game) >= full:
        state["since"] = now()
        return 0
    return since + each - now()


def shown(game):
    state = land(game)
    left = recover(game, state)
    return {name: state[name] for name in ("buyNum", "resetNum", "dice", "point", "moldeId", "heroKey")} | {
        "treasure": oil(game), "lastTime": left}


@rule
def CG_Show_Treasure_Data(game, request):
    yield "GC_Show_Treasure_Data", shown(game)


def spare(game, state):
    """What is left of the bought oil: the next hero takes it along with a full lantern. Other oil burns first."""
    state["spare"] = min(state.get("spare", 0), oil(game))
    return state["spare"]


@rule
def CG_Select_Hero(game, request):
    state = land(game)
    if state["heroKey"]:
        raise Refused()
    state.update(heroKey=heroes.find(game, request.heroKey)["key"], point=START, since=now())
    game.give(Kind.MysteryLandStrength, 0, max(most(game, state) + spare(game, state) - oil(game), 0))
    yield "GC_Select_Hero", {"heroKey": state["heroKey"], "treasure": oil(game)}


@rule
def CG_Play_Dice(game, request):
    state = land(game)
    if not state["heroKey"] or state["dice"] or state["moldeId"] or is_end(state["point"]):
        raise Refused()
    recover(game, state)
    game.pay(Kind.MysteryLandStrength, 0, constants().mysteryLandCostLife)
    spare(game, state)
    state["dice"] = random.randint(1, SIDES)
    yield "GC_Play_Dice", {"dice": state["dice"], "treasure": oil(game), "lastTime": recover(game, state)}


def met(point):
    """The id of what happens at a point; 0 for nothing."""
    kinds = [int(each) for each in str(point_row(point).eventBoxId).split(",") if each]
    events = table("MysteryLandEventTemplateVO").where(eventType=random.choice(kinds)) if kinds else []
    return random.choices(events, [event.proportion for event in events])[0].eventId if events else 0


@rule
def CG_Play_Blocking(game, request):
    state = land(game)
    if not state["dice"] or state["moldeId"] or request.point not in ways(state["point"]):
        raise Refused()
    row = point_row(request.point)
    state.update(point=request.point, dice=0 if is_end(request.point) else state["dice"] - 1, moldeId=met(request.point))
    yield "GC_Play_Blocking", {"dice": state["dice"], "point": state["point"], "moldeId": state["moldeId"],
                               "list": game.give_all([(row.awardType, row.awardId, row.awardNum)])}


@rule
def CG_Select_Incident(game, request):
    state = land(game)
    if not state["moldeId"] or (request.point, request.moldeId) != (state["point"], state["moldeId"]):
        raise Refused()
    event, choice = table("MysteryLandEventTemplateVO")[state["moldeId"]], request.C_result
    is_game, other = event.eventType == HAND_GAME and choice >= FIRST_HAND, random.randint(FIRST_HAND, LAST_HAND)
    price, gain = choice, choice
    if is_game:
        beats = (other - choice) % 3 == 1
        # What a game costs stands beside what a lost one brings.
        price, gain = LOST, DRAWN if other == choice else WON if beats else LOST
    elif choice > 1 and not event[f"behaviorDesc_{choice}"]:
        raise Refused()
    if event[f"costType{price}"]:
        game.pay(event[f"costType{price}"], event[f"costID{price}"], event[f"costNum{price}"])
    state["moldeId"] = 0
    won = game.give_all([(event[f"takeType{gain}"], event[f"takeID{gain}"], event[f"takenum{gain}"])])
    yield "GC_Select_Incident", {"dice": state["dice"], "point": state["point"], "moldeId": 0, "C_result": choice,
                                 "S_result": other if is_game else 0, "list": won}


@rule
def CG_Reset_Treasure(game, request):
    state = land(game)
    if not state["heroKey"] or not is_end(state["point"]):
        raise Refused()
    prices = table("MysteryLandBuyTemplateVO").rows
    game.pay(Kind.Diamond, 0, prices[min(state["resetNum"], len(prices) - 1)].price)
    begin(state)
    state["resetNum"] += 1
    yield "GC_Reset_Treasure", {"resetNum": state["resetNum"], "treasure": oil(game)}


@rule
def CG_Buy_Treasure(game, request):
    state = land(game)
    if request.buyNum < 1 or not state["heroKey"] or is_end(state["point"]):
        raise Refused()
    count = constants().mysteryLandBuyLifeNum * request.buyNum
    game.pay(Kind.Diamond, 0, constants().mysteryLandBuyLifeCost * count)
    game.give(Kind.MysteryLandStrength, 0, count)
    state.update(buyNum=state["buyNum"] + request.buyNum, spare=state.get("spare", 0) + count)
    yield "GC_Buy_Treasure", {"buyNum": state["buyNum"], "treasure": oil(game), "lastTime": recover(game, state)}
