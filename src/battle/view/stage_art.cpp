#include "battle/view/stage_art.h"

#include <utility>

#include "engine/app.h"
#include "engine/clock.h"
#include "engine/draw/renderer.h"
#include "engine/draw/streamed_texture.h"
#include "engine/draw/texture_loads.h"
#include "widgets/stage/model.h"

namespace game::battle {
namespace {

constexpr std::string_view kDollFolder = "heroes/";
constexpr double kSecondsPerFrame = 0.008;  // for uploads, so that the loading screen moves on

// Backdrops and boards are too large to share an atlas.
std::string_view AtlasNameOf(std::string_view sprite) {
  const bool alone = sprite.starts_with("scenes/") || sprite.starts_with("boards/");
  return alone ? sprite : sprite.substr(0, sprite.rfind('/'));
}

// At which part of its natural size an atlas is drawn at most, so that it is uploaded with the right pixels.
// Heroes, bosses and buildings are smaller on the table than in panels; the ground lies close to the eye.
float ScaleOf(std::string_view atlas) {
  if (atlas.starts_with(kDollFolder) || atlas == "bosses" || atlas == "buildings") return 0.75f;
  return atlas.starts_with("boards/") || atlas == "scenes/table" ? 1.5f : 1;
}

// Calls `use` with each large picture of an atlas.
void ForPictures(const Ref<Asset>& loaded, auto use) {
  const Ref<Atlas> atlas = loaded.As<Atlas>();
  if (!atlas) return;
  const Texture* last = nullptr;
  for (const AtlasSprite& sprite : atlas->Sprites()) {
    Texture* texture = sprite.texture.Get();
    if (std::exchange(last, texture) == texture) continue;  // sprites of one picture lie side by side
    if (auto* picture = dynamic_cast<StreamedTexture*>(texture)) use(*picture);
  }
}

// A run that counts frames must not depend on the time that uploads take.
bool UploadsAhead() { return Renderer::Exists() && !(App::Exists() && App::Current().Options().fast); }

}  // namespace

bool FinishPanelPictures() { return BringPictures(DeviceSeconds() + kSecondsPerFrame); }

std::string FigureOf(int32_t resourceId) {
  const std::string_view asset = ModelAssetOf(resourceId, false);
  return Join(asset, asset.starts_with(kDollFolder) ? "/figure" : "");
}

StageArt::StageArt() {
  font_.Ask("display", {});
  AtlasOf("skills/");  // for the panel, which only asks when it opens
}

const AssetUse& StageArt::AtlasOf(std::string_view sprite) {
  const std::string_view name = AtlasNameOf(sprite);
  auto atlas = atlases_.find(name);
  if (atlas == atlases_.end()) {
    atlas = atlases_.try_emplace(std::string(name), ClassOf<Atlas>()).first;
    atlas->second.Ask(atlas->first, [scale = ScaleOf(name)](const Ref<Asset>& loaded) {
      ForPictures(loaded, [scale](StreamedTexture& picture) { picture.ExpectScale(scale); });
    });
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
  if (is_new) name = FigureOf(resourceId);
  const AtlasSprite* figure = Find(name);
  return {figure, figure && name.starts_with(kDollFolder) ? AtlasOf(name).Held().As<Atlas>().Get() : nullptr};
}

bool StageArt::FinishLoading() { return !IsLoading() && UploadPictures(); }

bool StageArt::UploadPictures() {
  if (!UploadsAhead()) return true;
  const double end = DeviceSeconds() + kSecondsPerFrame;
  bool all = true;
  for (const auto& [name, atlas] : atlases_) {
    ForPictures(atlas.Held(), [&](StreamedTexture& picture) {
      all = DeviceSeconds() < end && picture.UploadAhead(ScaleOf(name)) && all;
    });
  }
  return all;
}

bool StageArt::IsLoading() const {
  return font_.Waiting() || std::any_of(atlases_.begin(), atlases_.end(),
                                        [](const auto& entry) { return entry.second.Waiting(); });
}

}  // namespace game::battle
