#pragma once

#include "protocol/share.h"

namespace game {

struct InviteState {
  Shared<GC_Get_Share_Msg> inviteActiveData = MakeShared<GC_Get_Share_Msg>();
  // How many of those who entered the code have played yesterday and today, which is rewarded, too.
  Shared<GC_Get_ActionCount_Msg> actionCountInfo = MakeShared<GC_Get_ActionCount_Msg>();
  std::vector<int32_t> inviteRewardidlist;  // the milestones that were claimed
};

// The player's invitation code, and the rewards for those who entered it.
class InviteDataCenter {
 public:
  static const InviteState& State();

  static void SetInviteMainInfo(const Shared<GC_Get_Share_Msg>& msg);
  static void SetInviteRewardidlist(const Shared<GC_Get_InvitationRewardList_Msg>& msg);
  static void UpdateInviteRewardidlist(const Shared<GC_Get_InvitationReward_Msg>& msg);
  static void SetInviteActiveCount(const Shared<GC_Get_ActionCount_Msg>& msg);
  static void UpdateInviteActiveRewardInfo(const Shared<GC_Get_ActionReward_Msg>& msg);
  static void UpdateInviteCodeStateInfo(const Shared<GC_Invitation_Msg>& msg);
  static void UpdateInvitationNumber(const Shared<GC_Get_Invitation_Msg>& msg);
};

}  // namespace game
