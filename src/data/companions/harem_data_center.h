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
  static HaremState& State();
  static int32_t TakeNewCompanion() { return std::exchange(State().newHaremHeroId, 0); }
  static std::vector<int32_t> GetHaremHeroList();
  static bool IsPercentage(int32_t bonus) { return bonus > kPercentages; }
  static int32_t PercentageOf(int32_t bonus) { return bonus + kPercentages; }
  static std::string BonusValue(int32_t bonus, int32_t value);
  static std::string BonusText(int32_t bonus, int32_t value);  // with its name
  static void OnHeroRevealed(int32_t heroId);

 private:
  static constexpr int32_t kPercentages = 100;  // kinds of bonuses above it are those below, as percentages
};

}  // namespace game
