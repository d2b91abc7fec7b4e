#include <gmock/gmock.h>

#include <set>

#include "data/formation/common_formation.h"
#include "data/heroes/hero_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/scene/world.h"
#include "features/guide/guide_pointer.h"
#include "features/guide/newcomer.h"
#include "support/scale.h"

namespace game::guide {
namespace {

using testing::IsEmpty;

class FirstStepsTest : public testing::Test {
 protected:
  FirstStepsTest() {
    server.Get("/test/begin?player=newcomer");
    player.emplace(server);
  }
  ~FirstStepsTest() override { EXPECT_THAT(player->TakeErrors(), IsEmpty()); }

  void Restart() {
    EXPECT_THAT(player->TakeErrors(), IsEmpty());
    player.reset();
    player.emplace(server);
  }

  std::string Whereabouts() const {
    return Join("at step ", Newcomer::StepID(), " before ", testing::PrintToString(player->Texts()));
  }

  static void ExpectAllLearned() {
    EXPECT_EQ(RoleDataCenter::War().maxTongguanWave, 10101);
    EXPECT_EQ(GameStateManager::Instance().WaveID, 10102);
    std::vector<int32_t> levels;
    for (const auto& hero : HeroDataCenter::GetHeroData(0, true)) levels.push_back(hero->heroServerData->lv);
    EXPECT_THAT(levels, testing::UnorderedElementsAre(2, 1, 1));
    const auto& team = CommonFormation::GetFormation(CommonFormation::BattleFormationTag);
    EXPECT_EQ(std::ranges::count_if(team, [](int64_t key) { return key > 0; }), 3);
  }

  ServerProcess server;
  std::optional<Newcomer> player;
};

TEST_F(FirstStepsTest, ThePointerLeadsFromTheFirstStartToTheEnd) {
  ASSERT_TRUE(player->PlayToTheEnd()) << Whereabouts();
  ExpectAllLearned();
  EXPECT_GE(RoleDataCenter::Resources().diamond, 100) << "the tutorial's reward";
  const auto has_won = [] { return RoleDataCenter::War().maxTongguanWave == 10102; };
  EXPECT_TRUE(player->PlayUntil(has_won)) << "the guided team must win its stage";

  Restart();
  ASSERT_TRUE(player->PlayUntil([] { return GameStateManager::Instance().IsInCity(); }));
  EXPECT_TRUE(BeginnersGuideLogic::IsBeginnersGuideFinished());
}

// Each start is a new installation, so nothing but the server remembers.
TEST_F(FirstStepsTest, TheGameMayEndAtEveryStep) {
  constexpr int kMoreThanAllSteps = 60;
  const int stride = kMoreThanAllSteps / Runs(kMoreThanAllSteps) / 4 + 1;
  std::set<int32_t> seen = {0};
  const auto is_due = [&] {
    if (BeginnersGuideLogic::IsBeginnersGuideFinished()) return true;
    return player->IsAsked() && seen.insert(Newcomer::StepID()).second && seen.size() % stride == 0;
  };
  for (;;) {
    ASSERT_TRUE(player->PlayUntil(is_due)) << Whereabouts();
    if (BeginnersGuideLogic::IsBeginnersGuideFinished()) break;
    Restart();
  }
  ExpectAllLearned();
}

TEST_F(FirstStepsTest, AHeroLetGoBesideThePostIsAskedForAgain) {
  ASSERT_TRUE(player->PlayToStep(21002)) << Whereabouts();
  player->Touch(player->PlaceOf("BeginnersGuidePanel/hand"), {60, 500});
  player->Frames(5);
  EXPECT_EQ(Newcomer::StepID(), 21002);
  EXPECT_TRUE(player->PlayToStep(21004)) << Whereabouts();
}

TEST_F(FirstStepsTest, APausingStepThatIsSkippedLetsTheGameGoOn) {
  ASSERT_TRUE(player->PlayToStep(1001)) << Whereabouts();
  EXPECT_TRUE(World::Current().pauses.Held());
  WaitGuideMountNotappeared();
  player->Frames(2);
  EXPECT_FALSE(World::Current().pauses.Held());
  EXPECT_FALSE(player->IsShown("BeginnersGuidePanel"));
}

TEST_F(FirstStepsTest, ATargetThatDoesNotComeFreesTheScreenAndThenEndsTheLesson) {
  ASSERT_TRUE(player->PlayToStep(20005)) << Whereabouts();
  player->Close("City/UIFbLevelPanel");
  player->Pass(GuidePointerCtrl::kSecondsBeforeUnmasking + 1);
  EXPECT_TRUE(PointToTap("MainCityUIPanel/campaign"));
  EXPECT_EQ(Newcomer::StepID(), 20005);
  player->Pass(GuidePointerCtrl::kSecondsBeforeGivingUp);
  EXPECT_FALSE(IsPlaying());
}

}  // namespace
}  // namespace game::guide
