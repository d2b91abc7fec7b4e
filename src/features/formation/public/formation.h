#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"
#include "engine/base/signal.h"

namespace game {
struct HeroData;
struct MineralMaster;
}  // namespace game

namespace game::formation {

// What a team is put together for.
struct Request {
  std::string tag;          // one of CommonFormation's
  Callback<> onSaved = {};  // starts the fight
  // Calls PrepareFight, for a fight whose rules hold for the team already. It is dropped if none begins.
  Callback<> prepare = {};
  int32_t wave = 0;        // of the campaign: its first win's reward is shown
  int32_t trial = 0;       // the difficulty step whose rules limit the team
  std::string award = {};  // in place of the wave's, as "kind|id|count,kind|id|count"
  bool awardTaken = false;
  Shared<MineralMaster> opponent = nullptr;
  bool closeAfterSave = true;
  std::string action = {};  // what the button says where no fight follows
  // Why the team can't be changed now, as a text key. Asked when it opens, and again when it is saved.
  std::function<std::string_view()> refusal = {};
};

// Lets the player put the mode's team together, above every panel of the scene.
void Open(Request request);

// Several teams that fight one after the other; a hero belongs to one of them at most.
struct TeamsRequest {
  struct Team {
    std::string tag;  // one of CommonFormation's
    int32_t slots = 0;
    std::vector<std::string> locks = {};  // what stands on each place beyond these
    Shared<MineralMaster> opponent = nullptr;
  };
  std::vector<Team> teams = {};
  Callback<> onSaved = {};
  std::string rules = {};  // the panel that tells what else counts there
};
void OpenTeams(TeamsRequest request);

// The hero that the next look at another player's line-up selects first.
void SetDefaultShowHeroID(int32_t heroId);

// The open line-up panel, through its ScreenSlot.
class LineUpScreen {
 public:
  virtual ~LineUpScreen() = default;
  virtual void UpHero(const Shared<HeroData>& data) = 0;  // on a free position, else the selected one
  virtual Shared<HeroData> Replaced() const = 0;          // whose place that is; null: a free one
  virtual bool Holds(int64_t hero) const = 0;             // not in a place that only counts in stages
  virtual void PlayFightPowerAnima() = 0;                 // for panels above it, when they close
};

}  // namespace game::formation
