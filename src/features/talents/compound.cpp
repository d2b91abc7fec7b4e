/*
 * Shows the recipes that turn one material into a better one, and lets the player run them many at
 * a time. The same desk serves two places: a page with a grid of recipes, and a popup for the one
 * recipe behind a talent's cost. Both hand it a recipe through Show; from there the stepper holds
 * the count, and the labels, the price and the request are worked out from it. After a request
 * nothing is redrawn by hand: data notices lead back to Recount.
 */
#include "data/items/cost.h"
#include "data/items/owned.h"
#include "data/items/rewards.h"
#include "data_types/EquipGiftsCompound.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/talents/common.h"
#include "features/talents/workshop_page.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/EquipmentTalentBuildPopupPanel.h"
#include "protocol/send.h"
#include "shell/format_number.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_count.h"

namespace game::talents {
namespace {

using Recipe = Ptr<const talentItemTemplateVO>;

int64_t OwnedSource(const talentItemTemplateVO& recipe) {
  return OwnedCount(recipe.originalType, recipe.originalID);
}
// Whole runs that the owned material allows: 25 owned at 10 a run give 2, and the rest stays over.
// A recipe with a Num of 0 or less counts as impossible, which also keeps the division from zero.
int64_t MostCompounds(const talentItemTemplateVO& recipe) {
  return recipe.Num > 0 ? OwnedSource(recipe) / recipe.Num : 0;
}
Shared<RewardData> CellOf(int32_t kind, int32_t id) { return MakeRewardData({kind, id, 0}); }

// Turns a material into a better one, as often as the player chooses. The piece is `TalentRecipe`.
class RecipeDesk : public ScreenPart {
 public:
  void OnEnable() override {
    Watch({EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO}, &RecipeDesk::Recount);
  }
  // Sets recipe_ before the stepper's callback, since OnCount reads it unchecked. The Reset to
  // zeros drops the count left from the last recipe, which Recount would otherwise carry over.
  void Show(const Recipe& recipe) {
    recipe_ = recipe;
    stepper->onChange = {this, &RecipeDesk::OnCount};
    sourceCtrl->SetRewardData(CellOf(recipe->originalType, recipe->originalID));
    targetCtrl->SetRewardData(CellOf(recipe->evoType, recipe->evoID));
    stepper->Reset(0, 0, 0);
    Recount();
  }
  // As many as were chosen, if that is still possible.
  void Recount() {
    // A data notice may come before Show has given a recipe.
    if (!recipe_) return;
    const int64_t most = MostCompounds(*recipe_);
    // With 25 owned and 10 needed the range is 1 to 2; with 9 owned it is 0 to 0 and the button
    // goes off.
    stepper->Reset(std::min<int64_t>(1, most), most, stepper->Count());
    compound->SetState(most > 0);
  }
  void OnClickCompound() {
    if (!recipe_ || stepper->Count() < 1) return Toast("talentTips73");
    if (CoinCost().Check()) StartRoutine(Compound(recipe_->evoID, static_cast<int32_t>(stepper->Count())));
  }

 private:
  // The coins for the whole count, so 500 a run and 3 runs come to 1500.
  Cost CoinCost() const { return Cost(EItemType::Silver, 0, recipe_->spendMoney).Times(stepper->Count()); }
  void OnCount() {
    // At a count of 0 the label still tells what one run needs: with a Num of 10, counts 0, 1 and
    // 3 ask for 10, 10 and 30.
    const int64_t needed = recipe_->Num * std::max<int64_t>(1, stepper->Count());
    part::ShowOwned(sourceNumLabel, OwnedSource(*recipe_), needed);
    targetNumLabel->SetText(Join("×", stepper->Count() * recipe_->evoNum));
    price->node().SetActive(stepper->Count() > 0);
    price->Show(CoinCost());
  }
  // The request is what was chosen at the press, whatever is chosen during the show.
  Routine Compound(int32_t target, int32_t count) {
    constexpr double kShow = 0.6;  // seconds
    // Held until the routine ends, so the desk can't be pressed again during the effect or while
    // the answer is awaited.
    const auto block = BlockTouches();
    compoundEffect->Play();
    co_await RealSeconds(kShow);
    const auto asking = Send<GC_Item_Compound_Msg>(EquiptalentCGMessage::CG_Item_Compound, target, count);
    co_await asking;
  }

