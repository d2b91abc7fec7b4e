/*
 * Shows newly gained heroes one after another and holds back rewards and popups meanwhile. Gained
 * heroes wait in `reveals`, whose front is the current one. RunReveal opens its screen, and
 * EndReveal removes it, then starts the next or releases what was held. Battle reveals and mere
 * looks at a hero bypass this queue. The public calls that consult the queue first run
 * EndLostReveal, or a screen that vanished would block it.
 */
#include "data/heroes/hero_reveal.h"

#include "data/heroes/hero_follower.h"
#include "data/heroes/hero_screens.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "data/items/after_rewards.h"
#include "data/items/reward_popup.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "framework/panels/open_in.h"
#include "framework/ui_context.h"
#include "panels/HeroComposeUIPanel.h"
#include "shell/guide.h"

namespace game {
namespace {

bool IsRevealSuppressed() {
  return BeginnersGuideLogic::IsNotShowGetNewHero() ||
         Registered<HeroFollower>::Any(&HeroFollower::shows_new);
}

// False if the screen did not come.
KXTask<bool> OpenReveal(Shared<HeroData> hero, bool only_looks, Callback<> closed) {
  const KXTask<Ref<UIPanelCtrlBase>> opening =
      OpenIn(UIPanelManagerLocal::Instance(), panels::HeroComposeUIPanel, false, only_looks ? hero : nullptr);
  Ref<UIPanelCtrlBase> panel;
  try {
    panel = co_await opening;
  } catch (const std::exception& error) {
    LogError("hero reveal: ", error.what());
  }
  // A panel that is missing or is no HeroRevealScreen gives null here, and so the result false.
  auto* screen = panel ? dynamic_cast<HeroRevealScreen*>(&*panel) : nullptr;
  bool shown = false;
  if (screen) {
    Guarded("hero reveal", [&] {
      screen->ShowHero(hero, closed);
      // Set after ShowHero, so an exception from it leaves this false.
      shown = true;
    });
  }
  co_return shown;
}

void ShowHeldRewards(EmSytemAwardType source = {}) {
  // Takes the rewards out before showing them, so the same batch cannot be shown twice.
  const auto rewards = std::exchange(HeroStore::State().rewardCacheList, nullptr);
  if (rewards) CommonRewardPanel::Show(rewards, {.source = static_cast<int32_t>(source)});
}

// False once that reveal has ended, also by a logout.
bool IsCurrentReveal(const Shared<HeroAttributeBean>& record) {
  const auto& reveals = HeroStore::State().reveals;
  return !reveals.empty() && reveals.front() == record;
}

// Declared ahead because RunReveal and EndReveal call each other.
KXTask<> RunReveal(Shared<HeroAttributeBean> record);

void EndReveal(const Shared<HeroAttributeBean>& record) {
  // Makes a repeated or late call harmless: the closed callback, a failed opening and a lost
  // screen can each end the same reveal, but it is popped once.
  if (!IsCurrentReveal(record)) return;
  HeroState& state = HeroStore::State();
  state.reveals.pop_front();
  state.reveal_shown = false;
  if (state.reveals.empty()) {
    ShowHeldRewards(EmSytemAwardType::RECRUIT);
    // The list is emptied before the popups run, so one that is held during this loop goes into a
    // fresh list.
    for (const auto popup : std::exchange(state.after_reveals, {})) AfterRewards(popup);
    return;
  }
  // The screen is still closing.
  UiContext::Current().world.Post([next = state.reveals.front()] {
    // The queue may have changed between posting and running, for example by a logout.
    if (IsCurrentReveal(next)) RunReveal(next);
  });
}

KXTask<> RunReveal(Shared<HeroAttributeBean> record) {
  const Callback<> closed = [record] { EndReveal(record); };
  const KXTask<bool> opening = OpenReveal(MakeShared<HeroData>(record), false, closed);
  const bool shown = co_await opening;
  // The reveal may have ended while the screen was opening.
  if (!IsCurrentReveal(record)) co_return;
  Registered<HeroFollower>::Call(&HeroFollower::revealed, record->heroId);
  HeroStore::State().reveal_shown = shown;
  // A screen that failed will not call `closed`, so the queue is moved on here.
  if (!shown) EndReveal(record);
}

// A change of scene takes the screen away without closing it.
void EndLostReveal() {
  const HeroState& state = HeroStore::State();
  // While a screen is still opening reveal_shown is false, so a panel that is not open yet is not
  // taken for a lost one.
  if (state.reveal_shown && !UIPanelManagerLocal::Instance().IsPanelOpen(panels::HeroComposeUIPanel)) {
    // A copy, since EndReveal pops the front and a reference to it would dangle.
    const auto record = state.reveals.front();
    EndReveal(record);
  }
}

// The result screen waits for the callback, so a screen that fails counts as confirmed.
KXTask<> RunBattleReveal(Shared<HeroData> hero, Callback<> confirmed) {
  const KXTask<bool> opening = OpenReveal(hero, false, confirmed);
  const bool shown = co_await opening;
  if (!shown) confirmed();
}

}  // namespace

void HeroReveal::OnHeroCompouned(const Bean& bean) {
  if (IsRevealSuppressed()) return;
  EndLostReveal();
  auto& reveals = State().reveals;
  // An owned hero that is not marked new gets no reveal. Held rewards are shown at once if nothing
  // is queued; otherwise they wait for the last reveal.
  if (RoleDataCenter::CheckHeroIsOwend(bean->heroId) && bean->isNew != 1) {
    if (reveals.empty()) ShowHeldRewards();
    return;
  }
  reveals.push_back(bean);
  // Starts just the first of a queue; EndReveal starts those behind it.
  if (reveals.size() == 1) RunReveal(bean);
}

void HeroReveal::Show3DHero(const Bean& bean) {
  const auto hero = MakeShared<HeroData>(bean);
  OpenReveal(hero, true, {});
}

void HeroReveal::OnHeroGainedInBattle(const Bean& bean, Callback<> callbackOnConfirm) {
  RunBattleReveal(MakeShared<HeroData>(bean), std::move(callbackOnConfirm));
}

void HeroReveal::EndBattleReveals() { State().newHeroFromBattle.clear(); }
void HeroReveal::EndNewHeroes() { State().newGetHeroList.clear(); }

bool HeroReveal::HoldRewards(const Shared<RewardDataList>& rewards) {
  EndLostReveal();
  if (State().reveals.empty()) return false;
  auto& held = State().rewardCacheList;
  if (!held) held = MakeShared<RewardDataList>();
  // Batches are joined and appear in one panel: 2 held rewards and 3 more make 5.
  held->insert(held->end(), rewards->begin(), rewards->end());
  return true;
}

bool HeroReveal::HoldPopup(void (*popup)()) {
  EndLostReveal();
  if (State().reveals.empty()) return false;
  auto& held = State().after_reveals;
  // A popup that is asked for twice during the reveals runs once.
  if (!Contains(held, popup)) held.push_back(popup);
  return true;
}

}  // namespace game
