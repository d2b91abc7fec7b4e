#include "data/bag/bag_data_center.h"
#include "data/go_to.h"
#include "data/items/quality.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_data_center.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "framework/dots/function_switches.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/BagBatchUse.h"
#include "panels/StrengthEnergyBuyPanel.h"
#include "protocol/bag_info.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/competition.h"
#include "tables/rows/items.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"
#include "widgets/players/vip_privilege_tip.h"

namespace game::campaign {
namespace {

constexpr int32_t kStaminaItem = 5;

// Uses the item at once, asks how many of several, or goes where it is used.
void UseRefill(const Shared<ItemDataInfo>& item, int64_t owned) {
  const ItemTemplateVO& row = *item->itemTemplateVO;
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
    privilegeTipCtrl->vipPrivilege = static_cast<int>(limit);
    Watch({EmDataType::PLAYER_STRENGTH_ENERY, EmDataType::ITEM_IN_SLOT, EmDataType::SHOP_BUY},
          &StrengthEnergyBuyPanel::SetData);
  }

  void OnBuyBtnClicked() {
    if (const auto offer = Offer()) offer->Buy(1);
  }

  void OnUseBtnClicked() {
    const int64_t owned = BagDataCenter::GetItemNumLongByID(item_id_);
    if (owned < 1) return Toast("Id_General_InsufficientItem");
    ClosePanel();
    UseRefill(BagDataCenter::GetItemByID(item_id_), owned);
  }

 private:
  Shared<ShopData> Offer() const { return ShopDataCenter::QuickShopBuyInfo(EItemType::NormalItem, item_id_); }

  void SetData() {
    const int64_t owned = BagDataCenter::GetItemNumLongByID(item_id_);
    itemIcon->SetInfo(item_id_, EItemType::NormalItem);
    labelItemCount->SetText(TextOf(
        "Id_General_OwnCount2", MUtils::Colored(owned < 1 ? palette::kLack : palette::kGain, Join(owned))));
    useBtn->SetIsEnabled(owned > 0);
    const auto offer = Offer();
    buyBtn->node().SetActive(bool(offer));
    vipInfo->SetActive(offer && showVipInfo && !FunctionOpenMgr::Current().hideInReview);
    labelTip->SetText(offer ? TextOf(offer->tmpl->buyDescribe) : "");
    if (!offer) return;
    buyBtn->Show(offer->CostOf(1));
    const int32_t limit = offer->GetLimitBuyNum();
    vipCtrl->SetText(TextOf("PlayerTag_Vip", RoleDataCenter::Info().vipLv));
    labelVip->SetText(
        TextOf("id_item_vip_buytime", limit - (offer->mallInfo ? offer->mallInfo->buyCount : 0), limit));
    privilegeTipCtrl->SetCtrl();
  }

  Field<bool> showVipInfo{"showVipInfo", true};
  Field<UIIconCtrl> itemIcon{"itemIcon"};
  Field<UILabel> labelTip{"labelTip"};
  Field<UILabel> labelItemCount{"labelItemCount"};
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
