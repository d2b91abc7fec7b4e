"""Believable values for fields that no sample names, chosen by their type and name. The same every time."""
import re

from clock import fitting, now
from game_tables import table

PEOPLE = ["Marigold", "Tallow", "Old Finch", "Juniper", "Bramblewick", "Sorrel", "Pip", "Cinder", "Wren", "Lumen"]
CLUBS = ["Night Watch", "Paper Cranes", "Ember Court", "The Wick Trimmers", "Moth and Flame"]
SERVERS = ["Puppet Row", "Moth Market", "Lamplight Quay"]
SAYINGS = ["Keep the lanterns lit!", "Well fought, everyone.", "We meet at dusk by the east gate."]
UNITS = {"d": 86400, "h": 3600, "m": 60, "s": 1}  # seconds
TIME_LEFT = "now+2h+14m"
TIME = re.compile(r"now((?:[+-]\d+[dhms])*)")


def moment(field, text):
    """ "now+2d-1h" in the unit of the field: milliseconds, or seconds where those would not fit. A field that says
    what is left of a time gets that."""
    milliseconds = offset(text) + (0 if field.unit else now())
    return milliseconds if (field.unit or field.type) in ("ms", "int64") else fitting(milliseconds // 1000)


def with_times(value):
    """Such moments in a plain value, in milliseconds."""
    if isinstance(value, dict):
        return {name: with_times(each) for name, each in value.items()}
    if isinstance(value, list):
        return [with_times(each) for each in value]
    if not isinstance(value, str) or not TIME.fullmatch(value):
        return value
    return now() + offset(value)


def offset(text):
    """What follows "now", in milliseconds."""
    return sum(int(count) * UNITS[unit] for count, unit in re.findall(r"([+-]\d+)(.)", text)) * 1000


# Each of these returns a function of a field and its place in a list, which gives the value for it.
def in_turn(values):
    return lambda field, place: values[place % len(values)]


def ids_of(name):
    return lambda field, place: in_turn(list(table(name))[::-1] or [1])(field, place)


def counting(first, step):
    return lambda field, place: max(first + step * place, 1)


def moment_at(text):
    return lambda field, place: moment(field, text)


# The first pattern that is found in the field's name, in lower case, decides; without one it is empty or 0.
TEXTS = [
    ("server.*name", in_turn(SERVERS)),
    ("abbreviation", in_turn(["NW", "PC", "EC", "WT", "MF"])),
    ("club.*name", in_turn(CLUBS)),
    ("name", in_turn(PEOPLE)),
    ("notice|affiche|message|content|desc|word|title$", in_turn(SAYINGS)),
]
NUMBERS = [
    ("^show|color|^is|status|state|^feedback|^transactionid", in_turn([0])),
    ("^(reward|item)(kind|type)$", in_turn([2, 1, 3])),  # currencies, which need no row
    ("^rewardid$|type$", in_turn([0])),
    ("hero(model)?(id|code)(list)?$", ids_of("HeroTemplateVO")),
    ("^chipid$", ids_of("HeroFragmentTemplateVO")),
    ("^itemid$", ids_of("ItemTemplateVO")),
    ("waveid$", ids_of("BattleNormalSetVO")),
    ("skin|figureid|frameid|artifact|petid|dressid", in_turn([0])),
    ("image$|headicon|headpic|headid", ids_of("PlayerHeadPortraitTemplateVO")),
    ("serverid$", in_turn([1, 2, 3])),
    ("keys?$|uid|roleid$|humanid$|userid$|clubid$", counting(2001, 1)),
    ("times|count$|num$|(buy|challenge|ref)time$", in_turn([3, 5, 2, 8])),
    ("(end|over|limit|next.*|refresh|reset)time|expiration", moment_at("now+2d+5h")),
    ("time$", moment_at("now-3h")),
    ("rank(ing)?$|index$|sort|^pos|^pvpbattle$|title$|ids?(list)?$|code$", counting(1, 1)),
    ("vip", in_turn([5, 3, 0, 2, 1])),
    ("^(step|trait)lv|quality|star$", in_turn([3, 2, 4])),
    ("lv$|level$", counting(42, -2)),
    ("fight$|power|battle(value)?$|hurt|damage", counting(186400, -9350)),
    ("score|point|integral|contribute|gold|exp$|hp$", counting(2480, -135)),
    ("diamond|price|cost", in_turn([120, 300, 60])),
    ("round|stage|period|day$|layer|group", in_turn([1])),
]
LIMITS = {"uint8": 255, "int16": 32767}


def value_for(field, place):
    """For a number or a text in the entry `place` of a list."""
    is_text = field.type == "string"
    if field.unit:
        return moment(field, TIME_LEFT)
    for pattern, choose in TEXTS if is_text else NUMBERS:
        if re.search(pattern, field.name.lower()):
            value = choose(field, place)
            return min(value, LIMITS[field.type]) if field.type in LIMITS else value
    return "" if is_text else 0


def length_for(field, depth):
    if depth > 2:
        return 0
    return 10 if depth == 0 and field.is_record and "rank" in (field.name + field.type).lower() else 3
