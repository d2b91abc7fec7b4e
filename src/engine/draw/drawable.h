#pragma once

#include <memory>
#include <vector>

#include "engine/draw/draw_call.h"
#include "engine/draw/material.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

class Painter;

// Base of the components that cameras draw by themselves: sprites, meshes, particles. They are sorted
// together with the toolkit's draw calls, by sorting order, then render queue, then from far to near.
class Drawable : public Component {
 public:
  Drawable();
  ~Drawable() override;

  Field<int32_t> sortingOrder{"sortingOrder", 0};
  // For effects inside the interface, which are cut off and fade with their panel.
  ClipRegion clip, outer_clip;
  float opacity = 1;

  // The material that others may use as well; null: a plain one.
  Ref<Material> SharedMaterial() const { return material_; }
  void SetSharedMaterial(Ref<Material> material);
  // Its own copy, made when it is first asked for. For writing.
  Material& OwnMaterial();
  // Values for this one alone, which do not need a material of its own.
  PropertyBlock& Properties() { return properties_; }
  int RenderQueue() const;

  virtual void Draw(Painter& painter) = 0;

  static const std::vector<Drawable*>& All();

 protected:
  // What it is drawn with if nobody set a material.
  virtual Material& PlainMaterial() const { return Material::Plain(); }
  const Material& UsedMaterial() const;

 private:
  Field<Material> material_{"material"};
  std::unique_ptr<Material> own_;
  PropertyBlock properties_;
  size_t place_;  // among all
};

}  // namespace game
