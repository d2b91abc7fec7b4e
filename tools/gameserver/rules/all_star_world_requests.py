"""What players of the championship between servers see and ask for: the ladder, cheering, blessings and prizes."""
import random

from fights import shown_skin
from kit import *
from rules.all_star_world import *
from rules.all_star_world_bets import bets
from rules.all_star_world_rounds import (MORE_CHEERS, MORE_FIGHTS, contenders, edition, fights_of, has_matches_left, log_entry,
                                         opponent, place, place_prize, prize, standing, tries)
from rules.functions import is_open
from rules.people import line_ups, matches, opponents, population, replays, who
from rules.role import buy_help, use_help

FUNCTION = 206
FIGHTS, CHEERS, BLESSING, CHEERING_REWARD, PLACE_REWARD, APPLAUSE, NOTICE = range(1, 8)  # what is asked for


# The qualifying.
def offered(game, state):
    """Some of those whom the player can challenge, and himself."""
    own = place(game)
    return sorted([*opponents.on_ladder(game, state["order"], own, OFFERED, REACH, state["batch"]), own])


def card(game, key, **more):
    """A player as the ladder and the battle for scores show him."""
    hero = first_hero(game, key)
    return who(game, key, team=fighters(game, key)).shown("CrossArenaRankBean", heroId=hero["heroId"], skinId=shown_skin(hero),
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
            request.roleId not in [state["order"][at - 1] for at in opponents.near_on_ladder(own, OFFERED, REACH)]):
        raise Refused()
    begin_to_earn(game, FOUGHT)
    report = replays.challenge(game, request.roleId, LADDER_WON, team(game), fighters(game, request.roleId))
    theirs = state["order"].index(request.roleId) + 1
    report["gained"] = max(own - theirs, 0) if report["won"] else 0
    if report["gained"]:
        state["order"][own - 1], state["order"][theirs - 1] = request.roleId, own_key(game)
    tries(game, MORE_FIGHTS).use()
    use_help(game, state)
    state.update(fought=state["fought"] + 1, rested=now() + SETTINGS.preliminaryBatInterval * 1000)
    yield from replays.outcome(game, report)
    yield told(game, QUALIFYING)


@rule
def CG_Cross_Receieve_AllStar_Arena_Box(game, request):
    state, stage = championship(game)
    if state["boxed"] or state["fought"] < SETTINGS.preliminaryTarget or not earns(game, FOUGHT, stage.cycle):
        raise Refused()
    state["boxed"] = 1
    yield "GC_Sys_Reward", {"rewardList": [game.give(*prize("preliminaryTargetReward"))]}
    yield told(game, QUALIFYING)


@rule
def CG_Cross_AllStar_Request_Arena_log(game, request):
    yield "GC_Cross_AllStar_Request_Arena_log", {"crossAllStarArenaLogBean": [
        who(game, report["right"]).shown("CrossAllStarArenaLogBean", battleReportId=report["id"], isMe=1, rank=report["gained"],
                                         reportResult=int(report["won"]), lastBattleTime=now() - report["time"])
        for report in replays.reports(game, LADDER_WON)]}


@rule
def CG_Cross_AllStar_Request_Score_other(game, request):
    championship(game)
    shown = who(game, request.humanId).shown("ArenaInfo")
    yield "GC_Cross_AllStar_Request_Score_other", {
        "humanId": request.humanId, "listArenaInfo": shown["arenaHeroList"],
        "warLogList": [log_entry(game, fight) for fight in fights_of(game, request.humanId)]}


def honour(game):
    state, last = championship(game)[0], edition(game)
    applauded = APPLAUSES - state.get("applause", APPLAUSES)
    return "GC_Cross_AllStar_Honor", {
        "champHistoryCount": last, "isReceieve": int(bool(state.get("rewarded", 1)) or not state.get("place")),
        "levelWordCount": state.get("applause", 0), "wordPeopleCount": 1200 + last * 37 + applauded * SETTINGS.inspirePopularity,
        "userId": own_key(game)}


def former_winners(game, edition):
    """Of one before the player's time: strong players, each with another figure."""
    teams = {key: who(game, key).team for key in population.strangers()}
    strong = sorted(teams, key=lambda key: -line_ups.power(teams[key]))[:FIELD]
    figures = {teams[key][0]["heroId"]: key for key in random.Random(edition).sample(strong, len(strong))}
    return list(figures.values())[:3]


