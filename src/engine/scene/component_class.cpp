#include "engine/scene/component_class.h"

#include <algorithm>

#include "engine/base/type_name.h"

namespace game {
namespace {

std::unordered_map<std::string_view, ClassInfo*>& Names() {
  static auto* names = new std::unordered_map<std::string_view, ClassInfo*>();
  return *names;
}
std::vector<ClassInfo*>& Registered() {
  static auto* classes = new std::vector<ClassInfo*>();
  return *classes;
}

}  // namespace

detail::FieldCollector* detail::field_collector = nullptr;

ClassInfo::ClassInfo(const Traits& traits) : traits_(traits), name_(TypeName(*traits.type)) {}

void ClassInfo::Register(const char* name, std::initializer_list<Method> methods) {
  name_ = name;
  methods_ = methods;
  if (!Names().emplace(name_, this).second) {
    LogError("two component classes are called ", name);
    return;
  }
  Registered().push_back(this);
}

const ClassInfo* ClassInfo::Find(std::string_view name) {
  const auto found = Names().find(name);
  return found == Names().end() ? nullptr : found->second;
}

const std::vector<ClassInfo*>& ClassInfo::All() { return Registered(); }

// One instance, made with the collector switched on, reveals the fields and the registered base classes.
void ClassInfo::Learn() const {
  if (learned_) return;
  learned_ = true;
  std::vector<const ClassInfo*> line = {this};
  if (traits_.make) {
    detail::FieldCollector collector;
    detail::field_collector = &collector;
    const std::unique_ptr<Component> sample = traits_.make();
    detail::field_collector = nullptr;
    for (auto& [field, member] : collector.fields) {
      field.offset = static_cast<int32_t>(static_cast<char*>(member) - reinterpret_cast<char*>(sample.get()));
      fields_.push_back(std::move(field));
    }
    for (const ClassInfo* other : Registered()) {
      if (other != this && other->traits_.is_instance(sample.get())) line.push_back(other);
    }
  }
  for (const ClassInfo* info : line) {
    for (const Method& method : info->methods_) {
      if (methods_by_name_.emplace(method.name, &method).second) all_methods_.push_back(&method);
    }
  }
}

const std::vector<FieldInfo>& ClassInfo::Fields() const {
  Learn();
  return fields_;
}

const FieldInfo* ClassInfo::FindField(std::string_view name) const {
  const auto found =
      std::find_if(Fields().begin(), Fields().end(), [&](const FieldInfo& f) { return f.name == name; });
  return found == fields_.end() ? nullptr : &*found;
}

const Method* ClassInfo::FindMethod(std::string_view name) const {
  Learn();
  const auto found = methods_by_name_.find(name);
  return found == methods_by_name_.end() ? nullptr : found->second;
}

std::vector<std::string_view> ClassInfo::MethodNames() const {
  Learn();
  std::vector<std::string_view> names;
  for (const Method* method : all_methods_) names.push_back(method->name);
  return names;
}

}  // namespace game
