"""How the others get on. They gain levels and whatever they collect from the player's first login on, and ever more slowly."""
import functools
import random

from kit import *

MORE_LEVELS, KEEN = 8, (0.6, 1.4)  # that others ever gain, and how much more or less of them each
HALF_WAY = 60 * DAY  # that everybody takes to half of what he will ever get further
TOP_LEVEL = 120


def since(game):
    """When the player has first met the others."""
    return game.state("people").setdefault("since", now())


def gained(most, passed):
    """What somebody has gained after this time who will ever gain so much."""
    return most * passed / (passed + HALF_WAY)


@functools.cache
def ambition(key):
    """How many levels somebody will gain, and how far he was on the way to the next one when the player met him."""
    chance = random.Random(f"levels {key}")
    return MORE_LEVELS * chance.uniform(*KEEN), chance.random()


def level(game, key, first, moment=None):
    """Of somebody who began with the first one: now, at a moment, or at that of what is settled late."""
    (more, begun), passed = ambition(key), max((game.moment or now() if moment is None else moment) - since(game), 0)
    return max(min(first + int(begun + gained(more, passed)), TOP_LEVEL), first)
