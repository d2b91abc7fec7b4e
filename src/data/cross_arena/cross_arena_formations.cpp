/*
 * Loads the saved formations of the arena, lets the editor change them and sends them back.
 * LoadFormations() has to come first: it sets curMaxFormationNum, the number of unlocked slots
 * that the other functions compare with, and unless it only checks, it places a working copy in
 * the state. The editing functions change that copy in place through WorkingCopy(), and nothing is
 * stored until SaveFormationToServer() has the server's agreement. The rules about the last hero
 * are kept by the editing functions themselves.
 */
#include <algorithm>

#include "data/cross_arena/cross_arena_data_center.h"
#include "data/formation/common_formation.h"
#include "data/formation/lineup_guards.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/items/item_entry.h"
#include "data/items/item_helpers.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data_types/CrossArenaSetCurTeamIndex.h"
#include "enums/items.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/cross_arena.h"

namespace game {
namespace {

constexpr int32_t kFirstDefenceType = 111, kFirstAttackType = 114;  // of three battle types each

// Empty until the editor has loaded it.
std::span<FormationData> WorkingCopy() {
  // The span looks into the vector that the state owns, so it must not be held across a
  // LoadFormations() that replaces the copy.
  const auto copy = CrossArenaDataCenter::State().allFormationDatas;
  return copy ? copy->allFormations : std::span<FormationData>();
}

int32_t HeroesIn(const HeroList& slots) {
  return static_cast<int32_t>(std::ranges::count_if(slots, [](const auto& hero) { return hero != nullptr; }));
}

int32_t SlotOf(const FormationData& formation, const HeroData& wanted) {
  // Compares keys, not pointers, so the hero is found even if the caller holds another record of
  // it. The result is negative if it isn't there.
  return IndexWhere(formation.heroList,
                    [&](const auto& hero) { return hero && hero->Key() == wanted.Key(); });
}

int32_t FirstEmptySlot(const FormationData& formation) {
  return IndexWhere(formation.heroList, [](const auto& hero) { return !hero; });
}

bool HasFreeSlot(const FormationData& formation) {
  // An empty slot beyond the limit is locked, not free. With 5 slots unlocked, a first gap at
  // index 4 counts, but one at index 5 doesn't.
  const int32_t slot = FirstEmptySlot(formation);
  return slot >= 0 && slot < CrossArenaDataCenter::State().curMaxFormationNum;
}

// Empty slots are kept as kEmptySlot, so the heroes behind a gap don't move forward.
CommonFormation::Keys KeysOf(const FormationData& formation) {
  CommonFormation::Keys keys;
  for (const auto& hero : formation.heroList)
    keys.push_back(hero ? hero->Key() : CommonFormation::kEmptySlot);
  return keys;
}

}  // namespace

Shared<AllFormationDatas> CrossArenaDataCenter::LoadFormations(ArenaFormationType dataType, bool isCheck) {
  // Without the main data the score is taken as 0. The limit is set before the loop because
  // CorrectionFormation() reads it, and it changes even when the caller only checks.
  const auto season = State().crossArenaMainPanelData;
  const auto dan = GetDanInfoByScore(season ? season->point : 0);
  State().curMaxFormationNum = dan ? dan->heroNumber : 0;

  const auto datas = MakeShared<AllFormationDatas>();
  datas->type = dataType;
  const int32_t first = dataType == ArenaFormationType::DEFENSE ? kFirstDefenceType : kFirstAttackType;
  for (int32_t type = first; type < first + groundNumber; ++type) {
    // A formation that hasn't been saved takes the same way as one without keys.
    const auto saved = CommonFormation::LoadFormation(CommonFormation::ConvertType(type));
    const auto keys = CorrectionFormation(saved.value_or(CommonFormation::Keys()));
    datas->allFormations.push_back({type, GetHeroDatas(keys)});
  }
  datas->selfHeros = MUtils::SortHeroList(HeroQueries::GetHeroData());
  // A mere check leaves the working copy alone, so it can run while the player is editing.
  if (!isCheck) State().allFormationDatas = datas;
  return datas;
}

std::vector<int64_t> CrossArenaDataCenter::CorrectionFormation(std::span<const int64_t> formation) {
  return FitLineUp(formation, State().curMaxFormationNum, maxFormationNum);
}

HeroList CrossArenaDataCenter::GetHeroDatas(std::span<const int64_t> heroKeys) {
  HeroList heroes;
  // Gives one entry for each key, so the places of the result match those of the keys.
  for (const int64_t key : heroKeys) heroes.push_back(HeroQueries::GetHeroDataByHeroKey(key));
  return heroes;
}

Shared<ItemInfo> CrossArenaDataCenter::PackageData(const Shared<HeroData>& data, int32_t index,
                                                   bool isCheckOnFormation) {
  const auto item = MUtils::MakeItemInfo(data ? data->Key() : 0, EItemType::Hero, 0);
  if (data) {
    if (!isCheckOnFormation) return item;
    item->stanceType = ItemInfo::StanceType::HeroListStance;
    item->isOnFormation = IsOnFormationByHero(*data);
    return item;
  }
  // `index` counts from 0 while LowerScore() counts from 1. With 5 slots unlocked, index 5 is the
  // first locked one and shows the score for slot 6.
  const bool locked = index >= State().curMaxFormationNum;
  item->SetEmpty();
  item->heroType = locked ? ItemInfo::HeroType::UnOpen : ItemInfo::HeroType::None;
  item->customTips = locked ? TextOf("crossArena96") : "";
  if (locked) item->customLockTips = std::to_string(LowerScore(index + 1));
  return item;
}

int32_t CrossArenaDataCenter::LowerScore(int32_t formationIndex) {
  // Takes the first row in table order that allows enough heroes, so this is the lowest such score
  // as long as the rows rise. It is 0 if no dan allows that many.
  for (const CrossArenaCodeTemplateVO& dan : CrossArenaCodeTemplateVODataCenter::All()) {
    if (dan.heroNumber >= formationIndex) return dan.codeLower;
  }
  return 0;
}

bool CrossArenaDataCenter::IsEmptyFormation(const HeroList& heroList, int32_t target) {
  return HeroesIn(heroList) <= target;
}

// Every ground needs a hero of its own: formations with 8, 1 and 0 heroes count as two and aren't
// enough.
bool CrossArenaDataCenter::IsCanFight(const AllFormationDatas& datas) {
  const auto manned = [](const FormationData& formation) { return HeroesIn(formation.heroList) > 0; };
  return std::ranges::count_if(datas.allFormations, manned) >= groundNumber;
}

bool CrossArenaDataCenter::CheckEmptyFormation() {
  for (const ArenaFormationType kind : {ArenaFormationType::FIGHT, ArenaFormationType::DEFENSE}) {
    // The load happens before HasFreeSlot() runs, which relies on the limit that it sets.
    if (std::ranges::any_of(LoadFormations(kind, true)->allFormations, HasFreeSlot)) return true;
  }
  return false;
}

bool CrossArenaDataCenter::IsInCrossArenaFormation(int64_t heroKey) {
  // The two ranges adjoin, 111 to 113 and 114 to 116, so one loop covers both kinds. Moving them
  // apart would make it visit types in between.
  for (int32_t type = kFirstDefenceType; type < kFirstAttackType + groundNumber; ++type) {
    if (CommonFormation::IsInDefFormationByTarget(CommonFormation::ConvertType(type), heroKey)) return true;
  }
  return false;
}

std::string CrossArenaDataCenter::CalcMyHaloEffectID(const HeroList& heroData) {
  std::vector<int32_t> ids;
  for (const auto& hero : heroData) {
    if (hero && hero->heroTmpl) ids.push_back(hero->heroTmpl->heroID);
  }
  // GetAuroraIcon() isn't given the heroes, so the ids have to be handed over first.
  CommonFormation::CheckHaloEffectID(ids, true);
  return CommonFormation::GetAuroraIcon(true);
}

bool CrossArenaDataCenter::IsOnFormationByHero(const HeroData& data) {
  return std::ranges::any_of(WorkingCopy(),
                             [&](const auto& formation) { return SlotOf(formation, data) >= 0; });
}

void CrossArenaDataCenter::TakeHeroOut(const HeroData& data) {
  for (FormationData& formation : WorkingCopy()) {
    const int32_t slot = SlotOf(formation, data);
    if (slot < 0) continue;
    // A formation with one hero keeps it, and the player is told why.
    if (IsEmptyFormation(formation.heroList, 1)) return Toast("crossArena105");
    formation.heroList[slot] = nullptr;
    return;
  }
}

void CrossArenaDataCenter::ToggleHero(const Shared<HeroData>& data, int32_t curSelectIndex) {
  // A hero who is already placed is taken out wherever he stands, even if another formation is
  // selected.
  if (IsOnFormationByHero(*data)) return TakeHeroOut(*data);
  const auto formations = WorkingCopy();
  int32_t index = curSelectIndex;
  if (index < 0 || index >= std::ssize(formations)) return;
  // If the selected formation is full, the hero goes to the first one with a free slot, and the
  // editor is told to select that one. If there is none, nothing changes.
  if (!HasFreeSlot(formations[index])) {
    index = IndexWhere(formations, HasFreeSlot);
    if (index < 0) return;
    Publish(EmDataType::CrossArenaSetCurTeamIndex, {index});
  }
  formations[index].heroList[FirstEmptySlot(formations[index])] = data;
}

void CrossArenaDataCenter::MoveHero(int32_t formation, int32_t slot, int32_t toFormation, int32_t toSlot) {
  HeroList& from = WorkingCopy()[static_cast<size_t>(formation)].heroList;
  HeroList& to = WorkingCopy()[static_cast<size_t>(toFormation)].heroList;
  Shared<HeroData>& other = to[static_cast<size_t>(toSlot)];
  // Only a move into an empty slot of another formation makes the source smaller. A swap with
  // another hero, or a move within the formation, keeps the number of heroes.
  if (formation != toFormation && !other && IsEmptyFormation(from, 1)) return Toast("crossArena105");
  std::swap(from[static_cast<size_t>(slot)], other);
}

bool CrossArenaDataCenter::ExchangeFormations(int32_t one, int32_t other) {
  HeroList& first = WorkingCopy()[static_cast<size_t>(one)].heroList;
  HeroList& second = WorkingCopy()[static_cast<size_t>(other)].heroList;
  if (IsEmptyFormation(first, 0) || IsEmptyFormation(second, 0)) {
    Toast("crossArena105");
    return false;
  }
  // Only the heroes change places. Each formationType stays where it is, so the line-ups trade
  // grounds.
  std::swap(first, second);
  return true;
}

int32_t CrossArenaDataCenter::DefaultFormationIndex() {
  return std::max(IndexWhere(WorkingCopy(), HasFreeSlot), 0);
}

bool CrossArenaDataCenter::IsHaveFreeFormation() { return std::ranges::any_of(WorkingCopy(), HasFreeSlot); }

bool CrossArenaDataCenter::CheckFormationByContract() {
  // KeysOf turns each formation into its keys before the test. An empty working copy passes.
  return std::ranges::none_of(WorkingCopy(), HasOnlyTrialHeroes, KeysOf);
}

void CrossArenaDataCenter::SaveFormationToServer(Callback<> saved) {
  if (WorkingCopy().empty()) return;
  if (!CheckFormationByContract()) return Toast("heroTryOut33");
  // The beans hold their own keys and go along with the callback, so what is stored later is what
  // was sent, even if the player edits on in the meantime.
  List<Shared<CrossArenaBattleBean>> beans;
  for (const FormationData& formation : WorkingCopy()) {
    CrossArenaBattleBean& bean = *beans.emplace_back(MakeShared<CrossArenaBattleBean>());
    bean.battleType = formation.formationType;
    bean.heroKeys = MakeShared<List<int64_t>>(KeysOf(formation));
  }
  CrossArenaCGMessage::CG_CrossArena_Battle(beans, true, [beans, saved](const RequestEnd& end) {
    // On any other end the saved formations stay as they were and `saved` isn't called.
    if (end != RequestEnd::Done) return;
    for (const auto& bean : beans)
      CommonFormation::SaveFormation(CommonFormation::ConvertType(bean->battleType), *bean->heroKeys,
                                     CommonFormation::SentBy::ItsMode);
    Toast("SaveFormationSuccess");
    saved();
  });
}

}  // namespace game
