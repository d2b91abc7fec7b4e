#pragma once

#include <string>

#include "engine/scene/node.h"

namespace game::tips {

// Why a stage of the campaign is locked: what is done, and in red what is not.
struct StageTip {
  struct Requirement {
    std::string text;
    bool met = true;
  };
  std::string title;
  Requirement level, previous;
  std::string power;
  Ref<Node> at = {};
  int32_t unlockLevel = 0;
};
void ShowStageTip(const StageTip& tip);

}  // namespace game::tips
