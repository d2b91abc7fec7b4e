"""What the idle team earns, in steps, until its pool of time is full."""
from kit import *
from rules.campaign import war, waves
from rules.role import privileges

RESOURCES = 0  # what a request collects; anything else is the items
CAMP_DOT = 27


def account(game):
    """`res` is what earlier waves have earned since `beginTime`; the current one earns since `switchTime`.
    A sample player's file says for how many minutes the team has been out."""
    idle = game.state("idle")
    if "beginTime" not in idle:
        began = now() - idle.pop("minutes", 0) * 60_000
        idle.update(beginTime=began, switchTime=began, itemTime=began, res=[], waveId=idle.get("waveId", 0))
    for time in "beginTime", "switchTime", "itemTime":  # the clock may have been put back
        idle[time] = min(idle[time], now())
    return idle


def earnings(idle):
    return table("IdleearnTemplateVO").get(waves()[idle["waveId"]].IdleID) if idle["waveId"] else None


def steps(idle):
    return max(0, min(now(), idle["beginTime"] + constants().idleMustTime) - idle["switchTime"]) // constants().idleTime


def resources(game, plain_steps, bonus_steps):
    """`res` with so many steps of the wave's yield, and so many of the VIP's bonus."""
    idle = account(game)
    row, counts = earnings(idle), {(kind, id): count for kind, id, count in idle["res"]}
    bonus = privileges(game).hangupRewardRatio
    for kind, id, count in row.resources if row else ():
        counts[kind, id] = counts.get((kind, id), 0) + plain_steps * count + bonus_steps * count * bonus // WHOLE
    return [[kind, id, count] for (kind, id), count in counts.items()]


def earned_resources(game):
    passed = steps(account(game))
    return [each for each in resources(game, passed, passed) if each[2]]


@dot(CAMP_DOT)
def camp_has_earned(game):
    return now() - account(game)["beginTime"] >= constants().idleTimeRedPointMax and earned_resources(game)


def items(game):
    """Every `idleMaybeTime` the next of the wave's drops is found."""
    idle = account(game)
    drops = earnings(idle).drops if earnings(idle) else []
    finds = min(now() - idle["itemTime"], constants().idleMustTime) // constants().idleMaybeTime
    found = [[kind, id, count * len(range(at, finds, len(drops)))] for at, (kind, id, count) in enumerate(drops)]
    return [each for each in found if each[2]]


@at_login
def GC_On_Hook_Info(game):
    """The client adds each step's yield by itself, but the VIP's bonus only once."""
    idle = account(game)
    known = resources(game, 0, max(0, steps(idle) - 1))
    yield {"beginTime": idle["beginTime"] if idle["waveId"] else 0, "switchTime": idle["switchTime"],
           "waveId": idle["waveId"], "res": [reward(*each) for each in known],
           "items": [reward(*each) for each in items(game)]}


@rule
def CG_On_Hook_Info(game, request):
    yield "GC_On_Hook_Info", next(GC_On_Hook_Info(game))


@rule
def CG_Get_On_Hook_Reward(game, request):
    earned = earned_resources(game) if request.rewardType == RESOURCES else items(game)
    if not earned:
        raise Refused()
    account(game).update({"beginTime": now(), "switchTime": now(), "res": []} if request.rewardType == RESOURCES
                         else {"itemTime": now()})
    yield "GC_Get_On_Hook_Reward", {"rewardDataList": game.give_all(earned)}
    yield from CG_On_Hook_Info(game, request)


@rule
def CG_Change_On_Hook_WaveId(game, request):
    if request.waveId not in waves() or not waves()[request.waveId].IdleID or request.waveId > war(game)["maxWave"]:
        raise Refused()
    idle = account(game)
    if not idle["waveId"]:
        idle.update(beginTime=now(), switchTime=now(), itemTime=now())
    begun = idle["switchTime"] + steps(idle) * constants().idleTime  # the step that is under way goes on
    idle.update(res=earned_resources(game), switchTime=begun, waveId=request.waveId)
    yield "GC_Change_On_Hook_WaveId"
    yield from CG_On_Hook_Info(game, request)
