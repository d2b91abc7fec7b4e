#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/deadline.h"
#include "data/items/cost.h"
#include "data/items/rewards.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "features/all_star/guess.h"
#include "widgets/buttons/button3.h"
#include "widgets/heroes/hero_row.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/count_down_timer.h"

namespace game::all_star {

// What a right bet brings: points, and with a token also gold. Both are keys of texts.
std::string BetGainText(const Rewards& gains, std::string_view points, std::string_view points_and_gold);

// One of the ways to bet on a match. The piece is `BetWay`.
class BetWay : public Component {
 public:
  void Show(const Cost& stake, bool chosen, bool open);

 private:
  Field<UIButton3> choose_{"choose"};
  Field<Node> chosen_{"chosen"};
};

// Whether bets are taken, and what tells of the moment that comes next: the key of a text, with its time as
// {0}.
struct BetTime {
  bool open = false;
  Deadline next;
  std::string_view text = "AllStar_BetsLeft";

  // Taken until this moment.
  static BetTime Until(Deadline end) { return {.open = !end.Passed(), .next = end}; }
};
constexpr std::string_view kBetsClosed = "AllStar_BetsClosed";

// Two players and what can be staked on them. The piece is `BetChoice`.
class BetChoice : public Component {
 public:
  // What a kind of bet costs, and what it brings.
  struct Stake {
    Cost cost;
    std::string gain;
  };
  // A second player without a name leaves his side out. `placed` is the way that has been taken, or -1.
  void Show(const std::array<PlayerLook, 2>& players, std::array<Stake, 2> stakes, int32_t placed = -1);
  void ShowTeams(const Shared<AllStarRoleInfo>& first, const Shared<AllStarRoleInfo>& second);
  // What can be staked stays open as long as bets are taken. The panel is refreshed at each such moment.
  void ShowTime(const BetTime& time);
  bool IsOpen() const { return open_ && !placed_; }
  void OnClickBet(int32_t way);

  // The way that was chosen and can be paid for; otherwise the player is told why not, and it is null.
  // `no_token` is the text for a lack of the token that one kind of bet costs.
  const BetOption* Chosen(std::string_view no_token) const;

 private:
  void Redraw();
  std::string_view Hint() const;  // while no way is chosen

  std::array<Stake, 2> stakes_;
  bool placed_ = false, open_ = true;
  int32_t way_ = -1;
  Field<PlayerTag> first_{"firstPlayer"}, second_{"secondPlayer"};
  Field<HeroRow> first_team_{"firstTeam"}, second_team_{"secondTeam"};
  Field<Node> second_side_{"secondSide"}, placed_mark_{"placed"};
  Field<std::vector<Ref<BetWay>>> ways_{"ways"};
  Field<UILabel> gain_{"gain"};
  Field<UICountDownTimer> left_{"betsLeft"};
};

}  // namespace game::all_star
