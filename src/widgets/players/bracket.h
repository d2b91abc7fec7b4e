#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "protocol/record.h"
#include "widgets/live_values.h"
#include "widgets/players/player_tag.h"

namespace game {

// Two players who meet in a knock-out.
struct BracketMatch {
  enum class Winner { Open, First, Second };
  // Where the winner's way has led: he has not been found, he is still in, or he has lost later.
  enum class Path { Open, GoesOn, Ended };

  Shared<MessageRecord> entry = {};                   // the mode's own record of it
  std::array<Shared<MessageRecord>, 2> players = {};  // null: an empty seat
  Winner winner = Winner::Open;
  bool hasReplay = false;

  Shared<MessageRecord> Best() const;
  Path PathTo(const BracketMatch& next) const;
};

struct BracketRound {
  std::string name;
  std::vector<BracketMatch> matches = {};  // half as many as in the round before
};

class BracketSeat : public PlayerTag {
 public:
  void Seat(const Shared<MessageRecord>& player, std::optional<bool> won);
  void OnUpdate() override;  // a tablet is no wider in units, but has room for larger letters in two lines
  void OnSeatClick();

 private:
  Shared<MessageRecord> who_;
  std::optional<bool> fits_tall_;
  Field<int> lines_{"lines", 1};  // that a name may take on a phone
  Field<Node> filled_{"filled"}, empty_{"emptySeat"}, won_{"won"};
};

class BracketCell : public Component {
 public:
  void Show(const BracketMatch& match, bool first_round, bool upper, const BracketMatch* next);
  void OnReplayClick();

 private:
  BracketMatch match_;
  Field<BracketSeat> first_{"firstSeat"}, second_{"secondSeat"};
  Field<Node> replay_{"replay"};
  Field<UIWidget> in_{"lineIn"}, out_{"lineOut"}, down_{"lineDown"}, up_{"lineUp"};
};

class BracketColumn : public Component {
 public:
  void Widen(bool has_players);  // the names of players need more room than empty seats

  Field<UILabel> name{"roundName"};
  Field<BracketCell> sample{"match"};
  Copies<BracketCell> matches;
};

// The rounds of a knock-out side by side, with its winner's seat at the end. The piece is `Bracket`.
//
//   bracket->onReplay = {this, &CompetitionPanel::Watch};
//   bracket->Show(rounds);
class Bracket : public Component {
 public:
  void Show(const std::vector<BracketRound>& rounds);

  Callback<const BracketMatch&> onReplay;
  Callback<const Shared<MessageRecord>&> onPlayer;
  // Fills what a mode adds to each match.
  std::function<void(const BracketMatch&, Node&)> onMatch;

 private:
  Field<BracketColumn> sample_{"round"};
  Copies<BracketColumn> rounds_;
  Field<BracketSeat> best_{"champion"};
};

}  // namespace game