@rule
def CG_Cross_AllStar_Champ_History(game, request):
    if not 1 <= request.sort <= edition(game):
        raise Refused()
    known = game.state("world_all_star").get("editions", {}).get(str(request.sort))
    yield "GC_Cross_AllStar_Champ_History", {
        "sort": request.sort, "roleInfoList": [star(game, key) for key in known or former_winners(game, request.sort)]}


# Cheering.
@rule
def CG_Cross_AllStar_Rank(game, request):
    """1 ranks the ladder's best, 2 the contenders, 3 those who play in the round: the first three fight better in it."""
    state, stage = championship(game)
    players = contenders(game)
    if request.rankType == 3:
        round = SCHEDULE[stage.name][1]
        players = [key for match in state["matches"].values() if match["round"] == round for key in match["players"]]
    best = sorted(players, key=lambda key: (-popularity(game, key), key))
    yield "GC_Cross_AllStar_Rank", {"rankType": request.rankType, "rankList": [star(game, key) for key in best]}


@rule
def CG_Cross_AllStar_Inspire(game, request):
    state, stage = championship(game)
    status = SCHEDULE[stage.name][0]
    if not QUALIFYING <= status < OVER or not 1 <= request.inspireNum <= state["cheers"]:
        raise Refused()
    gained = SETTINGS.inspirePopularity * request.inspireNum
    if bonus(stage.cycle) == MORE_CHEERING:
        gained += gained * table("csaSpeciallyTemplateVO")[MORE_CHEERING].pro // WHOLE
    begin_to_earn(game, CHEERED)
    key = str(request.roleId)
    state["popularity"][key] = state["popularity"].get(key, 0) + gained
    tries(game, MORE_CHEERS).use(request.inspireNum)
    state["cheered"] += request.inspireNum
    yield told(game, status)


# What is bought or collected.
def buy(game, goods, count):
    if not 1 <= count <= 999:
        raise Refused()
    tries(game, goods).buy(count)


@rule
def CG_Cross_AllStar_Request_buy(game, request):
    state, stage = championship(game)
    status = SCHEDULE[stage.name][0]
    if request.buyId == FIGHTS:
        if status != QUALIFYING:
            raise Refused()
        buy(game, MORE_FIGHTS, request.count)
    elif request.buyId == CHEERS:
        if status == OVER:
            raise Refused()
        buy(game, MORE_CHEERS, request.count)
    elif request.buyId == BLESSING:
        if not has_matches_left(game) or request.count not in blessings(game) or not table("csaBuyBuffTemplateVO")[request.count].nextLvlId:
            raise Refused()
        next_level = table("csaBuyBuffTemplateVO")[request.count].nextLvlId
        buy_help(game, state, Kind.Diamond, 0, table("csaBuyBuffTemplateVO")[next_level].price)
        state["blessings"] = [next_level if id == request.count else id for id in blessings(game)]
    elif request.buyId == CHEERING_REWARD:
        if state["cheersPaid"] or state["cheered"] < SETTINGS.inspireNum or not earns(game, CHEERED, stage.cycle):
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


# What a stage tells.
def stage_record(game, asked):
    state, stage = championship(game)
    status, begin = SCHEDULE[stage.name][0], stage.start - offset(stage.name)
    end = sum(season.lengths) if stage.name == "over" else offset("over")  # then the next edition begins
    return {"nowStageId": status, "stageId": asked, "endTime": max(begin + end_of(asked) - now(), 0), "activityBeginTime": begin,
            "activityEndTime": begin + end - now(), "expiration": bonus(stage.cycle), "levelInspireTimes": state["cheers"],
            "haveInspireTimes": state["cheered"], "buyInspireTimes": state["cheersBought"],
            "isReceieveInspireReward": int(state["cheersPaid"] or not may_earn(game, CHEERED, stage.cycle)),
            "buffStr": "_".join(map(str, blessings(game)))}


