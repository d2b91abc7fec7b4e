#pragma once

#include "engine/ui/label.h"

namespace game {

struct HeroTemplateVO;

// The name of a hero's quality on a plate; a tap tells what it means. The piece is `HeroQualityBadge`.
class HeroQualityBadge : public Component {
 public:
  void Show(const HeroTemplateVO& row);
  void OnClick();

 private:
  Field<UILabel> caption{"caption"};
};

}  // namespace game
