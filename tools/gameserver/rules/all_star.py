"""The championship of the player's server: the best of the arena meet in four rounds, and everybody bets on them."""
import functools
import random

from fights import shown_skin
from kit import *
from rules import all_star_stakes, arena, formation, mail
from rules.all_star_stakes import is_stake
from rules.functions import is_open, was_open
from rules.people import contests, line_ups, matches, opponents, who
from rules.role import role

FUNCTION = 197
SETTINGS = table("AllStarConstantTemplateVO").rows[0]
# The championship runs through numbered steps, from REST to CROWNED.
REST, WARM_UP, CROWNED = 1, 2, 26
# Of each round: the step in which the players set their teams, and those with which its three fights begin.
ROUNDS = {1: (3, (4, 6, 8)), 2: (9, (10, 12, 14)), 3: (15, (16, 18, 20)), 4: (21, (22, 23, 25))}
GROUPS = {1: range(1, 9), 2: range(9, 13), 3: (13, 14), 4: (15,)}  # the numbers of each round's matches
# For each later match, the two whose winners meet in it.
BEFORE = {9: (1, 3), 11: (5, 7), 10: (2, 4), 12: (6, 8), 13: (9, 11), 14: (10, 12), 15: (13, 14)}
BEFORE_IT, DURING, OVER = 0, 1, 2  # the state of a round's fights
FIELD, INVITED_AGAIN = 16, 4  # how many take part, and how many of the last edition may come again
TEAM = "103"  # its battle type
OPEN, RIGHT, WRONG = 0, 1, 2  # a bet
KEPT_BETS = 40
KNOCKOUT = 4  # the kind of rewards and of rankings
SHOWN_EDITIONS = 3  # in the honour roll

begins = [SETTINGS[f"stage{step}"] for step in range(REST, CROWNED + 1)] + [SETTINGS.cyclePeriod * MINUTE]
season = Stages("all_star", **{f"step_{step}": (begins[step] - begins[step - 1]) / MINUTE for step in range(REST, CROWNED + 1)})


def step_of(stage):
    return int(stage.name.removeprefix("step_"))


def championship(game):
    """Its state once everything that has happened by now is in it, and the step."""
    stage = season.now(game)
    return game.state("all_star"), step_of(stage), stage


def own_key(game):
    return role(game)["roleKey"]


def fighters(game, key):
    """Those who fight here for a player."""
    return formation.team(game, TEAM)[:line_ups.LINE_UP] if key == own_key(game) else who(game, key).team


def star(game, key):
    """A player with his team."""
    return who(game, key, team=fighters(game, key)).shown("AllStarRoleInfo")


def field(game, stage):
    """The best of the arena at that moment, with the player if he was among the best of the last edition, and not of one before."""
    state, scores, own = game.state("all_star"), arena.scores(game, stage.start), own_key(game)
    if was_open(game, FUNCTION, stage.start) and arena.has_place(game, stage.start):
        scores[own] = arena.points(game)
    best = contests.in_order(game, scores)[:FIELD]
    if own not in best and state.get("place", FIELD) <= INVITED_AGAIN and state.get("placedIn", stage.cycle - 1) == stage.cycle - 1:
        best[-1] = own
    random.Random(stage.cycle).shuffle(best)
    return best


def seat(number):
    """The match and the side of a seat, from 1."""
    return str(table("AllStarKnockoutGroupTemplateVO")[number].groupID), (number - 1) % 2


def draw_up(game, players):
    """The matches of a first round, with the players in the order of their seats."""
    drawn_up = game.state("all_star")["matches"] = {str(group): matches.match(group, 1, [0, 0]) for group in GROUPS[1]}
    for number, key in enumerate(players, 1):
        group, side = seat(number)
        drawn_up[group]["players"][side] = key


def pair_winners(game, round):
    drawn_up = game.state("all_star")["matches"]
    for group in GROUPS[round]:
        winners = [matches.winner(drawn_up[str(before)]) for before in BEFORE[group]]
        drawn_up[str(group)] = matches.match(group, round, winners)


def pair(round, game, stage):
    """Sets the matches of a round. Whoever is in none of them needs his team no more."""
    if round == 1:
        game.state("all_star")["drawn"] = 0
        draw_up(game, field(game, stage))
    else:
        settle_bets(game, round - 1)
        pair_winners(game, round)
    if all(own_key(game) not in game.state("all_star")["matches"][str(group)]["players"] for group in GROUPS[round]):
        disband(game, stage)


