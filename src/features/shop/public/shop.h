#pragma once

#include "engine/scene/field.h"
#include "framework/panels/screen_part.h"
#include "shell/amount.h"

namespace game::shop {

// The tabs of the combined shop, as other screens and tables name them.
enum class Tab : int32_t {
  Arena,
  Mystery,
  Club,
  Tournament,
  Dice,
  Wheel,
  Mines,
  ClubWar,
  Ladder,
  Altar,
  VipGifts,
  NewArena,
  AllStar,
  SoulGear,
  WorldAllStar,
  GoldenLeaves,
  Lamp,
  WorldArena,
  Pantheon
};
void Open(Tab tab, int32_t inner_tab = 0);

// What a tab of the combined shop shows. A shop that sells from the shops' table needs no page of its own,
// only a line (shop_tabs.h). Other pages derive from this class; their pieces stand in the layout
// CombineShopPanel with the number of their tab, and are shown with it.
class ShopPage : public ScreenPart {
 public:
  Field<int> tab{"tab", -1};
  // What the money bar shows beside gold and gems. For a change after Open().
  Callback<const Amount&> onCurrency;

  virtual void Open(int32_t /*inner_tab*/) {}
  virtual Amount Currency() const { return {}; }
};

}  // namespace game::shop
