/*
 * Opens the detail panel for an artifact, with a hero if one is given, and registers a preview
 * made from a table row alone as the card of artifact items.
 */
#include "data/artifacts/artifact_card.h"

#include "data/artifacts/artifact.h"
#include "data/heroes/hero_data.h"
#include "data/items/item_card.h"
#include "enums/items.h"
#include "panels/ArtifactShowDetailPanel.h"
#include "tables/rows/artifacts.h"

namespace game {
namespace {

bool OpenArtifactCard(int32_t id, std::string_view, const Ref<Node>&) {
  const auto preview = MakeShared<ArtifactDataInfo>();
  preview->artifactTempVO = ArtifactTemplateVODataCenter::GetTemplateVO(id, true);
  // An id without a row opens no panel, yet the function still returns true.
  if (preview->artifactTempVO) ShowArtifactCard(preview);
  return true;
}
const Registered<ItemCard> kArtifactCard{{EItemType::Artifact, OpenArtifactCard}};

}  // namespace

void ShowArtifactCard(const Shared<ArtifactDataInfo>& artifact, const Shared<HeroData>& hero) {
  Open(panels::ArtifactShowDetailPanel, ArtifactCard::OfArtifact, artifact, hero);
}

}  // namespace game
