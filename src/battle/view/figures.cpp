#include "battle/view/figures.h"

#include "battle/sim/actors/hero.h"
#include "battle/sim/tick.h"
#include "battle/view/figure_pose.h"
#include "engine/draw/shader.h"
#include "tables/rows/heroes.h"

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

constexpr Color kPlainPaper = {0.5f, 0.5f, 0.5f}, kHitFlash = {0.88f, 0.85f, 0.78f};
constexpr Color kVariantTint = {0.36f, 0.4f, 0.62f}, kGroundShadow = {0.05f, 0.03f, 0.07f, 0.26f};
constexpr Matrix kLaidDown = {{1, 0, 0, 0, 0.42f * 1.28f, 0.42f, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
constexpr float kFlashSeconds = 0.06f, kWobbleSeconds = 0.24f, kTurnPerTick = 0.67f;
constexpr float kTeleport = 80;  // a longer way in one tick is not shown as a movement
constexpr float kEndPointSize = 188;
constexpr float kMaxAspect = 1.1f;  // a wider figure is drawn smaller

constexpr std::string_view kQualityBases[] = {"bases/white",  "bases/green",  "bases/blue",
                                              "bases/purple", "bases/orange", "bases/red"};

std::string_view BaseOf(const ActorAIBase& actor) {
  if (const auto* hero = actor.As<HeroAI>())
    return kQualityBases[std::clamp(hero->heroTemp->star / 10000 - 1, 0, 5)];
  const bool walks =
      actor.kind == ActorKind::Monster || actor.kind == ActorKind::Summon || actor.kind == ActorKind::Npc;
  return !walks ? "" : actor.isCampHero ? "bases/plain" : "bases/monster";
}

float HeightOf(const ActorAIBase& actor) {
  if (actor.kind == ActorKind::EndPoint) return kEndPointSize;
  // Small monsters are enlarged to be seen; the tall figures would hide the road.
  return actor.actorHeight * (actor.kind == ActorKind::Hero || actor.isBoss ? 0.96f : 1.14f);
}

bool IsShown(const Figure& figure) { return figure.actor && figure.model.figure && !figure.actor->isHidden; }

FigurePose PoseAt(const StagePen& pen, const Figure& figure) {
  const ActorAIBase& actor = *figure.actor;
  const AnimationController::State& clip = actor.actorAnim.Current();
  const float own_time = pen.time + static_cast<float>(actor.Id() % 16) * 0.37f;
  FigurePose pose =
      PoseOf(clip, std::max(clip.time - (clip.paused ? 0 : pen.lag * clip.speed), 0.0f), own_time);
  if (actor.kind == ActorKind::EndPoint) pose = {};
  if (actor.curState == ActorStatus::Disappear && actor.actorInfo.curHp == 0) pose.upright = 0;
  if (actor.isDizziness > 0) pose.limbs.lean += 5 * Swing(own_time * 1.5f);
  if (const float since = pen.time - figure.hitAt; since < kWobbleSeconds) {
    pose.limbs.lean += 6 * (1 - since / kWobbleSeconds) * Swing(0.25f + 1.5f * since / kWobbleSeconds);
  }
  return pose;
}

void DrawBase(StagePen& pen, const Figure& figure) {
  if (!IsShown(figure)) return;
  const ActorAIBase& actor = *figure.actor;
  const float width = figure.model.doll ? 88 : 30 + figure.height * 0.42f;
  pen.Stand(BaseOf(actor), {figure.position.x, 0, figure.position.z}, width, Color().WithAlpha(actor.alpha));
}

Rect BoxOf(const AtlasSprite& sprite, Vec2 foot, float scale) {
  const float reach = std::max(sprite.pivot.x, sprite.size.x - sprite.pivot.x) * scale;
  return {foot.x - reach, foot.y - sprite.pivot.y * scale, 2 * reach, sprite.size.y * scale};
}

float ScaleOf(const StagePen& pen, const DecorationMark& mark, const AtlasSprite& sprite) {
  return mark.width * pen.table.ScaleAt(mark.position.z) / sprite.size.x;
}

void DrawDecoration(StagePen& pen, const DecorationMark& mark) {
  const AtlasSprite& sprite = *pen.art.Find(mark.sprite);
  const float scale = ScaleOf(pen, mark, sprite);
  const Vec2 foot = pen.table.ToStage(mark.position);
  AddPivoted(pen.QuadsOf(sprite), sprite, StagePose(foot, {scale, scale}));
  if (const AtlasSprite* part = pen.art.Find(mark.turning)) {
    AddPivoted(pen.QuadsOf(*part), *part,
               StagePose(foot + mark.axle * scale, {scale, scale}, -14 * pen.time));
  }
}

}  // namespace

Figures::Figures() { figures_.reserve(512); }

void Figures::Add(ActorAIBase& actor) {
  const auto place = std::partition_point(
      figures_.begin(), figures_.end(), [&](const Figure& figure) { return figure.actor.Id() < actor.Id(); });
  const float facing = actor.forward.x < -0.2f ? -1 : 1;
  figures_.insert(place, {actor, actor.position, actor.position, facing})->height = HeightOf(actor);
}

const Figure* Figures::Find(ActorId actor) const {
  const auto found = std::partition_point(figures_.begin(), figures_.end(),
                                          [&](const Figure& figure) { return figure.actor.Id() < actor; });
  return found != figures_.end() && found->actor.Id() == actor && found->actor ? &*found : nullptr;
}

void Figures::Hit(ActorId actor, float time) {
  const Figure* found = Find(actor);
  // A figure under steady fire would stay white.
  if (found && time - found->hitAt > kWobbleSeconds) figures_[found - figures_.data()].hitAt = time;
}

void Figures::Follow() {
  std::erase_if(figures_, [](const Figure& figure) { return !figure.actor; });
  for (Figure& figure : figures_) {
    const ActorAIBase& actor = *figure.actor;
    figure.before = Distance(figure.now, actor.position) < kTeleport ? figure.now : actor.position;
    figure.now = actor.position;
    const float wanted = std::abs(actor.forward.x) > 0.2f ? actor.forward.x : figure.facing;
    figure.facing = std::clamp(figure.facing + std::copysign(kTurnPerTick, wanted), -1.0f, 1.0f);
    figure.trailingHp = std::max(figure.trailingHp - 0.6f * kTickSeconds, actor.actorInfo.hpPer1());
  }
}

void Figures::Place(StageArt& art, const TableView& table, float between) {
  for (Figure& figure : figures_) {
    if (!figure.actor) continue;
    figure.model = art.FindModel(figure.actor->model);
    figure.position = Lerp(figure.before, figure.now, between);
    figure.height = HeightOf(*figure.actor);
    const AtlasSprite* sprite = figure.model.figure;
    if (!sprite) continue;
    const float above_foot = sprite->size.y - sprite->pivot.y;
    figure.height *= std::min(kMaxAspect * above_foot / sprite->size.x, 1.0f);
    const float scale = figure.height * table.ScaleAt(figure.position.z) / above_foot;
    figure.box = BoxOf(*sprite, table.ToStage(figure.position), scale);
  }
}

void Figures::DrawBases(StagePen& pen) const {
  for (const Figure& figure : figures_) DrawBase(pen, figure);
}

void Figures::DrawStanding(StagePen& pen, std::span<const DecorationMark> decorations) {
  order_.Clear();
  for (int32_t i = 0; i < std::ssize(figures_); ++i) {
    const Figure& figure = figures_[i];
    if (IsShown(figure)) order_.Add({i, figure.position.z, figure.model.figure->texture.Get(), figure.box});
  }
  for (int32_t i = 0; i < std::ssize(decorations); ++i) {
    const DecorationMark& mark = decorations[i];
    const AtlasSprite* sprite = pen.art.Find(mark.sprite);
    if (!sprite) continue;
    const Rect box = BoxOf(*sprite, pen.table.ToStage(mark.position), ScaleOf(pen, mark, *sprite));
    order_.Add({~i, mark.position.z, sprite->texture.Get(), box});
  }
  for (const BatchOrder::Item& item : order_.Sort()) {
    item.index >= 0 ? Draw(pen, figures_[item.index]) : DrawDecoration(pen, decorations[~item.index]);
  }
}

void Figures::DrawAlone(StagePen& pen, ActorId actor) const {
  const Figure* figure = Find(actor);
  if (!figure || !IsShown(*figure)) return;
  DrawBase(pen, *figure);
  Draw(pen, *figure);
}

void Figures::Draw(StagePen& pen, const Figure& figure) const {
  const ActorAIBase& actor = *figure.actor;
  const AtlasSprite& sprite = *figure.model.figure;
  const FigurePose pose = PoseAt(pen, figure);
  const float scale = figure.box.height / sprite.size.y;
  const Vec2 size = {scale * figure.facing, scale * pose.upright};
  const Vec3 foot = figure.position + Vec3(pose.lunge * figure.facing, pose.hop, 0);
  Quads& quads = pen.QuadsOf(*sprite.texture, paper_);

  // The end point's shadow is printed on the board.
  if (actor.kind != ActorKind::EndPoint) {
    const Matrix ground = StagePose(pen.table.ToStage({foot.x, 0, foot.z}), {1, 1}) * kLaidDown;
    AddPivoted(quads, sprite, ground * StagePose({}, size),
               kGroundShadow.WithAlpha(kGroundShadow.a * actor.alpha));
  }
  const size_t first = quads.size();
  const Matrix to = StagePose(pen.table.ToStage(foot), size);
  if (figure.model.doll) {
    AddPuppet(quads, *figure.model.doll, pose.limbs, to);
  } else {
    AddPivoted(quads, sprite, to * StagePose({}, {1, 1}, pose.limbs.lean));
  }
  const bool is_variant = InstanceMarkManager::GetModelChangeByResourseId(actor.model) == 1;
  const Color light = pen.time - figure.hitAt < kFlashSeconds ? kHitFlash
                      : is_variant                            ? kVariantTint
                                                              : kPlainPaper;
  for (Vertex& vertex : std::span(quads).subspan(first)) vertex.color = light.WithAlpha(actor.alpha);
}

}  // namespace game::battle
