/*
 * Lets a player without a club look through clubs, search for one, apply, or found his own.
 * Requests go out from the click methods, and the answers come back through watched data types
 * that refill the two grids. Both grids use ClubAddItemCtrl rows, whose button and click share one
 * test, Refusal. Once the data of an own club arrives, LeadToOwnClub closes the panel and goes on
 * to the lobby. The founding form is checked step by step, and the first failure ends the attempt.
 */
#include "data/help.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "data/role/server_label.h"
#include "data_types/CLUB_LIST.h"
#include "data_types/CLUB_PUBLIC_INFO.h"
#include "data_types/CLUB_SEARCH_LIST.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/text.h"
#include "engine/ui/input_field.h"
#include "engine/ui/markup.h"
#include "features/club/club_row.h"
#include "features/club/join_rule.h"
#include "features/club/naming.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubJoinPanel.h"
#include "panels/ClubLobbyPanel.h"
#include "panels/UIHelpPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_count.h"
#include "widgets/texts/written_text.h"

namespace game::club {
namespace {

// For a player without a club: those that he may join, a form to found one, and a search.
class ClubJoinPanel : public PanelOf<panels::ClubJoinPanel> {
 public:
  void OnOpen() override {
    // Empties both lists before the watches are set, so that clubs from an earlier opening don't
    // show up while the new answer is under way.
    OnClose();
    // ShowFound hides the results as long as this is false.
    searched_ = false;
    tabs->SelectTab(0);
    createCost->Show(FoundingCost());
    joinRule->SetData(JoinRule::ForAll());
    Prepare(*nameInput, "ClubJoinSetting_createNameDef");
    Prepare(*noticeInput, "ClubJoinSetting_createContentDef");
    Prepare(*abbreviationInput, "clubAbbreviation3");
    Prepare(*searchInput, "CommunityAdd_search_infomation");
    Watch(EmDataType::CLUB_LIST, &ClubJoinPanel::ShowClubs);
    Watch(EmDataType::CLUB_SEARCH_LIST, &ClubJoinPanel::ShowFound);
    Watch(EmDataType::CLUB_PUBLIC_INFO, &ClubJoinPanel::FollowOwnClub);
    // The first request is the same one that the refresh button sends.
    AskWith(&ClubJoinPanel::OnRefreshRecommend);
  }
  void OnClose() override {
    ClubDataCenter::ReceivedClubInfoBean({});
    ClubDataCenter::ReceivedSearchClubInfoBean({});
  }

  void OnRefreshRecommend() { ClubCGMessage::CG_Get_Club_List(); }

  void OnSearchClick() {
    // The input is brought to one line before the test, and that same text is what gets sent.
    const std::string part = OneLine(searchInput->Value());
    if (part.empty()) return Toast("Id_General_InputCannotBeEmpty");
    // Set before the request, so that the answer finds the result area allowed to show, even if it
    // holds no club.
    searched_ = true;
    ClubCGMessage::CG_Search_Club(part);
  }
  void OnSearchHelpClick() {
    std::string servers;
    for (const int32_t id : ClubDataCenter::State().canCrossServerIds) {
      const std::string server = MUtils::ServerIdFormatString(id);
      // The list grows by pairs: for A, B and C it is A, then A with B, then that result with C.
      // The text table thus decides how two entries are joined.
      servers = servers.empty() ? server : TextOf("Text_List", servers, server);
    }
    Open(panels::UIHelpPanel, TextOf("crossPeople6", servers));
  }

