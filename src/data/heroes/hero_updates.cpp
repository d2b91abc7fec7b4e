/*
 * Merges the server's answers about heroes into heroDataList and by_key, which have to hold the
 * same heroes. A request first leaves a mark in the shared state; the hero list that answers it
 * uses the mark up, and so finds out which change to report to the screens. In that list a known
 * hero is updated and an unknown one added, and only after the last record are the order, the top
 * eight and the dots renewed. If a request fails, its callback takes the mark back.
 */
#include "data/heroes/hero_updates.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_follower.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_gear.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_reveal.h"
#include "data/heroes/hero_screens.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "data/heroes/hero_values.h"
#include "data/masters/master_levels.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data_types/HERO_DATA_LIST.h"
#include "engine/text.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/UIAwakeModelShowPanel.h"
#include "protocol/equip.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "tables/rows/base.h"
#include "tables/rules/heroes.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using Bean = HeroStore::Bean;

PerLogin<HeroState> hero_state;

// A screen that fails must not leave the rest of an answer unmerged.
template <class Screen, class Method, class... Arguments>
void TellHeroScreen(Method method, const Arguments&... arguments) {
  Guarded("hero screen", [&] { ScreenSlot<Screen>::Call(method, arguments...); });
}

// A mark of 0 means that none is set. Only the hero it was set for uses it up: with a mark of 7,
// key 8 gives false and leaves the 7 for a later record.
bool UseMark(int64_t& mark, int64_t key) {
  if (mark == 0 || mark != key) return false;
  mark = 0;
  return true;
}

// Takes a pointer to the member, not a reference to the mark, so that the callback looks the state
// up when it runs.
RequestEnded SetMark(int64_t HeroState::*mark, int64_t key) {
  HeroStore::State().*mark = key;
  return [mark, key](RequestEnd end) {
    // UseMark() compares the key first, so a late failure for hero 7 does not remove a mark set
    // for hero 8 in the meantime.
    if (end != RequestEnd::Done) UseMark(HeroStore::State().*mark, key);
  };
}

// Screens hear of a change while the hero still has its old record.
void UpdateOwnedHero(HeroData& hero, const Bean& record, const HeroTemplateVO& row) {
  const Bean before = hero.heroServerData;
  // Drops the whole record, not just its level, and leaves the marks standing: at level 20, a
  // record of level 19 changes nothing unless forceUpdate is set.
  if (record->forceUpdate == 0 && before->lv > record->lv) return;  // overtaken by a later level-up
  HeroState& state = HeroStore::State();
  if (before->lv < record->lv) HeroUpdates::HeroLevelledUp(before, record);
  // This comparison and the next one need the hero's old row, so both come before heroTmpl is
  // replaced.
  if (hero.heroTmpl->star != row.star) {
    HeroUpdates::HeroStarRaised(before, record);
    RolePort::Get().HeroStarChanged(row.star);
  }
  if (hero.heroTmpl != &row) RoleDataCenter::OnAddOwndHero(record->heroId);
  hero.heroTmpl = &row;
  if (UseMark(state.equipmentChangedHeroKey, record->key)) {
    // The attack is taken out together with its mark, so it cannot be reported a second time.
    const auto old_attack = static_cast<float>(std::exchange(state.equipmentChangedHeroKXAtk, 0));
    HeroUpdates::OnHeroEquipmentChanged(before, record, old_attack);
  }
  if (UseMark(state.advancedHeroHeorKey, record->key)) HeroUpdates::OnHeroAdvanced(before, record);
  if (UseMark(state.awakenHeroKey, record->key)) HeroUpdates::OnHeroAwakened(before, record);
  if (before->lv <= record->lv) masters::TellOfChange(*before, *record);  // a renewed hero has lost them all
  hero.heroServerData = record;
}

// Heroes that a request has announced and those of the first load come silently. During a battle a
// hero is put aside for the result; otherwise the reveal starts at once.
void AnnounceNewHero(const Bean& record, bool first_load) {
  HeroState& state = HeroStore::State();
  if (state.compoundedHeroCount > 0) return;
  if (first_load) return;
  if (GameStateManager::Instance().IsInBattle()) {
    state.newHeroFromBattle.push_back(record);
  } else {
    HeroReveal::OnHeroCompouned(record);
  }
}

