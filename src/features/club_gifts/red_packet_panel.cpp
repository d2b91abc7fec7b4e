/*
 * Draws the red packet screen: the club's own packets, the kinds a member can send, and other
 * members' packets beside the player's pick log. The pages watch data types and refill their grids
 * from the shared packet state; packet items then join their record to the fee table by gift id.
 * Taps go the other way, to the data center or to the size screen, and change no counts here, so
 * new numbers reach the screen through the watches. The panel also fills a screen slot, through
 * which picked rewards are shown.
 */
#include "data/club/club_data_center.h"
#include "data/club/club_red_packet_data_center.h"
#include "data/club/club_screens.h"
#include "data/items/item_info.h"
#include "data/items/reward_popup.h"
#include "data_types/CLUB_CLUB_REDPACKET_INFO.h"
#include "data_types/CLUB_MY_REDPACKET_INFO.h"
#include "data_types/CLUB_PUBLIC_INFO.h"
#include "data_types/CLUB_REDPACKET_PICK_TIMES.h"
#include "data_types/CLUB_REDPACKET_SEND_TIMES.h"
#include "data_types/CLUB_ROLE_REDPACKET_INFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/play_sound.h"
#include "enums/items.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/ClubRedPacket.h"
#include "panels/ClubRedPacketSendChoosePanel.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/club.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_count.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::club_gifts {
namespace {

using Packets = ClubRedPacketDataCenter;

// Type and id of the content come from the table row, not from the packet's record, so callers
// must find the row first.
ItemAppearance ContentOf(const ClubFeeTemplateVO& packet) {
  return AppearanceOf(packet.feeRewardType, packet.feeRewardID);
}

// The limit is inclusive: a club of level 5 opens what needs level 5. A need of 0 is met by any
// level from 0 up.
bool IsOpen(int32_t level) { return ClubDataCenter::ClubLevel() >= level; }

// A packet of the club itself, which opens with the club's level.
class ClubRedPacketClubCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto packet = Data<ClubGiftInfoBean>();
    const auto row = ClubFeeTemplateVODataCenter::GetTemplateVO(packet->giftId, true);
    // Everything below needs the row, so a gift id without one leaves the item as it was.
    if (!row) return;
    const ItemAppearance content = ContentOf(*row);
    const bool open = IsOpen(row->openLevel), picked = packet->isGet == Packets::REDPACKET_ALREADY_GET;
    // The use count matters only once the packet is open. Before that, no luckiest member is named
    // and the full number of shares is shown.
    const bool has_best = open && packet->useNum != 0;
    imgRPTypeIcon->SetImage(content.iconID);
    lblRPName->SetText(TextOf("Text_Pair", content.Name(), TextOf("Club_RedPackage")));
    lblRPAwardNum->SetText(Format("{0:N0}", row->feeRewardNum));
    lblRPOpenLevel->SetText(TextOf("Club_OpenLevel{0}", row->openLevel));
    // With feeNum 10 and useNum 3, an open packet passes 7 and 10, and a closed one 10 and 10.
    part::ShowCount(lblRPNum, row->feeNum - (open ? packet->useNum : 0), row->feeNum);
    lblRPGetMostName->SetText(has_best ? packet->MaxRoleName : TextOf("Club_No_Top_LuckyRole"));
    objRPOpenTips->SetActive(!open);
    objAlreadyPick->SetActive(open && picked);
    // A packet can run out before the player picks from it. With 10 of 10 shares used, the button
    // and the glow go, and the picked mark stays off too.
    const bool ready = open && !picked && packet->useNum < row->feeNum;
    btnPick->SetActive(ready);
    glow->SetActive(ready);
  }
  void OnRedPacketClicked() {
    // The owner goes along with the key to tell a club packet from a member's. The test of pick
    // times that ClubRPPickRoleSendLogItem makes is not made for club packets.
    if (info) Packets::Pick(Data<ClubGiftInfoBean>()->giftKey, Packets::Owner::Club);
  }

 private:
  Field<UIImageCtrl> imgRPTypeIcon{"imgRPTypeIcon"};
  Field<UILabel> lblRPName{"lblRPName"};
  Field<UILabel> lblRPOpenLevel{"lblRPOpenLevel"};
  Field<UILabel> lblRPAwardNum{"lblRPAwardNum"};
  Field<UILabel> lblRPNum{"lblRPNum"};
  Field<UILabel> lblRPGetMostName{"lblRPGetMostName"};
  Field<Node> objAlreadyPick{"objAlreadyPick"};
  Field<Node> objRPOpenTips{"objRPOpenTips"};
  Field<Node> btnPick{"btnPick"};
  Field<Node> glow{"readyGlow"};
};

