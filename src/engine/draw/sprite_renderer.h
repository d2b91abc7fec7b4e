#pragma once

#include <string>

#include "engine/draw/atlas.h"
#include "engine/draw/drawable.h"
#include "engine/draw/sprite_shape.h"

namespace game {

// A sprite that stands in the scene with its pivot on the node. One unit of the sprite is a unit of the
// node.
class SpriteRenderer : public Drawable {
 public:
  Field<Atlas> atlas{"atlas"};
  Field<std::string> sprite{"sprite"};
  Field<Color> color{"color"};
  Field<SpriteType> type{"drawType", SpriteType::Simple};
  Field<Vec2> size{"size"};  // 0: the sprite's own
  Field<Flip> flip{"flip", Flip::None};
  Field<float> fill{"fill", 1};
  Field<FillDirection> direction{"direction", FillDirection::Radial360};
  Field<bool> grey{"grey", false};
  Field<float> lean{"lean", 0};  // moves what is 1 higher so far to the side: cast shadows, trees in the wind

  void Set(Ref<Atlas> from, std::string_view name);
  void Draw(Painter& painter) override;

 protected:
  Material& PlainMaterial() const override;

 private:
  const AtlasSprite* Picture() const;
};

}  // namespace game
