"""The tournament: sign-up, eight rounds of auditions, bets on the best eight, and their knock-out."""
import random

from kit import *
from rules import formation, mail, rankings
from rules.functions import is_open
from rules.people import contests, line_ups, opponents, replays, who
from rules.role import role

FUNCTION, DOT = 93, 219
REPORT = "tournament"  # its reports are watched with the plain result
# The status of the tournament.
SIGN_UP, CLOSED, FIGHTING, ROUND_OVER, ALL_FOUGHT, BETS, FINALS_FIGHTING, FINALS_OVER, DECIDED, REST = 1, 2, 3, 4, 5, 7, 8, 9, 10, 11
AUDITION, KNOCKOUT = 1, 2  # a match's stage
AUDITIONS, LOST_ENOUGH = 8, 4  # rounds, and lost ones after which a player is out
TEAMS, BEST = 6, 8  # teams to sign up with, and players of the knock-out
SCORES = {AUDITION: (3, 10), KNOCKOUT: (10, 40)}  # for a match that was lost, and for one that was won
SAME_FIELD = 3  # days, so that who has grown stronger meets those whom he couldn't beat before
SHOW_TIME = 30_000  # from a round's beginning to its result
GOLD, GEMS = 1, 2  # a bet
RANKING = 15
# Of the others, the strongest first: how many rounds of the auditions each of them wins. Half of them are out after LOST_ENOUGH.
WINS = 8, 8, 7, 7, 6, 6, 5, 5, 4, 4, 3, 3, 2, 2, 1, 1
FINALS = {"quarters": (1, (1, 2, 3, 4)), "semis": (2, (5, 6)), "final": (3, (7,))}  # their round and matches
FED_BY = {5: (1, 2), 6: (3, 4), 7: (5, 6)}

tournament = Stages("competition", signing=5, closed=1, **{f"audition{number}": 1 for number in range(1, AUDITIONS + 1)},
                    betting=4, quarters=1, semis=1, final=1, resting=5)


def settings():
    return table("CompetitionConstantsTemplateVO")[1]


def own_key(game):
    return role(game)["roleKey"]


def known(game):
    """What the player knows of the tournament, at this moment."""
    tournament.now(game)
    return game.state("competition")


@tournament.begins
def signing(game, stage):
    """A new player finds one that went without him."""
    state, today = game.state("competition"), day_of(stage.start)
    if today >= state.get("fieldUntil", 0):
        with game.at(stage.start):
            state.update(field=field(game), fieldUntil=today + SAME_FIELD)
    if "finals" in state:
        unclaimed = [fought for fought in state["own"] if not fought["taken"]]
        mail.send_left(game, "function_tournament", [each for fought in unclaimed for each in pay(game, fought)])
        state["team"] = 0
    else:
        play_alone(game, state)
    state.update(finals=[], own=[], best=[], bets={}, boons={}, score=0)


def field(game):
    """The strongest of those who each bring other heroes."""
    teams = {}
    for key in opponents.near(game, 4 * AUDITIONS, at_home=True):
        teams.setdefault(tuple(hero["heroId"] for hero in who(game, key).team), key)
    return list(teams.values())[:2 * AUDITIONS]


def play_alone(game, state):
    """A whole tournament of others, for the history."""
    state.update({"team": 0, "liked": 0} | state | {"own": [], "boons": {}, "best": state["field"][:BEST], "finals": [], "score": 0})
    for round, groups in FINALS.values():
        draw(state, round, groups)
        for group in groups:
            play(game, state["finals"][group - 1], state["boons"])
    state["last"] = {"finals": state["finals"], "own": []}


def match(stage, round, group, players):
    return {"stage": stage, "round": round, "group": group, "players": players, "winner": 0, "report": 0, "taken": 0}


