/*
 * Turns the JSON description of an atlas into sprites and puppets, changing texture pixels with y
 * downwards into logical units with y upwards. The constructor reads each sprite through
 * ReadSprite(), whose exceptions cost only that sprite, then the puppets, and at last builds the
 * index by name. Find() and Get() look names up in that index; Get() falls back to one placeholder
 * shared by all atlases. A texture without a description goes through the same ReadSprite() with
 * default values.
 */
#include "engine/draw/atlas.h"

#include <nlohmann/json.hpp>
#include <set>

#include "engine/base/error.h"
#include "engine/draw/texture.h"
#include "engine/package.h"

namespace game {
namespace {

using Json = nlohmann::json;

// The default also sets how many numbers are needed: a border of three numbers throws, since its
// default has four.
std::vector<float> Numbers(const Json& about, const char* key, std::vector<float> otherwise) {
  if (!about.contains(key)) return otherwise;
  auto numbers = about[key].get<std::vector<float>>();
  if (numbers.size() != otherwise.size()) throw GameError(Join(key, " needs ", otherwise.size(), " numbers"));
  return numbers;
}

Blend BlendNamed(const std::string& name) {
  for (const auto& [known, blend] : EnumNames<Blend>::kAll) {
    if (known == name) return blend;
  }
  throw GameError(Join("unknown blend ", name));
}

// Large pictures of an atlas lie in further textures of its package.
Texture& TextureOf(const Json& about, Texture& first) {
  if (!about.contains("texture")) return first;
  return *Package::Find(about["texture"].get<std::string>(), ClassOf<Texture>()).As<Texture>();
}

AtlasSprite ReadSprite(const Json& about, const std::string& name, Texture& texture) {
  // Sizes come from the sprite's own texture, which may be another one than the atlas's.
  const Vec2 all = {static_cast<float>(texture.Width()), static_cast<float>(texture.Height())};
  const auto rect = Numbers(about, "rect", {0, 0, all.x, all.y});
  // Of a broken texture each sprite shows the placeholder's pattern in its own size.
  const bool broken = texture.IsPlaceholder();
  const bool inside =
      rect[0] >= 0 && rect[1] >= 0 && rect[0] + rect[2] <= all.x && rect[1] + rect[3] <= all.y;
  if (rect[2] <= 0 || rect[3] <= 0 || !(inside || broken)) throw GameError("rect outside of the texture");
  const float unit = about.value("unit", 2.0f);
  if (unit <= 0) throw GameError("unit must be above 0");
  const auto border = Numbers(about, "border", {0, 0, 0, 0});
  const auto pivot = Numbers(about, "pivot", {rect[2] / 2, rect[3] / 2});
  const auto tile = about.value("tile", "");

  AtlasSprite sprite;
  sprite.name = name;
  sprite.texture = &texture;
  // The lower edge of the rect becomes the origin. In a texture 256 high, a rect at y 2 with
  // height 216 starts at (256 - 2 - 216) / 256, about 0.148.
  sprite.uv = {rect[0] / all.x, (all.y - rect[1] - rect[3]) / all.y, rect[2] / all.x, rect[3] / all.y};
  if (broken) sprite.uv = {0, 0, 1, 1};
  sprite.size = Vec2{rect[2], rect[3]} / unit;
  // The description goes top, right, bottom, left, but Border goes left, bottom, right, top. With
  // unit 2, [80, 80, 88, 80] becomes 40, 44, 40, 40.
  sprite.border = {border[3] / unit, border[2] / unit, border[1] / unit, border[0] / unit};
  sprite.margin = about.value("margin", 0.0f) / unit;
  // Measured from the lower edge now: 50 pixels down in a rect 216 high is 166 up, or 83 units
  // with unit 2.
  sprite.pivot = Vec2{pivot[0], rect[3] - pivot[1]} / unit;
  sprite.tint = about.value("tint", false);
  sprite.tile_x = tile.find('x') != std::string::npos;
  sprite.tile_y = tile.find('y') != std::string::npos;
  sprite.blend = BlendNamed(about.value("blend", "normal"));
  return sprite;
}

Puppet ReadPuppet(const Json& layers, const std::string& name) {
  Puppet puppet = {name, {}};
  for (const Json& layer : layers) {
    const auto at = Numbers(layer, "at", {0, 0});
    // Always two pixels to the unit, with y turned upwards: [0, -270] puts the joint 135 above the
    // foot.
    puppet.layers.push_back({layer.at("texture"), Vec2{at[0], -at[1]} / 2});
  }
  return puppet;
}

// With nothing but the unit given, the rect is the whole texture, the pivot its middle and the
// border empty.
AtlasSprite Whole(Texture& texture, float unit) {
  return ReadSprite({{"unit", unit}}, texture.Name(), texture);
}

}  // namespace

Atlas::Atlas(std::string_view json, std::string_view name, Ref<Texture> texture) : texture_(texture) {
  SetName(std::string(name));
  try {
    Texture& picture = *texture;
    const Json about = Json::parse(json);
    for (const auto& [sprite, details] : about.at("sprites").items()) {
      try {
        sprites_.push_back(ReadSprite(details, sprite, TextureOf(details, picture)));
      } catch (const std::exception& error) {
        LogError("atlas ", name, ", ", sprite, ": ", error.what());
      }
    }
    const Json puppets = about.value("puppets", Json::object());
    // A fault in a puppet ends the reading of puppets, but keeps the sprites and the puppets
    // before it.
    for (const auto& [puppet, layers] : puppets.items()) puppets_.push_back(ReadPuppet(layers, puppet));
  } catch (const std::exception& error) {
    LogError("atlas ", name, ": ", error.what());
  }
  // The keys are views of the names inside sprites_, so this has to wait until the vector has
  // stopped growing.
  for (size_t i = 0; i < sprites_.size(); ++i) by_name_[sprites_[i].name] = i;
  // Repeating is set for a whole texture, so only a sprite that is alone in the atlas may decide
  // it.
  if (sprites_.size() == 1 && texture) {
    const AtlasSprite& only = sprites_[0];
    texture->SetRepeat(only.tile_x && only.tile_y ? Texture::Repeat::Both
                       : only.tile_x              ? Texture::Repeat::X
                       : only.tile_y              ? Texture::Repeat::Y
                                                  : Texture::Repeat::None);
  }
}

// Here an exception from ReadSprite(), such as for a unit of 0, reaches the caller.
Atlas::Atlas(Ref<Texture> texture, float unit) : texture_(texture), sprites_{Whole(*texture, unit)} {
  SetName(texture->Name());
  by_name_[sprites_[0].name] = 0;
}

const AtlasSprite* Atlas::Find(std::string_view name) const {
  const auto found = by_name_.find(name);
  return found == by_name_.end() ? nullptr : &sprites_[found->second];
}

const AtlasSprite& Atlas::Get(std::string_view name, std::string_view user) const {
  if (const AtlasSprite* sprite = Find(name)) return *sprite;
  // Shared by all atlases, hence the atlas's name in the key. Only the first user who misses a
  // picture is named in the log.
  static std::set<std::pair<std::string, std::string>> told;
  if (told.emplace(Name(), name).second)
    LogError("atlas ", Name(), " has no picture ", name, user.empty() ? "" : " for ", user);
  // Made at the first miss and kept until the program ends, so the returned reference stays valid.
  static const AtlasSprite placeholder = Whole(Texture::Placeholder(), 1);
  return placeholder;
}

}  // namespace game
