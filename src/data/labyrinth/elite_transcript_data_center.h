#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/heroes/hero_data.h"
#include "data/labyrinth/grid_data.h"
#include "engine/base/math.h"
#include "protocol/elite_transcript.h"

namespace game {

struct BattleEliteCopyTemplateVO;
struct ShopData;

struct BuffData : Record {
  // Negative if this one is listed first: higher colours, then lower ids.
  int32_t CompareTo(const BuffData& other) const;

  int32_t id = 0;
  bool isSelect = false;
  int32_t colorType = 0;
};

struct DeBuffData : Record {
  int32_t id = 0;
  bool isSelect = false;
  int32_t bgIcon = 0, icon = 0;
};

struct AssistantHeroData : Record {
  Shared<HeroData> heroData;
};

struct CollectRewardData {
  int32_t rewardType = 0, rewardId = 0, rewardTarget = 0;
};

// One run.
struct EliteTranscriptData : Record {
  struct Column {
    std::vector<Shared<GridData>> cells;  // by row, without those whose event has no row
    int32_t height = 0;                   // with them
  };

  Shared<GridData> CellAt(int32_t layer, GridIndexVector2 pos) const;
  int32_t ColumnCount(int32_t layer) const;
  int32_t HeightOf(int32_t layer, int32_t column) const;

  std::map<int32_t, std::map<int32_t, Column>> gridMapDatas;  // by layer and column
  Shared<GC_Show_Lamp_Info_Msg> allLayerDatas;
  std::map<std::string, CollectRewardData> collectRewardDic;  // the key is the kind followed by the id
  // Null before their first answers.
  Shared<List<Shared<BuffData>>> buffs;
  Shared<List<Shared<HeroData>>> heros;
  Shared<GC_Lamp_Update_Score_Msg> allScores;
  int32_t kxAttackPower = 0;  // the best attack value of the fight cell last shown

  // Set by the fight panel.
  std::vector<Shared<DeBuffData>> deBuffs;
  std::vector<Shared<AssistantHeroData>> assistantHeros;
};

// What lasts for one login.
struct EliteTranscriptState {
  Shared<EliteTranscriptData> run;
  Shared<GC_Lamp_Open_Info_Msg> openStatus;
};

// The labyrinth, a timed run over layers of cells, each with an event. Without a run, queries give null or
// false.
class EliteTranscriptDataCenter {
 public:
  static constexpr int32_t eliteTranscriptHeroSourceId = kLabyrinthHeroSource;
  static constexpr std::string_view groupBtnStatus = "EliteTranscriptBtnStatus";
  static constexpr std::string_view IsPlayEndEffect = "IsPlayEndEffect";

  static EliteTranscriptState& State();
  static Shared<EliteTranscriptData> EliteTranscriptDatas() { return State().run; }

  static void InitGridMapDatas(const Shared<GC_Show_Lamp_Info_Msg>& msg);
  static void MoveNextGridResult(const Shared<GC_Goto_Next_Lattice_Msg>& msg);
  static void FinishedGridResult(const Shared<GC_Finish_Lattice_Info_Msg>& msg);
  static void ReceiveCollectReward(const Shared<GC_Get_Layer_Collect_Award_Msg>& msg);
  static void UpdateHeroAndBuffList(const Shared<GC_Get_Layer_Function_Info_Msg>& msg);
  static void UpdateLayerScoreAndAllScore(const Shared<GC_Lamp_Update_Score_Msg>& msg);
  static void UpdateOpenStatus(const Shared<GC_Lamp_Open_Info_Msg>& msg) { State().openStatus = msg; }

  static bool IsCurGrid(const GridData& data);
  static Shared<GridData> GetCurGridData();
  static bool WasPassed(const GridData& data);  // the player is beyond it, or beside it in its column
  // The cells of the next column that touch this one. No value without a next column of another height.
  static std::optional<std::vector<GridIndexVector2>> CalculateNextMeetGrid(int32_t levelId, int32_t curPosX,
                                                                            int32_t curPosY);
  static bool IsHereOrNext(const GridData& data);  // the player's cell, or one that he can enter from it
  static bool IsLastGridForLayer(const GridData& gData);
  static bool IsLastOfRun(const GridData& data);
  static bool IsCanCollectReward(const std::vector<Shared<RewardData>>& rds);

  static std::vector<Shared<ShopData>> InitShopDatas(
      const std::vector<Shared<LampCountBean>>& lampCountBeans);
  static Ptr<const BattleEliteCopyTemplateVO> GetTemplate(int32_t waveID);
  static bool EliteTranscriptIsOpen();
  static int32_t GetMaxDebuffScore(const std::vector<int32_t>& debuffs);
  static int32_t ScoreOfFight();  // what a win brings with the handicaps that the player has taken
  // Whether this run's end effect has been played.
  static bool WasEndEffectPlayed();
  static void EndEffectPlayed();
  // Where the cells of one column stand on the screen, centred on `defaultPos_y`.
  static std::vector<Vec2> ObtainPoints(float itemWidth, float itemHeight, int32_t gridNum,
                                        int32_t columnIndex, float defaultPos_x, float defaultPos_y,
                                        float defaultOffsetPos_x, float defaultOffsetPos_y);
};

}  // namespace game
