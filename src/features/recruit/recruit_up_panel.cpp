/*
 * Shows a popup with two favoured heroes, their chances and the period of the activity. Opening it
 * hides both hero slots, starts watching for the activity's detail and then asks for it; the
 * arriving detail fills the slots and sets the timer. If the activity is not running, the popup
 * closes itself. Its button leads on to the recruit panel when the opener allows it.
 */
#include "core/numbers.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/gift_offers.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "engine/text.h"
#include "engine/ui/label.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/recruit/public/featured.h"
#include "features/recruit/recruit_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/RecruitPanel.h"
#include "panels/UIHeroRecruitUpPopPanel.h"
#include "shell/percent.h"
#include "tables/rows/recruit.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::recruit {
namespace {

// Announces the two heroes who are drawn more often for a time.
class UIHeroRecruitPopPanel : public PanelOf<panels::UIHeroRecruitUpPopPanel> {
 public:
  void OnOpen(bool leadsThere) override {
    gotoBtn->SetActive(leadsThere);
    // Both slots stay hidden until the detail arrives, so no placeholder hero is seen meanwhile.
    hero_1->SetShown(false);
    hero_2->SetShown(false);
    // Watching starts before asking, so that the answer cannot come in unnoticed.
    Watch(EmDataType::OperationActivityShowItemDetail, &UIHeroRecruitPopPanel::RefreshItemDetail);
    AskWith(&UIHeroRecruitPopPanel::Ask);
  }
  void OnJumpClick() {
    if (CheckNoDebt(kRecruitFunction)) Open(panels::RecruitPanel);
  }

 private:
  void Ask() {
    // Without a running activity no request is sent, so there would be no answer to fill the
    // popup.
    if (!RequestRecruitUpActivityData()) ClosePanel();
  }
  void RefreshItemDetail() {
    const auto activity = ListedActivities::GetActivityByTYpe(ActivityType::NEWLIMIT_RECRUIT);
    // The handler is told nothing about what changed, so it looks the activity up again and waits
    // on if its detail is still missing.
    if (!activity || !activity->activityItemDetail) return;
    const auto detail = activity->activityItemDetail;
    // The label shows the fixed period instead of the time left, which is why the first parameter
    // is ignored. The text is built once and kept in the callback.
    countDownTimer->SetShowTimeFunc([period = PeriodText("heroUP2", detail->startTime, detail->endTime)](
                                        int64_t, UILabel& label) { label.SetText(period); });
    // The timer is still needed to close the popup when the activity ends.
    activities::CloseAtEnd(*countDownTimer, detail->endTime);
    const auto heroes = GiftOffers::OpenRecruitUp();
    // With fewer than two heroes no slot is filled, though the period above is already set.
    if (!heroes || heroes->size() < 2) return;
    for (const auto& entry : *heroes) {
      // The slot is chosen by the row's position, not by the order of the list. An entry without a
      // row, or with a position other than 0 or 1, is passed over and leaves its slot as it was.
      const auto row = heroUpTemplateVODataCenter::GetTemplateVO(entry->itemId, false);
      constexpr int32_t kFirstPlace = 0, kSecondPlace = 1;
      if (!row || (row->position != kFirstPlace && row->position != kSecondPlace)) continue;
      (row->position == kFirstPlace ? *hero_1 : *hero_2)
          .Show({.texture = row->texture,
                 .name = row->name,
                 .chance = PercentText(MUtils::PraseInt(entry->comParam)),
                 .place = {static_cast<float>(row->distanceLeft1), static_cast<float>(row->distanceTop1), 0},
                 .scale = static_cast<float>(row->gain1),
                 .mirrored = row->image == 0});
    }
  }

  Field<UICountDownTimer> countDownTimer{"countDownTimer"};
  Field<FavouredHeroSlot> hero_1{"hero_1"};
  Field<FavouredHeroSlot> hero_2{"hero_2"};
  Field<Node> gotoBtn{"gotoBtn"};
};

const PanelClass<UIHeroRecruitPopPanel, &UIHeroRecruitPopPanel::OnJumpClick> kRecruitUpPanel(
    panels::UIHeroRecruitUpPopPanel);
// The argument is leadsThere, so the sample includes the button.
const PanelSample kRecruitUpSample(panels::UIHeroRecruitUpPopPanel,
                                   {.player = "patron", .args = [] { return Args{true}; }});

}  // namespace
}  // namespace game::recruit
