/*
 * Answers the prelude's questions about component classes and the kinds of native values.
 * Questions about a class given by name are settled by making a temporary component and testing
 * it, since the tests need an object. The other functions examine the object that the script
 * passes.
 */
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/layout.h"
#include "engine/ui/widget.h"
#include "framework/property_data.h"
#include "scripting/binding.h"

// What prelude/fields.lua needs to know of components and their classes.
namespace game::scripting {
namespace {

// The caller owns the sample, which is gone when the question is answered. The result is null for
// an unknown name and for a class that has no `make`.
std::unique_ptr<Component> SampleOf(const std::string& className) {
  const ClassInfo* type = ClassInfo::Find(className);
  return type && type->GetTraits().make ? type->GetTraits().make() : nullptr;
}

// The registered classes that a component of this class is an instance of, its own among them.
std::vector<std::string> ClassesOf(const std::string& className) {
  std::vector<std::string> names;
  const auto sample = SampleOf(className);
  // If B derives from A and both are registered, asking for B gives both names, in the order of
  // ClassInfo::All. Without a sample the list stays empty.
  for (const ClassInfo* type : ClassInfo::All()) {
    if (sample && type->GetTraits().is_instance(sample.get())) names.push_back(type->Name());
  }
  return names;
}

bool IsWidgetClass(const std::string& className) {
  const auto sample = SampleOf(className);
  // A null sample fails both casts, so an unknown class is simply no widget class.
  return dynamic_cast<UIWidget*>(sample.get()) || dynamic_cast<UILayout*>(sample.get());
}

// IsNode and IsObject take a plain Value so that they can be asked about anything; ClassName and
// Components need an object of the right kind.
const BoundModule kClassHost("Host",
                             {{"ClassesOf", [](std::string name) { return ClassesOf(name); }},
                              {"IsWidgetClass", [](std::string name) { return IsWidgetClass(name); }},
                              {"ClassName", [](Component& component) { return component.Class().Name(); }},
                              {"IsNode", [](Value value) { return value.Is<Ref<Node>>(); }},
                              {"IsObject", [](Value value) { return value.Is<Ref<Object>>(); }},
                              {"Components", [](Node& node) { return node.Components(); }}});

// `param` is passed as a Value in both directions, so the binding converts nothing.
const BoundClass kBoundFieldInfos(IsA<UIFieldInfos>, {},
                                  {{"param", [](UIFieldInfos& infos) { return infos.param; }}},
                                  {{"param", [](UIFieldInfos& infos, Value param) { infos.param = param; }}});

}  // namespace
}  // namespace game::scripting
