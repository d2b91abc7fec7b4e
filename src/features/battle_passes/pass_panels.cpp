/*
 * Sells what belongs to a battle pass: the pass itself for money, missing points for gems, and
 * packs for its owners. Each panel takes the type of its pass from a field of its layout and looks
 * up the rest through PassOf, so one class serves the layouts of several passes. The panels watch
 * the role and activity data and redraw when these change, instead of keeping copies. Purchases
 * for money go through ChargeDataCenter, while points are ordered with the request that belongs to
 * the pass.
 */
#include <algorithm>

#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_store.h"
#include "data/charge/charge_data_center.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/OperationActivityShowItemDetail_limitActivity.h"
#include "data_types/OperationActivityShowList.h"
#include "data_types/PLAYERINFO.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/battle_passes/passes.h"
#include "features/shop/public/purchase_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/BattlePassBuyPanel.h"
#include "panels/NewBattlePassActivityPanelItem.h"
#include "panels/NewBattlePassBuyPanel.h"
#include "panels/NewCopyBattlePassActivityPanelItem.h"
#include "panels/NewCopyBattlePassBuyPanel.h"
#include "panels/RechargeArtifactBattlePass.h"
#include "panels/RechargeHeroBattlePass.h"
#include "panels/RechargeLampGodBattlePassPanel.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/static_data_center.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/pack_list.h"

// The panels of all three passes are the same; their layouts say whose they are.
namespace game::battle_passes {
namespace {

// Opens a class that is registered for one pass for those of the others, too.
template <class T>
struct AlsoFor {
  // PanelClass below registers a class under a single name, so the further names are added here
  // with the same ClassOf. The objects of this type are constants at namespace scope, which makes
  // the registration part of static initialisation.
  explicit AlsoFor(std::initializer_list<std::string_view> panels) {
    for (const std::string_view panel : panels) PanelClasses::Add(panel, ClassOf<T>(), __FILE__);
  }
};

// The pass itself, for money.
class PassUnlockPanel : public PanelOf<panels::RechargeHeroBattlePass> {
 public:
  // The watches are set before the request goes out, so that ShowBest is already registered when
  // the season's detail arrives.
  void OnOpen() override {
    Watch(EmDataType::PLAYERINFO, &PassUnlockPanel::SetButtonState);
    Watch(EmDataType::OperationActivityShowItemDetail, &PassUnlockPanel::ShowBest);
    AskWith(&PassUnlockPanel::AskForSeason);  // which tells the tiers
  }
  // Without a product nothing is started. SetButtonState disables the button in that case too.
  void OnClickBuy() {
    if (const auto product = Product()) ChargeDataCenter::ChooseWayToCharge(*product);
  }

 private:
  ChargeDataCenter::Product Product() const {
    // PassOf(pass).product is a pointer to a member of the constants row. The one expression
    // therefore reads a different status id for each pass, and that id finds the product.
    return ChargeDataCenter::GetChargeTemplateVOByStatus((*StaticDataCenter::GetConstVO()).*
                                                         (PassOf(pass).product));
  }
  void SetButtonState() {
    // Ownership is read from the role data, hence the watch on PLAYERINFO: once the purchase shows
    // up there, the button is disabled and its price gives way to the text for owners.
    const bool owned = PassOf(pass).IsOwned();
    sureBtn->SetIsEnabled(!owned && Product());
    sureBtn->label->SetText(owned ? TextOf("battlepass_Alreadybuy") : PriceOf(Product()));
  }

