"""Who there is: the keys of all players but this one, and the servers on which they play."""
import functools

from kit import *
import login_centre
from login_centre import SERVERS

FIRST_STRANGER, STEP = 30_010_001, 10_000  # the first key, and from one to the next, as the neighbours are numbered
MANY = 120  # strangers that a mode chooses from
GROWN = 432  # the number from which on strangers are strong


def neighbours(game):
    """Whom the player's file describes, by their keys."""
    return {each["roleId"]: each for each in game.state("neighbours")["list"]}


def strangers(count=MANY, first=0):
    """Everybody else is made up from his key."""
    return [FIRST_STRANGER + STEP * number for number in range(first, first + count)]


def is_stranger(key):
    return key >= FIRST_STRANGER and (key - FIRST_STRANGER) % STEP == 0


@functools.cache
def of_all_servers():
    """With the strongest, who are a match for a champion."""
    return tuple(strangers(MANY * len(SERVERS)) + strangers(2 * MANY, GROWN))


def everybody(game):
    return [*neighbours(game), *of_all_servers()]


def at_home(game):
    """Those of the player's own server."""
    return [key for key in everybody(game) if is_at_home(game, key)]


def abroad(game):
    return [key for key in everybody(game) if not is_at_home(game, key)]


def own_server(game):
    """The one to which the player has signed in."""
    return login_centre.server_of(game.player.uid)


def server_of(game, key):
    """The neighbours, who talk in the chat, are of the player's server."""
    return (key // STEP - 1) % len(SERVERS) + 1 if is_stranger(key) else own_server(game)


def is_at_home(game, key):
    return server_of(game, key) == own_server(game)