  void OnAbbreviationSubmit() {
    CutInput(*abbreviationInput, StaticDataCenter::GetConstVO()->clubAbbreviationLong);
  }
  void OnCreateClick() {
    const constantTemplateVO& constants = *StaticDataCenter::GetConstVO();
    // These are views and not copies, so the text behind them must stay unchanged until the
    // request is sent.
    const std::string_view name = TrimBlanks(nameInput->Value()), notice = TrimBlanks(noticeInput->Value()),
                           abbreviation = TrimBlanks(abbreviationInput->Value());
    // The abbreviation is the one text without a message for missing input, since an empty one is
    // replaced further down.
    if (!CheckTexts({ClubName(name),
                     {notice, constants.club_name_notice_max, "ClubNotice_DefaultText", "ClubNotice_NoInput"},
                     {abbreviation, constants.clubAbbreviationLong, "clubAbbreviation1"}}))
      return;
    // The VIP level counts just while the restriction is switched on. If 3 is required, a player
    // of level 2 is turned away and one of level 3 goes on.
    if (constants.createGuildRestrictions == 1 && RoleDataCenter::Info().vipLv < constants.createGuildVIP)
      return Toast("createGuildRestrictionsTIPS", constants.createGuildVIP);
    // The price is worked out anew here, not taken from what createCost showed at opening.
    if (!FoundingCost().Check()) return;
    const JoinRule& rule = joinRule->Rule();
    // The request has no field for the notice, which travels as the flag. A short name tells that it does.
    constexpr int32_t kAnyVip = 0, kNoIcon = 0;
    // The rule's level was already resolved by JoinRule::Of, so the request carries a real level
    // and not a marker such as -1. An abbreviation left empty is cut from the full name.
    ClubCGMessage::CG_Create_Club(name, notice, rule.limitType, rule.limitLevel, kAnyVip,
                                  abbreviation.empty() ? ClubDataCenter::CutClubShortNameByClubFullName(name)
                                                       : std::string(abbreviation),
                                  kNoIcon);
  }

 private:
  static void Prepare(UIInput& input, std::string_view prompt) {
    // The prompt goes into defaultText and not into the value, so an untouched field still counts
    // as empty.
    input.defaultText = TextOf(prompt);
    input.SetValue("");
  }
  // Watch takes a method of the panel, so this one passes the panel on to the free function.
  void FollowOwnClub() { LeadToOwnClub(*this); }
  void ShowClubs() { clubGrid->SetInfoList(ClubDataCenter::State().showClubInfoLst, clubItem); }
  void ShowFound() {
    foundClubs->SetActive(searched_);
    searchGrid->SetInfoList(ClubDataCenter::State().searchClubInfoLst, foundItem);
  }

