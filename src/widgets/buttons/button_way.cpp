#include "data/go_to.h"
#include "data/help.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/button.h"

namespace game {
namespace {

// Lets a layout say what the button beside it shows or opens.
class ButtonWay : public Component, public PointerTarget {
 public:
  void OnClick() override {
    const auto button = node().GetComponent<UIButton>();
    if (!button || !button->Enabled() || button->Waiting()) return;
    if (!help.empty()) ShowHelp(help);
    if (!opens.empty()) GoTo(opens);
  }

 private:
  Field<std::string> help{"help"};    // key of a text
  Field<std::string> opens{"opens"};  // as GoTo takes it
};
const ComponentClass<ButtonWay> kButtonWay;

}  // namespace
}  // namespace game
