/*
 * Shows how much the player has of one currency or item, with its image and, for some kinds, a
 * button for getting more. InitMoney() records the kind and id and switches the node on, and
 * Reset() undoes this. Follow() draws the image and watches the data behind the kind, so that
 * ShowMoney() runs again when it changes. Kinds that the switches here don't name go through
 * script entries under kMoneyScript, two of which are defined below. The kind None stands for an
 * unused counter.
 */
#include "widgets/money/money_ctrl.h"

#include <algorithm>

#include "data/items/item_info.h"
#include "data/items/item_tips.h"
#include "data/items/owned.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_PERSONAL_INFO.h"
#include "data_types/CLUB_PUBLIC_INFO.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/PLAYER_STRENGTH_ENERY.h"
#include "data_types/PlaneWarEquipmentRefresh.h"
#include "data_types/PlaneWarShopInfoRefresh.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "framework/dots/dot_widgets.h"
#include "panels/ITEMPOPTIPS.h"
#include "panels/StrengthEnergyBuyPanel.h"
#include "panels/SystemGoldMetallurgyPanel.h"
#include "panels/UIRechargePanel.h"
#include "shell/format_number.h"
#include "shell/script_entries.h"
#include "shell/texts.h"
#include "tables/rows/items.h"
#include "widgets/parts/show.h"
#include "widgets/parts/write.h"

