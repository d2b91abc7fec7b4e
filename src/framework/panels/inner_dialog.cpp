/*
 * Finds the open dialogs inside a panel and closes them through their own buttons. Both a tap on
 * the veil and LeaveOpen end in Leave, which sends a click, so whatever the button does on closing
 * still runs.
 */
#include "framework/panels/inner_dialog.h"

#include "engine/pointer.h"
#include "engine/scene/component_class.h"
#include "engine/ui/button.h"
#include "framework/anim/arrival.h"

namespace game {

namespace {

// A tap beside the dialog leaves it.
class InnerDialogVeil : public Component, public PointerTarget {
 public:
  void OnClick() override {
    if (const auto dialog = node().GetComponentInParent<InnerDialog>()) dialog->Leave();
  }
};

const ComponentClass<InnerDialog> kInnerDialogClass;
const ComponentClass<InnerDialogVeil> kVeilClass;

}  // namespace

bool InnerDialog::LeaveOpen(const Node& panel) {
  auto open = panel.GetComponentsInChildren<InnerDialog>();
  std::erase_if(open, [](const InnerDialog* dialog) { return !dialog->IsOpen(); });
  if (!open.empty()) open.back()->Leave();
  // The list was taken before Leave, so this is true even if the dialog has no button and stays.
  return !open.empty();
}

bool InnerDialog::IsAnyOpen(const Node& panel) {
  return std::ranges::any_of(panel.GetComponentsInChildren<InnerDialog>(), &InnerDialog::IsOpen);
}

void InnerDialog::Show(bool shown) const {
  const Ref<Node> sheet = node().Find("sheet");
  const auto arrival = sheet ? sheet->GetComponent<UIArrival>() : Ref<UIArrival>();
  // Without a "sheet" that has a UIArrival, the node is switched at once.
  arrival ? arrival->Show(shown) : node().SetActive(shown);
}

void InnerDialog::Leave() const {
  const Ref<Node> foot = node().Find("sheet/buttons");
  Ref<UIButton> button = foot ? foot->GetComponentInChildren<UIButton>() : Ref<UIButton>();
  // A foot without a button also falls back to the first button anywhere.
  if (!button) button = node().GetComponentInChildren<UIButton>();
  if (button) PointerEvents::Notify(Ref<Node>(&button->node()), &PointerTarget::OnClick);
}

}  // namespace game
