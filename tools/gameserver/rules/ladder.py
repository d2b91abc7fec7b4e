"""The ladder: a week of matches against players of other servers. Points lift the player from one dan, a rank with a name, to the
next."""
import datetime

from fights import shown_skin
from kit import *
from rules import mail
from rules.functions import is_open
from rules.people import contests, opponents, outfits, population, records, replays, who
from rules.role import privileges, role

WON = 47  # the status of a won fight
TOP, STEP = 3200, 100  # in the week's ranking: the first one's points, and from place to place
A_DAY = 400  # that the first one gains; the others gain the less, the lower they stand
LIKE_EACH_OTHER, SHARES = 10, (90, 70, 50)  # so many rivals each have about so many percent of the player's power
MATCHES = 15  # a day
OFFERED = 3  # at once
MEDALS = 3  # for the best of the last week
OPEN, BEATEN = 1, 0  # the status of a rival
MEDAL_KIND, DAN_KIND = 1, 2  # rewards that are collected
RUNG_KIND, PLACE_KIND = 3, 4  # and those that the end of the week brings
PRIZES = (30, 5, 8_000), (60, 10, 16_000), (120, 25, 32_000)  # points, medals and gold for each of the rivals at once, the weakest first
LOST = 20  # points by a lost fight, which leaves the player in his dan
FUNCTION, DOT = 131, 24


def week(game):
    """Each week begins a little below the dan that was reached, and rewards those above that."""
    state = game.state("ladder")
    if state.get("week") != this_week():
        if "week" in state:
            with game.at(week_begins(state["week"] + 1)):
                post(game, "Ladder_MailWeek", [row for row in table("RankRewardTemplateVO").rows if is_due(state, row)], place(state))
        first = first_points(state)
        state.update(week=this_week(), best=best(game, state), is_new=1, fought=0, taken=begun_with(first),
                     liked=[], batch=0, beaten=[], offered=[],
                     rivals={str(key): TOP - STEP * place for place, key in enumerate(entrants(game))})
        move(game, state, first)
    return state


def move(game, state, points):
    """The player's purse counts them, too, for whoever taps their icon."""
    state["points"] = points
    game.change(Kind.LadderMatchScore, 0, points - game.fields("GC_Loading_Role", "roleResBean")["ladderscore"])


def entrants(game):
    """Players of other servers, the strongest first."""
    others, found = [key for key in population.of_all_servers() if not population.is_at_home(game, key)], []
    for share in SHARES:
        found += opponents.of_strength(game, [key for key in others if key not in found], LIKE_EACH_OTHER, share)
    return opponents.of_strength(game, found, len(found))


def scores(state):
    """The rivals' points by key, as they are now or were when the state's week ended."""
    begun = datetime.datetime.fromordinal(state["week"] * 7 + 1).timestamp() * 1000
    passed, count = min(max(now() - begun, 0), 7 * DAY), len(state["rivals"])
    return {key: points + int(A_DAY * (count - place) * passed / (count * DAY))
            for place, (key, points) in enumerate(state["rivals"].items())}


def begun_with(points):
    """The rewards of dans in which a week begins."""
    return [row.ladderRewardID for row in table("RankRewardTemplateVO").where(rewardType=DAN_KIND) if is_earned(row, 0, points)]


def is_due(state, row):
    """Whether the end of the week brings this reward: for the place, the dan, or because it was not collected."""
    if row.rewardType == DAN_KIND:
        return row.ladderRewardID not in state["taken"] and is_earned(row, 0, state["points"])
    rung, place_row = dan(state["points"]), next(
        (each for each in table("RankRewardTemplateVO").where(rewardType=PLACE_KIND) if place(state) <= each.rewardConditions), None)
    return bool(state.get("fought")) and (row is place_row or row.rewardType == RUNG_KIND and row.rewardConditions == rung)


def post(game, title, rows, *values):
    won = {}
    for kind, id, count in (each for row in rows for each in row.rewards):
        won[kind, id] = won.get((kind, id), 0) + count
    if won:
        mail.send(game, title, title + "Text", [reward(*thing, count) for thing, count in won.items()], *values)


def first_points(state):
    before = state.get("points", 900)
    return next(row.ladderReset for row in dans() if row.ladderIntegral <= before)


