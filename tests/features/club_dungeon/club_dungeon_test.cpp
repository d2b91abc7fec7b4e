/*
 * Follows a club's castles through a day: heroes are lent before the battle, waves are won during
 * it, and then a boss can be fought. Plain tests first pin down the rules for steps, hours and the
 * lent team. The fixture arrives at noon on the entrance panel, and its helpers build on each
 * other: LendHero has to run before the battle hours, ComeBackAt moves into them, and WinWaves
 * then needs the lent hero. What the tests share is the server's clock and the state of the data
 * center, so the order of these calls matters.
 */
#include "core/durations.h"
#include "data/club/club_battle_data_center.h"
#include "data/system/server_day.h"
#include "enums/game_flow.h"
#include "features/club_dungeon/castle_rules.h"
#include "features/club_dungeon/hero_card.h"
#include "panels/ClubFBSelectedLevelPanel.h"
#include "panels/ClubFbEntrancePanel.h"
#include "panels/ClubFbHelpHeroPanel.h"
#include "panels/ClubFbPVPPanel.h"
#include "panels/ClubFbPvpLineUpPanel.h"
#include "panels/ClubFbResultPanel.h"
#include "protocol/war.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "support/duel_test.h"
#include "support/time_zone.h"

namespace game::club_dungeon {
namespace {

using namespace testing;
using Dungeon = ClubBattleDataCenter;

TEST(CastleStepTest, TheBattleInterruptsAndItsEndBeginsAnew) {
  using enum CastleStep;
  struct Case {
    CastleStep from;
    bool is_fighting, has_lent;
    CastleStep to;
  };
  // Without a battle a player keeps the step he is busy with, so Lending and Arranging stay. A
  // battle pulls him out of Arranging, and its end leads to Waiting or MayLend, depending only on
  // whether a hero is lent.
  for (const auto& [from, is_fighting, has_lent, to] :
       {Case{Unknown, false, false, MayLend}, Case{Unknown, false, true, Waiting},
        Case{Lending, false, false, Lending}, Case{Arranging, false, true, Arranging},
        Case{Arranging, true, true, Fighting}, Case{Fighting, false, true, Waiting},
        Case{Fighting, false, false, MayLend}}) {
    EXPECT_EQ(StepAfter(from, is_fighting, has_lent), to)
        << static_cast<int>(from) << is_fighting << has_lent;
  }
}

TEST(CastleStepTest, TheClockCountsToTheNextBeginningOrEnd) {
  const BattleHours hours{100, 200};
  // The beginning belongs to the battle and the end does not: second 100 counts 100 to the end,
  // and second 200 already counts to the next day, 86400 - 200 + 100 = 86300.
  for (const auto& [second, left] : {std::pair(0, 100), {99, 1}, {100, 100}, {199, 1}, {200, 86300}})
    EXPECT_EQ(hours.UntilChange(second), left) << second;
}

// Removing 12 moves 13 and 14 forward, 15 takes the fourth place, and adding 11 again changes
// nothing. Fill then overwrites only the places it has members for, so 21 and 22 replace 11 and 13
// while 14 and 15 stay. Adding beyond the last place is ignored.
TEST(LentTeamTest, PlacesHaveNoGapsHoweverItIsEdited) {
  LentTeam team;
  for (const int64_t member : {11, 12, 13, 14}) team.Add(member);
  team.Remove(12);
  team.Add(15);
  team.Add(11);
  std::vector<std::pair<int64_t, int32_t>> places;
  for (const auto& place : team.ToPlacements()) places.emplace_back(place->key, place->coordId);
  EXPECT_THAT(places, ElementsAre(Pair(11, 1), Pair(13, 2), Pair(14, 3), Pair(15, 4)));
  EXPECT_EQ(LentTeam(team.ToPlacements()), team);
  team.Fill({21, 22});
  EXPECT_THAT(team.Members(), ElementsAre(21, 22, 14, 15));
  for (int64_t member = 31; member < 40; ++member) team.Add(member);
  EXPECT_EQ(team.Members().size(), LentTeam::kPlaces);
}

TEST(LentHeroCardTest, ItsCaptionsTakeTurns) {
  // The captions share one cycle: the first is half faded in at 0.25, full at 1, gone at 3 in
  // favour of the second, and full again at 5.
  for (const auto& [time, first, second] :
       {std::tuple(0.25, 0.5f, 0.f), {1, 1.f, 0.f}, {3, 0.f, 1.f}, {5, 1.f, 0.f}}) {
    EXPECT_FLOAT_EQ(TurnAlpha(time, true), first) << time;
    EXPECT_FLOAT_EQ(TurnAlpha(time, false), second) << time;
  }
}

class ClubDungeonTest : public DuelTest {
 protected:
  ClubDungeonTest() : DuelTest("leader") { ComeBackAt(12); }

