"""Rankings, in which the player stands among the others of his arena or his server, and the tasks that some of them set."""
import collections

from kit import *
from rules import arena_ranked, campaign, formation, heroes, heroes_wardrobe
from rules.functions import is_open
from rules.people import Player, contests, opponents, outfits, population, who
from rules.people.contests import Thing
from rules.role import role

NOT_YET, READY, TAKEN = 0, 1, 2  # a task
SHOWN = 5  # of those who have finished a task
FIRST_CAMP = 35
# Types of rankings. Where there are several, each is a tab of the same.
LEVELS, TOWER_STARS, OF_STRENGTH, EXPEDITION, CLIMBING_TOWER, TWIN_TOWERS, FURTHEST_STAGE = 2, 11, 32, 33, 38, 43, 102
ARENAS = 12, 13, 14  # all stand for the one in which the player is
STAGE_STARS, POWER, HEROES = (17, 18, 19), (20, 21, 22), (23, 24, 25)
EQUIPMENT, ORNAMENTS = (26, 27, 28), (29, 30, 31)
GRADE_POINTS = 10, 25, 60, 120, 240, 450  # for a piece of each grade
PURPLE, ORANGE = 3, 6  # grades
DOTS = {FIRST_CAMP: 38, FIRST_CAMP + 1: 39, FIRST_CAMP + 2: 40, EXPEDITION: 41, CLIMBING_TOWER: 42, TWIN_TOWERS: 95}  # of those with tasks
FROM_FIRST_TO_BEST = 60 * DAY  # that the best of the others had taken for his way when the player met them
# What others have, by the first type of a ranking.
THINGS = {TOWER_STARS: Thing(140, 144, crowd=49), EXPEDITION: Thing(40, 100), CLIMBING_TOWER: Thing(50, 60, 120, 0.8),
          TWIN_TOWERS: Thing(30, 30), STAGE_STARS[0]: Thing(90, 90, 80), EQUIPMENT[0]: Thing(9000, 12000, 120, 0.3),
          ORNAMENTS[0]: Thing(5400, 7200, 120, 0.05)}
RACES = {LEVELS: 436, OF_STRENGTH: 437}  # the events whose places go by these rankings
CAMP_BEST = 8000  # points that the best of each camp has at least: no dot waits for the strength of a whole server
TEAMS = {}  # the battle type of the player's team, by the type of a ranking that has one
PLACED = {}  # the functions of has_place()
TUTORIAL = 100001
FUNCTION, DOT = 18, 37
ELSEWHERE = {EXPEDITION: 172}  # the functions in which those are that the city's rankings don't show


def camp_points(camp):
    """For a ranking by the strength of all heroes of a camp."""
    return lambda game: sum(hero["fightPower"] for hero in heroes.owned(game)
                            if table("HeroTemplateVO")[hero["heroId"]].campType == camp) // 10


def strongest(game):
    return max((hero["fightPower"] for hero in heroes.owned(game)), default=0)


def grades(game, type):
    """How many pieces of each grade the player has, or are in an outfit."""
    kinds = [heroes_wardrobe.Ornaments] if type in ORNAMENTS else [heroes_wardrobe.Pieces, heroes_wardrobe.BagEquipment]
    count = collections.Counter()
    for kind in (each(game) for each in kinds):
        for piece in kind.all():
            count[kind.row(piece).grade] += piece.get("count", 1)
    return count


def gear_points(type):
    return lambda game: sum(GRADE_POINTS[grade - 1] * count for grade, count in grades(game, type).items())


def in_arena(worth):
    """What each of the player's arena is worth."""
    return lambda game: {key: worth(game, key) for key in arena_ranked.company(game)}


def collected(type, players):
    """What each of these has of a Thing."""
    return lambda game, moment=None: contests.have(game, f"ranking {type}", THINGS[type], players(game), moment)


def racers(game, type):
    """With whom the player runs for the places of an event. One that was under way before these were the players of his arena goes
    on with the others."""
    race = next((each for each in game.state("activities").values() if each["type"] == type), None)
    if not race or race["startTime"] >= game.state("helpers_count").get("arenas", 0):
        return arena_ranked.company(game)
    known = population.neighbours(game)
    return [*known, *opponents.faces_apart(game, population.strangers(), [each["headIcon"] for each in known.values()])][:contests.SHOWN]


def team_power(game, key):
    return who(game, key).power


def levels(game):
    return {key: who(game, key).level for key in racers(game, RACES[LEVELS])}


def strongest_teams(game, race=RACES[OF_STRENGTH]):
    return {key: team_power(game, key) for key in racers(game, race)}


def strongest_of_camp(camp):
    """Only whoever opens the ranking waits for the line-ups of a whole server."""
    def points(game, key):
        return sum(hero["fightPower"] for hero in who(game, key).team
                   if table("HeroTemplateVO")[hero["heroId"]].campType == camp) // 10
    return lambda game: {key: points(game, key) for key in population.at_home(game)}


