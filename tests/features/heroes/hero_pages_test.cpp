/*
 * Shows the pages of a hero, some alone in the widget gallery and some inside the real panels, and
 * leaves pictures of them on the way. Many tests first change the hero's record or a table cell,
 * then hand the hero to the page and tap. What counts is the messages caught, the requests sent
 * and the records afterwards. A page reads the hero when it gets its data, so a record changed
 * later is followed by another SetData.
 */
#include "app/widget_gallery.h"
#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_queries.h"
#include "data/role/role_data_center.h"
#include "engine/input.h"
#include "features/heroes/awakening_rules.h"
#include "features/heroes/common.h"
#include "shell/guide.h"
#include "support/notices.h"
#include "tables/rows/heroes_growth.h"
#include "tables/rows/skills.h"
#include "widgets/heroes/skill_show_item.h"
#include "widgets/lists/collapsible_list.h"

namespace game::heroes {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// Changes a table's cell for the time of a test.
template <class T>
class EditedCell {
 public:
  // The members are set in the order of their declaration: cell_ is bound first, and the exchange
  // then writes through it and keeps the old value. With the two declared the other way round, the
  // exchange would use an unbound reference.
  EditedCell(const T& cell, T value) : cell_(const_cast<T&>(cell)), before_(std::exchange(cell_, value)) {}
  // Puts the value back when the scope ends, also if an ASSERT leaves the test early, so later
  // tests see the usual table.
  ~EditedCell() { cell_ = before_; }

 private:
  T& cell_;
  T before_;
};

class HeroPagesTest : public WidgetGalleryTest {
 protected:
  static constexpr int32_t kStageNotes = 1001, kUnderstudy = 115;  // items
  static constexpr int64_t kDiver = 5001, kGerwin = 5002, kHesper = 5003, kOnTrial = 5006;

  HeroPagesTest() { SignIn("trainer"); }

