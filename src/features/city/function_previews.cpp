/*
 * Tells the player which functions of the game come next and what opens them. One panel announces
 * a single function chosen by GetNextNewFunciton; the other lists either the coming or the opened
 * ones and switches between them. Both redraw when the player's data or the opened functions
 * change. The lists hold pointers to table rows, and the texts for locked functions come from
 * OpeningCondition, which combines a wave or level with a VIP level.
 */
#include <algorithm>

#include "data/go_to.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "data_types/PLAYERINFO.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "enums/guide.h"
#include "features/city/public/functions.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/FbActivityOpenPopupPanel.h"
#include "panels/NextNewFunctionPanel.h"
#include "shell/guide.h"
#include "shell/toast.h"
#include "tables/rows/functions.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::city {
namespace {

using FunctionRow = NewFunctionTemplateVO;

// The end is excluded: from 10 to 20 the values 10 to 19 match. A bound below 1 means that the row
// sets no range, so nothing matches.
constexpr bool IsWithin(int32_t value, int32_t first, int32_t end) {
  return first >= 1 && end >= 1 && first <= value && value < end;
}

// Only rows whose recording is the text "1" are listed.
FunctionRows OpenedFunctions() {
  FunctionRows opened;
  for (const FunctionRow& row : NewFunctionTemplateVODataCenter::All()) {
    if (row.recording == "1" && RoleDataCenter::IsFunctionOpened(row.ID)) opened.push_back(&row);
  }
  // The highest openWave comes first, and rows with the same wave keep the order of the table.
  std::ranges::stable_sort(opened, std::greater(), [](const auto& row) { return row->openWave; });
  return opened;
}

// The table writes "no guide" in two ways, as an empty text or as "0".
bool HasGuide(const FunctionRow& row) { return !row.beginnersGuide.empty() && row.beginnersGuide != "0"; }

// Announces the function that opens next, and leads to the campaign, which unlocks it.
class NextNewFunctionPanel : public PanelOf<panels::NextNewFunctionPanel> {
 public:
  void OnOpen() override {
    Watch({EmDataType::PLAYERINFO, EmDataType::NEW_FUNCTION_OPEN}, &NextNewFunctionPanel::Redraw);
  }
  void OnGoToBtnClicked() {
    GoTo("City/UIFbLevelPanel");
    CloseClick();
  }

 private:
  // Runs again while the panel is open, so it moves on to another function when the player's
  // progress changes the choice, and closes the panel when there is none left.
  void Redraw() {
    const auto function = GetNextNewFunciton();
    if (!function) return ClosePanel();
    functionIcon->SetImage(function->picture);
    functionName->SetText(TextOf(function->functionNameLang));
    funcionDesc->SetText(TextOf(function->prompt));
    condition->SetText(OpeningCondition(*function));
  }

  Field<UIImageCtrl> functionIcon{"functionIcon"};
  Field<UILabel> functionName{"functionName"};
  Field<UILabel> funcionDesc{"funcionDesc"};
  Field<UILabel> condition{"condition"};
};

// A function: what opens it, or its guide once it is open.
class UIFbNewFunctionGridItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const FunctionRow& row = *Data<FunctionRow>();
    const bool opened = RoleDataCenter::IsFunctionOpened(row.ID);
    functionName->SetText(TextOf(row.functionName0));
    functionDes->SetText(TextOf(row.functionPrompt));
    iconTexture->SetImage(row.functionIcon);
    lock->SetActive(!opened);
    // Uses the same test as OnClick, so the text on an opened function agrees with what a tap on
    // it does.
    const std::string_view known = HasGuide(row) ? "featuresOpen10" : "featuresOpen11";
    functionTargetCondition->SetText(opened ? TextOf(known) : OpeningCondition(row));
  }

  // A tap has three outcomes: a locked function shows its own tip, an open one without a guide
  // says so, and an open one with a guide closes the panel and then reports the event with the
  // function's id.
  void OnClick() override {
    SoundClick(node(), kTapSound);
    const FunctionRow& row = *Data<FunctionRow>();
    if (!RoleDataCenter::IsFunctionOpened(row.ID)) return Toast(row.clickTips);
    if (!HasGuide(row)) return Toast("featuresOpen12");
    CloseLocalPanel(panels::FbActivityOpenPopupPanel);
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpenPanelClicked, row.ID);
  }

 private:
  Field<UILabel> functionName{"functionName"};
  Field<UILabel> functionDes{"functionDes"};
  Field<UILabel> functionTargetCondition{"functionTargetCondition"};
  Field<UIImageCtrl> iconTexture{"iconTexture"};
  Field<Node> lock{"lock"};
};

// The functions that come next and, on the other side, those that the player has.
class UIFbNewFunctionGridPanel : public PanelOf<panels::FbActivityOpenPopupPanel> {
 public:
  void OnOpen() override {
    // Must precede Show, which can set opened_ but never clears it. Without this line the side
    // chosen last time could remain.
    opened_ = false;
    Show({.bResetPos = true});
    Watch({EmDataType::PLAYERINFO, EmDataType::NEW_FUNCTION_OPEN}, &UIFbNewFunctionGridPanel::Redraw);
    effect->Play();
  }
  void OnClickRefreshBtn() {
    opened_ = !opened_;
    Show({.bResetPos = true});
  }

