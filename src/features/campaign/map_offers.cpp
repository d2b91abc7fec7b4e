/*
 * Shows the offers on the map and decides when one may pop up. Begin() subscribes to the events
 * and pops up at once unless stars are still to be counted; in that case SetCountsStars(false)
 * does it after the count. The limited offer takes its own path: an event of the guide schedules a
 * check, which repeats itself while the map is busy. The first purchase is tried after the other
 * gifts and again when the hero panel closes.
 */
#include "features/campaign/map_offers.h"

#include "data/activities/gift_offers.h"
#include "data/activities/limited_offers.h"
#include "data/activities/pop_ups.h"
#include "data/activities/unlocked_gifts.h"
#include "data/charge/charge_data_center.h"
#include "data/login_timers.h"
#include "data/open_panels.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data/role/store_review.h"
#include "data_types/HeroPanelCloseEvent.h"
#include "data_types/OperationActivityShowList.h"
#include "data_types/ProcGuideEvt.h"
#include "engine/scene/component_class.h"
#include "enums/functions.h"
#include "features/campaign/stage_item.h"
#include "features/city/public/functions.h"
#include "framework/dots/function_switches.h"
#include "framework/prefs/player_prefer_entries.h"
#include "framework/ui_context.h"
#include "panels/FbActivityOpenPopupPanel.h"
#include "panels/FbWaveDetailPanel.h"
#include "panels/FirstChargePanel.h"
#include "panels/OperationLimitActivityPanel.h"
#include "protocol/charge.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/functions.h"
#include "tables/static_data_center.h"

namespace game::campaign {
namespace {

constexpr int32_t kFirstRechargeGift = 6;
// Serves both as the pause before a pop-up and as the interval at which the limited offer is
// checked again.
constexpr double kPopUpDelay = 0.2;

void PopUpOffer(const PanelId<0>& panel) {
  if (!IsPanelActive(panel)) Open(panel);
}

const ComponentClass<MapOffers, &MapOffers::OnFirstRechargeClick, &MapOffers::OnClickDetailBtn>
    kMapOffersClass;

}  // namespace

void MapOffers::Begin() {
  subscriptions_.Listen(EmDataType::ProcGuideEvt, this, &MapOffers::CheckOfferLater);
  subscriptions_.Listen(EmDataType::HeroPanelCloseEvent, this, &MapOffers::PopUpFirstPurchase);
  subscriptions_.Listen(EmDataType::OperationActivityShowList, this, &MapOffers::Redraw);
  if (!AwaitsStars()) PopUp();
}

void MapOffers::SetCountsStars(bool counts) {
  // Acts only on the change from counting to not counting, so a repeated false pops up nothing.
  if (std::exchange(counts_stars_, counts) && !counts) PopUp();
}

bool MapOffers::AwaitsStars() const {
  const auto& fought = LastFight().stage;
  // The last fight may have stars to count before anyone has called SetCountsStars(true), so
  // Begin() has to look there as well.
  return counts_stars_ || (fought && StarsToCount(fought->waveID) > 0);
}

void MapOffers::PopUp() {
  PopUpWaitingGift();
  CallLater(&MapOffers::PopUpFirstPurchase, kPopUpDelay);
}

void MapOffers::Redraw() {
  firstRechargeBtn->SetActive(
      RoleDataCenter::War().maxTongguanWave >= StaticDataCenter::GetConstVO()->idelFirstRechargeShow &&
      ChargeDataCenter::NewFirstRechargeGiftIsOpen() && !FunctionOpenMgr::Current().hideInReview);
  const auto& offer = ChargeDataCenter::State().firstRechargeDayInfo;
  // While nothing has been bought, the button is drawn again at the deadline, since the offer may
  // have ended by then.
  if (firstRechargeBtn->IsActive() && offer->chargeFirst == 0)
    StartLoginTimer("MapFirstPurchase", Deadline::At(offer->surplusTime),
                    Callback<>(this, &MapOffers::Redraw));
  ShowNextFunction();
}

void MapOffers::ShowNextFunction() {
  // Whoever reviews the game for a store is promised nothing.
  FbNewFunctionPanel->SetActive(!IsIOSAuditServer());
  const city::FunctionRows coming = city::ComingFunctions();
  // It is also the door to what is open already.
  newFunctionName->SetText(coming.empty() ? TextOf("featuresOpen6")
                                          : TextOf("featuresOpen1", TextOf(coming.front()->functionName0)));
  waveLevel->SetText(coming.empty() ? TextOf("featuresOpen8") : city::OpeningCondition(*coming.front()));
}

void MapOffers::CheckOfferLater() {
  // Several events in a row leave a single check waiting, the one of the last event.
  CancelCall(&MapOffers::PopUpLimitedOffer);
  CallLater(&MapOffers::PopUpLimitedOffer, kPopUpDelay);
}

// Once for each role, as soon as the guide and what he has opened leave room for it.
void MapOffers::PopUpLimitedOffer() {
  // No new check is scheduled here, as the next event of the guide brings one.
  if (!BeginnersGuideLogic::IsPlayerFree()) return;
  if (!RoleDataCenter::IsFunctionOpened(EmFunctionID::LimitActivity) ||
      PlayerPreferEntries::ShowInHangupOnce.Get() == 1 || !LimitedOffers::HasUnseenOffer())
    return;
  // These obstacles pass without an event of the guide, so the check comes back until the stars
  // are counted and the wave's details are on top.
  if (AwaitsStars() || !UIPanelManagerLocal::Instance().IsTopPanel(panels::FbWaveDetailPanel))
    return CheckOfferLater();
  PopUpOffer(panels::OperationLimitActivityPanel);
  PlayerPreferEntries::ShowInHangupOnce.Set(1);
}

void MapOffers::PopUpFirstPurchase() {
  // If a condition fails, the gift's id stays in GiftOffers, so a later call can still show the
  // panel. Once all of them hold the id is removed, even if the panel was open already, and the
  // offer does not pop up again for the same entry.
  if (!GiftOffers::IsContainGift(kFirstRechargeGift) || !ChargeDataCenter::NewFirstRechargeGiftIsOpen() ||
      ChargeDataCenter::State().firstRechargeDayInfo->chargeFirst != 0 ||
      FunctionOpenMgr::Current().hideInReview || !MayPopUp())
    return;
  PopUpOffer(panels::FirstChargePanel);
  GiftOffers::RemoveGiftID(kFirstRechargeGift);
}

void MapOffers::OnFirstRechargeClick() { Open(panels::FirstChargePanel); }
void MapOffers::OnClickDetailBtn() { Open(panels::FbActivityOpenPopupPanel); }

}  // namespace game::campaign
