#include "features/guide/beginners_guide.h"
#include "panels/UIFbLevelPanel.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "support/game_test.h"
#include "tables/rows/functions.h"
#include "ui/framework/ui_context.h"

namespace game::guide {
namespace {

class ToursTest : public GameTest {
 protected:
  ToursTest() : GameTest("veteran") {
    GameStateManager::Instance().StartCityScene();
    Settle();
  }

  // Taps what the hand points at, until the guide is done.
  void Follow() {
    constexpr int kMaxSteps = 4, kFramesToPoint = 60;
    for (int step = 0; IsPlaying() && step < kMaxSteps; ++step) {
      Frames(kFramesToPoint);
      Tap("BeginnersGuidePanel/clickArea");
      Settle();
    }
    EXPECT_FALSE(IsPlaying());
    EXPECT_FALSE(UIPanelManagerLocal::Instance().CheckIsMainSceneAndOnlyMainCityUI()) << "nothing has opened";
    UIPanelManagerLocal::Instance().ClearPanelWithoutMainCity();
    Settle();
  }
};

TEST_F(ToursTest, TheHandLeadsToEachFunctionFromTheMapAndFromItsCard) {
  for (const NewFunctionTemplateVO& function : NewFunctionTemplateVODataCenter::All()) {
    if (function.beginnersGuide != "1") continue;
    SCOPED_TRACE(function.functionNameLang);
    Open(UIPanelDefine::UIFbLevelPanel);
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpenPanelClicked, function.ID);
    ASSERT_TRUE(IsPlaying());
    Follow();

    constexpr int32_t kRecruiting = 3;  // the first steps lead there
    if (function.ID == kRecruiting) continue;
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpened, function.ID);
    Settle();
    Tap("OpenFunctionShinePanel/close (1)");
    ASSERT_TRUE(IsPlaying());
    Follow();
  }
}

}  // namespace
}  // namespace game::guide
