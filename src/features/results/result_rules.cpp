#include "features/results/result_rules.h"

#include "data/campaign/battle_field_data_center.h"
#include "features/results/public/ad_game_scene.h"
#include "framework/panels/panel_class.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/AdvertRoulettePanel.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "tables/rows/constants.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game::results {
namespace {

constexpr int32_t kCurrentWave = -1;

void OpenMapAt(int32_t wave) { GameStateManager::Instance().StartLevelMapScene(wave, wave, false); }

// Elite and nightmare waves name the one that follows them; the last one stays.
void ReturnToCampaign(int32_t waveID) {
  const auto wave = StaticDataCenter::GetBattleNormalTemplate(waveID);
  if (!wave) return GameStateManager::Instance().StartCityScene();
  if (EnumCollection::IsNormal(wave)) return OpenMapAt(waveID);
  const int32_t next = EnumCollection::IsElite(wave) ? wave->xtremeWave : wave->hardWaveID;
  OpenMapAt(next > 0 ? next : waveID);
}

void Refight(GameStateManager& game) {
  switch (game.GetBattleType()) {
    case BattleType::NORMAL_BATTLE: return ReturnToCampaign(game.WaveID);
    case BattleType::DAILY_BATTLE: return OpenMapAt(kCurrentWave);
    case BattleType::ELITE_BATTLE: return game.StartNewEliteCopyScene(true);
    case BattleType::NEWNIGHTMARE_BATTLE: return OpenMapAt(game.WaveID);
    default: return game.StartCityScene();
  }
}

}  // namespace

bool WantsStarHint(int32_t stars, int32_t draw) {
  if (stars >= BattleFieldDataCenter::kMaxStars) return false;
  if (PlayerPreferEntries::NotFullStarTipsShown.Get()) {
    const auto settings = StaticDataCenter::GetConstVO();
    return stars > 0 && draw < (stars == 2 ? settings->standbyApplication07 : settings->standbyApplication08);
  }
  using enum BattleType;
  const BattleType type = GameStateManager::Instance().GetBattleType();
  if (type == ELITE_BATTLE || type == DAILY_BATTLE || type == NEWNIGHTMARE_BATTLE) return false;
  PlayerPreferEntries::NotFullStarTipsShown.Set(true);
  return true;
}

void ContinueAfterWin() {
  GameStateManager& game = GameStateManager::Instance();
  if (game.WaveID == kTutorialWave) return BattleFieldDataCenter::FirstBattle();
  if (game.IsInWarHighestPveBattle()) return game.StartWarhighestScene();
  if (game.GetCurState() == GameState::GS_ADGAME) {
    ScreenSlot<AdGameScene>::Call(&AdGameScene::Clear);
    if (PanelClasses::Find(UIPanelDefine::AdvertRoulettePanel))
      game.SetChangeScenePanel(UIPanelDefine::AdvertRoulettePanel);
    return game.StartCityScene();
  }
  Refight(game);
}

void ContinueAfterDefeat() {
  GameStateManager& game = GameStateManager::Instance();
  if (game.GetBattleType() == BattleType::TEAMFIGHTING_BATTLE) return game.StartTeamFightingScene();
  if (game.GetBattleType() == BattleType::ELITE_BATTLE) return game.StartNewEliteCopyScene(true);
  if (game.WaveID == kTutorialWave) return BattleFieldDataCenter::StartFirstBattle();
  OpenMapAt(kCurrentWave);
}

}  // namespace game::results
