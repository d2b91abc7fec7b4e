/*
 * Lays out a list in lines of cells and reuses a few cells for many items. SetItemCount() comes
 * first, then MakeCells(), which measures the sample and makes the cells, then Bind(), which gives
 * them their items, and Arrange(), which needs those items to set positions. After that,
 * ShowFrom() moves the window by handing cells that have left one end to the other. itemObjList_
 * stays in item order, its first cell showing item first_.
 */
#include "widgets/grid/cell_grid.h"

#include <algorithm>

#include "engine/draw/text_direction.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/world.h"
#include "engine/ui/box.h"
#include "engine/ui/drag_drop.h"
#include "engine/ui/scroll_view.h"
#include "widgets/grid/spare_room.h"
#include "widgets/grid/whole_lines.h"

namespace game {
namespace {

constexpr Vec2 kPlainCell = {200, 200};  // a cell without any size

// A box around the list may be as high as its lines. `view` is the height that is in sight now.
void WantHeight(const UIWidget& around, float height, float view) {
  const auto box = around.node().GetComponent<UIBox>();
  // The part of the box that isn't view is added to the lines: for lines of 900, a view of 500 and
  // a box of 600, the box wants 1000.
  if (box) box->WantHeight(height > 0 ? height - (view - around.Height()) : 0);
}

}  // namespace

// What the layout has put into a fitted grid are samples.
void CellGrid::OnWake() {
  if (!fitTo || content_) return;
  for (Node* child : node().Children()) child->SetActive(false);
}

void CellGrid::SetItemCount(size_t count) {
  // Cells point into itemInfoList_, whose items may move when it is resized. Bind() sets the
  // pointers again.
  for (const auto& cell : itemObjList_) cell->info = nullptr;
  itemInfoList_.resize(count);
  for (int i = 0; i < itemInfoCount(); ++i) {
    itemInfoList_[i].bSelectedState = false;
    itemInfoList_[i].mDataIndex = i;
  }
}

// A picture below the list stands in the room that its rows leave, and they take what is too little for it.
SpareRoom* CellGrid::Spare() const {
  return fitTo && !varies_ && !isHorizontally ? SpareRoom::Beside(fitTo->node()) : nullptr;
}

bool CellGrid::BeginsAtRight() const {
  if (!isHorizontally) return ReadsFromRight();
  const auto view = node().GetComponentInParent<UIScrollView>();
  return view && view->BeginsAtRight();
}

CellGrid::Room CellGrid::RoomNow() const {
  const SpareRoom* spare = Spare();
  const float breadth = !fitTo ? 0 : isHorizontally ? fitTo->Height() : fitTo->Width();
  return {ViewLength(), breadth, spare ? spare->Height() : 0, BeginsAtRight()};
}

void CellGrid::Measure(const Node& sample) {
  const auto widget = sample.GetComponent<UIWidget>();
  const Vec2 own = widget ? widget->Size() : Vec2();
  // The first size above 0 wins: with no cellWidth set, a sample 120 wide gives 120, and one
  // without a widget gives 200.
  const auto choose = [](float set, float own, float plain) { return set > 0 ? set : own > 0 ? own : plain; };
  lines_ = {.items = itemInfoCount(),
            .perLine = varies_ ? 1 : std::max<int>(1, maxPerLine),
            .pitch = {choose(cellWidth, own.x, kPlainCell.x), choose(cellHeight, own.y, kPlainCell.y)},
            .sideways = isHorizontally,
            .fromRight = BeginsAtRight(),
            .lineGap = lineGap};
  const float breadth = RoomNow().breadth;
  if (fitTo) {
    lines_.Fill(breadth, widget && !varies_ ? lines_.Across(widget->WrittenSize()) : 0, gap);
    if (!varies_ && !isHorizontally) ShareHeight();
    if (!varies_ && isHorizontally && widest > 0) lines_.Widen(ViewLength(), widest + gap);
  }
  room_ = RoomNow();
  // ShareHeight() may have arranged the box anew, so the breadth that lines_.Fill() worked with is
  // put back.
  room_.breadth = breadth;

  const Vec2 pivot = widget ? PartOf(widget->GetPivot()) : Vec2{0.5f, 0.5f};
  corner_ = (lines_.Beginning() - pivot) * lines_.pitch;
  if (!fitTo) return;
  const Rect area = fitTo->BoxIn(*node().Parent());
  // Half a gap is moved outside the box, so that the outer cells touch its edge. From the left,
  // with a pitch of 200, a gap of 10 and a centred pivot, corner_.x is -100 and the node stands at
  // area.x + 95, the middle of a cell 190 wide.
  node().SetPosition(isHorizontally ? Vec3(0, area.Top() + gap / 2 - corner_.y)
                                    : Vec3(area.x - gap / 2 - corner_.x, 0));
}

void CellGrid::ShareHeight() {
  const auto arrange = [&] {
    WantHeight(*fitTo, lines_.Length(), ViewLength());
    ArrangeDownTo(node());
  };
  arrange();
  const SpareRoom* spare = Spare();
  constexpr float kHidden = 2;  // of the last line, which nobody misses
  // The gap after the last line needs no room: lines of 612 with a gap of 10 still fit a view of
  // 600, since 602 is within the 2 allowed.
  const bool all_fit = lines_.Length() - gap <= ViewLength() + kHidden;
  if (spare && lines_.items > 0 && all_fit && !spare->IsEnough()) {
    lines_.Spread(spare->TooLittle());
    arrange();
  }
  // Read again, as each arrange() can change the height in sight.
  const float view = ViewLength();
  if (fitTo->node().GetComponent<WholeLines>() && view > 0 && lines_.Length() > view)
    lines_.pitch.y = WholeLines::PitchFor(view, lines_.pitch.y);
}

void CellGrid::MakeCells(Node& sample, bool varies) {
  varies_ = varies;
  Measure(sample);
  // Varying cells get one for each item, since their lengths are known only once they are filled.
  // Otherwise the window decides, and it depends on what Measure() has just set.
  const auto count = static_cast<size_t>(varies ? itemInfoCount() : Window().Cells());
  while (itemObjList_.size() > count) {
    itemObjList_.back()->node().Destroy();
    itemObjList_.pop_back();
  }
  sample.SetActive(false);  // never seen itself, not even before an empty list
  while (itemObjList_.size() < count) CreateItem(sample);
  for (const auto& cell : itemObjList_) cell->node().SetActive(true);
}

void CellGrid::CreateItem(Node& sample) {
  Node& item = sample.Clone(&node());
  item.SetLayerOfTree(node().Layer());
  item.SetScale(1);
  auto cell = item.GetComponent<UISuperGridItemCtrl>();
  if (!cell) cell = &item.AddComponent<UISuperGridItemCtrl>();
  auto widget = item.GetComponent<UIWidget>();
  if (!widget) widget = &item.AddComponent<UIWidget>();
  widget->SetMeasured(false);
  widget->SetListCell(static_cast<bool>(fitTo));
  // The list also follows a finger that lies on a cell or on what there is to press in it.
  const auto scrolls = [](Node& touched) {
    if (!touched.GetComponent<UIDragScrollView>()) touched.AddComponent<UIDragScrollView>();
  };
  scrolls(item);
  for (Component* part : item.GetComponentsInChildren<Component>(Inactive::Include)) {
    // A slider gets no UIDragScrollView here, so that a drag on it isn't passed to the list.
    if (part->Enabled() && dynamic_cast<PointerTarget*>(part) && !dynamic_cast<UISlider*>(part))
      scrolls(part->node());
  }
  cell->handlers = handlers_;
  itemObjList_.push_back(cell);
}

void CellGrid::PutAway(bool destroy) {
  for (const auto& cell : itemObjList_) destroy ? cell->node().Destroy() : cell->node().SetActive(false);
  if (destroy) itemObjList_.clear();
}

void CellGrid::Bind(int first) {
  first_ = first;
  for (size_t i = 0; i < itemObjList_.size(); ++i) SetData(i);
}

void CellGrid::SetData(size_t objIndex) {
  UISuperGridItemCtrl& cell = *itemObjList_[objIndex];
  const int dataIndex = first_ + static_cast<int>(objIndex);
  cell.node().SetName(std::to_string(dataIndex));
  cell.nDataIndex = dataIndex;
  cell.info = &itemInfoList_[dataIndex];
  // The pitch is written before SetInfo(), so that a varying cell can overwrite it there; Fit()
  // then reads what the cell chose.
  cell.cellWidth = lines_.pitch.x;
  cell.cellHeight = lines_.pitch.y;
  Guarded(cell.Class().Name(), [&] { cell.SetInfo(); });
  Fit(cell);
  Place(cell);
}

// Where cells vary, they may have set their size themselves.
void CellGrid::Fit(UISuperGridItemCtrl& cell) {
  UIWidget& widget = *cell.node().GetComponent<UIWidget>();
  // Equal cells go back to the pitch, whatever SetInfo() wrote. A varying cell is measured by its
  // UIBox only if its height is still exactly the pitch, meaning that it chose none itself.
  if (!varies_) {
    cell.cellWidth = lines_.pitch.x;
    cell.cellHeight = lines_.pitch.y;
  } else if (const auto box = cell.node().GetComponent<UIBox>();
             box && fitTo && !isHorizontally && cell.cellHeight == lines_.pitch.y) {
    cell.cellHeight = box->HeightFor(cell.cellWidth - gap) + gap;
  }
  const Vec2 size = {cell.cellWidth, cell.cellHeight};
  // The pitch includes the gap, so a cell of 200 by 120 with a gap of 10 is drawn at 190 by 110.
  // The collider keeps the full size and leaves no dead strip between cells.
  if (fitTo) widget.SetSize(size - Vec2{gap, gap});
  const auto collider = cell.node().GetComponent<BoxCollider>();
  if (!collider || !reSizeBoxCliderByCell) return;
  collider->size = Vec3(size, collider->size.z);
  collider->center = Vec3((Vec2{0.5f, 0.5f} - PartOf(widget.GetPivot())) * size);
}

void CellGrid::Place(UISuperGridItemCtrl& cell) {
  Vec2 shift;  // a longer cell grows towards the end of the list only
  if (fitTo) {
    const Vec2 pivot = PartOf(cell.node().GetComponent<UIWidget>()->GetPivot());
    // With a centred pivot, a cell of 260 in a sideways list with a pitch of 200 moves by 0.5 * 60
    // = 30, so its beginning stays where it was.
    shift = (pivot - lines_.Beginning()) * (Vec2{cell.cellWidth, cell.cellHeight} - lines_.pitch);
  }
  const Vec3 place = cell.info->mPosition + Vec3(shift);
  if (cell.node().Parent() == &node()) {
    cell.node().SetPosition(place);
  } else if (const auto dragged = cell.node().GetComponent<UIDragDropItem>()) {
    dragged->ReturnTo(place);
  }
}

void CellGrid::ShowFrom(int first) {
  const int count = static_cast<int>(itemObjList_.size());
  const int way = first - first_;
  const int fresh = std::min(std::abs(way), count);  // cells that get another item
  if (fresh == 0) return;
  first_ = first;
  // With 8 cells, going from item 10 to 12 moves the first two cells to the back, where they get
  // items 18 and 19. The handlers run in a second loop, once the fresh cells have their data. A
  // jump of 8 or more refills them all.
  if (way > 0) {
    std::rotate(itemObjList_.begin(), itemObjList_.begin() + fresh, itemObjList_.end());
    for (int i = count - fresh; i < count; ++i) SetData(i);
    for (int i = count - fresh; i < count; ++i) onShowItem(first + i);
  } else {
    std::rotate(itemObjList_.begin(), itemObjList_.end() - fresh, itemObjList_.end());
    for (int i = fresh - 1; i >= 0; --i) SetData(i);
    for (int i = fresh - 1; i >= 0; --i) onShowItem(first + i);
  }
}

void CellGrid::Arrange() {
  float length = lines_.Length();
  if (varies_) {
    length = 0;
    for (const auto& cell : itemObjList_) {
      // Positions add up the lengths before them: 100, 150 and 120 begin at 0, 100 and 250 and
      // make 370 in total.
      cell->info->mPosition = Vec3(lines_.PlaceOf(cell->nDataIndex, length));
      length += lines_.Along({cell->cellWidth, cell->cellHeight});
    }
    if (fitTo && !isHorizontally) WantHeight(*fitTo, length, ViewLength());
  } else {
    // Items without a cell get their position too, since SetData() places a reused cell by it.
    for (auto& item : itemInfoList_) item.mPosition = Vec3(lines_.PlaceOf(item.mDataIndex));
  }
  for (const auto& cell : itemObjList_) Place(*cell);
  FitContent(lines_.SizeOf(length, lines_.Across(lines_.pitch) * static_cast<float>(lines_.perLine)));
}

void CellGrid::FitContent(Vec2 size) {
  if (!content_) {
    Node& content = node().world().NewNode("content", &node());
    content.SetLayer(node().Layer());
    content.SetSiblingIndex(0);
    content_ = &content.AddComponent<UIWidget>();
    if (useGridCollider) content.AddComponent<UIDragScrollView>();
  }
  // The pivot is the corner where the list begins, so a change of size moves only the far end.
  content_->SetPivot(lines_.Beginning().x > 0 ? Pivot::TopRight : Pivot::TopLeft);
  content_->node().SetPosition(Vec3(corner_));
  content_->SetSize(size);
}

Ref<UISuperGridItemCtrl> CellGrid::GetItemObjectByDataIndex(int index) const {
  const int objIndex = index - first_;
  // An item outside the window has no cell and gives null.
  if (objIndex < 0 || static_cast<size_t>(objIndex) >= itemObjList_.size()) return {};
  return itemObjList_[objIndex];
}

void CellGrid::SetCallBackFunction(Ref<Node> handle, std::string_view fun, bool isClickFun) {
  handlers_.SetCallback(handle, fun, isClickFun);
  ShareHandlers();
}

void CellGrid::SetItemCallbackAction(Callback<UISuperGridItemCtrl&> onItemClick) {
  handlers_.onClickAction = std::move(onItemClick);
  ShareHandlers();
}

void CellGrid::ShareHandlers() {
  // Cells hold copies, so a change of handlers_ reaches existing cells only through here; new ones
  // get theirs in CreateItem().
  for (const auto& cell : itemObjList_) cell->handlers = handlers_;
}

}  // namespace game
