"""Stakes on the championship of the player's server, in gems and Backer's Chits: on who wins a match, or on its score. The
plain bets of all_star.py bring points; these bring gems, by odds."""
import math

from kit import *
from rules import bag, mail
from rules.people import matches, who
from rules.role import stake_gems

SETTINGS = table("AllStarConstantTemplateVO").rows[0]
WINNER, SCORE = 0, 1  # what a stake is on
FIRST, SECOND = 1, 2  # the results of the former; those of the latter are rows of AllStarScoreTemplateVO
TRIALS = 20  # fights that tell the odds
PAID_BACK = 0.9  # of fair odds


def chances(game, match, first):
    """Of each score with this player's wins on the left. The match's fights are drawn from those of its trial, so nobody can
    know better, whatever he remembers of these two."""
    tried = matches.trial(game, match, TRIALS)
    if isinstance(tried, int):
        return estimated(tried if first == match["players"][0] else TRIALS - tried)
    won = sum(winner == first for _, winner in tried)
    return {row.ID: math.comb(won, row.scoreLeft) * math.comb(len(tried) - won, row.scoreRight) / math.comb(len(tried), matches.FIGHTS)
            for row in table("AllStarScoreTemplateVO").rows}


def estimated(won):
    """The same of a kept match whose odds were told by fights that are lost: it keeps them."""
    def rising(start, count):
        return math.prod(start + step for step in range(count))

    return {row.ID: math.comb(matches.FIGHTS, row.scoreLeft) * rising(won + 0.5, row.scoreLeft) *
            rising(TRIALS - won + 0.5, row.scoreRight) / rising(TRIALS + 1, matches.FIGHTS) for row in table("AllStarScoreTemplateVO").rows}


def odds(game, match, first):
    """By what a stake is on and by its result; in ten-thousandths, and in whole tenths as players see them. A result that
    is all but certain has WHOLE, and one that can't come has 0. Neither takes stakes, since nothing could be won."""
    results = {(SCORE, id): chance for id, chance in chances(game, match, first).items()}
    for winner, is_first in (FIRST, True), (SECOND, False):
        results[WINNER, winner] = sum(chance for (kind, id), chance in results.items() if kind == SCORE and is_won(id) == is_first)
    return {result: min(max(round(PAID_BACK * 10 / chance) * WHOLE // 10, WHOLE), SETTINGS.oddsSuperiorLimit) if chance else 0
            for result, chance in results.items()}


def least(odds):
    """The smallest stake that wins something at these odds."""
    return -(-WHOLE // (odds - WHOLE))


def is_won(score):
    row = table("AllStarScoreTemplateVO")[score]
    return row.scoreLeft > row.scoreRight


def is_stake(bet):
    return "odds" in bet


def result(bet, first):
    """As messages tell it of a match whose first player is this one."""
    if bet["kind"] == WINNER:
        return FIRST if bet["on"] == first else SECOND
    left, right = bet["wins"] if first == bet["players"][0] else reversed(bet["wins"])
    return table("AllStarScoreTemplateVO").where(scoreLeft=left, scoreRight=right)[0].ID


def place(game, match, bets, request):
    """Pays with chits first. More on the same result joins the stake that is there."""
    kind, count, first = request.betType, request.betNum, request.homeUid
    offered = odds(game, match, first)
    if offered.get((kind, request.betResult), 0) <= WHOLE or count < least(offered[kind, request.betResult]):
        raise Refused()
    second = next(key for key in match["players"] if key != first)
    first_wins = request.betResult == FIRST if kind == WINNER else is_won(request.betResult)
    new = {"round": match["round"], "group": match["group"], "kind": kind, "on": first if first_wins else second, "time": now(), "count": 0,
           "chits": 0, "result": 0, "players": list(match["players"]), "odds": offered[kind, request.betResult]}
    if kind == SCORE:
        row = table("AllStarScoreTemplateVO")[request.betResult]
        new["wins"] = [row.scoreLeft, row.scoreRight][::1 if first == match["players"][0] else -1]
    same = ("group", "kind", "on", "result", "wins")
    bet = next((bet for bet in bets if is_stake(bet) and all(bet.get(name) == new.get(name) for name in same)), new)
    if count > SETTINGS.maxNote or bet["count"] + count > SETTINGS.maxNoteOnce:
        raise Refused()
    chits = min(count, sum(stack["count"] for stack in bag.stacks(game, bag.ITEM_BAG) if stack["itemId"] == SETTINGS.voucherID))
    game.pay(Kind.NormalItem, SETTINGS.voucherID, chits)
    stake_gems(game, count - chits)
    bet.update(count=bet["count"] + count, chits=bet["chits"] + chits)
    if bet is new:
        bets.append(bet)


def is_right(match, bet):
    return matches.wins(match) == bet["wins"] if bet["kind"] == SCORE else matches.winner(match) == bet["on"]


def pay_out(game, bet):
    mail.send(game, "AllStar_Mail_Bet", "AllStar_Mail_StakeText", [reward(Kind.Diamond, 0, bet["count"] * bet["odds"] // WHOLE)],
              who(game, bet["on"]).name)


def give_back(game, bet):
    things = reward(Kind.NormalItem, SETTINGS.voucherID, bet["chits"]), reward(Kind.Diamond, 0, bet["count"] - bet["chits"])
    mail.send(game, "AllStar_Mail_BetBack", "AllStar_Mail_StakeBackText", [thing for thing in things if thing["rewardCount"]],
              who(game, bet["on"]).name)
