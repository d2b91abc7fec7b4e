/*
 * Checks the tavern's quest list, its filters, its red dots and its sprite names. Quests sends one
 * server answer; the first fills the list and later ones are merged into it, while Listed returns
 * the ids a filter lets through, in list order.
 */
#include "data/tavern/tavern_quest_data_center.h"
#include "enums/red_points.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct TavernTest : ModeTest {
  using Tavern = TavernQuestDataCenter;

  TavernTest() { Tables({{"TavernQuestTemplateVO", "ID,questStar\n1,2\n2,3\n3,3\n4,5\n"}}); }

  void Quests(std::vector<std::pair<int32_t, int32_t>> states) {
    Receive<GC_Tavern_Info_Msg>([&](auto& msg) {
      for (const auto& [id, state] : states) {
        TavernQuestBean& quest = Add(msg.TavernQuestBeanList);
        quest.id = quest.questID = id;
        quest.state = state;
      }
    });
  }
  static std::vector<int64_t> Listed(int32_t filter) {
    std::vector<int64_t> ids;
    for (const auto& quest : Tavern::GetTavernQuestData(filter)) ids.push_back(quest->id);
    return ids;
  }
};

TEST_F(TavernTest, LaterAnswersAreMergedAndFiltersKeepTheOrder) {
  // The first answer is taken as it stands, even with a quest marked as deleted. In the second,
  // that mark removes quest 4, quest 1 changes in its place, and 3 is new and goes to the end.
  Quests({{1, Tavern::TQS_Ready}, {4, Tavern::TQS_Delete}, {2, Tavern::TQS_Start}});
  EXPECT_THAT(Listed(Tavern::TQFT_None), ElementsAre(1, 4, 2));
  Quests({{3, Tavern::TQS_Ready}, {4, Tavern::TQS_Delete}, {1, Tavern::TQS_Complete}});
  EXPECT_THAT(Listed(Tavern::TQFT_None), ElementsAre(1, 2, 3));
  EXPECT_EQ(Tavern::State().newAddQuestID, 3);
  // Quest 1 has two stars but is complete, and the star filter leaves it out.
  EXPECT_THAT(Listed(Tavern::TQFT_Star2), IsEmpty());
  EXPECT_THAT(Listed(Tavern::TQFT_Star3), ElementsAre(2, 3));
  EXPECT_THAT(Listed(Tavern::TQFT_Completed), ElementsAre(1));
  // The ready filter also keeps quest 2, which has been started.
  EXPECT_THAT(Listed(Tavern::TQFT_Ready), ElementsAre(2, 3));
}

TEST_F(TavernTest, TheInvitationLightsOnceADay) {
  Quests({{1, Tavern::TQS_Ready}, {2, Tavern::TQS_Complete}});
  EXPECT_TRUE(IsDotLit(EmRedPointType::TavernQuestHasCompleted));
  EXPECT_TRUE(IsDotLit(EmRedPointType::TavernQuestCanTavern));
  ClearDot(EmRedPointType::TavernQuestCanTavern);
  // Quest 1 is still ready, yet the cleared invitation stays dark for the rest of the day. Only
  // the clock moved to a later day lights it again.
  Quests({{2, Tavern::TQS_Delete}});
  EXPECT_FALSE(IsDotLit(EmRedPointType::TavernQuestHasCompleted));
  EXPECT_FALSE(IsDotLit(EmRedPointType::TavernQuestCanTavern));
  SetServerNow(kMonday + 48 * kHour);
  Quests({});
  EXPECT_TRUE(IsDotLit(EmRedPointType::TavernQuestCanTavern));
}

TEST_F(TavernTest, AValueOutsideItsRangeHasNoSprite) {
  EXPECT_EQ(Tavern::GetJobSp(13), "BZ_TY_aid");
  EXPECT_EQ(Tavern::GetStarSp(100000), "herokind15");
  // The accepted job values have gaps: 13 has a sprite and 7 has none.
  for (const std::string_view none : {Tavern::GetJobSp(-1), Tavern::GetJobSp(7), Tavern::GetQuestLevelStar(0),
                                      Tavern::GetQuestLevelStar(8), Tavern::GetStarSp(15000)})
    EXPECT_EQ(none, "");
}

}  // namespace
}  // namespace game
