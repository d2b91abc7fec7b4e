#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/asset.h"
#include "engine/base/math.h"
#include "engine/scene/field.h"

namespace game {

class Texture;

enum class Blend { Normal, Additive, Multiply, Screen };
template <>
struct EnumNames<Blend> {
  static constexpr std::pair<std::string_view, Blend> kAll[] = {{"normal", Blend::Normal},
                                                                {"add", Blend::Additive},
                                                                {"multiply", Blend::Multiply},
                                                                {"screen", Blend::Screen}};
};

using Vec4 = std::array<float, 4>;

// Named values for a shader. Names that the shader does not know do nothing.
class PropertyBlock {
 public:
  void Set(std::string_view name, float value) { Set(name, Vec4{value, 0, 0, 0}); }
  void Set(std::string_view name, Vec4 value);
  void Set(std::string_view name, Color color) { Set(name, Vec4{color.r, color.g, color.b, color.a}); }
  void Set(std::string_view name, Ref<Texture> texture);
  void SetList(std::string_view name, std::vector<Vec4> values);
  void Clear() { entries_.clear(); }
  bool Empty() const { return entries_.empty(); }

  // Zeros or null where nothing was set.
  Vec4 Get(std::string_view name) const;
  float GetFloat(std::string_view name) const { return Get(name)[0]; }
  Color GetColor(std::string_view name) const;
  Ref<Texture> GetTexture(std::string_view name) const;

  struct Entry {
    std::string name;
    std::vector<Vec4> values;
    Ref<Texture> texture;
  };
  const Entry* Find(std::string_view name) const;

 private:
  Entry& Make(std::string_view name);
  std::vector<Entry> entries_;
};

// The render queue of whatever sets none. Panels of the interface count on from it.
inline constexpr int kUsualQueue = 3000;

// How things are painted: a shader by name, its values, how colours blend, and the place in the drawing
// order.
class Material : public Asset {
 public:
  explicit Material(std::string_view shader = "Sprite", Blend blend = Blend::Normal)
      : shader_(shader), blend_(blend) {}
  std::unique_ptr<Material> Clone() const;

  // The plain material of each way of blending, shared by all.
  static Material& Plain(Blend blend = Blend::Normal);

  const std::string& ShaderName() const { return shader_; }
  void SetShader(std::string_view name);
  Blend GetBlend() const { return blend_; }
  void SetBlend(Blend blend) { blend_ = blend; }
  int RenderQueue() const { return render_queue_; }
  void SetRenderQueue(int queue) { render_queue_ = queue; }
  Ref<Texture> MainTexture() const { return texture_; }
  void SetMainTexture(Ref<Texture> texture) { texture_ = texture; }
  // Moves and scales the main texture on the surface.
  Vec2 TextureOffset() const { return offset_; }
  void SetTextureOffset(Vec2 offset) { offset_ = offset; }
  Vec2 TextureScale() const { return scale_; }
  void SetTextureScale(Vec2 scale) { scale_ = scale; }

  PropertyBlock& Properties() { return properties_; }
  const PropertyBlock& Properties() const { return properties_; }

 private:
  std::string shader_;
  Blend blend_;
  int render_queue_ = kUsualQueue;
  Ref<Texture> texture_;
  Vec2 offset_;
  Vec2 scale_ = {1, 1};
  PropertyBlock properties_;
};

}  // namespace game
