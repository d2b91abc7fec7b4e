"""Rankings of the whole server, in which the player stands among the others, and the tasks that some of them set."""
import collections

from kit import *
from rules import arena_ranked, campaign, formation, heroes, heroes_wardrobe
from rules.functions import is_open
from rules.role import role
from rules.shared import rivals

NOT_YET, READY, TAKEN = 0, 1, 2  # a task
SHOWN = 5  # of those who have finished a task
FIRST_CAMP = 35
# Types of rankings. Where there are several, each is a tab of the same.
LEVELS, TOWER_STARS, EXPEDITION, CLIMBING_TOWER, TWIN_TOWERS, FURTHEST_STAGE = 2, 11, 33, 38, 43, 102
ARENAS = 12, 13, 14  # all stand for the one in which the player is
STAGE_STARS, POWER, HEROES = (17, 18, 19), (20, 21, 22, 32), (23, 24, 25)
EQUIPMENT, ORNAMENTS = (26, 27, 28), (29, 30, 31)
GRADE_POINTS = 10, 25, 60, 120, 240, 450  # for a piece of each grade
PURPLE, ORANGE = 3, 6  # grades
DOTS = {FIRST_CAMP: 38, FIRST_CAMP + 1: 39, FIRST_CAMP + 2: 40, CLIMBING_TOWER: 42, TWIN_TOWERS: 95}  # of those with tasks
FROM_FIRST_TO_BEST = 60 * DAY  # that the best of the others has taken for his way
TEAMS = {}  # the battle type of the player's team, by the type of a ranking that has one
TUTORIAL = 100001
FUNCTION, DOT = 18, 37


def camp_points(camp):
    """For a ranking by the strength of all heroes of a camp."""
    return lambda game: sum(hero["fightPower"] for hero in heroes.owned(game)
                            if table("HeroTemplateVO")[hero["heroId"]].campType == camp) // 10


def strongest(game):
    return max((hero["fightPower"] for hero in heroes.owned(game)), default=0)


def grades(game, type):
    """How many pieces of each grade the player has."""
    kinds = [heroes_wardrobe.Ornaments] if type in ORNAMENTS else [heroes_wardrobe.Pieces, heroes_wardrobe.BagEquipment]
    count = collections.Counter()
    for kind in (each(game) for each in kinds):
        for piece in kind.all():
            count[kind.row(piece).grade] += piece.get("count", 1)
    return count


def gear_points(type):
    return lambda game: sum(GRADE_POINTS[grade - 1] * count for grade, count in grades(game, type).items())


def of_players(worth):
    """Each of those who are ranked by what he really has."""
    return lambda game: {key: worth(game, key) for key in rivals.scores(game, "players", 1)}


levels = of_players(lambda game, key: rivals.rival(game, key)["lv"])
strongest_teams = of_players(lambda game, key: rivals.power(rivals.line_up(game, key)))
strongest_heroes = of_players(lambda game, key: rivals.best_hero(game, key)["fightPower"])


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


# By the types of the rankings: the answer, its entries, the field with their value, the best one or everybody's by key,
# the player's.
KINDS = {
    (TOWER_STARS,): ("GC_Show_Rank", "RankInfo", "star", 140, lambda game: game.state("infinite_tower").get("best", 0)),
    (LEVELS,): ("GC_Show_Rank", "RankInfo", "lv", levels, lambda game: role(game)["lv"]),
    ARENAS + POWER: ("GC_Show_Rank", "RankInfo", "fightPower", strongest_teams, lambda game: role(game)["fightpower"]),
    STAGE_STARS: ("GC_Show_Rank", "RankInfo", "star", 240, lambda game: sum(campaign.stars(game, id) for id in stages())),
    HEROES: ("GC_HeroShow_Rank", "HeroRankInfo", "heroFightPower", strongest_heroes, strongest),
    EQUIPMENT: ("GC_EquipOrnamentsShow_Rank", "EquipOrnamentsRankInfo", "score", 9000, gear_points(EQUIPMENT[0])),
    ORNAMENTS: ("GC_EquipOrnamentsShow_Rank", "EquipOrnamentsRankInfo", "score", 5400, gear_points(ORNAMENTS[0])),
    (EXPEDITION,): ("GC_ElisitcopyShow_Rank", "ElisitcopyRankInfo", "checkpointIdNum", 40,
                    lambda game: game.state("expedition").get("layer", 1) - 1),
    **{(FIRST_CAMP + camp - 1,): ("GC_HeroCampShow_Rank", "HeroCampRankInfo", "heroPoints", 5200 - 140 * camp, camp_points(camp))
       for camp in (1, 2, 3)},
    (CLIMBING_TOWER,): ("GC_TowerShow_Rank", "TowerRankInfo", "towerId", 40,
                        lambda game: game.state("climbing_tower").get("layer", 1) - 1),
    (TWIN_TOWERS,): ("GC_Show_Rank", "RankInfo", "star", 30, tower_levels),
    (FURTHEST_STAGE,): ("GC_Show_Rank", "RankInfo", "star", 0, stage),
}


