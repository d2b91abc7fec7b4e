#include <gmock/gmock.h>

#include "support/panel_trial.h"
#include "support/program.h"
#include "ui/framework/panels/panel_class.h"

namespace game {
namespace {

TEST(EveryPanel, OpensCanBeUsedAndCloses) {
  for (const std::string& id : PanelClasses::Ids()) {
    const PanelTrial trial = TryPanel(id, [] { return std::make_shared<Program>(); });
    EXPECT_THAT(trial.errors, testing::IsEmpty());
  }
}

}  // namespace
}  // namespace game
