#pragma once

#include <string_view>

// The city's announcement of a stage of the championship between servers.
namespace game::city {

bool MayWatchChampionship();
// The panel that announces the current stage; empty if there is nothing to announce.
std::string_view ChampionshipNotice(bool newDay);

}  // namespace game::city
