"""Crest gear that players get: the pieces themselves, and the chests that find one for a hero of the line-up."""
import random

from kit import *
from rules import bag, formation, heroes, heroes_gear, heroes_wardrobe

CHESTS = {row.itemID: row.grade for row in table("CrestChestTemplateVO").rows}  # items, by which the grade of what they hold is known


@holding(*range(Kind.EquipmentType, Kind.EquipmentType6 + 1))
def crest_gear(game, kind, id, change):
    """Each piece is one by itself. The kinds behind the first two stand for the camps."""
    pieces, camp = heroes_wardrobe.Pieces(game), max(kind - Kind.EquipmentType1, 0)
    for _ in range(change):
        pieces.add(id, camp)
    plain = [piece for piece in pieces.all() if piece["equipId"] == id and piece["equipCamp"] == camp
             and not piece["heroKey"] and not piece["totalStrengExp"]]
    if len(plain) < -change:
        raise Refused(NOT_ENOUGH)
    for piece in plain[:max(-change, 0)]:
        pieces.remove(piece)


def company(game):
    """The line-up without guests, who don't stay. Whoever has none gets something for any of his heroes."""
    own = {hero["key"]: hero for hero in heroes.owned(game) if hero["isTrial"] != heroes.GUEST}
    return [own[key] for key in formation.line_up(game).values() if key in own] or list(own.values())


def places(game, grade):
    """Of the line-up: how good the piece in each is, and the piece of this grade that would fit, as (kind, id). What lies
    in the bag for somebody counts as worn by him, so that the next chest thinks of another."""
    pieces, rows = heroes_wardrobe.Pieces(game), table("EquipmentTemplateVO").where(grade=grade)
    spare = [piece for piece in pieces.all() if not piece["heroKey"]]
    for hero in company(game):
        form = heroes_gear.form_of(hero)
        for row in rows:
            if row.career != form.heroType:
                continue
            fitting = [piece for piece in pieces.worn(hero) + spare if pieces.fits(piece, form) and pieces.slot(piece) == row.equipType]
            best = max(fitting, key=lambda piece: pieces.row(piece).grade, default=None)
            if best in spare:
                spare.remove(best)
            camp = form.campType if row.countryAdd else 0
            yield pieces.row(best).grade if best else 0, (Kind.EquipmentType1 + camp, row.equipID)


@bag.use(*CHESTS)
def open_chests(game, id, count):
    """One after the other: each thinks of a hero who has the least."""
    rewards = []
    for _ in range(count):
        found = list(places(game, CHESTS[id]))
        if not found:
            raise Refused()  # nobody is there to wear it
        least = min(grade for grade, _ in found)
        rewards.append(game.give(*random.choice([piece for grade, piece in found if grade == least]), 1))
    return rewards
