/*
 * Keeps the club's packets, the role packets, the player's last picks and his send and pick
 * counts, and draws the red packet dot from them. Server answers reach the handlers, which call
 * Set methods to replace a list or a count and Update methods to apply a single record; these
 * store the change and then publish it. Send, Pick, ShowShares and ShowRanking only send requests,
 * so lists and counts stay as they are until an answer comes.
 */
#include "data/club/club_red_packet_data_center.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/club/club_data_center.h"
#include "data/club/club_screens.h"
#include "data/club/own_club.h"
#include "data/dots/dots.h"
#include "data/items/reward_popup.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data_types/CLUB_CLUB_REDPACKET_INFO.h"
#include "data_types/CLUB_MY_REDPACKET_INFO.h"
#include "data_types/CLUB_REDPACKET_PICK_TIMES.h"
#include "data_types/CLUB_REDPACKET_SEND_TIMES.h"
#include "data_types/CLUB_ROLE_REDPACKET_INFO.h"
#include "enums/functions.h"
#include "panels/ClubRPPickRankListPanel.h"
#include "panels/ClubRPPickTotalRankPanel.h"
#include "panels/ClubRPSendTotalRankPanel.h"
#include "panels/ClubRedPacketSendChoosePanel.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/club.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using RedPackets = ClubRedPacketDataCenter;

// The three lists are used without a null check, so they have to exist from the start, empty if
// need be.
PerLogin<ClubRedPacketState> red_packets;

constexpr int32_t kPacketOpen = 0;

// An unknown kind of packet has no shares.
template <class Packet>
int64_t SharesLeft(const Packet& packet) {
  // Widened before subtracting, so the result cannot overflow. A feeNum of 10 with 4 used leaves
  // 6.
  const auto row = RowLoggedOnce<ClubFeeTemplateVO>(packet.giftId);
  return row ? int64_t{row->feeNum} - packet.useNum : 0;
}

// The dot needs the function to be open for the club and at least one packet, from either list,
// that the player can pick.
void CheckPacketDot() {
  SetDot("ClubRedPackets",
         ClubDataCenter::IsClubFunctionOpened(EmClubFunctionID::RedHongBao) &&
             (RedPackets::CanPickFromClub() || RedPackets::IsRoleHaveCanGetRoleRedPacket()));
}

// For the two lists the dot depends on; change the list before calling this. The player's own
// picks do not affect the dot and are published directly.
void PublishPackets(DataType changed) {
  Publish(changed);
  TouchDots(CheckPacketDot);
}

// Applies one change to a list, finding the packet by giftKey. An addition goes to the end without
// a search for the same key. A change or removal of an unknown key is ignored, as is an unknown
// operType.
template <class Packet>
void ApplyPacketNotice(List<Shared<Packet>>& packets, int32_t operType, const Shared<Packet>& packet) {
  if (operType == RedPackets::UpdateAdd) return packets.push_back(packet);
  const auto found =
      std::ranges::find(packets, packet->giftKey, [](const auto& each) { return each->giftKey; });
  if (found == packets.end()) return;
  if (operType == RedPackets::UpdateModify) *found = packet;
  if (operType == RedPackets::UpdateDelete) packets.erase(found);
}

// New picks stand at the back, so the oldest are dropped from the front: with a feeMsgNum of 20
// and 23 picks, the first 3 go. The size check keeps the start of the kept part inside the list,
// and the lower bound of 0 keeps a negative limit from reaching past its end.
void KeepLastPicks() {
  const auto constants = StaticDataCenter::GetClubConstVO();
  MyGifts& picks = *red_packets->myGiftInfoList;
  if (constants && std::ssize(picks) > constants->feeMsgNum)
    picks.erase(picks.begin(), picks.end() - std::max(constants->feeMsgNum, 0));
}

void GC_Load_Club_Gift_Info(const Shared<GC_Load_Club_Gift_Info_Msg>& msg) {
  // The counts go in before the lists, because the dot check that the lists set off reads
  // getTimes.
  RedPackets::UpdateCPSendTimes(msg->sendTimes);
  RedPackets::UpdateCPGetTimes(msg->getTimes);
  RedPackets::SetCPMyGiftInfoList(ItemsOf(msg->myGiftInfoList));
  RedPackets::SetCPClubGiftInfoList(ItemsOf(msg->clubGiftInfoList));
  RedPackets::SetCPRoleGiftInfoList(ItemsOf(msg->roleGiftInfoList));
}

