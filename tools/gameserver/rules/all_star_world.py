"""The championship between servers: a qualifying ladder, a battle for scores, groups and a final. The player fights for a
place on the ladder himself; from then on the server fights with his team, and he cheers, bets and buys blessings."""
import functools
import random

from kit import *
from rules import formation, mail
from rules.shared import matches, replays, rivals
from rules.role import role

FUNCTION = 206
SETTINGS = table("csaConstantTemplateVO").rows[0]
MINUTE = 60_000
NONE, PREHEAT, QUALIFYING, QUALIFIED, SCORES, DRAW, GROUPS_SHOWN, GROUPS, FINAL_SHOWN, FINAL, OVER = -1, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10
MATCHES = {1: range(1, 17), 2: range(17, 25), 3: range(25, 29), 4: (29, 30), 5: (31, 32)}  # of each round
GROUP_ROUNDS, THIRD_PLACE = 3, 32
LADDER_WON, TEAM = 64, "104"  # the status of a won qualifying fight; the team's battle type
LAST_PLACES = {3: 8, 2: 16, 1: 32}  # of those who have lost in a round of the groups
FIELD, OFFERED, REACH = 32, 4, 12  # players of the groups; rivals on the ladder, and how far up they stand
MATCHING, WAITING, FIGHTING = 1, 2, 3  # the state of a fight for scores
GAINED, LOST, BEGUN_WITH = 30, 10, 100  # scores
PREPARING, UNDER_WAY = 1, 2  # the state of a round's fights
CHEERS, BLESSING, CHEERING_REWARD, PLACE_REWARD, APPLAUSE, NOTICE = 2, 3, 4, 5, 6, 7  # what is asked for
MATCH, CHAMPION = 0, 1  # kinds of bets
CHAMPION_ROUND = 7  # its rows of the table
OPEN, RIGHT, WRONG = 0, 1, 2  # a bet
APPLAUSES, KEPT_BETS = 3, 60
MORE_CHEERING, MORE_FOR_BETS, MORE_FOR_PLACES = 1, 2, 3  # the bonus of an edition

SCHEDULE = {}  # a stage of the clock: (the championship's stage, round, fight, its state)


def stages():
    """Each with its length in minutes."""
    def between(first, last):
        return (SETTINGS[last] - SETTINGS[first]) / MINUTE

    def stage(name, minutes, status, round=0, fight=0, state=0):
        SCHEDULE[name] = status, round, fight, state
        return name, minutes

    yield stage("preheat", between("stage1", "stage2"), PREHEAT)
    yield stage("qualifying", between("stage2", "stage3"), QUALIFYING)
    yield stage("qualified", between("stage3", "stage4"), QUALIFIED)
    for fight in range(1, SETTINGS.pointMatchNum + 1):
        for name, share, state in ("matching", 1, MATCHING), ("waiting", 2, WAITING), ("scoring", 1, FIGHTING):
            yield stage(f"{name}_{fight}", between("stage4", "drawSynchroTime") / SETTINGS.pointMatchNum * share / 4, SCORES, 0, fight, state)
    third = between("drawSynchroTime", "stage5") / 3
    yield stage("draw", third, DRAW, 1, 1, PREPARING)
    yield stage("team_1", 2 * third, GROUPS_SHOWN, 1, 1, PREPARING)
    for round in MATCHES:
        begin, end, next = (f"stage{3 + 2 * round + more}" for more in range(3))
        status = GROUPS if round <= GROUP_ROUNDS else FINAL
        for fight in range(1, matches.FIGHTS + 1):
            if fight > 1:
                yield stage(f"pause_{round}_{fight}", between(begin, end) / 5, status, round, fight, PREPARING)
            yield stage(f"fight_{round}_{fight}", between(begin, end) / 5, status, round, fight, UNDER_WAY)
        if round + 1 in MATCHES:
            yield stage(f"team_{round + 1}", between(end, next), FINAL_SHOWN if round == GROUP_ROUNDS else status, round + 1, 1, PREPARING)
    yield stage("over", between("stage14", "stage15"), OVER, 5, matches.FIGHTS)


