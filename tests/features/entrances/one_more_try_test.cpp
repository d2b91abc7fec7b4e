/*
 * Checks for nine modes that a try bought after the day's tries are used up is shown and can
 * really be spent. A row of kSales names the player, the way to use up the tries, the panel, the
 * taps that buy and use one, and the request expected at the end. The single test sets the
 * server's record, signs in again so that the game loads it, buys, reads the screen and then
 * starts the fight.
 */
#include <array>
#include <vector>

#include "data/system/server_day.h"
#include "panels/AllStarPanel.h"
#include "panels/ArenaPanel_new.h"
#include "panels/ClubArmyBossPanel.h"
#include "panels/ClubFbEntrancePanel.h"
#include "panels/CrossServerAllStarQualifyingPanel.h"
#include "panels/DailyInstancePanel.h"
#include "panels/DoubleTowerMainPanel.h"
#include "panels/UIFbLevelPanel.h"
#include "panels/WorldBossUIPanel.h"
#include "support/game_test.h"

namespace game {
namespace {

using testing::Contains;
using testing::HasSubstr;

using Taps = std::vector<const char*>;

// A mode that sells one more try of the day.
struct Sale {
  // The name also becomes the name of the test, so it may hold only letters, digits and
  // underscores.
  const char *name, *player;
  void (*use_up)(RunningGame&);  // the day's tries
  std::string_view panel;
  // Handed to the panel when it opens, such as the stage or the trial to show.
  std::vector<int32_t> args;
  Taps buy;
  const char *shown, *text;  // where the screen tells of the bought try, and how
  Taps use;
  const char* request;
};

// By day a hero is lent to the castle, which is fought for in the evening.
void ComeBackAt(RunningGame& game, int64_t hour) {
  constexpr int64_t kHour = 3'600'000;
  // The hours until the clock next shows the wanted one, from 0 to 23. From 15 to 12 it is (12 -
  // 15 + 24) % 24 = 21, and from 12 to 19 it is 7. The minutes are cut off, so the player arrives
  // somewhere within that hour.
  game.ComeBackAfter(static_cast<int>((hour - ServerTimeOfDay() / kHour + 24) % 24));
  game.Open(panels::ClubFbEntrancePanel);
}
void LendHeroToCastle(RunningGame& game) {
  // The hero has to be lent at 12, before the castle can be fought for at 19. The record is
  // changed last, so that it holds for the evening.
  ComeBackAt(game, 12);
  for (const char* name : {"castle 1", "slots/11", "choices/0/portrait", "OKBtn"}) game.Tap(name);
  ComeBackAt(game, 19);
  game.WillHold("club_dungeon", R"({"fights": 0})");
}

// The records do not all count the same thing. For the trials, fights is what has been used, 2 of
// 2, while the championships hold what is left, 0. In either case no try remains before the
// purchase, and the expected text tells of the one that was bought.
const Sale kSales[] = {
    {"NightmareStages",
     "veteran",
     [](RunningGame& game) {
       // The stage is used up in two places, in the role and in the campaign's record of the day,
       // and both are set to 3.
       game.WillAnswer("GC_Loading_Role", R"({"roleWarBean": {"hardWaveUseTimes": 3}})");
       game.WillHold("campaign", R"({"today": {"fights": {"10261": 3}}})");
     },
     panels::UIFbLevelPanel,
     {10261},
     {"resetBtn", "normalOkBtn"},
     "sheet",
     "Fights left today: 1/3",
     {"enterBattleBtn"},
     "CG_War_Start isFast=0 waveId=10261"},
    {"Trials",
     "veteran",
     [](RunningGame& game) { game.WillHold("daily_trials", R"({"1": {"fights": 2, "bought": 0}})"); },
     panels::DailyInstancePanel,
     {1},
     {"buyChallegeTimesBtn", "confirmBtn"},
     "numLabel",
     "1/3",
     {"difficultyGrid/0", "challegeBtn", "fightFomationBtn"},
     "CG_WarDaily_Challenge"},
    {"Castles",
     "leader",
     LendHeroToCastle,
     panels::ClubFbEntrancePanel,
     {},
     {"castle 1", "action", "OKBtn"},
     "about",
     "Fights left: 1/3",
     {"action"},
     "CG_Club_Battle_Challenge"},
    {"ClubBosses",
     "member",
     [](RunningGame& game) { game.WillHold("club_boss_today", R"({"fights": 2, "bought": 0})"); },
     panels::ClubArmyBossPanel,
     {},
     {"buyFight", "OKBtn"},
     "fightTimes",
     "1/",
     {"fight", "fightFomationBtn"},
     "CG_ClubBoss_battle"},
    {"Arena",
     "veteran",
     [](RunningGame& game) {
       // The bag is emptied too, so that no ticket is left over and the one on the screen is the
       // bought one.
       game.WillHold("arena_day", R"({"fights": 99})");
       game.WillAnswer("GC_Show_ItemBagInfo_List", R"({"showItemBagList": []})");
     },
     panels::ArenaPanel_new,
     {},
     {"buyTickets", "confirm"},
     "tickets",
     "1",
     {"standing/fight", "rivals/0/fight", "fightFomationBtn"},
     "CG_Challenge_Arenanew"},
    {"Championship",
     "star1",
     [](RunningGame& game) { game.WillHold("all_star_ladder", R"({"left": 0})"); },
     panels::AllStarPanel,
     {},
     {"buy", "ok"},
     "fightsLeft",
     "1",
     {"rivals/0/challenge"},
     "CG_Challenge_AllStar"},
    {"WorldChampionship",
     "star2",
     [](RunningGame& game) { game.WillHold("world_all_star", R"({"left": 0})"); },
     panels::CrossServerAllStarQualifyingPanel,
     {},
     {"buyFights", "confirm"},
     "fightsLeft",
     "1",
     {"rivals/0/fight"},
     "CG_Cross_Challenge_AllStar"},
    {"TwinTowers",
     "veteran",
     [](RunningGame& game) { game.WillHold("twin_towers", R"({"keys": 0})"); },
     panels::DoubleTowerMainPanel,
     {},
     {"buyBtn", "confirm"},
     "vitality",
     "1",
     {"fightBtn", "fillUp", "fightFomationBtn"},
     "CG_TeamClimb_Fight"},
    {"WorldBoss",
     "veteran",
     [](RunningGame& game) { game.WillHold("world_boss_today", R"({"fights": 3, "bought": 0})"); },
     panels::WorldBossUIPanel,
     {},
     {"fightBtn", "OKBtn"},
     "fightTimes",
     "Fights left: 1",
     {"fightBtn", "fightFomationBtn"},
     "CG_WorldBoss_Fight"},
};

class OneMoreTryTest : public GameTest, public testing::WithParamInterface<Sale> {
 protected:
  // The player comes from the row, as some modes need a club's leader or a member. The parameter
  // is already set when the fixture is built, so it can be read here.
  OneMoreTryTest() : GameTest(GetParam().player) {}
  void Show() {
    Open(GetParam().panel, Args(GetParam().args.begin(), GetParam().args.end()));
    Frames(6);
    Settle();
  }
};

TEST_P(OneMoreTryTest, IsShownAndCanBeUsed) {
  const Sale& sale = GetParam();
  Show();  // the day's count begins
  // The record changes on the server's side while the game still holds the old count. Signing in
  // again loads the new one, and the panel is then opened a second time to show it.
  sale.use_up(*this);
  SignInAgain();
  Show();
  for (const char* name : sale.buy) Tap(name);
  EXPECT_THAT(Texts(sale.shown), Contains(HasSubstr(sale.text)));
  // Drops the requests of the purchase, so that the last check sees those made by using the try.
  Sent();
  for (const char* name : sale.use) Tap(name);
  // Compares a part of the request, so a row may give its name alone or, as for the nightmare
  // stage, its arguments too.
  EXPECT_THAT(Sent(), Contains(HasSubstr(sale.request)));
}

INSTANTIATE_TEST_SUITE_P(Modes, OneMoreTryTest, testing::ValuesIn(kSales),
                         [](const auto& sale) { return sale.param.name; });

}  // namespace
}  // namespace game
