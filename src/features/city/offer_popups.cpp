#include "features/city/offer_popups.h"

#include <algorithm>

#include "data/activities/activity_list.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/level_offers.h"
#include "data/activities/limited_offers.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "data/system/system_data_center.h"
#include "enums/activities.h"
#include "enums/data_types.h"
#include "enums/functions.h"
#include "features/global/public/blockers.h"
#include "framework/prefs/player_prefer_entries.h"
#include "framework/ui_context.h"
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
         !global::IsPanelLoading() && !GuidePort::Get().IsStepActive();
}

int32_t LimitPopupsToday() { return SystemDataCenter::newDay() ? 0 : Prefs::LimitPanelAutoOpenTimes.Get(); }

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

KXTask<> CityIsBare() {
  while (!IsCityBare()) co_await Seconds(kLookAgain);
}

OfferPopups::OfferPopups(bool from_login) : from_login_(from_login) {
  DynamicDataCenter& hub = DynamicDataCenter::Current();
  if (from_login && BeginnersGuideLogic::IsPlayerFree())
    hub.RequestData(EmDataType::OperationActivityShowList,
                    {this, &OfferPopups::CheckIfOpenLimitActivityPanel});
  hub.RequestData(EmDataType::OperationShowStageGift, {this, &OfferPopups::ShowStageGift});
}

void OfferPopups::CheckIfOpenLimitActivityPanel(const Args&) {
  if (!waits_ && AreLimitedOffersDue()) ShowLimitedOffers();
}

// Not over what the player has opened meanwhile.
KXTask<> OfferPopups::ShowLimitedOffers() {
  waits_ = true;
  const auto bare = CityIsBare();
  co_await bare;
  waits_ = false;
  if (!AreLimitedOffersDue()) co_return;  // he has looked at them himself
  Prefs::LimitPanelAutoOpenTimes.Set(LimitPopupsToday() + 1);
  Prefs::LimitPanelAutoOpenThisApproch.Set(1);
  LimitedOffers::NoteOffersSeen();
  Open(panels::OperationLimitActivityPanel);
}

// The gift usually comes with the login, before there is a city. Without `paras` it isn't new, and is shown
// only to a player who has just logged in.
void OfferPopups::ShowStageGift(const Args& paras) {
  const auto& gift = ActivityStore::State().seckillGiftMsg;
  const bool is_new = !paras.empty() || from_login_;
  if (!gift || gift->isShow != 1 || !is_new || !BeginnersGuideLogic::IsBeginnersGuideFinished()) return;
  const bool runs = ListedActivities::IsActivityOpen(ActivityType::STAGEGIFT) &&
                    RoleDataCenter::IsFunctionOpened(EmFunctionID::StageGift);
  if (!runs || LevelOffers::IsSeckillGiftFinish()) return;
  Open(panels::OperationSecondsKillPanel, gift);
}

}  // namespace game::city
