#pragma once

#include <functional>
#include <memory>

#include "battle/sim/setup.h"
#include "battle/view/input/input_manager.h"
#include "battle/view/running_battle.h"
#include "engine/draw/drawable.h"
#include "shell/asset_provider.h"

namespace game {
class Camera;
class CameraMoveEffect;
}  // namespace game

namespace game::battle {

enum class EBattleState : int32_t;

// A fight on screen: loads its battlefield, steps the simulation, draws it and takes the player's taps. It
// knows no server; LevelManagerBattle adds that.
class BattleScene : public Drawable, public RunningBattle, public SceneClicks {
 public:
  static constexpr UpdateGroup kUpdateGroup = UpdateGroup::Scene;
  using MakeSetup = std::function<BattleSetup(Level)>;

  BattleScene();
  ~BattleScene() override;

  // On a new node below `parent`, with its camera. The fight ends with that node.
  static BattleScene& Make(World& world, Node* parent = nullptr);

  // Ends in `loaded`, perhaps inside the call. What prevents the fight is logged, and gives false.
  void Load(int32_t waveId, MakeSetup makeSetup, Callback<bool> loaded);
  void Start();  // the first events go out, and time begins to run
  void Stop();   // for good; the last frame stays on screen
  void PlayAutomatically();

  Signal<const Command&> commanding;  // before a command that the battle will accept
  Signal<const Event&> happened;
  Signal<> resultWanted;

  const Battle& Sim() const override;
  Refusal Do(const Command& command) override;
  std::optional<int32_t> SelectedPost() const override;
  void SelectPost(std::optional<int32_t> post) override;
  void PickGuardPosition(bool picks) override;
  Shared<Record> SlowDown(float scale) override;
  Vec2 ToScreen(Vec3 point) const override;
  std::optional<Vec3> ToGround(Vec2 screen) const override;
  std::optional<int32_t> PostAt(Vec2 screen) const override;
  void ShowScore(Vec3 point, int32_t value) override;
  void ShowAim(const AimMark& mark) override;
  void HideAim() override;
  void ShowResult() override { resultWanted(); }

  void OnSceneClick(Vec2 screen) override;
  void OnUpdate() override;
  void OnDestroy() override { Stop(); }
  void Draw(Painter& painter) override;

 private:
  struct Fight;
  struct Slowness : Record {
    explicit Slowness(float factor) : scale(factor) {}
    float scale;
  };

  void Prepare(std::string_view levelFile, const MakeSetup& makeSetup);
  void FinishLoading();
  float Pace();
  void Tick();
  void Dispatch();
  void React(const Event& event);
  void EnterPhase(EBattleState phase);
  void AnnounceWave(bool last);
  void ShowLostHearts(int64_t lost);
  void LoadSoundFile();
  void LoadActorSounds(ActorId id);
  std::optional<int32_t> HeroAt(Vec2 screen) const;  // the post of the hero who is seen there
  Rect View() const;
  Vec2 ToStage(Vec2 screen) const { return screen + Vec2{View().x, View().y}; }

  std::unique_ptr<Fight> fight_;  // null until the level has arrived
  AssetUse level_file_;
  Callback<bool> loaded_;
  Ref<Camera> camera_;
  Ref<CameraMoveEffect> shake_;
  Shared<Record> slot_;
  std::vector<Shared<Slowness>> slowness_;
  int32_t music_ = 0;
  bool started_ = false, picks_guard_ = false;
};

}  // namespace game::battle
