/*
 * Runs the screen on which the player arranges his main team. Everything on show is read from the
 * formation stored in ArenaDataCenter: Redraw takes a fresh copy, works out which places are
 * usable, and fills the row, the dots, the counts and the hero display. An edit alters a TeamDraft
 * copy and passes it to Change, which stores it, redraws, and returns the handler that puts the
 * former team back on a refusal. Places count from 0 here but from 1 in the store and in requests,
 * so each crossing adds or takes one.
 */
#include "data/arena/arena_data_center.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_screens.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/EQUIP_IN_SLOT.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/HeroSlotState.h"
#include "data_types/ORNAMENT_IN_SLOT.h"
#include "features/formation/hero_display.h"
#include "features/formation/public/formation.h"
#include "features/formation/team_cells.h"
#include "features/guide/public/mount_point.h"
#include "framework/anim/part_motions.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/FormationPanel.h"
#include "protocol/clubfight.h"
#include "shell/ask.h"
#include "shell/pop_tips.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/static_data_center.h"
#include "widgets/parts/show_count.h"

namespace game::formation {
namespace {

// Builds a new draft on each call, so a caller may alter it freely; nothing reaches the store
// before StoreLineUp. Places that the store does not mention stay kEmptySlot.
TeamDraft StoredLineUp() {
  TeamDraft::Keys keys(static_cast<size_t>(StaticDataCenter::maxFormationSize()),
                       CommonFormation::kEmptySlot);
  for (const auto& entry : ArenaDataCenter::GetMyFormation()) {
    // Stored positions count from 1: with ten places, 1 goes to keys[0] and 10 to keys[9]. An
    // index of 0 or 11 would write outside the vector, so it is only logged.
    if (entry->index >= 1 && entry->index <= std::ssize(keys)) {
      keys[entry->index - 1] = entry->heroKey;
    } else {
      LogInfo("Invalide positon: ", entry->index);
    }
  }
  return {keys, static_cast<int32_t>(keys.size())};
}

void StoreLineUp(const TeamDraft& team) {
  if (team.keys() != StoredLineUp().keys()) ArenaDataCenter::SetMyFormation(team.keys());
}

}  // namespace

// The player's main team. Its arguments are the position to select, from 1, and whether it is for the club
// war. The store is its only model: a change goes there at once, and is taken back if the server does not
// accept it.
class FormationPanel : public PanelOf<panels::FormationPanel>, FormationScreen, LineUpScreen {
 public:
  void OnOpen(int32_t place, bool forClubWar) override {
    // Position 3 becomes place 2, and 0 becomes place 0. The upper end is limited by Redraw, once
    // the number of usable places is known.
    selected_ = std::max(0, place - 1);
    openForClubWar_ = forClubWar;
    Keep(ScreenSlot<FormationScreen>::Fill(*this));
    Keep(ScreenSlot<LineUpScreen>::Fill(*this));
    lineUpCtrl->onTap = {this, &FormationPanel::OnHeroUpItemClicked};
    lineUpCtrl->onMove = {this, &FormationPanel::OnExhangeHeroPos};
    // With no hero held, the first ShowHero cannot take its hero for one already on show, so it
    // does not play a power change counted from 0.
    heroAttributeCtrl->SetData(nullptr);
    Redraw();
    constexpr int32_t kFirstPlaceGuide = 70080101;
    for (const Ref<TeamSlot>& slot : lineUpCtrl->slots())
      guide::BindUIObject(slot->portrait->node(), kFirstPlaceGuide + slot->index);
    Watch(EmDataType::HERO_DATA_LIST, &FormationPanel::Redraw);
    Watch(EmDataType::EQUIP_IN_SLOT, &FormationPanel::Redraw);
    Watch(EmDataType::ORNAMENT_IN_SLOT, &FormationPanel::Redraw);
    Listen(EmDataType::HeroSlotState, &FormationPanel::OnHeroSlotStateUpdate);
    HeronewCGMessage::CG_Open_Hero_Index(true);
    // The handler ignores how the request ended and redraws from whatever the store holds by then.
    ArenaDataCenter::RequestArenaEmbattle(true, {&Scope(), [this](const RequestEnd&) { Redraw(); }});
  }
  // ShowHero skips an unchanged hero while the panel is not active, so what changed in the
  // meantime is caught up here.
  void OnResume() override { Redraw(); }
  void OnPause() override { fightPowerChangeAnima->Stop(); }

  void CloseClick() override {
    if (!openForClubWar_) return ClosePanel();
    OfferToSubmit();
  }

