/*
 * Runs the thank-you event: three rewards to claim, a prize draw over seven days and a bag at the
 * end. Clicks only send requests; new data redraws the panel, and the draw's answer starts the
 * animation through the screen interface. During the animation each open day rolls in its own cell
 * while the panel waits for a time computed from the same constants, so the two must be changed
 * together. A flag holds back the redraw of the days until the rolls are over, and the prizes are
 * kept until they have been shown once.
 */
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/offers/great_feedback.h"
#include "data/role/role_data_center.h"
#include "data/system/server_day.h"
#include "data_types/FeedbackPlay.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/offers/public/box_row.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationGreatFeedbackPanel.h"
#include "shell/event_date.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::offers {
namespace {

constexpr int32_t kDays = 7;
// Roll and the waiting time in Draw both multiply the pool's size by this.
constexpr int32_t kRounds = 3;                   // of each cell through all that may be drawn
constexpr double kFlicker = 0.2, kApart = 0.05;  // seconds
// The numbers are sent to the server, so the order matters: kForDays is 1, kForVip 3, kDraw 4 and
// kBag 5.
enum Claim : int32_t { kForDays = 1, kForLevel, kForVip, kDraw, kBag };  // how requests name the rewards

GreatFeedbackState& Thanks() { return GreatFeedbackDataCenter::State(); }

// A day of the draw.
class UIOperationFeedbackAwardCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto day = Data<GreatFeedbackGridBean>();
    // A day has three looks: shaded while it is not open, waiting when it is open without a
    // reward, and otherwise showing its reward.
    imgShade->SetActive(!day->isOpen);
    labDay->SetText(day->day);
    waiting->SetActive(day->isOpen && !day->rewardData);
    awardCtrl->node().SetActive(!!day->rewardData);
    if (day->rewardData) awardCtrl->SetRewardData(day->rewardData);
  }
  // Shows prizes at random before it stops at the one that was drawn.
  Routine Roll(Shared<RewardData> drawn) {
    // Clicks on the award are off while it shows random prizes and come back when the roll has
    // ended.
    awardCtrl->isOnClick = false;
    waiting->SetActive(false);
    awardCtrl->node().SetActive(true);
    const auto& pool = Thanks().drawPoolList;
    const auto size = static_cast<int32_t>(pool.size());
    // A pool of 10 gives 30 changes at 0.2 seconds, so 6 seconds. An empty pool skips the loop,
    // and with it the random pick.
    for (int32_t step = 0; step < size * kRounds; ++step) {
      awardCtrl->SetRewardData(pool[static_cast<size_t>(world().Chance().Int(0, size))]);
      co_await Seconds(kFlicker);
    }
    // Without a drawn prize the last one shown stays.
    if (drawn) awardCtrl->SetRewardData(drawn);
    awardCtrl->isOnClick = true;
  }

 private:
  Field<Node> imgShade{"shade"};
  Field<Node> waiting{"waiting"};  // for the draw
  Field<AwardCtrl> awardCtrl{"award"};
  Field<UILabel> labDay{"day"};
};
const ComponentClass<UIOperationFeedbackAwardCtrl> kDayCell;

