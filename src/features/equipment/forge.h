#pragma once

#include "data/equipment/props.h"
#include "engine/scene/component.h"

namespace game::equipment {

// The forge works on the equipment that is made for one camp: it strengthens a piece, or gives it another
// camp. A page of it. Each call replaces all that it shows.
class ForgePage : public Component {
 public:
  virtual void SetData(const Shared<EquipmentInfo>& piece) = 0;
};

// How many units a finger adds in one frame after holding for so long.
int64_t HeldStep(double seconds);

// The highlight that runs round the camps, slower and slower, until it rests on the one that was drawn.
class CampWheel {
 public:
  static constexpr int kSectors = 4;

  // False if the target is not on the wheel, which then stands still.
  bool Start(int target, int sectors = kSectors);
  void Stop() { target_ = -1; }
  bool IsSpinning() const { return target_ >= 0; }
  int Sector() const { return sector_; }
  void Step(float seconds);

 private:
  int target_ = -1, sector_ = 0;
  float time_ = 0, angle_ = 0;  // in seconds and degrees
};

}  // namespace game::equipment
