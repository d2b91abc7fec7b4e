"""The club dungeon: by day members lend heroes to its castles, in the evening they defend them, and then fight a boss."""
import datetime

from clock import moment_of
from kit import *
from rules import campaign, club, heroes, mail
from rules.club_boss import fight_giant
from rules.people import outfits, who
from rules.role import Tries, buy_help, pay_back_help, privileges, role, use_help

PREPARING, FIGHTING = 1, 2  # the status of the day's battle
WAVES, BOSS = 1, 2  # what a castle is fought for
NOWHERE = 0  # a hero that is lent, but to no castle
CASTLES, FREE = 4, 3  # so many members have not chosen a castle
CHOICES = (1, 2, 1, 3, 2, 1, 4, 2)  # of the others
WON = 37  # the status of a fight against a boss
HELD_AFTER, CLEARED_AFTER = 20 * MINUTE, 90 * MINUTE  # when the others have beaten the waves, and the boss
HEALTH = 12_000  # of a boss, for each level
LONGEST_FIGHT = 2 * HOUR  # whoever doesn't report his by then has left it


def settings():
    return table("ClubGeneralTemplateVO").rows[0]


def time_of_day():
    moment = datetime.datetime.fromtimestamp(now() / 1000)
    return ((moment.hour * 60 + moment.minute) * 60 + moment.second) * 1000 + moment.microsecond // 1000


def status():
    return FIGHTING if settings().battleTime <= time_of_day() < settings().closeTime else PREPARING


def this_battle():
    """A number that changes when a battle has ended."""
    moment = datetime.datetime.fromtimestamp(now() / 1000) + datetime.timedelta(days=1, milliseconds=-settings().closeTime)
    return moment.toordinal()


def is_past(game, state):
    """Whether another battle has begun since this one, or the player has changed his club. No journey to another zone brings one back."""
    return state.get("battle", 0) < this_battle() or state.get("club") != role(game)["clubId"]


def levels(game):
    state, own = game.state("club_dungeon_levels"), club.own(game)
    if state.get("club") != own["id"]:
        open_level = max((row.levelID for row in table("ClubLevelTemplateVO").rows if row.openLevel <= own["lv"]), default=1)
        state.update(club=own["id"], open=max(open_level - 1, 1), chosen=max(open_level - 1, 1), beaten=0, first=[])
    following = table("ClubLevelTemplateVO").get(state.get("beaten", 0) + 1)
    if following and following.openLevel <= own["lv"]:  # which the club may reach only later
        state["open"] = max(state["open"], following.levelID)
    return state


def first_to_beat(game, level):
    """The one that was furthest when the player came, once it is far beyond a level. The player's may be the first where none is."""
    if level in levels(game).get("first", []):
        return club.counted(game)
    return max((each for each in club.others(game) if each["lv"] > level + 2), key=lambda each: club.met(each["id"]), default=None)


def battle(game):
    """Of today, or of tomorrow once that is over."""
    state, own = game.state("club_dungeon"), club.own(game)
    if is_past(game, state):
        if state.get("club") == own["id"]:
            with game.at(moment_of(state["battle"], settings().closeTime / HOUR)):
                reward_strongest(game, state)
                pay_back_unused(game, state)
            leader_chooses(game, state)
        state.clear()
        state.update(battle=this_battle(), club=own["id"], level=levels(game)["chosen"], places={}, posts=[], team=[], inspired=0,
                     fights=settings().clubBattleNum, done=0, lost=0, beaten=0)
        for at, key in enumerate(club.mates(game)):
            state["places"][str(key)] = castle(state, CHOICES[at % len(CHOICES)]) if at >= FREE else NOWHERE
    return state


def leader_chooses(game, last):
    """For whoever can't do so himself: on after a victory of his, and back after a defeat."""
    known, post = levels(game), table("JobTemplateVO")[club.own(game, "myInfo")["title"]]
    if post.chooseCopy or own_castle(game, last) <= NOWHERE:
        return
    known["chosen"] = min(last["level"] + 1, known["open"]) if last["beaten"] else max(last["level"] - (not last["done"]), 1)


@club.at_parting
@after("CG_Sys_GetTime")
def battle_ends(game, name=""):
    """A fight that is still on ends first."""
    state = game.state("club_dungeon")
    is_on = "running" in state and now() < state.get("begun", 0) + LONGEST_FIGHT
    if "battle" in state and not is_on and role(game)["clubId"]:
        battle(game)