// Thanks to those who have played for long: for their days, their level and their VIP level, and a draw on
// each of seven days with a bag at the end.
class UIOperationGreatFeedbackPanel : public PanelOf<panels::OperationGreatFeedbackPanel>,
                                      public GreatFeedbackScreen {
 public:
  void OnOpen() override {
    if (activities::LeaveIfOver(*this, ActivityType::FEEDBACK)) return;
    Keep(ScreenSlot<GreatFeedbackScreen>::Fill(*this));
    // A draw that was cut short by closing could have left the flag set, and then the days would
    // never be filled.
    drawing_ = false;
    GreatFeedbackDataCenter::InitDrawPoolList();
    Watch(EmDataType::FeedbackPlay, &UIOperationGreatFeedbackPanel::UpdatedFeedbackUI);
    AskWith(&UIOperationGreatFeedbackPanel::Ask);
  }
  void OnClose() override { ShowFound(); }  // on days that were still rolling
  void OnFeedbackDayRaffleClick() { ActivityCGMessage::CG_Get_FeedBack_Award(kDraw, true); }
  void OnFeedbackBoxClick() { ActivityCGMessage::CG_Get_FeedBack_Award(kBag, true); }

  void StartDrawAnim() override { StartRoutine(Draw()); }

 private:
  void Ask() { ActivityCGMessage::CG_Show_FeedBack_Data(true); }
  void UpdatedFeedbackUI() {
    const auto& shown = Thanks().feedbackMsg;
    content->SetActive(!!shown);
    if (!shown) return;
    const std::string began = DateText(RoleDataCenter::Info().creatTime);
    const auto line = [](Claim claim, std::string title, const auto& list, int32_t status) {
      Rewards rewards;
      for (const auto& reward : list)
        rewards.emplace_back(reward->rewardKind, reward->rewardId, reward->rewardCount);
      // Status 0 means that the reward can be claimed, anything else that it has been. The claim's
      // number becomes the line's id and comes back in onCollect.
      return RewardLine{.id = claim,
                        .title = std::move(title),
                        .rewards = std::move(rewards),
                        .state = RewardLine::StateOf(status == 0, status != 0)};
    };
    // The message gives no amount for the VIP reward, so the diamonds are made with a count of 0.
    const std::vector gems_of_untold_number = {MakeRewardData({EItemType::Diamond, 0, 0})};
    claims->onCollect = [](const RewardLine& claim) {
      ActivityCGMessage::CG_Get_FeedBack_Award(claim.id, true);
    };
    claims->Show(
        {line(kForDays, TextOf("Feedback_time_time_des", began, shown->timeDay), Thanks().timeAwardList,
              shown->timeStatus),
         line(kForLevel, TextOf("Feedback_level_time_des", shown->timeDay, RoleDataCenter::GetLevel()),
              Thanks().levelAwardList, shown->levelStatus),
         line(kForVip, TextOf("Feedback_vip_time_des", RoleDataCenter::Info().vipLv), gems_of_untold_number,
              shown->vipStatus)});
    activities::CloseAtEnd(*countDownTimer, shown->lastTime.End());
    // The claims and the countdown above stay current during a roll. Filling the grid now would
    // write over the cells that are rolling, so Draw calls this method again once it has cleared
    // the flag.
    if (drawing_) return;  // the days are drawn after the last roll
    GreatFeedbackDataCenter::ShowDrawnAwards();
    days->SetInfoList(Thanks().feedbackGridBeanList, day);
    ShowDraw();
  }

  void ShowDraw() {
    const GC_Show_FeedBack_Data_Msg& shown = *Thanks().feedbackMsg;
    const bool all_drawn = shown.drawNum >= kDays, can_draw_today = shown.drawStatus == 0;
    // Counts today's draw as if it were already made. After 3 draws with one open today this is 4,
    // and the text names day 5. After 6 with one open it is 7, so no further day is announced.
    const int32_t after_today = shown.drawNum + (can_draw_today ? 1 : 0);
    // The next draw comes with the next day, so it is announced only if that day begins before the
    // event ends.
    const Deadline tomorrow = Deadline::In(TimeToNextDay().count());
    const bool draws_tomorrow =
        after_today < kDays && activities::ComesBefore(tomorrow, shown.lastTime.End());
    drawn->SetText(all_drawn        ? TextOf("Feedback_draw_time_des", shown.drawNum)
                   : draws_tomorrow ? TextOf("Feedback_draw_grid_des", after_today + 1)
                                    : "");
    btnFeedbackRaffle->SetIsEnabled(can_draw_today && !all_drawn);
    // The bag needs all seven draws and must not have been taken; a giftStatus other than 0 shows
    // it open.
    const bool bag_ready = shown.giftStatus == 0 && shown.drawNum == kDays;
    giftBagOpen->SetActive(shown.giftStatus != 0);
    giftBagClose->SetActive(shown.giftStatus == 0);
    btnGiftBag->SetIsEnabled(bag_ready);
    bag_ready ? effect->Play() : effect->Stop();
  }

  // All open days are drawn anew, one shortly after the other.
  Routine Draw() {
    // Set before the first wait, so that data arriving during the rolls does not redraw the days.
    drawing_ = true;
    btnFeedbackRaffle->SetIsEnabled(false);
    // Keeps the list twice: found_ for the popup, and a local share that stays valid across the
    // waits even if closing the panel empties found_.
    const auto rewards = found_ = Thanks().feedBackDrawAwardMsg->drawRewardList;
    const int32_t open = Thanks().gridOpenNum;
    for (int32_t place = 0; place < open; ++place) {
      // The grid may have no cell for a day. That day is passed over, but its wait is kept, so the
      // timing stays the same.
      const auto cell = days->GetItemObjectByDataIndex(place);
      if (cell)
        cell->StartRoutine(static_cast<UIOperationFeedbackAwardCtrl&>(*cell).Roll(EntryAt(*rewards, place)));
      co_await Seconds(kApart);
    }
    // One change more than a cell makes, as a margin. With a pool of 10 and 2 open days, rolls is
    // 31 and the wait is 0.1 + 6.2 = 6.3 seconds, while the last cell needs 6.
    const auto rolls = static_cast<double>(Thanks().drawPoolList.size()) * kRounds + 1;
    co_await Seconds(kApart * open + rolls * kFlicker);
    // Must be cleared before the update, which would otherwise return early and leave the days
    // undrawn and the button disabled.
    drawing_ = false;
    UpdatedFeedbackUI();
    ShowFound();
  }
  // Emptying found_ in the same step keeps the same prizes from being announced both after the
  // draw and on closing.
  void ShowFound() { CommonRewardPanel::Show(std::exchange(found_, nullptr)); }

  Field<Node> content{"content"};
  Field<RewardList> claims{"claims"};
  Field<UILabel> drawn{"drawn"};
  Field<UIButton3> btnFeedbackRaffle{"draw"};
  Field<Node> giftBagOpen{"bagOpen"};
  Field<Node> giftBagClose{"bagClosed"};
  Field<UIButton3> btnGiftBag{"bag"};
  Field<UIParticleEffect> effect{"bagEffect"};
  Field<UISuperGrid> days{"dayGrid"};
  Field<UIOperationFeedbackAwardCtrl> day{"dayCell"};
  Field<UICountDownTimer> countDownTimer{"timeLeft"};
  bool drawing_ = false;
  Shared<List<Shared<RewardData>>> found_;  // until it is told
};
const PanelClass<UIOperationGreatFeedbackPanel, &UIOperationGreatFeedbackPanel::OnFeedbackDayRaffleClick,
                 &UIOperationGreatFeedbackPanel::OnFeedbackBoxClick>
    kThanksPanel(panels::OperationGreatFeedbackPanel);
const PanelSample kThanksSample(panels::OperationGreatFeedbackPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::offers
