/*
 * Keeps one login's money tree: its level, the deck of diamonds still to fall and the gold caught
 * so far. A full answer stores the level, refills the deck from that level's row and publishes;
 * the shorter answer changes only the pot flag and publishes too. During a play diamonds are dealt
 * out of the deck, the caught gold is stored under the level's cap, and GetPlayOverGoldNum works
 * out the payout from it.
 */
#include "data/money_tree/money_tree_data_center.h"

#include <algorithm>

#include "core/lifetime.h"
#include "core/numbers.h"
#include "data/publish.h"
#include "data_types/MoneyTreeInfo.h"
#include "engine/base/math.h"
#include "engine/format.h"
#include "protocol/answers.h"
#include "tables/by_column.h"
#include "tables/rows/money_tree.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

PerLogin<MoneyTreeDataCenter::Tree> money_tree;
PerLogin<int32_t> caught_gold;

void TakeTreasureBowl(uint8_t isTreasureBowl) {
  // Only 1 sets the flag; any other value clears it.
  money_tree->isBuyPot = isTreasureBowl == 1;
  Publish(EmDataType::MoneyTreeInfo, {0});
}

const AnswerHandlers kMoneyTreeHandlers{MoneyTreeDataCenter::ReceiveMoneyTree,
                                        MoneyTreeDataCenter::UpdateBuyPotStatus};

}  // namespace

MoneyTreeDataCenter::Tree& MoneyTreeDataCenter::State() { return *money_tree; }

void MoneyTreeDataCenter::ReceiveMoneyTree(const Shared<GC_Show_GoldTree_Msg>& msg) {
  // The level has to be stored first, because the refill looks up its row by the stored level.
  State().treeLv = msg->treeLv;
  SetMoneyTreeDiamondValues();
  TakeTreasureBowl(msg->isTreasureBowl);
}

void MoneyTreeDataCenter::UpdateBuyPotStatus(const Shared<GC_Update_TreeTreasureBowl_Msg>& msg) {
  TakeTreasureBowl(msg->isTreasureBowl);
}

Ptr<const MoneyTreeTemplateVO> MoneyTreeDataCenter::GetMoneyTreeVOBuyLv(int32_t lv) {
  return lv == 0 ? nullptr : MoneyTreeTemplateVODataCenter::GetTemplateVO(lv, true);
}

int32_t MoneyTreeDataCenter::GetImageidByTimes(int32_t tempTimes, bool isChoose) {
  // Several rows may share a multiplier; the last of them wins.
  const auto icons = AllBy<&MoneyTreeIconTemplateVO::times>(tempTimes);
  if (icons.empty()) return 0;
  return isChoose ? icons.back()->choose : icons.back()->unchoose;
}

void MoneyTreeDataCenter::SetMoneyTreeDiamondValues() {
  // Cleared before the row is looked up, so a tree without a row leaves an empty deck, which deals
  // 0.
  State().moneyTreeDataList.clear();
  const auto tree = GetMoneyTreeVO();
  if (!tree) return;
  State().totalDropCount = 0;
  for (const auto& [value, count] : tree->drops()) {
    if (value == 0) continue;
    State().moneyTreeDataList.push_back({value, count});
    State().totalDropCount += count;
  }
}

int32_t MoneyTreeDataCenter::GetCurDropDiamondNum() {
  auto& deck = State().moneyTreeDataList;
  if (deck.empty()) return 0;
  const auto dealt = deck.begin() + MUtils::GetRandomInt(0, static_cast<int32_t>(deck.size()));
  // Read before the erase below, which invalidates the iterator.
  const int32_t value = dealt->moneyTreeDiamond;
  // An entry leaves the deck with its last diamond: a count of 1 drops to 0 here and is erased at
  // once.
  if (--dealt->moneyTreeNum < 1) deck.erase(dealt);
  return value;
}

int32_t MoneyTreeDataCenter::curReceiveGold() { return *caught_gold; }

void MoneyTreeDataCenter::SetCurReceiveGold(int32_t gold) {
  // Without a row there is no cap, and the sum is kept as it came.
  const auto tree = GetMoneyTreeVO();
  *caught_gold = tree ? std::min(gold, tree->dropmax) : gold;
}

float MoneyTreeDataCenter::GetAward(int32_t award, int32_t share) {
  return static_cast<float>(award) * StaticDataCenter::GetPercent(share);
}

int32_t MoneyTreeDataCenter::GetPlayOverGoldNum() {
  const auto tree = GetMoneyTreeVO();
  if (!tree) return 0;
  return TruncTo<int32_t>(
      RoundEven(GetAward(*caught_gold, State().isDouble ? tree->paytimes : tree->freeTimes)));
}

}  // namespace game
