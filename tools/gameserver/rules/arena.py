"""The season arena: points are won from rivals of the player's own strength, whose fights against the player count too."""
import random

from kit import *
from rules import arena_ranked, formation, mail, rankings
from rules.functions import is_open, was_open
from rules.people import contests, line_ups, opponents, replays, who
from rules.role import privileges, role

WON = 56  # the status of a won fight
RIVALS, BEST, STEP = 30, 1700, 30  # in a season's ranking: how many, the first one's points at its end, and from place to place
EAGERNESS = 0.5  # of the others, who gain the most in a season's first days
NEAR = 9  # of them are offered in turn, three at a time
RANKING = 34
FUNCTION, DOT, REWARD_DOT = 188, 45, 220
DEFENCE = "102"  # the battle type of the team that others meet
NOT_YET, READY, TAKEN = 0, 1, 2  # a reward for points

season = Stages("arena", fighting=7 * 24 * 60 - 60, resting=60)


def settings():
    return table("ArenaSeasonTimeTemplateVO").rows[0]


@season.begins
def fighting(game, stage):
    """All begin with the same points. What the others aim at makes the ranking harder towards its top."""
    with game.at(stage.start):
        near = opponents.near(game, RIVALS, at_home=True)
        first, others = settings().initialSeasonPoints, contests.order(game, f"arena {stage.cycle}", near)
    game.state("arena").update(points=first, top=0, taken=[], rivals={str(key): first for key in others},
                               gains={str(key): BEST - STEP * place - first for key, place in others.items()})
    if stage.cycle == 1:  # otherwise those fights were the last season's
        for hours in 20, 2:
            be_challenged(game, (now() // HOUR - hours) * HOUR)


@season.begins
def resting(game, stage):
    """The season's prize comes with that of its last day. Like this, what nobody has collected is sent to those who have fought."""
    post_days(game, day_of(stage.end))
    post_prize(game, "ArenaSeasonRewardTemplateVO", "ArenaNew_Mail_Season")
    ready = [task["taskId"] for task in tasks(game) if task["receieveState"] == READY]
    game.state("arena")["taken"] += ready
    if game.state("arena").get("fought"):
        mail.send_left(game, "function_arena", [each for id in ready for each in table("ArenaTaskTemplateVO")[id].rewards])
        game.state("arena").update(fought=False, placedUntil=stage.end)


rankings.TEAMS[RANKING] = DEFENCE


@rankings.has_place(RANKING)
def has_place(game, moment=None):
    """Whoever hasn't fought in this season has none: all begin with the same points. What is settled late asks about the season
    of its moment."""
    season.now(game)
    arena = game.state("arena")
    return bool(arena.get("fought")) or (now() if moment is None else moment) < arena.get("placedUntil", 0)


def fought_until(game):
    """When the fights of this season end, or have ended."""
    stage = season.now(game)
    return stage.end if stage.name == "fighting" else stage.start


def scores(game, moment=None):
    """The others' points: those that fights with the player have moved, and what they gain by themselves."""
    arena, end = game.state("arena"), fought_until(game)
    gains = {key: gain * contests.progress(int(key), end - season.lengths[0], end, moment) ** EAGERNESS
             for key, gain in arena.get("gains", {}).items()}
    return {int(key): max(points + int(gains.get(key, 0)), 0) for key, points in arena["rivals"].items()}


@rankings.ranking(RANKING, scores, "GC_ArenanewShow_Rank", "ArenanewRankInfo", "point")
def points(game):
    season.now(game)
    return game.state("arena")["points"]


def place(game, moment=None):
    """The player's, or 0."""
    return 1 + sum(others > points(game) for others in scores(game, moment).values()) if has_place(game) else 0


def best_place(game, moment=None):
    """The best one so far, which is noted. A season's first day only tells it: whoever fights then soon stands high."""
    arena, own = game.state("arena"), place(game, moment)
    best = arena.get("best", RIVALS + 1)
    if not own or (now() if moment is None else moment) < fought_until(game) - season.lengths[0] + DAY:
        return best if best <= RIVALS else own
    arena["best"] = min(best, own)
    return arena["best"]


def post_prize(game, name, title, moment=None):
    """What the player's place gives, if it was fought for."""
    if not game.state("arena").get("fought"):
        return
    own = place(game, moment)
    row = next(row for row in table(name).rows if row.seasonRankMinLevel <= own <= row.seasonRankMaxLevel)
    mail.send(game, title, title + "Place", [reward(*each) for each in row.rewards], str(own))


def post_days(game, day):
    """What was earned by holding a place until this day begins."""
    since = game.state("arena").get("day", day)
    for ended in mail.owed(game, since, day):
        best_place(game, day_begins(since + ended + 1))
        post_prize(game, "ArenaDailyRewardTemplateVO", "ArenaNew_Mail_Daily", day_begins(since + ended + 1))


def today(game):
    """The state of the day, with its number of fights. With each new one come the prizes until then and another player's challenge,
    unless the season's places are paid already."""
    day, arena = game.state("arena_day", this_day), game.state("arena")
    if "fights" not in day:
        day["fights"] = 0
        if arena.get("day"):
            post_days(game, this_day())
            stage, moment = season.now(game), day_begins(this_day()) - HOUR
            if stage.name == "fighting" and moment >= stage.start:
                be_challenged(game, moment)
        arena["day"] = this_day()
    return day


@after("CG_Sys_GetTime")
def post_what_is_due(game, name):
    """Prizes don't wait for the next visit."""
    if "arena" in game.state("schedules"):
        season.now(game)
        today(game)
    if "order" in game.state("ranked_arena"):
        arena_ranked.arena(game)


def free_fights(game):
    return privileges(game).arenaFreeCount


@dot(DOT)
def a_free_fight_is_left(game):
    is_resting = "arena" in game.state("schedules") and season.now(game).name != "fighting"
    return is_open(game, FUNCTION) and not is_resting and game.state("arena_day", this_day).get("fights", 0) < free_fights(game)


def at_stake(game, key, won=True):
    """A stronger rival brings more, and takes less."""
    lead = (scores(game)[key] - points(game)) // 25
    return min(max(20 + lead, 5), 40) if won else min(max(10 - lead // 2, 2), 20)


def settle(game, key, won, stake):
    """Moves points between the player and a rival, and returns what the result and the report tell of it."""
    arena = game.state("arena")
    before, theirs = arena["points"], scores(game)[key]
    change = stake if won else -min(stake, before)
    arena["top"] = max(arena.get("top", 0), before)
    arena["points"] = before + change
    arena["rivals"][str(key)] -= min(change, theirs)
    best_place(game)
    return {"isMe": 1, "myName": role(game)["name"], "myBefoPoint": before, "myAfterPoint": before + change,
            "otherBefoPoint": theirs, "otherAfterPoint": max(theirs - change, 0)} | who(game, key).shown("ArenanewBattleInfo", "other")


def be_challenged(game, moment):
    """Somebody has met the defence team then, if the player had one. It ends the same whenever he looks."""
    if not was_open(game, FUNCTION, moment):
        return
    keys = [int(key) for key in game.state("arena")["rivals"]]
    met = {who(game, report["rival"]).face for report in replays.reports(game, WON)}
    others = [key for key in keys if who(game, key).face not in met]
    key = random.Random(f"arena {moment}").choice(others or keys)
    report = replays.challenge(game, role(game)["roleKey"], WON, others=formation.team(game, DEFENCE), by=key, moment=moment)
    won = not report["won"]
    report.update(rival=key, own=won, info=settle(game, key, won, 10 if won else 5) | {"isMe": 0})


def shown(game, key):
    """With the place that the ranking shows, also where several have the same points."""
    everybody = scores(game) | ({role(game)["roleKey"]: points(game)} if has_place(game) else {})
    places = list(contests.standing(game, everybody, len(everybody)).listed)
    person = who(game, key)
    return person.shown("ArenanewRankInfo", point=scores(game)[key], winPoint=at_stake(game, key),
                        rank=places.index(key) + 1 if key in places else len(everybody), otherMaster=person.shown("MineralMaster"))


def tasks(game):
    """Lost points take nothing back that was reached in the season."""
    top = max(points(game), game.state("arena").get("top", 0))
    for row in table("ArenaTaskTemplateVO").rows:
        state = TAKEN if row.ID in game.state("arena")["taken"] else READY if top > row.taskLevel else NOT_YET
        yield {"taskId": row.ID, "receieveState": state}


@dot(REWARD_DOT)
def a_reward_waits(game):
    return is_open(game, FUNCTION) and "points" in game.state("arena") and any(task["receieveState"] == READY for task in tasks(game))


def standing(game):
    """The answer that shows where the player stands in the season."""
    stage, day = season.now(game), today(game)
    start, end = (stage.start, stage.end) if stage.name == "fighting" else (stage.end, stage.end + season.lengths[0])
    return "GC_Show_Arenanew", {
        "startTime": start, "endTime": end, "point": points(game), "rank": place(game), "fightTimes": day["fights"],
        "historyMaxRank": best_place(game),
        "fightPower": line_ups.power(formation.team(game, DEFENCE)),
        "arenanewTaskBeanList": list(tasks(game))}


@rule
def CG_Show_Arenanew(game, request):
    """The old arena's list has no request of its own: the client asks for it with this one."""
    yield standing(game)
    yield arena_ranked.shown(game)


def matches(game):
    """The season's rivals who are a match for the player. Once he has outgrown too many of them, others join the season just
    below him."""
    found, joined = opponents.who_match(game, scores(game)), game.state("arena")["rivals"]
    if len(found) < NEAR:
        others = [key for key in opponents.of_own_server(game) if str(key) not in joined]
        new = opponents.who_match(game, opponents.of_strength(game, others, NEAR - len(found), least=opponents.BEATABLE))
        joined.update((str(key), max(points(game) - place, 0)) for place, key in enumerate(new, 1))
        found += new
    return found if len(found) >= NEAR else opponents.of_strength(game, scores(game), NEAR, least=opponents.BEATABLE)


@rule
def CG_Update_Arenanew(game, request):
    """Of those with the same points, as all have when a season begins, the weaker ones come first."""
    own, batch = points(game), game.state("arena").get("batch", 0)
    game.state("arena")["batch"] = batch + 1
    strength = {key: who(game, key).power for key in matches(game)}
    theirs = scores(game)  # with those who have joined
    near = sorted(sorted(strength, key=lambda key: (abs(theirs[key] - own), strength[key]))[:NEAR],
                  key=lambda key: (-theirs[key], -strength[key]))
    faces, thirds = {key: who(game, key).face for key in near}, [near[first:first + 3] for first in (0, 3, 6)]
    for _ in range(batch % 3 + 1):  # of each third somebody else every time, and no two who look alike if there are others
        offered = []
        for third in thirds:
            seen = [faces[key] for key in offered]
            offered.append(next((key for key in third if faces[key] not in seen), third[0]))
            third.remove(offered[-1])
    high, normal, low = (shown(game, key) for key in offered)
    yield "GC_Update_Arenanew", {"arenanewRankInfoHighList": [high], "arenanewRankInfoNormalList": [normal],
                                 "arenanewRankInfoLowList": [low]}


@rule
def CG_Challenge_Arenanew(game, request):
    """A revenge names the report in place of the rival."""
    if season.now(game).name != "fighting":
        raise Refused()
    key = request.enemyId
    if request.type == 1:
        avenged = next((report for report in replays.reports(game, WON) if report["id"] == key and not is_settled(report)), None)
        if not avenged or now() < avenged_from(avenged):
            raise Refused()
        key, avenged["avenged"] = avenged["rival"], 1
    team = formation.sent(game, request.heroKeys)
    if key not in scores(game) or not team:
        raise Refused()
    day = today(game)
    if day["fights"] >= free_fights(game):
        game.pay(settings().costItemType, settings().costItemId, settings().costItemNum)
    day["fights"] += 1
    game.state("arena")["fought"] = True
    report = replays.challenge(game, key, WON, team)
    report.update(rival=key, own=report["won"], info=settle(game, key, report["won"], at_stake(game, key, report["won"])))
    yield "GC_Challenge_Arenanew", {"arenanewRankInfoLowList": report["info"]}
    yield from replays.outcome(game, report, [card(game)] if report["won"] else [])


def card(game):
    """What the card brings that is drawn after a won fight."""
    row = next(row for row in table("ArenaCardRewardTemplateVO").rows if row.scoreLevelMin <= points(game) <= row.scoreLevelMax)
    kind, id, least, most, _ = random.choices(row.cards, [weight for *_, weight in row.cards])[0]
    return game.give(kind, id, random.randint(least, most))


def avenged_from(report):
    """When revenge for a fight is possible."""
    return report["time"] + settings().arenaRevengeCoolDown * 1000


def is_settled(report):
    """The player has won, or has taken revenge."""
    return report["own"] or report.get("avenged", 0)


@rule
def CG_ReportAll_Arenanew(game, request):
    yield "GC_ReportAll_Arenanew", {"arenanewReportInfoList": [
        {"videoId": report["id"], "status": int(report["own"]), "isRevenge": int(is_settled(report)), "revengeCD": avenged_from(report),
         "createTime": report["time"],
         "arenanewBattleInfo": report["info"], "arenanewRankInfo": shown(game, report["rival"])}
        for report in replays.reports(game, WON) if report["rival"] in scores(game)]}


@rule
def CG_PointReward_Arenanew(game, request):
    if not is_open(game, FUNCTION) or {"taskId": request.index, "receieveState": READY} not in tasks(game):
        raise Refused()
    game.state("arena")["taken"].append(request.index)
    yield "GC_PointReward_Arenanew", {"arenanewTaskBeanList": list(tasks(game))}
    yield "GC_Sys_Reward", {"rewardList": game.give_all(table("ArenaTaskTemplateVO")[request.index].rewards)}


@rule
def CG_BuyChallange_Arenanew(game, request):
    if request.num < 1:
        raise Refused()
    game.pay(Kind.Diamond, 0, settings().unitPrice * request.num)
    game.give(settings().costItemType, settings().costItemId, request.num)
    yield "GC_BuyChallange_Arenanew"
