/*
 * Draws each effect as one or more moving copies of a sprite, with the movement worked out from
 * its age, so that nothing is remembered between frames. The sprite's prefix picks a row of
 * kEffectLooks, whose Motion decides the way of drawing and, through PassOf, the pass. The
 * overload for EffectData turns the simulation's state into an EffectSight and hands it to the
 * overload for sights, but draws connections and running shots by its own branches. An effect
 * shows in just one pass, so all three have to be run to show everything.
 */
#include "battle/view/effect_view.h"

#include "battle/sim/effects/effect.h"
#include "battle/sim/geometry.h"
#include "battle/sim/tick.h"
#include "engine/animation/easing.h"
#include "engine/base/random.h"
#include "enums/modes.h"
#include "tables/rows/skills.h"

namespace game::battle {
namespace {

enum class Motion { Burst, Slash, Puff, Float, Strike, Dart, Drop, Swirl, Ring, Glow };

// How effects with such a sprite appear. The first entry that fits counts.
struct EffectLook {
  std::string_view prefix;  // of the sprite
  Motion motion;
  float width;    // on an actor or in flight
  float seconds;  // of a hit
  // The sprite of the burst on the ground, which DrawDrop needs; each row with Motion::Drop names
  // one.
  std::string_view landing = {};
};
// The empty prefix fits every sprite. It has to stay last, since no row after it would be reached,
// and it has to stay, since LookOf reads the result without checking for the end.
constexpr EffectLook kEffectLooks[] = {
    {"effects/burst", Motion::Burst, 58, 0.3f},
    {"effects/flash", Motion::Burst, 70, 0.3f},
    {"effects/spark", Motion::Burst, 40, 0.35f},
    {"effects/slash", Motion::Slash, 76, 0.25f},
    {"effects/smoke", Motion::Puff, 76, 0.5f},
    {"effects/dust", Motion::Puff, 90, 0.5f},
    {"effects/poison", Motion::Puff, 44, 0.5f},
    {"effects/bolt", Motion::Strike, 80, 0.3f},
    {"effects/arrow", Motion::Dart, 66, 0.3f},
    {"effects/fireball", Motion::Dart, 60, 0.3f},
    {"effects/meteor", Motion::Drop, 170, 0.35f, "effects/burst_fire"},
    {"effects/anchor", Motion::Drop, 120, 0.35f, "effects/dust"},
    {"effects/orb", Motion::Swirl, 46, 0.7f},
    {"effects/ring", Motion::Ring, 110, 0.5f},
    {"effects/glow", Motion::Glow, 130, 0.5f},
    {"effects/rays", Motion::Glow, 220, 0.5f},
    {"", Motion::Float, 38, 0.7f},
};
constexpr float kPlacedWidth = 100;                // of an effect in the scene, at scale 1
constexpr float kAreaWidth = 170;                  // from which an effect is shown as several small ones
constexpr float kTailLength = 90, kTailWidth = 8;  // of a shot, stage units
constexpr float kArcHeight = 0.22f;                // of a parabola, per unit of its length

const EffectLook& LookOf(std::string_view sprite) {
  return *std::find_if(std::begin(kEffectLooks), std::end(kEffectLooks),
                       [&](const EffectLook& look) { return sprite.starts_with(look.prefix); });
}

// One appearance of a sprite; `part` runs from 0 to 1.
void DrawOnce(StagePen& pen, std::string_view sprite, Motion motion, Vec3 at, float width, float part,
              float turn) {
  // Callers may pass a part that has not begun or has run out; the landing burst of DrawDrop ends
  // this way.
  if (part < 0 || part >= 1) return;
  // Growth is complete after a third of the time. Fading sets in at part 0.6, and at 0.8 the alpha
  // is 0.2 * 2.5 = 0.5.
  const float grown = Ease(Easing::EaseOut, std::min(part * 3, 1.0f));
  const Color fading = Color().WithAlpha(std::min((1 - part) * 2.5f, 1.0f));
  switch (motion) {
    case Motion::Burst: return pen.Stand(sprite, at, width * Lerp(0.5f, 1, grown), fading, turn + 30 * part);
    case Motion::Slash: return pen.Stand(sprite, at, width, fading, 50 - 110 * Ease(Easing::EaseOut, part));
    case Motion::Puff:
      return pen.Stand(sprite, at + Vec3(0, 12 + 26 * part, 0), width * Lerp(0.4f, 1, grown), fading, turn);
    case Motion::Float:
    case Motion::Drop:
    case Motion::Swirl:
      return pen.Stand(sprite, at + Vec3(0, 50 * part, 0), width * grown, fading, 10 * Swing(part));
    // Comes down from 1.4 widths above the point to 0.4 widths, where it stays for the last two
    // thirds.
    case Motion::Strike: return pen.Stand(sprite, at + Vec3(0, width * (1.4f - grown), 0), width, fading);
    case Motion::Dart:
      // Arrives at half time and then stays while it fades. The angle fits the path: 60 to the
      // right and 200 down is a slope of about -73 degrees.
      return pen.Stand(sprite, at + Vec3(-60, 200, 0) * std::max(1 - part * 2, 0.0f), width, fading, -73);
    case Motion::Ring:
      return pen.Lay(sprite, Flat(at), Vec2{width, width} * Lerp(0.3f, 1.15f, grown), fading);
    case Motion::Glow: return pen.Stand(sprite, at, width * Lerp(0.6f, 1, grown), fading, 40 * part);
  }
}

// What stays until it is stopped, such as the sign of a buff.
void DrawLasting(StagePen& pen, const EffectSight& effect, Motion motion, float width) {
  const Vec3 at = effect.at;
  // Without a duration there is no part to go by, so the sign grows to full size in a sixth of a
  // second and then pulses with its age.
  const float pulse = Swing(effect.age * 0.9f), grown = std::min(effect.age * 6, 1.0f);
  if (motion == Motion::Ring)
    return pen.Lay(effect.sprite, Flat(at), Vec2{width, width} * (grown + 0.04f * pulse));
  if (motion == Motion::Glow)
    return pen.Stand(effect.sprite, at, width * grown, Color().WithAlpha(0.6f + 0.2f * pulse));
  // Several signs on one actor stand side by side.
  const float side = (static_cast<float>(effect.number % 3) - 1) * 22;
  // The column beside it comes from the number: 6, 7 and 8 give -22, 0 and 22, and 9 shares the
  // place of 6.
  const float above = effect.isAtHead ? 34 : 14;
  pen.Stand(effect.sprite, at + Vec3(side, above + 4 * pulse, 0), std::min(width, 38.0f) * grown, {},
            8 * pulse);
}

// A point of the area. Both parts run from 0 to 1, and the first leads along it.
Vec3 SpotIn(const AimMark& area, const Rect& field, float along, float across) {
  using enum ECircleType;
  const Vec3 at = Flat(area.center);
  const float aside = (across - 0.5f) * area.width;
  switch (area.type) {
    case FullScreen: return {Lerp(field.x, field.Right(), along), 0, Lerp(field.y, field.Top(), across)};
    case ThroughScreen: return {Lerp(field.x, field.Right(), along), 0, at.z + aside};
    case ThroughScreenUpDown: return {at.x + aside, 0, Lerp(field.y, field.Top(), along)};
    case SkillRangeLine:
      return at + area.direction * (area.length * along) + TurnByYaw(area.direction, 90) * aside;
    case RangeX:  // one arm after the other
      // Here across is not used. An along of 0.25 gives 0.5 - 0.5 = 0, the crossing on the first
      // arm, and 0.75 gives the same point on the second.
      return at +
             DirectionOfYaw(along < 0.5f ? -45 : 45) * (area.length * (std::fmod(2 * along, 1.0f) - 0.5f));
    default:
      // The root spreads the points evenly over the surface: a quarter of them fall within half
      // the radius, which holds a quarter of the circle.
      return at + TurnByYaw(area.direction, area.angle * (across - 0.5f)) * (area.radius * std::sqrt(along));
  }
}

int CopiesIn(const AimMark& area) {
  switch (area.type) {
    case ECircleType::FullScreen: return 24;
    case ECircleType::ThroughScreen:
    case ECircleType::ThroughScreenUpDown:
    case ECircleType::RangeX: return 14;
    default: return 7;
  }
}

// Small copies all over the area, or over a circle of the effect's width; they repeat every `period` seconds
// for as long as the effect lasts.
void DrawShower(StagePen& pen, const EffectSight& effect, const EffectLook& look, float width, float period) {
  constexpr float kSpreadSeconds = 0.2f;
  // An effect without a known area gets a full circle a little narrower than its width.
  const AimMark area =
      effect.area.value_or(AimMark{.center = effect.at, .radius = width * 0.42f, .angle = 360});
  const int copies = CopiesIn(area);
  for (int copy = 0; copy < copies; ++copy) {
    const float along = (static_cast<float>(copy) + 0.3f) / static_cast<float>(copies);
    // Copies further along start up to 0.2 seconds later. At age 0.6, period 0.45 and along 0.5
    // this is 0.5 / 0.45 = 1.11: round 1, with 0.11 of it done.
    const float rounds = (effect.age - kSpreadSeconds * along) / period, round = std::floor(rounds);
    // A negative round has not begun yet. A round is also left out if less than 0.6 of it would
    // fit into the duration: with 1 second and a period of 0.45, round 1 needs 0.72 and is shown,
    // round 2 needs 1.17 and is not.
    if (round < 0 || (effect.duration > 0 && (round + 0.6f) * period > effect.duration)) continue;
    // Steps of 0.382, from the golden ratio, keep neighbouring copies apart: the fractions run 0,
    // 0.382, 0.764, 0.146. The round moves each copy to a new place, and the remainder by 64 keeps
    // the number small enough for a float to hold the fraction well.
    const float turn =
        0.382f * (static_cast<float>(copy) + static_cast<float>(effect.number % 64) + 3 * round);
    const Vec3 at = SpotIn(area, pen.table.Field(), along, turn - std::floor(turn)) +
                    Vec3(0, look.motion == Motion::Dart ? 0 : 24, 0);
    DrawOnce(pen, effect.sprite, look.motion, at, std::max(look.width * 1.3f, 80.0f), rounds - round,
             360 * turn);
  }
}

// Falls out of the sky, bursts and lies there for a moment.
void DrawDrop(StagePen& pen, const EffectSight& effect, const EffectLook& look) {
  constexpr float kHeight = 520, kFallSeconds = 0.2f;
  // While it falls, lain is negative and the landing burst waits.
  const float part = std::min(effect.age / kFallSeconds, 1.0f), lain = effect.age - kFallSeconds;
  const Vec3 ground = Flat(effect.at) + Vec3(0, look.width * 0.35f, 0);
  if (lain >= 0)
    DrawOnce(pen, look.landing, Motion::Burst, ground, look.width * 1.7f, lain / look.seconds, 0);
  // Fades out over the last 0.2 seconds, which relies on a duration above 0; DrawEffect sends
  // effects without one to DrawLasting.
  const float alpha = std::clamp((effect.duration - effect.age) * 5, 0.0f, 1.0f);
  // The square makes the fall speed up: at half the time it is still at three quarters of the
  // height, 390 of 520.
  pen.Stand(effect.sprite, ground + Vec3(-0.5f, 1, 0) * (kHeight * (1 - part * part)), look.width,
            Color().WithAlpha(alpha));
}

// Copies that circle the middle and are drawn into it.
void DrawSwirl(StagePen& pen, const EffectSight& effect, const EffectLook& look, float radius) {
  constexpr int kCopies = 9;
  constexpr float kTurnsPerSecond = 0.8f, kWaysPerSecond = 1.4f;
  const float alpha = std::clamp((effect.duration - effect.age) * 4, 0.0f, 1.0f);
  for (int copy = 0; copy < kCopies; ++copy) {
    const float place = static_cast<float>(copy) / kCopies, way = place + kWaysPerSecond * effect.age;
    // At 1 the copy is on the rim and near 0 in the middle; when way passes a whole number it
    // starts again from the rim.
    const float left = 1 - (way - std::floor(way));
    // Four turns shared among nine copies put them 160 degrees apart, so each has a direction of
    // its own while its neighbours in distance lie elsewhere.
    const Vec3 at =
        effect.at + DirectionOfYaw(360 * (4 * place + kTurnsPerSecond * effect.age)) * (radius * left);
    // Copies shrink on their way in. They fade in over the first quarter of it, which hides the
    // jump back to the rim.
    pen.Stand(effect.sprite, at + Vec3(0, 20, 0), look.width * (0.5f + left),
              Color().WithAlpha(alpha * std::min(4 * (1 - left), 1.0f)));
  }
}

void DrawShot(StagePen& pen, std::string_view sprite, const EffectLook& look, Vec3 at, Vec3 heading,
              float scale, float age) {
  // The direction is taken after projection, so that tail and sprite follow the path as it looks
  // on the stage.
  const Vec2 from = pen.table.ToStage(at), way = pen.table.ToStage(at + heading) - from;
  // A pale tail, which grows as the shot leaves its archer, tells where it comes from.
  const Vec3 ahead = Vec3(way).Unit();
  const Vec2 side = Vec2{-ahead.y, ahead.x} * (kTailWidth / 2);
  const Vec2 end = from - Vec2{ahead.x, ahead.y} * (kTailLength * std::min(age * 5, 1.0f));
  // The end point is given twice, which makes the four-cornered shape a pointed one.
  pen.Polygon({{from - side, from + side, end, end}}, Color().WithAlpha(0.7f), "effects/flash_cream");
  // Darts point along their way; other sprites spin one and a half turns a second.
  const float angle = look.motion == Motion::Dart ? std::atan2(way.y, way.x) / kDegrees : -540 * age;
  pen.Stand(sprite, at, look.width * scale, {}, angle);
}

void DrawProjectile(StagePen& pen, const EffectData& effect, const EffectLook& look, float scale, float age) {
  const AttackAIBase& shot = effect.attackAI;
  // The position is that of the last tick, so it is taken back by the lag. A shot of age 0 has not
  // moved yet and stays where it is.
  Vec3 at = effect.position - effect.forward * (effect.age > 0 ? shot.moveSpeed * pen.lag : 0);
  Vec3 heading = effect.forward;
  if (EffectFlyType{effect.effectTemp->flyType} == EffectFlyType::Parabola) {
    // The length is the way flown plus the way left, so part still ends at 1 if the target moves.
    // The minimum of 1 prevents a division by zero.
    const float flown = Distance(shot.posFrom, at), length = std::max(flown + Distance(at, shot.posTo), 1.0f);
    const float part = flown / length;
    // The arc is 0 at both ends and highest halfway: a length of 200 gives 0.22 * 200 = 44.
    at.y += 4 * kArcHeight * length * part * (1 - part);
    // This is the slope of that arc, 0.88 at the start, 0 at the top and -0.88 at the end, so the
    // sprite tips over with its path.
    heading.y += 4 * kArcHeight * (1 - 2 * part);
  }
  DrawShot(pen, effect.resName, look, at, heading, scale, age);
}

// Lightning is jagged anew with every tick; any other line is bowed upwards.
void DrawConnection(StagePen& pen, const EffectData& effect, bool jagged) {
  constexpr int kPieces = 8;
  const Vec2 from = pen.table.ToStage(effect.connection->from.position);
  const Vec2 to = pen.table.ToStage(effect.connection->to.position);
  // The age counts ticks here, so frames within one tick repeat the same zigzag, and the id makes
  // two connections differ.
  Random random(effect.Id() * 1000 + static_cast<uint32_t>(effect.age));
  std::array<Vec2, kPieces + 1> points;
  for (int i = 0; i <= kPieces; ++i) {
    // The bow is 0 at both ends, which keeps the line fastened to its two actors, and 1 in the
    // middle.
    const float part = static_cast<float>(i) / kPieces, bow = 4 * part * (1 - part);
    points[i] = Lerp(from, to, part) + (jagged ? random.InCircle() * 16 : Vec2{0, 26}) * bow;
  }
  const std::pair<float, Color> strokes[] = {{8, Color::Hex(jagged ? 0xEFAE3C : 0x8757B3)}, {3, kCream}};
  for (const auto& [width, color] : strokes) {
    for (int i = 0; i < kPieces; ++i) pen.Line(points[i], points[i + 1], width, color);
  }
}

// An effect on an actor keeps to its figure, which is drawn between two ticks and at a height of its own.
Vec3 ShownPosition(const Figures& figures, const EffectData& effect) {
  const Figure* figure = effect.follows ? figures.Find(effect.attachMonsterAI.Id()) : nullptr;
  if (!figure) return effect.position;
  // The offset is measured from the simulated actor and then added to the drawn figure. Its height
  // is scaled along: 50 on an actor of 100 becomes 75 on a figure of 150.
  Vec3 offset = effect.position - figure->actor->position;
  offset.y *= figure->height / std::max(figure->actor->actorHeight, 1.0f);
  return figure->position + offset;
}

EffectPass PassOf(const EffectLook& look) {
  switch (look.motion) {
    case Motion::Glow: return EffectPass::Glow;
    case Motion::Ring: return EffectPass::Ground;
    default: return EffectPass::Air;
  }
}

}  // namespace

// The order of the cases matters. Effects without a duration leave first, because the later cases
// divide by it or fade towards its end.
void DrawEffect(StagePen& pen, const EffectSight& effect, EffectPass pass) {
  const EffectLook& look = LookOf(effect.sprite);
  if (pass != PassOf(look)) return;
  const bool is_large = effect.isPlaced || effect.scale > 1;
  // Large effects start from the common width, so scale 2 gives 200 whatever the sprite; stretch
  // is a lower limit.
  const float width = std::max((is_large ? kPlacedWidth : look.width) * effect.scale, effect.stretch);
  if (effect.duration <= 0) return DrawLasting(pen, effect, look.motion, width);
  if (look.motion == Motion::Drop) return DrawDrop(pen, effect, look);
  if (look.motion == Motion::Swirl && effect.isPlaced) return DrawSwirl(pen, effect, look, width / 2);
  // Rings and glows are left out, so that they stay one large picture.
  if (effect.isPlaced && width >= kAreaWidth && pass == EffectPass::Air)
    return DrawShower(pen, effect, look, width, 0.45f);
  // A hit plays at the pace of its look, whatever its duration, and draws nothing once that time
  // is over.
  const float part = effect.age / (effect.isHit ? look.seconds : effect.duration);
  DrawOnce(pen, effect.sprite, look.motion, effect.at, width, part,
           static_cast<float>(effect.number * 47 % 360));
}

// For a shot that is known only as a sight. It gets no arc, and the length of heading does not
// affect the tail.
void DrawFlight(StagePen& pen, const EffectSight& effect, Vec3 heading, EffectPass pass) {
  const EffectLook& look = LookOf(effect.sprite);
  if (pass == PassOf(look)) DrawShot(pen, effect.sprite, look, effect.at, heading, effect.scale, effect.age);
}

void DrawEffect(StagePen& pen, const Figures& figures, const EffectData& effect, EffectPass pass) {
  if (effect.IsHidden()) return;
  const EffectLook& look = LookOf(effect.resName);
  if (effect.connection) {
    // A connection belongs to the glow pass whatever its sprite; the look only decides whether it
    // is jagged.
    if (pass == EffectPass::Glow) DrawConnection(pen, effect, look.motion == Motion::Strike);
    return;
  }
  using enum EffectPlayType;
  // The age is taken back by the lag like the position of a shot, but not below 0. Effects that
  // last are numbered by GetEffectId() instead of Id(), so that the same sign keeps the same
  // column in DrawLasting.
  const EffectSight sight = {
      .sprite = effect.resName,
      .at = ShownPosition(figures, effect),
      .age = std::max(static_cast<float>(effect.age) * kTickSeconds - pen.lag, 0.0f),
      .duration = effect.duration,
      .scale = (effect.localScale + effect.scaleOffset.x) * effect.size,
      .stretch = effect.stretch,
      .isPlaced = effect.playType == PLACEMENT,
      .isHit = effect.playType == HITDAMAGE || effect.playType == HITCURE,
      .isAtHead = effect.pointType == EffectPoint::Head,
      .number = effect.duration > 0 ? effect.Id() : static_cast<uint32_t>(effect.GetEffectId()),
      .area = effect.area ? std::optional(MarkOfArea(*effect.area, effect.position, effect.forward))
                          : std::nullopt};
  if (!effect.attackAI.isRunning) return DrawEffect(pen, sight, pass);
  if (pass != PassOf(look)) return;
  if (effect.attackAI.flight != Flight::Ground)
    return DrawProjectile(pen, effect, look, sight.scale, sight.age);
  // What runs along the ground shows as a shower around its current position, or over its area if
  // it has one.
  DrawShower(pen, sight, look, kPlacedWidth * sight.scale, 0.5f);
}

}  // namespace game::battle
