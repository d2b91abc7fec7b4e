"""The campaign: fights of its three difficulties, sweeps, which win a stage again without a fight, the stars that a fight earns,
and the gifts that stars open."""
from kit import *
from kit import register
from rules import activities, campaign_helpers, functions, mail
from rules.people import contests, population, who
from rules.role import Tries, note_spending, privileges, role, stake_gems, stamina_now

ELITE, NIGHTMARE, CHESTS = 3, 4, 5  # a wave's isXtreme
ESCORT = 5  # its gameMode
# Waves with this number in their level, or a higher one, guard the gift that the last digit names.
FIRST_GUARD = 71
LOCKED, CLAIMABLE, TAKEN = 0, 1, 2  # the state of a gift
FULL_STARS = 3
SHARES_FOR_STARS = (0, 50, 90)  # percent of the hearts that must be left for one, two and three stars
MAX_SWEEPS = 10
PROGRESS = {ELITE: "maxWaveEssence", NIGHTMARE: "maxHardWave"}
DOUBLED_BY = {ELITE: "doubleEliteWar", NIGHTMARE: None, CHESTS: None}  # for all others it is "doubleWar"
CHAPTER_ROW = {ELITE: 1, NIGHTMARE: 2}  # its levelType
NORMAL_RESET, ELITE_RESET, NIGHTMARE_BUY = (1, "replicaReset"), (4, "replicaReset3"), (5, "hardReset1")  # battleType, the VIP's limit
STAR_DOT = 15
STAGE_WON = "stage_won"  # what is @after this follows each win, also those of a sweep
STAGE_LOST = "stage_lost"
LONGEST_FIGHT = 2 * HOUR
FIRST_ARENA = 12  # the level of the lowest
NIGHTMARES_OF_OTHERS = contests.Thing(24, 40)  # tenths of the nightmare stages: nobody has won the last one when a player arrives


def waves():
    return table("BattleNormalSetVO")


def today(game):
    """Fights and resets by wave, and what the resets have cost after which nobody has fought yet. A new day also refills the pool of
    nightmare fights."""
    state = game.state("campaign")
    if state.get("today", {}).get("day") != this_day():
        if "today" in state:
            with game.at(day_begins(state["today"]["day"] + 1)):
                pay_back_unused(game, state["today"])
        state["today"] = {"day": this_day(), "fights": {}, "resets": {}}
        game.fields("GC_Loading_Role", "roleWarBean").update(hardWaveUseTimes=0, hardWaveBuyTimes=0)
    return state["today"]


def pay_back_unused(game, day):
    """A fight that is still on belongs to the day that ends."""
    if wave := waves().get(under_way(game)):
        count_fight(game, day, wave)
    nightmare_fights(game).pay_back("function_nightmare_stages")
    if gems := sum(day.get("unusedResets", {}).values()):
        mail.send(game, "function_campaign", "SideModes_MailUnused", [reward(Kind.Diamond, 0, gems)])


def count_fight(game, day, wave):
    key = str(wave.waveID)
    day["fights"][key] = day["fights"].get(key, 0) + 1
    note_spending(game, day.get("unusedResets", {}).pop(key, 0))
    if wave.isXtreme == NIGHTMARE:
        nightmare_fights(game).use()


def prices(battle_type):
    """Of what is sold a few times a day, one after the other."""
    return [row.useUp for row in sorted(table("BattleResetTemplateVO").where(battleType=battle_type), key=lambda row: row.frequency)]


def is_sold_out(game, sold, bought):
    """For today. `sold` has the battleType and the VIP's limit."""
    battle_type, limit = sold
    return bought >= min(len(prices(battle_type)), privileges(game)[limit])


def nightmare_fights(game):
    """Those of today."""
    return Tries(game, game.fields("GC_Loading_Role", "roleWarBean"), prices(NIGHTMARE_BUY[0]), constants().hardBattle,
                 "hardWaveUseTimes", "hardWaveBuyTimes")


def war(game):
    """How far the player has come. His bracket in the rankings is that of the old arena in which he stands."""
    today(game)
    bracket = game.state("ranked_arena").get("level", FIRST_ARENA) - FIRST_ARENA + 1
    progress = game.fields("GC_Loading_Role", "roleWarBean")
    progress["rankLv"] = bracket
    return progress


