"""Bonds: heroes who belong together, or to something that they wear, are stronger while the player has them all."""
import collections

from kit import *
from rules import heroes_wardrobe

MEMBERS = range(1, 6)  # columns of a bond


def ids(text):
    return [int(id) for id in text.split("|") if id]


def worn(game, hero):
    """The ids of all that a bond may ask for."""
    return {piece[kind.id] for kind in (heroes_wardrobe.BagEquipment, heroes_wardrobe.Ornaments) for piece in kind(game).worn(hero)}


def is_kept(game, hero, row, company):
    """The hero counts as he would be, also before he is there or has grown."""
    here = {hero["heroId"], *(each["heroId"] for each in company if each["key"] != hero["key"])}
    pieces = {row[f"equipID{n}"] for n in MEMBERS} - {0}
    return (all(here.intersection(forms) for forms in (ids(row[f"heroID{n}"]) for n in MEMBERS) if forms)
            and (not pieces or pieces <= worn(game, hero)))


def kept(game, hero, company=None):
    """The bonds that a hero has now with this company, which is all of the player's heroes unless somebody else's are given."""
    stories = (table("StoryTemplateVO")[id] for id in ids(table("HeroTemplateVO")[hero["heroId"]].storyID))
    company = game.fields("GC_HeroDetailedList_Show")["showHeroDetailedList"] if company is None else company
    return [row for row in stories if is_kept(game, hero, row, company)]


def bonus(game, bare):
    total = collections.Counter()
    for row in kept(game, bare):
        total.update(heroes_wardrobe.by_percentage(bare, heroes_wardrobe.general(row.attribute1), row.attributeNum1))
    return total


def listed(game, hero, company=None):
    """The same as messages write them."""
    return ",".join(str(row.ID) for row in kept(game, hero, company))
