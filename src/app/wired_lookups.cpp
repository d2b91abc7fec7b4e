#include "app/wired_lookups.h"

#include "data/companions/harem_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/scene/world.h"
#include "shell/game_state.h"
#include "shell/script_entries.h"
#include "shell/texts.h"

namespace game {

int32_t WiredLookups::LevelId() const { return GameStateManager::Instance().LevelID; }

int32_t WiredLookups::RoleLevel() const { return RoleDataCenter::GetLevel(); }

std::vector<int32_t> WiredLookups::HaremHeroes() const { return HaremDataCenter::GetHaremHeroList(); }
int32_t WiredLookups::Draw(int32_t end) { return World::Current().Chance().Int(0, end); }
std::string WiredLookups::Language() const { return Localization::curLanguage(); }

void WiredLookups::UseDefaultLanguage() { Localization::SetLanguage(Localization::defaultLanguagesNames()); }

std::string WiredLookups::Text(std::string_view key) const { return Localization::Get(key); }

std::string WiredLookups::Text(std::string_view key, std::initializer_list<std::string> values) const {
  return FormatList(Text(key), std::vector<FormatArg>(values.begin(), values.end()));
}

void WiredLookups::TakeUnknownTable(std::string_view name, std::string_view bytes) {
  ILRContext::CallStaticFunc("ILRStaticDataCenter", "InitOneTable", {std::string(name), std::string(bytes)});
}

}  // namespace game
