/*
 * Three panels built on the club data: one renames the own club, one founds a new one, one lists
 * clubs to join. The first two propose a name and initials, trim what the player wrote, check it
 * with the shared rules of ClubName and ClubFlag, then check the price before sending. Each of
 * these two fills a ScreenSlot on opening, through which calls such as OnNameSucceed and
 * RefreshName reach it. The list panel redraws itself from the club state when its watched data
 * changes, and its searches_ flag picks which of two lists is shown.
 */
#include "data/club/club_screens.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_LIST.h"
#include "data_types/CLUB_PUBLIC_INFO.h"
#include "data_types/CLUB_SEARCH_LIST.h"
#include "engine/scene/field.h"
#include "engine/text.h"
#include "engine/ui/input_field.h"
#include "features/club/club_row.h"
#include "features/club/join_rule.h"
#include "features/club/naming.h"
#include "framework/panels/close_when_done.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubAddUIPanel.h"
#include "panels/ClubCreateUIPanel.h"
#include "panels/ClubNamePanel.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/texts/written_text.h"

namespace game::club {
namespace {

using Club = ClubDataCenter;

// Another name and other initials for the own club.
class ClubNamePanel : public PanelOf<panels::ClubNamePanel>, public ClubNameScreen {
 public:
  void OnOpen() override {
    Keep(ScreenSlot<ClubNameScreen>::Fill(*this));
    cost->Show(RenamingCost());
    const auto& club = Club::State().clubInfo;
    // Proposes the name without its server prefix. OnConfirmClick compares with the same part, so
    // an untouched input counts as unchanged.
    nameInput->Propose(club ? OwnNamePart(club->clubName) : "");
    flagInput->Propose(club ? club->clubFlag : "");
  }

  // Goes from the cheapest refusal to the dearest: no club or bad texts, then nothing changed,
  // then the price. On a merged server a club stored as "3.Foxes" is shown as "Foxes", and
  // confirming "Foxes" with the old initials ends in the toast before any price is checked.
  void OnConfirmClick() {
    const auto& club = Club::State().clubInfo;
    const std::string_view name = TrimBlanks(nameInput->Value()), flag = TrimBlanks(flagInput->Value());
    if (!club || !CheckTexts({ClubName(name), ClubFlag(flag)})) return;
    if (name == OwnNamePart(club->clubName) && flag == club->clubFlag) return Toast("ClubRename_SameWithCur");
    // The panel stays open after the request. OnNameSucceed closes it, so a refused name can be
    // corrected in place.
    if (RenamingCost().Check()) ClubCGMessage::CG_Modify_Club_Name(name, flag, club->id);
  }
  void OnNameSucceed() override { ClosePanel(); }

 private:
  Field<UIInput> nameInput{"nameInput"};
  Field<UIInput> flagInput{"flagInput"};
  Field<PriceCtrl> cost{"cost"};
};

// Founds a club under a name that the server proposes.
class ClubCreateUIPanel : public PanelOf<panels::ClubCreateUIPanel>, public ClubCreateScreen {
 public:
  void OnOpen(std::string clubName, std::string clubFlag) override {
    Keep(ScreenSlot<ClubCreateScreen>::Fill(*this));
    cost->Show(FoundingCost());
    joinRule->SetData(JoinRule::ForAll());
    RefreshName(clubName, clubFlag);
  }
  // Replaces just the two texts. The joining rule is set in OnOpen instead, so a fresh proposal
  // leaves the player's choice of rule as it is.
  void RefreshName(const std::string& clubName, const std::string& clubFlag) override {
    nameInput->Propose(clubName);
    flagInput->Propose(clubFlag);
  }

  void OnRandomNameClick() { ClubCGMessage::CG_ReFresh_Club_Name(); }
  void OnConfirmClick() {
    const std::string_view name = TrimBlanks(nameInput->Value()), flag = TrimBlanks(flagInput->Value());
    // The price is checked last, so bad texts are reported without a word about the cost.
    if (!CheckTexts({ClubName(name), ClubFlag(flag)}) || !FoundingCost().Check()) return;
    const JoinRule& rule = joinRule->Rule();
    constexpr int32_t kAnyVip = 0, kNoIcon = 0;
    constexpr std::string_view kNoAbbreviation = "";
    ClubCGMessage::CG_Create_Club(name, flag, rule.limitType, rule.limitLevel, kAnyVip, kNoAbbreviation,
                                  kNoIcon, true, CloseWhenDone(*this));
  }

