/*
 * Plays the screens of a hero with a player who owns many: levels, advances, stars, bonds, gear,
 * costumes and the card. Tests read and write the hero's record directly, tap through the panels,
 * and compare texts, requests and records. Several let a refusal or a message from the server
 * arrive in the middle of a step, since the panels must neither act on stale data nor celebrate
 * what did not happen. Where a change has to last, the test signs in again and fetches the record
 * anew.
 */
#include "features/heroes/public/hero_screens.h"
#include "data/heroes/hero_queries.h"

#include "battle/view/player_setup.h"
#include "data/bag/bag_data_center.h"
#include "data/equipment/equipment_data_center.h"
#include "data/heroes/hero_card.h"
#include "engine/input.h"
#include "engine/ui/system.h"
#include "features/heroes/gear_choices.h"
#include "features/heroes/rules.h"
#include "framework/ui_context.h"
#include "shell/script_entries.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "widgets/heroes/fate_cells.h"
#include "widgets/heroes/hero_attributes.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/texts/attribute_line.h"

namespace game::heroes {
namespace {

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;
using testing::SizeIs;
using testing::StartsWith;

constexpr int64_t kMarlow = 5023;              // four stars, level 30
constexpr int64_t kBjarni = 5020;              // before an advance
constexpr int64_t kNefra = 5004;               // owns costumes
constexpr int64_t kRajah = 5002;               // has all stars
constexpr int64_t kAldous = 5001;              // before an advance, with a refined artifact
constexpr int32_t kMarlowOfFiveStars = 10285;  // a hero has another id with each star
constexpr std::string_view kInfo = "City/HeroInfoPanel";

class HeroScreensTest : public GameTest {
 protected:
  HeroScreensTest() : GameTest("veteran") {}

