#pragma once

#include "data/heroes/hero_data.h"
#include "engine/scene/component.h"
#include "protocol/common.h"
#include "protocol/role.h"

namespace game::profiles {

// A tab of another player's hero.
class OtherPlayerHeroPage : public Component {
 public:
  virtual void SetData(const GC_Requset_Hero_Data_Msg&, const Shared<HeroData>&) {}
  virtual void SetWorn(const List<Shared<HeroEquipInfo>>&) {}  // of the bag; it comes a little later
};

}  // namespace game::profiles
