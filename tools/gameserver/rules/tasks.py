"""Daily and weekly tasks, the day's chests, and achievements."""
from kit import *
from rules import daily_trials, mail
from rules.role import role

DAILY, WEEKLY, ACHIEVEMENT = 1, 2, 3  # types of tasks
TITLES = {DAILY: "function_daily_tasks", WEEKLY: "function_weekly_tasks"}  # under which the player knows them
UNDER_WAY, DONE = 2, 3  # the state of an achievement
TASK_DOT = 1
VISIT = 1  # the task that every day begins with
SETTLED = []  # function(game, day, rows): what else the tasks of a day bring that were not collected
FOUGHT = "fought"  # for requests that only sometimes lead to a fight
FIGHTS = (  # of any mode, also those that a sweep wins again
    FOUGHT, "CG_War_Report", "CG_Pvp_CheckInfo", "CG_WarDaily_End", "CG_Relation_War_Report", "CG_Lamp_War_Report",
    "CG_ElisitcopyPvp_Fight", "CG_Dekaron_Pass", "CG_Dekaron_HiddenPass", "CG_Tower_Fight", "CG_TeamClimb_Fight",
    "CG_Challenge_Arena", "CG_Challenge_Arenanew", "CG_Ladder_Challenge", "CG_Matching_Fight", "CG_CrossPlane_Fight",
    "CG_Challenge_AllStar", "CG_Cross_Challenge_AllStar", "CG_Grab_OrnamentsChip", "CG_Mine_Loot", "CG_Mine_BeatBack",
    "CG_WorldBoss_Fight", "CG_Fight_Year_World_Boss", "CG_ClubBoss_battle", "CG_Club_Battle_Challenge",
    "CG_Club_Fight_battle", "CG_War_Sweeps", "CG_WarDaily_Sweeps", "CG_Challenge_Arena_Sweep")
COUNTED = {  # for tasks with these texts
    "task_fight_once": FIGHTS, "task_fight": FIGHTS, "task_idle": ("CG_Get_On_Hook_Reward",),
    "task_idle_often": ("CG_Get_On_Hook_Reward",), "task_sweep": ("CG_War_Sweeps",), "task_sweep_often": ("CG_War_Sweeps",),
    "task_arena": ("CG_Challenge_Arenanew", "CG_Challenge_Arena", "CG_Challenge_Arena_Sweep"),
    "task_trial": (daily_trials.PASSED,),
    "task_boss": ("CG_WorldBoss_Fight",), "task_boss_often": ("CG_WorldBoss_Fight",), "task_ladder": ("CG_Ladder_Challenge",),
    "task_raise": ("CG_LevelUp_HeroInfo", "CG_UpStep_HeroInfo"), "task_artifact": ("CG_Streng_Artifact",),
    "task_strengthen": ("CG_Streng_Equip", "CG_QuickStreng_Equip")}
MEASURES = {  # by the row's text
    "task_reach_level": lambda game: role(game)["lv"],
    "task_reach_vip": lambda game: role(game)["vipLv"],
    "task_own_heroes": lambda game: most_heroes(game),
}


def known(name, id):
    """A row that a request names."""
    if id not in table(name):
        raise Refused()
    return table(name)[id]


def catch_up(game, kind):
    """Begins the day or week if that is due, and returns what has been done in it. What was not collected in the one
    before comes by mail."""
    number = this_day() if kind == DAILY else this_week()
    state = game.state("tasks")
    past = state.get(str(kind))
    if not past or past["number"] != number:
        for settle in SETTLED if past and kind == DAILY else ():
            settle(game, *last_day(game))
        state[str(kind)] = {"number": number, "counts": {str(VISIT): 1}, "claimed": [], "chests": []}
        begins = day_begins if kind == DAILY else week_begins
        with game.at(begins(past["number"] + 1 if past else number)):
            mail.send_left(game, TITLES[kind], left(game, kind, past) if past else [])
    return state[str(kind)]


def finished(game, past):
    """The tasks of a day or week that were done, collected or not."""
    return [row for row in open_tasks(game) if row.id in past["claimed"] or past["counts"].get(str(row.id), 0) >= row.times]


def points_of(rows):
    return sum(row.points for row in rows)


def last_day(game):
    """(number, rows): of the last day on which the player was here, with all that he has done."""
    day = game.state("tasks").get(str(DAILY), {"number": this_day(), "counts": {}, "claimed": []})
    return day["number"], finished(game, day)


def claimed_today(game):
    """Those of today."""
    return [table("dailytaskTemplateVO")[id] for id in catch_up(game, DAILY)["claimed"]]


def left(game, kind, past):
    """The rewards of finished tasks, and of the chests that their points would have filled."""
    done = finished(game, past)
    chests = [row for row in table("dailychestTemplateVO").rows
              if kind == DAILY and row.code <= points_of(done) and row.id not in past["chests"]]
    return [each for row in [row for row in done if row.id not in past["claimed"]] + chests for each in row.rewards]


def open_tasks(game):
    return [row for row in table("dailytaskTemplateVO").rows if row.openlv <= role(game)["lv"]]


def progress(game, row):
    done = catch_up(game, row.missionType)
    return {"taskId": row.id, "count": done["counts"].get(str(row.id), 0), "isgain": int(row.id in done["claimed"])}


