#pragma once

#include <vector>

#include "engine/base/math.h"
#include "engine/draw/particle_system.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

struct PointerTouch;

// What lies above all panels: notices to everybody, the sign that the game waits for its server, and the
// sparks of a tap. There is one; without it nothing happens.
//
// While the game waits for an answer or loads a screen, nothing can be tapped. The taps of that time are made
// up for soon after, one after the other, if what they meant still lies there.
class TopPanelWindow : public Component {
 public:
  Field<Node> flowerGo{"flowerGo"};  // seen while the game waits
  Field<ParticleSystem> clickPS{"clickPS"};

  // Where notices are put.
  static Ref<Node> GetSystemBroadCastRoot();

  static void ShowFlower();
  static void HideFlower();
  static bool isFlower();

  // What the late taps are meant for. A list that shows something else there forgets them.
  static std::vector<Ref<Node>> LateTargets();
  static void ForgetTapsOn(const Node& node);

  static void Click(Vec3 position);  // in the world
  static void ClearClickEffect();
  static void StopClickEffect();
  static void ResumeClickEffect();

  void OnWake() override;
  void OnLateUpdate() override;  // once lists show what the answer has changed

 private:
  // One that came while the game waited, or while it began to.
  struct LateTap {
    int32_t finger;
    Vec2 place;
    Ref<Node> meant;
    double at;  // real time
  };
  void NoteTap(const PointerTouch& touch);

  std::vector<LateTap> late_taps_;
  Vec2 last_tap_;          // the place of the last one
  Ref<Node> last_meant_;   // and what it was meant for
  bool makes_up_ = false;  // the next tap is a late one that comes again
  double free_for_ = 0;    // seconds since the game last waited
  Ref<Node> broadcasts_;
};

}  // namespace game
