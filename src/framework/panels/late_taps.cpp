/*
 * Queues taps that landed on the waiting node and plays them again once their target can be
 * reached. Note sorts each reported tap; OnLateUpdate drops old ones and feeds at most one per
 * call back into Input, with makes_up_ set so that Note knows it. Follow keeps the queued targets
 * in step with list cells. The static functions use the instance that woke last.
 */
#include "framework/panels/late_taps.h"

#include <algorithm>
#include <utility>

#include "engine/pointer.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/dump.h"

namespace game {

static const ComponentClass<LateTaps> kLateTapsClass;
static Ref<LateTaps> late;

void LateTaps::OnWake() {
  late = this;
  if (PointerEvents::Exists()) PointerEvents::Current().tapped.Add(this, &LateTaps::Note);
}

void LateTaps::Note(const PointerTouch& touch) {
  const double now = world().Clock().real_time;
  const bool made_up = std::exchange(makes_up_, false), held_back = std::exchange(holds_back_, false);
  const Ref<Node> lies_there = MeantAt(touch.position);
  // A finger that came down in this very frame has no entry of its own yet, as OnLateUpdate writes
  // them later.
  const Ref<Node> meant = touch.since < now ? came_down_on_[touch.id] : lies_there;
  // Pressed during the wait but released after it, on what was meant: this one is queued too.
  const bool outlasts_wait = Waits(touch.pressed) && touch.current && touch.current == meant;
  if (!Waits(touch.current) && !outlasts_wait) {
    last_meant_ = touch.current;
    // A tap of the player's that gets through makes the queue obsolete.
    if (!made_up && !held_back) taps_.clear();
    for (Tap& tap : taps_) tap.at = now;  // it may have to wait once more
    return;
  }
  const Ref<Node> last = std::exchange(last_meant_, meant);
  const bool repeats = last == meant || PointerEvents::Current().Spot().GoesOn(touch.position);
  // A made-up tap that meets the wait again repeats the last target by nature, so it alone may be
  // queued again.
  if (!meant || meant != lies_there || (repeats && !made_up)) return;
  taps_.push_back({touch.id, touch.position, meant, now});
  waited_at_ = now;
}

Ref<Node> LateTaps::MeantAt(Vec2 place) const {
  const std::vector<Node*> nodes = PointerEvents::Current().AllAt(place);
  const auto meant = std::ranges::find_if_not(nodes, [this](Node* at) { return Waits(at); });
  return meant == nodes.end() ? nullptr : *meant;
}

// In their order, as they would have come without the wait. What the first ones lead to may cover the others.
void LateTaps::OnLateUpdate() {
  constexpr double kLatest = 5;    // seconds after which nobody expects it any more
  constexpr double kSettling = 1;  // after the wait, until what was meant can be reached
  for (const Touch& touch : Input::Current().Touches()) {
    if (touch.began) came_down_on_[touch.id] = MeantAt(touch.start);
  }
  if (taps_.empty()) return;
  for (Tap& tap : taps_) {
    if (tap.has_moved && tap.meant) tap.place = PointToTap(*tap.meant).value_or(tap.place);
  }
  const auto at = [](const Tap& tap) { return PointerEvents::Current().HitAt(tap.place).node; };
  const double now = world().Clock().real_time;
  if (Waits(at(taps_.front()))) waited_at_ = now;
  // A tap at 10 s whose wait ends at 12 s is dropped after 13 s; if the wait goes on, after 15 s.
  std::erase_if(taps_,
                [&](const Tap& tap) { return now - tap.at > kLatest || now - waited_at_ > kSettling; });
  const auto next =
      std::ranges::find_if(taps_, [&](const Tap& tap) { return tap.meant && at(tap) == tap.meant.Get(); });
  if (next == taps_.end()) return;
  holds_back_ = std::ranges::any_of(Input::Current().Touches(), [&](const Touch& touch) {
    return touch.id == next->finger && !touch.ended;
  });
  if (holds_back_) return;
  Input::Current().Down(next->finger, next->place);
  Input::Current().Up(next->finger, next->place);
  makes_up_ = true;
  // Earlier taps that could not be reached go too, which keeps the order: of A, B and C with only
  // B in reach, C remains.
  taps_.erase(taps_.begin(), std::next(next));
}

std::vector<Ref<Node>> LateTaps::Targets() {
  std::vector<Ref<Node>> targets;
  if (late) std::ranges::transform(late->taps_, std::back_inserter(targets), &Tap::meant);
  return targets;
}

void LateTaps::Follow(const std::vector<Move>& moves) {
  if (!late) return;
  for (Tap& tap : late->taps_) {
    const auto move = std::ranges::find_if(moves, [&](const Move& move) {
      return tap.meant && move.from && tap.meant->IsUnder(move.from.Get());
    });
    if (move == moves.end()) continue;
    const bool is_cell = tap.meant == move->from;
    // A target inside a cell is looked up by its name in the new cell; if it isn't found, the tap
    // is dropped below.
    tap.meant = !move->to || is_cell ? move->to : move->to->FindInTree(tap.meant->Name());
    tap.has_moved = true;
  }
  std::erase_if(late->taps_, [](const Tap& tap) { return !tap.meant; });
}

}  // namespace game
