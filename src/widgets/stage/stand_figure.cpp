/*
 * Puts a model on a UIModel, either scaled to a height or as the layout has it.
 */
#include "widgets/stage/stand_figure.h"

#include "tables/rows/heroes.h"

namespace game {

void StandFigure(UIModel& figure, int32_t modelID, float height) {
  const std::string_view asset = modelID > 0 ? ModelAssetOf(modelID, false) : "";
  if (asset == figure.AssetName()) return;
  figure.Load(asset, [figure = Ref<UIModel>(&figure), height](bool loaded) {
    if (!loaded) return;
    // The natural size is read after loading: a height of 300 over 150 gives a scale of 2.
    figure->node().SetScale(height / figure->NaturalSize().y);
    figure->Play(UIModel::kIdle, true);
  });
}

void StandHero(UIModel& figure, int32_t heroID) {
  const auto hero = HeroTemplateVODataCenter::GetTemplateVO(heroID, false);
  figure.Load(hero ? ModelAssetOf(hero->model, /*niceModel=*/true) : "");
}

}  // namespace game
