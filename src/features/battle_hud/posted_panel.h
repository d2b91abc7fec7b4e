#pragma once

#include "features/battle_hud/hud_part.h"
#include "features/guide/public/background_drag_tip.h"
#include "widgets/buttons/button3.h"

namespace game::battle_hud {

// What is shown while the heroes are placed: the wave's name, the ways out, and the fight button.
class UIBattlePostedPanel : public HudPart {
 public:
  void Init(const BattleWorld& world) override;
  void Refresh(const BattleWorld& world) override;
  void OnPostSelected(const BattleWorld&, std::optional<int32_t>) override { help_->SetActive(false); }

  void onFightBtnClick();
  void onBackBtnClick();
  void onMainCityBtnClick();
  void OnRecruitNow();
  void OnFormationBtnClick();
  void OnTaskBtnClick();
  void OnStarBtnClick();
  void OnClickCampTip();
  void onTipMarkBtnClick() { help_->SetActive(!help_->IsActive()); }
  void onPopCloseBtnClick() { help_->SetActive(false); }
  bool IsHelpOpen() const { return help_->IsActive(); }

 private:
  Field<UILabel> level_name_{"waveNameLabel"};
  Field<UILabel> wave_name_{"waveNumLabel"};
  Field<UILabel> count_{"heroCount"};
  Field<Node> help_{"popPanel"};
  Field<Node> hint_{"SendHeroConstTipObj"};
  Field<UILabel> hint_text_{"hint"};
  Field<Node> glow_{"effectFightBtn"};
  Field<Node> camp_tip_{"campTipBtn"};
  Field<Node> ways_{"objAppstoreHide"};
  Field<Node> team_way_{"formationBtn"};
  Field<guide::GuideBgDragTipAnimation> drag_tip_{"bgDragTipAnimation"};

  std::string count_format_;
  NumberText count_text_;
  std::string_view hint_key_;
};

// Starts the fight, or says that nobody stands on a post.
void CallFight();

}  // namespace game::battle_hud
