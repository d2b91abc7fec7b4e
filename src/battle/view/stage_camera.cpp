/*
 * Puts a tagged camera node under the given root and hands back the camera and its shake effect;
 * the background drag stays on the node.
 */
#include "battle/view/stage_camera.h"

#include "battle/view/camera_move_effect.h"
#include "battle/view/input/background_drag.h"
#include "engine/draw/camera.h"
#include "engine/scene/world.h"

namespace game::battle {

StageCamera AddStageCamera(Node& root, EmSceneType type) {
  // The camera's `layers` must name this same layer for it to draw the root.
  root.SetLayer(root.world().LayerByName("Battle"));
  Node& eye = root.world().NewNode("Camera", &root);
  eye.SetTag("MainCamera");
  eye.SetPosition({0, 0, -100});
  auto& camera = eye.AddComponent<Camera>();
  camera.orthographic = true;
  camera.clears = true;
  camera.background = Color::Hex(0x3A2A48);
  camera.layers = std::vector<std::string>{"Battle"};
  auto& shake = eye.AddComponent<CameraMoveEffect>();
  eye.AddComponent<UIScreenBackgroundDrag>().sceneType = type;
  return {&camera, &shake};
}

}  // namespace game::battle
