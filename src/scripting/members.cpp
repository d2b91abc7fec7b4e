/*
 * Resolves the names that scripts use on a game object: which method a name means, and how a field
 * is read or written. For fields, the getters and setters of a BoundClass are asked first; after
 * them the kind of object decides, as a component goes by its registered class, a message record
 * by its fields and a table row by its columns.
 */
#include "scripting/members.h"

#include "engine/scene/component_class.h"
#include "scripting/message_fields.h"
#include "tables/table.h"

namespace game::scripting {
namespace {

Ref<Component> ComponentOf(const Value& self) {
  // An empty value throws, while one that is no component yields an empty Ref, which callers test
  // before they try other kinds.
  if (self.IsNone()) throw GameError("the object is destroyed");
  return self.Or(Ref<Component>());
}

// Scripts have one kind of integer and one of fraction, and no enumerations.
Value AsParameter(const Value& value, std::type_index type) {
  const bool whole = value.Is<int32_t>() || value.Is<int64_t>();
  if ((!whole && !value.Is<double>()) || type == typeid(Value)) return value;
  if (type == typeid(float)) return static_cast<float>(ToNumber(value));
  if (type == typeid(double)) return ToNumber(value);
  if (type == typeid(int64_t)) return ToInteger(value);
  // A type that is none of the numbers is taken as an enumeration: 3 stays 3 for an int32_t, and
  // otherwise becomes an EnumValue of the parameter's type with number 3.
  const auto number = static_cast<int32_t>(ToInteger(value));
  return type == typeid(int32_t) ? Value(number) : Value(EnumValue{type, number});
}

Value ColumnOf(const RowArgument& row, std::string_view name) {
  const Column* column = row.table.FindColumn(name);
  // An unknown column reads as nil and raises no error.
  if (!column) return {};
  switch (column->type) {
    case ColumnType::Int: return column->Get<int32_t>(row.row);
    case ColumnType::Long: return column->Get<int64_t>(row.row);
    case ColumnType::Float: return column->Get<float>(row.row);
    case ColumnType::Double: return column->Get<double>(row.row);
    case ColumnType::Bool: return column->Get<bool>(row.row);
    case ColumnType::Text: return column->Get<std::string_view>(row.row);
    case ColumnType::Ints: return ToScript(column->Get<std::span<const int32_t>>(row.row));
    case ColumnType::Floats: return ToScript(column->Get<std::span<const float>>(row.row));
    case ColumnType::Texts: return ToScript(column->Get<std::span<const std::string_view>>(row.row));
  }
  return {};
}

// Layouts write colours as texts, scripts as four numbers.
Value FieldOf(const Component& component, std::string_view name) {
  const FieldInfo* field = component.Class().FindField(name);
  if (!field) return {};
  if (*field->type != typeid(Color)) return component.Get(name);
  // Reads the colour straight from the component's memory, at the offset registered for the field.
  return ToScript(*reinterpret_cast<const Color*>(reinterpret_cast<const char*>(&component) + field->offset));
}

}  // namespace

const Binding* FindBoundMethod(const Value& self, std::string_view name) {
  return BoundClass::Find(self, &BoundClass::methods, name);
}

bool HasRegisteredMethod(const Value& self, std::string_view name) {
  const Ref<Component> component = ComponentOf(self);
  return component && component->Class().FindMethod(name);
}

Value CallByName(const Value& self, std::string_view name, Args args) {
  Component& component = *self.As<Ref<Component>>();
  if (const Method* method = component.Class().FindMethod(name)) {
    // Runs to the shorter of the two, so surplus arguments stay as they came and missing ones are
    // left to Call.
    for (size_t i = 0; i < std::min(args.size(), method->parameters.size()); ++i)
      args[i] = AsParameter(args[i], method->parameters[i]);
  }
  return component.Call(name, args);
}

Value GetMember(const Value& self, std::string_view name) {
  if (const Binding* getter = BoundClass::Find(self, &BoundClass::getters, name)) return getter->call({self});
  if (const Ref<Component> component = ComponentOf(self)) return FieldOf(*component, name);
  if (self.Is<Shared<MessageRecord>>()) return GetField(*self.As<Shared<MessageRecord>>(), name);
  if (self.Is<Shared<RowArgument>>()) return ColumnOf(*self.As<Shared<RowArgument>>(), name);
  return {};
}

bool SetMember(const Value& self, std::string_view name, const Value& value) {
  if (const Binding* setter = BoundClass::Find(self, &BoundClass::setters, name)) {
    setter->call({self, value});
    return true;
  }
  if (const Ref<Component> component = ComponentOf(self)) {
    const bool has = component->Class().FindField(name);
    if (has) component->Set(name, value);
    // False makes NewIndex raise an error that names the field.
    return has;
  }
  // A table row ends here with false unless a setter is bound for the name, so assigning to a
  // column fails.
  return self.Is<Shared<MessageRecord>>() && SetField(*self.As<Shared<MessageRecord>>(), name, value);
}

}  // namespace game::scripting
