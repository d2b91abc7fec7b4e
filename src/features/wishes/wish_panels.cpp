/*
 * Runs the main panels of the three events and the popups in which coins are spent. WishPanel and
 * WishPopup hold the shared behaviour and take what differs from a WishEvent, which small
 * subclasses choose. A main panel finds out from the activity list whether its event runs, asks
 * the server for both ladders and rebuilds its view in Redraw whenever their data changes.
 * ShowTime writes the event's shared ended flag, which the popups read as well. Christmas adds
 * lamps and shaking chests.
 */
#include <algorithm>
#include <cmath>

#include "core/every.h"
#include "data/activities/activity_list.h"
#include "data/go_to.h"
#include "data/help.h"
#include "data_types/OperationActivityShowList.h"
#include "engine/scene/world.h"
#include "engine/ui/tween.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "features/shop/public/purchase_panel.h"
#include "features/wishes/tree_lights.h"
#include "features/wishes/wish_event.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIChristmasWishMainPanel.h"
#include "panels/UIChristmasWishPanel.h"
#include "panels/UISpringFestivalWishMainPanel.h"
#include "panels/UISpringFestivalWishPanel.h"
#include "panels/UIWishingWellPanel.h"
#include "panels/UIWishingWellWishPanel.h"
#include "shell/toast.h"
#include "widgets/buttons/tabs.h"
#include "widgets/money/money_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::wishes {
namespace {

// Wishes cost coins, and each moves the player and all players together on to the next reward.
class WishPanel : public UIPanelCtrlBase {
 public:
  explicit WishPanel(const WishEvent& event) : event_(event) {}

  void OnOpen(const Args&) override {
    ownSteps->onCollect = [this](const RewardLine& step) { Claim(kOwnLadder, step); };
    commonSteps->onCollect = [this](const RewardLine& step) { Claim(kCommonLadder, step); };
    helpButton->AddClickAction({this, &WishPanel::OnClickHelp});
    wishBtn->AddClickAction({this, &WishPanel::OnClickWishButton});
    coins->InitMoney(EItemType::NormalItem, event_.coin());
    // Redraw rebuilds the whole view from the current data, so it need not know which ladder has
    // changed.
    Watch(event_.own_changed, &WishPanel::Redraw);
    Watch(event_.common_changed, &WishPanel::Redraw);
    Watch(EmDataType::OperationActivityShowList, &WishPanel::OnEvents);
    // Comes before Ask, which reads the ended flag that is set here.
    ShowTime();
    // Without a handler, selecting the first tab sends no request. Ask follows shortly and covers
    // both ladders, so ask_own would otherwise go out twice.
    tabs->OnTabSelected = {};
    tabs->SelectTab(0);
    tabs->OnTabSelected = {this, &WishPanel::OnTabSelected};
    AskWith(&WishPanel::Ask);
  }

 protected:
  // Called at the end of each Redraw, for panels that show the common ladder in a further way.
  virtual void ShowCommon(const Ladder&) {}
  Field<RewardBar> commonSteps{"commonSteps"};

 private:
  void OnClickHelp() { ShowHelp(event_.help); }
  void OnClickWishButton() {
    // One coin is enough to get to the popup, where the player chooses how many to spend.
    if (Cost(EItemType::NormalItem, event_.coin(), 1).Check()) GoTo(event_.popup);
  }
  void OnTabSelected(int index) {
    // Asks only for the ladder that came into view. Redraw does not wait for the answer, because
    // the fireworks depend on the selected tab; the answer brings another Redraw through the
    // watches.
    index == 0 ? event_.ask_own() : event_.ask_common();
    Redraw();
  }
  void Ask() {
    // After the end, the wishing well and the spring festival still ask for the final result,
    // while Christmas does not.
    if (event_.ended() && !event_.asks_at_end) return;
    event_.ask_own();
    event_.ask_common();
  }

  void Claim(int32_t ladder, const RewardLine& step) {
    // Only Christmas has this text, so for the other two events a claim goes out even after the
    // end.
    if (event_.ended() && !event_.claim_too_late.empty()) return Toast(event_.claim_too_late);
    event_.claim(ladder, step.id);
  }

