/*
 * Lists the players who have applied to the club, for members to accept or refuse as their rights
 * allow. The page redraws from ClubDataCenter when the applications, the club or the player's own
 * club data change. Buttons only send messages, and the rows stay until the list itself changes.
 * The dialog adds no behaviour to the page.
 */
#include "data/club/club_rights.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "data/role/server_label.h"
#include "data_types/CLUB_APPLY_LIST.h"
#include "data_types/CLUB_PERSONAL_INFO.h"
#include "data_types/CLUB_PUBLIC_INFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "features/club/join_rule.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/ClubAuditPanel.h"
#include "panels/ClubSettingUpPanel.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/players/player_tag.h"

namespace game::club {
namespace {

// Takes a list so that one row and the button that refuses everybody can share it.
void Refuse(const List<int64_t>& players) {
  ClubCGMessage::CG_Reject_Apply(players, RoleDataCenter::Info().clubId);
}

// Somebody who wants to join, for those whose post lets them decide.
class ClubMemberCheckItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto applicant = Data<ApplyMemberInfoBean>();
    // The remainder is the server's number: if the limit were 1000, uid 5000012 would give 12.
    const auto server = static_cast<int32_t>(applicant->uid % kServerIdLimit);
    const std::string name = Join(applicant->roleName, " (", MUtils::ServerIdFormatString(server), ')');
    PlayerLook look = PlayerLook::Of(*applicant);
    // Set after Of, which fills the look from the applicant, so that the name shown includes the
    // server.
    look.name = name;
    player->Show(look);
    // Accepting and refusing are separate rights, so a row may show one button without the other.
    btnAgreen->SetActive(HasRight(&JobTemplateVO::agree));
    btnRefuse->SetActive(HasRight(&JobTemplateVO::refuse));
  }
  void OnAgreenApplyBtnClicked() {
    if (info) ClubCGMessage::CG_Accept_Apply(Data<ApplyMemberInfoBean>()->uid, RoleDataCenter::Info().clubId);
  }
  void OnRefuseApplyBtnClicked() {
    if (info) Refuse({Data<ApplyMemberInfoBean>()->uid});
  }

 private:
  Field<PlayerTag> player{"player"};
  Field<Node> btnAgreen{"btnAgreen"};
  Field<Node> btnRefuse{"btnRefuse"};
};

std::string JoinConditionText(const ClubLimitJoinBean& rule) {
  // Where nobody may enter, a level would mean nothing, so the text leaves it out.
  if (rule.limitCond == ClubDataCenter::FORBIDDEN_ANYONE_ENTER)
    return Join('(', TextOf("FORBIDDEN_ANYONE_ENTER"), ')');
  // Whatever else reaches this line reads as open to anyone. The level comes from JoinRule and not
  // straight from limitLv.
  const bool applies = rule.limitCond == ClubDataCenter::NEED_APPLY;
  return TextOf("Club_Join_Condition_Level{0}{1}", JoinRule::Of(rule.limitCond, rule.limitLv).limitLevel,
                TextOf(applies ? "NEED_APPLY" : "ALLOW_ANYONE_ENTER"));
}

// Who wants to join the club, and on what condition. The piece is `ClubAuditPage`.
class ClubAuditPanel : public ScreenPart {
 public:
  void OnEnable() override {
    Watch(EmDataType::CLUB_APPLY_LIST, &ClubAuditPanel::UpdateData);
    Watch(EmDataType::CLUB_PUBLIC_INFO, &ClubAuditPanel::UpdateClubInfo);
    // The player's own club data counts too, because UpdateData shows buttons by the rights of the
    // player's post.
    Watch(EmDataType::CLUB_PERSONAL_INFO, &ClubAuditPanel::UpdateData);
    AskWith(&ClubAuditPanel::Ask);
  }

  void OnBtnOneKeyRefuseClicked() {
    // The uids come from the state at the tap, so applicants scrolled out of view are refused as
    // well. An empty list sends nothing.
    List<int64_t> players;
    for (const auto& applicant : ClubDataCenter::State().applyClubMemberList)
      players.push_back(applicant->uid);
    if (!players.empty()) Refuse(players);
  }
  void OnBtnSetRuleClicked() { Open(panels::ClubSettingUpPanel); }

 private:
  void Ask() { ClubDataCenter::RequestApplyClubMemberInfo(true); }
  void UpdateData() {
    const auto& applicants = ClubDataCenter::State().applyClubMemberList;
    applyBtn->SetActive(!applicants.empty() && HasRight(&JobTemplateVO::refuse));
    ruleBtn->SetActive(HasRight(&JobTemplateVO::setup));
    auditGrid->SetInfoList(applicants, auditItem);
  }

  void UpdateClubInfo() {
    const auto& club = ClubDataCenter::State().clubInfo;
    // Without a club the labels keep their text.
    if (!club) return;
    limitLbl->SetText(JoinConditionText(*club->clubLimitJoinBean));
    const int32_t first_level = StaticDataCenter::GetConstVO()->allianceIncomeLevel;
    const std::string members = TextOf("crossPeople2", club->crossMemberNum, club->crossMemberMaxNum);
    // If the first level is 5, a club at level 4 is told that it takes level 5, and one at level 5
    // sees its count and maximum of members from other servers.
    crossServerPlayerNum->SetText(club->lv < first_level
                                      ? TextOf("crossPeople3", first_level)
                                      : TextOf("Text_Pair", TextOf("crossPeople1"), members));
  }

  Field<UISuperGrid> auditGrid{"auditGrid"};
  Field<ClubMemberCheckItemCtrl> auditItem{"auditItem"};
  Field<UILabel> limitLbl{"limitLbl"};
  Field<UILabel> crossServerPlayerNum{"crossServerPlayerNum"};
  Field<Node> applyBtn{"applyBtn"};
  Field<Node> ruleBtn{"ruleBtn"};
};

// That page as a dialog.
class ClubAuditDialog : public PanelOf<panels::ClubAuditPanel> {
  // Nothing to fill here, as the page starts its own watches and request in OnEnable.
  void OnOpen() override {}
};

const ComponentClass<ClubMemberCheckItemCtrl, &ClubMemberCheckItemCtrl::OnAgreenApplyBtnClicked,
                     &ClubMemberCheckItemCtrl::OnRefuseApplyBtnClicked>
    kApplicantsItemClass;
const ComponentClass<ClubAuditPanel, &ClubAuditPanel::OnBtnOneKeyRefuseClicked,
                     &ClubAuditPanel::OnBtnSetRuleClicked>
    kApplicantsPageClass;
const PanelClass<ClubAuditDialog> kApplicantsDialog(panels::ClubAuditPanel);
const PanelSample kApplicantsSample(panels::ClubAuditPanel, {.player = "leader"});

}  // namespace
}  // namespace game::club
