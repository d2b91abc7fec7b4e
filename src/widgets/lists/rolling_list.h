#pragma once

#include <vector>

#include "engine/scene/node.h"
#include "widgets/grid/cell_data.h"

namespace game {

class UICirculationRollingListItemBase : public Component {
 public:
  virtual void SetData(int dataIndex, const CellData& dataList);
};

// A ticker: entries roll upwards through an area around the node, unless they all fit. The layout has one
// row more than fit.
class UICirculationRollingList : public Component {
 public:
  using Row = UICirculationRollingListItemBase;

  Field<float> rollAreaHeight{"rollAreaHeight", 0};
  Field<float> rollAreaWidth{"rollAreaWidth", 0};
  Field<float> rollSpeed{"rollSpeed", 0};  // units a second
  Field<float> rests{"rests", 0};          // seconds with whole rows in sight, before the next one comes
  Field<float> itemHeight{"itemHeight", 0};
  Field<float> itemGap{"itemGap", 0};
  Field<std::vector<Ref<Row>>> itemArray{"itemArray"};  // top to bottom; empty: all rows below the node
  Field<bool> reposition{"reposition", false};          // in the next frame

  void SetList(int dataCount, CellData dataList);
  // The same list with so many new entries before the others: it goes on where it was, if it has left its
  // beginning.
  void Renew(int dataCount, CellData dataList, int added);
  void Stop() { enableRoll_ = false; }
  void Reposition();  // the entry that is on top moves back to the start
  bool enableRoll() const { return enableRoll_; }

  void OnUpdate() override;

 private:
  float Pitch() const { return itemHeight + itemGap; }
  int EntryOf(size_t row) const { return static_cast<int>((top_entry_ + row) % dataCount_); }
  void Roll();

  std::vector<Ref<Row>> rollItemList_;  // top to bottom
  CellData dataList_;
  size_t dataCount_ = 0;
  size_t top_entry_ = 0;
  float rest_ = 0;  // what is left of it
  bool overflows_ = false;
  bool enableRoll_ = false;
};

}  // namespace game
