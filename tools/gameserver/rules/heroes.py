"""The player's heroes: what they can do, who comes and who goes, and the fragments that make new ones."""
import collections
import functools
import math

from fights import VALUES, given_by
from kit import *
from rules import heroes_bonds, heroes_helpers, heroes_wardrobe, masters, soul_gear_stones
from rules.role import privileges, role

GROWING = ("hp", "attack", "armor", "magicResistance", "hit", "dodge", "crit", "tenacity", "block", "rudov")
POWER = {  # the constant that weighs each attribute in a hero's power
    "hp": "hpdefcorrect", "attack": "atkcorrect", "armor": "pdefcorrect", "magicResistance": "mdefcorrect",
    "crit": "critcorrect", "hit": "hitcorrect", "tenacity": "tenacitycorrect", "dodge": "dodgecorrect",
    "block": "blockcorrect", "rudov": "stormcorrect", "realDamage": "damcorrect", "realAvoid": "undamcorrect"}
USUAL_CRITICAL = 15_000  # only what lies above it counts
HOLY = {"hoktDamage": 3, "holyDefense": 5}  # power for each point
PET_WORTH = 170  # percent of the power of a pet's values
# What no hero has by himself is worth the more, the stronger he is with all the rest: each point raises his power by so many millionths.
GAINED = {"crit": 125, "tenacity": 80, "dodge": 70, "hit": 20, "block": 105, "rudov": 45, "suckBlood": 130, "thorns": 120, "doubleHit": 75,
          "angerBack": 15, "speed": 2000, "sets": 90_000}
GIVEN = [name for name in VALUES if name not in GROWING and name != "critDamage"]  # nobody has these by himself
LENT = "lent_levels"  # the state with the own levels of those heroes whom a crystal lends a higher one
DECISIVE = "key", "heroId", "lv", "skinId", "isHide", "fightPower", "heroSkillList", "isGiant", "wholeHp"  # beside the values
SKILL_SLOTS = ("skill1", "skill2", "skill3", "skillPVP1", "skillPVP2", "skillPVP3")
BONUSES = [heroes_wardrobe.bonus, heroes_bonds.bonus]
HEADS_ADDED = 2  # a status
LEVELS_OF_STAR = {50000: 5, 60000: 6, 70000: 9}  # as many make a hero as strong as this star does
GUEST, PARTNER = 1, 2  # the isTrial of a lent hero, and of the own one whose level the guest has
REPLACED, WEAKENED, USED_UP = range(3)  # what may happen to a hero, mildest first
DEFENDING = "101", "102", "103"  # the battle types of the teams that wait for others: in the mines, the arena and the all-stars'
RECRUITED, COMBINED = 1, 2  # where a hero has come from, as whoever shares him in the chat says
FRAGMENT = 100  # a fragment's id is that of its hero and two digits more


def bonus(function):
    """function(game, bare) returns by attribute what it adds to a hero who has only its own values so far."""
    BONUSES.append(function)
    return function


def owned(game):
    """All heroes of the player, to read and to change."""
    return game.fields("GC_HeroDetailedList_Show")["showHeroDetailedList"]


def find(game, key):
    for hero in owned(game):
        if hero["key"] == key:
            return hero
    raise Refused()


def skills(hero):
    """Each open skill at the level that the hero's level gives it."""
    row = table("HeroSkillTemplateVO").get(hero["heroId"], {})
    for slot, name in enumerate(SKILL_SLOTS, 1):
        skill, level = row.get(name, 0), 1
        text = table("SkillUpTemplateVO").get(skill, {}).get("SkillUpLevel", "")
        passed = [int(threshold) < hero["lv"] for threshold in text.split(",") if threshold]
        if not skill or passed and not passed[0]:
            continue
        while level < sum(passed) and table("SkillTemplateVO").get(skill, {}).get("nextLevelSkillId"):
            skill, level = table("SkillTemplateVO")[skill].nextLevelSkillId, level + 1
        yield {"key": slot, "skillId": skill, "lv": level}


