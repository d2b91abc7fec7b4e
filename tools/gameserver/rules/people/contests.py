"""What the other players have and do, and how everybody stands. Every list asks here, so that all lists tell of one world."""
import functools
import random
import typing

from kit import *
from rules.people import growth, opponents, population
from rules.people.person import who
from rules.people.records import of_place
from rules.role import role

SHOWN = 20  # entries of a list
TOLD_EVERY = 5 * MINUTE  # what others do in an event
PACES = 0.7, 1.4  # some do more of it in the beginning, some towards the end
ZEAL = 0.6, 1  # by which levels count for the order in an event
AMBITION = 0.5, 1  # how much of what is left above them the best try to reach
REMEMBERED = 6  # editions of an event
ORDERS = {}  # of many players, by the topic and their keys


class Thing(typing.NamedTuple):
    """What is collected for ever. On each server, the best one begins with `first`, the next ones with less and less. There are
    `most` of it, and only a `crowd` of so many have any, if that is told. Where there is a `grown` level, everybody has what suits his
    own, but the less keen only as much as the `least` share."""
    first: int
    most: int
    grown: int = 0
    least: float = 0.6
    crowd: int = 0


class Contest(typing.NamedTuple):
    """What is done for points from one moment to another. In the end the first one has `best`, so many places have less and less,
    and all others less than those. Points come in steps of a `unit`, and each of the places has `least` beside its own. Only the
    keenest take part if there is a `crowd` of so many, and `ends` can say what each of the first has in the end."""
    topic: str
    start: int
    end: int
    best: int = 0
    places: int = SHOWN
    least: int = 0
    unit: int = 1
    crowd: int = 0
    ends: tuple = ()


class Standing(typing.NamedTuple):
    """Of a ranking: the points of those who are listed by their keys, the player's place among all, or 0, and what all have together."""
    listed: dict
    place: int
    total: int


def team_of(key, event, teams):
    """The one of so many teams, from 0 on, to which somebody belongs in this event."""
    return random.Random(f"{event} {key}").randrange(teams)


# What they have.

def order(game, topic, keys):
    """The same players, the keenest first: higher levels tend to lead, in another order for each topic."""
    known = topic, tuple(keys)
    if known not in ORDERS:
        if len(ORDERS) > 1000:
            ORDERS.clear()
        keen = sorted(keys, key=lambda key: -who(game, key).first_level * random.Random(f"{topic} {key}").uniform(*ZEAL))
        ORDERS[known] = {key: place for place, key in enumerate(opponents.doubles_apart(game, keen[:2 * SHOWN]) + keen[2 * SHOWN:])}
    return ORDERS[known]


def keenest(game, topic, keys, count):
    """A few of them. They are known by their levels alone, which is fast enough for each login."""
    return list(order(game, topic, keys))[:count]


