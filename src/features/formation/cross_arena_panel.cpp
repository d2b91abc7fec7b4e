/*
 * Lets the player arrange the three attacking or the three defending teams of the cross arena. The
 * panel switches between two views: a choice of line-up, and an editor that Edit fills for the
 * chosen one. The edited teams live in the shared state of CrossArenaDataCenter, while the panel
 * keeps a copy of the line-up it started from, to tell whether there is anything to save. Rows and
 * hero grid report taps and drags back to the panel; those that alter teams go through the data
 * center and end in Redraw.
 */
#include <algorithm>

#include "data/cross_arena/cross_arena_data_center.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data_types/CrossArenaSetCurTeamIndex.h"
#include "data_types/HERO_DATA_LIST.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "engine/ui/sprite.h"
#include "engine/ui/widget.h"
#include "features/formation/public/halo.h"
#include "features/formation/team_cells.h"
#include "features/formation/team_draft.h"
#include "framework/panels/open_in.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/CrossArenaBattlePanel.h"
#include "panels/UIAuroraPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"

namespace game::formation {
namespace {

using Arena = CrossArenaDataCenter;

// One of the three teams, with its places.
class ArenaTeamRow : public Component, public PointerTarget {
 public:
  Callback<> onChoose, onExchange, onHalo;

  void OnWake() override { MakeTouchable(node()); }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    onChoose();
  }

  // Empty places arrive as null and are skipped, so they add neither power nor an id to the halo
  // check. The sum is 64 bits wide because it adds up several heroes' power.
  void Show(const HeroList& heroes, const SlotPlan& plan) {
    row->Show(heroes, plan, ItemInfo::ShowType::ST_Camp);
    int64_t power = 0;
    std::vector<int32_t> ids;
    for (const auto& hero : heroes) {
      if (!hero) continue;
      power += hero->heroServerData->fightPower;
      ids.push_back(hero->heroServerData->heroId);
    }
    power_->SetText(Format("{0:N0}", power));
    ShowHalo(*halo_, ids, true);
  }
  // `changes` wins over `may_change`: the row picked for an exchange is gold, the other rows turn
  // teal as possible partners, and with no row picked they are all paper.
  void ShowMarks(bool selected, bool changes, bool may_change) {
    selected_->SetActive(selected);
    change_->SetSprite(changes ? "ui/round_gold" : may_change ? "ui/round_teal" : "ui/round_paper");
  }
  void OnExchangeClick() { onExchange(); }
  void OnHaloClick() { onHalo(); }

  Field<TeamRow> row{"team"};

 private:
  Field<UILabel> power_{"power"};
  Field<UISprite> halo_{"haloIcon"}, change_{"exchange"};
  Field<Node> selected_{"selected"};
};

// The three teams that attack in the world arena, or the three that defend. Changes wait for the saving.
class UICrossArenaBattlePanel : public PanelOf<panels::CrossArenaBattlePanel> {
 public:
  void OnOpen() override {
    Listen(EmDataType::CrossArenaSetCurTeamIndex, &UICrossArenaBattlePanel::Select);
    camps_->OnTabSelected = {this, &UICrossArenaBattlePanel::OnCampSelected};
    heroes_->SetItemCallbackAction({this, &UICrossArenaBattlePanel::OnHeroTapped});
    for (int32_t team = 0; team < Arena::groundNumber; ++team) {
      ArenaTeamRow& row = Row(team);
      // Each callback captures `team` by value, since the loop variable is gone by the time a tap
      // or drag arrives.
      row.row->onTap = [this, team](int32_t slot) { OnSlotTapped(team, slot); };
      row.row->onMove = [this, team](int32_t from, int32_t to) { Move(team, from, team, to); };
      row.row->onLeave = [this, team](int32_t from, TeamSlot& to) {
        Move(team, from, TeamOf(*to.row), to.index);
      };
      row.onChoose = [this, team] { Select(team); };
      row.onExchange = [this, team] { OnExchange(team); };
      // The halo panel shows the result computed last for the side, and drawing the rows computes
      // one per team. Without this fresh calculation it would show the halo of the row drawn last,
      // not of the row tapped.
      row.onHalo = [this, team] {
        Arena::CalcMyHaloEffectID(Teams()[static_cast<size_t>(team)].heroList);
        OpenIn(uimgr(), panels::UIAuroraPanel, kOwnSide);
      };
    }
    ShowChoice();
    Watch(EmDataType::HERO_DATA_LIST, &UICrossArenaBattlePanel::OnHeroes);
  }
  // Closing the editor leads back to the choice, and only a close from there leaves the panel. The
  // view changes without waiting for the save, so the save's callback refreshes the warning marks
  // once more.
  void CloseClick() override {
    if (!editor_->IsActive()) return UIPanelCtrlBase::CloseClick();
    if (IsChanged()) Arena::SaveFormationToServer({&Scope(), [this] { ShowWhatLacks(); }});
    ShowChoice();
  }