 private:
  // Leaves out bResetPos, unlike opening the panel or changing sides, as the same list is only
  // refreshed.
  void Redraw() { Show({}); }
  void Show(GridUpdate how) {
    const FunctionRows coming = ComingFunctions();
    // With nothing left to come, the side of opened functions is forced and the button for
    // changing sides is hidden below, so the player does not reach an empty list.
    opened_ |= coming.empty();
    topLabel->SetText(TextOf(opened_ ? "featuresOpen6" : "featuresOpen4"));
    openLabel->SetText(TextOf(opened_ ? "featuresOpen7" : "featuresOpen5"));
    freshBtn->label->SetText(TextOf(opened_ ? "featuresOpen9" : "featuresOpen8"));
    freshBtn->node().SetActive(!coming.empty());
    itemGrid->SetInfoList(opened_ ? OpenedFunctions() : coming, newFunctionGridItem, how);
  }

  Field<UILabel> topLabel{"title"};
  Field<UILabel> openLabel{"openLabel"};
  Field<UIButton3> freshBtn{"freshBtn"};
  Field<UIParticleEffect> effect{"effect"};
  Field<UISuperGrid> itemGrid{"itemGrid"};
  Field<UIFbNewFunctionGridItem> newFunctionGridItem{"newFunctionGridItem"};
  bool opened_ = false;
};

const ComponentClass<UIFbNewFunctionGridItem> kFunctionCellClass;
const PanelClass<NextNewFunctionPanel, &NextNewFunctionPanel::OnGoToBtnClicked> kNextFunctionPanel(
    panels::NextNewFunctionPanel);
const PanelClass<UIFbNewFunctionGridPanel, &UIFbNewFunctionGridPanel::OnClickRefreshBtn> kFunctionGridPanel(
    panels::FbActivityOpenPopupPanel);

}  // namespace

// Returns an empty text for a wave without a row, which WhatToReach takes as "no wave condition".
std::string WaveName(int32_t waveID) {
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(waveID, false);
  return wave ? TextOf(wave->levelInfoName) : "";
}

// Returns the functions of the nearest wave that still has something closed, not of all later
// waves. If the next wave is 21 and the table has rows for 20, 25 and 30, row 20 is skipped; row
// 25 is used unless its functions are all open, and then row 30 is tried. This relies on the table
// being sorted by wave.
FunctionRows ComingFunctions() {
  FunctionRows coming;
  const int32_t next = MUtils::GetNextBattleFieldId(RoleDataCenter::War().maxTongguanWave);
  for (const NewFunctionStartTemplateVO& start : NewFunctionStartTemplateVODataCenter::All()) {
    if (start.waveId < next) continue;
    for (const int32_t id : start.functions()) {
      const auto row = NewFunctionTemplateVODataCenter::GetTemplateVO(id, true);
      // A function may already be open by another condition, such as VIP, or be named twice in a
      // row; neither is added.
      if (row && !RoleDataCenter::IsFunctionOpened(id) && !std::ranges::count(coming, row))
        coming.push_back(row);
    }
    if (!coming.empty()) break;
  }
  return coming;
}

// A wave with a name goes before a level, so openLv is used only if the wave gives no text.
// Without either the result is empty.
static std::string WhatToReach(const FunctionRow& function) {
  if (const std::string wave = WaveName(function.openWave); !wave.empty())
    return TextOf(function.openWaveType == 1 ? "WaveOpen_After" : "WaveOpen_At", wave);
  return function.openLv > 0 ? TextOf("LevelOpen_At", function.openLv) : "";
}

// VIP is an alternative, not an extra demand. With openLv 30 and openVIP 3 the text names both,
// joined by VipOpen_Or; with openVIP 3 alone it is VipOpen_At; with openVIP 0 only the level
// remains. The result is empty if the row sets no condition.
std::string OpeningCondition(const FunctionRow& function) {
  std::string reached = WhatToReach(function);
  if (function.openVIP <= 0) return reached;
  return reached.empty() ? TextOf("VipOpen_At", function.openVIP)
                         : TextOf("VipOpen_Or", reached, function.openVIP);
}

// The first row whose wave range fits is returned at once. A fitting level range is only
// remembered, so it counts if no wave fits, and among several the last row wins. The result is
// null when neither fits.
Ptr<const FunctionRow> GetNextNewFunciton() {
  const int32_t level = RoleDataCenter::GetLevel(), wave = RoleDataCenter::War().maxWave;
  Ptr<const FunctionRow> by_level;
  for (const FunctionRow& row : NewFunctionTemplateVODataCenter::All()) {
    if (IsWithin(wave, row.promptWave, row.promptCloseWave)) return &row;
    if (IsWithin(level, row.promptLv, row.promptCloseLv)) by_level = &row;
  }
  return by_level;
}

}  // namespace game::city
