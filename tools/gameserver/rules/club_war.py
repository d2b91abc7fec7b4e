"""The club war: eight clubs meet in three rounds, and their members attack each other's cities for stars."""
import random

from clock import until_day
from kit import *
from rules import club, club_boss, club_members, mail
from rules.formation import team
from rules.friends import was_here
from rules.functions import is_open
from rules.people import line_ups, matches, replays, who
from rules.people.clubs import CLUB_NAMES
from rules.people.records import Membership
from rules.role import role

OPENED, FINISHED = 2, 3  # the status of the war
PREPARING, FIGHTING, ACCOUNTING = 1, 2, 3  # the phases of a round
WON = 43  # the status of a won attack
MOST_MEMBERS, STARS, ROUNDS, CLUBS = 20, 3, 3, 8
SAFE, BOLD = 6000, 13000  # how strong a city one looks for whose club is behind, or not, by his own power
PRIZES = (40, 80, 200)  # gems for a won round, if the player has readied his team or attacked in it
FUNCTION, CLUBS_FUNCTION = 115, 6  # the war opens with the player's level, and with the club's
MISSED = 2  # the last wars of which whoever was away still hears; who comes each day misses one at most
PHASES = {"preparing": PREPARING, "battle": FIGHTING, "result": ACCOUNTING}

# Minutes.
war = Stages("club_war", preparing_1=60, battle_1=240, result_1=30, preparing_2=60, battle_2=240, result_2=30,
             preparing_3=60, battle_3=240, result_3=30, peace=90)


def standing(game):
    """(the war's state, the round, its phase); peace belongs to the last one."""
    stage, own, state = war.now(game), club.own(game), game.state("club_war")
    name, _, number = stage.name.partition("_")
    round, phase = int(number or ROUNDS), PHASES.get(name, ACCOUNTING)
    if "cycle" in state:  # older saves don't say when it has begun
        state.setdefault("begun", begins(stage, state["cycle"]))
    if (state.get("cycle"), state.get("club")) != (stage.cycle, own["id"]):
        if state.get("club") == own["id"]:
            finish(game, state, stage)
            for cycle in range(max(state["cycle"] + 1, stage.cycle - MISSED), stage.cycle):
                begin_war(game, state, stage, cycle)
                finish(game, state, stage)
        came = state.get("cycle") == stage.cycle and phase != PREPARING
        begin_war(game, state, stage, stage.cycle)
        if came:  # from another club, for which he has fought in this round
            state.update(joined=max(state["joined"], round + 1), used={str(round): constants().clubWarChallengeNum})
    fight_on(game, state, round, phase)
    if phase != PREPARING:
        plan_attacks(game, state, round)
        attack_on(game, state, round)
    return state, round, phase


def begin_war(game, state, stage, cycle):
    own, last = club.own(game)["id"], state.get("champion", CLUB_NAMES[cycle % len(CLUB_NAMES)])
    stars = stars_won(state) if state.get("club") == own else {}
    state.clear()
    state.update(cycle=cycle, begun=begins(stage, cycle), club=own, last=last, joined=first_round(game, stage, cycle), rounds=[],
                 attacks=[], used={}, ready=0, stars=stars)
    others = [each["id"] for each in club.others(game)]
    begin_round(game, state, [own, *random.Random(f"{cycle} {own}").sample(others, CLUBS - 1)])


def battle(state, round):
    """When that of a round begins and ends."""
    begin = state["begun"] + (round - 1) * sum(war.lengths[:3]) + war.lengths[0]
    return begin, begin + war.lengths[1]


def fight_on(game, state, round, phase):
    while len(state["rounds"]) < round or phase == ACCOUNTING and not state["rounds"][round - 1]["winners"]:
        if not state["rounds"][-1]["winners"]:  # somebody may have seen the result
            plan_attacks(game, state, len(state["rounds"]))
            attack_on(game, state, len(state["rounds"]))
            with game.at(battle(state, len(state["rounds"]))[1]):
                end_round(game, state)
        if len(state["rounds"]) < round:
            begin_round(game, state, state["rounds"][-1]["winners"])


def finish(game, state, stage):
    """The war whose end the player has not seen. Of its other matches nobody will ever hear more than who has won them."""
    state["unseen"] = True
    state["joined"] = max(state.get("joined", 1), first_round(game, stage, state["cycle"]))
    fight_on(game, state, ROUNDS, ACCOUNTING)


