#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/typewriter.h"
#include "features/guide/public/elite_dialogue_box.h"

namespace game::expedition {

// Speaks the lines that belong to the board.
class EliteCopyGuideDialogue : public Component, public guide::EliteDialogueBox {
 public:
  void ShowDialogue(const DialogueTemplateVO& line, Callback<> tapped) override;
  void HideDialogue() override { node().SetActive(false); }
  void OnClick();  // writes the rest at once, and then goes on

 private:
  Field<TypewriterEffect> typeWriter{"content"};
  Callback<> tapped_;
};

}  // namespace game::expedition
