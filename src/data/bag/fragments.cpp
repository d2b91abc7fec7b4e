#include "data/bag/fragments.h"

#include "data/artifacts/artifact.h"
#include "data/heroes/hero_data.h"
#include "protocol/skin.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/skins.h"

namespace game {

std::optional<FragmentCount> FragmentsOf(const Record& entry) {
  if (const auto* hero = dynamic_cast<const HeroDebrisData*>(&entry); hero && hero->heroDebrisTmpl)
    return FragmentCount{hero->heroDebrisServerData->count, hero->heroDebrisTmpl->synthesis};
  if (const auto* artifact = dynamic_cast<const ArtifactDebrisData*>(&entry);
      artifact && artifact->debrisTemplate)
    return FragmentCount{artifact->stackRecord->count, artifact->debrisTemplate->synthesis};
  if (const auto* skin = dynamic_cast<const SkinFragmentData*>(&entry)) {
    if (const auto row = skinFragmentTemplateVODataCenter::GetTemplateVO(skin->skinFragmentId, true))
      return FragmentCount{skin->count, row->synthesis};
  }
  return std::nullopt;
}

}  // namespace game
