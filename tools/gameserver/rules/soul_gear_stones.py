"""Soul stones by their records: how they grow, and what they add to a hero. The requests are in soul_gear.py."""
import collections

from fights import ATTRIBUTES, SHARES
from kit import *

PERCENTAGE, FLAT = 1, 2  # types of attributes; a percentage is in ten-thousandths
PIECES_OF_A_SET, WHOLE_SET = 2, 4  # which bring a set's attribute, and its promise
TAKEN_OFF = 5  # a status of GC_Show_YuhunDetail


def owned(game):
    return game.fields("GC_Show_YuhunDetail")["yuhunInfoBean"]


def worn(game, hero):
    return [stone for stone in owned(game) if hero["key"] and stone["heroKey"] == hero["key"]]


def row_of(stone):
    return table("SecStoneConfigureTemplateVO")[stone["yuhunCode"]]


def pool(stone):
    """The rows of the main attributes that the stone can have."""
    return [table("SecStoneMainProTemplateVO")[int(entry.split(",")[0])]
            for entry in row_of(stone).mainPro.split("|") if entry]


def grown(stone):
    """Returns the stone with its main attribute at its level; a new one gets the first of its pool."""
    kinds = pool(stone)
    if not kinds:
        return stone
    had = stone.get("mainAddAtt") or [{}]
    row = next((row for row in kinds if (row.pro, row.type) == (had[0].get("attid"), had[0].get("atttype"))), kinds[0])
    level = stone.get("yuhunLv", 0)
    stone["mainAddAtt"] = [{"attid": row.pro, "atttype": row.type,
                            "attvalue": row.value + (row[f"lv{level}Add"] if level else 0)}]
    return stone


def sets(stones, pieces):
    """The types of which at least so many stones are worn."""
    return [type for type, count in collections.Counter(row_of(stone).typeID for stone in stones).items() if count >= pieces]


def bonus(stones):
    """What a hero's stones add to his values. A percentage is one of what the stones themselves give. Clients add it to the
    hero's record by themselves, rounded like this."""
    sums = collections.Counter()
    for stone in map(grown, stones):
        for attribute in stone["mainAddAtt"] + stone.get("assistantAddAtt", []):
            sums[attribute["attid"], attribute["atttype"]] += attribute["attvalue"]
    for type in sets(stones, PIECES_OF_A_SET):
        row = table("SecStoneTypeTemplateVO")[type]
        sums[row.pro, row.type] += row.value
    total = collections.Counter(sets=len(sets(stones, WHOLE_SET)))  # which keep their promise
    for id in {id for id, _ in sums if id}:
        flat, share = sums[id, FLAT], sums[id, PERCENTAGE]
        total[ATTRIBUTES[id]] = flat + share if ATTRIBUTES[id] in SHARES else (flat * (WHOLE + share) + WHOLE // 2) // WHOLE
    return total
