"""The club's ladder of bosses, whose health lasts for the fights of all members, and the warehouse of what they drop."""
from clock import week_of
from duel_record import CAMPAIGN_SKILLS
from kit import *
from rules import club, club_members, club_rankings, formation, heroes, mail
from rules.people import Monsters, contests, replays, who
from rules.role import Tries, privileges, role

WON = 54  # the status of a fight, which counts however it ends
HEALTH = 45  # of a boss, for the power of the player's best heroes; each floor has as much more as its number
MATES_A_DAY, MATES = 5, 0.9  # what the others do for their power, and the most of the boss that they take: they leave a day's fights
DAMAGE = 1_000_000  # that a beaten boss stands for, whichever club it was
PATIENCE = 11  # how many blows a hero takes from a boss, whose skills hurt more
REVIVAL = 5 * MINUTE
REWARD_DOT = 50
ALL_BOUGHT, NONE_LEFT = -9023, -9025  # rows of the error table
SKILLS = (200131, 200231)  # a great and a small one
OFFICERS = (club.LEADER, club.VICE_LEADER)
PURSE, HOARD, SPOILS = 441, 442, 443  # items in the warehouse
TURNS = 4  # weeks after which the leader gives the same member something again


def ladder():
    return table("clubBossTemplateVO")


def siege(game):
    """Begins anew with each club."""
    state, own = game.state("club_boss"), club.own(game)
    if state.get("club") != own["id"]:
        floor, floors = club.bosses_beaten(game, own), state.get("floors", {})
        state.clear()
        state.update(club=own["id"], floor=floor, floors=floors, lost=0, wakes=now() - 5 * HOUR * (not club.is_young(game)), damage={},
                     warehouse=[{"key": game.new_key(), "itemId": id, "count": count}
                                for id, count in ((PURSE, 3), (HOARD, 1), (SPOILS, 2))] if floor else [])
    has_others = len(club.life(game)["members"]) > 1
    while has_others and may_fight(own, state) and now() >= state["wakes"] + club.BOSS_EVERY:
        hand_out(game, state, state["wakes"] + club.BOSS_EVERY)
        fall_without_player(game, state, state["wakes"] + club.BOSS_EVERY)
    hand_out(game, state, now())
    if not may_fight(own, state) or not has_others:  # nobody else hurts the boss
        state["wakes"] = max(state["wakes"], now())
    return state


def fall_without_player(game, state, moment):
    """In the end the others bring down what he leaves standing. If he has hurt it, he gets his share."""
    with game.at(moment):
        if state["damage"].get("own"):
            row = ladder()[state["floor"] + 1]
            share = [reward(*each) for each in [*parts(row.reward2_show), *prize_for(game, state)]]
            mail.send(game, "club_function_boss", "ClubBoss_MailFallen", summed(share), row.ID)
    begin_next(game, state, moment)


def begin_next(game, state, moment):
    """The boss that stood has fallen. The next one suits what the player has become."""
    floor = state["floor"] + 1
    note_helpers(game, state, floor)
    state.update(floor=floor, lost=0, wakes=moment + REVIVAL, damage={}, mates=[],
                 fallen=[*state.get("fallen", []), moment][-mail.MOST_OWED:])
    state.pop("strength", None)
    drop(game, state, HOARD if floor % 7 == 0 else PURSE)


@club.at_parting
def leave_boss(game):
    """To the others, who go on, and with what the weeks have brought. Whoever comes back finds the next one."""
    club_members.leave_week(game, *WEEKS_PRIZE)
    state = siege(game)
    state["floors"][str(state.pop("club"))] = state["floor"]


def may_fight(own, state):
    """The club's level says how far its members climb."""
    return state["floor"] < min(club.level_row(own["lv"]).bossMaxFloor, len(ladder().rows))


def fights(game):
    """Those of today. What another one costs depends on the VIP level of that moment."""
    day = game.state("club_boss_today", this_day)
    return Tries(game, day, day.setdefault("paid", []), privileges(game).bossFightTimes)


@closes("club_boss_today", this_day)
def pay_back_fights(game):
    fights(game).pay_back("club_function_boss")


