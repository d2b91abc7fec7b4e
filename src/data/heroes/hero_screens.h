#pragma once

#include "data/heroes/hero_data.h"
#include "engine/base/signal.h"

// What the hero store calls on open screens. Each but the last is reached through its ScreenSlot.
namespace game {

class HeroInfoScreen {
 public:
  using Bean = Shared<HeroAttributeBean>;
  virtual ~HeroInfoScreen() = default;
  virtual void OnHeroStrengthed() {}
  virtual void OnHeroLevelUp(const Bean& /*before*/, const Bean& /*after*/) {}
  virtual void HeroStarRaised(const Bean& /*before*/, const Bean& /*after*/) {}
  virtual void OnHeroAdvanced(const Bean& /*before*/, const Bean& /*after*/) {}
  virtual void OnEquipmentChanged(const Bean& /*before*/, const Bean& /*after*/, float /*oldKXAtk*/) {}
  virtual void OnHeroDataUpdated() {}
};

class FormationScreen {
 public:
  using Bean = Shared<HeroAttributeBean>;
  virtual ~FormationScreen() = default;
  virtual void OnEquipmentChanged(const Bean& /*before*/, const Bean& /*after*/, float /*oldKXAtk*/) {}
  virtual void OnServerReceivedChangeHero() {}
};

// A base of the panel "City/HeroComposeUIPanel".
class HeroRevealScreen {
 public:
  virtual ~HeroRevealScreen() = default;
  // `closed` is to be called once when the reveal ends, however it does. An empty one keeps the earlier one.
  virtual void ShowHero(const Shared<HeroData>& hero, Callback<> closed) = 0;
};

}  // namespace game
