"""The Summit War: each day of the week opens a level, whose waves are fought with lent heroes for the best score."""
import itertools
import random

from kit import *
from rules import campaign, mail
from rules.people import contests, population, who
from rules.role import role

OPEN, SHUT = 1, 0  # a level or a wave
LEVELS = (2101, 2102, 2103, 2104, 2105, 2106, 2107)  # the bosses, by day, who come in its last act
ACTS, FIRST_WAVE = 3, 2020101  # of each level, and the first one's
MODES = 3  # the levels have one of so many in turn
HEART, STEP = 12, 1000  # points for a heart that is left, and for a won wave
BEST, PLAYERS = 21_000, 120  # the leader's total, and how many fight for places
SHOWN = 50
LEADERS, HEARTS = 3, (4, 16)  # of the week's best players also lead the waves; what the others have left after each


def best(game):
    """The player's best points this week, by score_key. Each week begins anew, once the last one has paid. A fight that began in
    it still counts."""
    state = game.state("war_highest")
    if state.get("week") != this_week() and not campaign.goes_on(state.get("fight", {})):
        if total := sum(state.get("scores", {}).values()):
            with game.at(week_begins(state["week"] + 1)):
                pay_place(game, ranked(game, total).place)
        state.update(week=this_week(), scores={})
    return state["scores"]


@after("CG_Sys_GetTime")
def week_ends(game, name):
    if "week" in game.state("war_highest"):
        best(game)


def per_wave(key):
    """The points of one of the others."""
    return STEP + HEART * random.Random(key).randrange(*HEARTS)


def won_waves(game):
    """How many the others have won, and will have at the end of the week that the state holds, the best first. They win an equal
    part on each day."""
    first = game.state("war_highest").get("week", this_week()) * 7 + 1
    today = min(this_day(), first + len(LEVELS) - 1)
    contest = contests.Contest("summit war", day_begins(first), day_begins(first + len(LEVELS)), BEST, PLAYERS, crowd=PLAYERS)
    for key, score in contests.have_done(game, contest, population.at_home(game), contest.end).items():
        passed = today - first + contests.progress(key, day_begins(today), day_begins(today + 1))
        yield key, int(score * passed) // len(LEVELS) // per_wave(key), score // per_wave(key)


def scores(game):
    return {key: won * per_wave(key) for key, won, _ in won_waves(game)}


def ranked(game, total):
    return contests.standing(game, scores(game) | {role(game)["roleKey"]: total}, SHOWN)


def pay_place(game, rank):
    mail.send_prize(game, "function_summit_war", "WarHighest_Mail", table("WarhighestRewardTemplateVO").rows, rank, "rankUp", "rankDown")


def score(game, key):
    return best(game).get(key, 0)


def waves(level):
    return range(FIRST_WAVE + ACTS * (level - 1), FIRST_WAVE + ACTS * level)


def score_key(level, wave):
    """Under which a score is kept."""
    return f"{level}/{wave}"


def level_score(game, level):
    return sum(score(game, score_key(level, wave)) for wave in waves(level))


def weekday():
    return weekday_of(this_day())


def standing(game):
    total = sum(level_score(game, level) for level in range(1, len(LEVELS) + 1))
    return {"rank": ranked(game, total).place, "totleScore": total}


def wave_beans(game, level):
    reached, best_players = OPEN, list(itertools.islice(won_waves(game), LEADERS))
    for index, wave in enumerate(waves(level), 1):
        row, points = table("BattleNormalSetVO")[wave], score(game, score_key(level, wave))
        # Whoever has the better score of the player and a rival, who comes to all waves in their order, leads the wave.
        key, won, most = best_players[(level + index) % LEADERS]
        was_there = won * ACTS * len(LEVELS) >= most * (ACTS * (level - 1) + index)
        leader = max((per_wave(key), who(game, key).name) if was_there else (0, ""),
                     (points, role(game)["name"] if points else ""))
        yield {"waveId": wave, "waveIndex": index, "gameMode": 0, "mapId": row.mapID, "score": points,
               "bestRoleName": leader[1], "bestScore": leader[0], "isOpen": reached}
        reached = OPEN if points else SHUT


@rule
def CG_WarHighest_Enter(game, request):
    game.state("war_highest").pop("fight", None)  # whoever is here has left it
    yield "GC_WarHighest_Enter", standing(game) | {"warhighestList": [
        {"levelId": day, "levelScore": level_score(game, day), "gameMode": (day - 1) % MODES + 1, "heroId": day,
         "bossId": boss, "isOpen": OPEN if day <= weekday() else SHUT} for day, boss in enumerate(LEVELS, 1)]}


@rule
def CG_WarHighest_Rank(game, request):
    stand = ranked(game, standing(game)["totleScore"])
    yield "GC_WarHighest_Rank", {"rank": stand.place, "warhighestRank": contests.ranking(game, "WarhighestRankBean", stand.listed)}


@rule
def CG_WarHighest_Wave(game, request):
    posts = game.state("war_highest").setdefault("posts", {}).get(str(request.levelId), [])
    yield "GC_WarHighest_Wave", {"levelId": request.levelId, "heroXYInfoList": posts,
                                 "warhighestWaveList": list(wave_beans(game, request.levelId))}


@rule
def CG_WarHighest_Hero_In(game, request):
    game.state("war_highest").setdefault("posts", {})[str(request.levelId)] = request.heroXYInfoList
    yield "GC_WarHighest_Hero_In"


@rule
def CG_WarHighest_Start(game, request):
    open_waves = [wave["waveId"] for wave in wave_beans(game, request.levelId) if wave["isOpen"]]
    if request.levelId > weekday() or request.waveId not in open_waves:
        raise Refused()
    campaign.begin_fight(game, "war_highest")
    game.state("war_highest")["fight"] = {"level": request.levelId, "wave": request.waveId, "begun": now(), "week": this_week()}
    yield "GC_WarHighest_Start", {"levelId": request.levelId, "waveId": request.waveId}


@campaign.reports_of("war_highest")
def end_wave(game, request):
    state, scores = game.state("war_highest"), best(game)
    fight = state.pop("fight", {})
    if fight.get("wave") != request.warReportInfo["waveId"]:
        raise Refused()
    level, wave = fight["level"], fight["wave"]
    points = STEP + HEART * request.ep if request.ep > 0 else 0
    if state["week"] == fight["week"]:
        scores[score_key(level, wave)] = max(points, scores.get(score_key(level, wave), 0))
    yield "GC_War_Report", {"waveId": wave}
    yield "GC_War_End", {"win": int(points > 0), "waveId": wave, "star": 3,
                         "RewardsList": [{"rewardDataList": [reward(Kind.WarHighestJiFen, 0, points)]}] if points else []}
    yield "GC_WarHighest_Update", standing(game) | {"levelId": level, "levelScore": level_score(game, level)}
    yield "GC_WarHighest_Wave_Update", {"levelId": level, "warhighestWave": list(wave_beans(game, level))}
