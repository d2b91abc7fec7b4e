/*
 * Runs the page on which eggs are broken with hammers for prizes, drawn from the state that
 * GoldenDataCenter keeps. A hit is only sent as a request; the cards change when the data event
 * for broken eggs arrives. Hits and the score award mark themselves in `asking_`, a refresh in
 * `dealing_`, and IsFree turns down a new action while either is busy. Each card plays its own
 * animation, and the panel delays the prize list and the pop-up to fit it.
 */
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/golden_eggs/golden_data_center.h"
#include "data/help.h"
#include "data/items/cost.h"
#include "data/items/item_info.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/missing_rows.h"
#include "data/under_way.h"
#include "data_types/GoldEgg_SHOW.h"
#include "data_types/GoldEgg_Score.h"
#include "data_types/GoldenEgg_Broken.h"
#include "data_types/OperationActivityShowList.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/tapped_spot.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "engine/ui/toggle.h"
#include "engine/ui/tween.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationCardsPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/golden_eggs.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/price.h"
#include "widgets/items/reward_list.h"
#include "widgets/motion/shake.h"
#include "widgets/parts/show_count.h"
#include "widgets/texts/count_down_timer.h"

namespace game::golden_eggs {
namespace {

using Eggs = GoldenDataCenter;

constexpr float kHalfTurn = 1 / 3.0f;  // seconds
constexpr float kWiggle = 0.08f;       // seconds, too
constexpr float kDealTime = 0.25f, kDealGap = 0.05f;

// The `consume` text names the item as id, then kind, the reverse of the order in Cost. A text of
// "7,3" gives kind 3 and id 7.
Cost Hammers(int64_t count) {
  const ProgressParts hammer(ConstantsOrZero<ruriConsTemplateVO>().consume, ',');
  return {EItemType{hammer.Int(1)}, hammer.Int(0), count};
}
std::string HammerName() { return GetCommonItemInfo(Hammers(1).kind, Hammers(1).id).myName; }

// An egg on a card. Once it is broken, the card turns over and shows what was inside.
class UIGoldenEggCtrl : public Component, public PointerTarget {
 public:
  Callback<const GoldenInfo&> onHit;

  // Decides how a new state reaches the card: leave a running animation alone, start a turn, or
  // draw the face at once. A redraw that arrives during a turn brings the same state, so the turn
  // goes on to its end.
  void Show(const Shared<GoldenInfo>& egg, bool turns) {
    // Both values compare the old egg with the new one, so they must be read before `egg_` is
    // replaced.
    const bool was_whole = egg_ && egg_->state == GoldenInfo::kWhole;
    const bool moves_on = egg_ && egg_->state == egg->state && moving_ && !moving_->Done();
    egg_ = egg;
    if (moves_on) return;
    if (turns && egg->state == GoldenInfo::kBroken) {
      // Only a card that was whole until now turns. One broken by an earlier hit already shows its
      // prize and stays as it is.
      if (was_whole) moving_ = StartRoutine(Turn());
      return;
    }
    StopRoutines();
    ShowFace();
  }
  // Needs an earlier Show, since ShowFace reads `egg_`. The run is kept in `moving_`, so that a
  // redraw with an unchanged state does not cut the deal short.
  void Deal(float delay) {
    StopRoutines();
    ShowFace();
    moving_ = StartRoutine(Arrive(delay));
  }
  void OnClick() override {
    if (egg_ && egg_->state == GoldenInfo::kWhole && !TappedSpot::IsTooSoonToSpend()) onHit(*egg_);
  }

 private:
  void ShowFace() {
    // Brings the card back to full width, because a stopped Turn or Arrive may have left it
    // narrowed to nothing.
    TweenScale::Start(*card, 0, Vec3{1, 1, 1});
    const bool whole = egg_->state == GoldenInfo::kWhole;
    paper->SetSprite(whole ? "ui/card_dark" : egg_->isImportant ? "ui/card" : "ui/card_kraft");
    shell->node().SetActive(whole);
    const Vec3 tilt{0, 0, 4};
    if (whole) shell->StartShake(tilt * -1, tilt, {}, kWiggle, 1, 4);
    if (whole && Eggs::HasSplendid()) {
      promise->Play();
    } else {
      promise->Stop();
    }
    // A broken egg can be without `alreadyGet`; the award is then hidden and not filled.
    award->node().SetActive(!whole && egg_->alreadyGet);
    if (!whole && egg_->alreadyGet)
      award->SetRewardData(egg_->alreadyGet, {.isshowitemname = true, .showimportant = egg_->isEffectsShow});
  }
  // Narrows the card to no width, changes its face while nothing of it can be seen, and widens it
  // again. Both halves together take two thirds of a second, which OnBroken counts on.
  Routine Turn() {
    TweenScale::Start(*card, kHalfTurn, Vec3{0, 1, 1});
    co_await Seconds(kHalfTurn);
    ShowFace();
    // ShowFace has just set the full width, so the card is narrowed again before it can open with
    // its new face.
    card->SetScale({0, 1, 1});
    TweenScale::Start(*card, kHalfTurn, Vec3{1, 1, 1});
    opened->Play();
  }
  Routine Arrive(float delay) {
    // Narrowed before the wait, so that the card stays unseen until its turn in the deal.
    card->SetScale({0, 1, 1});
    co_await Seconds(delay);
    TweenScale::Start(*card, kDealTime, Vec3{1, 1, 1});
  }

