/*
 * Builds a GLSL program from a common vertex stage, a shader's own Paint() and one of two endings,
 * then fills its uniforms. Constructing a shader only registers it; Use() compiles it when first
 * needed, separately for each ending. Use() also remembers the chosen program, to which
 * SetProperties(), SetMatrix() and Set() then write, so it has to come before them.
 */
#include "engine/draw/shader.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <set>

#include "engine/draw/texture.h"

namespace game {
namespace {

// Colours leave here multiplied by their alpha, and Paint() has to keep them so. Snapping rounds
// up from a fraction of 0.58: 10.5 becomes 10, 10.67 becomes 11.
constexpr const char* kVertexCode = R"(#version 300 es
layout(location = 0) in vec3 a_position;
layout(location = 1) in vec2 a_uv;
layout(location = 2) in vec4 a_colour;
layout(location = 3) in vec2 a_effect;  // grey, on whole pixels
uniform mat4 u_world, u_screen, u_clip, u_clip2;
uniform vec4 u_pixels, u_texture;
out vec3 world;
out vec2 uv;
out vec4 colour;
out float grey;
out vec4 clip;
void main() {
  vec4 place = u_world * vec4(a_position, 1.0);
  world = place.xyz;
  clip = vec4((u_clip * place).xy, (u_clip2 * place).xy);
  uv = a_uv * u_texture.xy + u_texture.zw;
  colour = vec4(a_colour.rgb * a_colour.a, a_colour.a);
  grey = a_effect.x;
  gl_Position = u_screen * place;
  if (a_effect.y > 0.0) {
    // All corners of a text share one fraction of a pixel. The odd number keeps the usual halves and thirds
    // away from the point where rounding turns.
    vec2 pixel = (gl_Position.xy / gl_Position.w * 0.5 + 0.5) * u_pixels.xy;
    gl_Position.xy = (floor(pixel + 0.42) / u_pixels.xy * 2.0 - 1.0) * gl_Position.w;
  }
})";

constexpr const char* kFragmentHead = R"(#version 300 es
precision highp float;
in vec3 world;
in vec2 uv;
in vec4 colour;
in float grey;
in vec4 clip;
uniform vec4 u_fade, u_fade2;
uniform sampler2D _MainTex;
uniform float _Alpha, _IsGray;
uniform vec4 _TintColor, _Area;
out vec4 result;
)";

// Each part of `clip` runs from -1 to 1 across a clip area, so 1 - abs(clip) is 0 at the edge and
// 1 in the middle. With a fade of 10, full strength is reached a tenth of the way in. The smallest
// of the four wins, and scaling all of `c` is right because its colour is premultiplied.
constexpr const char* kFragmentTail = R"(
void main() {
  if (any(lessThan(world.xy, _Area.xy)) || any(greaterThan(world.xy, _Area.zw))) discard;
  vec4 c = Paint();
  vec3 paper = dot(c.rgb, vec3(0.3, 0.59, 0.11)) * vec3(0.9, 0.845, 0.76);  // the grey of a button that is off
  c.rgb = mix(c.rgb, paper, clamp(max(grey, _IsGray), 0.0, 1.0));
  c *= vec4(_TintColor.rgb * _TintColor.a, _TintColor.a) * _Alpha;
  vec4 inside = clamp((1.0 - abs(clip)) * vec4(u_fade.xy, u_fade2.xy), 0.0, 1.0);
  result = c * min(min(inside.x, inside.y), min(inside.z, inside.w));
})";

// Leaves out area, grey, tint, alpha and clipping.
constexpr const char* kPlainTail = "void main() { result = Paint(); }";

// Without these, a material that sets no alpha or tint would draw nothing.
constexpr Shader::Default kCommonDefaults[] = {
    {"_Alpha", {1}}, {"_TintColor", {1, 1, 1, 1}}, {"_Area", {-1e9f, -1e9f, 1e9f, 1e9f}}};

// In the order of Shader::Input, whose values index the locations that Build() stores.
constexpr const char* kInputs[] = {"u_screen", "u_world", "u_pixels", "u_texture",
                                   "u_clip",   "u_clip2", "u_fade",   "u_fade2"};

// A static inside a function, so that it exists before the first shader registers, even from
// another file's static constructors.
std::vector<Shader*>& Registry() {
  static std::vector<Shader*> shaders;
  return shaders;
}

// A failure is logged, not thrown, and building goes on.
void Compile(unsigned program, unsigned kind, const std::string& code, const std::string& name) {
  const unsigned shader = glCreateShader(kind);
  const char* text = code.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  int done = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
  if (!done) {
    char reason[1000] = "";
    glGetShaderInfoLog(shader, sizeof(reason), nullptr, reason);
    LogError("shader ", name, ": ", reason);
  }
  glAttachShader(program, shader);
  // Only marks it; it lives on as long as the program holds it.
  glDeleteShader(shader);
}

// A little sharper than the graphics card would choose for images that are drawn small.
const Shader kSprite("Sprite", {}, "vec4 Paint() { return texture(_MainTex, uv, -0.6) * colour; }");

// For a texture that holds what is to be seen at each pixel of the screen.
const Shader kOnScreen("OnScreen", {},
                       "vec4 Paint() { return texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0); }");

// One colour, for what covers much.
const Shader kFlat("Flat", {}, "vec4 Paint() { return colour; }");

