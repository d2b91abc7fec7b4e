#include "features/city/offer_popups.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/level_offers.h"
#include "data/activities/limited_offers.h"
#include "data/activities/pop_ups.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "data/system/system_data_center.h"
#include "enums/activities.h"
#include "enums/data_types.h"
#include "enums/functions.h"
#include "features/global/public/blockers.h"
#include "framework/panels/top_window.h"
#include "framework/prefs/player_prefer_entries.h"
#include "framework/ui_context.h"
#include "panels/OperationComebackRolePanel.h"
#include "panels/OperationLimitActivityPanel.h"
#include "panels/OperationSecondsKillPanel.h"
#include "shell/data_hub.h"
#include "shell/guide.h"

namespace game::city {
namespace {

using Prefs = PlayerPreferEntries;

constexpr double kLookAgain = 0.3;
constexpr int32_t kMaxLimitPopupsADay = 3;

// Of what outlives the scene, notices pass above the city without covering it.
bool IsDialogOpen() {
  const UIPanelManager& panels = UIPanelManagerGlobal::Instance();
  return std::ranges::any_of(panels.Stack().Entries(), [&](const PanelStack::Entry& entry) {
    const auto panel = panels.TryGetPanel(entry.id);
    return panel && panel->useBlackBg;
  });
}

bool IsCityBare() {
  return UIPanelManagerLocal::Instance().CheckIsMainSceneAndOnlyMainCityUI() && !IsDialogOpen() &&
         !global::IsPanelLoading() && !TopPanelWindow::isFlower() && MayPopUp() &&
         !RoleDataCenter::State().isShowLevelUpPanel;
}

int32_t LimitPopupsToday() { return SystemDataCenter::newDay() ? 0 : Prefs::LimitPanelAutoOpenTimes.Get(); }

// What has opened by itself since the player came to the city.
struct CityVisit {
  bool had_pop_up = false, is_covered_by_it = false;
};
PerLogin<CityVisit> visit;
// What the login has brought and the player has not been shown yet, as there was no room for it.
struct OffersOfLogin {
  bool limited_offers = false, stage_gift = false;
  bool was_welcomed = false;  // after a long time away
};
PerLogin<OffersOfLogin> of_login;

bool HadAnyPopUp() { return visit->had_pop_up; }
// The gift for a long absence comes before all others.
bool IsWelcomeDue() { return !of_login->was_welcomed && LevelOffers::IsComebackOffered(); }

// What the last tap of a lesson opens takes a moment to come.
KXTask<> BareCity(bool (*is_taken)()) {
  for (bool was_taught = false; was_taught || !IsCityBare() || is_taken();) {
    was_taught = BeginnersGuideLogic::IsTeaching();
    co_await Seconds(kLookAgain);
  }
}

bool IsStageGiftDue() {
  const auto& gift = ActivityStore::State().stageGift;
  return gift && gift->isShow == 1 && BeginnersGuideLogic::IsBeginnersGuideFinished() &&
         ListedActivities::IsActivityOpen(ActivityType::STAGEGIFT) &&
         RoleDataCenter::IsFunctionOpened(EmFunctionID::StageGift) && !LevelOffers::IsStageGiftFinished();
}

void OpenStageGift() {
  of_login->stage_gift = false;
  NotePopUp();
  Open(panels::OperationSecondsKillPanel, ActivityStore::State().stageGift);
}

// Only for a new one. So as not to annoy, once each time the player comes to the game, and thrice a day.
bool AreLimitedOffersDue() {
  const bool was_shown = Prefs::LimitPanelAutoOpenThisApproch.Get() == 1 ||
                         IsLocalPanelOpen(panels::OperationLimitActivityPanel);
  return !was_shown && BeginnersGuideLogic::IsPlayerFree() &&
         RoleDataCenter::IsFunctionOpened(EmFunctionID::LimitActivity) &&
         LimitPopupsToday() < kMaxLimitPopupsADay && LimitedOffers::HasLimitActivity() &&
         LimitedOffers::HasUnseenOffer();
}

}  // namespace

KXTask<> RoomForPopUp() { return BareCity(HadPopUp); }
void NotePopUp(bool covers_city) { *visit = {.had_pop_up = true, .is_covered_by_it = covers_city}; }
bool HadPopUp() { return HadAnyPopUp() || IsWelcomeDue(); }
void BeginVisit() { *visit = {}; }
void EndCover() {
  if (!std::exchange(visit->is_covered_by_it, false)) BeginVisit();
}

OfferPopups::OfferPopups(bool from_login) {
  if (from_login) *of_login = {.limited_offers = true, .stage_gift = true};
  WelcomeBack();  // before the others ask for room
  DynamicDataCenter& hub = DynamicDataCenter::Current();
  if (of_login->limited_offers && BeginnersGuideLogic::IsPlayerFree())
    hub.RequestData(EmDataType::OperationActivityShowList,
                    {this, &OfferPopups::CheckIfOpenLimitActivityPanel});
  hub.RequestData(EmDataType::OperationShowStageGift, {this, &OfferPopups::ShowStageGift});
}

// No other door leads to this gift: until it is taken, it comes with each return to the city, but only the
// first time before all others.
KXTask<> OfferPopups::WelcomeBack() {
  constexpr double kOthersFirst = 2;
  if (!LevelOffers::IsComebackOffered()) co_return;
  if (of_login->was_welcomed) co_await Seconds(kOthersFirst);
  const auto room = BareCity(HadAnyPopUp);
  co_await room;
  if (!LevelOffers::IsComebackOffered()) co_return;
  of_login->was_welcomed = true;
  NotePopUp();
  Open(panels::OperationComebackRolePanel);
}

void OfferPopups::CheckIfOpenLimitActivityPanel(const Args&) {
  if (!waits_ && AreLimitedOffersDue()) ShowLimitedOffers();
}

// Not over what the player has opened meanwhile.
KXTask<> OfferPopups::ShowLimitedOffers() {
  waits_ = true;
  const auto room = RoomForPopUp();
  co_await room;
  waits_ = false;
  of_login->limited_offers = false;
  if (!AreLimitedOffersDue()) co_return;  // he has looked at them himself
  Prefs::LimitPanelAutoOpenTimes.Set(LimitPopupsToday() + 1);
  Prefs::LimitPanelAutoOpenThisApproch.Set(1);
  LimitedOffers::NoteOffersSeen();
  NotePopUp(/*covers_city=*/true);
  Open(panels::OperationLimitActivityPanel);
}

// The gift usually comes with the login, before there is a city. Without `paras` it isn't new.
void OfferPopups::ShowStageGift(const Args& paras) {
  if (!IsStageGiftDue()) return;
  if (!paras.empty()) return OpenStageGift();
  if (of_login->stage_gift) ShowStageGiftOfLogin();
}

KXTask<> OfferPopups::ShowStageGiftOfLogin() {
  const auto room = RoomForPopUp();
  co_await room;
  if (of_login->stage_gift && IsStageGiftDue()) OpenStageGift();
}

}  // namespace game::city
