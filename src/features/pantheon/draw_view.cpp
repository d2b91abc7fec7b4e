/*
 * Runs the page on which statue parts are drawn, one or ten at a time, for free or at a price.
 * Showing the page draws what is already known, subscribes to updates and then asks for fresh
 * data; hiding it ends the subscriptions. A tap only sends a request: the results come back as an
 * update, which opens the result panel at once or after a short effect. The page also lists the
 * chances of a draw and, while an offer is open, the statues it favours.
 */
#include "core/deadline.h"
#include "data/activities/activity_list.h"
#include "data/activities/gift_offers.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/OperationActivityShowList.h"
#include "data_types/PantheonDrawCardDataUpdate.h"
#include "data_types/PantheonDrawCardResultDataUpdate.h"
#include "engine/ui/toggle.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "features/pantheon/rules.h"
#include "features/recruit/public/featured.h"
#include "features/recruit/public/recruit_page.h"
#include "framework/panels/inner_dialog.h"
#include "panels/StatueFrameUPPanel.h"
#include "panels/UIPantheonMainUIPanel.h"
#include "panels/UIStatueRecruitResultPanel.h"
#include "protocol/activity.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"
#include "widgets/money/money_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::pantheon {
namespace {

// Used for both the effect, as 2 seconds, and the timer that opens the results, so the two end
// together.
constexpr int64_t kCeremony = 2000;  // milliseconds

// How likely a draw brings a thing.
class UIStatueFrameProbabilityItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto line = Data<StatueProbabilityData>();
    icon->SetImage(line->iconId);
    nameLab->SetText(TextOf(line->nameKey));
    probability->SetText(Percentage(line->probability));
  }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> nameLab{"nameLab"};
  Field<UILabel> probability{"probability"};
};

// Parts of statues on show turn up twice as often, in place of the most common ones.
std::vector<StatueProbabilityData> ChancesNow() {
  constexpr int32_t kLowestQuality = 2;
  auto lines = PantheonDataCenter::GetStatueProbabilityData();
  const auto offer = GiftOffers::OpenPantheonRecruitUp();
  if (!offer) return lines;
  for (const auto& reward : ItemsOf(offer->showInfo)) {
    const auto statue = statueTemplateVODataCenter::GetTemplateVO(reward->rewardId, false);
    const int32_t line = statue ? statue->quality - kLowestQuality : 0;
    if (line <= 0 || line >= std::ssize(lines)) continue;
    // The share is taken from the first line before it is doubled, which keeps the sum the same:
    // lines of 50 and 5 become 45 and 10, still 55. In the other order the first line would lose
    // 10.
    lines.front().probability -= lines[line].probability;
    lines[line].probability *= 2;
  }
  return lines;
}

// The tab of the wishing tree on which statue parts are drawn.
class UIStatueFramePanel : public recruit::RecruitTabPage {
 public:
  void ShowPanel() override {
    probabilityFrame->Show(false);
    // Shows what is known already, so the page does not stand empty until the answer to
    // AskForDraws arrives.
    ShowDraws();
    // The subscriptions come before the requests at the end, so that their answers find a
    // listener.
    subscriptions_.Listen(EmDataType::PantheonDrawCardDataUpdate, this, &UIStatueFramePanel::ShowDraws);
    subscriptions_.Listen(EmDataType::PantheonDrawCardResultDataUpdate, this,
                          &UIStatueFramePanel::ShowResults);
    const Callback<> show_event(this, &UIStatueFramePanel::ShowEvent);
    subscriptions_.Watch(EmDataType::OperationActivityShowItemDetail, show_event);
    subscriptions_.Watch(EmDataType::OperationActivityShowList, show_event);
    AskForDraws();
    // Only a nonzero id is asked about. The detail that comes back leads to ShowEvent through the
    // subscription above.
    if (const int32_t id = ListedActivities::GetActivityIdByType(ActivityType::PantheonRecruitUpActivity))
      ActivityCGMessage::CG_Show_ActivityDetail(id, false);
  }
  // Stops the page's own updates, countdown and effect. The timer started by ShowResults is not
  // touched, so results that are on their way still open.
  void HidePanel() override {
    subscriptions_.End();
    freeTimer->SetCounting(false);
    resultEffect->Stop();
  }

