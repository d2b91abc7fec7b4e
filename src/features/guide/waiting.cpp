#include "engine/pointer.h"
#include "engine/scene/component_class.h"
#include "enums/guide.h"
#include "shell/guide.h"

namespace game::guide {
namespace {

// Tells the guide of each tap on its node. It waits for a lesson with a step that ends so.
class GuideClickEventTriggerCtrl : public Component, public PointerTarget {
 public:
  void OnClick() override {
    if (Enabled() && triggerEventParam > 0)
      BeginnersGuideLogic::ProcessEvent(EmGuideEvent::ClickTriggerEvent, triggerEventParam);
  }

 private:
  Field<int> triggerEventParam{"triggerEventParam", 0};
};
const ComponentClass<GuideClickEventTriggerCtrl> kClickTriggerClass;

}  // namespace
}  // namespace game::guide
