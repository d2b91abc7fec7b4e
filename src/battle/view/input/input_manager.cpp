#include "battle/view/input/input_manager.h"

#include "engine/collider.h"
#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<UIScreenBackgroundMessage> kBackgroundMessageClass("UIScreenBackgroundMessage");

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
  const Ref<Node> hit = RaycastScene(screenPos);
  if (hit) dragObj = hit;
  TellSceneNode(hit, "OnPressEvent", {isDown});
}

void InputManager::OnDragStart() {
  TellSceneNode(dragMsgReceiver, "OnDragStartEvent");
  TellSceneNode(dragObj, "OnDragStartEvent");
}

void InputManager::OnDrag(Vec2 delta) {
  TellSceneNode(dragMsgReceiver, "OnDragEvent", {delta});
  TellSceneNode(dragObj, "OnDragEvent", {delta});
}

void InputManager::OnDragEnd() {
  TellSceneNode(dragMsgReceiver, "OnDragEndEvent");
  TellSceneNode(std::exchange(dragObj, nullptr), "OnDragEndEvent");
}

void InputManager::OnDragOut() { TellSceneNode(dragObj, "OnDragOutEvent"); }

void InputManager::OnZooming(float delta) { TellSceneNode(dragMsgReceiver, "OnZooming", {delta}); }

void UIScreenBackgroundMessage::OnEnable() {
  if (PointerEvents::Exists()) PointerEvents::Current().AddHitTester(*this);
}

void UIScreenBackgroundMessage::OnDisable() {
  if (PointerEvents::Exists()) PointerEvents::Current().RemoveHitTester(*this);
}

void UIScreenBackgroundMessage::OnUpdate() {
  const auto fingers = Input::Exists() ? Input::Current().Fingers() : std::span<const Touch>();
  if (fingers.size() != 2) return pinch_.reset();
  const float squared = Vec3(fingers[0].position - fingers[1].position).SquaredLength();
  if (const auto before = std::exchange(pinch_, squared)) input.OnZooming(squared - *before);
}

PointerHit UIScreenBackgroundMessage::HitAt(Vec2) { return {&node(), Camera::Main().Get()}; }

void UIScreenBackgroundMessage::OnClick() { input.OnClick(TouchPosition()); }

void UIScreenBackgroundMessage::OnPress(bool pressed) { input.OnPress(TouchPosition(), pressed); }

}  // namespace game
