/*
 * Tries panels by name and checks what the trial reports: how many buttons it pressed and which
 * failures it names. Fragile ties its handlers to button names through its registration, and the
 * one that fails must be reported with the panel and the button's path, without stopping the other
 * presses.
 */
#include "support/panel_trial.h"

#include <gmock/gmock.h>

#include "ui/framework/panels/panel_class.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class Fragile : public UIPanelCtrlBase {
 public:
  void OnFineClick() { UiContext::Current().scene.OpenPanel("Test/Sound"); }
  void OnLeaveClick() { ClosePanel(); }
  // The pointer is left unset, so this call has to surface as an error that the trial can record.
  void OnBrokenClick() { nothing->GetData("x"); }
  Ptr<EventDispatcher> nothing;
};
const PanelClass<Fragile> kFragile("Test/Fragile", {{"OnBrokenClick", &Fragile::OnBrokenClick},
                                                    {"OnLeaveClick", &Fragile::OnLeaveClick},
                                                    {"OnFineClick", &Fragile::OnFineClick}});
class Sound : public UIPanelCtrlBase {};
const PanelClass<Sound> kSound("Test/Sound");

TEST(PanelTrial, PressesEverythingAndNamesWhatIsBroken) {
  const PanelTrial fragile = TryPanel("Test/Fragile");
  EXPECT_EQ(fragile.pressed, 4);
  EXPECT_THAT(fragile.errors,
              ElementsAre(HasSubstr("Test/Fragile, pressing stage/card/content/OnBrokenClick: ")));
  EXPECT_THAT(TryPanel("Test/Sound").errors, IsEmpty());
  EXPECT_THAT(TryPanel("City/ImpressPanel").errors, ElementsAre("City/ImpressPanel does not open"));
}

}  // namespace
}  // namespace game