def reward_strongest(game, state):
    """Whoever has lent the strongest hero hears of it when the battle is over."""
    powers = {key: lent_hero(game, state, int(key))["fightPower"] for key, place in state["places"].items() if place != NOWHERE}
    if powers and max(powers, key=powers.get) == str(role(game)["roleKey"]):
        rewards = [reward(*each) for each in table("ClubLevelTemplateVO")[state["level"]].powerRewards if each[0]]
        mail.send(game, "clubfb_mail", "clubfb_mailText", rewards)


def castle(state, number):
    """The id of one of this level's castles."""
    return state["level"] * 10 + number


def own_castle(game, state):
    return state["places"].get(str(role(game)["roleKey"]), -1)


def calls(game):
    """By day a castle wants the player's hero, in the evening his fights wait there."""
    state = game.state("club_dungeon")
    if is_past(game, state):
        return status() == PREPARING
    lent = own_castle(game, state) >= 0
    return not lent if status() == PREPARING else lent and not state["beaten"] and state["fights"] > 0


def lent_hero(game, state, key):
    if key == role(game)["roleKey"]:
        return state["hero"]  # as it was then, whatever has become of it
    return who(game, key).team[0]


def worn_by_lent(game, state, key):
    """Without artifacts, for which the card has no place."""
    worn = state.get("worn", []) if key == role(game)["roleKey"] else outfits.worn(game, lent_hero(game, state, key))
    return [piece for piece in worn if piece["type"] != outfits.ARTIFACT]


