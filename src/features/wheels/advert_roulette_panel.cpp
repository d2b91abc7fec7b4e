/*
 * Runs a prize wheel whose state comes from the server. The opening answer fills the page; a tap
 * on the button sends the current state back, and the answer to that names the prize and sets the
 * wheel turning. The result is stored before the spin but shown by ShowResult after it. While the
 * wheel spins, closing, new requests and the way to the little game are all blocked. Both answers
 * go through AdvertManager, so Wheel() reads the latest data wherever it is called.
 */
#include <algorithm>

#include "data/activities/activity_list.h"
#include "data/adverts/adverts.h"
#include "data/items/after_rewards.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data/under_way.h"
#include "data_types/AdvertRouletteOpen.h"
#include "data_types/AdvertRouletteStart.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "features/wheels/prize_wheel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AdvertRoulettePanel.h"
#include "panels/UIADGamePanel.h"
#include "protocol/send.h"
#include "shell/game_state.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/texts/count_down_timer.h"

namespace game::wheels {
namespace {

constexpr int32_t kNoSpinsLeft = 4, kWatchFirst = 1;  // states of the wheel
// Of the button, by state.
constexpr std::string_view kCaptions[] = {"advertTips2", "advertTips3", "advertTips5", "advertTips4",
                                          "advertTips6"};
constexpr int32_t kFreeAward = -2;  // instead of a state

// A wheel that turns a few times a day for nothing, or for an advert.
class UIAdvertRoulettePanel : public PanelOf<panels::AdvertRoulettePanel> {
 public:
  void OnOpen() override {
    // An activity that has ended is left before any listener or request is set up.
    if (IsOver()) return LeaveEnded();
    Listen(EmDataType::AdvertRouletteOpen, &UIAdvertRoulettePanel::OnShowRoulette);
    Listen(EmDataType::AdvertRouletteStart, &UIAdvertRoulettePanel::OnShowPlayRoulette);
    // The page appears with the first answer, in OnShowRoulette.
    pageContent->SetActive(false);
    ADGameBtn->SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::ADGame));
    leaves_ = false;
    AskWith(&UIAdvertRoulettePanel::Ask);
  }
  void CloseClick() override {
    if (!wheel->Spins()) ClosePanel();
  }

  void OnClickPlayBtn() {
    if (IsOver()) return Toast("advertTips15");
    // Stops a second request while the wheel turns or an earlier request is still on its way, and
    // when no spins are left.
    if (wheel->Spins() || asking_ || Wheel().state == kNoSpinsLeft) return;
    const int32_t state = Wheel().state;
    // The server is told the state that the player saw on tapping. Begin ties the request to
    // asking_, which the test above reads.
    ActivityCGMessage::CG_Transfer_Plate(state, true, asking_.Begin());
    if (state == kWatchFirst) AdvertManager::WatchFilm();
  }
  void OnClickADGame() {
    // The exchange returns the old value, so the first tap finds false and starts the routine, and
    // later taps find true. A tap during a spin stops at the first condition and does not use up
    // the flag.
    if (!wheel->Spins() && !std::exchange(leaves_, true)) StartRoutine(GoToGame());
  }

 private:
  static const AdvertRouletteData& Wheel() { return AdvertManager::State().advertRouletteData; }
  static Deadline End() {
    const auto activity = ListedActivities::GetActivityByTYpe(ActivityType::AdvertRouletteActivity);
    return activity ? Deadline::At(activity->activityListData->endTime) : Deadline();
  }
  static bool IsOver() { return End().Passed(); }
  // Whoever goes there finds a gift on the way, once a day.
  Routine GoToGame() {
    if (has_free_award_) {
      const auto asking = Send(ActivityCGMessage::CG_Transfer_Plate, kFreeAward);
      // The gift is fetched and its reward popup waited for before the scene changes, as the
      // change would otherwise cut it short.
      co_await asking;
      Routine seen = RewardsSeen();
      co_await std::move(seen);
    }
    GameStateManager::Instance().StartWithPanel(SceneStart::ADGame, panels::UIADGamePanel,
                                                /*loadingTodo=*/true);
  }
  void Ask() {
    // An answer during a spin would fill the wheel anew under way, so none is asked for.
    if (!wheel->Spins() && !IsOver()) ActivityCGMessage::CG_Open_Plate(true);
  }
  void LeaveEnded() { activities::LeaveEnded(*this, {}, "advertTips15"); }
  void TimeOver() {
    if (!wheel->Spins()) LeaveEnded();  // a spin that is under way still shows its prize
  }