  // The next wishes may begin while the last ones are still shown, and at the moment in which those end.
  void OnEvents() {
    // Both values must be read before ShowTime overwrites them.
    const bool had_ended = event_.ended();
    const int64_t last = began_;
    ShowTime();
    Redraw();
    // Three changes get past this line. An event that ends gives the toast and closes the dialogs.
    // One that starts after a gap only refreshes. If a new edition replaces a running one, say
    // start time 100 becomes 200, ended stays false but began_ differs, so the player gets the
    // toast and then the refresh.
    if (had_ended == event_.ended() && last == began_) return;
    if (!had_ended) {
      Toast(event_.ended_text);
      uimgr().CloseDialogsOn(PanelID());
    }
    if (!event_.ended()) Refresh();
  }
  void ShowTime() {
    const auto activity = ListedActivities::GetActivityByTYpe(event_.activity);
    // The event counts as ended exactly when the list no longer has it. began_ then keeps its old
    // value, so further changes to the list find nothing new and the toast is not repeated.
    event_.ended() = !activity;
    time->SetActive(bool(activity));
    if (!activity) return;
    began_ = activity->activityListData->startTime;
    const Deadline end = Deadline::At(activity->activityListData->endTime);
    activities::ShowTimeLeft(*countdown, end.End(), ListedActivities::RemoveEnded);
  }

  void Redraw() {
    // Each ladder is read once per pass, so that the bars, dots and texts below agree with one
    // another.
    const Ladder own = event_.own(), common = event_.common();
    alreadyUsed->SetText(IsKnown(own) ? TextOf(event_.wished_so_far, own.wishes) : "");
    // Once the event has ended, purchases are no longer advertised, even if some coins could still
    // be had.
    const int32_t to_buy = event_.ended() ? 0 : event_.coins_to_buy();
    payGiveCount->SetText(to_buy > 0 ? TextOf(event_.from_purchases, to_buy) : "");
    wishBtn->SetIsEnabled(!event_.ended());
    Show(own, *ownSteps, *ownNext, *ownNextTitle, *ownAwards, *ownMissing);
    Show(common, *commonSteps, *commonNext, *commonNextTitle, *commonAwards, *commonMissing);
    // all_reached counts only for a ladder that has steps, so the node stays visible until the
    // data is there.
    ownAbout->SetActive(!event_.ended() && !(IsKnown(own) && own.all_reached));
    ownDot->SetActive(HasReady(own));
    commonDot->SetActive(HasReady(common));
    commonTotal->SetText(IsKnown(common) ? Format("{0:N0}", common.wishes) : "");
    // The fireworks belong to the ladder in view: a completed common ladder does not set them off
    // while the player looks at their own.
    const Ladder& seen = tabs->curSelect() == 0 ? own : common;
    seen.all_reached&& IsKnown(seen) ? fireworks->Play() : fireworks->Stop();
    event_.show_ranking(*ranking);
    ShowCommon(common);
  }
  // A ladder without steps stands for data that is not there yet. Its texts stay blank instead of
  // claiming 0 wishes.
  static bool IsKnown(const Ladder& ladder) { return !ladder.steps.empty(); }
  static bool HasReady(const Ladder& ladder) {
    return std::ranges::count(ladder.steps, RewardState::Collect, &RewardLine::state) > 0;
  }
  void Show(const Ladder& ladder, RewardBar& steps, Node& next, UILabel& title, AwardGridCtrl& awards,
            UILabel& missing) const {
    steps.Show(ladder.wishes, ladder.steps);
    // When the event ends, a ladder still under way loses its next reward, as it can't be reached
    // any more. A completed one goes on showing it for as long as next is set.
    next.SetActive(ladder.next && (ladder.all_reached || !event_.ended()));
    title.SetText(TextOf(ladder.all_reached ? "Wish_Last" : "Wish_Next"));
    if (ladder.next) awards.ShowAwards(ladder.next);
    // The order of the cases matters: a ladder that was completed says so even after the event has
    // ended, and only an incomplete one shows the text about the end.
    missing.SetText(!IsKnown(ladder)     ? ""
                    : ladder.all_reached ? TextOf(event_.all_steps)
                    : event_.ended()     ? TextOf(event_.ended_text)
                                         : TextOf(event_.next_step, Format("{0:N0}", ladder.missing)));
  }

