/*
 * Holds the statue banners and the question about empty posts. A banner panel is opened with a
 * skill, a side and a duration; it finds the statue through the skill's row, shows that side's
 * half and counts the time down in OnUpdate until it closes itself. The question either just
 * closes or closes and sends the running battle a command to start. The objects at the end tie the
 * classes to their panel ids and give samples to open them with.
 */
#include "engine/scene/world.h"
#include "enums/battle.h"
#include "features/battle_hud/hud_part.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/FbEmptyTowerTip.h"
#include "panels/StatueBattleStartSkillPanel.h"
#include "panels/StatueBattleStartSkillReleasePanel.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "tables/rows/pantheon.h"
#include "tables/rows/skills.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::battle_hud {
namespace {

// One side's half of the statue banner.
class StatueSkillBanner : public Component {
 public:
  // Activates the node first, as the panel hides both halves on opening, and restarts the entrance
  // that OnUpdate then applies frame by frame.
  void Show(const SkillTemplateVO& skill, const statueTemplateVO& statue) {
    node().SetActive(true);
    statue_->SetTexture(statue.texture);
    icon_->SetImage(skill.iconId);
    name_->SetText(TextOf(skill.nameId));
    entrance_.Start();
  }
  void OnUpdate() override { entrance_.Apply(node(), 0.4f); }

 private:
  Field<UITextureCtrl> statue_{"texture"};
  Field<UIImageCtrl> icon_{"skillIcon"};
  Field<UILabel> name_{"skillName"};
  Bump entrance_;
};

// Announces a statue's skill.
class UIScreenEffectPanel : public PanelOf<panels::StatueBattleStartSkillPanel> {
 public:
  UIScreenEffectPanel() { motion = PanelMotion::None; }

  void OnOpen(int32_t skill, bool own, float seconds) override {
    // Both halves are hidden first, so that a half left from an earlier opening does not stay
    // beside the new one.
    mine_->node().SetActive(false);
    enemy_->node().SetActive(false);
    totalLen_ = seconds;
    const auto row = SkillTemplateVODataCenter::GetTemplateVO(skill, false);
    // A skill without a row, or a row without a statue, shows neither half; the countdown still
    // runs and closes the panel.
    const auto statue = row ? statueTemplateVODataCenter::GetTemplateVO(row->statue, false) : nullptr;
    if (statue) (own ? mine_ : enemy_)->Show(*row, *statue);
  }

  void OnUpdate() override {
    // Zero or less means no countdown, so a panel opened with 0 seconds does not close by itself.
    // The same test keeps CloseClick from being called again once the time has run out.
    if (totalLen_ <= 0) return;
    totalLen_ -= world().Clock().delta;
    if (totalLen_ <= 0) CloseClick();
  }

 private:
  Field<StatueSkillBanner> mine_{"myRoot"};
  Field<StatueSkillBanner> enemy_{"enemyRoot"};
  float totalLen_ = 0;
};

// The same in a layout of its own.
class StatueReleasePanel : public UIScreenEffectPanel {};

// Asks whether to begin a fight although there are empty posts.
class EmptyTowerTip : public PanelOf<panels::FbEmptyTowerTip> {
 public:
  void OnOpen() override {}
  void OnOkBtnClicked() { ClosePanel(); }
  void OnSkipBtnClicked() {
    ClosePanel();
    // The battle may be gone by the time of the click, in which case the panel only closes.
    if (const auto fight = battle::RunningBattle::Get()) fight->Do({.kind = CommandKind::StartFight});
  }
};

const ComponentClass<StatueSkillBanner> kStatueBannerClass;
const PanelClass<UIScreenEffectPanel> kStatuePanel(panels::StatueBattleStartSkillPanel);
const PanelClass<StatueReleasePanel> kStatueReleasePanel(panels::StatueBattleStartSkillReleasePanel);
void StartSampleFight() {
  GameStateManager::Instance().StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, 10103);
}
const PanelSample kStatueSample(panels::StatueBattleStartSkillPanel, {.before = StartSampleFight, .args = [] {
                                                                        // The arguments follow the order of OnOpen: skill,
                                                                        // own side, seconds.
                                                                        return Args{960031, true, 9.0f};
                                                                      }});
const PanelSample kStatueReleaseSample(panels::StatueBattleStartSkillReleasePanel,
                                       {.before = StartSampleFight, .args = [] {
                                          return Args{960041, false, 9.0f};
                                        }});
const PanelClass<EmptyTowerTip, &EmptyTowerTip::OnOkBtnClicked, &EmptyTowerTip::OnSkipBtnClicked>
    kEmptyTowerPanel(panels::FbEmptyTowerTip);

}  // namespace
}  // namespace game::battle_hud
