"""What the idle team earns, in steps, until its pool of time is full."""
import collections

from kit import *
from rules.campaign import war, waves
from rules.role import privileges

RESOURCES = 0  # what a request collects; anything else is the items alone
CAMP_DOT = 27


def account(game):
    """`res` and `items` are what earlier waves have earned since `beginTime`; the current one earns since `switchTime`, and its
    finds since `itemTime`. `turn` says which of the drops is next. A sample player's file says for how many minutes the
    team has been out."""
    idle = game.state("idle")
    if "beginTime" not in idle:
        began = now() - idle.pop("minutes", 0) * 60_000
        idle.update(beginTime=began, switchTime=began, itemTime=began, res=[], waveId=idle.get("waveId", 0))
    idle.setdefault("items", [])
    idle.setdefault("turn", 0)
    for time in "beginTime", "switchTime", "itemTime":  # the clock may have been put back
        idle[time] = min(idle[time], now())
    return idle


def earnings(idle):
    return table("IdleearnTemplateVO").get(waves()[idle["waveId"]].IdleID) if idle["waveId"] else None


def worked(idle, since):
    """Until the pool of time was full."""
    return max(0, min(now(), idle["beginTime"] + constants().idleMustTime) - since)


def steps(idle):
    return worked(idle, idle["switchTime"]) // constants().idleTime


def under_way(idle, since, length):
    """When the step began that is not over yet. It goes on, whatever is collected."""
    return now() - worked(idle, since) % length


def finds(idle):
    return worked(idle, idle["itemTime"]) // constants().idleMaybeTime


def resources(game, plain_steps, bonus_steps):
    """`res` with so many steps of the wave's yield, and so many of the VIP's bonus."""
    idle = account(game)
    row, counts, bonus = earnings(idle), collections.Counter(), privileges(game).hangupRewardRatio
    for kind, id, count in idle["res"]:
        counts[kind, id] += count
    for kind, id, count in row.resources if row else ():
        counts[kind, id] += plain_steps * count + bonus_steps * count * bonus // WHOLE
    return [[kind, id, count] for (kind, id), count in counts.items()]


def earned_resources(game):
    passed = steps(account(game))
    return [each for each in resources(game, passed, passed) if each[2]]


def closed_account(game):
    """What the resources have come to, and those that begin the next account. The VIP's bonus keeps what it lacks to a whole
    piece; since clients round the bonus of each account by itself, such pieces come at the beginning."""
    idle, earned, first = account(game), earned_resources(game), []
    crumbs = {(kind, id): share for kind, id, share in idle.get("crumbs", [])}
    for kind, id, count in earnings(idle).resources if earnings(idle) else ():
        rest = steps(idle) * count * privileges(game).hangupRewardRatio % WHOLE
        pieces, crumbs[kind, id] = divmod(crumbs.get((kind, id), 0) + rest, WHOLE)
        first.append([kind, id, pieces])
    idle["crumbs"] = [[kind, id, share] for (kind, id), share in crumbs.items() if share]
    return earned, first


@dot(CAMP_DOT)
def camp_has_earned(game):
    return now() - account(game)["beginTime"] >= constants().idleTimeRedPointMax and earned_resources(game)


def items(game):
    """Every `idleMaybeTime` the next of the wave's drops is found."""
    idle = account(game)
    drops, counts = earnings(idle).drops if earnings(idle) else [], {(kind, id): count for kind, id, count in idle["items"]}
    for turn in range(idle["turn"], idle["turn"] + finds(idle)) if drops else ():
        kind, id, count = drops[turn % len(drops)]
        counts[kind, id] = counts.get((kind, id), 0) + count
    return [[kind, id, count] for (kind, id), count in counts.items()]


def next_search(idle):
    return {"turn": idle["turn"] + finds(idle), "itemTime": under_way(idle, idle["itemTime"], constants().idleMaybeTime)}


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
    """What was found comes along with the resources."""
    idle, found = account(game), items(game)
    earned, first = closed_account(game) if request.rewardType == RESOURCES else ([], [])
    if not earned and not found:
        raise Refused()
    begun = under_way(idle, idle["switchTime"], constants().idleTime)
    idle.update(next_search(idle), items=[])
    if request.rewardType == RESOURCES:
        idle.update(beginTime=now(), switchTime=begun, res=first)
    yield "GC_Get_On_Hook_Reward", {"rewardDataList": summed(game.give_all(earned + found))}
    yield from CG_On_Hook_Info(game, request)


@rule
def CG_Change_On_Hook_WaveId(game, request):
    if request.waveId not in waves() or not waves()[request.waveId].IdleID or request.waveId > war(game)["maxWave"]:
        raise Refused()
    idle = account(game)
    if not idle["waveId"]:
        idle.update(beginTime=now(), switchTime=now(), itemTime=now())
    begun, (earned, first) = under_way(idle, idle["switchTime"], constants().idleTime), closed_account(game)
    idle.update(next_search(idle) | {"items": items(game)}, res=earned + first, switchTime=begun, waveId=request.waveId)
    yield "GC_Change_On_Hook_WaveId"
    yield from CG_On_Hook_Info(game, request)
