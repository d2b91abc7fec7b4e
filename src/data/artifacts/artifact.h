#pragma once

#include <cstdint>
#include <tuple>
#include <vector>

#include "protocol/artifact.h"
#include "protocol/common.h"

namespace game {

struct ArtifactFragmentTemplateVO;
struct ArtifactTemplateVO;

enum class ArtifactRefineMode { MANUAL, AUTOMATIC };

// One artifact, owned or only shown. An owned one stays the same object; answers replace its record.
struct ArtifactDataInfo : Record {
  Shared<ArtifactData> artifactBagInfo;          // null in a preview of the row alone
  Ptr<const ArtifactTemplateVO> artifactTempVO;  // null if the table lacks the id

  int64_t Key() const { return artifactBagInfo->artifactKey; }
  bool IsTrial() const { return artifactBagInfo->isTrial == 1; }

  // Sums of the levels of the six properties; 0 without a record.
  int32_t GetArtifactStrengLevel() const;
  int32_t GetArtifactStrengSourceLevel() const;  // without what the crystal lends
  bool IsImproved() const;                       // strengthened or refined, which its loss would take along

  // The bag's order, to be compared with <.
  std::tuple<int64_t, int64_t, int32_t, int64_t, int64_t> Order() const;
  static bool BagListSortFunc(const Shared<ArtifactDataInfo>& a, const Shared<ArtifactDataInfo>& b) {
    return a->Order() < b->Order();
  }
};
using ArtifactList = std::vector<Shared<ArtifactDataInfo>>;

// One stack of fragments of an artifact, which messages call debris.
struct ArtifactDebrisData : Record {
  bool canCompound = false;  // enough for the whole artifact
  Shared<ArtifactFragmentBean> stackRecord;
  Ptr<const ArtifactFragmentTemplateVO> debrisTemplate;  // null if the table lacks the id

  int64_t Key() const { return stackRecord->key; }
  std::tuple<bool, int64_t, int64_t> Order() const;
  static bool SortArtifactDebris(const Shared<ArtifactDebrisData>& a, const Shared<ArtifactDebrisData>& b) {
    return a->Order() < b->Order();
  }
};

}  // namespace game