  // The battle is in the evening.
  void ComeBackAt(int64_t hour) {
    const int64_t now = ServerTimeOfDay() / kHour;
    // Only moves forward: from 12 to 19 is 7 hours, from 19 to 12 is (12 - 19 + 24) % 24 = 17,
    // which is the next day. The minutes of the current hour are kept, because now is rounded
    // down.
    ComeBackAfter(static_cast<int>((hour - now + 24) % 24));
    Open(panels::ClubFbEntrancePanel);
  }
  // Expects the entrance panel to be open. A failed ASSERT leaves only this helper, so the calling
  // test goes on after it.
  void LendHero() {
    Tap("castle 1");
    ASSERT_TRUE(IsOpen(panels::ClubFbHelpHeroPanel));
    Tap("slots/11");  // a free place
    Tap("choices/0/portrait");
    Tap("OKBtn");
    ASSERT_TRUE(Dungeon::IsMyHeroHelped());
  }
  void WinWaves() {
    Tap("castle 1");
    Tap("action");
    Until(GameState::GS_CLUB_PVE);
    EXPECT_THAT(Texts(), IsSupersetOf({"Gatehouse", "Difficulty I"}));
    // No wave is really played. The report is sent by hand with the wave the game is at and hearts
    // left over, which is enough for the result to count as a win.
    WarReportInfo report;
    report.waveId = GameStateManager::Instance().WaveID;
    constexpr int32_t kHeartsLeft = 10;
    WarCGMessage::CG_War_Report(kHeartsLeft, "", 0, 0, 0, 0, 0, 0, report, {}, {}, {}, {}, {});
    Settle();
    ASSERT_TRUE(IsOpen(panels::ClubFbResultPanel));
    EXPECT_THAT(Texts("ClubFbResultPanel"), testing::Contains("You have held the castle!"));
    EXPECT_EQ(AudioMgr::CurrentMusic(), AudioMgr::SOUND_WIN);
    Tap("okBtn");
    Until(GameState::GS_CLUB_BATTLE);
    Settle();
    EXPECT_EQ(AudioMgr::CurrentMusic(), AudioMgr::MUSIC_CITY);
  }
};

TEST_F(ClubDungeonTest, ALentHeroHoldsTheCastleAndThenFightsItsBoss) {
  LendHero();
  ComeBackAt(19);
  EXPECT_TRUE(Dungeon::IsMyHeroHelped());
  WinWaves();
  ASSERT_TRUE(IsOpen(panels::ClubFbEntrancePanel));
  EXPECT_TRUE(Dungeon::State().isMyBattlePassed);

  Tap("castle 1");
  ASSERT_TRUE(IsOpen(panels::ClubFbPVPPanel));
  // Without a saved team this button leads to the line-up. Only after saving and closing that
  // panel does the second tap start the duel.
  Tap("fight");
  ASSERT_TRUE(IsOpen(panels::ClubFbPvpLineUpPanel));
  Tap("auto");
  Tap("save");
  Close(panels::ClubFbPvpLineUpPanel);
  Tap("fight");
  WatchAndLeave();
  ASSERT_TRUE(IsOpen(panels::ClubFbPVPPanel));
  EXPECT_THAT(Texts("fightTimes"), ElementsAre("Fights left: 1/3"));
  SignInAgain();
  Open(panels::ClubFbEntrancePanel);
  EXPECT_TRUE(Dungeon::State().isMyBattlePassed);
  EXPECT_EQ(Dungeon::GetMyCastleInfo()->challenge, 1);
}

TEST_F(ClubDungeonTest, WhoeverCannotFightABossReadsWhy) {
  ComeBackAt(19);
  Open(panels::ClubFbPVPPanel, {11});
  EXPECT_THAT(Texts("fightTimes"), ElementsAre(TextOf("clubfb_onlywatch")));
  // This is noon of the following day, so a hero can be lent again before the next battle. Until
  // here none was lent, which is why the first text only allowed watching.
  ComeBackAt(12);
  LendHero();
  ComeBackAt(19);
  WinWaves();
  Open(panels::ClubFbPVPPanel, {12});
  EXPECT_THAT(Texts("fightTimes"), ElementsAre(TextOf("clubbattle_pve_posted_canotfight_noheroin")));
  Close(panels::ClubFbPVPPanel);

  Open(panels::ClubFbPVPPanel, {11});
  // The answer arrives while the panel is open, so it has to redraw itself and take away the
  // button without being opened again.
  Answer(
      "GC_Club_Enter_Battle",
      R"({"clubCastleInfoList": [{"castleId": 11, "bossId": 60070, "isCompletePve": 1, "isCompletePvP": 1}]})");
  EXPECT_THAT(Texts("fightTimes"), ElementsAre(TextOf("club_battle_pvp_complatetoday")));
  EXPECT_FALSE(IsShown("fight"));
}

TEST_F(ClubDungeonTest, TheGroundsCallWhoeverIsWantedInACastle) {
  const auto enter_grounds = [this] {
    GameStateManager::Instance().Start(SceneStart::Club);
    Until(GameState::GS_CLUB);
    Settle();
    if (IsShown("noticeGroup")) Tap("noticeGroup");
  };
  // The dot is checked in three situations: a hero is still wanted, the hero is lent, and the
  // battle has begun.
  enter_grounds();
  EXPECT_TRUE(IsShown("dungeon/dot"));
  Tap("ways/dungeon");
  LendHero();
  Close(panels::ClubFbHelpHeroPanel);
  Close(panels::ClubFbEntrancePanel);
  EXPECT_FALSE(IsShown("dungeon/dot"));
  ComeBackAt(19);
  enter_grounds();
  EXPECT_TRUE(IsShown("dungeon/dot"));
}

TEST_F(ClubDungeonTest, ItsHoursAreTheServersWhereverTheDeviceIs) {
  // In POSIX notation the sign is turned round, so this device is nine hours ahead of UTC. A
  // countdown made from local time would miss the expected five or six hours.
  const InTimeZone elsewhere("FAR-9");
  Open(panels::ClubFbEntrancePanel);
  EXPECT_THAT(Texts("battleTime"), ElementsAre(MatchesRegex("Battle begins in 0[56]:.*")));
}

TEST_F(ClubDungeonTest, AtTheBattlesEndItsBossIsLeft) {
  LendHero();
  ComeBackAt(22);
  WinWaves();
  Tap("castle 1");
  Tap("changeTeam");
  // From 22 o'clock this passes midnight with the line-up still open over the boss's panel. Both
  // have to close by themselves, and the castles return to lending.
  LetHoursPass(2);
  Pass(6);
  Settle();
  EXPECT_FALSE(IsOpen(panels::ClubFbPvpLineUpPanel));
  EXPECT_FALSE(IsOpen(panels::ClubFbPVPPanel));
  EXPECT_THAT(Texts("tips"), ElementsAre("Tap a castle and lend it a hero."));
}

TEST_F(ClubDungeonTest, TheNextDayItsCastlesWantHeroesAgain) {
  LendHero();
  ComeBackAt(19);
  WinWaves();
  ComeBackAt(12);
  EXPECT_FALSE(Dungeon::State().isMyBattlePassed);
  EXPECT_FALSE(Dungeon::IsMyHeroHelped());
  // The asserts inside show that the castle really takes a hero again, beyond the two flags being
  // cleared.
  LendHero();
}

TEST_F(ClubDungeonTest, WhoeverWaitsInHisCastleIsCalledToItsBattle) {
  LendHero();
  EXPECT_THAT(Texts("action"), ElementsAre(TextOf("clubfb_switchhero")));
  LetHoursPass(7);
  Pass(6);  // the same is not asked for at once
  Settle();
  EXPECT_THAT(Texts("action"), ElementsAre(TextOf("clubfb_beginbattle")));
}

TEST_F(ClubDungeonTest, TheLevelOfTomorrowIsChosenDuringTheBattle) {
  Tap("tomorrow");
  Tap("levels/0/choice");
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Club_Level_Info"))));
  ComeBackAt(19);
  // Sets the choice back, so that tapping the first level is a change and the 1 read below can
  // only come from that tap.
  Dungeon::State().selectLevel = 0;
  Tap("tomorrow");
  // Takes what was sent so far, so that the message looked for below belongs to the next tap.
  Sent();
  Tap("levels/0/choice");
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_Club_Level_Info")));
  EXPECT_EQ(Dungeon::State().selectLevel, 1);
  Dungeon::State().openLevel = 1;
  const std::string condition = Texts("levels/1/openCondition").at(0);
  // The row itself already shows this text, so finding it proves nothing. Only a higher count
  // after the tap shows that the toast appeared.
  const auto told = std::ranges::count(Texts(), condition);
  Tap("levels/1/choice");
  EXPECT_GT(std::ranges::count(Texts(), condition), told) << "a toast says the same";
}

}  // namespace
}  // namespace game::club_dungeon
