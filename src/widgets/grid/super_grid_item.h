#pragma once

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "widgets/grid/cell_data.h"

namespace game {

class UISuperGrid;
class UISuperGridItemCtrl;

// An item as scripts get it. Only records and values can be handed over; other kinds throw GameError.
Value ScriptItem(const CellData& item);

// What a grid knows of one of its items. It stays the same object while the list does.
struct UISuperGridItemInfo {
  CellData mDataBase;
  int mDataIndex = 0;
  bool bSelectedState = false;
  Vec3 mPosition;
};

// The argument of the script entry ILRUISuperGridItemCtrl.SetInfo.
struct ScriptItemInfo : Record {
  Args mDataBase;  // the script's class name, the cell's node and the item
  int mDataIndex = 0;
  bool bSelectedState = false;
};

// Who is notified of what is done to a cell. Methods found by their names may leave out the cell.
struct CellHandlers {
  Ref<Node> handleObject;
  std::string clickFunctionName;
  std::string pressFunctionName;  // called on press and on release
  std::string longPressFunctionName;
  Callback<UISuperGridItemCtrl&> onClickAction;

  // A click or each press, not both.
  void SetCallback(Ref<Node> handle, std::string_view fun, bool isClickFun);
  void SetLongPressCallback(Ref<Node> handle, std::string_view fun);
};

// Base of every cell of a grid. Cells are few and show one item after the other:
//
//   void UIMailItem::SetInfo() {
//     const auto mail = Data<MailInfo>();
//     title->SetText(mail->title);
//     SetSelectedState(info->bSelectedState);
//   }
class UISuperGridItemCtrl : public Component, public PointerTarget {
 public:
  UISuperGridItemCtrl();
  ~UISuperGridItemCtrl() override;

  // Shows the item that `info` now holds. Cells of a grid with sizes of their own set them here. The base
  // hands the item to the scripts if the cell lies under a UIPropertyData.
  virtual void SetInfo();
  virtual void SetSelectedState(bool /*selected*/) {}

  // The item, as Shared<T> if it is a record and as Ptr<const T> otherwise.
  template <class T>
  auto Data() const {
    return info->mDataBase.As<T>();
  }
  // For a cell that stands alone, such as the player's own row below a ranking.
  void Show(CellData data);

  Ptr<UISuperGridItemInfo> info;
  Ref<UISuperGrid> rootGrid;
  int nDataIndex = 0;
  float cellWidth = 0;
  float cellHeight = 0;

  void SetCallback(Ref<Node> handle, std::string_view fun, bool isClickFun = true) {
    handlers.SetCallback(handle, fun, isClickFun);
  }
  void SetLongPressCallback(Ref<Node> handle, std::string_view fun) {
    handlers.SetLongPressCallback(handle, fun);
  }
  void SetCallbackAction(Callback<UISuperGridItemCtrl&> onClickAction) {
    handlers.onClickAction = std::move(onClickAction);
  }
  CellHandlers handlers;

  void OnClick() override;
  void OnPress(bool pressed) override;
  void OnLongPress() override;

 private:
  void Tell(std::string function);

  std::unique_ptr<UISuperGridItemInfo> own_info_;
};

}  // namespace game
