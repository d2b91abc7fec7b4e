"""The championship between servers: a qualifying ladder, a battle for scores, groups and a final. The player fights for a
place on the ladder himself; from then on the server fights with his team, and he cheers, bets and buys blessings."""
import random

from kit import *
from rules import formation
from rules.people import contests, line_ups, matches, who
from rules.role import role

SETTINGS = table("csaConstantTemplateVO").rows[0]
# The stages of the championship, as messages number them.
NONE, PREHEAT, QUALIFYING, QUALIFIED, SCORES, DRAW, GROUPS_SHOWN, GROUPS, FINAL_SHOWN, FINAL, OVER = -1, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10
MATCHES = {1: range(1, 17), 2: range(17, 25), 3: range(25, 29), 4: (29, 30), 5: (31, 32)}  # of each round
GROUP_ROUNDS, LAST_ROUND, THIRD_PLACE = 3, 5, 32  # the last one has the final and the match for the third place
LADDER_WON, TEAM = 64, "104"  # the status of a won qualifying fight; the team's battle type
FIELD, OFFERED, REACH = 32, 4, 12  # players of the groups; rivals on the ladder, and how far up they stand
MATCHING, WAITING, FIGHTING = 1, 2, 3  # the state of a fight for scores
GAINED, LOST, BEGUN_WITH = 30, 10, 100  # scores
PREPARING, UNDER_WAY = 1, 2  # the state of a round's fights
OPEN, RIGHT, WRONG = 0, 1, 2  # a bet
APPLAUSES, KEPT_BETS = 3, 60
CHEERS = 500  # of the crowd, at the end, for those whom it likes best
FAVOURITES = [301, 401, 501]  # rows of csaBuffTemplateVO: what the crowd's first three gain
FIRST_BLESSINGS = [100, 200]  # rows of csaBuyBuffTemplateVO: both kinds, before the player has bought any
LADDER_PRIZE, SCORES_PRIZE, PLACE_PRIZE = 1, 2, 3  # what a row of csbRewardTemplateVO is for
MORE_CHEERING, MORE_FOR_BETS, MORE_FOR_PLACES = 1, 2, 3  # the bonus of an edition
SCHEDULE = {}  # a stage of the clock: (the championship's stage, round, fight, its state)


def stages():
    """The stages of the clock with their lengths in minutes. There are several for most stages of the championship."""
    def between(first, last):
        return (SETTINGS[last] - SETTINGS[first]) / MINUTE

    def stage(name, minutes, status, round=0, fight=0, state=0):
        SCHEDULE[name] = status, round, fight, state
        return name, minutes

    yield stage("preheat", between("stage1", "stage2"), PREHEAT)
    yield stage("qualifying", between("stage2", "stage3"), QUALIFYING)
    yield stage("qualified", between("stage3", "stage4"), QUALIFIED)
    for fight in range(1, SETTINGS.pointMatchNum + 1):
        for name, share, state in ("matching", 1, MATCHING), ("waiting", 2, WAITING), ("scoring", 1, FIGHTING):
            yield stage(f"{name}_{fight}", between("stage4", "drawSynchroTime") / SETTINGS.pointMatchNum * share / 4, SCORES, 0, fight,
                        state)
    third = between("drawSynchroTime", "stage5") / 3
    yield stage("draw", third, DRAW, 1, 1, PREPARING)
    yield stage("team_1", 2 * third, GROUPS_SHOWN, 1, 1, PREPARING)
    for round in MATCHES:
        begin, end, next = (f"stage{3 + 2 * round + more}" for more in range(3))
        status = GROUPS if round <= GROUP_ROUNDS else FINAL
        for fight in range(1, matches.FIGHTS + 1):
            if fight > 1:
                yield stage(f"pause_{round}_{fight}", between(begin, end) / 5, status, round, fight, PREPARING)
            yield stage(f"fight_{round}_{fight}", between(begin, end) / 5, status, round, fight, UNDER_WAY)
        if round + 1 in MATCHES:
            yield stage(f"team_{round + 1}", between(end, next), FINAL_SHOWN if round == GROUP_ROUNDS else status, round + 1, 1, PREPARING)
    yield stage("over", between("stage14", "stage15"), OVER, LAST_ROUND, matches.FIGHTS)


season = Stages("world_all_star", **dict(stages()))


