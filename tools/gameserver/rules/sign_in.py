"""Signing in each day: two weeks first, then months with a second track for those who pay."""
from kit import *
from rules import mail
from rules.charge import purchase

WEEKS, MONTH, LUXURY = 1, 2, 3  # the types of tracks
CAN, SIGNED, NEEDS_PAYMENT = 0, 1, 3  # the status of the day that waits
MONTH_DAYS = 30


def go_on(track):
    """To its next day. The second track starts over by itself: whoever pays each day may be ahead of the month."""
    pays = track["type"] == LUXURY
    track.update(progress=(track["progress"] % MONTH_DAYS if pays else track["progress"]) + 1, status=NEEDS_PAYMENT if pays else CAN)


def is_paid_for(track):
    """And waits to be collected."""
    return (track["type"], track["status"]) == (LUXURY, CAN)


def send_paid(game, track):
    mail.send_left(game, "SignIn_Month", table("Days30CheckinsTemplateVO")[track["progress"]].luxuryRewards[:1])


def turn_tracks(game):
    """Takes the tracks to today, sends what was paid for and left, and returns them, each with the day that waits."""
    state = game.state("signIn")
    if not state.get("tracks"):
        state["tracks"] = [{"type": WEEKS, "progress": 1, "status": CAN, "day": 0}]
    for track in state["tracks"]:
        if track["status"] == SIGNED and track["day"] != this_day():
            go_on(track)
    if any(track["progress"] > (MONTH_DAYS if track["type"] != WEEKS else len(table("Days7CheckinsTemplateVO").rows))
           for track in state["tracks"]):
        for track in filter(is_paid_for, state["tracks"]):
            send_paid(game, track)
        state["tracks"] = [{"type": MONTH, "progress": 1, "status": CAN, "day": 0},
                           {"type": LUXURY, "progress": 1, "status": NEEDS_PAYMENT, "day": 0}]
    return state["tracks"]


def shown(track):
    return {name: track[name] for name in ("type", "progress", "status")}


@rule
def CG_Show_SignIn(game, request):
    yield "GC_Show_SignIn", {"signInList": [shown(track) for track in turn_tracks(game)]}


@rule
def CG_SignIn(game, request):
    track = next((each for each in turn_tracks(game) if each["type"] == request.type), None)
    if not track or track["status"] != CAN:
        raise Refused()
    if track["type"] == WEEKS:
        rewards = table("Days7CheckinsTemplateVO")[track["progress"]].rewards
    else:
        row = table("Days30CheckinsTemplateVO")[track["progress"]]
        rewards = (row.luxuryRewards if track["type"] == LUXURY else row.rewards)[:1]
    track.update(status=SIGNED, day=this_day())
    gained = game.give_all(rewards)
    yield "GC_SignIn", {"signInInfo": shown(track)}
    yield "GC_Sys_Reward", {"rewardList": gained}


@purchase
def open_luxury_day(game, row):
    """Whatever the player has bought. Each day of purchases opens one; what waits since an earlier one comes by mail."""
    for track in turn_tracks(game):
        if is_paid_for(track) and track.get("paid", this_day()) != this_day():
            send_paid(game, track)
            go_on(track)
        if track["status"] == NEEDS_PAYMENT:
            track.update(status=CAN, paid=this_day())
            game.push("GC_SignIn", {"signInInfo": shown(track)})
