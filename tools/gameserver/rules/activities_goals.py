"""Events that reward what the player does anyway."""
from kit import *
from rules.activities import (BOXES, OPEN, READY, TAKEN, claim, claims, detail, edition, for_all, is_ready, left, left_ready, listed,
                              measure, of_purchase, of_type, running, shows, since_it_began)
from rules.activities_packs import CHOICE, choice_prize_waits
from rules.battle_passes import PASSES
from rules.charge import purchase
from rules.recruit import WELCOMES
from rules.role import role

LEVELS, RECRUITS, LOGINS, AUDITIONS, PATRONS, POWER_RACE = 5, 18, 24, 492, 2, 437  # types of activities
NEWCOMERS, NEW_HEROES, CAMPS, SPINS, UNDERSTUDIES = 444, 458, 445, 481, 439
ROUNDS = {SPINS: ("spins", "spinRounds"), AUDITIONS: ("recruits", "recruitRounds")}  # the total that counts there, and the state's topic
FOR_ALL_OTHERS = "1"  # the jumpTo of the entry that shows what reaching all the others brings
ENTRY_DOTS = {LEVELS: 35, LOGINS: 36, RECRUITS: 46, NEWCOMERS: 105, UNDERSTUDIES: 47, CAMPS: 48}
LISTED_IN_CENTRE = 1  # an activityKind
CENTRE_DOT, NEW_HEROES_DOT, REACHED_DOT = 2, 61, 90


@measure("event_goal_level")
def level(game, activity):
    return role(game)["lv"]


@measure("event_goal_recruits")
def recruits(game, activity):
    return since_it_began(game, activity, "recruits")


@measure("event_goal_evenings")
def days_seen(game, activity):
    days = game.state("eventCounts").setdefault("days", [])
    if this_day() not in days:
        days.append(this_day())
    return sum(day_of(activity["startTime"]) <= day <= day_of(activity["endTime"] - 1) for day in days)


@measure("event_goal_spending")
def gems_spent(game, activity):
    return since_it_began(game, activity, "gems spent")


@measure("event_goal_understudies")
def understudies(game, activity):
    return since_it_began(game, activity, "understudies")


@measure(*ROUNDS)
def reached_in_round(game, activity):
    counted, topic = ROUNDS[activity["type"]]
    return since_it_began(game, activity, counted) - edition(game, topic, activity).get("counted", 0)


@shows(*ROUNDS)
def rounds(game, activity, fields):
    """The next round begins once all of one has been collected, with what was done beyond its last goal."""
    goals = [each for each in listed(fields) if "rewardState" in each]
    if fields["lunXunNum"] < fields["lunXunCount"] and all(goal["rewardState"] == TAKEN for goal in goals):
        state = edition(game, ROUNDS[activity["type"]][1], activity)
        state["counted"] = state.get("counted", 0) + max(int(goal["progress"].split("#")[1]) for goal in goals)
        fields["lunXunNum"] += 1
        for goal in goals:
            goal["rewardState"] = OPEN


@left(*ROUNDS)
def left_rounds(game, activity):
    """Also what further rounds would have brought."""
    count = detail(game, activity)["lunXunCount"]
    return [each for _ in range(count) for each in left_ready(game, activity)]


def note_camp(game, pool, id):
    activity = of_type(game, CAMPS)
    if activity:
        state, camp = edition(game, "campRecruits", activity), str(table("HeroTemplateVO")[id].campType)
        state[camp] = state.get(camp, 0) + 1


WELCOMES.append(note_camp)


@shows(CAMPS)
def camp_recruits(game, activity, fields):
    """A goal's progress is "text#camp#0#target#reached"."""
    recruited = edition(game, "campRecruits", activity)
    goals = [each for each in fields["activityItemBeanList"] if each["jumpTo"] != FOR_ALL_OTHERS]
    for goal in goals:
        text, camp, _, target, _ = goal["progress"].split("#")
        reached = min(recruited.get(camp, 0), int(target))
        goal["progress"] = f"{text}#{camp}#0#{target}#{reached}"
        goal["rewardState"] = goal["rewardState"] or int(reached == int(target))
    fields["globalRewardState"] = fields["globalRewardState"] or int(all(goal["rewardState"] for goal in goals))


@purchase
def note_purchase(game, product):
    days, day = game.state("eventCounts").setdefault("purchases", []), day_of(game.moment or now())
    with of_purchase(game, PATRONS) as activity:
        if activity and day not in days:
            days.append(day)


def note_newcomer(game, pool, id):
    activity = of_type(game, NEWCOMERS)
    for entry in detail(game, activity)["activityItemBeanList"] if activity else ():
        if entry["progress"] == str(id):
            entry["rewardState"] = entry["rewardState"] or READY


WELCOMES.append(note_newcomer)


@claims(NEWCOMERS)
def take_welcome_gift(game, activity, entry, count):
    """The last one brings what there is for all of them."""
    rewards, shown = claim(game, entry, count), detail(game, activity)
    is_last = all(each["rewardState"] == TAKEN for each in shown["activityItemBeanList"])
    return rewards + (game.give_all(for_all(activity, shown)) if is_last else [])


def number_of(day, activity, fields):
    """The first is 1. An event that begins at noon ends on one day more than it has; that still belongs to the last."""
    return min(day - day_of(activity["startTime"]) + 1, len(fields["activityItemBeanList"]))


@shows(PATRONS)
def patron_days(game, activity, fields):
    """Each day on which the player has bought something has its reward, and all of them together."""
    days = fields["activityItemBeanList"]
    bought = {number_of(day, activity, fields) for day in game.state("eventCounts").get("purchases", [])}
    fields["curDay"] = number_of(this_day(), activity, fields)
    for number, entry in enumerate(days, 1):
        reached = int(number in bought)
        entry["progress"] = f"event_goal_top_up#1#{reached}"
        entry["rewardState"] = entry["rewardState"] or reached
    fields["globalRewardState"] = fields["globalRewardState"] or int(all(entry["rewardState"] for entry in days))


@shows(BOXES)
def boxes_on_sale(game, activity, fields):
    """One more each day."""
    fields["curDay"] = number_of(this_day(), activity, fields)
    for entry in fields["activityItemBeanList"][:fields["curDay"]]:
        entry["rewardState"] = entry["rewardState"] or READY


for type, kind in ENTRY_DOTS.items():
    dot(kind)(lambda game, type=type: is_ready(game, type))
dot(NEW_HEROES_DOT)(lambda game: is_ready(game, NEW_HEROES))
dot(REACHED_DOT)(lambda game: {type: is_ready(game, type) for type in (AUDITIONS, POWER_RACE)})


@dot(CENTRE_DOT)
def something_can_be_claimed(game):
    """By the type of each activity that the centre lists. Passes and new heroes have doors of their own."""
    return {each["type"]: is_ready(game, each["type"]) for each in running(game).values()
            if each.get("activityKind") == LISTED_IN_CENTRE and each["type"] not in (*PASSES, NEW_HEROES)} | {
                CHOICE: choice_prize_waits(game)}
