#include "app/back_key.h"

#include <algorithm>

#include "engine/pointer.h"
#include "enums/game_flow.h"
#include "framework/panels/inner_dialog.h"
#include "framework/ui_context.h"
#include "panels/BeginnersGuidePanel.h"
#include "panels/ChooseLoginTypePanel.h"
#include "panels/DialoguePanel.h"
#include "panels/GameExitPanel.h"
#include "panels/HaremSleepActivityPanel.h"
#include "panels/MainCityPanel.h"
#include "panels/OpenFunctionShinePanel.h"
#include "panels/RecruitPanel.h"
#include "panels/RecruitResultPanel.h"
#include "panels/RenamePanel.h"
#include "panels/SceneUIPanelCity.h"
#include "panels/TreasureRewardPanel.h"
#include "panels/TreasureUIPanel.h"
#include "panels/UIHaremGameTouchPanel.h"
#include "panels/UILoginBgPanel.h"
#include "panels/UILoginServerPanel.h"
#include "shell/audio_manager.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/input_blocker.h"
#include "shell/menu_screen.h"
#include "shell/screen_slot.h"

namespace game {
namespace {

// No way leads back from here, so the key offers to leave the game.
constexpr std::string_view kBaseScreens[] = {panels::MainCityPanel, panels::SceneUIPanelCity};
constexpr std::string_view kLoginBaseScreens[] = {panels::UILoginServerPanel, panels::ChooseLoginTypePanel,
                                                  panels::UILoginBgPanel};
constexpr std::string_view kScreensWithoutBack[] = {
    panels::MainCityPanel,         panels::RecruitPanel,          panels::RecruitResultPanel,
    panels::TreasureUIPanel,       panels::TreasureRewardPanel,   panels::HaremSleepActivityPanel,
    panels::UIHaremGameTouchPanel, panels::OpenFunctionShinePanel};
constexpr std::string_view kOverlaysWithoutBack[] = {panels::RenamePanel, panels::BeginnersGuidePanel,
                                                     panels::DialoguePanel};

constexpr int32_t kBackSound = 220002;  // as of the arrow on the screen

struct TopPanel {
  // The guide's own panel is none to go back from.
  explicit TopPanel(UIPanelManager& manager) : manager(manager) {
    const PanelStack::Entry* top = manager.Stack().Top(panels::BeginnersGuidePanel);
    if (top) id = top->id;
    if (top && !top->script) layer = top->layer;
    if (const auto panel = top ? manager.TryGetPanel(id) : nullptr)
      place = {panel->panel()->Depth(), panel->OpenOrder()};
  }
  // The news that run over a scene leave the key to what they run over.
  bool LiesAbove(const TopPanel& other) const {
    return layer >= (other.id.empty() ? 0 : 1) && place > other.place;
  }
  bool IsOneOf(std::span<const std::string_view> ids) const { return std::ranges::count(ids, id) > 0; }
  void Close() const {
    const auto panel = manager.TryGetPanel(id);
    if (!panel) return manager.ClosePanel(id);
    AudioMgr::PlaySound(kBackSound);
    if (!InnerDialog::LeaveOpen(panel->node())) panel->CloseClick();
  }

  UIPanelManager& manager;
  std::string id;
  int layer = -1;
  std::pair<int, uint64_t> place = {-1, 0};  // its depth; of two at the same, the later one is above
};

// What they wait for would be lost with a closed panel.
bool TouchesAreBlocked() {
  if (!PointerEvents::Exists()) return false;
  const PointerEvents& events = PointerEvents::Current();
  return ForceInputCtrl::IsActive() || (events.ignoreAll.Held() && !events.urgent.Held());
}

void GoBack() {
  if (TouchesAreBlocked()) return;
  const TopPanel screen(UIPanelManagerLocal::Instance()), overlay(UIPanelManagerGlobal::Instance());
  if (overlay.LiesAbove(screen)) return overlay.Close();
  const GameStateManager& game = GameStateManager::Instance();
  const bool in_login = game.IsIn(GameState::GS_LOGIN);
  // The first steps need their screens, but in their fights everybody may pause, and may leave them.
  if (!in_login && !game.IsInPveBattle() && !BeginnersGuideLogic::IsPlayerFree() &&
      !GuidePort::Get().IsQuiet())
    return;
  const bool is_base = in_login ? screen.IsOneOf(kLoginBaseScreens) : screen.IsOneOf(kBaseScreens);
  if (!is_base && !screen.id.empty()) return screen.Close();
  if (!ScreenSlot<MenuScreen>::Call(&MenuScreen::CloseMenu)) screen.manager.OpenPanel(panels::GameExitPanel);
}

}  // namespace

void ReturnUtil::AndroidEscapeForReturn() {
  if (GameStateManager::Instance().IsLoading()) return;
  if (!GuidePort::Get().PressBackKey()) GoBack();
}

void ReturnUtil::ReAndroidEscapeForReturn() {
  if (!GameStateManager::Instance().IsLoading()) GoBack();
}

void ReturnUtil::AndroidReturnLogic(int mainLayer, bool isMainActive, const Callback<>& callBack) {
  const TopPanel screen(UIPanelManagerLocal::Instance()), overlay(UIPanelManagerGlobal::Instance());
  if (screen.id.empty() || screen.IsOneOf(kScreensWithoutBack) || overlay.IsOneOf(kOverlaysWithoutBack))
    return;
  if (screen.layer <= mainLayer && overlay.layer <= mainLayer && isMainActive) return callBack();
  (overlay.LiesAbove(screen) ? overlay : screen).Close();
}

}  // namespace game
