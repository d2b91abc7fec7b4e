/*
 * Lays out a list of rewards as AwardCtrl cells in rows. The other ShowAwards overloads and
 * ShowGiftItem turn their input into an AwardList and end in the first ShowAwards, which places
 * and fills the cells and resets the scroll view. Cells are cloned from a sample when the list
 * outgrows those there are, and are kept for later lists; spare ones are hidden by giving them no
 * reward.
 */
#include "widgets/items/award_grid.h"

#include <algorithm>
#include <limits>

#include "data/items/rewards.h"
#include "engine/scene/world.h"
#include "engine/ui/box.h"
#include "framework/layout/completion.h"
#include "framework/layout/paper.h"
#include "tables/rows/items.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

const ComponentClass<AwardGridCtrl> kAwardGridClass;

// How a grid looks that no layout has drawn: one row of rewards, which scrolls if it doesn't fit.
Component& MakeGrid(const FieldPiece::Row& row) {
  constexpr float kMargin = 14, kHeading = 30, kEdge = 10;
  constexpr int kCell = 96;
  paper::Text(row.node, "caption", {kMargin, 0, row.width - 2 * kMargin, kHeading}, Caption(row.field),
              paper::Type::Text, 20, paper::kQuietText);
  // With a row height of 146 the well is 116 high: a cell of 96 with an edge of 10 above and
  // below.
  const float height = row.height - kHeading;
  Node& well = paper::Sheet(row.node, "well", "ui/well", {0, kHeading, row.width, height}).node();
  Node& view = paper::Box(well, "view", {});
  auto& panel = view.AddComponent<UIPanel>();
  panel.clipSize = Vec2{row.width - kMargin - 4, height};
  panel.clipCenter = Vec2{row.width + kMargin - 4, -height} / 2;
  auto& scroll = view.AddComponent<UIScrollView>();
  scroll.movement = ScrollMovement::Horizontal;

  Node& node = view.world().NewNode(row.field, &view);
  node.SetPosition({kMargin, -kEdge - kCell / 2.0f});
  auto& grid = dynamic_cast<AwardGridCtrl&>(node.AddComponent(row.type));
  grid.scrollView = &scroll;
  grid.itemWidth = grid.itemHeight = kCell;
  grid.itemGap = 8;
  grid.alignCenter = false;
  return grid;
}
const FieldPiece kAwardsPiece(ClassOf<AwardGridCtrl>(), 146, MakeGrid);

}  // namespace

void AwardGridCtrl::ShowAwards(const AwardList& rewardList, AwardsUpdate how) {
  if (!rewardList) return;
  if (dargScrollView && !scrollView) scrollView = node().GetComponentInParent<UIScrollView>();
  const int count = static_cast<int>(rewardList->size());
  // With no limit set, one line takes any number, so i / per_line stays 0 and i % per_line is i.
  const int per_line = itemPerLine > 0 ? int{itemPerLine} : std::numeric_limits<int>::max();
  const Vec2 pitch = {static_cast<float>(itemWidth + itemGap), static_cast<float>(itemHeight + lineGap)};
  Vec2 first = {static_cast<float>(itemWidth) / 2, 0};
  if (alignCenter) {
    // Puts the middle of a full line at the parent's origin, which is why the grid's own x is
    // taken off. With a pitch of 100, three rewards and the grid at 0, the cells lie at -100, 0
    // and 100.
    first.x = pitch.x * static_cast<float>(1 - std::min(count, per_line)) / 2 - node().Position().x;
  }
  if (how.centerWhenOneRow && count > 0 && count <= per_line) first.y = -pitch.y / 2;

  for (int i = 0; i < count; ++i) {
    AwardCtrl& cell = static_cast<size_t>(i) < listAwardCtrl_.size() ? *listAwardCtrl_[i] : MakeCell();
    // Column and row, with rows going down: at 3 per line, reward 4 gets (1, -1), the second place
    // of the second row.
    const Vec2 place = {static_cast<float>(i % per_line), -static_cast<float>(i / per_line)};
    // A grid with a UIBox gets no positions from here; FitCell scales its cells instead.
    if (!node().GetComponent<UIBox>()) cell.node().SetPosition(Vec3(first + place * pitch));
    cell.SetRewardData(rewardList->At(i), {.isshowitemname = showNames,
                                           .showimportant = how.withImportantEff,
                                           .delay = how.delayShowTime * static_cast<float>(i),
                                           .noquality = how.noQuality});
  }
  // A null reward also cancels a delayed show still pending in a spare cell.
  for (size_t i = count; i < listAwardCtrl_.size(); ++i) listAwardCtrl_[i]->SetRewardData(nullptr);
  if (scrollView) ResetView(count >= per_line);
}

