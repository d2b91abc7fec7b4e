#include "data/activities/unlocked_gifts.h"

#include <algorithm>
#include <unordered_map>

#include "core/lifetime.h"
#include "data/activities/limited_offers.h"
#include "data/activities/pop_ups.h"
#include "data/lists.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "enums/activities.h"
#include "framework/panels/open.h"
#include "panels/ClimbEntercePanel.h"
#include "panels/DoubleTowerMainPanel.h"
#include "panels/FbWaveDetailPanel.h"
#include "panels/HeroComposeUIPanel.h"
#include "panels/OperationLimitActivityPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/UILostBattleHymnPanel.h"
#include "shell/guide.h"
#include "tables/rows/items.h"

namespace game {
namespace {

constexpr ActivityType kPoppingTypes[] = {ActivityType::VIP_GIFT,        ActivityType::COPY_GIFT,
                                          ActivityType::LEVEL_GIFT,      ActivityType::LOSTHYM_GIFT,
                                          ActivityType::CLIMBTOWER_GIFT, ActivityType::DOUBLETOWER_GIFT,
                                          ActivityType::NEWBIEUP_GIFT};
constexpr std::string_view kModesWithGifts[] = {panels::FbWaveDetailPanel, panels::UILostBattleHymnPanel,
                                                panels::ClimbEntercePanel, panels::DoubleTowerMainPanel};

struct UnlockedGifts {
  int32_t waiting = 0;                           // the gift's product, if one waits
  std::unordered_map<int32_t, int32_t> reached;  // by product: the highest condition that has popped up
};
PerLogin<UnlockedGifts> unlocked_gifts;

bool NoteReached(const GiftsTemplateVO& gift) {
  const auto [known, is_first] = unlocked_gifts->reached.try_emplace(gift.statusID, gift.openCondition);
  if (!is_first && known->second >= gift.openCondition) return false;
  known->second = gift.openCondition;
  return true;
}

void OpenOffers() { Open(panels::OperationLimitActivityPanel); }

// Not over a hero who is being revealed.
void OpenAtWaitingGift() {
  LimitedOffers::SelectNext(std::exchange(unlocked_gifts->waiting, 0));
  if (!IsLocalPanelOpen(panels::HeroComposeUIPanel)) return OpenOffers();
  WhenPanelCloses(panels::HeroComposeUIPanel, OpenOffers);
}

}  // namespace

void PopUpIfUnlocked(ActivityType type, const GiftsTemplateVO& gift) {
  if (!Contains(kPoppingTypes, type) || !NoteReached(gift)) return;  // another one may still wait
  unlocked_gifts->waiting = gift.statusID;
  if (std::ranges::any_of(kModesWithGifts, IsPanelActive)) {
    OpenAtWaitingGift();
  } else if (IsLocalPanelOpen(panels::RecruitPanel)) {
    WhenPanelCloses(panels::RecruitPanel, PopUpWaitingGift);
  }
}

bool HasWaitingGift() { return unlocked_gifts->waiting != 0; }

void PopUpWaitingGift() {
  if (HasWaitingGift() && BeginnersGuideLogic::IsPlayerFree() && MayPopUp()) OpenAtWaitingGift();
}

void DropWaitingGift() { unlocked_gifts->waiting = 0; }

}  // namespace game
