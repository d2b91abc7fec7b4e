/*
 * Works out which reward each club post gives, which tab is the player's and which reward he has
 * earned, and shows a reward once it is claimed. The lists come from the reward table, while the
 * player's own post and title come from ClubDataCenter, so that state has to be filled before the
 * lists are rebuilt. A claim looks its reward up in rewardDic and then asks the server for the new
 * state.
 */
#include "data/club/club_job_award_data_center.h"

#include "core/lifetime.h"
#include "data/club/club_data_center.h"
#include "data/has_base.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data_types/ClubShowJobAward.h"
#include "protocol/answers.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/club.h"

namespace game {
namespace {

PerLogin<ClubJobAwardState> job_awards;

const AnswerHandlers kJobAwardHandlers{ClubJobAwardDataCenter::ReceiveClubShowJobAward,
                                       ClubJobAwardDataCenter::ReceiveClubGetJobAward};

}  // namespace

ClubJobAwardState& ClubJobAwardDataCenter::State() { return *job_awards; }

void ClubJobAwardDataCenter::RemoveAllData() {
  job_awards->rewardDic.clear();
  job_awards->clubJobList.clear();
}

void ClubJobAwardDataCenter::UpdateClubJobList() {
  job_awards->clubJobList.clear();
  for (const auto& row : ClubJobRewardTemplateVODataCenter::All())
    job_awards->clubJobList.push_back({row.jobType, GetNameByType(row.jobType), row.rewardID});
  // Needs the finished list, since the position is an index into clubJobList.
  FindClubPosition();
  FindClubRewardId();
}

void ClubJobAwardDataCenter::UpdateClubJobAwardList() {
  job_awards->rewardDic.clear();
  for (const auto& row : ClubJobRewardTemplateVODataCenter::All())
    job_awards->rewardDic[row.rewardID] = Rewards(row.rewards()).ToRewardData();
}

void ClubJobAwardDataCenter::FindClubPosition() {
  const auto job = ClubDataCenter::State().myJobTempData;
  job_awards->jobPosition = IndexWhere(
      job_awards->clubJobList, [&](const ClubJobTab& tab) { return job && tab.jobType == job->jobID; });
}

void ClubJobAwardDataCenter::FindClubRewardId() {
  // Reset first, so that a player with no club data or no matching row does not keep an earlier
  // id.
  job_awards->rewardId = -1;
  const auto& self = ClubDataCenter::State().myInfo;
  if (!self) return;
  const auto rows = AllBy<&ClubJobRewardTemplateVO::jobType>(self->rewardTitle);
  // Several rows may share a post; the last one found counts.
  if (!rows.empty()) job_awards->rewardId = rows.back()->rewardID;
}

std::string ClubJobAwardDataCenter::GetNameByType(int32_t jobType) {
  const auto job = FirstBy<&JobTemplateVO::jobID>(jobType);
  return job ? TextOf(job->nameID) : "";
}

void ClubJobAwardDataCenter::ReceiveClubShowJobAward(const Shared<GC_Show_Job_Award_Msg>& msg) {
  job_awards->jobShowAwardMsg = msg;
  Publish(EmDataType::ClubShowJobAward);
}

void ClubJobAwardDataCenter::ReceiveClubGetJobAward(const Shared<GC_Get_Job_Award_Msg>& msg) {
  const auto own = ClubDataCenter::State().clubInfo;
  if (!HasBase(own, *msg)) return;
  job_awards->jobGetAwardMsg = msg;
  // A reward id that is not in rewardDic shows no popup, but the state is asked for all the same.
  if (const auto claimed = job_awards->rewardDic.find(msg->myId); claimed != job_awards->rewardDic.end())
    CommonRewardPanel::Show(claimed->second);
  ClubCGMessage::CG_Show_Job_Award(own->id);
}

}  // namespace game
