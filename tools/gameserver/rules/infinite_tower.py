"""The infinite tower: floors of three guards, climbed for stars until a defeat ends the run."""
import collections
import random

from kit import *
from rules import formation, mail, rankings
from rules.heroes import computed, power, within_limit
from rules.people import Monsters, Player, contests, replays
from rules.role import privileges

WON, LOST = 21, 22  # of a fight in the tower
GUARDS, HARDEST, OFFERS, MOST_HEROES = 3, 3, 3, 6
STARS_FOR_TIER = 3  # each tier of a floor's rewards takes so many more
TIER_REWARDS = 2  # how many of a tier's rewards are paid
HEAD_START = 21  # the bonus with which a run begins
ATTRIBUTES = (None, "hp", "attack", "magicResistance", "armor", "dodge", "crit", "hit", "tenacity", "block", "rudov")
DOT = 4
SHUT, OPEN, BOUGHT = 0, 1, 2  # the states of the extras
TREASURE_EVERY, MYSTERY_EVERY = 2, 3  # floors
# Whether a won fight passes, by the kind of the condition.
CONDITIONS = {
    1: lambda duels, team, number: sum(duel["roundInfoList"][-1]["round"] for duel in duels) <= number,
    2: lambda duels, team, number: sum(not hero["hp"] for hero in team) <= number,
    3: lambda duels, team, number: 100 * sum(hero["hp"] for hero in team) >= number * sum(hero["baseHp"] for hero in team),
    4: lambda duels, team, number: sum(hero["hp"] > 0 for hero in team) >= number,
}


def stage(floor, guard, degree):
    return table("EndlessDekaronTemplateVO").get(floor * 100 + guard * 10 + degree)


def tower(game):
    state = game.state("infinite_tower")
    if "floor" not in state:
        begin(state)
    if state.get("day") != this_day():
        state.update(day=this_day(), resets=0, scoreToday=state["score"])
    return state


def begin(state):
    state.update(floor=1, stars=[], score=0, unspent=0, gained=[HEAD_START], offers=[], over=False, done=[])


def resets(game):
    """How many a day has."""
    return privileges(game).endlessCount


def team(floor, guard, degree):
    """The guard comes last."""
    row, choice = stage(floor, guard, degree), random.Random(floor * 10 + guard)
    forms = [each.heroID for each in table("HeroTemplateVO").rows if each.heroID % 10 == row.heroStar]
    return [computed({"key": at} | within_limit(id, row.heroLv))
            for at, id in enumerate(choice.sample(forms, MOST_HEROES)[row.heroNum - 1::-1], 1)]


def bonus(id):
    row = table("AttributeBonusTemplateVO")[id]
    return {"attid": id, "atttype": row.attributeType, "attvalue": row.attribute}


def floor_info(game):
    floor = tower(game)["floor"]
    return "GC_Climb_StepsInfo", {"steps": floor, "passRoleList": [
        {"pass": guard, "passRole": team(floor, guard, 1)[-1]["heroId"]} for guard in range(1, GUARDS + 1)]}


def extras(game):
    """The hidden guard and the treasure that some floors bring."""
    state = tower(game)
    return "GC_Climb_ExpandInfo", {name: state.get(name, 0)
                                   for name in ("hiddenpassstatus", "hiddenpass", "preciousstatus", "precious")}


def climb_info(game):
    """The stars of a floor that is done are told once."""
    state = tower(game)
    done, state["done"] = state["done"], []
    stars = [[{"starcount": count} for count in each] for each in (state["stars"], done)]
    return "GC_Climb_Info", {
        "pass": len(state["stars"]) + 1, "historymaxstar": state.get("best", 0), "historymaxpass": state.get("highest", 0),
        "todaymaxstar": state["scoreToday"], "currentroundstar": state["score"], "currentstar": state["unspent"],
        "resetcount": max(resets(game) - state["resets"], 0), "lastresult": int(not state["over"]),
        "status": int(not state["offers"]), "threeStepList": state.get("mastered", []),
        "passrewardids": state.get("rewarded", []), "passStarList": stars[0],
        "upPassStarList": stars[1], "selectAttList": [bonus(id) for id in state["offers"]],
        "addAttList": [bonus(id) for id in state["gained"]]}


