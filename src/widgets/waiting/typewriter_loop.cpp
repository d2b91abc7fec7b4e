#include "engine/scene/component_class.h"
#include "engine/ui/typewriter.h"

namespace game {
namespace {

// Writes its text whenever it is enabled, and with `loop` again and again. Finish() ends that.
class TypewriterEffectLoop : public TypewriterEffect {
 public:
  Field<bool> loop{"loop", false};

  void OnEnable() override { ResetToBeginning(); }
  void OnUpdate() override;

 private:
  bool starts_again_ = false;
};
const ComponentClass<TypewriterEffectLoop> kTypewriterLoopClass;

}  // namespace

// The whole text shows for one frame.
void TypewriterEffectLoop::OnUpdate() {
  if (std::exchange(starts_again_, false)) ResetToBeginning();
  const bool was_writing = IsActive();
  TypewriterEffect::OnUpdate();
  starts_again_ = loop && was_writing && !IsActive();
}

}  // namespace game
