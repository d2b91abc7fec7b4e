/*
 * Shows the loot of each thief and sells it. The panel keeps the place of the chosen thief, and
 * Redraw builds the row of thieves, the state of the shop and its offers from the hunt's state,
 * after a click on a thief as well as on news of the shop or the thieves. An offer can be bought
 * while its thief counts as caught and it isn't sold out. Offers for money go to ChargeDataCenter,
 * the others through Buy, which then asks for the shop again.
 */
#include "data/charge/charge_data_center.h"
#include "data/dots/dots.h"
#include "data/items/cost.h"
#include "data/lists.h"
#include "data_types/WipeOutThierBoss.h"
#include "data_types/WipeOutThierShop.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "features/thief_hunt/hunt_rules.h"
#include "framework/dots/dot_widgets.h"
#include "framework/dots/red_points.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/WipeOutThierBossShopPanel.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "tables/rows/thief_hunt.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/pack_list.h"
#include "widgets/items/price.h"
#include "widgets/parts/show.h"
#include "widgets/parts/write.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::thief_hunt {
namespace {

using Hunt = WipeOutThierDataCenter;

// These are compared with buyModel in the table's rows, so the numbers from 1 to 4 must not move.
enum BuyModel { kGold = 1, kGems, kMoney, kFree };

// Why a thief's shop is closed. The last one is never caught: damage opens his.
std::string WhyClosed(int32_t thief) {
  const WipeOutThierState& hunt = Hunt::State();
  // The thief whose id equals CurrentActivityBossNum is the last. With 5 thieves, 1 to 4 are
  // reported as not caught yet, and 5 names the damage that is needed.
  if (thief < hunt.CurrentActivityBossNum) return TextOf("Hunt_NotCaught");
  return TextOf("Hunt_ShopAtDamage", Format("{0:N0}", hunt.LastShopOpenHpCondition));
}

// A thief with his loot, in the row to choose from.
class ThiefCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto thief = Data<TumblingBossTemplateVO>();
    picture->SetTexture(thief->picture);
    const bool is_caught = Hunt::IsThiefCaught(thief->id);
    picture->SetGray(!is_caught);
    locked->SetActive(!is_caught);
    // A free offer of this thief follows the same key, so the dot on the thief leads on to the
    // offer.
    FollowDots(node(), DotKey(EmRedPointType::WipeOutThierShop, thief->id));
    // A cell that is filled anew may have shown another thief, so it takes over the selection from
    // its info.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { chosen->SetActive(selected); }

 private:
  Field<UITextureCtrl> picture{"thiefPicture"};
  Field<Node> locked{"locked"};
  Field<Node> chosen{"chosen"};
};

// An offer from the loot, for gold, gems or money.
class UIWipeOutThierShopItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto offer = Data<WipeOutThierShopData>();
    const TumblingShopTemplateVO& row = *offer->GetTemplate();
    iconCtrl->SetInfo(row.itmeID, row.itmeType, row.theNumber);
    goodsName->SetText(offer->GetItemBundle().ColoredName());
    limit->SetText(TextOf("TumblingTips25", offer->GetLimitCount()));
    const auto product = Product();
    // Only gold and gems have an icon beside the amount; money is written as a price text and a
    // free offer shows none.
    part::Show(price->icon, row.buyModel == kGold || row.buyModel == kGems);
    price->Show(PriceOfOne());
    // Has to follow the Show above, which would otherwise overwrite the text with the empty cost
    // that PriceOfOne gives for money.
    if (row.buyModel == kMoney) part::Write(price->amount, {PriceOf(product)});
    soldOut->SetActive(offer->IsSellOut());
    const bool open = Hunt::IsThiefCaught(row.shopType);
    locked->SetActive(!open);
    FollowDots(node(), row.buyModel == kFree ? DotKey(EmRedPointType::WipeOutThierShop, row.shopType) : "");
    // An offer for money also needs its product; until that is found there is nothing to charge,
    // and the button stays off.
    price->node().GetComponent<UIButton3>()->SetIsEnabled(open && !offer->IsSellOut() &&
                                                          (row.buyModel != kMoney || product));
  }
  void OnButtonClick() {
    const auto offer = Data<WipeOutThierShopData>();
    // Sold out is checked first, so a sold-out offer says so even when its shop is closed.
    if (offer->IsSellOut()) return Toast("Hunt_SoldOut");
    const int32_t thief = offer->GetTemplate()->shopType;
    if (!Hunt::IsThiefCaught(thief)) return UIPopTipsManager::PopText(WhyClosed(thief));
    if (offer->GetTemplate()->buyModel != kMoney) {
      StartRoutine(Buy());
    } else if (const auto product = Product()) {
      // Reached only with a product; without one, a click on an offer for money does nothing.
      ChargeDataCenter::ChooseWayToCharge(*product);
    }
  }

 private:
  // Null for offers that aren't for money, so callers have to test it before use.
  ChargeDataCenter::Product Product() const {
    const TumblingShopTemplateVO& row = *Data<WipeOutThierShopData>()->GetTemplate();
    return row.buyModel == kMoney ? ChargeDataCenter::GetChargeTemplateVOByStatus(row.coinType) : nullptr;
  }
  // Gold is paid with the item type Silver and gems with Diamond. A free offer becomes 0 Diamond,
  // which lets it go through Buy like the others.
  Cost PriceOfOne() const {
    const TumblingShopTemplateVO& row = *Data<WipeOutThierShopData>()->GetTemplate();
    if (row.buyModel == kMoney) return {};
    if (row.buyModel == kGold) return {EItemType::Silver, 0, row.price};
    return {EItemType::Diamond, 0, row.buyModel == kGems ? row.price : 0};
  }

  Routine Buy() {
    const TumblingShopTemplateVO& row = *Data<WipeOutThierShopData>()->GetTemplate();
    // The id and the cost are taken before the question, because the cell may show another offer
    // by the time the player answers.
    const int32_t id = row.ID;
    const Cost cost = PriceOfOne();
    if (!cost.Check()) co_return;
    // A free offer is taken without a question.
    if (cost.count > 0) {
      const auto asking = Ask(BuyQuestion({row.itmeType, row.itmeID, row.theNumber}), cost);
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    TumblingCGMessage::CG_Tumbling_Shop_Buy_ILR(
        id, 1, true, [](const RequestEnd&) { TumblingCGMessage::CG_Tumbling_Shop_Show_ILR(); });
  }

  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> goodsName{"goodsName"};
  Field<UILabel> limit{"limit"};
  Field<PriceCtrl> price{"buy"};
  Field<Node> soldOut{"soldOut"};
  Field<Node> locked{"locked"};
};

