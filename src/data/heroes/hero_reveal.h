#pragma once

#include "data/heroes/hero_store.h"
#include "engine/base/signal.h"

namespace game {

// Shows new heroes to the player.
class HeroReveal : public HeroStore {
 public:
  // Reveals of gained heroes queue up.
  static void OnHeroCompouned(const Bean& bean);
  static void Show3DHero(const Bean& bean);
  static void OnHeroGainedInBattle(const Bean& bean, Callback<> callbackOnConfirm);
  // True if the rewards are kept until the reveal closes; otherwise the caller shows them.
  static bool HoldRewards(const Shared<RewardDataList>& rewards);
  static void EndBattleReveals();  // the result has shown them
  static void EndNewHeroes();      // the player is back in the city, and knows their bonds
  // The same for what comes after the rewards.
  static bool HoldPopup(void (*popup)());
};

}  // namespace game
