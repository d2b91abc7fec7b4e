/*
 * Turns a clip and the seconds since its start into a FigurePose: the turn of the limbs, a hop, a
 * lunge and how upright the figure stands. PoseOf begins with the resting pose, and the helper for
 * the clip overwrites the limbs, often with a value that Sample reads off a curve of keys. No
 * state is kept between calls. Strokes, casts and blows that have run out leave the resting pose
 * as it is, while deaths and defeat hold their last pose.
 */
#include "battle/view/figure_pose.h"

#include <span>

#include "battle/view/stage_pen.h"
#include "engine/animation/easing.h"

namespace game::battle {
namespace {

constexpr float kStepSeconds = 0.32f;

// Keys stand in rising order of at, and a curve needs at least two of them.
struct PoseKey {
  float at, value;
};
// Back, forward, and upright again: degrees to the left over the parts of the clip.
constexpr PoseKey kStrike[] = {{0, 0}, {0.28f, 10}, {0.5f, -14}, {1, 0}};
// Drawn back, stretched out, and at rest again.
constexpr PoseKey kThrust[] = {{0, 0}, {0.3f, -0.6f}, {0.5f, 1}, {0.65f, 1}, {1, 0}};
// The dip to -0.4 swings the limbs past their rest, as the cast is let go.
constexpr PoseKey kCastLift[] = {{0, 0}, {0.35f, 1}, {0.6f, 1}, {0.75f, -0.4f}, {1, 0}};
constexpr PoseKey kRecoil[] = {{0, 0}, {0.2f, 1}, {1, 0}};

// Finds the pair of keys around the part and eases between them: 0.39 in kStrike lies halfway from
// 0.28 to 0.5, between the values 10 and -14. Parts outside the curve get its end values.
float Sample(std::span<const PoseKey> keys, float part) {
  size_t next = 1;
  while (next + 1 < keys.size() && keys[next].at < part) ++next;
  const PoseKey a = keys[next - 1], b = keys[next];
  return Lerp(a.value, b.value,
              Ease(Easing::EaseInOut, std::clamp((part - a.at) / (b.at - a.at), 0.0f, 1.0f)));
}

void Walk(FigurePose& pose, float seconds) {
  const float sway = Swing(seconds / kStepSeconds / 2);
  pose.hop = 8 * std::abs(sway);
  pose.limbs = {.lean = 4 * sway, .head = -2 * sway, .left = 12 * sway, .right = 12 * sway};
}

void Strike(FigurePose& pose, float part) {
  const float lean = Sample(kStrike, part);
  pose.limbs = {.lean = lean, .head = lean / 3, .left = -lean, .right = 2.8f * lean};
  // A lean to the left counts as back, so the sign turns: 10 moves the figure back by 8, -14
  // forward by 11.2.
  pose.lunge = -lean * 0.8f;
}

// The second of two attacks that take turns.
void Thrust(FigurePose& pose, float part) {
  // The right arm is raised both when drawn back and when stretched out: -0.6 already gives 1.02,
  // cut to 1.
  const float reach = Sample(kThrust, part), level = std::min(1.7f * std::abs(reach), 1.0f);
  pose.limbs = {.lean = -6 * reach, .head = 4 * reach, .left = 24 * reach, .right = -56 * level};
  pose.lunge = 26 * reach;
}

void Cast(FigurePose& pose, float lift) {
  pose.limbs = {.lean = 6 * lift, .head = 8 * lift, .left = -38 * lift, .right = 30 * lift};
  // A negative lift turns the limbs the other way but must not push the figure below its ground.
  pose.hop = 16 * std::max(lift, 0.0f);
}

// Thrown back by a blow.
void Recoil(FigurePose& pose, float strength) {
  pose.limbs = {.lean = 9 * strength, .head = 6 * strength, .left = -16 * strength, .right = 16 * strength};
  pose.lunge = -6 * strength;
}

// How far the knees give, before a leap and after it.
void Crouch(FigurePose& pose, float depth) {
  pose.limbs = {.lean = -7 * depth, .head = 5 * depth, .left = 24 * depth, .right = 24 * depth};
  pose.upright = 1 - 0.14f * depth;
}

}  // namespace

FigurePose PoseOf(const AnimationController::State& clip, float seconds, float idleTime) {
  using enum AniType;
  FigurePose pose = {RestingPose(idleTime * 2)};
  // A clip without a length counts as finished.
  const float part = clip.length > 0 ? std::clamp(seconds / clip.length, 0.0f, 1.0f) : 1;
  switch (clip.type) {
    case Run: Walk(pose, seconds); break;
    case Attack1:
    case Attack3:
    case DuelAttack1:
    case DuelAttack3:
      if (part < 1) Strike(pose, part);
      break;
    case Attack2:
    case DuelAttack2:
      if (part < 1) Thrust(pose, part);
      break;
    case Skill1:
    case Skill2:
    case Skill3:
    case Skill4:
      // A cast in three parts rears up, trembles while it charges, and strikes.
      if (clip.part == 'c') {
        Strike(pose, Lerp(kStrike[1].at, 1, part));  // it has reared up already
      } else if (clip.part != 0) {
        // The part stops at 1, so the trembling runs on idleTime, which is not bound to the clip's
        // length.
        Cast(pose, clip.part == 'a' ? part : 1 + 0.15f * Swing(idleTime * 7));
      } else if (part < 1) {
        Cast(pose, Sample(kCastLift, part));
      }
      break;
    case DuelSkill1:
    case DuelSkill2:
    case DuelSkill3:
    case DuelSkill4:
    case DuelCharge:
    case Assist:
      if (part < 1) Cast(pose, Sample(kCastLift, part));
      break;
    case Hurt:
      if (part < 1) Recoil(pose, Sample(kRecoil, part));
      break;
    case Appear: pose.upright = Ease(Easing::Overshoot, part); break;
    case Death1:
    // The clamped part keeps the figure down after the end.
    case Death2: pose.upright = 1 - Ease(Easing::EaseIn, part); break;
    case Victory: Cast(pose, std::abs(Swing(idleTime * 1.1f))); break;
    case Defeat:
      pose.limbs = {.lean = -5 * part, .head = -10 * part, .left = 14 * part, .right = -20 * part};
      break;
    case Leap: pose.hop = 60 * Swing(part / 2); break;
    // Sinks from 1 to 0.86 upright; JumpLanding runs the same crouch backwards.
    case JumpOff: Crouch(pose, part); break;
    case JumpFlight: Cast(pose, 0.8f); break;
    case JumpLanding: Crouch(pose, 1 - part); break;
    default: break;
  }
  return pose;
}

}  // namespace game::battle
