#include <cmath>
#include <optional>

#include "battle/sim/paths/path_follower.h"
#include "battle/sim/paths/path_mark.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"

namespace game::city {
namespace {

// The scenery moves in some frames only, which spares the device; what is far off moves even less often.
constexpr int kFramesAStep = 2, kFramesAGlide = 4;

// A figure that walks through the children of `pathmark`, once or again and again.
class CitizenAI : public Component {
 public:
  enum AnimState { None, Idle, Move };

  Field<int> curState{"curState", Move};
  Field<Node> pathmark{"pathmark"};
  Field<bool> bLoop{"bLoop", true};
  Field<float> moveSpeed{"moveSpeed", 20};
  Field<Node> figure{"figure"};  // hops and tilts with each step

  void OnStart() override { InitPath(); }
  void OnUpdate() override {
    passed_ += world().Clock().delta;
    if (world().Clock().frame % kFramesAStep > 0) return;
    if (path_ && curState == Move && MoveOnPath(moveSpeed)) Hop();
    passed_ = 0;
  }

 private:
  // Paths lie in the ground plane; the city is seen from the front.
  static Vec3 ToGround(Vec3 at) { return {at.x, 0, at.y}; }

  void InitPath() {
    battle::LevelPath road{.roadPoints = {}, .pathWidth = 1, .portal = {}};
    for (const Node* point : pathmark->Children()) road.roadPoints.push_back(ToGround(point->Position()));
    if (road.roadPoints.size() < 2) throw GameError(Join(pathmark->Path(), " needs two road points"));
    pathFinding_.myPathMark = &path_.emplace(road);
    pathFinding_.pathLength = path_->pathLength;
    Restart();
  }

  void Restart() {
    pathFinding_.JoinPath(0, path_->roadPoints.front());
    Place();
  }

  bool MoveOnPath(float speed) {
    if (pathFinding_.myDistance > path_->pathLength) {
      if (bLoop) Restart();
      return bLoop;
    }
    pathFinding_.MoveOnPath(speed, passed_);
    Place();
    return true;
  }

  // What stands lower is nearer.
  void Place() {
    const Vec3 at = pathFinding_.myPosition;
    node().SetPosition({at.x, at.z, at.z * kDepthPerHeight});
  }

  void Hop() {
    steps_ = std::fmod(steps_ + passed_ / kStepSeconds, 2.0f);
    const float swing = std::sin(steps_ * std::numbers::pi_v<float>);
    figure->SetPosition({0, std::abs(swing) * kHopHeight, 0});
    figure->SetAngles({0, 0, swing * kHopTilt});
  }

  static constexpr float kStepSeconds = 0.32f, kHopHeight = 4, kHopTilt = 4, kDepthPerHeight = 0.1f;

  std::optional<battle::PathMark> path_;
  battle::KXPathfinding pathFinding_;
  float steps_ = 0;
  float passed_ = 0;  // seconds since the last move
};

// An image of the background that fades in, glides to `target`, fades out and begins again.
class CitizenBoatAI : public Component {
 public:
  Field<Vec3> target{"target"};
  Field<float> delay{"delay", 0};

  void OnStart() override {
    sprite_ = node().GetComponentInChildren<SpriteRenderer>();
    start_ = node().Position();
    time_ = -delay;
    Show();
  }

  void OnUpdate() override {
    time_ += world().Clock().delta;
    if (world().Clock().frame % kFramesAGlide > 0) return;
    if (time_ >= kCycle) time_ = std::fmod(time_, kCycle);
    Show();
  }

 private:
  void Show() {
    const float way = std::clamp((time_ - kFadeIn) / kGlide, 0.0f, 1.0f);
    const float alpha = std::clamp(std::min(time_ / kFadeIn, (kCycle - time_) / kFadeOut), 0.0f, 1.0f);
    node().SetPosition(start_ + (target - start_) * way);
    sprite_->color = sprite_->color.WithAlpha(alpha);
  }

  static constexpr float kFadeIn = 0.1f, kGlide = 8, kFadeOut = 1, kCycle = kFadeIn + kGlide + kFadeOut;

  Ref<SpriteRenderer> sprite_;
  Vec3 start_;
  float time_ = 0;
};

const ComponentClass<CitizenAI> kCitizenClass;
const ComponentClass<CitizenBoatAI> kBoatClass;

}  // namespace
}  // namespace game::city
