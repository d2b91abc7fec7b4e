/*
 * Lets the player edit several teams in one panel, where a hero already in one team is locked for
 * the others. Opening loads a draft for each requested team; taps, drags and the fill-up button
 * change the drafts, and the row, the sums and the hero list are redrawn from them. Saving or
 * closing writes the drafts that differ from what is stored. The drafts and the requested teams
 * share their indexes, and team_ says which one is shown, so the drafts must be loaded before a
 * tab is selected.
 */
#include <algorithm>

#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "data_types/HERO_DATA_LIST.h"
#include "engine/draw/text_direction.h"
#include "features/formation/halo_panel.h"
#include "features/formation/match_card.h"
#include "features/formation/public/formation.h"
#include "features/formation/team_cells.h"
#include "framework/anim/capped_time.h"
#include "framework/anim/number_effect.h"
#include "framework/panels/open_in.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/DoubleTowerMineralFomationPanel.h"
#include "panels/UIAuroraPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_count.h"

namespace game::formation {
namespace {

// Carries the request inside a Value; OnOpen reads it back as this type, so whoever opens the
// panel must wrap the request in it.
struct TeamsArgument : Record {
  explicit TeamsArgument(TeamsRequest request) : request(std::move(request)) {}
  TeamsRequest request;
};

// Several teams that fight one after the other. They are edited one at a time, and saved together.
class DoubleTowerFormationPanel : public PanelOf<panels::DoubleTowerMineralFomationPanel> {
 public:
  void OnOpen(Value request) override {
    request_ = request.As<Shared<TeamsArgument>>()->request;
    saved_ = false;
    Begin();
    slots->onTap = {this, &DoubleTowerFormationPanel::OnSlotTapped};
    slots->onMove = {this, &DoubleTowerFormationPanel::OnSlotMoved};
    heroGrid->SetItemCallbackAction({this, &DoubleTowerFormationPanel::OnHeroTapped});
    camps->OnTabSelected = {this, &DoubleTowerFormationPanel::OnCampSelected};
    teams->OnTabSelected = {this, &DoubleTowerFormationPanel::OnTeamSelected};
    rules->SetActive(!request_.rules.empty());
    // With team_ at 0 already, selecting tab 0 counts as the same team, so the panel is drawn at
    // once without a slide. The callbacks are set before, as they do the drawing.
    camp_ = team_ = 0;
    teams->SelectTab(0);
    camps->SelectTab(0);
    Watch(EmDataType::HERO_DATA_LIST, &DoubleTowerFormationPanel::OnHeroes);
  }
  void OnClose() override {
    request_ = {};
    // A slide cut short would leave the row aside and faded for the next opening.
    if (slides_) EndSlide();
  }
  // The teams are kept, whichever button the player takes.
  void CloseClick() override {
    if (!saved_) Save();
    UIPanelCtrlBase::CloseClick();
  }

  void OnSaveFormation() {
    if (saved_) return;
    // An unfilled slot is allowed, a team of nobody is not: its tab is opened and nothing is
    // saved.
    const int32_t empty = IndexWhere(drafts_, [](const TeamDraft& team) { return team.IsEmpty(); });
    if (empty >= 0) {
      teams->SelectTab(empty);
      return Toast("doubleTower51");
    }
    // Set before the panel closes, so that neither a second tap nor CloseClick saves again.
    saved_ = true;
    Save();
    // OnClose empties request_, so the callback is copied first and called once the panel is
    // closed.
    const Callback<> saved = request_.onSaved;
    ClosePanel();
    saved();
  }
  // The strongest heroes that are left join the teams in turn.
  void OnClickFillUp() {
    if (std::ranges::all_of(drafts_, [](const TeamDraft& team) { return team.CountFree() == 0; }))
      return Toast("Auto_battleTeamFull_tips");
    const auto holds = [](int64_t key) { return [key](const TeamDraft& team) { return team.Holds(key); }; };
    for (const auto& hero : StrongestFirst()) {
      // Among equals the first team is taken. With 3 and 2 free slots, the heroes go to the first
      // team twice, then to the second, the first and the second.
      const auto emptiest = std::ranges::max_element(drafts_, {}, &TeamDraft::CountFree);
      if (emptiest == drafts_.end() || emptiest->CountFree() == 0) break;
      // Toggle would take out a hero whom the team already holds, or place him in a second team,
      // so those in any draft are skipped.
      if (std::ranges::none_of(drafts_, holds(hero->Key()))) emptiest->Toggle(hero->Key());
    }
    Edited();
  }
  void OnClickBuff() { uimgr().OpenPanel(request_.rules, {}); }
  void ShowMyAuroraPanel() { OpenIn(uimgr(), panels::UIAuroraPanel, kOwnSide); }
  void ShowOppoAuroraPanel() { OpenIn(uimgr(), panels::UIAuroraPanel, kOpposingSide); }

