#pragma once

#include <optional>
#include <vector>

#include "engine/base/port.h"
#include "engine/base/shared.h"

namespace game {

struct HeroAttributeBean;

// What shared cells read from the stores of single game modes. Unplugged, each mode is as if never played.
class CellSources : public Port<CellSources> {
 public:
  struct TowerDifficulty {
    int32_t difficultyIcon = 0;  // a texture id
    int32_t difficultyIconLevel = 0;
  };
  virtual std::optional<TowerDifficulty> GetDifficultByTeam(int32_t /*team*/, int32_t /*slot*/) { return {}; }

  struct TeamChoice {
    std::vector<Shared<HeroAttributeBean>> chooseHeroDataList;
    int32_t curChooseIndex = 0;
    int32_t startMemberCount = 0;
  };
  virtual Ptr<TeamChoice> TeamFightChoice() { return nullptr; }
};

}  // namespace game
