/*
 * Fills event pages whose buttons lead to other places or collect rewards, and a separate panel
 * for featured statues. For announcements, the table kAnnouncements joins an event type with its
 * period text, the function that collects what is featured and the one that opens the way there;
 * AnnouncementView finds its row by the current event. The views read the event's data in Fill()
 * and again when a button is clicked, so they keep no copy of it. Details may be missing at first,
 * and several views then hide the parts that depend on them.
 */
#include <algorithm>

#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/gift_offers.h"
#include "data/go_to.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/recruit/recruit_egg.h"
#include "data/role/role_data_center.h"
#include "features/activities/goals.h"
#include "features/activities/public/activity_view.h"
#include "features/recruit/public/featured.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DirectionalRecruitPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/StatueFrameUPPanel.h"
#include "shell/format_time.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/recruit.h"
#include "tables/rows/statues.h"
#include "widgets/heroes/hero_portrait.h"

// Pages that tell of something better elsewhere, and lead there.
namespace game::activities {
namespace {

using recruit::FavouredHeroSlot;
using recruit::Featured;

// What stands at the left and at the right.
struct Pair {
  // An empty side makes ShowPair() hide its slot.
  std::optional<Featured> left, right;
};

Pair FeaturedHeroes() {
  Pair pair;
  const auto heroes = GiftOffers::OpenRecruitUp();
  // Fewer than two heroes are not featured at all, and both sides stay empty.
  if (!heroes || heroes->size() < 2) return pair;
  for (const auto& hero : *heroes) {
    const auto row = heroUpTemplateVODataCenter::GetTemplateVO(hero->itemId, true);
    // Position 0 is the left side and 1 the right; other positions and heroes without a row are
    // passed over. If two share a position, the later one stays.
    if (!row || row->position < 0 || row->position > 1) continue;
    (row->position == 0 ? pair.left : pair.right) =
        Featured{.texture = row->texture,
                 .name = row->name,
                 .chance = PercentText(IntOrZero(hero->comParam)),
                 .place = {static_cast<float>(row->distanceLeft2), static_cast<float>(row->distanceTop2), 0},
                 .scale = static_cast<float>(row->gain2),
                 .mirrored = row->image2 == 0};
  }
  return pair;
}

// The finer one stands at the right.
Pair FeaturedStatues() {
  // Null while no offer is open. The loop then runs over an empty list and both sides stay empty.
  const auto offer = GiftOffers::OpenPantheonRecruitUp();
  std::vector<std::pair<int32_t, Featured>> statues;  // by quality
  for (const auto& reward : offer ? ItemsOf(offer->showInfo) : List<Shared<RewardData>>()) {
    const auto statue = statueTemplateVODataCenter::GetTemplateVO(reward->rewardId, true);
    // One table describes the statue, the other how it is placed on the page. A reward that lacks
    // either can't be shown.
    const auto place = statueUpTemplateVODataCenter::GetTemplateVO(reward->rewardId, true);
    if (!statue || !place) continue;
    statues.emplace_back(statue->quality, Featured{.texture = statue->texture,
                                                   .name = statue->nameKey,
                                                   .place = {static_cast<float>(place->distanceLeft),
                                                             static_cast<float>(place->distanceTop), 0},
                                                   .scale = static_cast<float>(place->gain),
                                                   .mirrored = place->image == 0});
  }
  // Qualities 5, 3, 4 become 3, 4, 5: the left side gets 3, the right one 5, and the middle one
  // isn't shown. Statues of equal quality keep the order of the offer.
  std::ranges::stable_sort(statues, {}, &std::pair<int32_t, Featured>::first);
  Pair pair;
  if (!statues.empty()) pair.left = statues.front().second;
  // A single statue stands at the left alone and isn't repeated at the right.
  if (statues.size() > 1) pair.right = statues.back().second;
  return pair;
}

void ShowPair(const Pair& pair, FavouredHeroSlot& left, FavouredHeroSlot& right) {
  const auto show = [](FavouredHeroSlot& slot, const std::optional<Featured>& featured) {
    // A slot without content is switched off and keeps what it last showed, so it must not be
    // filled from an empty optional.
    slot.node().SetActive(featured.has_value());
    if (featured) slot.Show(*featured);
  };
  show(left, pair.left);
  show(right, pair.right);
}

void GoToHeroes() {
  if (CheckNoDebt(recruit::kRecruitFunction)) Open(panels::RecruitPanel);
}
void GoToStatues() {
  constexpr int32_t kStatues = 2;  // a page of the panel
  // The debt check is reached only if the function is open.
  if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::PantheonLoot) &&
      CheckNoDebt(recruit::kCampRecruitFunction))
    Open(panels::DirectionalRecruitPanel, kStatues);
}

