/*
 * Settles where a stage is aimed, whom it may reach and in which order. TakeAim sets posTarget,
 * from which many of the area tests measure, so it has to run before them. GetTargetList gathers
 * the candidates, OrderTargets arranges them, and CheckInRange picks the test for the row's shape
 * from a table and feeds it an AreaProbe. GetReach offers a quicker test for circles, which has to
 * agree with InCircleArea. Distances are measured flat, so height does not matter.
 */
#include "battle/sim/actors/monster.h"
#include "battle/sim/geometry.h"
#include "battle/sim/paths/path_follower.h"
#include "battle/sim/skills/skill_stage.h"
#include "battle/sim/world.h"
#include "tables/rows/skills.h"

namespace game::battle {
namespace {

// One candidate before one area.
struct AreaProbe {
  const SkillTargetTemplateVO& row;
  Vec3 position;
  float body;    // the candidate's radius
  Vec3 offset;   // flat, from the area's centre
  Vec3 aim;      // flat, from the stage's target point
  Vec3 forward;  // the caster's
  const Rect& screen;

  // The body is added, so an actor is reached as soon as its edge is: a castRadius of 5 and a body
  // of 1 reach a centre 6 away.
  float Reach() const { return static_cast<float>(row.castRadius) + body; }
  bool IsInReach() const { return offset.SquaredLength() <= Reach() * Reach(); }
  // `castRadius` is the full width here: 10 lets in 5 to either side, and the body is not added.
  bool IsInBand(float across) const { return std::abs(across) <= static_cast<float>(row.castRadius / 2); }
};

bool InNoArea(const AreaProbe&) { return false; }

// A radius of 0 means no limit, as it does in Reach::Excludes.
bool InCircleArea(const AreaProbe& p) { return p.row.castRadius == 0 || p.IsInReach(); }

bool InSectorArea(const AreaProbe& p) {
  if (!p.IsInReach()) return false;
  const Vec3 direction = p.offset.Unit();
  // A candidate right at the centre has no direction and counts as inside. `castAngle` is the
  // whole opening, so 90 allows 45 degrees to either side of forward; a full circle has to be let
  // through before the cosine, which rises again past 180 degrees.
  return direction == Vec3() || p.row.castAngle >= 360 ||
         Dot(p.forward, direction) >= CosDegrees(static_cast<float>(p.row.castAngle) / 2);
}

// `castAngle` is the width.
bool InRectangleArea(const AreaProbe& p) {
  const float along = Dot(p.forward, p.offset),
              half_width = (static_cast<float>(p.row.castAngle) + p.body) / 2;
  // By Pythagoras the difference is the squared distance from the middle line. An offset 5 long
  // with 4 along it lies 3 to the side; a width of 6 and a body of 1 give a half width of 3.5, so
  // it is hit. Actors behind the caster are not.
  return along > 0 && along < p.Reach() && p.offset.SquaredLength() - along * along < half_width * half_width;
}

bool InCrossArea(const AreaProbe& p) {
  // The turn lets two upright boxes stand for a cross whose arms run diagonally. With a castRadius
  // of 10 and a minRadius of 2, a turned offset of (4, 1) lies in an arm and (4, 4) between them.
  const Vec3 turned = TurnByYaw(p.aim, 45);
  const float x = std::abs(turned.x), z = std::abs(turned.z);
  const auto length = static_cast<float>(p.row.castRadius / 2),
             width = static_cast<float>(p.row.minRadius / 2);
  return (x <= length && z <= width) || (z <= length && x <= width);
}

// By SkillRangeType.
constexpr bool (*kAreaTests[])(const AreaProbe&) = {
    InNoArea,
    InCircleArea,
    InSectorArea,
    InRectangleArea,
    InNoArea,                                                // a line hits through its projectile
    [](const AreaProbe& p) { return p.IsInBand(p.aim.z); },  // from left to right
    [](const AreaProbe& p) {
      return p.screen.Contains({p.position.x, p.position.z});
    },
    InCrossArea,
    [](const AreaProbe& p) { return p.IsInBand(p.aim.x); },  // from front to back
};

// Lower comes first.
int64_t HitPointRank(const ActorInfo& info, SkillTargetType type) {
  switch (type) {
    case SkillTargetType::EnemyHpMax: return -info.curHp;
    case SkillTargetType::EnemyHpMin: return info.curHp;
    // The greatest loss ranks lowest: 300 of 1000 gives -700 and comes before 900 of 1000 with
    // -100.
    case SkillTargetType::FriendHpMaxLose: return info.curHp - info.maxHp;
    default: return info.maxHp - info.curHp;
  }
}

void GetTargetInOrder(const SkillEffectAI& stage, const ActorList& list, std::vector<ActorRef>& targets) {
  const SkillTargetType type{stage.skillTargetTemp->targetType};
  const auto outranks = [&](ActorRef a, ActorRef b) {
    return HitPointRank(a->actorInfo, type) < HitPointRank(b->actorInfo, type);
  };
  const SkillEffectAI::Reach reach = stage.GetReach();
  for (ActorAIBase* actor : list) {
    // Inserts each actor in its sorted place, after those of equal rank, so ties keep the order of
    // the list. The range is tested here, which is why GetTargetList can call the result final.
    if (!reach.Excludes(*actor) && stage.CheckInRange(*actor))
      targets.insert(std::upper_bound(targets.begin(), targets.end(), ActorRef(actor), outranks), actor);
  }
}

}  // namespace

// Returns false, with posTarget left as it was, if the centre needs an attack target or a path
// that the caster lacks.
bool SkillEffectAI::TakeAim(Vec3 pos) {
  switch (Center()) {
    // Only a given point keeps its height; the other centres are flattened below.
    case SkillRangeCenter::worldPoint: posTarget = pos; return true;
    case SkillRangeCenter::mine: pos = myActor->position; break;
    case SkillRangeCenter::target:
    case SkillRangeCenter::targetGround:
      if (!myActor->attackTarget()) return false;
      pos = myActor->attackTarget()->position;
      break;
    case SkillRangeCenter::enemyPath: {
      const MonsterAI* monster = myActor->As<MonsterAI>();
      if (!monster || !monster->pathFinding.myPathMark) return false;
      const KXPathfinding& path = monster->pathFinding;
      const auto percent = static_cast<float>(skillTargetTemp->castAngle);  // of the monster's way
      // A `castAngle` of 50 on a path 80 long gives the point at 40.
      pos = path.PointOnPath(path.pathLength * percent / 100);
      break;
    }
  }
  posTarget = Flat(pos);
  return true;
}

// Returns whether the list is final. False leaves the range tests to the caller; an unknown type
// gives an empty list that is final.
bool SkillEffectAI::GetTargetList(std::vector<ActorRef>& targets) const {
  using enum SkillTargetType;
  const ActorList &enemies = myActor->GetEnemyList(), &friends = myActor->GetFriendList();
  targets.clear();
  switch (SkillTargetType{skillTargetTemp->targetType}) {
    case EnemyAll: targets.assign(enemies.begin(), enemies.end()); return false;
    case FriendAll: targets.assign(friends.begin(), friends.end()); return false;
    case EnemyHpMax:
    case EnemyHpMin: GetTargetInOrder(*this, enemies, targets); break;
    case FriendHpMaxLose:
    case FriendHpMinLose: GetTargetInOrder(*this, friends, targets); break;
    case Mine: targets.push_back(myActor); break;
    case Target:
      if (myActor->atkTarget) targets.push_back(myActor->atkTarget);
      break;
    default: break;
  }
  return true;
}

// A band across the screen is swept from its left end, one down the screen in the order in which its targets
// came, since all stand at the same height. Every other area is hit in random order. The caster's own target
// goes first.
void SkillEffectAI::OrderTargets(std::vector<ActorRef>& targets) const {
  if (Shape() == SkillRangeType::ThroughScreen || Shape() == SkillRangeType::ThroughScreenUpDown) {
    float Vec3::*axis = Shape() == SkillRangeType::ThroughScreen ? &Vec3::x : &Vec3::y;
    std::sort(targets.begin(), targets.end(), [&](ActorRef a, ActorRef b) {
      // The id settles equal positions, so the order does not hang on how std::sort treats ties.
      return std::pair(a->position.*axis, a.Id()) < std::pair(b->position.*axis, b.Id());
    });
  } else {
    Random& random = myActor->world.random;
    // Draws from the world's own random source, one number for each target, so a change in the
    // number of draws shifts all later ones.
    for (ActorRef& target : targets) std::swap(target, targets[random.Int(0, std::ssize(targets))]);
  }
  const auto own = std::find(targets.begin(), targets.end(), myActor->atkTarget);
  // Moves the attack target to the front and keeps the others in order: A, B, C with C as its own
  // becomes C, A, B.
  if (own != targets.end()) std::rotate(targets.begin(), own, own + 1);
}

Vec3 SkillEffectAI::AreaCenter() const {
  if (Center() == SkillRangeCenter::mine) return myActor->position;
  if (Center() != SkillRangeCenter::target || !myActor->atkTarget) return posTarget;
  // A sector opens from the caster even when it is centred on a target; other shapes follow the
  // target to where it stands now.
  return Shape() == SkillRangeType::Sector ? myActor->position : myActor->atkTarget->position;
}

bool SkillEffectAI::CheckInRange(const ActorAIBase& targetActor) const {
  // Revive looks for the dead, so the usual test is turned round for it.
  if (Type() == SkillEffectPoint::Revive ? targetActor.IsAlive() : !targetActor.IsAvailable()) return false;
  // The attack target is in range whatever the shape says.
  if (Center() == SkillRangeCenter::target && myActor->attackTarget() == &targetActor) return true;
  const auto shape = static_cast<size_t>(Shape());
  // The shape comes from table data and must not index past the tests.
  if (shape >= std::size(kAreaTests)) return false;
  const Vec3 position = targetActor.position;
  return kAreaTests[shape]({*skillTargetTemp, position,
                            static_cast<float>(targetActor.actorInfo.colliderRadius),
                            Flat(position - AreaCenter()), Flat(position - posTarget), myActor->forward,
                            myActor->world.setup.level.screen});
}

SkillEffectAI::Reach SkillEffectAI::GetReach() const {
  // An empty reach has a radius of 0 and so excludes nobody; other shapes are left to
  // CheckInRange.
  if (Shape() != SkillRangeType::Circle) return {};
  return {AreaCenter(), static_cast<float>(skillTargetTemp->castRadius), myActor->attackTarget()};
}

bool SkillEffectAI::Reach::Excludes(const ActorAIBase& actor) const {
  const float reach = radius + static_cast<float>(actor.actorInfo.colliderRadius);
  // An actor exactly on the edge stays in, as in AreaProbe::IsInReach, and the attack target is
  // exempt, as in CheckInRange.
  return radius != 0 && &actor != target && Flat(actor.position - center).SquaredLength() > reach * reach;
}

Vec3 SkillEffectAI::GetRandomPosInTargetRange() const {
  Random& random = myActor->world.random;
  const Vec3 direction = DirectionOfYaw(random.Float(0, 360));
  // The root spreads the points evenly over the disc; without it they would crowd at the centre. A
  // ratio of 0.25 lands at half the radius, within which a quarter of the area lies.
  return posTarget +
         direction * (std::sqrt(random.Ratio()) * static_cast<float>(skillTargetTemp->castRadius));
}

}  // namespace game::battle
