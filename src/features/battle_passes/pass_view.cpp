/*
 * Draws a battle pass as a grid of tiers and leads the player on from there: to collecting, to
 * points, to the pass itself or to its shop. PassView turns the activity's items into TierRow
 * entries; a cell reads its row and hands taps back to the view above it, which decides where they
 * lead. Updates of the role or the activity list rebuild the rows. A delayed call brings up the
 * sale of points near the season's end.
 */
#include "features/battle_passes/pass_view.h"

#include <algorithm>

#include "data/go_to.h"
#include "data/help.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "data_types/OperationActivityShowList.h"
#include "data_types/PLAYERINFO.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/battle_passes/passes.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/live_values.h"

namespace game::battle_passes {
namespace {

constexpr int32_t kAllTiers = 200;  // in place of an entry's id

// A tier as its cell shows it.
struct TierRow {
  Tier tier;
  int32_t state = 0;  // the server's
  bool owned = false;
  int32_t before = 0;  // the points of the tier before it
  int32_t points = 0;  // the player's
};

// A reward of a tier. It is shaded until it can be had.
class PassReward : public Component {
 public:
  void Show(const Amount& reward, Mark mark, Callback<> collect) {
    // A tier may have fewer rewards than places. The spare ones have the kind None, are switched
    // off and need no further data.
    node().SetActive(reward.kind != EItemType::None);
    if (!node().IsActive()) return;
    award->SetRewardData(MakeRewardData(reward));
    // The same component is shown again with other data, so the handler of an earlier tier has to
    // go first. With an empty callback no new one is set.
    award->ClearClickFunc();
    if (collect) award->SetOnClickFunc(std::move(collect));
    lock->SetActive(mark == Mark::Locked);
    taken->SetActive(mark == Mark::Taken);
    ready->SetActive(mark == Mark::Ready);
  }

 private:
  Field<AwardCtrl> award{"award"};
  Field<Node> lock{"lock"};
  Field<Node> taken{"taken"};
  Field<Node> ready{"ready"};
};
const ComponentClass<PassReward> kRewardClass;

// A tier with its points and rewards, and how far the player is on the way there.
class PassTierCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto row = Data<TierRow>();
    score->SetText(Join(row->tier.points));
    // GoOn starts with the same test, so the sign appears just where a tap leads somewhere.
    way->SetActive(View().LeadsOn(row->state));
    progress->SetValue(WayTo(row->points, row->tier.points, row->before), false);
    // One callback serves all rewards of the tier, because collecting takes everything at once.
    // Places that are still locked for want of the pass get it as well.
    Callback<> collect;
    if (CanCollect(row->state)) collect = {this, &PassTierCell::Collect};
    for (size_t place = 0; place < rewards.size(); ++place)
      rewards[place]->Show(row->tier.rewards[place], MarkOf(row->state, row->owned, place), collect);
  }

  void OnPointsClick() { View().GoOn(Data<TierRow>()->tier, Data<TierRow>()->state); }

 private:
  // The result is dereferenced unchecked, so a cell has to stand somewhere below a PassView.
  PassView& View() const { return *node().GetComponentInParent<PassView>(); }
  void Collect() { View().Collect(); }

  Field<UILabel> score{"score"};
  Field<Node> way{"way"};
  Field<UIProgressBar> progress{"progress"};
  Field<std::vector<Ref<PassReward>>> rewards{"rewards"};  // as many as a tier has
};
const ComponentClass<PassTierCell, &PassTierCell::OnPointsClick> kTierCell;

const ComponentClass<PassView, &PassView::OnEarn, &PassView::OnBuyPoints, &PassView::OnBuyPass,
                     &PassView::OnShop, &PassView::OnHelp>
    kPassView;
const activities::CentrePage kPassPage("ActivityPass",
                                       {ActivtyTemplateType::MultiJump, ActivtyTemplateType::NewEliteActivity,
                                        ActivtyTemplateType::NewBattlePass3});

}  // namespace

void PassView::OnEnable() {
  // Points and ownership come with the role, the states of the tiers with the activity, so either
  // update redraws everything.
  Watch({EmDataType::PLAYERINFO, EmDataType::OperationActivityShowList}, &PassView::Redraw);
}

const Pass& PassView::pass() const { return PassOf(type()); }

