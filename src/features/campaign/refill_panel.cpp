/*
 * Shows a dialog for one refill item, with the number owned, the shop's offer and the time it
 * takes to recover without it. OnOpen stores the item and watches three kinds of data, on which
 * SetData redraws the texts and buttons from the data centers. The click handlers look up the
 * offer and the item to use again instead of keeping what was drawn. ToUse makes that choice for
 * both the display and the use button, with GainOf telling whether two different items restore the
 * same thing, and UseRefill then sends the request or leads elsewhere.
 */
#include "core/durations.h"
#include "data/bag/bag_data_center.h"
#include "data/go_to.h"
#include "data/items/item_info.h"
#include "data/items/quality.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_data_center.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYER_STRENGTH_ENERY.h"
#include "data_types/SHOP_BUY.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "framework/dots/function_switches.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/BagBatchUse.h"
#include "panels/StrengthEnergyBuyPanel.h"
#include "protocol/bag_info.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/items.h"
#include "tables/rows/role.h"
#include "tables/rows/shop.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"
#include "widgets/players/vip_privilege_tip.h"

namespace game::campaign {
namespace {

// Any other id the panel is opened with gets the energy texts and no meal button.
constexpr int32_t kStaminaItem = 5;

// What the item's use brings, if that is one thing at once.
Amount GainOf(const ItemTemplateVO& item) {
  // Only a goodie bag is looked into. An item of another type, a bag without a gift row and a gift
  // of two rewards all end in a default Amount, since none of them has one kind to compare by.
  if (EItemType{item.type} != EItemType::GoodieBag) return {};
  const auto gift = giftTemplateVODataCenter::GetTemplateVO(item.useID, false);
  const Rewards gained = gift ? Rewards(gift->rewards()) : Rewards();
  return gained.size() == 1 ? gained.front() : Amount();
}

// Uses the item at once, asks how many of several, or goes where it is used.
void UseRefill(const Shared<ItemDataInfo>& item, int64_t owned) {
  const ItemTemplateVO& row = *item->itemTemplateVO;
  // An empty usePanel means that the item is used straight from the bag: with 3 owned the batch
  // panel asks how many, with 1 the request for a single piece goes out at once.
  if (row.usePanel.empty()) {
    if (owned > 1) return Open(panels::BagBatchUse, item);
    return BagInfoCGMessage::CG_UseItem_BagInfo(item->Key(), 1);
  }
  if (RoleDataCenter::IsFunctionOpenedAndShowTips(row.usePanelID)) GoTo(row.usePanel);
}

// Buys or uses the item that restores stamina (5) or energy (6).
class StrengthEnergyBuyPanel : public PanelOf<panels::StrengthEnergyBuyPanel> {
 public:
  void OnOpen(int32_t item, EmVipPriVilege limit) override {
    item_id_ = item;
    mealBtn->SetActive(item_id_ == kStaminaItem);
    // SetData calls SetCtrl on this widget, so the item and the privilege are stored before the
    // watch that leads there.
    privilegeTipCtrl->vipPrivilege = static_cast<int>(limit);
    Watch({EmDataType::PLAYER_STRENGTH_ENERY, EmDataType::ITEM_IN_SLOT, EmDataType::SHOP_BUY},
          &StrengthEnergyBuyPanel::SetData);
  }

  void OnBuyBtnClicked() {
    if (const auto offer = Offer()) offer->Buy(1);
  }

  void OnUseBtnClicked() {
    // The id may be that of a substitute: with 0 of the panel's item and 2 of a bag that restores
    // the same, id is the bag's and owned is 2. If nothing fits, the panel's own item comes back
    // with a count of 0 and the toast ends it.
    const int32_t id = ToUse();
    const int64_t owned = BagDataCenter::GetItemNumLongByID(id);
    if (owned < 1) return Toast("Id_General_InsufficientItem");
    // UseRefill may open another panel or jump away, so this one closes first. The id and the
    // count are locals and do not depend on the panel any more.
    ClosePanel();
    UseRefill(BagDataCenter::GetItemByID(id), owned);
  }

