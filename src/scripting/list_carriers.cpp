/*
 * Connects scripts with the collapsible, dynamic, rolling, looping, circular and picker lists. A
 * script fills a list through the bound classes further down, and items of the carrier classes
 * pass their calls on to the script object bound to them. For the collapsible, dynamic and rolling
 * lists the script gives a count and one value for the whole list, of which an item picks its part
 * by index; the other lists take the items themselves, and a cell gets its own entry.
 */
#include "scripting/binding.h"
#include "scripting/carrier.h"
#include "widgets/lists/circle_scroll_loop.h"
#include "widgets/lists/collapsible_list.h"
#include "widgets/lists/dynamic_list.h"
#include "widgets/lists/rolling_list.h"
#include "widgets/lists/scroll_loop.h"
#include "widgets/lists/scroll_picker.h"

// The lists that are no grids, and their items.
namespace game::scripting {
namespace {

// An item that gets its index and the data of the whole list.
template <class Base>
class IndexedItem : public Base, public Carrier {
 public:
  void SetData(int index, const CellData& data) override {
    // Forward gives no result when the script lacks the method, and the native behaviour then
    // steps in. A script method that exists replaces it completely, so it has to do all that the
    // base would have done.
    if (!Forward("SetData", {index, ScriptItem(data)})) Base::SetData(index, data);
  }
};

class ScriptCollapsibleItem : public IndexedItem<UICollapsibleListItemCtrlBase> {
 public:
  // Has no native fallback, unlike the two clicks below: without a script method nothing happens.
  void UpdateItem() override { Forward("UpdateItem"); }
  void OnTitleBarClicked() override {
    if (!Forward("OnTitleBarClicked")) UICollapsibleListItemCtrlBase::OnTitleBarClicked();
  }
  void OnClick() override {
    if (!Forward("OnClick")) UICollapsibleListItemCtrlBase::OnClick();
  }
};

class ScriptLoopItem : public UIScrollLoopItemCtrlBase, public Carrier {
 public:
  // The item gets its own data without an index, and learns of its selection separately through
  // SetSelectState.
  void SetDataInfo(const CellData& data) override { Forward("SetDataInfo", {ScriptItem(data)}); }
  void SetSelectState(bool isCenter) override { Forward("SetSelectState", {isCenter}); }
};

class ScriptCircleItem : public UICircleScrollLoopItemBase, public Carrier {
 public:
  void SetInfo(const UICircleGridItemInfo& item) override {
    // The data comes first and the index second, the reverse of SetData in IndexedItem.
    Forward("SetInfo", {ScriptItem(item.mDataBase), item.mDataIndex});
  }
  void SetSelectedState(bool selected) override { Forward("SetSelectedState", {selected}); }
};

class ScriptPickerItem : public UIScrollPickerItemCtrlBase, public Carrier {
 public:
  void SetInfo(const UIScrollPickerItemInfo& item) override {
    Forward("SetInfo", {ScriptItem(item.mDataBase), item.mIndex});
  }
};

const ComponentClass<ScriptCollapsibleItem> kScriptCollapsibleClass;
// Instances of a template have no simple class name of their own, so this one and the next are
// given one.
const ComponentClass<IndexedItem<UIDynamicListItemCtrlBase>> kScriptDynamicClass("ScriptDynamicItem");
const ComponentClass<IndexedItem<UICirculationRollingListItemBase>> kScriptRollingClass("ScriptRollingItem");
const ComponentClass<ScriptLoopItem> kScriptLoopClass;
const ComponentClass<ScriptCircleItem> kScriptCircleClass;
const ComponentClass<ScriptPickerItem> kScriptPickerClass;

// These lists make a node for each item, which the scripts' memory limit does not see.
int ItemCount(int count) {
  // 0 and 10,000 pass, -1 and 10,001 throw. The check runs while the arguments of the list's own
  // call are made, so a refused count leaves the list as it was.
  if (count < 0 || count > 10'000) throw GameError(Join("a list cannot have ", count, " items"));
  return count;
}

const BoundClass kBoundCollapsibleItem(
    IsA<CollapsibleItem>,
    {{"ClickTitleBar", [](CollapsibleItem& item) { item.ClickTitleBar(); }},
     {"HideClick", [](CollapsibleItem& item, Callback<> ended) { item.HideClick(ended); }}},
    {{"myIndex", [](CollapsibleItem& item) { return item.myIndex; }},
     {"isCollapsed", [](CollapsibleItem& item) { return item.isCollapsed; }},
     {"listCtrl", [](CollapsibleItem& item) { return item.listCtrl; }}});

const BoundClass kBoundCollapsibleList(
    IsA<CollapsibleList>,
    {{"Set",
      [](CollapsibleList& list, int count, Value data, Value open, bool needHidePreItem) {
        // Nil for open becomes kCollapseAll, and anything else must convert to an int; that is why
        // the parameter is a Value and not an int.
        const int collapse = open.IsNone() ? CollapsibleList::kCollapseAll : FromScript<int>::Get(open);
        list.Set(ItemCount(count), CellData(data), collapse, needHidePreItem);
      }},
     {"Collapsible", [](CollapsibleList& list, int index, bool collapse,
                        Callback<> ended) { list.Collapsible(index, collapse, ended); }},
     {"ScrollIntoView", [](CollapsibleList& list, int index) { list.ScrollIntoView(index); }}},
    {}, {{"onItemClick", [](CollapsibleList& list, Callback<CollapsibleItem&> click) {
            // Scripts write this as a plain assignment to the member; it arrives here through
            // SetMember, which asks the setters first.
            list.onItemClick = click;
          }}});

const BoundClass kBoundDynamicList(IsA<UIDynamicListCtrl>,
                                   {{"SetList", [](UIDynamicListCtrl& list, int count, Value data) {
                                       // The count is separate because the data can be any value,
                                       // even a script object, whose length cannot be told from
                                       // here.
                                       list.SetList(ItemCount(count), CellData(data));
                                     }}});

const BoundClass kBoundRollingList(IsA<UICirculationRollingList>,
                                   {{"SetList",
                                     [](UICirculationRollingList& list, int count, Value data) {
                                       list.SetList(ItemCount(count), CellData(data));
                                     }},
                                    {"Stop", [](UICirculationRollingList& list) { list.Stop(); }}});

const BoundClass kBoundLoop(IsA<UIScrollLoopCtrl>,
                            {{"Set", [](UIScrollLoopCtrl& loop, Args items, Ref<Node> cell,
                                        int centre) { loop.Set(items, cell, centre); }}},
                            {{"curCenterItem", [](UIScrollLoopCtrl& loop) { return loop.curCenterItem(); }}});

const BoundClass kBoundCircle(IsA<UICircleScrollLoopCtrl>,
                              {{"SetInfoList", [](UICircleScrollLoopCtrl& circle, Args items,
                                                  Ref<Node> cell) { circle.SetInfoList(items, cell); }},
                               {"GetItem", [](UICircleScrollLoopCtrl& circle, int slot) {
                                  return circle.GetItem(slot);
                                }}});

const BoundClass kBoundPicker(
    IsA<UIScrollPickerCtrl>,
    {{"Set",
      [](UIScrollPickerCtrl& picker, Args items, Ref<Node> cell, int selected,
         UIScrollPickerCtrl::OnScrollPickerSelectChanged changed) {
        picker.Set(items, cell, selected, changed);
      }},
     {"Select", [](UIScrollPickerCtrl& picker, int index, bool moveTo) { picker.Select(index, moveTo); }}},
    {{"curSelectIndex", [](UIScrollPickerCtrl& picker) { return picker.curSelectIndex(); }}});

}  // namespace
}  // namespace game::scripting
