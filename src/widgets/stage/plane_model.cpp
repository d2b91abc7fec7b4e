#include "widgets/stage/plane_model.h"

#include "data/plane_war/plane_data.h"
#include "engine/ui/tween.h"
#include "tables/rows/plane_war.h"
#include "widgets/stage/display_model_manager.h"

namespace game {
namespace {

const Vec3 PLANE_EXIT_POS = {1328, -553, 736};

Ref<Node> ShownPlane() {
  const auto stage = DisplayModelManager::instance();
  return stage && stage->showModelCtrl ? &stage->showModelCtrl->modelObj->node() : nullptr;
}

// The stage keeps its model's node, so the next plane would stand where the last one flew.
void EndFlight() {
  const Ref<Node> plane = ShownPlane();
  if (const auto flight = plane ? plane->GetComponent<TweenPosition>() : nullptr) {
    flight->SetEnabled(false);
    plane->SetPosition({});
  }
}

}  // namespace

void ShowPlaneModel(const PlaneData& plane, CheckModelAnimTime callback) {
  const auto level = plane.planeTempDatas;
  if (!level) return;
  EndFlight();
  DisplayModelManager::ShowModel(level->model2, /*niceModel=*/true,
                                 EmModelDisplayType::PlaneWarModelDisplayInfo,
                                 {.callback = std::move(callback)});
}

void PlayExitAnim() {
  const Ref<Node> plane = ShownPlane();
  if (!plane) return;
  auto& flight = UITweener::Begin<TweenPosition>(*plane, PLAN_EXIT_ANIMATION_TIME);
  flight.from = Vec3();
  flight.to = PLANE_EXIT_POS;
  flight.easing = Easing::EaseIn;  // or it would be gone before anybody looks
  flight.ignoreTimeScale = true;
}

void ReleasePlaneModel() { DisplayModelManager::Release(); }

}  // namespace game
