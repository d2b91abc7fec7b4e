"""The climbing tower: one guard on each layer, whom the player beats with luck from the dice."""
from functools import cache
import random

from kit import *
from rules import activities, formation, heroes, rankings
from rules.functions import is_open
from rules.people import INVENTED, Person, line_ups, population, replays, who

WON = 58  # the status of a won fight
DICE = 1014  # the item with which they are thrown
ATTRIBUTES = (None, "hp", "attack", "magicResistance", "armor")  # that a throw makes better, by their numbers in the table
CHEST_SECONDS = 8 * 3600  # until it is full again
CHEST = [(Kind.Silver, 0, 20000), (Kind.NormalItem, 109, 2), (Kind.NormalItem, DICE, 1)]
GUARDS = 6  # heroes at most
FIRST_GUARD = 80_000_000  # the key of nobody else
FIRST_WINNERS = 10  # whom a layer remembers
FUNCTION, DOT = 192, 43


def tower(game):
    state = game.state("climbing_tower")
    state.setdefault("layer", 1)
    return state


def guard(layer):
    return FIRST_GUARD + layer


def double(layer):
    """The stranger whose name and heroes whoever guards a layer has."""
    return population.FIRST_STRANGER + population.STEP * (population.MANY + layer)


def guards(layer, strength=None):
    """`strength` is how many percent of their health and attack they have; each layer has its own."""
    row = table("EndlessTowerTemplateVO")[layer]
    team = line_ups.made_up(double(layer), min(2 + layer // 6, GUARDS), 4 + layer * 2)
    for hero in team:
        hero.update(hp=hero["hp"] * (strength or row.hpRatioB) // 100, attack=hero["attack"] * (strength or row.atkRatioB) // 100)
        hero["fightPower"] = heroes.power(hero)
    return team


@cache
def portrait(layer):
    """That of the strongest guard, who stands for the others."""
    strongest = max(guards(layer), key=lambda hero: hero["fightPower"])
    return table("HeroTemplateVO")[strongest["heroId"]].heroCardIcon


def leader(game, key):
    """Whoever guards a layer is as far on as his heroes."""
    layer = key - FIRST_GUARD
    level = 3 + layer * 4 // 3
    return Person(game, double(layer), key=key, face=portrait(layer), level=level, team=line_ups.helped(guards(layer), level), pet={})


INVENTED.update((guard(row.ID), leader) for row in table("EndlessTowerTemplateVO").rows)


def left(moment):
    return max(moment - now(), 0)


@dot(DOT)
def the_chest_is_full(game):
    return is_open(game, FUNCTION) and not left(game.state("climbing_tower").get("chest", 0))


def tower_info(game):
    """How strong a guard is, only the fight tells. Above the last layer nobody waits."""
    state, master = tower(game), {}
    if state["layer"] in table("EndlessTowerTemplateVO"):
        team = [{"heroKey": hero["key"], "heroModelId": hero["heroId"], "level": 0} for hero in guards(state["layer"])]
        master = who(game, guard(state["layer"])).shown("MineralMaster", heroBeanList=team)
    return "GC_Tower_Info", {
        "towerId": state["layer"], "rewardBoxStatus": left(state.get("chest", 0)), "chillTime": left(state.get("ready", 0)),
        "buffId": state.get("buff", 0), "mainMineralMaster": master}


@rule
def CG_Tower_Info(game, request):
    yield tower_info(game)


def lucky(game, team):
    """The heroes with what the last throw of the die makes better."""
    buff = table("EndlessTowerBuffTemplateVO").get(tower(game).get("buff", 0))
    if not buff:
        return team
    name = ATTRIBUTES[buff.pro]
    return [hero | {name: hero[name] + hero[name] * buff.value // WHOLE} for hero in team]


@rule
def CG_Tower_Fight(game, request):
    state = tower(game)
    row, own = table("EndlessTowerTemplateVO").get(state["layer"]), formation.sent(game, request.heroKeys)
    if not row or request.towerId != state["layer"] or left(state.get("ready", 0)) or not own:
        raise Refused()
    report = replays.challenge(game, guard(state["layer"]), WON, lucky(game, own), who(game, guard(state["layer"])).team)
    rewards = []
    if report["won"]:
        rewards = game.give_all(row.rewards)
        activities.note_milestones(game, activities.TOWER_PACKS, [state["layer"]])
        following = table("EndlessTowerTemplateVO").get(state["layer"] + 1, {})
        state.update(layer=state["layer"] + 1, buff=0, ready=now() + following.get("openTime", 0))
    yield "GC_Tower_Fight"
    yield from replays.outcome(game, report, rewards)
    yield tower_info(game)


@rule
def CG_Tower_Dice(game, request):
    if tower(game)["layer"] not in table("EndlessTowerTemplateVO"):
        raise Refused()
    game.pay(Kind.NormalItem, DICE, 1)
    tower(game)["buff"] = random.choice(table("EndlessTowerBuffTemplateVO").rows).ID
    yield "GC_Tower_Dice", {"buffId": tower(game)["buff"]}


@rule
def CG_Tower_RewardReceive(game, request):
    state = tower(game)
    if not is_open(game, FUNCTION) or left(state.get("chest", 0)):
        raise Refused()
    state["chest"] = now() + CHEST_SECONDS * 1000
    yield "GC_Tower_RewardReceive", {"rewardBoxStatus": CHEST_SECONDS * 1000}
    yield "GC_Sys_Reward", {"rewardList": game.give_all(CHEST)}


@rule
def CG_Tower_History(game, request):
    """The first to have beaten a layer."""
    first = list(rankings.reached(game, rankings.CLIMBING_TOWER, request.towerId).items())[:FIRST_WINNERS]
    yield "GC_Tower_History", {"towerRankInfo": [
        who(game, key).shown("TowerRankInfo", rank=place, towerId=request.towerId, towerTime=moment)
        for place, (key, moment) in enumerate(first, 1)]}
