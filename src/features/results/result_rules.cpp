/*
 * Decides whether a result hints at the missing stars, and which scene follows a win or a defeat.
 * The tutorial wave is asked for first in both directions, and LeaveFight takes whatever no
 * earlier case has claimed. The wave, the game state and the current fight must therefore still be
 * those of the fight just ended.
 */
#include "features/results/result_rules.h"

#include "data/campaign/battle_field_data_center.h"
#include "data/pvp/fight.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "features/results/public/ad_game_scene.h"
#include "framework/panels/panel_class.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/AdvertRoulettePanel.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "tables/rows/base.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

// Where the ways on from a fight's result lead.
namespace game::results {
namespace {

void OpenMapAt(int32_t wave) { GameStateManager::Instance().StartLevelMapScene(wave); }

// Elite and nightmare waves name the one that follows them; the last one stays.
void ReturnToCampaign(int32_t waveID) {
  const auto wave = StaticDataCenter::GetBattleNormalTemplate(waveID);
  // Without a row for the wave the kind of map is unknown, so the city is the way out.
  if (!wave) return GameStateManager::Instance().Start(SceneStart::City);
  if (EnumCollection::IsNormal(wave)) return OpenMapAt(waveID);
  const int32_t next = EnumCollection::IsElite(wave) ? wave->xtremeWave : wave->hardWaveID;
  OpenMapAt(next > 0 ? next : waveID);
}

}  // namespace

bool WantsStarHint(int32_t stars, int32_t draw) {
  if (stars >= BattleFieldDataCenter::kMaxStars) return false;
  if (PlayerPreferEntries::NotFullStarTipsShown.Get()) {
    const auto settings = StaticDataCenter::GetConstVO();  // these two are the hint's chances
    // With draws from 0 to 9999, a setting of 2500 means one time in four. Two stars and one star
    // have a setting each; no stars give no hint here.
    return stars > 0 && draw < (stars == 2 ? settings->standbyApplication07 : settings->standbyApplication08);
  }
  // The first hint is kept for a fight of the ordinary campaign.
  using enum BattleType;
  const BattleType type = CurrentFight().type;
  if (type == ELITE_BATTLE || type == DAILY_BATTLE || type == NEWNIGHTMARE_BATTLE) return false;
  // Noted before the caller has shown anything, so a true answer should be asked for just once per
  // result.
  PlayerPreferEntries::NotFullStarTipsShown.Set(true);
  return true;
}

void ContinueAfterWin() {
  GameStateManager& game = GameStateManager::Instance();
  if (game.WaveID == kTutorialWave) return BattleFieldDataCenter::FirstBattle();
  if (game.GetCurState() == GameState::GS_ADGAME) {
    ScreenSlot<AdGameScene>::Call(&AdGameScene::Clear);
    // The city opens without the roulette where that panel isn't registered.
    if (PanelClasses::Find(panels::AdvertRoulettePanel))
      game.SetChangeScenePanel(panels::AdvertRoulettePanel);
    return game.Start(SceneStart::City);
  }
  if (CurrentFight().type == BattleType::NORMAL_BATTLE) return ReturnToCampaign(game.WaveID);
  // Unlike the case above, this goes back to the wave just fought and not to one that follows.
  if (CurrentFight().type == BattleType::NEWNIGHTMARE_BATTLE) return OpenMapAt(game.WaveID);
  LeaveFight();
}

void ContinueAfterDefeat() {
  if (GameStateManager::Instance().WaveID == kTutorialWave) return BattleFieldDataCenter::StartFirstBattle();
  LeaveFight();
}

}  // namespace game::results
