/*
 * Fills the recharge screen, the VIP panel and the list of products for testers. On the recharge
 * screen a change of the watched player data rebuilds the whole list through ProductsFor, and each
 * grid item turns its entry into texts and prices. A press on such an item goes through Buy,
 * whereas a tester's item starts the purchase directly. The recharge panel itself handles the
 * tabs, the title and the request for charge data; the products and the VIP pages are left to the
 * parts inside it.
 */
#include "data/help.h"
#include "data/items/quality.h"
#include "data/role/role_data_center.h"
#include "data_types/FIRST_RECHARGE_DOUBLE_DATA.h"
#include "data_types/MONTH_CARD_DATA.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "features/charge/products.h"
#include "features/charge/public/sales.h"
#include "features/charge/vip_levels.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/RechargeVIPPanel.h"
#include "panels/UIRechargePanel.h"
#include "panels/UITempRechargePanel.h"
#include "platform/payment/purchases.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/pack_list.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::charge {
namespace {

// A product: some gems, or a card that brings gems each day.
class RechargeItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto item = Data<RechargeItemData>();
    const ChargeTemplateVO& product = *item->product;
    icon->SetImage(product.iconID);
    productName->SetText(TextOf(product.nameLangId));
    // A card leaves this label empty, because its whole yield is told in the description instead.
    part::ShowText(gems, {product.isMonthCard > 0 ? "" : MUtils::FormatNumber(product.awardNum)});
    part::ShowText(description, {Description(product)});
    vip->node().SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::VIP));
    vip->SetText(TextOf("VIP_VipAddExp", product.getVIPExp));
    price->SetText(PriceOf(item->product));
    help->SetActive(product.isMonthCard > 0);
    // This call also sets up the timer, so it has to run for every product, even one that is no
    // card. While a card runs, no general price is looked up; otherwise a first-purchase card
    // finds its general counterpart, and anything else gets null and an empty label.
    const auto general = ShowTimeLeft(*daysLeft, item->card) ? nullptr : GeneralCardOf(product);
    part::ShowText(firstPrice, {general ? TextOf("Charge_FirstPrice", PriceOf(general)) : ""});
  }
  void OnBtnRechargeOrGetAwardClick() { Buy(Data<RechargeItemData>()->product); }
  // The help text is found by the product's ID, so product 12 needs a text for Charge_Help_12. The
  // button shows for cards only.
  void OnClickHelp() { ShowHelp(Join("Charge_Help_", Data<RechargeItemData>()->product->ID)); }

 private:
  static std::string Description(const ChargeTemplateVO& product) {
    // For gems this is just the extra on top of awardNum, which has a label of its own; for a card
    // it is the total over its run. Either may be 0, for instance with a card without an end, and
    // then there is no description.
    const int64_t gems = product.isMonthCard > 0 ? GemsOf(product) : product.notFirstGive;
    if (gems == 0) return {};
    return TextOf(
        product.isMonthCard > 0 ? "MonthCard_Charge_Total_Get{0}Diamond" : "Charge_Return_Extra{0}Diamond",
        MUtils::Colored(palette::kGain, MUtils::FormatNumber(gems)));
  }

  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> productName{"productName"};
  Field<UILabel> gems{"gems"};
  Field<UILabel> description{"description"};
  Field<UILabel> vip{"vip"};
  Field<UILabel> price{"price"};
  Field<Node> help{"help"};
  Field<UICountDownTimer> daysLeft{"daysLeft"};
  Field<UILabel> firstPrice{"firstPrice"};
};
const ComponentClass<RechargeItemCtrl, &RechargeItemCtrl::OnBtnRechargeOrGetAwardClick,
                     &RechargeItemCtrl::OnClickHelp>
    kProductClass;

// Gems and cards.
class UIRechargeTab : public ScreenPart {
 public:
  void OnEnable() override {
    // Set before Watch, so that the first update after enabling finds it even if Watch were to
    // call UpdateRecharge at once.
    reposition_ = true;
    Watch({EmDataType::PLAYERINFO, EmDataType::FIRST_RECHARGE_DOUBLE_DATA, EmDataType::MONTH_CARD_DATA},
          &UIRechargeTab::UpdateRecharge);
  }

 private:
  void UpdateRecharge() {
    // The exchange hands out true once and leaves false behind. The list goes back to its start on
    // the first update after enabling, and later data changes keep the place the player has
    // scrolled to.
    gridCharge->SetInfoList(ProductsFor(Customer::Player()), product,
                            {.bResetPos = std::exchange(reposition_, false)});
  }