  // A reference, so the event must outlive the panel. The three tables are global constants.
  const WishEvent& event_;
  int64_t began_ = 0;  // the edition that is shown
  Field<UIButton3> helpButton{"helpButton"};
  Field<UIButton3> wishBtn{"wishBtn"};
  Field<UITabCtrl> tabs{"tabPage"};
  Field<Node> time{"time"};
  Field<UICountDownTimer> countdown{"countdown"};
  Field<UIMoneyCtrl> coins{"coins"};
  Field<UILabel> payGiveCount{"payGiveCount"};
  Field<UILabel> alreadyUsed{"alreadyUsed"};
  Field<UIParticleEffect> fireworks{"fireworks"};
  Field<RewardBar> ownSteps{"ownSteps"};
  Field<Node> ownAbout{"ownAbout"};
  Field<Node> ownNext{"ownNext"};
  Field<UILabel> ownNextTitle{"ownNextTitle"};
  Field<AwardGridCtrl> ownAwards{"ownAwards"};
  Field<UILabel> ownMissing{"ownMissing"};
  Field<Node> commonNext{"commonNext"};
  Field<UILabel> commonNextTitle{"commonNextTitle"};
  Field<Node> ownDot{"ownDot"};
  Field<Node> commonDot{"commonDot"};
  Field<AwardGridCtrl> commonAwards{"commonAwards"};
  Field<UILabel> commonMissing{"commonMissing"};
  Field<UILabel> commonTotal{"commonTotal"};
  Field<Ranking> ranking{"ranking"};
};

class WishingWellPanel : public WishPanel {
 public:
  WishingWellPanel() : WishPanel(kWishingWell) {}
};

class SpringFestivalPanel : public WishPanel {
 public:
  SpringFestivalPanel() : WishPanel(kSpringFestival) {}
};

// Each chest that all towns together have reached lights a string of lamps on the tree, and the chests can
// hardly wait.
class UIChristmasWishMainPanel : public WishPanel {
 public:
  UIChristmasWishMainPanel() : WishPanel(kChristmas) {}
  void OnResume() override {
    constexpr double kPause = 3;
    // The name is what lets OnPause stop this, so both must use the same one.
    StartRoutine(Every(kPause, [this] { JiggleSome(); }), "jiggle");
  }
  void OnPause() override { StopRoutine("jiggle"); }

 private:
  void ShowCommon(const Ladder& ladder) override {
    // Chests already emptied count as well, so a string does not go dark when its reward is
    // collected. With 5 chests, 2 collected and 1 ready, the top 3 of 5 strings burn.
    const auto reached = std::ranges::count_if(ladder.steps, [](const RewardLine& step) {
      return step.state == RewardState::Collect || step.state == RewardState::Collected;
    });
    lights->Show(ladder.steps.size(), static_cast<size_t>(reached));
  }
  // One or two of those in sight. What can be collected rocks by itself.
  void JiggleSome() {
    std::vector<Ref<Node>> chests;
    for (RewardBox* box : commonSteps->node().GetComponentsInChildren<RewardBox>()) {
      if (box->node().FindInTree("ready")->IsActive()) continue;
      chests.push_back(box->node().FindInTree("chest"));
      chests.back()->SetAngles({});  // the last one may have been interrupted
    }
    if (chests.empty()) return;
    const auto count = static_cast<int32_t>(chests.size());
    // The second number comes from a range twice as long, so about half the time it points past
    // the last chest and only one moves. With 4 chests, a second number of 2 shakes that chest and
    // 6 shakes none.
    const int32_t first = world().Chance().Int(0, count), second = world().Chance().Int(0, 2 * count);
    for (const int32_t place : {first, second}) {
      if (place < count) StartRoutine(Jiggle(chests[static_cast<size_t>(place)]));
    }
  }
  static Routine Jiggle(Ref<Node> chest) {
    // Three full sine waves in one second: a twelfth of the way through, the chest leans by the
    // full 9 degrees, and at the end it is upright again.
    constexpr float kSeconds = 1, kDegrees = 9, kSwings = 3;
    // Captured by value, because the function returns before the routine has run.
    return Over(kSeconds, [=](float done) {
      chest->SetAngles({0, 0, kDegrees * std::sin(done * kSwings * 2 * kPi)});
    });
  }

