#pragma once

#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite.h"
#include "features/advert_game/shooting.h"
#include "features/results/public/ad_game_scene.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/live_values.h"
#include "widgets/scene/visited_scene.h"
#include "widgets/stage/model.h"

namespace game::advert_game {

// A monster with its bar. It hops along, reels when it is hit, and folds flat once it is no longer shown.
class ADGameMonster : public Component {
 public:
  void Show(const Shooting::Monster& monster);
  void EndFrame(float seconds);

  static float HeightOf(int32_t kind);  // of its bar, in pixels

 private:
  Field<UIModel> figure_{"figure"};
  Field<UISprite> flash_{"flash"};
  Field<UIProgressBar> hp_{"hpmesh"};
  uint32_t shown_ = 0;
  int32_t heart_ = 0;
  float reels_ = 0;     // seconds that it still does
  float stands_ = 0;    // from 0, folded flat, to 1, upright
  bool lives_ = false;  // in this frame
};

// Draws the game as it stands, in a level of widgets.
class ADGameStage : public Component {
 public:
  static constexpr float kUnit = 180;  // pixels

  void Show(const Shooting& game);
  void Shoot(int32_t level);
  void ShowLevelUp() { level_up_->Play(); }
  Vec3 ToWorld(Vec2 at, float pixelsAbove) const {
    return field_->ToWorld().Point({at.x * kUnit, at.y * kUnit + pixelsAbove});
  }

 private:
  Field<Node> field_{"field"};
  Field<std::vector<Ref<Node>>> walk_{"walk"};  // the scenery passes by between two rounds
  Field<Node> perch_{"perch"};                  // of the hero, who hops along
  Field<UIModel> hero_{"hero"};
  Field<UIParticleEffect> level_up_{"lvupeff"};
  Field<ADGameMonster> monster_{"monster"};
  Field<UISprite> bullet_{"bullet"};
  Copies<ADGameMonster> monsters_;
  Copies<UISprite> bullets_;
};

// Runs the small shooting game. It lives on this device alone; the server hears nothing of it.
class LevelManagerADGame : public VisitedScene, public results::AdGameScene {
 public:
  static Ref<LevelManagerADGame> instance();  // null outside the game

  void InitializeLevel() override;
  void StartLevel() override;
  void Release(bool half) override;
  void OnUpdate() override;

  Shooting& Game() { return game_; }
  void NextRound();
  void PlayerLvUp();
  void Clear() override;

 private:
  void StartFight() { game_.Start(); }
  void Tell(const Shooting::Event& event);

  Random random_;
  Shooting game_{random_};
  Ref<ADGameStage> stage_;
  Shared<Record> slot_;
  float between_ = 0;  // seconds that have passed since the last tick
};

}  // namespace game::advert_game
