#pragma once

#include <map>
#include <string>
#include <string_view>

#include "shell/asset_provider.h"
#include "shell/level_manager.h"
#include "shell/tokens.h"

namespace game {

enum class LoadState : int32_t;

// Carries out scene changes, at most one step a frame, and owns the level and the scene controllers. It polls
// for whatever it waits for, so nothing of an abandoned load can act on the next one.
class LoadingManager : public Object {
 public:
  explicit LoadingManager(Node& root);  // which carries the controllers
  ~LoadingManager() override;

  void StartLoad(std::string_view levelName);
  void FastLoad();    // swaps the controllers and drops the level
  void FastSwitch();  // swaps the controllers and keeps the level
  void Update();

  bool IsLoading() const;
  bool IsSameLevel(std::string_view levelName) const { return levelName == targetLevelName_; }
  Ref<Node> LevelNode() const { return level_; }
  Ref<LevelManagerBase> GetLevelManager() const { return levelManager_; }
  Ref<LevelManagerBase> GetLevelManager(GameState state) const;

  int loadingStep() const { return loadingStep_; }

  Signal<> finished;
  Signal<> failed;  // a step failed again and again, or the level did not start; the loader is idle

 private:
  void Enter(LoadState state);
  void Step();
  void DestroyOld();
  void LoadLevel();
  bool LoadAssets();  // false while its step waits
  void RunFastLoad();
  void RunFastSwitch();
  void Begin();
  void Finish();
  void GiveUp();

  void CreateLevelManager();
  void DestroyLevelManager();
  void DestroyOldLevel();
  void PlaceLevel(const Ref<Asset>& form);

  Ref<Node> root_;
  std::map<SceneController, Ref<LevelManagerBase>> controllers_;
  Ref<LevelManagerBase> levelManager_;

  LoadState loadState_{};
  int loadingStep_ = 0;
  int failures_ = 0;
  double level_began_ = 0;  // real seconds
  std::string targetLevelName_;
  bool isSameLevel_ = false;
  bool frees_unused_ = false;  // once nothing loads any more
  PictureToken picture_;       // of the scene before, as long
  AssetUse level_template_;
  Ref<Node> level_;
};

}  // namespace game
