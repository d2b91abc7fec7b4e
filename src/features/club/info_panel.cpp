/*
 * Shows the player's own club on pages: its figures with the buttons of his post, its members, and
 * the number of applicants. The parts keep no copy of the data: they watch data types, and their
 * Show methods read the shared club state afresh and fill the labels. Both pages use the same
 * member list, the first one just for its length. Clicks on leaving and dissolving go to routines
 * that ask before they send something.
 */
#include "data/club/club_rights.h"
#include "data/club/member_card.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_APPLY_LIST.h"
#include "data_types/CLUB_MEMBER_INFO.h"
#include "data_types/CLUB_PERSONAL_INFO.h"
#include "data_types/CLUB_PUBLIC_INFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "features/club/leaving.h"
#include "features/club/naming.h"
#include "features/club/public/member_cell.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/ClubInfoPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_count.h"

namespace game::club {
namespace {

using Club = ClubDataCenter;

// The club's figures, the player's part in them, and what his post lets him do.
class UIClubInfoDetailPage : public ScreenPart {
 public:
  void OnEnable() override {
    Watch(EmDataType::CLUB_PUBLIC_INFO, &UIClubInfoDetailPage::ShowClub);
    Watch(EmDataType::CLUB_PERSONAL_INFO, &UIClubInfoDetailPage::ShowOwnPart);
    // The member list matters here too, since ShowOwnPart offers dissolving by its length; that is
    // also why this page asks for the members.
    Watch(EmDataType::CLUB_MEMBER_INFO, &UIClubInfoDetailPage::ShowOwnPart);
    AskWith(&UIClubInfoDetailPage::AskForMembers);
  }

  void OnReplaceClick() { StartRoutine(Replace()); }
  void OnNotYetClick() {
    // Without a known post the click does nothing.
    if (const auto post = Club::State().myJobTempData)
      Toast("Club_ReplaceLeader_TimeHourLess", post->replacetime);
  }
  void OnExitClick() {
    const auto& club = Club::State().clubInfo;
    // The name is escaped so that markup characters in it appear as text in the question.
    if (club) StartRoutine(QuitClub(TextOf("Club_Exit_Will_Last_OneDay", EscapeMarkup(club->clubName))));
  }
  void OnDissolveClick() { StartRoutine(DissolveClub(TextOf("Club_Jiesan_Will_Disappear"))); }

 private:
  static Routine Replace() {
    const auto replacing = ReplaceLeader();
    co_await replacing;
  }

  void AskForMembers() { Club::RequestClubMemberLstInfo(false); }
  void ShowClub() {
    const auto& club = Club::State().clubInfo;
    // Until the club's data is there, the labels stay as they are.
    if (!club) return;
    leaderName->SetText(club->leadName);
    clubID->SetText(Join(club->id));
    rank->SetText(Join(club->rank));
    part::ShowCount(memberNum, club->memberNum, club->maxMemberNum);
    // N0 groups the digits and drops decimals, so 1234567 reads like 1,234,567.
    clubContribute->SetText(Format("{0:N0}", club->clubContribute));
    ShowOwnPart();
  }

  void ShowOwnPart() {
    const ClubState& state = Club::State();
    const auto post = state.myJobTempData;
    // Without a post no right can be judged, so the buttons and the own contribution stay
    // untouched.
    if (!post) return;
    // Read once for both buttons below, so that replaceBtn and notYetBtn can't be shown together.
    const bool replaces = Club::CanReplaceLeader();
    jobName->SetText(TextOf(post->nameID));
    replaceBtn->SetActive(replaces);
    // A vice leader whose post has replace == 1 sees this button while CanReplaceLeader says no,
    // and replaceBtn in its place once it says yes.
    notYetBtn->SetActive(post->jobID == Club::JOB_VICE_LEADER && post->replace == 1 && !replaces);
    renameBtn->SetActive(post->updateName == 1);
    exitBtn->SetActive(post->exit == 1);
    // Exactly one member must be left. A list that is still empty has size 0 and hides the button
    // as well.
    dissolveBtn->SetActive(post->dissolution == 1 && state.myClubMemberList.size() == 1);
    settingsBtn->SetActive(post->setup == 1);
    // myInfo has its own check because the post can be known without it.
    if (state.myInfo) ownContribute->SetText(Format("{0:N0}", state.myInfo->totalContribute));
  }