def begins(name):
    """function(game, stage) runs when this stage of the clock begins."""
    return lambda function: season.beginnings.setdefault(name, function)


def own_key(game):
    return role(game)["roleKey"]


def championship(game):
    """Its state once everything that has happened by now is in it, and the stage of the clock."""
    stage = season.now(game)
    return game.state("world_all_star"), stage


def strengthened(heroes, blessings):
    grown = {row.pro1: 1 + row.value1 / WHOLE for row in map(table("csaBuffTemplateVO").get, blessings) if row}
    return [hero | {"attack": int(hero["attack"] * grown.get(1, 1)), "hp": int(hero["hp"] * grown.get(3, 1))} for hero in heroes]


def team(game):
    """The player's, stronger by his blessings."""
    return strengthened(formation.team(game, TEAM)[:line_ups.LINE_UP], blessings(game))


@formation.set_while(TEAM)
def fights_are_on(game):
    """From the first fight of a round in the groups or the final until its last one is over."""
    if "order" not in game.state("world_all_star"):
        return False
    status, _, fight, progress = SCHEDULE[championship(game)[1].name]
    return status in (GROUPS, FINAL) and (fight > 1 or progress == UNDER_WAY)


def fighters(game, key):
    """Those who fight here for a player."""
    return team(game) if key == own_key(game) else strengthened(who(game, key).team, FIRST_BLESSINGS)


def first_hero(game, key):
    """Whose figure stands for the player."""
    return next(iter(fighters(game, key)), {"heroId": 0})


def blessings(game):
    return game.state("world_all_star").get("blessings", FIRST_BLESSINGS)


# Of all championships of a day only one pays: the first in which the player does what a prize is for.
FOUGHT, CHEERED = "fought", "cheered"


def begin_to_earn(game, how):
    """When he does it."""
    earning, cycle = game.state("world_all_star").setdefault("earning", {}), championship(game)[1].cycle
    day, paying = earning.get(how, (0, 0))
    if paying != cycle and day != this_day():
        earning[how] = [this_day(), cycle]


def may_earn(game, how, cycle):
    """Whether this edition pays, or would if he did it now."""
    day, paying = game.state("world_all_star").get("earning", {}).get(how, (0, cycle))
    return paying == cycle or day != this_day()


def earns(game, how, cycle):
    return game.state("world_all_star").get("earning", {}).get(how, (0, cycle))[1] == cycle


# Cheering.
def popularity(game, key):
    """The crowd cheers for others in each championship, from the qualifying until it is over."""
    stage = season.now(game)
    began = stage.start - offset(stage.name)
    cheered = contests.progress(key, began + offset("qualifying"), began + offset("over"), min(now(), stage.end))
    by_player = game.state("world_all_star").get("popularity", {}).get(str(key), 0)
    return int(random.Random(f"{stage.cycle} {key}").randrange(CHEERS) * cheered) + by_player


def favourites(game, players):
    """How much better the crowd's three favourites among these players fight."""
    best = sorted(players, key=lambda key: -popularity(game, key))
    return {key: table("csaBuffTemplateVO")[id].value1 for key, id in zip(best, FAVOURITES)}


def advantages(game, players):
    """How much better each of these players fights in a match: by the crowd, and all others by their blessings. The
    player's own are in his team."""
    crowd, blessing = favourites(game, players), table("csaBuffTemplateVO")[FIRST_BLESSINGS[0]].value1
    return {key: (WHOLE + crowd.get(key, 0)) * (WHOLE + blessing * (key != own_key(game))) // WHOLE - WHOLE for key in players}


def blessed(game, key):
    """A player's blessings, as messages write them."""
    return "_".join(map(str, blessings(game) if key == own_key(game) else FIRST_BLESSINGS))


def star(game, key):
    """A player with his team and his popularity."""
    return who(game, key, team=fighters(game, key)).shown("AllStarRoleInfo", popularity=popularity(game, key), buff=blessed(game, key))


def bonus(cycle):
    """Each edition has one of the three."""
    return cycle % 3 + 1


def offset(name):
    """When it begins within an edition, in milliseconds."""
    return sum(season.lengths[:season.names.index(name)])


def end_of(status):
    """When the championship's stage ends within an edition."""
    return max(offset(name) + season.lengths[season.names.index(name)] for name, (each, *_) in SCHEDULE.items() if each == status)
