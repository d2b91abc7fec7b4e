/*
 * Plays one wave with the sample team, either simulated straight through with only a printed
 * report, or drawn in a scene with its panel. StartFight picks the way from the options that the
 * callbacks of AddTo have filled. Both ways build the fight with battle::SampleSetup from the same
 * wave and seed and print battle::Summary to stdout.
 */
#include "app/fight.h"

#include <cstdio>

#include "app/interface.h"
#include "app/table_loading.h"
#include "battle/sim/auto_player.h"
#include "battle/sim/sample_team.h"
#include "battle/view/battle_scene.h"
#include "engine/app.h"
#include "engine/app_events.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/package.h"
#include "engine/scene/world.h"
#include "engine/text.h"
#include "framework/ui_context.h"
#include "panels/BattlePanel.h"
#include "shell/game_content.h"
#include "tables/rows/waves.h"

namespace game {
namespace {

template <class T>
T FightNumber(const std::string& text) {
  const auto number = ParseNumber<T>(text);
  if (!number) throw GameError(Join("\"", text, "\" is no number"));
  return *number;
}

// The result is the program's exit code: 0 if PlayOut brought the fight to its end, 1 if it did
// not or if a GameError was thrown. The report is printed in both of the first two cases.
int PlayHeadlessFight(const FightOptions& options) {
  const int32_t wave = options.wave;
  try {
    GameContent content(World::Current(), PackagedFolder().string());
    LoadTables(content);
    const auto row = BattleNormalSetVODataCenter::GetTemplateVO(wave, false);
    if (!row) throw GameError(Join("There is no wave ", wave));
    // One name is asked for, so the list's first element is the battlefield: a mapID of 12 loads
    // "12.level".
    const Ref<TextAsset> level = content.Keep<TextAsset>({Join(row->mapID, ".level")})[0];
    if (!level) throw GameError(Join("There is no battlefield ", row->mapID));
    battle::Battle fight(battle::SampleSetup(wave, battle::ReadLevel(level->Bytes()), options.seed));
    const bool ended = battle::PlayOut(fight);
    std::fputs(battle::Summary(fight).c_str(), stdout);
    return ended ? 0 : 1;
  } catch (const GameError& error) {
    LogError(error.what());
    return 1;
  }
}

class DrawnFight {
 public:
  DrawnFight() {
    interface_.LoadAtOnce();
    // Frames that do not wait would outrun the loads.
    if (App::Current().Options().fast)
      World::Current().At(Phase::Poll).Add(&content_, &GameContent::FinishLoads);
  }
  // Panels go first, then the scene; only after this body do the members end, so the interface and
  // content still exist while both are taken down.
  ~DrawnFight() {
    UIPanelManagerLocal::Release();
    scene_->node().DestroyNow();
  }

  void Load(int32_t wave, uint64_t seed, bool automatic) {
    const auto setup = [=](battle::Level level) { return battle::SampleSetup(wave, std::move(level), seed); };
    scene_->Load(wave, setup, [this, automatic](bool loaded) {
      if (!loaded) return App::Current().Quit(1);
      if (automatic) scene_->PlayAutomatically();
      // Added before the panel opens and the scene starts, so that the end of even a very short
      // fight is reported.
      scene_->happened.Add([this](const battle::Event& event) {
        if (event.kind == battle::EventKind::BattleEnded)
          std::fputs(battle::Summary(scene_->Sim()).c_str(), stdout);
      });
      OpenPanelAndStart(scene_);
    });
  }

 private:
  // Static, with a reference of its own to the scene, because the DrawnFight may be deleted while
  // the panel is still opening. Hence the scene is tested again after the wait.
  static KXTask<> OpenPanelAndStart(Ref<battle::BattleScene> scene) {
    const auto opening = UIPanelManagerLocal::Instance().OpenPanelAwait(std::string(panels::BattlePanel));
    co_await opening;
    if (scene) scene->Start();
  }

  // Declared before the interface, which holds a reference to it and so must be destroyed first.
  GameContent content_{World::Current(), PackagedFolder().string()};
  GameInterface interface_{content_, DeviceSeconds};
  Ref<battle::BattleScene> scene_ = &battle::BattleScene::Make(World::Current());
};

}  // namespace

// The callbacks keep `this`, so the object must stay in place for as long as the options may be
// read.
void FightOptions::AddTo(std::vector<AppOption>& options) {
  options.push_back({"--fight", "WAVE",
                     "fight this wave, such as 10110, and print the report; with --headless at full speed",
                     [this](const std::string& text) { wave = FightNumber<int32_t>(text); }});
  options.push_back({"--seed", "N", "the seed of that fight, 1 if not given",
                     [this](const std::string& text) { seed = FightNumber<uint64_t>(text); }});
  options.push_back({"--auto", "", "let the automatic player play that fight",
                     [this](const std::string&) { automatic = true; }});
}

void StartFight(const FightOptions& options) {
  const AppOptions& app = App::Current().Options();
  // Headless with a screenshot still takes the drawn way, since there has to be a picture.
  if (app.headless && app.screenshot.empty()) return App::Current().Quit(PlayHeadlessFight(options));
  auto* fight = new DrawnFight;
  AppEvents::Current().quitting.Add([fight] { delete fight; });
  // Nobody plays on the way to a screenshot, unless by scripted taps.
  fight->Load(options.wave, options.seed, options.automatic || (!app.screenshot.empty() && app.taps.empty()));
}

}  // namespace game
