"""The battle hymn, a mode of fights that follow each other. Each is called a verse, and won against the team that holds it."""
from kit import *
from rules import heroes
from rules.shared import replays, rivals

WON = 62  # the status of a won verse, and the kind of its reports
INIT, REWARD, FIGHT, REPORTS, LOOK = range(1, 6)  # what a request asks for
READY, OPENED = 1, 2  # a box
DOT = 53
# Players who have won every verse, whose fights can be watched: the fastest one, and the one with the weakest team.
SINGERS = {"fast": 3, "weak": 11}  # by their places among the strangers
SIDES = list(SINGERS)


def hymn(game):
    """How far the player is: the verse that he fights for, and the boxes of those that he has won."""
    state = game.state("battle_hymn")
    state.setdefault("verse", table("elegyOutpostTemplateVO").rows[0].ID)
    state.setdefault("boxes", {})
    return state


def holders(verse):
    """The heroes who hold a verse."""
    team = table("ElegyRobotTemplateVO")[verse.robotID]
    robots = [table("RobotHeroTemplateVO")[id] for id in team.heroes]
    return [heroes.computed({"key": at, "heroId": robot.heroID, "lv": robot.heroLv}) for at, robot in enumerate(robots, 1)]


def holder(verse):
    """As a fight names an opponent, by the key of a text. A hero's portrait has the number of his line."""
    leader = table("HeroTemplateVO")[holders(verse)[0]["heroId"]]
    return {"key": 0, "name": leader.nameType, "image": leader.heroID // 10, "lv": 0}


def box(game, verse):
    state = hymn(game)["boxes"].get(str(verse.ID))
    return {"passId": verse.ID, "state": state or 0, "rewardList": [reward(*each) for each in table("elegyRewardTemplateVO")[verse.rewardID].rewards]}


def current(game):
    verse = table("elegyOutpostTemplateVO")[hymn(game)["verse"]]
    team = holders(verse)
    return {"nowPassId": verse.ID, "monster": {
        "roleId": verse.ID, "roleName": holder(verse)["name"], "image": holder(verse)["image"], "fight": rivals.power(team)}}


def shown(game):
    won = [table("elegyOutpostTemplateVO")[int(id)] for id in hymn(game)["boxes"]]
    return "GC_Request_Elegy", current(game) | {"elegyHistoryBeanList": [box(game, verse) for verse in won]}


def fight(game, verse, keys):
    state = hymn(game)
    own = [heroes.find(game, key) for key in keys if key > 0]
    if verse.ID != state["verse"] or str(verse.ID) in state["boxes"] or not own:
        raise Refused()
    fought = replays.against_monsters(game, game.new_key(), own, holders(verse), holder(verse))
    if fought["iswin"]:
        state["boxes"][str(verse.ID)] = READY
        if verse.nextOutpost > 0:
            state["verse"] = verse.nextOutpost
        yield "GC_Update_Elegy", current(game) | {"elegyHistoryBean": box(game, verse)}
    yield from replays.shown(fought, WON)


def video(game, verse, side):
    """The entry that shows a fight which one of the singers has won."""
    key = rivals.strangers(20)[SINGERS[side]]
    return rivals.shown(game, key, "ElegyVideoBean", fight=rivals.power(singers(verse, side)), videoId=verse.ID * 10 + SIDES.index(side),
                        passTime=now() - (verse.ID + 6 * SIDES.index(side)) * DAY)


def singers(verse, side):
    """A team that wins the verse."""
    team = table("ElegyRobotTemplateVO")[verse.robotID]
    return rivals.team(None, SINGERS[side] + verse.ID, 6 if side == "fast" else 4, team.lv + (20 if side == "fast" else 10))


@replays.reports_of(WON)
def sung(game, id):
    verse, side = table("elegyOutpostTemplateVO")[id // 10], SIDES[id % 10]
    who = rivals.rival(game, rivals.strangers(20)[SINGERS[side]])
    return replays.won_by(game, id, singers(verse, side), holders(verse), holder(verse), who)


@dot(DOT)
def box_waits(game):
    return READY in hymn(game)["boxes"].values()


@rule
def CG_Request_Elegy(game, request):
    if request.stateId in (INIT, LOOK):
        yield shown(game)
        return
    verse = table("elegyOutpostTemplateVO").get(request.passId)
    if not verse:
        raise Refused()
    if request.stateId == FIGHT:
        yield from fight(game, verse, request.heroKeys)
    elif request.stateId == REWARD:
        if hymn(game)["boxes"].get(str(verse.ID)) != READY:
            raise Refused()
        hymn(game)["boxes"][str(verse.ID)] = OPENED
        yield "GC_Sys_Reward", {"rewardList": game.give_all(table("elegyRewardTemplateVO")[verse.rewardID].rewards)}
        yield "GC_Update_Elegy", current(game) | {"elegyHistoryBean": box(game, verse)}
    elif request.stateId == REPORTS:
        yield "GC_Elegy_Report", {"passId": verse.ID, "fastVideo": video(game, verse, "fast"), "lowFightVideo": video(game, verse, "weak")}
