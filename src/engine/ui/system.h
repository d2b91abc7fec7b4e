#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/signal.h"
#include "engine/base/singular.h"
#include "engine/pointer.h"
#include "engine/ui/panel.h"

namespace game {

class World;

// Keeps all panels in order, brings them up to date before each picture, and knows what lies under a finger.
// There is one beside each world.
class UISystem : public Object, public Singular<UISystem>, public HitTester {
 public:
  explicit UISystem(World& world);
  ~UISystem();

  // Lowest first, as they are drawn.
  const std::vector<UIPanel*>& Panels();
  // Told when the size of the logical screen has changed.
  Signal<> screenResized;

  // Brings layouts, places and draw calls up to date at once, as happens before each picture.
  void Refresh();

  PointerHit HitAt(Vec2 point) override;
  void AllAt(Vec2 point, std::vector<Node*>& hits) override;

 private:
  friend class UIPanel;

  void FitScreen();
  void Follow();
  Node* Search(Vec2 point, std::vector<Node*>* all, Component** camera);

  World& world_;
  std::vector<UIPanel*> panels_;
  std::vector<UIPanel*> sorted_;
  uint64_t last_opened_ = 0;
  Vec2 screen_;
};

}  // namespace game
