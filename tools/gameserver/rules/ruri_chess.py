"""Paper chess: a round board of four rings that the player explores point by point, for tea, until he comes to a corner. Every
day has a new one."""
import random

from kit import *
from rules import mail
from rules.role import Tries

FIND, REST, CORNER, SHOP = 1, 2, 3, 4  # what may be on a point
RUNS, WON, TAKEN = 0, 1, 2  # the state of the board and its chest
CHARM, HERO = 1, 2  # kinds of cards
MODEL, RINGS, SIDES = 1, 4, 6  # the row of its rules, and the shape of the board
HIDDEN = (41, 43, 45)  # points that it lacks
CLOVER = 5  # the card that everybody begins with
TEA, POTS = 14, 3  # for a day, and for gems
FINDS = [(Kind.Silver, 1, 15000), (Kind.NormalItem, 104, 3), (Kind.Diamond, 0, 20), (Kind.NormalItem, 103, 3)]
CHEST = [(Kind.Diamond, 0, 100), (Kind.NormalItem, 201, 1)]
# What each card that was brought adds to it, as the cards' texts say: the charms by their id, and a hero.
FOR_CHARM = {1: (Kind.NormalItem, 110, 2), 2: (Kind.NormalItem, 105, 1), 3: (Kind.NormalItem, 204, 1), 4: (Kind.NormalItem, 111, 8),
             5: (Kind.NormalItem, 210, 1), 6: (Kind.NormalItem, 112, 4), 7: (Kind.NormalItem, 1003, 1), 8: (Kind.NormalItem, 103, 1)}
FOR_HERO = (Kind.NormalItem, 104, 3)
LAST_EVENTS = 12
DOT = 221


def rules():
    return table("CBNTemplateVO")[MODEL]


def new_board():
    points = [{"posId": 0, "type": REST, "isOpen": 1, "elitenewKVBean": []}]  # the middle, where he begins
    kinds = [FIND, FIND, REST, SHOP, SHOP, FIND] * (RINGS - 1)
    random.shuffle(kinds)
    for ring in range(1, RINGS + 1):
        for place in range(SIDES):
            id = ring * 10 + place
            if id in HIDDEN:
                continue
            kind = CORNER if ring == RINGS else kinds.pop()
            points.append({"posId": id, "type": kind, "isOpen": 0, "elitenewKVBean": cards() if kind == SHOP else []})
    return {"modelId": MODEL, "keyNum": 0, "state": RUNS, "hero": [], "urgent": [REST], "fightRes": [CLOVER],
            "elitenewInfoBean": points}


def cards():
    """What a shop offers: charms, and heroes of four stars, which is the last digit of their ids."""
    charms = random.sample([row.buffID for row in table("CBNBuffTemplateVO").rows], rules().shopItemMax)
    heroes = random.sample([row.heroID for row in table("HeroTemplateVO").rows if row.heroID % 10 == 4], rules().shopHeroMax)
    return [{"paramType": CHARM, "paramId": id, "paramNum": 1} for id in charms] + [
        {"paramType": HERO, "paramId": id, "paramNum": 1} for id in heroes]


def chest(state):
    kind, id, count = FOR_HERO
    return CHEST + [FOR_CHARM[charm] for charm in state["fightRes"]] + [(kind, id, count * len(state["hero"]))] * bool(state["hero"])


@after("CG_Sys_GetTime")
def end_board(game, name=None):
    state = game.state("ruri_chess")
    if "board" in state and state["period"] != this_day():
        with game.at(day_begins(state["period"] + 1)):
            mail.send_left(game, "function_paper_chess", chest(state["board"]) if state["board"]["state"] == WON else [])
            tea(game).pay_back("function_paper_chess")
        state.clear()


def board(game):
    end_board(game)
    state = game.state("ruri_chess", this_day)
    if "board" not in state:
        state["board"] = new_board()
    state.setdefault("tea", state["board"].pop("tili", TEA))  # older saves have it there
    return state["board"]


def shown(game):
    return "GC_Elitenew_Info", board(game) | {"tili": tea(game).left}


def neighbours(id):
    ring, place = divmod(id, 10)
    if not id:
        return [10 + each for each in range(SIDES)]
    inwards = [0 if ring == 1 else id - 10]
    if ring == RINGS:
        return inwards
    return inwards + [id + 10, ring * 10 + (place + 1) % SIDES, ring * 10 + (place - 1) % SIDES]


