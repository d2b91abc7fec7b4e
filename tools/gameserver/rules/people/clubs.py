"""To which clubs the others belong."""
from kit import *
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


def first_club(key):
    """The place in CLUB_NAMES of the club to which somebody belongs, as long as the player has no part in it."""
    return (key // STEP - 2001) % len(CLUB_NAMES)


def club_now(game, key):
    """The same now; None for a member of the player's club, and NO_CLUB for whoever asks to join it. Its members have
    left the others, and whoever has left it is in the next one."""
    first, members = first_club(key), game.state("club").get("members", [])
    if any(each["uid"] == key for each in members):
        return None
    if key in game.state("club").get("applicants", []) and key not in bound(game):
        return NO_CLUB
    return (first + 1) % len(CLUB_NAMES) if members and first == role(game)["clubId"] // STEP - 1 else first


def club_name(game, key):
    """That of somebody's club, which is empty if he has none."""
    place = club_now(game, key)
    if place is None:
        return game.fields("GC_Load_Club_Info", "clubInfo")["clubName"]
    return "" if place == NO_CLUB else CLUB_NAMES[place]


def short_name(game, club, field="clubAbbreviation"):
    """The player's club has chosen its own, and a flag, which stands before the names of its members."""
    own = game.fields("GC_Load_Club_Info", "clubInfo")
    return own[field] if role(game)["clubId"] and club == own["clubName"] else FLAGS.get(club, "")
