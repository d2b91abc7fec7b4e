/*
 * Fills three layouts of the activity centre: a list of rewards with a hero each, a bare way to
 * somewhere, and a notice whose button appears after a wait. A CentrePage ties each layout to a
 * kind of activity, and the base calls Fill when the player comes and again with each new detail.
 * Fill may run before any detail is there, so the views test it for null before reading it. Their
 * own click handlers read the activity anew instead of keeping what Fill worked out.
 */
#include "data/go_to.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "enums/activities.h"
#include "features/activities/goals.h"
#include "features/activities/public/activity_view.h"
#include "shell/event_date.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "widgets/heroes/hero_portrait.h"

namespace game::activities {
namespace {

// What recruiting one of these heroes brings. Whatever is ready is collected at once.
class HeroAwardsView : public ActivityView {
 public:
  // The request names the activity but no entry, so the button for everything and the button of a
  // single row can share it.
  void OnGetAllReward() { ActivityCGMessage::CG_Activity_GetReward(type(), activityId(), true); }

 private:
  // An entry's `progress` is the hero's id here, as text. The result may be null; then the title
  // stays empty and the portrait is hidden.
  static Ptr<const HeroTemplateVO> HeroOf(const ActivityItemBean& item) {
    return HeroTemplateVODataCenter::GetTemplateVO(IntOrZero(item.progress), true);
  }

  void Fill() override {
    std::vector<RewardLine> lines;
    for (const auto& item : activity()->Items()) {
      const auto hero = HeroOf(*item);
      lines.push_back({.id = item->activityItemId,
                       .title = hero ? TextOf(hero->nameType) : "",
                       .rewards = item->itemRewardList,
                       .state = StateOf(item->rewardState, WayTo(item->jumpTo)),
                       .entry = item});
    }
    rewards->onCollect = [this](const RewardLine&) { OnGetAllReward(); };
    rewards->onGo = [](const RewardLine& line) { GoTo(line.entry.As<ActivityItemBean>()->jumpTo); };
    // An entry without a hero switches the portrait off here. Inactive nodes are searched, too, or
    // a row filled a second time would not find its portrait again.
    rewards->onRow = [](const RewardLine& line, Node& row) {
      const auto hero = HeroOf(*line.entry.As<ActivityItemBean>());
      const auto portrait = row.GetComponentInChildren<HeroPortraitCtrl>(Inactive::Include);
      portrait->node().SetActive(hero != nullptr);
      if (hero) portrait->SetPortrait(*hero);
    };
    rewards->Show(lines);
    take_all->SetIsEnabled(std::ranges::count(lines, RewardState::Collect, &RewardLine::state) > 0);
    const auto& detail = activity()->activityItemDetail;
    // Has to come before the return, so that rewards shown earlier disappear while there is no
    // detail.
    globalRewardRoot->SetActive(detail && !detail->globalRewardList->empty());
    if (!detail) return;
    globalRewards->ShowAwards(detail->globalRewardList);
    CountDownTo(detail->endTime, AtEnd::Remove);
  }

  Field<RewardList> rewards{"rewards"};
  Field<UIButton3> take_all{"takeAll"};
  Field<Node> globalRewardRoot{"globalRewardRoot"};
  Field<AwardGridCtrl> globalRewards{"globalRewards"};
};
const ComponentClass<HeroAwardsView, &HeroAwardsView::OnGetAllReward> kHeroAwardsView;
const CentrePage kHeroAwardsPage("ActivityHeroAwards", {ActivtyTemplateType::Recruit_HeroAward});

// The way to where something is going on, and nothing else.
class JumpView : public ActivityView {
 public:
  void OnJumpClick() {
    if (activity()->activityJumpDetail) GoTo(activity()->activityJumpDetail->jumpTo);
  }

 private:
  void Fill() override {
    constexpr int32_t kWithoutEnd[] = {27, 31};  // an entry's activityType: those that run for ever
    const auto& detail = activity()->activityJumpDetail;
    // With a detail, an activityType of 27 gives false and hides the clock, while 26 gives true
    // and starts it.
    const bool ends = detail && !Contains(kWithoutEnd, activity()->activityListData->activityType);
    countDownTimer->node().Parent()->SetActive(ends);
    if (ends) CountDownTo(detail->endTime, AtEnd::Nothing);
  }
};
const ComponentClass<JumpView, &JumpView::OnJumpClick> kJumpView;
const CentrePage kJumpPage("ActivityJump", {ActivtyTemplateType::Jump});

// A time in which the mines bring more. The way there opens after a while.
class MineralView : public ActivityView {
 public:
  void OnJumpButtonClick() {
    const ProgressParts parts(Param(), '|');
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID{parts.Int(kFunction)}))
      GoTo(parts.Text(kPanel));
  }

 private:
  // The order of the parts in `param`: "Shop|12|600|50" would lead to the panel Shop once function
  // 12 is open, after a wait of 600, and promise a bonus of 50.
  enum ParamPart : size_t { kPanel, kFunction, kWait, kBonus };

  // A view into the first entry's own string, so use it at once and do not keep it beyond the
  // activity's entries. Empty without entries.
  std::string_view Param() const {
    return activity()->Items().empty() ? std::string_view() : activity()->Items().front()->param;
  }
  void Fill() override {
    titleLabel->SetGradient(true, Color::Hex(0xFFFBD4), Color::Hex(0xFFD25A));
    titleLabel->SetEffect(LabelEffect::Outline);
    titleLabel->SetEffectColor(Color::Hex(0x08525D));
    const std::string_view param = Param();
    const ProgressParts parts(param, '|');
    bonus->SetText(param.empty() ? "" : TextOf("DoubleGoldEvent_des_02", PercentText(parts.Int(kBonus))));
    const int32_t picture = PictureOf(*activity(), ActivityPicture::View);
    view->node().Parent()->SetActive(picture > 0);
    if (picture > 0) view->SetTexture(picture);
    const auto& detail = activity()->activityItemDetail;
    // The wait is told relative to the arrival of the detail. Setting the deadline at each Fill
    // would push the opening back every time the same detail is shown again.
    if (detail != told_) opens_ = Deadline::In(parts.Long(kWait));  // else another event has told something
    told_ = detail;
    const bool waits = !opens_.Passed();
    countDownTimer->node().Parent()->SetActive(waits);
    jumpButton->SetActive(!waits && !param.empty());
    if (waits) countDownTimer->StartCountDown(opens_, {this, &MineralView::EndOfCountDown});
    if (detail)
      activityNotice->SetText(Join(EventDate(detail->startTime), " – ", EventDate(detail->endTime)));
  }
  // Makes the same swap of clock and button as Fill does after the wait, without needing a new
  // detail.
  void EndOfCountDown() {
    countDownTimer->node().Parent()->SetActive(false);
    jumpButton->SetActive(true);
  }

  // The detail for which opens_ was last set.
  Shared<GC_Show_ActivityDetail_Msg> told_;
  Deadline opens_;
  Field<UITextureCtrl> view{"view"};
  Field<UILabel> bonus{"bonus"};
  Field<Node> jumpButton{"jumpButton"};
};
const ComponentClass<MineralView, &MineralView::OnJumpButtonClick> kMineralView;
const CentrePage kMineralPage("ActivityMinerals", {ActivtyTemplateType::MineralDoubleAward});

}  // namespace
}  // namespace game::activities
