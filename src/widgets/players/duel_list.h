#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/sprite.h"
#include "protocol/record.h"
#include "widgets/grid/super_grid.h"
#include "widgets/players/player_tag.h"

namespace game {

// A fight or a match between two players, as everybody sees it.
struct DuelLine {
  Shared<MessageRecord> entry;             // the mode's own record of it, of which the looks speak
  int64_t id = 0;                          // what its replay is asked for by, if the record does not tell
  std::array<PlayerLook, 2> players = {};  // one without a name is not known yet
  std::string title = {}, note = {};       // which one it was, and when
  std::string score = {};
  std::optional<size_t> winner = {};        // a side
  std::array<std::string, 2> marks = {};    // words beside the players
  std::array<bool, 2> losses = {};          // whether they tell of one
  std::array<std::string, 2> servers = {};  // theirs, where players of several meet
  bool hasReplay = false;
};

// One of the two. The piece is `DuelSide`.
class DuelSide : public Component {
 public:
  void Show(const DuelLine& line, size_t side);

 private:
  Field<PlayerTag> player_{"player"};
  Field<Node> unknown_{"unknown"}, won_{"won"};
  Field<UISprite> mark_{"mark"};
  Field<UILabel> mark_text_{"markText"};
};

// The piece is `DuelRow`.
class DuelRow : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void OnClick() override;
  void OnReplayClick();

 private:
  Field<Node> about_{"about"}, replay_{"replay"};
  Field<UILabel> title_{"duelTitle"}, note_{"duelNote"}, score_{"duelScore"};
  Field<DuelSide> first_{"first"}, second_{"second"};
};

// Any number of them. The piece is `DuelList`.
//
//   fights->onReplay = {this, &AllStarViewFightPanel::Watch};
//   fights->Show(lines);
class DuelList : public Component {
 public:
  void Show(const std::vector<DuelLine>& lines);  // in their order

  Callback<const DuelLine&> onReplay, onTap;
  Callback<const DuelLine&, Node&> onRow;  // fills what a layout has added to the row

 private:
  Field<UISuperGrid> list_{"listGrid"};
  Field<DuelRow> sample_{"duelRow"};
};

}  // namespace game
