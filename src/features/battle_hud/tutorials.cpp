/*
 * Shows two kinds of lesson in a fight, a tip for the current wave and an introduction of a
 * monster, both holding the game paused meanwhile. Both look up their content by the WaveID of
 * GameStateManager, so it must be set before they open. The wave's tip is a component that owns
 * its pause and can be used without the panel that wraps it; the monster's panel hands its pause
 * to Keep.
 */
#include "features/battle_hud/hud_part.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/MonsterTutorial.h"
#include "panels/UIBattleTutorialPanel.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "tables/rows/battle_hud.h"
#include "tables/rows/skills.h"
#include "tables/rows/waves.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/stage/monster.h"

namespace game::battle_hud {
namespace {

// The tip of the current wave. The game pauses while it shows.
class BattleTutorialCtrl : public Component {
 public:
  bool ShowTutorial() {
    const auto tip =
        BattleTipsTemplateVODataCenter::GetTemplateVO(GameStateManager::Instance().WaveID, false);
    // Leaves before anything is shown or paused, and the false tells the caller that this wave has
    // no tip.
    if (!tip) return false;
    node().SetActive(true);
    tipText->SetText(TextOf(tip->tipsID));
    if (tipTexture) tipTexture->SetTexture(tip->pictureID);
    pause_ = PauseGame();
    return true;
  }

  // Hiding the node is enough to resume the game, because that leads to OnDisable, where the pause
  // is dropped.
  void OnClick() { node().SetActive(false); }

  // The pause is released here and not in OnClick, so it also ends when the node is disabled in
  // another way.
  void OnDisable() override {
    if (tipTexture) tipTexture->ReleaseTexture();
    pause_ = nullptr;
  }

 private:
  Field<UILabel> tipText{"tipText"};
  Field<UITextureCtrl> tipTexture{"tipTexture"};
  PauseToken pause_;
};

// Opens that tip by itself.
class BattleTutorialPanel : public PanelOf<panels::UIBattleTutorialPanel> {
 public:
  void OnOpen() override {
    if (!tip->ShowTutorial()) ClosePanel();
  }
  void OnPause() override { tip->OnClick(); }
  void OnResume() override {
    // A tip that was dismissed, by OnPause for instance, leaves nothing to come back to.
    if (!tip->node().IsActive()) ClosePanel();
  }
  void OnClick() { CloseClick(); }

 private:
  Field<BattleTutorialCtrl> tip{"tip"};
};

// Introduces a monster.
class BattleTutorialMonster : public PanelOf<panels::MonsterTutorial> {
 public:
  void OnOpen(int32_t index, Ref<Node> button) override {
    Keep(PauseGame());
    if (button) button->SetActive(false);
    const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(GameStateManager::Instance().WaveID, false);
    // An index past the wave's list, say 2 with two new monsters, leaves the texts unfilled. The
    // game is paused and the button hidden by then, and OnClick still closes the panel.
    if (!wave || index >= std::ssize(wave->newMonsterID)) return;
    if (const auto row = MonsterTemplateVODataCenter::GetTemplateVO(wave->newMonsterID[index], true))
      ShowTutorial(*row);
  }
  void OnClick() { CloseClick(); }

 private:
  void ShowTutorial(const MonsterTemplateVO& row) {
    ShowMonster(row);
    monsterName->SetText(TextOf(row.nameID));
    monsterSpecials->SetText(TextOf(row.special));
    lifeAttr->SetText(TextOf(row.hpGrade));
    speedAttr->SetText(TextOf(row.speedGrade));
    damageAttr->SetText(Join(row.damage));
    isBoss->SetActive(row.boss == 1);

    std::vector<std::string> skills;
    // An id of 0 means no skill. Found texts are gathered without gaps, so with skill2 at 0 and
    // skill3 set, the text of skill3 goes into the first label.
    for (const int32_t id : {row.skill2, row.skill3}) {
      if (const auto skill = id != 0 ? SkillTemplateVODataCenter::GetTemplateVO(id, true) : nullptr)
        skills.push_back(TextOf(skill->descId));
    }
    // Only the first label says that there are no skills; the second is cleared, so that no older
    // text stays in it.
    skill1Desc->SetText(skills.empty() ? TextOf("NoneSkill") : skills[0]);
    skill2Desc->SetText(skills.size() > 1 ? skills[1] : "");
  }

  Field<UILabel> monsterName{"monsterName"}, monsterSpecials{"monsterSpecials"};
  Field<UILabel> lifeAttr{"lifeAttr"}, speedAttr{"speedAttr"}, damageAttr{"damageAttr"};
  Field<UILabel> skill1Desc{"skill1Desc"}, skill2Desc{"skill2Desc"};
  Field<Node> isBoss{"isBoss"};
};

// The samples have no fight to take a wave from, so one is set before they open.
void ChooseFirstStage() { GameStateManager::Instance().WaveID = 10101; }

const ComponentClass<BattleTutorialCtrl, &BattleTutorialCtrl::OnClick> kWaveTipClass;
const PanelClass<BattleTutorialPanel, &BattleTutorialPanel::OnClick> kWaveTipPanel(
    panels::UIBattleTutorialPanel);
const PanelClass<BattleTutorialMonster, &BattleTutorialMonster::OnClick> kMonsterPanel(
    panels::MonsterTutorial);
const PanelSample kWaveTipSample(panels::UIBattleTutorialPanel, {.before = ChooseFirstStage});
const PanelSample kMonsterSample(panels::MonsterTutorial, {.before = ChooseFirstStage});

}  // namespace
}  // namespace game::battle_hud
