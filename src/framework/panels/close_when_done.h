#pragma once

#include "framework/panels/panel.h"
#include "net/request_sink.h"

namespace game {

// Closes the panel once its request is done: CG_Install_Flag(soul, place, true, CloseWhenDone(*this)).
// `first` hears of any outcome, also when the panel has gone.
inline RequestEnded CloseWhenDone(UIPanelCtrlBase& panel, RequestEnded first = {}) {
  return [first = std::move(first), opening = Ref<Object>(&panel.Scope()), &panel](const RequestEnd& end) {
    first(end);
    if (opening && end == RequestEnd::Done) panel.ClosePanel();
  };
}

}  // namespace game
