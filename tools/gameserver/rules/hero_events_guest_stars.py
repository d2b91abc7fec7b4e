"""Heroes who are in town for some days: their pool, the points for draws from it, and show fights."""
import random

from kit import *
from rules import activities, mail, recruit
from rules.heroes import computed
from rules.people import Player, contests, line_ups, population, replays, who
from rules.role import role

EVENT = 320  # a type of activity
STARS, CHANCE = (10015, 10085, 10045), 0.04  # the guests, and how likely each draw brings one
POINTS = 10  # for each draw
BEST = 1600  # the first one's points in the ranking
# Rewards: a box with its id and the points for it; a place from and to.
BOXES = [(1, 50, [(Kind.NormalItem, 201, 3)]), (2, 100, [(Kind.Diamond, 0, 200)]), (3, 300, [(Kind.NormalItem, 202, 3)]),
         (4, 600, [(Kind.NormalItem, 202, 5), (Kind.Diamond, 0, 500)])]
PLACES = [(1, 1, [(Kind.Diamond, 0, 2000), (Kind.NormalItem, 202, 10)]), (2, 3, [(Kind.Diamond, 0, 1200), (Kind.NormalItem, 202, 6)]),
          (4, 10, [(Kind.Diamond, 0, 700), (Kind.NormalItem, 202, 3)]), (11, 20, [(Kind.Diamond, 0, 300)])]
SHOWS = {1: 33, 2: 45}  # the result of a show fight, by the event that asks
SHOW_LEVEL, PARTNERS = 60, 4


@activities.total("guest recruits")
def guest_recruits(game):
    return recruit.recruits(game, recruit.GUESTS)


def listed(game):
    """The event, which may be over, or None."""
    return next((each for each in game.state("activities").values() if each["type"] == EVENT), None)


def event(game):
    """The player's part in this edition."""
    state = activities.edition(game, "guest_stars", listed(game))
    state.setdefault("opened", [])
    return state


def score(game):
    return activities.since_it_began(game, listed(game), "guest recruits") * POINTS


def standings(game):
    contest = contests.Contest("guest stars", listed(game)["startTime"], listed(game)["endTime"], BEST, unit=POINTS)
    stand = contests.standing(game, contests.have_done(game, contest, population.at_home(game)) | {role(game)["roleKey"]: score(game)})
    return ([{"rank": place, "roleName": who(game, key).name, "score": points}
             for place, (key, points) in enumerate(stand.listed.items(), 1)],
            {"rank": stand.place or -1, "score": score(game)})


def shown(things):
    return [reward(*each) for each in things]


@rule
def CG_Show_LimitRecruitDetail(game, request):
    running = activities.required(game, EVENT)
    ranks, own = standings(game)
    yield "GC_Show_LimitRecruitDetail", {
        "activityId": running["activityId"], "startTime": running["startTime"], "endTime": running["endTime"], "heroId": list(STARS),
        "isOpenVip": 0, "rewardScoreIdList": event(game)["opened"], "limitRecruitRankList": ranks, "limitRecruitMyRankInfoBean": own,
        "limitRecruitRankRewardList": [{"minRank": first, "maxRank": last, "rewardList": shown(things)} for first, last, things in PLACES],
        "limitRecruitScoreRewardList": [{"scoreId": id, "score": need, "rewardList": shown(things)} for id, need, things in BOXES]}


def guest(game):
    """Now and then a draw brings one of them."""
    return random.choice(STARS) if random.random() < CHANCE else None


recruit.SURPRISES[recruit.GUESTS] = guest


@after("CG_Hero_Recruit")
def count_draw(game, name):
    """Boxes open by themselves."""
    if not activities.of_type(game, EVENT) or not score(game):
        return
    ranks, own = standings(game)
    game.push("GC_Update_LimitRecruitRank", {"limitRecruitRankRewardList": ranks, "limitRecruitMyRankInfoBean": own})
    for id, need, things in BOXES:
        if id not in event(game)["opened"] and score(game) >= need:
            event(game)["opened"].append(id)
            game.push("GC_Update_LimitRecruitGetScore", {"scoreId": id})
            game.push("GC_Sys_Reward", {"rewardList": game.give_all(things)})


@activities.left(EVENT)
def send_prize(game, activity):
    """Once the guests have left."""
    place = standings(game)[1]["rank"]
    for first, last, things in PLACES:
        if first <= place <= last:
            mail.send(game, "function_guest_stars", "limit_recruit_mail", shown(things), place)
    return []


@rule
def CG_Activity_Pvp(game, request):
    """The hero leads some others against a team of the same strength."""
    if request.heroId not in STARS or request.type not in SHOWS:
        raise Refused()
    host = population.strangers(1)[0]
    team = [computed({"key": 9, "heroId": request.heroId, "lv": SHOW_LEVEL})] + line_ups.made_up(host, PARTNERS, SHOW_LEVEL)
    others = line_ups.made_up(host + 1, PARTNERS + 1, SHOW_LEVEL)
    fought = replays.recorded(game, game.new_key(), Player(game, team=team), who(game, host, team=others))
    yield from replays.shown(fought, SHOWS[request.type])
