#pragma once

#include "engine/ui/typewriter.h"

namespace game {

// Writes its text whenever it is enabled, and with `loop` again and again. Finish() ends that.
class TypewriterEffectLoop : public TypewriterEffect {
 public:
  Field<bool> loop{"loop", false};

  void OnEnable() override { ResetToBeginning(); }
  void OnUpdate() override;

 private:
  bool starts_again_ = false;
};

}  // namespace game
