"""The slot machine for gems, which in every other edition is the gem mirror. The client changes the player's gems by itself
while the machine turns, so they are not sent."""
import random

from kit import *
from rules.charge import purchase
from rules.people import contests, strangers
from rules.role import note_spending, privileges

RUNNING = 1  # the event's status
DAYS = 5  # that an edition lasts
WINNERS, INTERVAL = 14, 10 * MINUTE  # how many are told, and how often somebody wins


def event(game):
    """The running edition, or None. A player's file may let some `pauseDays` pass before the next one."""
    state = game.state("betting")
    if state.get("end", 0) + state.get("pauseDays", 0) * DAY <= now():
        state.update(mirror="end" in state and not state.get("mirror"), end=now() + DAYS * DAY, won=0)
    return state if state["end"] > now() else None


def plays_left(game):
    allowed = privileges(game).mammon
    return allowed - game.state("bets", this_day).get("made", 0)


def info(game):
    """The answer that tells of the edition, by name and fields; no name while there is none."""
    state = event(game)
    return (None, {}) if not state else ("GC_Get_DiamondClonInfo" if state.get("mirror") else "GC_Get_MammonInfo",
            {"status": RUNNING, "surplustime": state["end"] - now(), "surpluscount": plays_left(game), "totaldiamond": state["won"]})


@at_login
def GC_Get_MammonInfo(game):
    name, fields = info(game)
    if name == "GC_Get_MammonInfo":
        yield fields


@at_login
def GC_Get_DiamondClonInfo(game):
    name, fields = info(game)
    if name == "GC_Get_DiamondClonInfo":
        yield fields


@purchase
def tell_of_more_plays(game, product):
    """A higher VIP level has some, for those whose login brought the event."""
    if game.player.state.get("betting") and event(game):
        game.push(*info(game))


@after("*")
def tell_of_the_next_edition(game, name):
    """The client can't ask for it."""
    end = game.player.state.get("betting", {}).get("end")
    if game.login.dots and end and end <= now() and event(game):
        game.push(*info(game))


def win(chance, row):
    """The gems that a play brings: its row has five ranges with their weights."""
    bands = [tuple(row[name + str(number)] for name in ("lowerLimit", "upperLimit", "weight")) for number in range(1, 6)]
    lowest, highest, _ = chance.choices(bands, [weight for _, _, weight in bands])[0]
    return chance.randint(lowest, highest)


def winners(game):
    """Each keeps his time. Most players stop after their first plays of a day."""
    plays = table("mammonTemplateVO").rows
    for time, key, chance in reversed([*contests.lately("bets", INTERVAL, WINNERS)]):
        yield {"name": strangers.name(key), "diamond": win(chance, chance.choice(plays[:1] * 4 + plays[:3])), "time": time}


@rule
def CG_Mammon_Broad(game, request):
    yield "GC_Mammon_Broad", {"mammonList": list(winners(game))}


@rule
def CG_DiamondClon_Broad(game, request):
    yield "GC_DiamondClon_Broad", {"mammonList": list(winners(game))}


def note_losses(game, bets, lost):
    """The most that the day's bets have lost together so far counts as spent."""
    bets["lost"] = bets.get("lost", 0) + lost
    more = max(bets["lost"] - bets.get("counted", 0), 0)
    bets["counted"] = bets.get("counted", 0) + more
    note_spending(game, more)


def play(game, answer):
    bets, purse = game.state("bets", this_day), game.fields("GC_Loading_Role", "roleResBean")
    row = table("mammonTemplateVO").get(bets.get("made", 0) + 1)
    if not event(game):
        raise Refused(GONE)
    if plays_left(game) < 1 or not row or purse["diamond"] < row.useUp:
        raise Refused(NOT_ENOUGH)
    won = win(random, row)
    bets["made"] = bets.get("made", 0) + 1
    event(game)["won"] += won
    purse["diamond"] += won - row.useUp
    note_losses(game, bets, row.useUp - won)
    yield answer, {"diamond": won}
    yield info(game)


@rule
def CG_Mammon_Betting(game, request):
    return play(game, "GC_Mammon_Betting")


@rule
def CG_DiamondClon_Betting(game, request):
    return play(game, "GC_DiamondClon_Betting")
