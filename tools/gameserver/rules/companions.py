"""Companions: heroes whom the player visits at home and gives presents. The more they like him, the stronger all his heroes are."""
import collections

from kit import *
from rules import heroes, heroes_wardrobe
from rules.role import role

HERE = 1  # the status of a companion whom the player has
VALUES = {1: "attack", 2: "armor", 3: "hp", 10: "magicResistance"}  # skills above 100 are percentages of these
PERCENTAGES = 100
BOTH_ATTACKS = "attack", "KXattack"


def rules():
    return table("HaremGeneralTemplateVO").rows[0]


def line(id):
    """All forms of a hero are of one line."""
    return table("HeroTemplateVO")[id].baseheroID


def companions(game):
    """Whoever has joined the player once lives there, and begins with what he likes."""
    known = game.fields("GC_Show_Harem_Info")["harems"]
    lines = {line(hero["heroId"]) for hero in game.fields("GC_HeroDetailedList_Show")["showHeroDetailedList"]}
    for row in table("HaremTemplateVO").rows:
        if line(row.heroID) in lines and all(each["haremId"] != row.heroID for each in known):
            known.append({"haremId": row.heroID, "favor": row.initialLiking, "haremStatu": HERE})
    return known


def visits(game):
    return game.state("visits", this_day)


@heroes.bonus
def bonus(game, bare):
    """What the companions add to a hero who has only his own values so far."""
    total, level = collections.Counter(), role(game)["lv"]
    for each in game.fields("GC_Show_Harem_Info")["harems"]:
        row = table("HaremTemplateVO")[each["haremId"]]
        tenths = each["favor"] * 10 // row.upperLimit if each["favor"] >= row.skillLiking else 0
        for kind, value, opens, *_ in row.skills:
            if level >= opens and kind % PERCENTAGES in VALUES:
                given = value * tenths // 10
                if kind > PERCENTAGES:
                    total.update(heroes_wardrobe.by_percentage(bare, heroes_wardrobe.general(kind - PERCENTAGES), given))
                else:
                    total.update(dict.fromkeys(BOTH_ATTACKS if VALUES[kind] == "attack" else [VALUES[kind]], given))
    return total


def please(game, id, favour):
    """Returns the companion. His skills grow by tenths of the highest favour, and with them all heroes."""
    companion = next((each for each in companions(game) if each["haremId"] == id and each["haremStatu"] == HERE), None)
    if not companion:
        raise Refused()
    most = table("HaremTemplateVO")[id].upperLimit
    before, companion["favor"] = companion["favor"], min(companion["favor"] + favour, most)
    if before * 10 // most != companion["favor"] * 10 // most:
        heroes.push_all(game)
    return companion


def shown(game):
    return {"interactNum": visits(game).get("made", 0), "harems": companions(game)}


@at_login
def GC_Show_Harem_Info(game):
    yield shown(game)


@rule
def CG_Show_Harem_Info(game, request):
    yield "GC_Show_Harem_Info", shown(game)


@rule
def CG_Harem_Interact(game, request):
    today = visits(game)
    if today.get("made", 0) >= rules().interactionTimes:
        raise Refused()
    today["made"] = today.get("made", 0) + 1
    yield "GC_Harem_Interact", {"harems": please(game, request.haremId, rules().likingDegree)}


def wants(game, id, count):
    """Nothing that he couldn't like the player better for."""
    favour = next((each["favor"] for each in companions(game) if each["haremId"] == id), 0)
    return favour + rules().giftLiking * (count - 1) < table("HaremTemplateVO")[id].upperLimit


@rule
def CG_Harem_Award(game, request):
    if request.count < 1 or not wants(game, request.haremId, request.count):
        raise Refused()
    game.pay(Kind.NormalItem, rules().giftId, request.count)
    yield "GC_Harem_Award", {"harems": please(game, request.haremId, rules().giftLiking * request.count)}