  Field<Node> card{"turning"};
  Field<UIShakeCtrl> shell{"egg"};  // wiggles for a second in five
  Field<UISprite> paper{"paper"};
  Field<AwardCtrl> award{"award"};
  Field<UIParticleEffect> promise{"promise"}, opened{"opened"};
  Shared<GoldenInfo> egg_;
  Shared<RoutineRun> moving_;
};

// A prize of these eggs, ticked once it is won.
class EggPrizeItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto prize = Data<EggStringInfo>();
    text->SetText(prize->content);
    got->SetActive(prize->gotFlag);
  }

 private:
  Field<UILabel> text{"prize"};
  Field<Node> got{"got"};
};

// Eight eggs to be broken with hammers, each with more of them than the one before.
class UIGoldenEggPanel : public PanelOf<panels::OperationCardsPanel> {
 public:
  void OnOpen() override {
    if (activities::LeaveIfOver(*this, ActivityType::ACTIVITY_EGG)) return;
    // Forgets the refresh of an earlier opening, so that IsFree does not judge by it.
    dealing_ = nullptr;
    scoreBar->onCollect = {this, &UIGoldenEggPanel::TakeScoreAward};
    for (const auto& card : cards) card->onHit = {this, &UIGoldenEggPanel::Hit};
    // Stays hidden until Redraw finds that the eggs have been received.
    pageContent->SetActive(false);
    Watch(EmDataType::GoldEgg_SHOW, &UIGoldenEggPanel::Redraw);
    Watch(EmDataType::GoldEgg_Score, &UIGoldenEggPanel::ShowState);
    Listen(EmDataType::GoldenEgg_Broken, &UIGoldenEggPanel::OnBroken);
    Listen(EmDataType::OperationActivityShowList, &UIGoldenEggPanel::OnEvents);
    AskWith(&UIGoldenEggPanel::AskForEggs);
  }
  void OnClose() override { ShowPrize(); }  // of an egg whose card was still turning

  void OnHitAllEggsButtonClick() {
    if (!IsFree()) return;
    const auto hammers = Eggs::GetAllBrokenHammerCost();
    if (hammers < 1) return Toast("ruriTips21");
    if (!Hammers(hammers).Check()) return Toast("golden_eggs_all_take", hammers, HammerName());
    StartRoutine(HitAll(hammers));
  }
  void OnRefreshButtonClick() {
    if (IsFree()) dealing_ = StartRoutine(Refresh());
  }

 private:
  // Asks while the event goes on, and after its end only if no state has been received yet.
  // `began_` moves on only for a running event, so OnEvents does not ask again for one that is
  // already shown.
  void AskForEggs() {
    const auto event = ListedActivities::GetActivityByTYpe(ActivityType::ACTIVITY_EGG);
    const bool goes_on = event && !event->HasEnded();
    if (goes_on) began_ = event->activityListData->startTime;
    if (goes_on || !Eggs::State().received) ActivityCGMessage::CG_Show_Egg_Data(true);
  }
  // The next event lays its own eggs.
  void OnEvents() {
    // The start time tells one event from the next. A new list with the same event changes
    // nothing.
    const auto event = ListedActivities::GetActivityByTYpe(ActivityType::ACTIVITY_EGG);
    if (event && event->activityListData->startTime != began_) AskForEggs();
  }
  // The event runs, and nothing else is under way.
  bool IsFree() const {
    // An event that is over is answered with a toast, anything else under way with silence.
    // `dealing_` covers the whole of Refresh, from its question to the last card dealt.
    if (Eggs::EggOver()) Toast("ruriTips18");
    return !Eggs::EggOver() && !asking_ && (!dealing_ || dealing_->Done());
  }