def disband(game, stage):
    """Frees the player's team. That he had set one, or an empty one for his line-up, counts for his place, like the draw."""
    if TEAM in game.state("formations"):
        game.state("all_star")["teamSetIn"] = stage.cycle
        formation.move_in(game, TEAM, [])
        del game.state("formations")[TEAM]


def go_on(round, game, stage):
    """Fights the next fight of each match of the round."""
    for group in GROUPS[round]:
        matches.go_on(game, game.state("all_star")["matches"][str(group)], fighters(game, own_key(game)))


def remember(game, edition, places):
    """Editions that aren't shown any more are forgotten."""
    state = game.state("all_star")
    editions = state.get("editions", {}) | {str(edition): places}
    last = max(map(int, editions))
    state["editions"] = {each: kept for each, kept in editions.items() if int(each) > last - SHOWN_EDITIONS}
    return places


def keep_places(game, edition):
    """Of an edition whose matches are over, from the champion on."""
    played = [game.state("all_star")["matches"][str(group)] for round in (4, 3, 2, 1) for group in GROUPS[round]]
    return remember(game, edition, [matches.winner(played[0]), *map(matches.loser, played)])


def crown(game, stage):
    """The places, and what the player's own gives if he has done something for it: the best of the last edition are invited
    again anyway. Those who only look on are paid once a day, for the first one, so that nobody gains by being there all day."""
    settle_bets(game, 4)
    disband(game, stage)
    state, places = game.state("all_star"), keep_places(game, stage.cycle)
    is_first, state["paidOn"] = state.get("paidOn") != day_of(stage.start), day_of(stage.start)
    place = places.index(own_key(game)) + 1 if own_key(game) in places else FIELD + 1
    state.update(place=place, placedIn=stage.cycle)
    plays = state.get("drawn") or state.get("teamSetIn") == stage.cycle
    if plays or is_first and arena.has_place(game, stage.start):
        post_prize(game, stage, KNOCKOUT, place)


def post_prize(game, stage, kind, place, title="AllStar_Mail_Prize"):
    mail.send_prize(game, title, "AllStar_Mail_PrizeText", table("AllStarRewardTemplateVO").where(activeStage=kind), place,
                    of_day=(f"championship {kind}", day_of(stage.start)))


for round, (team_step, fight_steps) in ROUNDS.items():
    season.beginnings[f"step_{team_step}"] = functools.partial(pair, round)
    for fight_step in fight_steps:
        season.beginnings[f"step_{fight_step}"] = functools.partial(go_on, round)
season.beginnings[f"step_{CROWNED}"] = crown


def bets(game):
    return game.state("all_star").setdefault("bets", [])


def price(round, kind):
    """The row of a kind of bet, with its price and what it brings."""
    rows = table("AllstarBettingTemplateVO").where(BettingRotation=round, bettingType=kind)
    if not rows:
        raise Refused()
    return rows[0]


def stake(bet):
    item = (Kind.NormalItem, SETTINGS.guessItemId) if bet["kind"] else (Kind.Silver, 0)
    return *item, price(bet["round"], bet["kind"]).bettingNum


def return_doubled(game):
    """A draw may bring two players together who are both backed. The bet that was placed first stays."""
    matches_with_one = set()
    for bet in [bet for bet in bets(game) if bet["result"] == OPEN and not is_stake(bet)]:
        if bet["group"] in matches_with_one:
            bets(game).remove(bet)
            mail.send(game, "AllStar_Mail_BetBack", "AllStar_Mail_BetBackText", [reward(*stake(bet))],
                      who(game, bet["on"]).name)
        matches_with_one.add(bet["group"])


def settle_bets(game, round):
    """One letter tells of all that were wrong."""
    wrong = 0
    for bet in bets(game):
        if bet["result"] != OPEN or bet["round"] != round:
            continue
        match = game.state("all_star")["matches"][str(bet["group"])]
        bet["winner"] = matches.winner(match)
        won = all_star_stakes.is_right(match, bet) if is_stake(bet) else bet["winner"] == bet["on"]
        bet["result"] = RIGHT if won else WRONG
        wrong += not won
        if won and is_stake(bet):
            all_star_stakes.pay_out(game, bet)
        elif won:
            mail.send(game, "AllStar_Mail_Bet", "AllStar_Mail_BetText",
                      [reward(*each) for each in price(round, bet["kind"]).rewards], who(game, bet["on"]).name)
    if wrong:
        mail.send(game, "AllStar_Mail_BetLost", "AllStar_Mail_BetLostText", [], wrong)
    for old in [bet for bet in bets(game) if bet["result"] != OPEN][:-KEPT_BETS]:
        bets(game).remove(old)


