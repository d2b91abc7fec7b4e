"""The alliance war's tasks and offers."""
from clock import until_day
from kit import *
from rules import mail
from rules.charge import purchase
from rules.cross_alliance import *

LOST_FORT_DOT, TASK_DOT = 129, 130
OFFER = 10_000  # the marching orders among the offers
TASK_READY, TASK_TAKEN = 1, 2  # a task's state
HOLD, FIGHT, SEARCH, COLLECT = range(1, 5)  # tasks


def today(game):
    return game.state("cross_alliance_today", this_day)


def count(game, task, times=1):
    """Notes that something was done for one of the day's tasks."""
    done = today(game).setdefault("done", {})
    done[str(task)] = done.get(str(task), 0) + times


def note_forts(game):
    """Whoever holds forts needn't take another one each day."""
    done = today(game).setdefault("done", {})
    done[str(HOLD)] = max(done.get(str(HOLD), 0), len(game.state("cross_alliance").get("own", [])))


def tasks(game):
    note_forts(game)
    state = today(game)
    for row in table("crossAllianceTaskTemplateVO").rows:
        done = state.get("done", {}).get(str(row.id), 0)
        yield {"taskId": row.id, "taskProgress": min(done, row.times),
               "state": TASK_TAKEN if row.id in state.get("claimed", []) else TASK_READY if done >= row.times else 0}


@closes("cross_alliance_today", this_day)
def send_left_tasks(game):
    ready = [table("crossAllianceTaskTemplateVO")[task["taskId"]] for task in tasks(game) if task["state"] == TASK_READY]
    mail.send_left(game, "function_alliance_war", [each for row in ready for each in row.rewards])


@rule
def CG_Show_CrossMine_Task(game, request):
    yield "GC_Show_CrossMine_Task", {"resetTime": now() + until_day(this_day() + 1), "crossMineTaskList": list(tasks(game))}


@rule
def CG_Fetch_CrossMine_Task(game, request):
    if not any(task["taskId"] == request.taskId and task["state"] == TASK_READY for task in tasks(game)):
        raise Refused()
    today(game).setdefault("claimed", []).append(request.taskId)
    yield from CG_Show_CrossMine_Task(game, request)
    yield "GC_Sys_Reward", {"rewardList": game.give_all(table("crossAllianceTaskTemplateVO")[request.taskId].rewards)}


def can_return(game):
    """Whoever has seen the war's map finds it closed some minutes before the end of the fights."""
    if "cross_alliance" not in game.state("schedules") or not activities.of_type(game, WAR):
        return False
    return stage(game).name == "fighting" and now() < stage(game).end - settings().advanceTime


@dot(LOST_FORT_DOT)
def fort_was_lost(game):
    return can_return(game) and bool(war(game).get("unread"))


@dot(TASK_DOT)
def task_waits(game):
    return can_return(game) and any(task["state"] == TASK_READY for task in tasks(game))


def offers(game):
    bought = war(game)["bought"]
    limits = {OFFER: settings().purchases} | {row.id: row.limit for row in table("crossAllianceChargeTemplateVO").rows}
    return "GC_Show_CrossMine_Charge", {"crossMineChargeList": [
        {"chargeId": id, "buyCount": bought.get(str(id), 0), "state": int(bought.get(str(id), 0) >= limit)}
        for id, limit in limits.items()]}


@rule
def CG_Show_CrossMine_Charge(game, request):
    yield offers(game)


@rule
def CG_CrossMine_BuyProp(game, request):
    """Marching orders for gems, or strength for marching orders."""
    state, bought = war(game), war(game)["bought"]
    if request.buyNum < 1:
        raise Refused()
    if request.buyType:
        rest(state)
        game.pay(Kind.NormalItem, settings().specialProps, request.buyNum)
        state["strength"] += request.buyNum * settings().exchangeStrength
    for _ in range(0 if request.buyType else request.buyNum):
        row = table("crossAllianceCodeTemplateVO").get(bought.get(str(OFFER), 0) + 1)
        if not row or row.id > settings().purchases:
            raise Refused()
        game.pay(row.codeType, row.codeId, row.codeNum)
        bought[str(OFFER)] = row.id
        yield "GC_Sys_Reward", {"rewardList": [game.give(Kind.NormalItem, settings().specialProps, 1)]}
    yield "GC_CrossMine_BuyProp", {"buyType": request.buyType, "buyTime": bought.get(str(OFFER), 0), "physical": state["strength"],
                                   "lastPhysicalTime": state["rested"]}
    yield offers(game)


@purchase
def buy_supplies(game, product):
    row = next(iter(table("crossAllianceChargeTemplateVO").where(payShop=product.statusID)), None)
    if row:
        bought = war(game)["bought"]
        bought[str(row.id)] = bought.get(str(row.id), 0) + 1
        game.push("GC_Sys_Reward", {"rewardList": game.give_all(row.rewards)})
        game.push(*offers(game))
        return True