  void Hit(const GoldenInfo& egg) {
    if (IsFree() && Hammers(Eggs::GetCurHammerCost()).Check())
      ActivityCGMessage::CG_Egg_Frenzy(egg.index, true, asking_.Begin());
  }
  Routine HitAll(int32_t hammers) {
    const auto asking = Ask(TextOf("ruriTips16"), Hammers(hammers));
    const bool agreed = co_await asking;
    constexpr int32_t kAll = 0;
    // Looks again after the question, since `asking_` is not begun while it is open. If the event
    // has ended or the cost is no longer the one agreed to, nothing is sent.
    if (agreed && IsFree() && Eggs::GetAllBrokenHammerCost() == hammers)
      ActivityCGMessage::CG_Egg_Frenzy(kAll, true, asking_.Begin());
  }
  // With the animation, the prize list is ticked after a third of a second, when the face changes,
  // and the pop-up comes after two thirds, when the card is open again. With the animation skipped
  // both delays are 0.
  void OnBroken() {
    const bool turns = !animaSkipToggle->Value();
    ShowCards(turns);
    ShowState();
    CallLater(&UIGoldenEggPanel::TickPrizes, turns ? kHalfTurn : 0);  // once the card shows what was inside
    CallLater(&UIGoldenEggPanel::ShowPrize, turns ? 2 * kHalfTurn : 0);
  }
  // The pop-up itself turns to the prizes of the other eggs; while it shows another list, this one waits.
  void ShowPrize() {
    // Each call takes one notice, and closing the pop-up leads back here. Several prizes thus come
    // one after the other, until none is left to take.
    if (const auto prize = Eggs::PopRewardNotice())
      CommonRewardPanel::Show(prize->rewardList,
                              {.closed = {this, &UIGoldenEggPanel::ShowPrize}, .source = prize->type});
  }

  // The price is 0 while free refreshes are left, whatever GetRefreshCost says. Refresh and
  // ShowState both use this, so the price shown is the price asked.
  static Cost RefreshPrice() {
    return {EItemType::Diamond, 0, Eggs::State().freeRefreshesLeft > 0 ? 0 : Eggs::GetRefreshCost()};
  }
  Routine Refresh() {
    const Cost price = RefreshPrice();
    if (!price.Check()) co_return;
    const bool loses_prize = Eggs::HasSplendid();
    // Asks only when something is at stake. A free refresh that gives up no splendid prize goes
    // ahead at once, and a free one that does is asked about without an amount.
    if (loses_prize || price.count > 0) {
      const auto asking = Ask(TextOf(loses_prize ? "ruriTips17" : "ruri_refresh_question"),
                              price.count > 0 ? std::optional<Amount>(price) : std::nullopt);
      const bool agreed = co_await asking;
      // The price may have changed while the question was open, for instance when a free refresh
      // became due. The player agreed to the old one, so the refresh is dropped.
      if (!agreed || RefreshPrice() != price) co_return;
    }
    // Sends 1 if a splendid prize is given up and 0 if not, as it stood before the question.
    const auto asking =
        Send<GC_Refresh_Egg_Data_Msg>(ActivityCGMessage::CG_Refresh_Egg_Data, int32_t{loses_prize});
    const auto fresh = co_await asking;
    if (!fresh) co_return;
    // Hands out the new eggs first, because Deal draws whatever egg the card holds.
    ShowCards(false);
    // The delay grows before it is used: the first card waits 0.05 seconds, the second 0.1, the
    // eighth 0.4.
    for (float delay = 0; const auto& card : cards) card->Deal(delay += kDealGap);
    // Keeps `dealing_` busy until the last card is open: 0.25 + 0.05 * 8 = 0.65 seconds for eight
    // eggs, which is the eighth card's wait of 0.4 and its 0.25 to open.
    co_await Seconds(kDealTime + kDealGap * Eggs::kEggCount);
  }

  void TakeScoreAward(const RewardLine&) {
    if (IsFree()) ActivityCGMessage::CG_Egg_Score_Award(true, asking_.Begin());
  }

  void ShowCards(bool turns) {
    const auto eggs = Eggs::GetGoldenEggList();
    // The layout's cards and the eggs received may differ in number; what is left over on either
    // side is passed by.
    for (size_t i = 0; i < std::min(cards.size(), eggs.size()); ++i) cards[i]->Show(eggs[i], turns);
  }

  void Redraw() {
    const GoldenState& eggs = Eggs::State();
    if (!eggs.received) return;
    pageContent->SetActive(true);
    ShowCards(false);
    grandPrizes->ShowAwards(MakeShared<List<Shared<RewardData>>>(eggs.canGetSuperItemList));
    renewal->ShowAs("ruri_renewal");
    renewal->StartCountDown(eggs.freeRefresh);
    TickPrizes();
    ShowState();
  }