  void OnShowRoulette(const Shared<GC_Turntable_Details_Msg>& answer) {
    // Stored first, because Wheel() and ShowState below read from the store and not from the
    // answer.
    AdvertManager::Keep(*answer);
    has_free_award_ = answer->optionalSize > 0;
    giftDot->SetActive(has_free_award_);
    pageContent->SetActive(true);
    wheel->Show(Wheel().items);
    activities::ShowTimeLeft(*countDownTimer, End().End(), {this, &UIAdvertRoulettePanel::TimeOver});
    ShowState();
  }

  // The result may come with other prizes than the wheel has shown.
  void OnShowPlayRoulette(const Shared<GC_Turntable_Details_Msg>& answer) {
    // A result that arrives during a spin is dropped before it is stored, so the prize shown at
    // the end stays the one the wheel is turning to.
    if (wheel->Spins()) return;
    AdvertManager::Keep(*answer);
    // An answer without prizes leaves the wheel with those it already has.
    if (!Wheel().items.empty()) wheel->Show(Wheel().items);
    // The caption and the count are not refreshed here but in ShowResult, so they do not change
    // before the wheel stops.
    wheel->Spin(Wheel().itemId, {this, &UIAdvertRoulettePanel::ShowResult});
  }
  void ShowResult() {
    ShowState();
    const auto& data = Wheel();
    // itemId is an index into the prizes: with 8 of them, 0 to 7 are valid. Anything else shows no
    // popup, though the button has been refreshed by then.
    if (data.itemId < 0 || data.itemId >= std::ssize(data.items)) return;
    const RewardItemData& prize = *data.items[static_cast<size_t>(data.itemId)];
    CommonRewardPanel::Show(Rewards{{prize.rewardKind, prize.rewardId, prize.rewardCount}}.ToRewardData());
  }

  void ShowState() {
    const AdvertRouletteData& data = Wheel();
    // The end is tested as well, because time can run out during a spin, when TimeOver does
    // nothing. The button then goes dead once the result is shown.
    const bool may_spin = data.state != kNoSpinsLeft && !IsOver();
    lotteryBtn->SetIsEnabled(may_spin);
    // Keeps the index within the five captions, whose last index is kNoSpinsLeft: a state of 7
    // uses caption 4, and -1 uses caption 0. A new state needs a caption and a wider limit.
    const auto state = static_cast<size_t>(std::clamp(data.state, 0, kNoSpinsLeft));
    btnLabel->SetText(TextOf(kCaptions[state]));
    seeAdFlag->SetActive(data.state == kWatchFirst);
    pickUPCountLabel->SetText(TextOf("advertTips8", data.chouPossibilityCount(), data.chouCount));
    vipLevel->SetText(TextOf("advertTips7", data.vipLevel));
    vipLevel->SetShown(data.vipLevel > 0);
  }

  Field<PrizeWheel> wheel{"wheel"};
  Field<Node> pageContent{"pageContent"};
  Field<UICountDownTimer> countDownTimer{"countDownTimer"};
  Field<UILabel> pickUPCountLabel{"pickUPCountLabel"};
  Field<UILabel> vipLevel{"vipLevel"};
  Field<UIButton3> lotteryBtn{"lotteryBtn"};
  Field<UILabel> btnLabel{"btnLabel"};
  Field<Node> seeAdFlag{"seeAdFlag"};
  Field<Node> ADGameBtn{"ADGameBtn"}, giftDot{"giftDot"};
  // Covers the time between sending a spin request and its end, before the wheel itself reports
  // that it spins.
  UnderWay asking_;
  bool has_free_award_ = false;  // which is taken on the way to the little game
  bool leaves_ = false;          // for the little game
};

const PanelClass<UIAdvertRoulettePanel, &UIAdvertRoulettePanel::OnClickPlayBtn,
                 &UIAdvertRoulettePanel::OnClickADGame>
    kIntervalPanel(panels::AdvertRoulettePanel);
const PanelSample kIntervalSample(panels::AdvertRoulettePanel, {.player = "reveller"});

constexpr city::TimedEvent kAdvertRouletteEvents[] = {
    {.activity = ActivityType::AdvertRouletteActivity, .served = "Advert_Roulette"}};
const city::TimedEvents kAdvertRouletteListed(kAdvertRouletteEvents);

}  // namespace
}  // namespace game::wheels