def ranking(type, best, answer="GC_Show_Rank", record="RankInfo", field="star"):
    """function(game) returns the player's points in a ranking of this type. `best` is what the best of the
    others has, or a function(game) that returns the points of all by their keys."""
    def add(own):
        KINDS[type,] = answer, record, field, best, own
        return own
    return add


def kind(type):
    return next((kind for types, kind in KINDS.items() if type in types), KINDS[TOWER_STARS,])


def listed(game, type):
    """The entries of a ranking."""
    if type in ARENAS:
        return arena_ranked.ranking(game)
    _, record, field, best, own = kind(type)
    least = 0.2 if record == "HeroCampRankInfo" else 0.6  # nobody has the best heroes of all camps
    points = best(game) if callable(best) else rivals.scores(game, f"rank {type}", best or len(stages()), least=least)
    entries = rivals.ranking(game, record, points | {role(game)["roleKey"]: own(game)}, field)
    for entry in entries:
        entry["rankType"] = type
        if entry["roleKey"] == role(game)["roleKey"] and type in TEAMS:  # as strong as those who fight
            entry |= rivals.named(game, record, {"fightPower": rivals.power(formation.team(game, TEAMS[type]))})
        if record == "HeroCampRankInfo":
            entry["type"] = type
        if record == "HeroRankInfo":
            hero = max(heroes.owned(game), key=lambda hero: hero["fightPower"]) if entry["roleKey"] == role(game)["roleKey"] else \
                rivals.best_hero(game, entry["roleKey"])
            entry |= {"heroId": hero["heroId"], "heroLv": hero["lv"]}
        if record == "EquipOrnamentsRankInfo":
            owned = grades(game, type) if entry["roleKey"] == role(game)["roleKey"] else {ORANGE: entry[field] // 1000, PURPLE: entry[field] // 700}
            entry |= {"orange": owned.get(ORANGE, 0), "purple": owned.get(PURPLE, 0)}
        if type == FURTHEST_STAGE:
            entry[field] = stages()[entry[field] - 1]
    return entries


def own_entry(game, type):
    return next((entry for entry in listed(game, type) if entry["roleKey"] == role(game)["roleKey"]), None)


def reached(game, type, points, entries=None):
    """The keys of those who have so many points in a ranking with tasks, the first one first, and since when."""
    _, _, field, best, _ = kind(type)
    keys = [entry["roleKey"] for entry in entries or listed(game, type) if entry[field] >= points]
    since = game.state("rank_tasks").setdefault("since", {})
    for place, key in enumerate(keys):
        # The player was there a moment ago; the others have come a long way since.
        ago = 0 if key == role(game)["roleKey"] else (len(keys) - place) * HOUR + max(best - points, 0) * FROM_FIRST_TO_BEST // best
        since.setdefault(f"{type} {points} {key}", now() - ago)
    return {key: since[f"{type} {points} {key}"] for key in sorted(keys, key=lambda key: since[f"{type} {points} {key}"])}


def tasks(game, type):
    """Everybody may take a task's reward once somebody has reached it."""
    taken, entries = game.state("rank_tasks").get("taken", []), listed(game, type)
    for row in table("RankTaskRewardsTemplateVO").where(type=type):
        for key, moment in list(reached(game, type, row.minScore, entries).items())[:SHOWN]:
            yield rivals.shown(game, key, "RankTaskInfo", taskId=row.ID, finishTime=moment, status=TAKEN if row.ID in taken else READY)


def is_ready(game, type):
    """The best of the others has reached most tasks from the beginning, the player perhaps the rest."""
    if not is_open(game, FUNCTION):
        return False
    (_, _, _, best, own), taken = kind(type), game.state("rank_tasks").get("taken", [])
    return any(row.minScore <= max(best, own(game)) and row.ID not in taken for row in table("RankTaskRewardsTemplateVO").where(type=type))


dot(DOT)(lambda game: any(is_ready(game, type) for type in DOTS))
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
    entry, (_, _, field, _, own) = own_entry(game, request.rankType), kind(request.rankType)
    yield "GC_Self_Rank", {"rankType": request.rankType, "rank": entry["rank"] if entry else 0,
                           "rankValue": entry[field] if entry else own(game)}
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
