#pragma once

#include "engine/base/math.h"
#include "engine/draw/particle_system.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// What lies above all panels: notices to everybody, the sign that the game waits for its server, and the
// sparks of a tap. There is one; without it nothing happens.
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

 private:
  Ref<Node> broadcasts_;
};

}  // namespace game
