#pragma once

#include <cstdint>
#include <vector>

#include "protocol/goldtree.h"

namespace game {

struct MoneyTreeTemplateVO;

// A catch game: diamonds fall from a tree, and what is caught is paid out in gold.
class MoneyTreeDataCenter {
 public:
  struct MoneyTreeData {
    int32_t moneyTreeDiamond = 0;  // the value of one diamond
    int32_t moneyTreeNum = 0;      // how many of them are still to fall
  };
  struct Tree {
    int32_t treeLv = 1;  // 0: no tree
    bool isBuyPot = false;
    int32_t totalDropCount = 0;
    std::vector<MoneyTreeData> moneyTreeDataList;
    bool isDouble = false;  // the paid play
  };
  static Tree& State();

  static void ChoosePlay(bool isDouble) { State().isDouble = isDouble; }
  static void ReceiveMoneyTree(const Shared<GC_Show_GoldTree_Msg>& msg);
  static void UpdateBuyPotStatus(const Shared<GC_Update_TreeTreasureBowl_Msg>& msg);

  static Ptr<const MoneyTreeTemplateVO> GetMoneyTreeVO() { return GetMoneyTreeVOBuyLv(State().treeLv); }
  static Ptr<const MoneyTreeTemplateVO> GetMoneyTreeVOBuyLv(int32_t lv);
  static int32_t GetImageidByTimes(int32_t tempTimes, bool isChoose);  // of a multiplier's button, or 0

  static void SetMoneyTreeDiamondValues();  // a full deck
  // Deals a diamond, or 0 from an empty deck. Each value is equally likely, however many of it are left.
  static int32_t GetCurDropDiamondNum();
  static int32_t curReceiveGold();
  static void SetCurReceiveGold(int32_t gold);  // at most the level's `dropmax`
  static float GetAward(int32_t award, int32_t share);
  static int32_t GetPlayOverGoldNum();  // 0 without a tree
};

}  // namespace game