// The three notices carry one record each, two of them under each other's name.
void GC_Update_GetClubGift(const Shared<GC_Update_GetClubGift_Msg>& msg) {
  RedPackets::UpdateCPRoleGiftInfoList(msg->operType, msg->roleGiftInfoList);
}
// This notice has no operation type: a pick can only be added.
void GC_Update_MyGetClubGift(const Shared<GC_Update_MyGetClubGift_Msg>& msg) {
  RedPackets::UpdateCPMyGiftInfoList(msg->clubGiftInfoList);
}
void GC_Update_ClubGiftInfo(const Shared<GC_Update_ClubGiftInfo_Msg>& msg) {
  RedPackets::UpdateCPClubGiftInfoList(msg->operType, msg->myGiftInfoList);
}

void GC_SendClubGift(const Shared<GC_SendClubGift_Msg>& msg) {
  Toast("ClubRedPackage_SendRP_Succeed");
  RedPackets::UpdateCPSendTimes(msg->sendTimes);
  // The reward shown is that of the packet remembered by Send; without one there is no popup.
  if (const auto sent = red_packets->confirmedPacket) {
    CommonRewardPanel::Clear();
    CommonRewardPanel::AddItem(sent->rewardType1, sent->rewardID1, sent->rewardNum1);
    CommonRewardPanel::ShowList();
  }
  CloseLocalPanel(panels::ClubRedPacketSendChoosePanel);
}

void GC_GetClubGift(const Shared<GC_GetClubGift_Msg>& msg) {
  RedPackets::UpdateCPGetTimes(msg->getTimes);
  // The shared reward list only carries the reward to the screen's animation here. It is cleared
  // first so that rewards of an earlier popup do not mix in.
  CommonRewardPanel::Clear();
  if (msg->reward) CommonRewardPanel::NewItem(msg->reward);
  ScreenSlot<ClubRedPacketScreen>::Call(&ClubRedPacketScreen::PlayPickRPAnimation,
                                        CommonRewardPanel::State().rewardList);
}

void GC_Show_RoleSendGiftRank(const Shared<GC_Show_RoleSendGiftRank_Msg>& msg) {
  using enum RedPackets::Ranking;
  // A rankType outside the enumeration matches neither case and opens nothing.
  const RedPackets::Ranking ranking{msg->rankType};
  if (ranking == Senders) Open(panels::ClubRPSendTotalRankPanel, msg);
  if (ranking == Pickers) Open(panels::ClubRPPickTotalRankPanel, msg);
}

void GC_Show_GiftRewardInfo(const Shared<GC_Show_GiftRewardInfo_Msg>& msg) {
  Open(panels::ClubRPPickRankListPanel, msg);
}

const AnswerHandlers kClubRedPacketHandlers{
    GC_Load_Club_Gift_Info, GC_Update_GetClubGift, GC_Update_MyGetClubGift,  GC_Update_ClubGiftInfo,
    GC_SendClubGift,        GC_GetClubGift,        GC_Show_RoleSendGiftRank, GC_Show_GiftRewardInfo};

}  // namespace

ClubRedPacketState& ClubRedPacketDataCenter::State() { return *red_packets; }

// Resets everything but confirmedPacket, so the answer to a packet sent before the reset can still
// show its reward.
void ClubRedPacketDataCenter::RemoveAllData() {
  *red_packets = {.confirmedPacket = red_packets->confirmedPacket};
  using namespace EmDataType;
  Unpublish({CLUB_REDPACKET_SEND_TIMES, CLUB_REDPACKET_PICK_TIMES, CLUB_ROLE_REDPACKET_INFO,
             CLUB_MY_REDPACKET_INFO, CLUB_CLUB_REDPACKET_INFO});
  TouchDots(CheckPacketDot);
}

// With a limit of 5, a count of 4 still allows a send and a count of 5 does not. Without the
// constants nothing is allowed.
bool ClubRedPacketDataCenter::IsSendTimesEnough() {
  const auto constants = StaticDataCenter::GetClubConstVO();
  return constants && red_packets->sendTimes < constants->sendFeeLimit;
}

bool ClubRedPacketDataCenter::IsGetTimesEnough() {
  const auto constants = StaticDataCenter::GetClubConstVO();
  return constants && red_packets->getTimes < constants->getFeeLimit;
}

// True if some packet is unlocked at the club's level, not yet picked and has shares left. Unlike
// role packets, these are not held against getTimes here.
bool ClubRedPacketDataCenter::CanPickFromClub() {
  return std::ranges::any_of(*red_packets->clubGiftInfoList, [](const auto& packet) {
    const auto row = RowLoggedOnce<ClubFeeTemplateVO>(packet->giftId);
    return row && ClubDataCenter::ClubLevel() >= row->openLevel && packet->isGet == REDPACKET_NOT_GET &&
           SharesLeft(*packet) > 0;
  });
}

// The pick limit comes first: once it is reached, no role packet counts, however many shares are
// left.
bool ClubRedPacketDataCenter::IsRoleHaveCanGetRoleRedPacket() {
  return IsGetTimesEnough() && std::ranges::any_of(*red_packets->roleGiftInfoList, [](const auto& packet) {
           return packet->giftState == kPacketOpen && packet->isGet == REDPACKET_NOT_GET &&
                  SharesLeft(*packet) > 0;
         });
}

