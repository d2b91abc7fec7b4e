#pragma once

#include <cstdint>
#include <vector>

namespace game {

struct heroCollectTemplateVO;

// The book of all heroes.
class HeroHandbook {
 public:
  static bool IsUnlocked(int32_t heroId);  // once the player has owned any form of the hero
  // The heroes of a camp in the book's order; of all camps, one after the other, for 0.
  static std::vector<const heroCollectTemplateVO*> PagesOf(int32_t camp);
};

}  // namespace game
