#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "framework/screen_relays.h"

namespace game {

// Steps through a list by its keys, with two arrows or by swiping. It does not go round. The piece is
// `Pager`; swipes come from a UISlideMessage that calls OnSlide.
//
//   pager->onTurn = [this](int place) { Select(ornaments_[place]); };
//   pager->Show(KeysOf(ornaments_), selected);
class Pager : public Component {
 public:
  Field<Node> previous{"previous"};
  Field<Node> next{"next"};
  Callback<int> onTurn;  // with the place in the list that comes next

  // After each change of the list, too. From a key that is not in it, one gets to the first.
  void Show(std::vector<int64_t> keys, int64_t shown);
  int Place() const { return place_; }  // -1: not in the list
  void TurnTo(int place);

  void OnPrevious() { Turn(-1); }
  void OnNext() { Turn(1); }
  void OnSlide(EmSlideDirection direction);

 private:
  bool CanTurn(int step) const { return place_ + step >= 0 && place_ + step < std::ssize(keys_); }
  void Turn(int step) { TurnTo(place_ + step); }
  void ShowArrows();

  std::vector<int64_t> keys_;
  int place_ = -1;
};

}  // namespace game