def gain_stars(game, count):
    """Pays the tiers of the floor that they reach."""
    state = tower(game)
    before = sum(state["stars"])
    for tier in range(before // STARS_FOR_TIER + 1, (before + count) // STARS_FOR_TIER + 1):
        game.give_all(stage(state["floor"], tier, HARDEST).layerRewards[:TIER_REWARDS])
    state["stars"].append(count)
    state["unspent"] += count
    state["score"] += count
    state["scoreToday"] = max(state["scoreToday"], state["score"])
    state["best"] = max(state.get("best", 0), state["score"])
    state.setdefault("week", this_week())  # the first one that is paid


def end_floor(game):
    """Leads to the next floor with a choice of bonuses. The last floor ends the climb, and its stars stay."""
    state = tower(game)
    floor = state["floor"]
    if sum(state["stars"]) == GUARDS * HARDEST and floor not in state.setdefault("mastered", []):
        state["mastered"].append(floor)
    state["highest"] = max(state.get("highest", 0), floor)
    state["done"] = state["stars"]
    if stage(floor + 1, 1, 1):
        state.update(floor=floor + 1, stars=[], offers=random.sample([row.ID for row in table("AttributeBonusTemplateVO").rows], OFFERS))
    else:
        state["over"] = True
    for status, name, rows, every in (("hiddenpassstatus", "hiddenpass", "MysticalTemplateVO", MYSTERY_EVERY),
                                      ("preciousstatus", "precious", "TreasureTemplateVO", TREASURE_EVERY)):
        if floor % every == 0:
            rows = table(rows).rows
            state[status], state[name] = OPEN, random.choices(rows, [row.get("weight", 1) for row in rows])[0].ID


def bonuses(game):
    """What the run's bonuses add to the values of the player's heroes."""
    total = collections.Counter()
    for gained in map(bonus, tower(game)["gained"]):
        total[ATTRIBUTES[gained["atttype"]]] += gained["attvalue"]
    return total


def fight_against(game, enemies):
    """The fight with the line-up, as fields of GC_PVP_Battle."""
    own, boss = formation.team(game), table("HeroTemplateVO")[enemies[-1]["heroId"]]
    if not own:
        raise Refused()
    others = Monsters(game, 0, name=boss.nameType, level=enemies[-1]["lv"], face=boss.piture, team=enemies)
    return replays.recorded(game, game.new_key(), Player(game, team=own), others, bonuses=(dict(bonuses(game)), {}))


def is_passed(floor, fought):
    """Each fight is won under the condition of the whole floor."""
    goal = stage(floor, 1, 1)
    return bool(fought["iswin"]) and CONDITIONS[goal.condition](fought["battleInfoList"], fought["myHeroList"], goal.conditionType)


def hidden_guard(row):
    boss = computed({"key": 1, "heroId": row.heroID, "lv": row.lv})
    for name in ("hp", "attack", "armor", "magicResistance"):
        boss[name] = row[name]
    return boss | {"fightPower": power(boss)}


def outcome(won, rewards):
    return "GC_Grab_Result", {"status": WON if won else LOST, "result": 0,
                              "rewardsList": [{"cardId": 0, "rewardDataList": rewards}]}


def waiting_rewards(game):
    """For the floors that were reached."""
    state = game.state("infinite_tower")
    return [row.ID for row in table("LayerRewardTemplateVO").rows
            if row.reachLayer <= state.get("highest", 0) and row.ID not in state.get("rewarded", [])]


@dot(DOT)
def a_reward_waits(game):
    return waiting_rewards(game)


@rule
def CG_Get_ClimbInfo(game, request):
    yield floor_info(game)
    yield climb_info(game)
    yield extras(game)


@rule
def CG_Dekaron_Pass(game, request):
    state = tower(game)
    guard = len(state["stars"]) + 1
    row = stage(state["floor"], guard, request.degree)
    if state["over"] or not row:
        raise Refused()
    result = fight_against(game, team(state["floor"], guard, request.degree))
    won = is_passed(state["floor"], result)
    rewards = []
    if won:
        rewards = game.give_all(row.rewards)
        gain_stars(game, row.star)
        if guard == GUARDS:
            end_floor(game)
    else:
        state["over"] = True
    yield "GC_Dekaron_Pass"
    yield outcome(won, rewards)
    yield "GC_PVP_Battle", result


@rule
def CG_Dekaron_HiddenPass(game, request):
    state = tower(game)
    row = table("MysticalTemplateVO").get(state.get("hiddenpass", 0))
    if state.get("hiddenpassstatus") != OPEN or not row:
        raise Refused()
    result = fight_against(game, [hidden_guard(row)])
    rewards = game.give_all(row.rewards) if result["iswin"] else []
    if result["iswin"]:
        state["hiddenpassstatus"] = SHUT
    yield "GC_Dekaron_HiddenPass"
    yield outcome(result["iswin"], rewards)
    yield "GC_PVP_Battle", result


@rule
def CG_Sweep_Steps(game, request):
    """Takes the rest of a floor that was once done with all stars."""
    state = tower(game)
    if state["over"] or state["floor"] not in state.get("mastered", []):
        raise Refused()
    for guard in range(len(state["stars"]) + 1, GUARDS + 1):
        row = stage(state["floor"], guard, HARDEST)
        game.give_all(row.rewards)
        gain_stars(game, row.star)
    end_floor(game)
    state["done"] = []  # the answer's own page shows them
    yield "GC_Sweep_Steps"
    yield from CG_Get_ClimbInfo(game, request)


@rule
def CG_Reset_Climb(game, request):
    state = tower(game)
    price = table("RestartCostTemplateVO").get(state["resets"] + 1)
    has_begun = state["over"] or state["stars"] or state["floor"] > 1
    if not has_begun or state["resets"] >= resets(game) or not price:
        raise Refused()
    game.pay(Kind.Diamond, 0, price.cost)
    state["resets"] += 1
    begin(state)
    yield "GC_Reset_Climb"
    yield from CG_Get_ClimbInfo(game, request)


@rule
def CG_Select_Att(game, request):
    """Without any stars one bonus is free."""
    state = tower(game)
    if state["over"] or request.attid not in state["offers"]:
        raise Refused()
    price = table("AttributeBonusTemplateVO")[request.attid].useStar if state["unspent"] else 0
    if price > state["unspent"]:
        raise Refused(NOT_ENOUGH)
    state["unspent"] -= price
    state["gained"].append(request.attid)
    state["offers"] = []
    yield "GC_Select_Att"
    yield climb_info(game)


@rule
def CG_Buy_Precious(game, request):
    state = tower(game)
    row = table("TreasureTemplateVO").get(state.get("precious", 0))
    if state.get("preciousstatus") != OPEN or not row:
        raise Refused()
    game.pay(Kind.Diamond, 0, row.agioPrice)
    state["preciousstatus"] = BOUGHT
    yield "GC_Buy_Precious"
    yield "GC_Sys_Reward", {"rewardList": [game.give(row.itmeType, row.itmeID, row.itmeNum)]}
    yield extras(game)


@rule
def CG_Pass_Reward(game, request):
    if request.rewardid not in waiting_rewards(game):
        raise Refused()
    tower(game).setdefault("rewarded", []).append(request.rewardid)
    game.give_all(table("LayerRewardTemplateVO")[request.rewardid].rewards)
    yield "GC_Pass_Reward"
    yield climb_info(game)


def ranking(game):
    return contests.ranking(game, "ClimbRole", rankings.standing(game, rankings.TOWER_STARS).listed, "star")


@rule
def CG_Get_ClimbRanking(game, request):
    yield "GC_Get_ClimbRanking", {"roleAttList": ranking(game)}


@after("CG_Sys_GetTime")
def pay_week(game, name):
    """Whoever is ranked when a week ends is rewarded for the place."""
    state = game.state("infinite_tower")
    if "best" not in state:
        return
    first = state.get("week", this_week())
    for late in mail.owed(game, first, this_week(), week_begins):
        end = week_begins(first + late + 1)
        place = rankings.standing(game, rankings.TOWER_STARS, end).place
        mail.send_prize(game, "Tower_Title", "Tower_Mail", table("ChallengeRankingTemplateVO").rows, place, "rankedCap", "rankedBottom")
    state["week"] = this_week()
