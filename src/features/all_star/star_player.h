#pragma once

#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/players/player_tag.h"

namespace game::all_star {

// A player with the figure of his first hero, his server if it is told, and how popular he is. The piece is
// `StarPlayer`.
class StarPlayer : public PlayerTag {
 public:
  void ShowStar(const MessageRecord& player, int32_t vip = 0);

 private:
  Field<bool> shows_level_{"showsLevel", false};  // in a line of its own
  Field<UITextureCtrl> figure_{"figure"};
  Field<UILabel> server_{"server"}, popularity_{"popularity"};
};

}  // namespace game::all_star