season = Stages("world_all_star", **dict(stages()))


def begins(name):
    return lambda function: season.beginnings.setdefault(name, function)


def own_key(game):
    return role(game)["roleKey"]


def championship(game):
    """Its state once everything that has happened by now is in it, and the stage of the clock."""
    stage = season.now(game)
    return game.state("world_all_star"), stage


def team(game):
    """The player's, stronger by his blessings."""
    grown = {row.pro1: 1 + row.value1 / 10_000 for row in map(table("csaBuffTemplateVO").get, blessings(game)) if row}
    return [hero | {"attack": int(hero["attack"] * grown.get(1, 1)), "hp": int(hero["hp"] * grown.get(3, 1))}
            for hero in formation.team(game, TEAM)[:rivals.LINE_UP]]


def fighters(game, key):
    """Those who fight here for a player."""
    return team(game) if key == own_key(game) else rivals.line_up(game, key)


def first_hero(game, key):
    """Whose figure stands for the player."""
    return next(iter(fighters(game, key)), {"heroId": 0})


def blessings(game):
    return game.state("world_all_star").get("blessings", [100, 200])


# The qualifying.
@begins("preheat")
def begin_anew(game, stage):
    """Whoever stood high in the last edition begins there."""
    state = game.state("world_all_star")
    order = rivals.near(game, SETTINGS.preliminaryRank - 1)
    order.insert(min(state.get("ladderPlace", len(order) + 1), len(order) + 1) - 1, own_key(game))
    state.update(order=order, left=SETTINGS.preliminaryFree, fought=0, bought=0, boxed=0, rested=0, batch=0, blessings=[100, 200],
                 cheers=SETTINGS.inspireFreeNum, cheered=0, cheersBought=0, cheersPaid=0, popularity={}, scores={}, log=[],
                 matches={}, champion=0)


def place(game):
    return game.state("world_all_star")["order"].index(own_key(game)) + 1


def offered(game, state):
    """Some of those just above the player, and himself."""
    own = place(game)
    above = range(max(own - REACH, 1), own)
    chosen = random.Random(state["batch"] * 100 + own).sample(above, min(OFFERED, len(above)))
    return [*sorted(chosen), own]


def card(game, key, **more):
    hero = first_hero(game, key)
    return rivals.shown(game, key, "CrossArenaRankBean", team=fighters(game, key), heroId=hero["heroId"], skinId=hero.get("skinId", 0),
                        popularity=popularity(game, key), **more)


def ladder(game, places):
    order = game.state("world_all_star")["order"]
    return [card(game, order[at - 1], rank=at) for at in places]


@rule
def CG_Cross_AllStar_Arena_Update(game, request):
    state, stage = championship(game)
    if stage.name != "qualifying":
        raise Refused()
    state["batch"] += 1
    yield "GC_Cross_AllStar_Arena_Update", {"CrossArenaRankBean": ladder(game, offered(game, state))}


@rule
def CG_Cross_Challenge_AllStar(game, request):
    """Whoever beats a better-placed player takes his place."""
    state, stage = championship(game)
    own = place(game)
    if (stage.name != "qualifying" or state["left"] < 1 or now() < state["rested"] or
            request.roleId not in state["order"][:own - 1]):
        raise Refused()
    report, theirs = replays.challenge(game, request.roleId, LADDER_WON, team(game)), state["order"].index(request.roleId) + 1
    report["gained"] = own - theirs if report["won"] else 0
    if report["won"]:
        state["order"][own - 1], state["order"][theirs - 1] = request.roleId, own_key(game)
    state.update(left=state["left"] - 1, fought=state["fought"] + 1, rested=now() + SETTINGS.preliminaryBatInterval * 1000)
    yield from replays.outcome(game, report)
    yield told(game, QUALIFYING)


@rule
def CG_Cross_Receieve_AllStar_Arena_Box(game, request):
    state, _ = championship(game)
    if state["boxed"] or state["fought"] < SETTINGS.preliminaryTarget:
        raise Refused()
    state["boxed"] = 1
    yield "GC_Sys_Reward", {"rewardList": [game.give(*prize("preliminaryTargetReward"))]}
    yield told(game, QUALIFYING)


