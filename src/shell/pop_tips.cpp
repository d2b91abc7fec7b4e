/*
 * Hands a short message that has text to the view's port, whose own Pop() only logs it.
 */
#include "shell/pop_tips.h"

#include "engine/base/log.h"

namespace game {

void UIPopTipsManager::PopText(const FlowTextData& data, bool bfly) {
  if (!data.text.empty()) View::Get().Pop(data, bfly);
}

void UIPopTipsManager::View::Pop(const FlowTextData& data, bool) { LogInfo("tip: ", data.text); }

}  // namespace game
