/*
 * Stores the hero teams of a login by tag, each with the power recorded for it. FormationOf finds
 * a team's entry or makes one on first use, and for a tag without a row in kFormationKinds it
 * reads the team kept on this device. SaveFormation stores first and restores the old team if the
 * server refuses; Receive takes what the server sends. total_power and highest_power are one pair
 * shared by the teams, which saves, loads and updates overwrite, so read them right after the call
 * that concerns the team. Halo results are held likewise, one for each side.
 */
#include "data/formation/common_formation.h"

#include <algorithm>
#include <map>

#include "core/lifetime.h"
#include "core/split.h"
#include "data/dots/dots.h"
#include "data/formation/saved_team.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data_types/BATTLE_FIELD_LEVEL_INFO.h"
#include "engine/format.h"
#include "engine/text.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/answers.h"
#include "protocol/arena.h"
#include "protocol/war.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/formation.h"
#include "tables/rules/halo.h"

namespace game {
namespace {

using F = CommonFormation;

// kFallsBack: while it is empty, the campaign's stands in.
enum FormationTrait { kPvp = 1, kFallsBack = 2 };
struct FormationKind {
  F::Tag tag;
  int32_t type = 0;
  int traits = 0;
};
// A tag missing here counts as a trial's, and its team is then kept on the device instead of being
// sent, so a mode that the server knows needs a row. Types go to the server as they stand. Lookups
// take the first match, so neither a tag nor a type other than 0 may appear twice.
constexpr FormationKind kFormationKinds[] = {
    {F::HangUpFormationTag, 1},
    {F::BattleFormationTag, 2},
    {F::PVPFormaionTag_NormalPVP, 3, kPvp},
    {F::PVPFormaionTag_Arena, 4, kPvp},
    {F::PVPFormaionTag_Mineral, 5, kPvp},
    {F::PVPFormationTag_ArenaNew, 8, kPvp},
    {F::DailyInstanceTag, 9, kFallsBack},
    {F::PVPClimbTowerTag, 10, kPvp | kFallsBack},
    {F::ClubBossFormationTag, 11, kPvp},
    {F::WorldBossFormationTag, 12, kPvp},
    {F::EliteCopyFormationTarget, 13, kFallsBack},
    {F::DoubleTowerFirstTeamTag, 15},
    {F::DoubleTowerSecondTeamTag, 16},
    {F::PVPFormationTag_MineralDefense, 101, kPvp},
    {F::PVPFormationTag_ArenaNewDefense, 102, kPvp},
    {F::AllStarFormationTag, 103},
    {F::CrossServAllStarFormationTag, 104, kPvp},
    {F::CrossArenaDefenceFormationTag_1, 111},
    {F::CrossArenaDefenceFormationTag_2, 112},
    {F::CrossArenaDefenceFormationTag_3, 113},
    {F::CrossArenaFightFormationTag_1, 114},
    {F::CrossArenaFightFormationTag_2, 115},
    {F::CrossArenaFightFormationTag_3, 116},
    {F::CrossAllianceDefenceFormationTag_1, 117},
    {F::CrossAllianceDefenceFormationTag_2, 118},
    {F::CrossAllianceDefenceFormationTag_3, 119},
    {F::CrossAllianceFightFormationTag_1, 120, kPvp},
    {F::PlaneWarFightFormationTag, 121},
    {F::PVPFormaionTag_EliteCopy, 0, kPvp | kFallsBack},
};
constexpr F::Tag kWholeRole = "";

struct StoredFormation {
  F::Keys keys;
  int64_t power = 0;
};
struct FormationState {
  std::map<std::string, StoredFormation, std::less<>> stored;
  int64_t total_power = 0, highest_power = 0;
  Halo own_halo, opposing_halo;
};
PerLogin<FormationState> formations;

// For an unlisted tag this gives a default row: type 0, no traits and a tag that does not match,
// which IsOfTrial relies on.
FormationKind KindOf(F::Tag tag) {
  return FirstWhere(kFormationKinds, [&](const FormationKind& kind) { return kind.tag == tag; });
}

int64_t PowerOf(std::span<const int64_t> keys) {
  int64_t power = 0;
  for (const int64_t key : keys) {
    if (const auto hero = HeroQueries::GetHeroDataByHeroKey(key)) power += hero->heroServerData->fightPower;
  }
  return power;
}

// The server has no place for a trial's own team, which is kept on this device until one of its heroes is
// gone.
bool IsOfTrial(F::Tag tag) { return KindOf(tag).tag != tag; }

// One hero who is gone voids the whole team. A piece that is not a number becomes an empty slot,
// so the heroes after it keep their places.
StoredFormation ReadTeamOfTrial(F::Tag tag) {
  StoredFormation team;
  const std::string keys = PlayerPreferEntries::TeamOfTrial.Get(tag);
  for (const std::string_view text : Split(keys, ',', EmptyPieces::Dropped)) {
    const int64_t key = ParseNumber<int64_t>(text).value_or(F::kEmptySlot);
    if (key != F::kEmptySlot && !HeroQueries::GetHeroDataByHeroKey(key)) return {};
    team.keys.push_back(key);
  }
  team.power = PowerOf(team.keys);
  return team;
}

// Empty slots are written too, so that places survive: {7, kEmptySlot, 9} becomes
// 7,-10000000000,9.
void KeepTeamOfTrial(F::Tag tag, std::span<const int64_t> keys) {
  std::string text;
  for (const int64_t key : keys) text += Join(text.empty() ? "" : ",", key);
  PlayerPreferEntries::TeamOfTrial.Set(tag, text);
}

// The reference stays valid while other tags are added, since std::map does not move its entries;
// SaveFormation depends on that. LeaveAll may erase a trial's entry, and a reference to it must
// not be used afterwards.
StoredFormation& FormationOf(F::Tag tag) {
  const auto found = formations->stored.find(tag);
  if (found != formations->stored.end()) return found->second;
  return formations->stored[std::string(tag)] = IsOfTrial(tag) ? ReadTeamOfTrial(tag) : StoredFormation();
}

// Places whose heroes are gone leave no team.
bool HasNobody(F::Tag tag) {
  return std::ranges::none_of(F::GetFormation(tag), [](int64_t key) { return key > 0; });
}

// With `numbered`, each record keeps the slot of its key, from 1.
std::vector<Shared<ArenaEmbattleInfo>> LineUpOf(std::span<const int64_t> keys, bool numbered) {
  std::vector<Shared<ArenaEmbattleInfo>> line_up;
  int32_t slot = 0;
  for (const int64_t key : keys) {
    // Counted before the check, so a gap keeps its number: heroes in the first and third slot get
    // 1 and 3.
    ++slot;
    const auto hero = HeroQueries::GetHeroDataByHeroKey(key);
    if (!hero) continue;
    auto entry = MakeShared<ArenaEmbattleInfo>();
    entry->index = numbered ? slot : 0;
    entry->heroKey = key;
    entry->heroId = hero->heroServerData->heroId;
    line_up.push_back(std::move(entry));
  }
  return line_up;
}

Halo& HaloOf(bool self) { return self ? formations->own_halo : formations->opposing_halo; }

void GC_Init_Battle_Array(const Shared<GC_Init_Battle_Array_Msg>& answer) {
  CommonFormation::Receive(answer->battleType, *answer->heroKeys);
}

// The first optional byte says which kind of formation was saved.
void GC_Change_Battle_Array(const Shared<GC_Change_Battle_Array_Msg>& answer) {
  if (!answer->optionalData || answer->optionalData->empty()) return;
  const int32_t type = answer->optionalData->front();
  if (type == F::ConvertTag(F::PVPFormationTag_MineralDefense) ||
      type == F::ConvertTag(F::PVPFormationTag_ArenaNewDefense)) {
    Toast("PvpFormationSaveSuccess");
  }
  for (const SavedTeam& mode : Registered<SavedTeam>::All()) {
    if (type == F::ConvertTag(mode.team)) mode.saved();
  }
}

const AnswerHandlers kFormationHandlers{GC_Init_Battle_Array, GC_Change_Battle_Array};

}  // namespace

int32_t CommonFormation::ConvertTag(Tag tag) { return KindOf(tag).type; }

CommonFormation::Tag CommonFormation::ConvertType(int32_t type) {
  // Type 0 is ruled out because the row of PVPFormaionTag_EliteCopy has it and would otherwise be
  // found.
  const auto received = [&](const FormationKind& kind) { return kind.type == type && type != 0; };
  return FirstWhere(kFormationKinds, received).tag;
}

bool CommonFormation::IsPvpFormation(Tag tag) { return KindOf(tag).traits & kPvp; }

void CommonFormation::SaveFormation(Tag tag, std::span<const int64_t> heroKeys, SentBy sender) {
  StoredFormation& formation = FormationOf(tag);
  const StoredFormation before =
      std::exchange(formation, {Keys(heroKeys.begin(), heroKeys.end()), PowerOf(heroKeys)});
  TouchDots(HeroDots::CheckMainCityHeroRP);
  formations->total_power = formation.power;
  // The highest only rises here: from 900, a team of 1000 lifts both it and the role's record to
  // 1000, and one of 800 changes neither.
  if (formations->highest_power < formation.power) {
    FormationOf(kWholeRole).power = formations->highest_power = formation.power;
  }
  if (tag == HangUpFormationTag) Publish(EmDataType::BATTLE_FIELD_LEVEL_INFO);
  if (tag == BattleFormationTag) ArenaCGMessage::CG_Arena_Embattle_Hero(LineUpOf(formation.keys, true), true);
  // The expedition's team for rivals has no place of its own on the server, which keeps it with the duels'.
  if (tag == PVPFormaionTag_EliteCopy) return SaveFormation(PVPFormaionTag_NormalPVP, heroKeys, sender);
  if (IsOfTrial(tag)) return KeepTeamOfTrial(tag, heroKeys);
  const int32_t type = ConvertTag(tag);
  if (type == 0 || sender == SentBy::ItsMode) return;
  WarCGMessage::CG_Change_Battle_Array(
      type, formation.keys, true,
      [tag = std::string(tag), before, saved = formation.keys](const RequestEnd& end) {
        // Undoes the save only if this team is still in place; a newer save made meanwhile must
        // not be overwritten by the older state.
        if (end != RequestEnd::Refused || GetFormation(tag) != saved) return;
        FormationOf(tag) = before;
        TouchDots(HeroDots::CheckMainCityHeroRP);
      });
}

void CommonFormation::Receive(int32_t formationType, std::span<const int64_t> heroKeys) {
  const Tag tag = ConvertType(formationType);
  if (tag.empty()) return;
  TouchDots(HeroDots::CheckMainCityHeroRP);
  if (heroKeys.empty()) return ClearFormation(tag);
  const int64_t power = PowerOf(heroKeys);
  FormationOf(tag) = {Keys(heroKeys.begin(), heroKeys.end()), power};
  if (power > 0) FormationOf(kWholeRole).power = power;
}

void CommonFormation::ClearFormation(Tag tag) {
  formations->total_power = formations->highest_power = 0;
  FormationOf(tag).keys.clear();
}

// A trial's team is dropped as a whole, and the next look at it reads the device again, where
// ReadTeamOfTrial refuses a team with a missing hero. Other teams keep their length: the key gives
// way to kEmptySlot, so the remaining heroes stay in their slots.
void CommonFormation::LeaveAll(int64_t heroKey) {
  std::erase_if(formations->stored, [&](const auto& each) {
    return IsOfTrial(each.first) && Contains(each.second.keys, heroKey);
  });
  for (auto& [tag, formation] : formations->stored) std::ranges::replace(formation.keys, heroKey, kEmptySlot);
}

std::optional<CommonFormation::Keys> CommonFormation::LoadFormation(Tag tag) {
  if (HasNobody(tag) && (KindOf(tag).traits & kFallsBack)) {
    const bool is_kept_there = tag == PVPFormaionTag_EliteCopy && !HasNobody(PVPFormaionTag_NormalPVP);
    tag = is_kept_there ? PVPFormaionTag_NormalPVP : BattleFormationTag;
  }
  auto keys = Load(tag);
  // The total is computed from the heroes as they are now, while the highest takes the recorded
  // power. With no team the total is 0 and the highest stays as it was.
  formations->total_power = keys ? PowerOf(*keys) : 0;
  if (keys) formations->highest_power = GetFormationPower(tag);
  return keys;
}

std::optional<CommonFormation::Keys> CommonFormation::Load(Tag tag) {
  return HasNobody(tag) ? std::nullopt : std::optional(GetFormation(tag));
}

// Refers into the store, where the next save of this tag changes it, so take a copy to keep the
// old keys.
const CommonFormation::Keys& CommonFormation::GetFormation(Tag tag) { return FormationOf(tag).keys; }

int32_t CommonFormation::GetFormationNum(Tag tag) {
  const Keys keys = LoadFormation(tag).value_or(Keys());
  return static_cast<int32_t>(std::ranges::count_if(keys, [](int64_t key) { return key > 0; }));
}

Shared<HeroData> CommonFormation::GetFormationFirstHeroData(Tag tag) {
  for (const int64_t key : LoadFormation(tag).value_or(Keys())) {
    if (key <= 0) continue;
    if (auto hero = HeroQueries::GetHeroDataByHeroKey(key)) return hero;
  }
  return nullptr;
}

int32_t CommonFormation::FormationHaveHeroNum(std::span<const int64_t> formation) {
  return static_cast<int32_t>(std::ranges::count_if(
      formation, [](int64_t key) { return HeroQueries::GetHeroDataByHeroKey(key) != nullptr; }));
}

int64_t CommonFormation::totalPower() { return formations->total_power; }
int64_t CommonFormation::highestPower() { return formations->highest_power; }
int64_t CommonFormation::GetFormationPower(Tag tag) { return FormationOf(tag).power; }

// With a role's record of 900 and a team recorded at 500, heroes now worth 950 raise the team's
// record to 950, while 880 leaves it at 500.
void CommonFormation::UpdateFormationPower(Tag tag) {
  StoredFormation& formation = FormationOf(tag);
  formations->total_power = PowerOf(formation.keys);
  if (formation.keys.empty()) return;
  formations->highest_power = GetFormationPower(kWholeRole);
  if (totalPower() > highestPower()) formation.power = totalPower();
}

bool CommonFormation::IsInDefFormationByTarget(Tag target, int64_t heroKey) {
  return Contains(GetFormation(target), heroKey);
}

// Sees only teams already in the store; a trial's team joins them when its tag is first looked up.
bool CommonFormation::IsInAnyTeam(int64_t heroKey) {
  return std::ranges::any_of(formations->stored, [&](const auto& each) {
    return each.first != HangUpFormationTag && Contains(each.second.keys, heroKey);
  });
}

Ptr<const AuroraTemplateVO> CommonFormation::CheckHaloEffectID(std::span<const int32_t> heroTempIDs,
                                                               bool self) {
  HaloOf(self) = FindHalo(heroTempIDs);
  return HaloOf(self).row;
}

int32_t CommonFormation::GetAuroraID(bool self) { return HaloOf(self).row ? HaloOf(self).row->ID : 0; }

int32_t CommonFormation::GetAuroraDarkNum(bool self) { return HaloOf(self).DarkLevel(); }

// An icon named halo at dark level 3 becomes halo_dark03; at level 0 the name stays plain, and
// without a halo it is empty.
std::string CommonFormation::GetAuroraIcon(bool self) {
  const Halo& halo = HaloOf(self);
  if (!halo.row) return "";
  if (halo.DarkLevel() <= 0) return std::string(halo.row->auroraIcon);
  return Format("{0}_dark{1:D2}", halo.row->auroraIcon, halo.DarkLevel());
}

std::vector<Shared<ArenaEmbattleInfo>> MUtils::MakeXYInfoToArenaEmbattleInfo(
    std::span<const int64_t> keysList) {
  return LineUpOf(keysList, false);
}

}  // namespace game
