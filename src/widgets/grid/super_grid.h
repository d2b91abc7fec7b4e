#pragma once

#include <deque>
#include <optional>
#include <span>
#include <vector>

#include "engine/ui/scroll_view.h"
#include "widgets/grid/grid_window.h"
#include "widgets/grid/super_grid_item.h"

namespace game {

// What a grid makes its cells from: a cell of the layout, or a node that carries one.
struct CellTemplate {
  template <class T>
  CellTemplate(const Ref<T>& cell) {
    if constexpr (std::is_same_v<T, Node>) {
      node = cell;
    } else if (cell) {
      node = &cell->node();
    }
  }
  Ref<Node> node;
};

struct GridUpdate {
  bool varyH = false;      // each cell sets its own size in SetInfo(); then every item has a cell
  bool bResetPos = false;  // back to the beginning
};

struct GridSelection {
  bool bcenter = false;    // scrolls the item close to the beginning of the view, else only into sight
  bool reposition = true;  // scrolls at all
  bool beSelect = true;    // off: takes the mark from it
  float inTime = 0;        // seconds
};

// A list of any length inside a scroll view. It has cells only for what is in sight and gives them the next
// items while the list scrolls:
//
//   Field<UISuperGrid> grid{"grid"};
//   Field<UIMailItem> mailItem{"mailItem"};  // the sample of a cell
//   ...
//   grid->SetInfoList(mails, mailItem);
//   grid->SetItemCallbackAction({this, &MailPanel::OnMailClick});
class UISuperGrid : public Component {
 public:
  Field<bool> isHorizontally{"isHorizontally", false};  // scrolls sideways: its lines are columns
  Field<int> maxPerLine{"maxPerLine", 1};
  Field<float> cellWidth{"cellWidth", 0};  // from cell to cell; 0: as large as the sample
  Field<float> cellHeight{"cellHeight", 0};
  Field<float> lineGap{"lineGap", 0};      // each line begins this much further along than the one before
  Field<float> headWidth{"headWidth", 0};  // kept free behind an item that is scrolled into sight
  Field<float> headHeight{"headHeight", 0};
  Field<float> contentOffsetWidth{"contentOffsetWidth", 0};  // cells move on this much later
  Field<float> contentOffsetHeight{"contentOffsetHeight", 0};
  Field<bool> reSizeBoxCliderByCell{"reSizeBoxCliderByCell", true};
  Field<bool> useGridCollider{"useGridCollider", false};  // fingers scroll it between the cells, too
  // With this, a line has as many cells as fit across that widget at the sample's size, and they stretch to
  // fill it. A sample without that length has a line to itself. Cells of `varyH` follow their UIBox.
  Field<UIWidget> fitTo{"fitTo"};
  Field<float> gap{"gap", 0};                // between such cells
  Field<Node> shownIfEmpty{"shownIfEmpty"};  // once it was given a list without items
  Field<Node> shownIfMore{"shownIfMore"};    // while lines follow below those in sight

  // Cells appear one after the other.
  Field<bool> isPlayTimelineEffect{"isPlayTimelineEffect", false};
  Field<float> delayTime{"delayTime", 0};
  Field<float> delayPlayTime{"delayPlayTime", 0};
  Field<bool> isReposition{"isReposition", true};  // then the list begins at its beginning

  // Cells grow towards the middle, where one of them comes to rest after each drag.
  Field<bool> IsScaleEffect{"IsScaleEffect", false};
  Field<float> disIntensity{"disIntensity", 0};  // how far around it; 0: none grows
  Field<float> scaleIntensity{"scaleIntensity", 0};
  Field<float> springbackTime{"springbackTime", 0.1f};  // seconds

  // Gives the grid its items: shared records, rows of tables or plain values. All marks of selection go.
  template <class T>
  void SetInfoList(const std::vector<T>& infoList, const CellTemplate& cell, GridUpdate how = {}) {
    how.bResetPos |= BeginList(typeid(T), infoList.size());
    for (size_t i = 0; i < infoList.size(); ++i) {
      itemInfoList_[i].mDataBase = CellData(static_cast<T>(infoList[i]));
    }
    ShowList(*cell.node, how);
  }
  // A whole table.
  template <class Row>
  void SetInfoList(std::span<const Row> rows, const CellTemplate& cell, GridUpdate how = {}) {
    std::vector<Ptr<const Row>> list;
    for (const Row& row : rows) list.emplace_back(&row);
    SetInfoList(list, cell, how);
  }
  // Null is an empty list.
  template <class T>
  void SetInfoList(const Shared<List<T>>& infoList, const CellTemplate& cell, GridUpdate how = {}) {
    SetInfoList<T>(infoList ? *infoList : std::vector<T>(), cell, how);
  }
  int itemInfoCount() const { return window_.items; }
  std::deque<UISuperGridItemInfo>& itemInfoList() { return itemInfoList_; }
  template <class T>
  auto GetBaseData(int dataIndex) {
    return HasRecord(dataIndex) ? itemInfoList_[dataIndex].mDataBase.As<T>() : decltype(CellData().As<T>())();
  }
  // Shown once the item is given to a cell again.
  void SetBaseData(int dataIndex, CellData data) {
    if (HasRecord(dataIndex)) itemInfoList_[dataIndex].mDataBase = std::move(data);
  }