def told(game):
    """The fields of GC_AllStar_GetStep."""
    _, step, stage = championship(game)
    return {"sortId": stage.cycle, "stage": step, "countDown": stage.end - now(),
            "endCountDown": stage.end - now() + begins[-1] - begins[step]}


@at_login
def GC_AllStar_GetStep(game):
    if is_open(game, FUNCTION):
        yield told(game)


@after("CG_Sys_GetTime")
def let_time_pass(game, name):
    """The prizes don't wait until the player looks at the championship. His first one does until he has signed in: before
    that, his heroes have no values yet."""
    if is_open(game, FUNCTION) and "stage" in game.state("schedules").get("all_star", {}):
        championship(game)


@rule
def CG_AllStar_GetStep(game, request):
    yield "GC_AllStar_GetStep", told(game)


def round_of(step):
    return max((round for round, (team_step, _) in ROUNDS.items() if team_step <= step), default=0)


@rule
def CG_AllStar_ChampionGame(game, request):
    """Between two editions the last one is shown."""
    last_edition(game)
    state, step, stage = championship(game)
    round, is_over = round_of(step), step in (REST, WARM_UP, CROWNED)
    if is_over:
        status, fought, round = OVER, 0, len(ROUNDS) + 1
    else:
        fought = sum(each <= step for each in ROUNDS[round][1])
        status = DURING if fought else BEFORE_IT
    yield "GC_AllStar_ChampionGame", {
        "championStatus": status, "curRound": round, "championBttleNum": fought, "battleCountdown": stage.end - now(), "stage": step,
        "isDraw": int(bool(state.get("drawn")) or step != ROUNDS[1][0] or not takes_part(game)),
        "championGameList": [matches.shown(match, [star(game, key) for key in match["players"]])
                             for match in state.get("matches", {}).values()]}


@formation.set_while(TEAM)
def fights_are_on(game):
    if "matches" not in game.state("all_star"):
        return False
    step = championship(game)[1]
    return ROUNDS[1][0] < step < CROWNED and step != ROUNDS[round_of(step)][0]


def takes_part(game):
    return any(own_key(game) in match["players"] for match in game.state("all_star").get("matches", {}).values())


@rule
def CG_AllStar_Draw(game, request):
    """The player changes seats with whoever has the one that he draws."""
    state, step, _ = championship(game)
    if step != ROUNDS[1][0] or state["drawn"] or not takes_part(game):
        raise Refused()
    state["drawn"] = random.randint(1, FIELD)
    group, side = seat(state["drawn"])
    players = state["matches"][group]["players"]
    for match in state["matches"].values():
        if own_key(game) in match["players"]:
            match["players"][match["players"].index(own_key(game))] = players[side]
            break
    players[side] = own_key(game)
    for bet in [bet for bet in bets(game) if bet["result"] == OPEN]:
        if is_stake(bet):
            if bet["players"] != state["matches"][str(bet["group"])]["players"]:
                bets(game).remove(bet)
                all_star_stakes.give_back(game, bet)
        else:  # it stays with whom it is on
            match = next(match for match in state["matches"].values() if bet["on"] in match["players"])
            bet.update(group=match["group"], players=match["players"])
    return_doubled(game)
    yield "GC_AllStar_Draw", {"location": state["drawn"]}


def match_of(game, group):
    match = championship(game)[0].get("matches", {}).get(str(group))
    if not match:
        raise Refused()
    return match


@rule
def CG_AllStar_GroupLog(game, request):
    """The second player tells of the fight; the first one is his target."""
    match = match_of(game, request.groupId)
    first, second = match["players"]
    yield "GC_AllStar_GroupLog", {"warLogList": [
        who(game, second).shown("WarLogBean") | who(game, first).shown("WarLogBean", "target") |
        {"result": int(winner == second), "logId": id, "round": number, "score": int(winner == second),
         "targetScore": int(winner == first)} for number, (id, winner) in enumerate(match["fights"], 1)]}


