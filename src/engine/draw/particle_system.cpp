/*
 * Simulates particles and draws each as a quad that faces the camera. Frame time gathers in
 * OnLateUpdate until Step cuts it into short pieces; in each piece the living move, the expired
 * are erased, and Emit turns the time passed into births through Add. Play and Stop only switch
 * emission, so after Stop the living go on ageing until their life is over or Clear removes them.
 * Draw relies on what Step and Add leave behind: every particle is younger than its life.
 */
#include "engine/draw/particle_system.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/draw/painter.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<ParticleSystem> kParticleSystemClass;

constexpr float kLongestStep = 0.05f;  // longer ones are cut, so that paths stay round
constexpr int kUsualParticles = 256;

// Its own source: what happens in a game does not depend on what is drawn.
Random& Chance() {
  static Random chance;
  return chance;
}

float Between(Vec2 range) { return Chance().Float(range.x, range.y); }

// The list must not be empty, which Add checks beforehand.
template <class T>
const T& Any(const std::vector<T>& list) {
  return list[static_cast<size_t>(Chance().Int(0, static_cast<int32_t>(list.size())))];
}

// The list must not be empty. With three entries and a part of 0.75, place is 1.5, so the result
// lies halfway between the second and the third.
template <class T>
T OverLife(const std::vector<T>& list, float part) {
  const float place = part * static_cast<float>(list.size() - 1);
  const size_t before = std::min(TruncTo<size_t>(place), list.size() - 1);
  const size_t after = std::min(before + 1, list.size() - 1);
  return Lerp(list[before], list[after], place - static_cast<float>(before));
}

}  // namespace

template <class F>
void ParticleSystem::ForTree(bool with_children, F&& call) {
  call(*this);
  if (!with_children) return;
  for (ParticleSystem* system : node().GetComponentsInChildren<ParticleSystem>()) {
    // The node's own search may return this system too, which has already been called.
    if (system != this) call(*system);
  }
}

void ParticleSystem::Play(bool with_children) {
  ForTree(with_children, [](ParticleSystem& system) {
    // A system that is still emitting keeps its clock; one that was stopped starts over with its
    // delay, while particles still alive stay.
    if (system.emitting_ || !system.Running()) return;
    system.emitting_ = true;
    system.particles_.reserve(
        static_cast<size_t>(std::clamp(static_cast<int>(system.most), 0, kUsualParticles)));
    system.time_ = 0;
    system.owed_ = 0;
  });
}

void ParticleSystem::Stop(bool with_children) {
  ForTree(with_children, [](ParticleSystem& system) { system.emitting_ = false; });
}

void ParticleSystem::Clear(bool with_children) {
  ForTree(with_children, [](ParticleSystem& system) { system.particles_.clear(); });
}

void ParticleSystem::OnEnable() {
  if (playOnEnable) Play(false);
}

void ParticleSystem::OnDisable() {
  Stop(false);
  Clear(false);
}

void ParticleSystem::OnLateUpdate() {
  passed_ += world().Clock().delta;
  // With a rest of 2, every third frame makes one step with the time of all three, so the pace
  // stays the same.
  if (world().Clock().frame % (rest + 1) == 0) Step(std::exchange(passed_, 0));
}

void ParticleSystem::Step(float seconds) {
  constexpr float kMaxSteps = 1000;  // a layout may write any speed
  // At most 50 seconds are simulated in one call, after speed is applied, which bounds the loop at
  // about a thousand rounds.
  seconds = std::min(seconds * speed, kMaxSteps * kLongestStep);
  while (seconds > 0) {
    const float step = std::min(seconds, kLongestStep);
    seconds -= step;
    for (Particle& particle : particles_) Move(particle, step);
    // Erased before Emit, so that the dead make room under `most` for the births of the same step.
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
    if (!emitting_) continue;
    time_ += step;
    // Counted from the end of the delay: with a delay of 1 and time_ going from 0.97 to 1.02, only
    // 0 to 0.02 is left for births.
    Emit(std::max(0.0f, time_ - step - startDelay), time_ - startDelay);
  }
}

// Births between two moments since the delay was over.
void ParticleSystem::Emit(float from, float to) {
  if (to <= 0) return;
  const float end = loop ? to : std::min(to, static_cast<float>(duration));
  const auto max_births = static_cast<float>(std::max<int>(most, 1));
  // Fractions carry over: a rate of 10 owes half a birth per step of 0.05, so one comes every
  // second step. The cap keeps an enormous rate from looping for long.
  owed_ = std::min(owed_ + std::max(0.0f, end - from) * rate, max_births + 1);
  // Each is born as old as its delay: with 1.5 owed at a rate of 10, it was due 0.05 seconds ago.
  for (; owed_ >= 1; --owed_) Add((owed_ - 1) / rate);
  for (const Vec2 burst : bursts) {
    float at = burst.x;
    // Moves the burst to its first repetition not before `from`: one at 1 with a duration of 5 and
    // a step from 5.98 to 6.03 lands at 6, and its particles start 0.03 old.
    if (loop && duration > 0 && at < from) at += std::ceil((from - at) / duration) * duration;
    if (at < from || at >= end) continue;
    for (int i = 0; i < TruncTo<int>(std::min(burst.y, max_births)); ++i) Add(to - at);
  }
  if (!loop && to >= duration) emitting_ = false;
}

