/*
 * Lays out foldable items one after another along one axis and animates one of them at a time.
 * Set() makes and fills the items, measures them and places them; a tap on a title bar flips the
 * item's isCollapsed and hands over to Collapsible(), which merely starts the animation.
 * OnUpdate() then drives Unfold() for the moving item and CalculateItemPos() for those after it,
 * until EndAnimation() sets the final state. OnLateUpdate() measures again whatever changed size.
 * The horizontal list adds scrolling helpers and publishes events after a fill and after an
 * animation.
 */
#include "widgets/lists/collapsible_list.h"

#include "data_types/HorizontalCollapseEvent.h"
#include "data_types/HorizontalCollapseSetDataEvent.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "framework/anim/capped_time.h"
#include "shell/data_hub.h"
#include "widgets/lists/cell_copies.h"
#include "widgets/parts/show.h"

namespace game {
namespace {

const ComponentClass<CollapsibleItem, &CollapsibleItem::OnTitleBarClicked, &CollapsibleItem::OnClick>
    kCollapsibleItemClass;
const ComponentClass<UICollapsibleListItemCtrlBase> kVerticalItemClass;
const ComponentClass<UICollapsibleListCtrl> kVerticalListClass;
const ComponentClass<UIHorizontalCollapsibleListItemCtrlBase> kHorizontalItemClass;
const ComponentClass<UIHorizontalCollapsibleListCtrl> kHorizontalListClass;

Ref<UIWidget> WidgetOfPart(const Ref<Node>& part) { return part ? part->GetComponent<UIWidget>() : nullptr; }

}  // namespace

// A tap during an animation is dropped here, whereas ClickTitleBar() itself may interrupt one.
void CollapsibleItem::OnTitleBarClicked() {
  if (!listCtrl->IsAnimating()) ClickTitleBar();
}

void CollapsibleItem::ClickTitleBar() {
  // The flag has to change before Collapsible(), which does not set it, as RealContentLength()
  // reads it to decide on the gap.
  isCollapsed = !isCollapsed;
  listCtrl->Collapsible(myIndex, isCollapsed);
}

void CollapsibleItem::HideClick(Callback<> endFunc) {
  isCollapsed = true;
  listCtrl->Collapsible(myIndex, true, std::move(endFunc));
}

void CollapsibleItem::SetCallback(const Ref<Node>& handle, std::string_view functionName) {
  handleObject = handle;
  clickFunctionName = std::string(functionName);
}

void CollapsibleItem::OnClick() {
  if (handleObject && !clickFunctionName.empty()) handleObject->Send(clickFunctionName, {this});
  if (listCtrl) listCtrl->onItemClick(*this);
}

void UICollapsibleListItemCtrlBase::OnStart() {
  if (!titleBar) return;
  MakeTouchable(*titleBar);
  const auto found = titleBar->GetComponent<UIButtonCustomMessage>();
  UIButtonCustomMessage& message = found ? *found : titleBar->AddComponent<UIButtonCustomMessage>();
  message.target = &node();
  // Must match the method's name, since the button finds it through this string.
  message.functionName = "OnTitleBarClicked";
  message.trigger = UIButtonCustomMessage::Trigger::OnClick;
}

void UICollapsibleListItemCtrlBase::OnTitleBarClicked() {
  if (listCtrl->IsAnimating()) return;
  // Here the item keeps its state and the handler hears of the tap at once; otherwise OnClick()
  // waits for the end of the animation.
  if (listCtrl->needHidePreItem()) return OnClick();
  isCollapsed = !isCollapsed;
  listCtrl->Collapsible(myIndex, isCollapsed, {this, &CollapsibleItem::OnClick});
}

void CollapsibleList::Set(int itemCount, CellData userData, int collapseArg, bool needHidePreItem,
                          bool isSetParam) {
  // Checked before anything changes, so a failed call leaves the list as it was.
  if (!isSetParam && itemCount > std::ssize(itemList)) {
    throw GameError(Join(node().Path(), " has ", itemList.size(), " items, not ", itemCount));
  }
  MakeItems(itemCount);
  userData_ = std::move(userData);
  usingItemCount_ = std::max(itemCount, 0);
  needHidePreItem_ = needHidePreItem;
  // Drops a running animation without calling its callback.
  collapsingItemIndex_ = -1;
  goes_left_ = horizontal_ && Scrollview() && Scrollview()->BeginsAtRight();
  for (int i = 0; i < std::ssize(itemList); ++i) {
    CollapsibleItem& item = *itemList[i];
    item.listCtrl = this;
    item.myIndex = i;
    item.node().SetActive(Uses(i));
    if (!Uses(i)) continue;
    item.SetData(i, userData_);
    if (collapseArg != kKeepStates) {
      // With 5 items, 2 leaves item 2 open and folds the others, -1 folds them all, and 9 names no
      // item in use, so all open.
      item.isCollapsed = collapseArg == kCollapseAll || (Uses(collapseArg) && collapseArg != i);
    }
    item.content->SetActive(!item.isCollapsed);
    // Set ahead of Measure(), which ends by applying this share again.
    item.unfolded_ = item.isCollapsed ? 0 : 1;
    Measure(item);
  }
  CalculateItemPos(0);
  part::Show(shownIfEmpty, usingItemCount_ == 0);
  AfterSet();
}

// The list grows but never shrinks; Set() hides the surplus. The sample may itself be one of the
// items, because Set() switches those in use on again afterwards.
void CollapsibleList::MakeItems(int count) {
  if (!listItemPrefab) listItemPrefab = node().GetComponentInChildren<CollapsibleItem>(Inactive::Include);
  if (listItemPrefab) listItemPrefab->node().SetActive(false);
  while (std::ssize(itemList) < count) {
    itemList.push_back(&CopyCell<CollapsibleItem>(listItemPrefab->node(), node(), Join(itemList.size())));
  }
}

// Reaches the items that exist now, so call it after Set() has made them.
void CollapsibleList::SetCallBackFunction(const Ref<Node>& handle, std::string_view functionName) {
  for (const Ref<CollapsibleItem>& item : itemList) item->SetCallback(handle, functionName);
}

// A length of 30 gives (0, -30) in an upright list, (30, 0) in a flat one, and (-30, 0) in one
// that goes left.
Vec3 CollapsibleList::Along(float length) const {
  return !horizontal_ ? Vec3(0, -length) : Vec3(goes_left_ ? -length : length, 0);
}

float CollapsibleList::Breadth() const {
  const auto widget = node().GetComponent<UIWidget>();
  return !widget ? 0 : horizontal_ ? widget->Height() : widget->Width();
}

void CollapsibleList::Stretch(const Ref<Node>& part) const {
  const auto widget = Breadth() > 0 ? WidgetOfPart(part) : nullptr;
  if (widget) horizontal_ ? widget->SetHeight(Breadth()) : widget->SetWidth(Breadth());
}

// A positive given length wins. Otherwise the part's widget is asked, and without a widget the
// given value stands.
Vec2 CollapsibleList::LengthsOf(const CollapsibleItem& item) const {
  const auto length = [this](float given, const Ref<Node>& part) {
    const auto widget = given > 0 ? nullptr : WidgetOfPart(part);
    return widget ? LengthOf(widget->Size()) : given;
  };
  const Vec2 given = item.GivenLengths();
  return {length(given.x, item.titleBar), length(given.y, item.content)};
}

// The order matters: breadth and pivot first, then the arrangement, and only then the lengths,
// which may depend on both. The content's place in turn needs the title's new length.
void CollapsibleList::Measure(CollapsibleItem& item) {
  for (const Ref<Node>& part : {Ref(&item.node()), Ref(item.titleBar), Ref(item.content)}) {
    if (const auto widget = WidgetOfPart(part); widget && goes_left_) widget->SetPivot(Pivot::TopRight);
    Stretch(part);
  }
  ArrangeTree(item.node());
  item.lengths_ = LengthsOf(item);
  if (node().GetComponent<UIWidget>())
    item.content->SetPosition(Along(item.lengths_.x + item.titleContentGap));
  Unfold(item, item.unfolded_);
}

// The share runs from 0, folded, to 1, open. With a title of 40, a gap of 5 and a content of 100,
// a share of 0.5 makes the item 95 long while it opens, but 90 while it closes, as isCollapsed
// already leaves out the gap.
void CollapsibleList::Unfold(CollapsibleItem& item, float share) {
  item.unfolded_ = share;
  item.content->SetScale(horizontal_ ? Vec3(share, 1, 1) : Vec3(1, share, 1));
  if (item.foldMark) item.foldMark->SetAngles({0, 0, 180 * share});
  const auto sheet = node().GetComponent<UIWidget>() ? WidgetOfPart(&item.node()) : nullptr;
  const float length = item.TitleLength() + item.RealContentLength();
  if (sheet) horizontal_ ? sheet->SetWidth(length) : sheet->SetHeight(length);
}

void CollapsibleList::CalculateItemPos(int startIndex, int count) {
  const auto end_of = [this](int index) {
    const CollapsibleItem& item = *itemList[index];
    return item.node().Position() + Along(item.TitleLength() + item.RealContentLength());
  };
  // A negative or too large count means up to the last item in use: from 2, a count of 3 ends
  // before 5, if there are that many.
  const int end = count < 0 || count > usingItemCount_ - startIndex ? usingItemCount_ : startIndex + count;
  for (int i = std::max(startIndex, 0); i < end; ++i) {
    // Builds on the end of the item before, so the loop must run upwards, and whatever precedes
    // startIndex must already be in place.
    itemList[i]->node().SetPosition(i == 0 ? Vec3() : end_of(i - 1) + Along(itemGap));
  }
  const auto widget = node().GetComponent<UIWidget>();
  if (!widget) return;
  if (goes_left_) widget->SetPivot(Pivot::TopRight);
  // A length of 0 would mean "as the box decides".
  const float length = usingItemCount_ > 0 ? std::max(end_of(usingItemCount_ - 1).Length(), 1.0f) : 1;
  horizontal_ ? widget->SetWidth(length) : widget->SetHeight(length);
}

void CollapsibleList::Collapsible(int itemIndex, bool isCollapse, Callback<> endFunc) {
  if (!Uses(itemIndex)) return;
  // An item that is interrupted would stay half open.
  if (IsAnimating() && collapsingItemIndex_ != itemIndex) EndAnimation();
  collapsing_ = isCollapse;
  collapsingItemIndex_ = itemIndex;
  collapsingTimer_ = 0;
  // Replaces the callback of an interrupted animation, which is then never called.
  callBack_ = std::move(endFunc);
  // A closing content stays active so that it can be seen shrinking; EndAnimation() switches it
  // off.
  if (isCollapse) return;
  itemList[itemIndex]->content->SetActive(true);
  Measure(*itemList[itemIndex]);
}

void CollapsibleList::EndAnimation() {
  // Clearing the index first ends IsAnimating(). The callback is left to OnUpdate(), so an
  // interruption does not run it.
  CollapsibleItem& item = *itemList[std::exchange(collapsingItemIndex_, -1)];
  Unfold(item, collapsing_ ? 0 : 1);
  if (collapsing_) item.content->SetActive(false);
  CalculateItemPos(item.myIndex + 1);
}

void CollapsibleList::OnUpdate() {
  if (!IsAnimating()) return;
  collapsingTimer_ += CappedDelta();
  // With 0.2 seconds in total, 0.05 gives 0.25 done, thus a share of 0.75 when closing. A total of
  // 0 ends in the first update and never reaches the division.
  if (collapsingTimer_ < collapsingTime) {
    const float done = collapsingTimer_ / collapsingTime;
    Unfold(*itemList[collapsingItemIndex_], collapsing_ ? 1 - done : done);
    return CalculateItemPos(collapsingItemIndex_ + 1);
  }
  EndAnimation();
  // Taken out before it runs, so that it can start another animation with a callback of its own.
  std::exchange(callBack_, {})();
  AfterAnimation();
}

// The screen decides the breadth, and texts may change after the fill.
void CollapsibleList::OnLateUpdate() {
  const bool resized = std::exchange(breadth_, Breadth()) != Breadth();
  bool changed = false;
  for (int i = 0; i < usingItemCount_; ++i) {
    if (!resized && LengthsOf(*itemList[i]) == itemList[i]->lengths_) continue;
    Measure(*itemList[i]);
    changed = true;
  }
  if (changed) CalculateItemPos(0);
}

Ref<UIScrollView> CollapsibleList::Scrollview() const { return node().GetComponentInParent<UIScrollView>(); }

void CollapsibleList::ScrollIntoView(int itemIndex, float seconds) {
  const auto view = Uses(itemIndex) ? Scrollview() : nullptr;
  if (!view) return;
  const CollapsibleItem& item = *itemList[itemIndex];
  const Rect region = view->Panel().FinalClipRegion();
  const Vec2 soft = view->Panel().clipSoftness;
  const Vec3 corner = view->node().FromWorld(item.node().WorldPosition());
  // How far the item begins behind the view's near edge, counted in the list's direction; negative
  // if it begins before it.
  const float start = !horizontal_ ? region.Top() - soft.y - corner.y
                      : goes_left_ ? region.Right() - soft.x - corner.x
                                   : corner.x - region.x - soft.x;
  const float beyond =
      start + item.TitleLength() + item.RealContentLength() - LengthOf(region.Size() - soft * 2);
  // In a view of 300, an item of 100 at 250 sticks out by 50 and moves by 50. One of 400 at 50
  // sticks out by 150 but also moves by 50, which keeps its title bar in sight. One at -30 comes
  // back by 30.
  const float way = std::min(start, std::max(beyond, 0.0f));
  if (way != 0) view->MoveRelative(Along(-way), seconds);
}

Ref<UIHorizontalCollapsibleListItemCtrlBase> UIHorizontalCollapsibleListCtrl::GetExpandCtrl() const {
  for (int i = 0; i < usingItemCount(); ++i) {
    if (itemList[i]->IsExpand()) return itemList[i].As<Item>();
  }
  return nullptr;
}

int UIHorizontalCollapsibleListCtrl::ExpandIndex() const {
  const auto item = GetExpandCtrl();
  return item ? item->myIndex : -1;
}

void UIHorizontalCollapsibleListCtrl::ResetContent() {
  for (const Ref<CollapsibleItem>& item : itemList) item.As<Item>()->ResetData();
}

// Shifts the clip region into the list's own coordinates, where item positions are measured. The
// list must lie in a scroll view.
Rect UIHorizontalCollapsibleListCtrl::View() const {
  Rect region = Scrollview()->Panel().FinalClipRegion();
  region.x -= Scrollview()->node().FromWorld(node().WorldPosition()).x;
  return region;
}

void UIHorizontalCollapsibleListCtrl::SelectItem(float delta) { Scrollview()->MoveRelative({delta, 0, 0}); }

float UIHorizontalCollapsibleListCtrl::JudgeMoveSelectItem(int index) const {
  if (index < 0 || index >= std::ssize(itemList)) return 0;
  const float middle = itemList[index].As<Item>()->TitleMiddle();
  // With the right margin at 300, a title middle at 340 gives -40, and one at 200 gives 0. A list
  // that goes left mirrors this at its left margin.
  return GoesLeft() ? std::max(0.0f, LeftMargin() - middle) : std::min(0.0f, RightMargin() - middle);
}

void UIHorizontalCollapsibleListCtrl::AfterSet() {
  // Stops a Settle() still waiting from an earlier Set(), so that two fills in quick succession
  // publish one event.
  StopRoutines();
  if (Running()) StartRoutine(Settle());
}

Routine UIHorizontalCollapsibleListCtrl::Settle() {
  if (Scrollview()) Scrollview()->ResetPosition();
  co_await RealSeconds(0.4);
  DynamicDataCenter::Current().ReceiveData(EmDataType::HorizontalCollapseSetDataEvent, {1});
}

void UIHorizontalCollapsibleListCtrl::AfterAnimation() {
  DynamicDataCenter::Current().ReceiveData(EmDataType::HorizontalCollapseEvent, {collapsingItemIndex()});
}

}  // namespace game