 private:
  static constexpr std::string_view kSlide = "slide";
  static constexpr int32_t kTeamImages[] = {9095506, 9095507};

  void Begin() {
    drafts_.clear();
    for (const auto& team : request_.teams) drafts_.push_back(Stored(team));
    // A copy to compare with: OnHeroes sees by it whether the player has changed anything.
    opened_ = drafts_;
  }
  void Save() {
    for (size_t i = 0; i < drafts_.size(); ++i) {
      const std::string& tag = request_.teams[i].tag;
      // Both sides went through the same trimming to the team's slots, so an untouched team isn't
      // written just because its stored keys had another length.
      if (drafts_[i].keys() != Stored(request_.teams[i]).keys())
        CommonFormation::SaveFormation(tag, drafts_[i].keys());
    }
  }
  static TeamDraft Stored(const TeamsRequest::Team& team) {
    // A tag with no saved formation gives a team of empty slots.
    return {CommonFormation::LoadFormation(team.tag).value_or(TeamDraft::Keys()), team.slots};
  }
  TeamDraft& Shown() { return drafts_[static_cast<size_t>(team_)]; }

  void OnTeamSelected(int team) {
    // There may be more tabs than teams; those beyond do nothing.
    if (team >= std::ssize(drafts_)) return;
    const int32_t before = std::exchange(team_, team);
    const TeamsRequest::Team& asked = request_.teams[static_cast<size_t>(team)];
    match->Show({.tag = asked.tag, .opponent = asked.opponent}, ModeRule::Of(asked.tag));
    if (before == team) return Edited();
    // Sums and list change at once, but the row still shows the old team until SlideOn has faded
    // it out. The earlier slide is stopped first, so that two never move the row together.
    ShowSums();
    ShowHeroes(false);
    StopRoutine(kSlide);
    StartRoutine(SlideOn(team > before ? ReadingWay() : -ReadingWay()), kSlide);
  }
  // The row fades away to one side, and comes back from the other one with the heroes of the chosen team.
  Routine SlideOn(float way) {
    constexpr float kSeconds = 0.3f, kAside = 24;
    Node& row = slots->node();
    // A slide that interrupts another finds the row aside, so the place is noted only when the row
    // is at rest.
    if (!slides_) place_ = row.Position();
    slides_ = true;
    const auto move = [&row, home = place_](float aside) {
      row.SetPosition(home + Vec3{aside, 0, 0});
      // The row is half transparent 12 units from its place and gone at 24.
      row.GetComponent<UIWidget>()->SetAlpha(1 - std::abs(aside) / kAside);
    };
    // With way at 1 the row leaves from 0 to -24 and returns from 24 to 0, half of the time each.
    Routine leaving = Over(kSeconds / 2, [=](float part) { move(-way * kAside * part); });
    co_await std::move(leaving);

    // The heroes are exchanged here, while the row is fully transparent.
    ShowSlots();
    co_await NextFrame();
    row.SetUiHidden(false);
    Routine coming = Over(kSeconds / 2, [=](float part) { move(way * kAside * (1 - part)); });
    co_await std::move(coming);
    EndSlide();
  }
  void EndSlide() {
    slots->node().SetPosition(place_);
    slots->node().GetComponent<UIWidget>()->SetAlpha(1);
    slots->node().SetUiHidden(false);
    slides_ = false;
  }
  void OnCampSelected(int camp) {
    // The test for 0 matters: selecting tab 0 comes back here with camp 0 and must then go on to
    // the list, not select it again.
    if (camp != 0 && camp == camp_) return camps->SelectTab(0);  // a second tap shows all camps again
    camp_ = camp;
    ShowHeroes(true);
  }

  void ShowTeam() {
    ShowSlots();
    ShowSums();
  }
  void ShowSlots() {
    const TeamsRequest::Team& asked = request_.teams[static_cast<size_t>(team_)];
    slots->Show(Shown(),
                {.usable = asked.slots, .shown = StaticDataCenter::maxFormationSize(), .locks = asked.locks},
                ItemInfo::ShowType::ST_Camp);
  }
  void ShowSums() {
    const auto [power, ids] = SumOf(Shown());
    totalPowerLbl->SetNumValue(static_cast<double>(power));
    part::ShowCount(heroCount, ids.size(), request_.teams[static_cast<size_t>(team_)].slots);
    ShowHalo(*myAuroraSp, ids, true);
  }

