#pragma once

#include "engine/ui/label.h"
#include "engine/ui/sprite.h"

namespace game {

// A place in a ranking; the first three are medals.
class RankMark : public Component {
 public:
  void SetRank(int64_t rank);             // from 1; anything less is a dash
  void SetPlace(std::string_view place);  // in words

 private:
  Field<UISprite> medal_{"medal"};
  Field<UILabel> place_{"place"};
};

}  // namespace game
