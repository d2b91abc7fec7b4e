/*
 * Runs a dialog that asks for a count and hands the order to its subclass. Offer fetches a fresh
 * Purchase from Goods and bounds the stepper by what stock and purse allow, and OnCount prices the
 * chosen number. OnConfirm closes the dialog before it places the order, and a refused order is
 * remembered so that the next OnResume can start from its count.
 */
#include "features/shop/public/purchase_panel.h"

#include "data/items/owned.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/SHOP_SHOW_LIST.h"
#include "engine/tapped_spot.h"
#include "enums/items.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "shell/toast.h"

// The dialog in which the player chooses how many to buy.
namespace game::shop {

// Halves the gap between a count that can be paid and one that cannot, so the cost must not become
// payable again at a higher count. With 5 left and money for 4, cannot starts at 6, the tries are
// 3, 4 and 5, and the answer is 4. With 0 left no cost is asked.
int32_t MostOf(const Purchase& purchase) {
  int32_t can = 0, cannot = 1 + (purchase.left == kAnyNumber ? purchase.at_once
                                                             : std::min(purchase.left, purchase.at_once));
  while (cannot - can > 1) {
    const int32_t count = can + (cannot - can) / 2;
    (purchase.cost(count).Enough() ? can : cannot) = count;
  }
  return can;
}

void PurchasePanel::OnResume() {
  stepper->onChange = {this, &PurchasePanel::OnCount};
  confirm->AddClickAction({this, &PurchasePanel::OnConfirm});
  confirm->onRefuse.Add(this, &PurchasePanel::OnConfirm);  // tells why
  stepper->onLimit = {this, &PurchasePanel::OnLimit};
  Offer(0);
  Watch({EmDataType::PLAYERINFO, EmDataType::ITEM_IN_SLOT, EmDataType::SHOP_SHOW_LIST},
        &PurchasePanel::Redraw);
}

// The third of three quick taps on the goods may lie beside the dialog.
void PurchasePanel::CloseClick() {
  if (!TappedSpot::IsTooSoonToSpend()) UIPanelCtrlBase::CloseClick();
}

// Whoever was refused finds the count that he had chosen.
int32_t PurchasePanel::FirstCount() {
  // Only thing is a reference; refused is a copy, and the exchange empties refused_, so a refused
  // count serves once.
  const Amount &thing = goods_.thing, refused = std::exchange(refused_, {});
  const bool is_same = refused.kind == thing.kind && refused.id == thing.id;
  return is_same && goods_.start == 1 ? static_cast<int32_t>(refused.count) : goods_.start;
}

// At least one, so that its price can be seen. A count of 0 begins anew.
void PurchasePanel::Offer(int64_t count) {
  goods_ = Goods();
  const Amount& thing = goods_.thing;
  if (thing.kind == EItemType::None) return ClosePanel();
  const CommonItemInfoBundle look = GetCommonItemInfo(thing.kind, thing.id);
  iconCtrl->SetInfo(thing.id, thing.kind, thing.count);
  nameLabel->SetText(look.ColoredName());
  ownNum->SetText(TextOf("Bag_Owned", MUtils::FormatNumber(OwnedCount(thing.kind, thing.id))));
  vipInfo->SetActive(goods_.allowed > 0);
  vipLabel->SetText(TextOf("shop_mulbuy_canbuy_times", goods_.left, goods_.allowed));
  vipGain->Show(goods_.gain);
  stepper->Reset(1, MostOf(goods_), count == 0 ? FirstCount() : count);
  confirm->SetIsEnabled(goods_.left != 0);
}

void PurchasePanel::OnCount() { price->Show(goods_.cost(Count())); }

void PurchasePanel::OnLimit(CountStepper::Limit limit) {
  using enum CountStepper::Limit;
  if (limit != MoreAtMax && limit != MaxAtMax && limit != TypedAboveMax) return;
  // Stock is named first, then the size of one order; what remains is the purse.
  if (goods_.left != kAnyNumber && Count() >= goods_.left) return Toast("Purchase_NoneLeft");
  Count() >= goods_.at_once ? Toast("BagBatchMaxUse", goods_.at_once) : Toast("Purchase_TooDear");
}

void PurchasePanel::OnConfirm() {
  if (goods_.left == 0) return Toast("SHOP_ITEM_REACH_LIMIT");
  if (!goods_.cost(Count()).Check()) return;
  const int32_t count = Count();
  const Amount order(goods_.thing.kind, goods_.thing.id, count);
  ClosePanel();
  // The answer may come after the panel is gone, hence the Ref; done is only a view, so its text
  // must live until then.
  Order(count, [order, done = goods_.done, panel = Ref<PurchasePanel>(this)](const RequestEnd& end) {
    if (end == RequestEnd::Done && !done.empty()) Toast(done);
    if (end == RequestEnd::Refused && panel) panel->refused_ = order;
  });
}

}  // namespace game::shop
