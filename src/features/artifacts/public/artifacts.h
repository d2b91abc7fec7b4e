#pragma once

#include "data/artifacts/artifact.h"
#include "engine/scene/component.h"

namespace game::artifacts {

void OpenStrengthening(const Shared<ArtifactDataInfo>& artifact);
void OpenRefining(const Shared<ArtifactDataInfo>& artifact);
// What it will be at a grade, with all its elements at the level.
void ShowPreview(int32_t artifact, int32_t grade, int32_t level);

// What an artifact gives its wearer, for a screen of another feature. The piece is `ArtifactSummary`; a
// layout may also arrange its parts by itself.
class ArtifactSummary : public Component {
 public:
  virtual bool Show(const ArtifactDataInfo& artifact) = 0;  // whether it is refined
};

}  // namespace game::artifacts
