/*
 * Plays many whole battles to see whether the sample game is as hard as intended. Newcomer keeps
 * the books of a player who spends what he wins, and turns them into a team for the next wave.
 * BalanceTest plays such a setup with fixed seeds and counts wins or lost hearts, and the tests
 * compare those with bounds. Waves have to be won in order, because each Win changes the team that
 * Fight hands out next.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "battle/sim/arena.h"
#include "battle/sim/auto_player.h"
#include "battle/sim/sample_team.h"
#include "enums/items.h"
#include "tables/rows/campaign.h"
#include "tables/rows/heroes.h"
#include "tables/rows/recruit.h"
#include "tables/rows/role.h"
#include "tables/rows/tasks.h"

namespace game::battle {
namespace {

using testing::AllOf;
using testing::Ge;
using testing::Le;

// A new player. He wins each wave with two stars, and again until his level opens the next one. He opens the
// chests and level tasks that this earns, and spends it all on draws and levels. He never camps, wears gear
// or gains a star, and his draws are common ones.
class Newcomer {
 public:
  void Win(int32_t waveId) {
    const BattleNormalSetVO& wave = *BattleNormalSetVODataCenter::GetTemplateVO(waveId, true);
    TakeSpoils(wave);
    // Two stars for each wave of the level so far: the third wave brings the sum from 4 to 6, so
    // chests that need 5 or 6 open now and none opens twice.
    const int32_t stars = 2 * (waveId % 100);
    for (const BattleStarRewardTemplateVO& chest : BattleStarRewardTemplateVODataCenter::All()) {
      const int32_t needed = chest.chapterGiftSet1;
      if (chest.levelID == wave.levelID && needed > stars - 2 && needed <= stars) Earn(chest);
    }
    GainExperience(wave.PlayerExp);
    // A replay brings the wave's money, spoils and experience again, but no chest and no
    // PlayerExp. Without a next wave there is nothing to level up for.
    const auto next = BattleNormalSetVODataCenter::GetTemplateVO(wave.nextWaveID, false);
    while (next && level_ < next->activeLevel) TakeSpoils(wave);
    // Recruiting comes first, so that new heroes of level 1 are there when the training picks the
    // lowest.
    Recruit();
    Train();
  }

  BattleSetup Fight(int32_t waveId, uint64_t seed) const {
    BattleSetup setup = SampleFight(waveId, seed);
    setup.heroes.clear();
    // levels_ and kDraws run in parallel: the hero at an index is the draw at that index, and the
    // first two belong to the player from the start.
    for (size_t i = 0; i < levels_.size(); ++i)
      setup.heroes.push_back(SampleHero(kDraws[i], levels_[i], i + 1));
    return setup;
  }

 private:
  static constexpr int32_t kDraws[] = {10093, 10182, 10153, 10053, 10303, 10023, 10143};
  static constexpr int32_t kNotes = 1001, kSeals = 1002, kSingleDraw = 2, kReachLevel = 1;

  void TakeSpoils(const BattleNormalSetVO& wave) {
    gold_ += wave.money;
    Earn(*BattleSpoilsTemplateVODataCenter::GetTemplateVO(std::stoi(std::string(wave.spoils)), true));
    GainExperience(level_ * wave.powerCast);
  }

  template <class Row>
  void Earn(const Row& row) {
    // Money is recognised by its kind and materials by their id. Rewards that are neither are
    // passed over, as nothing here could spend them.
    for (const Reward reward : row.rewards()) {
      const auto kind = static_cast<EItemType>(reward.kind);
      if (kind == EItemType::Silver) gold_ += reward.count;
      if (kind == EItemType::Diamond) gems_ += reward.count;
      if (reward.id == kNotes) notes_ += reward.count;
      if (reward.id == kSeals) seals_ += reward.count;
      if (reward.id == draw_.itmeID) tickets_ += reward.count;
    }
  }

  void GainExperience(int32_t gain) {
    const auto needed = [&] { return PlayerExpTemplateVODataCenter::GetTemplateVO(level_, true)->exp; };
    // The need is read anew in each round because level_ changes. If one level took 100 and the
    // next 150, a gain of 260 would climb both and keep 10. Tasks are paid at every level on the
    // way, so a big gain skips none.
    for (experience_ += gain; experience_ >= needed();) {
      experience_ -= needed();
      ++level_;
      for (const TaskTemplateVO& task : TaskTemplateVODataCenter::All()) {
        if (task.conditions == kReachLevel && task.value2 == level_) Earn(task);
      }
    }
  }

  void Recruit() {
    // Tickets go before gems, and drawing stops when every hero in kDraws has joined.
    while (levels_.size() < std::size(kDraws) && (tickets_ > 0 || gems_ >= draw_.useDiamond)) {
      if (tickets_ > 0) {
        --tickets_;
      } else {
        gems_ -= draw_.useDiamond;
      }
      levels_.push_back(1);
    }
  }

  void Train() {
    for (;;) {
      // Keeps the team even, taking the earliest hero among equals. Training ends as soon as the
      // lowest hero's next level is too expensive; no other hero is tried.
      int32_t& lowest = *std::ranges::min_element(levels_);
      const heroExpTemplateVO& cost = *heroExpTemplateVODataCenter::GetTemplateVO(lowest, true);
      if (cost.spendMoney > gold_ || cost.material > notes_ || cost.material2 > seals_) return;
      gold_ -= cost.spendMoney;
      notes_ -= cost.material;
      seals_ -= cost.material2;
      ++lowest;
    }
  }

  // Looked up when a Newcomer is created, so the tables must be loaded by then, which the
  // fixture's constructor sees to.
  const PubFreeTemplateVO& draw_ = *PubFreeTemplateVODataCenter::GetTemplateVO(kSingleDraw, true);
  int32_t level_ = 1, experience_ = 0, gold_ = 0, notes_ = 0, seals_ = 0;
  int32_t gems_ = 100, tickets_ = 1;  // the tutorial's gift, and the day's free draw
  std::vector<int32_t> levels_ = {1, 1};
};

class BalanceTest : public testing::Test {
 protected:
  static constexpr int kSeeds = 4;

  BalanceTest() { LoadSampleTables(); }

  template <class MakeSetup>
  static int WinsOf(MakeSetup setup, int seeds = kSeeds) {
    int wins = 0;
    for (int seed = 1; seed <= seeds; ++seed) {
      Battle battle(setup(seed));
      // PlayOut has to run before the outcome is read, and a battle for which it reports failure
      // is no win.
      wins += PlayOut(battle) && battle.World().outcome.isWin;
    }
    return wins;
  }

  // Of the level's ten waves, each with every seed.
  static int PercentWon(Newcomer& newcomer, int32_t level) {
    int wins = 0;
    for (int32_t wave = level * 100 + 1; wave <= level * 100 + 10; ++wave) {
      // The wave is fought with the team that the earlier waves paid for; its own spoils are added
      // only afterwards.
      wins += WinsOf([&](int seed) { return newcomer.Fight(wave, seed); });
      newcomer.Win(wave);
    }
    // Ten waves with four seeds are 40 battles, so 34 wins give 34 * 10 / 4 = 85.
    return wins * 10 / kSeeds;
  }
};

TEST_F(BalanceTest, AfterTheFirstLevelANewcomerHasToDoMoreThanWait) {
  Newcomer newcomer;
  EXPECT_GE(PercentWon(newcomer, 101), 85);
  // The same newcomer goes on, with everything the level before has earned him.
  for (const int32_t level : {102, 103})
    EXPECT_THAT(PercentWon(newcomer, level), AllOf(Ge(25), Le(60))) << level;
}

TEST_F(BalanceTest, TheFirstHeartsGoInTheThirdStageAndMostToTheBoss) {
  Newcomer newcomer;
  std::vector<int> lost;
  for (int32_t wave = 10101; wave <= 10110; ++wave) {
    int& hearts = lost.emplace_back();
    for (int seed = 1; seed <= 10; ++seed) {
      Battle battle(newcomer.Fight(wave, seed));
      PlayOut(battle);
      hearts += battle.World().values.maxHeart - battle.World().values.heart;
    }
    newcomer.Win(wave);
  }
  EXPECT_EQ(lost[0] + lost[1], 0);
  EXPECT_GT(lost[2], 0);
  // Compares values, so an earlier wave may tie with the last one but not exceed it.
  EXPECT_EQ(std::ranges::max(lost), lost.back());
}

TEST_F(BalanceTest, EliteAndNightmareWavesNeedATeamThatHasGrownSinceTheWaveBefore) {
  constexpr int kDozen = 12;
  for (const int32_t id : {10151, 10251, 10351, 10161, 10261, 10361}) {
    const bool is_elite = id % 100 == 51;
    // For example 10151 is compared with 10110, and 10161 with 10151.
    const int32_t before = is_elite ? id - 41 : id - 10;  // the level's tenth wave, or its elite one
    EXPECT_GE(WinsOf([&](int seed) { return SampleFight(id, seed); }, kDozen), 9) << id;
    const auto ungrown = [&](int seed) {
      BattleSetup setup = SampleFight(id, seed);
      // Only the heroes are exchanged; wave, battlefield and seed stay, so the difference in wins
      // is due to the team.
      setup.heroes = SampleFight(before, seed).heroes;
      return setup;
    };
    EXPECT_LE(WinsOf(ungrown, kDozen), 3) << id;
  }
}

}  // namespace
}  // namespace game::battle
