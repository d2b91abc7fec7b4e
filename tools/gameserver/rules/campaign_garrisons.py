"""Heroes who guard conquered nightmare waves, and what their watch brings in."""
from kit import *
from rules import heroes
from rules.campaign import FULL_STARS, NIGHTMARE, garrisons, special_info, stars, wave_info

DOT = 224
WATCH = 4 * HOUR
NOTHING_READY, NO_POST_EMPTY, NO_GUARD_FREE = -9002, -9003, -9004  # rows of the error table


def station(game, wave):
    """A wave's garrison, or None."""
    if wave not in table("BattleHardTemplateVO") or stars(game, wave) < FULL_STARS:
        raise Refused()
    return garrisons(game).get(str(wave))


def manned(game, wave, over):
    """The garrison of a wave, which must be over or not over yet."""
    watch = station(game, wave)
    if not watch or (watch["end"] <= now()) != over:
        raise Refused()
    return watch


def answers(game, wave):
    watch = station(game, wave) or {"hero": 0, "end": 0, "bonus": 0, "timeId": 0}
    yield "GC_Update_StationedInfo", {"waveId": wave, "stationedHerokey": watch["hero"], "timeId": watch["timeId"],
                                      "incomeCd": max(0, watch["end"] - now()), "stationedIncome": watch["bonus"]}
    yield "GC_War_HardWave_Info", special_info(game, NIGHTMARE)


def free_heroes(game):
    return [hero for hero in heroes.owned(game) if not heroes.guarded_wave(game, hero)]


def send(game, wave, hero):
    garrisons(game)[str(wave)] = {"hero": hero["key"], "end": now() + WATCH, "bonus": hero.get("stationedIncome", 0),
                                  "timeId": 0}
    heroes.push_heroes(game, [heroes.dressed(game, hero)])


def relieve(game, wave):
    """Returns the watch that is over now."""
    watch = garrisons(game).pop(str(wave))
    heroes.push_heroes(game, [heroes.dressed(game, hero) for hero in heroes.owned(game) if hero["key"] == watch["hero"]])
    return watch


def collect(game, wave):
    watch, row = relieve(game, wave), table("BattleHardTemplateVO")[wave]
    extra = [row.extraRewards[watch["timeId"] - 1]] if watch["timeId"] else []
    return game.give_all(raised(game, row.rewards, watch["bonus"]) + extra)


def raised(game, rewards, bonus):
    """With the guard's percentage. What it lacks to a whole piece is kept for the next watch."""
    crumbs, found = game.state("garrison_crumbs"), []
    for kind, id, count in rewards:
        thing = f"{kind:d}/{id}"
        pieces, crumbs[thing] = divmod(crumbs.get(thing, 0) + count * bonus, 100)
        found.append((kind, id, count + pieces))
    return found


def returned(game):
    return [int(wave) for wave, watch in garrisons(game).items() if watch["end"] <= now()]


@dot(DOT)
def income_waits(game):
    return dict.fromkeys(returned(game), True)


@rule
def CG_Show_StationedInfo(game, request):
    yield from answers(game, request.waveId)


@rule
def CG_StationedInfo(game, request):
    hero = heroes.find(game, request.heroKey)
    if station(game, request.waveId) or hero not in free_heroes(game):
        raise Refused()
    send(game, request.waveId, hero)
    yield from answers(game, request.waveId)


@rule
def CG_Cancel_StationedInfo(game, request):
    manned(game, request.waveId, over=False)
    relieve(game, request.waveId)
    yield from answers(game, request.waveId)


@rule
def CG_AddTime_StationedInfo(game, request):
    watch, option = manned(game, request.waveId, over=False), table("BattleHardAddTemplateVO").get(request.timeId)
    if watch["timeId"] or not option:
        raise Refused()
    game.pay(Kind.Diamond, 0, option.addCost)
    watch.update(end=watch["end"] + option.addHour * HOUR, timeId=request.timeId)
    yield "GC_AddTime_StationedInfo", {"waveId": request.waveId, "timeId": request.timeId}


@rule
def CG_Income_StationedInfo(game, request):
    manned(game, request.waveId, over=True)
    rewards = collect(game, request.waveId)
    yield from answers(game, request.waveId)
    yield "GC_Sys_Reward", {"rewardList": rewards}


@rule
def CG_QuickIncome_StationedInfo(game, request):
    over = returned(game)
    if not over:
        raise Refused(NOTHING_READY)
    rewards = [reward for wave in over for reward in collect(game, wave)]
    yield "GC_QuickIncome_StationedInfo", {"WaveInfoList": [wave_info(game, wave) for wave in over]}
    yield "GC_Sys_Reward", {"rewardList": rewards}


@rule
def CG_QuickGarrison_StationedInfo(game, request):
    empty = [row.battleID for row in table("BattleHardTemplateVO").rows
             if stars(game, row.battleID) >= FULL_STARS and not station(game, row.battleID)]
    guards = sorted(free_heroes(game), key=lambda hero: -hero["fightPower"])
    if not empty:
        raise Refused(NO_POST_EMPTY)
    if not guards:
        raise Refused(NO_GUARD_FREE)
    for wave, hero in zip(empty, guards):
        send(game, wave, hero)
    yield "GC_QuickGarrison_StationedInfo", {"WaveInfoList": [wave_info(game, wave) for wave in empty]}
