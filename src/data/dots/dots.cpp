/*
 * Collects the touched checks in a per-login list and runs them in the frame's Scroll phase, and
 * publishes dots as payloads on the event dispatcher. The dispatcher also holds the last payload
 * of each key, which is what IsDotLit reads back. A dot's key names its login timer too, so
 * clearing a dot ends its wait.
 */
#include "data/dots/dots.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/login_timers.h"
#include "framework/ui_context.h"

namespace game {
namespace {

// Its frame callback ends with it.
struct PendingDots : Object {
  PendingDots() { World::Current().At(Phase::Scroll).Add({this, FlushDots}); }
  std::vector<DotCheck> checks;
};
PerLogin<PendingDots> pending_dots;

EventDispatcher& DotBus() { return UiContext::Current().redPoints.eventDispatcher; }

}  // namespace

void TouchDots(DotCheck check) {
  std::vector<DotCheck>& checks = pending_dots->checks;
  if (std::ranges::find(checks, check) == checks.end()) checks.push_back(check);
}

void FlushDots() {
  if (pending_dots->checks.empty()) return;
  // The list is taken out before it runs, so a check that touches dots fills a new list instead of
  // growing the one being walked.
  for (const DotCheck check : std::exchange(pending_dots->checks, {})) Guarded("dot check", check);
}

void SetDot(const std::string& key, int32_t count) { DotBus().DispatchEvent(key, MakePayload(count)); }
void SetDot(EmRedPointType dot, int32_t count) { SetDot(DotKey(dot), count); }
void ClearDot(EmRedPointType dot) {
  StopLoginTimer(DotKey(dot));
  DotBus().DispatchEvent(DotKey(dot), MakePayload());
}

void LightDotAt(EmRedPointType dot, Deadline due) {
  // Also stops the timer of an earlier date, which could otherwise light the dot too soon.
  ClearDot(dot);
  if (due.Passed()) return SetDot(dot, 1);
  StartLoginTimer(DotKey(dot), due, [dot] { SetDot(dot, 1); });
}

bool IsDotLit(EmRedPointType dot) { return IsDotKeyLit(DotKey(dot)); }

bool IsDotKeyLit(const std::string& key) {
  const Payload payload = DotBus().GetData(key);
  if (!payload || payload->empty()) return false;
  const auto entries = payload->front().Or(Shared<RedPointList>());
  // A list is lit by having entries. Anything else is read as a count, and what is no number
  // counts as 0.
  return entries ? !entries->empty() : payload->front().Or(0) > 0;
}

}  // namespace game
