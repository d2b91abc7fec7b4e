#pragma once

#include <optional>
#include <tuple>

#include "battle/sim/battle.h"
#include "battle/sim/world.h"
#include "battle/view/running_battle.h"
#include "engine/ui/label.h"
#include "tables/rules/waves.h"
#include "widgets/live_values.h"
#include "widgets/screen_points.h"

namespace game {
enum class EmFunctionID : int32_t;
struct HeroAttributeBean;
struct HeroTemplateVO;
struct SkillTemplateVO;
}  // namespace game

namespace game::battle_hud {

using battle::BattleWorld;
using battle::CommandKind;
using battle::EventKind;
using battle::Refusal;

// A component of the battle panel. The panel calls it only while there is a fight, and whether or not it is
// shown. Parts read the simulation and keep nothing of it but handles.
class HudPart : public Component {
 public:
  // A new world: at the opening and after each restart. Handles into the old one must be dropped unread.
  virtual void Init(const BattleWorld&) {}
  virtual void OnBattleEvent(const BattleWorld&, const battle::Event&) {}
  virtual void OnPostSelected(const BattleWorld&, std::optional<int32_t> /*post*/) {}
  // Ends drags and closes what is open: the game pauses, loses the focus or is over.
  virtual void Interrupt() {}
  // Once a frame, after the touches and the ticks. Must not allocate.
  virtual void Refresh(const BattleWorld&) {}
};

inline battle::RunningBattle& Fight() { return *battle::RunningBattle::Get(); }
inline bool IsDeploying(const BattleWorld& world) { return world.IsFormation() && !world.IsStarting(); }
inline bool IsTutorial(const BattleWorld& world) { return world.setup.waveId == kTutorialWave; }

// Tells the player why. The panel does so by itself for commands that were given and refused.
void Explain(Refusal refusal);

// A fight without a login has every function.
bool IsFunctionOpen(EmFunctionID function);
bool IsFunctionShown(EmFunctionID function);
bool CheckFunction(EmFunctionID function);  // tells the player when it is locked

void PlayOnce(int32_t sound);  // unless it plays already

// What a hero of the team will cast once he is sent; null for one without a row.
Ptr<const SkillTemplateVO> ActiveSkillOf(const battle::HeroEntry& hero);

// Cards and skill buttons stand in one order, whoever came first: stars, power, then the lower hero and the
// newer one of two alike.
using HeroRank = std::tuple<int32_t, int64_t, int32_t, int64_t>;
HeroRank RankOf(const HeroTemplateVO& row, const HeroAttributeBean& hero);

int32_t WholeSeconds(float seconds);  // rounded up

Rect ScreenBoxOf(const UIWidget& widget);
Vec2 KeepOnScreen(Vec2 point, Vec2 margin);
Vec2 TouchPoint();  // within a pointer message

// Dims what cannot be had right now.
inline Color ShadeOf(bool available) { return Color::Hex(available ? 0xFFFFFF : 0x968CA0); }

// Around 1, for what asks to be tapped.
float Breath(const Component& owner, float depth);

// Swells a node for a moment.
class Bump {
 public:
  void Start() { left_ = kSeconds; }
  void Apply(Node& node, float size = 0.25f);

 private:
  static constexpr float kSeconds = 0.25f;
  float left_ = 0;
};

}  // namespace game::battle_hud
