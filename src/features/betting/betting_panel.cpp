/*
 * Runs a slot machine that is played for gems. A click on the play button checks the event, the
 * plays left and the price, then starts the reels and asks BettingLogic for a draw. The answer
 * comes back through BettingScreen: a win gives the reels their digits, a failure resets the
 * machine. Once the reels stand, the lamps twinkle and take the callback that books the win and
 * opens the dialog. A click on the dialog readies the panel for another play. Until then playing_
 * blocks both a second play and redraws.
 */
#include <algorithm>

#include "data/betting/betting_logic.h"
#include "data/items/cost.h"
#include "data/role/role_data_center.h"
#include "data_types/BettingData.h"
#include "engine/scene/world.h"
#include "engine/ui/tween.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/betting/reel.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/BettingPanel.h"
#include "shell/screen_slot.h"
#include "shell/toast.h"
#include "tables/rows/betting.h"
#include "tables/rows/charge.h"
#include "tables/rows/functions.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/neon_lamps.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/money/money_bar.h"
#include "widgets/texts/count_down_timer.h"
#include "widgets/texts/small_lines.h"

namespace game::betting {
namespace {

// A reel with the digit that is in its window.
class SlotMachineNumberCtrl : public Component {
 public:
  void Show() {
    // The text is set only when the digit changes, while the position follows the reel on each
    // call. The -1 in shown_ matches no digit, so the first call writes the text.
    if (std::exchange(shown_, reel.Digit()) != reel.Digit()) {
      const char digit = static_cast<char>('0' + reel.Digit());
      number->SetText({&digit, 1});
    }
    number->node().SetPosition({0, reel.Height(), 0});
  }

  Reel reel;

 private:
  Field<UILabel> number{"number"};
  int shown_ = -1;
};

// The reels, highest digit first, and the lamps around them.
class SlotMachineAnimationCtrl : public Component {
 public:
  Callback<> onFinished;

  void Reset() {
    // With plays_ off, OnUpdate no longer gets to the twinkle, so a run that is reset midway
    // doesn't report that it finished.
    plays_ = false;
    for (SlotMachineNumberCtrl* each : Reels()) {
      each->reel.Rest(0);
      each->Show();
    }
    lamps->PlayLightPointMove();
  }
  void Play() {
    plays_ = true;
    for (SlotMachineNumberCtrl* each : Reels()) each->reel.Start();
    lamps->LightPointMoveSpeedUp();
  }
  void SetRewardValue(int32_t value) {
    const auto& reels = Reels();
    // Digits are dealt from the last reel backwards: 1205 on five reels sets 5, 0, 2, 1 and then
    // 0, which reads 01205. A value with more digits than there are reels would lose its highest
    // ones.
    for (auto each = reels.rbegin(); each != reels.rend(); ++each, value /= 10)
      (*each)->reel.SetTarget(value % 10);
  }
  bool IsPlaying() const { return plays_; }

  void OnUpdate() override {
    if (!plays_) return;
    const float seconds = CappedDelta();
    bool moves = false, may_stop = true;
    // The first reel is always allowed to stop, a later one only once the reel before it has
    // slowed down. The flag is read after Move, so a reel that slows in this frame frees the next
    // one in the same frame.
    for (SlotMachineNumberCtrl* each : Reels()) {
      each->reel.Move(seconds, may_stop);
      each->Show();
      moves |= each->reel.Moves();
      may_stop = each->reel.HasSlowedDown();
    }
    plays_ = moves;
    if (!moves) lamps->PlayTwinkle(onFinished);
  }

 private:
  const std::vector<SlotMachineNumberCtrl*>& Reels() {
    // Looked up once and then kept. The order in which the children are found decides which digit
    // each reel shows.
    if (reels_.empty()) reels_ = node().GetComponentsInChildren<SlotMachineNumberCtrl>();
    return reels_;
  }

  Field<NeonLampAnimation> lamps{"lamps"};
  std::vector<SlotMachineNumberCtrl*> reels_;
  bool plays_ = false;
};

// A slot machine for gems, which gets dearer with each play of the day.
class BettingPanel : public PanelOf<panels::BettingPanel>, public BettingScreen {
 public:
  void OnOpen() override {
    Keep(ScreenSlot<BettingScreen>::Fill(*this));
    machine->onFinished = {this, &BettingPanel::OnSlotRunFinished};
    // Cleared before the watch, because Redraw does nothing while it is set.
    playing_ = false;
    rewardDialog->node().SetActive(false);
    machine->Reset();
    Watch(EmDataType::BettingData, &BettingPanel::Redraw);
    AskWith(&BettingPanel::Ask);
  }
  // A run cut off by closing doesn't get to OnSlotRunFinished, so its win is booked here.
  void OnClose() override { BettingLogic::TellAndBookWin(); }

  void OnPlayRewardReceived(int32_t diamond) override {
    if (!playing_)
      return BettingLogic::TellAndBookWin();  // it was won before the screen was closed and opened again
    machine->SetRewardValue(diamond);
    // The text is filled in early but stays hidden with the dialog until the run has finished.
    labelReward->SetText(Format("{0:N0}", diamond));
  }
  void OnDrawFailed() override {
    playing_ = false;
    machine->Reset();
    Redraw();
  }

