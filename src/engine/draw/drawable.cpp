/*
 * Keeps a list of the living drawables and settles which material each is drawn with: its own
 * copy, else the shared one, else the plain one.
 */
#include "engine/draw/drawable.h"

#include "engine/scene/component_class.h"

namespace game {
namespace {

std::vector<Drawable*>& LiveDrawables() {
  static std::vector<Drawable*> drawables;
  return drawables;
}

}  // namespace

Drawable::Drawable() : place_(LiveDrawables().size()) { LiveDrawables().push_back(this); }

// The last entry moves into the freed place, so nothing is searched or shifted, but the list's
// order changes.
Drawable::~Drawable() {
  LiveDrawables().back()->place_ = place_;
  LiveDrawables()[place_] = LiveDrawables().back();
  LiveDrawables().pop_back();
}

const std::vector<Drawable*>& Drawable::All() { return LiveDrawables(); }

void Drawable::SetSharedMaterial(Ref<Material> material) {
  // Dropping the own copy lets the new material show; references from OwnMaterial end here.
  material_ = material;
  own_.reset();
}

Material& Drawable::OwnMaterial() {
  if (!own_) own_ = UsedMaterial().Clone();
  return *own_;
}

const Material& Drawable::UsedMaterial() const {
  if (own_) return *own_;
  const Material* shared = material_.Get();
  return shared ? *shared : PlainMaterial();
}

int Drawable::RenderQueue() const { return UsedMaterial().RenderQueue(); }

}  // namespace game
