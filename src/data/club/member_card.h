#pragma once

#include <cstdint>

#include "engine/base/shared.h"

namespace game {

struct ClubMemberInfoBean;

// Asks for a member's heroes. On the club's grounds the answer opens his card, elsewhere his line-up.
void ShowClubMember(const Shared<ClubMemberInfoBean>& member);
// The member whose heroes have come, if they were asked for his card.
Shared<ClubMemberInfoBean> TakeShownClubMember(int64_t uid);

}  // namespace game
