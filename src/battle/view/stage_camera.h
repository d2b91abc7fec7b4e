#pragma once

#include "engine/scene/node.h"

namespace game {
class Camera;
class CameraMoveEffect;
enum class EmSceneType : int32_t;
}  // namespace game

namespace game::battle {

// The orthographic camera over a stage. It draws what lies below the stage's root.
struct StageCamera {
  Ref<Camera> camera;
  Ref<CameraMoveEffect> shake;
};
StageCamera AddStageCamera(Node& root, EmSceneType type);

}  // namespace game::battle