void PassView::Fill() {
  // Only the detail knows when the season ends, so without it no countdown is started; the rest is
  // drawn in either case.
  if (const auto& season = activity()->activityItemDetail) CountDownTo(season->endTime, AtEnd::Remove);
  Redraw();
}

void PassView::Redraw() {
  // An update may come when the activity is gone, and the lines below dereference it.
  if (!activity()) return;
  crtScoreLbl->SetText(TextOf(pass().points_text, pass().Points()));
  shopBtn->SetActive(!pass().shop.empty());
  // The button has three stages: buying the pass, the gifts for owners while some are left, and
  // done. OnBuyPass tells owners with gifts apart by the same two tests.
  const std::string_view owned_text = pass().HasGiftsLeft() ? pass().gifts_text : pass().done_text;
  buyBtn->label->SetText(TextOf(pass().IsOwned() ? owned_text : pass().unlock_text));
  std::vector<TierRow> rows;
  for (const auto& item : activity()->Items()) {
    // Items without a row in the tier table are left out, so a place in the rows can differ from
    // the place in the activity.
    if (const auto tier = pass().tier(item->activityItemId))
      rows.push_back({*tier, item->rewardState, pass().IsOwned(), 0, pass().Points()});
  }
  // Each bar starts where the tier before it ended: tiers at 100, 250 and 400 points get 0, 100
  // and 250. This needs the items in ascending order of points.
  for (size_t place = 1; place < rows.size(); ++place) rows[place].before = rows[place - 1].tier.points;
  itemsGrid->SetInfoList(rows, sample);
  ShowPointSale();
}

// Whoever lacks a tier may buy points towards the end.
void PassView::ShowPointSale() {
  // Both Redraw and the delayed call lead here. A pending call is dropped first, or each redraw
  // would add another.
  CancelCall(&PassView::ShowPointSale);
  buyPoints->SetActive(false);
  const auto season = activity() ? activity()->activityItemDetail : nullptr;
  if (!season || pass().MissingPoints() == 0) return;
  // Milliseconds until the sale opens. With five hours left in the season and a sale for the last
  // three, the button appears in two hours; at 0 or below it shows at once.
  const int64_t until = season->endTime - ServerNow() - (*StaticDataCenter::GetConstVO()).*(pass().pointSale);
  buyPoints->SetActive(until <= 0);
  if (until > 0) CallLater(&PassView::ShowPointSale, static_cast<double>(until) / 1000);
}

bool PassView::IsOver() const {
  // Without a detail the season counts as over, so nothing can be collected or tapped until it
  // arrives. The activity itself must exist.
  const auto& season = activity()->activityItemDetail;
  return !season || season->endTime <= ServerNow();
}

void PassView::Collect() {
  if (!IsOver()) ActivityCGMessage::CG_Activity_GetReward(type(), kAllTiers, true);
}

// The heroes' pass, which has no shop, only collects.
bool PassView::LeadsOn(int32_t rewardState) const {
  return !IsOver() && (CanCollect(rewardState) || !pass().shop.empty());
}

void PassView::GoOn(const Tier& tier, int32_t rewardState) {
  // Of the tier only its goTo is used, and only when everything is taken; the other ways depend on
  // the pass alone.
  if (!LeadsOn(rewardState)) return;
  switch (WayOnFrom(rewardState)) {
    case WayOn::Collect: return Collect();
    case WayOn::Earn: return OnEarn();
    case WayOn::BuyPass: return OnBuyPass();
    case WayOn::GoTo: GoTo(tier.goTo);
  }
}

void PassView::OnEarn() {
  const auto settings = pass().settings();
  // The function that brings points may still be closed to the player, in which case he stays
  // here.
  if (settings && RoleDataCenter::IsFunctionOpenedAndShowTips(pass().earning)) GoTo(settings->earn);
}
void PassView::OnBuyPoints() {
  if (const auto settings = pass().settings()) GoTo(settings->buyPoints);
}
void PassView::OnBuyPass() {
  // An owner without gifts left goes the same way as a player without the pass.
  if (pass().IsOwned() && pass().HasGiftsLeft()) {
    GoTo(pass().gift_panel);
  } else if (const auto settings = pass().settings()) {
    GoTo(settings->buyPass);
  }
}
void PassView::OnShop() { GoTo(pass().shop); }
void PassView::OnHelp() {
  if (const auto settings = pass().settings()) ShowHelp(settings->help);
}

}  // namespace game::battle_passes
