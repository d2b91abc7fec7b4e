/*
 * Decides whether the player's post allows a deed on another club member, and carries out these
 * deeds as well as the taking over of the leadership. Both coroutines run the same course: check
 * against the stores, ask the player, send the order, and give back whether its outcome was a
 * success. A refusal at any step ends the course with false before anything is sent.
 */
#include "data/club/club_rights.h"
#include "data/items/cost.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "engine/ui/markup.h"
#include "enums/items.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/static_data_center.h"

namespace game::club {
namespace {

// Indexed by the value of Deed, so the order has to follow that enum: HandOver is 2 and takes the
// third text.
constexpr std::string_view kQuestions[] = {"Club_Confirm_RenMing_SecondLeader",
                                           "Club_Confirm_Remove_SecondLeader",
                                           "Club_SetAsLeader_ConfirmNotice", "Club_Remove_Member_From_Club"};

// The vice leader messages take the club first, the other two the member first. Both ids are
// int64_t here, so mixing them up would still compile.
KXTask<Outcome<>> Order(Deed deed, int64_t uid) {
  const int64_t club = RoleDataCenter::Info().clubId;
  switch (deed) {
    case Deed::Appoint: return Send(ClubCGMessage::CG_Appoint_ViceLead, club, uid);
    case Deed::Dismiss: return Send(ClubCGMessage::CG_Cancle_ViceLead, club, uid);
    case Deed::HandOver: return Send(ClubCGMessage::CG_Abdicate_Club, uid, club);
    case Deed::Expel: return Send(ClubCGMessage::CG_Evict_Club, uid, club);
  }
  return Outcome<>{{RequestEnd::Dropped}};
}

// Either the level or the VIP level of a founder will do for a leader.
bool CheckCanLead(int32_t level, int32_t vip) {
  const auto constants = StaticDataCenter::GetClubConstVO();
  if (level >= constants->createLv || vip >= constants->createVip) return true;
  Toast("Club_SetAsLeaderLeader_LevelLess", constants->createVip, constants->createLv);
  return false;
}

}  // namespace

bool MayDo(Deed deed, const ClubMemberInfoBean& member) {
  const auto post = ClubDataCenter::State().myJobTempData;
  if (!post || member.uid == MUtils::GetSelfUID()) return false;
  constexpr int32_t kVice = ClubDataCenter::JOB_VICE_LEADER;
  switch (deed) {
    case Deed::Appoint: return post->appoint == 1 && member.title != kVice;
    case Deed::Dismiss: return post->demotion == 1 && member.title == kVice;
    case Deed::HandOver: return post->demise == 1;
    // Only a title with a greater number than the player's own post can be expelled: with jobID 2,
    // a member of title 3 can go, one of title 2 cannot.
    case Deed::Expel: return post->expel == 1 && member.title > post->jobID;
  }
  return false;
}

// The member is taken by value, so that the coroutine holds on to him while it waits for the
// player and the server.
KXTask<bool> Do(Deed deed, Shared<ClubMemberInfoBean> member) {
  if (!MayDo(deed, *member)) co_return false;
  if (deed == Deed::HandOver && !CheckCanLead(member->roleLv, member->vipLv)) co_return false;
  const auto asking = Ask(TextOf(kQuestions[static_cast<size_t>(deed)], EscapeMarkup(member->roleName)));
  const bool agreed = co_await asking;
  if (!agreed) co_return false;
  const auto ordering = Order(deed, member->uid);
  const auto done = co_await ordering;
  co_return bool(done);
}

KXTask<bool> ReplaceLeader() {
  const RoleInfoBean& role = RoleDataCenter::Info();
  if (!CheckCanLead(role.lv, role.vipLv)) co_return false;
  const Cost price(EItemType::Diamond, 0, ClubDataCenter::ReplaceNeedDiamondCount());
  const auto asking = Ask(TextOf("Club_sure_ReplaceLeader"), price);
  const bool agreed = co_await asking;
  if (!agreed || !price.Check()) co_return false;
  // The club id is read from the store again, since the player's data may have changed while the
  // question was open.
  const auto replacing = Send(ClubCGMessage::CG_Replace_Lead, RoleDataCenter::Info().clubId);
  const auto replaced = co_await replacing;
  co_return bool(replaced);
}

}  // namespace game::club
