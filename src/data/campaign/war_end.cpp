/*
 * Decides who gets the result of a battle or a sweep. A sweep of a daily trial only shows its
 * rewards; a fight goes first to the receiver registered for the current game state and often ends
 * there. What remains updates the campaign's wave record and then opens the sweep panel or ends
 * the battle on screen.
 */
#include "data/campaign/war_end.h"

#include <map>

#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/campaign_ports.h"
#include "data/campaign/nightmare_copy.h"
#include "data/items/reward_popup.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "panels/FbSaoDangResultpanel.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"

namespace game {
namespace {

// Being created on first use, the map exists even when a WarEndRoute in another file is
// constructed before this file's own statics.
std::map<GameState, WarEndRoute::Receiver>& WarEndRoutes() {
  // Outlives the login: filled once, at the program's start.
  static std::map<GameState, WarEndRoute::Receiver> routes;
  return routes;
}

// Hands the result to the mode that is being played. Returns whether the campaign is to see it too.
bool RouteToMode(const Shared<GC_War_End_Msg>& msg) {
  const GameState state = GameStateManager::Instance().GetCurState();
  const auto route = WarEndRoutes().find(state);
  // States without a receiver belong to the campaign. Of those with one, only GS_TEAMFIGHTING_PVE
  // lets the campaign go on with the result.
  if (route == WarEndRoutes().end()) return true;
  route->second(msg);
  return state == GameState::GS_TEAMFIGHTING_PVE;
}

void ShowDailySweep(const GC_War_End_Msg& msg) {
  // The check guards front() below, which must not be called on an empty list.
  if (ItemsOf(msg.RewardsList).empty())
    return LogWarning("the sweep of wave ", msg.waveId, " has no rewards");
  CommonRewardPanel::Show(msg.RewardsList->front()->rewardDataList);
}

void EndCampaignBattle(const Shared<GC_War_End_Msg>& msg) {
  const GameStateManager& game = GameStateManager::Instance();
  Shared<GC_War_End_Msg>& stored = BattleFieldDataCenter::State().battleJieSuanMsg;
  // A second result for the stored wave is taken as a repeat and not shown again; ForNewBattle
  // clears the stored one between fights.
  if (stored && stored->waveId == msg->waveId) return LogError("GC_War_End has received!");
  stored = msg;
  if (game.IsInPveBattle())
    ScreenSlot<BattleResultReceiver>::Call(&BattleResultReceiver::OnReceivePveBattleRecord, msg);
  ScreenSlot<GuideDialogueScreen>::Call(&GuideDialogueScreen::GoonDialogPlay);
}

}  // namespace

WarEndRoute::WarEndRoute(std::initializer_list<GameState> states, Receiver receiver) {
  // A later route for the same state replaces the earlier one.
  for (const GameState state : states) WarEndRoutes()[state] = receiver;
}

bool IsDailyTrial(int32_t waveID) {
  constexpr int32_t kFirst = 1000000, kLast = 1999999;
  return waveID >= kFirst && waveID <= kLast;
}

void WarGCHandler::GC_War_End(const Shared<GC_War_End_Msg>& msg) {
  if (!msg) return LogError("Received Message GC_War_End Data is null! ");
  const bool is_sweep = msg->isFast == 1;
  if (is_sweep && IsDailyTrial(msg->waveId)) return ShowDailySweep(*msg);
  if (!is_sweep && !RouteToMode(msg)) return;
  const BattleType type = CurrentFight().type;
  // Other modes are fought on the campaign's waves, too. A sweep is no fight, wherever the player is.
  const bool is_stage = type == BattleType::NORMAL_BATTLE || type == BattleType::NONE;
  // Done before any panel opens, so the record is up to date by then. A waveId of 0 names no wave.
  if (msg->waveId != 0 && is_stage) BattleFieldDataCenter::UpdateWaveInfo(*msg);
  if (is_sweep) return Open(panels::FbSaoDangResultpanel, msg);
  EndCampaignBattle(msg);
}

}  // namespace game