 private:
  Field<UIInput> nameInput{"nameInput"};
  Field<UIInput> flagInput{"flagInput"};
  Field<ClubJoinSettingCtrl> joinRule{"joinRule"};
  Field<PriceCtrl> cost{"cost"};
};

// Clubs to look at and to join, or those that a search has found.
class ClubAddUIPanel : public PanelOf<panels::ClubAddUIPanel> {
 public:
  // With search results in hand the panel shows those and returns before asking for the general
  // list. Without them it starts on the general list and asks the server for it.
  void OnOpen(Shared<GC_Search_Club_Msg> found) override {
    searchInput->defaultText = TextOf("CommunityAdd_search_infomation");
    searchInput->SetValue("");
    clubGrid->SetItemCallbackAction({this, [](UISuperGridItemCtrl& cell) {
                                       ClubCGMessage::CG_Show_Club_Info(cell.Data<ClubInfoBean>()->id);
                                     }});
    Watch(EmDataType::CLUB_LIST, &ClubAddUIPanel::ShowClubs);
    Watch(EmDataType::CLUB_SEARCH_LIST, &ClubAddUIPanel::ShowClubs);
    Watch(EmDataType::CLUB_PUBLIC_INFO, &ClubAddUIPanel::FollowOwnClub);
    // Must be set before the results are handed over, because ShowClubs reads it when the changed
    // search list causes a redraw.
    searches_ = found != nullptr;
    if (found) return Club::ReceivedSearchClubInfoBean(*found->clubList);
    AskWith(&ClubAddUIPanel::Ask);
  }

  // Switches lists without asking the server. While there is text, the list holds the results of
  // the last search, until the search button brings others; emptying the input brings the general
  // list back.
  void OnSearchTextChanged() {
    searches_ = !searchInput->Value().empty();
    ShowClubs();
  }
  void OnBtnSearchClubClicked() {
    const std::string part = OneLine(searchInput->Value());
    if (part.empty()) return Toast("Id_General_InputCannotBeEmpty");
    ClubCGMessage::CG_Search_Club(part);
  }
  void OnBtnCreatClubClicked() {
    const auto constants = StaticDataCenter::GetClubConstVO();
    const RoleInfoBean& role = RoleDataCenter::Info();
    // Refuses only if both values are too low, so either one is enough. If createLv were 30 and
    // createVip 2, a player of level 10 with vipLv 2 would pass, and so would one of level 30 with
    // vipLv 0.
    if (role.lv < constants->createLv && role.vipLv < constants->createVip)
      return Toast("Club_Create_Club_Condition", constants->createVip, constants->createLv);
    // Asks for a name first and does not open the founding panel itself, since that panel takes
    // the proposed name and initials as its opening arguments.
    ClubCGMessage::CG_ReFresh_Club_Name();
  }

 private:
  void Ask() { ClubCGMessage::CG_Get_Club_List(); }
  void FollowOwnClub() { LeadToOwnClub(*this); }
  void ShowClubs() {
    clubGrid->SetInfoList(searches_ ? Club::State().searchClubInfoLst : Club::State().showClubInfoLst,
                          clubItem);
  }

  Field<UIInput> searchInput{"searchInput"};
  Field<UISuperGrid> clubGrid{"clubGrid"};
  Field<ClubAddItemCtrl> clubItem{"clubItem"};
  bool searches_ = false;
};

const PanelClass<ClubNamePanel, &ClubNamePanel::OnConfirmClick> kNamePanel(panels::ClubNamePanel);
const PanelSample kNameSample(panels::ClubNamePanel, {.player = "leader"});
const PanelClass<ClubCreateUIPanel, &ClubCreateUIPanel::OnRandomNameClick, &ClubCreateUIPanel::OnConfirmClick>
    kCreatePanel(panels::ClubCreateUIPanel);
const PanelSample kCreateSample(panels::ClubCreateUIPanel, {.args = [] { return Args{"Fox Den", "FD"}; }});
const PanelClass<ClubAddUIPanel, &ClubAddUIPanel::OnSearchTextChanged,
                 &ClubAddUIPanel::OnBtnSearchClubClicked, &ClubAddUIPanel::OnBtnCreatClubClicked>
    kAddPanel(panels::ClubAddUIPanel);
const PanelSample kAddSample(panels::ClubAddUIPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::club
