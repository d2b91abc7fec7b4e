#include "features/replay_hud/public/script_widgets.h"

#include "engine/scene/template.h"
#include "panels/PvpPanelStart.h"
#include "shell/game_content.h"
#include "support/game_test.h"

namespace game::replay_hud {
namespace {

using testing::HasSubstr;

class ScriptWidgetsTest : public GameTest {
 protected:
  template <class T>
  T& Make(const std::string& piece) {
    Open(UIPanelDefine::PvpPanelStart);
    return *Content().Keep<Template>({piece})[0]->Instantiate(&Find("goVS")).GetComponent<T>();
  }
};

TEST_F(ScriptWidgetsTest, SkillsStandInARowAndPulse) {
  auto& skills = Make<PvpPanelSkill>("PvpSkillChain");
  const struct {
    int32_t count;
    bool second, third;
  } kCases[] = {{1, false, false}, {2, true, false}, {3, true, true}};
  for (const auto& each : kCases) {
    skills.Init(each.count);
    EXPECT_TRUE(IsShown("skill1"));
    EXPECT_EQ(IsShown("arrow2"), each.second);
    EXPECT_EQ(IsShown("skill3"), each.third);
  }
  skills.ScaleSkillIcon(0);
  Frames(6);
  EXPECT_GT(Find("skill3").Scale().x, 1.5f);
  Frames(30);
  EXPECT_FLOAT_EQ(Find("skill3").Scale().x, 1);
}

TEST_F(ScriptWidgetsTest, ASacredBeastTellsWhatItAndItsSoulsGive) {
  auto& beast = Make<PvpPanelGodBeast>("PvpGodBeast");
  const auto pet = MakeShared<Pet>();
  beast.InitInfo(pet);
  EXPECT_EQ(beast.Tip(), "No sacred beast stands by this team.\nNo souls");
  pet->petid = 1;
  pet->flagid2 = 102;
  beast.InitInfo(pet);
  EXPECT_THAT(beast.Tip(), HasSubstr("attack +12%, health +15%\n"));
  EXPECT_THAT(beast.Tip(), HasSubstr("+2%"));
  Settle();
  EXPECT_TRUE(IsShown("soul 2"));
  EXPECT_FALSE(IsShown("soul 1"));
}

}  // namespace
}  // namespace game::replay_hud
