/*
 * Shows counters for silver, diamonds and a few more above the screen that asks for them, and
 * flies icons towards them. The static methods work on the one bar in money_bar, which OnWake()
 * sets; until then the two showing methods leave their request in awaits_bar, and OnStart()
 * carries it out. Showing sets up the counters and then lifts the bar over the screen, while
 * RestoreDepth() returns it to the depth read in OnWake(). The flights run as named routines,
 * which HideAllEffect() stops together with the particles.
 */
#include "widgets/money/money_bar.h"

#include <algorithm>
#include <functional>

#include "core/lifetime.h"
#include "data/items/after_rewards.h"
#include "data/open_panels.h"
#include "data/recruit/horoscope_data_center.h"
#include "data/role/role_screens.h"
#include "engine/scene/world.h"
#include "engine/ui/system.h"
#include "enums/items.h"
#include "framework/anim/timeline.h"
#include "framework/panels/panel.h"
#include "panels/AdvertRoulettePanel.h"
#include "panels/HeroComposeUIPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/WipeOutThierPanel.h"
#include "shell/screen_slot.h"
#include "widgets/parts/show.h"

namespace game {
namespace {

const ComponentClass<UIMoneyPanel> kMoneyBarClass;

// Outlives the login: the bar belongs to the program.
Ref<UIMoneyPanel> money_bar;
// What a screen wants to see as soon as there is a bar, whose package may still be on its way.
PerLogin<std::function<void()>> awaits_bar;

// Keeps a single request, so a later screen replaces an earlier one. The screen is held by a Ref
// and checked when the bar arrives, because it may be gone by then.
void ShowLater(UIPanelCtrlBase& screen, std::function<void(UIPanelCtrlBase&)> show) {
  *awaits_bar = [panel = Ref(&screen), show = std::move(show)] {
    if (panel) show(*panel);
  };
}

// Lets callers that know only MoneyBarScreen start the diamond flight. The slot is filled with
// this very object, so it must stay where it was made; the bar holds it in slot_.
struct MoneyBarForStores : Record, MoneyBarScreen {
  void PlayYuanBaoEffect() override { UIMoneyPanel::PlayYuanBaoEffect(); }
  Shared<Record> slot = ScreenSlot<MoneyBarScreen>::Fill(*this);
};

// Screens that reveal their rewards by themselves.
constexpr std::string_view kScreensWithOwnReveal[] = {panels::HeroComposeUIPanel, panels::WipeOutThierPanel,
                                                      panels::AdvertRoulettePanel, panels::RecruitPanel,
                                                      "City/MazeMainPanel"};

// Whether a dialog lies above it.
bool IsCovered(const UIPanel& bar) {
  const std::vector<UIPanel*>& drawn = UISystem::Current().Panels();
  // The search begins at the bar's own place in the list, so panels before it don't count. If the
  // bar isn't in the list, the range is empty and it passes for uncovered.
  return std::any_of(std::ranges::find(drawn, &bar), drawn.end(), [](const UIPanel* panel) {
    const auto screen = panel->node().GetComponent<UIPanelCtrlBase>();
    return screen && screen->useBlackBg;
  });
}

void RestartGainEffect(const Ref<UIParticleEffect>& effect) {
  if (effect) effect->Play(1, {});
}

}  // namespace

void UIMoneyPanel::OnWake() {
  money_bar = this;
  panel_ = node().GetComponent<UIPanel>();
  SourceDepth_ = panel_->Depth();
  slot_ = MakeShared<MoneyBarForStores>();
  // money_bar has to be set by now: without it HideMoney() would drop the request that OnStart()
  // is about to carry out.
  HideMoney();
}

void UIMoneyPanel::OnStart() {
  // The request is taken out before it runs, so it can't be carried out twice.
  if (const auto show = std::exchange(*awaits_bar, nullptr)) show();
}

void UIMoneyPanel::ShowMoney(UIPanelCtrlBase& targetPanel, EItemType thirdType, int32_t itemId) {
  if (!money_bar) {
    return ShowLater(targetPanel, [=](UIPanelCtrlBase& screen) { ShowMoney(screen, thirdType, itemId); });
  }
  UIMoneyPanel& bar = *money_bar;
  using enum EItemType;
  // The first two belong to ShowMoneyCustom() and would otherwise stay from an earlier screen.
  bar.firstCtrl->Reset();
  bar.secondCtrl->Reset();
  bar.thirdCtrl->Reset();
  bar.silverCtrl->InitMoney(Silver);
  // With the experience item, diamonds give way: InitMoney(None) hides their counter.
  bar.diamondCtrl->InitMoney(thirdType == ExpItem ? None : Diamond);
  // Strength is treated like no third kind at all, so it gets no counter here.
  if (thirdType == None || thirdType == Strength) {
    bar.heroExp->Reset();
    bar.diceCtrl->Reset();
  } else if (thirdType == ExpItem) {
    bar.heroExp->InitMoney(ExpItem);
  } else if (thirdType == HeroAdvanceItem || thirdType == Dice) {
    bar.diceCtrl->InitMoney(thirdType);
  } else {
    bar.thirdCtrl->InitMoney(thirdType, itemId);
  }
  bar.RaiseAbove(targetPanel);
  if (!bar.panelAnimation) return;
  bar.panelAnimation->PlayForward();
  bar.panelAnimation->ResetToBeginning();
}

void UIMoneyPanel::ShowMoneyCustom(UIPanelCtrlBase& targetPanel, EItemType firstType, int32_t firstItemId,
                                   EItemType secondType, int32_t secondItemId, EItemType thirdType,
                                   int32_t thirdItemId) {
  if (!money_bar) {
    return ShowLater(targetPanel, [=](UIPanelCtrlBase& screen) {
      ShowMoneyCustom(screen, firstType, firstItemId, secondType, secondItemId, thirdType, thirdItemId);
    });
  }
  UIMoneyPanel& bar = *money_bar;
  using enum EItemType;
  // Silver in first place and diamonds in second have counters of their own; any other kind there
  // goes to firstCtrl or secondCtrl. Of each pair one gets None and hides. For example, Dice and
  // Diamond light up firstCtrl and diamondCtrl.
  bar.silverCtrl->InitMoney(firstType == Silver ? Silver : None);
  bar.firstCtrl->InitMoney(firstType == Silver ? None : firstType, firstItemId);
  bar.diamondCtrl->InitMoney(secondType == Diamond ? Diamond : None);
  bar.secondCtrl->InitMoney(secondType == Diamond ? None : secondType, secondItemId);
  bar.thirdCtrl->InitMoney(thirdType, thirdItemId);
  bar.RaiseAbove(targetPanel);
}

void UIMoneyPanel::RaiseAbove(UIPanelCtrlBase& target) {
  const Ref<UIPanel> screen = target.panel();
  if (!screen) return;
  // A screen at depth 40 puts the bar at 48. SourceDepth_ stays untouched, so repeated calls don't
  // add up.
  panel_->SetDepth(screen->Depth() + DEPTH_BEYOND);
  panel_->JoinScreen(screen);
}

void UIMoneyPanel::RestoreDepth() {
  if (!money_bar) return;
  money_bar->panel_->SetDepth(money_bar->SourceDepth_);
  money_bar->panel_->JoinScreen({});
}

void UIMoneyPanel::HideMoney() {
  // With no bar yet, hiding means taking back the request that waits for it.
  if (!money_bar) {
    *awaits_bar = nullptr;
    return;
  }
  // Inactive ones are included because Reset() switches a counter's node off.
  for (UIMoneyCtrl* counter : money_bar->node().GetComponentsInChildren<UIMoneyCtrl>(Inactive::Include)) {
    counter->Reset();
  }
  HideAllEffect();
  if (money_bar->panelAnimation) money_bar->panelAnimation->Finish();
}

void UIMoneyPanel::SetMoneyActive(bool isShow) {
  // Switches the whole bar while the counters keep their kinds, unlike HideMoney(), which clears
  // them.
  if (money_bar) money_bar->node().SetActive(isShow);
}

void UIMoneyPanel::PlayYuanBaoEffect() {
  if (!money_bar || !money_bar->Running() || HoroscopeDataCenter::State().IsHoroscope) return;
  if (std::ranges::any_of(kScreensWithOwnReveal, IsPanelActive)) return;
  // A flight still under way is replaced, as two routines would move the same icons.
  money_bar->StopRoutine("diamonds");
  money_bar->StartRoutine(money_bar->Gain(money_bar->yuanBaoEffect, money_bar->yuanbaoMoveGo, -300, 42),
                          "diamonds");
}

void UIMoneyPanel::PlayYinLiangEffect() {
  if (!money_bar || !money_bar->Running() || IsPanelActive(panels::HeroComposeUIPanel)) return;
  money_bar->StopRoutine("silver");
  money_bar->StartRoutine(money_bar->Gain(money_bar->yinLiangEffect, money_bar->yinliangMoveGo, -450, -150),
                          "silver");
}

// Waits until the rewards have been seen and no dialog covers the bar, then plays the flash,
// pauses a second and flies the icons to their parent's origin. The effect and the icons are taken
// by value because the routine lives on after the call that started it.
Routine UIMoneyPanel::Gain(Ref<UIParticleEffect> flash, Icons icons, int32_t left, int32_t right) {
  constexpr int kSteps = 20;  // a frame each
  constexpr float kStartY = -565;
  for (const Ref<Node>& icon : icons) icon->SetActive(false);
  Routine seen = RewardsSeen();
  co_await std::move(seen);
  while (IsCovered(*panel_)) co_await NextFrame();
  RestartGainEffect(flash);
  co_await Seconds(1);
  for (const Ref<Node>& icon : icons) {
    icon->SetPosition({static_cast<float>(world().Chance().Int(left, right)), kStartY, 0});
    icon->SetActive(true);
  }
  for (int steps = kSteps; steps > 0; --steps) {
    co_await NextFrame();
    // The factors 19/20, 18/19 and so on multiply to an even pace: from -565, y is -536.75 after
    // one step and -282.5 after ten. The last factor is 0, so each icon ends exactly at the
    // origin, wherever it began.
    const float rest = static_cast<float>(steps - 1) / static_cast<float>(steps);
    for (const Ref<Node>& icon : icons) icon->SetPosition(icon->Position() * rest);
  }
  // Leaves the icons at the origin for one frame before they vanish.
  co_await NextFrame();
  for (const Ref<Node>& icon : icons) icon->SetActive(false);
}

void UIMoneyPanel::PlayDiamondEffect() {
  if (money_bar) RestartGainEffect(money_bar->diamondGainEffect);
}

void UIMoneyPanel::PlayCoinEffect() {
  if (money_bar) RestartGainEffect(money_bar->coinGainEffect);
}

void UIMoneyPanel::HideAllEffect() {
  if (!money_bar) return;
  UIMoneyPanel& bar = *money_bar;
  bar.StopRoutines();
  // A stopped flight never gets to hide its icons itself, so that is done here.
  for (const Icons& icons : {Icons(bar.yuanbaoMoveGo), Icons(bar.yinliangMoveGo)}) {
    for (const Ref<Node>& icon : icons) part::Show(icon, false);
  }
  for (const auto* effect :
       {&bar.yuanBaoEffect, &bar.yinLiangEffect, &bar.diamondGainEffect, &bar.coinGainEffect}) {
    if (*effect) (*effect)->Stop();
  }
}

}  // namespace game
