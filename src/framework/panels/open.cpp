/*
 * Does the untyped part of opening a panel, behind the templates of the header: the gate is asked
 * first, and a closed function means that no manager is called. It also reads numbers out of
 * loosely typed values.
 */
#include "framework/panels/open.h"

#include "engine/base/wrong_value.h"
#include "engine/text.h"
#include "framework/panels/function_gate.h"
#include "framework/panels/panel_of.h"
#include "framework/ui_context.h"
#include "shell/row_id.h"
#include "shell/script_entries.h"

namespace game {

void detail::Open(std::string_view panel, std::initializer_list<Value> values) {
  if (CheckPanelFunction(panel)) ManagerOf(panel).OpenPanel(panel, values);
}

void detail::CheckArguments(const Args& args, size_t needed) {
  if (args.size() < needed) throw WrongValue(Join(needed, " values needed, ", args.size(), " given"));
}

// The value's own type decides how it is read. Text such as "42" gives 42; text that is no number
// falls through to the last line.
int64_t detail::NumberIn(const Value& value) {
  if (value.Is<bool>()) return value.As<bool>();
  if (value.Is<EnumValue>()) return value.As<EnumValue>().number;
  if (value.Is<Shared<RowArgument>>()) return RowIdIn(value);
  if (value.Is<std::string>()) {
    if (const auto number = ParseNumber<int64_t>(value.As<std::string>())) return *number;
  }
  return value.Is<int32_t>() ? value.As<int32_t>() : value.As<int64_t>();
}

UIPanelManager& ManagerOf(std::string_view panel) {
  return panel.starts_with("Global/") ? UIPanelManagerGlobal::Instance() : UIPanelManagerLocal::Instance();
}

}  // namespace game