def best(game, state):
    """The first three of the last week."""
    last = this_week() - 1
    if state.get("week") != last or "rivals" not in state:
        return contests.keenest(game, f"ladder {last}", population.abroad(game), MEDALS)
    own = state["points"] if state.get("fought") else 0
    points = {int(key): each for key, each in scores(state).items()} | {role(game)["roleKey"]: own}
    return contests.in_order(game, points)[:MEDALS]


@at_login
def GC_LastWeek_Rank_Data(game):
    """Who wears a medal this week."""
    state = game.state("ladder")
    yield {"uid": state["best"] if state.get("week") == this_week() and "best" in state else best(game, state)}


def today(game):
    """What a day's wins have brought comes by mail if nobody collects it."""
    day = game.state("ladder_today")
    if day.get("period") != this_day():
        with game.at(day_begins(day.get("period", this_day()) + 1)):
            post(game, "Ladder_MailDay", [row for row in table("RankRewardTemplateVO").where(rewardType=MEDAL_KIND)
                                          if row.ladderRewardID not in day.get("taken", []) and is_earned(row, day.get("medals", 0), 0)])
        day.clear()
        day["period"] = this_day()
    day.update({"matches": MATCHES, "refreshes": 0, "medals": 0, "taken": []} | day)
    return day


@after("CG_Sys_GetTime")
def post_what_is_due(game, name):
    if "week" in game.state("ladder"):
        today(game)
        week(game)


def dans():
    return table("LadderDanTemplateVO").rows


def dan(points):
    return next(row.ladderID for row in dans() if row.ladderIntegral <= points)


def place(state):
    return 1 + sum(points > state["points"] for points in scores(state).values())


def offered(game, state):
    """A weak, a stronger and a strong rival: others with each batch, and nobody again while there are some like him whom the
    player hasn't beaten."""
    if not state["offered"]:
        everybody = list(state["rivals"])[::-1]
        for first in range(0, len(everybody), LIKE_EACH_OTHER):
            alike = everybody[first:first + LIKE_EACH_OTHER]
            if set(alike) <= set(state["beaten"]):
                state["beaten"] = [key for key in state["beaten"] if key not in alike]
            unbeaten = [key for key in alike if key not in state["beaten"]]
            turn = state["batch"] % len(unbeaten)
            faces = {who(game, int(key)).face for key in state["offered"]}
            state["offered"].append(min(unbeaten[turn:] + unbeaten[:turn], key=lambda key: who(game, int(key)).face in faces))
    points = scores(state)
    return [who(game, int(key)).shown("LadderMathRivalInfo", integral=points[key], status=BEATEN if key in state["beaten"] else OPEN,
                                      rewardList=[reward(*each) for each in prize(at)])
            for at, key in enumerate(state["offered"])]


def prize(at):
    """For beating this one of those who are offered."""
    points, medals, gold = PRIZES[at]
    return [(Kind.LadderMatchScore, 0, points), (Kind.LadderMatchMedal, 0, medals), (Kind.Silver, 0, gold)]


@rule
def CG_Show_Ladder_Match_Info(game, request):
    state, day = week(game), today(game)
    is_new, state["is_new"] = state["is_new"], 0
    yield "GC_Show_Ladder_Match_Info", {
        "integral": state["points"], "ranking": place(state), "surplusChallengeTime": day["matches"], "refTime": day["refreshes"],
        "surplusTime": until_rest(), "medalDay": day["medals"], "state": is_new,
        "medalTotal": role_medals(game), "worshipList": state["liked"], "rivalInfo": offered(game, state)}


def role_medals(game):
    return game.fields("GC_Loading_Role", "roleResBean")["medalTotal"]


@rule
def CG_Show_Ladder_HeroInfo(game, request):
    person = who(game, request.uid)
    heroes = [records.of_hero(game, "LadderHeroInfo", hero) | {
        "baseHp": hero["hp"], "baseAttack": hero["attack"], "baseArmor": hero["armor"], "baseMagicResistance": hero["magicResistance"],
        "finishFateIds": hero["finishFateIds"], "equipList": outfits.worn(game, hero),
        "skinList": [{"skinId": skin, "status": 1}] if (skin := shown_skin(hero)) else []}
        for hero in person.heroes]
    yield "GC_Show_Ladder_HeroInfo", {"uid": request.uid, "info": person.shown("LadderInfo", godBeast=person.pet, heroList=heroes)}


