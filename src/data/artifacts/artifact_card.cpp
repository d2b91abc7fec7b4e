#include "data/artifacts/artifact_card.h"

#include "data/artifacts/artifact.h"
#include "data/heroes/hero_data.h"
#include "panels/ArtifactShowDetailPanel.h"

namespace game {

void ShowArtifactCard(const Shared<ArtifactDataInfo>& artifact, const Shared<HeroData>& hero) {
  Open(panels::ArtifactShowDetailPanel, ArtifactCard::OfArtifact, artifact, hero);
}

}  // namespace game
