"""Campaign waves that are fought again in steps of rising difficulty."""
from kit import *
from rules.campaign import begin_fight, end_fight, stars, stars_for, waves
from rules.role import role


def steps():
    return table("hardConfigureTemplateVO")


def passed(game):
    return game.state("trials").setdefault("passed", [])


def challenges(game):
    """One comes back with each interval since `since`."""
    pool, full, interval = game.state("trials"), constants().hardBattleNum, constants().hardBattleReplyInterval
    gained = (now() - pool.setdefault("since", now())) // interval
    pool["left"] = min(full, pool.get("left", full) + gained)
    pool["since"] = now() if pool["left"] == full else pool["since"] + gained * interval
    return pool


def challenge_info(game):
    pool = challenges(game)
    return "GC_WaveNightmare_Challenge_info", {"challengeNum": pool["left"], "challengeMaxNum": constants().hardBattleNum,
                                               "endTime": pool["since"] + constants().hardBattleReplyInterval}


def statuses(game, wave):
    """Which steps of a wave the player has passed."""
    return [{"hardId": step.id, "status": int(step.id in passed(game))} for step in steps().where(waveID=wave)]


def extra_price():
    return tuple(map(int, constants().hardBattleSpend.split(",")))


@rule
def CG_WaveNightmare_Challenge_info(game, request):
    yield challenge_info(game)


@rule
def CG_Relation_War_Info(game, request):
    asked = [row.waveID for row in table("hardDetailsTemplateVO").rows if request.LevelId in (0, row.waveID // 100)]
    yield "GC_Relation_War_Info", {"warType": request.warType, "LevelId": request.LevelId,
                                   "WaveInfoList": [{"waveId": id, "nightmareList": statuses(game, id)} for id in asked]}


@rule
def CG_Relation_War_Start(game, request):
    step = steps().get(request.waveId)
    if not step or role(game)["lv"] < step.unlockLvl or step.unlockWaveID and not stars(game, step.unlockWaveID):
        raise Refused()
    if any(before and before not in passed(game) for before in (step.difficultyId1, step.difficultyId2)):
        raise Refused()
    if challenges(game)["left"] < 1:
        if step.id in passed(game):  # it gives nothing more
            raise Refused()
        game.pay(*extra_price())
        challenges(game)["left"] += 1  # which stays until a trial is won
        yield challenge_info(game)
    begin_fight(game, step.id)
    yield "GC_Relation_War_Start", {"warType": request.warType, "waveId": step.id}


@rule
def CG_Relation_War_Report(game, request):
    end_fight(game, request.warReportInfo["waveId"])
    step, rewards = steps()[request.warReportInfo["waveId"]], []
    star = stars_for(waves()[step.otherWave or step.waveID], request.ep)
    if star:
        challenges(game)["left"] -= 1
    if star and step.id not in passed(game):
        passed(game).append(step.id)
        rewards = game.give_all(table("BattleSpoilsTemplateVO")[step.spoilsID].rewards)
    end = {"win": int(star > 0), "waveId": step.waveID, "RewardsList": [{"rewardDataList": rewards}]}
    yield "GC_Relation_War_End", {**end, "warType": request.warType, "nightmareList": statuses(game, step.waveID)}
    yield "GC_War_End", {**end, "isFast": 0, "star": star}
    yield challenge_info(game)
