#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "data/pvp/lent_heroes.h"
#include "protocol/warhighest.h"

namespace game {

struct GC_War_End_Msg;

// What lasts for one login.
struct WarhighestState {
  std::vector<Shared<WarhighestBean>> warhighestList;
  std::vector<Shared<WarhighestRankBean>> warhighestRankList;
  int32_t rank = 0, totalScore = 0;
  // By level.
  std::map<int32_t, Shared<List<Shared<WarhighestWaveBean>>>> warWaveinfoMap;
  std::map<int32_t, Shared<List<Shared<HeroXYInfo>>>> warLevelHeroPostMap;
  std::map<int32_t, Shared<List<Shared<HeroAttributeBean>>>> levelHeroDict;
  Shared<GC_War_End_Msg> warEndmsg;

  // Set by the screens.
  int32_t curEnterLevelID = 0;
  Shared<WarhighestWaveBean> curEnterWaveData;
};

// The weekly score mode, fought with lent heroes on fixed posts.
class WarhighestDataCenter {
 public:
  using Levels = std::vector<Shared<WarhighestBean>>;

  static WarhighestState& State();
  // The level and the wave that the player fights.
  static void EnterLevel(int32_t level) { State().curEnterLevelID = level; }
  static void MeetWave(const Shared<WarhighestWaveBean>& wave) { State().curEnterWaveData = wave; }

  static void SetMyRank(int32_t myRank);
  static void SetMyTotalScore(int32_t myScore);
  static void SetCurWeekonlist(Levels warList);
  static void SetWarhighestRankList(std::vector<Shared<WarhighestRankBean>> list);
  static void UpdateWarhighestWaveList(const Shared<GC_WarHighest_Wave_Msg>& msg);
  static void UpdateWarhighestWaveData(const Shared<GC_WarHighest_Wave_Update_Msg>& msg);
  static void ReceiveWarEnd(const Shared<GC_War_End_Msg>& msg);
  static void SetHerolist(int32_t levelID, int32_t heropoolID);  // a lent hero's key is its id

  // Before the week's levels have come, seven placeholders to draw. The next two never find those.
  static Levels LevelsToShow();
  static Shared<WarhighestBean> GetWarhighestLevelDataByIndex(int32_t levelIndex);
  static Shared<WarhighestBean> GetWarhighestLevelDataByLevelID(int32_t levelID);
  // Null for an unknown level.
  static Shared<List<Shared<WarhighestWaveBean>>> GetCurLevelWaveInfo(int32_t levelID);
  static Shared<List<Shared<HeroXYInfo>>> HeroPositions(int32_t levelID);
  static Shared<List<Shared<HeroAttributeBean>>> GetHerolist(int32_t levelID);
  static Shared<HeroAttributeBean> GetHeroBean(int64_t rolekey, int32_t levelID);
  static std::vector<LentTowerHero> GetCurLevelHeroTowerList();
};

}  // namespace game
