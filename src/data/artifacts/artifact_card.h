#pragma once

#include <cstdint>

#include "engine/base/shared.h"

namespace game {

struct ArtifactDataInfo;
struct HeroData;

// What the card of an artifact is opened with: the artifact and perhaps the hero who may wear it; or a grade,
// the level of all its elements and its id, for what it will be.
enum class ArtifactCard : int32_t { OfArtifact = 0, OfGrade = 1 };

void ShowArtifactCard(const Shared<ArtifactDataInfo>& artifact, const Shared<HeroData>& hero = nullptr);

}  // namespace game
