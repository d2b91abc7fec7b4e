/*
 * Shows the red packets of the chat and the packets of money. The first panel asks for a share or
 * just a look and closes; the result panel lists the shares from the server's answer. Both take
 * the packet's key and its sender from the line that ChatDataCenter holds as picked, so a line has
 * to be picked before they open. The money panel stands apart: it shows a code from its own
 * messages and serves two layouts.
 */
#include "tables/rows/red_packets.h"
#include "core/android_intraction.h"
#include "core/numbers.h"
#include "data/activities/activity_screens.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/chat/chat_data_center.h"
#include "data/items/item_info.h"
#include "data/role/role_data_center.h"
#include "engine/device.h"
#include "engine/ui/markup.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIRedPacketOpenPanel.h"
#include "panels/UIRedPacketOpenPanel_cash.h"
#include "panels/UIRedPacketOpenPanel_spokesperson.h"
#include "panels/UIRedPacketResultPanel.h"
#include "protocol/chargefee.h"
#include "protocol/system.h"
#include "shell/format_time.h"
#include "shell/screen_slot.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/lists/rolling_list.h"
#include "widgets/players/player_tag.h"

// Red packets: gifts that stand in the chat, of which each player may take a share until they are empty.
namespace game::red_packets {
namespace {

// Sent with the same request, so the operation alone tells taking a share from looking.
enum PacketOperation : int32_t { kTakeShare = 1, kLook = 2 };
enum PacketState : int32_t { kEmpty, kHasShares };
enum CashPacket : int32_t { kForLevel, kForPurchase };  // what earned a packet of money

// The line of the chat whose packet was tapped.
const Shared<WorldOut>& PacketLine() { return ChatDataCenter::State().curPickingRedInfo; }
// Without a picked line the key is 0, the value that PickPacket also treats as no packet.
int64_t PacketKey() { return PacketLine() ? PacketLine()->giftKey : 0; }
PlayerLook Sender() {
  const auto& line = PacketLine();
  if (!line) return {};
  return {line->name, line->image, line->headFrameId, line->nameColor, line->lv, line->vip};
}

// A packet before the player looks into it.
class UIRedPacketOpenPanel : public PanelOf<panels::UIRedPacketOpenPanel> {
 public:
  void OnOpen(Shared<GC_Show_ChargeFee_Msg> packet) override {
    sender->Show(Sender());
    // Without a packet neither node is shown, and the same holds for a state other than the two
    // named ones.
    objCanPick->SetActive(packet && packet->chargeFeeRobState == kHasShares);
    objAlreadyPickedOut->SetActive(packet && packet->chargeFeeRobState == kEmpty);
  }
  void OnOpenRedPacketClicked() { Request(kTakeShare); }
  void OnViewRedPacketDetailClicked() { Request(kLook); }

 private:
  // Closes right after sending and does not wait for the answer, which is left to the result
  // panel.
  void Request(PacketOperation operation) {
    ChargefeeCGMessage::CG_Rob_ChargeFee(PacketKey(), operation);
    CloseClick();
  }

  Field<PlayerTag> sender{"sender"};
  Field<Node> objCanPick{"objCanPick"};
  Field<Node> objAlreadyPickedOut{"objAlreadyPickedOut"};
};

// A player's share. The luckiest one may be thanked.
class UIRedPacketResultItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto share = Data<ChargeFeeRewardBean>();
    // The role key decides which row is the player's own; names are not compared.
    const bool own = share->uid == RoleDataCenter::Info().roleKey;
    receiver->Show({.name = share->roleName,
                    .image = share->headIcon,
                    .headFrameId = own ? RoleDataCenter::Info().headframeId : 0,  // only the own one is known
                    .level = share->lv,
                    .vip = share->vipLv});
    lblGetTime->SetText(MUtils::GetTime(share->robTime));
    lblGetResourceNum->SetText(TextOf("City_Number", share->itemNum));
    imgGetResource->SetImage(AppearanceOf(share->itemType, share->itemId).iconID);
    objBest->SetActive(share->robBest == 1);
    // The thanks button belongs to the player's own row. A clickBest of 0 shows the live button, 1
    // the grey one, and another value neither.
    objThanks->SetActive(own && share->clickBest == 0);
    objThanksGray->SetActive(own && share->clickBest == 1);
  }

