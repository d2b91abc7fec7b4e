"""How messages write a player or a hero. Each record has names of its own for the same things, which no rule needs to know."""
import functools
from operator import attrgetter
import typing

from fights import shown_skin
from rules.people import outfits

LEVEL, POWER = "lv level rolelv rolelevel", "fightpower battlevalue battle fight power"


class Membership(typing.NamedTuple):
    """Of the game hall. All records have these names for it."""
    showBuleVipState: int = 0
    showBuleVipLevel: int = 0
    showYellowVipState: int = 0
    showYellowVipLevel: int = 0


# What records call the attributes of a Person, the fields of a hero and a place in a ranking, in lower case.
NAMES = {
    "person": {
        "key": "key rolekey roleid uid userid humanid uniquehumanid", "name": "name rolename nickname", "colour": "namecolor",
        "face": "image headicon headpic headid", "frame": "headframeid", "level": LEVEL,
        "vip": "vip viplv viplevel viplvl rolevip roleviplv", "club": "clubname", "club_flag": "clubflag", "server": "serverid",
        "server_name": "servername", "power": POWER, "heroes": "herolist heroinfolist arenaherolist herobeanlist otherherolist",
        **{f"membership.{name}": name.lower() for name in Membership._fields}},
    "hero": {
        "key": "key herokey", "heroId": "heroid heromodelid", "lv": LEVEL, "traitLv": "traitlv", "fightPower": POWER, "place": "pvpbattle",
        "skinId": "skinid skincode", "artifact": "artifactcode", "artifactGrade": "artifactquality"},
    "ranking": {"place": "rank ranking rankindex"}}
MEANINGS = {kind: {name: meaning for meaning, names in called.items() for name in names.split()} for kind, called in NAMES.items()}


@functools.cache
def told(lists, record, kind, prefix=""):
    """The fields of a record that tell of this kind, and what they mean. One about two players names one of them with a prefix, as in
    `enemyName`."""
    fields = [field for field in lists.layout(lists.answers.get(record, record)) if field.name.lower().startswith(prefix.lower())]
    meanings = {field: MEANINGS[kind].get(field.name.lower()[len(prefix):]) for field in fields}
    return {field: meaning for field, meaning in meanings.items() if meaning and field.is_record == (meaning == "heroes")}


def of_person(person, record, prefix=""):
    def value(field, meaning):
        return [of_hero(person.game, field.type, hero) for hero in person.heroes] if field.is_record else attrgetter(meaning)(person)

    return {field.name: value(field, meaning) for field, meaning in told(person.game.lists, record, "person", prefix).items()}


def of_hero(game, record, hero):
    fields = told(game.lists, record, "hero")
    hero = hero | {"skinId": shown_skin(hero)}
    if "artifact" in fields.values():
        held = outfits.held(game, hero)
        hero |= {"artifact": held.get("artifactId", 0), "artifactGrade": held.get("artifactGrade", -1) + 1}  # counted from one higher
    return {field.name: hero[meaning] for field, meaning in fields.items() if meaning in hero}


def of_place(game, record, place):
    """In a ranking."""
    return {field.name: place for field in told(game.lists, record, "ranking")}
