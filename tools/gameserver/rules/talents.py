"""The talents of the equipment: one is studied at a time, others wait in a queue."""
import random

from kit import *
from rules import heroes_gear, heroes_wardrobe, retrieve
from rules.campaign import war
from rules.people import outfits, role_key, who
from rules.role import privileges, role

IDLE, STUDYING, QUEUED = 0, 1, 2  # a talent's study
START, CANCEL, ASK, SPED_UP = 0, 1, 2, 4  # types of requests and answers
OTHERS = 1  # the type of an answer with another player's talents
CERTAIN = 10000  # the chance of what always comes
NEEDS_TALENT, NEEDS_GEAR, NEEDS_STAGE = 1, 5, 6  # a condition's type


def talents(game):
    """All of them, also those at level 0."""
    known = game.fields("GC_Show_Equip_Talent")["equipTalentList"]
    types = {talent["talentType"] for talent in known}
    known += [{"group": row.group, "talentId": row.id * 100, "talentType": row.id, "talentLv": 0, "study": IDLE, "queueId": 0}
              for row in table("talentTypeTemplateVO").rows if row.id not in types]
    return known


def level_row(talent):
    return table("talentTemplateVO")[talent["talentId"]]


def study_time(game, talent):
    time = level_row(talent).time
    return time - -(-time * privileges(game).talentSpeed // WHOLE)


def studying(game):
    return next((talent for talent in talents(game) if talent["study"] == STUDYING), None)


def queue(game):
    return sorted((talent for talent in talents(game) if talent["study"] == QUEUED), key=lambda talent: talent["queueId"])


def start(game, talent, begin):
    total = study_time(game, talent)
    talent.update(study=STUDYING, queueId=0)
    game.state("talents").update(end=begin + total, total=total)


def catch_up(game):
    """Ends the studies whose time has come, and begins those that waited for it."""
    state = game.state("talents")
    while (talent := studying(game)) and state.get("end", 0) <= now():
        row = level_row(talent)
        talent.update(talentId=row.next, talentLv=row.lvl + 1, study=IDLE)
        start_next(game, state.get("end", 0))
        equipment = heroes_wardrobe.BagEquipment(game)
        heroes_gear.announce(game, *(piece.get("heroKey") for piece in equipment.all() if equipment.slot(piece) == talent["group"]))


def start_next(game, begin):
    waiting = queue(game)
    if waiting:
        start(game, waiting[0], begin)
    else:
        game.state("talents").update(end=0, total=0)


def pieces_from(game, level):
    """How many pieces of gear the player has of this level or better, worn ones among them. Scraps have none."""
    equipment = heroes_wardrobe.BagEquipment(game)
    return sum(piece["count"] for piece in equipment.all() if equipment.row(piece).lvl >= level)


def lock(game, id):
    """A condition of a talent, and whether it is met."""
    row = table("talentUnlockTemplateVO")[id]
    target = int(row.parameter1)
    if row.type == NEEDS_TALENT:
        reached = next(talent["talentLv"] for talent in talents(game) if talent["talentType"] == row.parameter2)
        needed = table("talentTemplateVO")[target].lvl
    elif row.type == NEEDS_GEAR:
        reached, needed = pieces_from(game, table("EquipTemplateVO")[target].lvl), row.parameter2
    elif row.type == NEEDS_STAGE:
        reached, needed = war(game)["maxTongguanWave"], target
    else:
        raise NotImplementedError(f"talents with a condition of type {row.type}")
    return {"lockId": id, "lockProgress": reached, "lockState": int(reached >= needed)}


def shown(game):
    state = game.state("talents")
    for talent in talents(game):
        row = level_row(talent)
        left = max(0, state.get("end", 0) - now()) if talent["study"] == STUDYING else 0
        locks = [lock(game, id) for id in (row.demand1, row.demand2, row.demand3) if id]
        yield talent | {"studyTime": left, "studyLockList": locks}


def update(game, type, **fields):
    return "GC_Update_Talent_Info", {"type": type, "studyTime": game.state("talents").get("total", 0),
                                     "equipTalentList": list(shown(game))} | fields


def find(game, id):
    talent = next((talent for talent in talents(game) if talent["talentId"] == id), None)
    if not talent:
        raise Refused()
    return talent


@rule
def CG_Show_Equip_Talent(game, request):
    catch_up(game)
    yield "GC_Show_Equip_Talent", {"type": 0, "studyTime": game.state("talents").get("total", 0),
                                   "equipTalentList": list(shown(game))}


@rule
def CG_Preview_Equip_Talent(game, request):
    if role_key(game, request.humanId) == role(game)["roleKey"]:
        catch_up(game)
        yield "GC_Show_Equip_Talent", {"type": OTHERS, "studyTime": 0, "equipTalentList": list(shown(game))}
        return
    others = outfits.talents(who(game, request.humanId).level)
    yield "GC_Show_Equip_Talent", {"type": OTHERS, "studyTime": 0, "equipTalentList": others}


def costs(talent):
    return [cost for cost in level_row(talent).costs if cost[0] > 0]


def begin_study(game, talent):
    row = level_row(talent)
    locked = any(not lock(game, id)["lockState"] for id in (row.demand1, row.demand2, row.demand3) if id)
    if talent["study"] != IDLE or not row.next or locked:
        raise Refused()
    for cost in costs(talent):
        game.pay(*cost)
    if not studying(game):
        return start(game, talent, now())
    waiting = queue(game)
    if len(waiting) >= privileges(game).talentNum:
        raise Refused()
    talent.update(study=QUEUED, queueId=waiting[-1]["queueId"] + 1 if waiting else 1)


def cancel_study(game, talent):
    if talent["study"] == IDLE:
        raise Refused()
    was_studying = talent["study"] == STUDYING
    talent.update(study=IDLE, queueId=0)
    for cost in costs(talent):
        game.give(*cost)
    if was_studying:
        start_next(game, now())


@rule
def CG_Study_Talent(game, request):
    catch_up(game)
    if request.type not in (START, CANCEL, ASK):
        raise Refused()
    if request.type != ASK:
        {START: begin_study, CANCEL: cancel_study}[request.type](game, find(game, request.talentId))
    yield update(game, request.type)


@rule
def CG_Speed_Study_Talent(game, request):
    catch_up(game)
    talent, row = find(game, request.talentId), table("talentSpeedTemplateVO").get(request.useId)
    if talent["study"] != STUDYING or not row or request.useCount < 1:
        raise Refused()
    game.pay(row.type, row.itemId, request.useCount)
    game.state("talents")["end"] -= row.time * request.useCount
    catch_up(game)
    yield update(game, SPED_UP, useId=request.useId, useCount=request.useCount)


@rule
def CG_Equip_Resolve(game, request):
    """Takes equipment apart for what talents cost. What was spent on it comes back, too."""
    fixed, lucky = {}, {}
    for order in request.equipResolveList:
        chosen, pieces = retrieve.Equipment(game, [{"key": order["equipKey"]}]), order["num"]
        stack, = chosen.things
        row = table("EquipTemplateVO")[stack["equipId"]]
        if not 1 <= pieces <= stack["count"] or not row.decompose:
            raise Refused()
        for kind, id, count in chosen.renewal_gain():
            fixed[kind, id] = fixed.get((kind, id), 0) + count
        chosen.forget_costs()
        chosen.kind.remove(stack, pieces)
        for kind, id, count, chance in row.returns:
            wins = pieces if chance == CERTAIN else sum(random.randrange(CERTAIN) < chance for _ in range(pieces))
            if wins:
                won = fixed if chance == CERTAIN else lucky
                won[kind, id] = won.get((kind, id), 0) + count * wins
    fixed, lucky = (game.give_all((*thing, count) for thing, count in won.items()) for won in (fixed, lucky))
    yield "GC_Equip_Resolve", {"fixedRewardList": fixed, "randomRewardList": lucky}


@rule
def CG_Item_Compound(game, request):
    recipes = table("talentItemTemplateVO").where(evoID=request.itemId)
    if not recipes or request.itemCount < 1:
        raise Refused()
    recipe = recipes[0]
    game.pay(recipe.originalType, recipe.originalID, recipe.Num * request.itemCount)
    game.pay(Kind.Silver, 0, recipe.spendMoney * request.itemCount)
    made = game.give(recipe.evoType, recipe.evoID, recipe.evoNum * request.itemCount)
    yield "GC_Item_Compound"
    yield "GC_Sys_Reward", {"rewardList": [made]}
