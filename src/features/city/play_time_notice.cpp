/*
 * Shows a countdown to a deadline that comes in through `WallowScreen`, and recolours its label
 * once the time is over. The component fills the screen's slot at start and from then on reacts to
 * calls: one shows the parts and starts the timer, another hides them.
 */
#include "data/role/role_screens.h"
#include "engine/scene/component_class.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "shell/screen_slot.h"
#include "widgets/texts/count_down_timer.h"

namespace game::city {
namespace {

// Tells minors how long they may still play today. The piece is `PlayTimeNotice`.
class WallowUIPanel : public Component, public WallowScreen {
 public:
  void OnStart() override { slot_ = ScreenSlot<WallowScreen>::Fill(*this); }

  void OnWallowRefreshTime(Deadline loginTime) override {
    // An earlier countdown that ran out has left the label in `kLackOnDark`, so the colour is set
    // anew for each deadline.
    TimeLabel().SetColor(palette::kGold);
    ShowParts(true);
    wallowCountDownTimer->StartCountDown(loginTime, {this, &WallowUIPanel::OnWallowTimeOver});
  }
  void OnRefreshWallowIcon() override { ShowParts(false); }

 private:
  // The parts stay in sight when the time is over; `OnRefreshWallowIcon` is what hides them.
  void OnWallowTimeOver() { TimeLabel().SetColor(palette::kLackOnDark); }
  UILabel& TimeLabel() const { return *wallowCountDownTimer->node().GetComponent<UILabel>(); }
  void ShowParts(bool shown) {
    for (const Ref<Node>& part :
         {Ref<Node>(objWallow18), Ref<Node>(labTips), Ref(&wallowCountDownTimer->node())})
      part->SetActive(shown);
  }

  Field<Node> objWallow18{"objWallow18"};
  Field<Node> labTips{"labTips"};
  Field<UICountDownTimer> wallowCountDownTimer{"wallowCountDownTimer"};
  Shared<Record> slot_;
};
const ComponentClass<WallowUIPanel> kPlayTimeClass;

}  // namespace
}  // namespace game::city
