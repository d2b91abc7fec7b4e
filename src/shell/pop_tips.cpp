#include "shell/pop_tips.h"

#include "engine/base/log.h"

namespace game {

void UIPopTipsManager::PopText(const FlowTextData& data, bool bfly) {
  if (data.text.empty()) return;
  if (View::Exists()) {
    View::Current().Pop(data, bfly);
  } else {
    LogInfo("tip: ", data.text);
  }
}

}  // namespace game
