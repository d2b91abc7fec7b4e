/*
 * Checks the study of talents, the items that shorten it, and the exchange of gear for stones.
 * Most tests drive panels or send requests, let the server's answers settle and then compare item
 * counts, levels and texts. The last tests call the rules directly with small numbers, without a
 * game. Signing in again separates what the server has stored from what the client merely shows,
 * and letting hours pass moves a study along without its panel.
 */
#include "data/bag/bag_data_center.h"
#include "data/items/owned.h"
#include "data/talents/equip_gifts_data_center.h"
#include "enums/items.h"
#include "features/talents/common.h"
#include "features/talents/rules.h"
#include "framework/ui_context.h"
#include "panels/EquipmentDecomposPanel.h"
#include "panels/EquipmentDecomposPreviewPanel.h"
#include "panels/EquipmentDecomposRewardPanel.h"
#include "panels/EquipmentTalentInletPanel.h"
#include "panels/EquipmentTalentPanel.h"
#include "panels/EquipmentTalentStudyPopupPanel.h"
#include "panels/EquipmentTalentUseSpeedItemPanel.h"
#include "shell/game_state.h"
#include "support/game_test.h"

namespace game {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;
using testing::StartsWith;

constexpr int32_t kWhetstone = 104, kFineWhetstone = 411, kCandle = 413;        // items
constexpr int32_t kFirstOfClothes = 21, kLongStudy = 1102, kOtherStudy = 2100;  // talents

class TalentsTest : public GameTest {
 protected:
  TalentsTest() : GameTest("veteran") {}

