#pragma once

#include "engine/scene/component.h"

namespace game {

struct HeroTemplateVO;

// The name of a hero's class on the label beside it; a tap tells what it is good at. The piece is
// `HeroClassWord`.
class HeroClassWord : public Component {
 public:
  void Show(const HeroTemplateVO& row);
  void OnClick();

 private:
  int32_t class_ = 0;
};

}  // namespace game