def has_won(game, state, key):
    """Whether this member has beaten the waves of his castle. The others take their time."""
    if key == role(game)["roleKey"]:
        return state["done"]
    return int(status() == FIGHTING and time_of_day() - settings().battleTime > HELD_AFTER * (1 + key // 10_000 % 5) // 5)


def lent(game, state, key):
    return {"rolekey": key, "roleName": who(game, key).name, "castleId": state["places"][str(key)],
            "isComplete": has_won(game, state, key), "heroDetailed": lent_hero(game, state, key),
            "heroEquipInfoList": worn_by_lent(game, state, key)}


def boss_health(game, state):
    return HEALTH * state["level"] * max(role(game)["lv"] // 10, 1)


def ranking(game, state, id):
    """What each has left of the boss, in this battle or the last. Nobody meets it before the waves are beaten."""
    mates = [int(key) for key, place in state["places"].items() if place == id and int(key) != role(game)["roleKey"]]
    is_over = status() != FIGHTING or time_of_day() - settings().battleTime > CLEARED_AFTER
    best = 0 if is_over and id != own_castle(game, state) else 25
    left = {key: min(best + at * 17, 99) for at, key in enumerate(mates) if status() != FIGHTING or has_won(game, state, key)}
    if id == own_castle(game, state) and state["lost"]:
        left[role(game)["roleKey"]] = max(100 - state["lost"] * 100 // boss_health(game, state), 0)
    return [{"rolekey": key, "roleName": who(game, key).name, "rank": rank, "percentageHp": left[key]}
            for rank, key in enumerate(sorted(left, key=left.get), 1)]


def castle_info(game, state, id):
    row, is_own, fighting = table("ClubBattleTemplateVO")[id], id == own_castle(game, state), status() == FIGHTING
    passed = time_of_day() - settings().battleTime if fighting else 0
    held = state["done"] if is_own else int(passed > HELD_AFTER)
    return {"castleId": id, "isHelp": int(is_own), "challenge": state["fights"], "isFinishPve": held, "isCompletePve": held,
            "waveId": row.PVELevelID, "isFinishPvp": state["beaten"] if is_own else int(passed > CLEARED_AFTER),
            "isCompletePvP": state["beaten"] if is_own else 0, "bossId": row.PVPBossID,
            "heroXYInfoPveList": state.get("posts", []) if is_own else [], "heroXYInfoPvpList": state["team"] if is_own else [],
            "clubBattleRPvpRankInfoList": ranking(game, state, id)}


def castles(game, state):
    return "GC_Club_Enter_Battle", {"clubCastleInfoList": [
        castle_info(game, state, castle(state, number)) for number in range(1, CASTLES + 1)]}


def level_info(game, state):
    known = levels(game)
    return "GC_Club_Level_Info", {"openLevel": known["open"], "activeLevel": state["level"], "selectLevel": known["chosen"]}


def inspired(game, state):
    return "GC_Club_Battle_Inspire", {"clubHeroInspireInfo": {"rolekey": role(game)["roleKey"], "inspireCount": state["inspired"]}}


@rule
def CG_Club_Battle_Status(game, request):
    club.own(game)
    yield "GC_Club_Battle_Status", {"status": status()}


@rule
def CG_Club_Enter_Battle(game, request):
    state = battle(game)
    yield level_info(game, state)
    yield castles(game, state)
    first = first_to_beat(game, state["level"])
    yield "GC_Club_Battle_FirstKill", {"clubName": first["clubName"], "clubLordName": first["leadName"]} if first else {}


@rule
def CG_Club_Battle_Show_Help_Hero(game, request):
    state = battle(game)
    yield "GC_Club_HeroHelpList_Show", {"clubHeroHelpInfoList": [lent(game, state, int(key)) for key in state["places"]]}
    yield inspired(game, state)


@rule
def CG_Club_Get_Help_Hero(game, request):
    state = battle(game)
    if str(request.rolekey) not in state["places"]:
        raise Refused()
    yield "GC_Club_Help_Hero", {"clubHeroHelpInfo": lent(game, state, request.rolekey)}


def check_room(state, id):
    if id not in [castle(state, number) for number in range(1, CASTLES + 1)]:
        raise Refused()
    if sum(place == id for place in state["places"].values()) >= settings().helpNum:
        raise Refused()


@rule
def CG_Club_Help_Hero(game, request):
    """The strongest hero of this form stays there until the battle is over."""
    state, own = battle(game), role(game)["roleKey"]
    forms = [hero for hero in heroes.owned(game) if hero["heroId"] == request.heroId]
    if status() == FIGHTING or str(own) in state["places"] or not forms:
        raise Refused()
    check_room(state, request.castleId)
    game.pay(Kind.Silver, 0, table("ClubLevelTemplateVO")[state["level"]].helpCost)
    state["hero"] = dict(max(forms, key=lambda hero: hero["fightPower"]))
    state["worn"] = outfits.worn(game, state["hero"])
    state["places"][str(own)] = request.castleId
    yield "GC_Club_Help_Hero", {"clubHeroHelpInfo": lent(game, state, own)}
    yield castles(game, state)


def move(game, key, id):
    state = battle(game)
    club.require(game, "changeHero")
    if status() == FIGHTING or str(key) not in state["places"]:
        raise Refused()
    if id != NOWHERE:
        check_room(state, id)
    state["places"][str(key)] = id
    yield "GC_Club_Help_Hero_Update", {"clubHeroHelpChangeList": [{"rolekey": key, "castleId": id, "isComplete": 0}]}
    yield castles(game, state)


@rule
def CG_Club_Help_Hero_Up(game, request):
    yield from move(game, request.rolekey, request.castleId)


@rule
def CG_Club_Help_Hero_Down(game, request):
    yield from move(game, request.rolekey, NOWHERE)


@rule
def CG_Club_Level_Info(game, request):
    known, state = levels(game), battle(game)
    club.require(game, "chooseCopy")
    if status() != FIGHTING or not 1 <= request.selectLevel <= known["open"]:
        raise Refused()
    known["chosen"] = request.selectLevel
    yield level_info(game, state)


def may_still_fight(game, state):
    """Somewhere where the boss still stands."""
    return own_castle(game, state) > NOWHERE and not state["beaten"]


def fights(game, state):
    """Those of this battle."""
    return Tries(game, state, [settings().clubBattleCost])


def use_fight(game, state):
    fights(game, state).use()
    use_help(game, state)


def pay_back_unused(game, state):
    fights(game, state).pay_back("club_function_dungeon")
    pay_back_help(game, state, "club_function_dungeon")


@club.at_parting
def leave_castle(game):
    """To the others, who hold it without the player."""
    state = game.state("club_dungeon")
    if "battle" in state:
        pay_back_unused(game, state)
        state["fights"] = 0


@rule
def CG_Club_BuyChallenge_Info(game, request):
    state = battle(game)
    if state["fights"] or request.castleId != own_castle(game, state) or not may_still_fight(game, state):
        raise Refused()
    fights(game, state).buy()
    yield "GC_Club_BuyChallenge_Info", {"castleId": request.castleId, "challenge": 1}


@rule
def CG_Club_Battle_Inspire(game, request):
    state = battle(game)
    row = table("ClubInspirePVPTemplateVO").get(state["inspired"] + 1)
    if not row or state["inspired"] >= privileges(game).clubInspire or not may_still_fight(game, state):
        raise Refused()
    buy_help(game, state, Kind.Diamond, 0, row.cost)
    state["inspired"] += 1
    yield inspired(game, state)


def place_heroes(game, request, kind, kept):
    """Of those who are lent to the player's castle."""
    state = battle(game)
    here, keys = own_castle(game, state), [each["key"] for each in request.HeroXYInfoList]
    if request.castleId != here or len(set(keys)) < len(keys) or any(state["places"].get(str(key)) != here for key in keys):
        raise Refused()
    state[kept] = [{"key": each["key"], "coordId": each["coordId"]} for each in request.HeroXYInfoList]
    yield "GC_Club_Battle_HeroIn", {"castleId": here, "clubWaveType": kind}


@rule
def CG_Club_Battle_Pve_HeroIn(game, request):
    yield from place_heroes(game, request, WAVES, "posts")


@rule
def CG_Club_Battle_Pvp_HeroIn(game, request):
    yield from place_heroes(game, request, BOSS, "team")


@rule
def CG_Club_Battle_Challenge(game, request):
    state = battle(game)
    here, kind = own_castle(game, state), request.clubWaveType
    if status() != FIGHTING or request.castleId != here or state["fights"] < 1 or not may_still_fight(game, state):
        raise Refused()
    if kind == WAVES and state["done"] or kind == BOSS and not (state["done"] and state["team"]):
        raise Refused()
    yield "GC_Club_Battle_Challenge", {"castleId": here, "clubWaveType": kind}
    if kind == WAVES:
        campaign.begin_fight(game, "club_dungeon")
        state.update(running=table("ClubBattleTemplateVO")[here].PVELevelID, begun=now())
    else:
        yield from fight_boss(game, state, here)


@campaign.reports_of("club_dungeon")
def end_waves(game, request):
    state, wave = game.state("club_dungeon"), request.warReportInfo["waveId"]
    if state.pop("running", None) != wave:
        raise Refused()
    level, rewards = table("ClubLevelTemplateVO")[state["level"]], []
    use_fight(game, state)  # whoever has only looked at the castle keeps it
    if request.ep > 0:
        state["done"] = 1
        rewards = game.give_all(level.winRewards)
    yield "GC_War_Report", {"waveId": wave}
    yield "GC_War_End", {"win": int(request.ep > 0), "waveId": wave, "star": 3,
                         "RewardsList": [{"rewardDataList": rewards}] if rewards else []}
    yield "GC_Club_Help_Hero_Update", {"clubHeroHelpChangeList": [
        {"rolekey": role(game)["roleKey"], "castleId": own_castle(game, state), "isComplete": state["done"]}]}
    yield castles(game, state)


def cheered(state, team):
    """The heroes as the player's cheers let them fight."""
    bonus = 1 + getattr(table("ClubInspirePVPTemplateVO").get(state["inspired"]), "attribute", 0) / WHOLE
    return [hero | {"attack": int(hero["attack"] * bonus)} for hero in team]


def fight_boss(game, state, here):
    row, level = table("ClubBattleTemplateVO")[here], table("ClubLevelTemplateVO")[state["level"]]
    team = [lent_hero(game, state, each["key"]) for each in sorted(state["team"], key=lambda each: each["coordId"])]
    team = [hero | {"key": at} for at, hero in enumerate(cheered(state, team), 1)]
    face = table("HeroTemplateVO")[row.PVPBossID].piture
    most = boss_health(game, state)
    fought, hurt = fight_giant(game, team, row.PVPBossID, (most - state["lost"], most), face, role(game)["lv"])
    use_fight(game, state)
    state["lost"] += hurt
    rewards = [game.give(Kind.ClubContribute, 0, 10)]
    if state["lost"] >= most:
        state["beaten"] = 1
        if not first_to_beat(game, state["level"]):
            levels(game).setdefault("first", []).append(state["level"])
        rewards += game.give_all(level.passRewards)
        known = levels(game)
        known["beaten"] = max(known.get("beaten", 0), state["level"])
    yield castles(game, state)
    yield "GC_Grab_Result", {"status": WON, "rewardsList": [{"rewardDataList": summed(rewards)}]}
    yield "GC_PVP_Battle", fought


@rule
def CG_Club_Battle_Rank(game, request):
    own = club.own(game)
    clubs = [(levels(game)["open"], own)] + [(max(each["lv"] - 2, 1), each) for each in club.others(game)]
    clubs.sort(key=lambda entry: (-entry[0], -entry[1]["lv"]))
    yield "GC_Club_Battle_Rank", {"clubBattleRankInfoList": [
        {"clubId": each["id"], "clubName": each["clubName"], "clubLordName": each["leadName"], "clubPeopleNum": each["memberNum"],
         "level": each["lv"], "progress": progress, "rank": rank} for rank, (progress, each) in enumerate(clubs, 1)]}
