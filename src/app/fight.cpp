#include "app/fight.h"

#include <cstdio>

#include "app/table_loading.h"
#include "battle/sim/auto_player.h"
#include "battle/sim/sample_team.h"
#include "engine/files.h"
#include "engine/package.h"
#include "engine/text.h"
#include "shell/game_content.h"
#include "tables/rows/waves.h"

namespace game {
namespace {

template <class T>
T FightNumber(const std::string& text) {
  const auto number = ParseNumber<T>(text);
  if (!number) throw GameError(Join("\"", text, "\" is no number"));
  return *number;
}

}  // namespace

void FightOptions::AddTo(std::vector<AppOption>& options) {
  options.push_back({"--fight", "WAVE",
                     "let the automatic player fight this wave, such as 10110, and print the report",
                     [this](const std::string& text) { wave = FightNumber<int32_t>(text); }});
  options.push_back({"--seed", "N", "the seed of that fight, 1 if not given",
                     [this](const std::string& text) { seed = FightNumber<uint64_t>(text); }});
}

int PlayHeadlessFight(const FightOptions& options) {
  const auto [wave, seed] = options;
  try {
    GameContent content(World::Current(), PackagedFolder().string());
    LoadTables(content);
    const auto row = BattleNormalSetVODataCenter::GetTemplateVO(wave, false);
    if (!row) throw GameError(Join("There is no wave ", wave));
    const Ref<TextAsset> level = content.Keep<TextAsset>({Join(row->mapID, ".level")})[0];
    if (!level) throw GameError(Join("There is no battlefield ", row->mapID));
    battle::Battle fight(battle::SampleSetup(wave, battle::ReadLevel(level->Bytes()), seed));
    const bool ended = battle::PlayOut(fight);
    std::fputs(battle::Summary(fight).c_str(), stdout);
    return ended ? 0 : 1;
  } catch (const GameError& error) {
    LogError(error.what());
    return 1;
  }
}

}  // namespace game