// A bar, or a gauge, that shows as much of its image as the value says.
const Shader kBar("Bar", {{"_FillAmount", {1}}, {"_Health", {1}}, {"_WaterLevel", {1}}}, R"(
uniform float _FillAmount, _Health, _WaterLevel;
vec4 Paint() {
  vec2 left = vec2(min(_FillAmount, _Health), _WaterLevel) - uv;
  vec2 shown = clamp(left / max(fwidth(uv), 1e-6) + 0.5, 0.0, 1.0);
  return texture(_MainTex, uv, -0.6) * colour * shown.x * shown.y;
})");

}  // namespace

// The registry keeps this address, so the object must not move.
Shader::Shader(const char* name, std::initializer_list<Default> defaults, const char* paint,
               std::optional<Blend> blend)
    : name_(name), defaults_(defaults), paint_(paint), blend_(blend) {
  Registry().push_back(this);
}

// Null if there is none; of two with the same name, the one registered first.
const Shader* Shader::Find(std::string_view name) {
  const auto found = std::find_if(Registry().begin(), Registry().end(),
                                  [name](const Shader* shader) { return shader->name_ == name; });
  return found == Registry().end() ? nullptr : *found;
}

const Shader& Shader::Get(std::string_view name) {
  if (const Shader* shader = Find(name)) return *shader;
  // Each missing name is logged once, however often it is asked for.
  static std::set<std::string, std::less<>> told;
  if (!told.contains(name)) {
    told.emplace(name);
    LogError("there is no shader ", name);
  }
  return kSprite;
}

void Shader::Use(bool plain) const {
  Program& program = plain ? plain_ : full_;
  if (!program.name.Get()) Build(program, plain);
  glUseProgram(program.name.Get());
  used_ = &program;
}

// Can run again for the same Program once its name is gone, as after a lost context.
void Shader::Build(Program& made, bool plain) const {
  const unsigned program = made.name.Make();
  Compile(program, GL_VERTEX_SHADER, kVertexCode, name_);
  Compile(program, GL_FRAGMENT_SHADER,
          std::string(kFragmentHead) + paint_ + (plain ? kPlainTail : kFragmentTail), name_);
  glLinkProgram(program);
  // Locations exist only after linking. An input that the program does not use gets -1, which
  // glUniform calls ignore.
  for (size_t i = 0; i < made.inputs.size(); ++i) {
    made.inputs[i] = glGetUniformLocation(program, kInputs[i]);
  }

  made.properties.clear();
  int count = 0;
  glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
  for (int i = 0; i < count; ++i) {
    char name[100] = "";
    Property property = {};
    glGetActiveUniform(program, static_cast<unsigned>(i), sizeof(name), nullptr, &property.count,
                       &property.type, name);
    // GL reports an array as "_Name[0]"; materials know it as "_Name".
    property.name = std::string_view(name).substr(0, std::string_view(name).find('['));
    if (property.name[0] != '_') continue;
    property.place = glGetUniformLocation(program, name);
    for (const Default& value : kCommonDefaults) {
      if (value.name == property.name) property.otherwise = value.value;
    }
    // Comes second, so a shader's own default replaces the common one.
    for (const Default& value : defaults_) {
      if (value.name == property.name) property.otherwise = value.value;
    }
    made.properties.push_back(std::move(property));
  }
}

void Shader::SetProperties(const Material& material, const PropertyBlock* block) const {
  int unit = 1;  // 0 is the main texture
  for (const Property& property : used_->properties) {
    // The block goes before the material, and the default is used if the entry found has no
    // values.
    const PropertyBlock::Entry* entry = block ? block->Find(property.name) : nullptr;
    if (!entry) entry = material.Properties().Find(property.name);
    if (property.type == GL_SAMPLER_2D) {
      if (property.name == "_MainTex") {
        glUniform1i(property.place, 0);
        continue;
      }
      // White stands in for a missing texture, as it changes nothing when multiplied.
      Texture* texture = entry ? entry->texture.Get() : nullptr;
      glActiveTexture(GL_TEXTURE0 + static_cast<unsigned>(unit));
      (texture ? *texture : Texture::White()).Bind();
      // Back to unit 0, where the main texture is bound.
      glActiveTexture(GL_TEXTURE0);
      glUniform1i(property.place, unit++);
      continue;
    }
    const Vec4* values = &property.otherwise;
    int count = 1;
    if (entry && !entry->values.empty()) {
      values = entry->values.data();
      // For an array of 4, six values are cut to 4, while two leave the last 2 elements as they
      // were.
      count = std::min(property.count, static_cast<int>(entry->values.size()));
    }
    const Vec4& first = values[0];
    switch (property.type) {
      case GL_FLOAT: glUniform1f(property.place, first[0]); break;
      case GL_INT: glUniform1i(property.place, TruncTo<int>(first[0])); break;
      case GL_FLOAT_VEC2: glUniform2f(property.place, first[0], first[1]); break;
      case GL_FLOAT_VEC3: glUniform3f(property.place, first[0], first[1], first[2]); break;
      // Only vec4 arrays are filled beyond their first element; this reads `count` Vec4 in a row.
      case GL_FLOAT_VEC4: glUniform4fv(property.place, count, first.data()); break;
      default: break;
    }
  }
}

// For the mat4 inputs; GL_FALSE means that `m` is stored column by column.
void Shader::SetMatrix(Input input, const Matrix& matrix) const {
  glUniformMatrix4fv(used_->inputs[static_cast<size_t>(input)], 1, GL_FALSE, matrix.m.data());
}

void Shader::Set(Input input, Vec4 value) const {
  glUniform4fv(used_->inputs[static_cast<size_t>(input)], 1, value.data());
}

}  // namespace game
