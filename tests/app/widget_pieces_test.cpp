/*
 * Puts single widgets from their templates on an empty sheet, fills them with game data and reads
 * back the sprites, texts and nodes that show. Many tests fill the same widget several times, or
 * beside a fresh one, to prove that nothing of its former content remains. The data centres,
 * tables and constants are shared with the widgets and edited in place, so a widget generally has
 * to be shown again, or told of the change, before a check. Stages and their models are driven
 * through static calls that name no stage.
 */
#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/items/item_helpers.h"
#include "data/items/rewards.h"
#include "data/plane_war/plane_data.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data/team_fights/team_fighting_data_center.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/tween.h"
#include "enums/items.h"
#include "framework/ui_context.h"
#include "shell/game_content.h"
#include "shell/screen_slot.h"
#include "support/allocations.h"
#include "support/constants.h"
#include "support/game_test.h"
#include "tables/rows/plane_war.h"
#include "widgets/effects/effect_status.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/choose_hero_item.h"
#include "widgets/heroes/fate_cells.h"
#include "widgets/heroes/hero_list_cells.h"
#include "widgets/items/equipment_cells.h"
#include "widgets/items/price.h"
#include "widgets/players/player_tag.h"
#include "widgets/stage/hero_theatre.h"
#include "widgets/stage/model.h"
#include "widgets/stage/plane_model.h"
#include "widgets/waiting/clock_labels.h"
#include "widgets/waiting/hero_cells.h"
#include "widgets/waiting/meters.h"
#include "widgets/waiting/small_motions.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

// The shared pieces as the game ships them, each alone on the screen.
class WidgetPiecesTest : public GameTest {
 protected:
  // The sheet is initialised below as a member, after the base class and before this body runs, so
  // it can already take a component here.
  WidgetPiecesTest() : GameTest("veteran") { sheet.AddComponent<UIPanel>(); }

  template <class T>
  T& Put(const std::string& piece) {
    // Each call makes another copy below the sheet, so two calls with the same name give two
    // independent widgets.
    Node& node = Content().Keep<Template>({piece})[0]->Instantiate(&sheet);
    // The whole copy takes the layer of the sheet's parent, whatever layer its template was saved
    // with.
    node.SetLayerOfTree(sheet.Parent()->Layer());
    // The first T in the tree is returned without a check, so the piece must contain one.
    return *node.GetComponentInChildren<T>();
  }
  // Every sprite and text that is drawn.
  static std::vector<std::string> Drawn(const Component& widget) {
    // The order is that of the search through the tree, which the ElementsAre checks rely on.
    // Widgets that are neither sprite nor label add nothing.
    std::vector<std::string> drawn;
    for (const UIWidget* part : widget.node().GetComponentsInChildren<UIWidget>()) {
      if (part->node().HiddenInTree()) continue;
      if (const auto* sprite = dynamic_cast<const UISprite*>(part)) drawn.push_back(sprite->SpriteName());
      if (const auto* label = dynamic_cast<const UILabel*>(part)) drawn.push_back(label->Text());
    }
    return drawn;
  }
  // This is the shared entry itself: a write through it changes the hero for every other holder
  // too.
  static const Shared<HeroData>& Hero(size_t index) { return HeroQueries::GetAllHero().at(index); }
  // Makes a new entry at each call, so flags set on one do not reach the next.
  static Shared<ItemInfo> Entry(size_t index) {
    return MUtils::MakeItemInfo(Hero(index)->Key(), EItemType::Hero, 0);
  }

  Node& sheet = World::Current().NewNode("sheet", UIPanelManagerLocal::Instance().UiRoot().Get());
};

TEST_F(WidgetPiecesTest, AMeadowStaysAwayWhereItsFiguresWouldNotFit) {
  auto& meadow = Put<UIWidget>("Meadow");
  // The last height lies between the other two and must bring the meadow back: the limit is
  // somewhere from 120 to 200, and hiding is not final.
  for (const auto& [height, stands] : {std::pair(300.0f, true), {120.0f, false}, {200.0f, true}}) {
    meadow.SetSize({600, height});
    Settle();
    EXPECT_EQ(IsShown("meadow/diorama"), stands) << height;
  }
}

