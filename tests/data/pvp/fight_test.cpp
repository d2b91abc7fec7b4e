/*
 * Follows a fight from its request to the way back, and checks the line-ups and player profiles
 * around it. BeginFight or PrepareFight describes the coming fight, EnterFight makes it the
 * running one, and LeaveFight or EndFight closes it. The game state manager is shared by all
 * tests, so those that move it put its earlier state back. The later tests send battle and profile
 * answers and read what the stores keep, which panels open and which requests go out.
 */
#include "data/arena/arena_data_center.h"
#include "data/club/club_data_center.h"
#include "data/club/member_card.h"
#include "data/formation/common_formation.h"
#include "data/formation/lineup_guards.h"
#include "data/formation/main_line_up.h"
#include "data/profiles/other_player_data_center.h"
#include "data/pvp/journey.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/OtherPlayerHeroData.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "enums/modes.h"
#include "panels/ArenaPanel.h"
#include "shell/texts.h"
#include "support/arenas_test.h"
#include "support/stand_in_panels.h"

namespace game {
namespace {

using testing::ElementsAre;

struct FightTest : ArenasTest {
  // The change is noted first, while the manager still holds the state that is being left.
  static void Change(GameState next) {
    NoteSceneChange(next);
    GameStateManager::Instance().SetCurState(next);
  }
};

TEST_F(FightTest, AFailedRequestDropsOnlyItsOwnFight) {
  constexpr int32_t kAnyFeedback = -1002;
  int failures = 0;
  const auto hymn = BeginFight({.type = BattleType::LOSTBATTLEHYMN}, [&] { ++failures; });
  hymn({RequestEnd::Refused, kAnyFeedback});
  EXPECT_EQ(CurrentFight().type, BattleType::NONE);
  EXPECT_EQ(failures, 1);

  const auto older = BeginFight({.type = BattleType::CLUBBOSS_BATTLE});
  const auto newer = BeginFight({.pvpType = EmPVPType::Tower});
  // The older request fails after a newer fight has been begun, so its end must leave the Tower
  // fight alone.
  older({RequestEnd::Unanswered});
  newer({RequestEnd::Done});
  EXPECT_EQ(PvpDataCenter::pvpType(), EmPVPType::Tower);
  EXPECT_EQ(CurrentFight().type, BattleType::NONE);

  EnterFight({});
  const auto revenge = BeginFight({.type = BattleType::ARENANEW_BATTLE});
  // The Tower fight has been entered by now, and the refusal of the next one has to bring it back.
  revenge({RequestEnd::Refused, kAnyFeedback});
  EXPECT_EQ(PvpDataCenter::pvpType(), EmPVPType::Tower);
}

TEST_F(FightTest, AFightLeadsBackToWhereItWasBegun) {
  using enum SceneStart;
  StandInPanels panels;
  panels.Add(std::string(panels::ArenaPanel));
  // A scene given by the caller wins over the current state, and without one the state decides. A
  // panel is opened only if it exists, and from the level map it leads to the city, not back to
  // the map.
  const struct {
    GameState state;
    WayBack given;
    SceneStart scene;
    bool opens;
  } cases[] = {{GameState::GS_CITY, {}, City, false},
               {GameState::GS_CITY, {panels::ArenaPanel}, City, true},
               {GameState::GS_CITY, {"City/NobodyWroteIt"}, City, false},
               {GameState::GS_TOWER, {}, Tower, false},
               {GameState::GS_CLUB, {panels::ArenaPanel}, Club, true},
               {GameState::GS_LEVELMAP, {.scene = LevelMap}, LevelMap, false},
               {GameState::GS_LEVELMAP, {panels::ArenaPanel}, City, true},
               {GameState::GS_CITY, {.scene = Ornament}, Ornament, false}};
  GameStateManager& game = GameStateManager::Instance();
  const GameState before = game.GetCurState();
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    game.SetCurState(each.state);
    PrepareFight({.back = each.given});
    Change(GameState::GS_BATTLE_PVP);
    EnterFight({});
    // A report started from the result screen names no way back of its own, so leaving must still
    // use the one given to the first fight.
    PrepareFight({.report = "seen from the result"});
    // Clears any earlier panel, so that the check below sees only what LeaveFight asks for.
    game.CancelChangeScenePanel();
    LeaveFight();
    EXPECT_EQ(scenes.last, each.scene);
    EXPECT_EQ(game.HasChangeScenePanel(), each.opens);
    EnterFight({});
    EndFight();
    EXPECT_FALSE(CurrentFight().IsReport());
    EXPECT_TRUE(LastFight().IsReport());
    Change(GameState::GS_CITY);
  }
  game.CancelChangeScenePanel();
  game.SetCurState(before);
}

TEST_F(FightTest, EachSceneLeadsBackToTheOneBefore) {
  using enum GameState;
  GameStateManager& game = GameStateManager::Instance();
  const GameState before = game.GetCurState();
  game.SetCurState(GS_CITY);
  Change(GS_CLUB);
  Change(GS_TOWER);
  Change(GS_BATTLE_PVP);
  // A battle is not a stop itself: during it the last stop is the tower it began in, and back in
  // the tower it is the club before that.
  EXPECT_EQ(LastStop().state, GS_TOWER);
  Change(GS_TOWER);
  EXPECT_EQ(LastStop().state, GS_CLUB);
  GoBack();
  // GoBack only asks for the scene; the stop is taken off the journey when the change to the club
  // follows.
  EXPECT_EQ(scenes.last, SceneStart::Club);
  Change(GS_CLUB);
  EXPECT_EQ(LastStop().state, GS_CITY);
  Change(GS_TOWER);
  Change(GS_CITY);  // by name, which ends the journey
  Change(GS_BATTLE_PVP);
  EXPECT_EQ(LastStop().state, GS_CITY);
  game.SetCurState(before);
}

TEST_F(FightTest, ATeamOfItsOwnCountsOnlyDuringTheFight) {
  MainLineUp::Get().slots = MUtils::MakeXYInfoToArenaEmbattleInfo(std::vector<int64_t>{1});
  GameStateManager& game = GameStateManager::Instance();
  const GameState before = game.GetCurState();
  PrepareFight({.type = BattleType::ELITE_BATTLE,
                .team = MUtils::MakeXYInfoToArenaEmbattleInfo(std::vector<int64_t>{2})});
  // Hero 1 stands in the main line-up and hero 2 in the fight's own team, so 3 - hero is the one
  // who must not count.
  for (const auto& [state, hero] : {std::pair(GameState::GS_CITY, 1), {GameState::GS_ELITECOPY_PVE, 2}}) {
    game.SetCurState(state);
    EXPECT_TRUE(ArenaDataCenter::SlotInFormation(hero));
    EXPECT_FALSE(ArenaDataCenter::SlotInFormation(3 - hero));
  }
  game.SetCurState(before);
}

TEST_F(FightTest, OnlyThePlayerWearsHisHallBadgeInAFightThatHeWatches) {
  RoleDataCenter::Info().name = "Wick";
  RoleDataCenter::Info().showBuleVipLevel = 4;
  for (const auto& [fighter, level] : {std::pair("Wick", 4), {"Ash", 0}}) {
    Receive<GC_PVP_Battle_Msg>([fighter = fighter](auto& fight) { fight.myName = fighter; });
    // Only a fight whose left name matches the role's carries his level; for any other fighter it
    // stays 0.
    EXPECT_EQ(PvpDataCenter::State().leftInfo.hall.blue_level, level);
  }
}

TEST_F(FightTest, AFightIsStoredWithItsNamesAndStatuesAndReplayed) {
  Tables({{"statueTemplateVO", "id,quality\n1,3\n2,1\n3,1\n"},
          {"statueLvTemplateVO", "id,statueId,lvl,skill\n1,1,1,10\n2,2,1,20\n3,3,1,10\n"},
          {"SkillTemplateVO", "skillId,skillType\n10,1\n20,2\n"}});
  Localization::Install("robot = Tin Soldier");
  // The own name is translated only with the leading "$", so a player who is really called robot
  // keeps his name, while the enemy's is translated either way.
  for (const auto& [own, enemy, own_shown] :
       {std::tuple("$robot", "robot", "Tin Soldier"), {"robot", "$robot", "robot"}}) {
    Receive<GC_PVP_Battle_Msg>([own = own, enemy = enemy](auto& fight) {
      fight.myName = own;
      fight.enemyName = enemy;
      for (const int32_t id : {9, 2, 1, 3}) {
        auto& statue = Add(fight.enemyStatueInfoList);
        statue.statueId = id;
        statue.statueLv = 1;
      }
    });
    EXPECT_EQ(PvpDataCenter::State().leftInfo.name, own_shown);
    EXPECT_EQ(PvpDataCenter::State().rightInfo.name, "Tin Soldier");
  }
  Localization::Clear();
  std::vector<int32_t> statues;
  for (const auto& statue : PvpDataCenter::State().otherStatueInfo) statues.push_back(statue->statueId);
  // Skill type comes first, then quality, both ascending. Statues 3 and 1 have type 1 with
  // qualities 1 and 3, statue 2 follows with type 2 despite its quality of 1, and statue 9,
  // without a row, goes last.
  EXPECT_THAT(statues, ElementsAre(3, 1, 2, 9));
  EXPECT_EQ(scenes.replays, 2);
}

TEST_F(FightTest, AGuardedLineUpKeepsAHero) {
  using Keys = std::vector<int64_t>;
  using enum GuardedMode;
  using F = CommonFormation;
  // Who stands in a line-up, and who is to go. Hero 5 is on trial, which counts in the alliance war alone.
  const std::tuple<GuardedMode, F::Tag, Keys, Keys, bool> cases[] = {
      {CrossArena, F::CrossArenaFightFormationTag_1, {1, 2}, {1}, true},
      {CrossArena, F::CrossArenaFightFormationTag_3, {1, 2}, {1, 2}, false},
      {CrossArena, F::CrossArenaDefenceFormationTag_1, {1, 5}, {1}, false},
      {PlaneWar, F::PlaneWarFightFormationTag, {1, 5}, {1}, false},
      {CrossAlliance, F::CrossAllianceDefenceFormationTag_3, {1, 5}, {1}, true},
      {CrossArena, F::CrossArenaDefenceFormationTag_1, {F::kEmptySlot}, {1}, true},
      {CrossAlliance, F::CrossAllianceFightFormationTag_1, {1}, {1}, true},
      {PlaneWar, F::PlaneWarFightFormationTag, {99}, {1}, true}};
  // A line-up survives if someone who counts is left in it. One that was empty or held only the
  // unknown key 99 has nothing to lose, and the alliance's fight line-up is not guarded, unlike
  // its defence, so emptying it is allowed.
  for (const auto& [mode, tag, saved, chosen, survives] : cases) {
    F::Receive(F::ConvertTag(tag), saved);
    EXPECT_EQ(LineUpsSurvive(mode, chosen), survives) << tag;
    // Emptied again, or this line-up would weigh on the later cases of the same mode.
    F::Receive(F::ConvertTag(tag), {});
  }
  // With true the heroes listed under 0 are left out; with false all lists are joined.
  EXPECT_THAT(ChosenHeroKeys({{0, {1}}, {1, {2, 3}}}, true), ElementsAre(2, 3));
  EXPECT_THAT(ChosenHeroKeys({{0, {1}}, {1, {2}}}, false), ElementsAre(1, 2));
}

TEST_F(FightTest, AnotherPlayersLineUpIsShownAndEachHeroAskedForOnce) {
  using Others = OtherPlayerDataCenter;
  Constants().maxFormationSize = 2;
  // The same answer comes twice to show that the second replaces the first: four heroes, not
  // eight.
  for (int answers = 0; answers < 2; ++answers) {
    Receive<GC_Show_RoleHero_Msg>([](auto& answer) {
      for (const uint8_t position : {3, 0, 1, 9}) {
        auto& hero = Add(answer.arenaInfo->arenaHeroList);
        hero.key = 100 + position;
        hero.heroId = 10;
        hero.pvpbattle = position;
      }
    });
  }
  EXPECT_TRUE(WasOpened("City/FormationOthersPanel"));
  EXPECT_EQ(Others::Inspected().othersHeroDataList.size(), 4u);
  std::vector<int64_t> slots;
  for (const auto& slot : Others::Inspected().othersFomation) slots.push_back(slot->heroKey);
  // Slots stand for positions 1 to 3, with 0 for the gap at 2. The heroes at positions 0 and 9 are
  // kept in the list but get no slot.
  EXPECT_THAT(slots, ElementsAre(101, 0, 103));

  const auto hero = Others::GetOthersHeroData(101);
  Others::AskForOthersHeroDetails(101);
  Others::AskForOthersHeroDetails(101);
  Others::Inspected().as = InspectedAs::AllStarChampion;
  Others::AskForOthersHeroDetails(103);
  // The second question about hero 101 is swallowed while the first is open, and a champion's hero
  // is asked for with a different message.
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Select_RoleHero", "CG_Requset_Hero_Data"));
  Receive<GC_Select_RoleHero_Msg>([](auto& answer) { answer.showHeroDetailed = Hero(101, 10, 40); });
  EXPECT_EQ(hero->heroServerData->lv, 40);
}

TEST_F(FightTest, OnlyTheClubMemberWhoWasTappedIsShownWithHisCard) {
  GameStateManager& game = GameStateManager::Instance();
  const GameState before = game.GetCurState();
  game.SetCurState(GameState::GS_CLUB);
  constexpr int64_t kTapped = 7, kOther = 8;
  const auto member = MakeShared<ClubMemberInfoBean>();
  member->uid = kTapped;
  ShowClubMember(member);
  // The order matters: an answer about someone else does not use up the tap, the tapped member's
  // first answer does, and his second opens no card.
  for (const auto& [shown, has_card] : {std::pair(kOther, false), {kTapped, true}, {kTapped, false}}) {
    Receive<GC_Show_RoleHero_Msg>([&](auto& answer) { answer.arenaInfo->roleKey = shown; });
    EXPECT_EQ(WasOpened("Club/ClubRoleOwnHeroPanel"), has_card) << shown;
  }
  game.SetCurState(before);
}

TEST_F(FightTest, OtherPlayersHeroesAreCachedApartAndAskedForAgainWhenStale) {
  Constants().lookover_OtherPeople_CheckCD = 10;
  Receive<GC_Requset_Hero_Data_Msg>([](auto& answer) {
    answer.roleKey = 12;
    answer.heroKey = 345;
  });
  // Role 12 with hero 345 and role 123 with hero 45 would collide if their digits were simply
  // joined. After 9000 the entry is fresh and shown without asking; at 11,000 it is past the limit
  // of 10 seconds, so it is still shown but asked for again.
  const std::tuple<int64_t, int64_t, int64_t, bool, bool> cases[] = {
      {9000, 12, 345, false, true}, {0, 123, 45, true, false}, {2000, 12, 345, true, true}};
  for (const auto& [wait, role, hero, asked, published] : cases) {
    // Called for its effect: it clears a publication left over from the previous case.
    WasPublished(EmDataType::OtherPlayerHeroData);
    Pass(wait);
    OtherPlayerDataCenter::RequestOtherRoleHero(role, hero);
    EXPECT_EQ(!requests.Take().empty(), asked) << wait;
    EXPECT_EQ(WasPublished(EmDataType::OtherPlayerHeroData), published) << wait;
  }
}

}  // namespace
}  // namespace game
