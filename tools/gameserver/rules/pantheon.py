"""The pantheon: the player draws parts of statues, puts them in place, and raises both. What they give, all his heroes have."""
import random

from clock import free_again
from kit import *
from rules import activities, heroes, pantheon_parts
from rules.functions import is_open
from rules.pantheon_parts import PER_PART, given, star_row, steps
from rules.people import line_ups, role_key, who
from rules.role import role

FUNCTION, DOT = 247, 223
OTHERS, HELD, USED_UP = 1, 0, 1  # whose statues a list has; a part's statusType
ODDS = {2: 40, 3: 32, 4: 18, 5: 8, 6: 2}  # by quality, as the table shows them
STATUES_ON_SHOW = 490  # a type of activity
PROGRESS, STAGE, STAR = 0, 1, 2  # what an attempt at the next star has reached
CRITICAL = 3  # times the progress, with luck
WEIGHTS = {2: 10, 22: 10, 23: 10, 24: 10, 101: 10}  # of attributes in a power


def settings():
    return table("statueConsTemplateVO")[1]


@at_login
def GC_Show_Pantheon_Info(game):
    """All statues are listed, also those without a part."""
    listed = game.fields("GC_Show_Pantheon_Info")["statueInfoList"]
    known = {statue["statueId"] for statue in listed}
    listed += [{"statueId": row.id, "statueLv": 1} for row in table("statueTemplateVO").rows if row.id not in known]
    statues = game.fields("GC_Show_Pantheon_Info")["statueInfoList"]
    for statue in statues:
        weigh(statue)
    yield {"statueInfoList": statues}


@rule
def CG_Show_Pantheon_Info(game, request):
    yield "GC_Show_Pantheon_Info", next(GC_Show_Pantheon_Info(game))


@rule
def CG_Preview_Statue_Info(game, request):
    if role_key(game, request.previewId) == role(game)["roleKey"]:
        yield "GC_Show_Pantheon_Info", next(GC_Show_Pantheon_Info(game)) | {"type": OTHERS}
        return
    shown = []
    for statue in who(game, request.previewId).statues:
        shown.append(statue | {"isEnable": 1, "partInfoList": line_ups.parts(statue)})
        weigh(shown[-1])
    yield "GC_Show_Pantheon_Info", {"type": OTHERS, "statueInfoList": shown}


@heroes.bonus
def bonus(game, hero):
    statues = game.fields("GC_Show_Pantheon_Info")["statueInfoList"]
    return pantheon_parts.bonus((part for statue in statues for part in statue["partInfoList"]), pantheon_parts.class_of(hero))


def weigh(statue):
    """Computes the powers of a statue and its parts."""
    for part in statue["partInfoList"]:
        part["partPower"] = sum(value * WEIGHTS.get(kind, 1) for kind, value in given(part))
    statue["statuePower"] = sum(part["partPower"] for part in statue["partInfoList"]) * (10 + statue["statueLv"]) // 10


def find(game, id):
    for statue in next(GC_Show_Pantheon_Info(game))["statueInfoList"]:
        if statue["statueId"] == id:
            return statue
    raise Refused()


def push(game, statue):
    weigh(statue)
    game.push("GC_Update_Statue_Info", {"statueInfoList": statue})
    heroes.push_all(game)


def placed(game, request):
    """The statue and its part that a request names."""
    statue = find(game, request.statueId)
    for part in statue["partInfoList"]:
        if (part["partSite"], part["partCode"]) == (request.partSite, request.partCode):
            return statue, part
    raise Refused()


@holding(Kind.StatuePart)
def parts(game, kind, id, change):
    bag = game.fields("GC_Show_Part_Info")["partList"]
    part, _ = change_stack(game, bag, "partCode", id, change,
                           new=lambda: {"partKey": game.new_key(), "statusType": HELD})
    game.push("GC_Show_Part_Info", {"partList": [part | {"statusType": HELD if part["count"] else USED_UP}]})


def draw_state(game):
    state = game.state("statueDraw")
    return {"isFirst": state.get("isFirst", 0), "nextFreeTime": min(state.get("nextFreeTime", 0), free_again(DAY))}


@dot(DOT)
def free_draw_waits(game):
    state = draw_state(game)
    return is_open(game, FUNCTION) and (state["nextFreeTime"] <= now() or not state["isFirst"])


@rule
def CG_Show_Draw_Part(game, request):
    yield "GC_Show_Draw_Part", draw_state(game)


def take_payment(game, count):
    """One draw a day is free, and the first ten at once."""
    state = game.state("statueDraw")
    if count == 1 and draw_state(game)["nextFreeTime"] <= now():
        state["nextFreeTime"] = free_again(DAY)
    elif count == 10 and not state.get("isFirst"):
        state["isFirst"] = 1
    else:
        game.pay(*(settings().statueSacrificeCons if count == 1 else settings().statueSacrificeCons10))


def seen_parts(game):
    """What the player has had at any time."""
    seen = game.state("statueDraw").setdefault("seen", [])
    owned = [part["partCode"] for part in game.fields("GC_Show_Part_Info")["partList"]]
    for statue in next(GC_Show_Pantheon_Info(game))["statueInfoList"]:
        owned += [part["partCode"] for part in statue["partInfoList"]]
    seen += sorted(set(owned) - set(seen))
    return seen


def odds(game):
    """By quality. The parts of statues on show turn up twice as often, in place of the most common ones."""
    event, chances = activities.of_type(game, STATUES_ON_SHOW), dict(ODDS)
    for statue in activities.detail(game, event)["globalRewardList"] if event else ():
        quality = table("statueTemplateVO")[statue["rewardId"]].quality
        chances[quality] += ODDS[quality]
        chances[min(ODDS)] -= ODDS[quality]
    return chances


