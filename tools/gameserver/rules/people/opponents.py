"""Who is a match for the player. Modes that look for opponents find their keys here."""
import random

from kit import *
from rules import formation
from rules.people import clubs
from rules.people.person import who
from rules.people.population import MANY, is_at_home, of_all_servers

MATCHES = 8  # opponents who take turns
BEATABLE = 70  # percent of the player's power, against which he wins most fights
FACES_APART = 5  # players of a list who look different


def of_own_server(game):
    """All of them, but for the neighbours."""
    return [key for key in of_all_servers() if is_at_home(game, key)]


def near(game, count, at_home=None, of_clubs=None):
    """Those whose line-ups come close to the player's, and most can be beaten; the strongest first."""
    return of_strength(game, within_reach(game, at_home, of_clubs), count)


def matched(game, count, batch=0, at_home=None):
    """A few of these; each batch has others, until they begin anew."""
    close = sorted(near(game, max(MATCHES, count), at_home))
    return [close[(batch * count + place) % len(close)] for place in range(count)]


def within_reach(game, at_home=None, of_clubs=None):
    """Those among whom opponents are found. They are of all servers, or all of the player's own, or none of them; and of all clubs or
    of these. A champion, for whom hardly anybody is a match, meets the strongest of all."""
    fitting = [key for key in of_all_servers()
               if at_home in (None, is_at_home(game, key)) and (not of_clubs or clubs.club_name(game, key) in of_clubs)]
    usual = fitting[:MANY]
    has_outgrown = not of_clubs and len(who_match(game, usual)) < MATCHES
    return fitting if has_outgrown else usual


def of_strength(game, keys, count, percent=BEATABLE, least=0, own=None):
    """Those of these players whose power comes closest to so many percent of the player's, the strongest first. Who has less
    than the least is there only if there aren't enough others. The player's may be what he had before."""
    own, strength = (formation.strength(game) if own is None else own) / 100, {key: who(game, key).power for key in keys}
    chosen = sorted(strength, key=lambda key: (strength[key] < own * least, abs(strength[key] - own * percent)))[:count]
    return sorted(chosen, key=lambda key: -strength[key])


def who_match(game, keys, least=BEATABLE):
    """Those of these players who have at least so many percent of the player's power."""
    own = formation.strength(game) * least
    return [key for key in keys if who(game, key).power * 100 >= own]


def not_of_his_club(game, keys):
    """Those of these players who would come for something that is the player's."""
    return [key for key in keys if clubs.club_now(game, key) is not None]


# Lists in which those who stand together look different.

def faces_apart(game, keys, worn=()):
    """The same players, but whoever looks like one before him, or has one of the faces that are worn, comes after all others."""
    faces = {key: who(game, key).face for key in keys}
    first = {faces[key]: key for key in reversed(keys)}
    return sorted(keys, key=lambda key: first[faces[key]] != key or faces[key] in worn)


def doubles_apart(game, keys):
    """The same players in nearly the same order: whoever looks like one of the few before him lets others go first."""
    faces, waiting, order = {key: who(game, key).face for key in keys}, list(keys), []
    while waiting:
        seen = [faces[key] for key in order[-FACES_APART:]]
        order.append(next((key for key in waiting[:2 * FACES_APART] if faces[key] not in seen), waiting[0]))
        waiting.remove(order[-1])
    return order


# Ladders, on which whoever wins takes the other's place.

def near_on_ladder(own, count, reach):
    """The places of those whom the player can challenge: some above his own. Whoever is among the first also gets some of those below,
    so that there are others when so many of them are shown."""
    return [at for at in range(max(own - reach, 1), max(own, 2 * count + 2)) if at != own]


def on_ladder(game, order, own, count, reach, batch):
    """The places of so many of these, at first of those above. Each batch has others, until they begin anew."""
    places = near_on_ladder(own, count, reach)
    random.Random(own).shuffle(places)
    keys = doubles_apart(game, [order[at - 1] for at in sorted(places, key=lambda at: at > own)])
    return sorted(order.index(keys[(batch * count + at) % len(keys)]) + 1 for at in range(count))
