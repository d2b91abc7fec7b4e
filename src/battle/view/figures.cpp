#include "battle/view/figures.h"

#include "battle/sim/actors/hero.h"
#include "battle/sim/tick.h"
#include "battle/sim/world.h"
#include "tables/rows/heroes.h"

namespace game::battle {
namespace {

constexpr float kFlashSeconds = 0.06f, kWobbleSeconds = 0.24f, kTurnPerTick = 0.67f;
constexpr float kTeleport = 80;  // a longer way in one tick is not shown as a movement
constexpr float kShineThrough = 0.6f;
constexpr Vec2 kBodyPart = {0.8f, 0.9f};  // of a figure's box
constexpr float kEndPointSize = 188, kBoxSize = 72, kObjectSize = 120;

std::string_view BaseOf(const ActorAIBase& actor) {
  if (const auto* hero = actor.As<HeroAI>()) return BaseOfQuality(hero->heroTemp->star);
  const bool walks =
      actor.kind == ActorKind::Monster || actor.kind == ActorKind::Summon || actor.kind == ActorKind::Npc;
  if (!walks) return "";
  return actor.isCampHero ? "bases/plain" : "bases/monster";
}

float HeightOf(const ActorAIBase& actor) {
  switch (actor.kind) {
    case ActorKind::EndPoint: return kEndPointSize;
    case ActorKind::Box: return kBoxSize;
    case ActorKind::Interactive: return kObjectSize;
    // The tall figures would hide the road.
    case ActorKind::Hero:
    case ActorKind::Npc: return actor.actorHeight * 0.96f;
    // Small monsters are enlarged to be seen.
    default: return actor.actorHeight * (actor.isBoss ? 0.96f : 1.14f);
  }
}

bool IsShown(const Figure& figure) { return figure.actor && figure.model.figure && !figure.actor->isHidden; }

FigurePose PoseAt(const StagePen& pen, const Figure& figure) {
  const ActorAIBase& actor = *figure.actor;
  const AnimationController::State& clip = actor.actorAnim.Current();
  const float own_time = pen.time + static_cast<float>(actor.Id() % 16) * 0.37f;
  const float lag = actor.world.IsFrozen(actor) ? 0 : pen.lag * clip.speed;
  FigurePose pose = PoseOf(clip, std::max(clip.time - lag, 0.0f), own_time);
  if (actor.kind == ActorKind::EndPoint || actor.kind == ActorKind::Interactive) pose = {};
  if (actor.curState == ActorStatus::Disappear && actor.actorInfo.curHp == 0) pose.upright = 0;
  if (actor.dizzyFor > 0) pose.limbs.lean += 5 * Swing(own_time * 1.5f);
  if (const float since = pen.time - figure.hitAt; since < kWobbleSeconds) {
    pose.limbs.lean += 6 * (1 - since / kWobbleSeconds) * Swing(0.25f + 1.5f * since / kWobbleSeconds);
  }
  return pose;
}

// It goes with whoever folds up: after the last blow of a fight nobody clears the field.
void DrawBase(StagePen& pen, const Figure& figure) {
  if (!IsShown(figure)) return;
  const ActorAIBase& actor = *figure.actor;
  if (actor.curState == ActorStatus::Hang) return;
  const float left = actor.IsAlive() ? 1 : std::clamp(PoseAt(pen, figure).upright, 0.0f, 1.0f);
  DrawPaperBase(pen, BaseOf(actor), figure, actor.alpha * left);
}

}  // namespace

Figures::Figures() { figures_.reserve(512); }

void Figures::Add(ActorAIBase& actor) {
  const auto place = std::partition_point(
      figures_.begin(), figures_.end(), [&](const Figure& figure) { return figure.actor.Id() < actor.Id(); });
  Figure& figure = *figures_.insert(place, {{}, actor, actor.position, actor.position});
  figure.facing = actor.forward.x < -0.2f ? -1 : 1;
  figure.height = HeightOf(actor);
  if (const auto* hero = actor.As<HeroAI>())
    figure.heldModel = actor.world.setup.heroes[hero->entry].artifactModel;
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
    figure.held = art.FindModel(figure.heldModel).figure;
    figure.position = Lerp(figure.before, figure.now, between);
    figure.height = HeightOf(*figure.actor);
    figure.Fit(table);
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
  AddDecorations(order_, pen, decorations);
  for (const BatchOrder::Item& item : order_.Sort()) {
    if (item.index >= 0) {
      Draw(pen, figures_[item.index]);
    } else {
      DrawDecoration(pen, decorations[~item.index]);  // as AddDecorations numbers them
    }
  }
}

void Figures::DrawHiddenHeroes(StagePen& pen) const {
  for (const Figure& hero : figures_) {
    if (!IsShown(hero) || hero.actor->kind != ActorKind::Hero || !hero.actor->IsAlive()) continue;
    const bool covered = std::any_of(figures_.begin(), figures_.end(), [&](const Figure& figure) {
      return figure.position.z < hero.position.z && IsShown(figure) && !figure.actor->isCampHero &&
             Rect::Around(figure.box.Centre(), figure.box.Size() * kBodyPart).Contains(hero.box.Centre());
    });
    if (covered) Draw(pen, hero, kShineThrough);
  }
}

void Figures::DrawAlone(StagePen& pen, ActorId actor) const {
  const Figure* figure = Find(actor);
  if (!figure || !IsShown(*figure)) return;
  DrawBase(pen, *figure);
  Draw(pen, *figure);
}

void Figures::Draw(StagePen& pen, const Figure& figure, float alpha) const {
  const ActorAIBase& actor = *figure.actor;
  DrawPaper(
      pen, paper_, figure,
      {.pose = PoseAt(pen, figure),
       .alpha = actor.alpha * alpha,
       .flashes = pen.time - figure.hitAt < kFlashSeconds,
       .isVariant = InstanceMarkManager::GetModelChangeByResourseId(actor.model) == 1,
       .hasShadow = alpha == 1 && actor.kind != ActorKind::EndPoint});  // its shadow is printed on the board
}

}  // namespace game::battle