// What each thief has left behind. His loot is for sale once the player's team has caught him.
class UIWipeOutThierShopPanel : public PanelOf<panels::WipeOutThierBossShopPanel> {
 public:
  void OnOpen(int32_t thief) override {
    // This is a place in the row of thieves, not an id; Redraw looks up the row's id from it.
    thief_ = thief;
    thieves->SetItemCallbackAction({this, &UIWipeOutThierShopPanel::OnThief});
    // Has to come before the watches, whose Redraw reads the offers that are built here.
    Hunt::BuildShop();
    ShowHuntTime(*countDown);
    Watch(EmDataType::WipeOutThierShop, &UIWipeOutThierShopPanel::Redraw);
    Watch(EmDataType::WipeOutThierBoss, &UIWipeOutThierShopPanel::Redraw);
    AskWith(&UIWipeOutThierShopPanel::Ask);
  }

 private:
  void Ask() { TumblingCGMessage::CG_Tumbling_Shop_Show_ILR(); }

  void OnThief(UISuperGridItemCtrl& cell) {
    // Only the place is noted; Redraw draws everything else from it, without a request to the
    // server.
    thief_ = cell.nDataIndex;
    Redraw();
  }

  void Redraw() {
    std::vector<Ptr<const TumblingBossTemplateVO>> list;
    for (const auto& row : TumblingBossTemplateVODataCenter::All()) {
      // Rows of the table with a higher id don't belong to the current hunt. With
      // CurrentActivityBossNum at 5, ids up to 5 are listed.
      if (row.id <= Hunt::State().CurrentActivityBossNum) list.emplace_back(&row);
    }
    thieves->SetInfoList(list, thiefCell);
    const auto thief = EntryAt(list, thief_);
    // Without a thief at that place only the row of thieves is updated; the name, the state and
    // the goods stay as they were.
    if (!thief) return;
    // SetInfoList has just filled the row again, so the selection is set anew, without moving the
    // row.
    thieves->SelectItem(thief_, {.reposition = false});
    shopName->SetText(TextOf("TumblingTips23", TextOf(thief->nameId)));
    const bool is_caught = Hunt::IsThiefCaught(thief->id);
    state->SetText(is_caught ? TextOf("Hunt_ShopOpen") : WhyClosed(thief->id));
    state->SetColor(is_caught ? palette::kGain : palette::kLack);
    // The goods go by the thief's id, which need not equal his place in the row.
    goods->SetInfoList(Hunt::GetShopDataByBossID(thief->id), goodsCell);
  }

  Field<UICountDownTimer> countDown{"countDown"};
  Field<UISuperGrid> thieves{"thieves"};
  Field<ThiefCell> thiefCell{"thiefCell"};
  Field<UILabel> shopName{"shopName"};
  Field<UILabel> state{"state"};
  Field<UISuperGrid> goods{"goods"};
  Field<UIWipeOutThierShopItem> goodsCell{"goodsCell"};
  int32_t thief_ = 0;  // the place of the chosen one
};

// These register the cells and the panel by being constructed; the offer's click method is named
// along with its class.
const ComponentClass<ThiefCell> kThiefClass;
const ComponentClass<UIWipeOutThierShopItem, &UIWipeOutThierShopItem::OnButtonClick> kGoodsClass;
const PanelClass<UIWipeOutThierShopPanel> kShopPanel(panels::WipeOutThierBossShopPanel);
const PanelSample kShopSample(panels::WipeOutThierBossShopPanel,
                              {.player = "reveller", .before = JoinForSamples});

}  // namespace
}  // namespace game::thief_hunt
