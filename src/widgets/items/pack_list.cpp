/*
 * Draws packs as rows of a grid and carries a tap on a row to whoever shows the list. PackList
 * hands its packs to the grid, and each PackRow reads its own in SetInfo. Buy checks the pack,
 * asks where a price is due, and then calls onBuy of the list above the row.
 */
#include "widgets/items/pack_list.h"

#include "data/charge/charge_data_center.h"
#include "engine/scene/component_class.h"
#include "shell/ask.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"

namespace game {
namespace {

const ComponentClass<PackRow, &PackRow::OnBuyClick> kPackRow;
const ComponentClass<PackList> kPackList;

}  // namespace

std::string PriceOf(const Ptr<const ChargeTemplateVO>& product) {
  return product ? TextOf("Pay_Price", ChargeDataCenter::GetPriceWithMultilanguage(product->ID))
                 : std::string();
}

void PackRow::SetInfo() {
  const auto pack = Data<Pack>();
  // A price of 0 counts as no price here, though `pack->price` is set: such a pack is free and
  // uses the plain button.
  const bool on_sale = pack->left > 0, has_price = pack->price && pack->price->count > 0;
  part::ShowText(title_, {pack->title});
  awards_->ShowAwards(pack->rewards.ToRewardData());
  part::Write(left_, {TextOf("LimitBuyTimes", pack->left)});
  const bool tells_experience = pack->product && pack->tells_experience;
  part::ShowText(experience_, {tells_experience ? TextOf("VIP_VipAddExp", pack->product->getVIPExp) : ""});
  part::Write(bonus_, {pack->bonus});
  bonus_->node().Parent()->SetActive(!pack->bonus.empty());
  price_->node().SetActive(has_price && on_sale);
  if (has_price) price_->Show(*pack->price);
  // The price and the plain button take turns. With a price of 50 the price shows while some are
  // left; at 0 left the button replaces it, disabled and marked as sold out.
  button_->node().SetActive(!has_price || !on_sale);
  button_->SetIsEnabled(on_sale && (pack->price || pack->product));
  button_->label->SetText(!on_sale      ? TextOf("Pack_SoldOut")
                          : pack->price ? TextOf("packfreebutten")
                                        : PriceOf(pack->product));
}

Routine PackRow::Buy() {
  const auto pack = Data<Pack>();
  if (pack->left < 1) co_return Toast("LimitActivity_BuyEnough");
  // If there is a price it alone decides, even if it is 0; the product matters only without one.
  if (pack->price ? !pack->price->Check() : !pack->product) co_return;
  if (pack->price && pack->price->count > 0) {
    const auto asking = Ask(TextOf("Pack_BuyQuestion"), *pack->price);
    const bool agreed = co_await asking;
    if (!agreed) co_return;
  }
  node().GetComponentInParent<PackList>()->onBuy(*pack);
}

void PackList::Show(std::vector<Pack> packs) {
  places_.Arrange(packs, &Pack::id);
  list_->SetInfoList(packs, sample_);
}

}  // namespace game
