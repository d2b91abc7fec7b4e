#pragma once

#include <functional>
#include <optional>
#include <string>

#include "protocol/record.h"
#include "widgets/grid/super_grid.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/rank_mark.h"

namespace game {

class Ranking;

// A place of a ranking with who has it. The piece is `RankRow`.
class RankRow : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void Show(int64_t rank, const PlayerLook& look, std::string_view score, std::string_view detail = {});
  void OnClick() override;

 private:
  Field<RankMark> rank_{"rank"};
  Field<PlayerTag> player_{"player"};
  Field<UIBlueDiamondCtrl> leader_marks_{"leaderMarks"};  // of a club, whose detail names him
  Field<UILabel> detail_{"detail"};
  Field<UILabel> score_{"score"};
  Field<Node> own_mark_{"ownMark"};  // "You", in the line below the list
};

// Any ranking that comes as a list of records, with the player's own line below it. The piece is `Ranking`.
//
//   ranking->Show(answer->rankList, &ArenanewRankInfo::point);
//   ranking->ShowOwn(answer->myRank, answer->myPoint);
class Ranking : public Component {
 public:
  using Entry = MessageRecord;
  using Write = std::function<std::string(const Entry&)>;

  // `score` and `detail` are members of the entry, or functions of it that return a number or a text. Without
  // a detail it is the name of the entry's server. The own line shows the player's entry, if there is one.
  template <class T, class Score, class Detail = std::nullptr_t>
  void Show(const Shared<List<Shared<T>>>& entries, Score score, Detail detail = nullptr) {
    std::vector<Shared<Entry>> list;
    if (entries) list.assign(entries->begin(), entries->end());
    ShowEntries(std::move(list), WriterOf<T>(score), WriterOf<T>(detail));
  }
  void ShowEntries(std::vector<Shared<Entry>> entries, Write score, Write detail = {});
  // What the server says of the player's own place, which may lie beyond the list. 0: none.
  void ShowOwn(int64_t rank, std::string_view score);
  void ShowOwn(int64_t rank, int64_t score) { ShowOwn(rank, ScoreText(score)); }
  void ShowOwn(int64_t rank, std::string_view score, const PlayerLook& look);  // such as the player's club
  // The same by a record of the server, which may lie beyond the list, too. A tap leads to it.
  void ShowOwn(const Shared<Entry>& own);
  // A place that the server doesn't tell, such as "30+", with the detail that nobody else knows.
  void ShowOwn(std::string_view place, int64_t score, std::string_view detail);
  // For another ranking, until its answer is there.
  void Clear();
  void OnWake() override;

  // What a tap on an entry does. Without it, the player's card opens.
  Callback<const Shared<Entry>&> onTap;
  // Clubs have no card.
  bool isOfClubs = false;
  // The last two who were beaten before a final share the third medal.
  bool isOfKnockout = false;
  // All but the player come from there, though their entries don't tell it.
  bool isOfOtherServers = false;

 private:
  friend RankRow;
  bool IsOther(const std::vector<Shared<Entry>>& entries, const Write& score) const;
  std::string DetailOf(const Entry& entry) const;
  std::string OwnDetail(int64_t rank) const;
  static std::string ScoreText(int64_t score);
  static std::string ScoreText(std::string text) { return text; }

  template <class T, class F>
  static Write WriterOf(F part) {
    if constexpr (std::is_null_pointer_v<F>) {
      return {};
    } else {
      return
          [part](const Entry& entry) { return ScoreText(std::invoke(part, static_cast<const T&>(entry))); };
    }
  }

  Field<UISuperGrid> ranks_{"ranks"};
  Field<RankRow> sample_{"rankRow"};
  Field<RankRow> own_{"ownRow"};
  Write score_, detail_;
  bool own_known_ = false, is_cleared_ = false;
  Shared<Entry> own_entry_;
  std::optional<std::pair<int64_t, std::string>> told_own_;  // his rank and score, where a server told them
};

}  // namespace game
