/*
 * Mirrors what the server says about the player's invitations. Two handlers keep a whole message
 * as the state, one copies the claimed milestones, and the rest patch single fields of what is
 * stored. Each handler ends by publishing the data type that its part belongs to.
 */
#include "data/friends/invite_data_center.h"

#include "core/lifetime.h"
#include "data/dots/server_dots.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/InviteActiveCountInfo.h"
#include "data_types/InviteActiveMainInfo.h"
#include "data_types/InviteRewardidInfo.h"
#include "enums/red_points.h"
#include "protocol/answers.h"

namespace game {
namespace {

constexpr int32_t kInviteDone = 1;  // a code is entered, or a reward taken

// Both messages start as default objects, so an update that comes before its full message still
// has something to write to.
PerLogin<InviteState> invites;

const AnswerHandlers kInviteHandlers{InviteDataCenter::SetInviteMainInfo,
                                     InviteDataCenter::SetInviteRewardidlist,
                                     InviteDataCenter::UpdateInviteRewardidlist,
                                     InviteDataCenter::SetInviteActiveCount,
                                     InviteDataCenter::UpdateInviteActiveRewardInfo,
                                     InviteDataCenter::UpdateInviteCodeStateInfo,
                                     InviteDataCenter::UpdateInvitationNumber};

const Registered<NumberedDots> kInviteDots{{EmRedPointType::InviteActive, 1, 2}};

}  // namespace

const InviteState& InviteDataCenter::State() { return *invites; }

// The message itself is kept, and the code and count updates below write into it. A later full
// message replaces them.
void InviteDataCenter::SetInviteMainInfo(const Shared<GC_Get_Share_Msg>& msg) {
  invites->inviteActiveData = msg;
  Publish(EmDataType::InviteActiveMainInfo);
}

// Replaces the whole list, whereas a single claim is added by the next handler.
void InviteDataCenter::SetInviteRewardidlist(const Shared<GC_Get_InvitationRewardList_Msg>& msg) {
  invites->inviteRewardidlist = ItemsOf(msg->rewardidlist);
  Publish(EmDataType::InviteRewardidInfo);
}

void InviteDataCenter::UpdateInviteRewardidlist(const Shared<GC_Get_InvitationReward_Msg>& msg) {
  auto& claimed = invites->inviteRewardidlist;
  // An id is kept once, even if the same claim is confirmed again or the full list already had it.
  if (!Contains(claimed, msg->invitationid)) claimed.push_back(msg->invitationid);
  Publish(EmDataType::InviteRewardidInfo);
}

void InviteDataCenter::SetInviteActiveCount(const Shared<GC_Get_ActionCount_Msg>& msg) {
  invites->actionCountInfo = msg;
  Publish(EmDataType::InviteActiveCountInfo);
}

// The answer's content is not read: its arrival alone marks the reward as taken.
void InviteDataCenter::UpdateInviteActiveRewardInfo(const Shared<GC_Get_ActionReward_Msg>&) {
  invites->actionCountInfo->getactionstatus = kInviteDone;
  Publish(EmDataType::InviteActiveCountInfo);
}

void InviteDataCenter::UpdateInviteCodeStateInfo(const Shared<GC_Invitation_Msg>&) {
  invites->inviteActiveData->invitationstatus = kInviteDone;
  Publish(EmDataType::InviteActiveMainInfo);
}

void InviteDataCenter::UpdateInvitationNumber(const Shared<GC_Get_Invitation_Msg>& msg) {
  // Only the count changes; the status of the entered code stays.
  invites->inviteActiveData->invitationcount = msg->invitationcount;
  Publish(EmDataType::InviteActiveMainInfo);
}

}  // namespace game