  void OnThanksBtnClicked() {
    const auto phrases = ThanksTemplateVODataCenter::All();
    // With an empty table there would be no phrase to index. The server is sent the finished text,
    // not the id of the phrase.
    if (phrases.empty()) return;
    const int32_t drawn = MUtils::GetRandomInt(0, static_cast<int32_t>(phrases.size()));
    ChargefeeCGMessage::CG_Click_Best_ChargeFee(PacketKey(), TextOf(phrases[drawn].thanksDes));
  }

 private:
  Field<PlayerTag> receiver{"receiver"};
  Field<UILabel> lblGetTime{"lblGetTime"};
  Field<UILabel> lblGetResourceNum{"lblGetResourceNum"};
  Field<UIImageCtrl> imgGetResource{"imgGetResource"};
  Field<Node> objBest{"objBest"};
  Field<Node> objThanks{"objThanks"};
  Field<Node> objThanksGray{"objThanksGray"};
};

// Who received what. Opened again without an answer once the player has thanked.
class UIRedPacketResultPanel : public PanelOf<panels::UIRedPacketResultPanel> {
 public:
  // A new answer replaces packet_. Without one the kept packet is shown again, and clickBest is
  // set on the player's own share. OwnShare returns a pointer to the same bean that packet_ holds,
  // so the rows filled below already see the 1 and turn the button grey. If there is no kept
  // packet or no own share, nothing is marked.
  void OnOpen(Shared<GC_Rob_ChargeFee_Msg> packet) override {
    if (packet) {
      packet_ = packet;
    } else if (const auto own = OwnShare()) {
      own->clickBest = 1;
    }
    sender->Show(Sender());
    lblResourceDes->SetText(packet_ ? Progress() : "");
    const auto own = OwnShare();
    ownShare->SetActive(bool(own));
    if (own) {
      lblResourceNum->SetText(TextOf("City_Number", own->itemNum));
      imgResource->SetImage(AppearanceOf(own->itemType, own->itemId).iconID);
    }
    gridRedPacket->SetInfoList(Shares(), item);
  }

 private:
  using Share = Shared<ChargeFeeRewardBean>;

  // Copies the pointers, not the beans, so a change to a share remains in packet_. Without a
  // packet the list is empty, which lets OnOpen run through with no special case.
  std::vector<Share> Shares() const {
    return packet_ ? std::vector<Share>(*packet_->chargeFeeRewardList) : std::vector<Share>();
  }
  // Empty if the player took no share, for example after just looking; OnOpen then hides the node
  // for it.
  Share OwnShare() const {
    for (const Share& share : Shares()) {
      if (share->uid == RoleDataCenter::Info().roleKey) return share;
    }
    return {};
  }
  // Needs packet_. A robCostTime of 0 gives the packet's count and how many were taken, such as 10
  // and 3; otherwise the text names the count and that time.
  std::string Progress() const {
    if (packet_->robCostTime == 0)
      return TextOf("RedPacket_RobOverHave", packet_->chargeFeeCount, packet_->robCount);
    return TextOf("RedPacket_RobOverInfo", packet_->chargeFeeCount, TimeLeftText(packet_->robCostTime));
  }

  Field<PlayerTag> sender{"sender"};
  Field<UILabel> lblResourceDes{"lblResourceDes"};
  Field<Node> ownShare{"ownShare"};
  Field<UILabel> lblResourceNum{"lblResourceNum"};
  Field<UIImageCtrl> imgResource{"imgResource"};
  Field<UISuperGrid> gridRedPacket{"gridRedPacket"};
  Field<UIRedPacketResultItem> item{"item"};
  Shared<GC_Rob_ChargeFee_Msg> packet_;
};

