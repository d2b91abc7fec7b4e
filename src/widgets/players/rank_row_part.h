#pragma once

#include "engine/scene/component.h"
#include "protocol/record.h"

namespace game {

// What a layout adds to each row of a Ranking, such as the prize of its place.
class RankRowPart : public Component {
 public:
  virtual void Show(const MessageRecord& entry, int64_t place) = 0;
  // In the player's own line, whose place may lie beyond the entries; 0: none.
  virtual void ShowOwn(int64_t place) = 0;
};

}  // namespace game
