/*
 * Holds the rules for putting a team together, apart from any panel. ModeRule tells what a mode
 * asks for, SlotPlan turns that and the player's progress into usable and locked places, and
 * TeamDraft keeps the hero keys while they are edited. A draft takes its number of slots when it
 * is made, so the plan has to be known first. WhyNot then judges mode, plan and draft together
 * before the team is saved. Nothing here writes a formation; the caller takes the keys from the
 * draft and does so.
 */
#include "features/formation/team_draft.h"

#include <algorithm>
#include <functional>

#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "data/mines/mineral_data_center.h"
#include "data/role/role_data_center.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/role.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"

namespace game::formation {
namespace {

using Formations = CommonFormation;
using Use = ModeRule::Use;
using Slots = ModeRule::Slots;
using Opponent = ModeRule::Opponent;
using Trial = ModeRule::TrialHeroes;

constexpr int64_t kEmpty = Formations::kEmptySlot;

constexpr int32_t kMines = 181, kArena = 188, kClimbingTower = 192;  // functions

void ShowMines() { MineralDataCenter::Refresh(MineralDataCenter::State().curPage); }

// Every other mode has the PvP slots, a fight at once and nothing special.
constexpr ModeRule kModeRules[] = {
    {.tag = Formations::BattleFormationTag,
     .use = Use::LineUp,
     .slots = Slots::Pve,
     .trial = Trial::NotAlone},
    {.tag = Formations::EliteCopyFormationTarget,
     .slots = Slots::Pve,
     .trial = Trial::NotAlone,
     .elite_copy = true},
    {.tag = Formations::HangUpFormationTag, .use = Use::Rest, .slots = Slots::Pve},
    {.tag = Formations::DailyInstanceTag, .trial = Trial::NotAlone},
    {.tag = Formations::CrossAllianceFightFormationTag_1, .trial = Trial::AskIfAlone, .garrison = true},
    {.tag = Formations::PVPFormaionTag_Mineral, .opponent = Opponent::Shown, .punished_function = kMines},
    {.tag = Formations::PVPFormationTag_MineralDefense, .use = Use::Duels, .saved = ShowMines},
    {.tag = Formations::PVPFormationTag_ArenaNew, .opponent = Opponent::Shown, .punished_function = kArena},
    {.tag = Formations::PVPFormationTag_ArenaNewDefense, .use = Use::Duels, .punished_function = kArena},
    {.tag = Formations::AllStarFormationTag, .use = Use::Duels},
    {.tag = Formations::CrossServAllStarFormationTag, .use = Use::Duels},
    {.tag = Formations::PVPClimbTowerTag,
     .opponent = Opponent::PowerHidden,
     .punished_function = kClimbingTower},
    {.tag = Formations::PVPFormaionTag_EliteCopy, .opponent = Opponent::PowerHidden},
    {.tag = Formations::WorldBossFormationTag, .opponent = Opponent::PowerHidden, .boss_buffs = true},
    {.tag = Formations::ClubBossFormationTag, .slots = Slots::Club, .opponent = Opponent::PowerHidden},
    {.tag = Formations::DoubleTowerFirstTeamTag, .opponent = Opponent::PowerHidden},
    {.tag = Formations::DoubleTowerSecondTeamTag, .opponent = Opponent::PowerHidden},
};

// The name of the first wave on the road ahead that brings more slots; empty if none does.
std::string NextSlotOpenWave(Ptr<const BattleNormalSetVO> wave, int32_t BattleNormalSetVO::*slots,
                             int32_t usable) {
  // Starts with the given wave itself. With 4 usable slots and waves that bring 4, 4 and 5, the
  // third is named; the loop also ends when no next wave is found.
  while (wave && (*wave).*slots <= usable)
    wave = BattleNormalSetVODataCenter::GetTemplateVO(wave->nextWaveID, false);
  return wave ? TextOf(wave->levelInfoName) : "";
}

}  // namespace

HeroList StrongestFirst() {
  HeroList heroes = HeroQueries::GetHeroData();
  // The sort is stable, so heroes of equal power keep the order in which they came.
  std::ranges::stable_sort(heroes, std::greater(),
                           [](const auto& hero) { return hero->heroServerData->fightPower; });
  return heroes;
}

TeamDraft::TeamDraft(Keys keys, int32_t slots) : keys_(std::move(keys)) {
  // Seven keys for 5 slots lose the last two; three keys get two empty slots behind them. A
  // negative number of slots counts as 0.
  keys_.resize(static_cast<size_t>(std::max(slots, 0)), kEmpty);
  DropGone();
}

void TeamDraft::DropGone() {
  std::ranges::replace_if(
      keys_, [](int64_t key) { return !HeroQueries::GetHeroDataByHeroKey(key); }, kEmpty);
}

bool TeamDraft::Holds(int64_t key) const { return Contains(keys_, key); }
// A team without slots counts as empty too, since 0 equals 0.
bool TeamDraft::IsEmpty() const { return CountFree() == std::ssize(keys_); }
int32_t TeamDraft::CountFree() const { return static_cast<int32_t>(std::ranges::count(keys_, kEmpty)); }

// With 7, empty, 9 in the slots, toggling 8 gives 7, 8, 9, and toggling 7 after that gives empty,
// 8, 9. On false the team is unchanged.
bool TeamDraft::Toggle(int64_t key) {
  if (Holds(key)) {
    std::ranges::replace(keys_, key, kEmpty);
    return true;
  }
  const auto free = std::ranges::find(keys_, kEmpty);
  if (free != keys_.end()) *free = key;
  return free != keys_.end();
}

bool TeamDraft::Swap(int32_t from, int32_t to) {
  // Equal slots give false as well, so a caller can skip the redraw for a card dropped on its own
  // place.
  if (!IsSlot(from) || !IsSlot(to) || from == to) return false;
  std::swap(keys_[from], keys_[to]);
  return true;
}

void TeamDraft::Put(int32_t slot, int64_t key) {
  if (!IsSlot(slot)) return;
  // The hero's old slot is cleared before the new one is written; the other way round he would be
  // wiped out of both. Whoever stood in the slot leaves the team. Putting kEmptySlot changes no
  // other slot and just frees this one.
  std::ranges::replace(keys_, key, kEmpty);
  keys_[slot] = key;
}

ModeRule ModeRule::Of(Formations::Tag tag) {
  return FirstWhere(kModeRules, [&](const ModeRule& rule) { return rule.tag == tag; });
}

// The steps build on each other: a trial may change the number of places, the elite copy starts
// from that number and replaces the condition, and usable is capped by the result.
SlotPlan SlotPlan::Of(const ModeRule& mode, int32_t trial) {
  const auto settings = StaticDataCenter::GetConstVO();
  SlotPlan plan{.shown = settings->squad_max_num};
  if (trial != 0) {
    plan.shown = std::max(TeamRulesPort::Get().TrialTeamSize(trial, plan.shown), 1);
    plan.condition = TeamRulesPort::Get().TrialCondition(trial);
  }
  if (mode.elite_copy) {
    plan.shown = std::max(TeamRulesPort::Get().EliteTeamSize(plan.shown), 1);
    plan.condition = TeamRulesPort::Get().EliteCondition();
  }
  // No caption is set here, so LockOf gives this same tip for each locked place.
  if (mode.slots == Slots::Club) {
    plan.usable = std::min(settings->squad_club_limit_num, plan.shown);
    plan.lock_tip = TextOf("club_boss_limit");
    return plan;
  }
  // The chosen column serves both for the slots open now and for the search for the wave that
  // opens more, so the two agree.
  const auto slots = mode.slots == Slots::Pve ? &BattleNormalSetVO::pvePlayer : &BattleNormalSetVO::pvpPlayer;
  const auto furthest = StaticDataCenter::GetBattleNormalTemplate(RoleDataCenter::War().maxWave);
  // Without a furthest wave no slot is usable, and no next wave is named.
  plan.usable = furthest ? std::min((*furthest).*slots, plan.shown) : 0;
  const std::string wave = NextSlotOpenWave(furthest, slots, plan.usable);
  plan.lock_caption = wave.empty() ? "" : TextOf("Formation_AtWave", wave);
  plan.lock_tip = wave.empty() ? TextOf("Formation_SizeHere", plan.usable) : TextOf("OpenAtWavePVE", wave);
  return plan;
}

// With 5 usable, slot 4 has no lock, slot 5 is the first locked one and gets the full text, and
// slot 6 gets the general one. Texts in locks go before both. The first test also keeps the
// subtraction from going below zero.
SlotPlan::Lock SlotPlan::LockOf(int32_t slot) const {
  if (slot < usable) return {};
  const auto beyond = static_cast<size_t>(slot - usable);
  if (beyond < locks.size()) return {locks[beyond], locks[beyond]};
  if (beyond == 0) return {lock_tip, lock_caption};
  return {lock_caption.empty() ? lock_tip : TextOf("EquipDetailPanel_btn04"), ""};
}

SlotPlan SlotPlan::OfLineUp(int32_t roleLevel) {
  const auto levels = PlayerExpTemplateVODataCenter::All();
  // The longest row that any level allows sets how many places are shown; an empty table gives 0.
  const auto most = std::ranges::max_element(levels, {}, &PlayerExpTemplateVO::pvpPlayer);
  SlotPlan plan{.shown = most == levels.end() ? 0 : most->pvpPlayer};
  const auto level = StaticDataCenter::GetPlayerExpTemplateVO(roleLevel);
  plan.usable = level ? level->pvpPlayer : 0;
  plan.lock_tip = TextOf("Formation_SizeOfDuels", plan.usable);
  // Takes the first row with more places, so the table must be in rising order of level. With 5
  // usable and rows of 5 at level 10, 6 at 20 and 7 at 30, level 20 is named. If no row has more,
  // the tip set above stays.
  for (const PlayerExpTemplateVO& row : levels) {
    if (row.pvpPlayer <= plan.usable) continue;
    plan.lock_caption = TextOf("Formation_AtLevel", row.lv);
    plan.lock_tip = TextOf("Formation_OpensAtLevel", row.lv);
    break;
  }
  return plan;
}

SlotPlan SlotPlan::OfWholeLineUp() {
  SlotPlan plan = OfLineUp(RoleDataCenter::GetLevel());
  SlotPlan stages = Of(ModeRule::Of(Formations::BattleFormationTag));
  plan.shown = StaticDataCenter::maxFormationSize();
  // If duels allow 5 heroes and stages 7, two places count only in stages. Where stages allow
  // fewer, the difference is held at 0.
  plan.only_stages = std::max(0, stages.usable - plan.usable);
  // The stages' texts are used only when no place is for stages alone and no level ahead opens
  // another.
  if (plan.only_stages > 0 || !plan.lock_caption.empty()) return plan;
  plan.lock_tip = std::move(stages.lock_tip);
  plan.lock_caption = std::move(stages.lock_caption);
  return plan;
}

TeamSum SumOf(const TeamDraft& team) {
  TeamSum sum;
  for (const int64_t key : team.keys()) {
    const auto hero = HeroQueries::GetHeroDataByHeroKey(key);
    // Empty slots add no id, so the size of heroIds is the number of heroes in the team.
    if (!hero) continue;
    sum.power += hero->heroServerData->fightPower;
    sum.heroIds.push_back(hero->heroServerData->heroId);
  }
  return sum;
}

int32_t CountCovered(const TeamCondition& condition, const TeamDraft& team) {
  return static_cast<int32_t>(std::ranges::count_if(team.keys(), [&](int64_t key) {
    const auto hero = HeroQueries::GetHeroDataByHeroKey(key);
    return hero && hero->heroTmpl && condition.Covers(*hero->heroTmpl);
  }));
}

std::string TextOfCondition(const TeamCondition& condition) {
  constexpr struct {
    int32_t kind, value;
    std::string_view key;
  } kTexts[] = {
      {TeamCondition::kCamp, 1, "hero_battle_limit03"},  {TeamCondition::kCamp, 2, "hero_battle_limit04"},
      {TeamCondition::kCamp, 3, "hero_battle_limit05"},  {TeamCondition::kCamp, 4, "hero_battle_limit06"},
      {TeamCondition::kCamp, 5, "hero_battle_limit07"},  {TeamCondition::kType, 32, "hero_battle_limit08"},
      {TeamCondition::kType, 33, "hero_battle_limit09"}, {TeamCondition::kType, 34, "hero_battle_limit10"}};
  for (const auto& text : kTexts) {
    if (text.kind == condition.kind && text.value == condition.value) return TextOf(text.key, condition.max);
  }
  // WhyNot passes over a condition that gets no text, because an empty answer there means that the
  // team can be saved.
  return "";
}

bool HasOnlyTrialHeroes(const TeamDraft& team) {
  // Empty slots pass the test, so one lent hero among empty slots gives true. A team of nobody
  // would pass as well, hence the check before it.
  return !team.IsEmpty() && std::ranges::all_of(team.keys(), [](int64_t key) {
    const auto hero = HeroQueries::GetHeroDataByHeroKey(key);
    return !hero || hero->IsTrial();
  });
}

// The first reason found is the one told: debt, then the condition, then an empty team, then
// nobody but lent heroes. Trial::AskIfAlone gives no reason here.
std::string WhyNot(const ModeRule& mode, const SlotPlan& plan, const TeamDraft& team) {
  if (mode.punished_function != 0 && RoleDataCenter::IsClosedByDebt(mode.punished_function))
    return TextOf("diamondNegativeNumber1");
  // Reaching the maximum is allowed: with a max of 3, three covered heroes pass and a fourth is
  // refused.
  if (plan.condition && CountCovered(*plan.condition, team) > plan.condition->max) {
    if (std::string text = TextOfCondition(*plan.condition); !text.empty()) return text;
  }
  if (team.IsEmpty()) return TextOf("Auto_battleTeam_tips");
  return mode.trial == Trial::NotAlone && HasOnlyTrialHeroes(team) ? TextOf("heroTryOut33") : "";
}

}  // namespace game::formation
