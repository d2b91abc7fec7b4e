/*
 * Keeps the share tasks in order, and beside them those that became ready, which wait until
 * GetSharePromptList takes them. A full list replaces the tasks, an update changes the status of
 * one, and both sort before they publish.
 */
#include "data/sharing/share_data_center.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/ShareList.h"
#include "data_types/UpdateShare.h"
#include "protocol/answers.h"

namespace game {
namespace {

PerLogin<ShareDataCenter::Tasks> share_tasks;

void SortShares() {
  std::ranges::stable_sort(share_tasks->shareList, {}, [](const Shared<Share>& task) {
    // The keys are -2 for shared, -1 for ready, 0 for not reached and 1 for claimed, with ties
    // broken by id.
    return std::pair(task->status == ShareDataCenter::kClaimed ? 1 : -task->status, task->shareid);
  });
}

const AnswerHandlers kShareHandlers{ShareDataCenter::ReceiveShareList, ShareDataCenter::UpdateShare};

}  // namespace

ShareDataCenter::Tasks& ShareDataCenter::State() { return *share_tasks; }

void ShareDataCenter::ReceiveShareList(const Shared<GC_Get_ShareList_Msg>& msg) {
  State().shareList = ItemsOf(msg->shareList);
  SortShares();
  Publish(EmDataType::ShareList, {msg});
}

void ShareDataCenter::UpdateShare(const Shared<GC_Update_Share_Msg>& msg) {
  const auto is_same = [&](const Shared<Share>& task) { return task->shareid == msg->share->shareid; };
  // A task that the list lacks is not added to it, but can still be prompted below.
  if (const auto task = FirstWhere(State().shareList, is_same)) task->status = msg->share->status;
  if (msg->share->status == kReady) State().promptShareList.push_back(msg->share);
  SortShares();
  Publish(EmDataType::UpdateShare, {msg});
}

}  // namespace game
