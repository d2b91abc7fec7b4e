#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {
struct HeroTemplateVO;
class UIImageCtrl;
class UISprite;
}  // namespace game

namespace game::battle_hud {

// A hero's head in the frame of its quality.
class HeroFace : public Component {
 public:
  void Show(const HeroTemplateVO& hero, int32_t skinId);
  void SetState(bool available, bool dead);

 private:
  Field<UIImageCtrl> head_{"head"};
  Field<UISprite> frame_{"frame"};
};

}  // namespace game::battle_hud
