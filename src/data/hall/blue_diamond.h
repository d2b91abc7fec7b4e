#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "data/items/rewards.h"
#include "framework/dots/red_points.h"
#include "protocol/microtips.h"

namespace game {

struct qqPrivilegeTemplateVO;

enum class BLUE_DIAMOND_TYPE {
  NONE = 1,
  NORMAL_OVERDUE = 2,
  LUXURY_OVERDUE = 4,
  SUPER_OVERDUE = 8,
  NORMAL = 16,
  LUXURY = 32,
  SUPER = 64,
  NORMAL_YEAR = 144,
  LUXURY_YEAR = 160,
  SUPER_YEAR = 192
};
enum class BLUE_DIAMOND_YEAR { NONE = 0, OPEN = 128 };  // a bit of the above
enum class BD_GIFTBAG_STATUS { MISS, RECEIVE, RECEIVED };
enum class BD_GIFTBAG_TYPE { GUIDE = 1, DAILY, LUXURYDAILY, ANNUITYDAILY, GROWTH };

// The image ids of a membership; 0 for none. One that has run out still has its level's icon.
struct BlueDiamondShowData {
  int32_t blueDiamondIconId = 0;
  int32_t blueDiamondYearIconId = 0;

  bool IsHaveBlueDianmod() const { return blueDiamondIconId > 0 || IsHaveBlueDiamondYear(); }
  bool IsHaveBlueDiamondYear() const { return blueDiamondYearIconId > 0; }
};

struct BlueDiamondGiftData : Record {
  BD_GIFTBAG_STATUS bag_State = BD_GIFTBAG_STATUS::MISS;
  Ptr<const qqPrivilegeTemplateVO> bag_TempData;

  Rewards GetRewards() const;
  int32_t GetReceiveLv() const;  // of the membership or the role; -1 without a row
};

// The gift bags for members of the game hall, whose membership is called the blue diamond. Claiming changes
// nothing until the server sends them anew.
class BlueDiamondPrivileDataCenter {
 public:
  using Bags = std::vector<Shared<BlueDiamondGiftData>>;
  struct Gifts {
    Shared<GC_Show_Blue_Diamond_Info_Msg> blueDiamondData;
    std::array<Bags, 5> bags;     // by BD_GIFTBAG_TYPE, each in its order of display
    int32_t giftbagCount = 0;     // of those that can be claimed
    bool isHaveRedpoint = false;  // by the server's list of dots, until the next answer
  };
  static const Gifts& State();

  static void RequestShowBlueDiamondInfo();
  static void RequestFetchBlueDiamondReward(int32_t type, int32_t giftId);
  static void RequestOneKeyFetchReward();
  static void ReceiveShowBlueDiamondInfo(const Shared<GC_Show_Blue_Diamond_Info_Msg>& msg);

  static const Bags& GuideGiftbagData() { return BagsOf(BD_GIFTBAG_TYPE::GUIDE); }
  static const Bags& DailyGiftbagData() { return BagsOf(BD_GIFTBAG_TYPE::DAILY); }
  static const Bags& LuxuryDailyGiftbagData() { return BagsOf(BD_GIFTBAG_TYPE::LUXURYDAILY); }
  static const Bags& AnnuityDailyGiftbagData() { return BagsOf(BD_GIFTBAG_TYPE::ANNUITYDAILY); }
  static const Bags& GrowthGiftbagData() { return BagsOf(BD_GIFTBAG_TYPE::GROWTH); }
  static bool IsHaveGiftbagReward() { return State().giftbagCount > 0; }

  // 0, MISS or empty before the first answer.
  static BlueDiamondShowData SelfBlueDiamondInfo();
  static int32_t GetBlueLevel();
  static BD_GIFTBAG_STATUS GetGuideGiftbagStatus();
  static BD_GIFTBAG_STATUS GetDailyGiftbagStatus();
  static BD_GIFTBAG_STATUS GetLuxuryDailyGiftbagStatus();
  static BD_GIFTBAG_STATUS GetAnnuityDailyGiftbagStatus();
  static const List<Shared<GrowthGiftNData>>& GetGrowthGiftBag();
  static BD_GIFTBAG_STATUS GetGrowthGiftbagStatus(int32_t id);

  static BLUE_DIAMOND_TYPE GetBlueType(int32_t blueDiamondType);  // NONE for an unknown value
  static BlueDiamondShowData GetBlueDiamondShowIconIds(int32_t blueDiamondType, int32_t blueDiamondLv);

 private:
  static const Bags& BagsOf(BD_GIFTBAG_TYPE type) { return State().bags[static_cast<size_t>(type) - 1]; }
};

// Not run for the server's list by itself, since the dot's value is also that of the double tower's box.
void CheckBlueDiamondGiftbagRedpoint(const RedPointList& entries);

}  // namespace game
