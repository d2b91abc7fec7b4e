#pragma once

#include "features/battle_hud/hud_part.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::battle {
class HeroAI;
}

namespace game::battle_hud {

// One of the things that a skill is good for.
class SkillTipRow : public Component {
 public:
  Field<UIImageCtrl> icon{"featureIcon"};
  Field<UILabel> text{"featureLbl"};
};

// What a hero's skills do, and how to cast the active one or why that is not possible now.
class SkillTipCtrl : public Component {
 public:
  void SetInfo(const battle::HeroAI& hero);
  void ShowState(Refusal refusal);

 private:
  Field<UILabel> name_{"heroNameLbl"};
  Field<UILabel> cooldown_{"cooldownCorner"};
  Field<UILabel> state_{"state"};
  Field<SkillTipRow> sample_{"feature"};
  Copies<SkillTipRow> rows_;
  std::optional<Refusal> shown_;
};

}  // namespace game::battle_hud
