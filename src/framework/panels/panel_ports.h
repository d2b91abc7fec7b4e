#pragma once

#include <string>
#include <string_view>

#include "engine/base/port.h"

namespace game {

enum class EItemType : int32_t;
class UIPanelCtrlBase;

// What panels ask of parts that stand above them. Everything does nothing until the game plugs it in; tests
// plug recorders.
class PanelPorts : public Port<PanelPorts> {
 public:
  // The global money bar: above the panel, with its currencies.
  virtual void ShowMoney(UIPanelCtrlBase& /*panel*/, EItemType /*moneyType*/) {}
  virtual void HideMoney() {}
  virtual void RestoreMoneyDepth() {}

  // Takes all touches while layouts load.
  virtual void ShowForceInputPanel(bool /*show*/) {}

  // The guide hears of the first opening and the first closing of a game function.
  virtual void FunctionOpened(int /*functionID*/) {}
  virtual void FunctionClosed(int /*functionID*/) {}

  virtual bool IsFunctionOpened(int /*functionID*/) { return true; }
  virtual bool IsClubFunctionOpened(int /*clubFunctionID*/) { return true; }
  // Why a function is closed, as a notice.
  virtual void TellFunctionClosed(int /*functionID*/) {}
  virtual void TellClubFunctionClosed(int /*clubFunctionID*/) {}

  virtual bool IsInCity() { return false; }
  virtual bool HasChangeScenePanel() { return false; }  // a panel waits for the next scene
  virtual bool AreAnimationsOn() { return true; }       // the player's switch for screen animations

  // For the publisher and the operation log, which keep no account of script panels.
  virtual void PanelOpened(std::string_view /*id*/) {}
  virtual void PanelClosed(std::string_view /*id*/) {}
};

}  // namespace game