// Enables the view before the reset, whatever state the last list left it in. A centred grid then
// scrolls only if it has a full line: at 5 per line, 4 rewards lie still and 5 can be scrolled.
void AwardGridCtrl::ResetView(bool full_line) {
  if (alignCenter) scrollView->contentPivot = Pivot::Top;
  scrollView->SetEnabled(true);
  if (scrollView->Running()) scrollView->ResetPosition();
  scrollView->SetEnabled(!alignCenter || full_line);
}

// A drawn sample is scaled to the grid's cell width.
void AwardGridCtrl::FitCell(Node& cell) const {
  const auto widget = cell.GetComponent<UIWidget>();
  if (widget && widget->Width() > 0 && node().GetComponent<UIBox>()) {
    // A sample 80 wide in a grid with cells of 100 gets a zoom of 1.25. The check of the width
    // above keeps this from dividing by zero.
    widget->zoom = static_cast<float>(itemWidth) / widget->Width();
  }
}

AwardCtrl& AwardGridCtrl::MakeCell() {
  if (!prefabAwardCtrl) {
    prefabAwardCtrl =
        &MakePlainAward(node(), "sample", static_cast<float>(std::min<int>(itemWidth, itemHeight)));
  }
  prefabAwardCtrl->node().SetActive(false);  // the sample itself is never seen
  Node& cell = prefabAwardCtrl->node().Clone(&node());
  cell.SetScale(1);
  FitCell(cell);
  MakeTouchable(cell);
  // Lets a drag that begins on a cell move the scroll view. The sample may have brought the
  // component along, and a second one is not wanted.
  if (!cell.GetComponent<UIDragScrollView>()) cell.AddComponent<UIDragScrollView>();
  listAwardCtrl_.push_back(cell.GetComponent<AwardCtrl>());
  return *listAwardCtrl_.back();
}

void AwardGridCtrl::ShowAwards(const AwardList& rewardList, const AwardCtrl::ClickFunc& clickFunc) {
  ShowAwards(rewardList);
  // Comes after the list is shown, since that is what makes the cells. Spare hidden cells get the
  // handler too.
  for (const auto& cell : listAwardCtrl_) cell->SetOnClickFunc(clickFunc);
}

void AwardGridCtrl::ShowAwards(const Shared<List<Shared<LotteryRewardInfo>>>& rewardList,
                               bool centerWhenOneRow) {
  if (!rewardList) return;
  const auto rewards = MakeShared<List<Shared<RewardData>>>();
  for (const auto& prize : *rewardList) {
    AddReward(rewards, prize->itemId, prize->itemType, prize->itemCount);
  }
  ShowAwards(rewards, {.centerWhenOneRow = centerWhenOneRow, .withImportantEff = true});
}

void AwardGridCtrl::ShowGiftItem(int giftID) {
  const auto gift = StaticDataCenter::GetGifTemplateVO(giftID);
  if (!gift) return;
  const auto rewards = MakeShared<List<Shared<RewardData>>>();
  for (const Reward& reward : gift->rewards()) AddReward(rewards, reward.id, reward.kind, reward.count);
  ShowAwards(rewards);
}

// Takes the id before the kind, the other way round from MakeRewardData, and both are int, so a
// mix-up compiles. Kind 0 is left out, so the cells can be fewer than the entries given.
void AwardGridCtrl::AddReward(const AwardList& list, int id, int kind, int count) {
  if (kind != 0) list->push_back(MakeRewardData({kind, id, count}));
}

void AwardGridCtrl::PlayItemIntoBagAnimation() {
  for (const auto& cell : listAwardCtrl_) {
    // Spare cells, and those still waiting for their delay, send nothing to the bag.
    if (cell->node().IsActiveInScene()) cell->PlayItemIntoBagAnimation();
  }
}

void AwardGridCtrl::SetDisableClick() {
  for (const auto& cell : listAwardCtrl_) cell->isOnClick = false;
}

}  // namespace game
