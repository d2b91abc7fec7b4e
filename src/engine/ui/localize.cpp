/*
 * Looks up the key through UIPort and writes the result, with the port's letter spacing, into the
 * label on the same node.
 */
#include "engine/ui/localize.h"

#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/port.h"

namespace game {

static const ComponentClass<UILocalize, &UILocalize::OnLocalize> kLocalizeClass;

void UILocalize::OnLocalize() {
  const Ref<UILabel> label = node().GetComponent<UILabel>();
  if (!label) return;
  // Taken before SetText overwrites it, so later calls don't look up a translation.
  if (key.empty()) key = label->Text();
  UIPort& game = UIPort::Get();
  const bool preview = !iOSPreviewKey.empty() && game.IsReviewServer();
  label->SetText(game.Localized(preview ? iOSPreviewKey : key));
  label->SetSpacing({game.LetterSpacing(), label->Spacing().y});
}

}  // namespace game
