#include "framework/panels/inner_dialog.h"

#include "engine/pointer.h"
#include "engine/scene/component_class.h"
#include "engine/ui/button.h"

namespace game {

static const ComponentClass<InnerDialog> kInnerDialogClass;

bool InnerDialog::LeaveOpen(const Node& panel) {
  const auto open = panel.GetComponentsInChildren<InnerDialog>();
  if (!open.empty()) open.back()->Leave();
  return !open.empty();
}

void InnerDialog::Leave() const {
  const Ref<Node> foot = node().Find("sheet/buttons");
  Ref<UIButton> button = foot ? foot->GetComponentInChildren<UIButton>() : Ref<UIButton>();
  if (!button) button = node().GetComponentInChildren<UIButton>();
  if (button) PointerEvents::Notify(Ref<Node>(&button->node()), &PointerTarget::OnClick);
}

}  // namespace game
