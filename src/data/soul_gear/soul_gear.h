#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

#include "protocol/common.h"
#include "tables/rows/soul_gear.h"

// Soul gear, which heroes wear in six positions, by its records and the tables, whoever owns it. The server
// calls a piece "yuhun" and the tables call it "secret stone".
namespace game {

struct YuHunData : Record {
  static constexpr int32_t YHT_Exp = 99;  // the set type of experience stones

  int64_t Key() const { return serverData->yuhunKey; }
  bool IsLocked() const { return serverData->isLock == 1; }
  bool IsExpStone() const { return templateData->typeID == YHT_Exp; }

  Shared<YuhunInfoBean> serverData;
  Ptr<const SecStoneConfigureTemplateVO> templateData;
};
using YuHunList = std::vector<Shared<YuHunData>>;
using WornYuHun = std::map<int32_t, Shared<YuHunData>>;          // by position
std::map<int32_t, int32_t> PiecesOfSets(const WornYuHun& worn);  // by set type

// Null if the table lacks its row, which is logged.
Shared<YuHunData> MakeYuHunData(const Shared<YuhunInfoBean>& infoBean);

// Values by attribute id and type: 1 is a percentage in ten-thousandths, 2 flat.
using AddAttSums = std::map<std::pair<int32_t, int32_t>, int32_t>;
struct AddAttHelper {
  static std::string GetAttrVal(const AddAtt& attr);
  static std::string GetAttrName(const AddAtt& attr);
  static void ClassifyAttrsByYuHunData(const YuHunData& yuHunData, AddAttSums& sums);
  static void MargeAddAtt(AddAttSums& sums);  // raises the flat values by their percentages
};

struct HeroYuHunData {
  int32_t attack = 0, armor = 0, hp = 0, speed = 0, suckBlood = 0, thorns = 0, angerBack = 0, doubleHit = 0;
};
// Both count the bonuses of sets.
AddAttSums SumOfWornYuHun(const WornYuHun& worn);
HeroYuHunData TotalsOfWornYuHun(const WornYuHun& worn);

// The members' names are the keys of their titles.
enum class YuhunSortType {
  None,
  YuhunSortType_StarUp,
  YuhunSortType_StarDown,
  YuhunSortType_LvUp,
  YuhunSortType_LvDown,
  YuhunSortType_Type,
  YuhunSortType_Level,
  YuhunSortType_Speed,
  YuhunSortType_Star,
  YuhunSortType_ReboundDamage,
  YuhunSortType_GainTime,
  YuhunSortType_AngerreCover,
  YuhunSortType_DoubleHit,
  YuhunSortType_Vampire,
  YuhunSortType_Attack,
  YuhunSortType_AttackAddition,
  YuhunSortType_PhyDefense,
  YuhunSortType_PhyDefenseAddition,
  YuhunSortType_Hp,
  YuhunSortType_HpAddition,
};
// All sorts are stable.
YuHunList SortedYuHun(YuHunList list, YuhunSortType sortType);
YuHunList AscendingOrder(YuHunList list);  // star, set, position, level
YuHunList DescendingOrder(YuHunList list);
std::string GetSortTypeTitle(int32_t position, YuhunSortType sortType);  // position 0: all

// `wareHouse`, which a piece's row names, is the group of rows by which it grows.
Ptr<const SecStoneLvlTemplateVO> GetSecStoneLvTmpl(int32_t star, int32_t lv, int32_t wareHouse);
// What another stone gains by this one. Its way to the next level counts like the levels behind it.
int64_t ExperienceFrom(const YuHunData& gear);
std::vector<const SecStoneConfigureTemplateVO*> GetSecStoneConfigTmpl(int32_t type,
                                                                      int32_t starLv);  // 0: any star
// The value of a main attribute at a level; 0 for a level without one.
int32_t GetSecStoneMainProTempLevelProperty(const SecStoneMainProTemplateVO& row, int32_t level);
std::vector<AddAtt> MainAttrsAtLevel(const YuHunData& gear, int32_t level);

constexpr int32_t kEverySet = 999;
// The attribute ids that the filters offer, ascending.
std::vector<int32_t> FilterMainAttrIds(int32_t typeId, std::span<const int32_t> positions);
std::vector<int32_t> FilterAssistantAttrIds();

struct YuHunRecommendData {
  Ptr<const SecStoneTypeTemplateVO> tempData;
  std::span<const std::string_view> recommendPos, posDesc;
};
std::vector<YuHunRecommendData> GetYuHunRecommendData(int32_t heroId);

}  // namespace game
