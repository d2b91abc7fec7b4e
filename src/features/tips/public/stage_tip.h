#pragma once

#include <string>

#include "engine/scene/node.h"

namespace game::tips {

// Why a stage of the campaign is locked. A requirement that is not met is shown in red.
struct StageTip {
  struct Requirement {
    std::string text;
    bool met = true;
  };
  std::string title;
  Requirement level, previous, power;
  Ref<Node> at = {};
  int32_t unlockLevel = 0;
};
void ShowStageTip(const StageTip& tip);

}  // namespace game::tips
