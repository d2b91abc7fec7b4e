#include "battle/view/input/input_manager.h"

#include "engine/collider.h"
#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<UIScreenBackgroundMessage> kBackgroundMessageClass;

void TellSceneNode(const Ref<Node>& node, std::string_view method, const Args& args = {}) {
  if (node) node->Send(method, args);
}

Vec2 TouchPosition() {
  const Shared<PointerTouch>& touch = PointerEvents::Current().CurrentTouch();
  return touch ? touch->position : Input::Current().Position();
}

}  // namespace

Ref<Node> InputManager::RaycastScene(Vec2 screenPos) {
  const Ref<Camera> camera = Camera::Main();
  const auto hit = camera ? CastRay(camera->ScreenToRay(screenPos)) : std::nullopt;
  return hit ? hit->node : nullptr;
}

void InputManager::OnClick(Vec2 screenPos) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera || World::Current().Clock().scale == 0) return;
  for (const Node* node = &camera->node(); node; node = node->Parent()) {
    for (Component* component : node->Components()) {
      if (auto* scene = dynamic_cast<SceneClicks*>(component)) return scene->OnSceneClick(screenPos);
    }
  }
  TellSceneNode(RaycastScene(screenPos), "OnMouseClickEvent");
}

void InputManager::OnPress(Vec2 screenPos, bool isDown) {
  if (!isDown) return TellPressed("OnPressEvent", {false});
  const Ref<Node> hit = RaycastScene(screenPos);
  if (hit) pressed_.push_back(hit);
  TellSceneNode(hit, "OnPressEvent", {true});
}

void InputManager::OnDragStart() { TellPressed("OnDragStartEvent"); }

void InputManager::OnDrag(Vec2 delta) { TellSceneNode(dragMsgReceiver, "OnDragEvent", {delta}); }

void InputManager::TellPressed(std::string_view method, const Args& args) {
  for (const Ref<Node>& node : std::exchange(pressed_, {})) TellSceneNode(node, method, args);
}

void UIScreenBackgroundMessage::OnEnable() {
  if (PointerEvents::Exists()) PointerEvents::Current().AddHitTester(*this);
}

void UIScreenBackgroundMessage::OnDisable() {
  if (PointerEvents::Exists()) PointerEvents::Current().RemoveHitTester(*this);
}

PointerHit UIScreenBackgroundMessage::HitAt(Vec2) { return {&node(), Camera::Main().Get()}; }

void UIScreenBackgroundMessage::OnClick() { input.OnClick(TouchPosition()); }

void UIScreenBackgroundMessage::OnPress(bool pressed) { input.OnPress(TouchPosition(), pressed); }

}  // namespace game
