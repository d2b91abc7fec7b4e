"""Races for places: of recruits and wishes, of levels and of strength. The prizes come by mail when a race ends."""
from kit import *
from rules import activities, formation, heroes, mail, rankings, recruit, wish_draws
from rules.activities import READY, TAKEN
from rules.functions import is_open
from rules.people import Player, contests, population, who
from rules.role import role

RECRUITS, RECRUITS_AGAIN, LEVELS, POWER, FESTIVAL = 473, 483, 436, 437, 452  # types of activities
FESTIVAL_DOT = 57
OF_RECRUITS, OF_CAMPS, OF_WISHES = "1", "2", "3"  # the param of a race of recruits, by what counts there
TOTALS = {OF_RECRUITS: "recruits", OF_CAMPS: "camp recruits", OF_WISHES: "wishes"}
POINTS = {RECRUITS: {OF_RECRUITS: "recruitGetPoints", OF_CAMPS: "recruitGetPoints2", OF_WISHES: "recruitGetPoints3"},
          RECRUITS_AGAIN: {OF_RECRUITS: "recruitGetPoints1New", OF_CAMPS: "recruitGetPoints2New", OF_WISHES: "recruitGetPoints3New"}}
RANKINGS = {event: ranking for ranking, event in rankings.RACES.items()}  # by which they go
TITLES = {RECRUITS: "function_recruiting_race", RECRUITS_AGAIN: "function_recruiting_race", LEVELS: "function_level_race",
          POWER: "function_power_race", FESTIVAL: "function_power_festival"}
FIRST_DAILY, ENTRY, STEPS = 1, 1, 100  # ids of entries
ENOUGH = 30000  # power, for the festival's gift and to see the others'
PLAYERS, ALL_TOWNS_PLAYERS = 20, 50  # with prizes at home, and of all servers
BEST, ALL_TOWNS_BEST = {"best": 800, "least": 60}, {"best": 4000, "places": 40}  # the others' points in the end
GIFT, SHARED_GIFT = [(Kind.NormalItem, 201, 1), (Kind.Silver, 1, 20000)], [(Kind.Diamond, 0, 100)]
# Prizes: from a place, to a place, and the rewards; by one's own power, and the rewards.
PLACES = [(1, 1, [(Kind.Diamond, 0, 1500), (Kind.NormalItem, 202, 5)]), (2, 3, [(Kind.Diamond, 0, 900), (Kind.NormalItem, 202, 3)]),
          (4, 10, [(Kind.Diamond, 0, 500), (Kind.NormalItem, 202, 1)]), (11, PLAYERS, [(Kind.Diamond, 0, 200), (Kind.NormalItem, 201, 3)])]
ALL_TOWNS_PLACES = [*PLACES[:-1], (11, ALL_TOWNS_PLAYERS, PLACES[-1][-1])]
OWN_POWER = [(20000, [(Kind.Silver, 1, 50000)]), (60000, [(Kind.NormalItem, 201, 5)]), (150000, [(Kind.NormalItem, 202, 3)]),
             (400000, [(Kind.Diamond, 0, 800)])]


def rewards(things):
    return [reward(*each) for each in things]


@activities.total("camp recruits")
def camp_recruits(game):
    return recruit.recruits(game, recruit.CAMP)


@activities.renewed(RECRUITS)
def choose_what_counts(game, activity):
    """Every other race is one of wishes on the stars, if the player can make them by then."""
    past = game.state("recruitingRaces")
    of_wishes = past.get("last") == OF_RECRUITS and is_open(game, wish_draws.FUNCTION)
    past["last"] = OF_WISHES if of_wishes else OF_RECRUITS
    activity.update(param=past["last"], activityName="recruitTips3" if of_wishes else "")


def for_each(activity):
    """The points of a recruit, or of a wish."""
    return constants()[POINTS[activity["type"]][activity.get("param", OF_RECRUITS)]]


def points(game, activity):
    """Of the player since the race has begun."""
    return activities.since_it_began(game, activity, TOTALS[activity.get("param", OF_RECRUITS)]) * for_each(activity)


def others(game, activity, keys, ends):
    race = contests.Contest(f"race {activity['type']}", activity["startTime"], activity["endTime"], unit=for_each(activity), **ends)
    return contests.have_done(game, race, keys)


