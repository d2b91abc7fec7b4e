#pragma once

#include "data/heroes/hero_data.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace game::heroes {

// Below a list of bonds: the heroes of the first one, or the hero alone.
class BondFriends : public Component {
 public:
  void Show(const HeroData& hero, const FateList& bonds);

 private:
  Field<Node> friend0{"friend0"}, friend1{"friend1"}, friend2{"friend2"};
};

}  // namespace game::heroes
