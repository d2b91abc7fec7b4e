/*
 * Runs two panels: a waiting panel that asks the server for a place in a team, and a room in which
 * the team gathers. The waiting panel repeats its request until an answer names a team, then
 * closes and opens the room. The room asks for the team's data at intervals, but the answers reach
 * it through the listener OnTeam, which keeps them in team_ and redraws the slots from there. The
 * heroes the player has chosen live in the data center's state, not in the panel, so a change of
 * them redraws the slots without a new team message. Preparing sends those heroes and then starts
 * the asking.
 */
#include <algorithm>

#include "core/deadline.h"
#include "data/heroes/hero_skins.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data/system/system_data_center.h"
#include "data/team_fights/team_fighting_data_center.h"
#include "data_types/TeamFightingMatchLoading.h"
#include "data_types/TeamFightingShowTeamData.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/TeamFightingTeamPanel.h"
#include "panels/TeamFightingTimePanel.h"
#include "protocol/send.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rows/team_fights.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/players/player_tag.h"
#include "widgets/stage/landscape.h"
#include "widgets/stage/stand_figure.h"
#include "widgets/texts/count_down_timer.h"

namespace game::team_fights {
namespace {

using Teams = TeamFightingDataCenter;

// Join sends the first with its request; the second is only compared with, to set the toggle.
constexpr int32_t kOpenToAll = 0, kByInvitation = 1;  // a team's status

// The table holds thousandths of a second. Both asking loops, the room's and the search's, wait
// this long between two requests.
double PollSeconds() { return StaticDataCenter::GetConstVO()->teamInvite / 1000; }

std::string TitleOf(const TeamFightingTemplateVO& level) {
  return Join(TextOf(level.teamNameId1), " · ", TextOf(level.teamNameId2));
}

// A place for a hero.
class UITeamFightingTeamAddHeroItemCtrl : public Component {
 public:
  Field<int> place{"place", 0};

  // A null hero, or one whose id has no row, leaves the portrait hidden. The button also lies over
  // a filled place, so that its hero can be exchanged; the plus marks only an empty one that may
  // be changed.
  void Show(const Shared<HeroAttributeBean>& hero, bool may_change) {
    const auto row = hero ? StaticDataCenter::GetHeroTemplate(hero->heroId) : nullptr;
    portrait->node().SetActive(bool(row));
    if (row) {
      portrait->SetPortrait(*row, &*hero);
      portrait->SetSourceType(ItemInfo::HeroSourceType{hero->isTrial});
    }
    addBtn->SetActive(may_change);
    plus->SetActive(may_change && !row);
  }
  void OnChooseHeroClick() { Teams::ChooseHeroFor(place); }

 private:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<Node> addBtn{"addBtn"}, plus{"plus"};
};

// A place in the team: free, the player's own before he has joined, or a member's.
class UITeamFightingTeamItemCtrl : public Component {
 public:
  // Show never touches the landscapes, so a change of scenery has to come through here.
  void StandBefore(const Ref<Template>& scenery) {
    clearing->Show(scenery);
    camp->Show(scenery);
  }
  void ShowFree() { Show(nullptr, {}, {}, false); }
  void ShowOwn(const HeroBeans& chosen) {
    const PlayerLook look = PlayerLook::Of(RoleDataCenter::Info());
    Show(&look, chosen, {}, true);
  }
  void ShowMember(const TeamMemberInfo& member) {
    PlayerLook look = PlayerLook::Of(member);
    const std::string name = SystemDataCenter::CombineLadderPlayerName(member.name, member.serverId);
    look.name = name;
    // A header above 0 marks the leader. Heroes of somebody who has joined can't be changed, even
    // if he is the player himself.
    Show(&look, ItemsOf(member.heroList), member.header > 0 ? "TeamFight_Leader" : "TeamFight_Ready", false);
  }