  bool searched_ = false;
  Field<UITabCtrl> tabs{"tabs"};
  Field<UISuperGrid> clubGrid{"clubGrid"};
  Field<ClubAddItemCtrl> clubItem{"clubItem"};
  Field<Node> foundClubs{"foundClubs"};  // hidden before the first search
  Field<UISuperGrid> searchGrid{"searchGrid"};
  Field<ClubAddItemCtrl> foundItem{"foundItem"};
  Field<UIInput> searchInput{"searchInput"};
  Field<UIInput> nameInput{"nameInput"};
  Field<UIInput> noticeInput{"noticeInput"};
  Field<UIInput> abbreviationInput{"abbreviationInput"};
  Field<ClubJoinSettingCtrl> joinRule{"joinRule"};
  Field<PriceCtrl> createCost{"createCost"};
};

// Why a club doesn't let the player in; empty if it may.
std::string Refusal(const ClubInfoBean& club) {
  // The club must come with its clubLimitJoinBean, which is read here without a check.
  const ClubLimitJoinBean& rule = *club.clubLimitJoinBean;
  if (rule.limitCond == ClubDataCenter::FORBIDDEN_ANYONE_ENTER) return TextOf("Club_TakesNobody");
  // A club may name -1 or -2 instead of a level, so the rule is resolved first. If clubs open at
  // level 12, -1 means 12: a player of level 11 is refused, one of level 12 is not.
  const int32_t level = JoinRule::Of(rule.limitCond, rule.limitLv).limitLevel;
  return RoleDataCenter::GetLevel() < level ? TextOf("Club_JoinFromLevel", level) : "";
}

// The word on a club's button.
std::string JoinCaption(const ClubInfoBean& club) {
  // Comes first, so a club that the player has applied to says so even if it is closed.
  if (club.isApply == 1) return TextOf("Club_Application-ed");
  const bool closed = club.clubLimitJoinBean->limitCond == ClubDataCenter::FORBIDDEN_ANYONE_ENTER;
  return TextOf(closed ? "Club_Closed" : "Club_Request");
}

const ComponentClass<ClubAddItemCtrl, &ClubAddItemCtrl::OnApplyOrJoinBtnClicked> kRowClass;
const PanelClass<ClubJoinPanel, &ClubJoinPanel::OnRefreshRecommend, &ClubJoinPanel::OnSearchClick,
                 &ClubJoinPanel::OnSearchHelpClick, &ClubJoinPanel::OnAbbreviationSubmit,
                 &ClubJoinPanel::OnCreateClick>
    kJoinPanel(panels::ClubJoinPanel);
const PanelSample kJoinSample(panels::ClubJoinPanel, {.player = "veteran"});

}  // namespace

void LeadToOwnClub(UIPanelCtrlBase& panel) {
  const auto& club = ClubDataCenter::State().clubInfo;
  // Club data alone isn't enough: the player's own record must name a club too.
  if (!club || club->id == 0 || RoleDataCenter::Info().clubId < 1) return;  // it may have let him go just now
  // The panel closes even if the lobby is already open; just the message and the opening are
  // skipped then.
  panel.ClosePanel();
  if (IsLocalPanelOpen(panels::ClubLobbyPanel)) return;  // whoever is let in at once is there already
  Toast("Club_TakenIn", EscapeMarkup(club->clubName));
  Open(panels::ClubLobbyPanel, club->id, true);
}

void ClubAddItemCtrl::SetInfo() {
  constexpr std::string_view kEmblems[] = {"items/lantern", "items/windmill", "items/crown",  "items/acorn",
                                           "items/bell",    "items/kite",     "items/teapot", "items/mask",
                                           "items/clover",  "items/horn",     "items/candle"};
  constexpr std::string_view kFields[] = {"ui/round_teal", "ui/round_plum", "ui/round_red", "ui/round_blue"};
  const auto club = Data<ClubInfoBean>();
  // Adds the two parts of the id, so that clubs of one server as well as equal numbers on
  // different servers tend to differ. Parts 12 and 5 give 17: 17 % 4 = 1 is the plum field and 17
  // % 11 = 6 the teapot. A club keeps its picture as long as the lists keep their order and
  // length.
  const auto number = static_cast<size_t>(club->id / kServerIdLimit + club->id % kServerIdLimit);
  field->SetSprite(kFields[number % std::size(kFields)]);
  emblem->SetSprite(kEmblems[number % std::size(kEmblems)]);
  // The remainder of the id is the server, which is shown behind the club's name.
  const auto server = static_cast<int32_t>(club->id % kServerIdLimit);
  lblName->SetText(Join(club->clubName, " (", MUtils::ServerIdFormatString(server), ')'));
  lblLevel->SetText(Join(club->lv));
  part::ShowCount(lblMemberCount, club->memberNum, club->maxMemberNum);
  part::ShowCount(crossServerPeople, club->crossMemberNum, club->crossMemberMaxNum);
  btnJoinLbl->SetText(JoinCaption(*club));
  // Uses the same test as the click, so the button is enabled exactly when the row finds no
  // refusal.
  join->SetIsEnabled(Refusal(*club).empty());
}

void ClubAddItemCtrl::OnApplyOrJoinBtnClicked() {
  // A row that has been given no club has nothing to join.
  if (!info) return;
  const auto club = Data<ClubInfoBean>();
  // Tested again at the click, because the player's level or the club's rule may have changed
  // since the row was drawn.
  if (const std::string refusal = Refusal(*club); !refusal.empty()) return UIPopTipsManager::PopText(refusal);
  ClubCGMessage::CG_Join_Club(club->id);
}

}  // namespace game::club
