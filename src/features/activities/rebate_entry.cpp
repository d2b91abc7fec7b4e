#include "core/deadline.h"
#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/rebate_steps.h"
#include "data_types/OperationActivityShowList.h"
#include "data_types/RechargeRebateOperationActivityShowItemDetail.h"
#include "engine/ui/label.h"
#include "enums/activities.h"
#include "framework/panels/screen_part.h"
#include "panels/UIRechargeRebateOperationPanel.h"
#include "shell/texts.h"
#include "tables/rows/activities.h"

namespace game::activities {
namespace {

// The button that leads to the gem rebate, which gives back gems for money spent; it is there while that
// event runs. Beside it somebody talks about it; in shops he names what the player has paid. The piece is
// `RebateEntry`.
class RechargeRebateEnter : public ScreenPart {
 public:
  Field<bool> isClick{"isClick", false};          // silent until a tap, each of which brings the next line
  Field<bool> showsAmount{"showsAmount", false};  // for shops

  void OnEnable() override {
    line_ = 0;
    bubble->SetActive(false);
    Watch(EmDataType::OperationActivityShowList, &RechargeRebateEnter::Redraw);
    Watch(EmDataType::RechargeRebateOperationActivityShowItemDetail, &RechargeRebateEnter::Redraw);
    AskWith(&RechargeRebateEnter::Ask);
    if (!isClick) StartRoutine(Talk());
  }
  void OnDisable() override {
    ScreenPart::OnDisable();
    CancelCalls();
  }
  void OnClick() {
    if (!isClick) return Open(panels::UIRechargeRebateOperationPanel);
    StopRoutines();
    StartRoutine(Answer());
  }

 private:
  static constexpr double kAnswerTime = 5;

  void Ask() {  // only its detail tells whether something can be collected
    if (ActivityDetails::IsShowRechargeRebate())
      ActivityDetails::RequestActivityDetail(ActivityType::RECHARGE_REBATE_ACTIVITY);
  }
  void Redraw() {
    const auto rebate = ListedActivities::GetActivityByTYpe(ActivityType::RECHARGE_REBATE_ACTIVITY);
    const bool open = ActivityDetails::IsShowRechargeRebate() && !rebate->HasEnded();
    entry->SetActive(open);
    ready->SetActive(ActivityDetails::HasRebateToCollect());
    CancelCall(&RechargeRebateEnter::End);
    if (!open) return;
    const int64_t left = rebate->activityListData->endTime - ServerNow();
    if (left > 0) CallLater(&RechargeRebateEnter::End, static_cast<double>(left) / 1000);
    const int32_t paid = ActivityDetails::GetRechargeRebateMoneyCount();
    if (!showsAmount || paid == 0) return;
    StopRoutines();
    Say(TextOf("RechargeRebate_08", kRebateSumHidden.Get() ? std::string(kHiddenSum) : Join(paid)));
  }
  void End() {
    ListedActivities::RemoveEnded();
    Redraw();  // the clocks may differ a little
  }

  void Say(const std::string& text) {
    label->SetText(text);
    bubble->SetActive(true);
  }
  Ptr<const talkTemplateVO> NextLine() {
    const auto lines = talkTemplateVODataCenter::All();
    return lines.empty() ? nullptr : &lines[line_++ % lines.size()];
  }
  Routine Talk() {
    while (const auto line = NextLine()) {
      Say(TextOf(line->talkLanguage));
      co_await Seconds(std::max(1, line->talkTime) / 1000.0);
      bubble->SetActive(false);
      co_await Seconds(std::max(1, line->talkCd) / 1000.0);
    }
  }
  Routine Answer() {
    if (const auto line = NextLine()) Say(TextOf(line->clickLanguage));
    co_await Seconds(kAnswerTime);
    bubble->SetActive(false);
  }

  Field<Node> entry{"entry"};
  Field<Node> ready{"ready"};
  Field<Node> bubble{"bubble"};
  Field<UILabel> label{"words"};
  size_t line_ = 0;
};
const ComponentClass<RechargeRebateEnter, &RechargeRebateEnter::OnClick> kRebateEntry;

}  // namespace
}  // namespace game::activities
