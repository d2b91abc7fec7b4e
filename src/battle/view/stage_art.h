#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

#include "engine/draw/atlas.h"
#include "engine/draw/font.h"
#include "shell/asset_provider.h"

namespace game::battle {

// What an actor is drawn with.
struct Model {
  const AtlasSprite* figure = nullptr;  // in one piece; null while it loads, and when it is missing
  const Atlas* doll = nullptr;          // of a figure with limbs
};

// The sprite of a model in one piece. Empty without a row, which is logged once.
std::string FigureOf(int32_t resourceId);

// The atlases of one fight. Each is loaded when it is first asked for, and held until the fight ends.
class StageArt {
 public:
  StageArt();

  // Null while the sprite's atlas loads. A missing one is logged once and stays null.
  const AtlasSprite* Find(std::string_view sprite);
  Model FindModel(int32_t resourceId);
  Ref<Font> NumberFont() const { return font_.Held().As<Font>(); }
  // True once all that was asked for is there and, in parts, on the graphics card. To be asked every frame.
  bool FinishLoading();

 private:
  bool IsLoading() const;
  bool UploadPictures();
  const AssetUse& AtlasOf(std::string_view sprite);

  std::map<std::string, AssetUse, std::less<>> atlases_;
  std::set<std::string, std::less<>> missing_;
  std::map<int32_t, std::string> figures_;  // sprite names by resource id
  AssetUse font_{ClassOf<Font>()};
};

// True once everything else that was loaded, such as the pictures of the fight's panel, is on the graphics
// card, too. To be asked every frame.
bool FinishPanelPictures();

}  // namespace game::battle