bool ClubRedPacketDataCenter::SortCPRoleGift(const Shared<RoleGiftInfoBean>& beanA,
                                             const Shared<RoleGiftInfoBean>& beanB) {
  const auto order = [](const RoleGiftInfoBean& packet) {
    // Compared from left to right, with the shares negated so that more come first: (0, 0, -5),
    // (0, 0, -2), (0, 1, -9), (1, 0, -7) is in order.
    return std::tuple(packet.isGet, packet.giftState, -SharesLeft(packet));
  };
  return order(*beanA) < order(*beanB);
}

void ClubRedPacketDataCenter::Send(const ClubFeeTemplateVO& packet) {
  // Keeps only the address, so the row must live until GC_SendClubGift has used it. A second send
  // before the answer replaces it.
  red_packets->confirmedPacket = &packet;
  ClubGiftCGMessage::CG_SendClubGift(OwnShortClubId(), packet.feeID);
}

void ClubRedPacketDataCenter::Pick(int64_t giftKey, Owner owner) {
  ClubGiftCGMessage::CG_GetClubGift(OwnShortClubId(), giftKey, static_cast<int32_t>(owner));
}

void ClubRedPacketDataCenter::ShowShares(int64_t giftKey, Owner owner) {
  ClubGiftCGMessage::CG_Show_GiftRewardInfo(OwnShortClubId(), giftKey, static_cast<int32_t>(owner));
}

void ClubRedPacketDataCenter::ShowRanking(Ranking ranking) {
  ClubGiftCGMessage::CG_Show_RoleSendGiftRank(OwnShortClubId(), static_cast<int32_t>(ranking));
}

void ClubRedPacketDataCenter::UpdateCPSendTimes(int32_t msg) {
  // The server sends the new total, not a step to add.
  red_packets->sendTimes = msg;
  Publish(EmDataType::CLUB_REDPACKET_SEND_TIMES, {msg});
}

void ClubRedPacketDataCenter::UpdateCPGetTimes(int32_t msg) {
  red_packets->getTimes = msg;
  Publish(EmDataType::CLUB_REDPACKET_PICK_TIMES, {msg});
}

void ClubRedPacketDataCenter::SetCPRoleGiftInfoList(const RoleGifts& msg) {
  // A new list is made, so anyone still holding the old one does not see it change.
  red_packets->roleGiftInfoList = MakeShared<RoleGifts>(msg);
  std::ranges::stable_sort(*red_packets->roleGiftInfoList, SortCPRoleGift);
  PublishPackets(EmDataType::CLUB_ROLE_REDPACKET_INFO);
}

void ClubRedPacketDataCenter::UpdateCPRoleGiftInfoList(int32_t operType,
                                                       const Shared<RoleGiftInfoBean>& msg) {
  ApplyPacketNotice(*red_packets->roleGiftInfoList, operType, msg);
  // Sorted again after each notice, since a change can alter the state or the shares that decide a
  // packet's place.
  std::ranges::stable_sort(*red_packets->roleGiftInfoList, SortCPRoleGift);
  PublishPackets(EmDataType::CLUB_ROLE_REDPACKET_INFO);
}

void ClubRedPacketDataCenter::SetCPMyGiftInfoList(const MyGifts& msg) {
  red_packets->myGiftInfoList = MakeShared<MyGifts>(msg);
  KeepLastPicks();
  Publish(EmDataType::CLUB_MY_REDPACKET_INFO);
}

void ClubRedPacketDataCenter::UpdateCPMyGiftInfoList(const Shared<MyGiftInfoBean>& msg) {
  // Added at the back before the cut, so a full list loses its oldest pick and not the new one.
  red_packets->myGiftInfoList->push_back(msg);
  KeepLastPicks();
  Publish(EmDataType::CLUB_MY_REDPACKET_INFO);
}

// Not sorted, unlike the role packets: the club's packets keep the server's order, and later
// additions go to the end.
void ClubRedPacketDataCenter::SetCPClubGiftInfoList(const ClubGifts& msg) {
  red_packets->clubGiftInfoList = MakeShared<ClubGifts>(msg);
  PublishPackets(EmDataType::CLUB_CLUB_REDPACKET_INFO);
}

void ClubRedPacketDataCenter::UpdateCPClubGiftInfoList(int32_t operType,
                                                       const Shared<ClubGiftInfoBean>& msg) {
  ApplyPacketNotice(*red_packets->clubGiftInfoList, operType, msg);
  PublishPackets(EmDataType::CLUB_CLUB_REDPACKET_INFO);
}

}  // namespace game
