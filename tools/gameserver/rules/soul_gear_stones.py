"""Soul stones by their records: how they grow, and what they add to a hero. The requests are in soul_gear.py."""
import collections

from kit import *

ATTRIBUTES = {1: "attack", 2: "armor", 3: "hp"}
PERCENTAGE, FLAT = 1, 2  # types of attributes; a percentage is in ten-thousandths
PIECES_OF_A_SET = 2
TAKEN_OFF = 5  # a status of GC_Show_YuhunDetail


def owned(game):
    return game.fields("GC_Show_YuhunDetail")["yuhunInfoBean"]


def worn(game, hero):
    return [stone for stone in owned(game) if stone["heroKey"] == hero["key"]]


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


def bonus(game, hero):
    """What the hero's stones add. Clients add it to the hero's own values by themselves."""
    stones = [grown(stone) for stone in worn(game, hero)]
    sums = collections.Counter()
    for stone in stones:
        for attribute in stone["mainAddAtt"] + stone["assistantAddAtt"]:
            sums[attribute["attid"], attribute["atttype"]] += attribute["attvalue"]
    for type, pieces in collections.Counter(row_of(stone).typeID for stone in stones).items():
        if pieces >= PIECES_OF_A_SET:
            row = table("SecStoneTypeTemplateVO")[type]
            sums[row.pro, row.type] += row.value
    return collections.Counter({name: sums[id, FLAT] * (constants().chance + sums[id, PERCENTAGE]) // constants().chance
                                for id, name in ATTRIBUTES.items()})
