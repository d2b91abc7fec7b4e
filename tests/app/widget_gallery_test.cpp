/*
 * Plays effects, lists, models and counters in an offscreen window and judges them by their state
 * and by comparing pictures. Most tests show a layout, fill its parts, call Settle so that loads
 * end, and then run a set number of frames, so a picture catches a known moment. Changing those
 * numbers moves the moment that the expectations rely on. The small cell classes in the middle
 * only write a caption, from which a test can tell which record a list has put where.
 */
#include "app/widget_gallery.h"

#include "data/heroes/hero_queries.h"
#include "engine/draw/image.h"
#include "engine/draw/mesh.h"
#include "engine/draw/particle_system.h"
#include "engine/input.h"
#include "engine/ui/system.h"
#include "engine/ui/typewriter.h"
#include "enums/items.h"
#include "framework/panels/still.h"
#include "shell/pop_tips.h"
#include "shell/texts.h"
#include "tables/rows/images.h"
#include "widgets/effects/auto_fade.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/effects/skeleton_animation.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/lists/circle_scroll_loop.h"
#include "widgets/lists/collapsible_list.h"
#include "widgets/lists/dynamic_list.h"
#include "widgets/lists/rolling_list.h"
#include "widgets/lists/scroll_loop.h"
#include "widgets/lists/scroll_picker.h"
#include "widgets/money/money_bar.h"
#include "widgets/pictures/icon_effect.h"
#include "widgets/scene/blur_filter.h"
#include "widgets/stage/display_model_manager.h"
#include "widgets/stage/enhance_show.h"
#include "widgets/stage/hero_theatre.h"
#include "widgets/waiting/ar_viewer.h"
#include "widgets/waiting/baked_animation.h"
#include "widgets/waiting/clock_labels.h"
#include "widgets/waiting/mesh_behaviours.h"
#include "widgets/waiting/meters.h"
#include "widgets/waiting/polygon.h"
#include "widgets/waiting/small_motions.h"

