/*
 * Checks the thief hunt: a team is drawn, draws bring strength, and strength is spent on hitting
 * the team's thief. The fixture enters the event from the city, and its helpers have to be used in
 * order, since a player must join before he draws and draw before he hits. Other tests cover the
 * daily pause for counting, the loot and the shop, the mail at the end, and refusals. The last two
 * tests call the functions that turn records and a thief's life into text.
 */
#include "tables/rows/thief_hunt.h"
#include "core/deadline.h"
#include "core/durations.h"
#include "data/items/owned.h"
#include "data/mail/mail_data_center.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "features/thief_hunt/hunt_rules.h"
#include "panels/MainCityPanel.h"
#include "panels/StatueFrameUPPanel.h"
#include "panels/UIHeroRecruitUpPopPanel.h"
#include "shell/texts.h"
#include "support/game_test.h"

namespace game::thief_hunt {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::Not;
using Hunt = WipeOutThierDataCenter;

class ThiefHuntTest : public GameTest {
 protected:
  ThiefHuntTest() : GameTest("reveller") { Enter(); }
  void Enter() {
    // Two popups may lie over the city and would be in the way of the tap below, so they are
    // closed first.
    Open(panels::MainCityPanel);
    Close(panels::StatueFrameUPPanel);  // the news of the day
    Close(panels::UIHeroRecruitUpPopPanel);
    Tap("thieves");
  }
  void Join() {
    Tap("selectTeam");
    // The drawing of the team takes some seconds, and the button to join comes after it.
    Pass(5);
    Tap("join");
    Pass(1);
    Settle();
  }
  void Draw() {  // brings 500 of the strength with which thieves are hit
    Tap("drawOnce");
    if (IsShown("OKBtn")) Tap("OKBtn");
    Pass(3);
    Close("Global/CommonRewardPanel");
  }
  // Needs a team with a current thief, so it can be called only after joining.
  static int64_t Damage() {
    const auto team = Hunt::GetTeamDataByTeamID(Hunt::State().MyTeamID);
    return team->GetCurrentFightBoss()->GetTotalHurt();
  }
};

TEST_F(ThiefHuntTest, ATeamIsDrawnStrengthIsWonAndTheThiefIsHit) {
  ASSERT_TRUE(IsOpen("City/WipeOutThierInletPanel"));
  Join();
  ASSERT_TRUE(IsOpen("City/WipeOutThierPanel"));
  Tap("drawOnce");
  Tap("CancelBtn");  // to choose some loot first
  // Cancelling at the question about loot spends no draw and brings no strength.
  EXPECT_EQ(Hunt::State().MyAbilityValue, 0);
  Draw();
  EXPECT_EQ(Hunt::State().MyAbilityValue, 500);
  const int64_t before = Damage();
  Tap("attack");
  if (IsShown("OKBtn")) Tap("OKBtn");
  Pass(2);
  EXPECT_TRUE(IsOpen("Global/CommonRewardPanel"));
  Close("Global/CommonRewardPanel");
  EXPECT_GT(Damage(), before + 400);
  // One of three attacks is used up. The same number is checked from the other side after the new
  // login, where the count of attacks made is 1.
  EXPECT_THAT(Texts("attacksLeft"), Contains(HasSubstr("2/3")));

  const int32_t team = Hunt::State().MyTeamID;
  SignInAgain();
  Enter();
  ASSERT_TRUE(IsOpen("City/WipeOutThierPanel"));
  EXPECT_EQ(Hunt::State().MyTeamID, team);
  EXPECT_EQ(Hunt::State().MyAbilityValue, 500);
  EXPECT_EQ(Hunt::State().AttackCount, 1);
}

TEST_F(ThiefHuntTest, WhoeverComesWhileTheDayIsCountedDrawsHisTeamOnceThatIsOver) {
  // 330,000 ms are 5 minutes 30 seconds. The start is moved to three days ago plus this, so the
  // third day ends in that time and the countdown begins with 00:05.
  constexpr int64_t kCounted = 330'000;  // in the last ten minutes of the third day
  WillHold("activities",
           game::Join(R"({"485": {"startTime": )", ServerNow() - 3 * 24 * kHour + kCounted, R"(}})"));
  SignInAgain();
  Enter();
  EXPECT_THAT(Texts("settlement"), Contains(HasSubstr("00:05:")));
  Sent();
  Tap("selectTeam");
  EXPECT_THAT(Texts(), Contains(TextOf("Hunt_Counting")));
  EXPECT_THAT(Sent(), Not(Contains("CG_Tumbling_Choose_Team_ILR")));
  // The countdown of 1000 ms ends during the wait below. The button to join then appears without
  // another tap, so the earlier one has been remembered.
  Answer("GC_Tumbling_SettlementStatus", R"({"settlementStatus": 1, "settlementCountDown": 1000})");
  Pass(10);
  EXPECT_TRUE(IsShown("join"));
}

TEST_F(ThiefHuntTest, LootIsChosenForTheDrawAndTakenFromACaughtThief) {
  Join();
  Tap("slots/0");
  Tap("choiceGrid/1/qualityBg");
  Tap("choiceGrid/0/qualityBg");  // for the next slot
  Tap("WipeOutThierChooseAwardPanel/closeButton");
  // Choices count from one: the second entry of the grid is 2 and the first is 1. After a choice
  // the panel moves on to the next slot, which is why the second tap fills another one.
  EXPECT_EQ(Hunt::State().AwardDataList[0]->GetSelectAwardIndex(), 2);
  EXPECT_EQ(Hunt::State().AwardDataList[1]->GetSelectAwardIndex(), 1);
  Tap("shop");
  constexpr int32_t kTicket = 201;
  const int64_t tickets = OwnedCount(EItemType::NormalItem, kTicket);
  // A present is bought without a question, whereas the next goods have to be confirmed.
  Tap("goods/0/buy");  // a present
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, kTicket), tickets + 1);
  Close("Global/CommonRewardPanel");
  EXPECT_TRUE(IsShown("goods/0/soldOut"));
  Tap("goods/1/buy");
  Tap("OKBtn");
  Close("Global/CommonRewardPanel");
  EXPECT_THAT(Texts("goods/1/limit"), ElementsAre("4 left")) << "of five";
  Tap("thieves/3");
  Sent();
  Tap("goods/0/buy");  // he is still at large
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Tumbling_Shop_Buy"))));
  // The ticket is counted again after a login, to see that the purchase was stored.
  SignInAgain();
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, kTicket), tickets + 1);
}

