#include "battle/view/stage_art.h"

#include "engine/draw/streamed_texture.h"
#include "widgets/stage/model.h"

namespace game::battle {
namespace {

constexpr std::string_view kDollFolder = "heroes/";

// Backdrops and boards are too large to share an atlas.
std::string_view AtlasNameOf(std::string_view sprite) {
  const bool alone = sprite.starts_with("scenes/") || sprite.starts_with("boards/");
  return alone ? sprite : sprite.substr(0, sprite.rfind('/'));
}

// On the table they are smaller than in panels, so their first appearance need not wait for the finest
// pixels.
void ExpectFigures(const Ref<Asset>& loaded) {
  constexpr float kFigureScale = 0.75f;
  const Ref<Atlas> atlas = loaded.As<Atlas>();
  if (auto* picture = dynamic_cast<StreamedTexture*>(atlas ? atlas->GetTexture().Get() : nullptr))
    picture->ExpectScale(kFigureScale);
}

}  // namespace

StageArt::StageArt() { font_.Ask("display", {}); }

const AssetUse& StageArt::AtlasOf(std::string_view sprite) {
  const std::string_view name = AtlasNameOf(sprite);
  auto atlas = atlases_.find(name);
  if (atlas == atlases_.end()) {
    atlas = atlases_.try_emplace(std::string(name), ClassOf<Atlas>()).first;
    const bool has_figures = name.starts_with(kDollFolder) || name == "monsters" || name == "bosses";
    atlas->second.Ask(atlas->first, has_figures ? AssetUse::Arrived(ExpectFigures) : AssetUse::Arrived());
  }
  return atlas->second;
}

const AtlasSprite* StageArt::Find(std::string_view sprite) {
  if (sprite.empty()) return nullptr;
  const Ref<Atlas> atlas = AtlasOf(sprite).Held().As<Atlas>();
  const AtlasSprite* found = atlas ? atlas->Find(sprite) : nullptr;
  if (atlas && !found && !missing_.contains(sprite))
    LogError("there is no sprite ", *missing_.emplace(sprite).first);
  return found;
}

Model StageArt::FindModel(int32_t resourceId) {
  if (resourceId <= 0) return {};
  const auto [entry, is_new] = figures_.try_emplace(resourceId);
  std::string& name = entry->second;
  if (is_new) {
    name = ModelAssetOf(resourceId, false);
    if (name.starts_with(kDollFolder)) name += "/figure";
  }
  const AtlasSprite* figure = Find(name);
  return {figure, figure && name.starts_with(kDollFolder) ? AtlasOf(name).Held().As<Atlas>().Get() : nullptr};
}

bool StageArt::IsLoading() const {
  return font_.Waiting() || std::any_of(atlases_.begin(), atlases_.end(),
                                        [](const auto& entry) { return entry.second.Waiting(); });
}

}  // namespace game::battle
