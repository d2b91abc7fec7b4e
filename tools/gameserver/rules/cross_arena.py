"""The world arena: seasons of matches between players of all servers. In a match three teams fight in turn, and two wins decide it.
The points of a player give him his dan, a rank with a name."""
import random
from itertools import groupby

from clock import until_day
from fights import shown_skin
from kit import *
from rules import activities, formation, heroes, mail, pets
from rules.functions import is_open, was_open
from rules.people import Player, contests, line_ups, population, records, replays, who
from rules.role import role

REPORT, OTHERS = "world arena", "world arena of others"  # the marks of its reports
FUNCTION, ACTIVITY, REWARD_NOTICE, DOT = 232, 471, 49, 76
ATTACK, DEFENCE = (114, 115, 116), (111, 112, 113)  # battle types
GROUNDS, ENOUGH = 3, 2  # fights of a match, and wins that decide it
RIVALS = 40  # in a ranking
# The points of the first ones at the end of a season. The best stand out, so that nobody passes them by patience alone.
ENDS = (2900, 2750, 2620, 2500, 2390, 2290, 2200, 2120, 2090, 2060, 2040, 2020, 2000, 1980, 1940, 1880, 1810, 1740, 1670, 1600)
NEAR, FITTING = 40, 12  # players by their points, and the middle ones of them by their power, who are met
HONOURED, SEASONS = 3, 3  # in the hall of fame: how many of each season, and the last how many
FIRST_POINTS, WIN, LOSS, DEFENDED = 100, 40, -35, 10  # points
LEAD = 20  # points above a rival, for which a win brings one less
DAILY, OF_DANS = 0, 1  # kinds of rewards
ALL_SERVERS = 1  # a kind of ranking; the other is that of the player's own
FOUND_BEFORE = 3 * HOUR  # the player's look at the season
FIGHTS, WINS, DAN = 1, 2, 3  # what a task counts
NOT_YET, READY, TAKEN = 0, 1, 2  # the state of a reward
PREPARATION, FIGHTS_LAST = 3, 2  # ids of settings: how long the two parts of a season last


def setting(id):
    return int(table("CrossArenaConsTemplateVO")[id].value)