 private:
  // Both answers close the panel; only consent sends the team to the club war. Declining undoes no
  // edit, since each one went to the store when it was made.
  KXTask<> OfferToSubmit() {
    const auto asking = Ask({.text = TextOf("ClubWar_SaveFormationTip"),
                             .okText = TextOf("ClubWar_Ok"),
                             .cancelText = TextOf("ClubWar_Cancel")});
    const bool submits = co_await asking;
    if (submits) ClubfightCGMessage::CG_Club_Fight_Embattle_Hero(true);
    ClosePanel();
  }
  void UpHero(const Shared<HeroData>& data) override {
    if (selected_ >= plan_.usable) return;
    TeamDraft team = StoredLineUp();
    // The selection moves to the place that the hero will get, so the redraw within Change already
    // shows him.
    selected_ = NextPlace(team);
    // Whoever only fought in stages gives his place to the hero whom he replaces.
    if (const int32_t place = PlaceOf(team, data->Key()); place >= plan_.usable && IsTaken(team, selected_))
      return Exchange(team, selected_, place);
    team.Put(selected_, data->Key());
    // Change runs while the arguments are evaluated, so the store and the panel have the new team
    // before the request is sent.
    HeronewCGMessage::CG_Change_Hero(selected_ + 1, data->Key(), true, Change(team));
  }
  // A hero who stands in a place beyond the usable ones, for stages only, counts as not held and
  // can still be put up.
  bool Holds(int64_t hero) const override {
    const int32_t place = PlaceOf(StoredLineUp(), hero);
    return place >= 0 && place < plan_.usable;
  }
  // Asks NextPlace just as UpHero does, so the answer is the hero whom UpHero would push out. If a
  // free place would be used, the key looked up is kEmptySlot.
  Shared<HeroData> Replaced() const override {
    if (selected_ >= plan_.usable) return nullptr;
    const TeamDraft team = StoredLineUp();
    return HeroQueries::GetHeroDataByHeroKey(team.keys()[static_cast<size_t>(NextPlace(team))]);
  }
  static int32_t PlaceOf(const TeamDraft& team, int64_t hero) {
    return IndexWhere(team.keys(), [hero](int64_t key) { return key == hero; });
  }
  static bool IsTaken(const TeamDraft& team, int32_t place) {
    return place < std::ssize(team.keys()) && team.keys()[place] != CommonFormation::kEmptySlot;
  }
  // The selected place, unless somebody stands there while another one is free.
  int32_t NextPlace(const TeamDraft& team) const {
    // With six usable places, place 1 selected and taken and place 3 the first free one, the
    // result is 3. If all six are taken, or place 1 itself is free, it stays 1.
    const auto places = std::span(team.keys()).first(static_cast<size_t>(plan_.usable));
    const auto free = std::ranges::find(places, CommonFormation::kEmptySlot);
    return IsTaken(team, selected_) && free != places.end() ? static_cast<int32_t>(free - places.begin())
                                                            : selected_;
  }
  void PlayFightPowerAnima() override { Redraw(); }
  void OnServerReceivedChangeHero() override { PlayEffect(selected_); }
  void OnEquipmentChanged(const Bean& before, const Bean& after, float oldKXAtk) override {
    if (isUIActive()) heroAttributeCtrl->OnEquimentChanged(*before, *after, TruncTo<int32_t>(oldKXAtk));
  }

  // A tap on a locked place only tells why it is locked. The selection stays, so it keeps pointing
  // at a usable place.
  void OnHeroUpItemClicked(int32_t slot) {
    if (slot >= plan_.usable) return UIPopTipsManager::PopText(plan_.LockOf(slot).tip);
    selected_ = slot;
    Redraw();
  }
  // A hero can only change places with another hero, also with one who only fights in stages.
  void OnExhangeHeroPos(int32_t dragged, int32_t target) {
    if (const TeamDraft team = StoredLineUp(); IsTaken(team, target)) Exchange(team, dragged, target);
  }
  // If Swap declines, nothing is stored or sent. The request names the target first, and counts
  // from 1: a move from place 0 to place 2 sends 3, then 1.
  void Exchange(TeamDraft team, int32_t from, int32_t to) {
    if (team.Swap(from, to)) HeronewCGMessage::CG_Exchange_Hero_Index(to + 1, from + 1, true, Change(team));
  }
  void OnHeroSlotStateUpdate(const Shared<GC_Open_Hero_Index_Msg>& opened) {
    if (!opened) return;
    for (const int32_t position : ItemsOf(opened->indexs)) PlayEffect(position - 1);
  }

