#pragma once

// The dots of the two championships.
namespace game {

void DispatchAllStarRedPoint();  // once a login
void DispatchCrossServAllStarRedPoint();
void DispatchPrebattleChallengeBoxRedPoint();
void DispatchFansSomeoneRedPoint();  // of the hall of fame

}  // namespace game
