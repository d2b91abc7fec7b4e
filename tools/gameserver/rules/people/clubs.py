"""To which clubs the others belong."""
import functools

from kit import *
from rules.people import strangers
from rules.people.population import STEP
from rules.role import role

FLAGS = {  # of the other clubs, by their names
    "Night Watch": "NW", "Paper Cranes": "PC", "Ember Court": "EC", "The Wick Trimmers": "WT", "Moth and Flame": "MF", "Tin Soldiers": "TS",
    "The Long Table": "LT", "Candle Street": "CS", "Quiet Thunder": "QT", "The Seventh Stair": "ST", "Salt and Sugar": "SS",
    "Lost Umbrellas": "LU", "The Night Bakers": "NB"}
CLUB_NAMES = list(FLAGS)
NO_CLUB = -1


def bound(game):
    """Players whose clubs fight in the alliance war, which nobody leaves."""
    return game.state("cross_alliance").get("rivals", [])


def place_of(id):
    """A club's place in CLUB_NAMES. One that the player has founded has a place behind them."""
    return id // STEP - 1


def left_clubs(game):
    """The clubs that go on without the player, by their places: as he has left them, and with their members. One that he was the last
    to leave is gone."""
    clubs = game.state("clubs")
    return {place_of(int(id)): {"id": int(id), "members": members} | renamed(int(id)) | clubs.get("grown", {}).get(id, {})
            for id, members in clubs.get("members", {}).items() if members}


@functools.cache
def renamed(id):
    """What a club is called that the player has founded, if his save is too old to say so."""
    if place_of(id) < len(CLUB_NAMES):
        return {}
    name = strangers.club_name(id)
    return name | {"clubAbbreviation": name["clubFlag"]}


def places(game):
    """Of all clubs but one that the player has founded and not left."""
    return [*range(len(CLUB_NAMES)), *(place for place in left_clubs(game) if place >= len(CLUB_NAMES))]


def name_of(game, place):
    """What a club is called that isn't the player's. He may have given it another name."""
    return left_clubs(game).get(place, {}).get("clubName") or CLUB_NAMES[place]


def first_club(key):
    """The place of the club to which somebody belongs, as long as the player has no part in it."""
    return (key // STEP - 2001) % len(CLUB_NAMES)


def club_now(game, key):
    """The same now; None for a member of the player's club, and NO_CLUB for whoever asks to join it. The members of a club that the
    player knows have left the others, and whoever has left it is in the next one, unless the player knows that, too."""
    own, others = game.state("club").get("members", []), left_clubs(game)
    if any(each["uid"] == key for each in own):
        return None
    if key in game.state("club").get("applicants", []) and key not in bound(game):
        return NO_CLUB
    stayed = next((place for place, club in others.items() if any(each["uid"] == key for each in club["members"])), None)
    known = {*others, place_of(role(game)["clubId"])} if own else {*others}
    near = first_club(key), (first_club(key) + 1) % len(CLUB_NAMES)
    return next((place for place in near if place not in known), NO_CLUB) if stayed is None else stayed


def club_name(game, key):
    """That of somebody's club, which is empty if he has none."""
    place = club_now(game, key)
    if place is None:
        return game.fields("GC_Load_Club_Info", "clubInfo")["clubName"]
    return "" if place == NO_CLUB else name_of(game, place)


def short_name(game, club, field="clubAbbreviation"):
    """A club that the player knows has chosen its own, and a flag, which stands before the names of its members."""
    own = game.fields("GC_Load_Club_Info", "clubInfo")
    known = [own] if role(game)["clubId"] else []
    return next((each[field] for each in (*known, *left_clubs(game).values()) if each.get("clubName") == club), FLAGS.get(club, ""))
