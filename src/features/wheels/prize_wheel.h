#pragma once

#include <vector>

#include "widgets/items/award_ctrl.h"
#include "widgets/live_values.h"

namespace game::wheels {

// How far the wheel has turned, in degrees clockwise, when it goes from rest at `from` to the slot that many
// steps round. It turns fast at first, and always several times.
float TurnAt(float seconds, float from, int slot, int slots);
inline constexpr float kSpinSeconds = 3.2f;

// Prizes in a ring that turns, and stops with one of them under the pointer. The piece is `PrizeWheel`.
//
//   wheel->Show(answer->rewardItemDataList);
//   wheel->Spin(slot, {this, &RoulettePanel::ShowResult});
class PrizeWheel : public Component {
 public:
  void Show(const std::vector<Shared<RewardItemData>>& slots);
  AwardCtrl& SlotAt(size_t index) { return slots_.At(index, sample_); }

  // Calls `landed` once the prize has been seen; at once for a slot that is not there.
  void Spin(int slot, Callback<> landed);
  bool Spins() const { return spins_; }
  void Stop();  // without a call

  void OnUpdate() override;
  void OnDisable() override { Stop(); }

 private:
  Routine Land();
  void Turn(float degrees);
  void Glow();  // the main prizes, and all once the wheel has stopped

  Field<Node> disc_{"disc"};
  Field<AwardCtrl> sample_{"prize"};
  Copies<AwardCtrl> slots_;
  Callback<> landed_;
  size_t count_ = 0;
  int slot_ = 0;
  float from_ = 0, time_ = 0, turned_ = 0;
  bool spins_ = false;   // until the prize has been seen
  bool turns_ = false;   // until the wheel stands still
  bool stands_ = false;  // after a turn, until the next one
  std::vector<bool> main_;
};

}  // namespace game::wheels
