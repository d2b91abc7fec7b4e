/*
 * Keeps one list of running animations and moves them on once per Tick. A start makes or reuses an
 * entry through Begin; Tick then either advances its timer and applies the curve, or hands it to
 * Finish, which stopping and resetting use as well. Ended entries are only marked as over and
 * leave the list when no Walk is under way, so that indices stay good while callbacks start and
 * stop other animations.
 */
#include "framework/anim/anim_center.h"

#include <algorithm>

#include "framework/anim/capped_time.h"

namespace game {
namespace {

enum class Channel { Position, Scale, Alpha, None };

// The tests go upwards and rely on the order of the enum. Unused numbers fall in too: 5 counts as
// a scale, 15 as an alpha, 20 as none.
Channel ChannelOf(CurveMethod method) {
  if (method <= CurveMethod::Pos_EaseOutElastic) return Channel::Position;
  if (method <= CurveMethod::Scale_Bounce) return Channel::Scale;
  return method <= CurveMethod::Alpha_Breath ? Channel::Alpha : Channel::None;
}

Vec3 ValueOf(const Node& node, CurveMethod method) {
  return ChannelOf(method) == Channel::Position ? node.Position() : node.Scale();
}

void SetValue(Node& node, CurveMethod method, Vec3 value) {
  if (ChannelOf(method) == Channel::Position) node.SetPosition(value);
  if (ChannelOf(method) == Channel::Scale) node.SetScale(value);
}

}  // namespace

void UIAnimCenter::AnimValues::ApplyStart() {
  if (!trans) return;
  SetValue(*trans, method, from);
  // A position or scale leaves `widget` empty, and by that ApplyEnd and Finish know to keep their
  // hands off the alpha.
  if (ChannelOf(method) != Channel::Alpha) return;
  widget = trans->GetComponent<UIWidget>();
  if (widget) {
    widget->SetAlpha(alphaFrom);
    trans->SetActive(true);  // last: what wakes may start animations, which moves this one
  } else {
    widget = &trans->AddComponent<UIWidget>();
  }
}

// The factor may pass 1 in the last step; the curve functions clamp it. A duration of 0 does not
// get here, because Tick finishes such an entry first, so nothing is divided by zero.
void UIAnimCenter::AnimValues::Apply() {
  const float factor = timer / duration;
  switch (ChannelOf(method)) {
    case Channel::Position: trans->SetPosition(UpdateVector3(from, to, factor, method)); break;
    case Channel::Scale: trans->SetScale(UpdateScale(from, to, factor, method)); break;
    case Channel::Alpha:
      if (widget) widget->SetAlpha(UpdateFloat(alphaFrom, alphaTo, factor, method));
      break;
    case Channel::None: break;
  }
}

void UIAnimCenter::AnimValues::ApplyEnd() {
  SetValue(*trans, method, to);
  if (!widget) return;
  // After a fade to 0 the node is hidden and its alpha put back. A fade from 1 to 0 ends with
  // alpha 1 on an inactive node, which is visible again once somebody switches it on.
  widget->SetAlpha(alphaTo == 0 ? alphaFrom : alphaTo);
  if (alphaTo == 0) trans->SetActive(false);
}

void UIAnimCenter::StartAnim(int instID, Ref<Node> trans, Vec3 from, Vec3 to, CurveMethod method,
                             float duration, Callback<> callback, bool isLoop) {
  AnimValues& anim = Current().Begin(instID, trans, method, duration, std::move(callback), isLoop);
  anim.from = from;
  anim.to = to;
  // Comes last, since it may wake code that starts further animations, after which `anim` may
  // point into freed memory.
  anim.ApplyStart();
}

void UIAnimCenter::StartAnim(int instID, Ref<Node> trans, Vec3 to, CurveMethod method, float duration,
                             Callback<> callback, bool isLoop) {
  AnimValues& anim = Current().Begin(instID, trans, method, duration, std::move(callback), isLoop);
  if (trans) anim.from = ValueOf(*trans, method);
  anim.to = to;
}

void UIAnimCenter::StartAnim(int instID, Ref<Node> trans, CurveMethod method, float duration,
                             Callback<> callback, bool isLoop) {
  Vec3 home = trans ? ValueOf(*trans, method) : Vec3();
  // While an animation runs the node is somewhere on its way; its own value is where that leads.
  if (const AnimValues* running = Current().FindRunning(trans, method)) home = running->to;
  // Only now, as Begin may wipe the very entry whose end value was just read.
  AnimValues& anim = Current().Begin(instID, trans, method, duration, std::move(callback), isLoop);
  anim.from = anim.to = home;
  // These grow from zero to the node's own scale, and zero is applied now so that the full size
  // does not show before the next Tick. For the others both ends are equal, and a multiplying
  // curve plays around that value.
  if (method >= CurveMethod::Scale_Linear && method <= CurveMethod::Scale_ElasticAppear) {
    anim.from = Vec3();
    anim.ApplyStart();
  }
}

void UIAnimCenter::StartAnim(int instID, Ref<Node> trans, float alphaFrom, float alphaTo, CurveMethod method,
                             float duration, Callback<> callback, bool isLoop) {
  AnimValues& anim = Current().Begin(instID, trans, method, duration, std::move(callback), isLoop);
  anim.alphaFrom = alphaFrom;
  anim.alphaTo = alphaTo;
  anim.ApplyStart();
}

// An entry is found by key and node alone, not by channel: a scale started with the key and node
// of a running move replaces the move. The reference holds only until the list grows.
UIAnimCenter::AnimValues& UIAnimCenter::Begin(int instID, Ref<Node> trans, CurveMethod method, float duration,
                                              Callback<> callback, bool isLoop) {
  const auto same = std::ranges::find_if(running_, [&](const AnimValues& anim) {
    return !anim.over && anim.instID == instID && anim.trans.Id() == trans.Id();
  });
  AnimValues& anim = same == running_.end() ? running_.emplace_back() : *same;
  anim = {};
  anim.instID = instID;
  anim.trans = trans;
  // A negative duration becomes 0.1 seconds. Zero stays and ends at the next Tick.
  anim.duration = duration < 0 ? 0.1f : duration;
  anim.isLoop = isLoop;
  anim.method = method;
  anim.callback = std::move(callback);
  return anim;
}

// Looks at all keys, for another widget may be moving the same node. The pointer is good only
// until the list changes.
const UIAnimCenter::AnimValues* UIAnimCenter::FindRunning(const Ref<Node>& trans, CurveMethod method) const {
  const auto found = std::ranges::find_if(running_, [&](const AnimValues& anim) {
    return !anim.over && anim.trans.Id() == trans.Id() && ChannelOf(anim.method) == ChannelOf(method);
  });
  return found == running_.end() ? nullptr : &*found;
}

// From the last to the first. Callbacks may start, stop and clear; what they start is not visited.
template <class Visit>
void UIAnimCenter::Walk(Visit visit) {
  ++walks_;
  for (size_t i = running_.size(); i-- > 0;) {
    if (!running_[i].over) visit(i);
  }
  // A callback may stop or clear and so walk inside a walk. Only the outermost one erases, or the
  // entries would shift under the index of the outer loop.
  if (--walks_ == 0) std::erase_if(running_, [](const AnimValues& anim) { return anim.over; });
}

void UIAnimCenter::Tick() {
  if (running_.empty()) return;
  const float step = CappedRealDelta();
  Walk([&](size_t i) {
    AnimValues& anim = running_[i];
    if (!anim.trans) {
      // The node is gone, so the entry is dropped without its callback.
      anim.over = true;
    } else if (anim.timer >= anim.duration) {
      // The end is handled one Tick after it was reached. With a duration of 0.1 and steps of 0.04
      // the timer goes 0.04, 0.08, 0.12; the third Tick shows the end of the curve, the fourth
      // finishes.
      Finish(i, Then::StayAtEnd);
    } else {
      anim.timer += step;
      // The rest is kept, so the rhythm does not drift: 1.02 of 1 second goes on at 0.02. With a
      // duration of at least 0.04, the longest step, the timer stays below the end.
      if (anim.timer >= anim.duration && anim.method == CurveMethod::Scale_Breath)
        anim.timer -= anim.duration;
      anim.Apply();
    }
  });
}

void UIAnimCenter::Finish(size_t index, Then then) {
  // A loop starts over whoever calls, be it Tick, StopAnim or ResetAnim; its callback is not
  // called.
  if (running_[index].isLoop) {
    running_[index].timer = 0;
    running_[index].ApplyStart();
    return;
  }
  // The callback may make the list grow.
  AnimValues anim = std::exchange(running_[index], {});
  // Marked before the callback runs: if that starts the same key and node again, Begin makes a new
  // entry and does not take this one.
  running_[index].over = true;
  if (!anim.trans) return;
  anim.ApplyEnd();
  Guarded("end of an animation", [&] { anim.callback(); });
  // The callback may have destroyed the node, so it is checked again. A reset thus passes through
  // the end values and the callback before the start values return.
  if (then == Then::StayAtEnd || !anim.trans) return;
  SetValue(*anim.trans, anim.method, anim.from);
  if (anim.widget) anim.widget->SetAlpha(anim.alphaFrom);
}

void UIAnimCenter::StopAnim(int instID) {
  UIAnimCenter& own = Current();
  own.Walk([&](size_t i) {
    if (own.running_[i].instID != instID) return;
    // Emptied first, because Finish calls the callback it finds.
    own.running_[i].callback = {};
    own.Finish(i, Then::StayAtEnd);
  });
}

void UIAnimCenter::ResetAnim(int instID) {
  UIAnimCenter& own = Current();
  own.Walk([&](size_t i) {
    if (own.running_[i].instID == instID) own.Finish(i, Then::BackToStart);
  });
}

void UIAnimCenter::Clear() {
  UIAnimCenter& own = Current();
  for (AnimValues& anim : own.running_) anim.over = true;
  // Visits nothing, as all are over; it is there to erase them, or to leave that to the outer walk
  // when a callback clears.
  own.Walk([](size_t) {});
}

}  // namespace game
