#pragma once

#include "engine/base/shared.h"

namespace game {

struct ClubMemberInfoBean;

// Asks for a member's heroes. On the club's grounds the answer opens his card, elsewhere his line-up.
void ShowClubMember(const Shared<ClubMemberInfoBean>& member);
void ForgetShownClubMember();

}  // namespace game
