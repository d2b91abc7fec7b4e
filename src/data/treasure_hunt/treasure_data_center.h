#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/deadline.h"
#include "protocol/lottery.h"

namespace game {

enum class EItemType : int32_t;

// The treasure panel, through its ScreenSlot.
class TreasureScreen {
 public:
  virtual ~TreasureScreen() = default;
  virtual void SetEffectStart() = 0;  // the finds have been seen: their luck is due
};

// What lasts for one login.
struct TreasureState {
  Shared<GC_Show_Lottery_Msg> treasureServerData;      // draws and cool-downs patch its entries
  Shared<GC_Lottery_Msg> lotteryServerData;            // the last draw
  Shared<List<Shared<LotteryBroadCastInfo>>> news;     // what players have found lately
  bool isRefreshProp = false;                          // until the next overview
  int32_t totalLuckValue = 0, totalLuckCritCount = 0;  // of the last draw
  // Until the lucky animation has shown them. `luckShown` is what the bar had before.
  struct Luck {
    int32_t luck = 0, prop = 0;
  };
  std::optional<Luck> luckShown;
  std::vector<int32_t> receiveLuckyItemList;

  std::set<int32_t> gem_reminders;  // the searches that ask before they take gems
};

// The lottery, with its free draws and its luck.
class TreasureDataCenter {
 public:
  static TreasureState& State();

  static void SetTreasureServerData(const Shared<GC_Show_Lottery_Msg>& res);
  static void UpdateTreasureServerData(const Shared<GC_Lottery_Msg>& res);

  static Shared<GC_Show_Lottery_Msg> GetTreasureServerData() { return State().treasureServerData; }
  static Shared<LotteryInfo> GetLotteryInfo(int32_t id);
  static std::optional<Deadline> LuckEnd();  // when the luck is lost; nothing without any
  static bool RemindsOfGems(int32_t search) { return State().gem_reminders.contains(search); }
  static void RemindOfGems(int32_t search, bool reminds);
  static void SumLuck();  // sums the last draw's luck
  // The luck of the last draws has been shown; returns the prizes that it has brought, as rows.
  static std::vector<int32_t> EndLuckAnimation();
  static std::string GetCurrentTreasureTips(float luckyValue);
};

// Lights the dot now, or when the next free draw is due.
void TreasureHaveFree();

}  // namespace game
