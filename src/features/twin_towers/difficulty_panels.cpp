/*
 * Shows what a difficulty of the twin towers brings: one panel compares the rewards of the present
 * difficulty with those of the next, the other lists the buffs of the present chapter. Both read
 * the data centre and send no request of their own, so the status has to be fetched beforehand.
 * The first redraws when that status changes, while the second reads it once on opening. The
 * emblem that the first panel uses twice is also defined here.
 */
#include "data/twin_towers/double_tower_data_center.h"
#include "data_types/DoubleClimbTowerInitData.h"
#include "features/twin_towers/public/difficulty_mark.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DoubleTowerBuffPanel.h"
#include "panels/DoubleTowerLevelDetailsPanel.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"

namespace game::twin_towers {
namespace {

using Tower = DoubleClimbTowerDataCenter;

void AskForStatus() { TeamclimbCGMessage::CG_Show_TeamClimb_Info(); }

const ComponentClass<DifficultyMark> kMarkClass;

// What the present difficulty and the next one bring.
class DoubleTowerDifficultDetailPanel : public PanelOf<panels::DoubleTowerLevelDetailsPanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::DoubleClimbTowerInitData, &DoubleTowerDifficultDetailPanel::Redraw);
  }

 private:
  void Redraw() {
    const auto level = Tower::GetCurrentLevelData();
    // Without a present level the panel stays as it is until the data comes.
    if (!level) return;
    const int32_t reached = level->GetCurrentDifficultLevel();
    bool has_next = false;
    // One pass fills both halves, whatever the order of the list. With difficulty 3 reached, entry
    // 3 fills the present half, entry 4 the next one, and the rest are passed over.
    for (const auto& difficulty : Tower::GetDifficultList()) {
      if (difficulty->GetDifficultLevel() == reached) {
        currentMark->Show(difficulty->difficultTemplate);
        currentAwards->ShowAwards(difficulty->GetRewardList());
      } else if (difficulty->GetDifficultLevel() == reached + 1) {
        has_next = true;
        nextMark->Show(difficulty->difficultTemplate);
        nextAwards->ShowAwards(difficulty->GetRewardList());
      }
    }
    // At the highest difficulty no entry matches reached + 1, so the next half gives way to the
    // note that there is none.
    next->SetActive(has_next);
    noneNext->SetActive(!has_next);
  }

  Field<DifficultyMark> currentMark{"currentMark"}, nextMark{"nextMark"};
  Field<AwardGridCtrl> currentAwards{"currentAwards"}, nextAwards{"nextAwards"};
  Field<Node> next{"next"}, noneNext{"noneNext"};
};
const PanelClass<DoubleTowerDifficultDetailPanel> kDetailPanel(panels::DoubleTowerLevelDetailsPanel);
const PanelSample kDetailSample(panels::DoubleTowerLevelDetailsPanel, {.before = AskForStatus});

// Something that strengthens the player's teams or their enemies.
class DoubleTowerBuffItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    // The type must be that of the entries in the list given to the grid, here the chapter's
    // GetBuffList.
    const auto buff = Data<DoubleTowerBuffData>();
    icon->SetImage(buff->GetIconID());
    buffName->SetText(buff->GetName());
    about->SetText(buff->GetDesc());
    owner->SetText(TextOf(buff->IsBelongPlayer() ? "TwinTowers_Yours" : "TwinTowers_Theirs"));
    plate->SetSprite(buff->IsBelongPlayer() ? "ui/plate_teal" : "ui/plate_red");
  }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> buffName{"buffName"}, about{"about"}, owner{"owner"};
  Field<UISprite> plate{"plate"};
};
const ComponentClass<DoubleTowerBuffItem> kBuffItemClass;

// What the difficulty grants to either side.
class DoubleTowerBuffPanel : public PanelOf<panels::DoubleTowerBuffPanel> {
 public:
  void OnOpen() override {
    // The pause comes before the chapter is looked up, so the fight is paused even if there is no
    // chapter and the grid stays unfilled.
    Keep(PauseFight());
    if (const auto chapter = Tower::GetCurrentChapterData())
      grid->SetInfoList(chapter->GetBuffList(), buffItem);
  }

 private:
  Field<UISuperGrid> grid{"grid"};
  Field<DoubleTowerBuffItem> buffItem{"buffItem"};
};
const PanelClass<DoubleTowerBuffPanel> kBuffPanel(panels::DoubleTowerBuffPanel);
const PanelSample kBuffSample(panels::DoubleTowerBuffPanel, {.player = "veteran", .before = AskForStatus});

}  // namespace

// Without a row the mark keeps whatever it showed before, so callers may pass on a failed lookup.
void DifficultyMark::Show(const Ptr<const DoubleTowerDifficuTemplateVO>& difficulty) {
  if (!difficulty) return;
  emblem->SetImage(difficulty->difficultyIcon);
  number->SetText(TextOf("TwinTowers_Difficulty", difficulty->difficultyIconLevel));
}

}  // namespace game::twin_towers