def tea(game):
    """Each step costs some."""
    return Tries(game, game.state("ruri_chess"), [rules().gemExpend // POTS], count="tea")


def drink(game):
    if tea(game).left < 1:
        raise Refused(NOT_ENOUGH)
    tea(game).use()


@dot(DOT)
def chest_waits(game):
    return game.state("ruri_chess").get("board", {}).get("state") == WON


@rule
def CG_Elitenew_Info(game, request):
    yield shown(game)


@rule
def CG_Elitenew_explore(game, request):
    state = board(game)
    points = {point["posId"]: point for point in state["elitenewInfoBean"]}
    point = points.get(request.posId)
    if not point or point["isOpen"] or not any(points[id]["isOpen"] for id in neighbours(request.posId) if id in points):
        raise Refused()
    if point["type"] == CORNER and state["state"] != RUNS:
        raise Refused()
    drink(game)
    point["isOpen"] = 1
    state["urgent"] = ([point["type"]] + state["urgent"])[:LAST_EVENTS]
    if point["type"] == REST:
        game.state("ruri_chess")["tea"] += 1
    if point["type"] == CORNER:
        state["state"] = WON
    if point["type"] == FIND:
        yield "GC_Sys_Reward", {"rewardList": game.give_all([random.choice(FINDS)])}
    yield "GC_Elitenew_explore", {name: state[name] for name in ("keyNum", "state", "urgent")} | {
        "tili": tea(game).left, "elitenewInfoBean": point}


def open_shop(game):
    """Whoever leaves a shop closes it, so one is open at most. Requests do not name it."""
    shop = next((point for point in reversed(board(game)["elitenewInfoBean"])
                 if point["type"] == SHOP and point["isOpen"] and point["elitenewKVBean"]), None)
    if not shop:
        raise Refused()
    return shop


def shop_with(game, card):
    for point in board(game)["elitenewInfoBean"]:
        if point["isOpen"] and any((each["paramType"], each["paramId"]) == (card["paramType"], card["paramId"])
                                   for each in point["elitenewKVBean"]):
            return point
    raise Refused()


@rule
def CG_Elitenew_shop_select(game, request):
    state = board(game)
    if len(request.elitenewKVBean) != 1 or len(state["fightRes"]) >= rules().buffCardMaxBag:
        raise Refused()
    card = request.elitenewKVBean[0]
    shop = shop_with(game, card)
    state["fightRes" if card["paramType"] == CHARM else "hero"].append(card["paramId"])
    shop["elitenewKVBean"] = []
    yield "GC_Elitenew_shop_select", {"hero": state["hero"], "fightRes": state["fightRes"], "elitenewInfoBean": shop}
    yield shown(game)


@rule
def CG_Elitenew_refreshShop(game, request):
    shop = open_shop(game)
    drink(game)
    shop["elitenewKVBean"] = cards()
    yield shown(game)
    yield "GC_Elitenew_refreshShop", {"elitenewInfoBean": shop}


@rule
def CG_Elitenew_closeShop(game, request):
    shop = open_shop(game)
    shop["elitenewKVBean"] = []
    yield "GC_Elitenew_closeShop", {"tili": tea(game).left, "elitenewInfoBean": shop}
    yield shown(game)


@rule
def CG_Elitenew_giveUpCard(game, request):
    state = board(game)
    for id in request.hero:
        if id not in state["fightRes"]:
            raise Refused()
        state["fightRes"].remove(id)
    yield "GC_Elitenew_giveUpCard", {"fightRes": state["fightRes"]}


def has_use_for_tea(state):
    """For a point that can still be explored, or for other cards in an open shop."""
    return any(point["elitenewKVBean"] if point["isOpen"] else point["type"] != CORNER or state["state"] == RUNS
               for point in state["elitenewInfoBean"])


@rule
def CG_Elitenew_buyTili(game, request):
    if not has_use_for_tea(board(game)):
        raise Refused()
    tea(game).buy(POTS)
    yield "GC_Elitenew_buyTili", {"tili": tea(game).left}


@rule
def CG_Elitenew_getReward(game, request):
    state = board(game)
    if state["state"] != WON:
        raise Refused()
    state["state"] = TAKEN
    for point in state["elitenewInfoBean"]:
        point["elitenewKVBean"] = []  # a card would add to nothing any more
    yield "GC_Sys_Reward", {"rewardList": summed(game.give_all(chest(state)))}
    yield "GC_Elitenew_getReward", {"state": TAKEN}
    yield shown(game)
