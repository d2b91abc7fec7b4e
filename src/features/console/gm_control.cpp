#include "core/strings/editing.h"
#include "engine/text.h"
#include "engine/ui/input_field.h"
#include "features/console/gm_assistant.h"
#include "features/console/gm_command.h"
#include "net/net_service.h"

namespace game::console {
namespace {

// A line for game masters' commands. "/gold 500" and then "/addGold" set the fields of the assistant beside
// it instead; the lines of a list are parted by commas.
class GMControl : public Component {
 public:
  void OnWake() override {
#ifdef RELEASE_BUILD
    node().Destroy();
#endif
  }

  void OnGmBtnClicked() { objGmPanel->SetActive(!objGmPanel->IsActiveInScene()); }

  void OnSendMsgBtnClicked() {
    const std::string_view text = inputSendMsg->Value();
    if (text.empty()) return LogError("Please Input content");
    if (text.starts_with('/')) return SetField(text.substr(1));
    if (const auto url = CommandUrl(text)) NetService::Current().PostWebForm(*url, {});
  }

 private:
  void SetField(std::string_view line) {
    const std::string_view name = line.substr(0, line.find(' ')),
                           value = TrimBlanks(line.substr(name.size()));
    GMAssistant& assistant = *node().GetComponent<GMAssistant>();
    const Value old = assistant.Get(name);
    assistant.Set(name, old.Is<bool>()      ? Value(true)
                        : old.Is<int32_t>() ? Value(ParseNumber<int32_t>(value).value_or(0))
                                            : Value(StringUtility::replaceAll(value, ",", "\n")));
  }

  Field<Node> objGmPanel{"objGmPanel"};
  Field<UIInput> inputSendMsg{"inputSendMsg"};
};

const ComponentClass<GMControl, &GMControl::OnGmBtnClicked, &GMControl::OnSendMsgBtnClicked> kGmControlClass;

}  // namespace
}  // namespace game::console