  // Gives the live record, so writing to it changes what the panels read without any request. The
  // key must belong to an owned hero, as the result is used unchecked, and the record has to be
  // fetched again after a new sign-in.
  static HeroAttributeBean& Hero(int64_t key) { return *HeroQueries::GetHeroDataByKey(key)->heroServerData; }
  // Opens the first tab and forgets the requests sent by then.
  void Visit(int64_t key) {
    Open(kInfo, {0, key});
    Sent();
  }
  // Opens the chooser of a slot, taps that many cells from the front and confirms.
  void Choose(std::string_view slot, int count) {
    Tap(slot);
    for (int i = 0; i < count; ++i) Tap(Join("heroSuperGrid/listGrid/", i, "/portrait"));
    Tap("sureBtnObj");
  }
  // The request leaves only after a short delay, so time has to pass before its answer can be
  // settled.
  void StarUp() {
    Tap("upStarBtnObj");
    Pass(1.2);
    Settle();
  }
};

TEST_F(HeroScreensTest, AHeroTellsHisAdvancesAndATapExplainsHisClass) {
  Hero(kMarlow).stepLv = 3;
  Visit(kMarlow);
  EXPECT_THAT(Texts("heroName"), ElementsAre(testing::EndsWith("+3")));
  // The name is read before the tap, since the tips must repeat just this text next to the
  // explanation.
  const std::string name = Texts("occuptionLabel").front();
  Tap("occuptionLabel");
  EXPECT_THAT(Texts("ItemDetailTipsPanel"), IsSupersetOf({name, TextOf("HeroTypePromptText4")}));
}

TEST_F(HeroScreensTest, EachQuickTapGainsALevel) {
  Visit(kMarlow);
  const int32_t before = Hero(kMarlow).lv;
  // No tap may get lost while the answer to the one before is still under way: four taps make four
  // levels.
  TapQuickly("lvupBtnObj", 4);
  EXPECT_EQ(Hero(kMarlow).lv, before + 4);
}

TEST_F(HeroScreensTest, BondsShowTheirMembersAsTheyAreAndWhereToGetTheOthers) {
  // This kRajah hides the one at the top: here it is the id of a hero, there the key of an owned
  // one.
  constexpr int32_t kRajah = 10087, kUlric = 10324;
  HeroAttributeBean& rajah = *HeroQueries::GetHeroDataByHeroId(kRajah)->heroServerData;
  const HeroAttributeBean& ulric = *HeroQueries::GetHeroDataByHeroId(kUlric)->heroServerData;
  Visit(rajah.key);
  Tap("bondsTab");
  EXPECT_THAT(Texts("fatePage"), Contains("Active"));
  Tap("fateStuffGrid/member/iconCtrl");
  // The power must be that of the player's own Ulric, written with separators for thousands, and
  // not a value from the table.
  EXPECT_THAT(Texts("HeroAttributePanel"), Contains(Format("{0:N0}", ulric.fightPower)));
  Close("Global/HeroAttributePanel");

  // Clears the finished bonds first, then lets Ulric be taken away. His key is read while the
  // answer is put together, before he is gone.
  rajah.finishFateIds.clear();
  Answer("GC_HeroDecomposeList", Join(R"({"heroDecomposeList": [{"key": )", ulric.key, "}]}"));
  EXPECT_THAT(Texts("fatePage"), Not(Contains("Active")));
  const auto members = Find("fateStuffGrid").GetComponentsInChildren<FateRequiredStuffCtrl>();
  // The first member is Rajah, who is still owned; the second has become a gap.
  EXPECT_TRUE(members[0]->hasGotStuff);
  EXPECT_FALSE(members[1]->hasGotStuff);
}

TEST_F(HeroScreensTest, AHeroGrowsByTapsAndStaysSo) {
  constexpr int32_t kStageNotes = 1001;  // an item that raises levels
  const int32_t attack_before = battle::TowerAttackOf(Hero(kMarlow));
  const int64_t notes_before = BagDataCenter::GetItemNumLongByID(kStageNotes);
  Visit(kMarlow);
  Tap("lvupBtnObj");  // past the cap of a lower star
  EXPECT_THAT(Sent(), ElementsAre("CG_LevelUp_HeroInfo key=5023 isAutomatic=0"));

  Hold("lvupBtnObj", 12);
  // Holding on does not lead past 40, where an advance is due; after it the next hold ends at 60.
  // ASSERT stops here, because the panel tapped next would not be open otherwise.
  ASSERT_EQ(Hero(kMarlow).lv, 40);
  Tap("HeroEvolutionPanel/sureBtn");
  EXPECT_FALSE(IsOpen("City/HeroEvolutionPanel"));
  Tap("HeroAdvanceSuccessPanel/continue");
  Hold("lvupBtnObj", 24);
  ASSERT_EQ(Hero(kMarlow).lv, 60);

  Tap("maxLvUpStarBtn");
  // One hero for the first slot and two for the second are used up by the star.
  Choose("material0", 1);
  Choose("material1", 2);
  StarUp();
  Pass(1.1);
  Tap("HeightStarModelShowPanel/showHeroCtrl");
  Tap("HeroUpgradeSuccessPanel/continue");

  // Measured after the star and before the gear, so that the gain from each can be told apart
  // below.
  const int32_t attack_without_gear = battle::TowerAttackOf(Hero(kMarlow));
  Tap("gearTab");
  Tap("wearBest");
  const int64_t power = Hero(kMarlow).fightPower;

  SignInAgain();
  const HeroAttributeBean& hero = Hero(kMarlow);
  // The star raises the id from 10284 to 10285, while the one advance made here and the power with
  // gear must be what the server kept.
  EXPECT_EQ(std::tuple(hero.heroId, hero.lv, hero.stepLv, hero.fightPower),
            std::tuple(kMarlowOfFiveStars, 60, 1, power));
  EXPECT_THAT(EquipmentDataCenter::GetEquipmentsByHero(kMarlow), SizeIs(4));
  EXPECT_EQ(HeroQueries::GetHeroDataCount(), 39);
  EXPECT_LT(BagDataCenter::GetItemNumLongByID(kStageNotes), notes_before);
  EXPECT_GT(attack_without_gear, attack_before);
  EXPECT_GT(battle::TowerAttackOf(hero), attack_without_gear);
}

TEST_F(HeroScreensTest, ALevelBringsWhatThePagePromised) {
  // Marlow stands for a plain level and Aldous for an advance, which uses another button and asks
  // in a panel first.
  for (const int64_t key : {kMarlow, kAldous}) {
    Visit(key);
    const auto before = Texts("heroAttributes");  // of each attribute its name, and its value now and then
    Tap(key == kAldous ? "specialLvupBtnObj" : "lvupBtnObj");
    if (key == kAldous) {
      // The panel must promise the same values as the page behind it.
      EXPECT_THAT(Texts("HeroEvolutionPanel/propertyObj"), IsSupersetOf(before));
      Tap("HeroEvolutionPanel/sureBtn");
    }
    const auto after = Texts("heroAttributes");
    // The texts come in threes of name, value now and value then. After the step, the value now
    // has to be what was promised: for i = 3, after[4] equals before[5].
    for (const size_t i : {0, 3, 6}) EXPECT_EQ(after.at(i + 1), before.at(i + 2)) << before[i];
  }
}

TEST_F(HeroScreensTest, TheDetailsShowEachValueByWhichTheHeroFights) {
  HeroAttributeBean& hero = Hero(kMarlow);
  // Each field gets a number of its own, so that two lines that show each other's value would be
  // noticed.
  hero.hp = 1011;
  hero.armor = 1012;
  hero.attack = 1013;
  hero.hoktDamage = 1014;
  hero.holyDefense = 1015;
  hero.speed = 1016;
  hero.dodge = 101;
  hero.hit = 102;
  hero.crit = 103;
  hero.critDamage = 104;
  hero.tenacity = 105;
  hero.block = 106;
  hero.rudov = 107;
  hero.suckBlood = 108;
  hero.thorns = 109;
  hero.angerBack = 110;
  hero.doubleHit = 111;
  Visit(kMarlow);
  Tap("switchAttribute");
  // The line for Attack is not the attack field, which is 1013 and appears as Duel Attack, but a
  // value worked out for battle. Rates are kept in hundredths of a percent, so 101 reads 1.01%.
  // The order of the lines is checked too.
  const std::pair<std::string_view, std::string> lines[] = {
      {"Attack", Format("{0:N0}", battle::TowerAttackOf(hero))},
      {"Duel Attack", "1,013"},
      {"Health", "1,011"},
      {"Armour", "1,012"},
      {"Holy Damage", "1,014"},
      {"Holy Defence", "1,015"},
      {"Dodge", "1.01%"},
      {"Accuracy", "1.02%"},
      {"Critical", "1.03%"},
      {"Critical Damage", "1.04%"},
      {"Tenacity", "1.05%"},
      {"Block", "1.06%"},
      {"Pierce", "1.07%"},
      {"Speed", "1,016"},
      {"Life Steal", "1.08%"},
      {"Thorns", "1.09%"},
      {"Mana Recovery", "1.10%"},
      {"Double Strike", "1.11%"}};
  const auto page = UIPanelManagerLocal::Instance().UiRoot()->GetComponentInChildren<HeroAttributeCtrl>();
  std::vector<std::pair<std::string_view, std::string>> shown;  // also below what is in sight
  for (const AttributeLine* line : page->node().GetComponentsInChildren<AttributeLine>())
    shown.emplace_back(line->caption->Text(), line->value->Text());
  EXPECT_THAT(shown, testing::ElementsAreArray(lines));
}

// The panel of a hero steps through the list as it is filtered and sorted, and the first of it has
// no button back. Heroes who leave meanwhile must drop out of the steps.
TEST_F(HeroScreensTest, TheListIsFilteredSortedAndSteppedThrough) {
  Open("City/HeroPanel");
  Tap("camp5");
  EXPECT_THAT(Texts("heroListGrid"), Not(Contains("Aldous")));
  Tap("SortListBtn");
  Tap("SortBtnLv");
  Tap("heroListGrid/listGrid/0/portrait");
  EXPECT_THAT(Texts("theatre"), Contains("Corvo"));
  EXPECT_FALSE(IsShown("btnPrev"));
  Answer("GC_HeroDecomposeList", R"({"heroDecomposeList": [{"key": 5012}]})");  // Kage, who came next
  // With Kage gone the step leads straight to Hesper, who is now the last.
  Tap("btnNext");
  EXPECT_THAT(Texts("theatre"), Contains("Hesper"));
  EXPECT_FALSE(IsShown("btnNext"));
  Answer("GC_HeroDecomposeList", R"({"heroDecomposeList": [{"key": 5018}]})");  // Hesper
  // The hero on show is the one taken away, so the panel has to close by itself.
  EXPECT_FALSE(IsOpen(kInfo));
  // A second tap on the same camp lifts the filter.
  Tap("camp5");
  EXPECT_THAT(Texts("heroListGrid"), Contains("Aldous"));
}

TEST_F(HeroScreensTest, ARefusalEndsAHeldButton) {
  Visit(kMarlow);
  Serve(Serving::Refusing);
  Hold("lvupBtnObj", 4);
  // The button is held for 4 seconds, yet the refusal of the first request must end the repeating.
  EXPECT_THAT(Sent(), SizeIs(1));
}

TEST_F(HeroScreensTest, AHeroFarAheadWaitsForTheOthers) {
  constexpr int64_t kAhead = 5003;
  // The level is written straight into the record. Holding the button then sends nothing and
  // brings an offer to show the way instead.
  Hero(kAhead).lv = 111;
  Visit(kAhead);
  Hold("lvupBtnObj", 3);
  EXPECT_THAT(Sent(), IsEmpty());
  EXPECT_THAT(Texts(), Contains("Show me"));
}

TEST_F(HeroScreensTest, ARefusedAdvanceIsNotCelebratedLater) {
  Visit(kBjarni);
  Tap("specialLvupBtnObj");
  Serve(Serving::Refusing);
  Tap("sureBtn");
  EXPECT_TRUE(IsOpen("City/HeroEvolutionPanel"));
  Serve(Serving::Usual);
  Close("City/HeroEvolutionPanel");
  EXPECT_THAT(Texts("lockBtn"), Contains("Lock"));
  // The lock makes the server send the hero's record again. This must not be taken for the late
  // success of the advance refused above.
  Tap("lockBtn");
  EXPECT_EQ(Hero(kBjarni).lockHero, 1);
  EXPECT_FALSE(IsOpen("City/HeroAdvanceSuccessPanel"));
}

TEST_F(HeroScreensTest, AStarUpNeedsItsMaterialsAndEndsWithThePanel) {
  Visit(kMarlow);
  Tap("starsTab");
  // With empty slots the button must not send anything, which the check at the end covers as well.
  StarUp();
  Choose("material0", 1);
  Choose("material1", 2);
  Tap("upStarBtnObj");
  // Closes the panel within the delay before the request. Waiting 2 seconds shows that it is
  // dropped and not just late.
  Close(kInfo);
  Pass(2);
  EXPECT_THAT(Sent(), Each(Not(StartsWith("CG_Hero_Up_Star"))));
  Visit(kMarlow);
  Tap("gearTab");  // touches count again
}

TEST_F(HeroScreensTest, AHeroWithAllStarsIsAskedForNothing) {
  Visit(kRajah);
  Tap("starsTab");
  // With no star left to gain, the page holds only these two texts and neither slots nor a button.
  EXPECT_THAT(Texts("upgradePage"), ElementsAre(TextOf("Heroes_TopStar"), "Level cap: 120"));
}

TEST_F(HeroScreensTest, AStarIsNotPaidWithHigherHeroesUnasked) {
  Visit(kMarlow);
  Tap("starsTab");
  Choose("material0", 1);
  Choose("material1", 2);
  // Set to 0 after the choice, so that the chosen heroes are surely above him and the question has
  // to come.
  Hero(kMarlow).lv = 0;
  Tap("upStarBtnObj");
  EXPECT_THAT(Texts("UILogPanel"), Contains(HasSubstr("higher level")));
}

TEST_F(HeroScreensTest, AStarUpOutlastsNewsOfOtherHeroesAndShowsItsRefundLast) {
  Visit(kMarlow);
  Tap("starsTab");
  Choose("material0", 1);
  Choose("material1", 2);
  Tap("upStarBtnObj");
  // News without any hero arrives during the delay and must not break off the star-up.
  Answer("GC_HeroDetailedList_Show", R"({"isInit": 0, "showHeroDetailedList": []})");
  Pass(1.2);
  // The refund comes while the new star is still being shown, so it has to be held back until the
  // last panel of the celebration is closed.
  Answer("GC_Sys_Reward",
         R"({"type": 26, "rewardList": [{"rewardKind": 13, "rewardId": 1001, "rewardCount": 90}]})");
  EXPECT_EQ(Hero(kMarlow).heroId, kMarlowOfFiveStars);
  Pass(1.1);
  Tap("HeightStarModelShowPanel/showHeroCtrl");
  EXPECT_FALSE(IsOpen("Global/CommonRewardPanel"));
  Tap("HeroUpgradeSuccessPanel/continue");
  EXPECT_TRUE(IsOpen("Global/CommonRewardPanel"));
}

TEST_F(HeroScreensTest, AStarGainedInTheWorkshopIsCelebratedOnlyThere) {
  Visit(kMarlow);
  Tap("starsTab");
  // The workshop lies above the hero's page, which is still open underneath and gets the same news
  // of the star.
  Open("City/HeroCompoundPanel", {0});
  Answer("GC_HeroDetailedList_Show",
         R"({"isInit": 0, "showHeroDetailedList": [{"key": 5023, "heroId": 10285, "lv": 30}]})");
  ASSERT_EQ(Hero(kMarlow).heroId, kMarlowOfFiveStars);
  EXPECT_FALSE(IsOpen("City/HeightStarModelShowPanel"));
}

TEST_F(HeroScreensTest, MaterialHeroesAreSentByTheirId) {
  // Adds a hero with the key 1, the same number that the first material unit has, so the two can
  // be mixed up if only keys are compared.
  Answer("GC_HeroDetailedList_Show",
         R"({"isInit": 1, "showHeroDetailedList": [{"key": 1, "heroId": 10015, "lv": 1}]})");
  constexpr int64_t kSpareAldous = 5037;
  Visit(kSpareAldous);
  Tap("starsTab");
  Choose("material0", 1);  // whose key is also that of the first material unit
  // The slot has room for two, so the third tap brings the message. Two units remain and are sent
  // as 41 twice, by their material and not by their keys.
  Choose("material1", 3);
  EXPECT_THAT(Texts(), Contains("You have chosen enough."));
  StarUp();
  EXPECT_THAT(Sent(), Contains(testing::ContainsRegex("CG_Hero_Up_Star.*material3Keys[^0-9]*41[^0-9]*41")));
}

TEST_F(HeroScreensTest, GearIsWornAndTakenOffInTheChooser) {
  constexpr std::string_view kChooser = "City/HeroChooseEquimentPanel";
  constexpr int32_t kWeapon = 1, kOrnament = 5;  // places for gear
  const int32_t bare = Hero(kMarlow).attack;
  // The place, a piece that is not given, and the hero who is to wear it. The third entry is used
  // again below for the ornament.
  const Args args = {kWeapon, nullptr, HeroQueries::GetHeroDataByKey(kMarlow)};
  Open(kChooser, args);
  Tap("btnZhuangBei");
  EXPECT_FALSE(IsOpen(kChooser));
  EXPECT_GT(Hero(kMarlow).attack, bare);
  Open(kChooser, args);
  Tap("btnXieXia");
  // Taking the weapon off must bring back the exact value from before.
  EXPECT_EQ(Hero(kMarlow).attack, bare);

  const int32_t with_ornament = Hero(kAldous).attack;
  Open(kChooser, {kOrnament, nullptr, args[2]});
  // The second cell is the ornament that Aldous wears. Putting it on Marlow takes it from him, so
  // one attack rises and the other falls.
  Tap("grid/listGrid/1");
  Tap("btnZhuangBei");
  EXPECT_GT(Hero(kMarlow).attack, bare);
  EXPECT_LT(Hero(kAldous).attack, with_ornament);
}

TEST_F(HeroScreensTest, ARefinedPieceShowsWhatAllItsGradesGive) {
  const auto weapons = BagDataCenter::GetEquipsInBag(1);
  const auto blade = std::ranges::find(weapons, "gear_sovereign_weapon",
                                       [](const auto& piece) { return piece->equipTemplateVO->nameID; });
  const int64_t key = (*blade)->Key();
  // The shown value adds up the grades already finished: at grade 1 with 120 it is 100 + 120 =
  // 220, out of 220. At grade 2 with 0 the sum stays 220, and the limit grows to 360.
  for (const auto& [grade, value, shown] :
       {std::tuple(0, 50, "50 / 100"), {1, 120, "220 / 220"}, {2, 0, "220 / 360"}}) {
    Answer("GC_Equip_SuccinctInfo", Join(R"({"equipFinishSuccinctList": [{"key": )", key, R"(, "grade": )",
                                         grade, R"(, "curValue1": )", value, "}]}"));
    const auto choices = GearChoicesOf(*HeroQueries::GetHeroDataByKey(kMarlow), 1);
    EXPECT_EQ((*std::ranges::find(choices, key, &GearChoice::key))->refine_lines.at(0).value, shown);
  }
}

TEST_F(HeroScreensTest, ACostumeWhoseTimeIsUpIsAskedForAgain) {
  Answer("GC_Update_Skin_Info",
         R"({"skinDataList": [{"skinKey": 8603, "skinId": 66004, "skinType": 4, "limitTime": 4000}]})");
  Sent();
  // Goes past the costume's limit, whereupon the client has to ask for it by itself.
  Pass(6);
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_Update_Skin skinKey=8603")));
}

TEST_F(HeroScreensTest, AHiddenLookIsHiddenInListsToo) {
  Visit(kNefra);
  Tap("skinsTab");
  HeroPortraitCtrl& portrait = *Find("skinPage/grid/0").GetComponentInChildren<HeroPortraitCtrl>();
  // Sets the portrait anew and returns the name of its picture as a string of its own, so that it
  // can be compared after later changes.
  const auto picture = [&] {
    portrait.SetPortrait(*HeroQueries::GetHeroDataByKey(kNefra));
    Settle();
    return std::string(portrait.heroIcon->node().GetComponent<UISprite>()->SpriteName());
  };
  const std::string own = picture();
  Tap("wearBtn");
  EXPECT_NE(picture(), own);
  Tap("showBtn");
  // The costume is still worn, but hidden, and the portrait has to follow the look and not the
  // wearing.
  EXPECT_EQ(picture(), own);
}

TEST_F(HeroScreensTest, ACostumeIsWornFromEitherScreen) {
  constexpr int32_t kFirstCostume = 66003, kSecondCostume = 66004;
  Visit(kNefra);
  Tap("skinsTab");
  Tap("wearBtn");
  EXPECT_EQ(Hero(kNefra).skinId, kFirstCostume);
  Open("City/HeroSkinPanel", {HeroQueries::GetHeroDataByKey(kNefra)});
  // Picks the second costume in the separate panel, which replaces the one put on in the hero's
  // page.
  Tap("skinList/listGrid/1");
  Tap("btnDress");
  SignInAgain();
  EXPECT_EQ(Hero(kNefra).skinId, kSecondCostume);
}

// A costume is owned once, and both heroes called Aldous could wear it. The second one is turned
// away with a message and keeps 0 as his costume.
TEST_F(HeroScreensTest, ACostumeFitsOneOfTwoNamesakes) {
  constexpr int64_t kOtherAldous = 5037;
  Visit(kAldous);
  Tap("skinsTab");
  Tap("wearBtn");
  Close(kInfo);
  Visit(kOtherAldous);
  Tap("skinsTab");
  Tap("wearBtn");
  EXPECT_THAT(Texts(), Contains("Another Aldous wears it"));
  EXPECT_EQ(Hero(kOtherAldous).skinId, 0);
}

// Scripts and tables know the panels by these lists.
TEST_F(HeroScreensTest, ACardOpensWithAllThatTellsOfAHero) {
  const auto hero = HeroQueries::GetHeroDataByKey(kMarlow);
  const int32_t kind = hero->heroTmpl->heroID;
  // The first number tells how to read the rest: 0 takes the hero's id times 100, for this hero
  // 1028400, 1 takes the id with extras that may be missing, 2 an owned hero, and 4 just the
  // record.
  const Args lists[] = {{0, kind * 100},  {1, kind}, {1, kind, nullptr},       {1, kind, "66003"},
                        {1, kind, 40, 3}, {2, hero}, {4, hero->heroServerData}};
  for (const Args& list : lists) {
    Open("Global/HeroAttributePanel", list);
    EXPECT_THAT(Texts("HeroAttributePanel"), Contains(HasSubstr(TextOf(hero->heroTmpl->nameType))));
    // Closed after each round, so that the next list is read by a newly opened card.
    Close("Global/HeroAttributePanel");
  }
  Open("City/HeroStaticShowPanel", {MakeShared<RowArgument>(*hero->heroTmpl)});  // a row is as good as its id
  EXPECT_THAT(Texts("HeroStaticShowPanel"), Contains(HasSubstr(TextOf(hero->heroTmpl->nameType))));
}

TEST_F(HeroScreensTest, ASkillOnAHerosCardOpensItsBookInFront) {
  ShowHeroCard(10015, 40);
  Settle();
  Tap("battleSkills/skill");
  // The tap has to reach the button of the book itself, which lies over the card that opened it.
  Tap("HeroSkillBook/closeButton");
  EXPECT_FALSE(IsOpen("City/HeroSkillBook"));
}

}  // namespace
}  // namespace game::heroes
