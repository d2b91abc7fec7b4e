/*
 * Keeps where the heroes stand on a map, in the level records of State() and in a client list
 * saved as JSON text in a player preference. EnterGameInit fills the client list from that text
 * and has to run before RememberPlacement, which writes the whole text anew from the list in
 * memory. While the guide still binds the player, the level's record is used first; otherwise a
 * wave's row supplies the key of the client list.
 */
#include <nlohmann/json.hpp>

#include "data/campaign/battle_field_data_center.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "framework/prefs/player_prefer_entries.h"
#include "shell/guide.h"
#include "tables/rows/waves.h"

namespace game {
namespace {

using Placements = std::vector<Shared<GC_War_Info_Msg>>;

// LevelId holds a level's id in the level records, but a row's isSaveSquad in the client list, so
// the two kinds must not be mixed.
Shared<GC_War_Info_Msg> MakePlacement(int32_t id, const List<Shared<HeroXYInfo>>& posts) {
  auto placement = MakeShared<GC_War_Info_Msg>();
  placement->LevelId = id;
  *placement->HeroXYInfoList = posts;
  return placement;
}

// The key names must match those ReadPlacements asks for, or the next load fails as a whole.
std::string WritePlacements(const Placements& placements) {
  auto all = nlohmann::json::array();
  for (const auto& placement : placements) {
    auto posts = nlohmann::json::array();
    for (const auto& post : *placement->HeroXYInfoList)
      posts.push_back({{"key", post->key}, {"coordId", post->coordId}});
    all.push_back({{"LevelId", placement->LevelId}, {"HeroXYInfoList", std::move(posts)}});
  }
  return all.dump();
}

// A damaged text remembers nothing.
Placements ReadPlacements(const std::string& text) try {
  Placements placements;
  // Nothing saved yet is no damage: the parser would throw on an empty text and cause a needless
  // warning.
  if (text.empty()) return placements;
  for (const auto& entry : nlohmann::json::parse(text)) {
    List<Shared<HeroXYInfo>> posts;
    for (const auto& post : entry.at("HeroXYInfoList")) {
      // The reference points into the object the list already holds, so filling info fills the
      // post.
      HeroXYInfo& info = *posts.emplace_back(MakeShared<HeroXYInfo>());
      post.at("key").get_to(info.key);
      post.at("coordId").get_to(info.coordId);
    }
    placements.push_back(MakePlacement(entry.at("LevelId").get<int32_t>(), posts));
  }
  return placements;
} catch (const nlohmann::json::exception& error) {
  // One bad entry discards those read before it too, as the list built so far is lost with the
  // exception.
  LogWarning("the remembered placements are unreadable: ", error.what());
  return {};
}

}  // namespace

void BattleFieldDataCenter::EnterGameInit() {
  State().battleFieldLevelInfoListInClient = ReadPlacements(PlayerPreferEntries::NormalBattleTowerHero.Get());
}

// A beginner's heroes stand where he had them on this level. Later a placement serves all waves on its map.
Shared<GC_War_Info_Msg> BattleFieldDataCenter::GetPlacement(int32_t levelID, int32_t waveID) {
  if (auto level = FindLevel(levelID); level && !BeginnersGuideLogic::IsPlayerFree()) return level;
  const auto row = BattleNormalSetVODataCenter::GetTemplateVO(waveID, true);
  if (!row) return nullptr;
  // Waves whose rows share one isSaveSquad find the same placement: with 7 on both waves 12 and
  // 13, what was remembered on 12 is found on 13.
  return FirstWhere(State().battleFieldLevelInfoListInClient,
                    [&](const auto& placement) { return placement->LevelId == row->isSaveSquad; });
}

void BattleFieldDataCenter::RememberPlacement(int32_t levelID, int32_t waveID,
                                              const List<Shared<HeroXYInfo>>& infoList) {
  if (!BeginnersGuideLogic::IsPlayerFree()) {
    if (const auto level = FindLevel(levelID)) {
      *level->HeroXYInfoList = infoList;
    } else {
      State().battleFieldLevelInfoList.push_back(MakePlacement(levelID, infoList));
    }
  }
  const auto row = BattleNormalSetVODataCenter::GetTemplateVO(waveID, true);
  // Zero or less means that the wave keeps nothing in the client list; a beginner's level record
  // has been changed by then all the same.
  if (!row || row->isSaveSquad <= 0) return;
  Placements& placements = State().battleFieldLevelInfoListInClient;
  Upsert(placements, MakePlacement(row->isSaveSquad, infoList), &GC_War_Info_Msg::LevelId);
  PlayerPreferEntries::NormalBattleTowerHero.Set(WritePlacements(placements));
}

}  // namespace game