def stars(game, id):
    """Those of a wave. A sample player whose file names none has earned all on his way."""
    earned, furthest = game.state("campaign").setdefault("stars", {}), war(game)["maxTongguanWave"]
    if furthest and not earned:
        earned.update({str(wave.waveID): FULL_STARS for wave in waves().rows if is_normal(wave) and wave.waveID <= furthest})
    return earned.get(str(id), 0)


def taken(game, kind):
    """What the player has of this kind already: "gifts", "starRewards", or the beaten "guards"."""
    return game.state("campaign").setdefault(kind, [])


def guards_gift(wave):
    """From the second level on, the last star gift has to be won in a fight."""
    return wave.waveID % 100 >= FIRST_GUARD


def is_normal(wave):
    """Fights of other modes stand in the same table."""
    is_campaign = wave.chapter in table("BattleChapterTemplateVO")
    return is_campaign and wave.isXtreme not in (ELITE, NIGHTMARE) and not guards_gift(wave)


def is_open(game, wave):
    if guards_gift(wave):
        return level_gifts(game, wave.levelID)[-1]["state"] == CLAIMABLE
    return wave.waveID <= war(game)[PROGRESS.get(wave.isXtreme, "maxWave")]


def garrisons(game):
    return game.state("campaign").setdefault("garrisons", {})


def is_guarded(game, id):
    """By another team, which has to be beaten once. Messages say with isPvp that it is not, or no longer."""
    return table("BattlePvPCheckTemplateVO").get(id) is not None and id not in taken(game, "guards")


def wave_info(game, id):
    return {"waveId": id, "star": stars(game, id), "isPvp": int(not is_guarded(game, id)), "num": today(game)["fights"].get(str(id), 0),
            "resetTimes": today(game)["resets"].get(str(id), 0),
            "stationedHeroKey": garrisons(game).get(str(id), {}).get("hero", 0)}


def level_stars(game, level):
    return sum(stars(game, wave.waveID) for wave in waves().where(levelID=level) if is_normal(wave))


def gifts(game, row, earned, owner):
    """The state of the row's gifts. `owner` is the level or chapter with whose name it is noted that one was taken."""
    return [{"giftId": id, "state": TAKEN if f"{owner}/{id}" in taken(game, "gifts") else int(earned >= needed)}
            for id, (needed, _) in enumerate(row.starGifts, 1)]


def level_gifts(game, level):
    return gifts(game, table("BattleLevelInfoVO")[level], level_stars(game, level), level)


def chapter_row(kind, chapter):
    return next(iter(table("BattleChapterTemplateVO").where(levelID=chapter, levelType=CHAPTER_ROW[kind])), None)


def chapter_gifts(game, kind, chapter):
    earned = sum(stars(game, wave.waveID) for wave in waves().where(chapter=chapter, isXtreme=kind))
    return gifts(game, chapter_row(kind, chapter), earned, f"{kind}:{chapter}")


def open_gift(game, row, states, owner, id):
    if {"giftId": id, "state": CLAIMABLE} not in states:
        raise Refused()
    taken(game, "gifts").append(f"{owner}/{id}")
    return game.give_all(tuple(map(int, entry.split(","))) for entry in row.starGifts[id - 1][1].split("|"))


def first_winner(game, wave):
    """Who was the first on a nightmare stage, by key. Once he is known, nobody takes that from him."""
    winners, id = game.state("campaign").setdefault("firstWinners", {}), str(wave.waveID)
    if id not in winners:
        needed = 10 * [row.waveID for row in waves().where(isXtreme=NIGHTMARE)].index(wave.waveID) + 10
        others = contests.have(game, f"nightmare {id}", NIGHTMARES_OF_OTHERS, population.at_home(game))
        best = max(others, key=others.get)
        if others[best] < needed and not stars(game, id):
            return None
        winners[id] = best if others[best] >= needed else role(game)["roleKey"]
    return winners[id]


def first_wins(game, rows):
    winners = {wave.waveID: first_winner(game, wave) for wave in rows}
    return [who(game, key).shown("WarFirstKillInfo", waveId=id) for id, key in winners.items() if key]


def special_info(game, kind):
    rows = waves().where(isXtreme=kind)
    return {"warFirstKillInfoList": first_wins(game, rows if kind == NIGHTMARE else []),
            "maxWaveId": war(game)[PROGRESS[kind]],
            "WaveInfoList": [wave_info(game, wave.waveID) for wave in rows if is_open(game, wave)],
            "eliteWaveGiftList" if kind == ELITE else "hardWaveGiftList":
                [{"chapterId": chapter, "giftInfoList": chapter_gifts(game, kind, chapter)}
                 for chapter in sorted({wave.chapter for wave in rows})]}