  static Shared<HeroData> Owned(int64_t key) { return HeroQueries::GetHeroDataByKey(key); }
  // Empties the list of requests after opening, so that tests see only what their own taps send.
  void Visit(int64_t key) {
    Open("City/HeroInfoPanel", {0, key});
    Sent();
  }
  // Sets a single page of the gallery active before it gets its hero, and returns it so that the
  // test can hand it another one.
  HeroPage& ShowPage(std::string_view name, int64_t key) {
    Show("HeroPages");
    HeroPage& page = Part<HeroPage>(name);
    page.node().SetActive(true);
    page.SetData(Owned(key));
    Settle();
    return page;
  }
  // Lets 20 frames go by first, so that the picture shows the page after its first movements.
  void Look(const std::string& name) {
    Frames(20);
    LeavePicture(name);
  }
};

TEST_F(HeroPagesTest, ABadgeNamesTheQualityOnEveryTab) {
  constexpr int32_t kGearTab = 1;
  // Opens on a tab other than the first, where the badge has to be there as well.
  Open("City/HeroInfoPanel", {kGearTab, kGerwin});
  EXPECT_THAT(Texts("pinzhiTImg"), ElementsAre(TextOf("heroQuality_2")));
  Tap("pinzhiTImg");
  EXPECT_THAT(Texts(), Contains(TextOf("Heroes_QualityAbout")));
}

TEST_F(HeroPagesTest, AnAwakeningTakesFiveMaterialsAndGivesTheirExperienceBack) {
  Node& page = ShowPage("awakenPage", kDiver).node();
  EXPECT_THAT(Texts("awakenPage"), ElementsAre(TextOf("HeroAwaken_Closed")));
  // The page says that awakening is closed, so the test swaps the two groups by hand and calls the
  // page's methods by name to get at what lies behind.
  page.FindInTree("disableGroup")->SetActive(false);
  page.FindInTree("enableGroup")->SetActive(true);
  page.Send("SetMaterials");
  Tap("awakenBtn");
  // With no material chosen the button must not send anything.
  EXPECT_THAT(Sent(), IsEmpty());
  Look("awaken_empty");

  const auto chosen = MakeShared<AwakenChoices>();
  const int32_t form = Owned(kDiver)->heroTmpl->heroID;
  const auto named = NamedHeroes(*GrowupAwakenVODataCenter::GetTemplateVO(form, true));
  // With the stars that are needed, and how many of such heroes.
  Open("City/UIAwakeChoosePanel", {3, chosen, 2, named});
  // Two taps here and two on the fragments give only two choices, since one of each pair belongs
  // to a named hero and is turned away.
  for (const char* hero : {"grid/listGrid/0", "grid/listGrid/1"}) Tap(hero);  // of which one is named
  Tap("fragmentsTab");
  for (const char* stack : {"grid/listGrid/0", "grid/listGrid/1"}) Tap(stack);  // likewise
  Look("awaken_fragments");
  Tap("confirm");
  ASSERT_EQ(chosen->size(), 2u);
  // The same list goes into this second panel and from there to the page.
  Open("City/UIAwakeChoosePanel", {4, chosen, 3, named});
  Tap("grid/listGrid/0");  // the general card
  Tap("confirm");
  page.Send("OnChooseAwakenMaterialPanelClosed", {chosen});
  Look("awaken_filled");

  const int64_t notes = BagDataCenter::GetItemNumLongByID(kStageNotes);
  Tap("awakenBtn");
  EXPECT_THAT(Texts("HeroAwakeningRestitutionPanel"), Contains(HasSubstr("Marlow")));
  // The panel with the returns is only a preview; the materials must still be owned while it is
  // open.
  EXPECT_TRUE(Owned(kGerwin));
  Close("City/HeroAwakeningRestitutionPanel");
  // Gives the consent by calling the page directly, after the panel is closed. Only this uses up
  // the materials and raises reincarnation to 1.
  page.Send("OnHeroAwakeningRestitutionPanelOk");
  Settle();
  EXPECT_TRUE(IsOpen("City/UIAwakeModelShowPanel"));
  EXPECT_EQ(Owned(kDiver)->heroTmpl->reincarnation, 1);
  EXPECT_FALSE(Owned(kGerwin) || Owned(kHesper));
  constexpr int32_t kChosenFragments = 1007300;
  EXPECT_EQ(HeroFragments::GetHeroDebrisCountByID(kChosenFragments), 4);
  EXPECT_EQ(BagDataCenter::GetItemNumLongByID(kUnderstudy), 0);
  EXPECT_GT(BagDataCenter::GetItemNumLongByID(kStageNotes), notes);
}

TEST_F(HeroPagesTest, ThePoolLevelsAHeroBelowThePlayerIfItHoldsWhatIsMissing) {
  Owned(kGerwin)->heroServerData->exp = 40;
  HeroPage& page = ShowPage("strengthenPage", kGerwin);
  Look("strengthen");
  const int32_t level = Owned(kGerwin)->heroServerData->lv;
  // What is missing is the level's cost less the 40 already gained. One less than that in the pool
  // must be refused, and exactly that much must do.
  const int32_t missing = heroExpTemplateVODataCenter::GetTemplateVO(level, true)->material - 40;
  const auto pool = [](int32_t value) { RoleDataCenter::Resources().expPool = value; };
  CaughtMessages messages;
  pool(missing - 1);
  Tap("levelUp");
  pool(missing);
  Tap("levelUp");
  page.SetData(Owned(kDiver));
  Tap("levelUp");
  EXPECT_EQ(Owned(kGerwin)->heroServerData->lv, level + 1);
  // Two messages for three taps: too little in the pool, then, for the other hero, the highest
  // level. The tap in between worked and says nothing.
  EXPECT_THAT(messages.Take(), ElementsAre("tip " + TextOf("HeroSystem_InsufficientExp"),
                                           "tip " + TextOf("HeroSystem_MaxHeroLv")));
}

// The first tap fails for want of the level. Only then is the level raised to what the first row
// asks, so the message about the level has to be the first one caught.
TEST_F(HeroPagesTest, AnAdvanceAsksForItsLevelBeforeItsMaterial) {
  Owned(kGerwin)->heroServerData->stepLv = 0;
  const auto row = GrowupAdvanceTemplateVODataCenter::All().front();
  HeroPage& page = ShowPage("advancePage", kGerwin);
  Look("advance");
  CaughtMessages messages;
  Tap("advanceBtn");
  Owned(kGerwin)->heroServerData->lv = row.level;
  page.SetData(Owned(kGerwin));
  Tap("advanceBtn");
  EXPECT_EQ(messages.Take().at(0), "tip " + TextOf("HeroSystem_InsufficientAdvanceLv"));
  // At the limit of advances there is nothing more to press, and the button goes.
  Owned(kGerwin)->heroServerData->stepLv = Constants().growupAdvanceLimit;
  page.SetData(Owned(kGerwin));
  EXPECT_FALSE(IsShown("advanceBtn"));
}

TEST_F(HeroPagesTest, TheBondsOfTheLastHeroDoNotStay) {
  const EditedCell<std::string_view> none(Owned(kDiver)->heroTmpl->storyID, "");
  // Only the second entry may be shown as active, which tells whether a bond is matched by its id
  // and not by its place.
  Owned(kGerwin)->heroServerData->finishFateIds = "102";  // his second bond
  HeroPage& page = ShowPage("fatePage", kGerwin);
  Look("fates");
  EXPECT_THAT(Texts("listGrid/0"), Not(Contains(TextOf("Fate_Active"))));
  EXPECT_THAT(Texts("listGrid/1"), Contains(TextOf("Fate_Active")));
  // The same page gets another hero without being opened anew, so the cells filled for Gerwin have
  // to vanish and leave just the one text.
  page.SetData(Owned(kDiver));
  Settle();
  EXPECT_THAT(Texts("fatePage"), ElementsAre(TextOf("Heroes_NoFates")));
}

TEST_F(HeroPagesTest, ASkillFoldsOutAndACardFliesBack) {
  Show("HeroPages");
  auto& list = Part<UICollapsibleListCtrl>("skillList");
  // The list sits three levels below the part of the gallery that is switched off, so that
  // ancestor is made active.
  list.node().Parent()->Parent()->Parent()->SetActive(true);
  const auto skills = MakeShared<List<Shared<HeroSkillInfo>>>();
  for (const int slot : {1, 2})
    skills->push_back(MUtils::makeHeroSkillInfo(10015, 40, 100101 + 10 * slot, slot, true));
  // Index 1 is unfolded from the start, which is the second skill, and so the text of the last one
  // must be in sight.
  list.Set(2, skills, 1);
  Look("skill_entries");
  EXPECT_THAT(Texts("skillList"), Contains(skills->back()->skillDesc));

  Node& card = Part<UIPanel>("flyingCard").node();
  card.SetActive(true);
  card.Send("Play", {true, true});
  Frames(8);
  // Eight frames in, the card is still large, at a scale between 1.2 and 1.8; after 30 more it
  // must have switched itself off.
  EXPECT_NEAR(card.Scale().x, 1.5, 0.3);
  Frames(30);
  EXPECT_FALSE(card.IsActive());
}

TEST_F(HeroPagesTest, ATrialHeroComesFirstAndCanOnlyBeLookedAt) {
  Open("City/HeroPanel");
  Look("trial_list");
  Tap("heroListGrid/listGrid/0/portrait");
  Look("trial");
  EXPECT_THAT(Texts("theatre"), Contains("Rajah +2"));
  EXPECT_TRUE(IsShown("trialHeroTime"));
  Sent();
  CaughtMessages messages;
  for (const char* button : {"lockBtn", "shareBtn"}) Tap(button);
  // Both buttons answer with the same message and do nothing else.
  EXPECT_THAT(messages.Take(), testing::Each("tip " + TextOf("heroTryOut31")));
  Tap("specialLvupBtnObj");
  Tap("starsTab");
  Look("trial_stars");
  EXPECT_FALSE(IsShown("material0"));
  Tap("upStarBtnObj");
  // A star-up goes out with a delay, so the test waits it out before it says that no request about
  // a hero was sent.
  Pass(2);
  EXPECT_THAT(Sent(), testing::Each(Not(HasSubstr("Hero"))));
}

// Drags from x = 100 to 350 with a frame between the moves, so that the panel sees a movement and
// not one jump. Dragging to the right leads from the trial hero to Aldous.
TEST_F(HeroPagesTest, ASwipeStepsToTheNextHero) {
  Visit(kOnTrial);
  Input::Current().Down(0, {100, 250});
  for (const float x : {150, 250, 350}) {
    Frames(1);
    Input::Current().Move(0, {x, 250});
  }
  Frames(1);
  Input::Current().Up(0, {350, 250});
  Settle();
  EXPECT_THAT(Texts("theatre"), Contains("Aldous +4"));
  Tap("starsTab");
  Look("star_unlock");
  EXPECT_TRUE(IsShown("unLockArtFaceShowObj")) << "its seventh star brings a grade of its artifact";
}

TEST_F(HeroPagesTest, TheGuideLevelsToItsGoalWithOneTap) {
  struct AtTheLesson : GuidePort {
    GuidePosition Position() override { return {.groupID = 77, .step = 2}; }
  } guide;
  const EditedCell<std::string_view> step(Constants().beginnersGuideTrigger1, "77|2");
  const EditedCell goal(Constants().beginnersGuideTrigger2, 20);
  Visit(kGerwin);
  Tap("lvupBtnObj");
  // One tap sets off a chain of level-ups, each waiting for the answer to the one before. Settling
  // 40 times leaves room for the chain to reach 20, where the panel for the advance opens.
  for (int i = 0; i < 40; ++i) Settle();
  EXPECT_EQ(Owned(kGerwin)->heroServerData->lv, 20);
  EXPECT_TRUE(IsOpen("City/HeroEvolutionPanel"));
}

TEST_F(HeroPagesTest, ASkillThatAnAdvanceOpensStaysLockedUntilItsPanelCloses) {
  const EditedCell<std::string_view> levels(
      SkillUpTemplateVODataCenter::GetTemplateVO(100911, true)->SkillUpLevel, "20,40,60");
  Visit(kGerwin);
  Hold("lvupBtnObj", 5);
  Look("advance_skill");
  Tap("HeroEvolutionPanel/sureBtn");
  Frames(45);
  Look("advanced_skill");
  // The cell is looked up once and read again after the panel closes, so the test relies on the
  // page keeping its cells. Until then the lock must stay, although the advance is already made.
  const Node& cell = Find("HeroInfoPanel/skillCells").GetComponent<HeroSkillCells>()->Cell(1)->node();
  EXPECT_TRUE(cell.FindInTree("lockObg")->IsActive());
  Tap("HeroAdvanceSuccessPanel/continue");
  Tap("gearTab");  // as soon as touches count again
  EXPECT_FALSE(cell.FindInTree("lockObg")->IsActive());
}

}  // namespace
}  // namespace game::heroes
