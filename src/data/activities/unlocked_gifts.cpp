/*
 * Chooses the moment at which a newly unlocked gift is shown, and holds the one product that waits
 * for it. PopUpIfUnlocked notes the condition and sets waiting_gift; the gift is then shown at
 * once, after the recruit panel closes, or at a later call of PopUpWaitingGift. Showing it or
 * dropping it sets waiting_gift back to 0.
 */
#include "data/activities/unlocked_gifts.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/activities/limited_offers.h"
#include "data/activities/pop_ups.h"
#include "data/lists.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "enums/activities.h"
#include "framework/panels/open.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/ClimbEntercePanel.h"
#include "panels/DoubleTowerMainPanel.h"
#include "panels/FbWaveDetailPanel.h"
#include "panels/HeroComposeUIPanel.h"
#include "panels/OperationLimitActivityPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/UILostBattleHymnPanel.h"
#include "shell/guide.h"
#include "tables/rows/activities.h"

namespace game {
namespace {

constexpr ActivityType kPoppingTypes[] = {ActivityType::VIP_GIFT,        ActivityType::COPY_GIFT,
                                          ActivityType::LEVEL_GIFT,      ActivityType::LOSTHYM_GIFT,
                                          ActivityType::CLIMBTOWER_GIFT, ActivityType::DOUBLETOWER_GIFT,
                                          ActivityType::NEWBIEUP_GIFT};
constexpr std::string_view kModesWithGifts[] = {panels::FbWaveDetailPanel, panels::UILostBattleHymnPanel,
                                                panels::ClimbEntercePanel, panels::DoubleTowerMainPanel};

PerLogin<int32_t> waiting_gift;  // its product, or 0

// By product: the highest condition that was reached, also before this login.
constexpr PlayerPreferEntries::ById<int32_t> kReached{"UnlockedGift", -1};

// Starting from -1, condition 10 is noted and gives true; 10 again gives false, 20 gives true, and
// 10 after that gives false.
bool NoteReached(const GiftsTemplateVO& gift) {
  if (kReached.Get(gift.statusID) >= gift.openCondition) return false;
  kReached.Set(gift.statusID, gift.openCondition);
  return true;
}

void OpenOffers() { Open(panels::OperationLimitActivityPanel); }

// Not over a hero who is being revealed.
void OpenAtWaitingGift() {
  // The gift is taken and selected before the panel opens, so the panel starts at it and a second
  // call doesn't bring it again.
  LimitedOffers::SelectNext(std::exchange(*waiting_gift, 0));
  if (!IsLocalPanelOpen(panels::HeroComposeUIPanel)) return OpenOffers();
  WhenPanelCloses(panels::HeroComposeUIPanel, OpenOffers);
}

}  // namespace

void PopUpIfUnlocked(ActivityType type, const GiftsTemplateVO& gift) {
  // The type is tested first, so gifts of other types are never noted as reached.
  if (!Contains(kPoppingTypes, type) || !NoteReached(gift)) return;  // another one may still wait
  *waiting_gift = gift.statusID;
  // In these modes neither IsPlayerFree nor MayPopUp is asked.
  if (std::ranges::any_of(kModesWithGifts, IsPanelActive)) {
    OpenAtWaitingGift();
  } else if (IsLocalPanelOpen(panels::RecruitPanel)) {
    // Goes through PopUpWaitingGift, so that its conditions are tested when the panel closes; the
    // gift may have been dropped by then.
    WhenPanelCloses(panels::RecruitPanel, PopUpWaitingGift);
  }
}

bool HasWaitingGift() { return *waiting_gift != 0; }

void PopUpWaitingGift() {
  if (HasWaitingGift() && BeginnersGuideLogic::IsPlayerFree() && MayPopUp()) OpenAtWaitingGift();
}

void DropWaitingGift() { *waiting_gift = 0; }

}  // namespace game
