/*
 * Keeps the named values of a shader in a short list that is searched from the front, and the
 * materials that carry such a list. Setters go through Make(), which finds or adds an entry;
 * getters go through Find() and fall back on zeros or null.
 */
#include "engine/draw/material.h"

#include <algorithm>

#include "engine/draw/shader.h"
#include "engine/draw/texture.h"

namespace game {

void PropertyBlock::Set(std::string_view name, Vec4 value) {
  auto& values = Make(name).values;
  // Shrinks a list set earlier under this name to one value. A texture of the same name stays, as
  // an entry holds both.
  values.assign(1, value);
}

void PropertyBlock::Set(std::string_view name, Ref<Texture> texture) { Make(name).texture = texture; }

void PropertyBlock::SetList(std::string_view name, std::vector<Vec4> values) {
  Make(name).values = std::move(values);
}

const PropertyBlock::Entry* PropertyBlock::Find(std::string_view name) const {
  const auto found = std::find_if(entries_.begin(), entries_.end(),
                                  [name](const Entry& entry) { return entry.name == name; });
  return found == entries_.end() ? nullptr : &*found;
}

// The reference holds only until the next new name, when the vector may move its entries.
PropertyBlock::Entry& PropertyBlock::Make(std::string_view name) {
  if (const Entry* entry = Find(name)) return const_cast<Entry&>(*entry);
  return entries_.emplace_back(Entry{std::string(name), {}, {}});
}

Vec4 PropertyBlock::Get(std::string_view name) const {
  const Entry* entry = Find(name);
  return entry && !entry->values.empty() ? entry->values[0] : Vec4{};
}

Color PropertyBlock::GetColor(std::string_view name) const {
  const Vec4 value = Get(name);
  return {value[0], value[1], value[2], value[3]};
}

Ref<Texture> PropertyBlock::GetTexture(std::string_view name) const {
  const Entry* entry = Find(name);
  return entry ? entry->texture : nullptr;
}

std::unique_ptr<Material> Material::Clone() const {
  auto copy = std::make_unique<Material>(shader_, blend_);
  copy->SetName(Name());
  copy->render_queue_ = render_queue_;
  copy->texture_ = texture_;
  copy->offset_ = offset_;
  copy->scale_ = scale_;
  copy->properties_ = properties_;
  return copy;
}

Material& Material::Plain(Blend blend) {
  // Indexed by Blend, so the order must follow the enum. Never deleted, so the materials still
  // exist while static objects are destroyed at exit.
  static auto& all =
      *new std::array<Material, 4>{Material("Sprite", Blend::Normal), Material("Sprite", Blend::Additive),
                                   Material("Sprite", Blend::Multiply), Material("Sprite", Blend::Screen)};
  return all[static_cast<size_t>(blend)];
}

void Material::SetShader(std::string_view name) {
  shader_ = name;
  blend_ = Shader::Get(name).BlendOr(blend_);
}

}  // namespace game
