#include "features/city/pop_ups.h"

#include <algorithm>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/gift_offers.h"
#include "data/activities/level_offers.h"
#include "data/activities/limited_offers.h"
#include "data/activities/pop_ups.h"
#include "data/activities/unlocked_gifts.h"
#include "data/all_star/cross_all_star_data_center.h"
#include "data/go_to.h"
#include "data/publish.h"
#include "data/recruit/recruit_egg.h"
#include "data/role/role_data_center.h"
#include "data/system/server_day.h"
#include "data/system/system_data_center.h"
#include "data_types/OperationShowStageGift.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "features/city/championship_notice.h"
#include "features/global/public/blockers.h"
#include "framework/panels/top_window.h"
#include "framework/prefs/player_prefer_entries.h"
#include "framework/ui_context.h"
#include "panels/GuestBindNoticeInGame.h"
#include "panels/OperationComebackRolePanel.h"
#include "panels/OperationLimitActivityPanel.h"
#include "panels/OperationSecondsKillPanel.h"
#include "panels/StatueFrameUPPanel.h"
#include "panels/UIHeroRecruitUpPopPanel.h"
#include "platform/login/level_manager_login.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game::city {
namespace {

using Prefs = PlayerPreferEntries;

// Since the player has come to the city, or has come back to it from one of its screens.
struct Visit {
  bool had_pop_up = false;
  bool is_after_it = false;          // the city has been in sight since
  bool has_gift = HasWaitingGift();  // one that is unlocked meanwhile comes with the next visit
  double in_sight = 0;               // seconds in which nothing has covered the city
  std::pair<uint64_t, bool> known;   // when the rows were last asked
};
PerLogin<Visit> visit;

// No other door leads to the gift for a long absence: until it is taken, it comes each time the player comes
// to the city, but only the first time before all others.
struct Welcome {
  bool is_new = true, is_due = true;
};
PerLogin<Welcome> welcome;
bool IsWelcomeNew() { return welcome->is_new && LevelOffers::IsComebackOffered(); }
bool IsWelcomeDue() { return welcome->is_due && LevelOffers::IsComebackOffered(); }
void OpenWelcome() {
  *welcome = {.is_new = false, .is_due = false};
  Open(panels::OperationComebackRolePanel);
}

// The server tells when it is to be shown. What it tells with the login is for whoever goes from there to the
// city.
constexpr DataType kShowStageGift = EmDataType::OperationShowStageGift;
PerLogin<bool> is_from_login;
void NoteWayToCity() {
  *is_from_login |= GameStateManager::Instance().GetPrevState() == GameState::GS_LOGIN;
  if (!*is_from_login) Unpublish({kShowStageGift});
}
bool IsStageGiftDue() {
  return DynamicDataCenter::Current().HasReceived(kShowStageGift) &&
         ActivityStore::State().stageGift->isShow == 1 && BeginnersGuideLogic::IsBeginnersGuideFinished() &&
         ListedActivities::IsActivityOpen(ActivityType::STAGEGIFT) &&
         RoleDataCenter::IsFunctionOpened(EmFunctionID::StageGift) && !LevelOffers::IsStageGiftFinished();
}
void OpenStageGift() {
  Unpublish({kShowStageGift});
  Open(panels::OperationSecondsKillPanel, ActivityStore::State().stageGift);
}

bool IsNewGiftDue() { return visit->has_gift && HasWaitingGift() && BeginnersGuideLogic::IsPlayerFree(); }

bool IsChampionshipDue() {
  return CrossServAllStarDataCenter::State().stage_is_new && MayWatchChampionship() &&
         !ChampionshipNotice(SystemDataCenter::newDay()).empty();
}
void AnnounceChampionship() {
  CrossServAllStarDataCenter::TakeNewStage();
  GoTo(ChampionshipNotice(SystemDataCenter::newDay()));
}

// Only new ones. So as not to annoy, once each time the player comes to the game, and thrice a day.
int32_t LimitPopupsToday() { return SystemDataCenter::newDay() ? 0 : Prefs::LimitPanelAutoOpenTimes.Get(); }
bool AreLimitedOffersDue() {
  constexpr int32_t kMaxADay = 3;
  return Prefs::LimitPanelAutoOpenThisApproch.Get() != 1 && BeginnersGuideLogic::IsPlayerFree() &&
         RoleDataCenter::IsFunctionOpened(EmFunctionID::LimitActivity) && LimitPopupsToday() < kMaxADay &&
         LimitedOffers::HasLimitActivity() && LimitedOffers::HasUnseenOffer();
}
void OpenLimitedOffers() {
  Prefs::LimitPanelAutoOpenTimes.Set(LimitPopupsToday() + 1);
  Prefs::LimitPanelAutoOpenThisApproch.Set(1);
  LimitedOffers::NoteOffersSeen();
  Open(panels::OperationLimitActivityPanel);
}

// Raised chances to draw a statue or a hero. What the pop-up shows has to be there before it opens.
constexpr ActivityType kStatues{ActivityType::PantheonRecruitUpActivity},
    kHeroes{ActivityType::NEWLIMIT_RECRUIT};
bool IsKnown(ActivityType type) {
  const auto activity = ListedActivities::GetActivityByTYpe(type);
  return activity && activity->activityItemDetail;
}
void AskForFavoured() {
  for (const ActivityType type : {kStatues, kHeroes}) {
    if (!IsKnown(type)) ActivityDetails::RequestActivityDetail(type, /*needWait=*/false);
  }
}
bool AreStatuesDue() { return IsKnown(kStatues) && GiftOffers::TakePantheonRecruitUpFrame(); }
void ShowStatues() { Open(panels::StatueFrameUPPanel, /*leadsThere=*/true); }
bool AreHeroesDue() { return IsKnown(kHeroes) && GiftOffers::TakeHeroRecruitUpFrame(); }
void ShowHeroes() { Open(panels::UIHeroRecruitUpPopPanel, /*leadsThere=*/true); }

// Whoever has put it off three times is asked once a week.
constexpr Prefs::Int kAccountOffered{"AccountOffered"};  // on which day, since 1970
constexpr Prefs::Int kAccountOffers{"AccountOffers"};    // how many there were
int32_t Today() { return static_cast<int32_t>(ServerDay().time_since_epoch().count()); }
bool IsAccountDue() {
  constexpr int32_t kPatience = 3, kWeek = 7;
  const LevelManagerLogin& login = LevelManagerLogin::GetInstance();
  if (!login.isGuest || login.everOpendBindAccountPanel ||
      RoleDataCenter::GetLevel() < StaticDataCenter::GetConstVO()->bindAccountRoleLev)
    return false;
  const int32_t since = Today() - kAccountOffered.Get();
  return since < 0 || since >= (kAccountOffers.Get() < kPatience ? 1 : kWeek);
}
void OfferAccount() {
  kAccountOffered.Set(Today());
  kAccountOffers.Set(kAccountOffers.Get() + 1);
  Open(panels::GuestBindNoticeInGame);
}

struct PopUp {
  bool (*is_due)();  // asked only when it may open at once
  void (*open)();
  bool gives_way = false;  // to whatever else comes in the first moment
};

// The most urgent first.
constexpr PopUp kPopUps[] = {{IsWelcomeNew, OpenWelcome},
                             {IsStageGiftDue, OpenStageGift},
                             {IsNewGiftDue, PopUpWaitingGift},
                             {IsChampionshipDue, AnnounceChampionship},
                             {RecruitEggDataCenter::TellsAtLogin, RecruitEggDataCenter::TellAtLogin},
                             {AreLimitedOffersDue, OpenLimitedOffers},
                             {AreStatuesDue, ShowStatues},
                             {AreHeroesDue, ShowHeroes},
                             {IsAccountDue, OfferAccount, /*gives_way=*/true},
                             {IsWelcomeDue, OpenWelcome, /*gives_way=*/true}};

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

}  // namespace

void BeginVisit() {
  *visit = {};
  welcome->is_due = true;
  NoteWayToCity();
  AskForFavoured();
}

void EndCover() {
  if (!visit->had_pop_up || visit->is_after_it) *visit = {};
}

void OpenNextPopUp() {
  if (!IsCityBare()) {
    constexpr double kLastTap = 0.3;  // what it opens at the end of a lesson takes a moment to come
    visit->in_sight = BeginnersGuideLogic::IsTeaching() ? -kLastTap : 0;
    visit->known = {};
    return;
  }
  visit->is_after_it = visit->had_pop_up;
  visit->in_sight += World::Current().Clock().real_delta;
  if (visit->had_pop_up || visit->in_sight < 0) return;

  // Asking takes more than a frame should, so it waits for news.
  constexpr double kFirstMoment = 0.6;
  const bool is_settled = visit->in_sight > kFirstMoment;
  const std::pair known(DynamicDataCenter::Current().Publications(), is_settled);
  if (std::exchange(visit->known, known) == known) return;
  for (const PopUp& pop_up : kPopUps) {
    if ((pop_up.gives_way && !is_settled) || !pop_up.is_due()) continue;
    visit->had_pop_up = true;
    return pop_up.open();
  }
}

}  // namespace game::city
