#pragma once

#include <string>
#include <vector>

#include "engine/draw/atlas.h"
#include "engine/draw/drawable.h"

namespace game {

// Where particles are born, and which way they fly: from the node, from a disc or from its edge outwards, or
// upwards within `spread` degrees, from the node or from anywhere in a box.
enum class EmitShape { Point, Circle, Edge, Cone, Box };
template <>
struct EnumNames<EmitShape> {
  static constexpr std::pair<std::string_view, EmitShape> kAll[] = {{"point", EmitShape::Point},
                                                                    {"circle", EmitShape::Circle},
                                                                    {"edge", EmitShape::Edge},
                                                                    {"cone", EmitShape::Cone},
                                                                    {"box", EmitShape::Box}};
};

// Many small sprites that are born, fly and fade: confetti, sparks, smoke, falling leaves. Pairs are the
// least and the most that chance gives; lists over life are evenly spread from birth to end. Lengths are
// units of the node. Switching the node off and on begins anew.
class ParticleSystem : public Drawable {
 public:
  Field<Atlas> atlas{"atlas"};
  Field<std::vector<std::string>> sprites{"sprites"};  // one by chance, or all in turn
  Field<bool> flipbook{"flipbook", false};             // shows all sprites in turn during a life

  Field<float> duration{"duration", 5};
  Field<bool> loop{"loop", true};
  Field<bool> playOnEnable{"playOnEnable", true};
  Field<float> startDelay{"startDelay", 0};
  Field<float> speed{"speed", 1};             // of time
  Field<int> rest{"rest", 0};                 // frames between two steps, as in tweens
  Field<float> rate{"rate", 10};              // births a second
  Field<std::vector<Vec2>> bursts{"bursts"};  // at this second, so many at once
  Field<int32_t> most{"most", 1000};          // alive at one time

  Field<EmitShape> shape{"shape", EmitShape::Cone};
  Field<Vec2> area{"area"};
  Field<float> spread{"spread", 25};
  Field<bool> inWorld{"inWorld", false};  // who was born stays behind when the node moves

  Field<Vec2> life{"life", Vec2{1, 1}};
  Field<Vec2> startSpeed{"startSpeed", Vec2{50, 50}};
  Field<Vec2> startSize{"startSize", Vec2{20, 20}};
  Field<float> sizeMultiplier{"sizeMultiplier", 1};
  Field<bool> sizePerAxis{"sizePerAxis", false};  // then startSize is multiplied by axisSize
  Field<Vec2> axisSize{"axisSize", Vec2{1, 1}};
  Field<Vec2> startAngle{"startAngle"};
  Field<Vec2> spin{"spin"};      // degrees a second
  Field<Vec2> tumble{"tumble"};  // the same about its own middle line, as paper does when it falls
  Field<std::vector<Color>> colors{"colors"};  // one by chance
  Field<Vec2> gravity{"gravity"};
  Field<float> drag{"drag", 0};  // the part of its speed that a particle loses in a second

  Field<std::vector<float>> sizeOverLife{"sizeOverLife"};
  Field<std::vector<Color>> colorOverLife{"colorOverLife"};

  // Each also for the systems below the node, by default.
  void Play(bool with_children = true);
  void Stop(bool with_children = true);  // no more births; who lives, lives on
  void Clear(bool with_children = true);
  bool IsPlaying() const { return emitting_ || !particles_.empty(); }
  int Count() const { return static_cast<int>(particles_.size()); }
  // Lets so many seconds pass at once, without beginning anew.
  void Step(float seconds);

  void OnEnable() override;
  void OnLateUpdate() override;
  void OnDisable() override;
  void Draw(Painter& painter) override;

 protected:
  Material& PlainMaterial() const override;

 private:
  struct Particle {
    Vec3 position;
    Vec3 velocity;
    float age, life;
    float size;
    float angle, spin;
    float turn, tumble;
    Color color;
    uint32_t sprite;
  };

  template <class F>
  void ForTree(bool with_children, F&& call);
  void Emit(float from, float to);
  void Add(float age);
  void Move(Particle& particle, float seconds) const;

  std::vector<Particle> particles_;
  float time_ = 0;    // since it began, the delay included
  float owed_ = 0;    // part of a birth
  float passed_ = 0;  // since the last step
  bool emitting_ = false;
};

}  // namespace game