 private:
  // The item itself, or where there is none of it another one in the bag that restores the same.
  int32_t ToUse() const {
    if (BagDataCenter::GetItemNumLongByID(item_id_) > 0) return item_id_;
    const auto row = ItemTemplateVODataCenter::GetTemplateVO(item_id_, true);
    const EItemType kind = row ? GainOf(*row).kind : EItemType::None;
    for (const auto& item : BagDataCenter::GetItemsInBag()) {
      const auto other = item->itemTemplateVO;
      // The first match in bag order wins. Without the test for None, two items that both have no
      // kind would pass for equals.
      if (other && kind != EItemType::None && GainOf(*other).kind == kind) return other->itmeID;
    }
    return item_id_;
  }
  // Whoever would rather wait than pay learns how long.
  void ShowRecovery() {
    const auto constants = StaticDataCenter::GetConstVO();
    const auto level = StaticDataCenter::GetPlayerExpTemplateVO(RoleDataCenter::GetLevel());
    labelRecovery->node().SetActive(bool(level));
    // The maximum comes from the row of the player's level, so without that row the line stays
    // hidden.
    if (!level) return;
    const bool is_stamina = item_id_ == kStaminaItem;
    // kHour / 60 is one minute in whatever unit kHour has, which turns the constant into minutes:
    // a recovery time of kHour / 10 reads as 6.
    labelRecovery->SetText(
        TextOf("Refill_Recovery",
               (is_stamina ? constants->physicalRecoverTime : constants->energyRecoverTime) / (kHour / 60),
               is_stamina ? level->physical : level->energy,
               GetCommonItemInfo(is_stamina ? EItemType::Strength : EItemType::Energy, 0).myName));
  }
  Shared<ShopData> Offer() const { return ShopDataCenter::QuickShopBuyInfo(EItemType::NormalItem, item_id_); }

  void SetData() {
    const int64_t owned = BagDataCenter::GetItemNumLongByID(item_id_);
    itemIcon->SetInfo(item_id_, EItemType::NormalItem);
    ShowRecovery();
    labelItemCount->SetText(TextOf(
        "Id_General_OwnCount2", MUtils::Colored(owned < 1 ? palette::kLack : palette::kGain, Join(owned))));
    const int32_t to_use = ToUse();
    // Stays 0 when ToUse returns the item itself, so its pieces are not counted twice. At most one
    // of owned and others is above 0, because a substitute is sought only when the item has run
    // out.
    const int64_t others = to_use == item_id_ ? 0 : BagDataCenter::GetItemNumLongByID(to_use);
    labelOthers->node().SetActive(others > 0);
    labelItemCount->node().SetActive(others == 0);
    if (others > 0)
      labelOthers->SetText(
          TextOf("Refill_Others", GetCommonItemInfo(EItemType::NormalItem, to_use).myName, others));
    // The same condition under which OnUseBtnClicked gets past its toast.
    useBtn->SetIsEnabled(owned + others > 0);
    const auto offer = Offer();
    buyBtn->node().SetActive(bool(offer));
    vipInfo->SetActive(offer && showVipInfo && !FunctionOpenMgr::Current().hideInReview);
    labelTip->SetText(offer ? TextOf(offer->tmpl->buyDescribe) : "");
    // The rest reads the offer. Without one, the buy button and vipInfo are already hidden and the
    // tip is empty.
    if (!offer) return;
    // The price of one piece, as OnBuyBtnClicked buys one at a time.
    buyBtn->Show(offer->CostOf(1));
    const int32_t limit = offer->GetLimitBuyNum();
    vipCtrl->SetText(TextOf("PlayerTag_Vip", RoleDataCenter::Info().vipLv));
    // Without mallInfo nothing counts as bought: a limit of 5 with 2 bought gives 3 of 5, and
    // without the record 5 of 5.
    labelVip->SetText(
        TextOf("id_item_vip_buytime", limit - (offer->mallInfo ? offer->mallInfo->buyCount : 0), limit));
    privilegeTipCtrl->SetCtrl();
  }

  Field<bool> showVipInfo{"showVipInfo", true};
  Field<UIIconCtrl> itemIcon{"itemIcon"};
  Field<UILabel> labelTip{"labelTip"};
  Field<UILabel> labelItemCount{"labelItemCount"};
  Field<UILabel> labelOthers{"labelOthers"};
  Field<UILabel> labelRecovery{"labelRecovery"};
  Field<Node> vipInfo{"vipInfo"};
  Field<UILabel> vipCtrl{"vipCtrl"};
  Field<UILabel> labelVip{"labelVip"};
  Field<VipPrivilegeTipCtrl> privilegeTipCtrl{"privilegeTipCtrl"};
  Field<PriceCtrl> buyBtn{"buyBtn"};
  Field<UIButton3> useBtn{"useBtn"};
  Field<Node> mealBtn{"mealBtn"};
  int32_t item_id_ = 0;
};

const PanelClass<StrengthEnergyBuyPanel, &StrengthEnergyBuyPanel::OnBuyBtnClicked,
                 &StrengthEnergyBuyPanel::OnUseBtnClicked>
    kRefillPanel(panels::StrengthEnergyBuyPanel);
const PanelSample kRefillSample(panels::StrengthEnergyBuyPanel, {.args = [] { return Args{kStaminaItem}; }});

}  // namespace
}  // namespace game::campaign
