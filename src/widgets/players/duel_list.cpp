/*
 * Lists duels in a grid, with a DuelSide for each of the two players in a row. DuelList::Show()
 * hands over the lines, and each row reads its own back through Data<DuelLine>(). Rows reach the
 * callbacks through the DuelList above them, so they have to stand inside one.
 */
#include "widgets/players/duel_list.h"

#include "engine/scene/component_class.h"
#include "engine/ui/play_sound.h"
#include "shell/texts.h"
#include "widgets/parts/show_text.h"

namespace game {
namespace {

const ComponentClass<DuelSide> kDuelSideClass;
const ComponentClass<DuelRow, &DuelRow::OnReplayClick> kDuelRowClass;
const ComponentClass<DuelList> kDuelListClass;

DuelList& ListAround(const DuelRow& row) { return *row.node().GetComponentInParent<DuelList>(); }

}  // namespace

void DuelSide::Show(const DuelLine& line, size_t side) {
  const PlayerLook& look = line.players[side];
  player_->node().SetActive(!look.name.empty());
  unknown_->SetActive(look.name.empty());
  if (!look.name.empty()) player_->Show(look);
  // Comes after player_->Show(), so that the server has the last word on this label. A level of 0
  // or less leaves the server alone.
  if (const std::string& server = line.servers[side]; !look.name.empty() && !server.empty()) {
    part::ShowText(player_->labelLevel,
                   {look.level > 0 ? Join(server, "  ", TextOf("Level_Short", look.level)) : server});
  }
  // Without a winner the optional equals neither side, and both marks stay off.
  won_->SetActive(line.winner == side);
  mark_->node().SetActive(!line.marks[side].empty());
  mark_->SetSprite(line.losses[side] ? "ui/plate_dark" : "ui/plate_teal");
  mark_text_->SetText(line.marks[side]);
}

void DuelRow::SetInfo() {
  const auto line = Data<DuelLine>();
  about_->SetActive(!line->title.empty() || !line->note.empty());
  part::ShowText(title_, {line->title});
  part::ShowText(note_, {line->note});
  part::ShowText(score_, {line->score});
  first_->Show(*line, 0);
  second_->Show(*line, 1);
  replay_->SetActive(line->hasReplay);
  // Comes last, so that the row's own filling doesn't overwrite what the callback sets.
  ListAround(*this).onRow(*line, node());
}

void DuelRow::OnClick() {
  const auto& onTap = ListAround(*this).onTap;
  if (!onTap) return;
  SoundClick(node(), kTapSound);
  onTap(*Data<DuelLine>());
}

void DuelRow::OnReplayClick() { ListAround(*this).onReplay(*Data<DuelLine>()); }

void DuelList::Show(const std::vector<DuelLine>& lines) { list_->SetInfoList(lines, sample_); }

}  // namespace game
