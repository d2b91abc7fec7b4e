/*
 * Decides which refined properties of an artifact fulfil the player's wishes and words them as
 * coloured text, and also answers whether one more may be locked and which cost row fits a number
 * of locks.
 */
#include "data/artifacts/artifact_data_center.h"
#include "data/items/quality.h"
#include "data/lists.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

bool IsExclusive(int32_t type) { return type == StaticDataCenter::GetConstVO()->exclusiveValue; }

template <class Row>
std::string RefinePropertyName(int32_t id) {
  const auto row = DataCenter<Row>::GetTemplateVO(id, true);
  return row ? TextOf(row->attributeDes) : "";
}

std::string RefinePropertyText(const SuccinctPropData& property) {
  const std::string name = IsExclusive(property.exclusiveType)
                               ? RefinePropertyName<ExclusiveTemplateVO>(property.propKind)
                               : RefinePropertyName<ArtifactRefineTemplateVO>(property.propKind);
  // The value is in hundredths of a percent, so 1250 is passed on as 12.5. The cast to float comes
  // before the division to keep the fraction.
  const std::string line =
      TextOf("ArtifactRefine_NotLock_AttDetail", MUtils::GetGradeChineseStr(property.attributeGrade), name,
             static_cast<float>(property.propValue) / 100);
  return MUtils::Colored(MUtils::GetItemQualityColor(property.attributeGrade), line + "%");
}

}  // namespace

// One property has to stay open: with four of them, 2 locked allows another and 3 does not.
// std::ssize is signed, so an empty list gives a limit of -1 and the answer false, not a huge
// wrapped limit.
bool ArtifactDataCenter::CanLockAtt(const ArtifactData& data, int32_t locked) {
  return locked < std::ssize(ItemsOf(data.succinctPropList)) - 1;
}

Ptr<const ArtifactRefineCostTemplateVO> ArtifactDataCenter::GetArtifactRefineCostTemplateVO(int32_t lockNum) {
  return FirstBy<&ArtifactRefineCostTemplateVO::lockNum>(lockNum);
}

bool ArtifactDataCenter::IsWishedFor(const SuccinctPropData& property,
                                     std::span<const Shared<SuccinctConf>> wishes) {
  // A locked property does not count as a find, whatever the wishes say.
  if (property.lockState != 0) return false;
  const bool is_exclusive = IsExclusive(property.exclusiveType);
  // A wish has the type of its properties in `propKind`, and their ids in `propValues`.
  for (const auto& wish : wishes) {
    if (IsExclusive(wish->propKind) != is_exclusive) continue;
    if (Contains(ItemsOf(wish->propValues), property.propKind)) return true;
    if (is_exclusive) break;  // only the first exclusive entry counts
  }
  return false;
}

// A space follows each description, the last one too, and the result is empty if nothing matches.
// The bag record must be present.
std::string ArtifactDataCenter::DescribeFoundWishes(const ArtifactDataInfo& info) {
  std::string found;
  for (const auto& property : ItemsOf(info.artifactBagInfo->succinctPropList)) {
    if (IsWishedFor(*property, ItemsOf(info.artifactBagInfo->succinctConf)))
      found += RefinePropertyText(*property) + " ";
  }
  return found;
}

}  // namespace game
