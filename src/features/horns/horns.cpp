/*
 * Collects notices into one pool per bar and, on each update, asks the pooled carriers whether
 * their line is due. A due line moves on into the bar's waiting queue, and the bar's panel is
 * opened if it is shut. Pools and queues live in per-login states that are reached through StateOf
 * by the horn's number.
 */
#include "features/horns/public/horns.h"

#include <array>

#include "core/lifetime.h"
#include "features/horns/horn_state.h"
#include "framework/panels/panel_manager.h"
#include "framework/ui_context.h"
#include "panels/UICombineHornPanel.h"
#include "panels/UINewPlayerHornPanel.h"
#include "panels/UIPlayerHornPanel.h"
#include "panels/UISystemHornPanel.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"

namespace game::horns {
namespace {

using Horn = HornScreen::Horn;

// The order must follow the values of Horn, because the same number picks the panel here and the
// state in `bars`.
constexpr std::string_view kBarPanels[] = {panels::UIPlayerHornPanel, panels::UISystemHornPanel,
                                           panels::UINewPlayerHornPanel, panels::UICombineHornPanel};
PerLogin<std::array<BarState, std::size(kBarPanels)>> bars;

// The combined bar takes notices only while somebody keeps it open.
void AddTVNotice(Horn horn, const Shared<Broadcast>& notice) {
  UIPanelManager& panels = UIPanelManagerGlobal::Instance();
  const std::string_view id = kBarPanels[static_cast<size_t>(horn)];
  if (horn == Horn::Combine && !panels.IsPanelOpen(id)) return;
  StateOf(horn).waiting.Add(notice);
  StateOf(horn).has_news = true;
  // Opened after the notice is queued, so that a panel that looks at the queue on opening finds it
  // there.
  if (!panels.IsPanelOpen(id)) panels.OpenPanel(id);
}

}  // namespace

BarState& StateOf(Horn horn) { return (*bars)[static_cast<size_t>(horn)]; }

Horns::Horns(World& world) : world_(world), slot_(ScreenSlot<HornScreen>::Fill(*this)) {
  world.At(Phase::Events).Add(this, &Horns::Update);
}

void Horns::AddTVNoticeToPool(Horn horn, const Shared<Broadcast>& notice) {
  if (horn == Horn::Combine && notice->type != kPlayerType && notice->type != kSystemType) return;
  // System notices last for a window on the combined bar too; player notices last for a count on
  // whichever bar they are.
  const bool by_time = horn == Horn::System || (horn == Horn::Combine && notice->type == kSystemType);
  StateOf(horn).pool.emplace_back(notice, by_time ? HornCarrier::Lasts::Window : HornCarrier::Lasts::Count,
                                  world_.Clock().time);
}

void Horns::Update() {
  // The first steps are a newcomer's own.
  const bool busy =
      GameStateManager::Instance().IsInBattle() || !BeginnersGuideLogic::IsBeginnersGuideFinished();
  for (const Horn horn : {Horn::Player, Horn::System, Horn::NewPlayer, Horn::Combine}) {
    auto& pool = StateOf(horn).pool;
    for (HornCarrier& carrier : pool) {
      if (carrier.ShowBroadCast(world_.Clock().time, busy)) AddTVNotice(horn, carrier.broadCast());
    }
    // Ended carriers go after the loop, since erasing inside it would invalidate its iterators.
    std::erase_if(pool, [](const HornCarrier& carrier) { return carrier.Ended(); });
  }
}

}  // namespace game::horns
