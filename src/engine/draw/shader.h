#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/gpu_name.h"
#include "engine/draw/material.h"

namespace game {

// A way of painting, under the name that materials use. One static object each, beside the code that needs
// it:
//   static const Shader kGlobe("Map/Globe", {{"_LerpTime", {0}}}, R"(
//     uniform float _LerpTime;
//     vec4 Paint() { return texture(_MainTex, uv) * colour; })");
// Paint() returns a colour multiplied by its alpha. It may read `uv`, `colour` (of the corners, multiplied),
// `world` (the place) and every property that it declares; the values listed here hold where a material sets
// none. `_Alpha`, `_IsGray`, `_TintColor` and `_Area` work with every shader.
class Shader {
 public:
  struct Default {
    std::string_view name;
    Vec4 value;
  };
  Shader(const char* name, std::initializer_list<Default> defaults, const char* paint,
         std::optional<Blend> blend = {});
  Shader(const Shader&) = delete;

  // Null if there is no such shader.
  static const Shader* Find(std::string_view name);
  // The plain one in place of an unknown one, which is logged once.
  static const Shader& Get(std::string_view name);

  const std::string& Name() const { return name_; }
  // Shaders that only make sense with one way of blending bring it along.
  Blend BlendOr(Blend otherwise) const { return blend_.value_or(otherwise); }

  // For the renderer. Makes the program if need be and selects it. The plain one is cheaper and paints the
  // same wherever nothing is clipped, drawn without colour or given by a property.
  void Use(bool plain = false) const;
  // The values that the material, and before it the block, give to the properties.
  void SetProperties(const Material& material, const PropertyBlock* block) const;
  enum class Input { ToScreen, ToWorld, Pixels, TextureArea, Clip, Clip2, Fade, Fade2 };
  void SetMatrix(Input input, const Matrix& matrix) const;
  void Set(Input input, Vec4 value) const;

 private:
  struct Property {
    std::string name;
    int place;
    int count;
    unsigned type;
    Vec4 otherwise;
  };
  struct Program {
    GpuName name{GpuName::Kind::Program};
    std::vector<Property> properties;
    std::array<int, 8> inputs = {};
  };
  void Build(Program& program, bool plain) const;

  std::string name_;
  std::vector<Default> defaults_;
  const char* paint_;
  std::optional<Blend> blend_;
  mutable Program full_, plain_;
  mutable const Program* used_ = &full_;
};

}  // namespace game
