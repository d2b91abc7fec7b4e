/*
 * Runs gallery widgets and whole panels frame by frame and checks what stands, moves or is drawn
 * at chosen moments. A test opens a page, acts through components, touches or static stage calls,
 * lets a set number of frames pass, and then reads node state or compares pictures. The frame
 * counts belong to the checks, since many of them look at a motion halfway. The stage, the input
 * and the managers are shared objects, so each step builds on the state that the steps before it
 * left.
 */
#include <set>

#include "app/widget_gallery.h"
#include "data/heroes/hero_queries.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "engine/animation/clip_player.h"
#include "engine/draw/image.h"
#include "engine/draw/particle_system.h"
#include "engine/input.h"
#include "engine/ui/system.h"
#include "enums/items.h"
#include "shell/tokens.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/drag/drag_items.h"
#include "widgets/effects/particle_clip.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/heroes/hero_list_cells.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/money/money_bar.h"
#include "widgets/motion/shake.h"
#include "widgets/motion/slider_effects.h"
#include "widgets/stage/display_model_manager.h"
#include "widgets/stage/model_pose.h"
#include "widgets/waiting/grid_adapter.h"
#include "widgets/waiting/particle_behaviours.h"
#include "widgets/waiting/tabs.h"
#include "widgets/waiting/timed_behaviours.h"

