/*
 * Carries an item into a cell and carries clicks and presses out to whoever listens. SetInfo()
 * reads the item through `info`, which either points into a grid's list or, after Show(), at an
 * info that the cell owns itself. Touches end in Tell(), which sends a named message to one
 * handler node, and a click also runs a callback.
 */
#include "widgets/grid/super_grid_item.h"

#include "engine/scene/node.h"
#include "engine/tapped_spot.h"
#include "engine/ui/button.h"
#include "engine/ui/play_sound.h"
#include "framework/property_data.h"
#include "shell/script_entries.h"
#include "widgets/grid/super_grid.h"

namespace game {

static const ComponentClass<UISuperGridItemCtrl, &UISuperGridItemCtrl::OnClick> kSuperGridItemClass;

Value ScriptItem(const CellData& item) {
  if (item.IsNone()) return {};
  return item.IsRecord() ? Value(item.As<Record>()) : *item.As<Value>();
}

UISuperGridItemCtrl::UISuperGridItemCtrl() = default;
UISuperGridItemCtrl::~UISuperGridItemCtrl() = default;

void UISuperGridItemCtrl::SetInfo() {
  const auto properties = node().GetComponentInParent<UIPropertyData>();
  if (!properties) return;
  const auto record = MakeShared<ScriptItemInfo>();
  record->mDataBase = {std::string(properties->className), &node(), ScriptItem(info->mDataBase)};
  record->mDataIndex = info->mDataIndex;
  record->bSelectedState = info->bSelectedState;
  ILRContext::CallStaticFunc("ILRUISuperGridItemCtrl", "SetInfo", {record});
}

void UISuperGridItemCtrl::Show(CellData data) {
  // Made once and then refilled, so `info` points at the same object after each call.
  if (!own_info_) own_info_ = std::make_unique<UISuperGridItemInfo>();
  own_info_->mDataBase = std::move(data);
  info = own_info_.get();
  SetInfo();
}

void CellHandlers::SetCallback(Ref<Node> handle, std::string_view fun, bool isClickFun) {
  // Clicks, presses and long presses share this one node, so the last setter called decides who
  // hears them all.
  handleObject = handle;
  clickFunctionName = isClickFun ? fun : "";
  pressFunctionName = isClickFun ? "" : fun;
}

void CellHandlers::SetLongPressCallback(Ref<Node> handle, std::string_view fun) {
  handleObject = handle;
  longPressFunctionName = fun;
}

// By value: a listener may fill the list anew and set its handlers again.
void UISuperGridItemCtrl::Tell(std::string function) {
  if (handlers.handleObject && !function.empty()) handlers.handleObject->Send(function, {Value(this)});
}

void UISuperGridItemCtrl::OnClick() {
  if (TappedSpot::IsTooSoon()) return;
  // Copied because the message sent by Tell() below may replace the handlers before the action is
  // called.
  const auto action = handlers.onClickAction;
  const bool acts = action || (handlers.handleObject && !handlers.clickFunctionName.empty());
  // No sound without a listener, and none from here if the node has a UIButton.
  if (acts && !node().GetComponent<UIButton>()) SoundClick(node(), kTapSound);
  Tell(handlers.clickFunctionName);
  action(*this);
}

void UISuperGridItemCtrl::OnPress(bool /*pressed*/) { Tell(handlers.pressFunctionName); }
void UISuperGridItemCtrl::OnLongPress() { Tell(handlers.longPressFunctionName); }

}  // namespace game
