"""The money tree: whoever has bought its pot plays a game at each of the tree's levels, in which gems fall from it."""
from kit import *
from rules import activities, mail
from rules.charge import gems_for, purchase
from rules.role import invest, take_back_spending

EVENT = 470001  # a type of activity
TITLE = "event_money_tree_01"
ROUND = 10 * MINUTE  # after which one whose catch hasn't come was cut off


def tree(game):
    state = activities.latest(game, "moneyTree", EVENT)
    state.setdefault("level", 1)
    return state


def shown(game):
    return {"isTreasureBowl": int(tree(game).get("pot", False)), "treeLv": tree(game)["level"]}


def give_back(game, state):
    """What was paid for a round that was cut off, whose catch never came. Returns the gems."""
    gems = state.pop("playing", {}).get("paid", 0)
    take_back_spending(game, gems)
    return gems


@rule
def CG_Show_GoldTree(game, request):
    """Nobody asks for it during a round."""
    game.give(Kind.Diamond, 0, give_back(game, tree(game)))
    yield "GC_Show_GoldTree", shown(game)


@purchase
def pot(game, product):
    if product.statusID == constants().moneyTreeStatusId:
        activities.required(game, EVENT)
        if tree(game).get("pot"):
            raise Refused()
        tree(game)["pot"] = True
        game.push("GC_Update_TreeTreasureBowl", {"isTreasureBowl": 1})
        return True


def part_of_pot(trees):
    """What so many of the trees have cost that a pot is for."""
    product = table("ChargeTemplateVO").where(statusID=constants().moneyTreeStatusId)[0]
    return gems_for(product.chargeRmb) * trees // len(table("MoneyTreeTemplateVO"))


def is_under_way(state):
    return state.get("playing", {}).get("since", 0) + ROUND > now()


@activities.left(EVENT)
def unused_pot(game, activity):
    """Gems for each tree that wasn't shaken, and the price of a round that was cut off. One that is still under way may bring its catch."""
    state = tree(game)
    is_on, level = is_under_way(state), state["level"]  # after the last tree there is no level
    left = len(table("MoneyTreeTemplateVO")) + 1 - level - is_on if state.pop("pot", False) and level else 0
    return [reward(Kind.Diamond, 0, part_of_pot(left) + (0 if is_on else give_back(game, state)))]


@after("CG_Sys_GetTime")
def end_late_round(game, name):
    """One that was under way as the event ended, and whose catch never came."""
    state = game.player.state.get("moneyTree", {})
    if "playing" in state and not state.get("pot") and not is_under_way(state):
        mail.send(game, TITLE, "Event_MailLeftText", [reward(Kind.Diamond, 0, part_of_pot(1) + give_back(game, state))])


@rule
def CG_Challenge_GoldTree(game, request):
    """A round that has begun may last beyond the event."""
    activities.required(game, EVENT)
    state, row = tree(game), table("MoneyTreeTemplateVO").get(request.treeLv)
    if not row or not state.get("pot") or request.treeLv != state["level"]:
        raise Refused()
    game.give(Kind.Diamond, 0, give_back(game, state))
    price = row.useDiamond + (row.payDiamond if request.isDouble else 0)
    invest(game, Kind.Diamond, 0, price)
    state["playing"] = {"level": request.treeLv, "double": bool(request.isDouble), "since": now(), "paid": price}
    yield "GC_Challenge_GoldTree"


@rule
def CG_Award_GoldTree(game, request):
    """The client counts what was caught, so it is capped at what the game can yield."""
    state = tree(game)
    playing = state.pop("playing", None)
    if not playing or playing["level"] != request.treeLv or request.awardCount < 0:
        raise Refused()
    row = table("MoneyTreeTemplateVO")[request.treeLv]
    most = row.dropmax * (row.paytimes if playing["double"] else row.freeTimes) / constants().chance
    game.give(Kind.Diamond, 0, min(request.awardCount, round(most)))
    state["level"] = row.ID + 1 if row.ID + 1 in table("MoneyTreeTemplateVO") else 0
    yield "GC_Award_GoldTree", {"treeLv": state["level"]}