def told(game, asked=NONE):
    """The answer that shows a stage of the championship; without one, that of this moment."""
    state, stage = championship(game)
    status, round, fight, progress = SCHEDULE[stage.name]
    asked = status if asked == NONE else asked
    record = {"crossAllStarStageBean": stage_record(game, asked)}
    if asked <= PREHEAT:
        return "GC_Cross_AllStar_Entrance", record | {"isOpen": 0}
    if asked <= QUALIFIED:
        return "GC_Cross_Prebattle_msg", record | qualification(game, state, stage, asked)
    if asked == SCORES:
        return "GC_Cross_Scorebattle_msg", record | score_battle(game, state, stage, fight, progress)
    record |= {"championStatus": progress, "myCrossRoleId": own_key(game), "championBttleNum": fight,
               "battleCountdown": stage.end - now()}
    if asked < FINAL_SHOWN:
        return "GC_Cross_Teambattle_msg", record | {"curRound": round, "teamGameList": shown_matches(game, state, False)}
    return "GC_Cross_Championbattle_msg", record | {
        "curRound": max(round, GROUP_ROUNDS + 1), "championGameList": shown_matches(game, state, True)}


def qualification(game, state, stage, asked):
    """The ladder: whom the player can challenge, or who has qualified in the end."""
    challenged = ladder(game, offered(game, state)) if asked == QUALIFYING else []
    is_over = asked == QUALIFIED and SCHEDULE[stage.name][0] >= QUALIFIED
    return {"canfightTimes": state["left"], "fightEndTime": max(state["rested"] - now(), 0), "fightTimes": state["fought"],
            "buyTimes": state["bought"], "isReceieve": int(state["boxed"] or not may_earn(game, FOUGHT, stage.cycle)),
            "expiration": bonus(stage.cycle), "crossArenaRankBean": challenged,
            "crossSucRankBean": ladder(game, range(1, SETTINGS.preliminaryOutletNum + 1)) if is_over else []}


def shown_matches(game, state, is_final):
    """Those of the groups or of the final rounds, with the player's open bets."""
    own_bets = {bet["group"]: [int(bet["on"] == key) for key in bet["players"]] for bet in bets(game) if bet["result"] == OPEN}
    chosen = [match for match in state["matches"].values() if (match["round"] > GROUP_ROUNDS) == is_final]
    return [matches.shown(match, [star(game, key) for key in match["players"]], own_bets.get(match["group"], (0, 0))) for match in chosen]


def score_battle(game, state, stage, fight, progress):
    scores, own, places = state["scores"], own_key(game), []
    if SCHEDULE[stage.name][0] >= SCORES:
        places = [card(game, key, rank=rank, score=scores.get(str(key), BEGUN_WITH)) for rank, key in enumerate(standing(game), 1)]
    shown = {"myScore": scores.get(str(own), BEGUN_WITH if own in contenders(game) else 0),
             "riseScore": scores.get(str(own), BEGUN_WITH) - BEGUN_WITH,
             "myPop": popularity(game, own), "myCrossRoleId": own, "myServerId": population.own_server(game), "period": progress,
             "countdown": stage.end - now(), "warLogList": [log_entry(game, entry) for entry in state["log"]],
             "crossArenaRankBean": places}
    if own not in contenders(game) or SCHEDULE[stage.name][0] != SCORES or progress == MATCHING:
        return shown
    other = opponent(game, fight)
    hero = first_hero(game, other)
    return shown | who(game, other).shown("GC_Cross_Scorebattle_msg", "target") | {
        "targetFrameId": 0, "targetScore": scores.get(str(other), BEGUN_WITH), "targetHeroId": hero["heroId"],
        "targetSkinId": shown_skin(hero), "targetPop": popularity(game, other), "targetServerName": 0}


@at_login
def GC_Cross_AllStar_Entrance(game):
    """The first word of the championship: the client asks for the stage that it names."""
    if is_open(game, FUNCTION):
        yield {"isOpen": 0, "crossAllStarStageBean": stage_record(game, PREHEAT)}


@at_login
def GC_Cross_AllStar_Honor(game):
    if is_open(game, FUNCTION):
        yield honour(game)[1]


@after("CG_Sys_GetTime")
def let_time_pass(game, name):
    """Neither do its prizes wait until the player looks at it."""
    if is_open(game, FUNCTION) and "order" in game.state("world_all_star"):
        championship(game)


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
