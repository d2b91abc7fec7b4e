#include "widgets/texts/typewriter_loop.h"

#include "engine/scene/component_class.h"

namespace game {

static const ComponentClass<TypewriterEffectLoop> kTypewriterLoopClass;

// The whole text shows for one frame.
void TypewriterEffectLoop::OnUpdate() {
  if (std::exchange(starts_again_, false)) ResetToBeginning();
  const bool was_writing = IsActive();
  TypewriterEffect::OnUpdate();
  starts_again_ = loop && was_writing && !IsActive();
}

}  // namespace game
