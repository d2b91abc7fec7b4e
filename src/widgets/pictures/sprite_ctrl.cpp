/*
 * Finds or adds the sprite widget on its node and gives it a size, either fitted into the box it
 * had at Init() or at the sprite's own pixels. Init() has to come before the first resizing, since
 * it reads that box only once.
 */
#include "widgets/pictures/sprite_ctrl.h"

#include "engine/scene/node.h"
#include "widgets/pictures/fit_picture.h"

namespace game {

UISprite& UISpriteCtrl::uiSprite() {
  if (!uiSprite_) uiSprite_ = node().GetComponent<UISprite>();
  if (!uiSprite_) uiSprite_ = &node().AddComponent<UISprite>();
  return *uiSprite_;
}

void UISpriteCtrl::Init() {
  if (std::exchange(isInited_, true)) return;
  first_size_ = uiSprite().Size();
}

void UISpriteCtrl::FitToPicture(const Atlas& atlas) {
  if (!atlas.Find(sprite_name_)) {
    LogWarning("Can not find atlasSprite which named ", sprite_name_, " in atlas named ", atlas.Name());
    return;
  }
  FitToSprite();
}

void UISpriteCtrl::FitToSprite() {
  UISprite& sprite = uiSprite();
  const Vec2 picture = sprite.NaturalSize();
  // A picture without width or height can't be fitted, so it falls through to spriteSize even in
  // fitMode.
  if (fitMode && picture.x > 0 && picture.y > 0) {
    sprite.SetSize(FittedInto(first_size_, picture));
  } else if (spriteSize) {
    sprite.MakePixelPerfect();
  }
  FitPicture(sprite);
}

}  // namespace game
