"""Trials that open on some weekdays. Their fights bring more the better they go, and sweeps what the best one brought."""
from kit import *
from rules import activities, campaign
from rules.role import Tries, privileges, role

SILVER, EXPERIENCE, ESCORT, BEAST = 1, 2, 3, 4  # the game modes of their waves
FURTHER_TRY = 3  # the battleType of its prices
SWEEPABLE = 1
PASSED = "trial_passed"  # what is @after this follows each trial that has brought something
DOT = 19


def trials():
    return table("DailyInstanceTemplateVO")


def open_today(game):
    weekday, for_vips = str(weekday_of(this_day())), privileges(game).dailyInstanceVip.split(",")
    return sorted({row.instanceType for row in trials().rows
                   if weekday in row.openWeek.split(",") and row.openLv <= role(game)["lv"]
                   and (not row.isVip or str(row.instanceType) in for_vips)})


def has_card(game):
    cards = game.fields("GC_Show_MonthCard_Info")["monthCardList"]
    return any(card["endTime"] > now() and row.isMonthCard == 1 for card in cards
               for row in table("ChargeTemplateVO").where(statusID=card["rechargeId"]))


def tries(game, kind):
    """Those of today."""
    counts = game.state("daily_trials", this_day).setdefault(str(kind), {})
    return Tries(game, counts, campaign.prices(FURTHER_TRY), privileges(game).dailyInstance)


def best(game):
    """The best value of each difficulty that was won."""
    return game.state("daily_trials_won")


def counts(game, kind):
    most = privileges(game).buyDailyInstance + constants().monthlyCardBuyNum * has_card(game)
    return {"customsId": kind, "surplusFightCount": tries(game, kind).left, "surplusBuyCount": most - tries(game, kind).bought,
            "isFirst": int(any(trials()[int(id)].instanceType == kind for id in best(game)))}


@closes("daily_trials", this_day)
def pay_back_tries(game):
    """A fight that is still on has used one."""
    for row in trials().where(battleID=campaign.under_way(game)):
        tries(game, row.instanceType).use()
    for kind in filter(str.isdigit, game.state("daily_trials")):
        tries(game, kind).pay_back("function_daily_trials")


def admitted(game, id):
    row = trials().get(id)
    if not row or row.instanceType not in open_today(game) or role(game)["lv"] < row.openLv:
        raise Refused()
    if tries(game, row.instanceType).left < 1:
        raise Refused(NOT_ENOUGH)
    return row


def game_mode(row):
    return table("BattleNormalSetVO")[row.battleID].gameMode


def reached(row, value):
    """Points, the health that the escorted has left, or what the beast has lost."""
    return WHOLE - value if game_mode(row) == BEAST else value


def rewards(row, value):
    rule = table("RewardTemplateVO")[row.rewardType]
    units = -(-value // rule.rewardValues) if game_mode(row) == ESCORT else reached(row, value) // rule.rewardValues
    return [(rule.itemType, rule.itemID, units * rule.itemNum)] if units > 0 else []


def stars(row, value):
    """By the share of what brings the most that is shown."""
    rule, most = table("RewardTemplateVO")[row.rewardType], int(row.bounsShow[0].split("|")[-1])
    return campaign.stars_by_share(reached(row, value), most // rule.itemNum * rule.rewardValues)


def result(game, row, value, fast, day):
    factor = activities.reward_factor(game, "doubleTrial")
    gained = game.give_all((kind, id, count * factor) for kind, id, count in rewards(row, value))
    if day == this_day():
        tries(game, row.instanceType).use()
    done_again(game, PASSED, int(bool(gained)))
    yield "GC_War_End", {"win": int(bool(gained)), "isFast": fast, "waveId": row.battleID, "star": stars(row, value) if gained else 0,
                         "RewardsList": [{"rewardDataList": gained}] if gained else []}
    yield "GC_WarDaily_ChallengeTimes", {"SubCustoms": counts(game, row.instanceType)}


@dot(DOT)
def a_try_is_left(game):
    return {kind: tries(game, kind).left > 0 for kind in open_today(game)}


@rule
def CG_WarDaily_Info(game, request):
    yield "GC_WarDaily_Info", {"WarDailyTypes": open_today(game), "warDailyEnd": [
        {"warDailyId": int(id), "warDailyValue": value, "sweepStatus": SWEEPABLE} for id, value in best(game).items()]}


@rule
def CG_WarDaily_ChallengeTimes(game, request):
    yield "GC_WarDaily_ChallengeTimes", {"SubCustoms": counts(game, request.instanceType)}


@rule
def CG_WarDaily_Challenge(game, request):
    campaign.begin_fight(game, admitted(game, request.warDailyId).battleID)
    yield "GC_WarDaily_Challenge"


@rule
def CG_WarDaily_End(game, request):
    """A fight that is left costs nothing. One that lasts into the next day is paid, whatever that day has open."""
    id, value = request.warDailyEnd["warDailyId"], request.warDailyEnd["warDailyValue"]
    row = trials().get(id)
    if not row:
        raise Refused()
    tries(game, row.instanceType)  # a day that is over ends with the fight still on
    day = campaign.end_fight(game, row.battleID)
    if day == this_day():
        admitted(game, id)
    if rewards(row, value):
        better = min if game_mode(row) == BEAST else max
        best(game)[str(id)] = better(value, best(game).get(str(id), value))
    yield from result(game, row, value, fast=0, day=day)


@rule
def CG_WarDaily_Sweeps(game, request):
    row = admitted(game, request.warDailyId)
    if str(row.ID) not in best(game):
        raise Refused()
    yield from result(game, row, best(game)[str(row.ID)], fast=1, day=this_day())


@rule
def CG_WarDaily_Buy(game, request):
    kind = request.warDailyId
    if kind not in open_today(game) or request.challengeTimes != 1 or counts(game, kind)["surplusBuyCount"] < 1:
        raise Refused()
    tries(game, kind).buy()
    yield "GC_WarDaily_ChallengeTimes", {"SubCustoms": counts(game, kind)}
