#pragma once

#include "data/role/role_screens.h"
#include "engine/scene/world.h"

namespace game::horns {

// Repeats the server's broadcasts and brings them to the bars at the top of the screen, outside of fights.
class Horns : public Object, public HornScreen {
 public:
  explicit Horns(World& world);
  void AddTVNoticeToPool(Horn horn, const Shared<Broadcast>& notice) override;

 private:
  void Update();

  World& world_;
  Shared<Record> slot_;
};

}  // namespace game::horns
