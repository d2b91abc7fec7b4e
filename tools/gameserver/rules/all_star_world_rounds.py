"""The rounds of the championship between servers: what each stage begins with, and how its fights end."""
import functools
import random
import typing

from kit import *
from rules import mail
from rules.all_star_world import *
from rules.all_star_world_bets import settle_bets
from rules.people import matches, opponents, who
from rules.role import Tries, pay_back_help, use_help

AS_THEY_STAND = 0.6  # how often the better-placed one of two contenders wins
LAST_PLACES = {3: 8, 2: 16, 1: 32}  # of those who have lost in a round of the groups


class Goods(typing.NamedTuple):
    """What is sold for gems, and dearer the more of it one has bought."""
    left: str  # where the state counts what can still be used
    bought: str
    table: str
    beyond: str  # the setting that names the row for all later ones


MORE_FIGHTS = Goods("left", "bought", "csaBatNumTemplateVO", "crossAllStarArenaBuyMaxId")
MORE_CHEERS = Goods("cheers", "cheersBought", "csaInspireNumTemplateVO", "inspireBuyMaxId")


# The qualifying.
@begins("preheat")
def begin_anew(game, stage):
    """Whoever stood high in the last edition begins there."""
    state = game.state("world_all_star")
    with game.at(stage.start):
        order = opponents.near(game, SETTINGS.preliminaryRank - 1)
    order.insert(min(state.get("ladderPlace", len(order) + 1), len(order) + 1) - 1, own_key(game))
    # left: fights that he still has; bought: those he has bought; boxed: whether he has the prize for fighting often;
    # rested: when he may fight again; batch: how often he has asked for other rivals.
    state.update(order=order, left=SETTINGS.preliminaryFree, fought=0, bought=0, boxed=0, rested=0, batch=0,
                 blessings=list(FIRST_BLESSINGS), cheers=SETTINGS.inspireFreeNum, cheered=0, cheersBought=0,
                 cheersPaid=0, popularity={}, scores={}, log=[], others=[], matches={}, champion=0)


def has_fought(game, stage):
    """In this edition's qualifying. Of the sample players who begin after it, their files say so."""
    state = game.state("world_all_star")
    return state["fought"] > 0 or state.get("foughtIn") == stage.cycle


def place(game):
    """The player's, on the qualifying ladder."""
    return game.state("world_all_star")["order"].index(own_key(game)) + 1


def prize(column):
    """Of the settings, which write it as id, kind, count."""
    id, kind, count = map(int, SETTINGS[column].split(","))
    return kind, id, count


def post_uncollected(game, *prizes):
    mail.send(game, "WorldStar_Mail_Kept", "WorldStar_Mail_KeptText", [reward(*each) for each in prizes])


def tries(game, goods):
    rows = table(goods.table)
    prices = [row.price for row in rows.rows for _ in range(row.buyNumUp, row.buyNumLower + 1)] + [rows[SETTINGS[goods.beyond]].price]
    return Tries(game, game.state("world_all_star"), prices, count=goods.left, bought=goods.bought)


def post_arrival(game, stage, players, column, text):
    """What awaits those who come as far as one of the later parts."""
    if own_key(game) in players and earns(game, FOUGHT, stage.cycle):
        mail.send(game, "WorldStar_Mail_Reached", text, [reward(*prize(column))])


@begins("qualified")
def end_qualifying(game, stage):
    """Whoever hasn't fought begins at his place the next time, but leaves it to others now."""
    state = game.state("world_all_star")
    state["ladderPlace"] = place(game)
    tries(game, MORE_FIGHTS).pay_back("function_world_championship")
    if not has_fought(game, stage):
        state["order"].remove(own_key(game))
        state["order"].insert(max(state["ladderPlace"] - 1, SETTINGS.preliminaryOutletNum), own_key(game))
        return
    if not earns(game, FOUGHT, stage.cycle):
        return
    if not state["boxed"] and state["fought"] >= SETTINGS.preliminaryTarget:
        state["boxed"] = 1
        post_uncollected(game, prize("preliminaryTargetReward"))
    post_prize(game, LADDER_PRIZE, place(game))


