/*
 * Checks rules worked out from the heroes and the template tables: skills, values, growth, resets,
 * fates, rebirth, and the teams of the game modes. A test loads the table rows it needs, fills the
 * store through server answers and asks the rule, often again after changing one thing, so the
 * order of steps within a test matters. Answers add up: a hero with a new key joins the earlier
 * ones, and one with a known key updates that hero.
 */
#include <gmock/gmock.h>

#include "data/bag/bag_data_center.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_fates.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_rebirth.h"
#include "data/heroes/hero_skills.h"
#include "data/heroes/hero_values.h"
#include "data/resonance/resonance_crystal.h"
#include "data/retrieve/retrieve_data_center.h"
#include "data/retrieve/returns.h"
#include "data/role/role_data_center.h"
#include "enums/red_points.h"
#include "protocol/arena.h"
#include "protocol/bag_info.h"
#include "protocol/war.h"
#include "support/heroes.h"

namespace game {
namespace {

using testing::ElementsAre;
using HeroRulesTest = HeroStoreTest;
using FormationTest = HeroStoreTest;

// Kinds of rewards, as EItemType.
constexpr int32_t kGold = 1, kItem = 8, kPieces = 10, kHero = 11;

// Copies the shared entries into plain values, so that lists are compared by content and not by
// pointer. The list must not be null.
std::vector<Reward> PlainRewards(const Shared<RewardDataList>& list) {
  std::vector<Reward> rewards;
  for (const auto& reward : *list)
    rewards.push_back({reward->rewardKind, reward->rewardId, reward->rewardCount});
  return rewards;
}

TEST_F(HeroRulesTest, SkillsFollowTheLevelAndRingsInTheTablesEnd) {
  // Skill 1 leads over 2 and 3 to 4, where a 0 ends the chain, but 5 and 6 name each other as
  // successor. A walk along nextLevelSkillId therefore needs an end of its own, or it would run
  // forever.
  Tables({{"HeroSkillTemplateVO", "heroID,skill1,skillPVP2\n10,1,5\n11,1,5\n12,1,5\n"},
          {"SkillUpTemplateVO", "SkillId1,SkillUpLevel\n1,\"10,20,30\"\n5,\"0,15\"\n"},
          {"SkillTemplateVO", "skillId,nextLevelSkillId\n1,2\n2,3\n3,4\n4,0\n5,6\n6,5\n"}});
  // A step of 10 means that the level must exceed 10, so the skill is closed at 10 and open at 11.
  EXPECT_FALSE(HeroSkills::IsHeroSkillOpen(10, 10, 1));
  EXPECT_TRUE(HeroSkills::IsHeroSkillOpen(10, 11, 1));
  EXPECT_FALSE(HeroSkills::IsHeroSkillOpen(10, 99, 8));
  EXPECT_EQ(HeroSkills::GetSkillOpenLv(10, 1), 11);
  // The level after 20 passes the second step of 10, 20, 30 and so yields the chain's second
  // skill. The level after 15 passes none.
  EXPECT_EQ(HeroSkills::GetNextLvCanOpenSkill(20, 1), 2);
  EXPECT_FALSE(HeroSkills::GetNextLvCanOpenSkill(15, 1));
  EXPECT_EQ(HeroSkills::GetLvUpSkillID(15, 1), 4);
  const auto opened = HeroSkills::GetHeroDifOpenSkill(10, 15);
  EXPECT_EQ(std::tie(opened.openSkillId, opened.openSkillIndex, opened.pvx), std::tuple(6, 2, 2));
  EXPECT_EQ(HeroSkills::GetSkillIDBeforLvUp(12, 6), 5);
  EXPECT_EQ(HeroSkills::GetSkillIDBeforLvUp(12, 77), 0);
  EXPECT_THAT(HeroQueries::GetReincarnationList(11), ElementsAre(10, 20));
}

TEST_F(HeroRulesTest, ComputesTowerAttackAndPower) {
  Constants().hpdefcorrect = 3;
  Constants().criticaldamagecorrect = 500;
  Constants().fightpowercorrect = 7;
  Tables({{"GrowupLvTemplateVO", "LvID,KXattackUp,hpUp\n5,1250,5000\n"}});
  const Bean owned = Hero(1, 10), lent = Hero(2, 10);
  owned->kxAttack = lent->kxAttack = 9;
  lent->sourceId = kLabyrinthHeroSource;
  ReceiveHeroes({owned, lent});
  // Of hero 10 at step 0 and level 5: as a row alone, as an own hero, and as one lent for the labyrinth.
  EXPECT_EQ(HeroValues::GetHeroKXAttack(10, 0, 5, 0, true), 113);
  // An own hero's kxAttack from the server is added to the row's value, 113 + 9 = 122. For the
  // lent hero the server's 9 stands alone.
  EXPECT_EQ(HeroValues::GetHeroKXAttack(10, 0, 5, 1, true), 122);
  EXPECT_EQ(HeroValues::GetHeroKXAttack(10, 0, 5, 2, true), 9);

  const auto shown = HeroValues::MakeHeroStaticShowData(10, 5);
  EXPECT_EQ(shown->FightPower, 4500 / 7);
  // Raising the critical damage adds 500 to the sum before it is divided: 4500 / 7 gives 642 and
  // 5000 / 7 gives 714, both cut to whole numbers.
  shown->critDamage = 25000;
  EXPECT_EQ(HeroValues::GetHeroPower(shown), 5000 / 7);
}

TEST_F(HeroRulesTest, ALevelUpNeedsMaterialsAndLightsTheCityWhileItCanBePaid) {
  Tables({{"heroLimitTemplateVO", "id,levelLimit\n30000,3\n"},
          {"ItemTemplateVO", "itmeID\n1001\n1002\n"},
          {"heroExpTemplateVO",
           "lv,materialType,materialID,material,spendMoney,materialType2,materialID2,material2\n"
           "1,8,1001,5,10,,,\n2,8,1001,5,20,8,1002,1\n3,8,1001,1,1,,,\n"}});
  GC_Show_ItemBagInfo_List_Msg bag;
  bag.bagType = BagDataCenter::Item;
  for (const int32_t id : {1001, 1002}) {
    auto& stack = *bag.showItemBagList->emplace_back(MakeShared<ItemBagInfo>());
    stack.key = stack.itemId = id;
    stack.count = 5;
  }
  Receive(bag);
  ReceiveHeroes({Hero(1, 10, 1), Hero(2, 10, 2), Hero(3, 10, 3)});
  const auto can = [](int64_t key) { return HeroGrowth::CouldLevelUp(HeroQueries::GetHeroDataByKey(key)); };
  // 19 gold pays hero 1's 10 but not hero 2's 20. Hero 3 could pay the 1 of its row, yet stands at
  // the limit of level 3.
  RoleDataCenter::Resources().gold = 19;
  EXPECT_THAT((std::array{can(1), can(2), can(3)}), ElementsAre(true, false, false));

  const auto is_lit_with = [](int64_t gold) {
    RoleDataCenter::Resources().gold = gold;
    HeroDots::CheckMainCityHeroRP();
    return IsDotLit(EmRedPointType::MainCityHeroRedPoint);
  };
  CommonFormation::Receive(CommonFormation::ConvertTag(CommonFormation::BattleFormationTag),
                           std::array<int64_t, 2>{1, 2});
  EXPECT_TRUE(is_lit_with(20));
  // Hero 1 could still pay its 10 here, but that does not keep the dot lit; it goes out below hero
  // 2's price of 20.
  EXPECT_FALSE(is_lit_with(19));
  // Lit again first, so that the empty team is what puts the dot out.
  EXPECT_TRUE(is_lit_with(20));
  CommonFormation::Receive(CommonFormation::ConvertTag(CommonFormation::BattleFormationTag), {});
  EXPECT_FALSE(is_lit_with(20));

  // Level 3 was reached by paying rows 1 and 2: 5 + 5 of item 1001, 10 + 20 gold and 1 of item
  // 1002. Row 3 is the price of the next level and is not returned. Equal rewards are summed where
  // they first occur.
  EXPECT_THAT(PlainRewards(ReturnsOfReset(3)), ElementsAre(Reward{kHero, 10, 1}, Reward{kItem, 1001, 10},
                                                           Reward{kGold, 1, 30}, Reward{kItem, 1002, 1}));
  EXPECT_FALSE(ReturnsOfReset(99));
}

TEST_F(HeroRulesTest, AResetGivesBackTheLevelsThatWerePaidAndNoneThatTheCrystalLends) {
  Tables({{"heroExpTemplateVO", "lv,materialType,materialID,material\n1,8,1001,5\n2,8,1001,7\n"},
          {"crystalConsTemplateVO", "id,heroNum,positionNum,spend\n1,3,1,2|0|50\n"},
          {"crystalPositionTemplateVO", "id,parameter1,parameter2,key\n1,,,\n"}});
  const Bean trained = Hero(1, 10, 3), lent = Hero(2, 10, 3);
  // Hero 2 shows level 3 but was itself raised to 2; the rest is lent by its place in the crystal.
  lent->originalLv = 2;
  ReceiveHeroes({trained, lent});
  GC_Show_Crystal_Info_Msg crystal;
  crystal.posNum = 1;
  auto& slot = *crystal.crystalPosList->emplace_back(MakeShared<CrystalPos>());
  slot.crystalPos = 1;
  slot.heroKey = 2;
  Receive(crystal);
  // Hero 1 gets back 5 + 7 = 12, hero 2 the 5 that took it from level 1 to 2. The table names no
  // gold price, so no gold entry appears.
  for (const auto& [key, notes] : {std::pair{1, 12}, {2, 5}})
    EXPECT_THAT(PlainRewards(ReturnsOfReset(key)),
                ElementsAre(Reward{kHero, 10, 1}, Reward{kItem, 1001, notes}));
}

TEST_F(HeroRulesTest, AStarUpTakesOnlyFreeHeroesAndMaterialUnits) {
  // Place 2 names hero 10, and place 3 takes one of type 1 with star 30000, which hero 3 fills at
  // first.
  Tables({{"formulaTemplateVO",
           "ID,formulaType,indexType,heroID1,heroID2,heroNum2,heroType3,heroStar3,heroNum3\n"
           "1,1,1,10,10,1,1,30000,1\n"},
          {"materialHeroTemplateVO", "id,campType,star\n5,1,30000\n"}});
  const auto can = [] { return HeroGrowth::CouldUpStar(HeroQueries::GetHeroDataByKey(1)); };
  ReceiveHeroes({Hero(1, 10), Hero(2, 10), Hero(3, 30)});
  EXPECT_TRUE(can());
  CommonFormation::Receive(CommonFormation::ConvertTag(CommonFormation::HangUpFormationTag),
                           std::array<int64_t, 1>{3});
  EXPECT_FALSE(can());
  // Unit 5 replaces the busy hero 3. Units and heroes are numbered separately, so an equal key
  // must not rule the unit out as if it were the main hero.
  GC_Update_Hero_Material_Msg unit;  // its key is 1, as the main hero's is
  unit.heroMaterialInfo->heroMaterialId = 5;
  unit.heroMaterialInfo->count = 1;
  Receive(unit);
  EXPECT_TRUE(can());
  // Place 2 asks for hero 10 by name, so once the spare one is locked, unit 5 cannot stand in for
  // it.
  HeroQueries::GetHeroDataByKey(2)->heroServerData->lockHero = 1;
  EXPECT_FALSE(can());
}

TEST_F(HeroRulesTest, AHighStarWaitsForOtherHeroesOfManyStars) {
  // Hero 10 becomes 11, which has two rows: the one of type 1 names hero 10 itself, the one of
  // type 2 asks for three heroes with star 50000.
  Tables({{"HeroTemplateVO",
           "heroID,baseheroID,star,campType,canStar,nextStar\n10,10,60000,1,1,11\n30,30,50000,2,0,0\n"},
          {"formulaTemplateVO",
           "ID,heroID,formulaType,indexType,heroID1,needType1,needStar1,needNum1\n"
           "1,11,1,1,10,0,0,0\n2,11,2,1,10,0,50000,3\n"}});
  const auto can = [] { return HeroGrowth::CouldUpStar(HeroQueries::GetHeroDataByKey(1)); };
  ReceiveHeroes({Hero(1, 10), Hero(2, 30)});
  EXPECT_FALSE(can());
  // Now there are three, the main hero at 60000 included. Hero 30 counts although it is of another
  // camp than hero 10.
  ReceiveHeroes({Hero(3, 30)});
  EXPECT_TRUE(can());
}

TEST_F(HeroRulesTest, AwakeningNeedsNamedMaterialsAndSpareHeroes) {
  Tables(
      {{"HeroTemplateVO", "heroID,baseheroID,star,reincarnationhero\n10,10,30000,20\n300,300,10000,0\n"},
       {"GrowupAwakenVO", "heroID,Material1,Material2,Material3,Material4,Material5\n10,300,300,300,1,1\n"}});
  const auto can = [] { return HeroGrowth::CouldAwaken(HeroQueries::GetHeroDataByKey(1)); };
  ReceiveHeroes({Hero(1, 10), Hero(2, 300)});
  EXPECT_FALSE(can());
  // The 300 alone was not enough; a second hero 10 completes the materials.
  ReceiveHeroes({Hero(3, 10)});
  EXPECT_TRUE(can());
  // Key 2 turns into a hero 10, so there are still three heroes but the named 300 is gone.
  ReceiveHeroes({Hero(2, 10)});
  EXPECT_FALSE(can());
}

TEST_F(HeroRulesTest, FatesBindHeroesAndEquipment) {
  // A cell may name several heroes, as 10|11 does, and 0 or an empty cell names none.
  Tables({{"StoryTemplateVO", "ID,heroID1,heroID2,equipID3\n101,10|11,30,0\n102,10,,7\n"}});
  const auto hero = MakeShared<HeroData>(Hero(1, 10));
  hero->heroServerData->finishFateIds = "102";
  const FateList fates = HeroFates::GetFateDatList(hero);
  EXPECT_FALSE(fates.At(0)->hasGot);
  EXPECT_TRUE(fates.At(1)->hasGot);
  // Fate 101 gives 10, 11 and 30, and fate 102 gives 10 again. Repeats are kept, and so is the
  // hero asked about.
  EXPECT_THAT(HeroFates::HeroesBoundTo(10), ElementsAre(10, 11, 30, 10));
  EXPECT_TRUE(HeroFates::IsBoundToEquipment(10, 7));
  // The 0 in fate 101 must not count as equipment with the id 0.
  EXPECT_FALSE(HeroFates::IsBoundToEquipment(10, 0));
}

TEST_F(HeroRulesTest, RebirthPricesStartedUnitsAndForgetsAnUntickedHero) {
  constexpr int32_t kFirstForm = 20, kGrown = 21;
  Tables(
      {{"HeroRetrieveConsTemplateVO", "id,unitCoolTime,unitConsumeNum\n1,3600000,20\n"},
       {"HeroTemplateVO",
        "heroID,baseheroID,star,campType,heroQuality\n12,10,50000,1,1\n20,20,60000,2,3\n21,20,70000,2,3\n"}});
  // Each started unit of 3600000 costs 20: 1 and 3600000 lie in the first unit, while 3600001
  // starts the second and costs 40.
  EXPECT_EQ(HeroRebirthControl::GetConsumeDiamond(1), 20);
  EXPECT_EQ(HeroRebirthControl::GetConsumeDiamond(3600000), 20);
  EXPECT_EQ(HeroRebirthControl::GetConsumeDiamond(3600001), 40);

  const Bean target = Hero(3, kGrown);
  target->isTrial = 2;
  // Left out are key 2, a 12 with star 50000, key 3, which has isTrial set, and key 5, whose form
  // is its own base. The other two come with the higher level first.
  ReceiveHeroes({Hero(1, kGrown, 5), Hero(2, 12, 9), target, Hero(4, kGrown, 6), Hero(5, kFirstForm, 7)});
  EXPECT_THAT(KeysOf(HeroRebirthControl::GetHeroRebirthList(0)), ElementsAre(4, 1));

  const auto entry = MakeShared<ItemInfo>();
  entry->heroKey = 4;
  HeroRebirthControl::AddItem(entry);
  // The removal is asked for with a copy, so entries have to be matched by content and not by
  // pointer.
  HeroRebirthControl::RemoveItem(MakeShared<ItemInfo>(*entry));
  EXPECT_FALSE(HeroRebirthControl::IsContain(entry));
}

TEST_F(HeroRulesTest, OnlyFragmentsReplaceTheirEntryInTheSplitList) {
  for (const auto& [kind, id, count] :
       {Reward{kPieces, 1, 5}, {kHero, 2, 1}, {kPieces, 1, 7}, {kHero, 2, 3}}) {
    const auto entry = MakeShared<ItemInfo>();
    entry->itemType = kind;
    entry->itemId = id;
    entry->count = count;
    RetrieveDataCenter::AddToSplitList(entry);
  }
  // The 7 pieces replace the 5 instead of adding to them, while hero 2 gets a second entry, which
  // makes three. The count by id is that of the first match, so hero 2 gives 1.
  EXPECT_EQ(RetrieveDataCenter::GetSplitList().size(), 3u);
  EXPECT_EQ(RetrieveDataCenter::GetCountFromSplitListById(1), 7);
  EXPECT_EQ(RetrieveDataCenter::GetCountFromSplitListById(2), 1);
}

TEST_F(FormationTest, SavingSendsWhatTheModeNeeds) {
  using F = CommonFormation;
  ReceiveHeroes({Hero(11, 10, 1, 100), Hero(13, 20, 1, 50)});
  const F::Keys team{11, F::kEmptySlot, 13};
  // Marked as sent by its mode, the save makes no request of its own.
  F::SaveFormation(F::CrossArenaFightFormationTag_2, team, F::SentBy::ItsMode);
  EXPECT_TRUE(requests.sent.empty());
  F::SaveFormation(F::PVPFormaionTag_EliteCopy, team);
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Change_Battle_Array"));
  EXPECT_EQ(F::GetFormation(F::PVPFormaionTag_NormalPVP), team);  // as the next login brings it

  F::SaveFormation(F::BattleFormationTag, team);
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Arena_Embattle_Hero", "CG_Change_Battle_Array"));
  // The body begins with the converted tag and the number of slots, in which the empty one counts.
  // Power and hero number skip it: 100 + 50 = 150, from 2 heroes.
  WireReader change(requests.last_body);
  EXPECT_EQ(change.Read<int32_t>(), F::ConvertTag(F::BattleFormationTag));
  EXPECT_EQ(change.Read<int32_t>(), 3);  // slots
  EXPECT_EQ(F::GetFormationPower(F::BattleFormationTag), 150);
  EXPECT_EQ(F::GetFormationNum(F::BattleFormationTag), 2);

  F::SaveFormation(F::BattleFormationTag, F::Keys{11});
  // A refused save has to leave the earlier team, not the single 11.
  RefuseLastRequest();
  EXPECT_EQ(F::GetFormation(F::BattleFormationTag), team);

  GC_HeroDecomposeList_Msg split;
  split.heroDecomposeList->emplace_back(MakeShared<HeroDecompose>())->key = 13;
  Receive(split);
  EXPECT_EQ(F::GetFormationNum(F::BattleFormationTag), 1);
}

TEST_F(FormationTest, SomeModesFallBackToTheCampaignsTeam) {
  using F = CommonFormation;
  const auto receive = [&](F::Tag tag, F::Keys keys) {
    GC_Init_Battle_Array_Msg answer;
    answer.battleType = F::ConvertTag(tag);
    *answer.heroKeys = std::move(keys);
    Receive(answer);
  };
  ReceiveHeroes({Hero(1, 10, 1, 100), Hero(2, 20)});
  receive(F::BattleFormationTag, {1});
  // The daily instance has no team yet, so the campaign's stands in and its power of 100 is the
  // total. Load does not fall back and finds nothing, and the hang-up tag has no substitute.
  EXPECT_EQ(F::LoadFormation(F::DailyInstanceTag), F::Keys{1});
  EXPECT_EQ(F::totalPower(), 100);
  EXPECT_FALSE(F::Load(F::DailyInstanceTag));
  EXPECT_FALSE(F::LoadFormation(F::HangUpFormationTag));
  receive(F::DailyInstanceTag, {2});
  EXPECT_EQ(F::LoadFormation(F::DailyInstanceTag), F::Keys{2});
  receive(F::DailyInstanceTag, {F::kEmptySlot});  // whose only hero is gone
  EXPECT_EQ(F::LoadFormation(F::DailyInstanceTag), F::Keys{1});
  // The elite copy takes the campaign's team while there is no normal PVP team, and that one as
  // soon as it arrives.
  EXPECT_EQ(F::LoadFormation(F::PVPFormaionTag_EliteCopy), F::Keys{1});
  receive(F::PVPFormaionTag_NormalPVP, {2});
  EXPECT_EQ(F::LoadFormation(F::PVPFormaionTag_EliteCopy), F::Keys{2});
  // The daily instance's own team still has no hero, so with the campaign's empty too there is
  // nothing to fall back on.
  receive(F::BattleFormationTag, {});
  EXPECT_FALSE(F::LoadFormation(F::DailyInstanceTag));
}

TEST_F(FormationTest, KeepsAHaloForEachSide) {
  Tables({{"HeroTemplateVO", "heroID,baseheroID,campType\n1,1,1\n2,2,1\n5,5,5\n"},
          {"AuroraTemplateVO", "ID,campNum,darkNum,auroraIcon\n1,2,\"1,3\",halo\n2,,,blank\n"}});
  // Heroes 1 and 2 are the two of one camp that row 1 asks for, and hero 5 counts as its one dark
  // hero, hence the ending 01. The blank row 2 must not match the other side's lone hero, and
  // checking that side must not disturb the first result.
  CommonFormation::CheckHaloEffectID(std::array{1, 2, 5}, true);
  EXPECT_FALSE(CommonFormation::CheckHaloEffectID(std::array{1}, false));
  EXPECT_EQ(CommonFormation::GetAuroraIcon(true), "halo_dark01");
  EXPECT_EQ(CommonFormation::GetAuroraIcon(false), "");
}

// By slot, behind an unused entry: 0 empty, 1 can take a hero, 2 occupied, 3 locked.
TEST(FormationSlots, AreOfferedWhileHeroesAreSpare) {
  std::vector<Shared<ArenaEmbattleInfo>> formation;
  for (const int32_t slot : {1, 2, 4}) formation.emplace_back(MakeShared<ArenaEmbattleInfo>())->index = slot;
  // Five heroes with three placed leave two spare, enough for slots 3 and 5. Slot 6 lies past the
  // five open ones.
  EXPECT_THAT(HeroDots::SlotStates(formation, 6, 5, 5), ElementsAre(0, 2, 2, 1, 2, 1, 3));
  // The one spare hero is used up by slot 3. The free slots after it read 0, even slot 6, which
  // was locked above.
  EXPECT_THAT(HeroDots::SlotStates(formation, 6, 5, 4), ElementsAre(0, 2, 2, 1, 2, 0, 0));
  // The result ends at the second slot, so the entry for slot 4 has to be ignored.
  EXPECT_THAT(HeroDots::SlotStates(formation, 2, 5, 3), ElementsAre(0, 2, 2));
}

}  // namespace
}  // namespace game
