/*
 * Answers the questions of the tables' look-ups from the running game. Level, role and language
 * are asked for anew at each call and nothing is kept here, so a change counts from the next
 * look-up on.
 */
#include "app/wired_lookups.h"

#include "data/companions/openings.h"
#include "data/role/role_data_center.h"
#include "engine/scene/world.h"
#include "shell/game_state.h"
#include "shell/script_entries.h"
#include "shell/texts.h"

namespace game {

int32_t WiredLookups::LevelId() const { return GameStateManager::Instance().LevelID; }

int32_t WiredLookups::RoleLevel() const { return RoleDataCenter::GetLevel(); }

std::vector<NewFunctionTemplateVO> WiredLookups::OtherOpenings(int32_t level) const {
  return CompanionOpenings(level);
}
int32_t WiredLookups::Draw(int32_t end) { return World::Current().Chance().Int(0, end); }
std::string WiredLookups::Language() const { return Localization::curLanguage(); }

void WiredLookups::UseDefaultLanguage() { Localization::SetLanguage(Localization::defaultLanguagesNames()); }

void WiredLookups::TakeUnknownTable(std::string_view name, std::string_view bytes) {
  // The views are copied into strings, since the script call takes a list of values of its own.
  ILRContext::CallStaticFunc("ILRStaticDataCenter", "InitOneTable", {std::string(name), std::string(bytes)});
}

}  // namespace game
