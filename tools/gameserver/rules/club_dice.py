"""The club's dice game: six dice a throw, and whatever shows no six may be thrown again."""
import random

from kit import *
from rules import club, mail
from rules.people import contests, population
from rules.people.clubs import places
from rules.role import role

DICE, SIX = 6, 6
ON_TABLE, IN_CUP = 1, 0  # where the dice are
BEST_CLUB, BEST_MEMBER, GOOD_MEMBER = 112, 16, 7  # sixes of a week: of the first club, of the first players, and of those after them


def today(game):
    """Throws and free changes are those of the day, but what lies on the table stays there."""
    state, day = game.state("club_dice"), game.state("club_dice_today", this_day)
    if "throws" not in day:
        day.update(throws=constants().godherogametime, changes=constants().godherochangetime, paid=0)
    state.setdefault("sixes", 0)
    state.setdefault("status", IN_CUP)
    return state, day


def thrown(count):
    """How many of so many dice show a six."""
    return sum(random.randint(1, SIX) == SIX for _ in range(count))


@club.at_parting
def week(game):
    state = game.state("club_dice_week")
    if state.get("period") != this_week():
        if state.get("sixes") and role(game)["clubId"]:
            with game.at(week_begins(state["period"] + 1)):
                pay_place(game, state["period"], state["sixes"])
        state.update(period=this_week(), sixes=0)
    return state


def pay_place(game, period, sixes):
    """The prize of a week that is over, for those who have thrown for their club."""
    ids = [each["id"] for _, each in standing(game, period, sixes)]
    place = ids.index(role(game)["clubId"]) + 1
    if row := table("ClubDodHeroRankTemplateVO").get(place):
        mail.send(game, "club_function_dice", "ClubDice_Mail", [reward(*each) for each in row.rewards], place)


@after("CG_Sys_GetTime")
def week_ends(game, name):
    week(game)


def contest(period, best, places, least=0):
    """What the others throw in a week."""
    first = period * 7 + 1
    return contests.Contest("club dice", day_begins(first), day_begins(first + 7), best, places, least)


def standing(game, period, sixes):
    """(sixes, club), the best first. Each throws as keenly as one of the strangers."""
    keen = dict(zip(places(game), population.strangers()))
    thrown = contests.have_done(game, contest(period, BEST_CLUB, len(keen)), [*keen.values()])
    clubs = [(thrown[keen[club.place_of(each["id"])]], each) for each in club.others(game)]
    return sorted([(sum(members(game, period, sixes).values()), club.own(game)), *clubs], key=lambda entry: -entry[0])


def members(game, period, sixes):
    """Sixes of a week, by member, whoever else comes or goes."""
    thrown = contests.have_done(game, contest(period, BEST_MEMBER - GOOD_MEMBER, contests.SHOWN, GOOD_MEMBER), club.everybody(game))
    return {each["uid"]: thrown.get(each["uid"], 0) for each in club.life(game)["members"]} | {role(game)["roleKey"]: sixes}


@rule
def CG_Club_Enter_Dice(game, request):
    club.own(game)
    state, day = today(game)
    yield "GC_Club_Enter_Dice", {"gameStatus": state["status"], "gameTimes": day["throws"], "changeShakeTimes": day["changes"],
                                 "payChangeShakeTimes": day["paid"], "imageCount": state["sixes"]}


@rule
def CG_Club_Start_Dice(game, request):
    club.own(game)
    state, day = today(game)
    if state["status"] == ON_TABLE or day["throws"] < 1:
        raise Refused()
    day["throws"] -= 1
    state.update(status=ON_TABLE, sixes=thrown(DICE))
    yield "GC_Club_Start_Dice", {"gameStatus": ON_TABLE, "gameTimes": day["throws"], "imageCount": state["sixes"]}


@rule
def CG_Club_Change_Dice(game, request):
    """Throws all dice again that show no six."""
    state, day = today(game)
    if state["status"] != ON_TABLE or state["sixes"] == DICE or request.isFree and day["changes"] < 1:
        raise Refused()
    if request.isFree:
        day["changes"] -= 1
    else:
        prices = table("ClubDodHeroChangeTemplateVO").rows
        game.pay(Kind.Diamond, 0, prices[min(day["paid"], len(prices) - 1)].cost)
        day["paid"] += 1
    state["sixes"] += thrown(DICE - state["sixes"])
    yield "GC_Club_Change_Dice", {"changeShakeTimes": day["changes"], "payChangeShakeTimes": day["paid"], "imageCount": state["sixes"]}


@rule
def CG_Club_Accounts_Dice(game, request):
    """Ends a throw, and pays for its sixes."""
    state, day = today(game)
    if state["status"] != ON_TABLE:
        raise Refused()
    rewards = game.give_all(table("ClubDodHeroTemplateVO")[state["sixes"] + 1].rewards)
    week(game)["sixes"] += state["sixes"]
    state.update(status=IN_CUP, sixes=0)
    day["paid"] = 0
    yield "GC_Club_Accounts_Dice", {"gameStatus": IN_CUP, "imageCount": 0}
    yield "GC_Sys_Reward", {"rewardList": rewards}


@rule
def CG_Club_Dice_Rank(game, request):
    yield "GC_Club_Dice_Rank", {"clubDiceRankList": [
        {"rank": rank, "clubId": each["id"], "clubName": each["clubName"], "clubLevel": each["lv"], "clubImageCount": sixes,
         "leadName": each["leadName"], "memberNum": each["memberNum"]}
        for rank, (sixes, each) in enumerate(standing(game, this_week(), week(game)["sixes"]), 1)]}


@rule
def CG_Club_Show_Image(game, request):
    points = members(game, this_week(), week(game)["sixes"])
    yield "GC_Club_Show_Image", {"clubDiceRoleList": contests.ranking(game, "ClubDiceRoleBean", points, "roleImageCount")}
