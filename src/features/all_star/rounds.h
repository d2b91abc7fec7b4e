#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "data_types/CrossServAllStarDataUpdate.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/modes.h"
#include "features/all_star/championship.h"
#include "framework/panels/screen_part.h"
#include "widgets/players/bracket.h"
#include "widgets/players/duel_list.h"

// The matches of the World Championship's groups and final. Two players fight three times in each.
namespace game::all_star {

using WorldMatch = Shared<AllstarBattleInfo>;

// One of a match's fights, which can be watched by its report.
struct MatchFight {
  int64_t report = 0, winner = 0;
};
std::vector<MatchFight> FightsOf(const AllstarBattleInfo& match);
std::array<int32_t, 2> WinsOf(const AllstarBattleInfo& match);
std::optional<size_t> WinnerOf(const AllstarBattleInfo& match);  // a side, once all fights are over
EmBattleResultStatus ReportKindOf(const AllstarBattleInfo& match);
// How a fight went for the player, if he was in it.
std::optional<bool> OwnResult(const AllstarBattleInfo& match, const MatchFight& fight);
// Whether the player may still fight in this championship. Who doesn't come into its next part is out; who
// loses a semi-final plays for the third place.
bool HasMatchesLeft();
// The key of what the player reads then: only one of them is the champion.
std::string_view WordsAfterMatches();

DuelLine LineOf(const WorldMatch& match);
BracketMatch TreeMatchOf(const WorldMatch& match);

// How far the groups or the final are.
struct RoundState {
  static constexpr int32_t kUnderWay = 2;

  int32_t round = 0;     // 1 to 3 in the groups, 4 and 5 in the final
  int32_t progress = 0;  // 1: the fight is to begin, 2: it is under way
  int32_t fight = 0;     // of the round's three, from 1
  Deadline next_fight, stage_end;
};
std::optional<RoundState> RoundStateOf(Section section);

struct RoundWords {
  std::string now, next;  // what happens, and what follows
};
RoundWords WordsOf(Section section, Stage stage, const std::optional<RoundState>& state);

std::string SupportText(const List<int32_t>& bets, size_t side);  // the share of a player's backers

void AskForRounds(Section section);
WorldMatch MatchOf(int32_t group);  // as the latest answer tells of it; null while it isn't known
int32_t AreaOf(int32_t group);      // of the draw, from 1

// Which round runs, and when its next fight begins. The piece is `RoundClock`.
class RoundClock : public ScreenPart {
 public:
  Field<int> section{"section", static_cast<int>(Section::CSASSUI_Teambattle)};  // 0 is the one that runs
  void OnEnable() override { Watch(EmDataType::CrossServAllStarDataUpdate, &RoundClock::Redraw); }

 private:
  void Redraw();

  Field<UILabel> now_{"roundNow"}, next_{"roundNext"}, banner_{"bannerText"};
  Field<Node> left_{"roundLeft"}, fight_{"roundFight"};
  Field<Node> begins_{"roundBegins"}, rages_{"roundRages"};  // effects round the word of the fight
};

// Both blessings as text, with the way to raise them while they are of use. The piece is `OwnBlessings`.
class OwnBlessings : public ScreenPart {
 public:
  void OnEnable() override { Watch(EmDataType::CrossServAllStarDataUpdate, &OwnBlessings::Redraw); }

 private:
  void Redraw();

  Field<UILabel> text_{"blessings"};
  Field<Node> bless_{"bless"};
};

}  // namespace game::all_star