  // Returns what is to follow the change's request.
  RequestEnded Change(const TeamDraft& team) {
    // The old keys must be read before StoreLineUp overwrites them, as the handler restores from
    // this copy. It holds a Ref to the panel because the answer may come after closing: the store
    // is restored in any case, the panel redrawn only if it is still there and active.
    const TeamDraft before = StoredLineUp();
    StoreLineUp(team);
    Redraw();
    return [before, panel = Ref<FormationPanel>(this)](const RequestEnd& end) {
      if (end != RequestEnd::Refused) return;
      StoreLineUp(before);
      if (panel && panel->isUIActive()) panel->Redraw();
    };
  }

  void Redraw() {
    const TeamDraft team = StoredLineUp();
    plan_ = SlotPlan::OfWholeLineUp();
    // With six usable places, a selection of 7 becomes 5. With none it becomes 0, which is why
    // users of selected_ also compare it with plan_.usable.
    selected_ = std::max(std::min(selected_, plan_.usable - 1), 0);
    lineUpCtrl->Show(team, plan_, ItemInfo::ShowType::ST_Camp);
    lineUpCtrl->Select(selected_);
    const auto states = HeroDots::SlotStates(ArenaDataCenter::GetMyFormation(), plan_.shown, plan_.usable,
                                             HeroQueries::GetHeroDataCount());
    int32_t free = 0;
    for (int32_t slot = 0; slot < plan_.usable; ++slot) {
      const auto hero = HeroQueries::GetHeroDataByHeroKey(team.keys()[slot]);
      // A dot on a taken place means that its hero can grow or wear better gear; on an empty one,
      // that a hero can be put there. The states count places from 1, hence slot + 1.
      const bool could_improve = hero && (CouldGrow(hero) || HeroDots::HasBetterGear(*hero));
      const bool could_be_filled = !hero && states[slot + 1] == HeroDots::kSlotCanTakeHero;
      lineUpCtrl->slots()[slot]->dot->SetActive(could_improve || could_be_filled);
      free += !hero;
    }
    part::ShowCount(duellists, plan_.usable - free, plan_.usable);
    const int32_t in_stages = plan_.usable + plan_.only_stages;
    // The minimum keeps the count within the places that stages use: 10 shown, 2 free and 7 for
    // stages gives 7 of 7, not 8.
    part::ShowCount(stageHeroes, std::min(plan_.shown - team.CountFree(), in_stages), in_stages);
    ShowHero(plan_.usable > 0 ? HeroQueries::GetHeroDataByHeroKey(team.keys()[selected_]) : nullptr);
  }

  // Only a change of the shown hero's power is animated, not a change of the selection.
  void ShowHero(const Shared<HeroData>& hero) {
    const bool is_same = hero && hero == heroAttributeCtrl->GetHeroData();
    // Leaves curFightPower_ untouched too, so a gain made while the panel is inactive is animated
    // on return: 1000 remembered and 1200 found plays 200.
    if (is_same && !isUIActive()) return;
    heroAttributeCtrl->SetData(hero);
    const int64_t before = std::exchange(curFightPower_, hero ? hero->heroServerData->fightPower : 0);
    if (is_same && before != curFightPower_) fightPowerChangeAnima->Play(curFightPower_ - before);
  }

  // Positions from a server message arrive here unchecked, so one outside the row is ignored.
  void PlayEffect(int32_t slot) {
    if (slot >= 0 && slot < std::ssize(lineUpCtrl->slots()))
      lineUpCtrl->slots()[slot]->portrait->node().GetComponent<PartsAnimationCtrl>()->ResetAnimation();
  }

  Field<TeamRow> lineUpCtrl{"lineUpCtrl"};
  Field<UILabel> duellists{"duellists"}, stageHeroes{"stageHeroes"};
  Field<FormationPanelHeroAttributeCtrl> heroAttributeCtrl{"heroAttributeCtrl"};
  Field<FightPowerChangeAnimation> fightPowerChangeAnima{"fightPowerChangeAnima"};

  SlotPlan plan_;
  int32_t selected_ = 0;
  // Power of the hero at his last display. It is kept apart because the same HeroData object may
  // by now carry a new value.
  int64_t curFightPower_ = 0;
  bool openForClubWar_ = false;
};

static const PanelClass<FormationPanel> kLineUpPanel(panels::FormationPanel);
static const PanelSample kLineUpSample(panels::FormationPanel, {.player = "veteran"});

}  // namespace game::formation