  static int64_t Items(int32_t id) { return OwnedCount(EItemType::NormalItem, id); }
  // Asks for the talents again and waits for the answer before reading, so the level isn't one
  // left over from an earlier step.
  int32_t LevelOf(int32_t talent) {
    EquiptalentCGMessage::CG_Show_Equip_Talent();
    Settle();
    return EquipGiftsDataCenter::ShownTalent(talent)->GetCurrentLevel();
  }
};

TEST_F(TalentsTest, ATalentIsStudiedAndSpedUp) {
  const int64_t stones = Items(kWhetstone), candles = Items(kCandle);
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  Tap("quietRoom");
  Tap("entrance1");
  Tap("group2");
  EXPECT_TRUE(IsShown("tree/node1/ready"));
  Tap("tree/node1/open");
  // 18% off 600 seconds leaves 492, which is 8 minutes and 12 seconds.
  EXPECT_THAT(Texts(), AllOf(Contains("18% shorter with VIP"), Contains("00:08:12")));  // of 10 minutes
  Tap("learnButton");
  EXPECT_EQ(Items(kWhetstone), stones - 10);
  EXPECT_THAT(Texts(), Contains("Being studied"));

  // The next one waits for its turn.
  Close(panels::EquipmentTalentStudyPopupPanel);
  // While one study runs, the talent is no longer marked as ready.
  EXPECT_FALSE(IsShown("tree/node1/ready"));
  SignInAgain();
  // The login alone must not finish the study; the level rises only after the speed-up below.
  EXPECT_EQ(LevelOf(kFirstOfClothes), 0);
  Open(panels::EquipmentTalentPanel);
  Tap("learnQueueUpGo");
  Tap("speedBtn");
  Tap("superGrid/0/useOnceBtn");
  Pass(1);
  EXPECT_THAT(Texts(), Contains("Padded Lining is now at level 1!"));
  SignInAgain();
  EXPECT_EQ(Items(kCandle), candles - 1);
  EXPECT_EQ(LevelOf(kFirstOfClothes), 1);
}

TEST_F(TalentsTest, SeveralSpeedUpsTellWhatTheyLeave) {
  EquiptalentCGMessage::CG_Show_Equip_Talent();
  // One item takes 15 minutes off: 98 minutes become 83, shown as 01:23. The seconds are left out
  // of the check.
  EquiptalentCGMessage::CG_Study_Talent(kLongStudy, 0);  // 98 minutes
  Settle();
  Open(panels::EquipmentTalentUseSpeedItemPanel, {1});
  EXPECT_THAT(Texts(), Contains(StartsWith("Left to study after that: 01:23:")));
  Tap("max");
  EXPECT_THAT(Texts(), Contains("That ends the study."));
}

TEST_F(TalentsTest, NoMoreSpeedUpsAreUsedThanTheStudyStillTakes) {
  EquiptalentCGMessage::CG_Study_Talent(kLongStudy, 0);
  Settle();
  const int64_t candles = Items(kCandle);
  Open(panels::EquipmentTalentUseSpeedItemPanel, {1});
  Tap("max");
  // The largest number was picked for 98 minutes, but 38 are left by now. Three items cover 45
  // minutes and two would cover 30, so three are spent, however many were picked.
  LetHoursPass(1);
  Tap("sureBtn");
  EXPECT_EQ(Items(kCandle), candles - 3);  // for 38 minutes
}

TEST_F(TalentsTest, AStudyThatEndsWhileThePlayerIsInTheCityIsNoticed) {
  GameStateManager::Instance().Start(SceneStart::City);
  EquiptalentCGMessage::CG_Study_Talent(kLongStudy, 0);
  Settle();
  EXPECT_TRUE(EquipGiftsDataCenter::ShownStudy());
  // Three hours are more than the 98 minutes needed. The test sends no request afterwards, so the
  // city has to notice the end without one.
  LetHoursPass(3);
  EXPECT_FALSE(EquipGiftsDataCenter::ShownStudy());
}

TEST_F(TalentsTest, SpeedUpsChosenForOneStudyAreNotSpentOnTheNext) {
  EquiptalentCGMessage::CG_Show_Equip_Talent();
  EquiptalentCGMessage::CG_Study_Talent(kOtherStudy, 0);
  // This study waits behind the first. Once the first ends a study is still running, so the panel
  // can't rely on that alone: it has to close, or the items picked for the first would go to this
  // one.
  EquiptalentCGMessage::CG_Study_Talent(kLongStudy, 0);
  Settle();
  Open(panels::EquipmentTalentUseSpeedItemPanel, {1});
  EquiptalentCGMessage::CG_Speed_Study_Talent(kOtherStudy, 1, 1);
  Settle();
  EXPECT_TRUE(EquipGiftsDataCenter::ShownStudy());
  EXPECT_FALSE(IsOpen(panels::EquipmentTalentUseSpeedItemPanel));
}

TEST_F(TalentsTest, ARefusedStudyIsNotCelebrated) {
  // Besides checking the level, this loads the talents, from which the next line takes the one to
  // show.
  EXPECT_EQ(LevelOf(kFirstOfClothes), 0);
  Open(panels::EquipmentTalentStudyPopupPanel, {EquipGiftsDataCenter::ShownTalent(kFirstOfClothes)});
  Serve(Serving::Refusing);
  Tap("learnButton");
  EXPECT_THAT(Texts(), Not(Contains("The study has begun.")));
  Serve(Serving::Usual);
  // The same popup is used again, so a refusal must leave its button working.
  Tap("learnButton");
  EXPECT_THAT(Texts(), Contains("The study has begun."));
}

TEST_F(TalentsTest, AnotherPlayersTalentsAreOnlyLookedAt) {
  // A dot without data counts as no news.
  const auto has_news = [] {
    const auto dot = UiContext::Current().redPoints.eventDispatcher.GetData("EquipGiftsPage1");
    return dot && dot->front().Or(0) > 0;
  };
  EquiptalentCGMessage::CG_Show_Equip_Talent();
  Settle();
  EXPECT_TRUE(has_news());
  EquiptalentCGMessage::CG_Preview_Equip_Talent(20030001);
  Settle();
  ASSERT_TRUE(IsOpen(panels::EquipmentTalentPanel));
  EXPECT_FALSE(IsShown("learnQueueUpGo"));
  Tap("group1");
  // Drops the messages sent so far, so that the check below sees just those caused by opening the
  // talent.
  Sent();
  Tap("tree/node1/open");
  EXPECT_THAT(Texts(), Contains("Level 2 of 5"));
  EXPECT_FALSE(IsShown("learnButton"));
  EXPECT_THAT(Sent(), testing::IsEmpty());
  Close(panels::EquipmentTalentStudyPopupPanel);
  // The player's own dot stays dark while another player's talents are shown, and comes back once
  // that panel is closed.
  EXPECT_FALSE(has_news());
  Close(panels::EquipmentTalentPanel);
  Settle();
  EXPECT_TRUE(has_news());
  EXPECT_EQ(LevelOf(kFirstOfClothes), 0);
}

TEST_F(TalentsTest, GearBecomesStonesAndStonesBecomeFiner) {
  const int64_t stones = Items(kWhetstone);
  Open(panels::EquipmentDecomposPanel);
  Tap("preview");
  // The preview stays shut as long as no gear is chosen.
  EXPECT_FALSE(IsOpen(panels::EquipmentDecomposPreviewPanel)) << "with nothing to tell of";
  Tap("rightSuperGrid/0/iconCtrl");
  Tap("rightSuperGrid/1/iconCtrl");
  Tap("rightSuperGrid/0/iconCtrl");  // out again
  Tap("preview");
  EXPECT_TRUE(IsOpen(panels::EquipmentDecomposPreviewPanel));
  Close(panels::EquipmentDecomposPreviewPanel);
  Tap("decompose");
  Pass(1);
  Settle();
  EXPECT_TRUE(IsOpen(panels::EquipmentDecomposRewardPanel));
  // One piece was taken out again, so these four stones come from the other.
  EXPECT_EQ(Items(kWhetstone), stones + 4);
  Close(panels::EquipmentDecomposRewardPanel);

  Tap("compoundTab");
  const int64_t fine = Items(kFineWhetstone);
  Type("inputs", "2");
  EXPECT_THAT(Texts("targetNumLabel"), ElementsAre("×2"));
  Tap("compound");
  Pass(1);
  Settle();
  SignInAgain();
  // Two finer stones cost ten plain ones, five for each. The counts are read after a new login, so
  // they are the server's.
  EXPECT_EQ(Items(kWhetstone), stones + 4 - 10);
  EXPECT_EQ(Items(kFineWhetstone), fine + 2);
}

class NewcomersTalentsTest : public GameTest {
 protected:
  NewcomersTalentsTest() : GameTest("newcomer") {}
};

TEST_F(NewcomersTalentsTest, TheQuietRoomTellsWhenItsWaysOpen) {
  Open(panels::EquipmentTalentInletPanel);
  EXPECT_THAT(Texts("entrance1"), Contains("Opens at player level 33."));
}

TEST(TalentRules, SpeedUpsCoverTheTimeThatIsLeft) {
  constexpr int64_t kMinute = 60000;
  // A started item counts in full: 25 minutes need three of 10, while 30 need exactly three and
  // not four. No time left, or an item that saves none, gives 0 instead of a division by zero.
  EXPECT_EQ(talents::SpeedUpsFor(25 * kMinute, 10 * kMinute), 3);
  EXPECT_EQ(talents::SpeedUpsFor(30 * kMinute, 10 * kMinute), 3);
  EXPECT_EQ(talents::SpeedUpsFor(0, 10 * kMinute), 0);
  EXPECT_EQ(talents::SpeedUpsFor(25 * kMinute, 0), 0);
}

TEST(TalentRules, BonusesAreRoundedToOneDecimal) {
  // 2.25 and 2.75 are exact in binary, so they are true ties and go to the even digit: 2.2 and
  // 2.8. A whole number gets no decimal, and the second kind of bonus below has no percent sign.
  const std::pair<float, const char*> cases[] = {
      {12.5f, "+12.5%"}, {3, "+3%"}, {2.25f, "+2.2%"}, {2.75f, "+2.8%"}};
  for (const auto& [value, expected] : cases) EXPECT_EQ(talents::BonusText(1, value), expected);
  EXPECT_EQ(talents::BonusText(2, 150), "+150");
}

TEST(TalentRules, PiecesOfAStackAreOrderedTogetherAndOnlyCertainReturnsShown) {
  EquipTemplateVO row;
  row.nType1 = row.nType2 = static_cast<int32_t>(EItemType::NormalItem);
  // 10000 stands for a certain return. The other item, at 9999, misses it by one and must not be
  // listed.
  row.itemId1 = 7, row.num1 = 5, row.Npro1 = 10000;
  row.itemId2 = 8, row.num2 = 1, row.Npro2 = 9999;
  const auto stack = [&](int64_t key) {
    const auto entry = MakeShared<EquipDataInfo>();
    entry->equipBagInfo = MakeShared<EquipBagInfo>();
    entry->equipBagInfo->key = key;
    // The entries point at the local row, which therefore has to outlive them.
    entry->equipTemplateVO = &row;
    return entry;
  };
  const auto first = stack(1), second = stack(2);
  const talents::Pieces pieces = {{first, 1}, {second, 2}, {first, 3}};
  // Three pieces return 5 each, 15 in all. The second number of a piece is not an amount, or the
  // sum would be 30.
  EXPECT_THAT(talents::CertainReturns(pieces), ElementsAre(Amount(EItemType::NormalItem, 7, 15)));
  const auto order = talents::DecomposeOrder(pieces);
  ASSERT_EQ(order->size(), 2u);
  // The first and third piece share a stack and become one entry of two; the other stack follows
  // in the order of its first appearance.
  EXPECT_EQ(order->At(0)->num, 2);
  EXPECT_EQ(order->At(1)->equipKey, 2);
}

}  // namespace
}  // namespace game