def prize(column):
    """Of the settings, which write it as id, kind, count."""
    id, kind, count = map(int, SETTINGS[column].split(","))
    return kind, id, count


def post_uncollected(game, *prizes):
    mail.send(game, "WorldStar_Mail_Kept", "WorldStar_Mail_KeptText", [reward(*each) for each in prizes])


def post_arrival(game, players, column, text):
    """What awaits those who come as far as one of the later parts."""
    if own_key(game) in players:
        mail.send(game, "WorldStar_Mail_Reached", text, [reward(*prize(column))])


@rule
def CG_Cross_AllStar_Request_Arena_log(game, request):
    yield "GC_Cross_AllStar_Request_Arena_log", {"crossAllStarArenaLogBean": [
        rivals.shown(game, report["right"], "CrossAllStarArenaLogBean", battleReportId=report["id"], isMe=1, rank=report["gained"],
                     reportResult=int(report["won"]), lastBattleTime=now() - report["time"])
        for report in replays.reports(game, LADDER_WON)]}


@begins("qualified")
def end_qualifying(game, stage):
    state = game.state("world_all_star")
    state["ladderPlace"] = place(game)
    if not state["boxed"] and state["fought"] >= SETTINGS.preliminaryTarget:
        state["boxed"] = 1
        post_uncollected(game, prize("preliminaryTargetReward"))
    post_prize(game, 1, place(game))


def post_prize(game, kind, place):
    row = next((row for row in table("csbRewardTemplateVO").where(activeStage=kind) if row.topLimit <= place <= row.lowerLimit), None)
    if row:
        mail.send(game, "WorldStar_Mail_Prize", "WorldStar_Mail_PrizeText", [reward(*each) for each in row.rewards], place)


# The battle for scores.
def contenders(game):
    return game.state("world_all_star")["order"][:SETTINGS.preliminaryOutletNum]


@begins("matching_1")
def begin_scores(game, stage):
    post_arrival(game, contenders(game), "pointMatchReward", "WorldStar_Mail_ReachedScores")


def opponent(game, fight):
    """Nobody meets the player twice."""
    others = [key for key in contenders(game) if key != own_key(game)]
    return others[fight * 7 % len(others)]


def score(fight, game, stage):
    """The player's own fight is fought; those of the others end by chance, as their strength lets expect."""
    state, chance = game.state("world_all_star"), random.Random(f"{stage.cycle}.{fight}")
    scores, strong = state["scores"], len(contenders(game))
    change = {}
    for at, key in enumerate(contenders(game)):
        change[key] = GAINED if chance.random() < 0.75 - at / strong / 2 else -LOST
    if own_key(game) in contenders(game):
        other = opponent(game, fight)
        id, winner = matches.meet(game, own_key(game), other, team(game))
        for key in own_key(game), other:
            change[key] = GAINED if key == winner else -LOST
        sides = [(key, scores.get(str(key), BEGUN_WITH)) for key in (own_key(game), other)]
        state["log"].append({"id": id, "round": fight, "time": stage.start, "won": winner == own_key(game), "sides": [
            {"key": key, "before": before, "after": before + change[key]} for key, before in sides]})
    for key, more in change.items():
        scores[str(key)] = scores.get(str(key), BEGUN_WITH) + more


def standing(game):
    """The contenders, the best score first."""
    scores = game.state("world_all_star")["scores"]
    return sorted(contenders(game), key=lambda key: -scores.get(str(key), BEGUN_WITH))


def log_entry(game, fight):
    own, other = fight["sides"]
    return (rivals.shown(game, own["key"], "CrossWarLogBean", team=fighters(game, own["key"])) |
            rivals.shown(game, other["key"], "CrossWarLogBean", "target") |
            {"lastScore": own["before"], "score": own["after"], "targetLastScore": other["before"], "targetScore": other["after"],
             "result": int(fight["won"]), "logId": fight["id"], "round": fight["round"], "battleTime": now() - fight["time"]})