// The packets of the club itself.
class ClubRedPacketClubPage : public ScreenPart {
 public:
  void OnEnable() override {
    Watch(EmDataType::CLUB_CLUB_REDPACKET_INFO, &ClubRedPacketClubPage::UpdateCRPServerData);
    // The items compare their level with the club's, which is not part of the packet list. This
    // watch redraws them when the club's public data changes.
    Watch(EmDataType::CLUB_PUBLIC_INFO, &ClubRedPacketClubPage::UpdateCRPServerData);
  }

 private:
  void UpdateCRPServerData() { packetGrid->SetInfoList(Packets::State().clubGiftInfoList, packetItem); }

  Field<UISuperGrid> packetGrid{"clubPacketGrid"};
  Field<ClubRedPacketClubCtrl> packetItem{"clubPacketItem"};
};

// A kind of packet that members send, with the thing that stands for it.
struct PacketKind {
  EItemType itemType;
  // Finds the sizes of this kind in the fee table, while itemType gives the picture and the
  // argument for the size screen.
  int32_t feeType;
  // Stays 0 in kKinds; InitItemBaseData fills it in on a copy.
  int32_t openLevel = 0;
};
// The pairs must match the mapping in ClubRedPacketSendChoosePanel::OnOpen, which turns the item
// type back into a fee type. A new kind needs an entry in both places.
constexpr PacketKind kKinds[] = {{EItemType::Silver, Packets::REDPACKET_ROLE_COIN},
                                 {EItemType::Diamond, Packets::REDPACKET_ROLE_DIAMOND},
                                 {EItemType::Energy, Packets::REDPACKET_ROLE_ITEM}};

// Such a kind, to send. Its sizes are a screen of their own.
class ClubRedPacketSendCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto kind = Data<PacketKind>();
    // The type alone stands for the kind, so the id is 0.
    const ItemAppearance thing = AppearanceOf(kind->itemType, 0);
    imgRPTypeIcon->SetImage(thing.iconID);
    lblRPName->SetText(TextOf("Text_Pair", thing.Name(), TextOf("Club_RedPackage")));
    lblRPOpenLevel->SetText(TextOf("Club_OpenLevel{0}", kind->openLevel));
    // The tip and the button exclude each other, as both follow from the same test.
    objRPOpenTips->SetActive(!IsOpen(kind->openLevel));
    btnChoose->SetActive(IsOpen(kind->openLevel));
  }
  void OnSendRedPackageClicked() {
    if (info) Open(panels::ClubRedPacketSendChoosePanel, static_cast<int32_t>(Data<PacketKind>()->itemType));
  }

 private:
  Field<UIImageCtrl> imgRPTypeIcon{"imgRPTypeIcon"};
  Field<UILabel> lblRPName{"lblRPName"};
  Field<UILabel> lblRPOpenLevel{"lblRPOpenLevel"};
  Field<Node> objRPOpenTips{"objRPOpenTips"};
  Field<Node> btnChoose{"btnChoose"};
};

// The kinds that the player can send, and how many more packets today.
class ClubRedPacketSendPage : public ScreenPart {
 public:
  void OnEnable() override {
    Watch(EmDataType::CLUB_REDPACKET_SEND_TIMES, &ClubRedPacketSendPage::UpdateSendRedPacketTimes);
    // Whether a kind is open depends on the club's level, so club data rebuilds the kinds. The
    // count of sent packets has its own watch and leaves the grid alone.
    Watch(EmDataType::CLUB_PUBLIC_INFO, &ClubRedPacketSendPage::InitItemBaseData);
  }
  void OnRankBtnClicked() { Packets::ShowRanking(Packets::Ranking::Senders); }