TEST_F(WidgetPiecesTest, AFigureStandsBelowTheDrapeOfALowStage) {
  auto& keeper = Put<UIWidget>("Keeper");
  auto& doll = *keeper.node().GetComponentInChildren<UIModel>();
  doll.Load("heroes/rabbit");
  const Node& stand = *doll.node().Parent();
  const auto& stage = *Find("keeperScene").GetComponent<UIWidget>();
  // Returns to the first height, so the figure has to grow back after it was made smaller.
  for (const auto& [height, whole] : {std::pair(900.0f, true), {400.0f, false}, {900.0f, true}}) {
    keeper.SetSize({236, height});
    Settle();
    // Takes the top of the figure from its own space through the world into that of the stage,
    // where it can be compared with the stage's box.
    const float ears = stage.node().FromWorld(doll.node().ToWorld().Point({0, doll.TopOverFoot()})).y;
    EXPECT_LT(ears, stage.Box().Top() - 40) << height;
    // Compared exactly, so the full scale must come back as 1.05 and not as something close to it.
    EXPECT_EQ(stand.Scale().x == 1.05f, whole) << height;
  }
}

TEST_F(WidgetPiecesTest, CellsTakeTheRoomThatIsTooLittleForAMeadow) {
  auto& page = Put<UIWidget>("GoodsList");
  auto& grid = *page.node().GetComponentInChildren<UISuperGrid>();
  page.SetSize({900, 500});
  grid.SetInfoList(std::vector<int>{1, 2, 3, 4, 5, 6}, Ref(&Put<UIWidget>("Tile")));
  // Room comes and goes again, so the cells must give back the height they took as well as take
  // it.
  for (const bool roomy : {false, true, false}) {
    page.SetSize({900, roomy ? 800.0f : 500.0f});
    Settle();
    const Vec2 cell = grid.GetItemObjectByDataIndex(0)->node().GetComponent<UIWidget>()->Size();
    EXPECT_EQ(IsShown("meadow/diorama"), roomy);
    // Both widths fill 900 with gaps of 12: 4 * 216 + 3 * 12 and 3 * 292 + 2 * 12.
    EXPECT_FLOAT_EQ(cell.x, roomy ? 216 : 292) << "four or three in a line";
    // Without the meadow its room goes to the cells, which then grow beyond a height of 200.
    EXPECT_EQ(cell.y > 200, !roomy);
  }
}

TEST_F(WidgetPiecesTest, CellsThatJustFitShareTheirLinesEvenly) {
  auto& page = Put<UIWidget>("GoodsList");
  auto& grid = *page.node().GetComponentInChildren<UISuperGrid>();
  page.SetSize({900, 500});
  grid.SetInfoList(std::vector<int>{1, 2, 3, 4, 5, 6}, Ref(&Put<UIWidget>("Tile")));
  const auto cell_at = [&](float height) {
    page.SetSize({900, height});
    Settle();
    return grid.GetItemObjectByDataIndex(0)->node().GetComponent<UIWidget>()->Size();
  };
  // Six cells, three in a line, make two lines. What each cell has above 200 is spare, so a page
  // lower by twice that amount just holds cells of 200.
  const float left = 2 * (cell_at(500).y - 200);  // by two lines
  EXPECT_FLOAT_EQ(cell_at(500 - left).x, 292) << "three in a line, and none of them is higher";
  // At 300 two lines no longer fit.
  EXPECT_FLOAT_EQ(cell_at(300).x, 216) << "four, since the list scrolls";
}

TEST_F(WidgetPiecesTest, AnIconShowsTheMarksOfItsKindAndKeepsNothingOfTheLastThing) {
  // Each row changes the kind, so the reused icon always comes from something with other marks. A
  // count of 12345 is shortened to 12.3K, and for the count of 0 the coloured name is expected.
  const struct {
    EItemType kind;
    int32_t id;
    int64_t count;
    std::vector<std::string> marks;
  } kThings[] = {{EItemType::HeroDebris,
                  1003400,
                  12345,
                  {"portraits/elf", "ui/quality_purple", "marks/fragment", "marks/camp_grove", "12.3K"}},
                 {EItemType::EquipmentType, EquipmentTemplateVODataCenter::All().front().equipID, 1, {"1"}},
                 {EItemType::NormalItem, 202, 0, {"ui/quality_red", "[FF3030]Grand Ticket[-]"}},
                 {EItemType::EquipmentAndDebris, 1003, 2, {"marks/star", "2"}},
                 {EItemType::Silver, 0, 500, {"items/gold", "500"}}};
  auto& reused = Put<UIIconCtrl>("ItemCell");
  for (const auto& thing : kThings) {
    auto& fresh = Put<UIIconCtrl>("ItemCell");
    for (UIIconCtrl* icon : {&fresh, &reused}) icon->SetInfo(thing.id, thing.kind, thing.count);
    Settle();
    // The marks need only be among what is drawn, but the reused icon must equal the fresh one in
    // everything, order included.
    EXPECT_THAT(Drawn(fresh), testing::IsSupersetOf(thing.marks));
    EXPECT_EQ(Drawn(reused), Drawn(fresh)) << thing.id;
    // A sprite name can be set without a picture behind it, so the name is also looked up.
    EXPECT_TRUE(reused.qualityBg->HasSprite(reused.qualityBg->SpriteName()));
  }
}