  void OnClickFightFormation() { Edit(ArenaFormationType::FIGHT); }
  void OnClickDefenseFormation() { Edit(ArenaFormationType::DEFENSE); }
  // The strongest heroes that are left join the teams in turn.
  void OnClickFillUp() {
    if (!Arena::IsHaveFreeFormation()) return Toast("Auto_battleTeamFull_tips");
    const auto size = [](const FormationData& team) { return std::ranges::count_if(team.heroList, IsThere); };
    for (const auto& hero : StrongestFirst()) {
      if (!Arena::IsHaveFreeFormation()) break;
      if (Arena::IsOnFormationByHero(*hero)) continue;
      // The team with the fewest heroes gets the next one, and a tie goes to the first. From
      // counts 2, 0, 1 the second team is picked; at 2, 1, 1 it is picked again, and at 2, 2, 1
      // the third. Teams() must keep returning a reference, because the index comes from
      // subtracting iterators of two separate calls.
      const auto smallest = std::ranges::min_element(Teams(), {}, size);
      Arena::ToggleHero(hero, static_cast<int32_t>(smallest - Teams().begin()));
    }
    Redraw();
  }
  // Unlike CloseClick, this stays in the editor until the save calls back.
  void OnClickSaveFormation() {
    Arena::SaveFormationToServer({&Scope(), [this] { ShowChoice(); }});
  }

 private:
  static bool IsThere(const Shared<HeroData>& hero) { return hero != nullptr; }
  static std::vector<FormationData>& Teams() { return Arena::State().allFormationDatas->allFormations; }
  ArenaTeamRow& Row(int32_t team) { return team == 0 ? *first_ : team == 1 ? *second_ : *third_; }
  // Finds the team by the address of its row widget, as a drag that ends in another row brings
  // only that widget. A row that is none of the three yields 0.
  int32_t TeamOf(const TeamRow& row) {
    for (int32_t team = 0; team < Arena::groundNumber; ++team) {
      if (&*Row(team).row == &row) return team;
    }
    return 0;
  }

  void ShowChoice() {
    choice_->SetActive(true);
    editor_->SetActive(false);
    ShowWhatLacks();
  }
  void ShowWhatLacks() {
    attack_lacks_->SetActive(!Arena::IsCanFight(*Arena::LoadFormations(ArenaFormationType::FIGHT, true)));
    defence_lacks_->SetActive(!Arena::IsCanFight(*Arena::LoadFormations(ArenaFormationType::DEFENSE, true)));
  }
  // Compares place by place, so moving a hero within a team or exchanging two teams counts as a
  // change even though the same heroes take part.
  bool IsChanged() const {
    return !std::ranges::equal(opened_, Teams(), {}, &FormationData::heroList, &FormationData::heroList);
  }
  // The assignment copies the teams, so later edits of the shared ones leave `opened_` as it was.
  void Load(ArenaFormationType kind) { opened_ = Arena::LoadFormations(kind, false)->allFormations; }
  // Somebody may stand in for a hero who is gone.
  void OnHeroes() {
    if (!editor_->IsActive()) return ShowWhatLacks();
    // This must be asked before the loop below replaces the heroes. An untouched line-up is loaded
    // anew together with its copy; a changed one is kept, so that a hero update doesn't throw away
    // the player's moves.
    if (!IsChanged()) Load(Arena::State().allFormationDatas->type);
    for (FormationData& team : Teams()) {
      for (auto& hero : team.heroList) hero = hero ? HeroQueries::GetHeroDataByHeroKey(hero->Key()) : nullptr;
    }
    Redraw();
  }
  void Edit(ArenaFormationType kind) {
    Load(kind);
    kind_->SetText(TextOf(kind == ArenaFormationType::FIGHT ? "CrossArena_Attack" : "CrossArena_Defence"));
    choice_->SetActive(false);
    editor_->SetActive(true);
    camp_ = 0;
    camps_->SelectTab(0);
    // Reset before Select, which already draws the marks from it.
    exchanged_ = -1;
    Select(-1);
    Redraw();
  }

