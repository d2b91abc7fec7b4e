#include "widgets/screen_fit.h"

#include "engine/draw/screen.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace game {
namespace {

// Shows `tall` on such a screen. For layouts only.
class TallScreen : public Component {
 public:
  void OnWake() override { OnUpdate(); }
  void OnUpdate() override { tall_->SetActive(IsTallScreen()); }

 private:
  Field<Node> tall_{"tall"};
};
const ComponentClass<TallScreen> kTallScreenClass;

}  // namespace

bool IsTallScreen() {
  constexpr float kTall = 840;
  return MainScreen().height >= kTall;
}

}  // namespace game
