/*
 * Fills a grid cell with data and passes its clicks and presses on, by method name to a node or
 * through a direct callback.
 */
#include "ui/widgets/grid/super_grid_item.h"

#include "engine/scene/node.h"
#include "ui/widgets/grid/super_grid.h"

namespace game {

static const ComponentClass<UISuperGridItemCtrl> kClass("UISuperGridItemCtrl");

void UISuperGridItemCtrl::Show(CellData data) {
  // Made at the first Show and reused after that; info points into it, so it has to live as long
  // as the cell uses info.
  if (!own_info_) own_info_ = std::make_unique<UISuperGridItemInfo>();
  own_info_->mDataBase = std::move(data);
  info = own_info_.get();
  SetInfo();
}

void UISuperGridItemCtrl::SetCallback(Ref<Node> handle, std::string_view fun, bool isClickFun) {
  // All named methods share this node: the setter called last decides it for long presses too.
  handlers_.handleObject = handle;
  // Setting one name clears the other, so a cell reports either clicks or presses by name, not
  // both.
  handlers_.clickFunctionName = isClickFun ? fun : "";
  handlers_.pressFunctionName = isClickFun ? "" : fun;
}

void UISuperGridItemCtrl::SetLongPressCallback(Ref<Node> handle, std::string_view fun) {
  handlers_.handleObject = handle;
  handlers_.longPressFunctionName = fun;
}

void UISuperGridItemCtrl::SetCallbackAction(Callback<UISuperGridItemCtrl&> onClickAction) {
  handlers_.onClickAction = std::move(onClickAction);
}

void UISuperGridItemCtrl::Tell(const std::string& function) {
  if (handlers_.handleObject && !function.empty()) handlers_.handleObject->Send(function, {Value(this)});
}

void UISuperGridItemCtrl::OnClick() {
  // The named method hears of the click before the direct callback does.
  Tell(handlers_.clickFunctionName);
  handlers_.onClickAction(*this);
}

void UISuperGridItemCtrl::OnPress(bool /*pressed*/) { Tell(handlers_.pressFunctionName); }
void UISuperGridItemCtrl::OnLongPress() { Tell(handlers_.longPressFunctionName); }

}  // namespace game