// Somebody who received money, in a list that rolls by.
class UIRedPacketOpenItemName : public UICirculationRollingListItemBase {
 public:
  void SetData(int dataIndex, const CellData& dataList) override {
    // The list arrives untyped, so it must be the very type that ShowLevelRedPacket passes to
    // SetList. Another type ends in the log instead of a wrong read.
    const auto receivers = dataList.As<List<Shared<RoleFeeLvBean>>>();
    if (!receivers) return LogError("dataList is null");
    if (dataIndex < 0 || dataIndex >= std::ssize(*receivers)) return LogError("dataIndex is out of range");
    const RoleFeeLvBean& receiver = *(*receivers)[dataIndex];
    // Player names are free text; unescaped, markup in one would be taken as formatting by the
    // label.
    nameLabel->SetText(EscapeMarkup(receiver.feeRoleName));
    // The amount is held in hundredths: 1250 is written as 12.50.
    infoLabel->SetText(TextOf("Cash_LevelCurrencyNum", Format("{0:F2}", receiver.feeRoleCast * 0.01)));
  }

 private:
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> infoLabel{"infoLabel"};
};

// A packet of money with a code that a partner's app redeems.
class UIRedPacketOpenCashPanel : public PanelOf<panels::UIRedPacketOpenPanel_cash>,
                                 public CashRedPacketScreen {
 public:
  // The kind tells which message type the packet holds, so both must be passed to match. Kinds
  // other than kForLevel are read as a purchase. A null message is allowed and leads to the view
  // without a code.
  void OnOpen(int32_t kind, Value packet) override {
    // Puts this panel into the slot for CashRedPacketScreen, the interface through which
    // ShowLevelRedPacket can be called on it.
    Keep(ScreenSlot<CashRedPacketScreen>::Fill(*this));
    if (kind == kForLevel) {
      ShowLevelRedPacket(packet.Or(Shared<GC_FeeLv_Info_Msg>()));
    } else {
      ShowChargeRedPacket(packet.Or(Shared<GC_FeeRmb_Info_Msg>()));
    }
  }

  // The receiver and the rolling list exclude each other, so each of the two show methods hides
  // the other's node. It must do so before the return for a null message, since the same panel can
  // be filled again.
  void ShowLevelRedPacket(const Shared<GC_FeeLv_Info_Msg>& msg) override {
    ShowCode(msg ? msg->feeCode : "", TextOf("Cash_InputToReceive", Constants().chargeFeeClose));
    receiver->SetActive(false);
    receivers->SetActive(msg && !msg->roleFeeLvList->empty());
    if (!msg) return;
    levelRedPacketCount->SetText(TextOf("Cash_Receivers", msg->feeRoleNum));
    // The length given has to be that of the list itself, because it bounds the indices that the
    // items look up.
    rollList->SetList(static_cast<int>(msg->roleFeeLvList->size()), msg->roleFeeLvList);
  }

  // And opens the partner's app, where the code is entered.
  void CopyCode() {
    Device::Current().SetClipboard(code_);
    Toast("Cash_CodeCopied");
    AndroidIntraction::Openquelt();
  }

 private:
  static const constantTemplateVO& Constants() { return *StaticDataCenter::GetConstVO(); }

  void ShowChargeRedPacket(const Shared<GC_FeeRmb_Info_Msg>& msg) {
    ShowCode(msg ? msg->feeCode : "", TextOf("Charge_Cash_InputToReceive"));
    receivers->SetActive(false);
    receiver->SetActive(bool(msg));
    if (msg)
      receiver->GetComponent<PlayerTag>()->Show(
          {.name = msg->roleName, .image = msg->headIcon, .level = msg->lv, .vip = msg->vipLv});
  }
  // The code is also kept in code_, because CopyCode runs later and has no message at hand. An
  // empty code swaps the code group for the tip about the limit.
  void ShowCode(const std::string& code, const std::string& tips) {
    code_ = code;
    cashCDKey->SetText(code);
    levelRedPacketTips->SetText(tips);
    goCDKGroup->SetActive(!code.empty());
    goLevelLimitTip->SetActive(code.empty());
  }

  Field<Node> receiver{"receiver"};
  Field<UILabel> levelRedPacketTips{"levelRedPacketTips"};
  Field<Node> goCDKGroup{"goCDKGroup"};
  Field<UILabel> cashCDKey{"cashCDKey"};
  Field<Node> goLevelLimitTip{"goLevelLimitTip"};
  Field<Node> receivers{"receivers"};
  Field<UILabel> levelRedPacketCount{"levelRedPacketCount"};
  Field<UICirculationRollingList> rollList{"rollList"};
  std::string code_;
};