// An event that is announced, with what it features and the way there.
struct Announcement {
  // Shown() searches by this and takes the first match, so a type should stand in one row.
  ActivityType type;
  std::string_view period;  // a text key
  // Plain function pointers let the table be constexpr. Lambdas fit in as long as they capture
  // nothing.
  Pair (*featured)();
  void (*go)();
};
// An event type that is shown by AnnouncementView needs a row here, because Shown() relies on
// finding one. The last row features nobody, so its page hides both slots and keeps the period and
// the button.
constexpr Announcement kAnnouncements[] = {
    {ActivityType::NEWLIMIT_RECRUIT, "heroUP2", FeaturedHeroes, GoToHeroes},
    {ActivityType::PantheonRecruitUpActivity, "statueUp3", FeaturedStatues, GoToStatues},
    {ActivityType::RecruitEggActivity, "heroEgg6", [] { return Pair(); },
     [] {
       // Set before the recruit panel opens, so that it already holds when the panel appears.
       RecruitEggDataCenter::SetTrigger(RecruitEggDataCenter::TriggerType::AUTO_GOTO);
       GoToHeroes();
     }}};

// Who or what is drawn more often for a time.
class AnnouncementView : public ActivityView {
 public:
  void OnJumpClick() { Shown().go(); }

 private:
  const Announcement& Shown() const {
    return *std::ranges::find(kAnnouncements, activity()->Type(), &Announcement::type);
  }
  void Fill() override {
    const ActivityList& entry = *activity()->activityListData;
    // The row supplies the text key, the event's list entry the two times.
    period->SetText(recruit::PeriodText(Shown().period, entry.startTime, entry.endTime));
    ShowPair(Shown().featured(), *left, *right);
    // With Close, End() removes the event from the list and also closes the screen around this
    // page.
    CountDownTo(entry.endTime, AtEnd::Close);
  }

  Field<UILabel> period{"period"};
  Field<FavouredHeroSlot> left{"left"};
  Field<FavouredHeroSlot> right{"right"};
};
const ComponentClass<AnnouncementView, &AnnouncementView::OnJumpClick> kAnnouncementView;
const CentrePage kAnnouncementPage("ActivityAnnouncement",
                                   {ActivtyTemplateType::PantheonRecruitUp, ActivtyTemplateType::RecruitEgg});
// kJumpPage uses the same template for events in general. Here the page is tied to one event type
// as well.
const CentrePage kRecruitingPage("ActivityAnnouncement", {ActivtyTemplateType::Jump},
                                 ActivityType::NEWLIMIT_RECRUIT);

// The announcement of the statues as a panel of its own. `leads_there` shows the button to where they are
// drawn.
class UIStatueUpPanel : public PanelOf<panels::StatueFrameUPPanel> {
 public:
  void OnOpen(bool leads_there) override {
    jumpBtn->SetActive(leads_there);
    // Watching begins before the request goes out, so that the answer can't be missed.
    Watch(EmDataType::OperationActivityShowItemDetail, &UIStatueUpPanel::ShowStatues);
    ActivityDetails::RequestActivityDetail(ActivityType::PantheonRecruitUpActivity);
  }
  void OnJumpClick() { GoToStatues(); }

