/*
 * Checks how FillDungeonSetup() completes a battle for the modes with rules of their own. Each
 * test supplies the table rows and server answers that its mode reads. SetupOf() then starts from
 * a campaign setup with one hero, and the test compares what the mode has put in its place.
 */
#include "app/dungeon_battles.h"

#include "app/campaign_battles.h"
#include "data/club/club_battle_data_center.h"
#include "data/expedition/elite_copy_manager.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/pvp/fight.h"
#include "data/war_highest/warhighest_data_center.h"
#include "enums/battle.h"
#include "enums/modes.h"
#include "panels/EliteCopyPanel.h"
#include "support/folders.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

struct DungeonBattlesTest : ModeTest {
  // As the campaign leaves it.
  static battle::BattleSetup SetupOf(BattleType type) {
    battle::BattleSetup setup;
    setup.battleType = type;
    // Hero 1 at post 1 is a marker: a mode with its own heroes must replace both, and a normal
    // battle must keep them.
    setup.heroes.push_back({.xyKey = 1, .heroBean = Hero(1, 30)});
    setup.placement.push_back({1, 1});
    FillDungeonSetup(setup);
    return setup;
  }
};

TEST_F(DungeonBattlesTest, TheWarHighestIsFoughtWithItsOwnHeroesPostsAndEnemies) {
  // Hero 20 ties the data together: the first table names it, and the answer below puts key 20 at
  // post 3, which must come out as {20, 3}.
  Tables({{"WarhighestHeroIDTemplateVO", "ID,heroID1\n1,20\n"},
          {"WarhighestFightRatioTemplateVO", "ID,fightRatio\n2,15000\n"},
          {"GuideHeroTemplateVO", "heroID,lv\n20,1\n"},
          {"HeroSkillTemplateVO", "heroID\n20\n"}});
  WarhighestDataCenter::SetHerolist(5, 1);
  Receive<GC_WarHighest_Wave_Msg>([](auto& msg) {
    msg.levelId = 5;
    Add(msg.warhighestWaveList).waveIndex = 2;
    HeroXYInfo& post = Add(msg.heroXYInfoList);
    post.key = 20;
    post.coordId = 3;
  });
  WarhighestDataCenter::State().curEnterLevelID = 5;
  // Must follow the answer, since the wave is taken from what that has stored for level 5.
  WarhighestDataCenter::State().curEnterWaveData = WarhighestDataCenter::GetCurLevelWaveInfo(5)->front();

  const auto setup = SetupOf(BattleType::WARHIGHEST_BATTLE);
  EXPECT_THAT(setup.heroes, ElementsAre(testing::Field(&battle::HeroEntry::xyKey, 20)));
  EXPECT_THAT(setup.placement, ElementsAre(battle::Placement{20, 3}));
  EXPECT_EQ(setup.fightRatio, 15000);
  // The data of the other mode is still there, yet a normal battle takes none of it.
  EXPECT_THAT(SetupOf(BattleType::NORMAL_BATTLE).placement, ElementsAre(battle::Placement{1, 1}));
}

TEST_F(DungeonBattlesTest, ACastleIsFoughtWithTheHeroesLentToIt) {
  Tables({{"ClubBattleTemplateVO", "castleID,PVEFightRatio\n11,12000\n"}});
  Receive<GC_Club_Enter_Battle_Msg>([](auto& msg) {
    ClubCastleInfo& castle = Add(msg.clubCastleInfoList);
    castle.castleId = 11;
    castle.isHelp = 1;
  });
  const int64_t own_key = RoleDataCenter::Info().roleKey;
  Receive<GC_Club_HeroHelpList_Show_Msg>([=](auto& msg) {
    // One hero is lent by the player and one by role 9.
    for (const int64_t role : {own_key, int64_t{9}}) {
      ClubHeroHelpInfo& help = Add(msg.clubHeroHelpInfoList);
      help.rolekey = role;
      help.castleId = 11;
      // Hero() gets 900 for role 9, while the setup is expected to hold 9: a lent hero is keyed by
      // its lender.
      help.heroDetailed = Hero(role * 100, 30);
    }
  });
  battle::BattleSetup setup = SetupOf(BattleType::CLUB_BATTLE);
  EXPECT_THAT(setup.heroes, UnorderedElementsAre(testing::Field(&battle::HeroEntry::xyKey, own_key),
                                                 testing::Field(&battle::HeroEntry::xyKey, 9)));
  EXPECT_EQ(setup.fightRatio, 12000);
  // Nothing has been saved for this castle yet, so the post from the campaign has to be gone as
  // well.
  EXPECT_THAT(setup.placement, testing::IsEmpty());

  const battle::Placement placed[] = {{9, 4}};
  // The object that saves is gone after this statement, so the next setup shows that the placement
  // outlives it.
  static_cast<battle::BattleModePort&>(*std::make_unique<CampaignBattles>()).SavePlacement(setup, placed);
  EXPECT_THAT(SetupOf(BattleType::CLUB_BATTLE).placement, ElementsAre(placed[0]));
}

TEST_F(DungeonBattlesTest, TheMonstersOfACardGrowByTheirLayerAndTheLastOneHoldsForAllBelowIt) {
  Tables({{"ChallengeBattleTemplateVO",
           "ID,hpRatio,atkRatio,armorRatio,magicResRatio\n1,640,220,100,100\n2,660,260,110,120\n"}});
  PrepareFight({.type = BattleType::ELITE_BATTLE, .back = {panels::EliteCopyPanel}});
  // Layers 1 and 2 have rows of their own; layer 9 has none and takes that of layer 2.
  for (const auto& [layer, expected] :
       {std::pair{1, std::array{640, 220, 100, 100}}, {2, {660, 260, 110, 120}}, {9, {660, 260, 110, 120}}}) {
    EliteCopyManager::SetBattleData(layer, 1, EnumEliteCopyCardType::EliteMonster);
    const auto setup = SetupOf(BattleType::ELITE_BATTLE);
    EXPECT_EQ(
        (std::array{setup.nightmareHpRatio, setup.attackRatio, setup.armorRatio, setup.magicResistanceRatio}),
        expected);
    // The growth goes into the four separate ratios and leaves the general one alone.
    EXPECT_EQ(setup.fightRatio, 10000);
  }
}

TEST_F(DungeonBattlesTest, AGridFightHasEveryBuffButOnlyTheChosenDebuffs) {
  Receive<GC_Show_Lamp_Info_Msg>();
  Receive<GC_Get_Layer_Function_Info_Msg>([](auto& msg) {
    msg.funtionId = 1;
    *msg.buffIds = {7, 8};
  });
  Receive<GC_Show_Lattice_Info_Msg>([](auto& msg) {
    msg.eventType = GridData::kFight;
    // This power has to come back as elitePower.
    msg.lampTypeInfo->battleBean->historyKX = 900;
  });
  for (const int32_t id : {1, 2}) {
    DeBuffData& debuff =
        *EliteTranscriptDataCenter::EliteTranscriptDatas()->deBuffs.emplace_back(MakeShared<DeBuffData>());
    debuff.id = id;
    // Both debuffs are known, but only the second is chosen, so 1 must be missing from the setup.
    debuff.isSelect = id == 2;
  }
  const auto setup = SetupOf(BattleType::ELITE_BATTLE);
  EXPECT_THAT(setup.buffBoxes, ElementsAre(7, 8));
  EXPECT_THAT(setup.debuffBoxes, ElementsAre(2));
  EXPECT_EQ(setup.elitePower, 900);
}

}  // namespace
}  // namespace game
