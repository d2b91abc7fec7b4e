#include "widgets/grid/super_grid.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/draw/drawable.h"
#include "engine/draw/text_direction.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/world.h"
#include "engine/ui/box.h"
#include "engine/ui/panel.h"
#include "enums/data_types.h"
#include "framework/layout/completion.h"
#include "net/net_service.h"
#include "shell/data_hub.h"
#include "widgets/effects/particle_clip.h"
#include "widgets/grid/pressed_item.h"
#include "widgets/grid/spare_room.h"
#include "widgets/grid/whole_lines.h"

namespace game {

static const ComponentClass<UISuperGrid> kSuperGridClass;
static const FieldPiece kPiece(ClassOf<UISuperGrid>(), ClassOf<UIScrollView>(), 420);  // units high

namespace {

constexpr Vec2 kPlainCell = {200, 200};  // a cell without any size

// A point of a node in the space of one above it. The way over the scene would cost a long list its
// exactness.
Vec3 PointIn(const Node& above, const Node& node, Vec3 point) {
  for (const Node* at = &node; at != &above; at = at->Parent()) {
    point = at->Position() + at->Rotation() * (at->Scale() * point);
  }
  return point;
}

int LinesOf(const GridWindow& window) { return (window.items + window.perLine - 1) / window.perLine; }

float LengthOf(const GridWindow& window, float pitch) { return pitch * static_cast<float>(LinesOf(window)); }

// A box around the list may be as high as its lines. `view` is the height that is in sight now.
void WantHeight(const UIWidget& around, float height, float view) {
  const auto box = around.node().GetComponent<UIBox>();
  if (box) box->WantHeight(height > 0 ? height - (view - around.Height()) : 0);
}

// Lets cells grow into the room that is left below them, in no more columns than their lines need.
void Spread(GridWindow& window, Vec2& pitch, float room) {
  constexpr float kMostGrowth = 0.5f;
  const int lines = LinesOf(window);
  const int columns = (window.items + lines - 1) / lines;
  pitch.x *= static_cast<float>(window.perLine) / static_cast<float>(columns);
  pitch.y += std::floor(std::min(room / static_cast<float>(lines), pitch.y * kMostGrowth));
  window.perLine = columns;
}

}  // namespace

Ref<UIScrollView> UISuperGrid::scrollview() const { return node().GetComponentInParent<UIScrollView>(); }

const UIPanel* UISuperGrid::Clip() const {
  const auto view = scrollview();
  return view ? view->node().GetComponent<UIPanel>().Get() : nullptr;
}

// What the layout has put into a fitted grid are samples.
void UISuperGrid::OnWake() {
  if (!fitTo || sample_) return;
  for (Node* child : node().Children()) child->SetActive(false);
}

void UISuperGrid::OnEnable() {
  heard_ = scrollview();
  if (!heard_) return;
  heard_->onMoving.AddOnce(this, &UISuperGrid::Moving);
  SetEventScrollview();
  if (reset_later_) ResetPosition();
  if (heard_->Running() && std::exchange(restrict_later_, false)) heard_->RestrictWithinBounds(true);
  if (scroll_later_) ScrollTo(scroll_later_->first, scroll_later_->second);
  scroll_later_.reset();
  StartEntrance();
}

void UISuperGrid::OnDisable() {
  if (!heard_) return;
  heard_->onMoving.Remove(this, &UISuperGrid::Moving);
  ClearEventScrollview();
}

void UISuperGrid::SetEventScrollview() { DragEnd(*heard_).AddOnce(this, &UISuperGrid::DragFinish); }
void UISuperGrid::ClearEventScrollview() { DragEnd(*heard_).Remove(this, &UISuperGrid::DragFinish); }

bool UISuperGrid::BeginList(const std::type_info& type, size_t count) {
  const bool other = !infoType_ || *infoType_ != type;
  infoType_ = &type;
  PressedItem::Note(node(), itemObjList_, itemInfoList_);
  for (const auto& cell : itemObjList_) cell->info = nullptr;
  itemInfoList_.resize(count);
  window_.items = static_cast<int>(count);
  for (int i = 0; i < window_.items; ++i) {
    itemInfoList_[i].bSelectedState = false;
    itemInfoList_[i].mDataIndex = i;
  }
  return other;
}

void UISuperGrid::ShowList(Node& sample, GridUpdate how) {
  if (shownIfEmpty && (window_.items > 0 || how.bResetPos)) shownIfEmpty->SetActive(false);
  if (how.bResetPos) selectedIndex_ = -1;
  if (fitTo) ArrangeDownTo(node());
  const bool resized = sample_ && (ViewLength() != window_.view || Breadth() != breadth_);
  const float offset_before = offset_;
  if (sample_ != &sample) ClearObjList();
  sample_ = &sample;
  cleared_ = false;
  varyHeight_ = how.varyH;
  Measure(sample);
  SetItemCount(sample, varyHeight_ ? window_.items : window_.Cells());
  const bool keep = !how.bResetPos && !varyHeight_;
  firstItemInfoIndex_ = keep ? window_.FirstAmong(firstItemInfoIndex_, GetCurrentOffset()) : 0;
  for (size_t i = 0; i < itemObjList_.size(); ++i) SetData(i);
  PressedItem::Compare(node(), itemInfoList_);
  onShowItem(firstItemInfoIndex_ + static_cast<int>(itemObjList_.size()) - 1);
  Reposition(how.bResetPos);
  // What was first in sight stays so, whichever edges of the view have moved.
  if (resized && keep && window_.End() > 0) MoveOn(WayTo(offset_before));
  offset_ = GetCurrentOffset();
  StartEntrance();
  if (DynamicDataCenter::Exists()) {
    const auto cells = static_cast<int32_t>(itemObjList_.size());
    DynamicDataCenter::Current().ReceiveData(EmDataType::SuperGridCreateItemComplete, {cells});
  }
  if (sample.GetComponentInChildren<Drawable>(Inactive::Include) && scrollview())
    ParticleClip::On(scrollview()->node()).FindRenderers();
}

void UISuperGrid::Measure(const Node& sample) {
  const auto widget = sample.GetComponent<UIWidget>();
  const Vec2 own = widget ? widget->Size() : Vec2();
  const auto choose = [](float set, float own, float plain) { return set > 0 ? set : own > 0 ? own : plain; };
  size_ = {choose(cellWidth, own.x, kPlainCell.x), choose(cellHeight, own.y, kPlainCell.y)};
  window_.perLine = varyHeight_ ? 1 : std::max<int>(1, maxPerLine);
  if (fitTo) FitLine(widget ? widget->WrittenSize() : Vec2());
  if (fitTo && !varyHeight_ && !isHorizontally) {
    const auto arrange = [&] {
      WantHeight(*fitTo, LengthOf(window_, size_.y), ViewLength());
      ArrangeDownTo(node());
    };
    arrange();
    if (SpareRoom* room = SpareRoom::Beside(fitTo->node())) {
      if (window_.items > 0 && room->TooLittle() > 0) {
        Spread(window_, size_, room->TooLittle());
        arrange();
      }
      room->measured = room->Height();
    }
    const float view = ViewLength();
    if (fitTo->node().GetComponent<WholeLines>() && view > 0 && LengthOf(window_, size_.y) > view)
      size_.y = WholeLines::PitchFor(view, size_.y);
  }
  const Vec2 pivot = widget ? PartOf(widget->GetPivot()) : Vec2{0.5f, 0.5f};
  corner_ = Vec2{-pivot.x, 1 - pivot.y} * size_;
  if (fitTo) {
    const Rect area = fitTo->BoxIn(*node().Parent());
    node().SetPosition(isHorizontally ? Vec3(0, area.Top() + gap / 2 - corner_.y)
                                      : Vec3(area.x - gap / 2 - corner_.x, 0));
  }
  window_.pitch = isHorizontally ? size_.x : size_.y;
  window_.view = ViewLength();
}

float UISuperGrid::Breadth() const { return !fitTo ? 0 : isHorizontally ? fitTo->Height() : fitTo->Width(); }

void UISuperGrid::FitLine(Vec2 sample) {
  breadth_ = Breadth();
  const float wanted = isHorizontally ? sample.y : sample.x;
  if (wanted > 0 && !varyHeight_)
    window_.perLine = std::max(1, TruncTo<int>((breadth_ + gap) / (wanted + gap)));
  const float across = (breadth_ + gap) / static_cast<float>(window_.perLine);
  size_ = isHorizontally ? Vec2{size_.x + gap, across} : Vec2{across, size_.y + gap};
}

void UISuperGrid::FitCell(UISuperGridItemCtrl& cell) {
  const auto box = cell.node().GetComponent<UIBox>();
  if (box && varyHeight_ && !isHorizontally && cell.cellHeight == size_.y) {
    cell.cellHeight = box->HeightFor(size_.x - gap) + gap;
  }
  const Vec2 pitch = varyHeight_ ? Vec2{cell.cellWidth, cell.cellHeight} : size_;
  cell.node().GetComponent<UIWidget>()->SetSize(pitch - Vec2{gap, gap});
}

float UISuperGrid::ViewLength() const {
  const UIPanel* clip = Clip();
  if (!clip) return std::numeric_limits<float>::infinity();  // everything is in sight
  const Vec2 seen = clip->FinalClipRegion().Size() - clip->clipSoftness * 2;
  return isHorizontally ? seen.x : seen.y;
}

void UISuperGrid::OnLateUpdate() {
  // An empty list may be filled by an answer that is under way.
  if (shownIfEmpty && sample_ && window_.items == 0 && !NetService::IsAnswerDue())
    shownIfEmpty->SetActive(true);
  if (shownIfMore) shownIfMore->SetActive(sample_ && WayTo(std::numeric_limits<float>::max()) > gap);
  if (std::exchange(cells_away_, false)) {
    for (const auto& cell : itemObjList_) Place(*cell);
  }
  if (restrict_later_ && heard_ && heard_->Running() && !heard_->IsMoving()) {
    restrict_later_ = false;
    heard_->RestrictWithinBounds(false);
  }
  // The view may have another size now, such as after one of the window.
  if (!sample_ || cleared_ || (varyHeight_ && !fitTo)) return;
  const SpareRoom* room = fitTo ? SpareRoom::Beside(fitTo->node()) : nullptr;
  if (ViewLength() != window_.view || Breadth() != breadth_ || (room && room->Height() != room->measured))
    ShowList(*sample_, {.varyH = varyHeight_});
}

float UISuperGrid::WayTo(float offset) const {
  const float whole = isHorizontally ? content_->Width() : content_->Height();
  return std::max(0.0f, std::min(offset, whole - window_.view)) - GetCurrentOffset();
}

void UISuperGrid::MoveOn(float way, float time) {
  const auto view = scrollview();
  if (view && view->Running() && way != 0)
    view->MoveRelative(isHorizontally ? Vec3(-way, 0) : Vec3(0, way), time);
}

void UISuperGrid::SetItemCount(Node& sample, size_t count) {
  while (itemObjList_.size() > count) {
    itemObjList_.back()->node().Destroy();
    itemObjList_.pop_back();
  }
  sample.SetActive(false);  // never seen itself, not even before an empty list
  while (itemObjList_.size() < count) CreateItem(sample);
  for (const auto& cell : itemObjList_) cell->node().SetActive(true);
}

void UISuperGrid::CreateItem(Node& sample) {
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
    if (part->Enabled() && dynamic_cast<PointerTarget*>(part) && !dynamic_cast<UISlider*>(part))
      scrolls(part->node());
  }
  cell->rootGrid = this;
  cell->handlers = handlers_;
  itemObjList_.push_back(cell);
}

