#pragma once

#include <optional>

#include "data/items/cost.h"
#include "data/items/rewards.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/kept_places.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/price.h"

namespace game {

struct ChargeTemplateVO;

// Several goods in one, sold for money, for a price of the game's, or for nothing.
struct Pack {
  int32_t id = 0;  // what the request to buy it takes
  Rewards rewards = {};
  int64_t left = 0;                          // how often it can still be bought
  Ptr<const ChargeTemplateVO> product = {};  // for money; null if this edition doesn't sell it
  std::optional<Cost> price = {};            // otherwise; a count of 0 is free
  std::string title = {}, bonus = {};        // the second one on a badge
  bool tells_experience = true;              // that paying adds to the VIP level
};

// "$4.99"; empty without a product.
std::string PriceOf(const Ptr<const ChargeTemplateVO>& product);

// What is in a pack, how many are left, and the button that buys it. The piece is `PackRow`.
class PackRow : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void OnBuyClick() { StartRoutine(Buy()); }

 private:
  Routine Buy();

  Field<UILabel> title_{"packTitle"};
  Field<AwardGridCtrl> awards_{"awards"};
  Field<UILabel> left_{"left"};
  Field<UILabel> experience_{"experience"};
  Field<UILabel> bonus_{"bonus"};
  Field<UIButton3> button_{"money"};
  Field<PriceCtrl> price_{"buy"};
};

// The piece is `PackList`.
//
//   packs->onBuy = {this, &WeekView::Buy};
//   packs->Show(list);
class PackList : public Component {
 public:
  void Show(std::vector<Pack> packs);
  void ForgetPlaces() { places_.Forget(); }  // before it shows what somebody else sells

  Callback<const Pack&> onBuy;  // one that is left, and whose price the player has

  void OnDisable() override { ForgetPlaces(); }

 private:
  KeptPlaces places_;
  Field<UISuperGrid> list_{"listGrid"};
  Field<PackRow> sample_{"packRow"};
};

}  // namespace game