@rule
def CG_Cross_AllStar_Request_Score_other(game, request):
    """The fights of another player are those that he had against the player."""
    state, _ = championship(game)
    shown = rivals.shown(game, request.humanId, "ArenaInfo")
    yield "GC_Cross_AllStar_Request_Score_other", {
        "humanId": request.humanId, "listArenaInfo": shown["arenaHeroList"],
        "warLogList": [log_entry(game, fight) for fight in state["log"] if request.humanId in [side["key"] for side in fight["sides"]]]}


# Groups and final.
@begins("draw")
def draw_groups(game, stage):
    state = game.state("world_all_star")
    if own_key(game) in standing(game):
        post_prize(game, 2, standing(game).index(own_key(game)) + 1)
    field = standing(game)[:FIELD]
    post_arrival(game, field, "groupMatchReward", "WorldStar_Mail_ReachedGroups")
    random.Random(stage.cycle).shuffle(field)
    state["matches"] = {str(group): matches.match(group, 1, field[2 * at:2 * at + 2]) for at, group in enumerate(MATCHES[1])}


def feeders(round, at):
    """The two matches whose players meet in this one."""
    return [MATCHES[round - 1][2 * at + side] for side in (0, 1)] if round < 5 else list(MATCHES[4])


def pair(round, game, stage):
    settle_bets(game, round - 1)
    played = game.state("world_all_star")["matches"]
    for at, group in enumerate(MATCHES[round]):
        goes_on = matches.loser if group == THIRD_PLACE else matches.winner
        played[str(group)] = matches.match(group, round, [goes_on(played[str(before)]) for before in feeders(round, at)])
    if round == GROUP_ROUNDS + 1:
        post_arrival(game, [key for group in MATCHES[round] for key in played[str(group)]["players"]], "championMatchReward",
                     "WorldStar_Mail_ReachedFinal")


def go_on(round, game, stage):
    for group in MATCHES[round]:
        matches.go_on(game, game.state("world_all_star")["matches"][str(group)], team(game))


for round in MATCHES:
    if round > 1:
        season.beginnings[f"team_{round}"] = functools.partial(pair, round)


@begins("over")
def crown(game, stage):
    state = game.state("world_all_star")
    settle_bets(game, 5)
    if place_prize(game):
        post_uncollected(game, *place_prize(game))
    if not state["cheersPaid"] and state["cheered"] >= SETTINGS.inspireNum:
        state["cheersPaid"] = 1
        post_uncollected(game, prize("inspireRewardID"))
    final, third = (state["matches"][str(group)] for group in MATCHES[5])
    best = [matches.winner(final), matches.loser(final), matches.winner(third), matches.loser(third)]
    state.setdefault("editions", {})[str(stage.cycle)] = best[:3]
    out_in = next((round for round in (3, 2, 1) if any(own_key(game) == matches.loser(state["matches"][str(group)])
                                                      for group in MATCHES[round])), None)
    state.update(place=best.index(own_key(game)) + 1 if own_key(game) in best else LAST_PLACES.get(out_in, 0),
                 rewarded=0, applause=APPLAUSES)


# How a fight has ended is known when it is over, and not while everybody waits for it.
for name, (status, round, fight, progress) in SCHEDULE.items():
    if status == SCORES and progress == FIGHTING:
        season.ends(name, functools.partial(score, fight))
    elif status in (GROUPS, FINAL) and progress == UNDER_WAY:
        season.ends(name, functools.partial(go_on, round))


