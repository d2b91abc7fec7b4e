"""The older form of the championship of the player's server: a ladder of 40 players, and a league of the best 32. The client
still has its screens, and it runs beside the knockout of all_star.py."""
import random

from kit import *
from rules import all_star, formation
from rules.people import contests, matches, opponents, replays, who
from rules.role import Tries, role

WON = 1  # the status of a won challenge
LADDER, OFFERED, REACH = 40, 5, 9  # players on it, opponents at a time, and how far above the player they stand
NOT_YET, RUNNING, FINISHED = 1, 2, 3  # the state of the ladder
LEAGUE, LEAGUE_ROUNDS, LEAGUE_STEP = 32, 5, 3  # its players and rounds, and the step of the knockout with which it begins
ROUND = MINUTE  # how long one of the league lasts
MATCHING, WAITING, FIGHTING = 1, 2, 3  # the state of a round
BEGINS = {MATCHING: 0, WAITING: ROUND // 4, FIGHTING: ROUND // 2}  # within a round
LOUDEST = 4  # percent by which the crowd's applause strengthens somebody's attack, to which the player's own adds one
LADDER_PRIZES, LEAGUE_PRIZES = 1, 2  # kinds of rewards and of rankings
LISTED = 10  # of the ladder and the league in the honour roll
FORM = 0.85, 1  # by which somebody is stronger in one edition than in another
PERIODS = {1: 1, 3: 3, 9: 4}  # a step of the knockout, and which of the four parts runs from it on


def ladder(game):
    state = game.state("all_star_ladder")
    cycle = all_star.championship(game)[2].cycle
    if state.get("cycle") != cycle:
        state.update(cycle=cycle, order=entrants(game, cycle) + [role(game)["roleKey"]], batch=0, league=[], applauded=[],
                     left=all_star.SETTINGS.arenaFightingTimes, bought=0)
    return state


def entrants(game, cycle):
    """The others on the ladder of an edition, the best first. They are of the player's server."""
    strength = {key: who(game, key).power * random.Random(f"{cycle} {key}").uniform(*FORM)
                for key in opponents.near(game, LADDER - 1, at_home=True)}
    return sorted(strength, key=strength.get, reverse=True)


def has_fought(state):
    """On the ladder, without which no place is paid and nobody comes into the league."""
    return state.get("foughtIn") == state["cycle"] or state["left"] < all_star.SETTINGS.arenaFightingTimes + state["bought"]


def offered(game, state):
    own = state["order"].index(role(game)["roleKey"]) + 1
    chosen = opponents.on_ladder(game, state["order"], own, OFFERED, REACH, state["batch"])
    return [who(game, state["order"][at - 1]).card(rank=at) for at in chosen]


def shown(game):
    state, (_, step, stage) = ladder(game), all_star.championship(game)
    periods = {all_star.REST: NOT_YET, all_star.WARM_UP: RUNNING}
    return "GC_Show_AllStar", {
        "period": periods.get(step, FINISHED), "periodCountdown": stage.end - now(),
        "rank": state["order"].index(role(game)["roleKey"]) + 1,
        "leftBattleNum": state["left"], "buyNum": state["bought"], "arenaInfoList": offered(game, state)}


@rule
def CG_Show_AllStar(game, request):
    yield shown(game)


@rule
def CG_Update_AllStarList(game, request):
    state = ladder(game)
    state["batch"] += 1
    yield "GC_Update_AllStarList", {"arenaInfoList": offered(game, state)}


@rule
def CG_Challenge_AllStar(game, request):
    """Whoever beats a better-placed player takes his place."""
    state, step = ladder(game), all_star.championship(game)[1]
    order, own = state["order"], role(game)["roleKey"]
    if step != all_star.WARM_UP or state["left"] < 1 or not 1 <= request.rank <= len(order) or order[request.rank - 1] == own:
        raise Refused()
    fights(game, state).use()
    at = order.index(own)
    report = replays.challenge(game, order[request.rank - 1], WON)
    if report["won"] and request.rank - 1 < at:
        order[at], order[request.rank - 1] = order[request.rank - 1], own
    yield from replays.outcome(game, report)


def fights(game, state):
    return Tries(game, state, [row.price for row in table("AllStarBuyTemplateVO").rows], count="left")


@rule
def CG_AllStar_BuyBattle(game, request):
    state = ladder(game)
    if all_star.championship(game)[1] != all_star.WARM_UP:
        raise Refused()
    fights(game, state).buy()
    yield "GC_AllStar_BuyBattle", {"leftBattleNum": state["left"], "buyNum": state["bought"]}


def since_league(game):
    """How long ago the league of this edition has begun, in milliseconds."""
    _, step, stage = all_star.championship(game)
    return now() - stage.start + all_star.begins[step - 1] - all_star.begins[LEAGUE_STEP - 1]


def rounds_over(game):
    return min(max(since_league(game) // ROUND, 0), LEAGUE_ROUNDS)


def opponent(state, round, own):
    """Whom the player meets in it."""
    other = state["order"][round * 5]
    return state["order"][0] if other == own else other


def applause(state, key):
    """By how many percent it strengthens somebody's attack."""
    return random.Random(f"applause {state['cycle']} {key}").randint(0, LOUDEST) + (key in state["applauded"])


def league(game):
    """The player's fights in it, as far as its rounds are over. Who hasn't fought on the ladder has none."""
    state, own = ladder(game), role(game)["roleKey"]
    if not has_fought(state):
        return state
    for round in range(len(state["league"]) + 1, rounds_over(game) + 1):
        other = opponent(state, round, own)
        id, winner = matches.meet(game, own, other, formation.team(game, all_star.TEAM),
                                  {key: {"attack": applause(state, key) * WHOLE // 100} for key in (own, other)})
        state["league"].append({"id": id, "round": round, "other": other, "won": winner == own})
    return state


def wins(state, key, own, rounds=LEAGUE_ROUNDS):
    """Those of so many rounds. Those of all others are made up, but for the fight against the player."""
    if key == own:
        return sum(fight["won"] for fight in state["league"][:rounds])
    won = random.Random(f"{state['cycle']} {key}").choices((0, 1), k=LEAGUE_ROUNDS)
    for fight in state.get("league", []):
        if fight["other"] == key:
            won[fight["round"] - 1] = not fight["won"]
    return sum(won[:rounds])


def score(state, key, own, rounds=LEAGUE_ROUNDS):
    fights = len(state["league"][:rounds]) if key == own else rounds
    return 10 * fights + 20 * wins(state, key, own, rounds)


def standing(state, own, rounds=LEAGUE_ROUNDS):
    """The players of the league, the best score first. Of equal ones, whoever stood higher on the ladder. The player is among
    them if he has fought there: from further below, he takes the last one's place."""
    players = [key for key in state["order"] if key != own or has_fought(state)]
    if own in players[LEAGUE:]:
        players[LEAGUE - 1] = own
    return sorted(players[:LEAGUE], key=lambda key: -score(state, key, own, rounds))


def end_ladder(game, stage):
    state, own = game.state("all_star_ladder"), role(game)["roleKey"]
    if state.get("cycle") == stage.cycle:
        fights(game, state).pay_back("function_all_star_championship")
        note_end(game, LADDER_PRIZES, stage.cycle, [key for key in state["order"] if key != own or has_fought(state)])
        if has_fought(state):
            all_star.post_prize(game, stage, LADDER_PRIZES, state["order"].index(own) + 1, "AllStar_Mail_Ladder")


def end_league(game, stage):
    state, own = game.state("all_star_ladder"), role(game)["roleKey"]
    if state.get("cycle") == stage.cycle:
        places = standing(league(game), own)
        note_end(game, LEAGUE_PRIZES, stage.cycle, places)
        if own in places:
            all_star.post_prize(game, stage, LEAGUE_PRIZES, places.index(own) + 1, "AllStar_Mail_League")


def note_end(game, kind, cycle, order):
    """For the honour roll."""
    listed = {key: LISTED - place for place, key in enumerate(order[:LISTED])}
    return contests.close(game, f"championship {kind}", cycle, contests.Standing(listed, 0, 0))


def best_of(game, kind, cycle):
    """Of the ladder or the league of an edition. One that the player hasn't seen was fought by others."""
    ended = contests.endings(game, f"championship {kind}").get(cycle)
    if not ended:
        order = entrants(game, cycle)
        ended = note_end(game, kind, cycle, order if kind == LADDER_PRIZES else standing({"cycle": cycle, "order": order}, own=0))
    return [*ended.listed]


all_star.season.ends("step_2", end_ladder)
all_star.season.ends("step_8", end_league)


@rule
def CG_AllStar_War_Info(game, request):
    state, own, rounds = league(game), role(game)["roleKey"], rounds_over(game)
    yield "GC_AllStar_War_Info", {"worshipNum": len(state["applauded"]), "allStarWarInfoList": [
        who(game, key, team=all_star.fighters(game, key)).shown(
            "AllStarWarInfoBean", rank=place, score=score(state, key, own, rounds),
            winRate=str(wins(state, key, own, rounds) * 100 // max(rounds, 1)),
            attackAdd=str(applause(state, key)), worshipStatus=int(key in state["applauded"] or key == own))
        for place, key in enumerate(standing(state, own, rounds), 1)]}


@rule
def CG_AllStar_Worship(game, request):
    state = ladder(game)
    if request.targetUid in state["applauded"] or len(state["applauded"]) >= all_star.SETTINGS.inspireTimes:
        raise Refused()
    state["applauded"].append(request.targetUid)
    yield "GC_AllStar_Worship"


def under_way(game, state, own):
    """The round that is fought now."""
    rounds, since = rounds_over(game), since_league(game) % ROUND
    if rounds == LEAGUE_ROUNDS or since_league(game) < 0 or not has_fought(state):
        return {}
    period = max(each for each, begin in BEGINS.items() if begin <= since)
    shown = {"period": period, "countdown": BEGINS.get(period + 1, ROUND) - since}
    if period == MATCHING:
        return shown
    other = opponent(state, rounds + 1, own)
    return shown | who(game, other).shown("GC_AllStar_SelfWar") | {"targetScore": score(state, other, own, rounds)}


@rule
def CG_AllStar_SelfWar(game, request):
    state, own = league(game), role(game)["roleKey"]
    points = score(state, own, own)
    yield "GC_AllStar_SelfWar", under_way(game, state, own) | {"score": points, "riseScore": 20 * wins(state, own, own), "warLogList": [
        who(game, own, team=all_star.fighters(game, own)).shown("WarLogBean") |
        who(game, fight["other"]).shown("WarLogBean", "target") |
        {"score": score(state, own, own, fight["round"]), "targetScore": score(state, fight["other"], own, fight["round"]),
         "result": int(fight["won"]), "logId": fight["id"], "round": fight["round"]} for fight in state["league"]]}


@rule
def CG_AllStar_Entrance(game, request):
    step = all_star.championship(game)[1]
    yield "GC_AllStar_Entrance", {"period": next(period for first, period in reversed(PERIODS.items()) if step >= first)}


@rule
def CG_AllStar_Rank_List(game, request):
    """What its four steps have come to, in the last editions. The last 16 are placed by the knockout."""
    last = all_star.last_edition(game)

    def ranked(edition, kind):
        order = best_of(game, kind, edition) if kind in (LADDER_PRIZES, LEAGUE_PRIZES) else all_star.places(game, edition)
        return [who(game, key).shown("AllStarRankBean", rank=place) for place, key in enumerate(order, 1)]

    yield "GC_AllStar_Rank_List", {"allStarList": [
        {"sortId": edition,
         "allStarLevelList": [{"rankType": kind, "rankList": ranked(edition, kind)} for kind in range(1, all_star.KNOCKOUT + 1)]}
        for edition in range(max(last - all_star.SHOWN_EDITIONS + 1, 1), last + 1)]}