namespace game {
namespace {

const ComponentClass<UIMoneyCtrl, &UIMoneyCtrl::OnAddBtnClicked, &UIMoneyCtrl::OnShowMoneyTips,
                     &UIMoneyCtrl::OnShowPunishReason>
    kMoneyCtrlClass;

constexpr std::string_view kMoneyScript = "ILRUIMoneyCtrl";

// The data whose change may change the amount.
DataType DataTypeOfMoney(EItemType kind, int32_t itemId) {
  using enum EItemType;
  // The counter watches just this one type, so a kind listed under the wrong one would keep an old
  // amount. Kinds not listed ask the "InitMoney" entry, which answers PLAYERINFO.
  switch (kind) {
    case Silver:
    case Diamond:
    case FriendShip: return EmDataType::PLAYERINFO;
    case Strength:
    case Energy: return EmDataType::PLAYER_STRENGTH_ENERY;
    case NormalItem:
    case ExpItem:
    case HeroAdvanceItem:
    case Dice: return EmDataType::ITEM_IN_SLOT;
    case ClubContribute:
    case OwnFeats: return EmDataType::CLUB_PERSONAL_INFO;
    case ClubExp: return EmDataType::CLUB_PUBLIC_INFO;
    case PlaneWarCoin: return EmDataType::PlaneWarShopInfoRefresh;
    case PlaneWarUpstarMat: return EmDataType::PlaneWarEquipmentRefresh;
    default:
      return DataType{ILRContext::CallStaticFunc<int32_t>(kMoneyScript, "InitMoney",
                                                          {static_cast<int32_t>(kind), itemId})};
  }
}

// Decides whether the add button shows. Silver and diamonds need their function opened first,
// strength and energy always have the button, and no other kind has it.
bool CanBuyMore(EItemType kind) {
  if (kind == EItemType::Silver) return RoleDataCenter::IsFunctionOpened(EmFunctionID::GoldHands);
  if (kind == EItemType::Diamond) return RoleDataCenter::IsFunctionOpened(EmFunctionID::Recharge);
  return kind == EItemType::Strength || kind == EItemType::Energy;
}

// Lit while the way to more has some for nothing.
std::string_view FreeDot(EItemType kind) {
  if (kind == EItemType::Silver) return "GOLDMETALLURGY";
  return kind == EItemType::Strength ? "CanStrengthRaise" : "";
}

// A counter of the experience item and its like has no id; the kind stands for the item.
int32_t MoneyImage(EItemType kind, int32_t itemId) {
  const auto number = static_cast<int32_t>(kind);
  if (kind == EItemType::NormalItem) return AppearanceOf(number, itemId).iconID;
  // Here the kind's number serves as the key of the table. Without a row the image is 0, which
  // also keeps OnShowMoneyTips() from opening anything.
  const auto row = coinTemplateVODataCenter::GetTemplateVO(number, false);
  return row ? row->piture : 0;
}

// All other currencies lie in the role's purse.
const ScriptEntry kMoneyDataEntry(kMoneyScript, "InitMoney", [](const Args&) -> Value {
  return static_cast<int32_t>(EmDataType::PLAYERINFO);
});
// Gets the kind's number alone, as GetMoneyNum() passes no item id.
const ScriptEntry kMoneyAmountEntry(kMoneyScript, "GetMoneyNum", [](const Args& args) -> Value {
  return OwnedCount(args.at(0).As<int32_t>(), 0);
});

}  // namespace

void UIMoneyCtrl::InitMoney(EItemType type, int32_t itemId) {
  if (type == EItemType::None) return Reset();
  // Asking again for what is already shown changes nothing. After Reset() the kind is None, so the
  // same request then goes through in full.
  if (type == moneyType && itemId == itemID) return;
  Reset();
  // Both are set before the node is switched on, so whatever starts with it finds the new kind.
  moneyType = type;
  itemID = itemId;
  node().SetActive(true);
}

void UIMoneyCtrl::Reset() {
  moneyType = EItemType::None;
  node().SetActive(false);
}

void UIMoneyCtrl::Follow() {
  node().SetUiHidden(moneyType == EItemType::None);
  if (moneyType == EItemType::None) return;
  part::ShowImage(moneyIcon, MoneyImage(moneyType, itemID));
  // Clears the number of an earlier kind. For energy ShowMoney() writes none, so the old one would
  // stay.
  part::Write(moneyNum, {});
  FollowDots(node(), FreeDot(moneyType));
  Watch(DataTypeOfMoney(moneyType, itemID), &UIMoneyCtrl::ShowMoney);
  // The first amount is shown at once, without waiting for a change.
  ShowMoney();
}

// Asks the money view first, then the cost view, and takes the first that gives an answer; a count
// of 0 is an answer too. Only when neither knows the kind does the script entry decide.
int64_t UIMoneyCtrl::GetMoneyNum(EItemType itemType) const {
  for (const OwnedView view : {OwnedView::Money, OwnedView::Cost}) {
    if (const auto count = OwnedAs(view, itemType, itemID)) return *count;
  }
  return ILRContext::CallStaticFunc<int64_t>(kMoneyScript, "GetMoneyNum", {static_cast<int32_t>(itemType)});
}

void UIMoneyCtrl::ShowMoney() {
  part::Show(moneyAddButton, CanBuyMore(moneyType));
  // Energy isn't looked up; the 0 just keeps the sign for a debt hidden.
  const int64_t amount = moneyType == EItemType::Energy ? 0 : GetMoneyNum(moneyType);
  part::Show(punishSign, amount < 0);
  if (moneyType == EItemType::Energy) return;  // its screen writes the label
  // A negative amount is wrapped in colour tags that turn it red; otherwise both ends stay empty.
  part::Write(moneyNum,
              {amount < 0 ? "[ff0000]" : "", MUtils::FormatNumber(amount), amount < 0 ? "[-]" : ""});
}

void UIMoneyCtrl::OnAddBtnClicked() {
  using enum EItemType;
  const EItemType kind = moneyType;
  // Strength and energy share a panel, which is told the kind. Four kinds do nothing when clicked,
  // and those not named are handed to the script along with the item id.
  switch (kind) {
    case Silver:
      if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::GoldHands)) {
        Open(panels::SystemGoldMetallurgyPanel);
      }
      break;
    case Diamond: Open(panels::UIRechargePanel); break;
    case Strength:
    case Energy: Open(panels::StrengthEnergyBuyPanel, static_cast<int32_t>(kind)); break;
    case Honor:
    case herosoul:
    case vipnumber:
    case Essence: break;
    default:
      ILRContext::CallStaticFunc(kMoneyScript, "OnAddBtnClicked", {static_cast<int32_t>(kind), +itemID});
  }
}

void UIMoneyCtrl::OnShowMoneyTips() {
  const EItemType kind = moneyType;
  if (MoneyImage(kind, itemID) == 0) return;
  // Only a NormalItem needs its id; for the others the kind says it all and 0 is passed. The tip
  // is given the background, or the counter's own node if there is none.
  Open(panels::ITEMPOPTIPS, static_cast<int32_t>(kind), kind == EItemType::NormalItem ? itemID : 0,
       moneyBg ? moneyBg.Get() : &node());
}

void UIMoneyCtrl::OnShowPunishReason() {
  MUtils::ShowTextTip(TextOf("diamondNegativeNumber2"), TextOf("diamondNegativeNumber3"), &node());
}

}  // namespace game
