#pragma once

#include <string>

#include "engine/base/ref.h"

namespace game {

// Something loaded: an image, a font, a sound, a template. Whoever loaded it owns it; everybody else holds a
// Ref and shows nothing once it is gone.
class Asset : public Object {
 public:
  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }

 private:
  std::string name_;
};

}  // namespace game