void AddOwnedHero(const Bean& record, bool first_load) {
  AnnounceNewHero(record, first_load);
  // Also those that come without a reveal: the handbook shows them.
  constexpr int32_t kLent = 1;
  if (!first_load && record->isTrial != kLent) RoleDataCenter::OnAddOwndHero(record->heroId);
  HeroState& state = HeroStore::State();
  // List and map share one HeroData, so a change made through the key shows in the list as well.
  state.heroDataList.push_back(MakeShared<HeroData>(record));
  state.by_key.emplace(record->key, state.heroDataList.back());
  if (first_load) return;
  state.newGetHeroList.push_back(record->heroId);
  LogInfo("New Hero Source: ", record->sourceId);
}

void OnOwnedHeroesChanged() {
  // Set before the call, so that SortHeroList() finds the order marked as stale.
  HeroStore::State().order_stale = true;
  HeroOrder::SortHeroList();
  HeroOrder::UpdateTopEight();
  TouchDots(HeroDots::PvpHaveStrongHero);
  TouchDots(HeroDots::CheckMainCityHeroRP);
}

}  // namespace

HeroState& HeroStore::State() { return *hero_state; }

void HeroUpdates::OnHeroDetailedListReceived(const GC_HeroDetailedList_Show_Msg& msg) {
  const int32_t artifact_star = StaticDataCenter::GetConstVO()->artifact_Unlock_Star;
  for (const Bean& record : *msg.showHeroDetailedList) {
    const auto row = StaticDataCenter::GetHeroTemplate(record->heroId);
    // A hero without a table row is left out entirely, as the steps below need the row.
    if (!row) continue;
    // Asked for each record, not only when the star rises, so a hero beyond that star comes here
    // again with every list that holds him.
    if (row->star >= artifact_star && row->heroQuality == kLegendaryQuality)
      HeroGear::AwaitArtifactSlotEffect(record->key);
    if (const auto hero = HeroQueries::GetHeroDataByKey(record->key)) {
      UpdateOwnedHero(*hero, record, *row);
    } else {
      AddOwnedHero(record, msg.isInit != 0);
    }
    // Lowered only after the hero is merged. With 2 expected, the second still finds 1 and comes
    // silently, while a third finds 0 and gets a reveal.
    if (State().compoundedHeroCount > 0) --State().compoundedHeroCount;
  }
  OnOwnedHeroesChanged();
  TouchDots(HeroDots::FormationHeroCouldStrength);
  TouchDots(HeroDots::FormationHeroCouldAdvance);
  TouchDots(HeroDots::FormationCouldSendHero);
  TouchDots(HeroDots::FormationHeroCouldAwaken);
}

void HeroUpdates::OnHeroDecomposeListReceived(const GC_HeroDecomposeList_Msg& msg) {
  HeroState& state = State();
  for (const Shared<HeroDecompose>& gone : *msg.heroDecomposeList) {
    state.by_key.erase(gone->key);
    CommonFormation::LeaveAll(gone->key);
  }
  // Follows from the map, which has already lost the keys: if 6 goes from 5, 6 and 7, the list
  // drops whatever the map no longer holds. One pass is enough for any number of heroes, and the
  // rest stay in order, so nothing is sorted.
  std::erase_if(state.heroDataList, [&](const auto& hero) { return !state.by_key.contains(hero->Key()); });
  HeroOrder::UpdateTopEight();
  HeroFragments::RecalculateDebrisSortValue();
  TouchDots(HeroDots::FormationCouldSendHero);
  TouchDots(HeroDots::PvpHaveStrongHero);
  TouchDots(HeroDots::CheckMainCityHeroRP);
  Registered<HeroFollower>::Call(&HeroFollower::left);
}

// Takes the records as they are, even with a lower level, and uses up no marks. Heroes not in the
// store are skipped, not added.
void HeroUpdates::OnHeroResetListReceived(const GC_Hero_reset_Msg& msg) {
  for (const Bean& record : *msg.showHeroDetailedList) {
    const auto row = StaticDataCenter::GetHeroTemplate(record->heroId);
    const auto hero = HeroQueries::GetHeroDataByKey(record->key);
    if (!row || !hero) continue;
    hero->heroTmpl = row;
    hero->heroServerData = record;
  }
  OnOwnedHeroesChanged();
  Publish(EmDataType::HERO_DATA_LIST);
}

void HeroUpdates::OnHeroSkillDataReceived(const GC_HeroSkill_Show_Msg& msg) {
  // Replaces only the skills within the present record; level, star and the rest stay. The screen
  // is told even if the hero is not found.
  if (const auto hero = HeroQueries::GetHeroDataByKey(msg.heroKey))
    hero->heroServerData->heroSkillList = msg.heroSkillList;
  TellHeroScreen<HeroInfoScreen>(&HeroInfoScreen::OnHeroDataUpdated);
}