TEST_F(WidgetPiecesTest, WhatNobodyKnowsIsAQuestionMarkAndLoggedOnce) {
  auto& icon = Put<UIIconCtrl>("ItemCell");
  auto& card = Put<HeroPortraitCtrl>("HeroCard");
  auto& face = *Put<PlayerTag>("PlayerHead").roleImg;
  // Shows a known hero first, so that the unknown one has something to clear away.
  card.SetPortrait(*Hero(0));
  for (int i = 0; i < 3; ++i) {
    icon.SetInfo(987654, EItemType::NormalItem, 1);
    card.SetPortrait(77, 0, 0);
    face.SetImage(424242);
  }
  // Three unknown ids asked for three times each leave three errors, not nine.
  EXPECT_THAT(TakeErrors(), SizeIs(3));
  EXPECT_THAT(Drawn(icon), Contains("marks/glyph_question"));
  // The exact list proves that no camp, star or level of the first hero is left.
  EXPECT_THAT(Drawn(card), ElementsAre("ui/quality_white", "marks/glyph_question"));
  EXPECT_THAT(Drawn(face), ElementsAre("marks/glyph_question"));
}

TEST_F(WidgetPiecesTest, ALentHeroIsMarked) {
  auto& card = Put<HeroPortraitCtrl>("HeroCard");
  // The round with 0 checks that the flag goes away again, and leaves the shared hero as not lent.
  for (const int32_t lent : {1, 0}) {
    Hero(0)->heroServerData->isTrial = lent;
    card.SetPortrait(*Hero(0));
    EXPECT_EQ(IsShown("trialHeroFlag"), lent == 1);
  }
}

TEST_F(WidgetPiecesTest, AServerThatAStoreReviewsShowsNoVipMarks) {
  auto& tag = Put<PlayerTag>("PlayerTag");
  tag.Show({.name = "Wren", .vip = 3});
  EXPECT_TRUE(tag.vipMark->IsShown());
  // The own server stands second in the list, so a match must look at each entry and not only at
  // the first or at the whole text.
  const std::string reviewed = Join("7,", RolePort::Get().ServerId());
  EditConstants().auditServiceID_IOS = reviewed;
  // The tag is shown again because the constant changed after it was filled.
  tag.Show({.name = "Wren", .vip = 3});
  EXPECT_FALSE(tag.vipMark->IsShown());
  // Emptied again, so that the edited constant does not hide the marks from later checks.
  EditConstants().auditServiceID_IOS = {};
}

TEST_F(WidgetPiecesTest, FillingACellAllocatesNothing) {
  auto& icon = Put<UIIconCtrl>("ItemCell");
  auto& cell = Put<HeroListItemCtrl>("HeroListItem");
  cell.Show(Hero(0));
  std::vector<UISuperGridItemInfo> heroes;
  // The entries are built before anything is measured, so the growth of this vector is not
  // counted.
  for (const auto& hero : HeroQueries::GetAllHero()) heroes.emplace_back().mDataBase = hero;
  const auto fill = [&] {
    for (UISuperGridItemInfo& hero : heroes) {
      cell.info = &hero;
      cell.SetInfo();
    }
    icon.SetInfo(202, EItemType::NormalItem, 3);
    icon.SetInfo(1003400, EItemType::HeroDebris, 48000);
    icon.SetInfo(0, EItemType::Diamond, 120);
  };
  // The first pass may allocate, for instance while text buffers grow to their size. Only the
  // second pass, with the same contents, has to do without.
  fill();
  const size_t before = Allocations();
  fill();
  EXPECT_EQ(Allocations() - before, 0u);
  // The cell points into the local vector, which goes away before the fixture and its widgets do,
  // so the pointer is cleared.
  cell.info = nullptr;
}

