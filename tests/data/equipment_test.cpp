/*
 * Checks equipment from the bag to the hero: the stats of worn pieces, advice on better ones,
 * strengthening, refining, talents and their red dots. The fixture loads one small set of tables
 * that the tests share, and the expected numbers are worked out from those rows. Server messages
 * fill the stores, after which the tests query the stores or a strengthening screen built on them.
 * Dots are worked out late, so they have to be flushed before they are read.
 */
#include <gmock/gmock.h>

#include "data/bag/refine.h"
#include "data/dots/dots.h"
#include "data/equipment/equipment_data_center.h"
#include "data/equipment/strengthen.h"
#include "data/heroes/hero_values.h"
#include "data/role/role_data_center.h"
#include "data/talents/equip_gifts_data_center.h"
#include "framework/ui_context.h"
#include "support/heroes.h"
#include "support/stores.h"

namespace game {
namespace {

using testing::ElementsAre;

// With kPieceSet an unknown key is added and a known one is updated in place; with kPieceRemoved
// an unknown key is ignored.
constexpr int64_t kPieceSet = 1, kPieceRemoved = 2;
constexpr int32_t kOwn = 0, kOfAnotherPlayer = 1;  // whose talents the server tells

struct EquipmentTest : HeroStoreTest {
  using Center = EquipmentDataCenter;
  struct Piece {
    int64_t key;
    int32_t id, level = 0;
    int64_t hero = 0;
    int32_t camp = 0;
  };
  // Shares such as starAdd and countryAdd count in ten-thousandths, so 500 means 5%. In the money
  // table, spendExe is what a level takes to complete, and spendMoney is what a piece of that
  // grade and level is worth as material.
  EquipmentTest() {
    LoadTables({{"HeroTemplateVO", "heroID,heroType,campType\n7,11,2\n"},
                {"EquipmentTemplateVO",
                 "equipID,grade,maxStar,equipType,career,starAdd,attack,KXattack,countryAdd\n"
                 "1,1,9,1,11,\"500,700\",1000,200,333\n2,2,9,1,11,,2000,0,0\n3,3,9,1,22,,9000,0,0\n"
                 "4,4,9,1,22,,1,0,0\n5,1,9,2,11,,0,150,333\n"},
                {"EquipmentMoneyTemplateVO",
                 "ID,weaponsGrade,theLevel1,spendMoney,spendExe\n"
                 "1,1,0,40,100\n2,1,1,90,200\n3,1,2,0,300\n4,2,0,0,1\n5,3,0,500,1\n"},
                {"SuccinctTemplateVO", "equipID,succinct1,limit1,succinct2,limit2\n1,5,1,6,750\n"},
                {"SuccinctslimitTemplateVO", "ID,succinctStagelimit\n1,2000\n2,4000\n3,6000\n4,8000\n"},
                {"talentTemplateVO",
                 "id,pro1,type1,value1,show1,number1,number2,nType1,itemId1,num1\n"
                 "1,1,1,300,1,8,9,1,0,500\n2,1,1,200,1,9,0,1,0,500\n3,1,1,0,1,0,0,8,104,3\n"},
                {"talentTypeTemplateVO", "id,limit,group\n1,5,1\n2,5,1\n3,5,2\n"},
                {"ItemTemplateVO", "itmeID\n104\n"}});
    Constants().equipMoneyRate = 5;
    Constants().legendQuality = 3;
    LoadRole();
    // The hero is built from a record of his own and is not in the hero store until a test passes
    // that record to ReceiveHeroes.
    const auto record = MakeShared<HeroAttributeBean>();
    record->key = 70;
    record->heroId = 7;
    record->lv = 1;
    hero = HeroData(record);
  }
  static auto Records(std::vector<Piece> pieces) {
    const auto records = MakeShared<List<Shared<EquipInfoNData>>>();
    for (const Piece& piece : pieces) {
      auto& record = *records->emplace_back(MakeShared<EquipInfoNData>());
      record.equipKey = piece.key;
      record.equipId = piece.id;
      record.strengLv = piece.level;
      record.heroKey = piece.hero;
      record.equipCamp = piece.camp;
    }
    return records;
  }
  void Own(std::vector<Piece> pieces) {
    Stores::Receive<GC_Show_Equip_Info_Msg>([&](auto& answer) { answer.equipInfoList = Records(pieces); });
  }
  void Change(int64_t how, std::vector<Piece> pieces) {
    const auto change = MakeShared<UpdateEquipInfoNData>();
    change->operType = how;
    change->equipInfoNDataList = Records(pieces);
    Stores::Receive<GC_Update_Equip_Info_Msg>(
        [&](auto& answer) { answer.updateEquipInfoList = ListOf({change}); });
  }
  void Talents(int32_t whose, std::vector<int32_t> levels) {
    Stores::Receive<GC_Show_Equip_Talent_Msg>([&](auto& answer) {
      answer.type = whose;
      answer.equipTalentList = MakeShared<List<Shared<EquipTalentData>>>();
      for (const int32_t level : levels) {
        auto& talent = *answer.equipTalentList->emplace_back(MakeShared<EquipTalentData>());
        // Ids and types count from 1 in the order of the levels given, since the size is read
        // after the new entry is in.
        talent.talentId = talent.talentType = static_cast<int32_t>(answer.equipTalentList->size());
        talent.talentLv = level;
      }
    });
    FlushDots();
  }
  HeroData hero;
};

TEST_F(EquipmentTest, ChangesKeepThePieceAndTheAdviceFollows) {
  Own({{.key = 1, .id = 1, .level = 2, .hero = 70},
       {.key = 2, .id = 1, .level = 2},
       {.key = 3, .id = 3},
       {.key = 4, .id = 1, .camp = 6},
       {.key = 5, .id = 0},
       {.key = 6, .id = 404}});
  // Keys 5 and 6 name no row of the equipment table and are left out.
  EXPECT_EQ(Center::GetDataList().size(), 4u);
  const auto worn = EquipmentParts(hero).GetPart(EquipmentPartType::Weapon);
  EXPECT_EQ(worn->Properties().Attack, 1120) << "5% more for the first level, and 7% for the second";
  EXPECT_FALSE(Center::LeadOfUnworn(hero)) << "an equal piece, and one of another career";
  Change(kPieceSet, {{.key = 7, .id = 2}, {.key = 1, .id = 1, .level = 9, .hero = 70}});
  // The pointer was taken before the change, so the update has to write into the same object.
  // Replacing it would leave holders with the old level.
  EXPECT_EQ(worn->GetLevel(), 9);
  EXPECT_TRUE(Center::LeadOfUnworn(hero));
  EXPECT_THAT(Center::FindBestSuitableEquipments(hero), ElementsAre(Center::GetDataByID(7)));
  Change(kPieceRemoved, {{.key = 7, .id = 2}, {.key = 99, .id = 1}});
  EXPECT_FALSE(Center::LeadOfUnworn(hero));
}

TEST_F(EquipmentTest, PiecesOfHisCampAddMoreToTheTowerAttackOfAHero) {
  ReceiveHeroes({hero.heroServerData});
  const auto attack = [&] { return HeroValues::GetHeroKXAttack(7, 0, 1, hero.Key(), false); };
  const int32_t bare = attack();
  Own({{.key = 1, .id = 1, .level = 1, .hero = 70, .camp = 1}, {.key = 2, .id = 5, .hero = 70, .camp = 2}});
  // The first piece gives 200 and 5% for its level, 210, and nothing for camp 1, as the hero is of
  // camp 2. The second gives 150 and, being of his camp, 3.33% more: 4.995, cut to 4.
  EXPECT_EQ(attack() - bare, 210 + 150 + 4);
}

TEST_F(EquipmentTest, OneClickChoosesWhatTheNextLevelTakesAsFarAsTheGoldGoes) {
  Own({{.key = 1, .id = 1, .hero = 70},
       {.key = 2, .id = 1},
       {.key = 3, .id = 1},
       {.key = 4, .id = 1},
       {.key = 5, .id = 1},
       {.key = 6, .id = 2},
       {.key = 7, .id = 3}});
  // A piece of the first kind is worth 40 points and costs 40 * 5 = 200 gold. So 199 buys none,
  // 450 buys two for 80 points, and 9999 is more than needed: three pieces make 120, past the 100
  // that the first level takes.
  const struct {
    int64_t gold;
    EquipmentError error;
    int64_t exp;
  } cases[] = {{199, EquipmentError::GOLD_NOT_ENOUGH, 0},
               {450, EquipmentError::NONE, 80},
               {9999, EquipmentError::NONE, 120}};
  for (const auto& [gold, error, exp] : cases) {
    RoleDataCenter::State().roleInfoData->roleResBean->gold = gold;
    UIStrengthenDataController screen(Center::GetDataByID(1));
    EXPECT_EQ(screen.SelectMaterialWithOneClick().error, error);
    EXPECT_EQ(screen.GetPreviewStrengthenInfo().TotalExp, exp);
    EXPECT_EQ(IsExistStrengthenEquipments(hero), exp >= 100);
  }
  UIStrengthenDataController screen(Center::GetDataByID(1));
  // The gold of the last case, 9999, is still there. The first click takes three pieces and the
  // second the fourth, for 160 points. Equal pieces share one entry, so one is selected.
  screen.SelectMaterialWithOneClick();
  screen.SelectMaterialWithOneClick();
  EXPECT_EQ(screen.GetSelectedMaterials().size(), 1u) << "neither what gives nothing nor the legend";
  // The setting is static and outlasts a screen, so it is changed after the cases above. The
  // legend adds 500 points: 160 + 500 = 660, at 5 gold each 3300.
  UIStrengthenDataController::SpareLegends(false);
  EXPECT_EQ(screen.SelectMaterialWithOneClick().endIndex, 2);
  const StrengthenPreviewInfo preview = screen.GetPreviewStrengthenInfo();
  EXPECT_EQ(std::tuple(preview.LevelData.Level, preview.LastLevel, preview.IsLastProcess, preview.NeedMoney),
            std::tuple(2, 1, true, 3300));
  EXPECT_EQ(screen.SelectMaterialWithOneClick().error, EquipmentError::MAX_EXP_INPREVIEW);
}

TEST_F(EquipmentTest, ARollIsClearedByItsConfirmationAndGradesAddTheirCaps) {
  Stores::Receive<GC_Succinct_Equip_Msg>([](auto& answer) {
    answer.equipCurSuccinct->key = 5;
    answer.equipCurSuccinct->value2 = 40;
    answer.equipCurSuccinct->succinctTimes = 2;
  });
  Stores::Receive<GC_SuccinctConfirm_Equip_Msg>([](auto& answer) {
    answer.equipFinishSuccinct->key = 5;
    answer.equipFinishSuccinct->curValue2 = 40;
    answer.equipFinishSuccinct->grade = 4;
  });
  const auto info = EquipRefine::GetEquipRefineInfoByKey(5);
  // Confirming empties the rolled value but keeps the count of rolls.
  EXPECT_EQ(std::pair(info->equipCurSuccinct->value2, info->equipCurSuccinct->succinctTimes),
            std::pair(0, 2));
  // Grade 4 has four stages behind it. The first cap is the row's 750, and the limits 2000, 4000
  // and 6000 raise it by 20%, 40% and 60% for the next three; 8000 is not used yet.
  constexpr int32_t kCaps = 750 + 900 + 1050 + 1200, kConfirmed = 40;
  EXPECT_EQ(EquipRefine::GetEquipmentRefineAttValue(SuccinctTemplateVODataCenter::All()[0], *info, 6),
            kCaps + kConfirmed);
}

TEST_F(EquipmentTest, AnotherPlayersTalentsLeaveTheOwnBonusesAlone) {
  Talents(kOwn, {1, 1});
  EXPECT_EQ(EquipGiftsDataCenter::ShownBonus(9), (TalentBonus{1, 200}))
      << "the first node names it without a kind";
  EXPECT_EQ(EquipGiftsDataCenter::ShownBonus(4), std::nullopt);
  Talents(kOfAnotherPlayer, {5});
  EXPECT_EQ(EquipGiftsDataCenter::ShownLevels(1), 5);
  // The shown levels are now the other player's, but the bonus is still the own 300 + 200, which
  // is 5%.
  EXPECT_FLOAT_EQ(EquipGiftsDataCenter::GetTotalAttributeBonusByGroupType(1).percent.at(1).Shown(), 5);
  // An empty answer about the own talents takes none away: the two levels are shown again.
  Talents(kOwn, {});
  EXPECT_EQ(EquipGiftsDataCenter::ShownLevels(1), 2);
}

TEST_F(EquipmentTest, ATalentsDotFollowsGoldAndItems) {
  const auto lit = [](const char* key) {
    FlushDots();
    const Payload payload = UiContext::Current().redPoints.eventDispatcher.GetData(key);
    return payload && !payload->empty() && payload->front().Or(0) > 0;
  };
  // The next levels of the first two talents cost 500 gold each, and the third, on the second
  // page, costs three of item 104. Gold alone therefore lights the first page only.
  Talents(kOwn, {1, 1, 1});
  EXPECT_FALSE(lit("EquipGiftsPage1") || lit("EquipGiftsPage2"));
  Stores::Receive<GC_Update_RoleRes_Msg>([](auto& answer) { answer.roleResBean->gold = 500; });
  EXPECT_TRUE(lit("EquipGiftsPage1"));
  EXPECT_FALSE(lit("EquipGiftsPage2"));
  Stores::Receive<GC_UpDate_ItemBagInfo_List_Msg>([](auto& answer) {
    const auto stack = MakeShared<ItemBagInfo>();
    stack->key = 1;
    stack->itemId = 104;
    stack->count = 3;
    stack->statusType = BagDataCenter::UpdateAdd;
    answer.bagType = BagDataCenter::Item;
    answer.updateItemBagList = ListOf({stack});
  });
  EXPECT_TRUE(lit("EquipGiftsPage2"));
}

}  // namespace
}  // namespace game