 private:
  // A null look means a free place: the content is hidden and keeps its old figures and heroes
  // until the next look overwrites them.
  void Show(const PlayerLook* look, const HeroBeans& heroes, std::string_view state, bool may_change) {
    content->SetActive(look);
    waiting->SetActive(!look);
    prepareBtn->SetActive(may_change);
    // The player's own place has no state yet, so the text is cleared; otherwise that of a member
    // shown here before would remain.
    stateLabel->SetText(state.empty() ? "" : TextOf(state));
    if (!look) return;
    // The tag gets the strength of the heroes brought to this fight instead of the one in the
    // look: heroes of 1200 and 900 show as 2100.
    int64_t power = 0;
    for (const auto& hero : heroes) power += hero->fightPower;
    PlayerLook shown = *look;
    shown.power = power;
    player->Show(shown);
    constexpr float kHeight = 126;
    // The places set the count, and figures must have an entry for each of them. With three places
    // and two heroes, the last place gets a null hero and model 0, which clears what stood there
    // before.
    for (size_t i = 0; i < places.size(); ++i) {
      const auto hero = i < heroes.size() ? heroes[i] : nullptr;
      const auto row = hero ? StaticDataCenter::GetHeroTemplate(hero->heroId) : nullptr;
      StandFigure(*figures.at(i), row ? HeroSkins::GetHeroModel(*row, *hero) : 0, kHeight);
      places[i]->Show(hero, may_change);
    }
  }

  Field<Node> content{"content"}, waiting{"waiting"}, prepareBtn{"prepareBtn"};
  Field<Landscape> clearing{"clearing"}, camp{"camp"};
  Field<PlayerTag> player{"player"};
  Field<std::vector<Ref<UIModel>>> figures{"figures"};
  Field<UILabel> stateLabel{"memberState"};
  Field<std::vector<Ref<UITeamFightingTeamAddHeroItemCtrl>>> places{"places"};
};

// Three players meet for a fight. Without a level it is the team to which the player belongs.
class UITeamFightingTeamPanel : public PanelOf<panels::TeamFightingTeamPanel> {
 public:
  // With create the first slot is the player's and Ask stays silent until he has joined. Without
  // it own_place_ is -1, and Ask looks for his team at once.
  void OnOpen(int32_t level, bool create) override {
    level_ = level;
    own_place_ = create ? 0 : -1;
    team_ = nullptr;
    joining_ = nullptr;
    // Routines of an earlier opening would go on working with team_ and level_, which now belong
    // to this one.
    StopRoutines();
    ShowLevel(level);
    status->SetActive(false);
    hint->SetActive(create);
    startBtn->SetIsEnabled(false);
    Listen(EmDataType::TeamFightingShowTeamData, &UITeamFightingTeamPanel::OnTeam);
    Watch({}, &UITeamFightingTeamPanel::ShowMembers);  // on the way back from choosing heroes, too
    AskWith(&UITeamFightingTeamPanel::Ask);
  }
  void OnPause() override { StopRoutine(kFollowing); }
  // The choice is kept outside the panel and would otherwise still be there at the next opening.
  void OnClose() override { Teams::ForgetChoice(); }

  void OnPrepareBtnClick() {
    if (Teams::State().chooseHeroDataList.empty()) return Toast("TeamFight_NoHeroes");
    // Further taps are ignored while a request to join is still running.
    if (!joining_ || joining_->Done()) joining_ = StartRoutine(Join());
  }
  void OnBanBtnClick() {
    // As it was, until the server has agreed.
    banToggle->SetValue(team_ && team_->status == kByInvitation, /*notify=*/false);
    // The toggle takes its new position only when OnTeam brings the changed status.
    if (team_) Teams::RequestBanOnMatch();
  }
  void OnInviteClick(int32_t channel) {
    TeamServerCGMessage::CG_Invite_Team(channel, true, {this, &UITeamFightingTeamPanel::LookIfRefused});
  }
  void OnFightRefused() { Toast("TeamFight_Incomplete"); }  // its button is off
  void OnGoToFightBtnClick() { Teams::RequestFight({this, &UITeamFightingTeamPanel::LookIfRefused}); }

 private:
  static constexpr std::string_view kFollowing = "follow";

  // Without a row the title is emptied and the slots keep their scenery. Team types count from 1,
  // so type 1 takes sceneries[0]; a type of 0 becomes a huge unsigned number and fails the range
  // check, which gives null.
  void ShowLevel(int32_t level) {
    const auto row = level > 0 ? TeamFightingTemplateVODataCenter::GetTemplateVO(level, true) : nullptr;
    title->SetText(row ? TitleOf(*row) : "");
    if (!row) return;
    const auto kind = static_cast<size_t>(row->teamType - 1);
    for (const auto& slot : slots) slot->StandBefore(kind < sceneries.size() ? sceneries[kind] : nullptr);
  }