  void TickPrizes() { prizes->SetInfoList(Eggs::GetCanGetThisTime(), prizeLine); }

  // Draws whatever can change with a hit, a score or the end of the event. Once the event is over
  // the hammer costs count as 0, so their prices disappear, and the buttons are disabled.
  void ShowState() {
    const GoldenState& eggs = Eggs::State();
    const bool over = Eggs::EggOver();
    if (over) {
      countDown->SetCounting(false);
      // Without any state received, the text stays empty instead of telling of an end.
      countDown->SetText(eggs.received ? TextOf("ruriTips3") : "");
    } else {
      activities::ShowTimeLeft(*countDown, eggs.end.End());
    }
    for (const auto& button : buttons) button->SetIsEnabled(!over);
    const int32_t hammers = over ? 0 : Eggs::GetCurHammerCost();
    hitPrice->node().SetActive(hammers > 0);
    if (hammers > 0) hitPrice->Show(Hammers(hammers));
    const int32_t for_all = over ? 0 : Eggs::GetAllBrokenHammerCost();
    allPrice->node().SetActive(for_all > 0);
    if (for_all > 0) allPrice->Show(Hammers(for_all));
    // The cost can be negative as well as 0. Each of the two has its own text, and neither shows a
    // price.
    hitText->SetText(over ? ""
                          : TextOf(hammers > 0    ? "ruriTips13"
                                   : hammers == 0 ? "ruriTips5"
                                                  : "ruriTips20"));
    const Cost price = RefreshPrice();
    refreshPrice->node().SetActive(price.count > 0 && !over);
    if (price.count > 0) refreshPrice->Show(price);
    // The countdown to the next free refresh is shown only if that comes before the event ends.
    renewal->node().SetActive(activities::ComesBefore(eggs.freeRefresh, eggs.end.End()));
    // With 2 free refreshes left the text names the 2. If none is left and the price is 0 all the
    // same, it only says that the refresh is free now.
    freeRefreshes->SetText(price.count > 0 || over      ? ""
                           : eggs.freeRefreshesLeft > 0 ? TextOf("ruri_free", eggs.freeRefreshesLeft)
                                                        : TextOf("ruri_free_now"));
    part::ShowCount(scoreLabel, eggs.curScore, eggs.maxScore);
    // Without the first test a state of 0 out of 0 would count as a full score.
    const bool full = eggs.maxScore > 0 && eggs.curScore >= eggs.maxScore;
    scoreBar->Show(eggs.curScore,
                   {{.title = TextOf("ruri_score_award"),
                     .rewards = {Amount(eggs.scoreRewardItem->rewardKind, eggs.scoreRewardItem->rewardId,
                                        eggs.scoreRewardItem->rewardCount)},
                     .state = RewardLine::StateOf(full, false),
                     .need = eggs.maxScore}});
  }

  Field<Node> pageContent{"pageContent"};
  Field<std::vector<Ref<UIGoldenEggCtrl>>> cards{"cards"};
  Field<std::vector<Ref<UIButton3>>> buttons{"buttons"};
  Field<UICountDownTimer> countDown{"countDown"}, renewal{"renewal"};
  Field<UILabel> hitText{"hitText"}, freeRefreshes{"freeRefreshes"}, scoreLabel{"scoreLabel"};
  Field<PriceCtrl> hitPrice{"hitPrice"}, allPrice{"allPrice"}, refreshPrice{"refreshPrice"};
  Field<RewardBar> scoreBar{"scoreBar"};
  Field<AwardGridCtrl> grandPrizes{"grandPrizes"};
  Field<UISuperGrid> prizes{"prizes"};
  Field<EggPrizeItem> prizeLine{"prizeLine"};
  Field<UIToggle> animaSkipToggle{"skipAnimation"};
  UnderWay asking_;
  int64_t began_ = 0;  // the event whose eggs are shown
  // The last Refresh since the panel was opened; null before the first.
  Shared<RoutineRun> dealing_;
};

const ComponentClass<UIGoldenEggCtrl> kCardClass;
const ComponentClass<EggPrizeItem> kPrizeClass;
const PanelClass<UIGoldenEggPanel, &UIGoldenEggPanel::OnHitAllEggsButtonClick,
                 &UIGoldenEggPanel::OnRefreshButtonClick>
    kEggPanel(panels::OperationCardsPanel);
const PanelSample kEggSample(panels::OperationCardsPanel, {.player = "reveller"});

constexpr city::TimedEvent kEggsEvents[] = {{.activity = ActivityType::ACTIVITY_EGG, .served = "GoldenEggs"}};
const city::TimedEvents kEggsListed(kEggsEvents);

}  // namespace
}  // namespace game::golden_eggs
