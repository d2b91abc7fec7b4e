"""Funds, which are bought once and pay at milestones: of the role's level on request, of towers by themselves."""
from kit import *
from rules.charge import purchase
from rules.role import role

LEVELS = "GrowthFundTemplateVO"
LEVEL_DOT = 6
TOWERS = {  # by the fund's table: the answer that shows it, the one after its purchase, the tower's state, and the dot
    "GrowthTowerTemplateVO": ("GC_Show_TowerUpFund", "GC_Active_TowerUpFund", "climbing_tower", 60),
    "GrowthNewTowerTemplateVO": ("GC_Show_TowerUpFundTwo", "GC_Active_TowerUpFundTwo", "climbing_tower", 73),
    "GrowtDoubleTowerTemplateVO": ("GC_Show_TeamClimb_UpFund", "GC_Active_TeamClimb_UpFund", "twin_towers", 99),
}


def fund(game, name):
    return game.state("funds").setdefault(name, {"bought": 0, "paid": []})


def pay(game, name, goal):
    """One milestone, if it is due."""
    row, state = table(name)[1], fund(game, name)
    gems = {level: gems for level, gems, _ in row.steps}.get(goal)
    if not gems or not state["bought"] or goal in state["paid"]:
        raise Refused()
    state["paid"].append(goal)
    return game.give(Kind.Diamond, 0, gems)


def floor(game, name):
    """The one on which the player stands."""
    tower = game.state(TOWERS[name][2])
    return tower.get("layer", tower.get("level", 1))


def due_floors(game, name):
    state = fund(game, name)
    return [level for level, _, _ in table(name)[1].steps
            if state["bought"] and level < floor(game, name) and level not in state["paid"]]


def tower_fund(game, name):
    """Pays what is due."""
    state = fund(game, name)
    if due := due_floors(game, name):
        game.push("GC_Sys_Reward", {"rewardList": summed([pay(game, name, level) for level in due])})
    return {"isActive": state["bought"], "towerId": floor(game, name),
            "TowerFundRewardList": [{"towerId": level, "isAward": 1} for level in state["paid"]]}


def level_fund(game):
    state = fund(game, LEVELS)
    return {"isActive": state["bought"], "fundRewardList": [{"lv": level, "isAward": 1} for level in state["paid"]]}


@dot(LEVEL_DOT)
def has_due_level(game):
    state = fund(game, LEVELS)
    return bool(state["bought"]) and any(level <= role(game)["lv"] and level not in state["paid"]
                                         for level, _, _ in table(LEVELS)[1].steps)


for name, (*_, kind_of_dot) in TOWERS.items():
    dot(kind_of_dot)(lambda game, name=name: due_floors(game, name))


@rule
def CG_Show_LevelUpFund(game, request):
    yield "GC_Show_LevelUpFund", level_fund(game)


@rule
def CG_Award_LevelUpFund(game, request):
    if role(game)["lv"] < request.lv:
        raise Refused()
    gained = pay(game, LEVELS, request.lv)
    yield "GC_Award_LevelUpFund", {"fundRewardInfo": {"lv": request.lv, "isAward": 1}}
    yield "GC_Sys_Reward", {"rewardList": [gained]}


@rule
def CG_Show_TowerUpFund(game, request):
    yield "GC_Show_TowerUpFund", tower_fund(game, "GrowthTowerTemplateVO")


@rule
def CG_Show_TowerUpFundTwo(game, request):
    yield "GC_Show_TowerUpFundTwo", tower_fund(game, "GrowthNewTowerTemplateVO")


@rule
def CG_Show_TeamClimb_UpFund(game, request):
    yield "GC_Show_TeamClimb_UpFund", tower_fund(game, "GrowtDoubleTowerTemplateVO")


@purchase
def buy_fund(game, product):
    for name in (LEVELS, *TOWERS):
        if table(name)[1].statusID != product.statusID:
            continue
        if fund(game, name)["bought"]:
            raise Refused()
        fund(game, name)["bought"] = 1
        if name == LEVELS:
            game.push("GC_Active_LevelUpFund", {"isActive": 1})
        else:
            shows, activates, *_ = TOWERS[name]
            game.push(activates, {"isActive": 1})
            game.push(shows, tower_fund(game, name))
        return True