  void OnPlayBtnClicked() {
    if (playing_) return;
    if (!row_) return Toast("Betting_lable_time_1");
    if (Event().surpluscount < 1) {
      const std::string way = MorePlays();
      return way.empty() ? Toast("Betting_AllPlayed") : UIPopTipsManager::PopText(way);
    }
    const Cost cost(EItemType::Diamond, 0, row_->useUp);
    if (!cost.Check()) return;
    // Set before Draw, since an answer counts as the win of this run only while playing_ is on.
    playing_ = true;
    PullLever();
    machine->Play();
    BettingLogic::Draw(row_->useUp);
  }
  void OnRewardDialogClicked() {
    rewardDialog->Show(false);
    UIMoneyPanel::PlayYuanBaoEffect();
    // The lock has to go before Redraw, which then catches up on changes held back during the run.
    playing_ = false;
    machine->Reset();
    Redraw();
  }

 private:
  void Ask() { BettingLogic::OnPanelOpened(); }
  static const GC_Get_MammonInfo_Msg& Event() { return *BettingLogic::State().bettingData; }
  // At which VIP level there are further plays today; empty at the highest.
  static std::string MorePlays() {
    const auto level = BettingLogic::GetNextMoreMammonVip();
    return level ? TextOf("Betting_InsufficientVIP", level->vipLv) : "";
  }

  void Redraw() {
    if (playing_) return;  // the result must not be told before the reels stand
    listGrid->SetInfoList(BettingLogic::State().playerBettingMsgList, bettingItem);
    SetData();
  }
  void SetData() {
    const auto function =
        NewFunctionTemplateVODataCenter::GetTemplateVO(BettingLogic::State().functionID, false);
    if (function) title->SetText(TextOf(function->functionNameLang));
    const int32_t plays_a_day = RoleDataCenter::GetVipPrivilegeTemplateVo()->mammon;
    const int32_t played = plays_a_day - Event().surpluscount;
    const Deadline end = BettingLogic::State().end;
    time->SetActive(!end.Passed());
    activities::ShowTimeLeft(*countdown, end.End());
    // Rows are numbered by play of the day: with 5 plays a day and 3 left, 2 are played and row 3
    // is next. With none left, row 6 is looked up; if it exists, the page stays on with the button
    // off and names the VIP level that brings more plays, if there is one.
    row_ = end.Passed() ? nullptr : mammonTemplateVODataCenter::GetTemplateVO(played + 1, false);
    activityEnabePage->SetActive(bool(row_));
    activityDisablePage->SetActive(!row_);
    labelTotalIncome->SetText(Format("{0:N0}", Event().totaldiamond));
    rests->SetText(TextOf(end.Passed() ? "Betting_lable_time_1" : "Betting_AllPlayed"));
    // What follows reads row_, so the texts that are needed without it are set above.
    if (!row_) return;
    const bool may_play = Event().surpluscount > 0;
    price->Show({EItemType::Diamond, 0, row_->useUp});
    price->node().SetActive(may_play);
    playBtn->SetIsEnabled(may_play);
    labelPossibleReward->SetText(may_play ? TextOf("Betting_Between", row_->lowerLimit1, row_->upperLimit5)
                                          : TextOf("Betting_AllPlayed"));
    labelInsufficientVIP->SetText(may_play ? TextOf("Betting_PlaysLeft", Event().surpluscount) : MorePlays());
  }

  void PullLever() {
    // The lever jumps to its pulled angle and takes half a second to swing back.
    lever->SetAngles({0, 0, -38});
    TweenRotation::Start(*lever, 0.5f, {0, 0, 0});
  }
  void OnSlotRunFinished() {
    BettingLogic::BookWin();
    rewardDialog->Show(true);
  }

  Field<UILabel> title{"title"};
  Field<Node> activityEnabePage{"activityEnabePage"};
  Field<Node> activityDisablePage{"activityDisablePage"};
  Field<UILabel> rests{"rests"};
  Field<SlotMachineAnimationCtrl> machine{"machine"};
  Field<Node> lever{"lever"};
  Field<PriceCtrl> price{"price"};
  Field<UIButton3> playBtn{"playBtn"};
  Field<UILabel> labelPossibleReward{"labelPossibleReward"};
  Field<UILabel> labelInsufficientVIP{"labelInsufficientVIP"};
  Field<Node> time{"time"};
  Field<UICountDownTimer> countdown{"countdown"};
  Field<UILabel> labelTotalIncome{"labelTotalIncome"};
  Field<InnerDialog> rewardDialog{"rewardDialog"};
  Field<UILabel> labelReward{"labelReward"};
  Field<UISuperGrid> listGrid{"listGrid"};
  Field<BettingItemCtrl> bettingItem{"bettingItem"};
  Ptr<const mammonTemplateVO> row_;  // the next play of the day; null once the event or its plays have ended
  bool playing_ = false;             // until the player has seen the win
};

const ComponentClass<SlotMachineNumberCtrl> kReel;
const ComponentClass<SlotMachineAnimationCtrl> kMachine;
const PanelClass<BettingPanel, &BettingPanel::OnPlayBtnClicked, &BettingPanel::OnRewardDialogClicked> kPanel(
    panels::BettingPanel);
const PanelSample kSample(panels::BettingPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::betting
