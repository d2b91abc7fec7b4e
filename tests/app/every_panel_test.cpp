/*
 * Opens every registered panel as its layout was drawn and then on two screen sizes, and expects
 * no errors on the way.
 */
#include <gmock/gmock.h>

#include "features/hero/public/sample_player.h"
#include "support/panel_trial.h"
#include "support/program.h"
#include "ui/framework/panels/panel_class.h"

namespace game {
namespace {

constexpr Screen kPhone = {1600, 720}, kTablet = {1024, 768};

struct ProgramWithPlayer : Program {
  SamplePlayer player{100};
};

TEST(EveryPanel, OpensCanBeUsedAndClosesOnScreensOfAnyShape) {
  // A factory, so that each trial can build a program and player untouched by the one before.
  const auto program = [] { return std::make_shared<ProgramWithPlayer>(); };
  for (const std::string& id : PanelClasses::Ids()) {
    const PanelTrial as_drawn = TryPanel(id, program);
    EXPECT_THAT(as_drawn.errors, testing::IsEmpty());
    for (const Screen& screen : {kPhone, kTablet}) {
      SCOPED_TRACE(Join(id, " at ", screen.pixel_width, " x ", screen.pixel_height));
      const PanelTrial trial = TryPanel(id, program, screen);
      EXPECT_THAT(trial.errors, testing::IsEmpty());
      // Another shape may bring more within reach but must lose nothing.
      EXPECT_THAT(trial.reachable, testing::IsSupersetOf(as_drawn.reachable));
    }
  }
}

}  // namespace
}  // namespace game