  Field<UILabel> leaderName{"leaderName"};
  Field<UILabel> clubID{"clubID"};
  Field<UILabel> rank{"rank"};
  Field<UILabel> memberNum{"memberNum"};
  Field<UILabel> clubContribute{"clubContribute"};
  Field<UILabel> jobName{"jobName"};
  Field<UILabel> ownContribute{"ownContribute"};
  Field<Node> replaceBtn{"replaceBtn"};
  Field<Node> notYetBtn{"notYetBtn"};
  Field<Node> renameBtn{"renameBtn"};
  Field<Node> exitBtn{"exitBtn"};
  Field<Node> dissolveBtn{"dissolveBtn"};
  Field<Node> settingsBtn{"settingsBtn"};
};

// The members of the player's club.
class UIClubInfoMemberPage : public ScreenPart {
 public:
  void OnEnable() override {
    Watch(EmDataType::CLUB_MEMBER_INFO, &UIClubInfoMemberPage::ShowMembers);
    // The clicked cell hands over its own member, so the page needs no index into a list that may
    // have been replaced since.
    memberGrid->SetItemCallbackAction(
        {this, [](UISuperGridItemCtrl& cell) { ShowClubMember(cell.Data<ClubMemberInfoBean>()); }});
    AskWith(&UIClubInfoMemberPage::AskForMembers);
  }

 private:
  void AskForMembers() { Club::RequestClubMemberLstInfo(false); }
  void ShowMembers() { memberGrid->SetInfoList(Club::State().myClubMemberList, memberItem); }

  Field<UISuperGrid> memberGrid{"memberGrid"};
  Field<ClubMemberItemCtrl> memberItem{"clubMember"};
};

// The own club, on pages.
class UIClubInfoPanel : public PanelOf<panels::ClubInfoPanel> {
 public:
  void OnOpen(int32_t page) override {
    Watch(EmDataType::CLUB_PERSONAL_INFO, &UIClubInfoPanel::ShowTabs);
    Watch(EmDataType::CLUB_APPLY_LIST, &UIClubInfoPanel::ShowApplicants);
    AskWith(&UIClubInfoPanel::AskForApplicants);
    tabs->SelectTab(page);
  }

 private:
  void AskForApplicants() { Club::RequestApplyClubMemberInfo(false); }
  // The tab depends on the agree right of the player's post, so it is looked at again whenever his
  // personal data changes.
  void ShowTabs() { applicantsTab->SetActive(HasRight(&JobTemplateVO::agree)); }
  void ShowApplicants() {
    const size_t count = Club::State().applyClubMemberList.size();
    // With no applicants the mark is hidden, although the label is still set to 0.
    applicantsMark->SetActive(count > 0);
    applicants->SetText(Join(count));
  }

  Field<UITabCtrl> tabs{"tabs"};
  Field<Node> applicantsTab{"applicantsTab"};
  Field<Node> applicantsMark{"applicantsMark"};
  Field<UILabel> applicants{"applicants"};
};

using DetailPage = UIClubInfoDetailPage;
const ComponentClass<DetailPage, &DetailPage::OnReplaceClick, &DetailPage::OnNotYetClick,
                     &DetailPage::OnExitClick, &DetailPage::OnDissolveClick>
    kDetailClass;
const ComponentClass<UIClubInfoMemberPage> kMemberPageClass;
const PanelClass<UIClubInfoPanel> kInfoPanel(panels::ClubInfoPanel);
const PanelSample kInfoSample(panels::ClubInfoPanel, {.player = "leader"});

}  // namespace
}  // namespace game::club
