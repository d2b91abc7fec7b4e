/*
 * Checks the small widgets around a fight one by one, without a running fight. Make opens the
 * start panel, hangs a single template under its goVS node and hands out the component to call.
 * The tests feed it values and read the scene by widget name, letting frames pass where something
 * moves. The test of the two sides uses the panel itself with the shared PvpDataCenter state.
 */
#include "features/replay_hud/waiting.h"

#include "data/pvp/pvp_data_center.h"
#include "engine/scene/template.h"
#include "panels/PvpPanelStart.h"
#include "shell/game_content.h"
#include "support/game_test.h"
#include "tables/rows/skills.h"

namespace game::replay_hud {
namespace {

using testing::HasSubstr;

class ScriptWidgetsTest : public GameTest {
 protected:
  // The panel has to be open before goVS can be found. The reference points into the scene, so it
  // must not be used after the panel is closed.
  template <class T>
  T& Make(const std::string& piece) {
    Open(panels::PvpPanelStart);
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
  // The icon is still swollen after 6 frames and must be back at its own size after 36.
  skills.ScaleSkillIcon(0);
  Frames(6);
  EXPECT_GT(Find("skill3").Scale().x, 1.5f);
  Frames(30);
  EXPECT_FLOAT_EQ(Find("skill3").Scale().x, 1);
}

TEST_F(ScriptWidgetsTest, TheSidesBeforeAFightHideWhatTheModeHides) {
  Open(panels::PvpPanelStart);
  EXPECT_THAT(Texts("rightInfo"), testing::Contains("20,770"));
  Close(panels::PvpPanelStart);
  // Set while the panel is closed, so that it opens with the flags already in place.
  PvpDataCenter::State().rightInfo.hidesPower = PvpDataCenter::State().rightInfo.hidesLevel = true;
  Open(panels::PvpPanelStart, {});
  EXPECT_THAT(Texts("rightInfo"), testing::ElementsAre("Tobin", "???????"));
}

TEST_F(ScriptWidgetsTest, AngerRisesInTwoLayers) {
  auto& anger = Make<SliderEffectCtrl>("PvpAnger");
  const auto layers = [&] {
    const auto of = [&](std::string_view name) { return Find(name).GetComponent<UIProgressBar>()->Value(); };
    return std::pair(of("uiForegroundBg"), of("uiForeground"));
  };
  // The first layer holds the anger up to 60, the second what goes beyond: 75 fills the first and
  // leaves 15 / 60 = 0.25 for the second. 200 and -5 are clamped.
  const struct {
    int32_t anger;
    float first, second;
  } kCases[] = {{30, 0.5f, 0}, {75, 1, 0.25f}, {200, 1, 1}, {-5, 0, 0}};
  for (const auto& each : kCases) {
    anger.SetValue(each.anger, SliderEffectCtrl::VALUE_MAX, /*now=*/true);
    EXPECT_EQ(layers(), std::pair(each.first, each.second)) << each.anger;
  }
  // The last case left both layers at 0, so a third after 15 frames shows the bar on its way to
  // 60.
  anger.SetValue(60, SliderEffectCtrl::VALUE_MAX, /*now=*/false);
  Frames(15);
  EXPECT_NEAR(layers().first, 1 / 3.0, 0.05);
  Frames(60);
  EXPECT_EQ(layers(), std::pair(1.0f, 0.0f));
}

TEST_F(ScriptWidgetsTest, AListFoldsAndUnfolds) {
  Make<PvpHeroListEffect>("PvpFoldingList");
  Frames(1);
  EXPECT_FALSE(IsShown("panelList"));
  Tap("sprListFoldBtn");
  Frames(34);
  EXPECT_EQ(Find("panelList").GetComponent<UIWidget>()->Height(), 320);
  Tap("sprListFoldBtn");
  Frames(34);
  EXPECT_FALSE(IsShown("panelList"));
}

TEST_F(ScriptWidgetsTest, ARowOfBuffsHasOnePlaceForEach) {
  auto& row = Make<PvpPanelBuff>("PvpBuffRow");
  std::vector<int32_t> with_icon;
  for (const SkillBuffTemplateVO& buff : SkillBuffTemplateVODataCenter::All()) {
    if (buff.iconId > 0) with_icon.push_back(buff.buffId);
  }
  // The ids go in as int32_t and int64_t, so the row has to read both kinds.
  row.UpdateBuff(MakeShared<List<Value>>(Args{with_icon.at(0), int64_t{with_icon.at(1)}}));
  Settle();
  EXPECT_TRUE(IsShown("buff 2"));
  EXPECT_FALSE(IsShown("buff 3"));
  row.UpdateBuff(nullptr);
  EXPECT_FALSE(IsShown("buff 1"));
}

TEST_F(ScriptWidgetsTest, ASacredBeastTellsWhatItAndItsSoulsGive) {
  auto& beast = Make<PvpPanelGodBeast>("PvpGodBeast");
  const auto pet = MakeShared<Pet>();
  beast.InitInfo(pet);
  EXPECT_EQ(beast.Tip(), "No great beast stands by this team.\nNo souls");
  pet->petid = 1;
  // Only the second flag is set: soul 2 keeps its own place and does not move up into that of soul
  // 1.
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
