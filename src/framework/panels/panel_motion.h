#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/widget.h"

namespace game {

// How a panel comes and goes: what is at the bottom stands and folds up from its foot, what is at the top
// hangs on threads, drops and sways.
enum class PanelMotion { None, Stands, Hangs };
template <>
struct EnumNames<PanelMotion> {
  static constexpr std::pair<std::string_view, PanelMotion> kAll[] = {
      {"none", PanelMotion::None}, {"stands", PanelMotion::Stands}, {"hangs", PanelMotion::Hangs}};
};

// A moment of it, relative to the place of rest.
struct MotionPose {
  float height = 1;  // of the standing sheet, which keeps its foot
  float up = 0;
  float angle = 0;  // degrees, about the upper edge
  float alpha = 1;
};
MotionPose MotionAt(PanelMotion motion, bool leaving, float seconds);
float MotionLength(PanelMotion motion, bool leaving);

// Moves a panel in and out, and leaves it at rest however it is interrupted.
class PanelMover : public Component {
 public:
  // Moves `body`, and fades the whole panel if it shall.
  void Come(PanelMotion motion, Ref<Node> body, bool fade);
  // Takes no touches any more, and switches the panel off at the end.
  void Go(PanelMotion motion, Ref<Node> body);
  void Stop();

  void OnLateUpdate() override;
  void OnDisable() override { Stop(); }

 private:
  void Begin(PanelMotion motion, Ref<Node> body);
  void Apply();
  void SwapEdges();

  PanelMotion motion_ = PanelMotion::None;
  Ref<Node> body_;
  Vec3 position_, scale_;
  Quat rotation_;
  Rect box_;
  std::array<Edge, 4> edges_;  // of the body: they would undo the movement
  float seconds_ = 0;
  bool moving_ = false;
  bool leaving_ = false;
  bool fades_ = false;
};

}  // namespace game
