#pragma once

#include "data/club/club_data_center.h"
#include "engine/task.h"
#include "tables/rows/club.h"

namespace game::club {

// Whether the player's post has this right: HasRight(&JobTemplateVO::expel).
inline bool HasRight(int32_t JobTemplateVO::*right) {
  const auto post = ClubDataCenter::State().myJobTempData;
  return post && (*post).*right == 1;
}

// What is done about another member of the player's club.
enum class Deed { Appoint, Dismiss, HandOver, Expel };  // the first two make a vice leader and unmake him

// Whether the player's post allows it. Nobody does any of it to himself.
bool MayDo(Deed deed, const ClubMemberInfoBean& member);
// Asks the player first. True once the server has done it.
KXTask<bool> Do(Deed deed, Shared<ClubMemberInfoBean> member);

// The same for taking the place of a leader who stays away; ClubDataCenter::CanReplaceLeader tells who may.
KXTask<bool> ReplaceLeader();

}  // namespace game::club
