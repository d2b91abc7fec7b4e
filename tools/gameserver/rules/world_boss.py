"""The world boss: while it is awake everybody fights it, and the damage is ranked. Its health lasts for many fights."""
from collections import Counter
import random

from kit import *
from rules import club, formation, heroes, mail
from rules.functions import is_open
from rules.people import Monsters, Player, contests, line_ups, population, replays, who
from rules.role import Tries, buy_help, pay_back_help, role, use_help

AWAKE, ASLEEP = 1, 0
BUY = 2  # what the client asks for; otherwise for the state
CLUBS = 2  # a kind of ranking
WAIT = 5 * MINUTE  # until the next boss comes
TOLD_EVERY = 5 * MINUTE  # what the other players have done
HEALTH = 4  # of a boss, for each hundred of its levels and for all that the others have of power
RIVALS, OTHERS = 20, 0.95  # how many others there are, and the share of the health that they take in all
AS_STRONG = 40  # players, of whom these are the keenest
EAGER = 0.7, 1.3  # how much somebody does for his power
BLADES, ARMOUR, EYES, DRUM = 1, 2, 3, 4  # the kinds of strength
FUNCTION, DOT = 143, 193

season = Stages("world_boss", awake=170, asleep=10)


def settings():
    return table("worldBossConsTemplateVO")[1]


def siege(game):
    """What has become of the boss, and what the player has done to it."""
    return game.state("world_boss")


def begin_boss(game, id, wakes):
    siege(game).update(boss=id, wakes=wakes, lost=0)


def begin_next(game, fell):
    siege(game)["felled"] = siege(game).get("felled", 0) + whole_health(game) - siege(game)["lost"]  # by the others
    begin_boss(game, table("worldBossTemplateVO")[siege(game)["boss"]].nextBossId, fell + WAIT)


@season.begins
def awake(game, stage):
    siege(game).clear()
    siege(game)["hurt"] = 0
    begin_boss(game, (stage.cycle - 1) % len(table("worldBossTemplateVO").rows) + 1, stage.start)


@season.begins
def asleep(game, stage):
    pay_back_help(game, siege(game), "function_world_boss")
    if siege(game).get("hurt"):
        place = ranking(game, stage).place
        mail.send_prize(game, "world_boss_mail", "world_boss_mailText", table("worldBossRewardTemplateVO").rows, place,
                        of_day=("world boss", day_of(stage.start)))


def fights(game):
    """Those of today."""
    prices = [row.price for row in table("worldBossBuyFightTemplateVO").rows]
    return Tries(game, game.state("world_boss_today", this_day), prices, settings().worldbossFreeCounts)


@closes("world_boss_today", this_day)
def pay_back_fights(game):
    fights(game).pay_back("function_world_boss")


@dot(DOT)
def a_fight_is_left(game):
    if not is_open(game, FUNCTION) or current(game).name != "awake":
        return False
    return now() >= max(siege(game)["wakes"], siege(game).get("rests", 0)) and fights(game).left > 0


def fought_since(start):
    """For how long the others have fought: what they do is told every few minutes."""
    return max(now() - start, 0) // TOLD_EVERY * TOLD_EVERY


def crowd(game):
    """Who fights in this siege beside the player, about as strong as he is, and what each does for his part."""
    state = siege(game)
    if "crowd" not in state:
        cycle, own = season.stage(game.state("schedules")["world_boss"]).cycle, formation.strongest(game)
        might = {key: line_ups.might(who(game, key).level) for key in population.at_home(game)}
        near = sorted(might, key=lambda key: abs(might[key] - own))[:AS_STRONG]
        state["crowd"] = {str(key): int(might[key] * random.Random(f"{cycle} {key}").uniform(*EAGER))
                          for key in contests.keenest(game, f"world boss {cycle}", sorted(near), RIVALS)}
    return {int(key): part for key, part in state["crowd"].items()}


def whole_health(game):
    """For many fights of players as strong as these."""
    return HEALTH * table("worldBossTemplateVO")[siege(game)["boss"]].bossLv * sum(crowd(game).values()) // 100


def health(game, stage, fought=None):
    """(what is left, all) now, or after the others have fought the boss for so long."""
    state, most = siege(game), whole_health(game)
    fought = fought_since(state["wakes"]) if fought is None else fought
    lasts = (stage.end if stage.name == "awake" else stage.start) - state["wakes"] - TOLD_EVERY  # nothing new comes with the letter
    passed = min(fought / lasts, 1) if lasts > 0 else 0
    return max(int(most * (1 - OTHERS * passed)) - state["lost"], 0), most


def current(game):
    """The siege's stage. Where the others have taken what the player has left of a boss, the next one comes."""
    stage = season.now(game)
    while stage.name == "awake" and not health(game, stage)[0]:
        wakes = siege(game)["wakes"]
        fell = next(fought for fought in range(0, stage.end - wakes + TOLD_EVERY, TOLD_EVERY) if not health(game, stage, fought)[0])
        begin_next(game, wakes + fell)
    return stage


def ranking(game, stage):
    """What the bosses of this siege have lost is shared out among all who fight."""
    (left, most), state = health(game, stage), siege(game)
    damage = contests.shared_out(state.get("felled", 0) + most - left - state["lost"], crowd(game))
    return contests.standing(game, damage | {role(game)["roleKey"]: state.get("hurt", 0)}, RIVALS + 1)