def points(game):
    """What the day's tasks have brought for its chests, and which of them are open."""
    return {"integral": points_of(claimed_today(game)), "boxids": ",".join(map(str, catch_up(game, DAILY)["chests"]))}


def daily_list(game):
    return points(game) | {"taskDailys_DatasList": [progress(game, row) for row in open_tasks(game)]}


def most_heroes(game):
    """That the player has had at once: what is achieved stays so when some leave."""
    state = game.state("tasks")
    state["heroes"] = max(state.get("heroes", 0), len(game.fields("GC_HeroDetailedList_Show")["showHeroDetailedList"]))
    return state["heroes"]


def achievements(game):
    """Of each line, the first that is not claimed."""
    claimed, shown = game.state("tasks").setdefault("achieved", []), {}
    for row in table("TaskTemplateVO").rows:
        if row.taskID not in claimed and row.depictID not in shown:
            count = MEASURES[row.depictID](game)
            shown[row.depictID] = {"taskId": row.taskID, "count": count, "maxCount": row.value2,
                                   "taskState": DONE if count >= row.value2 else UNDER_WAY}
    return list(shown.values())


def claim_daily(game, row):
    task = progress(game, row)
    if task["isgain"] or task["count"] < row.times:
        return []
    catch_up(game, row.missionType)["claimed"].append(row.id)
    return game.give_all(row.rewards)


def claim_achievement(game, task):
    if task["taskState"] != DONE:
        return []
    game.state("tasks")["achieved"].append(task["taskId"])
    return game.give_all(table("TaskTemplateVO")[task["taskId"]].rewards)


def full_chests(game):
    return [row for row in table("dailychestTemplateVO").rows
            if row.code <= points(game)["integral"] and row.id not in catch_up(game, DAILY)["chests"]]


def open_chest(game, row):
    catch_up(game, DAILY)["chests"].append(row.id)
    return game.give_all(row.rewards)


@dot(TASK_DOT)
def something_can_be_claimed(game):
    counted = ((row, progress(game, row)) for row in open_tasks(game))
    return (any(task["taskState"] == DONE for task in achievements(game))
            or any(not task["isgain"] and task["count"] >= row.times for row, task in counted)
            or bool(full_chests(game)))


def lists_and(game, rewards=None):
    """The answers with all tasks, and with the rewards of a claim, which is refused if it has brought none."""
    if rewards == []:
        raise Refused()
    yield "GC_DailyTask_List", daily_list(game)
    yield "GC_Task_AllTaskList", {"taskInfos_DatasList": achievements(game)}
    if rewards:
        yield "GC_Sys_Reward", {"rewardList": rewards}


@at_login
def GC_DailyTask_List(game):
    yield daily_list(game)


@at_login
def GC_Task_AllTaskList(game):
    yield {"taskInfos_DatasList": achievements(game)}


@after(*{request for requests in COUNTED.values() for request in requests})
def count(game, request):
    for row in open_tasks(game):
        if request in COUNTED.get(row.descId, ()):
            catch_up(game, row.missionType)["counts"][str(row.id)] = progress(game, row)["count"] + 1
            game.push("GC_DailyTask_Info", progress(game, row))


def fought(game):
    done_again(game, FOUGHT)


@after("*")
def tell_of_news(game, name):
    """A new level or hero, wherever it came from, may bring a task or lead towards an achievement."""
    if not game.login.dots:  # the login tells everything at its end
        return
    tasks = [row.id for row in open_tasks(game)], [(task["taskId"], task["count"]) for task in achievements(game)]
    before, game.login.tasks = game.login.tasks, tasks
    if before and any(set(now) - set(then) for now, then in zip(tasks, before)):
        for answer, fields in lists_and(game):
            game.push(answer, fields)


@rule
def CG_Task_OpenTaskPanel(game, request):
    yield from lists_and(game)


@rule
def CG_Task_CommitTask(game, request):
    tasks = [task for task in achievements(game) if task["taskId"] == request.taskId]
    yield from lists_and(game, [reward for task in tasks for reward in claim_achievement(game, task)])


@rule
def CG_TaskDaily_Reward(game, request):
    yield "GC_TaskDaily_Reward"
    yield from lists_and(game, [reward for row in open_tasks(game) if row.id == request.taskId for reward in claim_daily(game, row)])


@rule
def CG_TaskDaily_IntegrationReward(game, request):
    row = known("dailychestTemplateVO", request.rewardId)
    if row not in full_chests(game):
        raise Refused()
    yield "GC_TaskDaily_IntegrationReward"
    yield from lists_and(game, open_chest(game, row))


@rule
def CG_OneKeyGetTaskAward(game, request):
    if request.oneKeyType == ACHIEVEMENT:  # the next one of a line may be reached already
        claims = []
        while done := [task for task in achievements(game) if task["taskState"] == DONE]:
            claims += [claim_achievement(game, task) for task in done]
    else:
        claims = [claim_daily(game, row) for row in open_tasks(game) if row.missionType == request.oneKeyType]
        if request.oneKeyType == DAILY:
            claims += [open_chest(game, row) for row in full_chests(game)]
    yield "GC_OneKeyGetTaskAward"
    yield from lists_and(game, summed(reward for claim in claims for reward in claim))
