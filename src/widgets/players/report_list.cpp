/*
 * Lists past fights, the latest first, and hands taps on them to the owner's callbacks. ReportList
 * sorts the lines and gives them to the grid, whose rows each draw one ReportLine. A row keeps no
 * callback of its own: it looks up the list around it, so it works only inside a ReportList.
 */
#include "widgets/players/report_list.h"

#include <algorithm>

#include "engine/scene/component_class.h"
#include "engine/ui/play_sound.h"
#include "enums/items.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"

namespace game {
namespace {

const ComponentClass<ReportRow, &ReportRow::OnReplayClick, &ReportRow::OnRevengeClick> kReportRowClass;
const ComponentClass<ReportList> kReportListClass;

ReportList& ListAround(const ReportRow& row) { return *row.node().GetComponentInParent<ReportList>(); }

}  // namespace

// 12 becomes "+12" before it goes into the text; -5 brings its own sign and 0 gets none.
std::string ReportLine::PointsText(int64_t change) {
  return TextOf("Report_Points", Join(change > 0 ? "+" : "", change));
}

void ReportRow::SetInfo() {
  const auto line = Data<ReportLine>();
  rival_->Show(PlayerLook::Of(line->rival ? *line->rival : *line->entry));
  // `won` has three states. Unset equals neither true nor false, so both marks are hidden then.
  won_->SetActive(line->won == true);
  lost_->SetActive(line->won == false);
  part::ShowText(outcome_, {line->outcome});
  age_->SetText(MUtils::GetTimeDescription(line->age));
  revenge_->SetActive(line->revenge.has_value());
  // A revenge may be free: with kind None its part is shown but the price is not.
  const bool has_price = line->revenge && line->revenge->kind != EItemType::None;
  part::Show(price_, has_price);
  if (has_price) price_->Show(*line->revenge);
}

// Without onTap the row stays silent, so it doesn't sound as if something had happened.
void ReportRow::OnClick() {
  const auto& onTap = ListAround(*this).onTap;
  if (!onTap) return;
  SoundClick(node(), kTapSound);
  onTap(*Data<ReportLine>());
}

void ReportRow::OnReplayClick() { ListAround(*this).onReplay(*Data<ReportLine>()); }
void ReportRow::OnRevengeClick() { ListAround(*this).onRevenge(*Data<ReportLine>()); }

void ReportList::Show(std::vector<ReportLine> lines) {
  // Ascending age puts 1000 before 5000; lines of equal age keep the order in which they came.
  std::ranges::stable_sort(lines, {}, &ReportLine::age);
  // Reports of another kind begin at their beginning.
  const auto name_of = [](const ReportLine& line) {
    return PlayerLook::Of(line.rival ? *line.rival : *line.entry).name;
  };
  const auto was_here = [&](const ReportLine& line) {
    // Age grows between two answers, so a line is recognised by outcome and rival's name instead.
    // This has to run before SetInfoList, which replaces the lines it compares with.
    return std::ranges::any_of(list_->itemInfoList(), [&](const UISuperGridItemInfo& item) {
      const auto before = item.mDataBase.As<ReportLine>();
      return before && before->outcome == line.outcome && name_of(*before) == name_of(line);
    });
  };
  // One recognised line is enough to keep the scroll position. If the old or the new list is
  // empty, none is found and the list starts at its top.
  const bool is_other = std::ranges::none_of(lines, was_here);
  list_->SetInfoList(lines, sample_, {.bResetPos = is_other});
}

}  // namespace game
