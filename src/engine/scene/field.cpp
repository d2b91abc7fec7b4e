/*
 * Turns the values of templates into vectors and colours, and colours back into text, on behalf of
 * the Stored types. Input that fits none of the accepted forms throws. It also puts a name to a
 * reference field that was found null.
 */
#include "engine/scene/field.h"

#include <charconv>
#include <cstdio>

#include "engine/scene/component_class.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"

namespace game {

// A field doesn't keep its name, so the address is compared with each field of the components in
// the scene, sleeping ones included. Without a world or a match, the error names just the type.
void detail::ThrowMissingField(const void* field, const std::type_info& type) {
  if (!World::Exists()) ThrowNone(type);
  for (const Node* root : World::Current().Roots()) {
    for (Component* component : root->GetComponentsInChildren<Component>(Inactive::Include)) {
      for (const FieldInfo& info : component->Class().Fields()) {
        if (component->Member(info) != field) continue;
        throw GameError(Join("the field ", info.name, " of ", component->Class().Name(), " is null at ",
                             component->node().Path()));
      }
    }
  }
  ThrowNone(type);
}

template <class T>
void StoredVector<T>::Set(T& member, const Value& value) {
  if (value.Is<T>()) {
    member = value.As<T>();
    return;
  }
  std::vector<float> parts;
  Stored<std::vector<float>>::Set(parts, value);
  constexpr size_t kMax = sizeof(T) / sizeof(float);
  // A Vec3 may be given by two numbers: [1, 2] is padded to (1, 2, 0). One number or four throw.
  if (parts.size() < 2 || parts.size() > kMax) throw GameError(Join(parts.size(), " numbers are no vector"));
  parts.resize(kMax);
  if constexpr (kMax == 2) {
    member = {parts[0], parts[1]};
  } else {
    member = {parts[0], parts[1], parts[2]};
  }
}
template struct StoredVector<Vec2>;
template struct StoredVector<Vec3>;

void Stored<Color>::Set(Color& member, const Value& value) {
  if (value.Is<Shared<List<Value>>>()) {
    std::vector<float> parts;
    Stored<std::vector<float>>::Set(parts, value);
    if (parts.size() != 4) throw GameError(Join(parts.size(), " numbers are no colour"));
    member = {parts[0], parts[1], parts[2], parts[3]};
    return;
  }
  const auto text = value.As<std::string_view>();
  if (const auto named = palette::Find(text)) {
    member = *named;
    return;
  }
  uint32_t hex = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), hex, 16);
  // The whole text must be read as digits: "12G456" stops at the G and is refused, as is "FFF" for
  // its length.
  if (error != std::errc() || end != text.data() + text.size() || (text.size() != 6 && text.size() != 8)) {
    throw GameError(Join("\"", text, "\" is no colour"));
  }
  // For "F8EBD180" the shift leaves F8EBD1, and the low byte 80 is 128, an alpha of about 0.5.
  member = text.size() == 6 ? Color::Hex(hex) : Color::Hex(hex >> 8, static_cast<float>(hex & 255) / 255);
}

Value Stored<Color>::Get(const Color& color) {
  char text[9];
  // Rounds to the nearest step, so 0.5 becomes 128, written "80". Clamping keeps each part at two
  // digits, which the buffer relies on.
  const auto byte = [](float part) { return TruncTo<uint32_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
  std::snprintf(text, sizeof(text), "%02X%02X%02X%02X", byte(color.r), byte(color.g), byte(color.b),
                byte(color.a));
  // Only an alpha of exactly 1 is dropped; 0.999 still gives eight digits, ending in FF.
  return color.a == 1 ? Value(std::string_view(text, 6)) : Value(text);
}

}  // namespace game
