/*
 * Builds notices, either from callbacks or from method names that are sent to a node when a button
 * is pressed.
 */
#include "shell/notices.h"

#include "engine/scene/node.h"

namespace game {
namespace {

Callback<> SendTo(const Ref<Node>& handler, std::string_view method) {
  if (!handler || method.empty()) return {};
  // The name is copied into the lambda, since the view may be gone when the button is pressed.
  return {&*handler, [handler, method = std::string(method)] { handler->Send(method); }};
}

}  // namespace

Notice NoticeFor(std::string_view info, const Ref<Node>& handler, std::string_view okMethod,
                 std::string_view cancelMethod) {
  // The cancel method's name alone decides the buttons: with a null handler and a name there are
  // still two, both with empty callbacks.
  return {std::string(info), SendTo(handler, okMethod), SendTo(handler, cancelMethod),
          cancelMethod.empty() ? ENoticPanelType::SingleBtn : ENoticPanelType::DoubleBtn};
}

void MUtils::ShowNoticeWithoutCancel(std::string_view info, Callback<> okfunc, bool closeOnClick,
                                     std::string_view confirmText) {
  ShowNotice({.text = std::string(info),
              .ok = std::move(okfunc),
              .buttons = ENoticPanelType::SingleBtn,
              .okText = std::string(confirmText),
              .closeOnClick = closeOnClick});
}

}  // namespace game