def power(hero, bonus=None):
    """What a hero is worth in a duel by himself. Clients compute the same for heroes who have been given nothing."""
    values = {name: hero.get(name, 0) + (bonus or {}).get(name, 0) for name in (*VALUES, "sets")}
    total = sum(values[name] * constants()[weight] for name, weight in POWER.items())
    total += max(values["critDamage"] - USUAL_CRITICAL, 0) * constants().criticaldamagecorrect // WHOLE
    total = total // constants().fightpowercorrect + sum(values[name] * weight for name, weight in HOLY.items())
    if "heroId" in hero:
        total = int(total * math.exp(sum(more * GAINED[name] for name, more in gained(hero | values).items()) / 1_000_000))
    return total


def gained(hero):
    """By value, what he has of those that no hero has by himself."""
    return {name: hero.get(name, 0) - (grown(hero, name) if name in GROWING else 0) for name in GAINED}


def power_alone(game, hero):
    """With all that he wears."""
    return power(hero, soul_gear_stones.bonus(soul_gear_stones.worn(game, hero)))


def helped(game, power):
    """The same with the player's statues and his pet beside him, as everybody sees it."""
    return heroes_helpers.helped(power, heroes_helpers.woken(game), pet_power(heroes_helpers.pet(game)))


def pet_power(row):
    """What a pet is worth beside a hero, with its shield and all that it gives in shares."""
    return power(given_by(row)) * PET_WORTH // 100 if row else 0


def grown(hero, name):
    """The hero's own value, without what anything adds."""
    return own_values(hero["heroId"], hero["lv"])[name]


@functools.cache
def own_values(id, level):
    row, whole = table("HeroTemplateVO")[id], constants().chance
    growth = table("GrowupLvTemplateVO").get(level, {}), table("GrowupNewStarTemplateVO").get(row.star, {})
    values = {name: int(row[name] * (whole + sum(each.get(name + "Up", 0) for each in growth)) / whole + 0.5)
              for name in (*GROWING, "KXattack")}
    return values | {"critDamage": whole + row.critDamage}


def computed(hero, bonus=None):
    """Brings all that follows from the hero's form, level and bonus up to date, and returns the hero."""
    row, bonus = table("HeroTemplateVO")[hero["heroId"]], bonus or {}
    for name in GROWING:
        hero[name] = grown(hero, name) + bonus.get(name, 0)
    hero["kxAttack"] = bonus.get("KXattack", 0)  # clients add the hero's own
    hero.update({name: bonus.get(name, 0) for name in GIVEN})
    hero.update(critDamage=grown(hero, "critDamage") + bonus.get("critDamage", 0), attackSpeed=row.attackSpeed, originalLv=hero["lv"],
                stationedIncome=row.star // 5000,  # percent: two for each star
                fightPower=power(hero), heroSkillList=list(skills(hero)))
    return hero


def within_limit(id, level):
    """The form and the level of a made-up hero about that strong: above the highest level of his stars he has more of them
    instead."""
    row = table("HeroTemplateVO")[id]
    while level > table("heroLimitTemplateVO")[row.star].levelLimit and row.nextStar:
        row = table("HeroTemplateVO")[row.nextStar]
        level -= LEVELS_OF_STAR.get(row.star, 0)
    return {"heroId": row.heroID, "lv": min(level, table("heroLimitTemplateVO")[row.star].levelLimit)}


def own_level(game, hero):
    return game.state(LENT).get(str(hero["key"]), hero["lv"])


def training(game, hero, since=1):
    """What the hero's own levels have cost. It has to be asked before he goes: then nobody knows which ones were lent."""
    for level in range(since, own_level(game, hero)):
        cost = table("heroExpTemplateVO")[level]
        yield cost.materialType, cost.materialID, cost.material
        yield Kind.Silver, 0, cost.spendMoney
        if cost.material2:
            yield cost.materialType2, cost.materialID2, cost.material2


def bare(hero):
    """With only his own values, as bonuses take him."""
    return hero | dict.fromkeys(GIVEN, 0) | own_values(hero["heroId"], hero["lv"])


