#pragma once

#include "widgets/stage/model_controller.h"

// The player's airship on the stage of the screen in sight.
namespace game {

class UISprite;
struct PlaneData;

inline constexpr float PLAN_EXIT_ANIMATION_TIME = 0.65f;  // seconds

void ShowPlaneModel(const PlaneData& plane, CheckModelAnimTime callback);
void PlayExitAnim();  // the plane flies off to its match
void ReleasePlaneModel();

}  // namespace game