  // The cells that there are now, in the order of their items.
  const std::vector<Ref<UISuperGridItemCtrl>>& itemObjList() const { return itemObjList_; }
  Ref<UISuperGridItemCtrl> GetItemObjectByDataIndex(int index) const;
  // Destroys or hides the cells until there is a new list.
  void ClearObjList(bool isDestroy = true);

  // What a tap on a cell, or each press and release, or a long press does. Holds for later cells, too.
  void SetCallBackFunction(Ref<Node> handle, std::string_view fun, bool isClickFun = true);
  void SetItemCallbackAction(Callback<UISuperGridItemCtrl&> onItemClick);
  // Called with each item that just came to a cell at the end to which the list scrolls: time to ask for
  // more.
  Callback<int> onShowItem;

  int selectedIndex() const { return selectedIndex_; }
  void SelectItem(int dataIndex, GridSelection how = {});
  void NotifySelect(int dataIndex);  // without scrolling
  void ClearSelectState();           // only the looks

  // Lays everything out anew, such as after a change of a cell's size.
  void Reposition(bool resetPos);
  void ResetPosition();
  void SetItemX(int dataIndex, float offsetX);
  float GetCurrentOffset() const;
  Ref<UIScrollView> scrollview() const;

  // Reports now and after each move which items of a single line lie beyond a point of the scene, as seen
  // from its origin. They are counted from 1.
  using MoveingCallbackType = Callback<const std::vector<int>&>;
  void SetMoveingCallback(MoveingCallbackType callback, Vec3 standardPos);
  void ClearMoveingCallback() { movingCallback_ = {}; }

  // With `IsScaleEffect`, an item comes to rest at a point of the view after each drag: the nearest one.
  virtual int SpringbackItemIndex();  // -1 without cells
  virtual void SpringbackItem(int index, bool effectOn);

  // Begin and end to listen for the end of a drag.
  virtual void SetEventScrollview();
  virtual void ClearEventScrollview();

  void OnWake() override;
  void OnEnable() override;
  void OnLateUpdate() override;
  void OnDisable() override;

 protected:
  virtual Vec3 RestPoint() const;  // in the world
  virtual Signal<>& DragEnd(UIScrollView& view) const { return view.onDragFinished; }
  // Where an item of a single line lies while there is a callback for moves; otherwise the scene's origin.
  Vec3 MarkerPosition(int index) const;
  void MoveBy(Vec3 world_way, float time);  // in the direction in which the list scrolls

 private:
  bool BeginList(const std::type_info& type, size_t count);  // true if it holds something else than before
  void ShowList(Node& sample, GridUpdate how);
  bool HasRecord(int dataIndex) const {
    return dataIndex >= 0 && static_cast<size_t>(dataIndex) < itemInfoList_.size();
  }
  bool HasItem(int dataIndex) const;  // logs if not
  void Measure(const Node& sample);
  void FitLine(Vec2 sample);
  void FitCell(UISuperGridItemCtrl& cell);
  float Breadth() const;
  float ViewLength() const;
  float WayTo(float offset) const;         // as far as the list reaches
  void MoveOn(float way, float time = 0);  // towards the end of the list
  void SetItemCount(Node& sample, size_t count);
  void CreateItem(Node& sample);
  void ShareHandlers();
  void SetData(size_t objIndex);
  void Place(UISuperGridItemCtrl& cell);
  void ShowFrom(int first);
  void ScrollTo(int dataIndex, const GridSelection& how);
  void FitContent(Vec2 size);
  const UIPanel* Clip() const;

  void Moving(Vec3 way);
  std::vector<int> FiltrateItems() const;
  void DragFinish();
  void ScaleItems();
  bool HasEntrance() const;
  void SetItemState(bool isActive);
  void StartEntrance();
  Routine PlayItemEffect();

  GridWindow window_;
  std::deque<UISuperGridItemInfo> itemInfoList_;
  std::vector<Ref<UISuperGridItemCtrl>> itemObjList_;
  CellHandlers handlers_;
  Ref<UIScrollView> heard_;  // the view whose moves the grid follows
  Ref<UIWidget> content_;    // as large as the whole list
  Ref<Node> sample_;
  const std::type_info* infoType_ = nullptr;
  float breadth_ = 0;  // that the lines were fitted to
  Vec2 size_;          // of a cell
  Vec2 corner_;        // upper left one of the list
  int firstItemInfoIndex_ = 0;
  int selectedIndex_ = -1;
  bool varyHeight_ = false;
  bool cleared_ = false;  // until there is a new list
  bool cells_away_ = false;
  float offset_ = 0;             // after the last move or filling
  bool restrict_later_ = false;  // once the view stands still
  // Once the view is there to be seen.
  bool reset_later_ = false;
  std::optional<std::pair<int, GridSelection>> scroll_later_;

  MoveingCallbackType movingCallback_;
  Vec3 standardPos_;
  Shared<RoutineRun> cor_;
};

}  // namespace game