void UISuperGrid::SetData(size_t objIndex) {
  UISuperGridItemCtrl& cell = *itemObjList_[objIndex];
  const int dataIndex = firstItemInfoIndex_ + static_cast<int>(objIndex);
  UISuperGridItemInfo& info = itemInfoList_[dataIndex];
  cell.node().SetName(std::to_string(dataIndex));
  cell.nDataIndex = dataIndex;
  cell.info = &info;
  cell.cellWidth = size_.x;
  cell.cellHeight = size_.y;
  Guarded(cell.Class().Name(), [&] { cell.SetInfo(); });
  if (fitTo) FitCell(cell);
  const auto collider = cell.node().GetComponent<BoxCollider>();
  if (collider && reSizeBoxCliderByCell) {
    const Vec2 own = varyHeight_ ? Vec2{cell.cellWidth, cell.cellHeight} : size_;
    const Vec2 pivot = PartOf(cell.node().GetComponent<UIWidget>()->GetPivot());
    collider->size = Vec3(own, collider->size.z);
    collider->center = Vec3((Vec2{0.5f, 0.5f} - pivot) * own);
  }
  Place(cell);
}

// A cell that somebody drags about comes back to where its item is then.
void UISuperGrid::Place(UISuperGridItemCtrl& cell) {
  if (cell.node().Parent() == &node()) {
    Vec2 shift;  // a longer cell grows towards the end of the list only
    if (fitTo && varyHeight_) {
      const Vec2 pivot = PartOf(cell.node().GetComponent<UIWidget>()->GetPivot());
      shift = Vec2{pivot.x, pivot.y - 1} * (Vec2{cell.cellWidth, cell.cellHeight} - size_);
    }
    cell.node().SetPosition(cell.info->mPosition + Vec3(shift));
  } else {
    cells_away_ = true;
  }
}

