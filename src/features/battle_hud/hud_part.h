#pragma once

#include <optional>
#include <vector>

#include "battle/sim/battle.h"
#include "battle/sim/world.h"
#include "battle/view/running_battle.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "ui/widgets/screen_points.h"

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
inline bool IsTutorial(const BattleWorld& world) { return world.setup.waveId == battle::kTutorialWave; }

// Tells the player why. The panel does so by itself for commands that were given and refused.
void Explain(Refusal refusal);

// A fight without a login has every function.
bool IsFunctionOpen(EmFunctionID function);
bool IsFunctionShown(EmFunctionID function);
bool CheckFunction(EmFunctionID function);  // tells the player when it is locked

// A button that leads to a panel which this build lacks is not shown.
bool HasPanel(std::string_view id);

// 0 to 1; 0 when there is no maximum.
float Ratio(double part, double whole);
int32_t WholeSeconds(float seconds);  // rounded up

Rect ScreenBoxOf(const UIWidget& widget);
Vec2 KeepOnScreen(Vec2 point, Vec2 margin);
Vec2 TouchPoint();  // within a pointer message

// Dims what cannot be had right now.
inline Color ShadeOf(bool available) { return Color::Hex(available ? 0xFFFFFF : 0x968CA0); }

// Around 1, for what asks to be tapped.
float Breath(const Component& owner, float depth);

// Writes numbers into a label when they differ from the last ones.
class NumberText {
 public:
  // Returns whether they differed.
  bool Show(UILabel& label, std::string_view format, int64_t first, int64_t second = 0);
  bool Show(UILabel& label, int64_t number) { return Show(label, "{0}", number); }
  bool ShowClock(UILabel& label, int32_t seconds) {
    return Show(label, "{0}:{1:00}", seconds / 60, seconds % 60);
  }
  void Forget() { shown_.reset(); }

 private:
  std::optional<std::pair<int64_t, int64_t>> shown_;
};

// Swells a node for a moment.
class Bump {
 public:
  void Start() { left_ = kSeconds; }
  void Apply(Node& node, float size = 0.25f);

 private:
  static constexpr float kSeconds = 0.25f;
  float left_ = 0;
};

// Copies of an inactive sample, beside it. They are made on demand and kept.
template <class T>
class Copies {
 public:
  T& At(size_t index, const Ref<T>& sample) {
    while (copies_.size() <= index) {
      Node& copy = sample->node().Clone(sample->node().Parent());
      copy.SetName(Join(copies_.size()));
      copies_.push_back(copy.GetComponent<T>());
    }
    return *copies_[index];
  }
  void HideFrom(size_t index) {
    for (; index < copies_.size(); ++index) copies_[index]->node().SetActive(false);
  }
  auto begin() const { return copies_.begin(); }
  auto end() const { return copies_.end(); }
  size_t size() const { return copies_.size(); }

 private:
  std::vector<Ref<T>> copies_;
};

}  // namespace game::battle_hud
