/*
 * Applies the rules of the hand-in event: what a cost asks for, what the player has for it and why
 * something must stay. Costs come with the server's kinds, and CostOf turns them into the client's
 * before the other functions read them. CandidatesFor then builds entries for a cost, and WhyNot
 * tests one of them against the choice being made and the choices stored for the other costs. The
 * stored lists belong to ActivitydataCenter; Chosen reads them and DropLostChoices prunes them,
 * which has to happen before CountOf if the count is to leave out what the player has lost
 * meanwhile.
 */
#include "features/hero_events/gathering.h"

#include <algorithm>
#include <array>
#include <tuple>

#include "core/deadline.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activitydata_center.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_uses.h"
#include "data/items/owned.h"
#include "data/lists.h"
#include "data/resonance/resonance_crystal.h"
#include "data/skins/skin_data_center.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "shell/toast.h"
#include "tables/rows/functions.h"

namespace game::hero_events {
namespace {

// WhyKeep lets an artifact of grade 2 go and refuses one of grade 3.
constexpr int32_t kHighestArtifactGrade = 2;

// Teams that the event spares, beside those that defend.
struct GuardedLineUp {
  std::string_view tag;
  int32_t function;  // whose name the refusal tells
};
constexpr int32_t kArena = 12, kCrossArena = 232, kCrossAlliance = 243;
// WhyKeepHero goes through these in order and stops at the first team with the hero, so a hero in
// both an arena and an alliance team is refused in the arena's name.
constexpr GuardedLineUp kLineUps[] = {{CommonFormation::PVPFormaionTag_Arena, kArena},
                                      {CommonFormation::CrossArenaFightFormationTag_1, kCrossArena},
                                      {CommonFormation::CrossArenaFightFormationTag_2, kCrossArena},
                                      {CommonFormation::CrossArenaFightFormationTag_3, kCrossArena},
                                      {CommonFormation::CrossArenaDefenceFormationTag_1, kCrossArena},
                                      {CommonFormation::CrossArenaDefenceFormationTag_2, kCrossArena},
                                      {CommonFormation::CrossArenaDefenceFormationTag_3, kCrossArena},
                                      {CommonFormation::CrossAllianceDefenceFormationTag_1, kCrossAlliance},
                                      {CommonFormation::CrossAllianceDefenceFormationTag_2, kCrossAlliance},
                                      {CommonFormation::CrossAllianceDefenceFormationTag_3, kCrossAlliance}};

EItemType KindOf(const RewardData& reward) { return EItemType{reward.rewardKind}; }
EItemType KindOf(const ItemInfo& entry) { return EItemType{entry.itemType}; }

// The list at `place` is skipped, because the caller holds a newer, unsaved version of it.
bool IsChosenElsewhere(const ItemInfo& candidate, size_t place) {
  for (size_t other = 0; other < Chosen().size(); ++other) {
    if (other != place && Holds(Chosen()[other], candidate)) return true;
  }
  return false;
}

void AddHeroKeys(std::vector<int64_t>& keys, std::span<const Shared<ItemInfo>> choice) {
  for (const auto& entry : choice) {
    if (KindOf(*entry) == EItemType::Hero) keys.push_back(entry->key);
  }
}

Shared<ItemInfo> EntryFor(EItemType kind, int64_t key, int32_t id) {
  const auto entry = MakeShared<ItemInfo>();
  entry->itemType = static_cast<int32_t>(kind);
  entry->key = key;
  entry->itemId = id;
  entry->count = 1;
  entry->instantTween = true;
  return entry;
}

// For any hero the star has to match exactly, and a camp of 0 lets every camp through; otherwise
// the hero's id alone decides. Trial heroes are left out in both cases.
std::vector<Shared<ItemInfo>> HeroesFor(const RewardData& cost) {
  const bool any = KindOf(cost) == kAnyHero;
  HeroList heroes = Where(HeroQueries::GetAllHero(), [&](const auto& hero) {
    const HeroTemplateVO& row = *hero->heroTmpl;
    if (hero->IsTrial()) return false;
    return any ? row.star == cost.quality && (cost.rewardId == 0 || row.campType == cost.rewardId)
               : row.heroID == cost.rewardId;
  });
  // Highest level first, then the higher id; heroes equal in both keep the order they came in.
  std::ranges::stable_sort(heroes, std::greater(), [](const auto& hero) {
    return std::pair(hero->heroServerData->lv, hero->heroTmpl->heroID);
  });
  std::vector<Shared<ItemInfo>> entries;
  for (const auto& hero : heroes) {
    const HeroAttributeBean& record = *hero->heroServerData;
    const auto entry = entries.emplace_back(EntryFor(EItemType::Hero, hero->Key(), hero->heroTmpl->heroID));
    entry->heroKey = hero->Key();
    // A hero in a resonance slot is entered with originalLv, and IsTrainedChosen later judges by
    // this number.
    entry->itemLv =
        ResonanceCrystalDataCenter::JudgeHeroInTheSlot(hero->Key()) ? record.originalLv : record.lv;
    entry->tavernQuestId = record.tavernQuestId;
    entry->heroType = HeroQueries::LockOf(hero);
    entry->sourceType = ItemInfo::HeroSourceType{record.isTrial};
    entry->fightsInTeam = CommonFormation::IsInAnyTeam(hero->Key());
  }
  return entries;
}

Refusal WhyKeepHero(const ItemInfo& hero) {
  if (const std::string_view why = WhyHeroesStay(std::array{hero.key}); !why.empty()) return {why};
  for (const GuardedLineUp& line_up : kLineUps) {
    if (!CommonFormation::IsInDefFormationByTarget(line_up.tag, hero.key)) continue;
    // A missing row leaves the name empty, and the panel then shows the refusal without one.
    const auto row = NewFunctionTemplateVODataCenter::GetTemplateVO(line_up.function, false);
    return {"heroGethering10", row ? row->functionNameLang : std::string_view()};
  }
  return {};
}

Refusal WhyKeep(const ItemInfo& candidate) {
  // Heroes have to leave first: HeroesFor sets their heroKey to their own key, so the test for a
  // wearer would take them for worn things.
  if (KindOf(candidate) == EItemType::Hero) return WhyKeepHero(candidate);
  const bool worn = candidate.heroKey != 0;
  if (KindOf(candidate) == EItemType::Skin) return worn ? Refusal{"heroGethering20"} : Refusal{};
  if (candidate.grade > kHighestArtifactGrade) return {"heroGethering12"};
  return worn ? Refusal{"heroGethering13"} : Refusal{};
}

}  // namespace

Shared<RewardData> CostOf(const RewardData& sent) {
  enum SentKind { kSentAnyHero = 1, kSentHero, kSentArtifact, kSentItem, kSentSkin };
  // Works on a copy, so the record from the server keeps its own numbering.
  const auto cost = MakeShared<RewardData>(sent);
  const auto set_kind = [&](EItemType kind) { cost->rewardKind = static_cast<int32_t>(kind); };
  switch (sent.rewardKind) {
    case kSentAnyHero: set_kind(kAnyHero); break;
    case kSentHero: set_kind(EItemType::Hero); break;
    case kSentArtifact: set_kind(EItemType::Artifact); break;
    case kSentSkin: set_kind(EItemType::Skin); break;
    // For an item the server puts the real kind into `quality`. A cost sent with kind 4 and
    // quality 7 becomes kind 7 with quality 0.
    case kSentItem: cost->rewardKind = std::exchange(cost->quality, 0); break;
  }
  return cost;
}

GatheringEntry::GatheringEntry(const ExchangeHeroItemBean& sent)
    : id(sent.activityItemId),
      state(sent.rewardState),
      camp(sent.campIcon),
      gains(sent.itemRewardList),
      costs(MakeShared<List<Shared<RewardData>>>()) {
  // Gains are taken as sent, while costs get a list of their own because they have to be
  // translated.
  for (const auto& cost : *sent.consumeItemList) costs->push_back(CostOf(*cost));
}

bool IsHandedIn(const RewardData& cost) {
  const EItemType kind = KindOf(cost);
  return kind == kAnyHero || kind == EItemType::Hero || kind == EItemType::Artifact ||
         kind == EItemType::Skin;
}

bool Holds(std::span<const Shared<ItemInfo>> choice, const ItemInfo& candidate) {
  // Compares key and kind, not pointers: CandidatesFor makes new objects on each call, and a
  // choice made earlier must still be found among them.
  return std::ranges::any_of(choice, [&](const auto& entry) {
    return entry->key == candidate.key && entry->itemType == candidate.itemType;
  });
}

const Choices& Chosen() { return ActivitydataCenter::State().keyarray; }

void DropLostChoices() {
  for (size_t place = 0; place < Chosen().size(); ++place) {
    // Edits a copy and hands it back through the setter, since Chosen gives read access only.
    auto kept = Chosen()[place];
    std::erase_if(kept, [](const auto& entry) {
      switch (KindOf(*entry)) {
        case EItemType::Artifact: return !ArtifactDataCenter::GetArtifactByKey(entry->key);
        case EItemType::Skin: return !SkinDataCenter::GetDataByKey(entry->key);
        default: {
          // Artifacts and costumes were handled above, so this is a hero, dropped if gone or if
          // WhyHeroStays now has a reason.
          const auto hero = HeroQueries::GetHeroDataByKey(entry->key);
          return !hero || !WhyHeroStays(*hero).empty();
        }
      }
    });
    ActivitydataCenter::SetGatheringChoice(place, std::move(kept));
  }
}

int64_t CountOf(const RewardData& cost, size_t place) {
  if (!IsHandedIn(cost)) return OwnedCount(cost.rewardKind, cost.rewardId);
  // A cost past the fourth has no list and counts 0.
  return place < Chosen().size() ? std::ssize(Chosen()[place]) : 0;
}

bool IsTrainedChosen() {
  return std::ranges::any_of(Chosen(), [](const auto& list) {
    return std::ranges::any_of(list, [](const auto& entry) {
      if (KindOf(*entry) == EItemType::Hero) return entry->itemLv > 1;
      // Costumes get no artifact here and so don't count as trained, nor does an artifact that is
      // gone.
      const auto artifact =
          KindOf(*entry) == EItemType::Artifact ? ArtifactDataCenter::GetArtifactByKey(entry->key) : nullptr;
      return artifact && artifact->IsImproved();
    });
  });
}

std::vector<Shared<ItemInfo>> CandidatesFor(const RewardData& cost) {
  std::vector<Shared<ItemInfo>> entries;
  if (KindOf(cost) == EItemType::Artifact) {
    for (const auto& artifact : ArtifactDataCenter::GetServerArtifactList(false)) {
      const ArtifactData& record = *artifact->artifactBagInfo;
      if (record.artifactId != cost.rewardId) continue;
      const auto entry = entries.emplace_back(EntryFor(EItemType::Artifact, artifact->Key(), cost.rewardId));
      entry->grade = record.artifactGrade;
      entry->heroKey = record.heroKey;
      entry->itemLv = ArtifactDataCenter::GetTotalLevel(artifact);
    }
  } else if (KindOf(cost) == EItemType::Skin) {
    for (const auto& skin : SkinDataCenter::GetAllSkin()) {
      if (skin->skinId != cost.rewardId) continue;
      const auto entry = entries.emplace_back(EntryFor(EItemType::Skin, skin->skinKey, cost.rewardId));
      entry->heroKey = skin->heroKey;
    }
  } else {
    entries = HeroesFor(cost);
  }
  return entries;
}

// The first reason found wins, so a hero who must stay is refused for that even when the choice is
// already full. An empty key means the candidate may join. The caller has to check beforehand
// whether it is already in `working`, as nothing here does.
Refusal WhyNot(const ItemInfo& candidate, std::span<const Shared<ItemInfo>> working, size_t place,
               const RewardData& cost) {
  if (IsChosenElsewhere(candidate, place)) return {"newVIPtips6"};
  if (const Refusal refusal = WhyKeep(candidate); !refusal.key.empty()) return refusal;
  if (std::ssize(working) >= cost.rewardCount) return {"heroGethering14"};
  if (KindOf(candidate) != EItemType::Hero) return {};
  // WhyKeep asked about the candidate alone; now all heroes to be handed in are put forward
  // together. With C tapped at place 1, A in `working` and B stored at place 0, the keys are C, A,
  // B. The stored list at `place` is left out because `working` replaces it.
  std::vector<int64_t> keys = {candidate.key};
  AddHeroKeys(keys, working);
  for (size_t other = 0; other < Chosen().size(); ++other) {
    if (other != place) AddHeroKeys(keys, Chosen()[other]);
  }
  return {WhyHeroesStay(keys)};
}

bool IsGatheringOpen() {
  const auto activity = ListedActivities::GetActivityByTYpe(ActivityType::HeroGatheringActivitiy);
  // A missing activity counts as closed, and so does one whose end is this very moment.
  const bool open = activity && activity->activityListData->endTime > ServerNow();
  if (!open) Toast("heroGethering17");
  return open;
}

}  // namespace game::hero_events
