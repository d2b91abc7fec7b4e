"""A gift bag that the operator sets up by himself: no list names it, it has a key. It is on sale for some days, once for each player."""
from kit import *
from rules.charge import purchase
from rules.functions import is_open

KEY, PRODUCT, PICTURE, FUNCTION = 1, 36, 9300001, 182
DAYS = 3
REWARDS = [(Kind.Diamond, 0, 300), (Kind.NormalItem, 202, 1), (Kind.NormalItem, 103, 10)]


def sale(game):
    """After some `pauseDays` of the player's file comes the next one. None if there is none now."""
    state = game.player.state.get("operatorGift")
    if not state or not is_open(game, FUNCTION):
        return None
    if state["end"] + state["pauseDays"] * DAY <= now():
        state.update(end=day_begins(this_day() + DAYS), bought=0)
    return state if now() < state["end"] else None


def keys(game):
    """Of what can still be bought."""
    running = sale(game)
    return [KEY] if running and not running.get("bought") else []


def shown(game):
    product, = table("ChargeTemplateVO").where(statusID=PRODUCT)
    return "GC_Show_Activity_Gift", {
        "giftKey": KEY, "giftName": game.worded(product.nameLangId), "statusId": PRODUCT, "limitNum": 1, "buyNum": int(not keys(game)),
        "giftBgd": str(PICTURE), "endTime": game.state("operatorGift").get("end", 0), "rewardList": [reward(*each) for each in REWARDS]}


@rule
def CG_Show_Activity_Gift(game, request):
    yield shown(game)


@after("CG_Client_SwitchLanguage")
def name_it_anew(game, name):
    if keys(game):
        game.push(*shown(game))


@purchase
def buy_operator_gift(game, product):
    if product.statusID != PRODUCT or not keys(game):
        return False
    sale(game)["bought"] = 1
    game.push(*shown(game))
    game.push("GC_Sys_Reward", {"rewardList": game.give_all(REWARDS)})
    return True