namespace game {
namespace {

using testing::ElementsAre;

struct WidgetGalleryMotionTest : WidgetGalleryTest {
  // Leaves a picture, and returns the figures that stand on the stage.
  std::vector<std::string> Standing(const std::string& picture) {
    Settle();
    Frames(40);
    LeavePicture("stage_" + picture);
    std::vector<std::string> assets;
    // A model counts only when it is both loaded and shown. The names keep the order of the search
    // through the tree, and the ElementsAre checks below depend on that order.
    for (const UIModel* model : Find("stage").GetComponentsInChildren<UIModel>()) {
      if (model->IsLoaded() && model->IsShown()) assets.push_back(model->AssetName());
    }
    return assets;
  }
  // The tracks go between the brackets of a JSON array, so pass bare track objects, separated by
  // commas if there are several. The caller owns the clip and has to keep it alive while players
  // hold its raw pointer. A parse error fails the test but does not end it.
  static std::unique_ptr<AnimationClip> Clip(std::string_view tracks) {
    std::vector<std::string> errors;
    auto clip = AnimationClip::Parse(Join(R"({"name": "move", "tracks": [)", tracks, "]}"), "move", errors);
    EXPECT_THAT(errors, testing::IsEmpty());
    return clip;
  }
};

TEST_F(WidgetGalleryMotionTest, AStageShowsBackgroundsPropsAndCompany) {
  using enum EmModelDisplayType;
  using Stage = DisplayModelManager;
  Show("Stages");
  // The particle system is looked up below by the name that is set here.
  DisplayInfoOf(HeroSubstitution1)->bgEffectName = "FxTwinkle";
  Stage::ShowModel(1003, true, HeroSubstitution1, {.customBgName = "postcards/card_autumn_mill.png"});
  // The held thing is listed right after its holder, so ember_fang is expected between the elf and
  // the dwarf.
  Stage::instance()->showModelCtrl->Hold(5, 3502);
  Stage::ShowSecondModel(1002, HeroSubstitution2);
  EXPECT_THAT(Standing("pair"), ElementsAre("heroes/elf", "items/ember_fang", "heroes/dwarf"));
  EXPECT_TRUE(IsShown("bgRender"));
  EXPECT_GT(Part<ParticleSystem>("FxTwinkle").Count(), 0);

  // Model 0 empties the second place; otherwise the dwarf would still be listed beside the dragon.
  Stage::ShowSecondModel(0, HeroSubstitution2);
  Stage::ShowModel(2104, true, WorldBossModelDisplayInfo);
  EXPECT_THAT(Standing("boss"), ElementsAre("bosses/dragon"));
  EXPECT_TRUE(IsShown("bossAura"));
  EXPECT_FALSE(IsShown("bgRender"));

  Stage::ShowArtifactModel(3501, 5, true, NormalArtifactInfo);
  EXPECT_THAT(Standing("artifact"), ElementsAre("items/staff"));
  EXPECT_TRUE(IsShown("goldRing"));

  Stage::ShowFortuneCup();
  EXPECT_THAT(Standing("prop"), ElementsAre("props/fortune_cup"));
  // Takes the cup away first, so that the three figures counted next are the champions alone.
  Stage::Release();
  Stage::ShowCompetitionHero(10015, 10045, 10093);
  EXPECT_THAT(Standing("champions"), testing::SizeIs(3));

  Stage::Release();
  const LoadDisplayModelInfoData company[] = {
      {.key = 1, .modelID = 1001, .isShowShadow = true, .suitEffectId = 1, .artifactLoadInfo = {3, {3503}}},
      {.key = 2, .modelID = 1002, .warHorseLoadInfo = {.modelId = 2003}},
      {.key = 3, .modelID = 1003, .isGray = true}};
  Stage::ShowModels(company, AllStarMainPanel);
  // Only the parts that the entries add to their heroes are named here; the heroes may stand
  // beside them.
  EXPECT_THAT(Standing("company"),
              testing::IsSupersetOf({"effects/burst_hit", "items/mirror", "monsters/wolf"}));
  Stage::ShowOnlyBackGround(HeroSubstitution1);
  EXPECT_THAT(Standing("empty"), testing::IsEmpty());
  EXPECT_TRUE(IsShown("bgRender"));
}

TEST_F(WidgetGalleryMotionTest, BehavioursMoveTheirWidgets) {
  Show("Behaviours");
  auto& adapter = Part<GridAdapter>("shop");
  // The comparison never holds, and the list is expected in the order given: entry 2 must be the
  // hero at index 2.
  adapter.Init(Part<UISuperGrid>("shop"), [](const CellData&, const CellData&) { return false; });
  adapter.SetInfoList(HeroQueries::GetAllHero(), Ref(&Part<HeroListItemCtrl>("shop")), {}, "");
  Tap("2/portrait");
  EXPECT_EQ(adapter.selectData().As<HeroData>(), HeroQueries::GetAllHero().at(2));

  auto& tabs = Part<UIAnimTabCtrl>("tabs");
  // Three frames after the choice the scale differs from 1 only if isPlay is set. The 15 frames
  // after that let the motion run out, so that the second round does not see the rest of the
  // first.
  for (const bool jumps : {true, false}) {
    tabs.isPlay = jumps;
    tabs.SelectTab(1);
    Frames(3);
    EXPECT_EQ(Find("right").Scale().x != 1, jumps);
    Frames(15);
  }

  Part<UIIconCtrl>("dragged").SetInfo(/*id=*/202, EItemType::NormalItem, /*count=*/3);
  // Reads the place anew at each call, while home keeps the one from before the drag.
  const auto icon = [&] { return UISystem::RectOnScreen(Part<UIWidget>("dragged"))->Centre(); };
  const Vec2 home = icon(), away = home + Vec2{700, 0};
  Input::Current().Down(0, home);
  // The finger rests, makes a small step of 40 and then goes far, with a frame after each move so
  // that the drag sees all three places.
  for (const Vec2 finger : {home, home + Vec2{40, 0}, away}) {
    Input::Current().Move(0, finger);
    Frames(1);
  }
  EXPECT_GT(icon().x, home.x + 600);
  Part<UIShakeCtrl>("shaken").StartShakeWithResetPos({0, 0, -12}, {0, 0, 12}, {});
  Part<UIDirtyHelp>("faded").alpha = 0.4f;
  Part<ModelParticleBanner>("banner").SetShowInActive(false);
  Find("poser").AddComponent<ModelPose>().Play(16);
  Part<UIScrollView>("window").node().AddComponent<SkeletonClip>();
  SliderManager::Instance().StartSliderEffect({{{&Part<UIProgressBar>("bar"), 0.6f, {}}}});
  SliderManager::Instance().Update();
  Frames(8);
  // Taken while the finger is down and the button is enabled; the last check compares against this
  // picture.
  const Image lit = Picture("behaviours");
  EXPECT_FLOAT_EQ(Part<UIWidget>("faded").Alpha(), 0.4f);
  EXPECT_FALSE(IsShown("flag"));

  Input::Current().Up(0, away);
  Part<UIButton3>("gradient").BeDisabled();
  Frames(1);
  EXPECT_EQ(icon(), home);
  Settle();
  EXPECT_FALSE(IsOpen("Global/ItemDetailTipsPanel")) << "a drag is no tap";
  // Only the rectangle of the label is compared, so the other motions on the page cannot make up
  // the difference.
  EXPECT_GT(ChangedPixels(lit, Picture("behaviours_off"), *UISystem::RectOnScreen(Part<UILabel>("gradient"))),
            200);
}

TEST_F(WidgetGalleryMotionTest, ClipsAndTheirParticlesGoOnWhileTheGameIsPaused) {
  Show("Behaviours");
  const auto clip = Clip(R"({"property": "scale.x", "keys": [[0, 1], [1, 2]]})");
  auto& burst = Part<UIParticleEffect>("burst");
  burst.Play();
  Settle();
  auto& player = Part<ClipPlayer>("synced");
  auto& sparks = Part<ParticleSystem>("burst");
  Part<UIAnimEffectSyn>("synced").particle = &sparks;
  Frames(90);
  // The first burst has to be gone, or the counts above zero below would prove nothing about the
  // clip starting the particles.
  ASSERT_EQ(sparks.Count(), 0);

  // Held until the test ends, so everything below happens during the pause.
  const auto pause = PauseGame();
  player.defaultClip = clip.get();
  player.Add(clip.get());
  for (int cycle = 0; cycle < 2; ++cycle) {
    Frames(10);
    // Ten frames cover about a third of the way from 1 to 2. The second reading comes 32 frames
    // later, so the clip must have begun anew; the two frames beyond a cycle of 30 give about
    // 1.40, which the tolerance admits.
    EXPECT_NEAR(Find("synced").Scale().x, 1.33f, 0.15f);
    EXPECT_GT(sparks.Count(), 0);
    LeavePicture("paused");
    Frames(22);
  }

  auto& once = Find("shaken").AddComponent<ClipPlayer>();
  once.Add(clip.get());
  // A count instead of a flag, so that a second call at the end would be noticed. The checks after
  // 28 and 36 frames enclose the end of the clip.
  int ends = 0;
  World::Current().Routines().Start(AnimationExtensions::Play(&once, "move", false, [&] { ++ends; }));
  Frames(28);
  EXPECT_EQ(ends, 0);
  Frames(8);
  EXPECT_EQ(ends, 1);
}

TEST_F(WidgetGalleryMotionTest, RewardsFlyAndThenDiamonds) {
  Open("City/UIFbLevelPanel");
  // The diamonds are asked for before the rewards, yet they must wait until the reward panel has
  // closed.
  UIMoneyPanel::PlayYuanBaoEffect();
  // Semicolons part the rewards, and the last number of each is its count: 48000 is expected as
  // 48K.
  CommonRewardPanel::Show(Rewards::Parse("1,1,48000;8,202,2;10,1003400,10").ToRewardData(),
                          {.mode = EnumRewardType::OneByOne});
  Settle();
  Frames(20);
  LeavePicture("flying_rewards");
  EXPECT_THAT(Texts("oneByOneRewardContent"), testing::IsSupersetOf({"48K", "2"}));
  EXPECT_FALSE(IsShown("gem 1")) << "nobody would look";
  // The limit of 200 frames keeps the test from hanging if the diamonds never come.
  for (int frames = 0; frames < 200 && !IsShown("gem 1"); ++frames) Frames(1);
  EXPECT_FALSE(IsOpen("Global/CommonRewardPanel"));
  Frames(8);
  LeavePicture("flying_diamonds");
  // Equal positions fall together in a set, so a size of four means that no two gems share a lane.
  std::set<float> lanes;
  for (const char* gem : {"gem 1", "gem 2", "gem 3", "gem 4"}) lanes.insert(Find(gem).Position().x);
  EXPECT_THAT(lanes, testing::SizeIs(4));
}

TEST_F(WidgetGalleryMotionTest, BehindAPopUpStandsWhatStaysThereWhateverElseWasMoving) {
  constexpr std::string_view kScreen = "City/UIFbLevelPanel", kCover = "City/ArenaPanel_new",
                             kPopUp = "City/FirstChargePanel";
  // Only this strip at the edge of the screen is compared.
  constexpr Rect kBeside{0, 0, 160, 720};
  const auto picture = [this](std::string_view name) {
    Settle();
    Frames(30);
    return Picture(std::string(name));
  };
  Open(kScreen);
  Open(kPopUp);
  // The pop-up straight above its screen, without a cover in between, is the measure for both
  // rounds.
  const Image usual = picture("pop_up");
  Close(kPopUp);
  for (const bool destroy : {false, true}) {  // the cover leaves slowly, or at once
    Open(kCover);
    Frames(30);
    UIPanelManagerLocal::Instance().ClosePanel(kCover, destroy);
    // Follows the closing without a frame in between, so a cover that leaves slowly is still on
    // its way when the pop-up opens.
    UIPanelManagerLocal::Instance().OpenPanel(kPopUp);
    const Image late = picture(destroy ? "pop_up_late" : "pop_up_later");
    EXPECT_LT(ChangedPixels(usual, late, kBeside), 1000) << destroy;
    Close(kPopUp);
  }
}

}  // namespace
}  // namespace game
