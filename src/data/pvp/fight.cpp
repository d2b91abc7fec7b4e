/*
 * Holds, per login, the fight that is asked for or running and the one left last. PrepareFight and
 * BeginFight fill the current one, EnterFight marks it as running, and EndFight moves it to the
 * last one. LeaveFight combines its way back with the journey's last stop to choose the scene and
 * panels that follow.
 */
#include "data/pvp/fight.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/pvp/journey.h"
#include "data/role/role_data_center.h"
#include "data/under_way.h"
#include "enums/battle.h"
#include "framework/panels/panel_class.h"
#include "panels/CompetitiveEntrancePVPUIpanel.h"
#include "panels/CompetitiveEntranceUIpanel.h"

namespace game {
namespace {

struct Fights {
  Fight current, last;
  bool isRunning = false;  // the current one
  UnderWay request;
};
PerLogin<Fights> fights;

// The way to the fight's panel among what was open where the fight began.
PanelPlaces PlacesTo(const WayBack& back, PanelPlaces places) {
  const auto cut_after = [&](std::string_view panel) {
    const auto found = std::ranges::find(places, panel, &PanelPlace::id);
    if (panel.empty() || found == places.end()) return false;
    places.erase(found + 1, places.end());
    return true;
  };
  // If the panel was open, only what stood above it goes: A, B, C with panel B gives A, B.
  // Otherwise it is put on the screen below it, or on an entrance panel that was open, or stands
  // alone.
  if (!cut_after(back.panel)) {
    const bool has_below = cut_after(back.below) || cut_after(panels::CompetitiveEntranceUIpanel) ||
                           cut_after(panels::CompetitiveEntrancePVPUIpanel);
    if (!has_below) places.clear();
    if (!back.below.empty() && (places.empty() || places.back().id != back.below))
      places.push_back({.id = std::string(back.below)});
    places.push_back({.id = std::string(back.panel)});
  }
  // There is a last place in either case: the panel found above, or the one just added.
  if (!back.args.empty()) places.back().args = back.args;
  return places;
}

}  // namespace

const Fight& CurrentFight() { return fights->current; }
Fight& LastFight() { return fights->last; }

void PrepareFight(Fight fight) {
  // A computed fight would take the last stage's result for its own.
  BattleFieldDataCenter::State().battleJieSuanMsg = nullptr;
  // One that is begun from a result leads back from there.
  const bool names_way = fight.back.scene || !fight.back.panel.empty();
  if (fights->isRunning && !names_way) fight.back = fights->current.back;
  fights->current = std::move(fight);
  fights->isRunning = false;
}

RequestEnded BeginFight(Fight fight, std::function<void()> failed) {
  // One that is begun from a result leaves the player there if it is refused.
  const auto before = fights->isRunning ? std::optional(fights->current) : std::nullopt;
  PrepareFight(std::move(fight));
  return fights->request.Begin(0, [before, failed = std::move(failed)] {
    fights->current = before.value_or(Fight());
    fights->isRunning = before.has_value();
    if (failed) failed();
  });
}

void LeaveFight() {
  const WayBack back = CurrentFight().back;
  Stop stop = LastStop();
  const bool is_closed = back.function != 0 && RoleDataCenter::IsClosedByDebt(back.function);
  const bool opens = !is_closed && PanelClasses::Find(back.panel);
  if (back.scene) stop = {.scene = *back.scene};
  if (opens) stop.places = PlacesTo(back, std::move(stop.places));
  // The arguments belong to the panel if it opens, and go to the scene if it does not.
  ReturnTo(stop.scene, std::move(stop.places), opens ? Args() : back.args);
}

void EnterFight(std::optional<BattleType> played) {
  const bool is_campaign = played == BattleType::NORMAL_BATTLE || played == BattleType::NEWNIGHTMARE_BATTLE;
  // A prepared fight of the same type keeps its team, stage and way back; another type means that
  // it was not meant for this scene.
  if (played && CurrentFight().type != *played)
    PrepareFight({.type = *played, .back = is_campaign ? WayBack{.scene = SceneStart::LevelMap} : WayBack()});
  fights->isRunning = true;
}

void EndFight() {
  // A fight that is only prepared is not running and so survives this call, and a second call
  // cannot overwrite the last fight with an empty one.
  if (std::exchange(fights->isRunning, false)) fights->last = std::exchange(fights->current, {});
}

}  // namespace game
