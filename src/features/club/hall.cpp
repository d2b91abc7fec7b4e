/*
 * Shows the club's hall, with its id, notice and members, and leads to help, the notice and the
 * grounds. Opening it sets up three watches and then sends the requests, and each kind of data
 * redraws only its own part when it arrives. All three parts read from ClubDataCenter's state, so
 * the order in which the answers come doesn't matter.
 */
#include "core/durations.h"
#include "data/club/club_data_center.h"
#include "data/help.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "data_types/CLUB_MEMBER_INFO.h"
#include "data_types/CLUB_NOTICE_INFO.h"
#include "data_types/CLUB_PUBLIC_INFO.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/game_flow.h"
#include "features/club/notice.h"
#include "features/club/public/member_cell.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_places.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubLobbyPanel.h"
#include "panels/ClubNoticePanel.h"
#include "panels/UIHelpPanel.h"
#include "shell/game_state.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "tables/rows/club.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_count.h"

namespace game::club {
namespace {

// The club's hall: what it is, who is in it, and the ways to all that members do.
class ClubHobbyUIPanel : public PanelOf<panels::ClubLobbyPanel> {
 public:
  // Without an id the server is asked for it; its answer leads here again, or to the clubs to join. Whoever
  // is new is told how a club works.
  void OnOpen(int64_t clubId, bool isNew) override {
    // The watches come before the early return for a missing id, and before the requests whose
    // answers they show.
    Watch(EmDataType::CLUB_PUBLIC_INFO, &ClubHobbyUIPanel::ShowClub);
    Watch(EmDataType::CLUB_NOTICE_INFO, &ClubHobbyUIPanel::ShowNotice);
    Watch(EmDataType::CLUB_MEMBER_INFO, &ClubHobbyUIPanel::ShowMembers);
    memberGrid->SetItemCallbackAction({this, &ClubHobbyUIPanel::ClubMemberClick});
    // There is no way to the grounds from the hall while the player already stands on them.
    grounds_->SetActive(!GameStateManager::Instance().IsIn(GameState::GS_CLUB));
    // Drops a help call that an earlier opening left waiting. It stands before both returns, so
    // that help meant for that opening can't pop up over this one.
    CancelCall(&ClubHobbyUIPanel::OnClubHelpClick);
    constexpr int32_t kLeadsToClub = 1;
    if (clubId < 1) return ClubCGMessage::CG_Get_Club_Id(kLeadsToClub);
    ClubCGMessage::CG_Enter_Club(clubId);
    AskWith(&ClubHobbyUIPanel::AskForMembers);
    if (!isNew) return;
    // The short wait lets the player see the hall first. If the club's data still isn't there by
    // then, the call ends without opening anything.
    CallLater(&ClubHobbyUIPanel::OnClubHelpClick, kLookAround);
    node().GetComponent<PanelHistory>()->args = {clubId};  // a way back doesn't tell it again
  }

  // Needs both the club and the row of its level, because the text names a number of days: the
  // level's impeachTime divided by kDay.
  void OnClubHelpClick() {
    const auto& club = ClubDataCenter::State().clubInfo;
    const auto level = club ? ClubTemplateVODataCenter::GetTemplateVO(club->lv, false) : nullptr;
    if (level) Open(panels::UIHelpPanel, TextOf("Club_ClubInfoHelp", level->impeachTime / kDay));
  }
  // Passes on the stored affiche itself, while the label in the hall shows what NoticeText makes
  // of it. Nothing opens until the notice has been loaded.
  void OnClickJiZhua() {  // on the notice board
    if (const auto& notice = ClubDataCenter::State().noticeInfo)
      Open(panels::ClubNoticePanel, notice->affiche);
  }
  void OnGroundsClick() { GameStateManager::Instance().Start(SceneStart::Club); }

 private:
  static constexpr float kLookAround = 0.8f;  // seconds

  void AskForMembers() { ClubDataCenter::RequestClubMemberLstInfo(false); }
  // Until the club is known, the labels keep what they had.
  void ShowClub() {
    const auto& club = ClubDataCenter::State().clubInfo;
    if (!club) return;
    abbreviation->SetText(club->clubAbbreviation);
    clubID->SetText(TextOf("General_ID", club->id));
    part::ShowCount(memberNum, club->memberNum, club->maxMemberNum);
  }

  void ShowNotice() {
    if (ClubDataCenter::State().noticeInfo) noticeText->SetText(NoticeText());
  }

  // The recruiting button is judged again with each new member list, so it follows a change of the
  // player's post along with the list.
  void ShowMembers() {
    memberGrid->SetInfoList(ClubDataCenter::State().myClubMemberList, memberItem);
    crossRecruitBtn->SetActive(ClubDataCenter::IsLeaderOrVice());
  }

  void ClubMemberClick(UISuperGridItemCtrl& cell) {
    // A member's own cell is found by uid, but the player's profile opens by role key. For others
    // the uid goes along with the club as the source of the data.
    const int64_t uid = cell.Data<ClubMemberInfoBean>()->uid;
    if (uid == MUtils::GetSelfUID()) return profiles::Open(RoleDataCenter::Info().roleKey);
    profiles::Open(uid, OtherPlayerInfoType::Club);
  }

  Field<UILabel> abbreviation{"abbreviation"};
  Field<UILabel> clubID{"clubID"};
  Field<UILabel> memberNum{"memberNum"};
  Field<UILabel> noticeText{"noticeText"};
  Field<UISuperGrid> memberGrid{"memberGrid"};
  Field<ClubMemberItemCtrl> memberItem{"clubMember"};
  Field<Node> crossRecruitBtn{"crossRecruitBtn"};
  Field<Node> grounds_{"grounds"};
};

// Help is listed as a button action as well as being called after the delay, so both ways share
// the same checks.
const PanelClass<ClubHobbyUIPanel, &ClubHobbyUIPanel::OnClubHelpClick, &ClubHobbyUIPanel::OnClickJiZhua,
                 &ClubHobbyUIPanel::OnGroundsClick>
    kHallPanel(panels::ClubLobbyPanel);
// Gives only the id, as a way back does, so the sample opens without the help for new members.
const PanelSample kHallSample(panels::ClubLobbyPanel, {.player = "member", .args = [] {
                                                         return Args{RoleDataCenter::Info().clubId};
                                                       }});

}  // namespace
}  // namespace game::club
