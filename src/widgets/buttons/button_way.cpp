#include "data/go_to.h"
#include "data/help.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "framework/panels/function_gate.h"
#include "framework/panels/panel_ports.h"
#include "framework/panels/screen_part.h"
#include "widgets/buttons/button3.h"

namespace game {
namespace {

// Lets a layout say what the button beside it shows or opens. The button is grey while the panel's function
// is locked, and a tap then tells what opens it.
class ButtonWay : public ScreenPart, public PointerTarget {
 public:
  void OnEnable() override {
    if (FunctionOfPanel(Panel()) == 0) return;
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
  std::string_view Panel() const { return std::string_view(opens).substr(0, opens.find(',')); }
  void ShowLock() {
    const bool locked = !PanelPorts::Get().IsFunctionOpened(FunctionOfPanel(Panel()));
    const auto button = node().GetComponent<UIButton3>();
    if (!button || std::exchange(locked_, locked) == locked) return;
    button->SetIsEnabled(!locked);
    locked ? button->onRefuse.Add(this, &ButtonWay::TellWhy)
           : button->onRefuse.Remove(this, &ButtonWay::TellWhy);
  }
  void TellWhy() { CheckPanelFunction(Panel()); }

  Field<std::string> help{"help"};    // key of a text
  Field<std::string> opens{"opens"};  // as GoTo takes it
  bool locked_ = false;
};
const ComponentClass<ButtonWay> kButtonWay;

}  // namespace
}  // namespace game
