#pragma once

#include <deque>
#include <limits>
#include <vector>

#include "engine/ui/widget.h"
#include "widgets/grid/grid_lines.h"
#include "widgets/grid/grid_window.h"
#include "widgets/grid/super_grid_item.h"

namespace game {

class SpareRoom;

// The cells of a list: measures them by their sample and the room around them, and puts each in the place of
// its item. All items have a place, but only those in sight need cells.
class CellGrid : public Component {
 public:
  Field<bool> isHorizontally{"isHorizontally", false};  // scrolls sideways: its lines are columns
  Field<int> maxPerLine{"maxPerLine", 1};
  Field<float> cellWidth{"cellWidth", 0};  // from cell to cell; 0: as large as the sample
  Field<float> cellHeight{"cellHeight", 0};
  Field<float> lineGap{"lineGap", 0};  // each line begins this much further along than the one before
  Field<bool> reSizeBoxCliderByCell{"reSizeBoxCliderByCell", true};
  Field<bool> useGridCollider{"useGridCollider", false};  // fingers scroll it between the cells, too
  // With this, a line has as many cells as fit across that widget at the sample's size, and they stretch to
  // fill it. A sample without that length has a line to itself. Cells of `varyH` follow their UIBox.
  Field<UIWidget> fitTo{"fitTo"};
  Field<float> gap{"gap", 0};        // between such cells
  Field<float> widest{"widest", 0};  // such cells of a row that is all in sight share its width, up to this

  int itemInfoCount() const { return static_cast<int>(itemInfoList_.size()); }
  std::deque<UISuperGridItemInfo>& itemInfoList() { return itemInfoList_; }
  template <class T>
  auto GetBaseData(int dataIndex) {
    return HasItem(dataIndex) ? itemInfoList_[dataIndex].mDataBase.As<T>() : decltype(CellData().As<T>())();
  }
  // Shown once the item is given to a cell again.
  void SetBaseData(int dataIndex, CellData data) {
    if (HasItem(dataIndex)) itemInfoList_[dataIndex].mDataBase = std::move(data);
  }

  // The cells that there are now, in the order of their items.
  const std::vector<Ref<UISuperGridItemCtrl>>& itemObjList() const { return itemObjList_; }
  Ref<UISuperGridItemCtrl> GetItemObjectByDataIndex(int index) const;
  // Called with each item that just came to a cell at the end to which the list scrolls: time to ask for
  // more.
  Callback<int> onShowItem;

  // What a tap on a cell, or each press and release, or a long press does. Holds for later cells, too.
  void SetCallBackFunction(Ref<Node> handle, std::string_view fun, bool isClickFun = true);
  void SetItemCallbackAction(Callback<UISuperGridItemCtrl&> onItemClick);

  void OnWake() override;

 protected:
  // Along the list.
  virtual float ViewLength() const { return std::numeric_limits<float>::infinity(); }
  float Length() const { return content_ ? lines_.Along(content_->Size()) : 0; }
  const GridLines& Lines() const { return lines_; }
  GridWindow Window() const { return {lines_.items, lines_.perLine, lines_.Along(lines_.pitch), room_.view}; }
  bool Varies() const { return varies_; }
  Vec2 Corner() const { return corner_; }  // the upper one where the list begins
  bool HasItem(int dataIndex) const { return dataIndex >= 0 && dataIndex < itemInfoCount(); }

  // What a new list takes, in this order. `varies` is for cells of different sizes: then each item has a
  // cell, and not only those in sight.
  void SetItemCount(size_t count);            // their data follows
  void MakeCells(Node& sample, bool varies);  // as many as are needed
  void Bind(int first);                       // gives them the items from that one on
  void Arrange();                             // puts all in their places
  // Gives the next items to cells that are no longer in sight.
  void ShowFrom(int first);
  int First() const { return first_; }  // item with a cell
  // Whether the room is another one than the cells were measured for.
  bool HasOtherRoom() const { return !(RoomNow() == room_); }
  void PutAway(bool destroy);

 private:
  struct Room {
    float view = 0;
    float breadth = 0;
    float spare = 0;  // below the list
    bool from_right = false;
    bool operator==(const Room&) const = default;
  };

  bool BeginsAtRight() const;
  SpareRoom* Spare() const;
  Room RoomNow() const;
  void Measure(const Node& sample);
  void ShareHeight();
  void CreateItem(Node& sample);
  void ShareHandlers();
  void SetData(size_t objIndex);
  void Fit(UISuperGridItemCtrl& cell);
  void Place(UISuperGridItemCtrl& cell);
  void FitContent(Vec2 size);

  std::deque<UISuperGridItemInfo> itemInfoList_;
  std::vector<Ref<UISuperGridItemCtrl>> itemObjList_;
  CellHandlers handlers_;
  GridLines lines_;
  Room room_;  // that the cells were measured for
  Vec2 corner_;
  Ref<UIWidget> content_;  // as large as the whole list
  int first_ = 0;
  bool varies_ = false;
};

}  // namespace game