  void OnClickOneBtn() { Draw(1, isFree1_); }
  void OnClickTenBtn() { Draw(10, isFree10_); }
  void OnClickProbabilityShowBtn() {
    probabilityFrame->Show(true);
    // Worked out anew at each opening of the frame, so an offer that began or ended meanwhile is
    // taken into account.
    probabilityGrid->SetInfoList(ChancesNow(), probabilityItem);
  }
  void HideProbabilityFrame() { probabilityFrame->Show(false); }
  void OnClickGoToMain() {
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Pantheon))
      Open(panels::UIPantheonMainUIPanel);
  }
  void OnClickTipUp() { Open(panels::StatueFrameUPPanel, /*leadsThere=*/false); }

 private:
  static void Draw(int32_t draws, bool free) {
    // A free draw skips the price check, so it works without any currency. The flag is the one
    // from the last ShowDraws, the same that decided whether the button showed a price.
    if (free || DrawCost(draws).Check()) PantheonCGMessage::CG_Draw_Part(draws, true);
  }

  void ShowDraws() {
    const auto& state = PantheonDataCenter::State();
    const auto currency = Settings().statueSacrificeConsType;
    // Two numbers are read, the kind of item and its id, so a shorter setting leaves the money
    // display as it is.
    if (currency.size() > 1) moneyCtrl->InitMoney(EItemType{currency[0]}, currency[1]);
    // Until the state is known neither draw counts as free, and both buttons show their price. The
    // comparison is strict: with a free time of 1000, the draw is free from 1001 on.
    isFree1_ = state.drawsKnown && state.oneNextFreeTime < ServerNow();
    isFree10_ = state.drawsKnown && state.freeTenTaken == 0;
    oneCost->Show(DrawCost(1));
    tenCost->Show(DrawCost(10));
    oneCost->SetShown(!isFree1_);
    oneBtnFreeText->SetShown(isFree1_);
    tenCost->SetShown(!isFree10_);
    tenBtnFreeText->SetShown(isFree10_);
    freeTimer->SetCounting(!isFree1_);
    freeTimer->SetShown(state.drawsKnown);
    // Three cases: a free draw replaces the countdown with a fixed text, an unknown state leaves
    // the timer hidden, and otherwise it counts down to the next free draw. At the end it asks for
    // the state again, and the answer comes back into ShowDraws, which then offers the free draw.
    if (isFree1_) return freeTimer->SetText(TextOf("Pantheon_FreeNow"));
    if (!state.drawsKnown) return;
    freeTimer->ShowAs("statueTips60");
    freeTimer->AskAtEnd(Deadline::At(state.oneNextFreeTime), {this, &UIStatueFramePanel::AskForDraws});
  }
  void AskForDraws() { PantheonCGMessage::CG_Show_Draw_Part(true); }

  // What was drawn is shown even if this page has closed meanwhile.
  void ShowResults(const Value& count) {
    // An update whose value is not a 32-bit count opens nothing.
    if (!count.Is<int32_t>()) return;
    const bool skips = skipAnimToggle->Value();
    // Draws, count and the toggle are captured now, and the page itself is not. That is what lets
    // the timer below open the panel after the page has gone, and keeps a later draw or toggle
    // from changing what is shown.
    const auto open = [draws = LastDraws(), count = count.As<int32_t>(), skips] {
      Open(panels::UIStatueRecruitResultPanel, draws, count, !skips);
    };
    if (skips) return open();
    resultEffect->Play(kCeremony / 1000.0f, {});
    // The block on touches belongs to the timer's callback, not to the page, so it lasts through
    // the effect even if the page is hidden.
    StartLoginTimer("StatueDrawResults", kCeremony, [open, block = BlockTouches()] { open(); });
  }

  // An event that makes two statues likelier, one of each of the highest qualities.
  void ShowEvent() {
    constexpr int32_t kHigh = 5, kHighest = 6;
    const auto offer = GiftOffers::OpenPantheonRecruitUp();
    // Runs on each update of the activities, so the frame also disappears once the offer has
    // ended.
    pantheonRecuritUpFrame->SetActive(offer.has_value());
    if (!offer) return;
    for (const auto& reward : ItemsOf(offer->showInfo)) {
      const auto statue = statueTemplateVODataCenter::GetTemplateVO(reward->rewardId, false);
      // Only qualities 5 and 6 have a place: 5 goes to the first icon and 6 to the second. Of two
      // statues with the same quality, the later one stays.
      if (!statue || (statue->quality != kHigh && statue->quality != kHighest)) continue;
      const auto& icon = statue->quality == kHigh ? statueIcon_1 : statueIcon_2;
      icon->SetInfo({.imageID = statue->icon, .grade = statue->quality});
    }
    endTimerLab->SetText(recruit::PeriodText("statueUp3", offer->startTime, offer->endTime));
  }

  Field<InnerDialog> probabilityFrame{"probabilityFrame"};
  Field<UISuperGrid> probabilityGrid{"probabilityGrid"};
  Field<UIStatueFrameProbabilityItem> probabilityItem{"probabilityItem"};
  Field<UIMoneyCtrl> moneyCtrl{"moneyCtrl"};
  Field<UICountDownTimer> freeTimer{"freeTimer"};
  Field<UILabel> oneBtnFreeText{"oneBtnFreeText"};
  Field<UILabel> tenBtnFreeText{"tenBtnFreeText"};
  Field<PriceCtrl> oneCost{"oneCost"};
  Field<PriceCtrl> tenCost{"tenCost"};
  Field<UIToggle> skipAnimToggle{"skipAnimToggle"};
  Field<UIParticleEffect> resultEffect{"resultEffect"};
  Field<Node> pantheonRecuritUpFrame{"pantheonRecuritUpFrame"};
  Field<UIIconCtrl> statueIcon_1{"statueIcon_1"};
  Field<UIIconCtrl> statueIcon_2{"statueIcon_2"};
  Field<UILabel> endTimerLab{"endTimerLab"};
  // Holds the page's listeners together, so that HidePanel can end them in one step.
  Subscriptions subscriptions_;
  // Set by ShowDraws and read by the taps, so button and request agree on what is free.
  bool isFree1_ = false, isFree10_ = false;
};

const ComponentClass<UIStatueFrameProbabilityItem> kProbabilityClass;
const ComponentClass<UIStatueFramePanel, &UIStatueFramePanel::OnClickOneBtn,
                     &UIStatueFramePanel::OnClickTenBtn, &UIStatueFramePanel::OnClickProbabilityShowBtn,
                     &UIStatueFramePanel::HideProbabilityFrame, &UIStatueFramePanel::OnClickGoToMain,
                     &UIStatueFramePanel::OnClickTipUp>
    kFrameClass;

}  // namespace
}  // namespace game::pantheon