  void Redraw() {
    const int32_t allowed = Arena::State().curMaxFormationNum;
    // One place beyond the usable ones is shown locked, with the score that opens it. With 3
    // usable of at most 5, 4 are shown and the lock quotes the score for 4; with 5 of 5 there is
    // no lock.
    SlotPlan plan{.usable = allowed, .shown = std::min(allowed + 1, Arena::maxFormationNum)};
    if (plan.shown > allowed) {
      const int32_t points = Arena::LowerScore(allowed + 1);
      plan.lock_caption = TextOf("ArenaNew_Points", points);
      plan.lock_tip = TextOf("CrossArena_Opens", points);
    }
    for (int32_t team = 0; team < Arena::groundNumber; ++team) {
      Row(team).Show(Teams()[static_cast<size_t>(team)].heroList, plan);
      Row(team).ShowMarks(team == selected_, team == exchanged_, exchanged_ >= 0);
    }
    ShowHeroes(false);
  }
  void ShowHeroes(bool from_top) {
    const auto choices = ChoicesOf(MUtils::SortHeroList(HeroQueries::GetHeroData(camp_, false)));
    // Marked if the hero is in any of the three teams, not just the selected one.
    for (const auto& choice : choices) choice->chosen = Arena::IsOnFormationByHero(*choice->hero);
    heroes_->SetInfoList(choices, hero_, {.bResetPos = from_top});
  }

  // Tapped heroes join this team; below 0: the first that has room.
  void Select(int32_t team) {
    selected_ = team < 0 ? Arena::DefaultFormationIndex() : team;
    for (int32_t each = 0; each < Arena::groundNumber; ++each)
      Row(each).ShowMarks(each == selected_, each == exchanged_, exchanged_ >= 0);
  }
  void OnSlotTapped(int32_t team, int32_t slot) {
    // A copy of the handle, not a reference into the list: the hero must outlive its removal from
    // that place.
    const auto hero = Teams()[static_cast<size_t>(team)].heroList[static_cast<size_t>(slot)];
    if (!hero) return Select(team);
    Arena::TakeHeroOut(*hero);
    Redraw();
  }
  void OnHeroTapped(UISuperGridItemCtrl& cell) {
    const auto hero = cell.Data<HeroChoice>()->hero;
    // With every place taken, a tap on a placed hero still goes through, because it frees a place;
    // only a newcomer is refused.
    if (!Arena::IsHaveFreeFormation() && !Arena::IsOnFormationByHero(*hero)) return Toast("crossArena97");
    Arena::ToggleHero(hero, selected_);
    Redraw();
  }
  // The first tap picks a team, a second tap on it drops the pick, and a tap on another exchanges
  // the two. If the exchange is refused, the pick stays.
  void OnExchange(int32_t team) {
    if (exchanged_ < 0 || exchanged_ == team) {
      exchanged_ = exchanged_ == team ? -1 : team;
    } else if (Arena::ExchangeFormations(exchanged_, team)) {
      exchanged_ = -1;
    }
    Redraw();
  }
  void Move(int32_t from_team, int32_t from, int32_t to_team, int32_t to) {
    // Places count from 0, so with 3 usable a drop on place 3, the locked one, changes nothing.
    // The redraw follows in either case and puts the row back in line with the teams.
    if (to < Arena::State().curMaxFormationNum) Arena::MoveHero(from_team, from, to_team, to);
    Redraw();
  }
  void OnCampSelected(int camp) {
    // Tapping the current camp again returns to tab 0. The test for 0 keeps that from repeating
    // itself if selecting the tab calls back here.
    if (camp != 0 && camp == camp_) return camps_->SelectTab(0);
    camp_ = camp;
    if (editor_->IsActive()) ShowHeroes(true);
  }

  std::vector<FormationData> opened_;
  // An `exchanged_` of -1 means that no team is picked for an exchange.
  int32_t selected_ = 0, exchanged_ = -1, camp_ = 0;
  Field<Node> choice_{"choice"}, editor_{"editor"};
  Field<Node> attack_lacks_{"attackLacks"}, defence_lacks_{"defenceLacks"};
  Field<UILabel> kind_{"kind"};
  Field<ArenaTeamRow> first_{"first"}, second_{"second"}, third_{"third"};
  Field<UITabCtrl> camps_{"camps"};
  Field<UISuperGrid> heroes_{"heroes"};
  Field<HeroChoiceCell> hero_{"hero"};
};

const ComponentClass<ArenaTeamRow, &ArenaTeamRow::OnExchangeClick, &ArenaTeamRow::OnHaloClick> kRowClass;
const PanelClass<UICrossArenaBattlePanel, &UICrossArenaBattlePanel::OnClickFightFormation,
                 &UICrossArenaBattlePanel::OnClickDefenseFormation, &UICrossArenaBattlePanel::OnClickFillUp,
                 &UICrossArenaBattlePanel::OnClickSaveFormation>
    kCrossTeamsPanel(panels::CrossArenaBattlePanel);
const PanelSample kCrossTeamsSample(panels::CrossArenaBattlePanel,
                                    {.player = "veteran",
                                     .before = [] { CrossArenaCGMessage::CG_Show_CrossArena(0, 0); }});

}  // namespace
}  // namespace game::formation
