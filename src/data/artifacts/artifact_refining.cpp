#include "data/artifacts/artifact_data_center.h"
#include "data/items/quality.h"
#include "data/lists.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/constants.h"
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
  const std::string line =
      TextOf("ArtifactRefine_NotLock_AttDetail", MUtils::GetGradeChineseStr(property.attributeGrade), name,
             static_cast<float>(property.propValue) / 100);
  return MUtils::Colored(MUtils::GetItemQualityColor(property.attributeGrade), line + "%");
}

}  // namespace

bool ArtifactDataCenter::CanLockAtt(const ArtifactData& data, int32_t locked) {
  return locked < std::ssize(ItemsOf(data.succinctPropList)) - 1;
}

Ptr<const ArtifactRefineCostTemplateVO> ArtifactDataCenter::GetArtifactRefineCostTemplateVO(int32_t lockNum) {
  return FirstBy<&ArtifactRefineCostTemplateVO::lockNum>(lockNum);
}

Ptr<const ExclusiveTemplateVO> ArtifactDataCenter::GetExclusiveVOByArtifactIdAndGrade(int32_t artifactId,
                                                                                      bool isFindGrade,
                                                                                      int32_t attGrade) {
  using Row = ExclusiveTemplateVO;
  return isFindGrade ? FirstBy<&Row::artifactID, &Row::attributeGrade>(artifactId, attGrade)
                     : FirstBy<&Row::artifactID>(artifactId);
}

bool ArtifactDataCenter::GetSuccinctPropDataByType(const SuccinctPropData& spd,
                                                   std::span<const Shared<SuccinctConf>> succinctConf) {
  if (spd.lockState != 0) return false;
  const bool is_exclusive = IsExclusive(spd.exclusiveType);
  for (const auto& wish : succinctConf) {
    if (IsExclusive(wish->propKind) != is_exclusive) continue;
    if (Contains(ItemsOf(wish->propValues), spd.propKind)) return true;
    if (is_exclusive) break;  // only the first exclusive entry counts
  }
  return false;
}

std::string ArtifactDataCenter::CheckAutoBaptizeResult(const ArtifactDataInfo& info) {
  std::string hits;
  for (const auto& property : ItemsOf(info.artifactBagInfo->succinctPropList)) {
    if (GetSuccinctPropDataByType(*property, ItemsOf(info.artifactBagInfo->succinctConf)))
      hits += RefinePropertyText(*property) + " ";
  }
  return hits;
}

}  // namespace game
