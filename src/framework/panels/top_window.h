#pragma once

#include <optional>

#include "engine/base/math.h"
#include "engine/draw/particle_system.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

struct PointerTouch;

// What lies above all panels: notices to everybody, the sign that the game waits for its server, and the
// sparks of a tap. There is one; without it nothing happens.
//
// While the game waits for an answer or loads a screen, nothing can be tapped. A tap of that time is made up
// for soon after, if what it meant still lies there.
class TopPanelWindow : public Component {
 public:
  Field<Node> flowerGo{"flowerGo"};  // seen while the game waits
  Field<ParticleSystem> clickPS{"clickPS"};

  // Where notices are put.
  static Ref<Node> GetSystemBroadCastRoot();

  static void ShowFlower();
  static void HideFlower();
  static bool isFlower();

  static void Click(Vec3 position);  // in the world
  static void ClearClickEffect();
  static void StopClickEffect();
  static void ResumeClickEffect();

  void OnWake() override;
  void OnUpdate() override;

 private:
  // One that came while the game waited, or while it began to.
  struct LateTap {
    int32_t finger;
    Vec2 place;
    Ref<Node> meant;
    double at;  // real time
  };
  void NoteTap(const PointerTouch& touch);

  std::optional<LateTap> late_tap_;
  Vec2 last_tap_;  // the place of the last one that was in time
  Ref<Node> broadcasts_;
};

}  // namespace game
