/*
 * Sends each visitor away for a set number of hours and checks what the return brings. One pass
 * over the rows opens and closes each panel and, where a row names a topic, sets the server's
 * record of the player. After the absence the mail list is asked for once, and a second pass over
 * the same rows looks for mail titles and panel texts. One absence therefore serves all rows of a
 * visitor, and a row with empty fields skips the steps that need them.
 */
#include "data/mail/mail_data_center.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "support/game_test.h"

namespace game::city {
namespace {

using testing::Contains;
using testing::HasSubstr;

struct Mode {
  std::string_view panel;
  std::string_view letter;                    // how the title of what the last edition still owed begins
  std::string_view says = {};                 // on the next edition's first visit
  std::string_view topic = {}, reached = {};  // what the server's rules hold of him before he leaves
};

struct Visitor {
  std::string_view player;
  int hours;  // that he stays away, until the next edition runs
  std::vector<Mode> modes;
};

class NextEditionTest : public RunningGame, public testing::TestWithParam<Visitor> {
 protected:
  static std::vector<std::string> Letters() {
    std::vector<std::string> titles;
    // Reads the titles out of the mail list as it stands now, so the list must have been requested
    // and settled before.
    for (const auto& mail : *MailDataCenter::Mails()) titles.push_back(mail->email->title);
    return titles;
  }
};

TEST_P(NextEditionTest, WhatWasEarnedComesByMailAndTheNextEditionCanBeginAnew) {
  const auto& [player, hours, modes] = GetParam();
  SignIn(player);
  for (const Mode& mode : modes) {
    Open(mode.panel);
    Close(mode.panel);
    // Set after the visit and before the absence, so the edition that runs out meanwhile is
    // settled with these points.
    if (!mode.topic.empty()) WillHold(mode.topic, mode.reached);
  }
  ComeBackAfter(hours);
  MailDataCenter::RequestMailList(false);
  Settle();
  for (const Mode& mode : modes) {
    SCOPED_TRACE(mode.panel);
    // An empty prefix would match any title, so a row without a letter makes no claim about the
    // mail.
    if (!mode.letter.empty()) {
      EXPECT_THAT(Letters(), Contains(testing::StartsWith(std::string(mode.letter))));
    }
    if (mode.says.empty()) continue;
    Open(mode.panel);
    EXPECT_THAT(Texts(), Contains(HasSubstr(mode.says)));
    Close(mode.panel);
  }
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

// Counted in hours like Visitor::hours: 7 * 24 = 168.
constexpr int kWeek = 7 * 24;

// The leader stays away 6 * 24 - 20 = 124 hours. The player's name becomes the suffix of the
// test's name, so it must be unique here and consist of letters, digits or underscores.
INSTANTIATE_TEST_SUITE_P(
    Players, NextEditionTest,
    testing::Values(Visitor{"veteran",
                            kWeek,
                            {{"City/ArenaPanel_new", "function_arena", "season", "arena",
                              R"({"points": 1100, "fought": true})"},
                             {"City/UILadderMatchPanel", "Ladder_MailWeek", "", "ladder",
                              R"({"points": 2000})"},
                             {"City/AirshipMainPanel", "Airship_MailFinal", "The season ends in", "plane_war",
                              R"({"fought": 1})"},
                             {"City/ClimbRankingPanel", "Tower_Title"}}},
                    Visitor{"leader", 6 * 24 - 20, {{"City/UICrossAllianceInletPanel", "", "Opens in"}}},
                    Visitor{"member", 18, {{"Club/ClubWarMainPanel", "club_war_mail", "First round"}}},
                    Visitor{"reveller",
                            kWeek,
                            {{"City/GrowthTaskPanel", "Growth_Title"},
                             {"City/AnniversaryWishPanel", "function_wishing_well"},
                             {"City/UISearchTreasureActivityPanel", "function_treasure_search"},
                             {"City/RecruitRankingPanel", "function_recruiting_race"},
                             {"City/LevelRankPanel", "function_level_race"},
                             {"City/PowerRankPanel", "function_power_race"},
                             {"City/VadiPowerPanel", "function_power_festival"},
                             {"City/GoldListRankingSelectPanel", "GoldListRanking_Charge"}}}),
    [](const auto& info) { return std::string(info.param.player); });

}  // namespace
}  // namespace game::city
