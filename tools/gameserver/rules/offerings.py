"""Offerings: gold for gems, and with each a fortune stick, whose number may win one of the day's prizes."""
import random
from ctypes import c_float

from kit import *
from rules import mail
from rules.functions import is_open
from rules.people import population, who
from rules.role import privileges, role

BY_GRADE = 1  # a ranking's places are the prizes' numbers
BATCH = 5  # sticks that some may draw at once
FUNCTION, FREE_DOT = 20, 217


def today(game):
    """What was done today, and the state that keeps it once something was."""
    state = game.state("offerings", this_day)
    return {"made": 0, "sticks": []} | state, state


def counts(day):
    return {"useWorship": day["made"], "canBallot": day["made"] - len(day["sticks"])}


def single(value):
    return c_float(value).value


def silver(game, row, made):
    """Counted in single precision, as the screen does that has promised it."""
    share = single(table("PlayerExpTemplateVO")[role(game)["lv"]].impressPlayerLv / WHOLE)
    growth = single(single(made * row.frequencyCorrection / WHOLE) + 1)
    return int(single(single(share * row.silver) * growth))


@dot(FREE_DOT)
def something_is_free(game):
    """An offering, or a fortune stick that one has brought."""
    day = today(game)[0]
    row = table("ImpressTemplateVO").get(day["made"] + 1)
    return is_open(game, FUNCTION) and (counts(day)["canBallot"] > 0 or bool(row) and row.gold <= 0)


@rule
def CG_Show_Worship(game, request):
    yield "GC_Show_Worship", counts(today(game)[0])


@rule
def CG_Worship(game, request):
    day, state = today(game)
    if day["made"] >= privileges(game).impress:
        raise Refused()
    row = table("ImpressTemplateVO")[day["made"] + 1]
    game.pay(Kind.Diamond, 0, max(row.gold, 0))
    gold = game.give(Kind.Silver, 0, silver(game, row, day["made"]))["rewardCount"]
    state.update(day, made=day["made"] + 1)
    yield "GC_Worship", counts(state) | {"goldCount": gold}


def shown(day):
    return {"canBallot": counts(day)["canBallot"], "isBest": BY_GRADE, "BallotsList": day["sticks"]}


@rule
def CG_Show_Ballot(game, request):
    yield "GC_Show_Ballot", shown(today(game)[0])


def stick(game, at):
    """One in three wins something."""
    prizes = table("LuckDrawTemplateVO").rows
    chances = [prize.weight for prize in prizes]
    won = random.choices([*prizes, None], [*chances, 1000 - sum(chances)])[0]
    drawn = {"BallotCode": random.randint(1000, 9999), "rank": won.awardGrade if won else 0, "time": at}
    if won:
        mail.send(game, "Impress_mail", "Impress_mailText", [reward(won.awardType, won.awardID, won.awardNum)], drawn["BallotCode"])
    return drawn


@closes("offerings", this_day)
def draw_left(game):
    """The sticks that nobody has drawn may win, too."""
    for number in range(counts(today(game)[0])["canBallot"]):
        stick(game, game.moment + number)


@rule
def CG_Ballot(game, request):
    day, state = today(game)
    most = BATCH if role(game)["vipLv"] >= constants().impress5 else 1
    if not 0 < request.times <= min(most, counts(day)["canBallot"]):
        raise Refused()
    state.update(day, sticks=day["sticks"] + [stick(game, now() + number) for number in range(request.times)])
    yield "GC_Ballot", shown(state) | {"curTimes": request.times}


@rule
def CG_Show_Ranks(game, request):
    """Who has won today: as many as there are prizes, and the player."""
    chance, lucky = random.Random(this_day()), []
    winners = iter(chance.sample(population.strangers(), population.MANY))
    for prize in table("LuckDrawTemplateVO").rows:
        lucky += [{"name": who(game, next(winners)).name, "BallotCode": chance.randint(1000, 9999), "rank": prize.awardGrade}
                  for _ in range(prize.drawNum)]
    lucky += [{"name": role(game)["name"], "BallotCode": drawn["BallotCode"], "rank": drawn["rank"]}
              for drawn in today(game)[0]["sticks"] if drawn["rank"]]
    yield "GC_Show_Ranks", {"isBest": BY_GRADE, "BallotsList": sorted(lucky, key=lambda each: each["rank"])}