 private:
  // The offer may not be there yet. Then the slots are hidden, the period is blank and no clock is
  // started, until a later update brings it.
  void ShowStatues() {
    ShowPair(FeaturedStatues(), *left, *right);
    const auto offer = GiftOffers::OpenPantheonRecruitUp();
    period->SetText(offer ? recruit::PeriodText("statueUp3", offer->startTime, offer->endTime) : "");
    // Set again with each update, so a changed end time reaches the clock. When it runs out, this
    // panel closes.
    if (offer) CloseAtEnd(*endTimeCountdown, offer->endTime);
  }

  Field<UILabel> period{"period"};
  Field<FavouredHeroSlot> left{"left"};
  Field<FavouredHeroSlot> right{"right"};
  Field<UICountDownTimer> endTimeCountdown{"endTimeCountdown"};
  Field<Node> jumpBtn{"jumpBtn"};
};
const PanelClass<UIStatueUpPanel, &UIStatueUpPanel::OnJumpClick> kStatuePanel(panels::StatueFrameUPPanel);
// The argument is `leads_there`, so the sample shows the panel with its button.
const PanelSample kStatueSample(panels::StatueFrameUPPanel,
                                {.player = "reveller", .args = [] { return Args{true}; }});

// What recruiting one of these heroes brings. Whatever is ready is collected at once.
class HeroAwardsView : public ActivityView {
 public:
  // Sends the event's type and id but no single line, so a click on one line collects for the
  // whole event.
  void OnGetAllReward() { ActivityCGMessage::CG_Activity_GetReward(type(), activityId(), true); }

 private:
  static Ptr<const HeroTemplateVO> HeroOf(const ActivityItemBean& item) {
    // For these items `progress` holds the hero's id as text. The result can be null, which the
    // callers check.
    return HeroTemplateVODataCenter::GetTemplateVO(IntOrZero(item.progress), true);
  }

  void Fill() override {
    std::vector<RewardLine> lines;
    for (const auto& item : activity()->Items()) {
      const auto hero = HeroOf(*item);
      // The line keeps its item in `entry`, from which the callbacks below get it back. An unknown
      // hero leaves the title empty but not the line out.
      lines.push_back({.id = item->activityItemId,
                       .title = hero ? TextOf(hero->nameType) : "",
                       .rewards = item->itemRewardList,
                       .state = StateOf(item->rewardState, WayTo(item->jumpTo)),
                       .entry = item});
    }
    // The callbacks are in place before Show() is given the lines, so that rows filled by it can
    // already use them.
    rewards->onCollect = [this](const RewardLine&) { OnGetAllReward(); };
    rewards->onGo = [](const RewardLine& line) { GoTo(line.entry.As<ActivityItemBean>()->jumpTo); };
    rewards->onRow = [](const RewardLine& line, Node& row) {
      const auto hero = HeroOf(*line.entry.As<ActivityItemBean>());
      // A row may still have its portrait switched off from a line without a hero. Without Include
      // the search would miss it.
      const auto portrait = row.GetComponentInChildren<HeroPortraitCtrl>(Inactive::Include);
      portrait->node().SetActive(hero != nullptr);
      if (hero) portrait->SetPortrait(*hero);
    };
    rewards->Show(lines);
    const auto& detail = activity()->activityItemDetail;
    // The shared rewards need the details and at least one entry. Until the details are there, the
    // root is hidden and the countdown isn't started.
    globalRewardRoot->SetActive(detail && !detail->globalRewardList->empty());
    if (!detail) return;
    globalRewards->ShowAwards(detail->globalRewardList);
    // With Remove, End() tells the player and takes the event from the list, but leaves the screen
    // open.
    CountDownTo(detail->endTime, AtEnd::Remove);
  }

