#pragma once

#include <tuple>
#include <vector>

#include "core/deadline.h"
#include "protocol/mall.h"
#include "shell/amount.h"

namespace game {

enum class EItemType : int32_t;
struct Cost;
struct PvPshopTemplateVO;

enum class ShopLimitType : int32_t { NoLimit = 1, ForeverLimit, DayLimit, WeekLimit };

// One offer: a row of the shop table with the player's purchases.
struct ShopData : Record {
  explicit ShopData(const PvPshopTemplateVO& row);
  // For goods of other shops, which the common cells show too: the offer keeps a copy of the row.
  static Shared<ShopData> WithOwnRow(const PvPshopTemplateVO& row);

  Amount Goods() const;
  int32_t GetCostType() const;
  int32_t GetCostID() const;
  int64_t GetPrice(int32_t count) const;
  Cost CostOf(int32_t count) const;  // the same with its currency
  bool IsCanQuickBuy() const;
  // These give -1 where there is no limit.
  int32_t GetCanBuyNum() const;
  int32_t GetVipLimitNum() const;
  int32_t GetLimitBuyNum() const { return GetVipLimitNum(); }
  bool isCanBuy() const;
  std::tuple<bool, int32_t, int32_t> Order() const;  // on the screens, smallest first

  // True if the player can buy so many now; otherwise tells him what stands in the way.
  bool Check(int32_t count);
  void Buy(int32_t sellNum, const RequestEnded& ended = {});  // after the same check

  Ptr<const PvPshopTemplateVO> tmpl;
  int32_t num = 0;  // purchases left
  int32_t id = 0;
  Shared<MallInfo> mallInfo;  // null until the server mentions the offer
};

// The shops that sell from the shop table. Every list answer makes new offers, so screens keep none.
class ShopDataCenter {
 public:
  enum ShopType : int32_t {
    MATCH_SHOP = 1,
    REWARD_SHOP,
    GOLD_SHOP,
    TEARSURE_SHOP = 6,
    CLUB_NORMAL_SHOP,
    CLUB_REWARD_SHOP,
    GIFT_SHOP,
    SHAKE_DICE_SHOP,
    COMPETITION_SHOP,
    ARENA_JUNIOR_SHOP,
    ARENA_SENIOR_SHOP,
    ARENA_TOP_SHOP,
    PLAYTURN_SHOP,
    GRABMINE_SHOP,
    WUEXPLOIT_SHOP,
    LADDERMEDAL_SHOP,
    ALTAR_SHOP,
    VIP_GIFT_SHOP,
    ARENANEW_SHOP,
    ALLSTAR_SHOP,
    GOLDFOIL_SHOP1,
    GOLDFOIL_SHOP2,
    GOLDFOIL_SHOP3,
    PLAYTURN_BET,
    CROSSSERVALLSTAR_SHOP,
    NEWBATTLEPASS_SHOP,
    ELITETRANSCRIPT_SHOP,
    NEWCOPYBATTLEPASS_SHOP,
    CROSSARENA_SHOP,
    PANTHEON_SHOP,
    PLANEWAR_SHOP1,
    PLANEWAR_SHOP2,
    PLANEWAR_SHOP3,
  };
  using Offers = std::vector<Shared<ShopData>>;

  static void InitShopDic();
  static void ShowMallList(const Shared<GC_Show_Mall_List_Msg>& msg);
  static void BuyMall(const Shared<GC_Buy_Mall_Msg>& msg);
  static void RefreshOneShopData(const Shared<MallInfo>& item);
  static void RefreshAllShopData();  // for another VIP level

  static const Offers& ShopList(int32_t shopType);  // by their `sort`
  // Null where there is none.
  static Shared<ShopData> Find(int32_t id);
  static Shared<ShopData> QuickShopBuyInfo(EItemType kind, int32_t itemId);
  static Shared<ShopData> FindShopDataByVipLv(int32_t lv);

  static Deadline RefreshOf(int32_t mallId);  // when the shop's goods are renewed
  static bool crossArenaShopShow();
  // The role's place in the arena, which the reward shop sells by. The rankings keep it up to date.
  static int32_t& selfPvpRank();
};

}  // namespace game
