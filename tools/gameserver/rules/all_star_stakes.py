"""Stakes on the championship of the player's server, in gems and Backer's Chits: on who wins a match, or on its score. The
plain bets of all_star.py bring points; these bring gems, by odds."""
import math

from kit import *
from rules import bag, mail
from rules.role import stake_gems
from rules.shared import matches, rivals

SETTINGS = table("AllStarConstantTemplateVO").rows[0]
WINNER, SCORE = 0, 1  # what a stake is on
FIRST, SECOND = 1, 2  # the results of the former; those of the latter are rows of AllStarScoreTemplateVO
TRIALS, UNSURE = 20, 0.5  # fights that tell the odds, and how far they may err
PAID_BACK = 0.9  # of fair odds


def chances(game, match, first):
    """Of each score with this player's wins on the left, from trial fights that nobody sees."""
    if match.get("trial", [0])[0] != match["players"]:
        match["trial"] = [list(match["players"]), matches.trial(game, *match["players"], TRIALS)]
    won = match["trial"][1] if first == match["players"][0] else TRIALS - match["trial"][1]

    def rising(start, count):
        return math.prod(start + step for step in range(count))

    return {row.ID: math.comb(matches.FIGHTS, row.scoreLeft) * rising(won + UNSURE, row.scoreLeft) *
            rising(TRIALS - won + UNSURE, row.scoreRight) / rising(TRIALS + 2 * UNSURE, matches.FIGHTS)
            for row in table("AllStarScoreTemplateVO").rows}


def odds(game, match, first):
    """By what a stake is on and by its result; in ten-thousandths, and in whole tenths as players see them. A result that
    is all but certain has WHOLE, and takes no stakes, since nothing could be won."""
    scores = chances(game, match, first)
    first_wins = sum(chance for id, chance in scores.items() if is_won(id))
    results = {(WINNER, FIRST): first_wins, (WINNER, SECOND): 1 - first_wins} | {(SCORE, id): chance for id, chance in scores.items()}
    return {result: min(max(round(PAID_BACK * 10 / chance) * WHOLE // 10, WHOLE), SETTINGS.oddsSuperiorLimit) for result, chance in results.items()}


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
    if offered.get((kind, request.betResult), WHOLE) <= WHOLE:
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
    if not 1 <= count <= SETTINGS.maxNote or bet["count"] + count > SETTINGS.maxNoteOnce:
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
              rivals.rival(game, bet["on"])["name"])


def give_back(game, bet):
    things = reward(Kind.NormalItem, SETTINGS.voucherID, bet["chits"]), reward(Kind.Diamond, 0, bet["count"] - bet["chits"])
    mail.send(game, "AllStar_Mail_BetBack", "AllStar_Mail_StakeBackText", [thing for thing in things if thing["rewardCount"]],
              rivals.rival(game, bet["on"])["name"])