@rule
def CG_Refresh_Rival(game, request):
    state, day = week(game), today(game)
    if not day["matches"] or is_closed():
        raise Refused()
    paid = day["refreshes"] - privileges(game).ladderResetNub + 1
    if paid > 0:
        prices = table("LadderDanChangeTemplateVO").rows
        game.pay(Kind.Diamond, 0, prices[min(paid, len(prices)) - 1].cost)
    day["refreshes"] += 1
    state.update(batch=state["batch"] + 1, offered=[])
    yield "GC_Refresh_Rival", {"refTime": day["refreshes"], "rivalInfo": offered(game, state)}


@rule
def CG_Ladder_Challenge(game, request):
    state, day = week(game), today(game)
    shown = next((each for each in offered(game, state) if each["roleKey"] == request.uid and each["status"] == OPEN), None)
    if not shown or not day["matches"] or is_closed():
        raise Refused()
    day["matches"] -= 1
    state["fought"] = 1
    report, rewards, points = replays.challenge(game, request.uid, WON), [], state["points"]
    if report["won"]:
        rewards = game.give_all(shown["rewardList"])
        state["beaten"].append(str(request.uid))
        move(game, state, points + PRIZES[state["offered"].index(str(request.uid))][0])
        day["medals"] += 1
    else:
        move(game, state, max(points - LOST, table("LadderDanTemplateVO")[dan(points)].ladderIntegral))
    yield "GC_Ladder_Challenge", {"uid": request.uid, "serverID": request.serverID, "result": int(report["won"])}
    yield from replays.outcome(game, report, rewards)


@rule
def CG_Show_Ladder_Match_Rank(game, request):
    state = week(game)
    points = {int(key): each for key, each in scores(state).items()} | {role(game)["roleKey"]: state["points"]}
    entries = contests.ranking(game, "LadderMatchRank", points, "integral")
    for entry in entries:
        entry["kneelNum"] = 200 // entry["ranking"] + (entry["rolekey"] in state["liked"])
    yield "GC_Show_Ladder_Match_Rank", {"rank": place(state), "isWorship": state["liked"], "ladderMatchRankList": entries}


@rule
def CG_Kneel(game, request):
    state = week(game)
    shown = {each["rolekey"]: each for each in next(CG_Show_Ladder_Match_Rank(game, request))[1]["ladderMatchRankList"]}
    if request.uid in state["liked"] or request.uid not in shown:
        raise Refused()
    state["liked"].append(request.uid)
    yield "GC_Kneel", {"uid": request.uid, "keenlNum": shown[request.uid]["kneelNum"] + 1}


@rule
def CG_Ladder_Match_Show_Reward(game, request):
    yield "GC_Ladder_Match_Show_Reward", {"rewardInfos": week(game)["taken"] + today(game)["taken"]}


def taken(game, row):
    """Those for medals can be collected each day."""
    return (today if row.rewardType == MEDAL_KIND else week)(game)["taken"]


def is_earned(row, medals, points):
    if row.rewardType == MEDAL_KIND:
        return medals >= row.rewardConditions
    return row.rewardType == DAN_KIND and dan(points) <= row.rewardConditions


def is_closed():
    """It rests on Monday mornings, when the client lets nobody in."""
    moment = datetime.datetime.fromtimestamp(now() / 1000)
    return moment.weekday() == 0 and moment.hour < 12


def until_rest():
    """Milliseconds until the midnight before the next week's Monday."""
    monday = datetime.datetime.fromordinal((this_week() + 1) * 7 + 1)
    return max(int(monday.timestamp() * 1000) - now(), 0)


@dot(DOT)
def a_reward_waits(game):
    """Before the week's first visit, the player has the points with which that will let him begin."""
    state, day = game.state("ladder"), today(game)
    is_new = state.get("week") != this_week()
    points = first_points(state) if is_new else state["points"]
    claimed = begun_with(points) if is_new else state["taken"]
    return is_open(game, FUNCTION) and not is_closed() and any(
        is_earned(row, day["medals"], points) and row.ladderRewardID not in claimed + day["taken"]
        for row in table("RankRewardTemplateVO").rows)


@rule
def CG_Ladder_Match_Get_Reward(game, request):
    """The client shows what it has got by itself."""
    for row in [table("RankRewardTemplateVO").get(id) for id in request.id]:
        if not row or row.ladderRewardID in taken(game, row) or not is_earned(row, today(game)["medals"], week(game)["points"]):
            raise Refused()
        taken(game, row).append(row.ladderRewardID)
        game.give_all(row.rewards)
    yield "GC_Ladder_Match_Get_Reward", {"id": list(request.id)}