def place_prize(game):
    """What the player's place in the last edition gives, until he has it."""
    state = game.state("world_all_star")
    row = next((row for row in table("csbRewardTemplateVO").where(activeStage=3)
                if row.topLimit <= state.get("place", 0) <= row.lowerLimit), None)
    if state.get("rewarded", 1) or not row:
        return []
    is_more = bonus(max(map(int, state["editions"]))) == MORE_FOR_PLACES
    more = table("csaSpeciallyTemplateVO")[MORE_FOR_PLACES].pro if is_more else 0
    return [(kind, id, count + count * more // 10_000) for kind, id, count in row.rewards]


def edition(game):
    """The last one that has a result."""
    _, stage = championship(game)
    return stage.cycle if stage.name == "over" else stage.cycle - 1


def honour(game):
    state, last = championship(game)[0], edition(game)
    return "GC_Cross_AllStar_Honor", {
        "champHistoryCount": last, "isReceieve": int(bool(state.get("rewarded", 1)) or not state.get("place")),
        "levelWordCount": state.get("applause", 0), "wordPeopleCount": 1200 + last * 37, "userId": own_key(game)}


@rule
def CG_Cross_AllStar_Champ_History(game, request):
    if not 1 <= request.sort <= edition(game):
        raise Refused()
    known = game.state("world_all_star").get("editions", {}).get(str(request.sort))
    best = known or random.Random(request.sort).sample(rivals.strangers(rivals.MANY), 3)
    yield "GC_Cross_AllStar_Champ_History", {"sort": request.sort, "roleInfoList": [star(game, key) for key in best]}


# Cheering.
def popularity(game, key):
    return key // rivals.STEP * 37 % 500 + game.state("world_all_star").get("popularity", {}).get(str(key), 0)


def blessed(game, key):
    return "_".join(map(str, blessings(game))) if key == own_key(game) else "101_201"


def star(game, key):
    return rivals.shown(game, key, "AllStarRoleInfo", team=fighters(game, key), popularity=popularity(game, key), buff=blessed(game, key))


@rule
def CG_Cross_AllStar_Rank(game, request):
    """1 ranks the ladder's best, 2 the contenders, 3 the players of the groups."""
    state, _ = championship(game)
    players = {key for match in state["matches"].values() for key in match["players"]} if request.rankType == 3 else contenders(game)
    best = sorted(players, key=lambda key: (-popularity(game, key), key))[:FIELD]
    yield "GC_Cross_AllStar_Rank", {"rankType": request.rankType, "rankList": [star(game, key) for key in best]}


@rule
def CG_Cross_AllStar_Inspire(game, request):
    state, stage = championship(game)
    status = SCHEDULE[stage.name][0]
    if not QUALIFYING <= status < OVER or not 1 <= request.inspireNum <= state["cheers"]:
        raise Refused()
    gained = SETTINGS.inspirePopularity * request.inspireNum
    if bonus(stage.cycle) == MORE_CHEERING:
        gained += gained * table("csaSpeciallyTemplateVO")[MORE_CHEERING].pro // 10_000
    key = str(request.roleId)
    state["popularity"][key] = state["popularity"].get(key, 0) + gained
    state.update(cheers=state["cheers"] - request.inspireNum, cheered=state["cheered"] + request.inspireNum)
    yield told(game, status)


def bonus(cycle):
    return cycle % 3 + 1


# What is bought or collected.
def tier(name, beyond, number):
    row = next((row for row in table(name).rows if row.buyNumUp <= number <= row.buyNumLower), None)
    return row or table(name)[SETTINGS[beyond]]


def buy(game, state, name, beyond, bought, count):
    if not 1 <= count <= 999:
        raise Refused()
    currency = table(name).rows[0]
    prices = [tier(name, beyond, state[bought] + number).price for number in range(1, count + 1)]
    game.pay(currency.itemType, currency.itemID, sum(prices))
    state[bought] += count


@rule
def CG_Cross_AllStar_Request_buy(game, request):
    state, stage = championship(game)
    status = SCHEDULE[stage.name][0]
    if request.buyId == 1:
        if status != QUALIFYING:
            raise Refused()
        buy(game, state, "csaBatNumTemplateVO", "crossAllStarArenaBuyMaxId", "bought", request.count)
        state["left"] += request.count
    elif request.buyId == CHEERS:
        buy(game, state, "csaInspireNumTemplateVO", "inspireBuyMaxId", "cheersBought", request.count)
        state["cheers"] += request.count
    elif request.buyId == BLESSING:
        if request.count not in blessings(game) or not table("csaBuyBuffTemplateVO")[request.count].nextLvlId:
            raise Refused()
        next_level = table("csaBuyBuffTemplateVO")[request.count].nextLvlId
        game.pay(Kind.Diamond, 0, table("csaBuyBuffTemplateVO")[next_level].price)
        state["blessings"] = [next_level if id == request.count else id for id in blessings(game)]
    elif request.buyId == CHEERING_REWARD:
        if state["cheersPaid"] or state["cheered"] < SETTINGS.inspireNum:
            raise Refused()
        state["cheersPaid"] = 1
        yield "GC_Sys_Reward", {"rewardList": [game.give(*prize("inspireRewardID"))]}
    elif request.buyId == PLACE_REWARD:
        rewards = place_prize(game)
        if not rewards:
            raise Refused()
        state["rewarded"] = 1
        yield "GC_Sys_Reward", {"rewardList": game.give_all(rewards)}
    elif request.buyId == APPLAUSE:
        if not state.get("applause"):
            raise Refused()
        state["applause"] -= 1
    elif request.buyId != NOTICE:
        raise Refused()
    if request.buyId in (PLACE_REWARD, APPLAUSE):
        yield honour(game)
    yield told(game, status)


# Bets.
def bets(game):
    return game.state("world_all_star").setdefault("bets", [])


def price(round, kind):
    return table("csbBettingTemplateVO").where(BettingRotation=round, bettingType=kind)[0]


def settle_bets(game, round):
    state, champion = game.state("world_all_star"), None
    if round == 5:
        final = state["matches"][str(MATCHES[5][0])]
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
        if won:
            cycle = game.state("schedules")["world_all_star"]["cycle"]
            more = table("csaSpeciallyTemplateVO")[MORE_FOR_BETS].pro if bonus(cycle) == MORE_FOR_BETS else 0
            mail.send(game, "WorldStar_Mail_Bet", "WorldStar_Mail_BetText", [
                reward(kind, id, count + count * more // 10_000) for kind, id, count in price(bet["round"], bet["kind"]).rewards],
                rivals.rival(game, bet["on"])["name"])


def bet_entry(game, bet):
    """Whoever is backed as the champion stands alone until the final is over."""
    entry = {"period": bet["round"], "time": bet["time"], "groupId": bet["group"], "betResult": 1 + bet["players"].index(bet["on"]),
             "betNum": bet["count"], "resultStatus": bet["result"]}
    for side, key in zip(("home", "guest"), bet["players"]):
        entry |= rivals.shown(game, key, "CrossAllStarBetLog", side) | {f"{side}HeadImage": rivals.rival(game, key)["frame"]}
    if len(bet["players"]) > 1:
        entry["guesFightPower"] = rivals.power(rivals.line_up(game, bet["players"][1]))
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
        yield place_bet(game, request, CHAMPION_ROUND, 0, [request.roleKey])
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
    """Until the first round is over."""
    cycle_begin = stage.start - offset(stage.name)
    return max(cycle_begin + SETTINGS.stage6 - now(), 0) if SCHEDULE[stage.name][0] >= DRAW else 0


def champion_guess(game):
    state, stage = championship(game)
    return "GC_Cross_AllStar_GuessChampion", {"endTime": champion_left(stage), "championId": state["champion"]}


@rule
def CG_Cross_AllStar_GuessChampion(game, request):
    yield champion_guess(game)


# What a stage tells.
def offset(name):
    """When it begins within an edition, in milliseconds."""
    return sum(season.lengths[:season.names.index(name)])


def end_of(status):
    """When the championship's stage ends within an edition."""
    return max(offset(name) + season.lengths[season.names.index(name)] for name, (each, *_) in SCHEDULE.items() if each == status)


def stage_record(game, asked):
    state, stage = championship(game)
    status, begin = SCHEDULE[stage.name][0], stage.start - offset(stage.name)
    return {"nowStageId": status, "stageId": asked, "endTime": max(begin + end_of(asked) - now(), 0), "activityBeginTime": begin,
            "activityEndTime": begin + sum(season.lengths) - now(), "expiration": bonus(stage.cycle), "levelInspireTimes": state["cheers"],
            "haveInspireTimes": state["cheered"], "buyInspireTimes": state["cheersBought"],
            "isReceieveInspireReward": state["cheersPaid"], "buffStr": "_".join(map(str, blessings(game)))}


def told(game, asked=NONE):
    """The answer that shows a stage of the championship; without one, that of this moment."""
    state, stage = championship(game)
    status, round, fight, progress = SCHEDULE[stage.name]
    asked = status if asked == NONE else asked
    record = {"crossAllStarStageBean": stage_record(game, asked)}
    if asked <= PREHEAT:
        return "GC_Cross_AllStar_Entrance", record | {"isOpen": 1}
    if asked <= QUALIFIED:
        qualified = ladder(game, range(1, SETTINGS.preliminaryOutletNum + 1)) if asked == QUALIFIED and status >= QUALIFIED else []
        return "GC_Cross_Prebattle_msg", record | {
            "canfightTimes": state["left"], "fightEndTime": max(state["rested"] - now(), 0), "fightTimes": state["fought"],
            "buyTimes": state["bought"], "isReceieve": state["boxed"], "expiration": bonus(stage.cycle), "crossSucRankBean": qualified,
            "crossArenaRankBean": ladder(game, offered(game, state)) if asked == QUALIFYING else []}
    if asked == SCORES:
        return "GC_Cross_Scorebattle_msg", record | score_battle(game, state, stage, fight, progress)
    is_final = asked >= FINAL_SHOWN
    shown = [match for match in state["matches"].values() if (match["round"] > GROUP_ROUNDS) == is_final]
    shown_round = max(round, 4) if is_final else round
    own_bets = {bet["group"]: [int(bet["on"] == key) for key in bet["players"]] for bet in bets(game) if bet["result"] == OPEN}
    games = [matches.shown(game, match, own_bets.get(match["group"], (0, 0)), team=functools.partial(fighters, game),
                           popularity=functools.partial(popularity, game), buff=functools.partial(blessed, game)) for match in shown]
    return "GC_Cross_Championbattle_msg" if is_final else "GC_Cross_Teambattle_msg", record | {
        "championStatus": progress, "myCrossRoleId": own_key(game), "curRound": shown_round, "championBttleNum": fight,
        "battleCountdown": stage.end - now(), "championGameList" if is_final else "teamGameList": games}


def score_battle(game, state, stage, fight, progress):
    scores, own = state["scores"], own_key(game)
    shown = {"myScore": scores.get(str(own), 0), "riseScore": scores.get(str(own), BEGUN_WITH) - BEGUN_WITH, "myPop": popularity(game, own),
             "myCrossRoleId": own, "myServerId": 1, "period": progress, "countdown": stage.end - now(),
             "warLogList": [log_entry(game, entry) for entry in state["log"]],
             "crossArenaRankBean": [card(game, key, rank=at, score=scores.get(str(key), BEGUN_WITH)) for at, key in enumerate(standing(game), 1)]
             if SCHEDULE[stage.name][0] >= SCORES else []}
    if own not in contenders(game) or SCHEDULE[stage.name][0] != SCORES or progress == MATCHING:
        return shown
    other = opponent(game, fight)
    return shown | rivals.shown(game, other, "GC_Cross_Scorebattle_msg", "target") | {
        "targetFrameId": 0, "targetScore": scores.get(str(other), BEGUN_WITH), "targetHeroId": first_hero(game, other)["heroId"],
        "targetPop": popularity(game, other), "targetServerName": 0}


def has_level(game):
    return role(game)["lv"] >= table("NewFunctionTemplateVO")[FUNCTION].openLv


@at_login
def GC_Cross_AllStar_Entrance(game):
    """The first word of the championship: the client asks for the stage that it names."""
    if has_level(game):
        yield {"isOpen": 1, "crossAllStarStageBean": stage_record(game, PREHEAT)}


@at_login
def GC_Cross_AllStar_Honor(game):
    if has_level(game):
        yield honour(game)[1]


@rule
def CG_Cross_AllStar_Entrance(game, request):
    yield told(game, PREHEAT)


@rule
def CG_Cross_AllStar_Request_stage_info(game, request):
    if request.stageId != NONE and not PREHEAT <= request.stageId <= OVER:
        raise Refused()
    if championship(game)[1].name == "over":
        yield honour(game)  # for those who have watched the end
    yield told(game, request.stageId)