def at_home(game, activity):
    return others(game, activity, population.at_home(game), BEST) | {role(game)["roleKey"]: points(game, activity)}


def standing(game, activity):
    return contests.standing(game, at_home(game, activity))


def all_towns(game, activity):
    """Of all who have enough points to be listed there; and what everybody has earned together."""
    everybody = at_home(game, activity) | others(game, activity, population.abroad(game), ALL_TOWNS_BEST)
    best = {key: score for key, score in everybody.items() if score >= constants()["recruitRankScore"]}
    return contests.standing(game, best, ALL_TOWNS_PLAYERS)._replace(total=sum(everybody.values()))


def entries(game, standing):
    return contests.ranking(game, "CrossRecruitRoleRankBean", standing.listed)


def own_entry(game, activity, standing):
    return Player(game).shown("CrossRecruitRoleRankBean", score=points(game, activity), rank=standing.place)


def daily(game, activity):
    taken = game.state(f"raceGift{activity['type']}", this_day).get("taken")
    return [{"activityItemId": FIRST_DAILY, "rewardState": TAKEN if taken else READY, "itemRewardList": rewards(GIFT)}]


def take_daily(game, type):
    activity = activities.required(game, type)
    if game.state(f"raceGift{type}", this_day).get("taken"):
        raise Refused()
    game.state(f"raceGift{type}", this_day)["taken"] = True
    return daily(game, activity), game.give_all(GIFT)


def prizes(places):
    return [{"startIndex": first, "endIndex": last, "rewardData": rewards(things)} for first, last, things in places]


def race(game, type):
    activity = activities.of_type(game, type)
    if not activity:
        return {}
    stand = standing(game, activity)
    return {"endTime": activity["endTime"], "rankRewardList": prizes(PLACES), "itemList": daily(game, activity),
            "recruitRankList": entries(game, stand), "myArenaRank": own_entry(game, activity, stand)}


for type, gift_dot in ((RECRUITS, 77), (RECRUITS_AGAIN, 83)):
    dot(gift_dot)(lambda game, type=type: bool(activities.of_type(game, type)) and not game.state(f"raceGift{type}", this_day).get("taken"))


@rule
def CG_Show_CrossRecruit_Info(game, request):
    """With the sum of all points, which the other page shows, too."""
    activity = activities.of_type(game, RECRUITS)
    yield "GC_Show_CrossRecruit_Info", race(game, RECRUITS) | {
        "num": all_towns(game, activity).total if activity else 0, "crossRankRewardList": prizes(ALL_TOWNS_PLACES),
        "crossScoreReward": {"rewardData": rewards(SHARED_GIFT)}}


@rule
def CG_Show_CrossRecruit_ServerRankInfo(game, request):
    activity = activities.of_type(game, RECRUITS)
    stand = all_towns(game, activity) if activity else None
    yield from CG_Show_CrossRecruit_Info(game, request)
    yield "GC_Show_CrossRecruit_ServerRankInfo", {"transactionId": request.transactionId} | (
        {"recruitRankList": entries(game, stand), "myArenaRank": own_entry(game, activity, stand)} if activity else {})


@rule
def CG_CrossRecruit_Day_Award(game, request):
    items, given = take_daily(game, RECRUITS)
    yield "GC_CrossRecruit_Day_Award", {"itemList": items}
    yield "GC_Sys_Reward", {"rewardList": given}


@rule
def CG_Show_CrossRecruit_Info_New(game, request):
    yield "GC_Show_CrossRecruit_Info_New", race(game, RECRUITS_AGAIN)


@rule
def CG_CrossRecruit_Day_Award_New(game, request):
    items, given = take_daily(game, RECRUITS_AGAIN)
    yield "GC_CrossRecruit_Day_Award_New", {"itemList": items}
    yield "GC_Sys_Reward", {"rewardList": given}


def places():
    return [{"activityItemId": 10 + first, "progress": f"{first}#{last}", "itemRewardList": rewards(things)}
            for first, last, things in PLACES]


def best_power(game, activity):
    """What was reached once stays reached, though the line-up is another one by now."""
    state = activities.edition(game, f"race{activity['type']}", activity)
    state["power"] = max(state.get("power", 0), formation.power(game))
    return state["power"]