def listed(game, places):
    return contests.ranking(game, "WorldBossRankInfo", places.listed, "hurt")


def buffs(game):
    return siege(game).setdefault("buffs", [kind * 100 for kind in (BLADES, ARMOUR, EYES, DRUM)])


def strength(game, kind):
    """The share that this kind of strength adds, in ten-thousandths."""
    return next(table("worldBossBuffTemplateVO")[id].value1 for id in buffs(game) if id // 100 == kind)


def standing(game):
    stage, state = current(game), siege(game)
    left, most = health(game, stage)
    places = ranking(game, stage)
    is_awake = stage.name == "awake" and now() >= state["wakes"]
    return "GC_WorldBoss_Update", {
        "type": AWAKE if is_awake else ASLEEP, "worldBossActivityEndTime": stage.end - now(),
        "worldBossRefreshTime": max(state["wakes"] - now(), 0) if stage.name == "awake" else 0,
        "canFightCd": max(state.get("rests", 0) - now(), 0),
        "canFightTimes": fights(game).left, "haveBuyTimes": fights(game).bought, "bufflsit": buffs(game),
        "WorldBosssInfo": {"bpssId": state["boss"], "bossHp": left, "maxHp": most},
        "WorldBosssRankInfoList": listed(game, places),
        "myRankInfo": Player(game).shown("WorldBossRankInfo", rank=places.place, hurt=state.get("hurt", 0))}


@at_login
def GC_WorldBoss_Update(game):
    """The city lists the siege among what runs for a limited time."""
    if is_open(game, FUNCTION):
        yield standing(game)[1]


@rule
def CG_Get_BossRanking(game, request):
    """What the members of each club have done together."""
    if request.ranktype != CLUBS:
        raise Refused()
    damage = Counter()
    for entry in listed(game, ranking(game, current(game))):
        damage[who(game, entry["roleId"]).club] += entry["hurt"]
    clubs = club.others(game) + ([club.own(game)] if role(game)["clubId"] else [])
    ranked = sorted((each for each in clubs if damage[each["clubName"]]), key=lambda each: -damage[each["clubName"]])
    yield "GC_Get_BossClubRanking", {"clubList": [
        {"id": each["id"], "rank": place, "clubName": each["clubName"], "lv": each["lv"], "hurt": damage[each["clubName"]]}
        for place, each in enumerate(ranked, 1)]}


def bonuses(game):
    """What the player has bought for his heroes in this siege."""
    damage = (WHOLE + strength(game, BLADES)) * (WHOLE + strength(game, DRUM)) // WHOLE - WHOLE
    return {"attack": damage, "hp": strength(game, ARMOUR), "crit": strength(game, EYES)}


@rule
def CG_WorldBoss_Operate(game, request):
    current(game)
    if request.opearteType == BUY:
        if fights(game).bought >= settings().worldbossMaximumDaily:
            raise Refused()
        fights(game).buy()
        yield "GC_WorldBoss_FightTimes", {"canFightTimes": fights(game).left, "haveBuyTimes": fights(game).bought}
    else:
        yield standing(game)


@rule
def CG_WorldBoss_Fight(game, request):
    stage, state = current(game), siege(game)
    if stage.name != "awake" or now() < max(state["wakes"], state.get("rests", 0)) or fights(game).left < 1:
        raise Refused()
    own = formation.sent(game, request.heroKeys)
    if not own:
        raise Refused()
    boss, (left, most) = table("worldBossTemplateVO")[state["boss"]], health(game, stage)
    giant = heroes.computed({"key": 1, "heroId": boss.HeroId, "lv": boss.bossLv})
    monster = Monsters(game, 0, name=boss.name, face=boss.icon, level=boss.bossLv, team=[giant])
    fought, hurt = replays.against_giant(game, own, monster, (left, most), bonuses=(bonuses(game), {}))

    fights(game).use()
    use_help(game, state)
    state.update(hurt=state["hurt"] + hurt, lost=state["lost"] + hurt, rests=now() + settings().worldbossReliveCd)
    rewards = [game.give(Kind.Silver, 0, 200 * role(game)["lv"] + hurt // 2)]
    if hurt >= left:
        rewards.append(game.give(boss.killRewardType, boss.killRewardId, boss.killRewardNum))
        begin_next(game, now())
    yield "GC_Boss_battle_reward", {"finalHurt": hurt, "totalHurt": state["hurt"], "rewardList": rewards,
                                    "rank": ranking(game, stage).place}
    yield "GC_PVP_Battle", fought


@rule
def CG_WorldBoss_Buy_Buff(game, request):
    """It lasts for one siege."""
    if current(game).name != "awake":
        raise Refused()
    owned = buffs(game)
    level = table("worldBossBuyBuffTemplateVO").get(request.buyBuffId)
    if request.buyBuffId not in owned or not level or not level.nextLvlId:
        raise Refused()
    price = table("worldBossBuyBuffTemplateVO")[level.nextLvlId]
    buy_help(game, siege(game), price.itemType, price.itemID, price.itemNum)
    owned[owned.index(request.buyBuffId)] = level.nextLvlId
    yield "GC_WorldBoss_Buy_Buff", {"bufflsit": owned}

