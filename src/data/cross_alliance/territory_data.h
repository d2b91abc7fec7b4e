#pragma once

#include <string>
#include <vector>

#include "protocol/crossmine.h"

namespace game {

struct crossAllianceCompetPTemplateVO;

// A territory of the map, with what the server says of it.
struct TerritorData : Record {
  bool isHaveAccredit = false;  // the player holds a fort there
  Ptr<const crossAllianceCompetPTemplateVO> tempDatas;
  Shared<CrossMineManorData> serverData;
};

enum class StrongholdType : int32_t { SENIOR = 1, MIDDLE, PRIMARY };

// One tier of a territory's forts.
struct StrongholdData {
  StrongholdType type = {};
  int32_t number = 0;
  std::string name;  // a text key, like the word for its chance of special output
  int32_t icon = 0;
  std::string probabilityWord;
  std::vector<Shared<RewardData>> rewards;  // the daily output, then the special ones with their weights
  int32_t outputProbab = 0;
  int32_t level = 0;
};

struct TerritoryInfoData {
  void Release() { *this = {}; }

  Ptr<const crossAllianceCompetPTemplateVO> tempData;
  std::vector<StrongholdData> strongholdDatas;
};

}  // namespace game