def falling(best, places, least=0):
    """What each of the first has."""
    return [least + best * (places - place) // places for place in range(places)]


def worth(place, count, ends):
    """What the one in this place, from 0 on, has where so many players have something, of whom the first have these."""
    return ends[place] if place < len(ends) else max(ends[-1] * (count - place) // (count - len(ends) + 1), 0)


@functools.cache
def luck(name, key):
    """How keen somebody is on a Thing, from 0 to 1, and how much further he will get."""
    chance = random.Random(f"{name} {key}")
    return chance.random(), chance.uniform(*AMBITION)


def prospects(game, name, thing, keys):
    """What each of these players began with, and how much more he will ever have."""
    places = {}
    if not thing.grown:
        by_server = {}
        for key in population.everybody(game):
            by_server.setdefault(population.server_of(game, key), []).append(key)
        for server in {population.server_of(game, key) for key in keys}:
            of_server = order(game, name, by_server[server])
            places |= {key: worth(place, thing.crowd or len(of_server), falling(thing.first, SHOWN)) for key, place in of_server.items()}
    for key in keys:
        zeal, ambition = luck(name, key)
        begun = places[key] if places else (
            thing.first * min(who(game, key).first_level / thing.grown, 1) ** 1.5 * (thing.least + (1 - thing.least) * zeal))
        yield key, begun, max(thing.most - 1 - begun, 0) * begun / thing.first * ambition


def have(game, name, thing, keys, moment=None):
    """How much each of these players has of a Thing, by their keys, now or at a moment. The name chooses who is keen on it. It
    grows ever more slowly."""
    passed = max((now() if moment is None else moment) - growth.since(game), 0)
    return {key: int(begun + growth.gained(left, passed)) for key, begun, left in prospects(game, name, thing, keys)}


def had(game, name, thing, keys, count):
    """Since when each of those has had so much who had less when the player first met them."""
    return {key: growth.since(game) + int(growth.HALF_WAY * (count - begun) / (left - count + begun))
            for key, begun, left in prospects(game, name, thing, keys) if begun < count < begun + left}


# What they do.

@functools.cache
def pace(key):
    return random.Random(key).uniform(*PACES)


def progress(key, start, end, moment=None):
    """The share, from 0 to 1, that somebody has done by now, or by a moment, of what he does from the start to the end. It is told
    every few minutes, and nothing new in the last ones: the letter at the end tells what was seen."""
    passed, whole = max((now() if moment is None else moment) - start, 0), end - start - TOLD_EVERY
    return 1 if passed >= whole else (passed // TOLD_EVERY * TOLD_EVERY / whole) ** pace(key)


def have_done(game, contest, keys, moment=None):
    """The points of these players by their keys."""
    places = order(game, f"{contest.topic} {contest.start // HOUR}", keys)
    moment = now() if moment is None else moment
    ends, crowd = contest.ends or falling(contest.best, contest.places, contest.least), contest.crowd or len(places)
    return {key: int(worth(place, crowd, ends) * progress(key, contest.start, contest.end, moment)) // contest.unit * contest.unit
            for key, place in places.items()}


def shared_out(total, weights):
    """Whole numbers by the same keys, which are in the proportion of the weights and add up to the total."""
    shares, left, heavy = {}, total, sum(weights.values())
    for key, weight in weights.items():
        shares[key] = left * weight // heavy if heavy else 0
        left, heavy = left - shares[key], heavy - weight
    return shares


def lately(topic, every, count, since=0):
    """(when, who, the chance that decides what it was) of the last things that somebody has found or won, the latest first. There
    is another one after so much time, from a moment on."""
    for number in range(now() // every, max(now() // every - count, since // every), -1):
        chance = random.Random(f"{topic} {number}")
        yield number * every, chance.choice(population.strangers()), chance


def told(records):
    """As messages tell them, without their times."""
    return [{name: value for name, value in each.items() if name != "time"} for each in records]


def applause(key, place, occasion, most):
    """How many others applaud one of the best: a number for each day or tournament, and a smaller one for each lower place."""
    return random.Random(f"{occasion} {key}").randrange(most * 3 // 4, most) // place


# How they stand.

def in_order(game, scores):
    """The keys of all who have these scores, the best first, the player before his equals."""
    own = role(game)["roleKey"]
    return sorted(scores, key=lambda key: (-scores[key], key != own))


def ranking(game, record, scores, field="score"):
    """Entries of a ranking. `scores` are by key; whoever has none isn't listed."""
    order = [key for key in in_order(game, scores) if scores[key]]
    return [who(game, key).shown(record, **{field: scores[key]}) | of_place(game, record, place) for place, key in enumerate(order, 1)]


def standing(game, points, count=SHOWN):
    """Of the players with these points, by key, among whom is the player. He comes before his equals."""
    own = role(game)["roleKey"]
    ranked = [key for key in in_order(game, points) if points[key]]
    return Standing({key: points[key] for key in ranked[:count]}, ranked.index(own) + 1 if own in ranked else 0, sum(points.values()))


def close(game, event, edition, standing):
    """Writes down once how an edition of an event has ended. Letters, halls of fame and later looks read that."""
    endings = game.state("people").setdefault("endings", {}).setdefault(event, [])
    if all(ending["edition"] != edition for ending in endings):
        endings.insert(0, {"edition": edition, "listed": list(standing.listed.items()), "place": standing.place, "total": standing.total})
        del endings[REMEMBERED:]
    return next(closed(each) for each in endings if each["edition"] == edition)


def closed(ending):
    return Standing({key: points for key, points in ending["listed"]}, ending["place"], ending["total"])


def endings(game, event):
    """How the last editions have ended, by their numbers, the latest first."""
    return {ending["edition"]: closed(ending) for ending in game.state("people").get("endings", {}).get(event, [])}
