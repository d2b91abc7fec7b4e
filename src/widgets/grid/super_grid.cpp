#include "widgets/grid/super_grid.h"

#include <algorithm>
#include <cmath>

#include "data_types/SuperGridCreateItemComplete.h"
#include "engine/draw/drawable.h"
#include "engine/ui/box.h"
#include "engine/ui/panel.h"
#include "framework/layout/completion.h"
#include "net/net_service.h"
#include "shell/data_hub.h"
#include "widgets/effects/particle_clip.h"
#include "widgets/grid/pressed_item.h"
#include "widgets/grid/whole_lines.h"

namespace game {

static const ComponentClass<UISuperGrid> kSuperGridClass;
static const FieldPiece kPiece(ClassOf<UISuperGrid>(), ClassOf<UIScrollView>(), 420);  // units high

// A point of a node in the space of one above it. The way over the scene would cost a long list its
// exactness.
static Vec3 PointIn(const Node& above, const Node& node, Vec3 point) {
  for (const Node* at = &node; at != &above; at = at->Parent()) {
    point = at->Position() + at->Rotation() * (at->Scale() * point);
  }
  return point;
}

// The offset at which the same items are in sight now as at one of lines that were longer or held more.
static float SameOffset(const GridWindow& before, float offset, const GridWindow& now) {
  if (offset <= 0 || (now.pitch == before.pitch && now.perLine == before.perLine)) return offset;
  const float line = std::floor(offset / before.pitch), part = offset / before.pitch - line;
  return (static_cast<float>(TruncTo<int>(line) * before.perLine / now.perLine) + part) * now.pitch;
}

Ref<UIScrollView> UISuperGrid::scrollview() const { return node().GetComponentInParent<UIScrollView>(); }

const UIPanel* UISuperGrid::Clip() const {
  const auto view = scrollview();
  return view ? view->node().GetComponent<UIPanel>().Get() : nullptr;
}

float UISuperGrid::ViewLength() const {
  const UIPanel* clip = Clip();
  return clip ? Lines().Along(clip->FinalClipRegion().Size() - clip->clipSoftness * 2)
              : CellGrid::ViewLength();
}

void UISuperGrid::OnEnable() {
  heard_ = scrollview();
  if (!heard_) return;
  heard_->onMoving.AddOnce(this, &UISuperGrid::Moving);
  SetEventScrollview();
  if (offset_ != kBeginning) offset_ = GetCurrentOffset();  // others may have scrolled it
  Stand();
  const auto due = std::exchange(due_, {});
  if (due && HasItem(due->first)) ScrollTo(due->first, due->second);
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
  PressedItem::Note(node(), itemObjList(), itemInfoList());
  SetItemCount(count);
  return other;
}

void UISuperGrid::ShowList(Node& sample, GridUpdate how) {
  if (shownIfEmpty && (itemInfoCount() > 0 || how.bResetPos)) shownIfEmpty->SetActive(false);
  if (how.bResetPos) selectedIndex_ = -1;
  if (fitTo) ArrangeDownTo(node());
  if (sample_ != &sample) ClearObjList();
  sample_ = &sample;
  cleared_ = false;
  const GridWindow before = Window();
  MakeCells(sample, how.varyH);
  if (offset_ != kBeginning && before.items > 0) offset_ = SameOffset(before, offset_, Window());
  for (const auto& cell : itemObjList()) cell->rootGrid = this;
  const bool keep = !how.bResetPos && !how.varyH;
  Bind(keep ? Window().FirstAmong(First(), GetCurrentOffset()) : 0);
  PressedItem::Compare(node(), itemObjList(), itemInfoList());
  const auto cells = static_cast<int32_t>(itemObjList().size());
  onShowItem(First() + cells - 1);
  Reposition(how.bResetPos);
  StartEntrance();
  if (DynamicDataCenter::Exists())
    DynamicDataCenter::Current().ReceiveData(EmDataType::SuperGridCreateItemComplete, {cells});
  if (sample.GetComponentInChildren<Drawable>(Inactive::Include) && scrollview())
    ParticleClip::On(scrollview()->node()).FindRenderers();
}

void UISuperGrid::ClearObjList(bool isDestroy) {
  PutAway(isDestroy);
  cleared_ = true;
  if (cor_) cor_->Stop();
  ClearMoveingCallback();
}

void UISuperGrid::OnLateUpdate() {
  // An empty list may be filled by an answer that is under way.
  if (shownIfEmpty && sample_ && itemInfoCount() == 0 && !NetService::IsAnswerDue())
    shownIfEmpty->SetActive(true);
  if (shownIfMore) shownIfMore->SetActive(sample_ && WayTo(std::numeric_limits<float>::max()) > gap);
  if (!sample_ || cleared_) return;
  // The view may have another size now, such as after one of the window.
  if (HasOtherRoom()) {
    const float end = Length() - Window().view - gap;
    const bool ended = end > 1 && offset_ >= end - 1;
    ShowList(*sample_, {.varyH = Varies()});
    if (ended) MoveOn(WayTo(std::numeric_limits<float>::max()));  // the latest words of a talk stay in sight
    return;
  }
  // Its edges may have moved even so. A list that stands below something else has moved with that.
  const bool stands_alone =
      heard_ && node().Parent() == &heard_->node() && node().Parent()->Children().size() == 1;
  if (stands_alone && offset_ != kBeginning && std::abs(GetCurrentOffset() - offset_) > 1) Stand();
}

void UISuperGrid::Reposition(bool resetPos) {
  Arrange();
  resetPos || Length() <= Window().view ? ResetPosition() : Stand();
}

void UISuperGrid::ResetPosition() {
  if (!Varies()) ShowFrom(0);
  offset_ = kBeginning;
  Stand();
}

// Scrolls the view to where the list is to stand, unless it can't be seen yet.
void UISuperGrid::Stand() {
  const auto view = scrollview();
  if (!sample_ || !view || !view->Running()) return;
  if (offset_ == kBeginning) {
    view->ResetPosition();
    // A list that its view centres begins at its beginning all the same, once it is too long.
    if (isHorizontally && view->contentPivot == Pivot::Top && Length() > Window().view) MoveOn(WayTo(0));
  } else {
    // What was first in sight stays so, whichever edges of the view have moved.
    MoveOn(offset_ - GetCurrentOffset());
    // A shorter list may end above the view.
    if (view->IsMoving()) {
      view->Settle();
    } else {
      view->RestrictWithinBounds(true);
    }
  }
  offset_ = GetCurrentOffset();
}

float UISuperGrid::GetCurrentOffset() const {
  const UIPanel* clip = Clip();
  if (!clip) return 0;
  const Rect region = clip->FinalClipRegion();
  const Vec2 soft = clip->clipSoftness, begin = Lines().Beginning();
  const Vec2 seen = {begin.x > 0 ? region.Right() - soft.x : region.x + soft.x, region.Top() - soft.y};
  return Lines().Onwards(seen - PointIn(clip->node(), node(), Vec3(Corner())).Xy());
}

int UISuperGrid::FirstBeyond() const {
  const GridWindow window = Window();
  const float end = std::max(0.0f, GetCurrentOffset()) + window.view;
  return static_cast<int>(std::ceil(end / window.pitch)) * window.perLine;
}

float UISuperGrid::WayTo(float offset) const {
  return std::max(0.0f, std::min(offset, Length() - Window().view)) - GetCurrentOffset();
}

void UISuperGrid::MoveOn(float way, float time) {
  const auto view = scrollview();
  if (view && view->Running() && way != 0) view->MoveRelative(Vec3(-Lines().WayOn(way)), time);
}

void UISuperGrid::Moving(Vec3 way) {
  offset_ = GetCurrentOffset();
  if (movingCallback_) movingCallback_(FiltrateItems());
  if (IsScaleEffect) ScaleItems();
  const float on = -Lines().Onwards(way.Xy());
  const float end = Window().End();
  if (Varies() || end == 0 || on == 0) return;
  const float late = isHorizontally ? contentOffsetWidth : contentOffsetHeight;
  const float offset = std::clamp(offset_, 0.0f, end) - late;
  ShowFrom(Window().FirstAfter(First(), offset, on > 0));
}

bool UISuperGrid::CheckItem(int dataIndex) const {
  if (HasItem(dataIndex)) return true;
  LogError("SelectItem(", dataIndex, ") failed, out of range 0-", itemInfoCount());
  return false;
}

void UISuperGrid::SelectItem(int dataIndex, GridSelection how) {
  if (!CheckItem(dataIndex)) return;
  UISuperGridItemInfo& item = itemInfoList()[dataIndex];
  // One that was selected before the list was filled anew may have been scrolled away from.
  const bool stays = how.beSelect && dataIndex == selectedIndex_ && !item.bSelectedState;
  if (how.reposition && !stays) ScrollTo(dataIndex, how);
  if (how.beSelect) {
    NotifySelect(dataIndex);
  } else {
    item.bSelectedState = false;
  }
}

void UISuperGrid::ScrollTo(int dataIndex, const GridSelection& how) {
  const auto scroll = scrollview();
  if (!scroll) return;
  if (!scroll->Running()) {
    due_ = {dataIndex, how};
    return;
  }
  scroll->DisableSpring();
  const auto cell = Varies() ? GetItemObjectByDataIndex(dataIndex) : nullptr;
  const float length = cell ? Lines().Along({cell->cellWidth, cell->cellHeight}) : Window().pitch;
  const float start = Lines().Onwards(itemInfoList()[dataIndex].mPosition.Xy());
  const float before = shownIfMore ? 1 : 0.5f;  // lines; a list of whole lines cuts none
  const float view = Window().view + (shownIfMore ? WholeLines::kShadow : 0);
  const float way = how.bcenter ? WayTo(length * (static_cast<float>(dataIndex) - before))
                                : WayIntoView(start, length, GetCurrentOffset(), view,
                                              isHorizontally ? headWidth : headHeight);
  MoveOn(way, how.inTime);
}

void UISuperGrid::NotifySelect(int dataIndex) {
  if (HasItem(selectedIndex_)) itemInfoList()[selectedIndex_].bSelectedState = false;
  selectedIndex_ = dataIndex;
  if (HasItem(selectedIndex_)) itemInfoList()[selectedIndex_].bSelectedState = true;
  for (const auto& cell : itemObjList()) cell->SetSelectedState(cell->nDataIndex == selectedIndex_);
}

void UISuperGrid::ClearSelectState() {
  for (const auto& cell : itemObjList()) cell->SetSelectedState(false);
}

void UISuperGrid::SetItemX(int dataIndex, float offsetX) {
  const auto cell = CheckItem(dataIndex) ? GetItemObjectByDataIndex(dataIndex) : nullptr;
  if (cell) cell->node().SetPosition({offsetX, cell->node().Position().y});
}

}  // namespace game