def weigher(game, hero):
    """A function that returns the hero's power with what he wears at that moment."""
    own, stones = bare(hero), soul_gear_stones.bonus(soul_gear_stones.worn(game, hero))
    others = sum((each(game, own) for each in BONUSES if each is not heroes_wardrobe.bonus), collections.Counter())

    def weigh():
        given = others + heroes_wardrobe.bonus(game, own) + masters.bonus(masters.reached(game, hero)) + stones
        return helped(game, power(own, given))
    return weigh


def dressed(game, hero):
    """computed(), with what the hero wears and what all heroes are given."""
    hero["skinList"] = heroes_wardrobe.skin_list(game, hero)
    hero.update(masters.reached(game, hero), finishFateIds=heroes_bonds.listed(game, hero))
    own = bare(hero)
    computed(hero, sum((each(game, own) for each in BONUSES), masters.bonus(hero)))
    hero.update(originalLv=own_level(game, hero), fightPower=helped(game, power_alone(game, hero)),
                stationedWaveId=guarded_wave(game, hero))
    return hero


def duellist(hero, stones):
    """A hero as fights take him, with all that decides a duel, however he grows afterwards. His record lacks what his soul
    stones give, since clients add that by themselves."""
    given = soul_gear_stones.bonus(stones)
    return ({name: hero[name] for name in DECISIVE if name in hero} | {name: hero.get(name, 0) + given[name] for name in VALUES}
            | {"stoneSets": soul_gear_stones.sets(stones, soul_gear_stones.WHOLE_SET)})


def push_heroes(game, heroes):
    game.push("GC_HeroDetailedList_Show", {"isInit": 0, "showHeroDetailedList": heroes})


def all_dressed(game):
    with game.nothing_new():
        return [dressed(game, hero) for hero in owned(game)]


def push_all(game):
    """After a change of what all heroes are given."""
    push_heroes(game, all_dressed(game))


def push_lowered(game, hero):
    """Clients take a lower level for an old one, unless they are told."""
    push_heroes(game, [dressed(game, hero) | {"forceUpdate": 1}])


@after("*")
def strengthen_each_other(game, name):
    """Who comes, goes or becomes another makes or ends the bonds of the others, and the role's level opens what helps all."""
    if "GC_HeroDetailedList_Show" not in game.player.login:
        return
    before, game.login.company = game.login.company, (role(game)["lv"], {hero["heroId"] for hero in owned(game)})
    if name in ("CG_Key", "CG_Loading_Role") or before == game.login.company:  # the login tells everything itself
        return
    changed, new = [], {}
    with game.nothing_new():
        for hero in owned(game):
            power, fates = hero["fightPower"], hero["finishFateIds"].split(",")
            if dressed(game, hero)["fightPower"] != power or hero["finishFateIds"].split(",") != fates:
                changed.append(hero)
                new |= {row.ID: hero["key"] for row in heroes_bonds.kept(game, hero) if str(row.ID) not in fates}
    if changed:
        push_heroes(game, changed)
    if new:
        game.push("GC_Update_HeroFate_Info", {"updateHeroFateList": [{"key": key, "fateId": id} for id, key in new.items()]})


def guarded_wave(game, hero):
    """On which nightmare stage he is on guard, until his income is collected, or 0."""
    watches = game.state("campaign").get("garrisons", {})
    return next((int(wave) for wave, watch in watches.items() if watch["hero"] == hero["key"]), 0)


def has_to_stay(game, hero, use=USED_UP):
    """Whether the player needs the hero as he is. The client asks the same before it offers him."""
    teams = game.state("formations")
    return (hero["lockHero"] or hero["isTrial"] or hero["tavernQuestId"] > 0
            or use >= WEAKENED and (guarded_wave(game, hero) or any(hero["key"] in teams.get(team, []) for team in DEFENDING))
            or use == USED_UP and hero["elegyAutoId"])


def use_up(game, heroes):
    """Returns what their levels have cost, which the caller gives back."""
    if any(has_to_stay(game, hero) for hero in heroes):
        raise Refused()
    spent = [cost for hero in heroes for cost in training(game, hero)]
    remove(game, heroes)
    return spent


def remove(game, heroes):
    for hero in heroes:
        heroes_wardrobe.strip(game, hero)
        owned(game).remove(hero)
        game.state(LENT).pop(str(hero["key"]), None)
    game.push("GC_HeroDecomposeList",
              {"heroDecomposeList": [{"key": hero["key"], "heroId": hero["heroId"]} for hero in heroes]})


