/*
 * Draws one atlas sprite with its pivot on the node's origin: Draw() works out box, margin and
 * pivot, and AddSprite() turns them into corners.
 */
#include "engine/draw/sprite_renderer.h"

#include "engine/draw/painter.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace game {
namespace {

const ComponentClass<SpriteRenderer> kSpriteRendererClass;

}  // namespace

void SpriteRenderer::Set(Ref<Atlas> from, std::string_view name) {
  atlas = from;
  sprite.assign(name);
}

const AtlasSprite* SpriteRenderer::Picture() const {
  return atlas && !sprite.empty() ? &atlas->Get(sprite) : nullptr;
}

Material& SpriteRenderer::PlainMaterial() const {
  const AtlasSprite* picture = Picture();
  return Material::Plain(picture ? picture->blend : Blend::Normal);
}

void SpriteRenderer::Draw(Painter& painter) {
  const AtlasSprite* picture = Picture();
  if (!picture || !picture->texture) return;
  const Vec2 box = size == Vec2() ? picture->size - Vec2{2, 2} * picture->margin : Vec2{size.x, size.y};
  const Vec2 margin = MarginAround(*picture, box);
  const Vec2 whole = box + margin * 2;
  // The pivot counts from the corner of the picture with its margin, and scales with both: without
  // borders, a picture 100 wide with margin 2 and pivot 50, drawn 192 wide, gets margin 4 and
  // pivot 100, so the box starts at -96.
  const Vec2 pivot = {picture->pivot.x / picture->size.x * whole.x,
                      picture->pivot.y / picture->size.y * whole.y};
  SpriteShape shape;
  shape.box = {margin.x - pivot.x, margin.y - pivot.y, box.x, box.y};
  shape.type = type;
  shape.flip = flip;
  shape.fill = fill;
  shape.direction = direction;
  shape.grey = grey;
  shape.top = shape.bottom = color.WithAlpha(color.a * opacity);
  Matrix to = node().ToWorld();
  // Applied before the node's own transform, so heights count from the pivot, which stays put: at
  // lean 0.5, a point 10 up moves 5 sideways.
  if (lean != 0) to = to * Matrix{{1, 0, 0, 0, lean, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
  AddSprite(painter.AddQuads(UsedMaterial(), Properties(), *picture->texture), *picture, shape, to);
}

}  // namespace game
