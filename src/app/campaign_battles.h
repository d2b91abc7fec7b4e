#pragma once

#include "battle/view/battle_ports.h"
#include "data/campaign/campaign_ports.h"
#include "shell/screen_slot.h"

namespace game {

// Lets the stores, which lie below the battle's rules, ask those for the debuffs' effects.
class CampaignTeamRules : public TeamRulesPort {
  int32_t TrialTeamSize(int32_t step, int32_t usual) override;
  std::optional<TeamCondition> TrialCondition(int32_t step) override;
  int32_t EliteTeamSize(int32_t usual) override;
  std::optional<TeamCondition> EliteCondition() override;
};

// Joins the battle scene to the campaign: what a fight starts with, its report, and its result.
class CampaignBattles : public battle::BattleModePort, BattleResultReceiver {
  void FillSetup(battle::BattleSetup& setup) override;
  void SavePlacement(const battle::BattleSetup& setup, std::span<const battle::Placement> placement) override;
  void Reached(battle::BattleStep step, int32_t waveId) override;
  void CG_War_Report(battle::WaveRecord& wr) override;
  void CG_WarDaily_End(int32_t value) override;
  void EndTutorialWave() override;
  void OpenResult() override;
  void LeadOut(std::string_view textKey) override;
  void OnReceivePveBattleRecord(const Shared<GC_War_End_Msg>& msg) override;

  Shared<Record> receiving_ = ScreenSlot<BattleResultReceiver>::Fill(*this);
};

}  // namespace game