 private:
  void InitItemBaseData() {
    // kKinds is constant, so the levels are written into a fresh copy on each run.
    std::vector<PacketKind> kinds(std::begin(kKinds), std::end(kKinds));
    // A kind opens with the first of its sizes.
    for (PacketKind& kind : kinds) {
      // One row decides; no minimum is taken over the sizes, so the order of the table matters. A
      // fee type without rows keeps level 0 and counts as open.
      if (const auto size = FirstBy<&ClubFeeTemplateVO::feeType>(kind.feeType))
        kind.openLevel = size->openLevel;
    }
    kindGrid->SetInfoList(kinds, kindItem);
  }
  void UpdateSendRedPacketTimes() {
    const int32_t limit = StaticDataCenter::GetClubConstVO()->sendFeeLimit;
    // The state counts packets already sent, and the label gets what is left: a limit of 5 with 2
    // sent passes 3 and 5.
    part::ShowCount(lblSendTimes, limit - Packets::State().sendTimes, limit);
  }

  Field<UISuperGrid> kindGrid{"kindGrid"};
  Field<ClubRedPacketSendCtrl> kindItem{"kindItem"};
  Field<UILabel> lblSendTimes{"lblSendTimes"};
};

// A packet that a member has sent. A tap tells who has picked what.
class ClubRPPickRoleSendLogItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto packet = Data<RoleGiftInfoBean>();
    const auto row = ClubFeeTemplateVODataCenter::GetTemplateVO(packet->giftId, true);
    if (!row) return;
    const int32_t left = row->feeNum - packet->useNum;
    const bool picked = packet->isGet == Packets::REDPACKET_ALREADY_GET, expired = packet->giftState == 1;
    imgRPIcon->SetImage(ContentOf(*row).iconID);
    lblContent->SetText(Format("×{0:N0}", row->feeRewardNum));
    lblSendRoleName->SetText(packet->giftRoleName);
    part::ShowCount(lblSendNumber, left, row->feeNum);
    lblSendNumber->SetColor(left > 0 ? palette::kGain : palette::kLack);
    // Picked wins over expired: a packet that is both shows the picked mark alone. One that is
    // neither but has no shares left shows none of the three, and just the colour of its count
    // tells that it is empty.
    btnPick->SetActive(!picked && left > 0 && !expired);
    btnAlreadyPick->SetActive(picked);
    objOutOfDate->SetActive(!picked && expired);
  }
  void OnBtnPickClicked() {
    if (!info) return;
    // Tested before the request, so a player without picks left gets a message and nothing is
    // sent.
    if (!Packets::IsGetTimesEnough()) return Toast("Club_Pick_NoTimes");
    Packets::Pick(Data<RoleGiftInfoBean>()->giftKey, Packets::Owner::Member);
  }
  // The row itself is a second target beside the pick button. The packet's state is not tested, so
  // the shares can also be looked up when it is empty, expired or already picked.
  void OnClick() override {
    if (!info) return;
    SoundClick(node(), kTapSound);
    Packets::ShowShares(Data<RoleGiftInfoBean>()->giftKey, Packets::Owner::Member);
  }

 private:
  Field<UIImageCtrl> imgRPIcon{"imgRPIcon"};
  Field<UILabel> lblContent{"lblContent"};
  Field<UILabel> lblSendRoleName{"lblSendRoleName"};
  Field<UILabel> lblSendNumber{"lblSendNumber"};
  Field<Node> btnPick{"btnPick"};
  Field<Node> btnAlreadyPick{"btnAlreadyPick"};
  Field<Node> objOutOfDate{"objOutOfDate"};
};

// What the player has picked from somebody's packet.
class ClubRPPickMyLogItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto pick = Data<MyGiftInfoBean>();
    // The name goes into a text that may carry markup, so it is escaped first; otherwise brackets
    // in a name could change how the line is drawn.
    lblPickLog->SetText(TextOf("Club_Pick_ReapacketNumber{0}Own{1}{2}", EscapeMarkup(pick->giftRoleName),
                               pick->itemCount, AppearanceOf(pick->itemType, pick->itemId).Name()));
  }

 private:
  Field<UILabel> lblPickLog{"lblPickLog"};
};

