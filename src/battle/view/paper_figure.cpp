/*
 * Draws the paper figures and the decorations of the stage from atlas sprites. Fit has to come
 * before DrawPaper: it settles the height and the box, and the drawing reads its scale back from
 * that box. Decorations first enter the same batch order as the figures, and DrawDecoration later
 * draws the ones that got in.
 */
#include "battle/view/paper_figure.h"

#include "engine/draw/shader.h"
#include "tables/rules/heroes.h"

namespace game::battle {
namespace {

// Hard light: mid-grey corners leave the paper as it is, lighter ones bleach it, darker ones shade it.
const Shader kPaperShader("Battle/Paper", {}, R"(
vec4 Paint() {
  vec4 paper = texture(_MainTex, uv, -0.6);
  vec3 light = colour.rgb / max(colour.a, 0.004) * 2.0 - 1.0;
  vec3 shaded = paper.rgb * (1.0 + min(light, 0.0));
  return vec4(mix(shaded, vec3(paper.a), max(light, 0.0)), paper.a) * colour.a;
})");

// The shader maps 0.5 to 0, which changes nothing. At full alpha the red of the flash, 0.88,
// becomes 0.76, so red goes 76% of the way to white.
constexpr Color kPlainPaper = {0.5f, 0.5f, 0.5f}, kHitFlash = {0.88f, 0.85f, 0.78f};
constexpr Color kVariantTint = {0.62f, 0.66f, 0.6f}, kGroundShadow = {0.05f, 0.03f, 0.07f, 0.26f};
// Cuts the height to 0.42 of itself and slants the sprite, which turns the standing figure into
// its shadow.
constexpr Matrix kLaidDown = {{1, 0, 0, 0, 0.42f * 1.28f, 0.42f, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
constexpr float kMaxAspect = 1.1f;  // a wider figure is drawn smaller

constexpr std::string_view kQualityBases[] = {"bases/white", "bases/green", "bases/blue",  "bases/purple",
                                              "bases/red",   "bases/gold",  "bases/orange"};

// The box reaches equally far to both sides of the foot, so it still covers a sprite that is
// mirrored. With a width of 100, a pivot at 30 and scale 1, the reach is 70 and the box 140 wide.
Rect BoxOf(const AtlasSprite& sprite, Vec2 foot, float scale) {
  const float reach = std::max(sprite.pivot.x, sprite.size.x - sprite.pivot.x) * scale;
  return {foot.x - reach, foot.y - sprite.pivot.y * scale, 2 * reach, sprite.size.y * scale};
}

// Both the box in AddDecorations and the drawing use this scale, so the two agree.
float ScaleOf(const StagePen& pen, const DecorationMark& mark, const AtlasSprite& sprite) {
  return mark.width * pen.table.ScaleAt(mark.position.z) / sprite.size.x;
}

}  // namespace

Material PaperMaterial() { return Material("Battle/Paper"); }

// Each whole kStar is one step: below two of them the base is white, from seven on it is orange.
// The clamp keeps the index inside the seven names.
std::string_view BaseOfQuality(int32_t star) { return kQualityBases[std::clamp(star / kStar - 1, 0, 6)]; }

void PaperFigure::Fit(const TableView& table) {
  const AtlasSprite* sprite = model.figure;
  if (!sprite) {  // nothing to see, but still to tap
    box = Rect::Around(table.ToStage(position), {height, height});
    return;
  }
  const float above_foot = sprite->size.y - sprite->pivot.y;
  // The height is changed in place, so it must be set afresh before Fit runs again, or a wide
  // figure shrinks once more. With 100 above the foot and a width of 220, the factor is 1.1 * 100
  // / 220 = 0.5.
  height *= std::min(kMaxAspect * above_foot / sprite->size.x, 1.0f);
  box = BoxOf(*sprite, table.ToStage(position), height * table.ScaleAt(position.z) / above_foot);
}

void DrawPaperBase(StagePen& pen, std::string_view base, const PaperFigure& figure, float alpha) {
  const float width = figure.model.doll ? 88 : 30 + figure.height * 0.42f;
  pen.Stand(base, {figure.position.x, 0, figure.position.z}, width, Color().WithAlpha(alpha));
}

// The model must have a figure sprite, even when a doll is drawn, because the scale and the
// texture come from it.
void DrawPaper(StagePen& pen, const Material& paper, const PaperFigure& figure, const PaperLook& look) {
  const AtlasSprite& sprite = *figure.model.figure;
  const FigurePose& pose = look.pose;
  const float scale = figure.box.height / sprite.size.y;
  const Vec2 size = {scale * figure.facing, scale * pose.upright};
  const Vec3 foot = figure.position + Vec3(pose.lunge * figure.facing, pose.hop, 0);
  Quads& quads = pen.QuadsOf(*sprite.texture, paper);

  if (look.hasShadow) {
    // The shadow starts from height 0, so a hop lifts the figure but not its shadow.
    const Matrix ground = StagePose(pen.table.ToStage({foot.x, 0, foot.z}), {1, 1}) * kLaidDown;
    AddPivoted(quads, sprite, ground * StagePose({}, size),
               kGroundShadow.WithAlpha(kGroundShadow.a * look.alpha));
  }
  // Taken after the shadow's quads, so that the colouring below leaves the shadow its own colour.
  const size_t first = quads.size();
  const Matrix to = StagePose(pen.table.ToStage(foot), size);
  if (figure.model.doll) {
    AddPuppet(quads, *figure.model.doll, pose.limbs, to);
  } else {
    AddPivoted(quads, sprite, to * StagePose({}, {1, 1}, pose.limbs.lean));
  }
  Color light = look.isVariant ? kVariantTint : kPlainPaper;
  if (look.flashes) light = kHitFlash;
  for (Vertex& vertex : std::span(quads).subspan(first)) vertex.color = light.WithAlpha(look.alpha);
  if (figure.held) {
    // The hands of all figures are about there.
    constexpr Vec2 kHand = {0.3f, 0.42f};
    constexpr float kHeldSize = 0.42f;
    const Vec2 whole = sprite.size * kHand;
    // Makes the held thing 0.42 of the sprite's height: for a sprite of 200 and a thing of 60 the
    // factor is 1.4. The figure's own scale and mirroring then come in through `to`.
    const float held = kHeldSize * sprite.size.y / figure.held->size.y;
    AddPivoted(pen.QuadsOf(*figure.held), *figure.held,
               to * StagePose(whole, {held, held}, pose.limbs.right + pose.limbs.lean),
               Color().WithAlpha(look.alpha));
  }
}

void AddDecorations(BatchOrder& order, StagePen& pen, std::span<const DecorationMark> decorations) {
  for (int32_t i = 0; i < std::ssize(decorations); ++i) {
    const DecorationMark& mark = decorations[i];
    const AtlasSprite* sprite = pen.art.Find(mark.sprite);
    if (!sprite) continue;
    const Rect box = BoxOf(*sprite, pen.table.ToStage(mark.position), ScaleOf(pen, mark, *sprite));
    // ~0 is -1 and ~1 is -2, so these indices never meet those that count up from 0.
    order.Add({~i, mark.position.z, sprite->texture.Get(), box});
  }
}

void DrawDecoration(StagePen& pen, const DecorationMark& mark) {
  // Not checked for null, so call this only for marks that AddDecorations has entered; it leaves
  // out those without a sprite.
  const AtlasSprite& sprite = *pen.art.Find(mark.sprite);
  const float scale = ScaleOf(pen, mark, sprite);
  const Vec2 foot = pen.table.ToStage(mark.position);
  AddPivoted(pen.QuadsOf(sprite), sprite, StagePose(foot, {scale, scale}));
  if (const AtlasSprite* part = pen.art.Find(mark.turning)) {
    AddPivoted(pen.QuadsOf(*part), *part,
               StagePose(foot + mark.axle * scale, {scale, scale}, -14 * pen.time));
  }
}

}  // namespace game::battle
