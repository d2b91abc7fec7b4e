/*
 * Feeds server answers and table rows to the static stores of two recruit events, then reads back
 * what those stores derive from them. The fixture supplies the tables and a loaded role, and its
 * two helpers stand in for the server: one answers with the newbie event, the other writes an
 * activity straight into the shared list. Since the controls are static, later steps of a test
 * build on what earlier ones left there.
 */
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/recruit/recruit_events.h"

#include <gmock/gmock.h>

#include "core/deadline.h"
#include "data/recruit/horoscope_data_center.h"
#include "data/recruit/newbie_up.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/activity.h"
#include "protocol/newguide.h"
#include "protocol/system.h"
#include "support/heroes.h"
#include "support/log.h"

namespace game {
namespace {

struct RecruitEventTest : HeroStoreTest {
  using Stores::Receive;

  RecruitEventTest() {
    // A group of type 0 is not offered.
    Tables({{"nbOnTrackHeroGroupTemplateVO", "id,groupType,heroID1,heroID2\n1,0,10,0\n2,1,0,20\n3,2,10,30\n"},
            {"nbOnTrackRecommandSetTemplateVO", "setID,heroID1,heroID3\n1,10,30\n2,20,0\n"},
            {"NewFunctionTemplateVO", "ID,openWave\n210,5\n"}});
    LoadRole();
  }

  // The start is an offset from the server's present time, so a negative one gives an event
  // already under way. The clock must therefore be set before the call.
  void ShowNewbieEvent(int64_t start, int64_t length, int32_t draws = 0) {
    Receive<GC_Show_NewbieRecruit_Up_Info_Msg>([=](auto& answer) {
      answer.startTime = ServerNow() + start;
      answer.endTime = answer.startTime + length;
      answer.recruitCount = draws;
      *answer.recruitUpSelectInfo = {1, 3, 2};  // the groups that the player has chosen
    });
  }
  // Replaces the whole list, so the ranking of an earlier step is gone and exactly one activity
  // can be found.
  static void ListRanking(ActivityType type, std::string param) {
    const auto entry = MakeShared<ActivityList>();
    entry->type = static_cast<int32_t>(type);
    entry->param = std::move(param);
    ActivityStore::State().activityList = {MakeShared<OperationActiviyData>(entry)};
  }
};

TEST_F(RecruitEventTest, TheFirstChosenGroupThatIsOfferedIsFavoured) {
  EXPECT_FALSE(NewbieUpControl::GetCurrentSelectHero());
  ShowNewbieEvent(0, 3 * NewbieUpControl::OneDay);
  EXPECT_EQ(NewbieUpControl::LengthInDays(), 3);
  // The choice is listed as 1, 3, 2, yet 2 is expected, so the order of the choice alone does not
  // decide. Its row holds the heroes 0 and 20, and the zero yields no item, which leaves one.
  EXPECT_EQ(NewbieUpControl::GetCurrentSelectHero()->GetID(), 2);
  EXPECT_EQ(NewbieUpControl::GetCurrentSelectHero()->GetItemInfoList().size(), 1);
  // One unit beyond three full days counts as a fourth day, since the length is rounded up. The
  // draw count of -1 leaves no favoured hero, although the same groups are chosen.
  ShowNewbieEvent(0, 3 * NewbieUpControl::OneDay + 1, -1);
  EXPECT_EQ(NewbieUpControl::LengthInDays(), 4);
  EXPECT_FALSE(NewbieUpControl::GetCurrentSelectHero());
}

TEST_F(RecruitEventTest, LineUpsCarryTheirLikes) {
  const auto likes = MakeShared<NewbieRecruitSimpleNData>();
  likes->lineUpId = 2;
  likes->num = 7;
  Receive<GC_NewbieRecruit_Up_Agree_Info_Msg>([&](auto& answer) { answer.agreeInfo = ListOf({likes}); });
  const auto lineup = NewbieUpControl::GetRecommendHeroGroupData(2);
  EXPECT_EQ(std::pair(lineup->GetTotalPraiseNum(), lineup->DoILikeIt()), std::pair(7, false));
  // Line-up 1 names the heroes 10 and 30, hence two rewards.
  EXPECT_EQ(NewbieUpControl::GetRecommendHeroGroupData(1)->GetRewardList().size(), 2);
}

TEST_F(RecruitEventTest, TheIntroductionPopsUpOnceWhileTheEventRunsUnlessDeclined) {
  constexpr int64_t kDay = NewbieUpControl::OneDay;
  Receive<GC_Load_OpenFunction_Msg>([](auto& answer) {
    const auto opened = answer.openFunctionList->emplace_back(MakeShared<OpenFunctionBean>());
    opened->openFunctionId = static_cast<int32_t>(EmFunctionID::NewbieUp);
  });
  // Comes before the event is shown, because the event's times are reckoned from this clock.
  Receive<GC_System_Time_Msg>([](auto& answer) { answer.time = 20'000 * kDay; });
  ShowNewbieEvent(kDay, kDay);
  EXPECT_FALSE(NewbieUpControl::CheckCanPopPanel());
  ShowNewbieEvent(-kDay, 2 * kDay);
  // Who has declined it is left alone for three days.
  PlayerPreferEntries::NewbieUpThreeDaysNoPop.Set(std::to_string(ServerNow() - 2 * kDay));
  EXPECT_FALSE(NewbieUpControl::CheckCanPopPanel());
  PlayerPreferEntries::NewbieUpThreeDaysNoPop.Set(std::to_string(ServerNow() - 4 * kDay));
  // The check is no mere query: answering yes uses up the occasion, so the same call right after
  // it says no.
  EXPECT_TRUE(NewbieUpControl::CheckCanPopPanel());
  EXPECT_FALSE(NewbieUpControl::CheckCanPopPanel());
}

// The parameter tells for which recruit the ranking counts: 1 is the ordinary one, 2 that of the camps, 3 the
// horoscope.
TEST_F(RecruitEventTest, EachRankingReadsItsOwnActivity) {
  Constants().recruitGetPoints2 = 10;
  Constants().recruitGetPoints2New = 20;
  // A parameter of 2 yields the points of the new ranking, 20 and not 10. An unknown number and a
  // word that is no number both give an empty text. The older control must not pick up an activity
  // of the new type, so its icon stays 0.
  for (const auto& [param, points] : {std::pair("2", "20"), {"4", ""}, {"two", ""}}) {
    ListRanking(ActivityType::CrossRecruitRankNew, param);
    EXPECT_EQ(CrossRecruitRankControlNew::GetCurrentActivityGivePointValue(), points) << param;
    EXPECT_EQ(CrossRecruitRankControl::GetCurrentActivityIcon(), 0);
  }
  EXPECT_FALSE(CrossRecruitRankControl::PersonIsInRank());
}

TEST_F(RecruitEventTest, TheJumpOpensOnlyARecruitThatIsOpen) {
  LoggedLines log;
  const auto opens = [&] {
    // Drops the lines logged earlier, so that only this jump can be found in the log.
    log.Take();
    CrossRecruitRankControl::JumpTo();
    return std::ranges::any_of(log.Take(),
                               [](auto& line) { return line.find("DirectionalRecruitEntr") != line.npos; });
  };
  ListRanking(ActivityType::CrossRecruitRank, "3");
  EXPECT_FALSE(opens());
  HoroscopeDataCenter::State().HoroscopeOpenState = 1;
  EXPECT_TRUE(opens());
  // The horoscope is still open here, so the refusal comes from the changed parameter.
  ListRanking(ActivityType::CrossRecruitRank, "2");
  EXPECT_FALSE(opens());
}

}  // namespace
}  // namespace game
