#pragma once

#include <string>

#include "engine/draw/atlas.h"
#include "engine/draw/sprite_shape.h"
#include "engine/ui/widget.h"

namespace game {

template <>
struct EnumNames<SpriteType> {
  static constexpr std::pair<std::string_view, SpriteType> kAll[] = {{"simple", SpriteType::Simple},
                                                                     {"sliced", SpriteType::Sliced},
                                                                     {"tiled", SpriteType::Tiled},
                                                                     {"filled", SpriteType::Filled}};
};
template <>
struct EnumNames<FillDirection> {
  static constexpr std::pair<std::string_view, FillDirection> kAll[] = {
      {"horizontal", FillDirection::Horizontal},
      {"vertical", FillDirection::Vertical},
      {"radial90", FillDirection::Radial90},
      {"radial180", FillDirection::Radial180},
      {"radial360", FillDirection::Radial360}};
};
template <>
struct EnumNames<Flip> {
  static constexpr std::pair<std::string_view, Flip> kAll[] = {{"none", Flip::None},
                                                               {"horizontally", Flip::Horizontally},
                                                               {"vertically", Flip::Vertically},
                                                               {"both", Flip::Both}};
};

// A widget that shows a picture. Sliced is the default: a picture without borders is simply stretched.
class UIBasicSprite : public UIWidget {
 public:
  SpriteType Type() const { return type_; }
  void SetType(SpriteType type) { Change(type_, type, kLook); }
  Flip GetFlip() const { return flip_; }
  void SetFlip(Flip flip) { Change(flip_, flip, kLook); }
  // How much of a filled picture shows, 0 to 1.
  float FillAmount() const { return fill_amount_; }
  void SetFillAmount(float amount) { Change(fill_amount_, std::clamp(amount, 0.0f, 1.0f), kLook); }
  void SetFillDirection(FillDirection direction) { Change(fill_direction_, direction, kLook); }
  void SetInvert(bool invert) { Change(invert_, invert, kLook); }
  // Draws only this part of the box, in parts of its size; the picture is fitted into it.
  void SetDrawnPart(Rect part);

  // Without colour, as what is disabled or out of reach. Switching it off makes the widget white.
  bool Gray() const;
  void SetGray(bool gray);

  Vec2 NaturalSize() const override;
  Vec2 MinimumSize() const override;

 protected:
  // Whose fields are only read during the call; none shows nothing.
  virtual const AtlasSprite* Picture() const = 0;
  void Fill(Quads& quads) const override;
  Ref<Texture> PictureTexture() const override;
  Ref<Material> PictureMaterial() const override;

 private:
  Field<SpriteType> type_{"type", SpriteType::Sliced};
  Field<Flip> flip_{"flip", Flip::None};
  Field<FillDirection> fill_direction_{"fillDirection", FillDirection::Radial360};
  Field<float> fill_amount_{"fillAmount", 1};
  Field<bool> invert_{"invert", false};
  Field<bool> fill_center_{"fillCenter", true};
  Rect drawn_part_ = {0, 0, 1, 1};
};

// A picture of an atlas. Its name alone is enough: without an atlas the shared ones are searched.
class UISprite : public UIBasicSprite {
 public:
  const std::string& SpriteName() const { return sprite_; }
  // An empty name shows nothing.
  void SetSprite(std::string_view name);
  Ref<Atlas> GetAtlas() const { return atlas_; }
  void SetAtlas(Ref<Atlas> atlas);

  // Where sprites without an atlas of their own look, in this order.
  static void AddSharedAtlas(Ref<Atlas> atlas);
  static const AtlasSprite* FindShared(std::string_view name);

  void OnFieldSet() override;

 protected:
  const AtlasSprite* Picture() const override;
  bool Outdated() const override;

 private:
  Field<std::string> sprite_{"sprite"};
  Field<Atlas> atlas_{"atlas"};
  mutable const AtlasSprite* picture_ = nullptr;
  mutable Ref<Texture> found_in_;  // picture_ lives as long as this
};

// A whole texture, a part of it, or what a camera draws into a render target.
class UITexture : public UIBasicSprite {
 public:
  Ref<Texture> MainTexture() const { return texture_; }
  void SetTexture(Ref<Texture> texture);
  // In parts of the texture, from its lower left corner; beyond 0 to 1 a repeating texture repeats.
  void SetUvRect(Rect uv);
  void SetMaterial(Ref<Material> material);

 protected:
  const AtlasSprite* Picture() const override;
  Ref<Material> PictureMaterial() const override;
  bool Outdated() const override;

 private:
  Field<Texture> texture_{"texture"};
  Field<Vec2> uv_corner_{"uvCorner"};
  Field<Vec2> uv_size_{"uvSize", Vec2{1, 1}};
  Field<Material> material_{"material"};
  mutable AtlasSprite picture_;
};

// A picture that is an asset by itself.
class UI2DSprite : public UIBasicSprite {
 public:
  Ref<Atlas> Sprite2D() const { return sprite_; }
  void SetSprite2D(Ref<Atlas> sprite);

 protected:
  const AtlasSprite* Picture() const override;

 private:
  Field<Atlas> sprite_{"sprite2D"};
};

}  // namespace game
