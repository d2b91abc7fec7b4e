/*
 * Lists the ornaments that can be composed and, for the selected one, lays its pieces out in a
 * ring and offers to compose them. UpdateGridUI rebuilds the list and hands an index to Select,
 * which records the choice in OrnamentDataCenter; the button handlers read it back from there
 * through Chosen. A click on a piece leaves the page, either for the piece's owners or for its
 * details. Composing ends in a request to the server, after the effects of the ring and the centre
 * have been started.
 */
#include "features/ornaments/pieces_view.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "data/lists.h"
#include "data/ornaments/ornament_card.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/ornaments/ornament_rules.h"
#include "data/role/developer_mode.h"
#include "engine/scene/component_class.h"
#include "features/ornaments/ornament_head.h"
#include "panels/OrnamentDetailPanel.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "tables/rows/ornaments.h"
#include "widgets/parts/show.h"

// The page of the ornaments' pieces, of which the missing ones are raided from others.
namespace game::ornaments {
namespace {

using Piece = UIOrnamentSuiPianItem;
using PiecesView = UIOrnamentPickSuiPianPanel;
const ComponentClass<OrnamentPackItemCtrl> kPackClass;
const ComponentClass<Piece, &Piece::OnClicked> kPieceClass;
const ComponentClass<UIOrnamentSuiPianCollection> kRingClass;
const ComponentClass<PiecesView, &PiecesView::OnBtnHeChengClicked, &PiecesView::OpenOrnamentDetailInfoPanel>
    kViewClass;

}  // namespace

void OrnamentPackItemCtrl::SetInfo() {
  const OrnamentsTemplateVO& row = *Data<OrnamentDataInfo>()->ornamentsTempVO;
  iconctrl->SetOrnamentWithOutName(row);
  lblName->SetText(NameOf(row));
  dot->SetActive(OrnamentDataCenter::IsOrnmentChipsEnough(row));
  SetSelectedState(info->bSelectedState);
}

void Piece::SetData(Ptr<const OrnamentsTemplateVO> piece) {
  piece_ = piece;
  // A place in the ring without a piece gets null: it hides, and since piece_ is already null by
  // now, OnClicked does nothing for it.
  node().SetActive(bool(piece));
  if (!piece) return;
  // Null if the bag has no entry for the piece, which then counts as 0. The gray icon follows the
  // count, the raid mark the entry itself.
  const auto owned = OrnamentDataCenter::GetOrnamentChipsInBag(piece->ornamentsID);
  const int32_t count = owned ? owned->OrnamentChipsInfo->count : 0;
  suipianImg->SetOrnamentChips(*piece, count);
  part::Show(suipianImg->lblNumber, true);
  suipianImg->lblNumber->SetText(OwnedText(count));
  suipianImg->SetGray(count < 1);
  qiangDuoImg->SetActive(!owned);
  moveImg->SetImage(piece->piture);
}

void Piece::PlayItemComposeEffect() { composeEffect->Play(); }
void Piece::PlayItemComposeAnimation(Vec3 target) {
  moveToTargetAni->Play(node().WorldPosition(), target, {});
}

void Piece::OnClicked() {
  if (!piece_) return;
  // The same test that shows the raid mark in SetData, so a marked piece leads to its owners and
  // an unmarked one to its details.
  if (!OrnamentDataCenter::GetOrnamentChipsInBag(piece_->ornamentsID))
    return ScreenSlot<RaidScreen>::Call(&RaidScreen::OpenChoosePlayerPanel, *piece_);
  Open(panels::OrnamentDetailPanel, OrnamentCard::OfPiece, piece_->ornamentsID);
}

void UIOrnamentSuiPianCollection::SetData(const OrnamentsTemplateVO& ornament) {
  const std::vector<int32_t> pieces = PiecesOf(ornament);
  int32_t place = 0;
  for (Piece* piece : Places()) {
    // With a stack of 4 the angles are 0, 90, 180 and 270 degrees. Sine goes to x and cosine to y,
    // so place 0 lies at (0, radiusY) and place 1 at (radiusX, 0). The lower bound of 1 prevents a
    // division by zero.
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(place) /
                        static_cast<float>(std::max(1, ornament.stack));
    piece->node().SetPosition({radiusX * std::sin(angle), radiusY * std::cos(angle), 0});
    // The place moves on only here, after the angle has used it. An id of 0 means that there is no
    // piece for this place, and the null passed on hides it.
    const int32_t id = EntryAt(pieces, place++);
    piece->SetData(id != 0 ? OrnamentsTemplateVODataCenter::GetTemplateVO(id, true) : nullptr);
  }
}

void UIOrnamentSuiPianCollection::PlayEffect() {
  for (Piece* piece : Places()) {
    if (piece->Running()) piece->PlayItemComposeEffect();
  }
}

void UIOrnamentSuiPianCollection::PlayAnimation() {
  for (Piece* piece : Places()) {
    if (piece->Running()) piece->PlayItemComposeAnimation(node().WorldPosition());
  }
}

void PiecesView::OnWake() {
  grid->SetItemCallbackAction([this](UISuperGridItemCtrl& cell) { Select(cell.info->mDataIndex); });
}

Ptr<const OrnamentsTemplateVO> PiecesView::Chosen() const {
  const auto& chosen = OrnamentDataCenter::State().wantedOrnament;
  return chosen ? chosen->ornamentsTempVO : nullptr;
}

void PiecesView::UpdateGridUI() {
  ornaments_.clear();
  for (const OrnamentsTemplateVO* row : OrnamentDataCenter::GetComposableOrnaments())
    ornaments_.emplace_back(MakeShared<OrnamentDataInfo>())->ornamentsTempVO = row;
  std::ranges::sort(ornaments_, OrnamentDataInfo::PickShowSortFunc);
  grid->SetInfoList(ornaments_, packItem);
  suiPianObj->SetActive(!ornaments_.empty());
  // Select indexes the list without a check, so it must not be reached with an empty one.
  if (ornaments_.empty()) return;
  // The infos are made anew on each update, so the earlier choice is found by its table row and
  // not by its info. A negative index, for no match, becomes 0 and selects the first ornament.
  const int32_t chosen =
      IndexWhere(ornaments_, [row = Chosen()](const auto& each) { return each->ornamentsTempVO == row; });
  Select(std::max(chosen, 0));
}

void PiecesView::Select(int index) {
  OrnamentDataCenter::WantOrnament(ornaments_[index]);
  const OrnamentsTemplateVO& row = *ornaments_[index]->ornamentsTempVO;
  grid->SelectItem(index);
  iconTargetOrnament->Show(row);
  suipianItems->SetData(row);
  const bool complete = OrnamentDataCenter::IsOrnmentChipsEnough(row);
  // The two conditions are exact opposites, so one of the two buttons shows at a time. A developer
  // keeps this one even with pieces missing, and then its label speaks of raiding.
  btnHeCheng->SetActive(complete || DeveloperMode::IsOn());
  btnOneKeyPick->SetActive(!complete && !DeveloperMode::IsOn());
  labelHeCheng->SetText(TextOf(complete ? "Bag_button_Synthesis" : "Ornament_RaidByItself"));
}

void PiecesView::OnBtnHeChengClicked() {
  const auto row = Chosen();
  if (!row) return;
  if (DeveloperMode::IsOn()) return OnBtnAutoClicked();
  if (OrnamentDataCenter::IsOrnmentChipsEnough(*row)) StartRoutine(Compose(row->ornamentsID));
}

Routine PiecesView::Compose(int32_t ornament) {
  // The token lives in the routine's frame, until the request has gone out after 0.25 + 0.25 + 0.7
  // = 1.2 seconds. The ornament comes as an id by value, so a choice that changes meanwhile does
  // not matter.
  const BlockToken block = BlockTouches();
  suipianItems->PlayEffect();
  co_await Seconds(0.25);
  suipianItems->PlayAnimation();
  co_await Seconds(0.25);
  composeEffect->Play();
  co_await Seconds(0.7);
  OrnamentCGMessage::CG_Streng_Compose(ornament, true, OrnamentDataCenter::ExpectComposition(ornament));
}

void PiecesView::OnBtnAutoClicked() {
  // Chosen must not be null here; OnBtnHeChengClicked, the one caller, has checked it.
  OrnamentDataCenter::IsOrnmentChipsEnough(*Chosen()) ? StartAutoCompose() : raids_.Start();
}

void PiecesView::StartAutoCompose() {
  const OrnamentsTemplateVO& row = *Chosen();
  suipianItems->PlayEffect();
  composeEffect->Play();
  // One request for each complete set, so 3 sets send 3. The number is read once before the first
  // request, so nothing that the loop does to the bag can change it.
  for (int32_t sets = CompleteSets(row); sets > 0; --sets)
    OrnamentCGMessage::CG_Streng_Compose(row.ornamentsID, true,
                                         OrnamentDataCenter::ExpectComposition(row.ornamentsID));
}

void PiecesView::OpenOrnamentDetailInfoPanel() {
  if (const auto row = Chosen()) Open(panels::OrnamentDetailPanel, OrnamentCard::OfKind, row->ornamentsID);
}

}  // namespace game::ornaments