season = Stages("cross_arena", preparing=setting(PREPARATION) // MINUTE, fighting=setting(FIGHTS_LAST) // MINUTE)


def known(game):
    """A new player comes into a season that has just begun to be fought."""
    game.state("schedules").setdefault("cross_arena", {"start": now() - setting(PREPARATION) - MINUTE})
    season.now(game)
    return game.state("cross_arena")


def is_fought(game):
    known(game)
    return season.now(game).name == "fighting"


def cycle_start(game):
    known(game)
    stage = season.now(game)
    return stage.start if stage.name == "preparing" else stage.start - setting(PREPARATION)


def announced(game):
    """The season's start. The client lets nobody into one that outlasts the activity, nor into the next one if he stays signed in."""
    start, activity = cycle_start(game), activities.required(game, ACTIVITY)
    activity["endTime"] = max(activity["endTime"], start + 2 * sum(season.lengths))
    return str(start)


activities.PARAMS[ACTIVITY] = announced


@season.begins
def preparing(game, stage):
    """Everybody begins the new season a little lower: by the best points of the last one, so that nobody gains by losing them
    at its end. Who has fought is rewarded at the next visit, or by mail once another season has passed."""
    state = game.state("cross_arena")
    if "taken" not in state:
        return
    mail_prize(game, state)
    ended = ranked(game, state, points_at(game, state, stage.start, stage.start))
    state["honoured"] = [best(ended), *honours(game, state, stage.start - sum(season.lengths))][:SEASONS]
    if state["fought"]:
        send_left(game, OF_DANS)
        rows = table("CrossArenaRankingTemplateVO").rows  # the last one also for who has no points left, and no place
        row = next((row for row in rows if row.rankingLower <= ended.place <= (row.rankingTop or ended.place)), rows[-1])
        state["news"] = {"before": state["points"], "rewards": [reward(*each) for each in row.rewards]}
    state["points"] = (max(state.get("top", 0), state["points"]) + FIRST_POINTS) // 2
    if stage.start > game.moment:  # nobody has seen the season after it, either
        mail_prize(game, state)


def mail_prize(game, state):
    """That of the season whose prize still waits."""
    if news := state.pop("news", None):
        mail.send(game, "function_world_arena", "CrossArena_LastSeasonText", news["rewards"])


@season.begins
def fighting(game, stage):
    """Only the dans above that in which the player begins are rewarded."""
    state = game.state("cross_arena")
    state.setdefault("points", FIRST_POINTS)
    reached = [row.id for row in table("CrossArenaTaskTemplateVO").where(missionType=DAN) if row.times <= dan(state["points"]).id]
    state.update({"fought": 0, "defended": 0, "taken": reached, "rivals": {}, "found": False, "top": 0, "untold": 0})


def points_at(game, state, moment, end):
    """Of the others in the season that ends then. They begin with half of the points with which they end."""
    length, kept = setting(FIGHTS_LAST), state.get("rivals")  # of a season that began before its players were those of all servers
    contest = contests.Contest("world arena", end - length, end, ends=ENDS)
    last = ({int(key): points for key, points in kept.items()} if kept else
            contests.have_done(game, contest, population.everybody(game), end))
    return {key: int(points * (1 + contests.progress(key, end - length, end, moment)) / 2) // 5 * 5 for key, points in last.items()}


def ranked(game, state, points):
    """Where the player stands among others. Whoever wasn't in a match has no place."""
    own = {role(game)["roleKey"]: state["points"]} if state.get("fought") or state.get("defended") else {}
    return contests.standing(game, points | own, RIVALS)


def others(game):
    """Their points, as they are now."""
    state, stage = known(game), season.now(game)
    scores = points_at(game, state, now(), stage.end if stage.name == "fighting" else stage.start)
    if not state.get("found") and was_fought(stage, FOUND_BEFORE) and was_open(game, FUNCTION, now() - FOUND_BEFORE):
        state["found"] = True
        be_found(game, opponents(game, scores)[0])
    return scores


def opponents(game, scores):
    """With whom one fights, the weakest first: those of other servers who have about as many points, and power that fits these."""
    abroad, own = [key for key in scores if not population.is_at_home(game, key)], known(game)["points"]
    near = sorted(abroad, key=lambda key: abs(scores[key] - own))[:NEAR]
    return sorted(near, key=lambda key: who(game, key).power)[(NEAR - FITTING) // 2:(NEAR + FITTING) // 2]


def was_fought(stage, ago):
    """Whether the season's fights had begun by then."""
    return stage.name == "fighting" and now() - ago >= stage.start


def be_found(game, key):
    """Somebody has met the teams that defend, or else the line-up in three parts."""
    team, state = formation.team(game), game.state("cross_arena")
    defence = own_teams(game, DEFENCE) if all(own_teams(game, DEFENCE)) else [team[place::GROUNDS] for place in range(GROUNDS)]
    if not all(defence):
        return
    grounds = fight_grounds(game, REPORT, defence, role(game)["roleKey"], by=key, attacked=True, points=state["points"])
    change = DEFENDED if sum(each["won"] for each in grounds) < ENOUGH else -min(DEFENDED, state["points"])
    move(state, change)
    state.update(defended=1, untold=change)
    for each in grounds:
        each.update(change=change, time=now() - FOUND_BEFORE)


def move(state, change):
    """A dan that was reached is rewarded, whatever is lost afterwards."""
    state["top"] = max(state.get("top", 0), state["points"])
    state["points"] += change


def dan(points):
    return next(row for row in table("CrossArenaCodeTemplateVO").rows if row.codeLower <= points <= row.codeTop)


@rule
def CG_Show_CrossArena(game, request):
    state, stage, own = known(game), season.now(game), role(game)["roleKey"]
    if stage.name != "fighting":
        raise Refused()
    state["seen"] = True
    record, scores = "CrossArenaRoleRankBean", others(game)
    if request.rankType != ALL_SERVERS:
        scores = {key: points for key, points in scores.items() if population.is_at_home(game, key)}
    places, section = ranked(game, state, scores), dan(state["points"]).id
    listed = places.listed | ({own: state["points"]} if places.place else {})
    entries = [entry | {"sectionId": dan(entry["point"]).id, "teamBattle": entry["battleValue"]}
               for entry in contests.ranking(game, record, listed, "point")]
    if places.place > RIVALS:
        entries[-1]["rank"] = places.place
    shown = Player(game).shown(record, point=state["points"], sectionId=section)
    news, moved = state.pop("news", None), state.pop("untold", 0)
    if news:
        yield "GC_Sys_Reward", {"type": REWARD_NOTICE, "rewardList": game.give_all(news["rewards"])}
        yield "GC_New_Season_Info", {"beforePoint": news["before"], "afterPoing": state["points"] - moved}
    yield "GC_Show_CrossArena", {
        "seasonCountdown": stage.end - now(), "fightCountdown": 0, "point": state["points"], "sectionId": section,
        "changePoint": moved, "arenaRankList": entries,  # a match's own end tells what it has changed
        "myArenaRank": shown | {"teamBattle": shown["battleValue"]}}


@rule
def CG_CrossArena_Battle(game, request):
    teams = {team["battleType"]: [key for key in team["heroKeys"] if key > 0] for team in request.crossArenaBattleList}
    keys = [key for team in teams.values() for key in team]
    if tuple(sorted(teams)) not in (ATTACK, DEFENCE) or len(set(keys)) < len(keys):
        raise Refused()
    if max(map(len, teams.values())) > dan(known(game)["points"]).heroNumber or not all(heroes.find(game, key) for key in keys):
        raise Refused()
    for team in request.crossArenaBattleList:
        game.state("formations")[str(team["battleType"])] = list(team["heroKeys"])
    yield "GC_CrossArena_Battle"


def own_teams(game, types):
    """In a lower dan fewer places of a team are open, and whoever stands on another one stays at home."""
    size = dan(known(game)["points"]).heroNumber
    return [[heroes.find(game, key) for at, key in sorted(formation.line_up(game, type).items()) if at <= size] for type in types]


def army(game, key, points, seed):
    """Somebody's three teams in the dan of these points. They are as strong as he shows, whomever they meet: of each further hero
    they have less, as the player's have."""
    person, size = who(game, key), dan(points).heroNumber
    whole = person.power * size ** 0.7 / 5
    for team in line_ups.several(seed, [size] * GROUNDS, person.level):
        team = line_ups.helped(team, person.level, pets.beside(team))
        share = whole / line_ups.power(team)
        yield [hero | {name: int(hero[name] * share) for name in ("hp", "attack", "armor", "magicResistance", "fightPower")}
               for hero in team]


def fight_grounds(game, mark, teams, rival, by=None, attacked=False, points=0):
    """Up to three fights, until one side has won two. The teams fight the rival, or are his if they are attacked."""
    grounds, group = [], game.new_key()
    for own, enemies in zip(teams, army(game, by if attacked else rival, points, group)):
        sides = (enemies, own) if attacked else (own, enemies)
        grounds.append(replays.challenge(game, rival, mark, *sides, by=by, group=group))
        wins = sum(each["won"] for each in grounds)
        if ENOUGH in (wins, len(grounds) - wins):
            return grounds


@rule
def CG_Matching_Fight(game, request):
    state, teams = known(game), own_teams(game, ATTACK)
    if season.now(game).name != "fighting" or not all(teams) or not all(own_teams(game, DEFENCE)):
        raise Refused()
    scores = others(game)
    rival = random.Random(game.new_key()).choice(opponents(game, scores))
    grounds = fight_grounds(game, REPORT, teams, rival, points=state["points"])
    won = sum(each["won"] for each in grounds) >= ENOUGH
    lead = max(state["points"] - scores[rival], 0)
    change = max(WIN - lead // LEAD, 1) if won else max(LOSS, -state["points"])
    move(state, change)
    state["fought"] += 1
    for each in grounds:
        each["change"] = change
    today = game.state("cross_arena_today", this_day)
    today["fights"], today["wins"] = today.get("fights", 0) + 1, today.get("wins", 0) + won
    yield "GC_Matching_Fight", {"changePoint": change, "sectionId": dan(state["points"]).id}
    for each in grounds:
        yield "GC_PVP_Battle", replays.replayed(game, each)


def side(game, key, prefix, team):
    """The fields of a report about one of the two players."""
    points = (others(game) | {role(game)["roleKey"]: known(game)["points"]}).get(key, FIRST_POINTS)
    return who(game, key).shown("CrossArenaRankReportBean", prefix) | {
        f"{prefix}Point": points, f"{prefix}SectionId": dan(points).id,
        f"{prefix}HeroBeanList": [records.of_hero(game, "OtherHeroBean", hero) for hero in team]}


@rule
def CG_Get_Report(game, request):
    mark, keys, stage = OTHERS if request.reportType else REPORT, [*contests.standing(game, others(game)).listed], season.now(game)
    if mark == OTHERS and not any(report["time"] >= stage.start for report in replays.reports(game, OTHERS)):
        for hours, (left, right) in enumerate(((0, 1), (5, 3), (8, 9)), 1):
            if not was_fought(stage, hours * HOUR):
                break
            teams = list(army(game, keys[left], ENDS[0], keys[left]))
            for each in fight_grounds(game, OTHERS, teams, keys[right], by=keys[left], points=ENDS[0]):
                each.update(change=WIN, time=now() - hours * HOUR)
    yield "GC_Get_Report", {"reportType": request.reportType, "rankPeportBeanList": [
        ground(game, report) for report in whole_matches(game, mark)]}


def whole_matches(game, mark):
    """Their grounds in order. Of the oldest match, some may be kept no more."""
    by_match = groupby(replays.reports(game, mark)[::-1], key=lambda report: report["group"])
    for _, grounds in by_match:
        grounds = list(grounds)
        won = sum(each["won"] for each in grounds)
        if ENOUGH in (won, len(grounds) - won):
            yield from grounds


def ground(game, report):
    """The player's own side comes first, also if he was attacked."""
    sides = ("right", "left") if report["right"] == role(game)["roleKey"] else ("left", "right")
    mine, theirs = (side(game, report[name], prefix, report["teams"][name]) for name, prefix in zip(sides, ("my", "enemy")))
    return mine | theirs | {"battleReportId": report["id"], "isWin": int(bool(report["won"]) == (sides[0] == "left")),
                            "lastBattleTime": now() - report["time"], "changePoint": report["change"], "groupId": report["group"]}


@rule
def CG_CrossArena_PlayReport(game, request):
    known_reports = replays.reports(game, REPORT) + replays.reports(game, OTHERS)
    report = next((each for each in known_reports if each["id"] == request.pvpReportId), None)
    if not report:
        raise Refused()
    yield "GC_CrossArena_PlayReport"
    yield "GC_PVP_Battle", replays.replayed(game, report)


@rule
def CG_Honor_Info(game, request):
    state, stage = known(game), season.now(game)
    ended = stage.start - (stage.name == "fighting") * setting(PREPARATION)
    yield "GC_Honor_Info", {"roleHonorBeanList": [
        honoured(game, key, points, page, rank) for page, best in enumerate(honours(game, state, ended), 1)
        for rank, (key, points) in enumerate(best, 1)]}


def honours(game, state, ended):
    """The best of the last seasons, the latest first, which has ended then. Before the player came, others fought."""
    kept = state.get("honoured", [])
    ends = [ended - number * sum(season.lengths) for number in range(len(kept), SEASONS)]
    return kept + [best(contests.standing(game, points_at(game, {}, end, end))) for end in ends]


def best(standing):
    return [[key, points] for key, points in standing.listed.items()][:HONOURED]


def honoured(game, key, points, page, rank):
    person = who(game, key)
    hero = person.best_hero
    return person.shown("CrossArenaRoleHonorBean", heroCode=hero["heroId"], skinId=shown_skin(hero), sort=page, rank=rank,
                        point=points, sectionId=dan(points).id, teamBattle=person.power)


def rewards(game, kind):
    state, today = known(game), game.state("cross_arena_today", this_day)
    for row in table("CrossArenaTaskTemplateVO").rows:
        if (row.missionType == DAN) != (kind == OF_DANS):
            continue
        progress = {FIGHTS: today.get("fights", 0), WINS: today.get("wins", 0),
                    DAN: dan(max(state["points"], state.get("top", 0))).id}[row.missionType]
        status = READY if progress >= row.times and (kind == DAILY or state["fought"]) else NOT_YET
        if row.id in taken(game, kind):
            status = TAKEN
        yield {"rewardId": row.id, "progress": min(progress, row.times), "status": status}


def taken(game, kind):
    kept = known(game) if kind == OF_DANS else game.state("cross_arena_today", this_day)
    return kept.setdefault("taken", [])


@closes("cross_arena_today", this_day)
def send_left(game, kind=DAILY):
    ready = [each["rewardId"] for each in rewards(game, kind) if each["status"] == READY]
    taken(game, kind).extend(ready)
    mail.send_left(game, "function_world_arena", [each for id in ready for each in table("CrossArenaTaskTemplateVO")[id].rewards])


@rule
def CG_Reward_Info(game, request):
    yield "GC_Reward_Info", {"rewardType": request.rewardType, "reseTime": until_day(this_day() + 1),
                             "rewardStatusBeanList": list(rewards(game, request.rewardType))}


@rule
def CG_Get_Reward(game, request):
    if not any((each["rewardId"], each["status"]) == (request.rewardId, READY) for each in rewards(game, request.rewardType)):
        raise Refused()
    taken(game, request.rewardType).append(request.rewardId)
    yield "GC_Sys_Reward", {"rewardList": game.give_all(table("CrossArenaTaskTemplateVO")[request.rewardId].rewards)}
    yield from CG_Reward_Info(game, request)


@dot(DOT)
def something_waits(game):
    """Rewards, also of the last season, and teams without heroes of those who have been there. Between two seasons, nobody can
    see to them."""
    if not is_open(game, FUNCTION) or not is_fought(game):
        return {1: False, 2: False, 3: False}
    state, ready = known(game), [any(each["status"] == READY for each in rewards(game, kind)) for kind in (DAILY, OF_DANS)]
    return {1: bool(state.get("seen")) and not all(own_teams(game, ATTACK + DEFENCE)), 2: ready[0], 3: ready[1] or "news" in state}
