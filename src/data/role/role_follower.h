#pragma once

#include "core/registered.h"

namespace game {

struct RoleInfoBean;

// What a topic does when the role has come or changed, beside its store. The others may not have heard of it
// yet.
//
//   const Registered<RoleFollower> kFundFollowsRole{
//       {.updated = [](const RoleInfoBean&) { TouchDots(GrowthFundDataCenter::CheckDot); }}};
struct RoleFollower {
  void (*loaded)() = nullptr;
  // Another level, VIP level, club, or whatever else the role's record tells.
  void (*updated)(const RoleInfoBean& before) = nullptr;
  void (*level_reached)() = nullptr;  // the next one of the campaign
};

}  // namespace game
