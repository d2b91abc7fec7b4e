"""Bets on the matches and the champion of the championship between servers."""
from kit import *
from rules import mail
from rules.all_star_world import *
from rules.people import matches, who

MATCH, CHAMPION = 0, 1  # what a bet is on, as requests say in `period`
CHAMPION_ROUND = 7  # under which the table has the bets on the champion


def bets(game):
    return game.state("world_all_star").setdefault("bets", [])


def price(round, kind):
    """The row of a bet, with its price and what it brings. Its kind is the stake: 0 silver, 1 the betting item."""
    rows = table("csbBettingTemplateVO").where(BettingRotation=round, bettingType=kind)
    if not rows:
        raise Refused()
    return rows[0]


def settle_bets(game, round):
    """Mails what the bets on this round have won, and after the final those on the champion. One letter tells of all that were wrong."""
    state, champion, wrong = game.state("world_all_star"), None, 0
    if round == LAST_ROUND:
        final = state["matches"][str(MATCHES[LAST_ROUND][0])]
        champion = matches.winner(final)
    for bet in bets(game):
        if bet["result"] != OPEN or bet["round"] not in (round, CHAMPION_ROUND if champion else round):
            continue
        if bet["round"] == CHAMPION_ROUND:
            won = bet["on"] == champion
            bet["players"] = [bet["on"], matches.loser(final) if won else champion]
        else:
            won = bet["on"] == matches.winner(state["matches"][str(bet["group"])])
        bet["result"] = RIGHT if won else WRONG
        wrong += not won
        if won:
            mail.send(game, "WorldStar_Mail_Bet", "WorldStar_Mail_BetText", [reward(*each) for each in gains(game, bet)],
                      who(game, bet["on"]).name)
    if wrong:
        mail.send(game, "WorldStar_Mail_BetLost", "AllStar_Mail_BetLostText", [], wrong)


def gains(game, bet):
    """What it brings if it is right. Of a bet with a lantern, the edition's bonus for bets raises only the gold: more points
    than it costs would pay whoever backs the surest matches."""
    cycle = game.state("schedules")["world_all_star"]["cycle"]
    more = table("csaSpeciallyTemplateVO")[MORE_FOR_BETS].pro if bonus(cycle) == MORE_FOR_BETS else 0
    for kind, id, count in price(bet["round"], bet["kind"]).rewards:
        yield kind, id, count + count * more // WHOLE if kind == Kind.Silver or not bet["kind"] else count


def bet_entry(game, bet):
    """A bet as the list shows it. Whoever is backed as the champion stands alone until the final is over."""
    entry = {"period": bet["round"], "time": bet["time"], "groupId": bet["group"], "betResult": 1 + bet["players"].index(bet["on"]),
             "betNum": bet["count"], "resultStatus": bet["result"]}
    for side, key in zip(("home", "guest"), bet["players"]):
        entry |= who(game, key).shown("CrossAllStarBetLog", side) | {f"{side}HeadImage": who(game, key).frame}
    if len(bet["players"]) > 1:
        entry["guesFightPower"] = who(game, bet["players"][1]).power
    return entry


@rule
def CG_Cross_AllStar_BetInfo(game, request):
    """The matches of former editions can't be seen any more."""
    _, stage = championship(game)
    begin = stage.start - offset(stage.name)
    yield "GC_Cross_AllStar_BetInfo", {"betInfoList": [
        bet_entry(game, bet) | ({} if bet["time"] >= begin else {"groupId": 0}) for bet in reversed(bets(game))]}


@rule
def CG_Cross_AllStar_Bet(game, request):
    """On a match until its second fight is near, or on the champion until the groups have begun."""
    state, stage = championship(game)
    _, round, fight, _ = SCHEDULE[stage.name]
    if request.period == CHAMPION:
        field = [key for group in MATCHES[1] for key in state["matches"].get(str(group), {"players": []})["players"]]
        if request.roleKey not in field or state["champion"] or not champion_left(stage):
            raise Refused()
        state["champion"] = request.roleKey
        yield place_bet(game, request, CHAMPION_ROUND, group=0, players=[request.roleKey])
        yield champion_guess(game)
        return
    match = state["matches"].get(str(request.groupId))
    if (not match or match["round"] != round or fight > 1 or request.roleKey not in match["players"] or
            any(bet["group"] == match["group"] and bet["result"] == OPEN for bet in bets(game))):
        raise Refused()
    yield place_bet(game, request, round, match["group"], match["players"])


def place_bet(game, request, round, group, players):
    kind, count = request.betType, price(round, request.betType).bettingNum
    game.pay(*((Kind.NormalItem, SETTINGS.bettingID) if kind else (Kind.Silver, 0)), count)
    bets(game).append({"round": round, "group": group, "kind": kind, "on": request.roleKey, "time": now(), "count": count,
                       "result": OPEN, "players": players})
    del bets(game)[:-KEPT_BETS]
    return "GC_Cross_AllStar_Bet", {"betInfo": bet_entry(game, bets(game)[-1])}


def champion_left(stage):
    """How long the champion can still be guessed: until the first round is over."""
    cycle_begin = stage.start - offset(stage.name)
    return max(cycle_begin + SETTINGS.stage6 - now(), 0) if SCHEDULE[stage.name][0] >= DRAW else 0


def champion_guess(game):
    state, stage = championship(game)
    return "GC_Cross_AllStar_GuessChampion", {"endTime": champion_left(stage), "championId": state["champion"]}


@rule
def CG_Cross_AllStar_GuessChampion(game, request):
    yield champion_guess(game)
