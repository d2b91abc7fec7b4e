/*
 * Holds a visited scene open until a request to leave can be met. GoBack() only notes the request;
 * OnUpdate() carries it out through Leave() once loading is over.
 */
#include "widgets/scene/visited_scene.h"

#include "data/pvp/journey.h"
#include "engine/scene/world.h"
#include "framework/ui_context.h"
#include "shell/game_state.h"
#include "shell/resource_facade.h"

namespace game {
namespace {

const ComponentClass<SceneStage> kSceneStageClass;

}  // namespace

Ref<SceneStage> SceneStage::Current() { return LevelManagerBase::levelInfo().As<SceneStage>(); }

void SceneStage::InitMark() { node().SetLayerOfTree(world().LayerByName("UI")); }

void VisitedScene::InitUIPanel() { UIPanelManagerLocal::Release(); }

void VisitedScene::Release(bool) { started_ = leaves_ = false; }

// The coroutine keeps its own vector, but not the characters behind the views, which must last
// until the last panel is open.
KXTask<bool> VisitedScene::OpenPanels(std::vector<std::string_view> ids) {
  bool all_open = true;
  for (const std::string_view id : ids) {
    const auto opening = UIPanelManagerLocal::Instance().OpenPanelAwait(std::string(id));
    const Ref<UIPanelCtrlBase> panel = co_await opening;
    all_open = all_open && panel;
  }
  started_ = true;
  if (!all_open) GoBack();
  co_return all_open;
}

void VisitedScene::OnUpdate() {
  if (!leaves_ || GameStateManager::Instance().IsLoading()) return;
  if (!ResourceManagerNew::Instance().NoAssetLoading()) return;
  leaves_ = false;
  Leave();
}

// Qualified, because plain GoBack() would name the member, which only sets leaves_ again.
void VisitedScene::Leave() { game::GoBack(); }

}  // namespace game
