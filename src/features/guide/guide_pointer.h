#pragma once

#include <memory>

#include "data/guide/guide_table.h"
#include "engine/pointer.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "enums/guide.h"
#include "features/guide/pointer_motion.h"
#include "features/guide/public/mount_point.h"
#include "shell/tokens.h"

namespace game::guide {

// Dims the screen but for a round spot of light, which can close in on its place from the farthest corner.
class GuideFocusEffect : public Component {
 public:
  void Aim(Vec2 centre, float radius);
  void Play() { timer_ = 0; }
  void Stop() { timer_ = focusTime; }

  void OnWake() override;
  void OnLateUpdate() override;

 private:
  Field<float> focusTime{"focusTime", 0.5f};
  std::unique_ptr<Texture> spot_;
  Vec2 centre_;
  float radius_ = 1, timer_ = 1;
};

// Shows where to tap or drag, and hands those touches on to the real target. While the target is missing or
// covered it lets the player be, and a target that does not come at all ends the lesson.
class GuidePointerCtrl : public Component {
 public:
  static constexpr float kSecondsUntilSeen = 1, kSecondsBeforeUnmasking = 2, kSecondsBeforeGivingUp = 20;

  void SetData(const GuideStep& tmpl);
  void Hide();
  void OnClose();
  bool IsPointing() const { return phase_ == Phase::Shown; }
  // Long enough that a tap beside it is meant so.
  bool WasSeen() const { return IsPointing() && time_ > kSecondsUntilSeen; }
  void PlayFocusEffect();  // shows once more where to tap
  void HideMovingFinger() { finger->SetShown(false); }
  void PressBackKey();  // counts as a tap on the target if that closes its panel

  void OnClickAreaPress(bool pressed);
  void OnClickAreaClick();
  void OnClickAreaDragStart();
  void OnClickAreaDrag(Vec2 delta);
  void OnClickAreaDragEnd();

  void OnUpdate() override;

 private:
  enum class Phase { Off, Waiting, Flying, Shown, Answered };

  void Enter(Phase phase);
  void Wait(float seconds);
  void PointAtTarget();
  void Follow(const Rect& box, float seconds);
  void ShowFinger(const Rect& box);
  void ShowTip(const Rect& box);
  std::optional<Rect> ReachableBox() const;
  bool TakesTap() const;
  template <class Action>
  void AnswerTap(const Action& act);
  bool IsDrag() const { return PresentationOf(*step_) == EmGuidePresentation::SkillDragging; }
  template <class... Parameters>
  void Relay(void (PointerTarget::*message)(Parameters...), Parameters... arguments);

  Field<Node> maskBg{"maskBg"};
  Field<GuideFocusEffect> focusEffect{"focusEffect"};
  Field<UIWidget> clickArea{"clickArea"};
  Field<UIWidget> ring{"ring"};
  Field<UIWidget> arrow{"arrow"};
  Field<Node> hand{"hand"};
  Field<UIWidget> finger{"finger"};
  Field<UIWidget> tipWidget{"tipWidget"};
  Field<UILabel> tipText{"tipText"};
  Field<UIWidget> bgArrow{"bgArrow"};

  Ptr<const GuideStep> step_;
  Ref<GuideMountPointCtrl> target_, destination_;
  GuidePointerMoveAnimation flight_;
  PauseToken pause_;
  Phase phase_ = Phase::Off;
  Vec2 tip_offset_;
  float time_ = 0;  // in this phase
  float missing_for_ = 0;
  bool dragging_ = false;
};

}  // namespace game::guide
