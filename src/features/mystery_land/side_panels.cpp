/*
 * Holds the two panels that serve the journey: one picks the hero who sets out, the other sells
 * strength for diamonds. The choice goes back to the main panel through the Journey slot, so
 * neither panel knows that one directly. The purchase panel supplies only the goods, their price
 * and the request; its base class runs the sale.
 */
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/mystery_land/journey.h"
#include "features/mystery_land/land_rules.h"
#include "features/shop/public/purchase_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/MysteryLandChooseHeroPanel.h"
#include "panels/MysteryLandQuickBuyPanel.h"
#include "protocol/activity.h"
#include "shell/screen_slot.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"

namespace game::mystery_land {
namespace {

// A hero who may set out, with the strength that he would have.
class MysteryLandChooseHeroItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto hero = Data<HeroData>();
    heroPortrait->SetPortrait(*hero);
    // The full strength at the hero's stars, the same figure that the main panel shows as his
    // maximum.
    strengthLabel->SetText(Join(StrengthOf(hero->Key())));
    // Taken from the grid's record, so a cell that is filled anew shows the right mark.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { selectedMark->SetActive(selected); }

 private:
  Field<HeroPortraitCtrl> heroPortrait{"portrait"};
  Field<UILabel> strengthLabel{"strengthLabel"};
  Field<Node> selectedMark{"selectedMark"};
};

// Who sets out: heroes of more stars have more strength.
class MysteryLandChooseHeroPanel : public PanelOf<panels::MysteryLandChooseHeroPanel> {
 public:
  void OnOpen() override {
    // A choice from an earlier opening must not count, or OK would send out a hero whom nobody has
    // marked.
    chosen_ = nullptr;
    HeroList heroes = HeroQueries::GetHeroData();
    listGrid->SetInfoList(MUtils::SortHeroList(heroes), item);
    listGrid->SetItemCallbackAction({this, &MysteryLandChooseHeroPanel::OnItemClicked});
  }
  void OnOkBtnClicked() {
    if (!chosen_) return Toast("MysteryLand_PleaseChooseHero");
    // The panel closes before Begin starts the routine, as the clouds part on the land beneath it.
    ClosePanel();
    ScreenSlot<Journey>::Call(&Journey::Begin, chosen_->Key());
  }

 private:
  void OnItemClicked(UISuperGridItemCtrl& cell) {
    // Keeps the hero himself and not his place in the list; OnOkBtnClicked needs only his key.
    chosen_ = cell.Data<HeroData>();
    listGrid->SelectItem(cell.info->mDataIndex, {.reposition = false});
  }

  Field<UISuperGrid> listGrid{"listGrid"};
  Field<MysteryLandChooseHeroItemCtrl> item{"heroItem"};
  Shared<HeroData> chosen_;
};

// Buys strength, which each roll of the dice costs.
class MysteryLandQuickBuyPanel : public PanelOf<panels::MysteryLandQuickBuyPanel, shop::PurchasePanel> {
 public:
  void OnOpen() override {}

 protected:
  // One purchase is a pack of mysteryLandBuyLifeNum points, each at mysteryLandBuyLifeCost. At 5
  // points of 10 diamonds, a pack costs 50, and three packs cost 150 for 15 points.
  shop::Purchase Goods() const override {
    const auto rules = StaticDataCenter::GetConstVO();
    const Cost price(EItemType::Diamond, 0,
                     int64_t{rules->mysteryLandBuyLifeCost} * rules->mysteryLandBuyLifeNum);
    // The price is captured by value, because the function outlives this call.
    return {.thing = {EItemType::MysteryLandStrength, 0, rules->mysteryLandBuyLifeNum},
            .cost = [price](int32_t count) { return price.Times(count); },
            .done = "ShopBuySuccess"};
  }
  // The count is one of packs, as Goods prices them, and not of points of strength.
  void Order(int32_t count, const RequestEnded& ended) override {
    ActivityCGMessage::CG_Buy_Treasure(count, true, ended);
  }
};

const ComponentClass<MysteryLandChooseHeroItemCtrl> kHeroCell;
const PanelClass<MysteryLandChooseHeroPanel, &MysteryLandChooseHeroPanel::OnOkBtnClicked> kHeroPanel(
    panels::MysteryLandChooseHeroPanel);
const PanelClass<MysteryLandQuickBuyPanel> kStrengthPanel(panels::MysteryLandQuickBuyPanel);
const PanelSample kStrengthSample(panels::MysteryLandQuickBuyPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::mystery_land
