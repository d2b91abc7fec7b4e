"""What the tester's console can ask for, such as "!addGold 500"."""
import inspect

from kit import *
from rules import betting, campaign, heroes, infinite_tower
from rules.functions import open_functions
from rules.heroes_wardrobe import BagEquipment
from rules.role import role, vip_points

AMOUNTS = {  # a count follows
    "addGold": Kind.Silver, "addDiamond": Kind.Diamond, "addHeroSoul": Kind.herosoul, "addExploit": Kind.Honor,
    "addRoleExp": Kind.PlayerExp, "addVipFen": Kind.vipnumber}
THINGS = {  # an id of this table and a count follow
    "addHeroFragment": (Kind.HeroDebris, "HeroFragmentTemplateVO"), "addOrnaments": (Kind.ornaments, "OrnamentsTemplateVO"),
    "giveItem": (Kind.NormalItem, "ItemTemplateVO"), "addArtifact": (Kind.Artifact, "ArtifactTemplateVO"),
    "addMaterialHero": (Kind.MaterialHero, "materialHeroTemplateVO"), "addStatuePart": (Kind.StatuePart, "statuePartsTemplateVO")}
COMMANDS = {}


def command(function):
    """function(game, ...) is named like the command and takes the numbers that follow."""
    COMMANDS[function.__name__] = function
    return function


def obey(game, line):
    """Refuses what is no command."""
    name, *words = line.removeprefix("!").split() or [""]
    if not all(word.isdecimal() for word in words):
        raise Refused()
    values = [int(word) for word in words]
    if name in AMOUNTS and len(values) == 1:
        game.give(AMOUNTS[name], 0, *values)
    elif name in THINGS and len(values) == 2:
        kind, rows = THINGS[name]
        if values[0] not in table(rows):
            raise Refused()
        game.give(kind, *values)
    elif name in COMMANDS and len(values) == len(inspect.signature(COMMANDS[name]).parameters) - 1:
        COMMANDS[name](game, *values)
    else:
        raise Refused()


@command
def addHero(game, id):
    game.give(Kind.Hero, table("HeroTemplateVO")[id].heroID, 1)


@command
def addHeroExp(game, id, count):
    """All heroes learn from what lies in the bag."""
    game.give(Kind.HeroExp, 0, count)


@command
def addHeroLevel(game, id, level):
    """Brings each copy of the hero to the level, as far as his stars let him."""
    highest = table("heroLimitTemplateVO")[table("HeroTemplateVO")[id].star].levelLimit
    copies = [hero for hero in heroes.owned(game) if hero["heroId"] == id]
    if not copies:
        raise Refused()
    for hero in copies:
        hero["lv"] = max(1, min(level, highest))
        heroes.push_lowered(game, hero)


@command
def addEquip(game, id, count, level):
    row = table("EquipTemplateVO")[id]
    if row.fragment or level <= 1:
        return game.give(Kind.EquipmentAndDebris, id, count)
    for _ in range(count):
        bag = BagEquipment(game)
        bag.all().append({"key": game.new_key(), "equipId": id, "count": 1, "lv": level})
        bag.push(bag.all()[-1], ADDED)


@command
def addRoleLevel(game, level):
    """Brings the role up to the level, with all that its levels bring. No level is taken away."""
    levels = table("PlayerExpTemplateVO")
    if level < role(game)["lv"]:
        raise Refused()
    while role(game)["lv"] < min(level, max(levels)):
        game.give(Kind.PlayerExp, 0, levels[role(game)["lv"]].exp - role(game)["curExp"])


@command
def changeVip(game, level):
    vip_points(game, Kind.vipnumber, 0, table("VipTemplateVO")[level].vipIntegral - role(game)["vipIntegral"])


@command
def openAllWave(game, id):
    """Wins all stages up to this one."""
    for wave in campaign.waves().rows:
        if campaign.is_normal(wave) and wave.waveID <= id and not campaign.stars(game, wave.waveID):
            game.state("campaign")["stars"][str(wave.waveID)] = campaign.FULL_STARS
            campaign.advance(game, wave)
    game.push("GC_Update_RoleWar", {"roleWarBean": campaign.war(game)})
    game.push("GC_War_Level", next(campaign.GC_War_Level(game)))


@command
def openAllFunction(game):
    """All but those that lead nowhere here."""
    before = open_functions(game)["openFunctionList"]
    game.state("functions")["all"] = True
    game.push("GC_Update_OpenFunction",
              {"openFunctionList": [each for each in open_functions(game)["openFunctionList"] if each not in before]})


@command
def resetClimb(game):
    state = infinite_tower.tower(game)
    state["resets"] = 0
    infinite_tower.begin(state)
    for answer in infinite_tower.floor_info(game), infinite_tower.climb_info(game), infinite_tower.extras(game):
        game.push(*answer)


@command
def resetMammon(game):
    game.state("bets", this_day)["made"] = 0
    game.push(*betting.info(game))


@command
def reSetWarDaily(game):
    game.state("daily_trials").clear()
