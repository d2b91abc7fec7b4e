#include "battle/view/ground_marks.h"

#include "battle/sim/geometry.h"
#include "battle/sim/paths/pathfinding_center.h"
#include "battle/sim/posts.h"
#include "battle/sim/world.h"
#include "enums/modes.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"

namespace game::battle {
namespace {

constexpr float kPostWidth = 92;
constexpr float kRingLeaves = 0.3f;  // seconds
constexpr int kArcSteps = 72;
constexpr Color kHarmColor = Color::Hex(0xCB4630);
constexpr Color kHealColor = Color::Hex(0x8FF0A4);
constexpr Color kHoleColor = Color::Hex(0x3F2E4B);
constexpr float kTrailSpeed = 2000, kTrailStep = 150;          // along the road
constexpr float kTrailMarkSeconds = 0.6f, kTrailPause = 1.2f;  // between two runs
constexpr std::string_view kJobPins[] = {"marks/class_might", "marks/class_arcane", "marks/class_hunt",
                                         "marks/class_ward", "marks/class_care"};

struct MarkLook {
  Color color;
  float fill = 0.4f, rim = 5;  // a range is drawn more lightly than an aim

  Color Fill() const { return color.WithAlpha(fill * color.a); }
};

MarkLook LookOfMark(ECircleType type) {
  switch (type) {
    case ECircleType::SkillRangeForbid: return {kHarmColor};
    case ECircleType::HealRange: return {kHealColor};
    case ECircleType::HeroMoveRange: return {Color::Hex(0xBFE3FF), 0.26f, 3};
    case ECircleType::HeroAttackRange:
    case ECircleType::HeroSkillRange: return {kCream, 0.26f, 3};
    default: return {Color::Hex(0x8757B3)};  // stands out on grass, sand and snow
  }
}

void DrawRim(StagePen& pen, Vec2 from, Vec2 to, const MarkLook& look) {
  if (look.rim == 0) return;
  pen.Line(from - Vec2{0, 2}, to - Vec2{0, 2}, look.rim + 1, kShade.WithAlpha(0.45f * look.color.a));
  pen.Line(from, to, look.rim, look.color);
}

// A part of a ring with a dashed rim; a whole disc at 360 degrees.
void DrawSector(StagePen& pen, const AimMark& mark, float degrees, const MarkLook& look) {
  const float inner = mark.innerRadius > 0 && mark.innerRadius <= mark.radius ? mark.innerRadius : 0;
  const auto point = [&](int step, float radius) {
    const float yaw = degrees * (static_cast<float>(step) / kArcSteps - 0.5f);
    return pen.table.ToStage(Flat(mark.center) + TurnByYaw(mark.direction.Unit(), yaw) * radius);
  };
  for (int i = 0; i < kArcSteps; ++i) {
    const Vec2 from = point(i, mark.radius), to = point(i + 1, mark.radius);
    pen.Polygon({point(i, inner), from, to, point(i + 1, inner)}, look.Fill());
    if (i % 3 != 2) DrawRim(pen, from, to, look);
  }
}

void DrawBand(StagePen& pen, Vec3 from, Vec3 to, float width, const MarkLook& look) {
  const Vec3 side = TurnByYaw(Flat(to - from).Unit(), 90) * (width / 2);
  const auto at = [&](Vec3 point) { return pen.table.ToStage(Flat(point)); };
  const std::array corners = {at(from - side), at(from + side), at(to + side), at(to - side)};
  pen.Polygon(corners, look.Fill());
  for (size_t i = 0; i < 4; ++i) DrawRim(pen, corners[i], corners[(i + 1) % 4], look);
}

void DrawArea(StagePen& pen, const AimMark& mark, const MarkLook& look) {
  using enum ECircleType;
  const Rect& field = pen.table.Field();
  const Vec3 at = mark.center;
  const auto band = [&](Vec3 from, Vec3 to, float width) { DrawBand(pen, from, to, width, look); };
  switch (mark.type) {
    case SkillRangeLine: return band(at, at + Flat(mark.direction).Unit() * mark.length, mark.width);
    case ThroughScreen: return band({field.x, 0, at.z}, {field.Right(), 0, at.z}, mark.width);
    case ThroughScreenUpDown: return band({at.x, 0, field.y}, {at.x, 0, field.Top()}, mark.width);
    case FullScreen:
      return band({field.x, 0, field.Centre().y}, {field.Right(), 0, field.Centre().y}, field.height);
    case RangeX:
      for (const float yaw : {-45.0f, 45.0f}) {
        const Vec3 arm = DirectionOfYaw(yaw) * (mark.length / 2);
        band(at - arm, at + arm, mark.width);
      }
      return;
    default: return DrawSector(pen, mark, mark.type == SkillRangeSector ? mark.angle : 360, look);
  }
}

}  // namespace

void DrawAimMark(StagePen& pen, const AimMark& mark) { DrawArea(pen, mark, LookOfMark(mark.type)); }

void DrawStruckArea(StagePen& pen, const AimMark& area, bool helps, float alpha) {
  DrawArea(pen, area, {(helps ? kHealColor : kHarmColor).WithAlpha(alpha), 0.4f, 3});
}

AimMark RangeMarkOf(const TowerCtrl& post) {
  const HeroAI& hero = *post.myHero;
  return {.type = hero.isMelee ? ECircleType::HeroMoveRange : ECircleType::HeroAttackRange,
          .center = post.position,
          .radius = static_cast<float>(hero.isMelee ? hero.actorInfo.mobile : hero.actorInfo.range)};
}

void PostRings::Update(const BattleWorld& world, float seconds) {
  const bool invites = !world.IsEnd() && world.posts->CanSendInHero();
  const auto towers = world.posts->Towers();
  gone_.resize(towers.size(), kRingLeaves);
  for (size_t i = 0; i < towers.size(); ++i) {
    const bool is_free = invites && !towers[i].myHero && !towers[i].isLockOrHide();
    gone_[i] = is_free ? 0 : std::min(gone_[i] + seconds, kRingLeaves);
  }
}

void PostRings::Draw(StagePen& pen, const BattleWorld& world, std::optional<int32_t> selected) const {
  const auto towers = world.posts->Towers();
  const float pulse = Swing(pen.time * 0.8f);
  for (size_t i = 0; i < std::min(towers.size(), gone_.size()); ++i) {
    const auto lay = [&](std::string_view sprite, float size, float alpha) {
      pen.Lay(sprite, towers[i].position, {size, size}, Color().WithAlpha(alpha));
    };
    const bool is_selected = towers[i].towerID == selected;
    const float left = 1 - gone_[i] / kRingLeaves;
    if (is_selected) lay("effects/ring_gold", 150 + 6 * pulse, 1);
    if (left == 1 ? !is_selected : left > 0)
      lay("effects/ring", 132 + 6 * pulse + 90 * (1 - left), (0.6f + 0.2f * pulse) * left);
  }
}

void DrawPosts(StagePen& pen, const BattleWorld& world) {
  for (const TowerCtrl& post : world.posts->Towers()) {
    if (post.isHidden) continue;
    pen.Stand(post.myHero || post.isLocked ? "bases/plain" : "bases/plus", post.position, kPostWidth);
  }
}

void DrawTrails(StagePen& pen, const BattleWorld& world) {
  if (world.battleSceneState != EBattleState::FORMATIONS) return;
  for (const PathMark& path : world.paths->pathMarks()) {
    const float run = std::fmod(pen.time, path.pathLength / kTrailSpeed + kTrailPause);
    float side = 12;
    for (float way = kTrailStep; way < path.pathLength; way += kTrailStep, side = -side) {
      const float part = (run - way / kTrailSpeed) / kTrailMarkSeconds;
      if (part <= 0 || part >= 1 || path.IsInPortal(way)) continue;
      const Vec3 at = path.InterpPathByDistance(way);
      const Vec3 right = TurnByYaw(Flat(path.InterpPathByDistance(way + 10) - at).Unit(), 90);
      pen.Lay("marks/glyph_arrow", at + right * side, {38, 38}, kHarmColor.WithAlpha(std::sin(part * kPi)),
              right);
    }
  }
}

void DrawPortals(StagePen& pen, const BattleWorld& world) {
  const float size = 110 + 8 * Swing(pen.time * 0.6f);
  for (const PathMark& path : world.paths->pathMarks()) {
    if (!path.portal) continue;
    for (const Vec3 end : {path.startPosVec3, path.endPosVec3}) {
      // Whoever jumps or flies needs no hole.
      if (path.portal->portalType == PortalType::Invisible)
        DrawArea(pen, {.center = end, .radius = size * 0.44f}, {kHoleColor, 0.9f, 0});
      pen.Lay("effects/ring_blue", end, {size, size});
    }
  }
}

void DrawPostSigns(StagePen& pen, const BattleWorld& world) {
  for (const TowerCtrl& post : world.posts->Towers()) {
    if (post.isLocked && !post.myHero && !post.isHidden)
      pen.Stand("marks/lock", post.position + Vec3(0, 18, 0), 48);
    if (!post.myHero) continue;
    const auto job = static_cast<size_t>(HeroClassOf(post.myHero->heroTemp->heroType) - 1);
    if (job < std::size(kJobPins)) pen.Stand(kJobPins[job], post.position + Vec3(-38, -6, 0), 34);
  }
}

}  // namespace game::battle
