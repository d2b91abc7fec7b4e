#pragma once

#include "engine/ui/sprite.h"
#include "shell/asset_provider.h"

namespace game {

// What the controls that show a sprite of an atlas by its number have in common.
class UISpriteCtrl : public Component {
 public:
  Field<bool> fitMode{"fitMode", false};        // as large as fits into the widget's first box
  Field<bool> spriteSize{"spriteSize", false};  // as large as the sprite

  // The widget beside it, which is added if there is none.
  UISprite& uiSprite();
  void SetColor(Color color) { uiSprite().SetColor(color); }
  bool Gray() { return uiSprite().Gray(); }
  void SetGray(bool gray) { uiSprite().SetGray(gray); }

 protected:
  void Init();  // notes the first box, once
  // As large as the settings want it. Logs if the atlas has no such sprite.
  void FitToPicture(const Atlas& atlas);
  void FitToSprite();

  AssetUse atlas_{ClassOf<Atlas>()};
  std::string sprite_name_;  // asked for, or shown

 private:
  Ref<UISprite> uiSprite_;
  Vec2 first_size_;
  bool isInited_ = false;
};

}  // namespace game
