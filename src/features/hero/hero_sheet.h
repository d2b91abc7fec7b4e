#pragma once

#include "engine/ui/label.h"
#include "features/hero/public/sample_player.h"

namespace game {

// The card beside the stage: what a hero can do, wears and knows, and what the next level costs.
class HeroSheet : public Component {
 public:
  // Prices above what the player has are red.
  void Show(const HeroCard& hero, const SamplePlayer::Purse& purse);

 private:
  void ShowStats(const HeroCard& hero);
  void ShowGear(const HeroCard& hero);
  void ShowSkills(const HeroCard& hero);

  Field<UILabel> level{"level"};
  Field<UILabel> mostLevel{"mostLevel"};
  Field<Node> stats{"stats"};
  Field<Node> gear{"gear"};
  Field<Node> skills{"skills"};
  Field<UILabel> goldCost{"goldCost"};
  Field<UILabel> bookCost{"bookCost"};
};

}  // namespace game
