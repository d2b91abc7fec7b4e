/*
 * Takes the game from one scene to the next in small steps, one for each Update, so that the
 * loading screen can move. StartLoad goes the long way: it releases the old scene, loads the
 * level, prepares its assets in the order of AssetStep and finishes. FastLoad and FastSwitch do
 * their work in a single step as soon as no asset is loading. The state and loadingStep_ say where
 * a load stands, and levelManager_ is the controller of the scene to come. Steps that throw are
 * tried again until failures_ reaches its limit.
 */
#include "app/scenes/loading_manager.h"

#include "engine/clock.h"
#include "engine/draw/renderer.h"
#include "engine/draw/texture_loads.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "features/global/public/loading_panel.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/main_root.h"
#include "shell/resource_facade.h"

namespace game {
namespace {

using global::UILoadingPanel;

constexpr int kMaxLoadFailures = 3;
constexpr double kMaxStartSeconds = 60;
constexpr double kSecondsForPictures = 0.008;  // of each frame, so that the loading screen moves on

// The values are both the order of the steps and the index into kAssetProgress, so a new step
// needs its pair of percentages at the same place.
enum AssetStep { kMarks, kActors, kMarkAssets, kPanels, kSounds, kStart, kStartOver };
// By AssetStep: from where to where the bar moves, in percent.
constexpr std::pair<float, float> kAssetProgress[] = {{20, 25}, {25, 30},  {30, 35},  {35, 40},
                                                      {40, 55}, {55, 100}, {100, 100}};

void TellGuideOfLoad(EmGuideEvent event, std::string_view level) {
  const GameStateManager& game = GameStateManager::Instance();
  // A name with "City" in it counts as the city even if "Battle" is there too. A level that is
  // neither tells the guide nothing, unless a PvE battle is on.
  if (level.find("City") != level.npos) {
    BeginnersGuideLogic::ProcessEvent(event, 1);
  } else if (level.find("Battle") != level.npos || game.IsInPveBattle()) {
    BeginnersGuideLogic::ProcessEvent(event, game.WaveID);
  }
}

}  // namespace

LoadingManager::LoadingManager(Node& root) : root_(&root), level_template_(ClassOf<Template>()) {}

LoadingManager::~LoadingManager() {
  // Guarded one by one, so a controller that throws does not keep the others from being released.
  for (const auto& [kind, controller] : controllers_) {
    if (controller) Guarded("the last scene", [&] { controller->Release(false); });
  }
  if (level_) level_->DestroyNow();
}

bool LoadingManager::IsLoading() const { return loadState_ != LoadState::LS_IDLE; }

void LoadingManager::StartLoad(std::string_view levelName) {
  // A second request for the level that is already on its way changes nothing; once the load is
  // over, the same name starts a new one.
  if (IsLoading() && IsSameLevel(levelName)) return;
  Main::ChangeFPS(true);
  // Worked out before the name is replaced below. If the node is gone, the level has to be loaded
  // even under the same name.
  isSameLevel_ = IsSameLevel(levelName) && level_;
  targetLevelName_ = levelName;
  // A template still under way for an earlier load must not arrive in PlaceLevel and become this
  // level.
  level_template_.Cancel();
  failures_ = 0;
  picture_ = nullptr;
  Enter(LoadState::LS_DESTROY_OLD);
  Guarded("the beginning of a load", [this] { Begin(); });
  ResourceManagerNew::Instance().DoLeaveScene();
  UILoadingPanel::UpdateLoadingPercent(0, 3);
}

void LoadingManager::FastLoad() {
  failures_ = 0;
  picture_ = KeepPicture();
  Enter(LoadState::LS_FASTLOAD);
  // The first try comes at once: if no asset is loading, the switch can be done before this
  // returns. Otherwise later frames try again.
  Update();
  frees_unused_ = true;
}

void LoadingManager::FastSwitch() {
  failures_ = 0;
  Enter(LoadState::LS_FASHSWITCH);
  Update();
  frees_unused_ = true;
}

void LoadingManager::Enter(LoadState state) {
  loadState_ = state;
  loadingStep_ = 0;
}

void LoadingManager::Update() {
  // What the fast ways leave behind is unused once the next scene has all that it asked for.
  if (frees_unused_ && !IsLoading() && !ResourceManagerNew::Instance().HasLoading()) {
    frees_unused_ = false;
    picture_ = nullptr;
    ResourceManagerNew::Instance().ForceGC();
  }
  if (!IsLoading()) return;
  // Failures add up over the whole load, not only in a row. A step that throws is run again in the
  // next frame, and the third failure gives up.
  if (!Guarded("a step of the load", [this] { Step(); }) && ++failures_ >= kMaxLoadFailures) GiveUp();
}

void LoadingManager::Step() {
  switch (loadState_) {
    case LoadState::LS_DESTROY_OLD: return DestroyOld();
    case LoadState::LS_LOAD_LEVEL: return LoadLevel();
    case LoadState::LS_LOAD_ASSETS: {
      const int step = loadingStep_;
      // The state is compared again because the step can change it, as the last one does; Enter
      // has then set loadingStep_ to 0, which must not be overwritten.
      if (LoadAssets() && loadState_ == LoadState::LS_LOAD_ASSETS) loadingStep_ = step + 1;
      return;
    }
    case LoadState::LS_FINISH: return Finish();
    case LoadState::LS_FASTLOAD: return RunFastLoad();
    case LoadState::LS_FASHSWITCH: return RunFastSwitch();
    case LoadState::LS_IDLE: return;
  }
}

// The old level ends with the first frame, so the second finds its assets unused.
void LoadingManager::DestroyOld() {
  if (loadingStep_ == 0) {
    UILoadingPanel::UpdateLoadingPercent(4, 9);
    DestroyLevelManager();
    if (!isSameLevel_) DestroyOldLevel();
    loadingStep_ = 1;
    return;
  }
  UILoadingPanel::UpdateLoadingPercent(10, 11);
  // Loads still running hold this state back, so the collection below comes after they are done.
  if (ResourceManagerNew::Instance().HasLoading()) return;
  if (!isSameLevel_) level_template_.Drop();
  ResourceManagerNew::Instance().ForceGC();
  Enter(LoadState::LS_LOAD_LEVEL);
}

void LoadingManager::LoadLevel() {
  UILoadingPanel::UpdateLoadingPercent(12, 19);
  ResourceManagerNew& resources = ResourceManagerNew::Instance();
  if (!level_ && !level_template_.Waiting()) {
    // A level without a template is no error: an empty node with its name takes its place.
    if (!resources.HasAsset(resources.GetAssetNameWithExt(targetLevelName_, ClassOf<Template>()))) {
      level_ = &root_->world().NewNode(targetLevelName_);
    } else if (std::exchange(loadingStep_, 1) == 0) {
      level_template_.Ask(targetLevelName_, {this, &LoadingManager::PlaceLevel});
    } else {
      // Here the request was made but left no level. Going back to 0 lets the next try ask again,
      // so a template that fails each time is asked for three times before GiveUp.
      loadingStep_ = 0;
      throw GameError(Join("the level ", targetLevelName_, " cannot be loaded"));
    }
  }
  if (level_) Enter(LoadState::LS_LOAD_ASSETS);
}

void LoadingManager::PlaceLevel(const Ref<Asset>& form) {
  // An empty result leaves level_ unset, and LoadLevel takes that as the failure.
  if (form) level_ = &form.As<Template>()->Instantiate();
}

bool LoadingManager::LoadAssets() {
  UILoadingPanel::UpdateLoadingPercent(kAssetProgress[loadingStep_].first,
                                       kAssetProgress[loadingStep_].second);
  LevelManagerBase& scene = *levelManager_;
  // Empty for a level that was kept, so its marks are not set up a second time.
  const Ref<LevelRoot> fresh_level = isSameLevel_ ? Ref<LevelRoot>() : scene.levelInfo();
  switch (static_cast<AssetStep>(loadingStep_)) {
    case kMarks:
      if (fresh_level) fresh_level->InitMark();
      scene.InitializeLevel();
      return true;
    case kActors:
      scene.InitLevelAttData();
      scene.PreLoadMonsters();
      scene.PreLoadNewGuideHeros();
      scene.PreLoadInHeros(true);
      return true;
    case kMarkAssets:
      if (fresh_level) fresh_level->BeginLoadMarkAssets();
      scene.GetMainFilesToBeDownload();
      return true;
    case kPanels: scene.PreLoadUI(); return true;
    case kSounds: scene.LoadSoundFile(); return true;
    case kStart:
      // Waits for what the steps before have asked for; false keeps the step, and the next frame
      // looks again.
      if (ResourceManagerNew::Instance().HasLoading() || UILoadingPanel::HasLoading()) return false;
      scene.StartLevel();
      level_began_ = scene.world().Clock().real_time;
      return true;
    case kStartOver:
      if (scene.StartLevelOver()) {
        // Brings pictures for about 8 ms and, if some are left, goes on in the next frame, so the
        // load does not finish before they are there.
        if (!BringPictures(DeviceSeconds() + kSecondsForPictures)) return false;
        GameStateManager::Instance().OpenChangeScenePanel();
        Enter(LoadState::LS_FINISH);
      } else if (ResourceManagerNew::Instance().HasLoading()) {
        level_began_ = scene.world().Clock().real_time;  // what has yet to be downloaded takes its time
      } else if (scene.world().Clock().real_time - level_began_ > kMaxStartSeconds) {
        throw GameError(Join("the level ", targetLevelName_, " does not start"));
      }
  }
  return false;
}

void LoadingManager::RunFastLoad() {
  if (!ResourceManagerNew::Instance().NoAssetLoading()) return;
  GameStateManager& game = GameStateManager::Instance();
  Begin();
  // Cleared after Begin, which still tells the guide the old name; Finish then reports an empty
  // one.
  targetLevelName_.clear();
  // The controller of the scene that is left is released but stays in controllers_, unlike in
  // DestroyLevelManager.
  if (const auto previous = GetLevelManager(game.GetPrevState())) previous->Release(true);
  DestroyOldLevel();
  ResourceManagerNew::Instance().DoLeaveScene();
  game.OpenChangeScenePanel();
  levelManager_->StartLevel();
  Finish();
}

void LoadingManager::RunFastSwitch() {
  if (!ResourceManagerNew::Instance().NoAssetLoading()) return;
  Begin();
  // Only the controllers change here: the level's node and its name stay as they are.
  DestroyLevelManager();
  GameStateManager::Instance().OpenChangeScenePanel();
  levelManager_->StartLevel();
  Finish();
}

void LoadingManager::Begin() {
  // Comes first, since InitUIPanel below is called on the controller chosen here.
  CreateLevelManager();
  TellGuideOfLoad(EmGuideEvent::LoadingStart, targetLevelName_);
  levelManager_->InitUIPanel();
}

void LoadingManager::Finish() {
  if (Renderer::Exists()) Renderer::Current().Prepare();
  UILoadingPanel::Hide();
  // Idle before the listeners are called, so a load that one of them starts is not overwritten
  // here.
  Enter(LoadState::LS_IDLE);
  Main::ChangeFPS(false);
  TellGuideOfLoad(EmGuideEvent::LoadingFinish, targetLevelName_);
  finished();
}

void LoadingManager::GiveUp() {
  level_template_.Cancel();
  targetLevelName_.clear();  // the next load begins afresh
  Enter(LoadState::LS_IDLE);
  Main::ChangeFPS(false);
  failed();
}

Ref<LevelManagerBase> LoadingManager::GetLevelManager(GameState state) const {
  const auto found = controllers_.find(ControllerOf(state));
  return found == controllers_.end() ? Ref<LevelManagerBase>() : found->second;
}

void LoadingManager::CreateLevelManager() {
  const SceneController kind = ControllerOf(GameStateManager::Instance().GetCurState());
  // A reference into the map, so a controller made below is kept for the next scene of its kind.
  // An entry emptied by DestroyLevelManager is filled again in the same way.
  Ref<LevelManagerBase>& controller = controllers_[kind];
  if (!controller) controller = &static_cast<LevelManagerBase&>(root_->AddComponent(ClassOfController(kind)));
  levelManager_ = controller;
}

// A controller that fails to release its scene does not keep the next scene from starting.
void LoadingManager::DestroyLevelManager() {
  // If the old and the new state share a controller, it is released but not destroyed. If they do
  // not, the new one is left alone and the others are released and destroyed.
  const bool serves_both = GetLevelManager(GameStateManager::Instance().GetPrevState()) == levelManager_;
  for (auto& [kind, controller] : controllers_) {
    const bool stays = controller == levelManager_;
    if (!controller || (stays && !serves_both)) continue;
    Guarded("the release of a scene", [&] { controller->Release(false); });
    if (!stays) std::exchange(controller, nullptr)->Destroy();
  }
}

void LoadingManager::DestroyOldLevel() {
  // level_ is emptied first, so nothing finds the old node through it while it is being destroyed.
  if (const Ref<Node> level = std::exchange(level_, nullptr)) level->Destroy();
}

}  // namespace game
