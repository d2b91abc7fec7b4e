/*
 * Shows recruit events with up to two featured heroes or statues, a period and a button to the
 * place where they are drawn. A table ties each announced activity type to its texts, to a
 * function that gathers the pair and to one that goes there, so the activity view just looks up
 * its row and calls what it finds. The separate statue panel shares the gathering, showing and
 * going functions, but takes its period from the open offer. Either side of a pair may be empty,
 * and its slot is then hidden.
 */
#include <algorithm>

#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/gift_offers.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/recruit/recruit_egg.h"
#include "data/role/role_data_center.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "features/activities/public/activity_view.h"
#include "features/recruit/public/featured.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DirectionalRecruitPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/StatueFrameUPPanel.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "tables/rows/pantheon.h"
#include "tables/rows/recruit.h"
#include "widgets/buttons/button3.h"

// Pages that tell of something better elsewhere, and lead there.
namespace game::recruit {
namespace {

using activities::ActivityView;
using activities::CentrePage;

// What stands at the left and at the right.
struct Pair {
  std::optional<Featured> left, right;
};

// The table decides the side: position 0 is left and 1 is right, whatever the order in the offer.
// If two heroes share a position, the later one replaces the earlier.
Pair FeaturedHeroes() {
  Pair pair;
  const auto heroes = GiftOffers::OpenRecruitUp();
  // With no offer, or with a single hero in it, both sides stay empty.
  if (!heroes || heroes->size() < 2) return pair;
  for (const auto& hero : *heroes) {
    const auto row = heroUpTemplateVODataCenter::GetTemplateVO(hero->itemId, true);
    // A hero without a row, or with a position other than 0 and 1, is passed over, so one side can
    // still be empty after the loop.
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
  const auto offer = GiftOffers::OpenPantheonRecruitUp();
  std::vector<std::pair<int32_t, Featured>> statues;  // by quality
  // Without an offer the loop runs over an empty list, and the pair comes back empty.
  for (const auto& reward : offer ? ItemsOf(offer->showInfo) : List<Shared<RewardData>>()) {
    const auto statue = statueTemplateVODataCenter::GetTemplateVO(reward->rewardId, true);
    const auto place = statueUpTemplateVODataCenter::GetTemplateVO(reward->rewardId, true);
    // A statue needs both its own row, for picture and quality, and its row of placing; lacking
    // either, it is left out.
    if (!statue || !place) continue;
    statues.emplace_back(statue->quality, Featured{.texture = statue->texture,
                                                   .name = statue->nameKey,
                                                   .place = {static_cast<float>(place->distanceLeft),
                                                             static_cast<float>(place->distanceTop), 0},
                                                   .scale = static_cast<float>(place->gain),
                                                   .mirrored = place->image == 0});
  }
  // Sorted upwards, with equals kept in the offer's order: qualities 5, 4, 5 become 4, 5, 5, so
  // the 4 goes left and the 5 offered last goes right. Those in between are not shown.
  std::ranges::stable_sort(statues, {}, &std::pair<int32_t, Featured>::first);
  Pair pair;
  // A lone statue goes left. The right is filled from two upwards, so the same statue is never
  // taken for both sides.
  if (!statues.empty()) pair.left = statues.front().second;
  if (statues.size() > 1) pair.right = statues.back().second;
  return pair;
}

void ShowPair(const Pair& pair, FavouredHeroSlot& left, FavouredHeroSlot& right) {
  const auto show = [](FavouredHeroSlot& slot, const std::optional<Featured>& featured) {
    // The slot is switched both ways, since the same slots are filled again on later calls and may
    // have been hidden by an earlier one.
    slot.node().SetActive(featured.has_value());
    if (featured) slot.Show(*featured);
  };
  show(left, pair.left);
  show(right, pair.right);
}

void GoToHeroes() {
  if (CheckNoDebt(kRecruitFunction)) Open(panels::RecruitPanel);
}
void GoToStatues() {
  // Must equal kStatueTab of UIDesignatedRecruitPanel, which receives this number as the tab to
  // begin with.
  constexpr int32_t kStatues = 2;  // a page of the panel
  // The debt is checked only after the function has been found open, and the panel opens only if
  // both checks pass.
  if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::PantheonLoot) &&
      CheckNoDebt(kCampRecruitFunction))
    Open(panels::DirectionalRecruitPanel, kStatues);
}

// An event that is announced, with what it features and the way there.
struct Announcement {
  ActivityType type;
  std::string_view period, way;  // text keys
  // Called anew each time the view is filled, so the pair follows the offers as they stand at that
  // moment.
  Pair (*featured)();
  void (*go)();
};
// Each activity type that reaches AnnouncementView needs a row here, because Shown() relies on
// finding one. The lambdas must stay without captures to fit the plain function pointers.
constexpr Announcement kAnnouncements[] = {
    {ActivityType::NEWLIMIT_RECRUIT, "heroUP2", "Recruit_Go", FeaturedHeroes, GoToHeroes},
    {ActivityType::PantheonRecruitUpActivity, "statueUp3", "Recruit_ToStatues", FeaturedStatues, GoToStatues},
    {ActivityType::RecruitEggActivity, "heroEgg6", "Recruit_Go", [] { return Pair(); },
     [] {
       // Set before going, so that the trigger already stands when the recruit panel opens.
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
    period->SetText(PeriodText(Shown().period, entry.startTime, entry.endTime));
    jumpBtn->label->SetText(TextOf(Shown().way));
    // The egg event's row returns an empty pair, so this hides both slots, and the lines below put
    // the egg in place of the whole pair.
    ShowPair(Shown().featured(), *left, *right);
    const bool is_egg = activity()->Type() == ActivityType::RecruitEggActivity;
    egg->SetActive(is_egg);
    pair->SetActive(!is_egg);
    CountDownTo(entry.endTime, AtEnd::Close);
  }

  Field<UILabel> period{"period"};
  Field<FavouredHeroSlot> left{"left"};
  Field<FavouredHeroSlot> right{"right"};
  Field<Node> egg{"egg"}, pair{"pair"};
  Field<UIButton3> jumpBtn{"jumpBtn"};
};
const ComponentClass<AnnouncementView, &AnnouncementView::OnJumpClick> kAnnouncementView;
const CentrePage kAnnouncementPage("ActivityAnnouncement",
                                   {ActivtyTemplateType::PantheonRecruitUp, ActivtyTemplateType::RecruitEgg});
// The same view serves this page too, but here the template is given together with the activity
// type.
const CentrePage kRecruitingPage("ActivityAnnouncement", {ActivtyTemplateType::Jump},
                                 ActivityType::NEWLIMIT_RECRUIT);

// The announcement of the statues as a panel of its own. `leads_there` shows the button to where they are
// drawn.
class UIStatueUpPanel : public PanelOf<panels::StatueFrameUPPanel> {
 public:
  void OnOpen(bool leads_there) override {
    jumpBtn->SetActive(leads_there);
    endTimeCountdown->ShowAs("nbOnTrack_16");
    // Registered before the request below, so that the answer finds its handler.
    Watch(EmDataType::OperationActivityShowItemDetail, &UIStatueUpPanel::ShowStatues);
    ActivityDetails::RequestActivityDetail(ActivityType::PantheonRecruitUpActivity);
  }
  void OnJumpClick() { GoToStatues(); }

 private:
  void ShowStatues() {
    ShowPair(FeaturedStatues(), *left, *right);
    const auto offer = GiftOffers::OpenPantheonRecruitUp();
    // When no offer is open, the period is cleared and no countdown is started; FeaturedStatues
    // then finds no offer either, so both slots are hidden.
    period->SetText(offer ? PeriodText("statueUp3", offer->startTime, offer->endTime) : "");
    if (offer) activities::CloseAtEnd(*endTimeCountdown, offer->endTime);
  }

  Field<UILabel> period{"period"};
  Field<FavouredHeroSlot> left{"left"};
  Field<FavouredHeroSlot> right{"right"};
  Field<UICountDownTimer> endTimeCountdown{"endTimeCountdown"};
  Field<Node> jumpBtn{"jumpBtn"};
};
const PanelClass<UIStatueUpPanel, &UIStatueUpPanel::OnJumpClick> kStatuePanel(panels::StatueFrameUPPanel);
const PanelSample kStatueSample(panels::StatueFrameUPPanel,
                                {.player = "reveller", .args = [] { return Args{true}; }});

}  // namespace
}  // namespace game::recruit