def step(game, activity, id, need, things):
    taken = activities.edition(game, f"race{activity['type']}", activity).setdefault("taken", [])
    state = TAKEN if id in taken else READY if best_power(game, activity) >= need else 0
    return {"activityItemId": id, "rewardState": state, "itemRewardList": rewards(things)}


@activities.shows(LEVELS, POWER)
def server_race(game, activity, fields):
    steps = OWN_POWER if activity["type"] == POWER else []
    fields["activityItemBeanList"] = places() + [
        step(game, activity, STEPS + place, need, things) | {"progress": f"{need}:{best_power(game, activity)}"}
        for place, (need, things) in enumerate(steps)]


def festival_standing(game, activity):
    return contests.standing(game, rankings.strongest_teams(game, FESTIVAL) | {role(game)["roleKey"]: best_power(game, activity)})


@activities.shows(FESTIVAL)
def festival(game, activity, fields):
    stand, power = festival_standing(game, activity), best_power(game, activity)
    fields |= {"endTime": activity["endTime"] - now(), "fightPowerCondition": ENOUGH, "rankActivityItemList": places(),
               "rankList": contests.ranking(game, "ThunderGodRank", stand.listed, "fightPower"),
               "myRank": Player(game).shown("ThunderGodRank", rankIndex=stand.place, fightPower=power),
               "reachStandardActivityItem": step(game, activity, ENTRY, ENOUGH, GIFT) | {"progress": f"{ENOUGH}#{power}"}}


@dot(FESTIVAL_DOT)
def strong_enough(game):
    activity = activities.of_type(game, FESTIVAL)
    return bool(activity) and step(game, activity, ENTRY, ENOUGH, GIFT)["rewardState"] == READY


@activities.claims(POWER, FESTIVAL)
def take_step(game, activity, entry, count):
    if entry.get("rewardState") != READY:
        raise Refused()
    activities.edition(game, f"race{activity['type']}", activity)["taken"].append(entry["activityItemId"])
    return game.give_all(entry["itemRewardList"])


@after("CG_Loading_Role")
def note_rules(game, name):
    """Since when the power of statues and pets counts, and since when the places of levels and strength are those of the player's arena.
    Races that had begun before go on as they were. Who is new has met no others."""
    if "GC_HeroDetailedList_Show" in game.player.login:
        rules = game.state("helpers_count")
        rules.setdefault("arenas", now() if "since" in rules else 0)
        rules.setdefault("since", 0)


def place_alone(game, type):
    """The player's by the power of the heroes alone, which counted before that of statues and pets did."""
    own = sum(heroes.power_alone(game, hero) for hero in formation.team(game))
    return 1 + sum(who(game, key).power_alone > own for key in rankings.racers(game, type))


def own_place(game, activity):
    type = activity["type"]
    if type in POINTS:
        return standing(game, activity).place
    place = festival_standing(game, activity).place if type == FESTIVAL else rankings.place(game, RANKINGS[type])
    if place and type != LEVELS and activity["startTime"] < game.state("helpers_count").get("since", 0):
        return min(place, place_alone(game, type))
    return place


def send_all_towns_prizes(game, activity):
    """For the player's place among all players, and for what all of them have earned together."""
    rules, stand = constants(), all_towns(game, activity)
    won = next((things for first, last, things in ALL_TOWNS_PLACES if first <= stand.place <= last), None)
    if won:
        mail.send(game, activities.title_of(activity), "Race_MailAllTowns", rewards(won), stand.place)
    times = min(stand.total, rules["recruitMaximum"]) // rules["recruitAllRewards"]
    if times:
        shared = [reward(kind, id, count * times) for kind, id, count in SHARED_GIFT]
        mail.send(game, activities.title_of(activity), "Race_MailShared", shared)


@activities.left(*TITLES)
def send_prizes(game, activity):
    place = own_place(game, activity)
    won = next((things for first, last, things in PLACES if first <= place <= last), None)
    if won:
        mail.send(game, activities.title_of(activity), "Race_Mail", rewards(won), place)
    if activity["type"] == RECRUITS:
        send_all_towns_prizes(game, activity)
    return activities.left_ready(game, activity)


activities.TITLES.update(TITLES)