@at_login
def GC_HeroDetailedList_Show(game):
    """A player's file needs only key, heroId and lv of each hero."""
    heroes_wardrobe.end_skins(game)
    yield {"isInit": 1, "showHeroDetailedList": all_dressed(game)}


def meet(game, id):
    """Notes for the handbook that the player has had such a hero; says whether it is the first."""
    known = game.fields("GC_Show_Obtain_HeroIds")["heroIds"]
    if id in known:
        return False
    known.append(id)
    game.push("GC_Update_Head", {"status": HEADS_ADDED, "headBeanList": new_portraits(game)})
    return True


def forms_met(game):
    """The rows of all heroes that the player has or has had."""
    ids = game.fields("GC_Show_Obtain_HeroIds")["heroIds"] + [hero["heroId"] for hero in owned(game)]
    return [row for row in map(table("HeroTemplateVO").get, ids) if row]


def has_met(game, id):
    """Whether the player has had this hero, in any form."""
    return table("HeroTemplateVO")[id].baseheroID in {row.baseheroID for row in forms_met(game)}


def new_portraits(game):
    """Whoever has had a hero may wear his portrait."""
    heads = game.fields("GC_Update_Head")["headBeanList"]
    known = {head["headId"] for head in heads}
    added = [{"headId": head, "createTime": now()} for head in sorted({row.heroCardIcon for row in forms_met(game)} - known)]
    heads += added
    return added


@at_login
def GC_Update_Head(game):
    new_portraits(game)
    yield game.fields("GC_Update_Head")


@holding(Kind.Hero)
def heroes(game, kind, id, change):
    if change < 0:
        spare = [hero for hero in owned(game) if hero["heroId"] == id and not has_to_stay(game, hero)]
        if len(spare) < -change:
            raise Refused(NOT_ENOUGH)
        game.give_all(use_up(game, sorted(spare, key=lambda hero: hero["lv"])[:-change]))
        return
    gained = [{"key": game.new_key(), "heroId": id, "lv": 1, "getTime": now(), "sourceId": game.source} for _ in range(change)]
    owned(game).extend(gained)
    for hero in gained:
        dressed(game, hero)
    push_heroes(game, [gained[0] | {"isNew": int(meet(game, id))}, *gained[1:]])


@holding(Kind.HeroDebris, Kind.HeroDebrisNotSingle)
def fragments(game, kind, id, change):
    stacks = game.fields("GC_HeroFragment_ShowList")["showHeroFragmentList"]
    stack, status = change_stack(game, stacks, "heroFragmentId", id, change)
    game.push("GC_Update_HeroFragment_Info", {"updateHeroFragmentList": [stack | {"statusType": status}]})


@rule
def CG_Compose_HeroInfo(game, request):
    stacks = game.fields("GC_HeroFragment_ShowList")["showHeroFragmentList"]
    id = next((stack["heroFragmentId"] for stack in stacks if stack["key"] == request.key), None)
    places = role(game)["heroBagDilatationCount"] + privileges(game).heroBagNum
    if not id or request.num < 1 or len(owned(game)) + request.num > places:
        raise Refused()
    game.pay(Kind.HeroDebris, id, table("HeroFragmentTemplateVO")[id].synthesis * request.num)
    game.source = COMBINED
    yield "GC_Sys_Reward", {"rewardList": [game.give(Kind.Hero, id // FRAGMENT, request.num)]}


@rule
def CG_Convert_HeroFragment(game, request):
    hero = table("HeroTemplateVO").get(request.heroId)
    if not hero or request.heroId * FRAGMENT not in table("HeroFragmentTemplateVO"):
        raise Refused()
    rows = [row for row in table("UniversalFragmentTemplateVO").values() if row.isGold == hero.reincarnation]
    if not rows or request.times < 1:
        raise Refused()
    game.pay(Kind.NormalItem, rows[-1].universalFragmentID, request.times)
    game.give(Kind.HeroDebris, request.heroId * FRAGMENT, request.times)
