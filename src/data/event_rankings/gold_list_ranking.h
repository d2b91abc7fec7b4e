#pragma once

#include <cstdint>
#include <vector>

#include "protocol/charge.h"

namespace game {

enum class GoldListRankingStageType : int32_t {
  TYPE_CHARGE_DAY = 1,
  TYPE_CONSUME_DAY,
  TYPE_CHARGE_FINALIMPERIAL,
  TYPE_CHARGE_METROPOLITAN,
  TYPE_CHARGE_PROVINCIAL,
  TYPE_CONSUME_FINALIMPERIAL,
  TYPE_CONSUME_METROPOLITAN,
  TYPE_CONSUME_PROVINCIAL,
};
enum class GoldRankingType : int32_t { CHARGE = 1, CONSUME };

struct GoldListRankingInfo : Record {
  GoldListRankingStageType type = {};
  int32_t rank = 0;  // from 1
};

// The reward of a band of ranks.
struct GoldListAward : Record {
  int32_t min = 0;
  int32_t max = -1;  // the last band has no end
  Shared<CatonAwardInfo> catonAwardInfo;
};

struct GoldListState {
  using Ranking = std::vector<Shared<GoldListRankingInfo>>;

  Ranking dayChargeList, finalImperialChargeList, metropolitanChargeList, provincialChargeList;
  Ranking daylConsumeList, finalImperialConsumeList, metropolitanConsumeList, provincialConsumeList;
  // Where the player was last found.
  GoldListRankingStageType consumeStage = GoldListRankingStageType::TYPE_CONSUME_PROVINCIAL;
  GoldListRankingStageType chargeStage = GoldListRankingStageType::TYPE_CHARGE_FINALIMPERIAL;
  int32_t rankPos = -1;  // the player's index in the last ranking
  int32_t myRank = -1;
  int32_t value = 0;
  int32_t palace = 0, metropolitan = 0, provincial = 0;  // the amounts that enter the tiers
  std::vector<Shared<GoldListAward>> awardList;
};

// Rankings by recharge and by spending: one of the day, and three tiers of the season.
class GoldListRankingDataCenter {
 public:
  static GoldListState& State();

  static void ReciveDataGoldListRanking(const Shared<GC_Show_Caton_Data_Msg>& msg);
  static void ReciveDataGoldListAward(const Shared<GC_Show_Caton_Award_Msg>& msg);
  static void ReceiveDataGoldListActivity(const Shared<GC_Show_Caton_Open_Data_Msg>& msg);
  // The tab of the player's tier; 0, the highest, also below the lowest tier.
  static int32_t QueryStage(const GC_Show_Caton_Data_Msg& msg);
  // What players of a higher tier have bought stays their secret.
  static bool ShowsValues(const GC_Show_Caton_Data_Msg& list);
};

}  // namespace game
