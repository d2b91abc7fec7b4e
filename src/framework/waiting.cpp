#include <string_view>

#include "engine/pointer.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace game {
namespace {

// Hands what the pointer does here to another node, as messages. It waits for a layout that names it.
class UICustomEventTriger : public Component, public PointerTarget {
 public:
  Field<Node> msgReceiver{"msgReceiver"};

  void OnPress(bool pressed) override { Tell(pressed ? "OnPress" : "OnRelease"); }
  void OnClick() override { Tell("OnClick"); }
  void OnDragStart() override { Tell("OnDragStart"); }
  void OnDragEnd() override { Tell("OnDragEnd"); }
  void OnDrag(Vec2 delta) override;

 private:
  void Tell(std::string_view message);
};
const ComponentClass<UICustomEventTriger> kTriger;

}  // namespace

void UICustomEventTriger::Tell(std::string_view message) {
  if (msgReceiver) msgReceiver->Send(message);
}

void UICustomEventTriger::OnDrag(Vec2 delta) {
  if (msgReceiver) msgReceiver->Send("OnDrag", {delta}, Receiver::Required);
}

}  // namespace game
