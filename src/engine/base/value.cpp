/*
 * Builds, compares and prints the variant behind Value. Constructors choose the alternative that
 * is stored; Text sends it to the matching overload of Writer, and ThrowWrongType quotes that text
 * when As finds another type.
 */
#include "engine/base/value.h"

#include "engine/base/number_text.h"
#include "engine/base/type_name.h"
#include "engine/base/wrong_value.h"

namespace game {
namespace {

struct Writer {
  std::string operator()(std::monostate) { return ""; }
  std::string operator()(bool value) { return value ? "True" : "False"; }
  std::string operator()(const std::string& text) { return text; }
  std::string operator()(EnumValue value) { return std::to_string(value.number); }
  std::string operator()(float number) { return NumberText(number); }
  std::string operator()(double number) { return NumberText(number); }
  std::string operator()(Vec2 v) { return Join("(", NumberText(v.x), ", ", NumberText(v.y), ")"); }
  std::string operator()(Vec3 v) {
    return Join("(", NumberText(v.x), ", ", NumberText(v.y), ", ", NumberText(v.z), ")");
  }
  std::string operator()(const Ref<Object>& object) {
    return object ? Join(TypeName(typeid(*object)), " ", object.Id()) : "none";
  }
  std::string operator()(const Shared<Record>& record) { return TypeName(typeid(*record)); }
  // Takes int32_t and int64_t: as an exact match it beats the conversions to bool, float and
  // double.
  std::string operator()(auto number) { return Join(number); }
};

}  // namespace

Value::Value() = default;
Value::Value(const Value& other) = default;
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;

Value::Value(std::nullptr_t) {}
Value::Value(bool value) : data_(value) {}
Value::Value(int32_t value) : data_(value) {}
Value::Value(int64_t value) : data_(value) {}
Value::Value(float value) : data_(value) {}
Value::Value(double value) : data_(value) {}
// Without this overload a string literal would become a bool, since that conversion beats those to
// the string classes. The text must not be null.
Value::Value(const char* text) : data_(std::string(text)) {}
Value::Value(std::string_view text) : data_(std::string(text)) {}
Value::Value(std::string text) : data_(std::move(text)) {}
Value::Value(Vec2 value) : data_(value) {}
Value::Value(Vec3 value) : data_(value) {}
Value::Value(EnumValue value) : data_(value) {}
Value::Value(Ref<Object> object) : data_(std::move(object)) {}
Value::Value(Shared<Record> record) {
  // A null record leaves the value none, so IsNone has no case for records.
  if (record) data_ = std::move(record);
}

// References compare by their present targets: two to destroyed objects are equal, yet neither
// equals a value made from nullptr.
bool Value::operator==(const Value& other) const { return data_ == other.data_; }

bool Value::IsNone() const {
  // A reference stays stored after its object is destroyed, so its target is looked up anew.
  if (const auto* object = std::get_if<Ref<Object>>(&data_)) return !*object;
  return std::holds_alternative<std::monostate>(data_);
}

std::string Value::Text() const { return std::visit(Writer(), data_); }

void Value::ThrowWrongType(const std::type_info& wanted) const {
  throw WrongValue(Join("value \"", Text(), "\" is no ", TypeName(wanted)));
}

}  // namespace game