def mates(game, state):
    """The power of the members who have fought this boss from the beginning."""
    if not state.get("mates"):
        state["mates"] = club.regulars(game)
    return {key: who(game, key).power for key in state["mates"]}


def whole(game, state, floor):
    """The health of the one on this floor, by what the player could do when the present one came."""
    return state.setdefault("strength", max(formation.strongest(game), 1)) * (HEALTH + floor)


def taken_by_mates(game, state):
    passed = max(now() - state["wakes"], 0)
    return min(sum(mates(game, state).values()) * MATES_A_DAY * passed // DAY, int(whole(game, state, state["floor"] + 1) * MATES))


def health(game, state):
    """(what is left, all) of the boss that stands."""
    most = whole(game, state, state["floor"] + 1)
    return max(most - taken_by_mates(game, state) - state["lost"], 1), most


def hurt_by(game, state):
    """Damage by member: the others have taken their part of the health together, each by his strength. Whoever comes or goes changes
    no other's."""
    here = [each["uid"] for each in club.life(game)["members"]]
    shares = contests.shared_out(taken_by_mates(game, state), mates(game, state))
    return {key: share for key, share in shares.items() if key in here} | {role(game)["roleKey"]: state["damage"].get("own", 0)}


def bean(game, floor, state):
    """A boss as messages tell of it."""
    row, most = ladder()[floor], whole(game, state, floor)
    left = 0 if floor <= state["floor"] else health(game, state)[0] if floor == state["floor"] + 1 else most
    return {"barrierId": floor, "maxHp": most, "hp": left,
            "clubBossBattle": {"roleId": row.robotID, "roleName": table("HeroTemplateVO")[row.robotID].nameType, "image": row.icon}}


def standing(game):
    state = siege(game)
    taken = this_weeks(game).get("taken")
    return "GC_Get_Club_BossInfo", {
        "nowBarrierId": min(state["floor"] + 1, len(ladder().rows)), "surplustimes": fights(game).left, "barrierId": state["floor"],
        "isReceieve": 0 if taken else state["floor"], "bossReliveTime": max(state["wakes"] - now(), 0), "skillList": list(SKILLS),
        "clubBossBeanList": [bean(game, row.ID, state) for row in ladder().rows]}


@rule
def CG_Get_Club_BossInfo(game, request):
    yield standing(game)


@rule
def CG_Get_Club_BossRanking(game, request):
    yield "GC_Get_Club_BossRanking", {"roleList": contests.ranking(game, "BossHurtRank", hurt_by(game, siege(game)), "hurt")}


@rule
def CG_Show_Club_Boss_Rank(game, request):
    """By the bosses that the clubs have beaten, whose health is the damage."""
    clubs = sorted(club_rankings.standings(game), key=lambda each: -each["bossFloor"])
    mine, clubs = club_rankings.ranked(game, "ClubBossRankInfoBean", [
        each | {"rank": place, "bossLv": each["bossFloor"], "hurt": DAMAGE * each["bossFloor"]}
        for place, each in enumerate(clubs, 1)])
    yield "GC_Show_Club_Boss_Rank", mine | {"clubBossRankList": clubs}


@rule
def CG_ClubBoss_battle(game, request):
    state, own = siege(game), formation.sent(game, request.heroKeys)
    if not own or request.key != state["floor"] + 1 or fights(game).left < 1 or now() < state["wakes"] \
            or not may_fight(club.own(game), state):
        raise Refused()
    left, row = health(game, state), ladder()[request.key]
    fought, hurt = fight_giant(game, own, row.robotID, left, row.icon, request.key)
    fights(game).use()
    state["lost"] += hurt
    state["damage"]["own"] = state["damage"].get("own", 0) + hurt
    rewards = [game.give(Kind.Silver, 0, 2000 + hurt // 20), game.give(Kind.ClubContribute, 0, 10)]
    if hurt >= left[0]:
        rewards += game.give_all(parts(row.reward2_show)) + game.give_all(prize_for(game, state))
        begin_next(game, state, now())
    yield "GC_Grab_Result", {"status": WON, "rewardsList": [{"rewardDataList": summed(rewards)}]}
    yield "GC_PVP_Battle", fought


def prize_for(game, state):
    """Of the player's place among those who have hurt the boss."""
    hurt = hurt_by(game, state)
    place = 1 + sum(each > hurt[role(game)["roleKey"]] for each in hurt.values())
    return next(row.rewards for row in table("ArmyBossRankingTemplateVO").rows if row.lowerLimit <= place <= row.topLimit)


def fight_giant(game, own, hero_id, health, face, level, skills=SKILLS, patience=PATIENCE, **marks):
    """A fight against a boss who strikes as hard as the heroes can bear."""
    giant = heroes.computed({"key": 1_000_000, "heroId": hero_id, "lv": 1})
    blow = sum(hero["hp"] for hero in own) // len(own) // patience
    known = [{"key": slot, "skillId": skill, "lv": 1} for slot, skill in enumerate(skills, CAMPAIGN_SKILLS + 1)]
    boss = Monsters(game, 0, name=table("HeroTemplateVO")[hero_id].nameType, face=face, level=level,
                    team=[giant | {"attack": blow, "heroSkillList": known} | marks])
    return replays.against_giant(game, own, boss, health)


def parts(text):
    """The rewards of a table's text."""
    return [tuple(map(int, each.split(","))) for each in text.split("|")]


def weeks_prize(game):
    """For the highest boss that had fallen at this moment."""
    state = siege(game)
    floor = state["floor"] - sum(moment >= (game.moment or now()) for moment in state.get("fallen", []))
    return parts(ladder()[floor].reward3_show) if floor else []


WEEKS_PRIZE = "club_boss_week", "club_function_boss", weeks_prize


def this_weeks(game):
    return club_members.week_of(game, *WEEKS_PRIZE)


@rule
def CG_Receive_Week_Reward(game, request):
    state, week = siege(game), this_weeks(game)
    if week.get("taken") or not state["floor"]:
        raise Refused()
    week["taken"] = state["floor"]
    yield "GC_Sys_Reward", {"rewardList": game.give_all(parts(ladder()[state["floor"]].reward3_show))}
    yield standing(game)


@dot(REWARD_DOT)
def a_reward_waits(game):
    """It grows with each boss, so nobody is called to it before the week's last day, unless no boss is left."""
    if not role(game)["clubId"] or not siege(game)["floor"] or this_weeks(game).get("taken"):
        return False
    return this_day() % 7 == 0 or not may_fight(club.own(game), siege(game))


@rule
def CG_ClubBoss_Buy_BattleCount(game, request):
    rows = table("ArmyBossBuyTemplateVO")
    vip = min(role(game)["vipLv"], rows.rows[-1].vip)  # the last row holds for all above it
    row = next(iter(rows.where(vip=vip)), None)
    if not may_fight(club.own(game), siege(game)):
        raise Refused(NONE_LEFT)
    further = fights(game)
    if not row or further.bought >= row.buyNum:
        raise Refused(ALL_BOUGHT)
    further.prices.append(row.price)
    further.buy()
    yield "GC_ClubBoss_Buy_BattleCount"


# The bags that some bosses bring to all who have helped to beat them. Whoever beats the same one again, with another club, has a
# smaller one.

FIRST_KILL = 1  # an isfirst


def bag_of(floor, column="firstKill"):
    """The gift bag, or 0."""
    return next((row[column] for row in table("ArmyBossRewardTemplateVO").where(bossLv=floor)), 0)


def bags(game):
    """The floors whose bag waits for the player, those whose bag he has had, and those whose smaller bag waits."""
    state = game.state("club_boss_bags")
    return state.setdefault("waiting", []), state.setdefault("had", []), state.setdefault("again", [])


def note_helpers(game, state, floor):
    """All who have hurt a boss have helped to beat it."""
    waiting, had, again = bags(game)
    hurt = hurt_by(game, state)
    state.setdefault("helpers", {})[str(floor)] = sum(each > 0 for key, each in hurt.items() if key != role(game)["roleKey"])
    if hurt[role(game)["roleKey"]] and bag_of(floor):
        (again if floor in waiting + had else waiting).append(floor)


@club.at_parting
def send_bags(game):
    waiting, had, again = bags(game)
    club.send_after(game, "club_function_boss", [(Kind.GoodieBag, bag_of(floor), 1) for floor in waiting] + [
        (Kind.GoodieBag, bag_of(floor, "repeatKill"), 1) for floor in again])
    had += waiting
    waiting.clear()
    again.clear()


@rule
def CG_ClubBoss_Lv_Reward_List(game, request):
    state, (waiting, had, again) = siege(game), bags(game)
    hurt_by(game, state)  # who fights for the club
    counts = [{"lv": row.bossLv, "num": state.get("helpers", {}).get(str(row.bossLv), len(state["mates"])) + (row.bossLv in had)}
              for row in table("ArmyBossRewardTemplateVO").rows if row.bossLv <= state["floor"]]
    yield "GC_ClubBoss_Lv_Reward_List", {"fist": waiting, "repetition": again, "boxInfos": counts}


@rule
def CG_Get_ClubBoss_Lv_Reward(game, request):
    """Of one level, or all that wait."""
    club.own(game)
    waiting, had, again = bags(game)
    first, later = ([floor for floor in floors if request.lv < 1 or request.lv == floor and (request.isfirst == FIRST_KILL) == is_first]
                    for floors, is_first in ((waiting, True), (again, False)))
    if not first + later:
        raise Refused()
    for floor in first:
        waiting.remove(floor)
        had.append(floor)
        game.give(Kind.GoodieBag, bag_of(floor), 1)
    for floor in later:
        again.remove(floor)
        game.give(Kind.GoodieBag, bag_of(floor, "repeatKill"), 1)
    yield "GC_Get_ClubBoss_Lv_Reward"


# The warehouse.

def drop(game, state, id, count=1):
    """Puts an item there."""
    change_stack(game, state["warehouse"], "itemId", id, count)


def hand_out(game, state, until):
    """Once a week the leader gives a piece to one of those who come each day, in turn. A player who is an officer does so himself."""
    week, ends = state.setdefault("shared", week_of(until)), week_of(min(until, club.let_go_at(game)))
    state["shared"] = max(week, ends)
    if club.own(game, "myInfo")["title"] in OFFICERS:
        return
    me, leader = role(game)["roleKey"], club.leader(game)
    turns = [me, *(key for key in club.regulars(game) if key != leader)][:TURNS]
    for each in range(week + 1, ends + 1) if leader else ():
        if not state["warehouse"]:
            return
        id, receiver = max(state["warehouse"], key=lambda stack: stack["count"])["itemId"], turns[each % len(turns)]
        drop(game, state, id, -1)
        with game.at(week_begins(each)):
            club.log(game, club.GIVEN, who(game, leader).name, id, who(game, receiver).name, 1)
            if receiver == me:
                mail.send(game, "ClubBoss_MailGiven", "ClubBoss_MailGivenText", [reward(Kind.GoodieBag, id, 1)],
                          who(game, leader).name)


@rule
def CG_ClubBoss_Show_BagInfo_List(game, request):
    state = siege(game)
    yield "GC_ClubBoss_Show_BagInfo_List", {"issend": int(club.own(game, "myInfo")["title"] in OFFICERS),
                                            "showClubBossBagList": state["warehouse"]}


@rule
def CG_ClubBoss_Send_Item(game, request):
    state = siege(game)
    stack = next((each for each in state["warehouse"] if each["key"] == request.key), None)
    if club.own(game, "myInfo")["title"] not in OFFICERS or not stack or not 1 <= request.num <= stack["count"]:
        raise Refused()
    receiver, id = club.member(game, request.uid), stack["itemId"]
    drop(game, state, id, -request.num)
    if receiver["uid"] == role(game)["roleKey"]:
        game.give(Kind.GoodieBag, id, request.num)
        club.log(game, club.TAKEN, role(game)["name"], id, request.num)
    else:
        club.log(game, club.GIVEN, role(game)["name"], id, who(game, receiver["uid"]).name, request.num)
    yield "GC_ClubBoss_Send_Item", {"key": request.key}
