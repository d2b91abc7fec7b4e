/*
 * Puts a plane's model on the shared display stage, flies it off again and greys the stars a plane
 * lacks.
 */
#include "ui/widgets/stage/plane_model.h"

#include "data/plane_war/plane_data.h"
#include "engine/ui/tween.h"
#include "tables/rows/heroes.h"
#include "tables/rows/plane_war.h"
#include "ui/widgets/stage/display_model_manager.h"

namespace game {

void ShowPlaneModel(const PlaneData& plane, CheckModelAnimTime callback, bool isPlayAnim) {
  const auto level = plane.planeTempDatas;
  if (!level) return;
  // The row of the hero table with the level's id names the clips.
  const auto clips = isPlayAnim ? HeroTemplateVODataCenter::GetTemplateVO(level->id, true) : nullptr;
  // Without a hero row there are no clips to play, so no model is shown and the callback is
  // dropped.
  if (isPlayAnim && !clips) return;
  DisplayModelManager::ShowModel(level->model2, true, EmModelDisplayType::PlaneWarModelDisplayInfo,
                                 {.callback = std::move(callback), .heroData = clips});
}

void PlayExitAnim() {
  const auto stage = DisplayModelManager::instance();
  if (!stage || !stage->showModelCtrl) return;
  auto& flight = UITweener::Begin<TweenPosition>(stage->showModelCtrl->modelObj->node(), PLAN_EXIT_ANIMATION_TIME);
  flight.from = Vec3();
  flight.to = PLANE_EXIT_POS;
  // The flight goes on at full speed while game time is slowed or stopped.
  flight.ignoreTimeScale = true;
}

void ReleasePlaneModel() { DisplayModelManager::Release(); }

void SetPlaneStar(std::span<const Ref<UISprite>> sprites, int32_t star) {
  // With 3 stars and 5 sprites, sprites 0 to 2 keep their colour and 3 and 4 turn grey.
  for (int32_t i = 0; i < std::ssize(sprites); ++i) sprites[i]->SetGray(i >= star);
}

}  // namespace game
