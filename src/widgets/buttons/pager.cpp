/*
 * Keeps a place in a list of keys and moves it one step per arrow or swipe. Every such step ends
 * in TurnTo, which checks the range, stores the place, refreshes the arrows and only then calls
 * onTurn. Show replaces the list without calling onTurn.
 */
#include "widgets/buttons/pager.h"

#include <algorithm>

#include "engine/draw/text_direction.h"
#include "framework/panels/panel_places.h"

namespace game {

static const ComponentClass<Pager, &Pager::OnPrevious, &Pager::OnNext, &Pager::OnSlide> kPagerClass;
static const PlaceKeeper kTurnedTo(&Pager::Place, &Pager::TurnTo);

void Pager::Show(std::vector<int64_t> keys, int64_t shown) {
  keys_ = std::move(keys);
  // Two entries may share a key; a place that still holds it is kept.
  const bool stays = place_ >= 0 && place_ < std::ssize(keys_) && keys_[place_] == shown;
  if (!stays) {
    const auto found = std::ranges::find(keys_, shown);
    place_ = found == keys_.end() ? -1 : static_cast<int>(found - keys_.begin());
  }
  ShowArrows();
}

void Pager::OnSlide(EmSlideDirection direction) {
  const auto onwards = ReadsFromRight() ? EmSlideDirection::right : EmSlideDirection::left;
  if (direction == EmSlideDirection::left || direction == EmSlideDirection::right)
    Turn(direction == onwards ? 1 : -1);
}

void Pager::TurnTo(int place) {
  if (place < 0 || place >= std::ssize(keys_)) return;
  place_ = place;
  ShowArrows();
  onTurn(place_);
}

void Pager::ShowArrows() {
  // At place -1 a step back gives -2 and is refused, while a step on gives 0, so a list with keys
  // can still be entered.
  previous->SetActive(CanTurn(-1));
  next->SetActive(CanTurn(1));
}

}  // namespace game
