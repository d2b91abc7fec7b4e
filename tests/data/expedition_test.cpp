/*
 * Hands the elite copy manager one layer of three cards and checks what it works out from them:
 * event values, ended cards, the finished layer, the health ratio of a fight and the heroes who
 * take part. The fixture fills the tables first and then passes the layer in, so each test starts
 * from the same cards and changes them through the manager's static calls.
 */
#include "data/expedition/elite_copy_manager.h"
#include "data/formation/common_formation.h"
#include "enums/modes.h"
#include "enums/red_points.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;

struct EliteCopyTest : ModeTest {
  using Copy = EliteCopyManager;
  using enum EnumEliteCopyCardType;

  // Events 4 and 5 also halve and double the money; the first card brings the one, the second the other.
  EliteCopyTest() {
    // Both events are of type 1, so one lookup has two candidates: with 4 and 5 in force it gives
    // 20, and with 4 alone 10.
    Tables({{"ChallengeEventTemplateVO", "EventID,EventType,EventParameter\n4,1,10\n5,1,20\n"},
            {"ChallengeBattleTemplateVO", "ID,MonsterNum,BossNum,hpRatio,hpRatioB\n1,1,1,120,300\n"},
            {"PlayerExpTemplateVO", "lv,pvpPlayer\n0,2\n"}});
    layer->checkpointId = 1;
    *layer->specialId = {4, 5};
    *layer->boxId = {1, 2};
    *layer->checkpointBoxBean = {Card(1, SpecialEvent), Card(2, SpecialEvent), Card(3, EliteMonster)};
    Copy::SetInfoDataInfo(layer);
  }

  static Shared<CheckpointBoxBean> Card(int32_t id, EnumEliteCopyCardType kind, int32_t defeated = 0) {
    auto card = MakeShared<CheckpointBoxBean>();
    card->boxId = id;
    card->status = static_cast<int32_t>(kind);
    card->isKill = defeated;
    return card;
  }

  Shared<GC_Elisitcopy_Info_Msg> layer = MakeShared<GC_Elisitcopy_Info_Msg>();
};

TEST_F(EliteCopyTest, NewEventsEndThoseOfTheOtherCards) {
  EXPECT_EQ(Copy::GetEliteSpecialEvent(EnumEliteCopySpecialEvent::EndPointHpMinus), 20);
  EXPECT_EQ(Copy::GetSpecialMoneySort(), 1);
  // The lists run side by side: event 4 comes from card 1. Card 2 brought event 5, which is now
  // gone, so its isKill turns to 3 while card 1 stays at 0.
  Copy::SetEliteSpecialEvent(MakeShared<List<int32_t>>(std::vector{4}),
                             MakeShared<List<int32_t>>(std::vector{1}));
  EXPECT_EQ(Copy::GetEliteSpecialEvent(EnumEliteCopySpecialEvent::EndPointHpMinus), 10);
  EXPECT_EQ(Copy::GetSpecialMoneySort(), 0);
  constexpr int32_t kStands = 0, kEventEnded = 3;
  EXPECT_EQ(Copy::GetCheckPointBoxBean(1)->isKill, kStands);
  EXPECT_EQ(Copy::GetCheckPointBoxBean(2)->isKill, kEventEnded);
}

TEST_F(EliteCopyTest, ALayerIsFinishedWithAllTheFightsOfItsRow) {
  Copy::SetEliteCopyRedPoint();
  EXPECT_TRUE(IsDotLit(EmRedPointType::EliteInstanceHasPhysical));
  Copy::UpdateInfo(Card(3, EliteMonster, 1));
  EXPECT_FALSE(Copy::IsFinishAllBattle());
  // Card 4 was not in the layer, yet it counts. The row asks for one monster and one boss, so card
  // 3 alone was not enough.
  Copy::UpdateInfo(Card(4, Boss, 1));
  EXPECT_TRUE(Copy::IsFinishAllBattle());
  Copy::SetEliteCopyRedPoint();
  EXPECT_FALSE(IsDotLit(EmRedPointType::EliteInstanceHasPhysical));

  // A boss takes hpRatioB, an elite monster hpRatio, and a box falls back to 100.
  for (const auto& [kind, ratio] : {std::pair(Boss, 300), {EliteMonster, 120}, {Box, 100}}) {
    Copy::SetBattleData(1, 3, kind);
    EXPECT_EQ(Copy::GetCurrentHpRatio(), ratio);
  }
}

TEST_F(EliteCopyTest, WithoutASavedTeamTheStrongestHeroesFight) {
  ReceiveHeroes({Hero(1, 10, 1, 50), Hero(2, 20, 1, 900), Hero(3, 30, 1, 300)});
  // Two heroes come back, as many as pvpPlayer gives, strongest first: 900, then 300. The saved
  // team below is returned whole, with all three.
  EXPECT_THAT(Copy::GetEliteCopyFormationHeroData(), ElementsAre(2, 3));
  CommonFormation::SaveFormation(CommonFormation::EliteCopyFormationTarget, std::vector<int64_t>{1, 2, 3});
  EXPECT_THAT(Copy::GetEliteCopyFormationHeroData(), ElementsAre(1, 2, 3));
}

}  // namespace
}  // namespace game
