/*
 * Behaviours that scale, turn, scroll, order or restart the particles, clips and renderers on or
 * below their node. Some act once on start, some each frame, and ParticleSize only when Resize is
 * called. ParticleRotate and ParticleSize keep the first values and compute from those, so
 * repeated calls do not add up. Changes to materials go through ChangeableMaterial, and the two
 * behaviours that go on during a pause ask TimeStandsStill.
 */
#include "widgets/waiting/particle_behaviours.h"

#include "engine/draw/drawable.h"
#include "engine/scene/world.h"
#include "widgets/effects/particle_behaviours.h"

namespace game {
namespace {

const ComponentClass<ParticleAdaption> kParticleAdaptionClass;
const ComponentClass<ParticleDelayAdd> kParticleDelayAddClass;
const ComponentClass<ParticleRotate> kParticleRotateClass;
const ComponentClass<ParticleSize> kParticleSizeClass;
const ComponentClass<RotateThis> kRotateThisClass;
const ComponentClass<test_uv> kTextureScrollClass;
const ComponentClass<ControlParticle> kControlParticleClass;
const ComponentClass<UIAnimEffectSyn> kAnimEffectSynClass;
const ComponentClass<ParticleAnimation> kParticleAnimationClass;
const ComponentClass<RealTimeParticle> kRealTimeParticleClass;
const ComponentClass<SkeletonClip> kSkeletonClipClass;

// The engine's plain materials serve everything that has none, so they are never changed.
Material& ChangeableMaterial(Drawable& renderer) {
  return renderer.SharedMaterial() ? *renderer.SharedMaterial() : renderer.OwnMaterial();
}

// A pause stops the time without changing its scale.
bool TimeStandsStill(const FrameClock& clock, float max_scale) {
  // Compares with real time, so the frame length doesn't matter: with 0.001, a real frame of 0.02
  // seconds stands still if game time moved by at most 0.00002.
  return clock.delta <= clock.real_delta * max_scale;
}

}  // namespace

void ParticleAdaption::OnStart() {
  for (ParticleSystem* system : node().GetComponentsInChildren<ParticleSystem>()) {
    // Multiplies the present value, so a second run would shrink the particles twice.
    system->sizeMultiplier = system->sizeMultiplier * NarrowScreenFactor();
  }
}

void ParticleRotate::Rotate(float degrees) {
  if (ps_) {
    // Counted from the noted angles, not from the last turn: 30 degrees given twice still means
    // 30, not 60.
    ps_->startAngle = own_angles_ + Vec2{degrees, degrees};
  } else if ((ps_ = node().GetComponent<ParticleSystem>())) {
    own_angles_ = ps_->startAngle;
  }
}

void ParticleSize::Remember(Node& part) {
  const auto system = part.GetComponent<ParticleSystem>();
  parts_.push_back({&part, system, part.Position(), part.Scale()});
  if (system) {
    parts_.back().size = system->sizeMultiplier;
    parts_.back().speed = system->startSpeed;
  }
  for (Node* child : part.Children()) {
    // An inactive child is left out with everything below it, and later calls of Resize won't
    // touch it either.
    if (child->IsActive()) Remember(*child);
  }
}

void ParticleSize::Resize(float size, bool init) {
  particlesSize = size;
  // Noted once, on the first call; nodes that join the effect later are not scaled.
  if (parts_.empty()) Remember(node());
  for (const Part& part : parts_) {
    if (!part.node) continue;
    // Positions scale as well, this node's own included: (10, 0, 0) becomes (20, 0, 0) at size 2
    // and returns at size 1.
    part.node->SetPosition(part.position * size);
    // A node with a system keeps its scale; its particles change in size and speed instead.
    if (!part.system) {
      part.node->SetScale(part.scale * size);
      continue;
    }
    part.system->sizeMultiplier = part.size * size;
    part.system->startSpeed = part.speed * size;
    if (!init) continue;
    part.system->Stop(false);
    part.system->Clear(false);
    part.system->Play(false);
  }
}

void RotateThis::OnUpdate() {
  node().SetRotation(node().Rotation() * Quat::Euler(rotation * world().Clock().delta));
}

void test_uv::OnUpdate() {
  const auto renderer = play ? node().GetComponent<Drawable>() : nullptr;
  if (!renderer) return;
  // Scaled by frame time, so the speed doesn't depend on the frame rate. While `play` is off the
  // offset is kept, and scrolling goes on from there.
  offset_ += Vec2{x1speed, y1speed} * world().Clock().delta;
  ChangeableMaterial(*renderer).SetTextureOffset(offset_);
}

void ControlParticle::SetRenderQueue() {
  for (Drawable* renderer : node().GetComponentsInChildren<Drawable>()) {
    if (isSupportChild || &renderer->node() == &node())
      ChangeableMaterial(*renderer).SetRenderQueue(renderQueue);
  }
  if (runOnlyOnce) SetEnabled(false);
}

void UIAnimEffectSyn::OnUpdate() {
  // The particles start only when the clip has ended and could be started again; if it could not,
  // the next frame tries once more.
  if (!anim || anim->IsPlaying() || !anim->PlayDefault()) return;
  if (particle) particle->Play();
}

void ParticleAnimation::OnUpdate() {
  if (!TimeStandsStill(world().Clock(), 0.001f)) return;
  for (ClipPlayer* player : node().GetComponentsInChildren<ClipPlayer>(Inactive::Include)) {
    // Clips go on by themselves with this flag, which stays set after the pause, while particles
    // have to be stepped by hand below.
    player->ignoreTimeScale = true;
  }
  for (ParticleSystem* system : node().GetComponentsInChildren<ParticleSystem>()) {
    system->Step(world().Clock().real_delta);
  }
}

void RealTimeParticle::OnUpdate() {
  // A much stricter limit than in ParticleAnimation: a game slowed to 0.0005 of real time counts
  // as stopped there, but not here.
  if (!TimeStandsStill(world().Clock(), 0.000001f)) return;
  for (ParticleSystem* system : node().GetComponentsInChildren<ParticleSystem>()) {
    system->Step(world().Clock().real_delta);
  }
}

}  // namespace game
