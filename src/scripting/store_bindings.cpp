/*
 * Gives script panels access to tasks, daily tasks, mails, activities and reward popups. Modules
 * hold functions that forward to a store's static functions, while bound classes expose properties
 * of the records those functions return. A panel thus asks a module for a list and then reads the
 * properties of its items. The properties have no setters, so changes go through functions such as
 * AddToDictionary or SetCurRewardTask.
 */
#include "data/activities/activity_record.h"
#include "data/items/rewards.h"
#include "data/mail/mail_data_center.h"
#include "data/role/role_data_center.h"
#include "data/tasks/daily_tasks.h"
#include "data/tasks/task_data_center.h"
#include "protocol/system.h"
#include "scripting/binding.h"
#include "tables/rows/tasks.h"

// What the panels of the sample scripts need of the stores: tasks, mails and activities.
namespace game::scripting {
namespace {

const BoundModule kRoleStore("RoleDataCenter",
                             {{"IsFunctionOpened",
                               [](int32_t id) { return RoleDataCenter::IsFunctionOpened(id); }},
                              {"IsFunctionOpenedAndShowTips",
                               [](int32_t id) { return RoleDataCenter::IsFunctionOpenedAndShowTips(id); }}});

// CheckMailList sends a request and returns nothing; the mails themselves are read through Mails.
const BoundModule kMailStore("MailDataCenter",
                             {{"Mails", [] { return MailDataCenter::Mails(); }},
                              {"CheckMailList", [](bool wait) { MailDataCenter::RequestMailList(wait); }}});
const BoundClass kBoundMail(IsA<MailData>, {}, {{"email", [](MailData& mail) { return mail.email; }}});

// AddToDictionary takes the task as a shared object, so the store is handed the very task that the
// script holds.
const BoundModule kTaskStore("TaskDataCenter",
                             {{"GetAllTaskList", [] { return TaskDataCenter::GetAllTaskList(); }},
                              {"AddToDictionary",
                               [](ETaskState state, Shared<TaskInfoData> task, bool announces) {
                                 TaskDataCenter::AddToDictionary(state, task, announces);
                               }}});
// serverData and templetaData are handed out as the task holds them, whereas rewards is worked out
// from the template.
const BoundClass kBoundTask(IsA<UITaskInfoData>, {},
                            {{"serverData", [](UITaskInfoData& task) { return task.serverData; }},
                             {"templetaData", [](UITaskInfoData& task) { return task.templetaData; }},
                             {"rewards", [](UITaskInfoData& task) {
                                // Built anew at each read, so a script that needs the list several
                                // times does well to keep it. The task must have its template by
                                // then.
                                return Rewards(task.templetaData->rewards()).ToRewardData();
                              }}});

// The second "c" of the module's name is small, unlike in the other stores, and scripts must spell
// it that way. GetIntegral and SetCurRewardTask work on the store's shared State(), so a task set
// by one panel is seen by whatever else reads that state.
const BoundModule kDailyTaskStore(
    "DailyTaskDatacenter",
    {{"GetDailyTaskList", [] { return DailyTaskDatacenter::GetDailyTaskList(); }},
     {"IsHaveCanReceiveTask", [](TaskType type) { return DailyTaskDatacenter::IsHaveCanReceiveTask(type); }},
     {"GetBoxStatus", [](int32_t id) { return DailyTaskDatacenter::GetBoxStatus(id); }},
     {"GetBoxRewards",
      [](int32_t id) {
        // The id has to belong to a row of the chest table, since the rewards are read straight
        // from the result.
        return Rewards(dailychestTemplateVODataCenter::GetTemplateVO(id, true)->rewards()).ToRewardData();
      }},
     {"GetDailyReward",
      [](int32_t id, int32_t level) { return DailyTaskDatacenter::GetDailyReward(id, level); }},
     {"GetIntegral", [] { return DailyTaskDatacenter::State().integral; }},
     {"SetCurRewardTask",
      [](Shared<DailyTaskData> task) { DailyTaskDatacenter::State().curRewardTask = task; }}});
// GetTaskStatus is bound as a method and is called with parentheses, while the other three are
// properties. The rewards come from tmpl, not from taskDailyData, and are converted again at each
// read.
const BoundClass kBoundDailyTask(
    IsA<DailyTaskData>, {{"GetTaskStatus", [](DailyTaskData& task) { return task.GetTaskStatus(); }}},
    {{"tmpl", [](DailyTaskData& task) { return task.tmpl; }},
     {"taskDailyData", [](DailyTaskData& task) { return task.taskDailyData; }},
     {"rewards", [](DailyTaskData& task) { return Rewards(task.tmpl->rewards()).ToRewardData(); }}});

// Both parts are handed out as the activity holds them, with nothing computed.
const BoundClass kBoundActivity(
    IsA<OperationActiviyData>, {},
    {{"activityListData", [](OperationActiviyData& activity) { return activity.activityListData; }},
     {"activityItemDetail", [](OperationActiviyData& activity) { return activity.activityItemDetail; }}});

// Shows them as if the server had announced them.
const BoundModule kRewardPopup("MUtils", {{"ShowRewards", [](std::vector<Shared<RewardData>> rewards) {
                                             // The popup is driven by a message built here, which
                                             // takes the same way into the script handler as a
                                             // server's message would.
                                             const auto notice = MakeShared<GC_Sys_Reward_Msg>();
                                             // The vector is this call's own, so it can be moved
                                             // into the message; the reward objects stay shared
                                             // with the script.
                                             notice->rewardList =
                                                 MakeShared<List<Shared<RewardData>>>(std::move(rewards));
                                             // The handler is found by these two strings at run
                                             // time, so renaming it in the scripts breaks the
                                             // popup without a compile error.
                                             ILRContext::CallStaticFunc("ILRSystemGCHandler", "GC_Sys_Reward",
                                                                        {notice});
                                           }}});

}  // namespace
}  // namespace game::scripting