def stages_won(game):
    """The others have all three stars of each but the last one."""
    stars = contests.have(game, f"ranking {STAGE_STARS[0]}", THINGS[STAGE_STARS[0]], population.at_home(game))
    return {key: max((count + 2) // 3, 1) for key, count in stars.items()}


def stages():
    """The fights of the campaign in their order."""
    return sorted(row.waveID for row in campaign.waves().rows if row.waveID != TUTORIAL and campaign.is_normal(row))


def stage(game):
    """How many stages the player has reached."""
    return sum(wave <= campaign.war(game)["maxWave"] for wave in stages())


def tower_levels(game):
    """How many levels of the twin towers the player has passed."""
    climb = game.state("twin_towers")
    return climb.get("level", 1) - 1 + climb.get("cleared", 0)


# By the types of the rankings: the answer, its entries, the field with their value, the others' values by key, the player's.
KINDS = {
    (TOWER_STARS,): ("GC_Show_Rank", "RankInfo", "star", collected(TOWER_STARS, population.at_home),
                     lambda game: game.state("infinite_tower").get("best", 0)),
    (LEVELS,): ("GC_Show_Rank", "RankInfo", "lv", levels, lambda game: role(game)["lv"]),
    (OF_STRENGTH,): ("GC_Show_Rank", "RankInfo", "fightPower", strongest_teams, lambda game: role(game)["fightpower"]),
    ARENAS + POWER: ("GC_Show_Rank", "RankInfo", "fightPower", in_arena(team_power), lambda game: role(game)["fightpower"]),
    STAGE_STARS: ("GC_Show_Rank", "RankInfo", "star", collected(STAGE_STARS[0], arena_ranked.company),
                  lambda game: sum(campaign.stars(game, id) for id in stages())),
    HEROES: ("GC_HeroShow_Rank", "HeroRankInfo", "heroFightPower", in_arena(lambda game, key: who(game, key).best_hero["fightPower"]),
             strongest),
    EQUIPMENT: ("GC_EquipOrnamentsShow_Rank", "EquipOrnamentsRankInfo", "score", collected(EQUIPMENT[0], arena_ranked.company),
                gear_points(EQUIPMENT[0])),
    ORNAMENTS: ("GC_EquipOrnamentsShow_Rank", "EquipOrnamentsRankInfo", "score", collected(ORNAMENTS[0], arena_ranked.company),
                gear_points(ORNAMENTS[0])),
    (EXPEDITION,): ("GC_ElisitcopyShow_Rank", "ElisitcopyRankInfo", "checkpointIdNum", collected(EXPEDITION, population.at_home),
                    lambda game: game.state("expedition").get("layer", 1) - 1),
    **{(FIRST_CAMP + camp - 1,): ("GC_HeroCampShow_Rank", "HeroCampRankInfo", "heroPoints", strongest_of_camp(camp), camp_points(camp))
       for camp in (1, 2, 3)},
    (CLIMBING_TOWER,): ("GC_TowerShow_Rank", "TowerRankInfo", "towerId", collected(CLIMBING_TOWER, population.at_home),
                        lambda game: game.state("climbing_tower").get("layer", 1) - 1),
    (TWIN_TOWERS,): ("GC_Show_Rank", "RankInfo", "star", collected(TWIN_TOWERS, population.at_home), tower_levels),
    (FURTHEST_STAGE,): ("GC_Show_Rank", "RankInfo", "star", stages_won, stage),
}


def ranking(type, others, answer="GC_Show_Rank", record="RankInfo", field="star"):
    """function(game) returns the player's points in a ranking of this type, others(game) those of all others by their keys."""
    def add(own):
        KINDS[type,] = answer, record, field, others, own
        return own
    return add


def has_place(type):
    """function(game) says whether the player stands in a ranking of this type, where his points alone don't tell it."""
    return lambda function: PLACED.setdefault(type, function)


def kind(type):
    return next((kind for types, kind in KINDS.items() if type in types), KINDS[TOWER_STARS,])


def standing(game, type, *moment):
    """Who stands in a ranking, and the player's place there; in one of collected things also as it was at a moment."""
    *_, others, own = kind(type)
    is_placed = type not in PLACED or PLACED[type](game)
    return contests.standing(game, others(game, *moment) | {role(game)["roleKey"]: own(game) if is_placed else 0})


def listed(game, type):
    """The entries of a ranking."""
    if type in ARENAS:
        return arena_ranked.ranking(game)
    _, record, field, *_ = kind(type)
    entries = contests.ranking(game, record, standing(game, type).listed, field)
    for entry in entries:
        entry["rankType"] = type
        if entry["roleKey"] == role(game)["roleKey"] and type in TEAMS:  # as strong as those who fight
            entry |= Player(game, team=formation.team(game, TEAMS[type])).shown(record)
        if record == "HeroCampRankInfo":
            entry["type"] = type
        if record == "HeroRankInfo":
            hero = max(heroes.owned(game), key=lambda hero: hero["fightPower"]) if entry["roleKey"] == role(game)["roleKey"] else \
                who(game, entry["roleKey"]).best_hero
            entry |= {"heroId": hero["heroId"], "heroLv": hero["lv"]}
        if record == "EquipOrnamentsRankInfo":
            owners = [game] if entry["roleKey"] == role(game)["roleKey"] else map(outfits.of, who(game, entry["roleKey"]).team)
            owned = sum((grades(owner, type) for owner in owners), collections.Counter())  # others are seen in these
            entry |= {"orange": owned[ORANGE], "purple": owned[PURPLE]}
        if type == FURTHEST_STAGE:
            entry[field] = stages()[entry[field] - 1]
    return entries


def place(game, type):
    """The player's among all, or 0."""
    return arena_ranked.own_place(game) if type in ARENAS else standing(game, type).place


def reached(game, type, points, entries=None):
    """The keys of those who have so many points in a ranking with tasks, the first one first, and since when."""
    field = kind(type)[2]
    scores = {entry["roleKey"]: entry[field] for entry in entries or listed(game, type) if entry[field] >= points}
    keys, best = list(scores), max(scores.values(), default=1)
    later = contests.had(game, f"ranking {type}", THINGS[type], set(keys) - {role(game)["roleKey"]}, points) if type in THINGS else {}
    since = game.state("rank_tasks").setdefault("since", {})
    for place, key in enumerate(keys):
        # The player was there a moment ago; those who already were when he met them had come a long way since.
        ago = 0 if key == role(game)["roleKey"] else (len(keys) - place) * HOUR + (best - points) * FROM_FIRST_TO_BEST // best
        since.setdefault(f"{type} {points} {key}", later.get(key, now() - ago))
    return {key: since[f"{type} {points} {key}"] for key in sorted(keys, key=lambda key: since[f"{type} {points} {key}"])}


def tasks(game, type):
    """Everybody may take a task's reward once somebody has reached it."""
    taken, entries = game.state("rank_tasks").get("taken", []), listed(game, type)
    for row in table("RankTaskRewardsTemplateVO").where(type=type):
        for key, moment in list(reached(game, type, row.minScore, entries).items())[:SHOWN]:
            yield who(game, key).shown("RankTaskInfo", taskId=row.ID, finishTime=moment, status=TAKEN if row.ID in taken else READY)


def is_ready(game, type):
    """The best of the others has reached most tasks from the beginning, the player perhaps the rest."""
    if not is_open(game, ELSEWHERE.get(type, FUNCTION)):
        return False
    (*_, others, own), taken = kind(type), game.state("rank_tasks").get("taken", [])
    waiting = [row.minScore for row in table("RankTaskRewardsTemplateVO").where(type=type) if row.ID not in taken]
    return bool(waiting) and min(waiting) <= max(own(game), max(others(game).values()) if type in THINGS else CAMP_BEST)


dot(DOT)(lambda game: any(is_ready(game, type) for type in DOTS.keys() - ELSEWHERE.keys()))
for type, kind_of_dot in DOTS.items():
    dot(kind_of_dot)(lambda game, type=type: is_ready(game, type))


def tasks_shown(game, type):
    return "GC_Rank_Task_Show", {"rankType": type, "rankTaskInfo": list(tasks(game, type))}


@rule
def CG_Show_Rank(game, request):
    answer = kind(request.rankType)[0]
    entries = next(field.name for field in game.lists.layout(game.lists.answers[answer]) if field.is_list)
    yield answer, {"rankType": request.rankType, entries: listed(game, request.rankType)}


@rule
def CG_Self_Rank(game, request):
    value = kind(request.rankType)[-1](game)
    yield "GC_Self_Rank", {"rankType": request.rankType, "rank": place(game, request.rankType),
                           "rankValue": stages()[value - 1] if request.rankType == FURTHEST_STAGE else value}
    if table("RankTaskRewardsTemplateVO").where(type=request.rankType):
        yield tasks_shown(game, request.rankType)


@rule
def CG_Rank_Info_Show(game, request):
    yield "GC_Rank_Info_Show", {"heroCampRankInfo": [listed(game, FIRST_CAMP + camp)[0] for camp in range(3)],
                                "elisitcopyRankInfo": listed(game, EXPEDITION)[0], "towerRankInfo": listed(game, CLIMBING_TOWER)[0],
                                "teamClimbRankInfo": listed(game, TWIN_TOWERS)[0]}


@rule
def CG_Rank_Task_Receive(game, request):
    row, taken = table("RankTaskRewardsTemplateVO").get(request.taskId), game.state("rank_tasks").setdefault("taken", [])
    if not row or row.ID in taken or not reached(game, row.type, row.minScore):
        raise Refused()
    taken.append(row.ID)
    yield "GC_Sys_Reward", {"rewardList": game.give_all(row.rewards)}
    yield tasks_shown(game, row.type)