TEST_F(ThiefHuntTest, ItsPrizesComeByMail) {
  Join();
  Draw();
  Tap("attack");
  if (IsShown("OKBtn")) Tap("OKBtn");
  Pass(2);
  ComeBackAfter(4 * 24);  // it is over
  MailDataCenter::RequestMailList(false);
  Settle();
  std::vector<std::string> letters;
  for (const auto& mail : *MailDataCenter::Mails()) {
    // Other letters may lie in the mailbox, so just those of the hunt are looked at, and they must
    // carry prizes.
    if (!mail->email->content.starts_with("Hunt_")) continue;
    letters.push_back(mail->email->content);
    EXPECT_FALSE(ItemsOf(mail->email->rewardDataList).empty());
  }
  EXPECT_THAT(letters, IsSupersetOf({"Hunt_DayMail", "Hunt_TeamMail"}));
  Open("City/MainCityUIPanel");
  EXPECT_FALSE(IsShown("thieves"));
}

TEST_F(ThiefHuntTest, AfterARefusalEverythingGoesOn) {
  Join();
  Draw();
  Sent();
  constexpr std::string_view kRefusal = R"({"feedback": -1002})";
  WillAnswer("GC_Tumbling_Fight_ILR", kRefusal);
  WillAnswer("GC_Tumbling_Draw_ILR", kRefusal);
  Tap("attack");
  if (IsShown("OKBtn")) Tap("OKBtn");
  Tap("drawTen");
  Tap("drawOnce");
  // The buttons still send after the refused attack, and both draws go out, so no refusal leaves
  // the panel waiting.
  EXPECT_THAT(Sent(), IsSupersetOf({"CG_Tumbling_Draw_ILR count=10", "CG_Tumbling_Draw_ILR count=1"}));
  EXPECT_EQ(Hunt::State().MyAbilityValue, 500);
  Tap("shop");
  EXPECT_TRUE(IsOpen("City/WipeOutThierBossShopPanel"));
}