  void AskForSeason() { ActivityDetails::RequestActivityDetail(PassOf(pass).type); }
  // What the pass adds to the great tiers of its season.
  void ShowBest() {
    // Until the season is listed, an empty list stands in for its items. The loop then does
    // nothing and the block of great rewards stays hidden.
    const auto season = ListedActivities::GetActivityByTYpe(PassOf(pass).type);
    Rewards rewards;
    for (const auto& item : season ? season->Items() : List<Shared<ActivityItemBean>>()) {
      const auto tier = PassOf(pass).tier(item->activityItemId);
      // The first reward is free and so nothing that the pass adds. Of the rewards A, B, C and D
      // only B, C and D are taken over.
      if (tier && tier->great) rewards.insert(rewards.end(), tier->rewards.begin() + 1, tier->rewards.end());
    }
    // Unused places of a tier have a count of 0. They must go before the test below, or a season
    // whose great tiers add nothing would still show the block.
    std::erase_if(rewards, [](const Amount& each) { return each.count < 1; });
    best->SetActive(!rewards.empty());
    awards->ShowAwards(rewards.Merged().ToRewardData());
  }

  // The ActivityType of the pass as a number. PassOf falls back to the first pass when it matches
  // none.
  Field<int> pass{"pass", 0};
  Field<UIButton3> sureBtn{"buy"};
  Field<Node> best{"best"};
  Field<AwardGridCtrl> awards{"awards"};
};
const PanelClass<PassUnlockPanel, &PassUnlockPanel::OnClickBuy> kUnlockPanel(panels::RechargeHeroBattlePass);
const AlsoFor<PassUnlockPanel> kOtherUnlockPanels{panels::RechargeArtifactBattlePass,
                                                  panels::RechargeLampGodBattlePassPanel};
const PanelSample kUnlockSamples[] = {{panels::RechargeHeroBattlePass, {.player = "reveller"}},
                                      {panels::RechargeArtifactBattlePass, {.player = "reveller"}},
                                      {panels::RechargeLampGodBattlePassPanel, {.player = "reveller"}}};

// Points that are still missing, for gems.
class PassPointsPanel : public shop::PurchasePanel {
 public:
  void OnOpen(const Args&) override {
    // Ties the panel to the season's activity, so that points are not offered beyond its end.
    activities::CloseWithEvent(*this, PassOf(pass).type, {}, "Activity_Over");
  }

 private:
  // Without settings neither goods nor price are known, so the purchase stays empty. Otherwise the
  // limit is the distance to the highest tier: with 940 points in a season that goes up to 1000,
  // 60 are left to buy, and at 5 gems each they cost 300.
  shop::Purchase Goods() const override {
    const auto rules = PassOf(pass).settings();
    if (!rules) return {};
    // The cost function below is called after this method has returned, so it captures a copy of
    // this local; a reference would dangle.
    const Cost unit(EItemType::Diamond, 0, rules->price);
    return {.thing = rules->points,
            .cost = [=](int32_t count) { return unit.Times(count); },
            .left = PassOf(pass).MissingPoints(),
            .done = "BattlePass_BuySuccess"};
  }
  // Each pass has a buying request of its own, so the count goes to the function in its row, and
  // the handler goes along to learn the outcome.
  void Order(int32_t count, const RequestEnded& ended) override { PassOf(pass).order(count, ended); }

  Field<int> pass{"pass", 0};
};
const PanelClass<PassPointsPanel> kPointsPanel(panels::BattlePassBuyPanel);
const AlsoFor<PassPointsPanel> kOtherPointsPanels{panels::NewBattlePassBuyPanel,
                                                  panels::NewCopyBattlePassBuyPanel};
// MissingPoints reads the tiers from the season's items and yields 0 without them, so the samples
// ask for the details before their panel opens.
void RequestSeasons() {
  for (const ActivityType type : {ActivityType::BATTLEPASS_ACTIVITY, ActivityType::NEWBATTLEPASSACTIVITY,
                                  ActivityType::NEWCOPYBATTLEPASSACTIVITY})
    ActivityDetails::RequestActivityDetail(type);
}
const PanelSample kPointSamples[] = {
    {panels::BattlePassBuyPanel, {.player = "reveller", .before = RequestSeasons}},
    {panels::NewBattlePassBuyPanel, {.player = "reveller", .before = RequestSeasons}},
    {panels::NewCopyBattlePassBuyPanel, {.player = "reveller", .before = RequestSeasons}}};

// Packs that only owners of the pass are offered.
class PassGiftsPanel : public PanelOf<panels::NewBattlePassActivityPanelItem> {
 public:
  void OnOpen() override {
    const auto offer = Offer();
    // Hidden until Redraw finds items, so that no empty frame shows while the detail is on its
    // way.
    content->SetActive(false);
    // This has to come before the request further down, which dereferences the offer.
    if (!offer) {
      Toast("Activity_Over");
      return ClosePanel();
    }
    Watch({EmDataType::PLAYERINFO, EmDataType::OperationActivityShowList,
           EmDataType::OperationActivityShowItemDetail,
           EmDataType::OperationActivityShowItemDetail_limitActivity},
          &PassGiftsPanel::Redraw);
    activities::RequestDetail(*offer, true);
  }