def post_prize(game, kind, place):
    """Mails what this place brings, on the ladder or in the battle for scores."""
    text = {LADDER_PRIZE: "WorldStar_Mail_LadderText", SCORES_PRIZE: "WorldStar_Mail_ScoresText"}[kind]
    mail.send_prize(game, "WorldStar_Mail_Prize", text, table("csbRewardTemplateVO").where(activeStage=kind), place)


# The battle for scores.
def contenders(game):
    return game.state("world_all_star")["order"][:SETTINGS.preliminaryOutletNum]


@begins("matching_1")
def begin_scores(game, stage):
    post_arrival(game, stage, contenders(game), "pointMatchReward", "WorldStar_Mail_ReachedScores")


def opponent(game, fight):
    """Nobody meets the player twice: going round in steps of 7 reaches everybody, as 7 doesn't divide their number."""
    others = [key for key in contenders(game) if key != own_key(game)]
    return others[fight * 7 % len(others)]


def meetings(game, fight):
    """Who meets in it: the player his opponent, and all others somebody who stands near them and whom they haven't met yet."""
    state, waiting = game.state("world_all_star"), standing(game)
    if own_key(game) in waiting:
        pair = own_key(game), opponent(game, fight)
        yield pair
        waiting = [key for key in waiting if key not in pair]
    met = {frozenset(side["key"] for side in each["sides"]) for each in state.get("others", [])}
    while len(waiting) > 1:
        first = waiting.pop(0)
        second = next((key for key in waiting if frozenset((first, key)) not in met), waiting[0])
        waiting.remove(second)
        yield first, second


def score(fight, game, stage):
    """The player's own fight is fought; those of the others end by chance, and mostly as they stand."""
    state, chance = game.state("world_all_star"), random.Random(f"{stage.cycle}.{fight}")
    scores, others = state["scores"], state.setdefault("others", [])
    for left, right in list(meetings(game, fight)):
        is_own, id = left == own_key(game), 0
        if is_own:
            use_help(game, state)
            id, winner = matches.meet(game, left, right, team(game), advantages(game, contenders(game)))
        else:
            winner = left if chance.random() < AS_THEY_STAND else right
        before = {key: scores.get(str(key), BEGUN_WITH) for key in (left, right)}
        after = {key: points + (GAINED if key == winner else -LOST) for key, points in before.items()}
        scores.update({str(key): points for key, points in after.items()})
        (state["log"] if is_own else others).append({
            "id": id, "round": fight, "time": stage.start, "won": winner == left,
            "sides": [{"key": key, "before": before[key], "after": after[key]} for key in (left, right)]})


def fights_of(game, key):
    """Those of a contender, the player's own among them. The others' are fought only when somebody looks."""
    state, better = game.state("world_all_star"), None
    fights = [fight for fight in state["log"] + state.get("others", []) if key in [side["key"] for side in fight["sides"]]]
    for fight in fights:
        if not fight["id"]:
            left, right = (side["key"] for side in fight["sides"])
            better = better or advantages(game, contenders(game))
            fight["id"] = matches.won_by(game, left if fight["won"] else right, left, right, better, fight["time"])
    return sorted(fights, key=lambda fight: fight["round"])


def standing(game):
    """The contenders, the best score first."""
    scores = game.state("world_all_star")["scores"]
    return sorted(contenders(game), key=lambda key: -scores.get(str(key), BEGUN_WITH))


def log_entry(game, fight):
    own, other = fight["sides"]
    return (who(game, own["key"], team=fighters(game, own["key"])).shown("CrossWarLogBean") |
            who(game, other["key"]).shown("CrossWarLogBean", "target") |
            {"lastScore": own["before"], "score": own["after"], "targetLastScore": other["before"], "targetScore": other["after"],
             "result": int(fight["won"]), "logId": fight["id"], "round": fight["round"], "battleTime": now() - fight["time"]})


# Groups and final.
@begins("draw")
def draw_groups(game, stage):
    state = game.state("world_all_star")
    if own_key(game) in standing(game) and earns(game, FOUGHT, stage.cycle):
        post_prize(game, SCORES_PRIZE, standing(game).index(own_key(game)) + 1)
    field = standing(game)[:FIELD]
    post_arrival(game, stage, field, "groupMatchReward", "WorldStar_Mail_ReachedGroups")
    random.Random(stage.cycle).shuffle(field)
    state["matches"] = {str(group): matches.match(group, 1, field[2 * at:2 * at + 2]) for at, group in enumerate(MATCHES[1])}