  Field<UISuperGrid> gridCharge{"gridCharge"};
  Field<RechargeItemCtrl> product{"product"};
  bool reposition_ = false;
};
const ComponentClass<UIRechargeTab> kRechargeTabClass;

// Where gems are bought, with pages about what the VIP levels give.
class UIRechargePanel : public PanelOf<panels::UIRechargePanel> {
 public:
  // The level that the gifts begin with; 0 for the player's own.
  void OnOpen(int32_t tab, int32_t vip_level) override {
    AskWith(&UIRechargePanel::Ask);
    const bool has_vip = RoleDataCenter::IsFunctionOpened(EmFunctionID::VIP);
    vipScore->SetActive(has_vip);
    tabCtrl->node().SetActive(has_vip);
    // Comes before SelectTab, so that the gifts page knows its level by the time a tab can show
    // it.
    if (vip_level > 0) gifts->BeginWith(vip_level);
    // Assigned before SelectTab, so that the selection made on opening can reach the callback and
    // set the title too.
    tabCtrl->OnTabSelected = {this, &UIRechargePanel::OnTabSelected};
    // Tabs run from 0 to 2. A tab of 3 or more, a negative one, or any tab while VIP isn't opened
    // yet falls back to 0, the products; the tab buttons are hidden in that last case, so the
    // player couldn't leave another page.
    tabCtrl->SelectTab(has_vip && tab > 0 && tab < kTabs ? tab : 0);
  }

 private:
  static constexpr int32_t kTabs = 3;

  void Ask() { ChargeCGMessage::CG_Open_Charge(false); }  // a bargain may have begun

  void OnTabSelected(int index) {
    // The two tabs after the first share the VIP title.
    title->SetText(TextOf(index == 0 ? "D_Function_recharge" : "D_Function_vip"));
  }

  Field<UILabel> title{"title"};
  Field<Node> vipScore{"vipScore"};
  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<VipLevelPage> gifts{"gifts"};
};
const PanelClass<UIRechargePanel> kRechargePanel(panels::UIRechargePanel);

// The layout does all: the score, and what each level brings.
class UIVIPPanel : public PanelOf<panels::RechargeVIPPanel> {
 public:
  void OnOpen() override {}
};
const PanelClass<UIVIPPanel> kVipPanel(panels::RechargeVIPPanel);

// One of the products for testers.
class UITempRechargeItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    // The grid holds table rows here, not RechargeItemData as on the recharge screen, so the type
    // asked for must match what UITempRechargePanel puts in.
    const auto product = Data<ChargeTemplateVO>();
    icon->SetImage(product->iconID);
    lblDes->SetText(TextOf("TestRecharge_Gems", product->awardNum));
    price->SetText(PriceOf(product));
  }
  void OnBtnRechargeClick() { Purchases::SDKRecharge(*Data<ChargeTemplateVO>()); }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> lblDes{"lblDes"};
  Field<UILabel> price{"price"};
};
const ComponentClass<UITempRechargeItemCtrl, &UITempRechargeItemCtrl::OnBtnRechargeClick> kTestProductClass;

// Products for testers, which a sequence of taps on the credits opens.
class UITempRechargePanel : public PanelOf<panels::UITempRechargePanel> {
 public:
  void OnOpen() override {
    std::vector<Ptr<const ChargeTemplateVO>> products;
    // Bound by reference because the address of the row goes into the list. A copy would be gone
    // after its round of the loop and leave the grid with dangling pointers.
    for (const ChargeTemplateVO& row : ChargeTemplateVODataCenter::All()) {
      // A row needs both the testers' platform and an existing status row; the player's VIP level
      // and newcomer state play no part, unlike in ProductsFor.
      if (row.platform == ChargeDataCenter::TempAppId &&
          ChargeStatusTemplateVODataCenter::CheckHasID(row.statusID))
        products.emplace_back(&row);
    }
    // The same order as on the recharge screen: higher card types first, then by ID.
    std::ranges::sort(products, {}, [](const auto& row) { return std::pair(-row->isMonthCard, row->ID); });
    grid->SetInfoList(products, product);
  }

 private:
  Field<UISuperGrid> grid{"grid"};
  Field<UITempRechargeItemCtrl> product{"product"};
};
const PanelClass<UITempRechargePanel> kTestPanel(panels::UITempRechargePanel);

}  // namespace
}  // namespace game::charge
