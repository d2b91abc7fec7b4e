#pragma once

#include <string>
#include <vector>

#include "protocol/crossmine.h"

// The alliance war's map is divided into territories, each with forts of up to three tiers.
namespace game {

struct crossAllianceCompetPTemplateVO;

// A territory with what the server says of it now.
struct TerritorData : Record {
  bool isHaveAccredit = false;  // the player holds a fort there
  Ptr<const crossAllianceCompetPTemplateVO> tempDatas;
  Shared<CrossMineManorData> serverData;
};

enum class StrongholdType : int32_t { SENIOR = 1, MIDDLE, PRIMARY };

// What the forts of one tier bring whoever holds them.
struct StrongholdData {
  StrongholdType type = {};
  int32_t number = 0;  // of forts
  std::string name;    // a text key
  int32_t icon = 0;
  std::vector<Shared<RewardData>> rewards;  // the daily output, then the special ones with their weights
  int32_t outputProbab = 0;                 // the chance of special ones
  std::string probabilityWord;              // a text key for that chance
  int32_t level = 0;
};

// A territory as the tables describe it, whoever holds it.
struct TerritoryInfoData {
  Ptr<const crossAllianceCompetPTemplateVO> tempData;  // null if there is no such territory
  std::vector<StrongholdData> strongholdDatas;         // the best tier first
};

}  // namespace game
