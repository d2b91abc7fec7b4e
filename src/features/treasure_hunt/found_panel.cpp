/*
 * Reveals what a search has found and offers another tenfold search at the same place. The finds
 * are turned into rewards for the award grid, and the price of going on is redrawn as the player's
 * goods change. Closing the window tells the hunt's screen, through its slot, to start the luck
 * animation that waited for it.
 */
#include "data/mirror.h"
#include "data/treasure_hunt/treasure_data_center.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "enums/guide.h"
#include "enums/items.h"
#include "features/treasure_hunt/search.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/TreasureRewardPanel.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "tables/rows/treasure_hunt.h"
#include "widgets/items/award_reveal.h"
#include "widgets/items/price.h"

namespace game::treasure_hunt {
namespace {

// What a search has brought. Its luck follows when the player has seen it.
class TreasureRewardPanel : public PanelOf<panels::TreasureRewardPanel> {
 public:
  void OnOpen(Shared<List<Shared<LotteryRewardInfo>>> found, int32_t place) override {
    // Null if the table has no such place; the finds are shown all the same.
    place_ = LotteryTemplateVODataCenter::GetTemplateVO(place, true);
    const auto finds = MakeShared<List<Shared<RewardData>>>();
    for (const auto& find : ItemsOf(found))
      AwardGridCtrl::AddReward(finds, find->itemId, find->itemType, find->itemCount);
    RevealAwards(*awards, finds, *buttons);
    // A single find does not offer the tenfold search. The sample's four finds do, if its place 1
    // is in the table.
    const bool goes_on = place_ && found && found->size() > 1;
    again->SetActive(goes_on);
    cost->node().SetActive(goes_on);
    // ShowCost() uses place_ without a check, so it is watched only where goes_on has proved that
    // there is a place.
    if (goes_on) Watch({EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO}, &TreasureRewardPanel::ShowCost);
  }
  void OnClose() override {
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::ClosePanelViaClickScreenBlank);
    // The hunt's screen ignores this call if no earlier luck is kept for showing.
    ScreenSlot<TreasureScreen>::Call(&TreasureScreen::SetEffectStart);
  }

  // The next finds come into this window.
  KXTask<> OnBtnTreasureAgainClick() {
    // A copy, so the search goes to the place that was asked about even if the window is opened
    // for another during the wait.
    const auto place = place_;
    const auto asking = MaySearch(place, Times::Ten, /*goes_on=*/true);
    const bool may = co_await asking;
    if (may) SendSearch(*place, Times::Ten);
  }

 private:
  // Runs on changes of the items or of the player's data, so that the price is worked out anew
  // from them.
  void ShowCost() { cost->Show(CostOf(*place_, Times::Ten)); }

  Field<AwardGridCtrl> awards{"awards"};
  Field<Node> buttons{"buttons"};
  Field<Node> again{"again"};
  Field<PriceCtrl> cost{"cost"};
  Ptr<const LotteryTemplateVO> place_;
};

const PanelClass<TreasureRewardPanel, &TreasureRewardPanel::OnBtnTreasureAgainClick> kFoundPanel(
    panels::TreasureRewardPanel);
const PanelSample kFoundSample(panels::TreasureRewardPanel,
                               {.player = "veteran", .args = [] {
                                  const auto found = MakeShared<List<Shared<LotteryRewardInfo>>>();
                                  for (const int32_t id : {104, 113, 201, 202}) {
                                    const auto one = MakeShared<LotteryRewardInfo>();
                                    one->itemType = static_cast<int32_t>(EItemType::NormalItem);
                                    one->itemId = id;
                                    one->itemCount = 2;
                                    found->push_back(one);
                                  }
                                  return Args{found, 1};
                                }});

}  // namespace
}  // namespace game::treasure_hunt
