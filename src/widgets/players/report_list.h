#pragma once

#include <optional>

#include "protocol/record.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/players/player_tag.h"

namespace game {

// A past fight against another player.
struct ReportLine {
  static std::string PointsText(int64_t change);

  Shared<MessageRecord> entry;       // the mode's own record of it
  Shared<MessageRecord> rival = {};  // speaks of the other player, if the entry itself does not
  std::optional<bool> won = {};
  std::string outcome = {};          // what it has changed, such as points
  int64_t age = 0;                   // milliseconds
  std::optional<Cost> revenge = {};  // its price, as long as it may be taken
};

// The piece is `ReportRow`.
class ReportRow : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void OnClick() override;
  void OnReplayClick();
  void OnRevengeClick();

 private:
  Field<Node> won_{"won"}, lost_{"lost"}, revenge_{"revengePart"};
  Field<PlayerTag> rival_{"player"};
  Field<UILabel> outcome_{"outcome"}, age_{"age"};
  Field<PriceCtrl> price_{"price"};
};

// The fights of any mode, with their replay and revenge. The piece is `ReportList`.
//
//   reports->onReplay = {this, &MineralReportPanel::Watch};
//   reports->Show(lines);
class ReportList : public Component {
 public:
  void Show(std::vector<ReportLine> lines);  // the latest first

  Callback<const ReportLine&> onReplay, onRevenge, onTap;

 private:
  Field<UISuperGrid> list_{"listGrid"};
  Field<ReportRow> sample_{"reportRow"};
};

}  // namespace game
