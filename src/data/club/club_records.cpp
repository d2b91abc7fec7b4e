/*
 * Keeps the club's log, donation count and gift bags as the server reports them, and sets the dots
 * for gift bags and club chat. Changes go into the state shared through ClubDataCenter::State()
 * before the matching type is published, while the contribution state is only passed on to
 * listeners. It also registers where the player's contribution and the club's experience are read
 * when their amounts are asked for as items.
 */
#include <algorithm>
#include <numeric>

#include "data/club/club_data_center.h"
#include "data/dots/dots.h"
#include "data/items/holding.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_CONTRIBUTION_STATE.h"
#include "data_types/CLUB_DONATION_MAINDATA.h"
#include "data_types/CLUB_LOG_INFO.h"
#include "data_types/CLUB_RESETGIFTBAG_INFO.h"
#include "data_types/CLUB_RESETGIFTBAG_RECORD.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "shell/toast.h"
#include "tables/rows/club.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// Keeps the order, which screens change. Of equally old entries the last go first.
void KeepNewest(std::vector<Shared<LogInfoBean>>& log, size_t count) {
  if (log.size() <= count) return;
  std::vector<size_t> places(log.size());
  std::iota(places.begin(), places.end(), 0);
  // Sorts positions instead of entries, so the log's own order survives. With times 5, 9, 5, 7 and
  // a count of 3, the positions come out as 1, 3, 0, 2; position 2 is dropped and 5, 9, 7 remain.
  std::ranges::stable_sort(places, std::greater(), [&](size_t place) { return log[place]->logTime; });
  // Marked with null first, because erasing at once would shift the positions still to come.
  for (size_t i = count; i < places.size(); ++i) log[places[i]] = nullptr;
  std::erase(log, nullptr);
}

// True for an unanswered request whose donations have reached the fragment's Donation, such as 10
// of 10. A missing row or a Donation of 0 never counts as full; otherwise such a request would be
// full from the start.
bool IsFullyDonated(const DonateRequestInfo& request) {
  constexpr int32_t kNotAnswered = 0;  // a request's status
  if (request.status != kNotAnswered) return false;
  const auto fragment = HeroFragmentTemplateVODataCenter::GetTemplateVO(request.chipId, true);
  return fragment && fragment->Donation > 0 && request.donate >= fragment->Donation;
}

// Prefers the club's record of the player, uses the one in the role's data until that has arrived,
// and gives 0 without either.
int64_t OwnContribution(int32_t) {
  const auto& in_club = ClubDataCenter::State().myInfo;
  const auto& member = in_club ? in_club : RoleDataCenter::Info().myInfo;
  return member ? member->curContribute : 0;
}
int64_t ClubExperience(int32_t) {
  const auto& club = ClubDataCenter::State().clubInfo;
  return club ? club->clubExp : 0;
}
const Registered<Holding> kClubHoldings{{EItemType::ClubContribute, kAsAny, OwnContribution},
                                        {EItemType::OwnFeats, kAsAny, OwnContribution},
                                        {EItemType::ClubExp, kAsAny, ClubExperience}};

}  // namespace

void ClubDataCenter::UpdateClubLogInfo(std::vector<Shared<LogInfoBean>> msg) {
  State().logInfo = std::move(msg);
  Publish(EmDataType::CLUB_LOG_INFO);
}

void ClubDataCenter::UpdateClubLogSingleInfo(const Shared<LogInfoBean>& msg) {
  if (const auto constants = StaticDataCenter::GetClubConstVO())
    KeepNewest(State().logInfo, std::max(constants->logNumMax, 1) - 1);
  State().logInfo.push_back(msg);
  Publish(EmDataType::CLUB_LOG_INFO);
}

void ClubDataCenter::ReceiveContributeState(const Shared<GC_Get_Contribute_State_Msg>& msg) {
  Publish(EmDataType::CLUB_CONTRIBUTION_STATE, {msg});
}

void ClubDataCenter::ReceiveDonationMainInfo(const Shared<GC_Show_DonateData_Msg>& msg) {
  State().todayDonationCount = msg->donateNum;
  Publish(EmDataType::CLUB_DONATION_MAINDATA, {msg});
  // Only the player's own request matters here; once it is full, the server is asked for the chip
  // data.
  const auto own = FirstWhere(ItemsOf(msg->requestList), [](const auto& request) {
    return request->requestUid == RoleDataCenter::Info().roleKey;
  });
  if (own && IsFullyDonated(*own)) ClubCGMessage::CG_Show_GetChipData();
}

void ClubDataCenter::ReceivedClubGiftBagInfoData(const Shared<GC_Show_ResetGiftInfo_Msg>& msg) {
  State().resetGiftBagInfoList = msg->clubGiftRewardList;
  Publish(EmDataType::CLUB_RESETGIFTBAG_INFO);
}

void ClubDataCenter::ReceivedClubGiftBagRecordData(const Shared<GC_Show_ResetGiftRecord_Msg>& msg) {
  // Sorted in a list of its own, newest first, so the message keeps its order.
  const auto record = MakeShared<GiftBags>(ItemsOf(msg->clubGiftRewardList));
  std::ranges::stable_sort(*record, std::greater(), [](const auto& bag) { return bag->receiveTime; });
  State().resetGiftBagRecordList = record;
  Publish(EmDataType::CLUB_RESETGIFTBAG_RECORD, {record});
}

void ClubDataCenter::RemoveClubGiftBagInfoDataById(const Shared<GC_Get_ResetGiftAward_Msg>& msg) {
  const Shared<GiftBags>& bags = State().resetGiftBagInfoList;
  if (bags) std::erase_if(*bags, [&](const auto& bag) { return bag->keyId == msg->removeKeyId; });
  Publish(EmDataType::CLUB_RESETGIFTBAG_INFO);
  // Comes after the removal, so the dot goes out with the last bag.
  ShowGiftBagDot();
}

void ClubDataCenter::ModifyClubAbbreviatedName(const Shared<GC_Modify_Club_Abbreviation_Msg>&) {
  Toast("clubAbbreviation5");
}

void ShowGiftBagDot() {
  SetDot(EmRedPointType::CLUB_RESET, !ItemsOf(ClubDataCenter::State().resetGiftBagInfoList).empty());
}

void LightClubChatDot() { SetDot(EmRedPointType::CLUBCHAT_RESET, 1); }

}  // namespace game
