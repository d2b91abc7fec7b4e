"""The year boss: for some hours of each day everybody strikes it a few times, and is paid for each blow."""
from clock import hour_of, moment_of
from fights import RIGHT, SKILL
from kit import *
from rules import activities, formation, mail
from rules.club_boss import fight_giant
from rules.people import contests, population
from rules.role import Tries, role

HOURS = 10, 22  # by the server's clock face
HEALTH, GEMS = 10_000_000, 10  # of the boss, and for each fight
LISTED, OTHERS, BEST = 30, 99, 4000  # how many are listed and strike it; what the best of them does, for each of the player's levels
PATIENCE = 8  # how many blows a hero takes from it
HIDDEN = -1  # the power that marks the boss
DODGE = 1000  # of ten thousand; the heroes' accuracy takes some of it off
EVENT, DOT = 387, 213  # the type of its activity; the dot while a fight waits


def day(game):
    """What the player has done today. Yesterday's place is paid when the next one begins."""
    state = game.state("year_boss")
    if state.get("day") != this_day():
        if "day" in state:
            with game.at(day_begins(state["day"] + 1)):
                fights(game, state).pay_back("function_prop_smash")
                if state["hurt"]:
                    mail.send_prize(game, "YearBoss_mail", "YearBoss_mailText", table("anniversaryRewardTemplateVO").rows,
                                    standing(game, state).place)
        state.update(day=this_day(), lv=role(game)["lv"], fights=0, bought=0, hurt=0)
    return state


@after("CG_Sys_GetTime")
def day_ends(game, name):
    if "day" in game.state("year_boss"):
        day(game)


def standing(game, state):
    """By the damage of the day that the state holds."""
    start, end = (moment_of(state["day"], hour) for hour in hours(game))
    contest = contests.Contest("year boss", start, end, BEST * state.get("lv", role(game)["lv"]), LISTED, crowd=OTHERS)
    return contests.standing(game, contests.have_done(game, contest, population.at_home(game)) | {role(game)["roleKey"]: state["hurt"]},
                             LISTED)


def boss(game):
    """It comes back in another form as the event's days pass."""
    rows = table("anniversaryBossTemplateVO").rows
    event = next((each for each in game.state("activities").values() if each["type"] == EVENT), None)
    if not event:
        return rows[0]
    first, last = day_of(event["startTime"]), day_of(event["endTime"] - 1)
    return rows[(min(this_day(), last) - first) * len(rows) // (last - first + 1)]


def hours(game):
    return game.state("year_boss").get("hours", HOURS)


def is_awake(game):
    if any(each["type"] == EVENT and each["endTime"] <= now() for each in game.state("activities").values()):
        return False
    first, last = hours(game)
    return first <= hour_of(now()) < last


@rule
def CG_Show_Year_World_Boss_Data(game, request):
    state, (first, last) = day(game), hours(game)
    stand = standing(game, state)
    yield "GC_Show_Year_World_Boss_Data", {
        "bossId": boss(game).ID, "fightNum": state["fights"], "buNum": state["bought"], "beginHour": first, "endHour": last,
        "myRank": stand.place, "myHurt": state["hurt"], "nowTime": now(),
        "bossRankList": contests.ranking(game, "BossRole", stand.listed, "hurt")}


def fights(game, state):
    """Those of the day that the state holds."""
    prices = [row.price for row in table("anniversaryBuyTemplateVO").rows]
    return Tries(game, state, prices, constants().anniversaryBossBattleCount)


@rule
def CG_Buy_Fight_Boss(game, request):
    state = day(game)
    if not is_awake(game) or state["bought"] >= len(table("anniversaryBuyTemplateVO")):
        raise Refused()
    fights(game, state).buy()
    yield "GC_Buy_Fight_Boss", {"buNum": state["bought"], "fightNum": state["fights"]}


def pay_for(fought):
    """Gold for every blow that the player's heroes land."""
    blows = [each for duel in fought["battleInfoList"] for each in duel["roundInfoList"]
             if not each["attackType"] & RIGHT and each["enemyDamagehp"]]
    gold = sum(constants().anniversaryBossGoldSkill if each["attackType"] & SKILL else constants().anniversaryBossGold
               for each in blows)
    return min(gold, constants().anniversarybossMaxGold)


@dot(DOT)
def fight_waits(game):
    return bool(activities.of_type(game, EVENT)) and may_fight(game)


def may_fight(game):
    return is_awake(game) and fights(game, day(game)).left > 0


@rule
def CG_Fight_Year_World_Boss(game, request):
    state, row, own = day(game), boss(game), formation.team(game)
    if not own or not may_fight(game):
        raise Refused()
    fought, hurt = fight_giant(game, own, row.heroId, (HEALTH, HEALTH), row.headPortrait, row.bossLv,
                               (row.skill1,), PATIENCE, fightPower=HIDDEN, dodge=DODGE)
    fights(game, state).use()
    state["hurt"] += hurt
    gold, gems = game.give(Kind.Silver, 0, pay_for(fought)), game.give(Kind.Diamond, 0, GEMS)
    yield "GC_Fight_Year_World_Boss", {"bossId": row.ID, "gold": gold["rewardCount"], "diamond": gems["rewardCount"], "hurt": hurt}
    yield "GC_PVP_Battle", fought
