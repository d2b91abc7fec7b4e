"""The twin towers: two teams fight each level at once, and both must win. An attempt costs a key."""
from kit import *
from rules import formation, heroes, pets, rankings
from rules.people import Monsters, Player, line_ups, records, replays, who
from rules.role import Tries, role

TEAMS = 15, 16  # the battle types of the two teams
BOSS = 2  # a kind of opponent, which is far from what it is in a siege:
SHARES = {"hp": 0.35, "attack": 0.06, "armor": 0.2}
GROWTH = 1.24, 0.18  # which grow with the level, so that a boss asks for as much as the team below him
ATTACK, HEALTH = 1, 2  # what a boon raises
WON = 80  # the status of a passed level, and the kind of its reports
CLAIMABLE, CLAIMED = 1, 2
DOT, CHAPTERS = 98, 2  # the dot, and its part that tells of the chapters
ROOMS_DOT = 103


def settings():
    return table("DoubleTowerConstantTemplateVO")[1]


def climb(game):
    """With the keys that were cut since."""
    state = game.state("twin_towers")
    fresh = {"level": 1, "cleared": 0, "keys": settings().powerLimit, "cut": now(), "claimed": []}
    state.update(fresh | state)
    made = max(now() - state["cut"], 0) // settings().powerTime
    state["cut"] += made * settings().powerTime
    state["keys"] = max(min(state["keys"] + made, settings().powerLimit), state["keys"])
    return state


def attempts(game):
    return Tries(game, climb(game), [settings().diamondNum], count="keys")


def today(game):
    return game.state("twin_towers_today", this_day)


def keys(game):
    state = climb(game)
    return {"physical": state["keys"], "physicalBuyTime": today(game).get("bought", 0), "lastPhysicalTime": state["cut"]}


def level_row(game):
    return table("DoubleTowerTemplateVO")[climb(game)["level"]]


def difficulty_of(level):
    return table("DoubleTowerDifficuTemplateVO")[table("DoubleTowerChapteTemplateVO")[level.chapter].difficultyLv]


def passers(game, level):
    """Those of the others who have passed it, as rankings.reached tells them."""
    known = rankings.reached(game, rankings.TWIN_TOWERS, level)
    return {key: moment for key, moment in known.items() if key != role(game)["roleKey"]}


def enemies(level, side, boons=()):
    kind = level[f"teamType{side}"]
    team = table("DoubleTowerRobotTemplateVO")[level[f"teamId{side}"]]
    found = []
    for at, id in enumerate(team.heroes, 1):
        robot = table("RobotHeroTemplateVO")[id]
        hero = heroes.computed({"key": at, "heroId": robot.heroID, "lv": robot.heroLv})
        if kind == BOSS:
            grown = GROWTH[0] + GROWTH[1] * level.ID
            hero.update({name: int(hero[name] * share * grown) for name, share in SHARES.items()})
        found.append(with_boons(hero, boons))
    return found


def with_boons(hero, ids):
    raised = dict(hero)
    for id in ids:
        boon = table("DoubleTowerSpeciallyTemplateVO")[id]
        name = {ATTACK: "attack", HEALTH: "hp"}[boon.type1]
        raised[name] = raised[name] * (100 + boon.value1) // 100
    return raised


def guard(game, level, side, boons=()):
    """The enemies of one side. The first of them lends his face, as beside the line-up."""
    team = enemies(level, side, boons)
    return Monsters(game, 0, name=("TwinTowers_Vanguard", "TwinTowers_Rearguard")[side - 1],
                    face=table("HeroTemplateVO")[team[0]["heroId"]].piture, team=team)


def weakest(game, level, known):
    """Of those who have passed a level, the one with the least power, and that."""
    power = {key: sum(map(line_ups.power, passers_teams(game, level, key))) for key in known}
    return min(power.items(), key=lambda each: each[1])