  Field<RewardList> rewards{"rewards"};
  Field<Node> globalRewardRoot{"globalRewardRoot"};
  Field<AwardGridCtrl> globalRewards{"globalRewards"};
};
const ComponentClass<HeroAwardsView, &HeroAwardsView::OnGetAllReward> kHeroAwardsView;
const CentrePage kHeroAwardsPage("ActivityHeroAwards", {ActivtyTemplateType::Recruit_HeroAward});

// The way to where something is going on, and nothing else.
class JumpView : public ActivityView {
 public:
  void OnJumpClick() {
    // Before the details have arrived the click does nothing.
    if (activity()->activityJumpDetail) GoTo(activity()->activityJumpDetail->jumpTo);
  }

 private:
  void Fill() override {
    constexpr int32_t kWithoutEnd[] = {27, 31};  // an entry's activityType: those that run for ever
    const auto& detail = activity()->activityJumpDetail;
    // The clock is hidden with its parent for entries of type 27 or 31, and also as long as there
    // are no details to take an end from.
    const bool ends = detail && !Contains(kWithoutEnd, activity()->activityListData->activityType);
    countDownTimer->node().Parent()->SetActive(ends);
    // With Nothing, End() returns at once: the clock just stops, with no message, and the event
    // stays in the list.
    if (ends) CountDownTo(detail->endTime, AtEnd::Nothing);
  }
};
const ComponentClass<JumpView, &JumpView::OnJumpClick> kJumpView;
const CentrePage kJumpPage("ActivityJump", {ActivtyTemplateType::Jump});

// A time in which the mines bring more. The way there opens after a while.
class MineralView : public ActivityView {
 public:
  void OnJumpButtonClick() {
    // The parameter is read afresh on the click. Its function part decides whether the way is
    // open, its panel part where it leads.
    const ProgressParts parts(Param(), '|');
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID{parts.Int(kFunction)}))
      GoTo(parts.Text(kPanel));
  }

 private:
  // The order of the parts in the text, so it must not be changed. "Mine|12|5000|100" leads to
  // "Mine" if function 12 is open, waits 5000 from now and shows a bonus of 100.
  enum ParamPart : size_t { kPanel, kFunction, kWait, kBonus };

  // The first item alone counts. Without items the text is empty, and Fill() blanks the bonus and
  // hides the button.
  std::string Param() const { return activity()->Items().empty() ? "" : activity()->Items().front()->param; }
  void Fill() override {
    const std::string param = Param();
    const ProgressParts parts(param, '|');
    bonus->SetText(param.empty() ? "" : TextOf("DoubleGoldEvent_des_02", PercentText(parts.Int(kBonus))));
    const int64_t wait = parts.Long(kWait);
    // Clock and button take turns: while there is a wait the clock is shown and the button hidden.
    countDownTimer->node().Parent()->SetActive(wait > 0);
    jumpButton->SetActive(wait < 1 && !param.empty());
    // The wait is a span and not a moment, so the server's time is added. The callback is this
    // view's own and not End(), because the event goes on when the wait is over.
    if (wait > 0) ShowTimeLeft(*countDownTimer, ServerNow() + wait, {this, &MineralView::EndOfCountDown});
    // Show() writes the general notice before it calls Fill(), so the period replaces it here.
    // Without details the notice stays.
    if (const auto& detail = activity()->activityItemDetail)
      activityNotice->SetText(
          Join(MUtils::GetTime(detail->startTime), " ~ ", MUtils::GetTime(detail->endTime)));
  }
  // Makes the same switch as Fill() does for an event without a wait, as the data itself hasn't
  // changed and need not bring a new Fill().
  void EndOfCountDown() {
    countDownTimer->node().Parent()->SetActive(false);
    jumpButton->SetActive(true);
  }

  Field<UILabel> bonus{"bonus"};
  Field<Node> jumpButton{"jumpButton"};
};
const ComponentClass<MineralView, &MineralView::OnJumpButtonClick> kMineralView;
const CentrePage kMineralPage("ActivityMinerals", {ActivtyTemplateType::MineralDoubleAward});

}  // namespace
}  // namespace game::activities