// The last packet of the chat, as if the player had tapped it.
void PickPacket() {
  // Lines with key 0 are passed over. Each other line is picked in turn, so the last one remains.
  for (const auto& line : ChatDataCenter::State().redPacketList) {
    if (line->_data->giftKey != 0) ChatDataCenter::PickRedPacket(line->_data);
  }
}

const ComponentClass<UIRedPacketResultItem, &UIRedPacketResultItem::OnThanksBtnClicked> kShareClass;
const ComponentClass<UIRedPacketOpenItemName> kReceiverClass;

const PanelClass<UIRedPacketOpenPanel, &UIRedPacketOpenPanel::OnOpenRedPacketClicked,
                 &UIRedPacketOpenPanel::OnViewRedPacketDetailClicked>
    kPacketPanel(panels::UIRedPacketOpenPanel);
const PanelClass<UIRedPacketResultPanel> kPacketResultPanel(panels::UIRedPacketResultPanel);
const PanelClass<UIRedPacketOpenCashPanel, &UIRedPacketOpenCashPanel::CopyCode> kCashPanel(
    panels::UIRedPacketOpenPanel_cash);
// A second layout of the same class.
const struct LevelPacketLayout {
  // Objects at namespace scope in one file are built from top to bottom, so kCashPanel exists
  // before this constructor asks for the class.
  LevelPacketLayout() {
    PanelClasses::Add(panels::UIRedPacketOpenPanel_spokesperson, ClassOf<UIRedPacketOpenCashPanel>(),
                      __FILE__);
  }
} kLevelPacketLayout;

// The chat's first look at the clock brings a neighbour's packet.
void LookAtClock() { SystemCGMessage::CG_Sys_GetTime(true); }

const PanelSample kPacketSample(panels::UIRedPacketOpenPanel, {.before = LookAtClock, .args = [] {
                                                                 // Has to come first, because the panel reads its
                                                                 // sender from the picked line as it opens.
                                                                 PickPacket();
                                                                 const auto packet =
                                                                     MakeShared<GC_Show_ChargeFee_Msg>();
                                                                 packet->chargeFeeRobState = kHasShares;
                                                                 return Args{packet};
                                                               }});
// Hands over no packet of its own. The share is requested after PickPacket, since PacketKey would
// otherwise be 0.
const PanelSample kPacketResultSample(panels::UIRedPacketResultPanel, {.before = LookAtClock, .args = [] {
                                                                         PickPacket();
                                                                         ChargefeeCGMessage::CG_Rob_ChargeFee(
                                                                             PacketKey(), kTakeShare);
                                                                         return Args();
                                                                       }});
const PanelSample kCashSample(panels::UIRedPacketOpenPanel_cash, {.args = [] {
                                const RoleInfoBean& role = RoleDataCenter::Info();
                                const auto packet = MakeShared<GC_FeeRmb_Info_Msg>();
                                packet->feeCode = "LAMP-4821";
                                packet->roleName = role.name;
                                packet->headIcon = role.image;
                                packet->lv = role.lv;
                                // The enum is turned into int32_t to match the type of the first
                                // parameter of OnOpen.
                                return Args{int32_t{kForPurchase}, packet};
                              }});
// The request goes out beforehand, and the arguments then read what the store holds. If that is
// still null, the panel opens without a code.
const PanelSample kLevelCashSample(
    panels::UIRedPacketOpenPanel_spokesperson,
    {.before = [] { ChargefeeCGMessage::CG_FeeLv_Info(); },
     .args =
         [] {
           return Args{int32_t{kForLevel}, ActivityStore::State().lvRedPacketMsg};
         }});

}  // namespace
}  // namespace game::red_packets