// The packets of other members, and what the player has picked.
class ClubRedPacketPickPage : public ScreenPart {
 public:
  void OnEnable() override {
    // Times, own picks and members' packets each have a data type and a redraw of their own, so a
    // change in one does not refill the other grids.
    Watch(EmDataType::CLUB_REDPACKET_PICK_TIMES, &ClubRedPacketPickPage::UpdatePickRedPacketTimes);
    Watch(EmDataType::CLUB_MY_REDPACKET_INFO, &ClubRedPacketPickPage::SetMyGiftInfoGridUI);
    Watch(EmDataType::CLUB_ROLE_REDPACKET_INFO, &ClubRedPacketPickPage::SetClubGiftInfoGridUI);
  }
  void OnRankBtnClicked() { Packets::ShowRanking(Packets::Ranking::Pickers); }

 private:
  void UpdatePickRedPacketTimes() {
    const int32_t limit = StaticDataCenter::GetClubConstVO()->getFeeLimit;
    part::ShowCount(lblPickTimes, limit - Packets::State().getTimes, limit);
  }
  void SetMyGiftInfoGridUI() { myGiftInfoGrid->SetInfoList(Packets::State().myGiftInfoList, myGiftItem); }
  void SetClubGiftInfoGridUI() {
    clubGiftInfoGrid->SetInfoList(Packets::State().roleGiftInfoList, clubGiftItem);
  }

  Field<UILabel> lblPickTimes{"lblPickTimes"};
  Field<UISuperGrid> myGiftInfoGrid{"myGiftInfoGrid"};
  Field<ClubRPPickMyLogItem> myGiftItem{"myGiftItem"};
  Field<UISuperGrid> clubGiftInfoGrid{"clubGiftInfoGrid"};
  Field<ClubRPPickRoleSendLogItem> clubGiftItem{"clubGiftItem"};
};

// Red packets: presents from the club or a member. They hold a number of shares, which others pick until none
// is left.
class ClubRedPacketPanel : public PanelOf<panels::ClubRedPacket>, public ClubRedPacketScreen {
 public:
  void OnOpen() override {
    // Makes this panel reachable as ClubRedPacketScreen, so that code outside can call
    // PlayPickRPAnimation without knowing the panel class.
    Keep(ScreenSlot<ClubRedPacketScreen>::Fill(*this));
    // Opening starts on the first tab, whichever was shown last.
    tabCtrl->SelectTab(0);
    // Both dots are worked out together, so either list may change and the same handler serves.
    Watch({EmDataType::CLUB_ROLE_REDPACKET_INFO, EmDataType::CLUB_CLUB_REDPACKET_INFO},
          &ClubRedPacketPanel::UpdateCanPickRedPoint);
  }
  void PlayPickRPAnimation(const List<Shared<RewardData>>& rewards) override {
    // The popup takes a shared list, but the argument is a reference to the caller's. The list is
    // copied; the rewards in it stay shared.
    CommonRewardPanel::Show(MakeShared<List<Shared<RewardData>>>(rewards));
  }

 private:
  void UpdateCanPickRedPoint() {
    objCanPickCount->SetActive(Packets::IsRoleHaveCanGetRoleRedPacket());
    club_dot->SetActive(Packets::CanPickFromClub());
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<Node> objCanPickCount{"objCanPickCount"}, club_dot{"clubDot"};
};

// The template arguments after the class are its button handlers.
// ClubRPPickRoleSendLogItem::OnClick is missing below because it overrides a virtual method of the
// grid item.
const ComponentClass<ClubRedPacketClubCtrl, &ClubRedPacketClubCtrl::OnRedPacketClicked> kClubPacketClass;
const ComponentClass<ClubRedPacketClubPage> kClubPageClass;
const ComponentClass<ClubRedPacketSendCtrl, &ClubRedPacketSendCtrl::OnSendRedPackageClicked> kKindClass;
const ComponentClass<ClubRedPacketSendPage, &ClubRedPacketSendPage::OnRankBtnClicked> kSendPageClass;
const ComponentClass<ClubRPPickRoleSendLogItem, &ClubRPPickRoleSendLogItem::OnBtnPickClicked>
    kMemberPacketClass;
const ComponentClass<ClubRPPickMyLogItem> kPickLogClass;
const ComponentClass<ClubRedPacketPickPage, &ClubRedPacketPickPage::OnRankBtnClicked> kPickPageClass;
const PanelClass<ClubRedPacketPanel> kPacketPanel(panels::ClubRedPacket);
const PanelSample kPacketSample(panels::ClubRedPacket, {.player = "member"});

}  // namespace
}  // namespace game::club_gifts
