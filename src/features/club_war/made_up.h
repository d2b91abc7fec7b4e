#pragma once

#include "protocol/clubfight.h"

namespace game::club_war {

// What the war's screens show while a developer has switched its made-up data on.
Shared<GC_Club_Fight_Match_Info_Msg> MadeUpMatches();
Shared<GC_Club_Fight_Member_Detail_Info_Msg> MadeUpTeams();
Shared<GC_Club_Fight_Info_Msg> MadeUpSituation();
bool IsMadeUp();

}  // namespace game::club_war