def level_info(game, level):
    reached = [wave for wave in waves().where(levelID=level) if is_normal(wave) and is_open(game, wave)]
    return {"LevelId": level, "maxWaveId": war(game)["maxWave"], "GiftInfoList": level_gifts(game, level),
            "WaveInfoList": [wave_info(game, wave.waveID) for wave in reached]}


def fights_left(game, wave):
    """Nightmare waves share theirs, to which more can be bought."""
    if wave.isXtreme == NIGHTMARE:
        today(game)
        return nightmare_fights(game).left
    return wave.rePlayTimes - wave_info(game, wave.waveID)["num"]


def admitted(game, id, fights=1):
    """The wave, which the player may fight so many times now."""
    wave = waves().get(id)
    if not wave or not is_open(game, wave) or is_guarded(game, id) or fights_left(game, wave) < fights:
        raise Refused()
    if role(game)["lv"] < wave.activeLevel and not stars(game, id):
        raise Refused()
    return wave


def is_of_use(game, kind, id):
    """What spoils comes only once there is a use for it."""
    item = table("ItemTemplateVO")[id] if kind == Kind.NormalItem else None
    return not item or not item.lasttime or functions.is_open(game, item.usePanelID)


def spoils(game, wave, day):
    """What every win gives. It costs stamina and one of the fights of the day on which it began; a defeat costs nothing."""
    game.pay(Kind.Strength, 0, wave.powerCast)
    if day == this_day():
        count_fight(game, today(game), wave)
    level, first_win = role(game)["lv"], 0 if stars(game, wave.waveID) else wave.PlayerExp
    currencies = {Kind.Silver: wave.money, Kind.PlayerExp: level * wave.powerCast + first_win,
                  Kind.HeroExp: level * wave.material}
    drops = [drop for id in wave.spoils.split(",") if id for drop in table("BattleSpoilsTemplateVO")[int(id)].rewards]
    drops = [drop for drop in drops if is_of_use(game, *drop[:2])]
    if first_win and drops:
        kind, id, count = drops[0]
        drops[0] = kind, id, count * 2
    event = DOUBLED_BY.get(wave.isXtreme, "doubleWar")
    factor = activities.reward_factor(game, event) if event else 1
    gained = [(kind, int(kind), count) for kind, count in currencies.items() if count] + drops
    joining = [(kind, id, count) for kind, id, count in promised(wave) if first_win and kind == Kind.Hero]
    return game.give_all([(kind, id, count * factor) for kind, id, count in gained] + joining)


def promised(wave):
    """What the map shows beside a boss until he is beaten."""
    shown = table("waveShowTemplateVO").get(wave.waveShow)
    return [(shown.GiftType, shown.GiftID, shown.GiftNum)] if shown else []


def advance(game, wave):
    """Opens what follows a won wave."""
    progress = war(game)
    if is_normal(wave):
        if wave.waveID > progress["maxTongguanWave"]:
            activities.note_milestones(game, activities.STAGE_PACKS, [wave.waveID])
            if not wave.nextWaveID:
                mail.send(game, "Campaign_Mail_Over", "Campaign_Mail_OverText", [])
        progress["maxTongguanWave"] = progress["maxOnHookWaveId"] = max(progress["maxTongguanWave"], wave.waveID)
        progress["maxWave"] = progress["curWaveId"] = max(progress["maxWave"], wave.nextWaveID)
        progress["curMapId"] = progress["maxWave"] // 100
    open_special(game)


def open_special(game):
    """The elite and nightmare waves behind those that are won."""
    progress = war(game)
    for kind, field in PROGRESS.items():
        for special in waves().where(isXtreme=kind):
            if stars(game, special.lastWaveID):
                progress[field] = max(progress[field], special.waveID)


@at_login
def GC_Loading_Role(game):
    open_special(game)  # a sample player's file only tells how far he has come
    war(game)
    yield game.fields("GC_Loading_Role")


def result(game, wave, star, rewards, fast=0):
    """The answers that follow a fight or a sweep. The result itself comes before the new progress."""
    yield "GC_War_End", {"win": int(star > 0), "isFast": fast, "waveId": wave.waveID, "star": star,
                         "num": wave_info(game, wave.waveID)["num"],
                         "RewardsList": [{"rewardDataList": fight} for fight in rewards]}
    if not star:
        return done_again(game, STAGE_LOST)
    done_again(game, STAGE_WON, len(rewards))
    yield "GC_Update_RoleWar", {"roleWarBean": war(game)}
    yield "GC_War_Update_Level", {"WaveInfo": {"levelId": wave.levelID, "levelStar": level_stars(game, wave.levelID)}}
    yield "GC_War_Xtreme_Info", special_info(game, ELITE)
    yield "GC_War_HardWave_Info", special_info(game, NIGHTMARE)
    if guards_gift(wave):
        yield "GC_War_Info", level_info(game, wave.levelID)


