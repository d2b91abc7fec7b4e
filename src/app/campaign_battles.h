#pragma once

#include "data/campaign/campaign_ports.h"

namespace game {

// Lets the stores, which lie below the battle's rules, ask those for the debuffs' effects.
class CampaignTeamRules : public TeamRulesPort {
  int32_t NightmareTeamSize(int32_t usual) override;
  std::optional<TeamCondition> NightmareCondition() override;
  int32_t DeployCost(int32_t usual) override;
};

}  // namespace game