void UISuperGrid::ShowFrom(int first) {
  const int count = static_cast<int>(itemObjList_.size());
  const int way = first - firstItemInfoIndex_;
  const int fresh = std::min(std::abs(way), count);  // cells that get another item
  if (fresh == 0) return;
  firstItemInfoIndex_ = first;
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

void UISuperGrid::Reposition(bool resetPos) {
  const int count = varyHeight_ ? static_cast<int>(itemObjList_.size()) : window_.items;
  const int perLine = window_.perLine;
  const bool turned = !isHorizontally && ReadsFromRight();
  float length = 0;
  for (int i = 0; i < count; ++i) {
    const int from_left = turned ? perLine - 1 - i % perLine : i % perLine;
    const auto line = static_cast<float>(i / perLine), place = static_cast<float>(from_left);
    const float along = varyHeight_ ? length : line * window_.pitch;
    const float across = place * (isHorizontally ? size_.y : size_.x);
    itemInfoList_[i].mPosition =
        isHorizontally ? Vec3(along, lineGap * line - across) : Vec3(across + lineGap * line, -along);
    if (varyHeight_) length += isHorizontally ? itemObjList_[i]->cellWidth : itemObjList_[i]->cellHeight;
  }
  for (const auto& cell : itemObjList_) Place(*cell);

  if (!varyHeight_) length = LengthOf(window_, window_.pitch);
  if (fitTo && varyHeight_ && !isHorizontally) WantHeight(*fitTo, length, ViewLength());
  const float breadth = (isHorizontally ? size_.y : size_.x) * static_cast<float>(perLine);
  FitContent(isHorizontally ? Vec2{length, breadth} : Vec2{breadth, length});
  const bool fits = varyHeight_ ? length <= window_.view : window_.End() == 0;
  const auto view = scrollview();
  if (resetPos || fits) {
    ResetPosition();
  } else if (view) {
    // A shorter list may end above the view.
    restrict_later_ = !view->Running() || view->IsMoving();
    if (!restrict_later_) view->RestrictWithinBounds(true);
  }
}

void UISuperGrid::FitContent(Vec2 size) {
  if (!content_) {
    Node& content = node().world().NewNode("content", &node());
    content.SetLayer(node().Layer());
    content.SetSiblingIndex(0);
    content_ = &content.AddComponent<UIWidget>();
    content_->SetPivot(Pivot::TopLeft);
    if (useGridCollider) content.AddComponent<UIDragScrollView>();
  }
  content_->node().SetPosition(Vec3(corner_));
  content_->SetSize(size);
}

void UISuperGrid::ResetPosition() {
  const auto view = scrollview();
  reset_later_ = view && !view->Running();
  if (view && view->Running()) {
    view->ResetPosition();
    // A list that its view centres begins at its beginning all the same, once it is too long.
    if (isHorizontally && view->contentPivot == Pivot::Top && window_.End() > 0) MoveOn(WayTo(0));
  }
  if (!varyHeight_) ShowFrom(0);
}

float UISuperGrid::GetCurrentOffset() const {
  const UIPanel* clip = Clip();
  if (!clip) return 0;
  const Rect seen = clip->FinalClipRegion();
  const Vec2 soft = clip->clipSoftness;
  const Vec3 corner = PointIn(clip->node(), node(), Vec3(corner_));
  return isHorizontally ? seen.x + soft.x - corner.x : corner.y - seen.Top() + soft.y;
}

void UISuperGrid::Moving(Vec3 way) {
  offset_ = GetCurrentOffset();
  if (movingCallback_) movingCallback_(FiltrateItems());
  if (IsScaleEffect) ScaleItems();
  const float on = isHorizontally ? -way.x : way.y;
  const float end = window_.End();
  if (varyHeight_ || end == 0 || on == 0) return;
  const float late = isHorizontally ? contentOffsetWidth : contentOffsetHeight;
  const float offset = std::clamp(offset_, 0.0f, end) - late;
  ShowFrom(window_.FirstAfter(firstItemInfoIndex_, offset, on > 0));
}

bool UISuperGrid::HasItem(int dataIndex) const {
  if (dataIndex >= 0 && dataIndex < window_.items) return true;
  LogError("SelectItem(", dataIndex, ") failed, out of range 0-", window_.items);
  return false;
}

void UISuperGrid::SelectItem(int dataIndex, GridSelection how) {
  if (!HasItem(dataIndex)) return;
  // One that was selected before the list was filled anew may have been scrolled away from.
  const bool stays = how.beSelect && dataIndex == selectedIndex_ && !itemInfoList_[dataIndex].bSelectedState;
  if (how.reposition && !stays) ScrollTo(dataIndex, how);
  if (how.beSelect) {
    NotifySelect(dataIndex);
  } else {
    itemInfoList_[dataIndex].bSelectedState = false;
  }
}

void UISuperGrid::ScrollTo(int dataIndex, const GridSelection& how) {
  const auto view = scrollview();
  if (!view) return;
  if (!view->Running()) {
    scroll_later_ = {dataIndex, how};
    return;
  }
  view->DisableSpring();
  const Vec3 place = itemInfoList_[dataIndex].mPosition;
  float length = window_.pitch;
  const auto cell = GetItemObjectByDataIndex(dataIndex);
  if (varyHeight_ && cell) length = isHorizontally ? cell->cellWidth : cell->cellHeight;
  const float before = shownIfMore ? 1 : 0.5f;  // lines; a list of whole lines cuts none
  const float way = how.bcenter ? WayTo(length * (static_cast<float>(dataIndex) - before))
                                : WayIntoView(isHorizontally ? place.x : -place.y, length, GetCurrentOffset(),
                                              window_.view, isHorizontally ? headWidth : headHeight);
  MoveOn(way, how.inTime);
}

void UISuperGrid::NotifySelect(int dataIndex) {
  if (HasRecord(selectedIndex_)) itemInfoList_[selectedIndex_].bSelectedState = false;
  selectedIndex_ = dataIndex;
  if (HasRecord(selectedIndex_)) itemInfoList_[selectedIndex_].bSelectedState = true;
  for (const auto& cell : itemObjList_) cell->SetSelectedState(cell->nDataIndex == selectedIndex_);
}

void UISuperGrid::ClearSelectState() {
  for (const auto& cell : itemObjList_) cell->SetSelectedState(false);
}

Ref<UISuperGridItemCtrl> UISuperGrid::GetItemObjectByDataIndex(int index) const {
  const int objIndex = index - firstItemInfoIndex_;
  if (objIndex < 0 || static_cast<size_t>(objIndex) >= itemObjList_.size()) return {};
  return itemObjList_[objIndex];
}

void UISuperGrid::ClearObjList(bool isDestroy) {
  for (const auto& cell : itemObjList_) isDestroy ? cell->node().Destroy() : cell->node().SetActive(false);
  if (isDestroy) itemObjList_.clear();
  cleared_ = true;
  if (cor_) cor_->Stop();
  ClearMoveingCallback();
}

void UISuperGrid::SetItemX(int dataIndex, float offsetX) {
  const auto cell = HasItem(dataIndex) ? GetItemObjectByDataIndex(dataIndex) : nullptr;
  if (cell) cell->node().SetPosition({offsetX, cell->node().Position().y});
}

void UISuperGrid::SetCallBackFunction(Ref<Node> handle, std::string_view fun, bool isClickFun) {
  handlers_.SetCallback(handle, fun, isClickFun);
  ShareHandlers();
}

void UISuperGrid::SetItemCallbackAction(Callback<UISuperGridItemCtrl&> onItemClick) {
  handlers_.onClickAction = std::move(onItemClick);
  ShareHandlers();
}

void UISuperGrid::ShareHandlers() {
  for (const auto& cell : itemObjList_) cell->handlers = handlers_;
}

}  // namespace game
