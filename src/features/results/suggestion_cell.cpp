/*
 * Shows advice after a defeat, either as one tip with a picture and a bubble or as a row of tiles,
 * and leads to the screen that the advice names. SetInfo picks the form from failureType and the
 * number of rows. A click on a tile, or on a tip with a link, ends in FollowSuggestion.
 * FbEnhanceSuggestCtrl works apart from these, with its own table of functions and panels.
 */
#include "features/results/public/suggestion_cell.h"

#include "data/bag/bag_data_center.h"
#include "data/lists.h"
#include "data/pvp/journey.h"
#include "data/role/role_data_center.h"
#include "engine/draw/text_direction.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "enums/functions.h"
#include "features/results/public/tip_bubble.h"
#include "panels/UIEquipListPanel.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/functions.h"
#include "tables/rows/results.h"

// A page of advice after a defeat.
namespace game::results {
namespace {

const ComponentClass<SuggestionTile, &SuggestionTile::OnWayClick> kTileClass;
const ComponentClass<FbJieSuanLoseStongerCtrl, &FbJieSuanLoseStongerCtrl::OnClickTemp> kSuggestionsClass;

// A row whose function has no template does nothing; a locked function answers with its clickTips
// and leads nowhere.
void FollowSuggestion(const BattlefailureTemplateVO& row) {
  const auto function = NewFunctionTemplateVODataCenter::GetTemplateVO(row.functionID, true);
  if (!function) return;
  if (!RoleDataCenter::IsFunctionOpened(row.functionID)) return Toast(function->clickTips);
  OpenInCity(row.InterfaceID, {}, row.closeOpenID);
}

struct WayToGrow {
  EmFunctionID function = {};
  std::string_view panel;
};

constexpr WayToGrow kWaysToGrow[] = {{EmFunctionID::Hero, "City/HeroPanel"},
                                     {EmFunctionID::TreeOfProphet, "City/DirectionalRecruitEntranceUIpanel"},
                                     {EmFunctionID::Smithy, "City/EquipmentBuildPanel"},
                                     {EmFunctionID::CreationArray, "City/HeroCompoundPanel"}};

const ComponentClass<FbEnhanceSuggestCtrl, &FbEnhanceSuggestCtrl::OnBtnGotoClicked> kEnhanceSuggestClass;

}  // namespace

void FbEnhanceSuggestCtrl::OnEnable() {
  const bool open = IsOpen();
  const auto row = NewFunctionTemplateVODataCenter::GetTemplateVO(functionType, false);
  button->SetIsEnabled(open);
  // The required level shows only while the function is locked; otherwise the text is cleared, so
  // nothing stale stays from an earlier enabling.
  lblOpenDes->SetText(!open && row ? TextOf("Result_RequiresLevel", row->openLv) : "");
  if (row) lblName->SetText(TextOf(row->functionName0));
}

bool FbEnhanceSuggestCtrl::IsOpen() const { return RoleDataCenter::IsFunctionOpened(int32_t{functionType}); }

void FbEnhanceSuggestCtrl::OnBtnGotoClicked() {
  const EmFunctionID function{int{functionType}};
  const WayToGrow way =
      FirstWhere(kWaysToGrow, [&](const WayToGrow& each) { return each.function == function; });
  // An empty panel name stands for a function without a listed way, and then the city opens with
  // no panel on top.
  way.panel.empty() ? GameStateManager::Instance().Start(SceneStart::City) : OpenInCity(way.panel);
}

void SuggestionTile::Show(const BattlefailureTemplateVO& row) {
  // Only the address is kept for the later click, so the row has to outlive the tile's use of it.
  row_ = &row;
  const bool needs_gear = row.InterfaceID == panels::UIEquipListPanel;
  node().SetActive(!needs_gear || !BagDataCenter::GetEquipsInBag().empty());
  const bool locked = !RoleDataCenter::IsFunctionOpened(row.functionID);
  image->SetTexture(row.pictureId);
  image->SetGray(locked);
  title->SetText(TextOf(row.titleDes));
  lock->SetActive(locked);
}

void SuggestionTile::OnWayClick() {
  if (row_) FollowSuggestion(*row_);
}

void FbJieSuanLoseStongerCtrl::SetInfo(const FailureInfo& info) {
  const bool is_tip = info.failureType != FailureInfo::kThreeWays;
  // Show can hide a tile, so hidden ones are counted too; otherwise the comparison with the list
  // would fail on the next call.
  const auto tiles = three_ways_->GetComponentsInChildren<SuggestionTile>(Inactive::Include);
  three_ways_->SetActive(!is_tip && info.failureList.size() == tiles.size());
  single_tip_->SetActive(is_tip && !info.failureList.empty());
  if (single_tip_->IsActive()) return ShowTip(*info.failureList.front());
  // A tip with an empty list ends here as well, with both forms hidden.
  if (!three_ways_->IsActive()) {
    LogError("FbJieSuanLoseStongerCtrl count is not equal 3!");
    return LogInfo("use BattleType match in template");
  }
  for (size_t way = 0; way < tiles.size(); ++way) tiles[way]->Show(*info.failureList[way]);
}

void FbJieSuanLoseStongerCtrl::ShowTip(const BattlefailureTemplateVO& row) {
  tip_ = &row;
  image->SetTexture(row.pictureId);
  title->SetText(TextOf(row.titleDes));
  desLab->SetText(TextOf(row.describe2));
  // ShowBubble sets the position afresh for a key that isn't empty, so the mirroring has to come
  // after it. With a ReadingWay of -1, x = 120 becomes -120.
  ShowBubble(*bubble_, row.describe1, row.tipsLocation);
  // Where one reads from the right, the picture stands there, and what it says begins on its other side.
  bubble_->SetPosition(bubble_->Position() * Vec3(ReadingWay(), 1, 1));
}

void FbJieSuanLoseStongerCtrl::OnClickTemp() {
  if (tip_ && tip_->Type == FailureInfo::kTipWithLink) FollowSuggestion(*tip_);
}

}  // namespace game::results
