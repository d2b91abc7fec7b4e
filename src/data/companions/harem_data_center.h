#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "protocol/harem.h"

namespace game {

struct HaremState {
  std::vector<Shared<Harem>> HaremListdata;
  int32_t interactNum = 0;     // visits made today
  int32_t newHaremHeroId = 0;  // a companion just gained; the city shows it and sets this to 0
};

// The heroes who are companions, and their favour.
class HaremDataCenter {
 public:
  enum class HaremSkillType { attackType = 1, pyhsicType, hpType, magicType };

  static HaremState& State();
  static int32_t TakeNewCompanion() { return std::exchange(State().newHaremHeroId, 0); }
  static std::vector<int32_t> GetHaremHeroList();
  static std::string GetAttributeName(HaremSkillType hstype);
  static void OnHeroRevealed(int32_t heroId);
};

}  // namespace game
