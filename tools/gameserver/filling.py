"""Believable values for fields that no sample names, chosen by their type and name. The same every time."""
import re

from clock import now
from game_tables import table

PEOPLE = ["Marigold", "Tallow", "Old Finch", "Juniper", "Bramblewick", "Sorrel", "Pip", "Cinder", "Wren", "Lumen"]
CLUBS = ["Night Watch", "Paper Cranes", "Ember Court", "The Wick Trimmers", "Moth and Flame"]
SERVERS = ["Lamplight Quay", "Ember Hollow", "Moth Meadow"]
SAYINGS = ["Keep the lanterns lit!", "Well fought, everyone.", "We meet at dusk by the east gate."]
UNITS = {"d": 86400, "h": 3600, "m": 60, "s": 1}
TIME_LEFT = "now+2h+14m"
TIME = re.compile(r"now((?:[+-]\d+[dhms])*)")


def moment(field, text):
    """ "now+2d-1h" in the unit of the field: milliseconds, or seconds where those would not fit. A field that says
    what is left of a time gets that."""
    milliseconds = offset(text) + (0 if field.unit else now())
    return milliseconds if (field.unit or field.type) in ("ms", "int64") else milliseconds // 1000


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


def each(values):
    return lambda field, place: values[place % len(values)]


def row_of(name):
    return lambda field, place: each(list(table(name))[::-1] or [1])(field, place)


def counting(first, step):
    return lambda field, place: max(first + step * place, 1)


def at(text):
    return lambda field, place: moment(field, text)


# The first pattern that is found in the field's name, in lower case, decides; without one it is empty or 0.
TEXTS = [
    ("server.*name", each(SERVERS)),
    ("abbreviation", each(["NW", "PC", "EC", "WT", "MF"])),
    ("club.*name", each(CLUBS)),
    ("name", each(PEOPLE)),
    ("notice|affiche|message|content|desc|word|title$", each(SAYINGS)),
]
NUMBERS = [
    ("^show|color|^is|status|state|^feedback|^transactionid", each([0])),
    ("^(reward|item)(kind|type)$", each([2, 1, 3])),  # currencies, which need no row
    ("^rewardid$|type$", each([0])),
    ("hero(model)?(id|code)(list)?$", row_of("HeroTemplateVO")),
    ("^chipid$", row_of("HeroFragmentTemplateVO")),
    ("^itemid$", row_of("ItemTemplateVO")),
    ("waveid$", row_of("BattleNormalSetVO")),
    ("skin|figureid|frameid|artifact|petid|dressid", each([0])),
    ("image$|headicon|headpic|headid", row_of("PlayerHeadPortraitTemplateVO")),
    ("serverid$", counting(1, 1)),
    ("keys?$|uid|roleid$|humanid$|userid$|clubid$", counting(2001, 1)),
    ("times|count$|num$|(buy|challenge|ref)time$", each([3, 5, 2, 8])),
    ("(end|over|limit|next.*|refresh|reset)time|expiration", at("now+2d+5h")),
    ("time$", at("now-3h")),
    ("rank(ing)?$|index$|sort|^pos|^pvpbattle$|title$|ids?(list)?$|code$", counting(1, 1)),
    ("vip", each([5, 3, 0, 2, 1])),
    ("^(step|trait)lv|quality|star$", each([3, 2, 4])),
    ("lv$|level$", counting(42, -2)),
    ("fight$|power|battle(value)?$|hurt|damage", counting(186400, -9350)),
    ("score|point|integral|contribute|gold|exp$|hp$", counting(2480, -135)),
    ("diamond|price|cost", each([120, 300, 60])),
    ("round|stage|period|day$|layer|group", each([1])),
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
