#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/port.h"
#include "engine/base/shared.h"

namespace game {

struct GC_War_End_Msg;
struct HeroTemplateVO;

// The running battle scene, through its ScreenSlot.
class BattleResultReceiver {
 public:
  virtual ~BattleResultReceiver() = default;
  virtual void OnReceivePveBattleRecord(const Shared<GC_War_End_Msg>& msg) = 0;
};

// The guide's panel, which may have paused a dialogue until the result arrives.
class GuideDialogueScreen {
 public:
  virtual ~GuideDialogueScreen() = default;
  virtual void GoonDialogPlay() = 0;
};

// At most so many heroes of one camp or type may be in the team.
struct TeamCondition {
  enum Kind : int32_t { kCamp = 4, kType = 5 };
  int32_t kind, value, max;
  bool Covers(const HeroTemplateVO& hero) const;
};

// What the modifiers of the coming or running battle make of the team's rules.
class TeamRulesPort : public Port<TeamRulesPort> {
 public:
  virtual int32_t TrialTeamSize(int32_t /*step*/, int32_t usual) { return usual; }
  virtual std::optional<TeamCondition> TrialCondition(int32_t /*step*/) { return {}; }
  virtual int32_t EliteTeamSize(int32_t usual) { return usual; }
  virtual std::optional<TeamCondition> EliteCondition() { return {}; }
};

}  // namespace game