@rule
def CG_AllStar_BetInfo(game, request):
    """First the plain bet, then the stakes. The odds are told as the client shows the two players; on the player's own match,
    whose team he may still weaken, there are none."""
    match = match_of(game, request.groupId)
    placed = [bet for bet in bets(game) if bet["group"] == match["group"] and bet["result"] == OPEN]
    bet = next((bet for bet in placed if not is_stake(bet)), None)
    home = bet["on"] if bet else match["players"][0]
    guest = next(key for key in match["players"] if key != home)
    first, told = request.homeUid if request.homeUid in match["players"] else match["players"][0], {}
    if takes_stakes(game, match):
        offered = all_star_stakes.odds(game, match, first)
        told = {"winOdds": offered[all_star_stakes.WINNER, all_star_stakes.FIRST],
                "loseOdds": offered[all_star_stakes.WINNER, all_star_stakes.SECOND],
                "scoreOdds": [each for (kind, _), each in offered.items() if kind == all_star_stakes.SCORE]}
    yield "GC_AllStar_BetInfo", told | {"betInfoList": [
        {"period": request.period, "groupId": match["group"], "homeUid": home, "betType": bet["kind"] if bet else 0,
         "betNum": int(bool(bet)), "homePowerValue": power(game, home), "guestPowerValue": power(game, guest)}] + [
        {"period": request.period, "groupId": match["group"], "homeUid": first, "betType": stake["kind"], "betNum": stake["count"],
         "betResult": all_star_stakes.result(stake, first)} for stake in placed if is_stake(stake)]}


def takes_stakes(game, match):
    return all(match["players"]) and own_key(game) not in match["players"]


def power(game, key):
    return line_ups.power(fighters(game, key))


@rule
def CG_AllStar_Bet(game, request):
    """One on each match, until its round begins. The home field has the player who is backed. With a result it is a stake
    on that, of which there may be several."""
    match, step = match_of(game, request.groupId), championship(game)[1]
    is_open = step == ROUNDS[match["round"]][0] and not match["fights"]
    if not is_open or request.homeUid not in match["players"]:
        raise Refused()
    if request.betResult:
        if not takes_stakes(game, match):
            raise Refused()
        all_star_stakes.place(game, match, bets(game), request)
        return
    if any(bet["group"] == match["group"] and bet["result"] == OPEN and not is_stake(bet) for bet in bets(game)):
        raise Refused()
    bet = {"round": match["round"], "group": match["group"], "kind": request.betType, "on": request.homeUid,
           "time": now(), "result": OPEN, "players": match["players"]}
    game.pay(*stake(bet))
    bets(game).append(bet | {"count": stake(bet)[-1]})
    yield "GC_AllStar_Bet"


@rule
def CG_AllStar_BetLog(game, request):
    championship(game)
    yield "GC_AllStar_BetLog", {"betLogList": [
        who(game, bet["players"][0]).shown("AllStarBetLog", "home") | who(game, bet["players"][1]).shown("AllStarBetLog", "guest") |
        {"period": bet["round"], "time": bet["time"], "betType": bet["kind"], "betUid": bet["on"], "betNum": bet["count"],
         "odds": bet.get("odds", 0), "scoreBetId": all_star_stakes.result(bet, bet["players"][0]) if "wins" in bet else 0,
         "resultStatus": bet["result"], "result": bet["players"].index(bet["winner"]) + 1 if "winner" in bet else 0,
         "homeFightPower": power(game, bet["players"][0]), "guesFightPower": power(game, bet["players"][1])} for bet in bets(game)]}


def others_in(game, edition):
    """Who was among the best of the arena in an edition without the player."""
    return list(contests.order(game, f"championship {edition}", opponents.near(game, arena.RIVALS, at_home=True)))[:FIELD]


def last_edition(game):
    """The last one that is over. If nobody has seen it, it is played now, among strangers."""
    _, step, stage = championship(game)
    if step == CROWNED:
        return stage.cycle
    last = stage.cycle - 1
    if last and step in (REST, WARM_UP) and str(last) not in game.state("all_star").get("editions", {}):
        draw_up(game, others_in(game, last))
        for round, (_, fight_steps) in ROUNDS.items():
            if round > 1:
                pair_winners(game, round)
            for _ in fight_steps:
                go_on(round, game, stage)
        keep_places(game, last)
    return last


def places(game, edition):
    """Of an edition that nobody has seen they are made up, once."""
    return game.state("all_star").get("editions", {}).get(str(edition)) or remember(game, edition, others_in(game, edition))


def figure(hero):
    """The model as which he stands there, in his costume."""
    skin = shown_skin(hero)
    return (table("skinTemplateVO")[skin] if skin else table("HeroTemplateVO")[hero["heroId"]]).model


@rule
def CG_AllStar_EightStrong(game, request):
    last = last_edition(game)
    _, step, stage = championship(game)
    best = [who(game, key) for key in places(game, last)] if last else []
    yield "GC_AllStar_EightStrong", {"sortId": stage.cycle, "stage": step, "rankList": [
        person.shown("AllStarEightStrongBean", rank=place, heroCode=person.best_hero["heroId"], figureId=figure(person.best_hero))
        for place, person in enumerate(best, 1)]}
