#pragma once

#include <string>

#include "data/rankings/ranking_data_center.h"
#include "framework/panels/subscriptions.h"
#include "widgets/players/ranking.h"

namespace game::rankings {

// One of the server's rankings in the `Ranking` beside it, which it keeps up to date with its screen.
//
//   ranking->Ask(ERankingType::FbRanking);
class ServerRanking : public Component {
 public:
  // What was shown goes at once. An answer that comes after another ranking was asked for is dropped.
  void Ask(ERankingType type);
  ERankingType asked() const { return asked_; }
  int64_t own_value() const { return own_value_; }  // what the player is ranked by; 0 until the answer comes
  Ranking& ranking() const { return *node().GetComponent<Ranking>(); }

 private:
  void Request();
  void ShowList(const MessageRecord& answer);
  void ShowOwn(const GC_Self_Rank_Msg& answer);

  Field<UILabel> names_heading_{"nameHeading"};
  Field<UILabel> scores_heading_{"scoreHeading"};
  ERankingType asked_ = ERankingType::None;
  int64_t own_value_ = 0;
  Subscriptions subscriptions_;
};

// Says above the names of which arena these players are: the player's own. To the higher ones they come from
// all other servers.
void NameArena(Ranking& ranking);

// A value of a ranking as its lines show it, such as the name of a stage.
std::string ScoreText(ERankingType type, int64_t value);

// A club's leader with his VIP level, if he has one.
std::string LeaderText(std::string_view name, int64_t vip);

}  // namespace game::rankings
