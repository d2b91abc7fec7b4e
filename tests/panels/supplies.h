#pragma once

#include <functional>

#include "protocol/record.h"

namespace game {

struct RoleResBean;
class RunningGame;
class ServerProcess;

// The player takes what is free, collects what is ready and begins a study, each in its screen. After each
// deed `clear_sight` closes what has opened.
void UseUpWhatIsFree(RunningGame& game, const std::function<void()>& clear_sight);

// As after paying elsewhere. Returns what the player had.
Shared<RoleResBean> ChangePurse(const Shared<RoleResBean>& purse);
// By so much experience and so many VIP points that functions open and privileges grow.
void RaiseLevels(ServerProcess& server);
// Of each item in the bag one is left.
void UseUpItems();

}  // namespace game
