/*
 * Turns an effect row and a role into a playing effect, and keeps its place and age until it ends.
 * Start fills a pooled holder from the columns of the role, and SetTransform, which reads what
 * Start has set, puts it on an actor. Update then follows the actor, refreshes a connection, runs
 * the projectile and ends the effect when its time is up. Ending only clears the id; the
 * controller collects the holder later.
 */
#include "battle/sim/effects/effect.h"

#include "battle/sim/skills/table_values.h"
#include "battle/sim/world.h"
#include "engine/text.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr float kActorStandardSize = 150;  // at which a resizable effect keeps its own size
constexpr float kHitSeconds = 1;

// An EffectTemplateVO row describes several effects: that of a skill's release, its flight, its place and its
// hits. These are the columns of one of them.
struct RoleColumns {
  std::string_view EffectTemplateVO::*asset;
  std::string_view EffectTemplateVO::*bind;  // null for the hits, which sit at the centre
  std::span<const float> EffectTemplateVO::*offset;
  std::span<const float> EffectTemplateVO::*scale;
};

const RoleColumns& ColumnsOfRole(EffectPlayType type) {
  using Row = EffectTemplateVO;
  // The order must match EffectPlayType, whose first value is 1; hence the - 1 below. A type of 0
  // has no entry and must not get here.
  static constexpr RoleColumns kRoles[] = {
      {&Row::release, &Row::bindRelease, &Row::offsetPos_Release, &Row::scale_Release},
      {&Row::flight, &Row::bindFlight, &Row::offsetPos_Flight, &Row::scale_Flight},
      {&Row::placement, &Row::bindPlacement, &Row::offsetPos_Placement, &Row::scale_Placement},
      {&Row::hitDamage, nullptr, &Row::offsetPos_Damage, &Row::scale_Damage},
      {&Row::hitCure, nullptr, &Row::offsetPos_Cure, &Row::scale_Cure},
  };
  return kRoles[static_cast<size_t>(type) - 1];
}

// By name or number; anything else is the centre.
EffectPoint ReadEffectPoint(std::string_view text) {
  // The index found here is cast to EffectPoint, so the order must be that of the enum.
  static constexpr std::string_view kNames[] = {"Root",  "Head", "Hand",  "Center",    "Ground", "Weapon",
                                                "JiaoG", "Halo", "Whole", "Wholeoppo", "Skymy",  "Skyoppo"};
  auto index =
      static_cast<int32_t>(std::find(std::begin(kNames), std::end(kNames), text) - std::begin(kNames));
  // No name matched, so the text is tried as a number: "4" is Ground, while "12" is out of range
  // and ends up as Center.
  if (index == std::ssize(kNames)) index = ParseNumber<int32_t>(text).value_or(-1);
  return index >= 0 && index < std::ssize(kNames) ? EffectPoint{index} : EffectPoint::Center;
}

Vec3 ReadVector(std::span<const float> values) {
  // A list with fewer than three values is ignored as a whole, not filled up.
  return values.size() >= 3 ? Vec3(values[0], values[1], values[2]) : Vec3();
}

void FollowActor(LineEnd& end) {
  // Once the actor is gone the position is left alone, which keeps the line's end where it last
  // was.
  if (end.actor) end.position = GetPoint(*end.actor, end.point);
}

Flight FlightOf(const SkillEffectAI& stage) {
  switch (stage.SpecialEffect()) {
    case SkillSpecialEffect::Bounce: return Flight::Bounce;
    case SkillSpecialEffect::ChainLightning: return Flight::LightningChain;
    case SkillSpecialEffect::Ground: return Flight::Ground;
    default: return Flight::Line;
  }
}

// A parabola follows the rules of a line; the view draws its arc.
Flight FlightOf(EffectFlyType type) {
  switch (type) {
    case EffectFlyType::Bounce: return Flight::Bounce;
    case EffectFlyType::Laser: return Flight::Beam;
    // Penetrate and None fly as a line too.
    default: return Flight::Line;
  }
}

}  // namespace

Vec3 GetPoint(const ActorAIBase& actor, EffectPoint point) {
  switch (point) {
    case EffectPoint::Head: return actor.Head();
    case EffectPoint::Hand:
    case EffectPoint::Center:
    case EffectPoint::Weapon: return actor.Center();
    // Only the head and the centre have places of their own; Ground, Halo, Whole and the rest
    // share the actor's position, and the view has to tell them apart by pointType.
    default: return actor.position;
  }
}

std::string_view MatchEffectName(const EffectTemplateVO& conf, EffectPlayType efPoType) {
  return conf.*ColumnsOfRole(efPoType).asset;
}