def sweep(game, id, fights):
    wave = admitted(game, id, fights)
    if stars(game, id) < FULL_STARS or not 0 < fights <= MAX_SWEEPS:
        raise Refused()
    yield from result(game, wave, FULL_STARS, [spoils(game, wave, this_day()) for _ in range(fights)], fast=1)


def stars_by_share(reached, most):
    return sum(reached > 0 and reached * 100 >= share * most for share in SHARES_FOR_STARS)


def stars_for(wave, result):
    """All for enough chests or a living escort, otherwise by the hearts that are left."""
    if wave.isXtreme == CHESTS or wave.gameMode == ESCORT:
        return FULL_STARS * (result >= max(wave.npcLv, 1))
    return stars_by_share(result, wave.endMaxHP)


def begin_fight(game, fight):
    """A stage's id, or the mode that fights on one. The heroes take their posts first."""
    game.state("campaign").update(running=fight, day=this_day(), begun=0)


@rule
def CG_Start_Fight(game, request):
    game.state("campaign")["begun"] = now()


@rule
def CG_Leave_Fight_Scene(game, request):
    """Before the end. The fight has cost nothing, and can't be reported any more."""
    game.state("campaign").pop("running", None)


def goes_on(fight):
    """Whether what a mode has noted of its fight, with the moment when it `begun`, may still be reported. Whoever hasn't done so
    by then has left it."""
    return now() < fight.get("begun", 0) + LONGEST_FIGHT


def under_way(game):
    """The fight that is on."""
    state = game.state("campaign")
    return state.get("running") if goes_on(state) else None


def end_fight(game, fight):
    """Only the fight that was started last can be reported, and only once. Returns the day for which it counts."""
    today(game)  # the one before ends with the fight still on
    if game.state("campaign").pop("running", None) != fight:
        raise Refused()
    return game.state("campaign").pop("day", this_day())


MODES = {}


def reports_of(mode):
    """function(game, request) answers the report of a fight that the mode has begun."""
    return lambda function: register(MODES, mode, function)


def star_rewards(game, level):
    return [row for row in table("BattleStarRewardTemplateVO").where(levelID=level)
            if row.ID not in taken(game, "starRewards") and level_stars(game, level) >= row.chapterGiftSet1]


@dot(STAR_DOT)
def stars_have_earned_something(game):
    """Of any difficulty."""
    levels = {row.levelID for row in waves().rows} & set(table("BattleLevelInfoVO"))
    chapters = {(row.isXtreme, row.chapter) for row in waves().rows if row.isXtreme in CHAPTER_ROW}
    opened = [level_gifts(game, level) for level in levels] + [chapter_gifts(game, kind, chapter) for kind, chapter in chapters]
    return any(star_rewards(game, level) for level in levels) or any(gift["state"] == CLAIMABLE for gifts in opened for gift in gifts)


@at_login
def GC_War_Level(game):
    levels = sorted({wave.levelID for wave in waves().rows if is_normal(wave) and is_open(game, wave)})
    yield {"WaveInfoList": [{"levelId": level, "levelStar": level_stars(game, level)} for level in levels]}


@at_login
def GC_War_Xtreme_Info(game):
    yield special_info(game, ELITE)


@at_login
def GC_War_HardWave_Info(game):
    yield special_info(game, NIGHTMARE)


@at_login
def GC_Show_War_Star_Reward(game):
    yield {"ids": taken(game, "starRewards")}


@rule
def CG_War_Info(game, request):
    if request.LevelId not in table("BattleLevelInfoVO"):
        raise Refused()
    yield "GC_War_Info", level_info(game, request.LevelId)


@rule
def CG_War_Start(game, request):
    if request.isFast:
        yield from sweep(game, request.waveId, request.num)
        return done_again(game, "CG_War_Sweeps", request.num)
    wave = admitted(game, request.waveId)
    if stamina_now(game)["physical"] < wave.powerCast:
        raise Refused(NOT_ENOUGH)
    begin_fight(game, wave.waveID)
    yield "GC_War_Start", {"waveId": wave.waveID, "heroHelpInfoList": campaign_helpers.lent(game, wave) if is_normal(wave) else []}


