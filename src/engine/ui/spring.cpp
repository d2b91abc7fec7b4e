/*
 * Draws a node towards a target by a part of the remaining way each frame, in real time. Begin
 * reuses or adds the component and enables it, which puts Advance into the scroll phase; on
 * arrival Advance disables it again.
 */
#include "engine/ui/spring.h"

#include <cmath>

#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<SpringPosition> kSpringClass;

}  // namespace

// Two half steps cover as much as a whole one, so the frame rate does not matter: strength 10 over
// 0.1 seconds gives 1 - e^-1, about 0.63.
float SpringPart(float strength, float seconds) { return 1 - std::exp(-strength * seconds); }

SpringPosition& SpringPosition::Begin(Node& node, Vec3 target, float strength) {
  const Ref<SpringPosition> old = node.GetComponent<SpringPosition>();
  SpringPosition& spring = old ? *old : node.AddComponent<SpringPosition>();
  spring.target = target;
  spring.strength = strength;
  spring.from_ = {};
  spring.SetEnabled(true);
  return spring;
}

void SpringPosition::OnEnable() { world().At(Phase::Scroll).AddOnce(this, &SpringPosition::Advance); }
void SpringPosition::OnDisable() { world().At(Phase::Scroll).Remove(this, &SpringPosition::Advance); }

void SpringPosition::Advance() {
  const Vec3 at = worldSpace ? node().WorldPosition() : node().Position();
  const Vec3 rest = static_cast<Vec3>(target) - at;
  // A thousandth of the way is not seen any more.
  if (from_.SquaredLength() == 0) from_ = rest;
  const bool there = rest.SquaredLength() <= from_.SquaredLength() * 1e-6f;
  const Vec3 next = there ? target : at + rest * SpringPart(strength, world().Clock().real_delta);
  worldSpace ? node().SetWorldPosition(next) : node().SetPosition(next);
  if (!there) return;
  // Reset before the signal, so that a listener may call Begin again without its new way being
  // undone.
  from_ = {};
  SetEnabled(false);
  onFinished();
}

}  // namespace game
