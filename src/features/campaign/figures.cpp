/*
 * Puts a model of a given height into a figure, and picks the heroes who stand in the idle scene.
 */
#include "features/campaign/figures.h"

#include "data/formation/common_formation.h"
#include "data/heroes/hero_data_center.h"
#include "engine/scene/node.h"
#include "widgets/stage/model.h"

namespace game::campaign {

void StandFigure(UIModel& figure, int32_t modelID, float height) {
  const std::string_view asset = modelID > 0 ? ModelAssetOf(modelID, false) : "";
  // A figure that has this model already keeps its scale and its clip.
  if (asset == figure.AssetName()) return;
  // The load may end after this call has returned, so the callback holds its own Ref. A model 208
  // high is scaled by 0.5 to stand 104 high.
  figure.Load(asset, [figure = Ref<UIModel>(&figure), height](bool loaded) {
    if (!loaded) return;
    figure->node().SetScale(height / figure->NaturalSize().y);
    figure->Play("DaiJi01", true);
  });
}

HeroList IdleTeam() {
  HeroList team;
  // The second formation is used only if the first yields no hero with a known record and
  // template.
  for (const auto tag : {CommonFormation::HangUpFormationTag, CommonFormation::BattleFormationTag}) {
    for (const int64_t key : CommonFormation::GetFormation(tag)) {
      if (const auto hero = HeroDataCenter::GetHeroDataByKey(key); hero && hero->heroTmpl)
        team.push_back(hero);
    }
    if (!team.empty()) break;
  }
  return team;
}

}  // namespace game::campaign