def begins(stage, cycle):
    """When that war has begun."""
    return stage.start - sum(war.lengths[:war.names.index(stage.name)]) - (stage.cycle - cycle) * sum(war.lengths)


def first_round(game, stage, cycle):
    """The first round of that war whose result came after the player had joined the club."""
    begin = begins(stage, cycle)
    late = club.life(game).get("joined", begin) - begin
    return 1 + max(0, (late + war.lengths[2]) // sum(war.lengths[:3]))


def begin_round(game, state, clubs):
    state["rounds"].append({"pairs": [clubs[at:at + 2] for at in range(0, len(clubs), 2)], "winners": [], "planned": False})


def pair_of(state, round, id):
    """A club and the one that it meets, the player's own before the other."""
    pair = next((pair for pair in state["rounds"][round - 1]["pairs"] if id in pair), [])
    return sorted(pair, key=lambda id: id != state["club"])


def own_pair(state, round):
    """None once the player's club has lost."""
    return pair_of(state, round, state["club"])


def club_with(game, id):
    return next(each for each in (club.own(game), *club.others(game)) if each["id"] == id)


def members(game, id):
    """Those who fight for a club. The player does, however many came before him."""
    if id != club.own(game)["id"]:
        return club.keys_in(game, club.place_of(id))[:MOST_MEMBERS]
    own, keys = role(game)["roleKey"], [each["uid"] for each in club.life(game)["members"]]
    return keys[:MOST_MEMBERS] if own in keys[:MOST_MEMBERS] else [*keys[:MOST_MEMBERS - 1], own]


def line_up(game, key):
    return team(game) if key == role(game)["roleKey"] else who(game, key).team


def stars_for(fought):
    """The fewer heroes the attacker has lost, the more."""
    if not fought["iswin"]:
        return 0
    own = fought["myHeroList"]
    standing = sum(hero["hp"] > 0 for hero in own)
    return 1 + (3 * standing > len(own)) + (3 * standing > 2 * len(own))  # two for a third, three for two thirds


def plan_attacks(game, state, round):
    """When all others attack who come each day, in the course of the battle and whoever looks on."""
    current = state["rounds"][round - 1]
    if current["planned"]:
        return
    current["planned"] = True
    (begin, end), chance, order = battle(state, round), random.Random(f"{state['cycle']} {round}"), []  # whose club has the last word
    fought = [pair for pair in current["pairs"] if len(pair) > 1 and (state["club"] in pair or not state.get("unseen"))]
    for id in (id for pair in fought for id in pair):
        absent = role(game)["roleKey"], club.missed(game)
        attackers = [key for key in members(game, id) if key not in absent and club.away(game, key) < DAY]
        order += [((at + chance.random()) / (len(attackers) + 2), id, key) for at, key in enumerate(attackers, 1)]
    current["due"] = [[begin + int((end - begin) * share), id, key] for share, id, key in sorted(order)]


def attack_on(game, state, round):
    """Whose time has come attacks, of the cities with stars left, the one whose power is nearest to what he dares: more if
    his club leads without the player's attacks. So the others come out about even, and the player decides."""
    due = state["rounds"][round - 1].get("due", [])
    while due and due[0][0] <= now():
        moment, id, key = due.pop(0)
        with game.at(moment):
            attack(game, state, round, id, key)
        was_here(game, key, moment)


def attack(game, state, round, id, key):
    pair, own = pair_of(state, round, id), line_ups.power(line_up(game, key))
    open_cities = [each for each in members(game, next(each for each in pair if each != id)) if lost(state, round, each) < STARS]
    if not open_cities:
        return
    lead = sum(each["star"] * (1 if each["club"] == pair[0] else -1)
               for each in attacks(state, round, pair) if each["left"] != role(game)["roleKey"])
    dares = (lead >= -1) == (id == pair[0])  # one star less is even, since the first club wins a draw
    aim = own * (BOLD if dares else SAFE) // WHOLE
    target = min(open_cities, key=lambda each: abs(line_ups.power(line_up(game, each)) - aim))
    number = matches.begin(game, key, target, team(game), beaten=beaten(line_up(game, target), lost(state, round, target)))
    note_attack(state, round, id, key, target, number, matches.watched(game, number), game.moment)


def note_attack(state, round, id, attacker, target, number, fought, moment):
    """Returns the stars that it has won, of those which the city still had."""
    star = min(stars_for(fought), STARS - lost(state, round, target))
    state["attacks"].append({"id": number, "round": round, "club": id, "left": attacker, "right": target, "won": fought["iswin"],
                             "star": star, "kills": sum(hero["hp"] == 0 for hero in fought["enemyHeroList"]), "time": moment})
    return star


def attacks(state, round, clubs=()):
    """That have happened, the latest first: all, or those of these clubs."""
    seen = [each for each in state["attacks"] if each["round"] == round and each["time"] <= now() and (not clubs or each["club"] in clubs)]
    return sorted(seen, key=lambda each: -each["time"])


def stars_won(state):
    """By each member of the player's club in all rounds of this war, or until somebody has won one, in those of the last."""
    won = {}
    for each in state.get("attacks", []):
        if each["club"] == state["club"] and each["time"] <= now() and each["star"]:
            won[str(each["left"])] = won.get(str(each["left"]), 0) + each["star"]
    return won or state.get("stars", {})


def lost(state, round, key):
    """The stars that others have taken from a member's city."""
    return min(sum(each["star"] for each in attacks(state, round) if each["right"] == key), STARS)


def taken_by(game, state, round, id):
    """All stars that a club has taken."""
    attacked = {each["right"] for each in attacks(state, round) if each["club"] == id}
    return sum(lost(state, round, key) for key in attacked)


def end_round(game, state):
    """Whoever has changed clubs is paid for the rounds that he was there."""
    round = len(state["rounds"])
    current, pair, score = state["rounds"][-1], own_pair(state, round), [0, 0]
    for clubs in current["pairs"]:
        both = pair_of(state, round, clubs[0])
        first, *others = stars = [taken_by(game, state, round, id) for id in both]
        current["winners"].append(both[0] if not others or first >= max(*others, 1) else both[1])  # without a star nobody wins a draw
        if both == pair and others:
            score = stars
    if pair and round >= state.get("joined", 1) and game.moment <= club.let_go_at(game) and is_open(game, FUNCTION):
        took_part = state["used"].get(str(round)) or state["ready"] == round
        tell_result(game, round, state["club"] in current["winners"], score, PRIZES[round - 1] if took_part else 0)
    if round == ROUNDS:
        state["champion"] = club_with(game, current["winners"][0])["clubName"]


def tell_result(game, round, won, score, gems):
    """Unless the war is still locked for the club."""
    if club.own(game)["lv"] < table("ClubFunctionTemplateVO")[CLUBS_FUNCTION].openLv:
        return
    values, is_draw = (mail.Key(f"ClubWar_Stage{round}"), *score), score[0] == score[1]
    if not won:
        return mail.send(game, "club_war_mailLost", "club_war_mailLostDrawText" if is_draw else "club_war_mailLostText", [], *values)
    mail.send(game, "club_war_mailWon", "club_war_mailWonDrawText" if is_draw and score[0] else "club_war_mailWonText",
              [reward(Kind.Diamond, 0, gems), reward(Kind.WuExploit, 0, 100 * round)] if gems else [], *values)
    club_boss.drop(game, club_boss.siege(game), club_boss.SPOILS)


def info(game):
    state, round, phase = standing(game)
    stage = war.now(game)
    finished = stage.name == "peace"
    pair = not finished and own_pair(state, round) or state["rounds"][round - 1]["pairs"][0]  # of others, if the own club is out
    winners = state["rounds"][round - 1]["winners"]
    fought = attacks(state, round, pair)
    killers = {}
    for each in fought:
        killers[each["left"]] = killers.get(each["left"], 0) + each["kills"]
    return "GC_Show_Club_Fight_Info", {
        "round": round, "time": stage.end - now(), "clubFightStatus": FINISHED if finished else OPENED, "roundStatus": phase,
        "isEmbattle": int(state["ready"] == round), "clubId": next((id for id in pair if id in winners), 0),
        "battleNum": state["used"].get(str(round), 0), "groupClubInfo": [
            {"clubId": id, "clubName": club_with(game, id)["clubName"], "clubFlag": club_with(game, id)["clubFlag"],
             "lv": club_with(game, id)["lv"], "fightNum": sum(each["club"] == id for each in fought), "memberNum": len(members(game, id)),
             "star": taken_by(game, state, round, id)} for id in pair],
        "killHeroCount": [{"name": who(game, key).name, "killHeroCount": count} for key, count in killers.items() if count]}


@at_login
def GC_Show_Club_Fight_Info(game):
    if role(game)["clubId"]:
        yield info(game)[1]


@after("CG_Sys_GetTime")
def let_time_pass(game, name):
    """The prizes of a round don't wait until the player looks at the war."""
    if game.login.dots and role(game)["clubId"]:  # without them the login is under way
        standing(game)


@club.at_parting
def hear_of_last_rounds(game):
    if "cycle" in game.state("club_war"):
        standing(game)


@after("CG_Enter_Club")
def tell_of_war(game, name):
    """Whoever is new in the club hears of its war in the hall."""
    game.push(*info(game))


@rule
def CG_Show_Club_Fight_Info(game, request):
    yield info(game)


def club_of(game, short_id):
    """The war names clubs by the low half of their ids."""
    ids = [club.own(game)["id"]] + [each["id"] for each in club.others(game)]
    return next((id for id in ids if id & 0xFFFFFFFF == short_id & 0xFFFFFFFF), ids[0])


@rule
def CG_Club_Fight_Member_Info(game, request):
    state, round, _ = standing(game)
    id = club_of(game, request.clubId)
    yield "GC_Club_Fight_Member_Info", {"ClubMemberInfo": [
        who(game, key).shown("ClubFightMemberInfo", clubId=id, position=at, star=lost(state, round, key))
        for at, key in enumerate(members(game, id), 1)]}


def pet_of(game, key):
    """The id of the one that defends a member's city with his heroes."""
    return who(game, key).pet.get("petId", 0)


def beaten(heroes, stars):
    """How many of a city's heroes, the first ones. Somebody stands as long as there is a star to take."""
    return len(heroes) if stars >= STARS else min(-(-len(heroes) * stars // STARS), max(len(heroes) - 1, 0))


def defenders(game, key, stars):
    heroes = line_up(game, key)
    fallen = beaten(heroes, stars)
    return [{"heroId": hero["heroId"], "lv": hero["lv"], "star": table("HeroTemplateVO")[hero["heroId"]].star // 10_000,
             "stepLv": hero.get("stepLv", 0), "status": int(at < fallen), "pvpIndex": at} for at, hero in enumerate(heroes)]


@rule
def CG_Club_Fight_Member_Detail_Info(game, request):
    id = club_of(game, request.clubId)
    yield "GC_Club_Fight_Member_Detail_Info", {"ClubMemberInfo": [
        who(game, key).shown("ClubFightMemberDetailInfo", cludId=id, position=at, petId=pet_of(game, key),
                             heroList=defenders(game, key, 0))
        for at, key in enumerate(members(game, id), 1)]}


def shown_attack(game, each):
    left, right = who(game, each["left"]), who(game, each["right"])
    left.team, right.team = line_up(game, left.key), line_up(game, right.key)
    return {"cludId": each["club"], "uid": left.key, "name": left.name, "lv": left.level, "vipLv": left.vip,
            "fightPower": left.power, "uuid": right.key, "uName": right.name, "uVipLv": right.vip, "uLv": right.level,
            "UFightPower": right.power, "star": each["star"], "result": int(each["won"]), "time": each["time"],
            "reportId": each["id"]}


def city(game, state, round, key):
    return "GC_Club_Fight_City_Info", {
        "uid": key, "petId": pet_of(game, key), "heroInfo": defenders(game, key, lost(state, round, key)),
        "fightInfo": [shown_attack(game, each) for each in attacks(state, round) if each["right"] == key]}


@rule
def CG_Club_Fight_City_Info(game, request):
    state, round, _ = standing(game)
    yield city(game, state, round, request.uid)


def match(game, state, round, pair, group):
    """Two clubs and their result, as messages tell of them. An odd club has nobody to meet."""
    first, second = club_with(game, pair[0]), club_with(game, pair[1]) if len(pair) > 1 else None
    winners = state["rounds"][round - 1]["winners"]
    stars = [taken_by(game, state, round, id) for id in pair] + [0]
    return {"round": round, "groupId": group, "clubId1": pair[0], "clubName1": first["clubName"], "clubFlag1": first["clubFlag"],
            "star1": stars[0], "winClubId": next((id for id in pair if id in winners), 0)} | (
        {"clubId2": pair[1], "clubName2": second["clubName"], "clubFlag2": second["clubFlag"], "star2": stars[1]} if second else {})


@rule
def CG_Club_Fight_Match_Info(game, request):
    state, _, _ = standing(game)
    yield "GC_Club_Fight_Match_Info", {"clubName": state["last"], "matchInfos": [
        match(game, state, round, pair, group) for round, each in enumerate(state["rounds"], 1)
        for group, pair in enumerate(each["pairs"], 1)]}


@rule
def CG_Club_Fight_Info(game, request):
    state, round, _ = standing(game)
    id, pairs = club_of(game, request.clunId), state["rounds"][round - 1]["pairs"]
    group = next((group for group, pair in enumerate(pairs, 1) if id in pair), None)
    if not group:
        raise Refused()
    yield "GC_Club_Fight_Info", {"matchInfos": match(game, state, round, pairs[group - 1], group),
                                 "fightInfo": [shown_attack(game, each) for each in attacks(state, round, pairs[group - 1])]}


@rule
def CG_Club_Fight_Embattle_Hero(game, request):
    state, round, phase = standing(game)
    if phase != PREPARING or not own_pair(state, round):
        raise Refused()
    state["ready"] = round
    yield "GC_Club_Fight_Embattle_Hero"
    yield info(game)


@rule
def CG_Club_Fight_battle(game, request):
    state, round, phase = standing(game)
    pair, used = own_pair(state, round), state["used"].get(str(round), 0)
    if phase != FIGHTING or len(pair) < 2 or used >= constants().clubWarChallengeNum or request.uuid not in members(game, pair[1]) \
            or lost(state, round, request.uuid) >= STARS:
        raise Refused()
    heroes = line_up(game, request.uuid)
    report = replays.challenge(game, request.uuid, WON, others=heroes[beaten(heroes, lost(state, round, request.uuid)):])
    state["used"][str(round)] = used + 1
    stars = note_attack(state, round, pair[0], role(game)["roleKey"], request.uuid, report["id"], replays.replayed(game, report), now())
    merit, week = game.state("club_war_merit"), str(this_week())
    merit[week] = merit.get(week, 0) + 10 * stars
    rewards = [game.give(Kind.WuExploit, 0, 20 + 20 * stars), game.give(Kind.ClubContribute, 0, 10)]
    yield "GC_Club_Fight_battle"
    yield info(game)
    yield city(game, state, round, request.uuid)
    yield from replays.outcome(game, report, rewards)


@replays.reports_of(WON)
def attack_again(game, id):
    """Those from before fights of others were kept are gone."""
    if any(each["id"] == id for each in game.state("club_war").get("attacks", [])) and not matches.is_kept(game, id) \
            and all(each["id"] != id for each in replays.reports(game, WON)):
        raise Refused(GONE)
    return matches.watched(game, id)


@rule
def CG_Club_Fight_Member_Star_Info(game, request):
    won = stars_won(standing(game)[0])
    yield "GC_Club_Fight_Member_Star_Info", {"clubMemberList": [
        club_members.shown_member(game, each) | {"clubFightStar": won.get(str(each["uid"]), 0)} for each in club.life(game)["members"]]}


def merit(id, week):
    """What a club's members have done for it in that week, without the player's part. It grows until the week is over."""
    left = until_day((week + 1) * 7 + 1) / (7 * DAY)
    return int(random.Random(f"{week} {id}").randrange(60, 420) * min(max(0, 1.05 - left), 1))


@rule
def CG_Show_Week_Contribute_Rank(game, request):
    """Of this week or the last one."""
    own, week = club.own(game), this_week() - (request.rankType > 0)
    mine = (0 if club.is_young(game) else merit(own["id"], week)) + game.state("club_war_merit").get(str(week), 0)
    clubs = [(mine, own | club.own_leader(game))] + [(merit(each["id"], week), each) for each in club.others(game)]
    clubs.sort(key=lambda entry: -entry[0])
    yield "GC_Show_Week_Contribute_Rank", {"rankType": request.rankType, "contribute": mine, "rankList": [
        {"clubId": each["id"], "clubRank": rank, "contribute": merit, "clubLevel": each["lv"], "clubName": each["clubName"],
         "leaderName": each["leadName"], "vipLevel": each["leadVip"], **{name: each[name] for name in Membership._fields}}
        for rank, (merit, each) in enumerate(clubs, 1)]}