  // A new team begins to exist with its first member.
  Routine Join() {
    std::vector<int64_t> heroes;
    for (const auto& hero : Teams::State().chooseHeroDataList) heroes.push_back(hero->key);
    // A known team's own level goes before level_, which is only what the panel was opened with.
    // Team id 0 asks for a new team.
    const auto asking = Send(TeamServerCGMessage::CG_Prepare_Team, team_ ? team_->modelId : level_,
                             kOpenToAll, team_ ? team_->teamId : int64_t{0}, heroes);
    const bool joined = bool(co_await asking);
    // If a new team was refused there is nothing to look at, and the player may try again. With a
    // known team even a refusal leads to a look, since its members may have changed.
    if (joined || team_) Look();
  }
  // A refusal suggests that the team shown is out of date. It also sets the asking going again if
  // that had ended with a full team.
  void LookIfRefused(RequestEnd end) {
    if (end == RequestEnd::Refused) Look();
  }
  // While a new team is still to be made nothing is asked, because Follow closes the panel when
  // its request is refused.
  void Ask() {
    if (own_place_ < 0 || team_) Look();
  }
  // Stopping the old loop first keeps a single one running, and the new one asks at once instead
  // of waiting out the pause.
  void Look() {
    StopRoutine(kFollowing);
    StartRoutine(Follow(), kFollowing);
  }
  // Who has come, until the team is complete. One that has broken up is left.
  Routine Follow() {
    // Asks at least once, even if the team known so far is full. The loop reads only how the
    // request ended; IsFull looks at what OnTeam has stored by the end of the pause.
    do {
      const auto asking = Send(TeamServerCGMessage::CG_Show_Team_Data);
      const auto shown = co_await asking;
      if (shown.end == RequestEnd::Refused) {
        Teams::ForgetTeam();
        co_return ClosePanel();
      }
      co_await RealSeconds(PollSeconds());
    } while (!IsFull());
  }

  bool IsFull() const {
    return team_ && std::ssize(ItemsOf(team_->memberList)) == Teams::State().startMemberCount;
  }

  // Without a team only the player's choice has changed.
  void OnTeam(const Shared<GC_Show_Team_Data_Msg>& team) {
    if (!team) return ShowMembers();
    // Has to come first, as IsFull, Leads and ShowMembers all read team_.
    team_ = team;
    // Puts the leader in front, where Leads expects him, and leaves members of equal header in
    // their order. The shared message itself is sorted.
    std::ranges::stable_sort(*team->memberList, std::greater(), &TeamMemberInfo::header);
    const auto count = static_cast<int32_t>(team->memberList->size());
    // The player is offered the slot right after the members: with two of them, slots 0 and 1 are
    // taken and he gets 2. He gets none if he already belongs to the team, or if it is empty or
    // full.
    const bool may_join = !Teams::IsInShownTeam() && count > 0 && !IsFull();
    own_place_ = may_join ? count : -1;
    ShowLevel(team->modelId);
    status->SetActive(true);
    hint->SetActive(false);
    dismissTimer->ShowAs("TeamFightingTeamPanel_CountDownTips");
    dismissTimer->StartCountDown(team->time);
    banToggle->SetValue(team->status == kByInvitation, /*notify=*/false);
    leaderTools->SetActive(Leads() && !IsFull());
    inviteClub->SetActive(RoleDataCenter::Info().clubId > 0);
    startBtn->SetIsEnabled(IsFull());
    ShowMembers();
  }
  // Relies on the sorting in OnTeam. Both user id and server id must match the message's own.
  bool Leads() const {
    const auto& members = ItemsOf(team_->memberList);
    return !members.empty() && members.front()->header > 0 && members.front()->userId == team_->userId &&
           members.front()->serverId == team_->serverId;
  }
  void ShowMembers() {
    static const List<Shared<TeamMemberInfo>> kNobody;
    const auto& members = team_ ? ItemsOf(team_->memberList) : kNobody;
    for (size_t i = 0; i < slots.size(); ++i) {
      if (i < members.size()) {
        slots[i]->ShowMember(*members[i]);
      } else if (static_cast<int32_t>(i) == own_place_) {
        slots[i]->ShowOwn(Teams::State().chooseHeroDataList);
      } else {
        slots[i]->ShowFree();
      }
    }
  }