namespace game {
namespace {

constexpr int32_t kGrandTicket = 202;  // an item

// They stay above it, and would be gone before their picture.
TEST_F(WidgetGalleryTest, WhatLiesBlurredBehindADialogIsWithoutMessages) {
  Show("Effects");
  const Image before = StillWithout({})->Read();
  const Image screen = Picture("before_message");
  UIPopTipsManager::PopText("It has arrived.");
  Frames(30);
  const Rect strip = {440, 350, 400, 20};
  // More than 1000 of the strip's 8000 pixels must change. This proves that the message is on the
  // screen, without which the next check would pass for nothing.
  EXPECT_GT(ChangedPixels(screen, Picture("message"), strip), 1000);
  // The still is a quarter of the screen's size each way. The strip at 440, 350 of 400 by 20 lies
  // there at 110, 87.5 and measures 100 by 5; the whole numbers used here stay inside it.
  EXPECT_EQ(ChangedPixels(before, StillWithout({})->Read(), {110, 88, 100, 4}), 0);
}

TEST_F(WidgetGalleryTest, EffectsPlayAndStayInsideTheirScrollView) {
  Show("Effects");
  auto ticket = MakeShared<RewardData>();
  ticket->rewardKind = static_cast<int32_t>(EItemType::NormalItem);
  ticket->rewardId = kGrandTicket;
  ticket->rewardCount = 3;
  Part<UIHorizontalCollapsibleListCtrl>("side").Set(5, {}, 1);
  Part<HeroStarQualityCtrl>("ownStars").SetStar(12 * kOneStar);
  Part<AwardCtrl>("precious").SetRewardData(ticket, {.showimportant = true});
  // Loading is kept apart from playing: Settle ends the load, so Play starts at a known frame. The
  // picture follows 14 + 7 = 21 frames later, when more than three particles must be alive.
  Part<UIParticleEffect>("rising").Load();
  Settle();
  Frames(30);
  Part<UIParticleEffect>("rising").Play();
  Frames(14);
  Part<AwardCtrl>("named").SetRewardData(ticket, {.isshowitemname = true, .showimportant = true});
  Frames(7);
  const Image playing = Picture("effects");
  EXPECT_GT(Part<ParticleSystem>("rising").Count(), 3);
  EXPECT_TRUE(Part<SkeletonAnimationCtrl>("monster").skeletonAnimation());

  Part<UIParticleEffect>("clipped").Stop();
  // One frame in which no time passes, so the other effects stand still and the two pictures
  // differ only by the effect that was stopped.
  Frames(1, 0);
  const Image stopped = Picture("effects_stopped");
  const Rect view = *UISystem::RectOnScreen(Part<UIWidget>("scrollClip"));
  EXPECT_GT(ChangedPixels(playing, stopped, view), 1000);
  // A band 100 high that begins one pixel above the view. The stopped effect changes many pixels
  // inside the view but none here, so the view had clipped it.
  EXPECT_EQ(ChangedPixels(playing, stopped, {view.x, view.Top() + 1, view.width, 100}), 0);
}

// Each gallery cell needs a label somewhere below its node. Inactive labels count too, as a list
// may fill a cell before it switches it on.
void WriteCaption(const Component& cell, const std::string& text) {
  cell.node().GetComponentInChildren<UILabel>(Inactive::Include)->SetText(text);
}
struct GalleryLoopCell : UIScrollLoopItemCtrlBase {
  // The type asked for must be the one given to loop.Set, which is std::string. The cells below
  // ignore their data and write only an index, so their lists can do with empty or zeroed records.
  void SetDataInfo(const CellData& data) override { WriteCaption(*this, *data.As<std::string>()); }
};
struct GalleryPickerCell : UIScrollPickerItemCtrlBase {
  void SetInfo(const UIScrollPickerItemInfo& info) override {
    WriteCaption(*this, Join("Level ", info.mIndex));
  }
};
struct GalleryFloor : UICircleScrollLoopItemBase {
  void SetInfo(const UICircleGridItemInfo& info) override {
    WriteCaption(*this, Join("Floor ", info.mDataIndex));
  }
};
struct GalleryTickerRow : UICirculationRollingListItemBase {
  void SetData(int index, const CellData&) override { WriteCaption(*this, Join("Gift number ", index)); }
};
struct GalleryTile : UIDynamicListItemCtrlBase {
  void SetData(int index, const CellData&) override { WriteCaption(*this, Join("Bond ", index)); }
};
// Static objects, so the cell classes are registered at start-up, before a test parses a layout.
const ComponentClass<GalleryLoopCell> kGalleryLoopCell;
const ComponentClass<GalleryPickerCell> kGalleryPickerCell;
const ComponentClass<GalleryFloor> kGalleryFloor;
const ComponentClass<GalleryTickerRow> kGalleryTickerRow;
const ComponentClass<GalleryTile> kGalleryTile;

TEST_F(WidgetGalleryTest, CarouselsAnswerTaps) {
  Show("Carousels");
  auto& loop = Part<UIScrollLoopCtrl>("loop");
  auto& picker = Part<UIScrollPickerCtrl>("picker");
  auto& tower = Part<UICircleScrollLoopCtrl>("tower");
  loop.Set<std::string>({"Quay", "Grove", "Mill", "Keep", "Marsh"}, Ref(&Part<GalleryLoopCell>("loop")));
  picker.Set(std::vector<int>(9), Ref(&Part<GalleryPickerCell>("picker")), 3);
  tower.SetInfoList(std::vector<int>(9), Ref(&Part<GalleryFloor>("tower")));
  Part<UICirculationRollingList>("ticker").SetList(9, {});
  Part<UIDynamicListCtrl>("bonds").SetList(5, {});
  Part<SubPolygon>("chart").StartDrawPolygon(
      std::vector<Vec2>{{70, 138}, {128, 88}, {100, 24}, {26, 6}, {24, 84}}, 140, 140);
  Part<EnhanceShow>("ring").Roate(true, 0);
  // With item 3 scrolled to, the tower shows floors 1 to 4: four cells serve nine records, and the
  // check below takes their captions in whatever order the nodes stand.
  tower.ScrollTo(*tower.GetItem(3));
  Tap("loop/3");
  Tap("picker/4");
  // Gives the movements started by both taps time to end before the centre and the selection are
  // read.
  Frames(45);
  LeavePicture("carousels");
  EXPECT_EQ(loop.curCenterItem()->OffsetIndex, 3);
  EXPECT_EQ(picker.curSelectIndex(), 4);
  EXPECT_THAT(Texts("tower"), testing::UnorderedElementsAre("Floor 1", "Floor 2", "Floor 3", "Floor 4"));
}

TEST_F(WidgetGalleryTest, TheViewerPlacesAHeroWithoutACamera) {
  Show("Viewer");
  auto& viewer = Part<ArGameManager>("arViewer");
  const auto hero = HeroQueries::GetAllHero().at(0);
  // No hero has been opened yet, so a replay must not put the viewer into its birth state.
  viewer.RePlayModelAnimation();
  EXPECT_FALSE(viewer.isModelInBorn());
  viewer.OpenGame(hero->heroTmpl->model, true, hero->heroServerData->heroId);
  Settle();
  EXPECT_THAT(Texts("arViewer"), testing::ElementsAre(TextOf("Ar_NoCamera")));
  LeavePicture("viewer_empty");
  int taps = 0;
  viewer.arClickEvent.Add([&](Vec2) { ++taps; });
  // The hero stands nowhere until this tap. It places him, starts his birth and calls arClickEvent
  // once; 90 frames later the birth must be over, and only then is the sharp picture taken.
  Tap("arViewer");
  EXPECT_TRUE(viewer.isModelInBorn());
  EXPECT_TRUE(viewer.modelController->isPlayAni(UIModel::kBirth));
  EXPECT_EQ(taps, 1);
  EXPECT_LT(viewer.modelController->node().Position().Length(), 400);
  Frames(90);
  EXPECT_FALSE(viewer.isModelInBorn());
  const Image sharp = Picture("viewer");

  const Rect all = {0, 0, 1280, 720};
  auto& blur = Camera::ByLayer(viewer.node().Layer())->node().AddComponent<BlurOptimizedMore>();
  EXPECT_GT(ChangedPixels(sharp, Picture("viewer_blurred"), all), 10000);
  blur.Destroy();
  AutoFade::DoTrick({}, {}, 0, 10, {1, 1, 1});
  Frames(1);
  // ChangedPixels looks at red alone and lets a difference of 2 pass, so white means a red of at
  // least 253 in every pixel. The blur is destroyed before the fade so that only the fade is
  // judged.
  EXPECT_EQ(ChangedPixels(Image(1280, 720, {255, 255, 255}), Picture("viewer_faded"), all), 0);
  viewer.close();
  EXPECT_FALSE(viewer.isInArGame() || viewer.modelController->modelObj->IsLoaded());
}

TEST_F(WidgetGalleryTest, AMeshPlaysBakedFramesAndTakesTexturesByNumber) {
  Show("Viewer");
  Image frames(60, 1, {255, 0, 0});
  // One column for each of the sixty frames: 0 to 29 are blue, with no red in them, and 30 to 59
  // stay red. The image is one row high, so the first 30 pixels are the first 30 columns.
  std::fill_n(frames.pixels.begin(), 30, Rgba{0, 0, 255});
  Texture strip(frames);
  Mesh square;
  square.Set({{{-50, -50}, {0, 0}, Color()},
              {{-50, 50}, {0, 1}, Color()},
              {{50, 50}, {1, 1}, Color()},
              {{50, -50}, {1, 0}, Color()}},
             {0, 1, 2, 2, 3, 0});
  auto& figure = World::Current().NewNode("figure", &Find("arViewer")).AddComponent<MeshRenderer>();
  figure.mesh = &square;
  figure.texture = &strip;
  figure.sortingOrder = 100;
  figure.OwnMaterial().SetShader("BakedFrames");
  figure.Properties().Set("_Frames", 60.0f);
  auto& animation = figure.node().AddComponent<BaseAnimation>();
  animation.ReadClips("turn|0|2|False");
  animation.changeAnimation("turn");
  // With one column passing per frame, 25 frames end in the blue half and 50 in the red. After 75
  // a clip that started over would be blue again, at column 15; this one does not loop and stays
  // red.
  for (const int red : {0, 255, 255}) {
    Frames(25);
    EXPECT_EQ(Picture("baked").At(640, 360).r, red);
  }

  auto& skin = figure.node().AddComponent<MeshRendererCtrl>();
  EXPECT_TRUE(skin.SetTexture(TextureDataDataCenter::All().front().textureID));
  Settle();
  // The true above only says that the number is known. The new texture is looked for after Settle,
  // and an unknown number must clear it instead of leaving the old one.
  EXPECT_TRUE(figure.texture && figure.texture.Get() != &strip);
  EXPECT_FALSE(skin.SetTexture(987654321));
  EXPECT_FALSE(figure.texture);
  TakeErrors();
  // The renderer points to the local mesh, so the node has to go before this function returns.
  figure.node().DestroyNow();
}

TEST_F(WidgetGalleryTest, SmallPartsShowTheirValuesAndArabicIsTypedFromTheRight) {
  Show("SmallParts");
  const auto hero = HeroQueries::GetAllHero().at(0);
  Part<UISimpleSlider>("slider").SetValue(0.6f);
  Part<UISetWidgetsColorCtrl>("tinted").SetBtnGray(true);
  // 9030000 ms are 2 h 30 min 30 s. The spare half minute keeps the text at "2h 30m" while the
  // frames below run.
  Part<UITextAndCountDownCtrl>("clock").StartCountDown(Deadline::In(9030000));
  Part<HeroStepsQualityCtrl>("steps").SetStar(hero->heroServerData->heroId, 2);
  // 30 hours are a day and a quarter, and the label rounds up to "2 days".
  Part<UIWorldBossCountDownCtrl>("days").StartCountDown(Deadline::In(30 * 3600'000));
  Part<ShowCountDownCtrl>("seconds").StartCountDown(9, {});
  Part<UIStar>("rating").SetStarLv(2);
  Texture blue(Image(1, 1, {60, 110, 180}));
  Part<UITextureAnimation>("flipBook").frames = {&blue};
  Part<UITextureAnimation>("flipBook").Play();
  int grade = 0;
  for (UIIconCtrl* icon : Find("artifacts").GetComponentsInChildren<UIIconCtrl>()) {
    icon->SetInfo(kGrandTicket, static_cast<int32_t>(EItemType::NormalItem), 1);
    // The grade grows before each call: 2 for the first icon, 4 for the second, and so on.
    MUtils::SetArtifactEffect(grade += 2, *icon, 1);
  }
  Part<HeroTheatre>("theatre").Show(*hero);
  Settle();
  Frames(45);
  DisplayModelManager::instance()->PlayLevelUpEffect();
  Settle();
  Frames(15);
  const Image whole = Picture("small_parts");
  EXPECT_THAT(Texts("clock"), testing::ElementsAre("Opens in 2h 30m"));
  EXPECT_THAT(Texts("days"), testing::ElementsAre("2 days"));
  EXPECT_EQ(Find("steps").GetComponentsInChildren<UISprite>().size(), 2u);
  EXPECT_GT(Part<ParticleSystem>("heroLevelUpEffect").Count(), 0);

  // The typewriter is added only after the picture of the whole text, so the next one catches the
  // same line partly typed.
  Find("arabic").AddComponent<TypewriterEffect>().charsPerSecond = 30;
  Frames(13);
  const Image half = Picture("typed");
  EXPECT_GT(ChangedPixels(whole, half, *UISystem::RectOnScreen(Part<UIWidget>("artifacts"))), 100)
      << "they sparkle";
  const Rect line = *UISystem::RectOnScreen(Part<UIWidget>("arabic"));
  // Typing starts at the right. The left third is still missing and differs from the whole line,
  // while the right third already looks as it does there.
  EXPECT_GT(ChangedPixels(whole, half, {line.x, line.y, line.width / 3, line.height}), 100);
  EXPECT_LT(ChangedPixels(whole, half, {line.Right() - line.width / 3, line.y, line.width / 3, line.height}),
            100)
      << "a spark may pass";
}

TEST_F(WidgetGalleryTest, AGainLightsUpItsCounterOnce) {
  Open("City/UIFbLevelPanel");
  UIMoneyPanel::PlayDiamondEffect();
  Settle();
  Frames(4);
  LeavePicture("money");
  EXPECT_TRUE(Find("MoneyBar").GetComponentInChildren<ParticleSystem>());
  // Four frames after the load the effect must be found, and after 30 more it must be gone without
  // anyone stopping it.
  Frames(30);
  EXPECT_FALSE(Find("MoneyBar").GetComponentInChildren<ParticleSystem>());
}

}  // namespace
}  // namespace game
