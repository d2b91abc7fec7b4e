#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/campaign/campaign_ports.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_data.h"

namespace game::formation {

HeroList StrongestFirst();  // all heroes of the player

// A formation while it is edited. It always has exactly its usable slots.
class TeamDraft {
 public:
  using Keys = CommonFormation::Keys;

  TeamDraft() = default;
  // Drops what lies beyond the slots, and keys that name no hero.
  TeamDraft(Keys keys, int32_t slots);

  const Keys& keys() const { return keys_; }
  bool Holds(int64_t key) const;
  bool IsEmpty() const;
  int32_t CountFree() const;

  // Takes the hero out, or into the first free slot. False if there is none.
  bool Toggle(int64_t key);
  // Swaps two slots, counted from 0. False if one of them is not usable.
  bool Swap(int32_t from, int32_t to);
  // The hero leaves the slot that it held before.
  void Put(int32_t slot, int64_t key);
  void DropGone();  // heroes that the player no longer has

 private:
  bool IsSlot(int32_t slot) const { return slot >= 0 && slot < std::ssize(keys_); }
  Keys keys_;
};

// What differs between the modes that share the formation panels.
struct ModeRule {
  enum class Use { Fight, LineUp, Duels, Rest };  // a line-up is for duels, unless somebody asks for a fight
  enum class Slots { Pve, Pvp, Club };  // by which of its columns the campaign opens them, or a fixed number
  enum class Opponent { None, Shown, PowerHidden };
  enum class TrialHeroes { Enough, NotAlone, AskIfAlone };  // whether a team may have nobody but lent ones

  static ModeRule Of(CommonFormation::Tag tag);

  CommonFormation::Tag tag;
  Use use = Use::Fight;
  Slots slots = Slots::Pvp;
  Opponent opponent = Opponent::None;
  TrialHeroes trial = TrialHeroes::Enough;
  int32_t punished_function = 0;  // closed to a player who owes gems; 0: none
  bool elite_copy = false;        // which has its own heroes, size and condition
  bool boss_buffs = false;
  bool garrison = false;      // stays in a foreign fort; whoever defends an own one can't come
  void (*saved)() = nullptr;  // what else shows the team
};

// How many places a team has, and what is said of those that are still locked.
struct SlotPlan {
  struct Lock {
    std::string tip, caption;
  };

  static SlotPlan Of(const ModeRule& mode, int32_t trial = 0);
  static SlotPlan OfLineUp(int32_t roleLevel);  // of those who fight duels
  static SlotPlan OfWholeLineUp();              // the player's, with those who only fight in stages
  Lock LockOf(int32_t slot) const;              // empty for a place that can be used

  int32_t usable = 0, shown = 0;
  int32_t only_stages = 0;                       // of the others, those whose heroes fight only in stages
  std::string lock_tip = {}, lock_caption = {};  // of the first locked slot
  std::vector<std::string> locks = {};           // what stands on each of them, where that is known
  std::optional<TeamCondition> condition = {};
};

struct TeamSum {
  int64_t power = 0;
  std::vector<int32_t> heroIds;
};
TeamSum SumOf(const TeamDraft& team);

int32_t CountCovered(const TeamCondition& condition, const TeamDraft& team);
std::string TextOfCondition(const TeamCondition& condition);  // empty for one that has no text
bool HasOnlyTrialHeroes(const TeamDraft& team);
// Why the team cannot be saved, or empty.
std::string WhyNot(const ModeRule& mode, const SlotPlan& plan, const TeamDraft& team);

}  // namespace game::formation
