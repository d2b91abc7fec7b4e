#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace game {

struct PvpShowTemplateVO;
struct SkillControlTemplateVO;

// The direction in which the camera swings first.
enum class ShakeType : int32_t { None, UpDown, DownUp, LeftRight, RightLeft, Round };

struct CameraShake {
  ShakeType type = ShakeType::None;
  int32_t range = 0;     // a table percentage of the visible height
  int32_t duration = 0;  // a table time
  float growth = 0;      // percent a second
};

// Shakes the orthographic camera on its node, after everything else has moved it.
class CameraMoveEffect : public Component {
 public:
  static CameraMoveEffect& Instance();  // of the main camera, made on demand

  void ShakeCamera(const CameraShake& shake);
  void ShakeCamera(const SkillControlTemplateVO& control);  // at most once a frame
  void ShakeCamera(const PvpShowTemplateVO& show);
  void Reset();
  // Moves the camera aside until ResetOffset(), which also ends a shake.
  void SetOffset(Vec3 offset);
  void ResetOffset();

  void OnLateUpdate() override;

 private:
  void Advance(float seconds);
  void MoveBy(Vec2 offset);

  ShakeType type_ = ShakeType::None;
  Vec3 offset_;
  Vec2 swing_, applied_;
  float left_ = 0, growth_ = 0;
  bool first_ = false;
  int64_t last_skill_frame_ = -1;
};

}  // namespace game
