/*
 * Turns the name of a kind of fight and a report number into a request for that battle report.
 * StartReplay looks the name up in kKinds and sends the request; in a headless run without a
 * screenshot it then hands over to FollowToResult, which posts itself again frame by frame, speeds
 * the fight up and ends the program once the result is shown.
 */
#include "app/replays.h"

#include <algorithm>
#include <cstdio>

#include "battle/view/running_replay.h"
#include "data/pvp/pvp_data_center.h"
#include "engine/app.h"
#include "engine/scene/world.h"
#include "enums/battle.h"
#include "enums/modes.h"
#include "framework/ui_context.h"
#include "panels/AirshipPvpPanel.h"
#include "panels/PvpPanel.h"
#include "protocol/pvp.h"
#include "shell/game_state.h"
#include "shell/main_root.h"

namespace game {
namespace {

constexpr std::pair<std::string_view, EmPVPType> kKinds[] = {{"report", EmPVPType::None},
                                                             {"arena", EmPVPType::Arena},
                                                             {"grab", EmPVPType::Grab},
                                                             {"tower", EmPVPType::Tower},
                                                             {"campaign", EmPVPType::PVE},
                                                             {"world_boss", EmPVPType::WorldBoss},
                                                             {"club_boss", EmPVPType::ClubBoss},
                                                             {"anniversary", EmPVPType::HitPlannner},
                                                             {"cross_arena", EmPVPType::CrossArena},
                                                             {"alliance", EmPVPType::CrossAlliance},
                                                             {"airfight", EmPVPType::Airfight},
                                                             {"double_tower", EmPVPType::DoubleTower}};

constexpr float kHeadlessSpeed = 16;
// 18000 frames, which are five minutes at 60 frames a second.
constexpr int64_t kLongestFrames = 60 * 60 * 5;

// Once a frame, until the result is on screen.
void FollowToResult(int64_t frames) {
  World::Current().Post([frames] {
    const auto replay = replay::RunningReplay::Get();
    // Set again in each step while the fight runs, so another speed set in between does not last.
    if (replay && !replay->Show().IsOver()) Main::SetGameSpeed(kHeadlessSpeed);
    const auto is_top = [](std::string_view id) { return UIPanelManagerLocal::Instance().IsTopPanel(id); };
    // The end of the fight is not enough: while one of these two panels is still on top, no result
    // covers it and the wait goes on.
    if (replay && replay->Show().IsOver() && !is_top(panels::PvpPanel) && !is_top(panels::AirshipPvpPanel)) {
      // The exit code tells that the replay came to its end, not who won: a lost fight also quits
      // with 0.
      std::printf("%s\n", PvpDataCenter::State().result == 1 ? "won" : "lost");
      return App::Current().Quit(0);
    }
    // Also ends a run whose replay has not begun by then, since the frames count from the request.
    if (frames > kLongestFrames) return App::Current().Quit(1);
    FollowToResult(frames + 1);
  });
}

}  // namespace

std::string ReplayKinds() {
  std::string names;
  for (const auto& [name, kind] : kKinds) names += Join(names.empty() ? "" : ", ", name);
  return names;
}

void StartReplay(const std::string& kind, uint64_t seed) {
  const auto found = std::ranges::find(kKinds, kind, &std::pair<std::string_view, EmPVPType>::first);
  if (found == std::end(kKinds)) throw GameError(Join("\"", kind, "\" is none of ", ReplayKinds()));
  // Only the club boss needs a battle type of its own; the other kinds differ by pvpType alone.
  const bool is_club_boss = found->second == EmPVPType::ClubBoss;
  PvpCGMessage::CG_PVP_Battle_Report(
      0, static_cast<int64_t>(seed), false,
      BeginFight({.type = is_club_boss ? BattleType::CLUBBOSS_BATTLE : BattleType::NONE,
                  .pvpType = found->second,
                  .report = Join(seed)},
                 [] { App::Current().Quit(1); }));
  const AppOptions& options = App::Current().Options();
  // A headless run that is to take a screenshot keeps its normal speed and is not ended from here.
  if (options.headless && options.screenshot.empty()) FollowToResult(0);
}

}  // namespace game
