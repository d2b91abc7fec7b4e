#include "features/replay_hud/public/pvp_base_panel.h"

#include "engine/scene/node.h"
#include "shell/main_root.h"
#include "shell/screen_slot.h"

// The overlay of a replayed fight.
namespace game::replay_hud {

void PvpBasePanel::OnOpen(const Args&) {
  parts_ = node().GetComponentsInChildren<ReplayPart>(Inactive::Include);
  Keep(ScreenSlot<replay::ReplayHud>::Fill(*this));
  OnRestart();
}

// Back to the normal pace, which is not saved.
void PvpBasePanel::OnClose() { Main::SetGameSpeed(1); }

// The back key leaves a replay only as its buttons do.
void PvpBasePanel::CloseClick() {
  for (ReplayPart* part : parts_) part->OnBackKey();
}

void PvpBasePanel::OnRestart() {
  const auto running = replay::RunningReplay::Get();
  if (!running) return;
  Init(running->Show());
  for (ReplayPart* part : parts_) part->Init(running->Show());
}

void PvpBasePanel::OnLateUpdate() {
  const auto running = replay::RunningReplay::Get();
  if (!running) return;
  Refresh(running->Show());
  for (ReplayPart* part : parts_) part->Refresh(running->Show());
}

void PvpBasePanel::OnReplayEvent(const replay::Event& event) {
  const Replay& show = replay::RunningReplay::Get()->Show();
  for (ReplayPart* part : parts_) part->OnReplayEvent(show, event);
}

}  // namespace game::replay_hud