  Field<AwardCtrl> sourceCtrl{"sourceCtrl"};
  Field<AwardCtrl> targetCtrl{"targetCtrl"};
  Field<UILabel> sourceNumLabel{"sourceNumLabel"};
  Field<UILabel> targetNumLabel{"targetNumLabel"};
  Field<PriceCtrl> price{"price"};
  Field<CountStepper> stepper{"stepper"};
  Field<UIButton3> compound{"compound"};
  Field<UIParticleEffect> compoundEffect{"compoundEffect"};
  Recipe recipe_;
};
const ComponentClass<RecipeDesk, &RecipeDesk::OnClickCompound> kDesk;

// A material that can be made, with a dot if the player has what it takes.
class UIEquipGiftsCompoundItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto recipe = Data<talentItemTemplateVO>();
    awardCtrl->SetRewardData(CellOf(recipe->evoType, recipe->evoID), {.isshowitemname = true});
    // The dot weighs materials alone; coins aren't checked until the press.
    redpoint->SetActive(MostCompounds(*recipe) > 0);
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { select->SetActive(selected); }

 private:
  Field<AwardCtrl> awardCtrl{"awardCtrl"};
  Field<Node> redpoint{"redpoint"};
  Field<Node> select{"select"};
};
const ComponentClass<UIEquipGiftsCompoundItem, &UIEquipGiftsCompoundItem::OnClick> kRecipeCell;

// Every recipe, and the desk for the chosen one.
class UIEquipGiftsCompoundPanel : public WorkshopPage {
 public:
  void Begin() override {
    std::vector<Recipe> recipes;
    for (const auto* row : TalentData::GetCompoundDataList()) recipes.emplace_back(row);
    superGrid->SetItemCallbackAction({this, &UIEquipGiftsCompoundPanel::OnTargetItemClick});
    superGrid->SetInfoList(recipes, gridTemplate, {.bResetPos = true});
    // Without recipes the desk has nothing to show, so it is hidden and Choose(0) is skipped.
    desk->node().SetActive(!recipes.empty());
    if (!recipes.empty()) Choose(0);
  }
  // Redraws the cells in place, so that the list isn't set anew and the chosen recipe stays.
  void Refresh() {
    for (const auto& cell : superGrid->itemObjList()) cell->SetInfo();
    if (desk->node().IsActive()) desk->Recount();
  }

 private:
  void OnTargetItemClick(UISuperGridItemCtrl& cell) { Choose(cell.nDataIndex); }
  void Choose(int index) {
    superGrid->NotifySelect(index);
    desk->Show(superGrid->GetBaseData<talentItemTemplateVO>(index));
  }

  Field<UISuperGrid> superGrid{"superGrid"};
  Field<UIEquipGiftsCompoundItem> gridTemplate{"gridTemplate"};
  Field<RecipeDesk> desk{"desk"};
};
const ComponentClass<UIEquipGiftsCompoundPanel, &UIEquipGiftsCompoundPanel::Refresh> kCompoundPage;

// The desk alone, for a thing that a talent costs. Opened with [the cost].
class UIEquipGiftsQuickCompoundPanel : public PanelOf<panels::EquipmentTalentBuildPopupPanel> {
 public:
  void OnOpen(Shared<RewardData> material) override {
    cost_ = material;
    // A missing cost or recipe closes the popup before ShowCondition, which reads cost_ unchecked,
    // is called or set to listen.
    const Recipe recipe = cost_ ? TalentData::GetCompoundData(cost_->rewardId) : nullptr;
    if (!recipe) return ClosePanel();
    desk->Show(recipe);
    ShowCondition();
    for (const auto type : {EmDataType::EquipGiftsCompound, EmDataType::ITEM_IN_SLOT})
      Listen(type, &UIEquipGiftsQuickCompoundPanel::ShowCondition);
  }

 private:
  void ShowCondition() {
    const int64_t owned = OwnedCount(cost_->rewardKind, cost_->rewardId);
    conditionLabel->SetText(
        TextOf("Talent_HasOfNeeded", MUtils::FormatNumber(owned), MUtils::FormatNumber(cost_->rewardCount)));
    // Exactly enough counts as enough: 10 of 10 is kGain, 9 of 10 is kLack.
    conditionLabel->SetColor(owned >= cost_->rewardCount ? palette::kGain : palette::kLack);
  }

  Field<RecipeDesk> desk{"desk"};
  Field<UILabel> conditionLabel{"conditionLabel"};
  Shared<RewardData> cost_;
};
const PanelClass<UIEquipGiftsQuickCompoundPanel> kQuick(panels::EquipmentTalentBuildPopupPanel);
const PanelSample kQuickSample(panels::EquipmentTalentBuildPopupPanel,
                               {.player = "veteran", .args = [] {
                                  return Args{MakeRewardData({EItemType::NormalItem, 411, 10})};
                                }});

}  // namespace
}  // namespace game::talents
