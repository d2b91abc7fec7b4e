#pragma once

#include <vector>

#include "engine/scene/node.h"
#include "engine/ui/widget.h"
#include "widgets/grid/cell_data.h"

// Lists whose items fold out below, or beside, their title bars. The pieces are `CollapsibleList` with a
// `CollapsibleItem` as its sample, and `SideCollapsibleList` with a `SideCollapsibleItem`:
//
//   listCtrl->Set(std::ssize(notices), CellData(notices), 0);  // the first one is open
//   void NoticeItem::SetData(int index, const CellData& userData) { ... }
namespace game {

class CollapsibleList;
class UIScrollView;

// An item: its title bar, and the content that a tap on it folds out or in.
class CollapsibleItem : public Component {
 public:
  Field<Node> titleBar{"titleBar"};
  Field<Node> content{"content"};
  Field<float> titleContentGap{"titleContentGap", 0};
  Field<Node> foldMark{"foldMark"};  // optional; turns half round while the item opens
  Field<Node> handleObject{"handleObject"};
  Field<std::string> clickFunctionName{"clickFunctionName"};

  virtual void SetData(int /*itemIndex*/, const CellData& /*userData*/) {}
  virtual void OnTitleBarClicked();
  virtual void OnClick();  // sends the item to the handler
  void SetCallback(const Ref<Node>& handle, std::string_view functionName);

  // Both take over from an animation that is running.
  void ClickTitleBar();
  void HideClick(Callback<> endFunc = {});
  bool IsExpand() const { return !isCollapsed; }

  Ref<CollapsibleList> listCtrl;
  int myIndex = 0;
  bool isCollapsed = false;  // or becoming so

 protected:
  // Along the list, as the layout or SetData() gives them. 0: as long as the part's widget.
  virtual Vec2 GivenLengths() const = 0;
  float TitleLength() const { return lengths_.x; }
  float ContentLength() const { return lengths_.y; }
  float ShownContentLength() const { return unfolded_ * lengths_.y; }
  float RealContentLength() const { return ShownContentLength() + (isCollapsed ? 0.0f : titleContentGap); }

 private:
  friend class CollapsibleList;

  Vec2 lengths_;  // of title bar and content
  float unfolded_ = 1;
};

// The first item stands on the list's node. A widget beside the list is kept as long as all items, and
// they as broad as it, so that it can lie in a `Scroll`.
class CollapsibleList : public Component {
 public:
  static constexpr int kCollapseAll = -1, kKeepStates = -2;

  Field<float> itemGap{"itemGap", 0};
  Field<float> collapsingTime{"collapsingTime", 0.2f};
  Field<CollapsibleItem> listItemPrefab{"listItemPrefab"};  // null: the first item below the node
  Field<std::vector<Ref<CollapsibleItem>>> itemList{"itemList"};
  Field<Node> shownIfEmpty{"shownIfEmpty"};

  // `collapseArg` is the one item to open, a constant above, or anything else to open all. With
  // `needHidePreItem` a title's tap only reaches the handler. Without `isSetParam` no items are made.
  void Set(int itemCount, CellData userData, int collapseArg = kCollapseAll, bool needHidePreItem = false,
           bool isSetParam = true);
  void Collapsible(int itemIndex, bool isCollapse, Callback<> endFunc = {});
  void CalculateItemPos(int startIndex, int count = -1);
  void SetCallBackFunction(const Ref<Node>& handle, std::string_view functionName);
  Callback<CollapsibleItem&> onItemClick;  // runs after the method that an item calls by name

  int usingItemCount() const { return usingItemCount_; }
  bool isCollapsing() const { return IsAnimating() && collapsing_; }
  bool isExpanding() const { return IsAnimating() && !collapsing_; }
  bool IsAnimating() const { return collapsingItemIndex_ >= 0; }
  bool needHidePreItem() const { return needHidePreItem_; }
  const CellData& userData() const { return userData_; }
  Ref<UIScrollView> Scrollview() const;
  // The way from the beginning of the list to what lies so far on.
  Vec3 Along(float length) const;
  // Scrolls until as much of the item as fits is in sight, its title bar first.
  void ScrollIntoView(int itemIndex, float seconds = 0.15f);