def has_matches_left(game):
    """Whoever doesn't come into the next part is out, as is whoever loses a match of the groups."""
    state, stage = championship(game)
    status, own = SCHEDULE[stage.name][0], own_key(game)
    if status < DRAW:
        return status < QUALIFIED or own in contenders(game)
    groups = [match for match in state["matches"].values() if match["round"] <= GROUP_ROUNDS and own in match["players"]]
    return status != OVER and bool(groups) and all(matches.winner(match) in (0, own) for match in groups)


def feeders(round, at):
    """The two matches whose players meet in this one."""
    return [MATCHES[round - 1][2 * at + side] for side in (0, 1)] if round < LAST_ROUND else list(MATCHES[LAST_ROUND - 1])


def pair(round, game, stage):
    """Sets the matches of a round, from the results of the one before."""
    settle_bets(game, round - 1)
    played = game.state("world_all_star")["matches"]
    for at, group in enumerate(MATCHES[round]):
        goes_on = matches.loser if group == THIRD_PLACE else matches.winner
        played[str(group)] = matches.match(group, round, [goes_on(played[str(before)]) for before in feeders(round, at)])
    if round == GROUP_ROUNDS + 1:
        finalists = [key for group in MATCHES[round] for key in played[str(group)]["players"]]
        post_arrival(game, stage, finalists, "championMatchReward", "WorldStar_Mail_ReachedFinal")


def go_on(round, game, stage):
    """Fights the next fight of each match of the round."""
    state = game.state("world_all_star")
    played = [state["matches"][str(group)] for group in MATCHES[round]]
    better = advantages(game, [key for match in played for key in match["players"]])
    for match in played:
        if own_key(game) in match["players"]:
            use_help(game, state)
        matches.go_on(game, match, team(game), better)


for round in MATCHES:
    if round > 1:
        season.beginnings[f"team_{round}"] = functools.partial(pair, round)


@begins("over")
def crown(game, stage):
    state = game.state("world_all_star")
    tries(game, MORE_CHEERS).pay_back("function_world_championship")
    pay_back_help(game, state, "function_world_championship")
    settle_bets(game, LAST_ROUND)
    if place_prize(game):
        post_uncollected(game, *place_prize(game))
    if not state["cheersPaid"] and state["cheered"] >= SETTINGS.inspireNum and earns(game, CHEERED, stage.cycle):
        state["cheersPaid"] = 1
        post_uncollected(game, prize("inspireRewardID"))
    final, third = (state["matches"][str(group)] for group in MATCHES[LAST_ROUND])
    best = [matches.winner(final), matches.loser(final), matches.winner(third), matches.loser(third)]
    state.setdefault("editions", {})[str(stage.cycle)] = best[:3]
    out_in = next((round for round in (3, 2, 1) if any(own_key(game) == matches.loser(state["matches"][str(group)])
                                                      for group in MATCHES[round])), None)
    state.update(place=best.index(own_key(game)) + 1 if own_key(game) in best else LAST_PLACES.get(out_in, 0),
                 rewarded=int(not earns(game, FOUGHT, stage.cycle)), applause=APPLAUSES)


# How a fight has ended is known when it is over, and not while everybody waits for it.
for name, (status, round, fight, progress) in SCHEDULE.items():
    if status == SCORES and progress == FIGHTING:
        season.ends(name, functools.partial(score, fight))
    elif status in (GROUPS, FINAL) and progress == UNDER_WAY:
        season.ends(name, functools.partial(go_on, round))


def place_prize(game):
    """What the player's place in the last edition gives, until he has it."""
    state = game.state("world_all_star")
    row = next((row for row in table("csbRewardTemplateVO").where(activeStage=PLACE_PRIZE)
                if row.topLimit <= state.get("place", 0) <= row.lowerLimit), None)
    if state.get("rewarded", 1) or not row:
        return []
    is_more = bonus(max(map(int, state["editions"]))) == MORE_FOR_PLACES
    more = table("csaSpeciallyTemplateVO")[MORE_FOR_PLACES].pro if is_more else 0
    return [(kind, id, count + count * more // WHOLE) for kind, id, count in row.rewards]


def edition(game):
    """The last one that has a result."""
    _, stage = championship(game)
    return stage.cycle if stage.name == "over" else stage.cycle - 1