TEST_F(WidgetPiecesTest, ATapOnAPortraitReachesItsListCell) {
  auto& grid = Put<UISuperGrid>("List");
  // Gives the list enough room for entry 2 to be laid out and tapped.
  grid.fitTo->SetSize({800, 500});
  grid.SetInfoList(HeroQueries::GetAllHero(), Ref(&Put<HeroListItemCtrl>("HeroListItem")));
  std::vector<int> tapped;
  grid.SetItemCallbackAction([&](UISuperGridItemCtrl& cell) { tapped.push_back(cell.nDataIndex); });
  Settle();
  // The tap lands on the portrait inside the cell, and the list's callback must still hear of it
  // exactly once.
  Tap("2/portrait");
  EXPECT_THAT(tapped, ElementsAre(2));
}

TEST_F(WidgetPiecesTest, APortraitHidesWhatThePlayerMayNotSee) {
  auto& card = Put<HeroPortraitCtrl>("HeroCard");
  // Stars are given in steps of 10000, so 110000 stands for eleven.
  constexpr int32_t kNoSkin = 0, kNotAdvanced = 0, kElevenStars = 110000, kFiveStars = 50000;
  card.SetPortrait(kNoSkin, *Hero(0)->heroTmpl, kElevenStars, HeroPortraitCtrl::kUnknown, kNotAdvanced, 7);
  card.SetLevel(HeroPortraitCtrl::kUnknown, "Lv.");
  // An unknown power is drawn as six question marks, and an unknown level as two after its prefix.
  EXPECT_THAT(Drawn(card), testing::IsSupersetOf({"??????", "Lv.??", "marks/star_violet"}));
  EXPECT_TRUE(card.node().FindInTree("effectCtrl")->IsActive());

  card.showType = ItemInfo::ShowType::ST_None;
  // This power does not fit into 32 bits, so it has to stay a 64-bit number all the way to the
  // text.
  card.SetPortrait(kNoSkin, *Hero(0)->heroTmpl, kFiveStars, 5'000'000'000, kNotAdvanced, 0);
  EXPECT_THAT(Drawn(card), Contains("5,000,000,000"));
  // No drawn text may contain any of these. The level was set before and is not set again, so
  // showType must also hide what was already there.
  EXPECT_THAT(Drawn(card), testing::Each(testing::AllOf(Not(HasSubstr("Lv.")), Not(HasSubstr("camp_")),
                                                        Not(HasSubstr("class_")))));
  EXPECT_FALSE(card.node().FindInTree("effectCtrl")->IsActive());
}

TEST_F(WidgetPiecesTest, AChooseCellLocksByItsReasonAndForgetsItsLastEntry) {
  using enum ItemInfo::HeroType;
  auto& cell = Put<UIChooseHeroItem>("ChooseHeroItem");
  // Each row gives the reason, whether locks are ignored, and the lock expected on the portrait.
  // Ignoring lifts Locked, but neither UnOpen nor UnUse.
  const std::tuple<ItemInfo::HeroType, bool, ItemInfo::HeroType> kLocks[] = {{Locked, false, Locked},
                                                                             {Locked, true, None},
                                                                             {UnOpen, true, UnOpen},
                                                                             {UnUse, true, UnUse},
                                                                             {Formation, false, Formation}};
  for (const auto& [reason, ignored, shown] : kLocks) {
    const auto entry = Entry(0);
    entry->heroType = reason;
    entry->ignoreLock = ignored;
    // This source and the material flag are set so that the cell has more to forget when it is
    // compared with a fresh one below.
    entry->sourceType = ItemInfo::HeroSourceType::Trial;
    entry->canBeCompoundMaterial = true;
    cell.Show(entry);
    EXPECT_EQ(cell.portrait->LockType(), shown);
  }
  // The last row left the cell locked by Formation, and the message has to name that reason.
  Tap("lockButton");
  EXPECT_THAT(Texts(), Contains("This hero is part of a team."));

  auto& fresh = Put<UIChooseHeroItem>("ChooseHeroItem");
  // The used cell has five entries behind it, and after the same plain entry it must draw exactly
  // what a new one draws.
  for (UIChooseHeroItem* each : {&cell, &fresh}) each->Show(Entry(1));
  EXPECT_EQ(Drawn(cell), Drawn(fresh));
}

TEST_F(WidgetPiecesTest, FragmentsAreAssembledOnceThereAreEnough) {
  auto& cell = Put<EquipFragmentListItemCtrl>("EquipFragmentItem");
  // The stack belongs to the bag, so the counts written below change the bag itself.
  const auto stack = BagDataCenter::GetFragmentInBag().front();
  const int needed = stack->fragmentTemplateVO->stack;
  // One fewer than needed: the count is drawn in red before the slash, and the button stays away.
  stack->fragmentBagInfo->count = needed - 1;
  cell.Show(stack);
  EXPECT_THAT(Drawn(cell), Contains(Join("[ff1800]", needed - 1, "[-]/", needed)));
  EXPECT_FALSE(IsShown("objComposeBtn"));

  stack->fragmentBagInfo->count = needed;
  cell.Show(stack);
  Serve(Serving::Silent);
  // The result is dropped, so that messages from before the tap do not count in the check after
  // it.
  Sent();
  Tap("objComposeBtn");
  EXPECT_THAT(Sent(), Contains(Join("CG_Compose_BagInfo itemFragmentKey=", stack->Key())));
}

TEST_F(WidgetPiecesTest, ATeamTakesAChosenHeroAtTheChosenPlace) {
  TeamFightingState& team = TeamFightingDataCenter::State();
  team.startMemberCount = 1;
  // A reference to the team's own list, so the check below sees what the taps did.
  auto& members = team.chooseHeroDataList;
  members = {Hero(0)->heroServerData};
  auto& cell = Put<ChooseHeroItemCtrl>("TeamHeroItem");
  const auto choose = [&](size_t hero, int32_t place) {
    // The place has to be set before the tap, which puts the hero there.
    team.curChooseIndex = place;
    cell.Show(Hero(hero));
    Tap("chooseBtn");
  };
  // The list starts as hero 0. Place 1 is just behind it, so hero 1 is appended; place 2 is
  // refused and changes nothing; place 0 replaces hero 0 by hero 3. That leaves heroes 3 and 1.
  choose(1, 1);
  choose(2, 2);  // full
  choose(3, 0);
  EXPECT_THAT(members, ElementsAre(Hero(3)->heroServerData, Hero(1)->heroServerData));
  // Hero 1 is already in the team, so it cannot be chosen a second time.
  cell.Show(Hero(1));
  EXPECT_FALSE(IsShown("chooseBtn"));
}

TEST_F(WidgetPiecesTest, ABondShowsTheMembersOfItsShape) {
  // Zero and text that is no number are skipped, and the rest keeps its order.
  EXPECT_THAT(FateItemCtrl::GetFateIdInString("0|12|x|7"), ElementsAre(12, 7));
  auto& cell = Put<FateItemCtrl>("FateItem");
  const int32_t mine = Hero(0)->heroTmpl->heroID;
  // Of these alternatives only the middle one is taken from the hero list, and it must win over
  // the one that stands first.
  const std::string either = Join("10171|", mine, "|10172");
  const auto members = [&](const StoryTemplateVO& row) {
    const auto fate = MakeShared<FateItemData>();
    fate->fateTmpl = &row;
    cell.SetInfo(fate);
    std::vector<int32_t> ids;
    // The ids follow the order of the slots in the tree, so the checks also fix which place each
    // member takes.
    for (const auto* slot : cell.node().GetComponentsInChildren<FateRequiredStuffCtrl>())
      ids.push_back(slot->stuffId);
    return ids;
  };
  EXPECT_THAT(members({.heroID1 = either, .heroID2 = "10045", .heroID3 = "10093"}),
              ElementsAre(mine, 10045, 10093));
  // With two pieces of equipment no hero is shown; with a single piece, as in the next check, the
  // hero comes before it.
  EXPECT_THAT(members({.heroID1 = either, .equipID1 = 1003, .equipID2 = 2003}), ElementsAre(1003, 2003));
  EXPECT_THAT(members({.heroID1 = either, .equipID1 = 1003}), ElementsAre(mine, 1003));
}

TEST_F(WidgetPiecesTest, APriceIsRedForAsLongAsItIsLacking) {
  auto& price = Put<PriceCtrl>("PriceButton");
  // One less than the price.
  RoleDataCenter::Resources().diamond = 49;
  price.Show({EItemType::Diamond, 0, 50});
  EXPECT_THAT(Drawn(price), testing::IsSupersetOf({"items/gem", "[B02A1E]50[-]"}));
  RoleDataCenter::Resources().diamond = 50;
  // The price is not shown again: the notice that the player's data has changed must be enough to
  // take the red away.
  UiContext::Current().data.ReceiveData(EmDataType::PLAYERINFO);
  Settle();
  // Contains compares whole texts, so a 50 that still had its colour marks would not pass.
  EXPECT_THAT(Drawn(price), Contains("50"));
}

TEST_F(WidgetPiecesTest, AStageShowsTheLastModelAskedForAndPlaysItsEntranceOnce) {
  auto& theatre = Put<HeroTheatre>("HeroTheatre");
  // The same model object serves both requests, so this reference stays good while its asset
  // changes.
  const UIModel& model = *theatre.stage->showModelCtrl->modelObj;
  const auto row = [](int32_t id) { return HeroTemplateVODataCenter::GetTemplateVO(id, true); };
  int ready = 0;
  constexpr auto kType = EmModelDisplayType::HeroPanelHeroDisplayInfo;
  DisplayModelManager::ShowModel(1002, true, kType);
  // Comes before the loads are finished, so the first request is overtaken while it is under way.
  // Its model must not appear in the end.
  DisplayModelManager::ShowModel(1001, true, kType,
                                 {.callback = [&](float) { ++ready; }, .heroData = row(10015)});
  Content().FinishLoads();
  Frames(2);
  EXPECT_EQ(model.AssetName(), "heroes/wizard");
  // The callback runs once for its request, although two models were asked for.
  EXPECT_EQ(ready, 1);

  std::vector<std::string_view> clips;
  for (int frame = 0; frame < 330; ++frame) {
    for (const std::string_view clip : {"ChuSheng01", "DaiJi01", "ZhanDouDaiJi01"}) {
      // A clip is noted only when it differs from the last one noted, so the list holds the
      // changes and not one entry for each frame.
      if (model.IsPlaying(clip) && (clips.empty() || clips.back() != clip)) clips.push_back(clip);
    }
    Frames(1);
  }
  // ChuSheng01 is played once at the start, while DaiJi01 comes back after ZhanDouDaiJi01.
  EXPECT_THAT(clips, ElementsAre("ChuSheng01", "DaiJi01", "ZhanDouDaiJi01", "DaiJi01"));

  DisplayModelManager::SetModelGray(true);
  // Long enough for a clip that was still running to change to the next one, yet a gray figure
  // must not play DaiJi01.
  Frames(150);
  EXPECT_TRUE(model.Gray() && !model.IsPlaying("DaiJi01"));
  DisplayModelManager::Release();
  // The second call meets a stage that is already empty and must leave it so.
  DisplayModelManager::Release();
  EXPECT_FALSE(model.IsLoaded());
  EXPECT_EQ(DisplayModelManager::CurrentDisplayType(), EmModelDisplayType::None);
}

TEST_F(WidgetPiecesTest, ReleasingAStageLeavesThatOfACoveredScreen) {
  const auto stage_in = [this](std::string_view id) -> DisplayModelManager& {
    Open(id);
    auto& stage = Put<DisplayModelManager>("ModelStage");
    // The new stage hangs below the sheet at first. It is moved into the panel just opened, so
    // that each screen has a stage of its own.
    stage.node().SetParent(&UIPanelManagerLocal::Instance().GetTopPanel()->node());
    // No stage is named here, so the call must find the one in the top panel, and so must Release
    // below.
    DisplayModelManager::ShowModel(1001, true, EmModelDisplayType::HeroPanelHeroDisplayInfo);
    Settle();
    return stage;
  };
  const auto& covered = stage_in("City/UIFateTriggerPanel");
  const auto& top = stage_in("City/HeroPanel");
  DisplayModelManager::Release();
  // Without a check of this stage, a Release that empties every stage would pass.
  EXPECT_TRUE(covered.showModelCtrl->modelObj->IsLoaded());
  EXPECT_FALSE(top.showModelCtrl->modelObj->IsLoaded());
}

TEST_F(WidgetPiecesTest, APlaneFliesOffAndTheNextOneStandsInItsPlace) {
  const UIModel& model = *Put<DisplayModelManager>("ModelStage").showModelCtrl->modelObj;
  // The braces set all other fields of the row to zero, so model2 alone chooses the plane.
  airShipLvlTemplateVO level{};
  level.model2 = 1001;
  PlaneData plane;
  plane.planeTempDatas = &level;
  ShowPlaneModel(plane, {});
  Settle();
  // Ends the test if nothing was loaded, since the positions below would then say nothing.
  ASSERT_TRUE(model.IsLoaded());
  // A copy, taken before the flight changes the position of the node.
  const Vec3 start = model.node().Position();
  PlayExitAnim();
  Frames(60);
  EXPECT_EQ(model.node().Position(), Vec3(1328, -553, 736));
  ReleasePlaneModel();
  // The model object is used again, so its position after the flight must be undone for the next
  // plane.
  ShowPlaneModel(plane, {});
  Settle();
  EXPECT_EQ(model.node().Position(), start);
}

TEST_F(WidgetPiecesTest, ANodeGetsItsEffectWithTheFirstStart) {
  Node& fort = World::Current().NewNode("fort", &sheet);
  // A stop before any start creates nothing and returns an empty result.
  EXPECT_FALSE(SetEffectStatus(false, "FxSparkle", {}, fort));
  const auto effect = SetEffectStatus(true, "FxSparkle", {}, fort);
  Settle();
  EXPECT_TRUE(effect->IsPlaying() && effect->particleGO());
  // The stop returns the effect that the node already has, and does not make a second one.
  EXPECT_EQ(SetEffectStatus(false, "", {}, fort), effect);
  EXPECT_FALSE(effect->IsPlaying());
}

TEST_F(WidgetPiecesTest, ALightCellComputesThePowerOfTheFirstLevel) {
  // The component is added by hand, so the parts it writes to must be set by hand as well. The
  // label of the name serves here for the power.
  auto& cell = Put<UIWidget>("HeroListFace").node().AddComponent<HeroListItemTmpCtrl>();
  cell.portrait = cell.node().GetComponentInChildren<HeroPortraitCtrl>();
  cell.powerValue = cell.node().Find("labelName")->GetComponent<UILabel>();
  // Row and hero are copies, so the shared data stays as it is. The hero points at this row, and
  // later changes to it are seen with the next Show.
  HeroTemplateVO row = *Hero(0)->heroTmpl;
  row.attack = 100;
  row.armor = 10;
  row.magicResistance = 10;
  row.hp = 1000;
  const auto hero = MakeShared<HeroData>(*Hero(0));
  hero->heroTmpl = &row;
  cell.Show(hero);
  // Toughness is health plus 100 for these two defences of 10: the root of 100 * 1100 is 331.66,
  // and the fraction is cut off.
  EXPECT_EQ(cell.powerValue->Text(), "331");  // the root of attack times toughness
  // Here both factors are 2,000,000. Their product of 4,000,000,000,000 is beyond 32 bits, while
  // the root is exact.
  row.attack = 2'000'000;
  row.hp = 1'999'900;
  cell.Show(hero);
  EXPECT_EQ(cell.powerValue->Text(), "2,000,000");
}

TEST_F(WidgetPiecesTest, ARewardFliesToTheBagAndIsGone) {
  // The smallest city that will do: it only has to tell where the bag button is.
  struct City : MainCityScreen {
    Ref<Node> BagButton() override { return bag; }
    Ref<Node> bag;
  } city;
  city.bag = &World::Current().NewNode("bag", &sheet);
  city.bag->SetPosition({500, -300, 0});
  auto& award = Put<AwardCtrl>("Award");
  award.SetRewardData(MakeRewardData({EItemType::Silver, 0, 5}));
  // Without a city there is no bag to fly to, so nothing may start.
  award.PlayItemIntoBagAnimation();
  EXPECT_FALSE(IsShown("moveImg")) << "there is no city";
  // Declared after the city, so it is destroyed first and the slot does not outlast the screen it
  // refers to.
  const auto slot = ScreenSlot<MainCityScreen>::Fill(city);
  award.PlayItemIntoBagAnimation();
  Frames(15);
  // This handle does not keep the node alive: it turns empty when the node is destroyed, which the
  // last check uses.
  const Ref<Node> flyer = &Find("moveImg");
  // After half of the frames the flyer is on its way to the bag at 500.
  EXPECT_GT(flyer->Position().x, 100);
  Frames(15);
  EXPECT_FALSE(flyer);
}

TEST_F(WidgetPiecesTest, AHighlightEndsWithItsOwnPanel) {
  Node& button = World::Current().NewNode("button", &sheet);
  auto& pulse = button.AddComponent<TweenScale>();
  // Swings back and forth without an end of its own, so only the closing of the panel can stop it.
  pulse.style = TweenStyle::PingPong;
  auto& highlight = button.AddComponent<NewDayCtrl>();
  highlight.newDayOnceObjs = {&button};
  highlight.panelName = "City/HeroPanel";
  Frames(2);
  // Another panel closes first and must not end the highlight.
  UiContext::Current().redPoints.panelCloseDelegate("City/MailPanel");
  EXPECT_TRUE(pulse.Enabled());
  UiContext::Current().redPoints.panelCloseDelegate("City/HeroPanel");
  EXPECT_FALSE(pulse.Enabled());
  // Stopping is not enough: the button must also get its normal size back, wherever the swing was.
  EXPECT_EQ(button.Scale().x, 1);
}

TEST_F(WidgetPiecesTest, ClocksAndFullBarsChangeTheirLooks) {
  auto& label = Put<UILabel>("Text");
  auto& left = label.node().AddComponent<UICountDownTimer>();
  // 30 hours are a day and 6 hours, and from a day on the seconds are left out. 83109 seconds are
  // 23 * 3600 + 5 * 60 + 9.
  for (const auto& [seconds, text] : {std::pair(30 * 3600, "1d 06:00"), {83109, "23:05:09"}}) {
    // The wider factor makes the product of milliseconds a 64-bit number.
    left.StartCountDown(Deadline::In(seconds * int64_t{1000}));
    Frames(1, 0);
    EXPECT_EQ(label.Text(), text);
  }
  auto& clock = Put<UILabel>("Text");
  clock.node().AddComponent<ServerTimeCtrl>();
  // The time itself differs from run to run, so only its form is checked. No frame has passed, so
  // the text must be there as soon as the clock is added.
  EXPECT_THAT(clock.Text(), testing::MatchesRegex("[0-2][0-9]:[0-5][0-9]:[0-5][0-9]"));

  Node& node = World::Current().NewNode("slider", &sheet);
  // Asleep until everything is set, so that the slider wakes with its foreground and the name for
  // the full bar in place.
  node.SetActive(false);
  auto& strip = node.AddComponent<UISprite>();
  strip.SetSprite("ui/strip_green");
  auto& slider = node.AddComponent<UISliderEx>();
  slider.foreground = &strip;
  slider.fullForegroundName = "ui/strip_gold";
  node.SetActive(true);
  EXPECT_EQ(strip.SpriteName(), "ui/strip_gold");
  // Anything short of full brings back the sprite that the strip had before.
  slider.SetValue(0.99f);
  EXPECT_EQ(strip.SpriteName(), "ui/strip_green");
}

TEST_F(WidgetPiecesTest, SeveralHeroesStandWithTheirPartsAndAreReused) {
  auto& stage = Put<DisplayModelManager>("ModelStage");
  const auto standing = [&] {
    Settle();
    std::vector<std::string> assets;
    for (const UIModel* model : stage.node().GetComponentsInChildren<UIModel>()) {
      if (model->IsLoaded() && model->IsShown()) assets.push_back(model->AssetName());
    }
    return assets;
  };
  // Both entries use model 1001 under different keys, so two wizards must stand there, and only
  // the first has further parts.
  const LoadDisplayModelInfoData heroes[] = {{.key = 1,
                                              .modelID = 1001,
                                              .artifactLoadInfo = {3, {2001, 2002}},
                                              .warHorseLoadInfo = {.modelId = 2003}},
                                             {.key = 2, .modelID = 1001}};
  // The second round repeats the same request and must give the same list, with no figure doubled
  // or lost.
  for (int round = 0; round < 2; ++round) {
    DisplayModelManager::ShowModels(heroes, EmModelDisplayType::AllStarMainPanel);
    EXPECT_THAT(standing(),
                ElementsAre("monsters/wolf", "heroes/wizard", "monsters/minion", "heroes/wizard"));
  }
  // An empty list clears the stage.
  DisplayModelManager::ShowModels({}, EmModelDisplayType::AllStarMainPanel);
  // Places with id 0 stay empty, so one champion stands alone, without any of the parts from
  // before.
  DisplayModelManager::ShowCompetitionHero(10045, 0, 0);
  EXPECT_THAT(standing(), ElementsAre("heroes/captain"));
}

}  // namespace
}  // namespace game