// When `most` are alive the birth is dropped, not put off.
void ParticleSystem::Add(float age) {
  if (particles_.size() >= static_cast<size_t>(std::max(0, static_cast<int>(most)))) return;
  Particle particle = {};
  Vec2 place;
  float angle = Chance().Float(0, 360);  // from the top
  switch (shape) {
    case EmitShape::Point: break;
    case EmitShape::Circle:
    case EmitShape::Edge: {
      // The root spreads births evenly over the disc: a quarter of them falls within half the
      // radius, which holds a quarter of the area.
      const float reach = shape == EmitShape::Edge ? 1 : std::sqrt(Chance().Ratio());
      place = Vec2{std::sin(angle * kDegrees) * area.x, std::cos(angle * kDegrees) * area.y} * (reach / 2);
      break;
    }
    case EmitShape::Box:
      place = {Chance().Float(-area.x / 2, area.x / 2), Chance().Float(-area.y / 2, area.y / 2)};
      [[fallthrough]];
    // Replaces the full-circle angle, for Box as well; Point, Circle and Edge keep theirs, and the
    // latter two fly off by the same angle that placed them.
    case EmitShape::Cone: angle = Chance().Float(-spread, spread); break;
  }
  particle.position = Vec3(place);
  particle.velocity = Vec3(std::sin(angle * kDegrees), std::cos(angle * kDegrees)) * Between(startSpeed);
  // Converted once at birth, so later movements of the node have no effect; Draw then leaves out
  // the node's matrix.
  if (inWorld) {
    particle.position = node().ToWorld().Point(particle.position);
    particle.velocity = node().ToWorld().Vector(particle.velocity);
  }
  particle.life = Between(life);
  particle.size = Between(startSize);
  particle.angle = Between(startAngle);
  particle.spin = Between(spin);
  particle.turn = Chance().Float(0, 360);
  particle.tumble = Between(tumble);
  if (!colors.empty()) particle.color = Any(colors);
  if (!sprites.empty()) {
    particle.sprite = static_cast<uint32_t>(Chance().Int(0, static_cast<int32_t>(sprites.size())));
  }
  Move(particle, age);
  // This also turns away a life of zero, by which Draw would divide.
  if (particle.age < particle.life) particles_.push_back(particle);
}

void ParticleSystem::Move(Particle& particle, float seconds) const {
  const float scale = inWorld ? node().WorldScale().y : 1;
  particle.age += seconds;
  particle.velocity += Vec3(gravity) * (scale * seconds);
  // Without the lower bound, a drag of 30 over 0.05 seconds would give a factor of -0.5 and throw
  // the particle backwards.
  particle.velocity *= std::max(0.0f, 1 - drag * seconds);
  particle.position += particle.velocity * seconds;
  particle.angle += particle.spin * seconds;
  particle.turn += particle.tumble * seconds;
}

// The first sprite decides the blend for all of them.
Material& ParticleSystem::PlainMaterial() const {
  const AtlasSprite* first = atlas && !sprites.empty() ? atlas->Find(sprites[0]) : nullptr;
  return Material::Plain(first ? first->blend : Blend::Normal);
}

void ParticleSystem::Draw(Painter& painter) {
  if (particles_.empty() || !atlas) return;
  static std::vector<const AtlasSprite*> pictures;
  pictures.clear();
  for (const std::string& name : sprites) pictures.push_back(&atlas->Get(name));
  if (pictures.empty()) pictures.push_back(&atlas->Sprites().at(0));

  Quads* quads = nullptr;
  Ref<Texture> texture;
  const Matrix& to_world = node().ToWorld();
  const float scale = node().WorldScale().y;
  const Vec3 right = painter.Right();
  const Vec3 up = painter.Up();
  for (const Particle& particle : particles_) {
    const float part = particle.age / particle.life;
    const auto last = static_cast<uint32_t>(pictures.size() - 1);
    const uint32_t number =
        flipbook ? TruncTo<uint32_t>(part * static_cast<float>(pictures.size())) : particle.sprite;
    // The limit also covers a sprite number drawn at birth from a list that has become shorter
    // since.
    const AtlasSprite& picture = *pictures[std::min(number, last)];
    if (!picture.texture) continue;
    // Neighbours in the list that share a texture share a batch; each change of texture asks for a
    // new one.
    if (!quads || texture != picture.texture) {
      texture = picture.texture;
      quads = &painter.AddQuads(UsedMaterial(), Properties(), *texture);
    }

    float size = particle.size * sizeMultiplier * scale / 2;
    if (!sizeOverLife.empty()) size *= OverLife<float>(sizeOverLife, part);
    Vec2 half = {size * picture.size.x / picture.size.y, size};
    if (sizePerAxis) half = {half.x * axisSize.x, half.y * axisSize.y};
    Color color =
        colorOverLife.empty() ? particle.color : particle.color * OverLife<Color>(colorOverLife, part);
    if (particle.tumble != 0) {
      // Turning about its middle line narrows the quad, mirrors it while the cosine is negative,
      // and dims it to 0.8 when seen edge-on.
      const float facing = std::cos(particle.turn * kDegrees);
      half.x *= facing;
      const float light = 0.8f + 0.2f * std::abs(facing);
      color = color * Color{light, light, light};
    }
    const float turned = particle.angle * kDegrees;
    const Vec3 across = (right * std::cos(turned) - up * std::sin(turned)) * half.x;
    const Vec3 along = (right * std::sin(turned) + up * std::cos(turned)) * half.y;
    const Vec3 centre = inWorld ? particle.position : to_world.Point(particle.position);
    const Rect& uv = picture.uv;
    const Rgba rgba = color.WithAlpha(color.a * opacity);
    quads->push_back({centre - across - along, {uv.x, uv.y}, rgba});
    quads->push_back({centre - across + along, {uv.x, uv.Top()}, rgba});
    quads->push_back({centre + across + along, {uv.Right(), uv.Top()}, rgba});
    quads->push_back({centre + across - along, {uv.Right(), uv.y}, rgba});
  }
}

}  // namespace game
