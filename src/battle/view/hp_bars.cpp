#include "battle/view/hp_bars.h"

#include "battle/sim/actors/monster.h"
#include "battle/sim/world.h"

namespace game::battle {
namespace {

constexpr int32_t kEndPointWithBar = 10051;  // the lantern
constexpr float kBarHeight = 9, kBarInset = 2, kBarAbove = 6;
constexpr Vec2 kOnRoof = {0, -18};  // the lantern's picture has room above it

constexpr BarLook kHeroBar = {"ui/life_hero", 54}, kEnemyBar = {"ui/life_monster", 46};
constexpr BarLook kBossBar = {"ui/life_boss", 100}, kEndPointBar = {"ui/life_hero", 84};
constexpr BarLook kCastBar = {"ui/life_boss", 60};

}  // namespace

void DrawBar(StagePen& pen, const BarLook& look, Vec2 centre, float value, float trailing) {
  pen.Fill("ui/life_slot", Rect::Around(centre, {look.width, kBarHeight}));
  const Rect inside = Rect::Around(centre, Vec2{look.width, kBarHeight} - Vec2{2, 2} * kBarInset);
  const auto filled = [&](float part) {
    // What still lives keeps a visible stub.
    return Rect{inside.x, inside.y, std::max(inside.width * std::min(part, 1.0f), inside.height),
                inside.height};
  };
  if (trailing > value) pen.Fill("ui/plain", filled(trailing), kCream);
  if (value > 0) pen.Fill(look.fill, filled(value));
}

void DrawHpBars(StagePen& pen, const Figure& figure) {
  if (!figure.actor || figure.actor->isHidden || !figure.actor->IsAvailable()) return;
  const ActorAIBase& actor = *figure.actor;
  Vec2 at = pen.table.ToStage(figure.position + Vec3(0, figure.height, 0)) + Vec2{0, kBarAbove};
  at.y = std::min(at.y, pen.Ceiling());
  if (actor.kind == ActorKind::EndPoint) {
    const BattleValues& values = actor.world.values;
    const float hearts = static_cast<float>(values.heart) / static_cast<float>(std::max(values.maxHeart, 1));
    if (actor.actorInfo.myId == kEndPointWithBar) DrawBar(pen, kEndPointBar, at + kOnRoof, hearts, 0);
    return;
  }
  if (const float health = actor.actorInfo.hpPer1(); health < 1 || actor.isBoss) {
    BarLook look = actor.isCampHero ? kHeroBar : kEnemyBar;
    if (actor.isBoss) look = kBossBar;
    DrawBar(pen, look, at, health, figure.trailingHp);
  }
  if (const auto* monster = actor.As<MonsterAI>(); monster && monster->IsCharging()) {
    DrawBar(pen, kCastBar, at + Vec2{0, kBarHeight + 2}, monster->ChargeProgress(), 0);
  }
}

}  // namespace game::battle
