"""The event in which players watch advertising films, which the game calls the interval: each film brings a small gift, and
five a day fill a chest. This server can't tell whether a film was seen, so asking for its gift is enough."""
from kit import *
from rules import activities, mail
from rules.activities import READY, TAKEN

EVENT = 488  # a type of activity
FILMS = 5  # that fill the chest
GIFT, CHEST = (Kind.Silver, 1, 8000), (Kind.NormalItem, 202, 2)
GIFT_OF_FILM = 0  # what a request asks for; otherwise the client only opens the VIP screen
DOT = 87


def slot(kind, id, count):
    """A reward without the effects that the client can show around it."""
    return reward(kind, id, count) | {"flicker": 0, "pfr": 0}


@closes("intervalChest", this_day)
def send_full_chest(game):
    mail.send_left(game, "function_interval_chest", left_in_chest(game.state("intervalChest")))


def left_in_chest(state):
    """What was earned and stayed in the chest, and is taken from it."""
    if state.get("visits") != FILMS or state.get("taken"):
        return []
    state["taken"] = True
    return [reward(*CHEST)]


@activities.left(EVENT)
def left_at_the_end(game, activity):
    return left_in_chest(chest(game))


def chest(game):
    """Today's, whose `visits` are the films that were seen."""
    state = game.state("intervalChest", this_day)
    state.setdefault("visits", 0)
    return state


def shown(game):
    state, activity = chest(game), activities.of_type(game, EVENT)
    return "GC_Watch_Video_Progress_Details", {
        "num": state["visits"], "count": FILMS, "state": TAKEN if state.get("taken") else READY if state["visits"] == FILMS else 0,
        "vipLevel": 0, "endTime": activity["endTime"] if activity else 0, "item": slot(*GIFT), "items": slot(*CHEST)}


@rule
def CG_Check_Details(game, request):
    yield shown(game)


@rule
def CG_Jump_Vip(game, request):
    if request.type != GIFT_OF_FILM:
        return
    activities.required(game, EVENT)
    if chest(game)["visits"] >= FILMS:
        raise Refused()
    chest(game)["visits"] += 1
    game.push(*shown(game))
    game.push("GC_Sys_Reward", {"rewardList": [game.give(*GIFT)]})


@rule
def CG_Get_All_Reward(game, request):
    if shown(game)[1]["state"] != READY:
        raise Refused()
    chest(game)["taken"] = True
    yield shown(game)
    yield "GC_Sys_Reward", {"rewardList": [game.give(*CHEST)]}


@dot(DOT)
def chest_waits(game):
    return bool(activities.of_type(game, EVENT)) and shown(game)[1]["state"] != TAKEN