@rule
def CG_Show_TeamClimb_Info(game, request):
    state = climb(game)
    known = list(passers(game, state["level"]))
    told = (known[0], weakest(game, level_row(game), known)[0]) if known else ()
    first, last = [who(game, key).name for key in told] or ("", "")
    yield "GC_Show_TeamClimb_Info", keys(game) | {
        "passId": state["level"], "isPlayer": state["cleared"], "peopleNum": len(known) + state["cleared"], "playerName": first,
        "lowestPlayerName": last}


@rule
def CG_Buy_TeamClimb_Physical(game, request):
    sold, count = today(game), request.buyPhysicalNum
    if climb(game)["cleared"] or not 0 < count <= settings().staminaTop - sold.get("bought", 0):
        raise Refused()
    attempts(game).buy(count)
    sold["bought"] = sold.get("bought", 0) + count
    yield "GC_Buy_TeamClimb_Physical", keys(game)


def chapters(game):
    state = climb(game)
    passed = state["level"] - 1 + state["cleared"]
    ends = {level.chapter: level.ID for level in table("DoubleTowerTemplateVO").rows}
    return {"passId": state["level"], "isPlayer": state["cleared"], "teamClimbSectionReward": [
        {"sectionId": chapter, "rewardState": CLAIMED if chapter in state["claimed"] else CLAIMABLE}
        for chapter, last in ends.items() if last <= passed]}


@rule
def CG_Show_Section_Reward(game, request):
    yield "GC_Show_Section_Reward", chapters(game)


@rule
def CG_Fetch_Section_Reward(game, request):
    claimable = {"sectionId": request.sectionId, "rewardState": CLAIMABLE}
    if claimable not in chapters(game)["teamClimbSectionReward"]:
        raise Refused()
    climb(game)["claimed"].append(request.sectionId)
    yield "GC_Sys_Reward", {"rewardList": game.give_all(table("DoubleTowerChapteTemplateVO")[request.sectionId].rewards)}
    yield "GC_Show_Section_Reward", chapters(game)


@dot(DOT)
def reward_waits(game):
    is_waiting = any(each["rewardState"] == CLAIMABLE for each in chapters(game)["teamClimbSectionReward"])
    return {CHAPTERS: is_waiting}


@rule
def CG_TeamClimb_Fight(game, request):
    """The second team only fights if the first one wins."""
    state, level = climb(game), level_row(game)
    difficulty = difficulty_of(level)
    teams = {team["battleType"]: formation.sent(game, team["heroKeys"]) for team in request.teamClimbBattleList}
    sides = [teams.get(kind, []) for kind in TEAMS]
    shared = {hero["key"] for hero in sides[0]} & {hero["key"] for hero in sides[1]}
    if (state["cleared"] or state["keys"] < settings().depletePower or shared
            or not all(0 < len(side) <= most for side, most in zip(sides, (difficulty.teamNum1, difficulty.teamNum2)))):
        raise Refused()
    attempts(game).use(settings().depletePower)
    fights = []
    for number, side in enumerate(sides, 1):
        own = [with_boons(hero, difficulty.playerLimitSpecially) for hero in side]
        others = guard(game, level, number, difficulty.robotLimitSpecially)
        fights.append(replays.recorded(game, game.new_key(), Player(game, team=own), others))
        if not fights[-1]["iswin"]:
            break
    is_passed = all(fight["iswin"] for fight in fights)
    rewards = []
    if is_passed:
        rewards = game.give_all(level.rewards)
        if "brought" not in today(game):
            today(game)["brought"] = True
            rewards += game.give_all(table("DoubleTowerAutoTemplateVO")[difficulty.hangReward].rewards)
        if level.ID == settings().maxImum:
            state["cleared"] = 1
            attempts(game).pay_back("function_twin_towers")
        else:
            state["level"] += 1
    yield "GC_TeamClimb_Fight"
    yield "GC_Grab_Result", {"status": WON + (not is_passed),
                             "rewardsList": [{"rewardDataList": summed(rewards)}] if rewards else []}
    for fight in fights:
        yield "GC_PVP_Battle", fight