 private:
  // Looked up anew on each use rather than kept, because an update may replace the offer or drop
  // it from the list while the panel is open.
  ActivityStore::Activity Offer() const { return ListedActivities::GetActivityByTYpe(offers); }

  void Redraw() {
    const auto offer = Offer();
    // An empty list of items means the end only once the detail has arrived. Before that the
    // answer is merely outstanding, and the panel stays open with its content hidden.
    const bool over = !offer || offer->HasEnded() || (offer->activityItemDetail && offer->Items().empty());
    if (over) return activities::LeaveEnded(*this);
    content->SetActive(!offer->Items().empty());
    if (!content->IsActive()) return;
    text->SetText(TextOf(offer->activityListData->activityNotice));
    // The callback leads back into this method, where the test for the end then closes the panel.
    activities::ShowTimeLeft(*timer, offer->activityListData->endTime, {this, &PassGiftsPanel::Redraw});
    std::vector<Pack> list;
    for (const auto& item : offer->Items()) {
      // Places in the item's progress. The parts 1, 3, 0, 5000 mean one bought of three, with an
      // end of its own at 5000; with just 1, 3 the pack ends together with the whole offer.
      enum Part : size_t { kBought, kLimit, kEnd = 3 };
      const ProgressParts parts(item->progress);
      const int64_t end = parts.size() > kEnd ? parts.Long(kEnd) : offer->activityListData->endTime;
      // HasGiftsLeft speaks for the pass as a whole. Once its gifts are used up, each pack shows 0
      // left, whatever its own limit says.
      const bool on_sale = end > ServerNow() && PassOf(pass).HasGiftsLeft();
      list.push_back({.id = item->activityItemId,
                      .rewards = item->itemRewardList,
                      .left = on_sale ? std::max<int64_t>(parts.Long(kLimit) - parts.Long(kBought), 0) : 0,
                      .product = ChargeDataCenter::GetChargeTemplateVOByStatus(IntOrZero(item->jumpTo))});
    }
    packs->onBuy = [](const Pack& pack) { ChargeDataCenter::ChooseWayToCharge(*pack.product); };
    packs->Show(list);
  }

  Field<int> pass{"pass", 0};
  Field<int> offers{"offers", 0};  // the type of the activity that lists them
  Field<Node> content{"content"};
  Field<UILabel> text{"text"};
  Field<UICountDownTimer> timer{"timeLeft"};
  Field<PackList> packs{"packs"};
};
const PanelClass<PassGiftsPanel> kGiftsPanel(panels::NewBattlePassActivityPanelItem);
const AlsoFor<PassGiftsPanel> kOtherGiftsPanel{panels::NewCopyBattlePassActivityPanelItem};
const PanelSample kGiftSamples[] = {{panels::NewBattlePassActivityPanelItem, {.player = "reveller"}},
                                    {panels::NewCopyBattlePassActivityPanelItem, {.player = "reveller"}}};

}  // namespace
}  // namespace game::battle_passes