TEST_F(ThiefHuntTest, NobodyHitsWhileTheDayIsCounted) {
  Join();
  // With strength at hand, the missing attack below can't be blamed on a lack of it.
  Draw();
  // 500,000 ms are 8 minutes 20 seconds, hence the 08 in the text.
  Answer("GC_Tumbling_SettlementStatus", R"({"settlementStatus": 1, "settlementCountDown": 500000})");
  Sent();
  Tap("attack");
  Tap("drawTen");
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Tumbling_Fight"))));
  EXPECT_THAT(Texts("settlement"), Contains(HasSubstr("08:")));
}

TEST_F(ThiefHuntTest, TheNewsNameWhoeverTheyAreAbout) {
  const auto said = [](int32_t type, int64_t value, int32_t subject = 2) {
    TumblingFightRecordData record;
    record.roleName = "Wren";
    // The same field names a thief in the record of a hit and a team in that of the pebbles, so
    // the text depends on the type.
    record.bossId = subject;
    record.operationType = type;
    record.operationValue = value;
    return RecordText(record);
  };
  constexpr int32_t kHit = 1, kDrum = 4, kLure = 7, kPebbles = 8, kUnknown = 9;  // as the server numbers them
  EXPECT_EQ(said(kHit, 1200), "Wren hit Quickfingers for 1,200 damage.");
  EXPECT_EQ(said(kDrum, 1), "Wren beat the drum. The whole team hits 10% harder!");
  EXPECT_EQ(said(kLure, 2), "Wren lured the thief out. That counts for 10%.");  // always the drum's share
  EXPECT_EQ(said(kPebbles, 3), "Wren of the Night Owls threw pebbles to warn our thief.");
  // A type the client doesn't know gives an empty text instead of a wrong one.
  EXPECT_EQ(said(kUnknown, 1), "");
}

TEST_F(ThiefHuntTest, TheLastThiefLosesWhatIsMissingForHisLoot) {
  TumblingTeamTemplateVO team{.id = 1};
  const TumblingBossTemplateVO row{.id = 4};
  WipeOutThierBossData thief(WipeOutThierTeamData(team), row);
  thief.bossData = MakeShared<TumblingBossData>();
  const auto life = [&](int64_t now, int64_t whole, int64_t hurt) {
    thief.bossData->nowbossHP = now, thief.bossData->totalBossHP = whole,
    thief.bossData->totalBossHurt = hurt;
    // 1000 is the damage needed for his loot. Without life of his own, given as -1, he shows what
    // is missing: 1000 - 400 leaves 600, a share of 0.6. When nothing is missing a sentence takes
    // over and the bar is full. A whole of 0 gives a share of 0 and no division by zero.
    const ThiefLife left = LifeOf(thief, 1000);
    return std::pair(left.text, left.share);
  };
  EXPECT_EQ(life(50, 200, 150), std::pair(std::string("50/200"), 0.25f));
  EXPECT_EQ(life(-1, -1, 400), std::pair(std::string("600/1,000"), 0.6f));
  EXPECT_EQ(life(-1, -1, 1000), std::pair(std::string("He never gives in"), 1.0f));
  EXPECT_EQ(life(0, 0, 0).second, 0);
}

}  // namespace
}  // namespace game::thief_hunt
