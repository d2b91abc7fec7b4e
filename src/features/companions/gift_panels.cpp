/*
 * Holds two panels for the companions' gifts. One buys them and only tells the shared purchase
 * panel what is sold and how to order it. The other sends a chosen number to one companion and
 * closes without waiting for the answer. Both take the kind of gift from Rules() and not from
 * their arguments.
 */
#include <algorithm>

#include "data/bag/bag_data_center.h"
#include "data/items/item_info.h"
#include "data/shop/shop_data_center.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/companions/companion_rules.h"
#include "features/shop/public/purchase_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HaremBatchUsePanel.h"
#include "panels/HaremQuickBuyPanel.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/stage/stand_figure.h"

namespace game::companions {
namespace {

// Buys gifts for a companion. There is one kind of gift, which all of them like.
class HaremQuickBuyPanel : public PanelOf<panels::HaremQuickBuyPanel, shop::PurchasePanel> {
 public:
  void OnOpen(int32_t /*gift*/, int32_t /*companion*/) override {}

 protected:
  shop::Purchase Goods() const override {
    const auto offer = Offer();
    // No offer gives an empty purchase.
    if (!offer) return {};
    // The cost function holds its own share of the offer, which therefore lives as long as the
    // function does.
    return {.thing = {EItemType::NormalItem, Rules().giftId, 1},
            .cost = [offer](int32_t count) { return offer->CostOf(count); },
            .left = offer->GetCanBuyNum()};
  }
  void Order(int32_t count, const RequestEnded& ended) override { Offer()->Buy(count, ended); }

 private:
  static Shared<ShopData> Offer() {
    return ShopDataCenter::QuickShopBuyInfo(EItemType::NormalItem, Rules().giftId);
  }
};

// Chooses how many gifts a companion gets.
class HaremBatchUsePanel : public PanelOf<panels::HaremBatchUsePanel> {
 public:
  // The first argument is a bag item from the companion's screen but an id from the sample, hence
  // the open type.
  void OnOpen(Value /*gift*/, int32_t companion) override {
    companion_ = companion;
    const int64_t owned = BagDataCenter::GetItemNumLongByID(Rules().giftId);
    iconCtrl->SetInfo(Rules().giftId, EItemType::NormalItem);
    const CommonItemInfoBundle gift = GetCommonItemInfo(EItemType::NormalItem, Rules().giftId);
    nameLabel->SetText(gift.myName);
    about->SetText(gift.desc);
    ownNum->SetText(TextOf("Bag_Owned", MUtils::FormatNumber(owned)));
    // With 80 owned and 30 wanted, most is 50, the stepper ends at 30 and the note says that this
    // is enough. With 60 wanted it ends at 50 and the note names the maximum. With 10 owned and 60
    // wanted it ends at 10 without a note.
    const int64_t most = std::min<int64_t>(owned, kMostAtOnce), wanted = GiftsWanted(companion);
    note->SetText(wanted < most  ? TextOf("Companions_Enough", NameOf(companion), wanted)
                  : owned > most ? TextOf("BagBatchMaxUse", kMostAtOnce)
                                 : "");
    stepper->Reset(1, std::min(most, wanted), 1);
    StandHero(*guest, companion);
  }
  void OnConfirmClick() {
    // No callback is needed, because the companion's screen listens for the Harem_Award data and
    // gives the thanks. The count is at most 50, so the cast loses nothing.
    HaremCGMessage::CG_Harem_Award(companion_, static_cast<int32_t>(stepper->Count()));
    ClosePanel();
  }

 private:
  static constexpr int32_t kMostAtOnce = 50;

  Field<UIModel> guest{"guest"};  // who gets them
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> about{"about"};
  Field<UILabel> ownNum{"ownNum"};
  Field<CountStepper> stepper{"stepper"};
  Field<UILabel> note{"note"};
  int32_t companion_ = 0;
};

const PanelClass<HaremQuickBuyPanel> kBuyPanel(panels::HaremQuickBuyPanel);
const PanelClass<HaremBatchUsePanel, &HaremBatchUsePanel::OnConfirmClick> kGiftPanel(
    panels::HaremBatchUsePanel);

// The gift comes first and the companion second, as both OnOpen methods take them.
Args GiftForTheFirst() { return {Rules().giftId, FirstCompanion().front()}; }
const PanelSample kBuySample(panels::HaremQuickBuyPanel, {.player = "reveller", .args = GiftForTheFirst});
const PanelSample kGiftSample(panels::HaremBatchUsePanel, {.player = "reveller", .args = GiftForTheFirst});

}  // namespace
}  // namespace game::companions
