#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// A card that lies on its face until it is turned over.
class TurnCardCtrl : public Component {
 public:
  static constexpr float TURNCARD_BACKTURN_TIME = 0.3f, TURNCARD_FRONTTURN_TIME = 0.3f;

  Field<Node> cardBack{"cardBack"};
  Field<Node> cardFront{"cardFront"};

  void InitUI();  // the back shows, and a turn under way ends
  void PlayTurnCardAni();

 private:
  Routine Turn();
};

}  // namespace game