@rule
def CG_War_Sweeps(game, request):
    yield from sweep(game, request.waveId, request.num)
    done_again(game, "CG_War_Sweeps", request.num - 1)  # the request counts as one of them


@rule
def CG_War_Report(game, request):
    running, id = game.state("campaign").get("running"), request.warReportInfo["waveId"]
    if running in MODES:
        end_fight(game, running)
        return (yield from MODES[running](game, request))
    day = end_fight(game, id)
    wave, rewards = waves()[id], []
    star = stars_for(wave, request.ep)
    if star and guards_gift(wave):
        rewards = open_gift(game, table("BattleLevelInfoVO")[wave.levelID], level_gifts(game, wave.levelID),
                            wave.levelID, id % 10)
    elif star:
        rewards = spoils(game, wave, day)
        is_first = wave.isXtreme == NIGHTMARE and not first_winner(game, wave)
        game.state("campaign")["stars"][str(id)] = max(star, stars(game, id))
        if is_first:
            game.push("GC_UpdateFirstKill_Info", {"warFirstKillInfoList": first_wins(game, [wave])})
        advance(game, wave)
    yield "GC_War_Report", {"waveId": id}
    yield from result(game, wave, star, [rewards] if star else [])


@rule
def CG_War_getReward(game, request):
    if request.LevelId not in table("BattleLevelInfoVO"):
        raise Refused()
    open_gift(game, table("BattleLevelInfoVO")[request.LevelId], level_gifts(game, request.LevelId), request.LevelId,
              request.rewardId)


def open_chapter_gift(game, kind, request):
    chapter = request.chapterId
    if not chapter_row(kind, chapter):
        raise Refused()
    rewards = open_gift(game, chapter_row(kind, chapter), chapter_gifts(game, kind, chapter), f"{kind}:{chapter}",
                        request.rewardId)
    return rewards, [{"chapterId": chapter, "giftInfoList": chapter_gifts(game, kind, chapter)}]


@rule
def CG_EliteWar_getReward(game, request):
    rewards, states = open_chapter_gift(game, ELITE, request)
    yield "GC_UpdateEliteWar_Gift_Info", {"eliteWaveGiftList": states}
    yield "GC_Sys_Reward", {"rewardList": rewards}


@rule
def CG_HardWave_getReward(game, request):
    rewards, states = open_chapter_gift(game, NIGHTMARE, request)
    yield "GC_UpdateHardWave_Gift_Info", {"hardWaveGiftList": states}
    yield "GC_Sys_Reward", {"rewardList": rewards}


@rule
def CG_Show_War_Star_Reward(game, request):
    yield "GC_Show_War_Star_Reward", {"ids": taken(game, "starRewards")}


@rule
def CG_Get_War_Star_Reward(game, request):
    rewards = []
    for id in request.id:
        row = table("BattleStarRewardTemplateVO").get(id)
        if not row or row not in star_rewards(game, row.levelID):
            raise Refused()
        taken(game, "starRewards").append(id)
        rewards += game.give_all(row.rewards)
    yield from CG_Show_War_Star_Reward(game, request)
    yield "GC_Get_War_Star_Reward"
    yield "GC_Sys_Reward", {"rewardList": summed(rewards)}


@rule
def CG_Reset_WaveInfo(game, request):
    wave, key = admitted(game, request.waveId, 0), str(request.waveId)
    resets, sold = wave_info(game, wave.waveID)["resetTimes"], ELITE_RESET if wave.isXtreme == ELITE else NORMAL_RESET
    if wave.isXtreme == NIGHTMARE or not today(game)["fights"].get(key) or is_sold_out(game, sold, resets):  # or it would bring no fight
        raise Refused()
    price, day = prices(sold[0])[resets], today(game)
    stake_gems(game, price)
    day["resets"][key], day["fights"][key] = resets + 1, 0
    day.setdefault("unusedResets", {})[key] = price
    yield "GC_Reset_WaveInfo", {"WaveInfo": wave_info(game, wave.waveID)}


@rule
def CG_Buy_HardWaveTimes(game, request):
    today(game)
    if is_sold_out(game, NIGHTMARE_BUY, nightmare_fights(game).bought):
        raise Refused()
    nightmare_fights(game).buy()
    yield "GC_Update_RoleWar", {"roleWarBean": war(game)}