  // The number of the other team that holds the hero, from 1; 0 if none does.
  int32_t OtherTeamOf(int64_t key) const {
    for (int32_t team = 0; team < std::ssize(drafts_); ++team) {
      if (team != team_ && drafts_[static_cast<size_t>(team)].Holds(key)) return team + 1;
    }
    return 0;
  }

  // A new camp starts the list at its top; an edit keeps the place that the player has scrolled
  // to.
  void ShowHeroes(bool from_top) {
    const auto choices = ChoicesOf(MUtils::SortHeroList(HeroQueries::GetHeroData(camp_)));
    for (const auto& choice : choices) {
      choice->chosen = Shown().Holds(choice->hero->Key());
      const int32_t other = OtherTeamOf(choice->hero->Key());
      if (other == 0) continue;
      choice->lock_tip = TextOf("doubleTower50");
      // Teams count from 1 here and images from 0, so a hero of team 2 gets kTeamImages[1].
      choice->lock_image = kTeamImages[other - 1];
    }
    heroGrid->SetInfoList(choices, heroItem, {.bResetPos = from_top});
  }
  // Somebody may stand in for a hero who is gone.
  void OnHeroes() {
    // Untouched drafts are loaded again, to take in what has been stored meanwhile; edited ones
    // are kept and only lose the heroes who are gone. The comparison comes first, since dropping a
    // hero would itself look like an edit.
    if (std::ranges::equal(drafts_, opened_, {}, &TeamDraft::keys, &TeamDraft::keys)) Begin();
    for (TeamDraft& team : drafts_) team.DropGone();
    Edited();
  }
  void Edited() {
    ShowTeam();
    ShowHeroes(false);
  }

  void OnSlotTapped(int32_t slot) {
    // During a slide the row may still show the team before, so a tap could hit the wrong draft.
    // Slots beyond the keys are the locked ones.
    if (slides_ || slot >= std::ssize(Shown().keys())) return;
    Shown().Put(slot, CommonFormation::kEmptySlot);
    Edited();
  }
  void OnSlotMoved(int32_t from, int32_t to) {
    // A swap leaves the same heroes in the team, so the hero list needs no redraw.
    if (!slides_ && Shown().Swap(from, to)) ShowTeam();
  }
  void OnHeroTapped(UISuperGridItemCtrl& cell) {
    const auto choice = cell.Data<HeroChoice>();
    if (choice->lock_tip) return;  // the cell has told it
    // Toggle fails only for a hero outside a full team; taking one out always works.
    if (!Shown().Toggle(choice->hero->Key())) return Toast("Auto_battleTeamFull_tips");
    Edited();
  }

  Field<UITabCtrl> teams{"teams"}, camps{"camps"};
  Field<TeamRow> slots{"upFormationGrid"};
  Field<NumberEffect> totalPowerLbl{"totalPowerLbl"};
  Field<UILabel> heroCount{"heroCount"};
  Field<UISprite> myAuroraSp{"myAuroraSp"};
  Field<UISuperGrid> heroGrid{"downFormationGrid"};
  Field<HeroChoiceCell> heroItem{"downItem"};
  Field<MatchCard> match{"match"};
  Field<Node> rules{"rules"};

  TeamsRequest request_;
  // Both follow the order of request_.teams, and Save relies on that.
  std::vector<TeamDraft> drafts_, opened_;
  int32_t team_ = 0, camp_ = 0;  // camp 0: all
  bool saved_ = false;
  bool slides_ = false;  // from its place
  // Where the row belongs; noted when a slide begins and put back by EndSlide.
  Vec3 place_;
};

const PanelClass<DoubleTowerFormationPanel, &DoubleTowerFormationPanel::OnSaveFormation,
                 &DoubleTowerFormationPanel::OnClickFillUp, &DoubleTowerFormationPanel::OnClickBuff,
                 &DoubleTowerFormationPanel::ShowMyAuroraPanel,
                 &DoubleTowerFormationPanel::ShowOppoAuroraPanel>
    kTeamsPanel(panels::DoubleTowerMineralFomationPanel);
const PanelSample kTeamsSample(panels::DoubleTowerMineralFomationPanel,
                               {.player = "veteran", .args = [] {
                                  TeamsRequest request;
                                  for (const auto tag : {CommonFormation::DoubleTowerFirstTeamTag,
                                                         CommonFormation::DoubleTowerSecondTeamTag})
                                    request.teams.push_back(
                                        {.tag = std::string(tag), .slots = 7, .opponent = SampleRival(7)});
                                  return Args{MakeShared<TeamsArgument>(std::move(request))};
                                }});

}  // namespace

void OpenTeams(TeamsRequest request) {
  Open(panels::DoubleTowerMineralFomationPanel, Value(MakeShared<TeamsArgument>(std::move(request))));
}

}  // namespace game::formation
