#pragma once

#include "protocol/club_gift.h"

namespace game {

struct ClubFeeTemplateVO;

using RoleGifts = List<Shared<RoleGiftInfoBean>>;
using MyGifts = List<Shared<MyGiftInfoBean>>;
using ClubGifts = List<Shared<ClubGiftInfoBean>>;

struct ClubRedPacketState {
  int32_t sendTimes = 0, getTimes = 0;                           // today
  Shared<RoleGifts> roleGiftInfoList = MakeShared<RoleGifts>();  // the members', by SortCPRoleGift
  Shared<MyGifts> myGiftInfoList = MakeShared<MyGifts>();        // the player's last picks, oldest first
  Shared<ClubGifts> clubGiftInfoList = MakeShared<ClubGifts>();
  Ptr<const ClubFeeTemplateVO> confirmedPacket;  // the last one
};

// Gifts that the system or a member puts into the club, and that members pick in shares. Some names call them
// CP.
class ClubRedPacketDataCenter {
 public:
  enum Picked : int32_t { REDPACKET_NOT_GET, REDPACKET_ALREADY_GET };
  enum FeeType : int32_t {
    REDPACKET_SYSTEM_COIN = 1,
    REDPACKET_SYSTEM_DIAMOND,
    REDPACKET_SYSTEM_ITEM,
    REDPACKET_ROLE_COIN,
    REDPACKET_ROLE_DIAMOND,
    REDPACKET_ROLE_ITEM,
  };
  enum Operation : int32_t { UpdateDelete, UpdateAdd, UpdateModify };
  enum class Owner : int32_t { Club = 1, Member };
  enum class Ranking : int32_t { Senders = 1, Pickers };

  static ClubRedPacketState& State();
  static void RemoveAllData();

  static bool IsSendTimesEnough();
  static bool IsGetTimesEnough();
  static bool CanPickFromClub();
  static bool IsRoleHaveCanGetRoleRedPacket();  // from a member
  // Whether the first stands before the second.
  static bool SortCPRoleGift(const Shared<RoleGiftInfoBean>& beanA, const Shared<RoleGiftInfoBean>& beanB);

  static void Send(const ClubFeeTemplateVO& packet);
  static void Pick(int64_t giftKey, Owner owner);
  static void ShowShares(int64_t giftKey, Owner owner);  // in a list of who has picked what
  static void ShowRanking(Ranking ranking);

  static void UpdateCPSendTimes(int32_t msg);
  static void UpdateCPGetTimes(int32_t msg);
  static void SetCPRoleGiftInfoList(const RoleGifts& msg);
  static void UpdateCPRoleGiftInfoList(int32_t operType, const Shared<RoleGiftInfoBean>& msg);
  static void SetCPMyGiftInfoList(const MyGifts& msg);
  static void UpdateCPMyGiftInfoList(const Shared<MyGiftInfoBean>& msg);
  static void SetCPClubGiftInfoList(const ClubGifts& msg);
  static void UpdateCPClubGiftInfoList(int32_t operType, const Shared<ClubGiftInfoBean>& msg);
};

}  // namespace game
