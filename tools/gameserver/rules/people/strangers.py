"""What strangers are called and look like, and how far they are when the player meets them. All of it follows from their keys."""
import functools
import random

from rules.people.line_ups import leaders_at
from rules.people.population import FIRST_STRANGER, GROWN, MANY, STEP, strangers

FIRST_NAMES = ["Amber", "Basil", "Clover", "Dusty", "Elder", "Fern", "Ginger", "Hazel", "Ivy", "Jasper", "Linden", "Misty"]
LAST_NAMES = ["Ash", "Brook", "Candle", "Drum", "Ember", "Fiddle", "Gale", "Hearth", "Inkwell", "Kettle", "Moth", "Thimble"]
RARER_NAMES = [  # in place of those, once all pairs have been given
    ["Alder", "Bramley", "Copper", "Dove", "Farthing", "Grove", "Hollow", "Larkin", "Marsh", "Nettle", "Quill", "Rook"],
    ["Sparrow", "Tansy", "Umber", "Vane", "Wicket", "Yarrow", "Barley", "Cobble", "Dapple", "Flint", "Harbour", "Pepper"],
    ["Acorn", "Bellows", "Cinder", "Dawn", "Feather", "Gable", "Heather", "Juniper", "Lark", "Meadow", "Orchard", "Plume"],
    ["Reed", "Saffron", "Thatch", "Willow", "Anvil", "Bracken", "Chimney", "Drift", "Foxglove", "Hemlock", "Ladle", "Mallow"]]
LEVELS, GROWN_LEVELS = (8, 90), (90, 121)  # of most of them, and of the strong ones
PORTRAITS = 32  # that players choose from
FIRST_FACE = 5  # where their choice begins, so that the strongest eight differ
TAKEN_FACES = 1001, 1009  # by the sample players who meet most of the others, and by all who are new


def club_name(seed):
    """One that somebody may give to a club, with its short form."""
    chance = random.Random(seed)
    first, last = chance.choice(FIRST_NAMES), chance.choice(("Guild", "Watch", "Circle", "Lanterns"))
    return {"clubName": f"{first} {last}", "clubFlag": first[0] + last[0]}


def name(key):
    """Another one for each of the strangers, and for ids in a row. Every first name is heard on each server."""
    pairs = len(FIRST_NAMES) * len(LAST_NAMES)
    row, first = divmod((key + key // STEP) % pairs, len(FIRST_NAMES))
    given = max(key - FIRST_STRANGER, 0) // STEP // pairs  # how often all pairs have been
    sets = [LAST_NAMES, *RARER_NAMES]
    names = sets[given % len(sets)]
    return f"{FIRST_NAMES[(row + first) % len(FIRST_NAMES)]} {names[(row + first * 2) % len(names)]}"


@functools.cache
def level(key):
    chance = random.Random(key)
    for draws in FIRST_NAMES, LAST_NAMES, range(PORTRAITS):
        chance.choice(draws)  # unused, but everybody keeps the level that he has had in stored worlds
    return chance.randrange(*GROWN_LEVELS if key >= FIRST_STRANGER + STEP * GROWN else LEVELS)


@functools.cache
def chosen_faces():
    """Of those whom a mode chooses from. Who may be seen together, as they are of about one level or follow each other, have
    different ones, and nobody has a face that is taken."""
    worn = {}  # by portrait: the numbers and levels of those who have it
    chosen = {}

    def choose(number, key, but=()):
        own = level(key)
        leaders = [face for face in leaders_at(own) if face not in but]
        chosen[key] = max(leaders[FIRST_FACE:] + leaders[:FIRST_FACE], key=lambda face: min(
            (min(abs(number - other), abs(own - of_other)) for other, of_other in worn.get(face, ())), default=MANY))
        worn.setdefault(chosen[key], []).append((number, own))

    for number, key in enumerate(strangers()):
        choose(number, key)
    for number, key in enumerate(strangers()):  # only now, so that all others keep theirs in stored worlds
        if chosen[key] in TAKEN_FACES:
            choose(number, key, but=TAKEN_FACES)
    return chosen


@functools.cache
def face(key):
    """A portrait, which is that of the hero who leads his line-up."""
    leaders = leaders_at(level(key))
    first = key // STEP % len(leaders)
    return chosen_faces().get(key) or next(face for face in leaders[first:] + leaders[:first] if face not in TAKEN_FACES)