  Field<UILabel> title{"title"};
  Field<std::vector<Ref<UITeamFightingTeamItemCtrl>>> slots{"slots"};
  Field<std::vector<Ref<Template>>> sceneries{"sceneries"};  // of each kind of team
  Field<Node> status{"status"}, hint{"hint"}, leaderTools{"leaderTools"}, inviteClub{"inviteClub"};
  Field<UICountDownTimer> dismissTimer{"dismissTimer"};
  Field<UIToggle> banToggle{"banToggle"};
  Field<UIButton3> startBtn{"startBtn"};
  // The last answer, null until the first one has come.
  Shared<GC_Show_Team_Data_Msg> team_;
  Shared<RoutineRun> joining_;
  int32_t level_ = 0;
  int32_t own_place_ = -1;  // which the player may fill
};

// Asks for a place in any team for the level, again and again.
class UITeamFightingTimePanel : public PanelOf<panels::TeamFightingTimePanel> {
 public:
  void OnOpen(int32_t level) override {
    // Count writes for the first time after a second, so the start is set here.
    lblMatchTime->SetText(MUtils::ClockText(0));
    Listen(EmDataType::TeamFightingMatchLoading, &UITeamFightingTimePanel::OnMatch);
    StopRoutines();
    StartRoutine(Search(level));
    StartRoutine(Count());
  }

 private:
  // Only a refusal ends the loop from within; a team that has been found is announced through
  // OnMatch.
  Routine Search(int32_t level) {
    for (;;) {
      const auto asking = Send(TeamServerCGMessage::CG_Match_Team, level);
      const auto asked = co_await asking;
      if (asked.end == RequestEnd::Refused) co_return ClosePanel();
      co_await RealSeconds(PollSeconds());
    }
  }
  Routine Count() {
    // The time waited is the distance from this moment on the server's clock, so late ticks don't
    // add up to an error.
    const int64_t begun = ServerNow();
    for (;;) {
      co_await RealSeconds(1);
      lblMatchTime->SetText(TimeLeftText(ServerNow() - begun));
    }
  }
  void OnMatch(const Shared<GC_Match_Team_Msg>& answer) {
    // An id below 1 means that no team has been found yet, and the search goes on.
    if (answer->teamId < 1) return;
    ClosePanel();
    Open(panels::TeamFightingTeamPanel);
  }

  Field<UILabel> lblMatchTime{"waited"};
};

const ComponentClass<UITeamFightingTeamAddHeroItemCtrl, &UITeamFightingTeamAddHeroItemCtrl::OnChooseHeroClick>
    kPlaceClass;
const ComponentClass<UITeamFightingTeamItemCtrl> kMemberClass;
const PanelClass<UITeamFightingTeamPanel, &UITeamFightingTeamPanel::OnPrepareBtnClick,
                 &UITeamFightingTeamPanel::OnBanBtnClick, &UITeamFightingTeamPanel::OnInviteClick,
                 &UITeamFightingTeamPanel::OnGoToFightBtnClick, &UITeamFightingTeamPanel::OnFightRefused>
    kRoomPanel(panels::TeamFightingTeamPanel);
const PanelClass<UITeamFightingTimePanel> kMatchPanel(panels::TeamFightingTimePanel);
const PanelSample kRoomSample(panels::TeamFightingTeamPanel,
                              {.player = "veteran", .args = [] {
                                 // The second argument is create, so the sample shows a room whose
                                 // team doesn't exist yet.
                                 return Args{Teams::FirstLevelToday().id, true};
                               }});
const PanelSample kMatchSample(panels::TeamFightingTimePanel, {.player = "veteran", .args = [] {
                                                                 return Args{Teams::FirstLevelToday().id};
                                                               }});

}  // namespace
}  // namespace game::team_fights
