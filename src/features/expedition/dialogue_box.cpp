/*
 * Types out a line of dialogue, and takes taps on it. A tap during the typing completes the line;
 * a tap after that runs the callback stored with it.
 */
#include "features/expedition/dialogue_box.h"

#include "engine/scene/component_class.h"
#include "engine/text.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "shell/texts.h"
#include "tables/rows/guide.h"

namespace game::expedition {

static const ComponentClass<EliteCopyGuideDialogue, &EliteCopyGuideDialogue::OnClick> kDialogueClass;

void EliteCopyGuideDialogue::ShowDialogue(const DialogueTemplateVO& line, Callback<> tapped) {
  const std::string text = TextOf(line.textID);
  if (text.empty()) return;
  tapped_ = std::move(tapped);
  node().SetActive(true);
  typeWriter->node().GetComponent<UILabel>()->SetText(text);
  // Markup is left out of the count: 20 visible characters give 20 a second.
  typeWriter->charsPerSecond =
      static_cast<int>(ToUtf16(WithoutMarkup(text)).size());  // each line takes a second
  typeWriter->ResetToBeginning();
}

void EliteCopyGuideDialogue::OnClick() {
  if (typeWriter->IsActive()) return typeWriter->Finish();
  tapped_();
}

}  // namespace game::expedition