def fighters(game, key, boons):
    """A boon or bane changes what the heroes can do."""
    team = formation.team(game) if key == own_key(game) else who(game, key, game.moment).team
    row = table("CompetitionBuffTemplateVO").get(boons.get(str(key), 0))
    if not row:
        return team
    is_boon, change = row.libraryId == 1, row.buffId
    share = WHOLE + (change if is_boon else -change)
    return [hero | {name: hero[name] * share // WHOLE for name in ("hp", "attack", "armor")} for hero in team]


def play(game, match, boons):
    """The player stands on the left in his own fights. Without a team he loses without one, which brings him nothing."""
    left, right = sorted(match["players"], key=lambda key: key != own_key(game))
    if left == own_key(game) and not formation.team(game):
        return match.update(winner=right, taken=1)
    report = replays.challenge(game, right, REPORT, fighters(game, left, boons), fighters(game, right, boons),
                               by=left if left != own_key(game) else None)
    match.update(winner=left if report["won"] else right, report=report["id"])


def audition(number):
    """Makes what happens when this round of the auditions begins."""
    def begin(game, stage):
        state = game.state("competition")
        if not state["team"] or lost(state["own"]) >= LOST_ENOUGH:
            return
        state["own"].append(match(AUDITION, number, 0, [own_key(game), state["field"][number - 1]]))
        play(game, state["own"][-1], {})
        state["score"] += SCORES[AUDITION][won(game, state["own"][-1])]

    begin.__name__ = f"audition{number}"
    tournament.begins(begin)


for number in range(1, AUDITIONS + 1):
    audition(number)


def won(game, match):
    return match["winner"] == own_key(game)


def pay(game, match):
    """What a match brings the player."""
    rows = table("CompetitionRewardTemplateVO").where(comType=match["stage"], comFrequency=match["round"], comResult=int(won(game, match)))
    return [(row.rewardType, row.rewardID, row.rewardNum) for row in rows]


def lost(matches):
    return sum(match["winner"] != match["players"][0] for match in matches)


@tournament.begins
def betting(game, stage):
    state = game.state("competition")
    is_in = len(state["own"]) == AUDITIONS and lost(state["own"]) < LOST_ENOUGH
    state["best"] = ([own_key(game)] if is_in else []) + state["field"]
    del state["best"][BEST:]
    chance = random.Random(f"{stage.cycle} {own_key(game)}")
    chance.shuffle(state["best"])
    draw(state, *FINALS["quarters"])
    state["boons"] = {str(key): draw_boon(chance) for key in state["best"] if key != own_key(game)}


def draw_boon(chance=random):
    rows = table("CompetitionBuffTemplateVO").rows
    return chance.choices(rows, [row.weight for row in rows])[0].ID


def draw(state, round, groups):
    """Who meets whom next."""
    for group in groups:
        if group in FED_BY:
            players = [state["finals"][before - 1]["winner"] for before in FED_BY[group]]
        else:
            players = state["best"][2 * group - 2:2 * group]
        state["finals"].append(match(KNOCKOUT, round, group, players))


def finals(name):
    """Makes what happens when this round of the knock-out begins."""
    def begin(game, stage):
        state, (round, groups) = game.state("competition"), FINALS[name]
        if round > 1:
            draw(state, round, groups)
        for group in groups:
            each = state["finals"][group - 1]
            play(game, each, state["boons"])
            if own_key(game) in each["players"]:
                state["own"].append(each)
                state["score"] += SCORES[KNOCKOUT][won(game, each)]

    begin.__name__ = name
    tournament.begins(begin)


for name in FINALS:
    finals(name)


@tournament.begins
def resting(game, stage):
    """The tournament becomes history, whose best three are applauded."""
    state = game.state("competition")
    ranked = rankings.standing(game, RANKING).listed
    third = next(key for key in ranked if key in beaten_in_semifinals(state["finals"]))
    state.update(last={"finals": state["finals"], "own": state["own"], "third": third}, liked=0)
    champion = state["finals"][-1]["winner"]
    prizes = [reward(row.itemType, row.itemID, row.itemNum * row.bonusTimes * state["bets"].get(f"{champion} {row.bettingType}", 0))
              for row in table("CompetitionbettingTemplateVO").rows]
    if any(prize["rewardCount"] for prize in prizes):
        mail.send(game, "Competition_Mail_Bet", "Competition_Mail_BetText", [prize for prize in prizes if prize["rewardCount"]])
    elif state["bets"] and champion == own_key(game):
        mail.send(game, "Competition_Mail_BetLost", "Competition_Mail_BetLostToYou", [])
    elif state["bets"]:
        mail.send(game, "Competition_Mail_BetLost", "Competition_Mail_BetLostText", [], who(game, champion).name)
    if state["own"]:
        mail.send_prize(game, "Competition_Mail_Place", "Competition_Mail_PlaceText", table("CompetitionRankRewardTemplateVO").rows,
                        rankings.place(game, RANKING), of_day=("tournament", day_of(stage.start)))


@after("CG_Sys_GetTime")
def let_time_pass(game, name):
    """Whoever has signed up or placed a bet is paid whether or not he looks on."""
    state = game.player.state.get("competition", {})
    if (state.get("team") or state.get("bets")) and "last" in state:  # once he has been there
        known(game)


def scores(game):
    """The others' points, by key. Whoever gets further in the knock-out has more."""
    state, name = known(game), tournament.now(game).name
    begun = tournament.names.index(name) - tournament.names.index("closed")
    points = {}
    for key, wins in zip(state["field"], WINS):
        rounds = min(wins + LOST_ENOUGH, AUDITIONS)
        fought = min(max(begun, 0), rounds)
        points[key] = SCORES[AUDITION][1] * (fought * wins // rounds) + SCORES[AUDITION][0] * (fought - fought * wins // rounds)
    for match in state["finals"]:
        for key in match["players"] if match["winner"] else ():
            points[key] = points.get(key, 0) + SCORES[KNOCKOUT][key == match["winner"]]
    return points


@rankings.ranking(RANKING, scores)
def own_score(game):
    return known(game).get("score", 0)


def phase(game):
    """The status, the round, its stage, and when it ends."""
    stage, name = tournament.now(game), tournament.now(game).name
    if name in ("signing", "closed", "betting", "resting"):
        return {"signing": SIGN_UP, "closed": CLOSED, "betting": BETS, "resting": REST}[name], 0, KNOCKOUT, stage.end
    is_audition = name.startswith("audition")
    round = int(name[len("audition"):]) if is_audition else FINALS[name][0]
    if now() < stage.start + SHOW_TIME:
        return FIGHTING if is_audition else FINALS_FIGHTING, round, AUDITION if is_audition else KNOCKOUT, stage.start + SHOW_TIME
    if is_audition:
        return ALL_FOUGHT if round == AUDITIONS else ROUND_OVER, round, AUDITION, stage.end
    return DECIDED if name == "final" else FINALS_OVER, round, KNOCKOUT, stage.end


def contestant(game, key, **more):
    boon, person = known(game)["boons"].get(str(key), 0), who(game, key)
    return person.shown("ContestRoleInfo", buffId=boon, petId=person.pet.get("petId", 0),
                        petFashionDressId=person.pet.get("dressId", 0), **more)


def shown(game, match, is_past=False):
    """The result is kept back while the fight is on."""
    status, round, stage, _ = phase(game)
    is_on = not is_past and status in (FIGHTING, FINALS_FIGHTING) and (match["stage"], match["round"]) == (stage, round)
    return {"stage": match["stage"], "round": match["round"], "group": match["group"],
            "winuid": 0 if is_on else match["winner"], "battleinfoid": 0 if is_on else match["report"],
            "contestRoleList": [contestant(game, key, givereward=match["taken"]) for key in match["players"]]}


def main_record(game):
    state, chance = known(game), random.Random(tournament.now(game).cycle)
    sizes = {team: chance.randrange(20, 60) + (team == state["team"]) for team in range(1, TEAMS + 1)}
    yield "GC_Get_MainContestInfo", {
        "hadsignup": int(state["team"] > 0), "herocount": sum(sizes.values()), "teamNum": state["team"],
        "buffId": state["boons"].get(str(own_key(game)), 0), "clickWonderfulId": state["liked"], "bettingList": own_bets(state),
        "teamGroupList": [{"teamGroup": team, "teamGroupCount": size} for team, size in sizes.items()]}
    yield "GC_Get_HistroyHigh", {"roleInfo": [
        contestant(game, key, clickWonderfulCount=applause(state, key, place)) for place, key in enumerate(best_three(state), 1)]}
    yield "GC_Get_Eliminate", {"histroyEliminateInfoList": [shown(game, match) for match in state["finals"]]}


def beaten(match):
    return next(key for key in match["players"] if key != match["winner"])


def beaten_in_semifinals(finals):
    return [beaten(finals[group - 1]) for group in FINALS["semis"][1]]


def best_three(state):
    """The champion, whom he beat in the final, and who was third in the ranking. Where that wasn't kept, it is whom the champion
    beat before."""
    finals = state["last"]["finals"]
    champion = finals[-1]["winner"]
    third = state["last"].get("third") or next(
        beaten(finals[group - 1]) for group in FINALS["semis"][1] if finals[group - 1]["winner"] == champion)
    return [champion, beaten(finals[-1]), third]


def applause(state, key, place):
    return contests.applause(key, place, state["last"]["finals"][-1]["report"], 120) + (state["liked"] == key)


def own_bets(state):
    bets = []
    for bet, count in state["bets"].items():
        key, type = bet.split()
        bets.append({"bettingUid": int(key), "bettype": int(type), "bettingCount": count})
    return bets


@rule
def CG_Get_MainContestInfo(game, request):
    yield from main_record(game)


@rule
def CG_Get_ContestStatus(game, request):
    status, round, stage, end = phase(game)
    yield "GC_Get_ContestStatus", {"status": status, "round": round, "stage": stage, "countdown": max(end - now(), 1000)}


@rule
def CG_Get_ContestOpen(game, request):
    if "competition" in game.player.state:
        known(game)  # a new champion is told of at once
    yield "GC_Get_ContestOpen", {"isopen": 1}


@rule
def CG_ContestSignup(game, request):
    """Team 0 stands for the emptiest."""
    state = known(game)
    groups = next(main_record(game))[1]["teamGroupList"]
    team = request.teamNum or min(groups, key=lambda group: group["teamGroupCount"])["teamGroup"]
    if tournament.now(game).name != "signing" or state["team"] or not 1 <= team <= TEAMS or not formation.team(game):
        raise Refused()
    state["team"] = team
    yield "GC_ContestSignup", {"teamNum": team}


@rule
def CG_Get_SelfScheduleInfo(game, request):
    state = known(game)
    matches = [shown(game, match) for match in state["own"]]
    decided = [match["winuid"] for match in matches if match["winuid"]]
    wins = decided.count(own_key(game))
    is_out = len(decided) - wins >= LOST_ENOUGH or any(
        match["stage"] == KNOCKOUT and match["winuid"] not in (0, own_key(game)) for match in matches)
    yield "GC_Get_SelfScheduleInfo", {"wincount": wins, "failcount": len(decided) - wins, "isout": int(is_out), "battleInfoList": matches}


@dot(DOT)
def a_reward_waits(game):
    return is_open(game, FUNCTION) and any(
        not match["taken"] and shown(game, match)["winuid"] for match in game.state("competition").get("own", ()))


@rule
def CG_Get_ContestReward(game, request):
    fought = next((match for match in known(game)["own"] if (match["stage"], match["round"]) == (request.stage, request.round)), None)
    if not fought or fought["taken"] or not shown(game, fought)["winuid"]:
        raise Refused()
    fought["taken"] = 1
    yield "GC_Get_ContestReward"
    yield "GC_Sys_Reward", {"rewardList": [game.give(*each) for each in pay(game, fought)]}


def backers(game):
    """How many others bet on each of the best eight: the more, the stronger he is."""
    best, chance = known(game)["best"], random.Random(tournament.now(game).cycle)
    weakest_first = sorted(best, key=lambda key: line_ups.power(fighters(game, key, {})))
    return {key: 5 * place + chance.randrange(5) for place, key in enumerate(weakest_first, 1)}


@rule
def CG_Get_SignupRoleList(game, request):
    """The best eight with the bets on them."""
    state, others = known(game), backers(game)
    placed = own_bets(state)
    yield "GC_Get_SignupRoleList", {"bettingCount": sum(bet["bettingCount"] for bet in placed), "signupRoleInfo": [
        contestant(game, key, indexEliminate=place, betting=[bet for bet in placed if bet["bettingUid"] == key],
                   bettingCount=others[key] + sum(bet["bettingCount"] for bet in placed if bet["bettingUid"] == key))
        for place, key in enumerate(state["best"], 1)]}


@rule
def CG_Contest_Betting(game, request):
    """On others only: whoever decides the strength of his own team would know too much."""
    state = known(game)
    if tournament.now(game).name != "betting" or request.uid not in state["best"] or request.bettingtype not in (GOLD, GEMS):
        raise Refused()
    if request.uid == own_key(game) or sum(state["bets"].values()) >= settings().bettingTimes:
        raise Refused()
    if request.bettingtype == GOLD:
        game.pay(Kind.Silver, 0, settings().ordinaryBettingGold)
    else:
        game.pay(Kind.Diamond, 0, settings().seniorBettingGold)
    bet = f"{request.uid} {request.bettingtype}"
    state["bets"][bet] = state["bets"].get(bet, 0) + 1
    yield "GC_Contest_Betting", {"bettingCount": sum(state["bets"].values()), "betting": {
        "bettingUid": request.uid, "bettype": request.bettingtype, "bettingCount": state["bets"][bet]}}


@rule
def CG_Select_Buff(game, request):
    state, own = known(game), str(own_key(game))
    if tournament.now(game).name != "betting" or own_key(game) not in state["best"] or own in state["boons"]:
        raise Refused()
    state["boons"][own] = draw_boon()
    yield "GC_Select_Buff", {"buffId": state["boons"][own]}


@rule
def CG_Click_Wonderful(game, request):
    """One is applauded for each tournament."""
    state = known(game)
    if state["liked"] or request.clickWonderfulId not in best_three(state):
        raise Refused()
    state["liked"] = request.clickWonderfulId
    yield "GC_Click_Wonderful"
    yield from main_record(game)


@rule
def CG_Get_LastContest(game, request):
    yield "GC_Get_LastContest", {"histroyEliminateInfoList": [shown(game, match, True) for match in known(game)["last"]["finals"]]}


@rule
def CG_Get_SelfContest(game, request):
    matches = known(game)["last"]["own"]
    wins = sum(won(game, match) for match in matches)
    yield "GC_Get_SelfContest", {"wincount": wins, "failcount": len(matches) - wins, "histroyEliminateInfoList": [
        shown(game, match, True) for match in matches]}


@at_login
def GC_TopOne_Info(game):
    """The last champion, once the player has seen a tournament."""
    if "last" in game.state("competition"):
        state = known(game)  # it may have gone on while he was away
        state["told"] = state["last"]["finals"][-1]["winner"]
        yield {"topOne": who(game, state["told"]).name}


@after("*")
def tell_of_champion(game, name):
    state = game.player.state.get("competition", {})
    if "last" in state and state["last"]["finals"][-1]["winner"] != state.get("told"):
        game.push("GC_TopOne_Info", next(GC_TopOne_Info(game)))