EffectRole RoleOf(const EffectTemplateVO& row, EffectPlayType type) {
  const RoleColumns& columns = ColumnsOfRole(type);
  EffectPoint point = EffectPoint::Center;
  if (columns.bind) point = ReadEffectPoint(row.*columns.bind);
  // A placement whose row names no point lies on the ground, which also keeps SetTransform from
  // making it follow.
  if (type == EffectPlayType::PLACEMENT && row.bindPlacement.empty()) point = EffectPoint::Ground;
  return {.asset = row.*columns.asset,
          .point = point,
          .seconds = columns.bind ? StaticDataCenter::GetTime(row.totalLen) : kHitSeconds,
          .offset = ReadVector(row.*columns.offset),
          .scale = ReadVector(row.*columns.scale)};
}

// The holder may have served another effect, so whatever a caller can set afterwards is put back
// here. Position and forward are not: the caller must set them next. The projectile is reset by
// the controller when it takes the holder back.
void EffectData::Start(uint32_t id, const EffectTemplateVO& row, EffectPlayType type) {
  const EffectRole role = RoleOf(row, type);
  id_ = id;
  effectTemp = &row;
  playType = type;
  resName = role.asset;
  pointType = role.point;
  duration = role.seconds;
  offset = role.offset;
  scaleOffset = role.scale;
  attachMonsterAI = nullptr;
  follows = isCastSkillEffect = false;
  localScale = size = 1;
  stretch = 0;
  age = 0;
  connection.reset();
  area = nullptr;
}

void EffectData::SetTransform(ActorAIBase& actor) {
  const bool is_placed = playType == EffectPlayType::PLACEMENT;
  const bool is_hit = playType == EffectPlayType::HITDAMAGE || playType == EffectPlayType::HITCURE;
  attachMonsterAI = actor;
  // A placement and an effect at the feet stay where they were put. A hit stays too if the row
  // sets hitDamageStop, which counts for cures as well as damage.
  follows = !is_placed && pointType != EffectPoint::Ground && pointType != EffectPoint::JiaoG &&
            !(is_hit && effectTemp->hitDamageStop == 1);
  // The offset is added along the world's axes and does not turn with the actor.
  position = GetPoint(actor, pointType) + offset;
  forward = is_placed ? Vec3(0, 0, 1) : actor.forward;
  // An actor of size 300 doubles the effect; without canResize the size stays at the 1 that Start
  // gave it.
  if (effectTemp->canResize == 1) size = actor.actorSize / kActorStandardSize;
}

void EffectData::Update() {
  if (follows) {
    // A following effect ends with its actor, before it ages or moves its projectile in this tick.
    if (!attachMonsterAI) return Stop();
    position = GetPoint(*attachMonsterAI, pointType) + offset;
    forward = attachMonsterAI->forward;
  }
  if (connection) {
    FollowActor(connection->from);
    FollowActor(connection->to);
  }
  ++age;
  if (attackAI.isRunning) attackAI.Update();
  // age was raised above, so the first update already counts as one tick. A duration of 0 skips
  // the test and leaves the end to Stop.
  if (duration > 0 && HasReached(SecondsOf(age), duration)) Stop();
}

void EffectData::Stop() {
  // An id of 0 means that the play is over, so a second call changes nothing. The holder itself
  // stays in the controller's list until its next Update.
  if (id_ == 0) return;
  id_ = 0;
  attackAI.isRunning = false;
  attackAI.state = AttackState::AS_END;
}

void EffectData::Ejection() {
  follows = false;
  // The offset is left out here, so a shot starts from the bare attach point. If the actor is
  // gone, the last position stands.
  if (attachMonsterAI) position = GetPoint(*attachMonsterAI, pointType);
}

void EffectData::SetConnection(LineEnd from, LineEnd to) {
  // Both ends are placed at once, since otherwise they would have no position from their actors
  // until the next Update.
  FollowActor(from);
  FollowActor(to);
  connection = {from, to};
}

int32_t EffectData::GetEffectId() const { return effectTemp->effectID; }

bool EffectData::IsHidden() const {
  return attachMonsterAI && attachMonsterAI->curState == ActorStatus::Portal && attachMonsterAI->isHidden;
}

bool EffectData::ShootBullet(ActorAIBase& actorFrom, ActorAIBase* attackTo, SkillEffectAI* stage,
                             float angle) {
  Ejection();
  // With a stage its special effect alone decides the flight; the row's flyType counts only for a
  // normal attack.
  const Flight flight = stage ? FlightOf(*stage) : FlightOf(EffectFlyType{effectTemp->flyType});
  if (attackAI.Launch(flight, actorFrom, attackTo, stage, angle)) return true;
  // The holder was taken when the effect was played, so a shot that never flew must be stopped to
  // get it back into the pool.
  Stop();
  return false;
}

}  // namespace game::battle
