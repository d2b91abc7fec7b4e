/*
 * Runs draws, batch sequences and the horoscope board against the recruit stores without any
 * screen. A draw is judged by the pool's table row, the deadline in the server's overview and the
 * role's resources. A sequence lives in the shared recruit state: it is begun with two callbacks,
 * asks for a batch, receives it through the store and then shows it step by step. The fixture
 * notes the callbacks in a string, so that one comparison checks their whole order.
 */
#include <gmock/gmock.h>

#include "data/bag/bag_data_center.h"
#include "data/items/rewards.h"
#include "data/recruit/horoscope_data_center.h"
#include "data/recruit/recruit_data_center.h"
#include "data/role/role_data_center.h"
#include "support/heroes.h"

namespace game {
namespace {

void PassServerTime(int64_t milliseconds) { SetServerNow(ServerNow() + milliseconds); }

struct RecruitTest : HeroStoreTest {
  RecruitTest() {
    // The three rows differ only in freeCD: 1 for pool 2 and 0 for the others. That column, and
    // not the deadline alone, decides whether a draw can become free.
    Tables({{"PubFreeTemplateVO",
             "ID,itmeType,itmeID,itmeNum,freeCD,useDiamond\n2,1,0,10,1,50\n5,1,0,10,0,50\n7,1,0,10,0,50\n"}});
  }
  static constexpr int32_t kSenior = 2, kSeniorTen = 5, kEvent = 7;  // pools
  using enum RecruitDataCenter::DrawPrice;
  static RecruitDataCenter::DrawPrice Draw(int32_t id, bool diamonds) {
    return RecruitDataCenter::PlayRecruit(id, diamonds, {}, {});
  }
  // Each shown hero adds an "h". The end of a batch adds a "+" if another follows and a "." if the
  // sequence stops there.
  void StartSequence(int64_t batches) {
    sequence.Begin(batches, false,
                   {.show = [this](const Shared<RecruitHeroInfo>&) { told += "h"; },
                    .finish_batch = [this](bool more) { told += more ? "+" : "."; }});
  }
  void PlayBatch() {
    GC_Hero_Recruit_Msg batch;
    batch.showStatus = 1;  // it belongs to a sequence
    batch.recruitHeroList->assign(2, MakeShared<RecruitHeroInfo>());
    Receive(batch);
    // One step more than there are heroes: the first two show them, and the third finds none left,
    // which lets the batch finish.
    for (int step = 0; step < 3; ++step) {
      sequence.ShowHero();
      RecruitDataCenter::UpdateShowRecruitResultStatus();
    }
  }
  // Refers to the store's own sequence, so a received batch reaches the very object that the tests
  // drive.
  DrawSequence& sequence = RecruitDataCenter::State().sequence;
  std::string told;
};

TEST_F(RecruitTest, ADrawIsFreeAfterItsCooldownAndOtherwisePaid) {
  // Before the overview has come nothing is known of the pool, so even a draw that may use
  // diamonds is refused.
  EXPECT_EQ(Draw(kSenior, true), CannotPay);
  GC_Show_Recruit_Msg overview;
  for (const int32_t id : {kSenior, kSeniorTen, kEvent}) {
    auto& info = *overview.recruitList->emplace_back(MakeShared<RecruitInfo>());
    info.recruitId = id;
    info.freeCdTime = Deadline::In(id == kSenior ? 60000 : 0);
  }
  Receive(overview);
  EXPECT_EQ(Draw(kSenior, false), CannotPay);
  RoleDataCenter::Resources().gold = 10;
  EXPECT_EQ(Draw(kSenior, false), Paid);
  // The gold was set to 10 once and pays for both draws, so a draw does not lower the local
  // balance. This pool's deadline has passed too, but with a freeCD of 0 it is paid, not free.
  EXPECT_EQ(Draw(kSeniorTen, false), Paid);
  EXPECT_EQ(Draw(kEvent, false), CannotPay);  // takes only diamonds without the privilege
  RoleDataCenter::Resources().diamond = 50;
  EXPECT_EQ(Draw(kEvent, false), Paid);
  // One second more than the cooldown of 60 s.
  PassServerTime(61000);
  EXPECT_EQ(Draw(kSenior, false), Free);
}

TEST_F(RecruitTest, ASequenceShowsEachBatchPausesAndEnds) {
  StartSequence(3);
  RecruitDataCenter::UpdataRecruitHeroStatus();
  // A second update before the answer must not ask for the same batch again.
  RecruitDataCenter::UpdataRecruitHeroStatus();
  EXPECT_EQ(requests.sent.size(), 1u);
  PlayBatch();
  // Pausing does not cut a batch short. The next one still shows both heroes but ends with "."
  // instead of "+", and then GoOn has to be called for the third.
  sequence.Pause();
  PlayBatch();
  EXPECT_FALSE(sequence.NextBatch());
  EXPECT_TRUE(sequence.GoOn());
  EXPECT_FALSE(sequence.GoOn());  // it has been asked for
  PlayBatch();
  EXPECT_EQ(told, "hh+hh.hh.");
  EXPECT_EQ(sequence.Status(), TenRecruitStatus::END);
}

TEST_F(RecruitTest, ARefusalEndsTheSequence) {
  StartSequence(3);
  RecruitDataCenter::UpdataRecruitHeroStatus();
  RefuseLastRequest();
  // No hero was shown, yet the batch is reported as finished, so a screen that waits for it is
  // released.
  EXPECT_EQ(told, ".");
  EXPECT_EQ(sequence.Status(), TenRecruitStatus::END);
}

TEST_F(RecruitTest, AGiftBagTakesOneAnswerPastTheStore) {
  BagDataCenter::State().isHeroGiftBagUsed = true;
  PlayBatch();
  EXPECT_TRUE(sequence.Drawn().empty());
  PlayBatch();
  // The flag covers a single answer, so the second batch is kept. It makes one entry, although it
  // holds two heroes.
  EXPECT_EQ(sequence.Drawn().size(), 1u);
}

TEST_F(RecruitTest, OfEqualHeroesTheFirstThatIsShownIsTheNewOne) {
  const auto draw = MakeShared<GC_Hero_Recruit_Msg>();
  for (const auto& [id, is_new] : {std::pair(10, 0), {20, 1}, {20, 0}, {20, 0}, {10, 0}, {30, 1}}) {
    RecruitHeroInfo& hero = *draw->recruitHeroList->emplace_back(MakeShared<RecruitHeroInfo>());
    hero.heroId = id;
    hero.isNew = is_new;
  }
  // The order is random, so it is tried repeatedly, each time on the list as the last round left
  // it.
  for (int shuffle = 0; shuffle < 20; ++shuffle) {
    RecruitDataCenter::HeroRecruit(draw);
    // Hero 10 came with no new flag at all, so it counts as known beforehand. For 20, one of three
    // was flagged, and after the shuffle that flag must sit on whichever comes first.
    std::set<int32_t> seen = {10};
    for (const auto& hero : *draw->recruitHeroList)
      EXPECT_EQ(hero->isNew, seen.insert(hero->heroId).second) << hero->heroId;
  }
}

TEST_F(RecruitTest, TheMovieFollowsTheRarestWholeHero) {
  std::vector<Shared<RecruitHeroInfo>> gained;
  using enum EmRecruitItem;
  for (const auto& [id, kind] : {std::pair(20, Fragment), {30, Hero}, {10, Hero}}) {
    gained.emplace_back(MakeShared<RecruitHeroInfo>())->heroId = id;
    gained.back()->isFragment = static_cast<int32_t>(kind);
  }
  EXPECT_EQ(RecruitDataCenter::ChooseRecruitResultMovie(gained, false), EmRecruitMovieType::unpacking_1);
  // Leaves just the fragment, which earns no movie.
  gained.resize(1);
  EXPECT_EQ(RecruitDataCenter::ChooseRecruitResultMovie(gained, true), EmRecruitMovieType::none);
}

TEST_F(RecruitTest, VowRatesFallBackToTheRandomGoods) {
  Tables({{"vowRewardGroupTemplateVO", "id,rewardGroupId,itemId,refreshFalse\n1,1,10,0\n2,2,10,250\n"},
          {"vowRandomGoodsTemplateVO", "id,itemId,refreshFalse\n1,10,40\n"}});
  // Without a matching group the rate comes from the random goods, as the raw 40. The list below
  // shows it as 0.4, a hundredth of that.
  EXPECT_EQ(HoroscopeDataCenter::GetItemRate(10, 0), 40);
  GC_Show_VowDetail_Msg board;
  auto& slot = *board.vowIndexInfoList->emplace_back(MakeShared<VowIndexInfoBean>());
  slot.index = 1;
  // Group 2 selects the row with 250, hence a rate of 2.5 for item 10. The other slot names no
  // group, so the same item falls back to 40 there.
  slot.group = 2;
  slot.reward = MakeRewardData({11, 10, 1});
  slot.rewardList->push_back(MakeRewardData({11, 20, 1}));
  auto& other = *board.vowIndexInfoList->emplace_back(MakeShared<VowIndexInfoBean>());
  other.index = 5;
  other.reward = MakeRewardData({8, 10, 3});
  Receive(board);
  const auto lines = HoroscopeDataCenter::GetLottoProbListData();
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_EQ(lines[0]->rate, 2.5f);
  EXPECT_EQ(lines[1]->rate, 0.4f);
  EXPECT_EQ(lines[1]->count, 3);
  EXPECT_TRUE(HoroscopeDataCenter::State().heroReplaceAwardList.at(0)->MatchCondition(2));
}

}  // namespace
}  // namespace game
