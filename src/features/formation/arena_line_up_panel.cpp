/*
 * Lets the player edit the main line-up as a draft and sends it as a whole, for the arena and for
 * the club war. LineUpEditor holds two drafts: team_, which the player's taps change, and saved_,
 * the stored team it is compared with to tell whether there is something to save. Edits go through
 * Redraw, which fills the slots, the hero grid and the buttons from team_. A panel must call Begin
 * when it opens, before the drafts are used. The two panels differ in how they close and in what
 * follows a successful save.
 */
#include "data/arena/arena_data_center.h"
#include "data/club/club_war_data_center.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/role/role_data_center.h"
#include "data_types/HERO_DATA_LIST.h"
#include "features/formation/team_cells.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ArenaLineUpPanel.h"
#include "panels/ClubWarLineUpPanel.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_count.h"

namespace game::formation {
namespace {

// The main line-up, edited as a whole and then saved.
class LineUpEditor : public UIPanelCtrlBase {
 public:
  using LineUp = List<Shared<ArenaEmbattleInfo>>;

  // Replaces the whole draft, including places the player has filled by hand. Nothing is sent
  // until the team is saved.
  void OnAutomaticSelectBtnClicked() {
    team_ = BestTeam();
    Redraw();
  }
  void OnRemoveAllBtnClicked() {
    team_ = {{}, plan_.usable};
    Redraw();
  }
  void OnSaveBtnClicked() {
    if (team_.IsEmpty()) return Toast("Id_Arena_FormationCannotBeEmpty");
    // The line-up is captured at the moment of sending, so OnSaved gets the team that was sent
    // even if the draft is edited before the answer comes.
    Send(RequestEnded(&Scope(), [this, line_up = EditedLineUp()](const RequestEnd& end) {
      // After a failure the panel stays open with the draft untouched, and the player can save
      // again.
      if (end != RequestEnd::Done) return;
      Toast("SaveFormationSuccess");
      OnSaved(line_up);
    }));
  }

 protected:
  // plan_ must be set first, since StoredTeam sizes the draft by plan_.usable. The handlers are in
  // place before the watch that leads to the first Redraw.
  void Begin() {
    plan_ = SlotPlan::OfLineUp(RoleDataCenter::GetLevel());
    saved_ = team_ = StoredTeam();
    slots_->onTap = {this, &LineUpEditor::OnHeroUpItemClicked};
    slots_->onMove = {this, &LineUpEditor::OnExhangeHeroPos};
    heroes_->SetItemCallbackAction({this, &LineUpEditor::OnHeroItemClicked});
    Watch(EmDataType::HERO_DATA_LIST, &LineUpEditor::OnHeroes);
  }
  // Places count as well as heroes: A, B turned into B, A is a change.
  bool IsChanged() const { return team_.keys() != saved_.keys(); }
  bool HasHeroes() const { return !team_.IsEmpty(); }
  LineUp EditedLineUp() const {
    LineUp line_up;
    for (const auto& entry : MUtils::MakeXYInfoToArenaEmbattleInfo(team_.keys())) {
      line_up.push_back(entry);
      // push_back has already run, so the size is this entry's place counted from 1. Three entries
      // get 1, 2 and 3, whichever slots their heroes stand in.
      entry->index = static_cast<int32_t>(line_up.size());  // without gaps
    }
    return line_up;
  }
  // The places that are still closed here may hold heroes of the campaign's team, who stay. Whoever has come
  // from there has changed places with one who fights no more duels.
  void Send(RequestEnded ended) const {
    // Say 3 places are usable, A, B, C are saved and D holds closed place 4. If D takes C's place,
    // the draft gives A, B, D the indexes 1 to 3 and replaced holds C. The loop then meets D at
    // index 4, finds him in the draft and puts C there instead.
    LineUp line_up = EditedLineUp();
    LineUp replaced;
    for (const auto& entry : MUtils::MakeXYInfoToArenaEmbattleInfo(saved_.keys())) {
      if (!team_.Holds(entry->heroKey)) replaced.push_back(entry);
    }
    auto next = replaced.begin();
    for (const auto& entry : ArenaDataCenter::GetMyFormation()) {
      // The draft already covers the usable places. The index counts from 1, so one equal to
      // plan_.usable is still the last open place.
      if (entry->index <= plan_.usable) continue;
      if (!team_.Holds(entry->heroKey)) {
        line_up.push_back(entry);
      } else if (next != replaced.end()) {
        (*next)->index = entry->index;
        // Moving next on means that a replaced hero fills one closed place at most. When none is
        // left, the place of a hero who moved up is not filled.
        line_up.push_back(*next++);
      }
    }
    ArenaCGMessage::CG_Arena_Embattle_Hero(line_up, true, std::move(ended));
  }
  // Runs only after the request has succeeded. An override has to close the panel itself.
  virtual void OnSaved(const LineUp& /*line_up*/) { ClosePanel(); }

 private:
  static HeroList Strongest() {
    HeroList heroes = HeroQueries::GetHeroData(0, false);
    // Heroes of equal power keep their order, so the grid doesn't shuffle them from one Redraw to
    // the next.
    std::ranges::stable_sort(heroes, std::ranges::greater(),
                             [](const auto& hero) { return hero->heroServerData->fightPower; });
    return heroes;
  }

  // Turns indexes that count from 1 into slots that count from 0: index 1 goes to keys[0]. Heroes
  // in closed places are left out here and dealt with again in Send.
  TeamDraft StoredTeam() const {
    TeamDraft::Keys keys(static_cast<size_t>(plan_.usable), CommonFormation::kEmptySlot);
    for (const auto& entry : ArenaDataCenter::GetMyFormation()) {
      if (entry->index >= 1 && entry->index <= plan_.usable) keys[entry->index - 1] = entry->heroKey;
    }
    return {keys, plan_.usable};
  }
  TeamDraft BestTeam() const {
    TeamDraft::Keys keys;
    for (const auto& hero : Strongest()) keys.push_back(hero->Key());
    return {keys, plan_.usable};
  }

