#pragma once

#include <string>

#include "engine/draw/atlas.h"
#include "engine/draw/sprite_shape.h"
#include "engine/ui/widget.h"

namespace game {

// A widget that shows a sprite. Its box is the sprite without the baked shadow, which lies around it.
// Sliced is the default: a sprite without borders is simply stretched.
class UIBasicSprite : public UIWidget {
 public:
  SpriteType Type() const { return type_; }
  void SetType(SpriteType type) { Change(type_, type, kLook); }
  // How much of a filled sprite shows, 0 to 1.
  float FillAmount() const { return fill_amount_; }
  void SetFillAmount(float amount) { Change(fill_amount_, std::clamp(amount, 0.0f, 1.0f), kLook); }
  void SetFillDirection(FillDirection direction) { Change(fill_direction_, direction, kLook); }
  void SetInvert(bool invert) { Change(invert_, invert, kLook); }
  // Fits the whole sprite into a part of the box, given in parts of its size.
  void SetDrawnPart(Rect part) { Change(drawn_part_, part, kLook); }

  // Without colour, as what is disabled or out of reach. Switched off the widget is white.
  bool Gray() const;
  void SetGray(bool gray);
  // The same for a while, without a change of its colour: a button that is switched off.
  void ShowGray(bool gray);

  void Fill(Quads& quads, const Matrix& to) const override;
  Ref<Texture> PictureTexture() const override;
  Ref<Material> PictureMaterial() const override;

  Vec2 NaturalSize() const override;
  // Below which the borders no longer fit.
  Vec2 MinimumSize() const;

 protected:
  // Null shows nothing.
  virtual const AtlasSprite* Picture() const = 0;

 private:
  Field<SpriteType> type_{"drawType", SpriteType::Sliced};
  Field<Flip> flip_{"flip", Flip::None};
  Field<FillDirection> fill_direction_{"direction", FillDirection::Radial360};
  Field<float> fill_amount_{"fill", 1};
  Field<bool> invert_{"invert", false};
  Field<bool> fill_center_{"fillCenter", true};
  Rect drawn_part_ = {0, 0, 1, 1};
  bool shows_gray_ = false;
};

// A sprite of an atlas. Its name alone is enough: without an atlas the shared ones are searched.
class UISprite : public UIBasicSprite {
 public:
  const std::string& SpriteName() const { return sprite_; }
  // An empty name shows nothing.
  void SetSprite(std::string_view name);
  Ref<Atlas> GetAtlas() const { return atlas_; }
  void SetAtlas(Ref<Atlas> atlas) { Change(atlas_, atlas, kLook); }
  // Whether it could show this sprite.
  bool HasSprite(std::string_view name) const { return Find(name) != nullptr; }
  // Another sprite for a while, without a change of its name: a pressed button. False if there is none of
  // that name; then, or without a name, it shows its own.
  bool ShowInstead(std::string_view name);

  // Where sprites without an atlas of their own look, in this order.
  static void AddSharedAtlas(Ref<Atlas> atlas);

 protected:
  const AtlasSprite* Picture() const override;
  void Fill(Quads& quads, const Matrix& to) const override;
  bool Outdated() const override;

 private:
  const AtlasSprite* Find(std::string_view name) const;

  Field<std::string> sprite_{"sprite"};
  Field<Atlas> atlas_{"atlas"};
  Field<Atlas> sprite_atlas_{"spriteAtlas"};  // where the layout's sprite lies; searched last
  std::string instead_;
  mutable uint32_t searched_ = 0;  // the shared atlases as they were when it was last drawn
};

// A whole texture or a part of it, also what a camera draws into a render target.
class UITexture : public UIBasicSprite {
 public:
  UITexture();

  Ref<Texture> MainTexture() const { return texture_; }
  void SetTexture(Ref<Texture> texture);
  // In parts of the texture, from its lower left corner; a repeating texture goes on beyond 0 to 1.
  Rect UvRect() const { return {uv_corner_.x, uv_corner_.y, uv_size_.x, uv_size_.y}; }
  void SetUvRect(Rect uv);

 protected:
  const AtlasSprite* Picture() const override;
  Ref<Material> PictureMaterial() const override;

 private:
  Field<Texture> texture_;
  Field<Vec2> uv_corner_{"uvCorner"};
  Field<Vec2> uv_size_{"uvSize", Vec2{1, 1}};
  Field<Material> material_{"material"};
  mutable AtlasSprite picture_;
};

// A sprite that is an asset by itself.
class UI2DSprite : public UIBasicSprite {
 public:
  Ref<Atlas> Sprite2D() const { return sprite_; }
  void SetSprite2D(Ref<Atlas> sprite) { Change(sprite_, sprite, kLook); }

 protected:
  const AtlasSprite* Picture() const override;

 private:
  Field<Atlas> sprite_{"sprite2D"};
};

}  // namespace game
