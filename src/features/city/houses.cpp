/*
 * Finds the place in the city where a function is reached, with the key of its name. A fixed list
 * is asked first, then the table of entrances, and a function found in neither is its own house.
 */
#include "features/city/public/houses.h"

#include <algorithm>

#include "enums/functions.h"
#include "tables/by_column.h"
#include "tables/rows/entrances.h"

namespace game::city {
namespace {

// What is elsewhere than at the gate, which leads to all challenges.
struct Lodger {
  EmFunctionID function, house;
  std::string_view name = {};
};
// DailyInstance is its own house, yet it needs a row: a match here ends the search before the
// entrances could send it to the gate. Rows without a name return an empty one.
constexpr Lodger kLodgers[] = {
    {EmFunctionID::DailyInstance, EmFunctionID::DailyInstance},
    {EmFunctionID::OrnamentGrab, EmFunctionID::OrnamentGrab, "City_Den"},
    {EmFunctionID::ArenaNew, EmFunctionID::PVPEntrance},
    {EmFunctionID::Mineral, EmFunctionID::PVPEntrance, "City_Arena"},
    {EmFunctionID::CrossArena, EmFunctionID::PVPEntrance, "City_Arena"},
    {EmFunctionID::GodLikeBeast, EmFunctionID::Pet, "City_Pets"},
    {EmFunctionID::NewNightmareTranscript, EmFunctionID::BattleFieldPVE, "City_Mill"},
    {EmFunctionID::EquipGifts, EmFunctionID::EquipGiftsEntrance, "Talent_MeditationRoom"},
    {EmFunctionID::ResonanceCrystal, EmFunctionID::EquipGiftsEntrance, "Talent_MeditationRoom"},
    {EmFunctionID::Pantheon, EmFunctionID::EquipGiftsEntrance, "Talent_MeditationRoom"}};

}  // namespace

// The order matters, as a function may be in both the list and the entrances, and the list must
// win. Mineral gives PVPEntrance with "City_Arena".
House HouseOf(int32_t functionID) {
  const auto lodger = std::ranges::find(kLodgers, EmFunctionID{functionID}, &Lodger::function);
  if (lodger != std::end(kLodgers)) return {static_cast<int32_t>(lodger->house), lodger->name};
  if (FirstBy<&CompetiveEntranceTemplateVO::functionId>(functionID))
    return {static_cast<int32_t>(EmFunctionID::ChanglleEntry), "City_Gate"};
  return {functionID, {}};
}

}  // namespace game::city
