/*
 * Connects script callbacks to widget events, toggles, scroll views and scheduled timers. A
 * widget's event is looked up by name among the declared fields of its class, so new events need
 * no binding of their own. Drags and toggles are bound one by one, and timers go to the shared
 * TimerSchedule under prefixed keys.
 */
#include "engine/scene/component_class.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "scripting/binding.h"
#include "shell/timer_schedule.h"

// What scripts can wait for, besides a button: an event that a widget declares, a drag, a moment.
namespace game::scripting {
namespace {

EventList& EventOf(Component& component, const std::string& name) {
  const FieldInfo* field = component.Class().FindField(name);
  // The cast below is valid only for a field whose type is exactly EventList, so an unknown name
  // and a field of another type both throw.
  if (!field || *field->type != typeid(EventList))
    throw GameError(Join(component.Class().Name(), " has no event ", name));
  // The offset is counted in bytes from the Component part of the object, hence the step through
  // std::byte.
  return *reinterpret_cast<EventList*>(reinterpret_cast<std::byte*>(&component) + field->offset);
}

const BoundClass kBoundEvents(IsA<Component>,
                              {{"AddEvent", [](Component& component, std::string name, Callback<> happened) {
                                  EventOf(component, name).Add(happened);
                                }}});

// The empty lists stand for methods and getters; what follows are setters, so assigning `value` in
// a script runs SetValue.
const BoundClass kBoundToggle(IsA<UIToggle>, {}, {},
                              {{"value", [](UIToggle& toggle, bool on) { toggle.SetValue(on); }},
                               {"mayChange", [](UIToggle& toggle, std::function<bool(bool)> answer) {
                                  // Assigning nil stores an empty function and so removes the
                                  // script's check. A script function that returns nothing counts
                                  // as answering false.
                                  toggle.mayChange = answer;
                                }}});

// Callbacks are added beside those already there, so adding the same function twice is not
// filtered here.
const BoundClass kBoundScrollView(
    IsA<UIScrollView>,
    {{"AddOnDragStarted", [](UIScrollView& view, Callback<> started) { view.onDragStarted.Add(started); }},
     {"AddOnDragFinished", [](UIScrollView& view, Callback<> ended) { view.onDragFinished.Add(ended); }},
     {"AddOnMoveToEnd",
      [](UIScrollView& view, Callback<bool> reached) { view.onDragMovingToTheEnd.Add(reached); }}});

// The scripts' timers have keys of their own.
std::string TimerKey(const std::string& key) { return Join("script ", key); }

// Both functions must build the key through TimerKey, or a removal would miss its timer: "shop" is
// stored and removed as "script shop".
const BoundModule kBoundTimers("TimerSchedule",
                               {{"AddSchedule",
                                 [](std::string key, Callback<> due, int64_t time, bool everLasting) {
                                   // Without a TimerSchedule instance the call does nothing and
                                   // the script gets no error.
                                   if (const auto timers = TimerSchedule::GetInstance())
                                     timers->AddSchedule(TimerKey(key), due, time, everLasting);
                                 }},
                                {"RemoveSchedule", [](std::string key) {
                                   if (const auto timers = TimerSchedule::GetInstance())
                                     timers->RemoveSchedule(TimerKey(key));
                                 }}});

}  // namespace
}  // namespace game::scripting