  void OnHeroUpItemClicked(int32_t slot) {
    if (slot >= plan_.usable) return;
    team_.Put(slot, CommonFormation::kEmptySlot);
    Redraw();
  }
  void OnHeroItemClicked(UISuperGridItemCtrl& cell) {
    // Hero and position are read before Redraw, which fills the grid again and may change what
    // this cell holds.
    const auto hero = cell.Data<HeroChoice>()->hero;
    const Vec3 from = cell.node().WorldPosition();
    if (!team_.Toggle(hero->Key())) return Toast("Auto_battleTeamFull_tips");
    Redraw();
    // If the tap took the hero out, find returns the end, so slot equals the number of keys and
    // nothing flies in.
    const auto slot = std::ranges::find(team_.keys(), hero->Key()) - team_.keys().begin();
    if (slot < std::ssize(team_.keys())) slots_->FlyIn(*hero, static_cast<int32_t>(slot), from);
  }
  void OnExhangeHeroPos(int32_t from, int32_t to) {
    if (team_.Swap(from, to)) Redraw();
  }

  // Somebody may stand in for a hero who is gone.
  void OnHeroes() {
    // An untouched draft follows the stored team, while an edited one is kept. DropGone changes
    // team_ alone, so losing a hero counts as a change that can be saved.
    if (!IsChanged()) saved_ = team_ = StoredTeam();
    team_.DropGone();
    Redraw();
  }
  void Redraw() {
    slots_->Show(team_, plan_, ItemInfo::ShowType::ST_Camp);
    const auto choices = ChoicesOf(Strongest());
    for (const auto& choice : choices) choice->chosen = team_.Holds(choice->hero->Key());
    heroes_->SetInfoList(choices, hero_);
    // Heroes are counted as keys less empty ones: 5 keys with 2 empty show 3.
    const auto free = std::ranges::count(team_.keys(), CommonFormation::kEmptySlot);
    part::ShowCount(count_, std::ssize(team_.keys()) - free, plan_.usable);
    save_->SetIsEnabled(IsChanged());
    // Compared with the draft and regardless of order: if the best team is A, B, C, a draft of C,
    // A, B hides the hint.
    better_->SetUiHidden(std::ranges::all_of(BestTeam().keys(), [this](int64_t key) {
      return key == CommonFormation::kEmptySlot || team_.Holds(key);
    }));
  }

  SlotPlan plan_;
  TeamDraft team_, saved_;
  Field<TeamRow> slots_{"lineUp"};
  Field<UISuperGrid> heroes_{"heroes"};
  Field<HeroChoiceCell> hero_{"hero"};
  Field<UILabel> count_{"heroCount"};
  Field<UIButton3> save_{"save"};
  Field<Node> better_{"better"};  // tells of a better team than the saved one
};

// The line-up as the arena opens it: closing the panel saves it without a question.
class ArenaLineUpPanel : public PanelOf<panels::ArenaLineUpPanel, LineUpEditor> {
 public:
  void OnOpen() override { Begin(); }
  // The panel closes without waiting for the answer, so the callback captures nothing of it. An
  // emptied team is not sent, and the stored one stays.
  void CloseClick() override {
    if (IsChanged() && !HasHeroes()) Toast("Id_Arena_FormationCannotBeEmpty");
    if (IsChanged() && HasHeroes())
      Send([](const RequestEnd& end) {
        if (end == RequestEnd::Done) Toast("SaveFormationSuccess");
      });
    ClosePanel();
  }
};

// The same for the club war, in which the saved team then defends the player's city.
class ClubWarLineUpPanel : public PanelOf<panels::ClubWarLineUpPanel, LineUpEditor> {
 public:
  void OnOpen() override { Begin(); }
  void CloseClick() override {
    if (!IsChanged()) return ClosePanel();
    AskAndClose();
  }

 protected:
  // The line-up that arrives here is the edited one, without the heroes of closed places that Send
  // adds to its message.
  void OnSaved(const LineUp& line_up) override {
    ClubWarDataCenter::SaveFormation(line_up);
    ClosePanel();
  }

 private:
  // Saving takes the same way as the button: an empty team is refused and the panel stays open,
  // and a successful save closes it through OnSaved. A refusal to save drops the draft.
  KXTask<> AskAndClose() {
    const auto asking = Ask(TextOf("ClubWar_SaveFormationTip"));
    const bool saves = co_await asking;
    if (saves) {
      OnSaveBtnClicked();
    } else {
      ClosePanel();
    }
  }
};

const PanelClass<ArenaLineUpPanel, &ArenaLineUpPanel::OnAutomaticSelectBtnClicked,
                 &ArenaLineUpPanel::OnRemoveAllBtnClicked, &ArenaLineUpPanel::OnSaveBtnClicked>
    kArenaLineUpPanel(panels::ArenaLineUpPanel);
const PanelClass<ClubWarLineUpPanel, &ClubWarLineUpPanel::OnAutomaticSelectBtnClicked,
                 &ClubWarLineUpPanel::OnRemoveAllBtnClicked, &ClubWarLineUpPanel::OnSaveBtnClicked>
    kClubWarLineUpPanel(panels::ClubWarLineUpPanel);
const PanelSample kArenaSample(panels::ArenaLineUpPanel, {.player = "veteran"});
const PanelSample kClubWarSample(panels::ClubWarLineUpPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::formation