// True means that the request was sent, not that the heroes have come.
bool HeroUpdates::CompoundHero(int32_t debrisId, int64_t debrisKey, int32_t compoundNum) {
  const int32_t places = RoleDataCenter::GetHeroBagRemainNum();
  if (places < 1) {
    RoleDataCenter::ShowHeroBagBuy(true);
    return false;
  }
  // With 10 asked for and 4 places free, 4 are composed.
  compoundNum = std::min(compoundNum, places);
  HeronewCGMessage::CG_Compose_HeroInfo(compoundNum, debrisKey, true, [](RequestEnd end) {
    // Without this, the next heroes to come from elsewhere would lose their reveal.
    if (end != RequestEnd::Done) State().compoundedHeroId = State().compoundedHeroCount = 0;
  });
  State().compoundedHeroId = HeroOfFragment(debrisId);
  // The lowered number, since no more heroes than that will come.
  State().compoundedHeroCount = compoundNum;
  return true;
}

// The mark names no hero; it waits until FlushStrenthedHero() takes it.
void HeroUpdates::RaiseLevel(int64_t key, bool isAutomatic) {
  HeronewCGMessage::CG_LevelUp_HeroInfo(key, isAutomatic ? 1 : 0, true, [](RequestEnd end) {
    if (end != RequestEnd::Done) State().isPlayerStrenthedHero = false;
  });
  State().isPlayerStrenthedHero = true;
}

RequestEnded HeroUpdates::ExpectEquipmentChange(int64_t heroKey) {
  if (const auto hero = HeroQueries::GetHeroDataByHeroKey(heroKey)) {
    const HeroAttributeBean& record = *hero->heroServerData;
    // Worked out now, while the store still has the old record. A failed request need not clear
    // it, as it is read only once the key has matched.
    State().equipmentChangedHeroKXAtk =
        HeroValues::GetHeroKXAttack(record.heroId, record.stepLv, record.lv, heroKey, true);
  }
  return SetMark(&HeroState::equipmentChangedHeroKey, heroKey);
}

RequestEnded HeroUpdates::ExpectHeroes(int32_t count) {
  State().compoundedHeroCount = count;
  // Clears the count however the request ends, also on success, so only heroes that arrive before
  // that come silently.
  return [](const RequestEnd&) { State().compoundedHeroCount = 0; };
}

RequestEnded HeroUpdates::ExpectAdvance(int64_t heroKey) {
  return SetMark(&HeroState::advancedHeroHeorKey, heroKey);
}

RequestEnded HeroUpdates::ExpectAwakening(int64_t heroKey) {
  return SetMark(&HeroState::awakenHeroKey, heroKey);
}

// Forgets what earlier requests left behind, so that a newly opened panel does not report it. The
// marks for advancing and awakening stay.
void HeroUpdates::OnPanelOpened() {
  HeroState& state = State();
  state.compoundedHeroId = state.compoundedHeroCount = 0;
  state.isPlayerStrenthedHero = false;
  state.equipmentChangedHeroKey = 0;
}

void HeroUpdates::FlushStrenthedHero() {
  // The mark is cleared before the screen is told, so a second call does nothing.
  if (std::exchange(State().isPlayerStrenthedHero, false)) HeroStrengthed();
}

void HeroUpdates::HeroStrengthed() { TellHeroScreen<HeroInfoScreen>(&HeroInfoScreen::OnHeroStrengthed); }

void HeroUpdates::HeroLevelledUp(const Bean& before, const Bean& after) {
  TellHeroScreen<HeroInfoScreen>(&HeroInfoScreen::OnHeroLevelUp, before, after);
}

void HeroUpdates::HeroStarRaised(const Bean& before, const Bean& after) {
  TellHeroScreen<HeroInfoScreen>(&HeroInfoScreen::HeroStarRaised, before, after);
}

void HeroUpdates::OnHeroAdvanced(const Bean& before, const Bean& after) {
  TellHeroScreen<HeroInfoScreen>(&HeroInfoScreen::OnHeroAdvanced, before, after);
}

void HeroUpdates::OnHeroEquipmentChanged(const Bean& before, const Bean& after, float oldKXAtk) {
  TellHeroScreen<HeroInfoScreen>(&HeroInfoScreen::OnEquipmentChanged, before, after, oldKXAtk);
  // Guarded apart from the call before, so this screen hears of the change even if the other one
  // fails.
  TellHeroScreen<FormationScreen>(&FormationScreen::OnEquipmentChanged, before, after, oldKXAtk);
}

void HeroUpdates::OnHeroAwakened(const Bean& before, const Bean& after) {
  Open(panels::UIAwakeModelShowPanel, before, after);
}

}  // namespace game
