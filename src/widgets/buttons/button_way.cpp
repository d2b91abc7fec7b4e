#include "data/go_to.h"
#include "data/help.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "framework/panels/function_gate.h"
#include "framework/panels/panel_ports.h"
#include "framework/panels/screen_part.h"
#include "widgets/buttons/button3.h"

namespace game {
namespace {

// Lets a layout say what the button beside it shows or opens. The button is grey while the function that it
// names, or that of the panel, is locked, and a tap then tells what opens it.
class ButtonWay : public ScreenPart, public PointerTarget {
 public:
  void OnEnable() override {
    if (Function() == 0) return;
    ShowLock();
    if (locked_) Listen(EmDataType::NEW_FUNCTION_OPEN, &ButtonWay::ShowLock);
  }
  void OnClick() override {
    const auto button = node().GetComponent<UIButton>();
    if (!button || !button->Enabled() || button->Waiting()) return;
    if (!help.empty()) ShowHelp(help);
    if (!opens.empty()) GoTo(opens);
  }

 private:
  int Function() const {
    return function != 0 ? int{function}
                         : FunctionOfPanel(std::string_view(opens).substr(0, opens.find(',')));
  }
  void ShowLock() {
    const bool locked = !PanelPorts::Get().IsFunctionOpened(Function());
    const auto button = node().GetComponent<UIButton3>();
    if (!button || std::exchange(locked_, locked) == locked) return;
    button->SetIsEnabled(!locked);
    locked ? button->onRefuse.Add(this, &ButtonWay::TellWhy)
           : button->onRefuse.Remove(this, &ButtonWay::TellWhy);
  }
  void TellWhy() { PanelPorts::Get().TellFunctionClosed(Function()); }

  Field<std::string> help{"help"};    // key of a text
  Field<std::string> opens{"opens"};  // as GoTo takes it
  Field<int> function{"function", 0};
  bool locked_ = false;
};
const ComponentClass<ButtonWay> kButtonWay;

}  // namespace
}  // namespace game