# Reports of a level that others have passed: their numbers name the level, the player and the side.
def report_id(level, key, side):
    return (level * 10 + side) * 10 ** 10 + key


def passers_teams(game, level, key):
    """As they were when the player met them."""
    difficulty = difficulty_of(level)
    teams, own_level = line_ups.several(key, (difficulty.teamNum1, difficulty.teamNum2), 40 + level.ID * 3), who(game, key, 0).level
    return [line_ups.helped(team, own_level, pets.beside(team)) for team in teams]


@rule
def CG_Show_TeamClimb_Player(game, request):
    level = table("DoubleTowerTemplateVO")[request.passId]
    known = passers(game, level.ID)
    if not known:
        raise Refused()
    (first, moment), (last, power) = next(iter(known.items())), weakest(game, level, known)

    def passer(key, value):
        return who(game, key).shown("TeamClimbPlayerNData", fightPower=value, teamClimbFightList=[
            {"reportId": report_id(level.ID, key, side), "otherHeroList": [records.of_hero(game, "OtherHeroBean", hero) for hero in team]}
            for side, team in enumerate(passers_teams(game, level, key), 1)])

    # The first one is listed with a time, the weakest with his power.
    yield "GC_Show_TeamClimb_Player", {"firstTeamClimbPlayer": passer(first, moment),
                                       "lowestTeamClimbPlayer": passer(last, power)}


@replays.reports_of(WON)
def passed(game, id):
    place, key = divmod(id, 10 ** 10)
    level, side = table("DoubleTowerTemplateVO")[place // 10], place % 10
    return replays.won_by(game, id, who(game, key, 0, passers_teams(game, level, key)[side - 1]), guard(game, level, side))


# The rooms, in which heroes keep watch for some hours.
def watches(game):
    """By the room's id: who is there, and until when."""
    return game.state("twin_towers").setdefault("rooms", {})


def room_row(id):
    return table("DoubleTowerRoomTemplateVO")[id]


@dot(ROOMS_DOT)
def watch_is_over(game):
    return any(watch["ends"] <= now() for watch in watches(game).values())


@rule
def CG_Show_Onhook_Info(game, request):
    rooms = []
    for row in table("DoubleTowerRoomTemplateVO").rows:
        watch = watches(game).get(str(row.ID))
        left = max(watch["ends"] - now(), 0) if watch else 0
        rooms.append({"roomId": row.ID, "roomState": int(bool(watch)), "isFinish": int(bool(watch) and not left),
                      "surplusTime": left, "isFetch": 0, "heroIdList": watch["heroes"] if watch else []})
    yield "GC_Show_Onhook_Info", {"teamClimbOnhookList": rooms}


@rule
def CG_Start_Onhook(game, request):
    row, keys = room_row(request.roomId), list(request.heroIdList)
    busy = {key for watch in watches(game).values() for key in watch["heroes"]}
    if str(row.ID) in watches(game) or len(set(keys) - busy) != row.maxHero or len(keys) != row.maxHero:
        raise Refused()
    watches(game)[str(row.ID)] = {"heroes": [heroes.find(game, key)["key"] for key in keys], "ends": now() + row.mainTime}


@rule
def CG_Cancel_Onhook(game, request):
    """Whoever is done brings home what he has found."""
    watch = watches(game).pop(str(request.roomId), None)
    if not watch or watch["ends"] <= now():
        raise Refused()


@rule
def CG_Fetch_Onhook_Reward(game, request):
    watch = watches(game).pop(str(request.roomId), None)
    if not watch or watch["ends"] > now():
        raise Refused()
    finds = table("DoubleTowerAutoTemplateVO")[room_row(request.roomId).mainGroupID].rewards
    yield "GC_Sys_Reward", {"rewardList": game.give_all(finds)}
