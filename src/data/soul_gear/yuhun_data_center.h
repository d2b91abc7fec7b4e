#pragma once

#include "data/soul_gear/soul_gear.h"

namespace game {

// A 0 takes every position, set or star.
struct YuHunFilter {
  int32_t position = 0, typeID = 0, star = 0;
  bool ignoreOnHeros = false;
  int64_t ignoreYuhunKey = 0;
  bool ignoreLocked = false;
  bool ignoreExpStone = true;  // otherwise all of them follow, unfiltered
};

// The player's soul gear. Experience stones lie apart and have a limit of their own.
class YuHunDataCenter {
 public:
  static bool functionOpen();
  static const YuHunList& GetNormalYuhunDatas();
  static const YuHunList& GetAllExpYuhun();
  static int32_t GetYuHunCount() { return static_cast<int32_t>(GetNormalYuhunDatas().size()); }
  static int32_t GetExpYuHunCount() { return static_cast<int32_t>(GetAllExpYuhun().size()); }
  static void WarnOfFullStones();  // with a toast, if few more experience stones fit
  static int32_t GetYuHunBagSize();
  static Shared<YuHunData> GetYuHunByKey(int64_t yuHunKey);

  static YuHunList GetHeroYuHun(int64_t heroKey);
  static WornYuHun GetHeroYuHunDic(int64_t heroKey);
  // Empty while the player has nothing but experience stones.
  static YuHunList GetAllYuHunByFilterConditions(const YuHunFilter& filter);
  static YuHunList FilterAndSort(const YuHunFilter& filter, YuhunSortType sortType);
  static const YuHunList& GetAllCanSellYuHunList();

  static void SendMsgChangeCG_Lock_Yuhun(const YuHunData& gear);  // locks or unlocks

  // One selection serves selling and strengthening. Adding and removing return whether it changed.
  static const std::vector<int64_t>& GetSelection();
  static bool AddSelection(int64_t yuhunKey);
  static bool RemoveSelection(int64_t yuhunKey);
  static bool IsSelected(int64_t yuhunKey);
  static void ClearSelection();
  static void ClearSelection(std::vector<int64_t> clearKeys);
  static std::vector<int64_t> GetSelectionFixationnums(int32_t num);  // the first so many
  static int64_t GetSelectionExp();
  static int64_t GetSelectionNeedGold();
};

}  // namespace game
