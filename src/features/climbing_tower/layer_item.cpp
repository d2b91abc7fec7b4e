/*
 * Reduces a layer's flags to one state, which decides both what a carousel item shows and what a
 * tap on it does. SetInfo keeps the layer, and OnClick works the state out again from it, so a tap
 * follows the data as it is then and not as it was drawn.
 */
#include "features/climbing_tower/layer_item.h"

#include "engine/scene/component_class.h"
#include "engine/ui/play_sound.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/climbing_tower.h"
#include "widgets/parts/show.h"

namespace game::climbing_tower {
namespace {

const ComponentClass<ClimbTowerOneLayerItem> kLayerClass;

}  // namespace

LayerState StateOf(const OneLayerTowerData& layer) {
  // The order settles overlapping flags: a last layer is ComingSoon even if open, and a beaten one
  // stays Beaten while isOpen is set.
  if (layer.isLastTowerLayer) return LayerState::ComingSoon;
  if (layer.isVictory) return LayerState::Beaten;
  return layer.isOpen ? LayerState::Open : LayerState::Locked;
}

Deadline ReadyAt(const OneLayerTowerData& layer) { return layer.currentTowerCountDown; }

void ClimbTowerOneLayerItem::SetInfo(const UICircleGridItemInfo& info) {
  layer_ = info.mDataBase.As<OneLayerTowerData>();
  // Without layer data the item keeps its old look, and OnClick ignores taps.
  if (!layer_) return;
  const LayerState state = StateOf(*layer_);
  const auto row = layer_->towerTemplate;
  layerName->SetText(row ? TextOf("ClimbTower_Layer", row->ID) : TextOf("endlessTower_bossNotopen"));
  part::ShowImage(headIconCtrl, row ? row->modelShow : 0);
  comingSoonGo->SetActive(state == LayerState::ComingSoon);
  victoryStateGo->SetActive(state == LayerState::Beaten);
  openStateGo->SetActive(state == LayerState::Open);
  lockGo->SetActive(state == LayerState::Locked);
  const Deadline ready = state == LayerState::Open ? ReadyAt(*layer_) : Deadline();
  timer->node().SetActive(!ready.Passed());
  if (!ready.Passed()) timer->StartCountDown(ready, {this, &ClimbTowerOneLayerItem::TimeOut});
}

void ClimbTowerOneLayerItem::TimeOut() { timer->node().SetActive(false); }

void ClimbTowerOneLayerItem::OnClick() {
  if (!scrollCtrl || !layer_) return;
  SoundClick(node(), kTapSound);
  switch (StateOf(*layer_)) {
    case LayerState::Beaten: return Toast("ClimbTowerOnLayerItem_bossKilled");
    case LayerState::Open:
      // The lambda holds its own share of the layer, which therefore outlives a reuse of this
      // item.
      return scrollCtrl->ScrollTo(
          *this, [layer = layer_] { ClimbTowerDataCenter::State().RefreshTowerDataEvent(layer); });
    case LayerState::Locked: return Toast("ClimbTower_Locked");
    case LayerState::ComingSoon: return Toast("endlessTower_bossNotopen");
  }
}

}  // namespace game::climbing_tower