  Field<UIChristmasLampArray> lights{"lights"};
};

// How many coins are spent at once.
class WishPopup : public shop::PurchasePanel {
 public:
  explicit WishPopup(const WishEvent& event) : event_(event) {}

 private:
  shop::Purchase Goods() const override {
    // The price of a single wish, which the cost function multiplies: 10 wishes take 10 coins.
    const Cost coin(EItemType::NormalItem, event_.coin(), 1);
    return {
        .thing = coin, .cost = [=](int32_t count) { return coin.Times(count); }, .done = event_.wish_done};
  }
  void Order(int32_t count, const RequestEnded& ended) override {
    // The event can end while the popup is open, so this is tested again at the moment of
    // ordering.
    if (event_.ended()) return Toast(event_.ended_text);
    // The callback refers to the global table and holds its own copy of ended, so it does not need
    // this popup when the answer arrives.
    event_.wish(count, [ended, &event = event_](const RequestEnd& end) {
      ended(end);
      if (end == RequestEnd::Done) event.ask_common();  // where these wishes count, too
    });
  }

  const WishEvent& event_;
};

class WishingWellWishPanel : public WishPopup {
 public:
  WishingWellWishPanel() : WishPopup(kWishingWell) {}
};

class SpringFestivalWishPanel : public WishPopup {
 public:
  SpringFestivalWishPanel() : WishPopup(kSpringFestival) {}
};

class UIChristmasWishPanel : public WishPopup {
 public:
  UIChristmasWishPanel() : WishPopup(kChristmas) {}
};

// These names are also how the popups are reached: GoTo gets event_.popup, which is the same
// constant as the one registered here.
const PanelClass<WishingWellPanel> kWellPanel(panels::UIWishingWellPanel);
const PanelClass<SpringFestivalPanel> kSpringPanel(panels::UISpringFestivalWishMainPanel);
const PanelClass<UIChristmasWishMainPanel> kChristmasPanel(panels::UIChristmasWishMainPanel);
const PanelClass<WishingWellWishPanel> kWellPopup(panels::UIWishingWellWishPanel);
const PanelClass<SpringFestivalWishPanel> kSpringPopup(panels::UISpringFestivalWishPanel);
const PanelClass<UIChristmasWishPanel> kChristmasPopup(panels::UIChristmasWishPanel);

const PanelSample kWellSample(panels::UIWishingWellPanel, {.player = "reveller"});
const PanelSample kSpringSample(panels::UISpringFestivalWishMainPanel, {.player = "reveller"});
const PanelSample kChristmasSample(panels::UIChristmasWishMainPanel, {.player = "reveller"});
// A main panel asks for its data as it opens. For the popup samples, the request for the player's
// own progress is made beforehand.
const PanelSample kWellPopupSample(panels::UIWishingWellWishPanel,
                                   {.player = "reveller", .before = kWishingWell.ask_own});
const PanelSample kSpringPopupSample(panels::UISpringFestivalWishPanel,
                                     {.player = "reveller", .before = kSpringFestival.ask_own});
const PanelSample kChristmasPopupSample(panels::UIChristmasWishPanel,
                                        {.player = "reveller", .before = kChristmas.ask_own});

// Several served names are joined by commas in one string. The two literals of the spring festival
// form a single string, so the comma at the end of the first is needed.
constexpr city::TimedEvent kWishesEvents[] = {
    {.activity = ActivityType::WishingWell, .served = "WishingWell"},
    {.activity = ActivityType::ChristmasWishActivity,
     .visited = "CHRISTMA_FirstOpen",
     .served = "CHRISTMA_UnusedItem,CHRISTMA_PerUnreceived,CHRISTMA_allSerUnreceived"},
    {.activity = ActivityType::SpringFestivalActivity,
     .visited = "SpringFestival_FirstOpen",
     .served = "SpringFestival_UnusedItem,SpringFestival_PerUnreceived,"
               "SpringFestival_allSerUnreceived"}};
const city::TimedEvents kWishesListed(kWishesEvents);

}  // namespace
}  // namespace game::wishes
