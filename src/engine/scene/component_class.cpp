/*
 * Keeps the run-time description of component classes, so that code with only a name or a type at
 * hand can make an instance, read its fields or call its methods. Registering stores a class's
 * traits and methods and enters it in the lookup tables; fields and inherited methods are worked
 * out by the first question that needs them. For that, one sample instance is made, whose fields
 * report themselves through detail::NoteField to a list that is switched on meanwhile. The answers
 * are then kept, so base classes have to be registered before a derived class is first asked.
 */
#include "engine/scene/component_class.h"

#include <cxxabi.h>

#include <algorithm>

#include "engine/base/type_name.h"

namespace game {
namespace {

// Made on first use and never destroyed, so static objects in other source files can register in
// whatever order they are initialised.
std::unordered_map<std::string_view, ClassInfo*>& Names() {
  static auto* names = new std::unordered_map<std::string_view, ClassInfo*>();
  return *names;
}
std::vector<ClassInfo*>& Registered() {
  static auto* classes = new std::vector<ClassInfo*>();
  return *classes;
}
std::unordered_map<std::type_index, const ClassInfo*>& ByType() {
  static auto* classes = new std::unordered_map<std::type_index, const ClassInfo*>();
  return *classes;
}

// The registered ones among a type's bases, nearest first. Asking every class whether an instance is one of
// it would take most of the time in which a panel is read.
void AddBases(const std::type_info& type, std::vector<const ClassInfo*>& line) {
  // The walk goes on above a base that isn't registered, since a registered one may stand behind
  // it. The search in the line keeps a base that is reached by two paths from entering twice.
  const auto add = [&](const std::type_info& base) {
    const auto found = ByType().find(base);
    if (found != ByType().end() && std::ranges::find(line, found->second) == line.end())
      line.push_back(found->second);
    AddBases(base, line);
  };
  // The Itanium C++ ABI describes a class with a single public, non-virtual base by the first type
  // and other inheritance by the second. A class without bases matches neither, which ends the
  // recursion.
  if (const auto* one = dynamic_cast<const abi::__si_class_type_info*>(&type)) {
    add(*one->__base_type);
  } else if (const auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&type)) {
    for (const auto& base : std::span(several->__base_info, several->__base_count)) {
      if (base.__is_public_p()) add(*base.__base_type);
    }
  }
}

}  // namespace

// The thunk holds the traits by reference, so they must outlive the method; ComponentClass passes
// a static array. The parameter list starts out filled with void because a type_index has no
// default constructor.
Method::Method(const MethodTraits& traits)
    : parameters(traits.parameters.size(), typeid(void)),
      call([&traits](Component& component, const Args& args) {
        CheckCount(args, traits.parameters.size());
        return traits.call(component, args);
      }) {
  std::ranges::transform(traits.parameters, parameters.begin(),
                         [](auto* type) { return std::type_index(*type); });
  // The text ends like "&game::UIMail::OnTakeClick]": without the bracket, what follows the last
  // colon is "OnTakeClick".
  std::string_view signature = traits.signature;
  signature.remove_suffix(1);
  name = signature.substr(signature.rfind(':') + 1);
}

// Runs before the arguments are indexed. Surplus ones are accepted and ignored: three given for
// two needed pass, one given throws.
void Method::CheckCount(const Args& args, size_t needed) {
  if (args.size() < needed) throw GameError(Join(needed, " arguments needed, ", args.size(), " given"));
}

// Filled in two stages: Register sets the name and the class's own methods, Learnt the rest. The
// collected pointers and the map's keys point into the method lists of this class and its bases,
// so those lists must not change after learning.
struct ClassInfo::Known {
  explicit Known(std::string name) : name(std::move(name)) {}

  std::string name;
  std::vector<Method> methods;
  bool learnt = false;
  std::vector<FieldInfo> fields;
  std::vector<const Method*> all_methods;
  std::unordered_map<std::string_view, const Method*> methods_by_name;
};

ClassInfo::Known& ClassInfo::Knowledge() const {
  if (!known_) known_ = new Known(TypeName(*traits_.type));
  return *known_;
}

const std::string& ClassInfo::Name() const { return Knowledge().name; }

const ClassInfo& ClassInfo::WithTraits(const Traits& traits) {
  // ClassOf comes here on each call, so traits that can already make an instance are left alone.
  if (!traits_.make) traits_ = traits;
  return *this;
}

void ClassInfo::Register(const Traits& traits, std::string_view name, std::span<const MethodTraits> methods) {
  // The empty list picks the other overload, which enters the class in the tables and clears its
  // methods; the real ones are then built in place.
  Register(traits, name, std::initializer_list<Method>());
  Known& known = Knowledge();
  for (const MethodTraits& method : methods) known.methods.emplace_back(method);
}

