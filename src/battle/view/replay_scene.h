#pragma once

#include <memory>

#include "battle/view/running_replay.h"
#include "engine/draw/drawable.h"
#include "shell/asset_provider.h"

namespace game {
class Camera;
class CameraMoveEffect;
}  // namespace game

namespace game::replay {

// A replay on screen: loads its stage, steps the show and draws it. It knows no server; LevelManagerPVP adds
// that.
class ReplayScene : public Drawable, public RunningReplay {
 public:
  static constexpr UpdateGroup kUpdateGroup = UpdateGroup::Scene;

  ReplayScene();
  ~ReplayScene() override;

  // On a new node below `parent`, with its camera. The replay ends with that node.
  static ReplayScene& Make(World& world, Node* parent = nullptr);

  // Ends in `loaded`, perhaps inside the call. What prevents the show is logged, and gives false.
  void Load(std::string_view level, FightRecord record, Callback<bool> loaded);
  void Start();    // time begins to run, or goes on
  void Hold();     // it stands still until Start
  void Restart();  // the same record from its start
  void Stop();     // for good; the last frame stays on screen

  Signal<const Event&> happened;

  const Replay& Show() const override;
  void SkipBattle() override;
  Vec2 ToScreen(Vec3 point) const override;
  Vec2 HeadOf(Place hero) const override;

  void OnUpdate() override;
  void OnDestroy() override { Stop(); }
  void Draw(Painter& painter) override;

 private:
  struct Fight;

  void FinishLoading();
  void Dispatch();
  void React(const Event& event);
  Rect View() const;

  std::unique_ptr<Fight> fight_;  // null until the level has arrived
  AssetUse level_file_;
  Callback<bool> loaded_;
  Ref<Camera> camera_;
  Ref<CameraMoveEffect> shake_;
  Shared<Record> slot_;
  bool started_ = false;
};

}  // namespace game::replay