@rule
def CG_Draw_Part(game, request):
    if request.num not in (1, 10):
        raise Refused()
    take_payment(game, request.num)
    seen, draws, chances = seen_parts(game), [], odds(game)
    for _ in range(request.num):
        quality = random.choices(list(chances), chances.values())[0]
        row = random.choice(table("statuePartsTemplateVO").where(quality=quality))
        is_first = int(row.id not in seen)
        seen += [row.id] * is_first
        family = [id for id in table("statueTemplateVO")[row.statueId].statuePartsId if id in seen]
        draws.append({"isFirst": is_first, "partList": family, "rewardDataList": game.give(Kind.StatuePart, row.id, 1)})
    yield "GC_Show_Draw_Part", draw_state(game)
    yield "GC_Draw_Part", {"drawPartList": draws}


@rule
def CG_Equip_Part(game, request):
    """The statue is sent before the bag, which no longer has the part."""
    statue, row = find(game, request.statueId), table("statuePartsTemplateVO").get(request.partCode)
    taken = any(part["partSite"] == request.partSite for part in statue["partInfoList"])
    if not row or taken or (row.statueId, row.statuePartsPlace) != (request.statueId, request.partSite):
        raise Refused()
    statue["partInfoList"].append({"partSite": request.partSite, "partCode": row.id, "partLv": 1, "partStar": 0,
                                   "starPlan": 0, "partPower": 0})
    push(game, statue)
    game.pay(Kind.StatuePart, row.id, 1)


@rule
def CG_Enable_Statue(game, request):
    statue = find(game, request.statueId)
    if statue["isEnable"] or len(statue["partInfoList"]) < table("statueTemplateVO")[request.statueId].statuePartsNum:
        raise Refused()
    statue["isEnable"] = 1
    weigh(statue)
    yield "GC_Enable_Statue", {"statueId": request.statueId}
    yield "GC_Update_Statue_Info", {"statueInfoList": statue}
    heroes.push_all(game)


@rule
def CG_Statue_Uplv_Info(game, request):
    statue = find(game, request.statueId)
    level, power = statue["statueLv"], statue["statuePower"]
    lowest = min((part["partLv"] for part in statue["partInfoList"]), default=0)
    if not statue["isEnable"] or level >= min(lowest, table("statueTemplateVO")[request.statueId].lvLimit):
        raise Refused()
    for cost in table("statueLvTemplateVO").where(statueId=request.statueId, lvl=level)[0].costs:
        game.pay(*cost)
    statue["statueLv"] += 1
    push(game, statue)
    yield "GC_Statue_Uplv_Info", {"statueId": request.statueId, "startLv": level, "endLv": level + 1,
                                  "startPower": power, "endPower": statue["statuePower"]}


@rule
def CG_Part_Uplv_Info(game, request):
    statue, part = placed(game, request)
    level, power = part["partLv"], part["partPower"]
    if level >= table("statuePartsTemplateVO")[part["partCode"]].lvLimit:
        raise Refused()
    for cost in table("statuePartsLvTemplateVO")[part["partCode"] * PER_PART + level].costs:
        game.pay(*cost)
    part["partLv"] += 1
    push(game, statue)
    yield "GC_Part_Uplv_Info", {"startLv": level, "endLv": level + 1, "startPower": power, "endPower": part["partPower"]}


def polish(statue, part, number):
    """One attempt at the next star."""
    row, before = star_row(part), dict(part)
    step = steps(row, part["starPlan"])
    critical = int(random.randrange(constants().chance) < row.stages[min(step, len(row.stages) - 1)][2])
    gain = row.increase * (CRITICAL if critical else 1)
    part["starPlan"] += gain
    reached = steps(row, part["starPlan"])
    state = STAR if part["starPlan"] >= row.progress else STAGE if reached > step else PROGRESS
    if state == STAR:
        part.update(partStar=part["partStar"] + 1, starPlan=0)
    weigh(statue)
    return {"num": number, "state": state, "isCrit": critical, "plan": gain, "startStep": step, "endStep": reached,
            "startStar": before["partStar"], "endStar": part["partStar"], "startPower": before["partPower"],
            "endPower": part["partPower"], "curPlan": part["starPlan"]}


@rule
def CG_Part_Upstar_Info(game, request):
    """Ten attempts end with the star."""
    statue, part = placed(game, request)
    if request.num not in (1, 10) or part["partStar"] >= table("statuePartsTemplateVO")[part["partCode"]].starLimit:
        raise Refused()
    row, attempts = star_row(part), []
    while len(attempts) < request.num and (not attempts or attempts[-1]["state"] != STAR):
        attempts.append(polish(statue, part, len(attempts) + 1))
    game.pay(row.nextType, row.itemId, row.num * len(attempts))
    push(game, statue)
    yield "GC_Part_Upstar_Info", {"upStarInfoList": attempts}


@rule
def CG_Part_Resolve(game, request):
    held, marble = {part["partKey"]: part for part in game.fields("GC_Show_Part_Info")["partList"]}, 0
    for chosen in request.partResolveList:
        part = held.get(chosen["partKey"])
        if not part or chosen["num"] < 1:
            raise Refused()
        marble += table("statuePartsTemplateVO")[part["partCode"]].decompose[2] * chosen["num"]
        game.pay(Kind.StatuePart, part["partCode"], chosen["num"])
    reward = game.give(Kind.PantheonCurrency, 0, marble)
    yield "GC_Part_Resolve"
    yield "GC_Sys_Reward", {"rewardList": [reward]}
