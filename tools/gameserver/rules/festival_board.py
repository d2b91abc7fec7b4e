"""The festival's board game: the player throws dice to go around a ring of cells, which bring rewards, points and draws of destiny."""
import random

from kit import *
from rules import activities, mail
from rules.charge import purchase
from rules.role import Tries

EVENT = 462  # a type of activity
NORMAL, CHOSEN, BUY, LEVELS, CHOSEN_COUNT, COUNT, THROWN = range(1, 8)  # what a request does, or a notice tells
START, AWARD, POINTS, WAND, DESTINY = range(5)  # kinds of cells
DOUBLE, FURTHER, BACK, RISE, FALL, HOME, DOUBLE_POINTS = range(1, 8)  # draws of destiny
AT_ONCE = (RISE, FALL, HOME)  # the others are held until the next throw
LEVEL_CHANGES = {RISE: 1, FALL: -1}
SIDES, HIGHEST_LEVEL, CHANGED_CELLS = 6, 3, 3
BAGS = {4621: [(Kind.ZillionaireDice, 0, 5), (Kind.NormalItem, 201, 3)],
        4622: [(Kind.ZillionaireDice, 0, 12), (Kind.NormalItem, 202, 2), (Kind.Diamond, 0, 300)]}
BAG_PICTURES = {4621: 9462101, 4622: 9462102}
BAG_LIMIT = 3


def running(game):
    return activities.required(game, EVENT)


def rules():
    return table("ChessConsTemplateVO")[1]


def board(game):
    """The player's own, with the day's dice."""
    state = activities.edition(game, "board", running(game))
    for name, first in (("cell", rules().start), ("score", 0), ("dice", 0), ("chosen", 0), ("bought", 0), ("held", 0), ("levels", {}),
                        ("bags", {})):
        state.setdefault(name, first)
    if state.get("day") != this_day():
        state["day"] = this_day()
        state["dice"] += rules().numberDice
    return state


def throws(game, state):
    return Tries(game, state, [rules().dicepRice], count="dice")


def cell(state, id):
    return {"grildId": id, "level": state["levels"].get(str(id), 1)}


def by_level(name, row, level):
    return next(each for each in table(name).where(rewardId=row.rewardId) if each.level == level)


@holding(Kind.ZillionaireDice)
def dice(game, kind, id, change):
    state = board(game)
    state["dice"] += change
    if state["dice"] < 0:
        raise Refused(NOT_ENOUGH)
    game.push("GC_ChessPlay_Operate", {"type": COUNT, "value": state["dice"]})


def bags(game):
    state, end = board(game), running(game)["endTime"]
    return {"chessPlayGiftList": [
        {"indexId": place, "statusId": status, "limitTimes": BAG_LIMIT, "getBugTimes": state["bags"].get(str(status), 0),
         "surplusTime": end,
         "giftName": next(iter(table("ChargeTemplateVO").where(statusID=status))).nameLangId, "iconId": BAG_PICTURES[status],
         "rewardData": [reward(*each) for each in things]}
        for place, (status, things) in enumerate(BAGS.items(), 1) if state["bags"].get(str(status), 0) < BAG_LIMIT]}


def shown(game):
    state = board(game)
    return {"endTime": running(game)["endTime"] - now(), "nowGrild": state["cell"], "nowScore": state["score"], "eventId": state["held"],
            "griddleCount": state["dice"], "allocateGriddleCount": state["chosen"], "buyGriddleCount": state["bought"],
            "ChessGrildList": [cell(state, row.id) for row in table("ChessLatticeTemplateVO").rows]}


@at_login
def GC_ChessPlay(game):
    if activities.of_type(game, EVENT):
        yield shown(game)


@rule
def CG_ChessPlay(game, request):
    """Asked at the festival's end, too, for the next one."""
    if not activities.of_type(game, EVENT):
        return (yield "GC_ChessPlay", {})
    yield "GC_ChessPlay", shown(game)
    yield "GC_ChessPlay_Gift", bags(game)


@rule
def CG_ChessPlay_Score_Award_List(game, request):
    yield "GC_ChessPlay_Score_Award_List", {"chessPlayScoreAwardList": [
        {"targetCode": row.targetCode, "iconId": row.targetTexture, "rewardData": [reward(*each) for each in row.rewards]}
        for row in table("ChessTargetRewardTemplateVO").rows]}


def earn(game, state, points):
    """Dice are there at once, other things come by mail. Returns the dice."""
    before, earned = state["score"], 0
    state["score"] += points
    for row in table("ChessTargetRewardTemplateVO").rows:
        if before < row.targetCode <= state["score"]:
            earned += sum(count for kind, _, count in row.rewards if kind == Kind.ZillionaireDice)
            mail.send(game, "function_festival_board", "Board_Mail",
                      [reward(*each) for each in row.rewards if each[0] != Kind.ZillionaireDice])
    state["dice"] += earned
    return earned


