#pragma once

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

  Ref<Node> dragMsgReceiver;  // the camera that may be dragged

 private:
  void TellPressed(std::string_view method, const Args& args = {});

  std::vector<Ref<Node>> pressed_;  // until they are told that the finger moves or has left
};

// Lies behind the whole interface and hands its touches to an InputManager. A scene that takes touches has
// one.
class UIScreenBackgroundMessage : public Component, public PointerTarget, public HitTester {
 public:
  InputManager input;

  void OnEnable() override;
  void OnDisable() override;

  PointerHit HitAt(Vec2 point) override;
  void AllAt(Vec2, std::vector<Node*>& hits) override { hits.push_back(&node()); }

  void OnClick() override;
  void OnPress(bool pressed) override;
  void OnDragStart() override { input.OnDragStart(); }
  void OnDrag(Vec2 delta) override { input.OnDrag(delta); }
};

}  // namespace game
