/*
 * Turns the server's club answers into changes of the club data, toasts, panels and scene changes.
 * On the way in, a join, a creation or an answered id check opens the lobby, and OpenOverHall can
 * leave a panel waiting to appear above it. On the way out, a quit or a dissolution drops the data
 * at once, while a role update that has lost its club starts a timer, whose ForgetClub deals with
 * a player who was put out. These ways meet in DropClubData, which clears the club's data centers
 * together.
 */
#include "data/club/club_handlers.h"

#include <algorithm>

#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "data/chat/chat_data_center.h"
#include "data/club/club_battle_data_center.h"
#include "data/club/club_boss_data_center.h"
#include "data/club/club_data_center.h"
#include "data/club/club_red_packet_data_center.h"
#include "data/club/club_screens.h"
#include "data/club/club_shake_dice_data_center.h"
#include "data/items/after_rewards.h"
#include "data/items/reward_popup.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/role_follower.h"
#include "data_types/CLUB_CHANGEICON_INFO.h"
#include "data_types/CrossAllianceRefreshClubInfo.h"
#include "data_types/CrossAllianceRefreshIsHaveClub.h"
#include "enums/game_flow.h"
#include "framework/panels/open_in.h"
#include "framework/ui_context.h"
#include "panels/ClubCreateUIPanel.h"
#include "panels/ClubDetailInfoPanel.h"
#include "panels/ClubDonationReceivedDebrisPanel.h"
#include "panels/ClubDonationThanksPanel.h"
#include "panels/ClubInfoPanel.h"
#include "panels/ClubJoinPanel.h"
#include "panels/ClubLobbyPanel.h"
#include "panels/ClubRoleOwnHeroPanel.h"
#include "panels/TalkPanel.h"
#include "panels/UILogPanel.h"
#include "protocol/answers.h"
#include "shell/game_state.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/heroes.h"

