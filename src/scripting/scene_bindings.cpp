/*
 * Opens the scene to scripts: nodes, components, vectors and Bezier curves. The bound tables map a
 * name to a small lambda, whose parameter types state what the script's arguments are converted
 * to. Script coroutines run as engine routines on a component, one step at a time. A script can
 * also put its own function in place of a component class's method, which holds until its
 * ScriptDomain is disposed of.
 */
#include "engine/scene/world.h"
#include "scripting/bezier.h"
#include "scripting/binding.h"

namespace game::scripting {
namespace {

// `step` resumes a script's coroutine and returns seconds to wait, true for a frame, or false at its end.
Routine StepScript(Shared<ScriptValue> step) {
  // The first step runs at once, before any wait. An empty value ends the loop just as false does.
  // The step is a by-value parameter, so the routine's frame keeps the script's function alive
  // between the waits.
  for (Value wait = step->Call({}); !wait.IsNone() && wait.Or(true); wait = step->Call({})) {
    // A step that returns 0.5 is resumed after half a second, one that returns true on the next
    // frame. The test for bool comes first so that true is not read as a number. Zero and negative
    // numbers also wait a frame, which keeps the loop from spinning without a pause.
    const Wait pause = !wait.Is<bool>() && ToNumber(wait) > 0 ? Seconds(ToNumber(wait)) : NextFrame();
    co_await pause;
  }
}

// Clone and AddComponent return references in C++; their address is taken so that the script gets
// the object itself and not a copy of it.
const BoundClass kBoundNode(
    IsA<Node>,
    {{"Find", [](Node& node, std::string path) { return node.Find(path); }},
     {"FindInTree", [](Node& node, std::string name) { return node.FindInTree(name); }},
     {"SetActive", [](Node& node, bool active) { node.SetActive(active); }},
     {"SetParent", [](Node& node, Ref<Node> parent) { node.SetParent(parent.Get()); }},
     {"Clone", [](Node& node, Ref<Node> parent) { return &node.Clone(parent.Get()); }},
     {"Destroy", [](Node& node) { node.Destroy(); }},
     {"Send", [](Node& node, std::string method, Args args) { node.Send(method, args); }},
     {"AddComponent",
      [](Node& node, std::string name) { return &node.AddComponent(ComponentClassNamed(name)); }},
     {"GetComponents",
      [](Node& node, std::string name) {
        // A copy of the node's list, so erasing from it leaves the node as it was. What stays are
        // the components that pass the named class's instance test; with no match the list is
        // empty.
        std::vector<Component*> found = node.Components();
        std::erase_if(found, std::not_fn(ComponentClassNamed(name).GetTraits().is_instance));
        return found;
      }}},
    {{"name", [](Node& node) { return node.Name(); }},
     {"activeSelf", [](Node& node) { return node.IsActive(); }},
     {"parent", [](Node& node) { return node.Parent(); }},
     {"children", [](Node& node) { return node.Children(); }},
     {"position", [](Node& node) { return node.Position(); }},
     {"scale", [](Node& node) { return node.Scale(); }}},
    {{"name", [](Node& node, std::string name) { node.SetName(name); }},
     {"position", [](Node& node, Vec3 position) { node.SetPosition(position); }},
     {"scale", [](Node& node, Vec3 scale) { node.SetScale(scale); }}});

// StepRoutine starts the routine on this component, with a script function that StepScript calls
// again and again.
const BoundClass kBoundComponent(
    IsA<Component>,
    {{"SetShown", [](Component& component, bool shown) { component.SetShown(shown); }},
     {"StepRoutine",
      [](Component& component, Shared<ScriptValue> step) { component.StartRoutine(StepScript(step)); }}},
    {{"node", [](Component& component) { return &component.node(); }},
     {"enabled", [](Component& component) { return component.Enabled(); }}},
    {{"enabled", [](Component& component, bool enabled) { component.SetEnabled(enabled); }}});

// Vectors have no setters and are handed over by value. To move a node, a script assigns a whole
// new vector to its position; there is no way to change x alone.
const BoundClass kBoundVec2(IsA<Vec2>, {},
                            {{"x", [](Vec2 v) { return v.x; }}, {"y", [](Vec2 v) { return v.y; }}});
const BoundClass kBoundVec3(IsA<Vec3>, {},
                            {{"x", [](Vec3 v) { return v.x; }},
                             {"y", [](Vec3 v) { return v.y; }},
                             {"z", [](Vec3 v) { return v.z; }}});

// Compiled calls stay as they are: only buttons, messages and delayed calls go by a method's name.
void ReplaceMethod(const std::string& className, const std::string& name,
                   const Shared<ScriptValue>& function) {
  // This is the class's own entry, not one object's, so the change reaches all components of the
  // class. The constness is cast away because FindMethod hands out entries for reading.
  auto* method = const_cast<Method*>(ComponentClassNamed(className).FindMethod(name));
  if (!method) throw GameError(Join(className, " has no method ", name));
  // The old call is captured here, before the next statement overwrites it. It has to come back
  // when the domain goes, because the new one holds a function of that domain.
  ScriptDomain::Current().OnDispose([method, old = method->call] { method->call = old; });
  method->call = [function](Component& self, Args args) {
    // Puts the component in front, as the script function has no self of its own: a button that
    // passes 3 reaches it as the component, then 3.
    args.emplace(args.begin(), &self);
    return function->Call(args);
  };
}

// HasField asks the native component class for a declared field, whatever the field's value is.
const BoundModule kSceneHost(
    "Host", {{"IsAlive", [](Value value) { return !value.IsNone(); }},
             {"HasField", [](Component& component,
                             std::string name) { return component.Class().FindField(name) != nullptr; }},
             {"ReplaceMethod", [](std::string className, std::string name, Shared<ScriptValue> function) {
                ReplaceMethod(className, name, function);
              }}});

// The middle point pulls the curve without lying on it: with 0, 8 and 4 on one axis, t = 0.5 gives
// 0.25 * 0 + 0.5 * 8 + 0.25 * 4 = 5.
const BoundModule kBezier("BeizerUtils",
                          {{"GetBeizerList",
                            [](Vec3 start, Vec3 control, Vec3 end, int segments) {
                              return GetBeizerList(start, control, end, segments);
                            }},
                           // Scripts call it cubic, though it has one control point.
                           {"CalculateCubicBezierPoint", [](float t, Vec3 p0, Vec3 p1, Vec3 p2) {
                              return QuadraticBezierPoint(t, p0, p1, p2);
                            }}});

}  // namespace
}  // namespace game::scripting