def stop_at(game, state, id):
    """What the piece finds where it stays. Returns what destiny has drawn."""
    row, level = table("ChessLatticeTemplateVO")[id], cell(state, id)["level"]
    if row.latticeType == START:
        state["dice"] += row.rewardId
    if row.latticeType == WAND:
        state["chosen"] += row.rewardId
    if row.latticeType == AWARD:
        prize = by_level("ChessRewardTemplateVO", row, level)
        game.give(prize.itemType, prize.itemId, prize.item)
    if row.latticeType in (AWARD, POINTS):
        state["levels"][str(id)] = min(level + 1, HIGHEST_LEVEL)
    return draw(state) if row.latticeType == DESTINY else 0


def changeable(state, change):
    """The cells that have a level to lose, or another one to reach."""
    return [row.id for row in table("ChessLatticeTemplateVO").rows
            if row.latticeType in (AWARD, POINTS) and 1 <= cell(state, row.id)["level"] + change <= HIGHEST_LEVEL]


def draw(state):
    """One of the cards of destiny that change something."""
    return random.choice([event for event in range(DOUBLE, DOUBLE_POINTS + 1)
                          if event not in LEVEL_CHANGES or changeable(state, LEVEL_CHANGES[event])])


def change_levels(state, change):
    cells = changeable(state, change)
    changed = random.sample(cells, min(CHANGED_CELLS, len(cells)))
    for id in changed:
        state["levels"][str(id)] = cell(state, id)["level"] + change
    return [cell(state, id) for id in changed]


def throw(game, request):
    """A throw of the dice, or with a wand a number that the player chooses. Returns the fields of its answer."""
    state, cells = board(game), rules().end
    purse, held, chosen = ("chosen" if request.type == CHOSEN else "dice"), state["held"], request.type == CHOSEN
    if state[purse] < 1 or chosen and not 1 <= request.value <= SIDES:
        raise Refused()
    if chosen:
        state["chosen"] -= 1
    else:
        throws(game, state).use()
    thrown = request.value if chosen else random.randint(1, SIDES)
    steps = thrown * 2 if held == DOUBLE else thrown + 2 if held == FURTHER else thrown
    start, state["held"], path, event, earned = state["cell"], 0, [], 0, 0
    dice_before, chosen_before = state["dice"], state["chosen"]
    if held == BACK:
        state["cell"] = (start - steps - 1) % cells + 1
    else:
        path = [(start + step - 1) % cells + 1 for step in range(1, steps + 1)]
        factor = 2 if held == DOUBLE_POINTS else 1
        passed = [table("ChessLatticeTemplateVO")[id] for id in path]
        points = sum(by_level("ChessFractionTemplateVO", row, cell(state, row.id)["level"]).integral
                     for row in passed if row.latticeType == POINTS)
        state["cell"] = path[-1]
        event = stop_at(game, state, path[-1])
        found = state["dice"] - dice_before
        earned = earn(game, state, points * factor)
        if chosen and found:
            game.push("GC_ChessPlay_Operate", {"type": COUNT, "value": dice_before + found})
    if event in LEVEL_CHANGES:
        game.push("GC_ChessPlay_Operate", {"type": LEVELS, "CrossChessGrildList": change_levels(state, LEVEL_CHANGES[event])})
    if event == HOME:
        state["cell"] = rules().start
    if event not in AT_ONCE:
        state["held"] = event
    if not chosen and state["chosen"] != chosen_before:
        game.push("GC_ChessPlay_Operate", {"type": CHOSEN_COUNT, "value": state["chosen"]})
    game.push("GC_ChessPlay_Operate", {"type": THROWN, "value": thrown})
    return {"type": request.type, "value": state[purse], "extendValue": state["dice"], "nowGrild": state["cell"],
            "nowScore": state["score"], "eventId": event, "CrossChessGrildList": [cell(state, id) for id in path],
            "effectsRewardList": [reward(Kind.ZillionaireDice, 0, earned) | {"param": str(state["dice"] - earned)}] if earned else []}


@rule
def CG_ChessPlay_Operate(game, request):
    state = board(game)
    if request.type in (NORMAL, CHOSEN):
        yield "GC_ChessPlay_Operate", throw(game, request)
        return
    if request.type != BUY or request.value < 1 or state["bought"] + request.value > rules().purchaseCap:
        raise Refused()
    throws(game, state).buy(request.value)
    yield "GC_ChessPlay_Operate", {"type": BUY, "value": state["bought"], "extendValue": state["dice"]}


@purchase
def bag_bought(game, row):
    if row.statusID in BAGS:
        bought = board(game)["bags"]
        bought[str(row.statusID)] = bought.get(str(row.statusID), 0) + 1
        game.push("GC_Sys_Reward", {"rewardList": game.give_all(BAGS[row.statusID])})
        game.push("GC_ChessPlay_Gift", bags(game))
        return True


@activities.left(EVENT, title="function_festival_board")
def price_of_dice(game, activity):
    """For those that are left of the bought ones. The days' own count as thrown first."""
    state = activities.edition(game, "board", activity)
    from_bags = sum(count * state.get("bags", {}).get(str(status), 0)
                    for status, things in BAGS.items() for kind, _, count in things if kind == Kind.ZillionaireDice)
    left = min(throws(game, state).unused + from_bags, state.pop("dice", 0))
    return [reward(Kind.Diamond, 0, rules().dicepRice * left)]
