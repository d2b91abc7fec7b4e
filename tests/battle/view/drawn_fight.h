/*
 * Lets a test build a battle scene, run it frame by frame and tap on it. Begin must come first, as
 * it sets the scene that the other helpers use.
 */
#pragma once

#include "battle/sim/battle.h"
#include "battle/sim/posts.h"
#include "battle/sim/sample_team.h"
#include "battle/sim/world.h"
#include "battle/view/battle_scene.h"
#include "engine/scene/world.h"
#include "support/game_test.h"

namespace game::battle {

// A fight of the sample team on screen, without a panel.
class DrawnFightTest : public GameTest {
 protected:
  ~DrawnFightTest() override {
    if (scene) scene->node().DestroyNow();
  }

  bool Begin(int32_t wave, uint64_t seed = 1, std::vector<Vec3> boxes = {}) {
    bool ready = false;
    scene = &BattleScene::Make(World::Current());
    const auto setup = [=](Level level) {
      if (!boxes.empty()) level.boxMarks = boxes;
      return SampleSetup(wave, std::move(level), seed);
    };
    // The setup callback owns copies of what it needs, but this one writes to a local, so loading
    // has to finish within Settle. If it fails, ready stays false and the scene isn't started.
    scene->Load(wave, setup, [&](bool loaded) { ready = loaded; });
    Settle();
    if (ready) scene->Start();
    return ready;
  }
  const BattleWorld& Fight() const { return scene->Sim().World(); }
  const TowerCtrl& Post(int32_t id) const { return *Fight().posts->GetTowerByTowerId(id); }
  void TapScene(Vec3 point) {
    Input::Current().Down(0, scene->ToScreen(point));
    Input::Current().Up(0, scene->ToScreen(point));
    Frames(1);
  }

  Ref<BattleScene> scene;
};

}  // namespace game::battle