namespace game {
namespace {

using OwnClub = ClubDataCenter;

// States in the answer to joining; another state is logged and changes nothing.
constexpr int16_t kJoined = 1, kApplied = 2;
constexpr int32_t kQuietCheck = 0;  // of the club's id; any other type leads to the club

void ForgetClubChat() {
  ChatDataCenter::State().clubChatList.clear();
  ChatDataCenter::ReadClubMessages();
}

// For a player who has just joined or founded a club. The panels he may have come from are closed
// and the chat of a former club is emptied before the lobby opens.
void EnterNewClub(int64_t clubId) {
  OwnClub::State().isHaveClub = clubId != 0;
  CloseLocalPanel(panels::TalkPanel);
  CloseLocalPanel(panels::ClubJoinPanel);
  CloseLocalPanel(panels::ClubInfoPanel);
  ForgetClubChat();
  Open(panels::ClubLobbyPanel, clubId, true);
}

void DropClubData() {
  OwnClub::RemoveAllData();
  ClubRedPacketDataCenter::RemoveAllData();
  ClubBattleDataCenter::RemoveAllData();
  ClubBossDataCenter::RemoveAllData();
  ClubShakeDiceDataCenter::RemoveAllData();
  // Follows the removal of the data, since the dot depends on the gift bags that wait.
  ShowGiftBagDot();
  ForgetClubChat();
}

bool IsOnClubGrounds() {
  const GameStateManager& game = GameStateManager::Instance();
  return game.IsIn(GameState::GS_CLUB) || game.IsIn(GameState::GS_CLUB_BATTLE) ||
         game.IsIn(GameState::GS_CLUB_ARMY_BOSS);
}
// Panels with an id under "Club/" count as well, since they can be open outside the club's own
// scenes.
bool IsClubInSight() {
  return IsOnClubGrounds() ||
         std::ranges::any_of(UIPanelManagerLocal::Instance().Stack().Entries(),
                             [](const auto& panel) { return panel.id.starts_with("Club/"); });
}

// Set when the notice of the expulsion is shown, cleared when the player confirms it.
PerLogin<bool> tells_expulsion;

// Whoever has left by himself has no data any more. A fight is fought to its end with what there is.
constexpr int64_t kUntilAnswered = 1000, kUntilFought = 5000;
void ForgetClub() {
  const GameStateManager& game = GameStateManager::Instance();
  // Tries again later under the same timer name, because dropping the data now would take them
  // from a running fight or a scene that is still loading.
  if (game.IsInBattle() || game.IsLoading()) return StartLoginTimer("LeftClub", kUntilFought, ForgetClub);
  // Without `clubInfo` the leaving has been dealt with already. With a `clubId` above 0 the player
  // belongs to a club again, whose data must stay.
  if (!OwnClub::State().clubInfo || RoleDataCenter::Info().clubId > 0) return;
  // While club screens are in sight the data stay until the player confirms the notice. Otherwise
  // a toast is enough and they go at once.
  if (IsClubInSight()) return TellExpulsion();
  Toast("Club_You_Exited_Club");
  DropClubData();
}

void FollowMembership(const RoleInfoBean& before) {
  const RoleInfoBean& now = RoleDataCenter::Info();
  // The step from a club to none starts the timer: a change of `clubId` from 7 to 0 does, one from
  // 7 to 9 or from 0 to 7 doesn't.
  if (before.clubId > 0 && now.clubId < 1) StartLoginTimer("LeftClub", kUntilAnswered, ForgetClub);
  // The list of members, which is kept for a while, has the player, too.
  if (before.lv != now.lv || before.vipLv != now.vipLv) OwnClub::State().myClubMemberLstRequestTime = {};
}
const Registered<RoleFollower> kClubFollowsRole{{.updated = FollowMembership}};

// Asks for the members at once, as an answer reused for PAGE_REFRESH_SECOND would still show the
// former posts.
void MemberChanged() {
  OwnClub::RequestClubMemberLstInfo(true);
  CloseLocalPanel(panels::ClubRoleOwnHeroPanel);
}

void MemberChanged(std::string_view toast) {
  Toast(toast);
  MemberChanged();
}

void GC_Enter_Club(const Shared<GC_Enter_Club_Msg>&) { CloseLocalPanel(panels::ClubJoinPanel); }

void GC_Load_Club_Log_Info(const Shared<GC_Load_Club_Log_Info_Msg>& msg) {
  OwnClub::UpdateClubLogInfo(ItemsOf(msg->logInfoList));
}

void GC_Update_Club_Info(const Shared<GC_Update_Club_Info_Msg>& msg) {
  OwnClub::UpdateClubPublicInfo(msg->clubInfo);
}

void GC_Update_Club_Notice_Info(const Shared<GC_Update_Club_Notice_Info_Msg>& msg) {
  OwnClub::UpdateClubNoticeInfo(msg->noticeInfo);
}

void GC_Update_My_Club_Info(const Shared<GC_Update_My_Club_Info_Msg>& msg) {
  OwnClub::UpdateClubPersonalInfo(msg->myInfo);
}

void GC_Update_Club_Log_Info(const Shared<GC_Update_Club_Log_Info_Msg>& msg) {
  OwnClub::UpdateClubLogSingleInfo(msg->logInfo);
}

void GC_Club_List_Info(const Shared<GC_Club_List_Info_Msg>& msg) {
  // The server ids go first, because the clubs of the player's own servers are listed before
  // others.
  OwnClub::ReceivedCrossServerIds(ItemsOf(msg->serverIds), ItemsOf(msg->clubServerPartList));
  OwnClub::ReceivedClubInfoBean(ItemsOf(msg->clubList));
}

void GC_Show_Club_Info(const Shared<GC_Show_Club_Info_Msg>& msg) { Open(panels::ClubDetailInfoPanel, msg); }

void GC_Join_Club(const Shared<GC_Join_Club_Msg>& msg) {
  KXDebug::LogClub(Join("加入或申请加入门派返回 clubId = ", msg->clubId, " state = ", msg->state));
  if (msg->state == kJoined) {
    EnterNewClub(msg->clubId);
  } else if (msg->state == kApplied) {
    OwnClub::MarkClubApplied(msg->clubId);
    Toast("Club_HasApplied");  // a link in the chat shows nothing of it
  }
}

void GC_ReFresh_Club_Name(const Shared<GC_ReFresh_Club_Name_Msg>& msg) {
  // An open creation screen gets the name and flag in place; the panel is opened with them when
  // there is none.
  if (const auto screen = ScreenSlot<ClubCreateScreen>::Get()) {
    screen->RefreshName(msg->clubName, msg->clubFlag);
  } else {
    Open(panels::ClubCreateUIPanel, msg->clubName, msg->clubFlag);
  }
}

void GC_Create_Club(const Shared<GC_Create_Club_Msg>& msg) { EnterNewClub(msg->clubId); }

void GC_Search_Club(const Shared<GC_Search_Club_Msg>& msg) {
  OwnClub::ReceivedSearchClubInfoBean(ItemsOf(msg->clubList));
}

void GC_Get_Club_Member_Info(const Shared<GC_Get_Club_Member_Info_Msg>& msg) {
  OwnClub::SetClubMemberList(ItemsOf(msg->clubMemberList));
  Publish(EmDataType::CrossAllianceRefreshClubInfo, {"TRUE"});
}

void GC_Get_Apply_Info(const Shared<GC_Get_Apply_Info_Msg>& msg) {
  OwnClub::SetApplyClubMemberList(ItemsOf(msg->applyMemberList));
}

void GC_Modify_Club_Name(const Shared<GC_Modify_Club_Name_Msg>&) {
  Toast("ClubRename_Success");
  ScreenSlot<ClubNameScreen>::Call(&ClubNameScreen::OnNameSucceed);
}

void GC_Modify_Club_Notice(const Shared<GC_Modify_Club_Notice_Msg>&) { Toast("ClubRename_Success"); }

void GC_Evict_Club(const Shared<GC_Evict_Club_Msg>&) { MemberChanged(); }
void GC_Abdicate_Club(const Shared<GC_Abdicate_Club_Msg>&) { MemberChanged("ClubAbdicate_Success"); }
void GC_Appoint_ViceLead(const Shared<GC_Appoint_ViceLead_Msg>&) {
  MemberChanged("Club_Set_SecondLeader_ok");
}
void GC_Cancle_ViceLead(const Shared<GC_Cancle_ViceLead_Msg>&) {
  MemberChanged("Club_Remove_SecondLeader_ok");
}

void GC_Replace_Lead(const Shared<GC_Replace_Lead_Msg>&) {
  Toast("club_accuse  value2");
  OwnClub::RequestClubMemberLstInfo(true);
}

// The members are fetched again just when the applicant has come in; a nonzero state tells that he
// is in another club. The applications are fetched either way, so that the answered one doesn't
// linger on the list.
void GC_Accept_Apply(const Shared<GC_Accept_Apply_Msg>& msg) {
  if (msg->applyState != 0) {
    Toast("Club_Apply_Role_InOtherClub");
  } else {
    OwnClub::RequestClubMemberLstInfo(true);
  }
  OwnClub::RequestApplyClubMemberInfo(true);
}

void GC_Reject_Apply(const Shared<GC_Reject_Apply_Msg>&) { OwnClub::RequestApplyClubMemberInfo(true); }

// Where the player wanted to go lies over the hall, which may take longer to load.
KXTask<> EnterHall(int64_t club) {
  const auto opening = OpenIn(UIPanelManagerLocal::Instance(), panels::ClubLobbyPanel, club);
  co_await opening;
  GameStateManager::Instance().OpenChangeScenePanel();
}

// One answer serves two questions. A quiet check stores whether there is a club and publishes
// that, without touching a panel. Any other type is on the way to the club: id 0 leads to the join
// panel, another id to the hall and to whatever waits to lie over it.
void GC_Get_Club_Id(const Shared<GC_Get_Club_Id_Msg>& msg) {
  if (msg->type == kQuietCheck) {
    OwnClub::State().isHaveClub = msg->clubId != 0;
    Publish(EmDataType::CrossAllianceRefreshIsHaveClub, {"TRUE"});
  } else if (msg->clubId == 0) {
    // Otherwise the panel set by OpenOverHall would still wait and could appear at a later visit
    // to the hall.
    GameStateManager::Instance().CancelChangeScenePanel();
    CloseLocalPanel(panels::ClubLobbyPanel);
    Open(panels::ClubJoinPanel);
  } else {
    CloseLocalPanel(panels::ClubJoinPanel);
    EnterHall(msg->clubId);
  }
}

void GC_Dissolve_Club(const Shared<GC_Dissolve_Club_Msg>&) {
  Toast("Club_Dissolve_ok");
  // The city is started without asking for the present scene, unlike in GC_Quit_Club.
  DropClubData();
  GameStateManager::Instance().Start(SceneStart::City);
}

// Fills the message of the detail panel from the preview, so that both answers share one panel.
// Fields not set here keep their defaults.
void GC_Preview_Club_Info(const Shared<GC_Preview_Club_Info_Msg>& msg) {
  const MyClubInfoBean& club = *msg->clubInfo;
  const auto card = MakeShared<GC_Show_Club_Info_Msg>();
  card->id = club.id;
  card->rank = club.rank;
  card->clubName = club.clubName;
  card->leadName = club.leadName;
  card->memberNum = club.memberNum;
  card->maxMemberNum = club.maxMemberNum;
  card->notice = msg->noticeInfo->affiche;
  GC_Show_Club_Info(card);
}

void GC_Modify_Club_Icon(const Shared<GC_Modify_Club_Icon_Msg>& msg) {
  OwnClub::UpdateClubIconInfo(msg->clubIcon);
  Publish(EmDataType::CLUB_CHANGEICON_INFO);
}

void ShowThanks() {
  // Takes the board out of the state, so that it is shown once. If two answers come before the
  // rewards are done, the second board replaces the first; one call shows it and a further one
  // finds null.
  if (const auto board = std::exchange(OwnClub::State().thanks, nullptr))
    Open(panels::ClubDonationThanksPanel, board->uidList, board->nameList);
}

void GC_Show_DonateData(const Shared<GC_Show_DonateData_Msg>& msg) {
  OwnClub::ReceiveDonationMainInfo(msg);
  // With nobody to thank, a board that still waits is left alone.
  if (ItemsOf(msg->uidList).empty()) return;
  OwnClub::State().thanks = msg;
  AfterRewards(ShowThanks);
}

void GC_Answer_Donate(const Shared<GC_Answer_Donate_Msg>& msg) {
  if (msg->chipId == 0) return;
  const auto fragment = HeroFragmentTemplateVODataCenter::GetTemplateVO(msg->chipId, true);
  if (!fragment) return;
  // Cleared first, or items of an earlier reward could be listed again.
  CommonRewardPanel::Clear();
  CommonRewardPanel::AddItem(fragment->ItemType, fragment->itmeID, fragment->number);
  CommonRewardPanel::ShowList();
}

void GC_Show_GetChipData(const Shared<GC_Show_GetChipData_Msg>& msg) {
  if (!ItemsOf(msg->nameList).empty()) Open(panels::ClubDonationReceivedDebrisPanel, msg);
}

const AnswerHandlers kClubHandlers{GC_Enter_Club,
                                   OwnClub::SetClubPublicInfo,
                                   GC_Load_Club_Log_Info,
                                   GC_Update_Club_Info,
                                   GC_Update_Club_Notice_Info,
                                   GC_Update_My_Club_Info,
                                   GC_Update_Club_Log_Info,
                                   GC_Club_List_Info,
                                   GC_Show_Club_Info,
                                   GC_Join_Club,
                                   GC_ReFresh_Club_Name,
                                   GC_Create_Club,
                                   GC_Search_Club,
                                   GC_Get_Club_Member_Info,
                                   GC_Get_Apply_Info,
                                   GC_Modify_Club_Name,
                                   GC_Modify_Club_Notice,
                                   ClubGCHandler::GC_Quit_Club,
                                   GC_Evict_Club,
                                   GC_Abdicate_Club,
                                   GC_Appoint_ViceLead,
                                   GC_Cancle_ViceLead,
                                   GC_Replace_Lead,
                                   GC_Accept_Apply,
                                   GC_Reject_Apply,
                                   GC_Get_Club_Id,
                                   GC_Dissolve_Club,
                                   OwnClub::ModifyClubAbbreviatedName,
                                   GC_Preview_Club_Info,
                                   GC_Modify_Club_Icon,
                                   OwnClub::ReceiveContributeState,
                                   GC_Show_DonateData,
                                   GC_Answer_Donate,
                                   GC_Show_GetChipData,
                                   OwnClub::ReceivedClubGiftBagInfoData,
                                   OwnClub::ReceivedClubGiftBagRecordData,
                                   OwnClub::RemoveClubGiftBagInfoDataById};

}  // namespace

// Shows the notice unless it is up already. The flag alone doesn't decide: had the notice gone
// away without being confirmed, the flag would still be set, so a call is skipped just when the
// log panel is open, too.
void TellExpulsion() {
  if (std::exchange(*tells_expulsion, true) &&
      UIPanelManagerGlobal::Instance().IsPanelOpen(panels::UILogPanel))
    return;
  MUtils::ShowNoticeWithoutCancel(TextOf("Club_You_Exited_Club"), [] {
    *tells_expulsion = false;
    // By the time of the confirmation the data may be gone and the player may have left the club's
    // scenes; then there is nothing to quit. GC_Quit_Club doesn't read its message, so null will
    // do.
    if (OwnClub::State().clubInfo || IsOnClubGrounds()) ClubGCHandler::GC_Quit_Club(nullptr);
  });
}

// Leads to the club's hall with a panel on top. The panel is noted before the request, whose type
// differs from kQuietCheck, so GC_Get_Club_Id opens the hall and EnterHall then the panel.
void OpenOverHall(std::string_view panel, Args args) {
  GameStateManager::Instance().SetChangeScenePanel(panel, std::move(args));
  constexpr int32_t kLeadsToClub = 1;
  ClubCGMessage::CG_Get_Club_Id(kLeadsToClub, true, [](const RequestEnd& end) {
    // A request that fails brings no answer that would use or cancel the waiting panel.
    if (end != RequestEnd::Done) GameStateManager::Instance().CancelChangeScenePanel();
  });
}

void ClubGCHandler::GC_Quit_Club(const Shared<GC_Quit_Club_Msg>&) {
  DropClubData();
  // Elsewhere nothing would be left without the screens, such as when a club's fight can't be reported.
  if (!GameStateManager::Instance().IsIn(GameState::GS_CITY))
    return GameStateManager::Instance().Start(SceneStart::City);
  // In the city there is no scene to change, so the panels over the main one are cleared instead,
  // as they may show the dropped club.
  UIPanelManagerLocal::Instance().ClearPanelWithoutMainCity();
}

}  // namespace game
