"""The heroes with whom others fight: more and better ones the higher the player's level is."""
import functools
import itertools
import random

from fights import VALUES
from kit import *
from rules import heroes_bonds, heroes_helpers, pantheon_parts, pets
from rules.heroes import computed, within_limit
from rules.people import outfits
from rules.people.population import STEP

LINE_UP = 6  # heroes at most
STARS = 4  # of heroes who are made up for a fight
STATUES_FROM, STATUE_EVERY, STATUE_GROWS_IN = 45, 16, 12  # a player's level, and further ones for each statue and for each of its levels


def power(team):
    return sum(hero["fightPower"] for hero in team)


def might(level):
    """What the power of a line-up is about at this level, where nobody can wait for the line-ups of many."""
    return 15 * level ** 2 + 250 * level


def size_at(level):
    return min(LINE_UP, 2 + level // 6)


# Who stands beside them.

def statues(level):
    """Those that somebody of this level has woken, and their levels."""
    grown = level - STATUES_FROM
    return [{"statueId": row.id, "statueLv": min(1 + grown // STATUE_GROWS_IN, row.lvLimit)}
            for at, row in enumerate(table("statueTemplateVO").rows) if grown >= at * STATUE_EVERY]


def parts(statue):
    """What one of these statues is made of. It is never above the level of its parts."""
    row = table("statueTemplateVO")[statue["statueId"]]
    return [{"partSite": site, "partCode": id, "partLv": statue["statueLv"], "partStar": 1}
            for id, site in zip(row.statuePartsId, row.statuePartsPlace)]


@functools.cache
def given_by_parts(level, hero_class):
    """What those of all his statues add to a player's heroes."""
    return pantheon_parts.bonus([part for statue in statues(level) for part in parts(statue)], hero_class)


def helped(team, level, pet=None):
    """The team of somebody of this level, with the power that his statues and this RolePet add."""
    awake, more = statues(level), pet["battleValue"] if pet else 0
    return [hero | {"fightPower": heroes_helpers.helped(hero["fightPower"], awake, more)} for hero in team]


# The line-up that follows from somebody's key, face and level.

@functools.cache
def heroes_at(level):
    """The best form of each hero that a player of this level has, from three stars (30000) on, by the portrait."""
    forms = {}
    for row in table("HeroTemplateVO").rows:
        if row.baseheroID and row.heroID in table("HeroSkillTemplateVO") and 30000 <= row.star <= 40000 + level * 600:
            forms[row.heroCardIcon] = row.heroID
    return {portrait: computed(within_limit(id, max(level * 3 // 2, 1))) for portrait, id in forms.items()}


def is_weaker(hero, leader):
    """Also once both wear something."""
    return hero["fightPower"] * 8 < leader["fightPower"] * 7


@functools.cache
def leaders_at(level):
    """The portraits of those who find enough weaker heroes for a team."""
    heroes = heroes_at(level)
    followers = {portrait: sum(is_weaker(hero, leader) for hero in heroes.values()) for portrait, leader in heroes.items()}
    return [portrait for portrait, count in followers.items() if count >= size_at(level) - 1]


@functools.cache
def whole(key, level, face, first_level):
    """With the power that they have beside their statues and their pet, and with the bonds among them."""
    team = alone(key, level, face, first_level)
    bonds = [{"finishFateIds": heroes_bonds.listed(outfits.of(hero), hero, team)} for hero in team]
    return [hero | bond for hero, bond in zip(helped(team, level, pets.beside(team)), bonds)]


@functools.cache
def alone(key, level, face, first_level):
    """The strongest comes first, and is the one on the portrait. Whoever gains levels keeps those whom he had on his first one, who
    grow with him; but none of them outgrows the first."""
    heroes = heroes_at(level)
    order = list(heroes_at(first_level))
    first = order.index(face) if face in order else key // STEP % len(order)
    leader, others, team = heroes[order[first]], [heroes[each] for each in order if each != order[first]], {}
    random.Random(key).shuffle(others)  # who leads with the same hero has other followers
    others.sort(key=lambda hero: not is_weaker(hero, leader))

    def train(hero, most, least):
        """Adds him at the highest of these levels on which he is weaker than the first."""
        for trained in range(most, least - 1, -1):
            made = {"key": key * 10 + len(team)} | within_limit(hero["heroId"], max(trained, 1))
            equipped = outfits.equipped(made, given_by_parts(level, pantheon_parts.class_of(made)))
            if not team or equipped["fightPower"] < next(iter(team.values()))["fightPower"]:
                team[hero["heroId"]] = equipped | {"skinId": outfits.costume(made)}
                return

    if level > first_level:
        for known in alone(key, first_level, face, first_level):
            hero = heroes[table("HeroTemplateVO")[known["heroId"]].heroCardIcon]
            train(hero, known["lv"] * level // first_level if team else level * 3 // 2, known["lv"] // 2)
    for share, hero in itertools.product((1, 2), [leader, *others]):  # some find enough followers only where these have trained less
        if hero["heroId"] not in team and len(team) < size_at(level):
            most = level * 3 // 2 // share - len(team)
            train(hero, most, most)
    return list(team.values())


# Teams that a mode makes up.

def made_up(seed, size, level):
    """Heroes of a chosen strength."""
    return several(seed, [size], level)[0]


def several(seed, sizes, level):
    """Teams of the same player, in which no hero comes twice."""
    forms = [row.heroID for row in table("HeroTemplateVO").rows if row.heroID % 10 == STARS]
    chosen = iter(random.Random(seed).sample(forms, sum(sizes)))
    return [[computed({"key": at} | within_limit(next(chosen), level)) for at in range(1, size + 1)] for size in sizes]


def weakened(team, lowered):
    """By so many ten-thousandths of all that strengthens them. Their power adds up to that which is shown of them."""
    left, lost = WHOLE - lowered, {*VALUES, "fightPower"} - {"critDamage"}  # most of which everybody has
    weak = [hero | {name: hero[name] * left // WHOLE for name in lost & hero.keys()} for hero in team]
    for last in weak[-1:]:
        last["fightPower"] += power(team) * left // WHOLE - power(weak)
    return weak
