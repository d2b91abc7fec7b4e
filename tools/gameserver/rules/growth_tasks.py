"""An event of seven days. Each day has its tasks and a pack that can be bought, and chests open with the number of finished tasks."""
from kit import *
from rules import activities, tasks
from rules.activities import READY, TAKEN, claims

EVENT = 466  # a type of activity
FIGHTS, COLLECTIONS, LEVELS, RECRUITS, GEAR, SWEEPS = 1, 2, 3, 4, 5, 6  # a task's missionType
COUNTED = {FIGHTS: tasks.FIGHTS, COLLECTIONS: tasks.COUNTED["task_idle"], LEVELS: tasks.COUNTED["task_raise"],
           GEAR: tasks.COUNTED["task_strengthen"], SWEEPS: tasks.COUNTED["task_sweep"]}
TASK, SCORE, PACK = 1000, 2000, 3000  # where the ids of the entries begin
DOT = 66


def event(game, activity):
    """What the player has done and taken in this edition."""
    state = activities.edition(game, "growthTasks", activity)
    for name, empty in (("counts", {}), ("taken", []), ("packs", {})):
        state.setdefault(name, empty)
    return state


@activities.shows(EVENT)
def show_tasks(game, activity, fields):
    state, last = event(game, activity), table("GrowupPackTemplateVO").rows[-1].id
    day = min(this_day() - day_of(activity["startTime"]) + 1, last)
    counts = state["counts"] | {str(RECRUITS): activities.since_it_began(game, activity, "recruits")}
    done = {row.id: counts.get(str(row.missionType), 0) for row in table("GrowupTaskTemplateVO").rows}
    finished = sum(done[row.id] >= row.times for row in table("GrowupTaskTemplateVO").rows if row.missionDays <= day)

    def entry(first, row, reached, progress=""):
        id = first + row.id
        return {"activityItemId": id, "param": str(row.id), "progress": progress,
                "rewardState": TAKEN if id in state["taken"] else READY if reached else 0}
    fields |= {
        "curDay": day, "finishTaskCount": finished,
        "activityTaskList": [entry(TASK, row, row.missionDays <= day and done[row.id] >= row.times,
                                   f"{min(done[row.id], row.times)}#{row.times}")
                             for row in table("GrowupTaskTemplateVO").rows],
        "activityScoreList": [entry(SCORE, row, finished >= row.complete) for row in table("GrowupPointRewardTemplateVO").rows],
        "activityGiftList": [entry(PACK, row, False, f"{state['packs'].get(str(row.id), 0)}#{row.payTimes}")
                             for row in table("GrowupPackTemplateVO").rows]}


@claims(EVENT)
def take(game, activity, entry, count):
    state, id, row_id = event(game, activity), entry["activityItemId"], int(entry["param"])
    if id > PACK:
        row = table("GrowupPackTemplateVO")[row_id]
        state["packs"][str(row_id)] = state["packs"].get(str(row_id), 0) + 1
        if state["packs"][str(row_id)] > row.payTimes or row_id > activities.detail(game, activity)["curDay"]:
            raise Refused()
        game.pay(Kind.Diamond, 0, row.pay)
        return [game.give(row.rewardType, row.rewardID, row.rewardNum)]
    if entry["rewardState"] != READY:
        raise Refused()
    state["taken"].append(id)
    if id > SCORE:
        row = table("GrowupPointRewardTemplateVO")[row_id]
        return [game.give(row.rewardType, row.rewardID, row.rewardNum)]
    return game.give_all(table("GrowupTaskTemplateVO")[row_id].rewards)


@after(*{name for names in COUNTED.values() for name in names})
def count(game, name):
    activity = activities.of_type(game, EVENT)
    if activity:
        counts = event(game, activity)["counts"]
        for kind in (str(kind) for kind, names in COUNTED.items() if name in names):
            counts[kind] = counts.get(kind, 0) + 1


@dot(DOT)
def something_can_be_taken(game):
    activity = activities.of_type(game, EVENT)
    return bool(activity) and any(entry["rewardState"] == READY for name in ("activityTaskList", "activityScoreList")
                                  for entry in activities.detail(game, activity)[name])