void ClassInfo::Register(const Traits& traits, std::string_view name, std::initializer_list<Method> methods) {
  traits_ = traits;
  Known& known = Knowledge();
  known.name = name.empty() ? ShortTypeName(*traits.type) : std::string(name);
  known.methods = methods;
  // The key is a view of the stored name, which has to stay unchanged from here on. A second class
  // under a taken name is neither listed nor found as a base.
  if (!Names().emplace(known.name, this).second) {
    LogError("two component classes are called ", known.name);
    return;
  }
  Registered().push_back(this);
  ByType().emplace(*traits.type, this);
}

const ClassInfo* ClassInfo::Find(std::string_view name) {
  const auto found = Names().find(name);
  return found == Names().end() ? nullptr : found->second;
}

const std::vector<ClassInfo*>& ClassInfo::All() { return Registered(); }

namespace {

// Switched on while one instance of a class is made to learn its fields.
std::vector<std::pair<FieldInfo, void*>>* noted_fields = nullptr;

void SetReference(const MemberType& type, void* member, const Value& value) {
  const Ref<Object> object = value.IsNone() ? nullptr : value.As<Ref<Object>>();
  // The value only promises some object, so its class is checked before the member changes. None
  // skips the check and clears the reference.
  if (object && !type.target->GetTraits().is_instance(object.Get()))
    ThrowBadCast(typeid(*object), *type.type);
  *static_cast<Reference*>(member) = object;
}
Value GetReference(const void* member) {
  return Value(Ref<Object>(static_cast<const Reference*>(member)->Target()));
}
void CopyReference(void* to, const void* from) {
  static_cast<Reference*>(to)->CopyFrom(*static_cast<const Reference*>(from));
}

}  // namespace

void detail::NoteMember(const char* name, void* member, const MemberType& type) {
  // Outside of Learnt the list is null, and constructing a component costs no more than this test.
  // The offset stays 0 until the sample's address is known.
  if (noted_fields) noted_fields->emplace_back(FieldInfo{type, name, 0}, member);
}

void detail::NoteField(const char* name, Reference* member, const ClassInfo& target) {
  if (!noted_fields) return;
  NoteMember(name, member,
             {target.GetTraits().type, &target, false, SetReference, GetReference, CopyReference});
}

void detail::NoteField(const char* name, bool* member) { NoteMember(name, member, kMemberType<bool>); }
void detail::NoteField(const char* name, int32_t* member) { NoteMember(name, member, kMemberType<int32_t>); }
void detail::NoteField(const char* name, float* member) { NoteMember(name, member, kMemberType<float>); }
void detail::NoteField(const char* name, std::string* member) {
  NoteMember(name, member, kMemberType<std::string>);
}

// One instance, made while fields are noted, reveals them and the registered base classes.
const ClassInfo::Known& ClassInfo::Learnt() const {
  Known& known = Knowledge();
  // Marked before the work starts, so a question about the same class from within the sample's
  // constructor gets the unfinished record instead of recursing without end.
  if (std::exchange(known.learnt, true)) return known;
  std::vector<const ClassInfo*> line = {this};
  // A class that can't be made learns no fields and knows only its own methods.
  if (traits_.make) {
    std::vector<std::pair<FieldInfo, void*>> fields;
    noted_fields = &fields;
    const std::unique_ptr<Component> sample = traits_.make();
    noted_fields = nullptr;
    for (auto& [field, member] : fields) {
      // A member at address 0x1040 in a sample at 0x1000 gets offset 64, which serves for other
      // instances of the class too.
      field.offset = static_cast<int32_t>(static_cast<char*>(member) - reinterpret_cast<char*>(sample.get()));
      known.fields.push_back(std::move(field));
    }
    AddBases(*traits_.type, line);
  }
  for (const ClassInfo* info : line) {
    for (const Method& method : info->Knowledge().methods) {
      // The class itself stands first in the line and a name that is taken isn't replaced, so a
      // derived class's method wins over a base's of the same name.
      if (known.methods_by_name.emplace(method.name, &method).second) known.all_methods.push_back(&method);
    }
  }
  return known;
}

const std::vector<FieldInfo>& ClassInfo::Fields() const { return Learnt().fields; }

const FieldInfo* ClassInfo::FindField(std::string_view name) const {
  const std::vector<FieldInfo>& fields = Fields();
  const auto found = std::ranges::find(fields, name, &FieldInfo::name);
  return found == fields.end() ? nullptr : &*found;
}

const Method* ClassInfo::FindMethod(std::string_view name) const {
  const Known& known = Learnt();
  const auto found = known.methods_by_name.find(name);
  return found == known.methods_by_name.end() ? nullptr : found->second;
}

std::vector<std::string_view> ClassInfo::MethodNames() const {
  std::vector<std::string_view> names;
  for (const Method* method : Learnt().all_methods) names.push_back(method->name);
  return names;
}

}  // namespace game
