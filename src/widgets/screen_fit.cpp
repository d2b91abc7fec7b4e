#include "engine/draw/screen.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace game {
namespace {

// Shows `tall` where the screen is so much higher than a phone's that a page would end in blank paper. For
// layouts only.
class TallScreen : public Component {
 public:
  void OnWake() override { OnUpdate(); }
  void OnUpdate() override { tall_->SetActive(MainScreen().height >= kTall); }

 private:
  static constexpr float kTall = 840;
  Field<Node> tall_{"tall"};
};
const ComponentClass<TallScreen> kTallScreenClass;

}  // namespace
}  // namespace game
