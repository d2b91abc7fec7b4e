#pragma once

#include <string>
#include <vector>

#include "protocol/activity.h"

namespace game {

struct HeroGiftBox : Record {
  std::string boxName;
  Shared<HeroGiftBean> heroGiftBean;
};

struct HeroGiftState {
  Shared<GC_Get_Hero_Gift_Award_Msg> heroAward;
  Shared<GC_Show_Hero_Gift_Data_Msg> heroGift;
  std::vector<Shared<HeroGiftBox>> heroGiftBoxList;
  bool isAlreadyBuy = false;  // buying is finished
};

// The activity in which four gift boxes are bought in turn, and then a large gift is claimed.
class HeroGiftDataCenter {
 public:
  static HeroGiftState& State();
  static void ReceiveHeroGiftData(const Shared<GC_Show_Hero_Gift_Data_Msg>& msg);
  static void ReceiveHeroGiftLargeAwardData(const Shared<GC_Get_Hero_Gift_Award_Msg>& msg);
  static void CollectHeroGiftBoxData();
  static void ShowAward();  // that has just come
};

}  // namespace game
