#include <gmock/gmock.h>

#include "engine/packed_content.h"
#include "support/panel_trial.h"
#include "ui/framework/panels/panel_class.h"

namespace game {
namespace {

// The packages that the build has made.
struct BuiltContent : AssetDoor {
  KXTask<Ref<Asset>> Load(const std::string& name, const ClassInfo& type) override {
    return Package::Find(name, type);
  }
  PackedContent packages{"content"};
};

TEST(EveryPanel, OpensCanBeUsedAndCloses) {
  for (const std::string& id : PanelClasses::Ids()) {
    const PanelTrial trial = TryPanel(id, [] { return std::make_unique<BuiltContent>(); });
    EXPECT_THAT(trial.errors, testing::IsEmpty());
  }
}

}  // namespace
}  // namespace game
