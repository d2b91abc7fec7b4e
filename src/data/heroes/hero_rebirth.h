#pragma once

#include <cstdint>
#include <vector>

#include "data/heroes/hero_data.h"
#include "data/items/item_entry.h"

namespace game {

struct HeroRetrieveConsTemplateVO;
struct HeroRetrieveTemplateVO;

struct HeroRebirthState {
  int64_t RebirthCDEndTime = 0;  // server time; below 1 there is no cooldown
  std::vector<Shared<ItemInfo>> SelectList;
};

// Rebirth turns a strong hero back into its first form and materials, once per cooldown.
class HeroRebirthControl {
 public:
  static HeroRebirthState& State();
  static void Select(std::vector<Shared<ItemInfo>> heroes) { State().SelectList = std::move(heroes); }
  static void ReceiveHeroRebirthInitMsg(const Shared<GC_Hero_Retrieve_Info_Msg>& msg);
  static void ReceiveHeroRebirthClearCDMsg(const Shared<GC_Hero_Retrieve_Clear_Time_Msg>& msg);

  static int64_t TimeLeft();  // milliseconds; -1 without a cooldown
  static Ptr<const HeroRetrieveConsTemplateVO> GetCons();
  // The price of clearing this many milliseconds.
  static int32_t GetConsumeDiamond(int64_t time);
  static int32_t GetConsumeItem(int64_t time);

  // Entries are the same if their heroKey is.
  static bool IsContain(const Shared<ItemInfo>& info);
  static void AddItem(const Shared<ItemInfo>& item);
  static void RemoveItem(const Shared<ItemInfo>& info);

  static HeroList GetHeroRebirthList(int32_t camp);
  static Ptr<const HeroRetrieveTemplateVO> GetTemplate(const Shared<HeroData>& hero);
};

}  // namespace game
