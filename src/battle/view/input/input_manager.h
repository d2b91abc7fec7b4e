#pragma once

#include <optional>

#include "engine/pointer.h"

namespace game {

// On a scene's root: takes that scene's clicks, instead of the colliders under the finger.
class SceneClicks {
 public:
  virtual void OnSceneClick(Vec2 screen) = 0;

 protected:
  ~SceneClicks() = default;
};

// Turns the touches that no widget took into messages to the scene's objects and to its camera.
class InputManager {
 public:
  static Ref<Node> RaycastScene(Vec2 screenPos);

  void OnClick(Vec2 screenPos);
  void OnPress(Vec2 screenPos, bool isDown);
  void OnDragStart();
  void OnDrag(Vec2 delta);
  void OnDragEnd();
  void OnDragOut();
  void OnZooming(float delta);

  Ref<Node> dragMsgReceiver;  // the camera that may be dragged
  Ref<Node> dragObj;          // what was under the finger at the last press
};

// Lies behind the whole interface and hands its touches to an InputManager. A scene that takes touches has
// one.
class UIScreenBackgroundMessage : public Component, public PointerTarget, public HitTester {
 public:
  InputManager input;

  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;

  PointerHit HitAt(Vec2 point) override;
  void AllAt(Vec2, std::vector<Node*>& hits) override { hits.push_back(&node()); }

  void OnClick() override;
  void OnPress(bool pressed) override;
  void OnDragStart() override { input.OnDragStart(); }
  void OnDrag(Vec2 delta) override { input.OnDrag(delta); }
  void OnDragEnd() override { input.OnDragEnd(); }
  void OnDragOut(Node&) override { input.OnDragOut(); }

 private:
  std::optional<float> pinch_;  // the squared distance of two fingers in the previous frame
};

}  // namespace game