  void OnUpdate() override;
  void OnLateUpdate() override;

 protected:
  explicit CollapsibleList(bool horizontal) : horizontal_(horizontal) {}
  virtual void AfterSet() {}
  virtual void AfterAnimation() {}
  int collapsingItemIndex() const { return collapsingItemIndex_; }
  bool GoesLeft() const { return goes_left_; }

 private:
  bool Uses(int index) const { return index >= 0 && index < usingItemCount_; }
  float LengthOf(Vec2 size) const { return horizontal_ ? size.x : size.y; }
  void MakeItems(int count);
  float Breadth() const;
  void Stretch(const Ref<Node>& part) const;
  Vec2 LengthsOf(const CollapsibleItem& item) const;
  void Measure(CollapsibleItem& item);
  void Unfold(CollapsibleItem& item, float share);
  void EndAnimation();

  const bool horizontal_;
  bool goes_left_ = false;  // from the first item on, as the view around it begins at the right
  CellData userData_;
  Callback<> callBack_;
  int usingItemCount_ = 0;
  int collapsingItemIndex_ = -1;
  float collapsingTimer_ = 0;
  float breadth_ = 0;  // that the items were measured at
  bool collapsing_ = false;
  bool needHidePreItem_ = false;
};

// The upright form: contents fold out below their title bars.
class UICollapsibleListItemCtrlBase : public CollapsibleItem {
 public:
  Field<float> titleBarHeight{"titleBarHeight", 0};
  Field<float> contentHeight{"contentHeight", 0};

  virtual void UpdateItem() {}
  float curContentHeight() const { return ShownContentLength(); }
  float itemHeight() const { return TitleLength() + ContentLength(); }

  void OnStart() override;
  void OnTitleBarClicked() override;

 protected:
  Vec2 GivenLengths() const override { return {titleBarHeight, contentHeight}; }
};

class UICollapsibleListCtrl : public CollapsibleList {
 public:
  UICollapsibleListCtrl() : CollapsibleList(false) {}
};

// The flat form: contents fold out beside their title bars. The layout leads a title bar's tap to
// OnTitleBarClicked.
class UIHorizontalCollapsibleListItemCtrlBase : public CollapsibleItem {
 public:
  Field<float> titleBarWidth{"titleBarWidth", 0};
  Field<float> contentWidth{"contentWidth", 0};

  virtual void ResetData() {}
  float curContentWidth() const { return ShownContentLength(); }
  float ItemWidth() const { return TitleLength() + ContentLength(); }
  float TitleMiddle() const { return node().Position().x + listCtrl->Along(TitleLength() / 2).x; }

 protected:
  Vec2 GivenLengths() const override { return {titleBarWidth, contentWidth}; }
};

// Publishes HorizontalCollapseSetDataEvent once it has come to rest after Set(), and HorizontalCollapseEvent
// after each animation.
class UIHorizontalCollapsibleListCtrl : public CollapsibleList {
 public:
  using Item = UIHorizontalCollapsibleListItemCtrlBase;
  UIHorizontalCollapsibleListCtrl() : CollapsibleList(true) {}

  bool IsExpand() const { return ExpandIndex() >= 0; }
  int ExpandIndex() const;
  Ref<Item> GetExpandCtrl() const;
  void ResetContent();
  // Of the view, measured like the items' positions.
  float LeftMargin() const { return View().x; }
  float RightMargin() const { return View().Right(); }
  void SelectItem(float delta);                // scrolls by so much
  float JudgeMoveSelectItem(int index) const;  // the `delta` that brings a title bar in from beyond the view

 protected:
  void AfterSet() override;
  void AfterAnimation() override;

 private:
  Rect View() const;
  Routine Settle();
};

}  // namespace game
