/*
 * Derives strengthening levels and sort keys from the records of artifacts and fragments. The keys
 * are tuples compared in ascending order, so a value is negated where the larger one comes first:
 * grade 5 becomes -5 and precedes grade 3 at -3.
 */
#include "data/artifacts/artifact.h"

#include "data/mirror.h"
#include "tables/rows/artifacts.h"

namespace game {
namespace {

int32_t SumOfLevels(const Shared<List<Shared<StrengPropData>>>& properties) {
  int32_t sum = 0;
  for (const auto& property : ItemsOf(properties)) sum += property->propLevel;
  return sum;
}

}  // namespace

int32_t ArtifactDataInfo::GetArtifactStrengLevel() const {
  return artifactBagInfo ? SumOfLevels(artifactBagInfo->StrengPropList) : 0;
}

int32_t ArtifactDataInfo::GetArtifactStrengSourceLevel() const {
  return artifactBagInfo ? SumOfLevels(artifactBagInfo->originalStrengPropList) : 0;
}

bool ArtifactDataInfo::IsImproved() const {
  const int32_t lent_to = GetArtifactStrengSourceLevel(),
                own = lent_to > 0 ? lent_to : GetArtifactStrengLevel();
  // Original levels, if there are any, replace the current ones, which may be lent. Six properties
  // at level 1 sum to 6, which does not exceed their count; one at level 2 makes 7 and counts as
  // improved.
  return artifactBagInfo->succinctCost > 0 || own > std::ssize(ItemsOf(artifactBagInfo->StrengPropList));
}

std::tuple<int64_t, int64_t, int32_t, int64_t, int64_t> ArtifactDataInfo::Order() const {
  const ArtifactData& record = *artifactBagInfo;
  return {-int64_t{record.artifactGrade}, -record.heroKey,
          artifactTempVO ? artifactTempVO->artifactID : record.artifactId, -int64_t{GetArtifactStrengLevel()},
          record.artifactKey};
}

std::tuple<bool, int64_t, int64_t> ArtifactDebrisData::Order() const {
  // False sorts before true, hence the negation that puts complete stacks first.
  return {!canCompound, -int64_t{stackRecord->count}, debrisTemplate ? -int64_t{debrisTemplate->ID} : 0};
}

}  // namespace game
