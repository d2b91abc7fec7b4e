/*
 * Carries out what a component asks of its surroundings: switching, ending, access by name,
 * routines and delayed calls. Most of it is handed on to the world, which holds the lists of
 * delayed calls and of components to destroy, while fields and methods are looked up in the class
 * info. Entries in the shared lists are told apart by their owner.
 */
#include "engine/scene/component.h"

#include "engine/scene/world.h"

namespace game {

World& Component::world() const { return node_->world(); }

void Component::SetEnabled(bool enabled) {
  enabled_ = enabled;
  if (enabled) {
    // On a node that isn't live only the flag is kept.
    if (node_->live_) world().Wake(*this);
  } else {
    world().Sleep(*this);
  }
}

void Component::SetShown(bool shown) { node_->SetUiHidden(!shown); }
bool Component::IsShown() const { return !node_->UiHidden(); }

void Component::Destroy() {
  // A second call must not put the component on the list twice.
  if (dying_) return;
  dying_ = true;
  // Updates stop at once; the component itself only joins the list of those to be destroyed.
  world().StopUpdates(*this);
  world().to_destroy_.push_back(this);
}

Value Component::Get(std::string_view name) const {
  const FieldInfo* field = class_->FindField(name);
  if (!field) throw GameError(Join(class_->Name(), " has no field ", name));
  // The offset counts in bytes from the start of the Component part, so the sum must be made on
  // this pointer, as Member() does too.
  return field->get(reinterpret_cast<const char*>(this) + field->offset);
}

void* Component::Member(const FieldInfo& field) { return reinterpret_cast<char*>(this) + field.offset; }

void Component::Set(std::string_view name, const Value& value) {
  const FieldInfo* field = class_->FindField(name);
  if (!field) throw GameError(Join(class_->Name(), " has no field ", name));
  field->set(*field, Member(*field), value);
  // Tells the component through OnFieldSet, though not before it has woken.
  MemberSet();
}

Value Component::Call(std::string_view name, const Args& args) {
  const Method* method = class_->FindMethod(name);
  if (!method) throw GameError(Join(class_->Name(), " has no method ", name));
  return method->call(*this, args);
}

Shared<RoutineRun> Component::StartRoutine(Routine routine, std::string_view name) {
  // Checked before anything is started, so a refused routine leaves no trace.
  if (!node_->live_) throw GameError(Join("a routine needs an active node: ", node_->Path()));
  node_->has_routines_ = true;
  return world().Routines().Start(std::move(routine), RoutineRunner::First::Now, this, name);
}

void Component::StopRoutine(std::string_view name) {
  world().Routines().StopWhere(
      [&](const RoutineRun& run) { return run.Owner() == this && run.Name() == name; });
}

void Component::StopRoutines() {
  world().Routines().StopWhere([&](const RoutineRun& run) { return run.Owner() == this; });
}

void Component::AddDelayed(Callback<> call, double delay, double repeat) {
  // Stored without a name, so IsScheduled and CancelCall with a method's name don't find it; they
  // need the method pointer. The due time is absolute: a delay of 3 at game time 12 is due at 15.
  world().delayed_.push_back(
      MakeShared<World::Delayed>(this, std::move(call), "", world().Clock().time + delay, repeat));
}

void Component::CallLater(std::string_view method, double delay, double repeat) {
  // An unknown name throws now instead of when the call is due.
  if (!class_->FindMethod(method)) throw GameError(Join(class_->Name(), " has no method ", method));
  world().delayed_.push_back(
      MakeShared<World::Delayed>(this, Callback<>(this, [this, name = std::string(method)] { Call(name); }),
                                 method, world().Clock().time + delay, repeat));
}

template <class Matches>
bool Component::AnyDelayed(Matches matches, bool cancel) const {
  bool any = false;
  for (const auto& delayed : world().delayed_) {
    if (delayed->owner != this || !matches(*delayed)) continue;
    any = true;
    // A canceled call stays in the list without an owner. Nothing is erased here, so this can't
    // upset a walk over the list, and later searches pass over the entry because its owner no
    // longer matches.
    if (cancel) delayed->owner = nullptr;
  }
  return any;
}

bool Component::HasDelayed(const Callback<>& call) const {
  return AnyDelayed([&](const auto& delayed) { return delayed.call == call; }, false);
}
void Component::CancelDelayed(const Callback<>& call) {
  AnyDelayed([&](const auto& delayed) { return delayed.call == call; }, true);
}
bool Component::IsScheduled(std::string_view method) const {
  return AnyDelayed([&](const auto& delayed) { return delayed.name == method; }, false);
}
void Component::CancelCall(std::string_view method) {
  AnyDelayed([&](const auto& delayed) { return delayed.name == method; }, true);
}
void Component::CancelCalls() {
  // Matches calls made by pointer and by name alike.
  AnyDelayed([](const auto&) { return true; }, true);
}

}  // namespace game
