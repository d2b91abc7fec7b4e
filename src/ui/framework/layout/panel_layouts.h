#pragma once

#include <string>

#include "engine/scene/template.h"
#include "engine/task.h"

namespace game {

// Where the layouts of panels are kept, by asset name. None for a panel that nobody has drawn yet.
class LayoutSource {
 public:
  virtual ~LayoutSource() = default;
  virtual KXTask<Ref<Template>> Load(std::string asset) = 0;
  // Once for each layout that was loaded.
  virtual void Release(const std::string& /*asset*/) {}
};

}  // namespace game
