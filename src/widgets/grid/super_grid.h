#pragma once

#include <optional>
#include <span>

#include "engine/ui/scroll_view.h"
#include "widgets/grid/cell_grid.h"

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
class UISuperGrid : public CellGrid {
 public:
  Field<float> headWidth{"headWidth", 0};  // kept free behind an item that is scrolled into sight
  Field<float> headHeight{"headHeight", 0};
  Field<float> contentOffsetWidth{"contentOffsetWidth", 0};  // cells move on this much later
  Field<float> contentOffsetHeight{"contentOffsetHeight", 0};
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
      itemInfoList()[i].mDataBase = CellData(static_cast<T>(infoList[i]));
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
  // Destroys or hides the cells until there is a new list.
  void ClearObjList(bool isDestroy = true);

  int selectedIndex() const { return selectedIndex_; }
  void SelectItem(int dataIndex, GridSelection how = {});
  void NotifySelect(int dataIndex);  // without scrolling
  void ClearSelectState();           // only the looks

  // Lays everything out anew, such as after a change of a cell's size.
  void Reposition(bool resetPos);
  void ResetPosition();
  void SetItemX(int dataIndex, float offsetX);
  float GetCurrentOffset() const;
  int FirstBeyond() const;  // the item after those in sight, which may have a cell already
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

  void OnEnable() override;
  void OnLateUpdate() override;
  void OnDisable() override;

 protected:
  float ViewLength() const override;
  virtual Vec3 RestPoint() const;  // in the world
  virtual Signal<>& DragEnd(UIScrollView& view) const { return view.onDragFinished; }
  // Where an item of a single line lies while there is a callback for moves; otherwise the scene's origin.
  Vec3 MarkerPosition(int index) const;
  void MoveBy(Vec3 world_way, float time);  // in the direction in which the list scrolls

 private:
  bool BeginList(const std::type_info& type, size_t count);  // true if it holds something else than before
  void ShowList(Node& sample, GridUpdate how);
  bool CheckItem(int dataIndex) const;     // logs if there is none
  float WayTo(float offset) const;         // as far as the list reaches
  void MoveOn(float way, float time = 0);  // towards the end of the list
  void Stand();
  void ScrollTo(int dataIndex, const GridSelection& how);
  const UIPanel* Clip() const;

  void Moving(Vec3 way);
  std::vector<int> FiltrateItems() const;
  void DragFinish();
  void ScaleItems();
  bool HasEntrance() const;
  void SetItemState(bool isActive);
  void StartEntrance();
  Routine PlayItemEffect();

  static constexpr float kBeginning = -std::numeric_limits<float>::infinity();

  Ref<UIScrollView> heard_;  // the view whose moves the grid follows
  Ref<Node> sample_;
  const std::type_info* infoType_ = nullptr;
  int selectedIndex_ = -1;
  bool cleared_ = false;       // until there is a new list
  float offset_ = kBeginning;  // where the list stands, or is to stand once it can be seen
  std::optional<std::pair<int, GridSelection>> due_;  // an item to scroll to then

  MoveingCallbackType movingCallback_;
  Vec3 standardPos_;
  Shared<RoutineRun> cor_;
};

}  // namespace game
