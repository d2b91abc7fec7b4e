#include "shell/notices.h"

#include "engine/scene/node.h"

namespace game {
namespace {

Callback<> SendTo(const Ref<Node>& handler, std::string_view method) {
  if (!handler || method.empty()) return {};
  return {&*handler, [handler, method = std::string(method)] { handler->Send(method); }};
}

}  // namespace

Notice NoticeFor(std::string_view info, const Ref<Node>& handler, std::string_view okMethod,
                 std::string_view cancelMethod) {
  return {std::string(info), SendTo(handler, okMethod), SendTo(handler, cancelMethod),
          cancelMethod.empty() ? ENoticPanelType::SingleBtn : ENoticPanelType::DoubleBtn};
}

void MUtils::ShowNotice(std::string_view info, const Ref<Node>& HandleObj, std::string_view OkFuncName,
                        std::string_view CancelFuncName, std::string_view okbtnText,
                        std::string_view cancelText, bool closeOnClick) {
  Notice notice = NoticeFor(info, HandleObj, OkFuncName, CancelFuncName);
  notice.okText = okbtnText;
  notice.cancelText = cancelText;
  notice.closeOnClick = closeOnClick;
  ShowNotice(std::move(notice));
}

void MUtils::ShowNotice(std::string_view info, Callback<> okfunc, Callback<> cancelfunc,
                        std::string_view okbtnText, std::string_view cancelText, bool closeOnClick) {
  ShowNotice({.text = std::string(info),
              .ok = std::move(okfunc),
              .cancel = std::move(cancelfunc),
              .okText = std::string(okbtnText),
              .cancelText = std::string(cancelText),
              .closeOnClick = closeOnClick});
}

void MUtils::ShowNotice(std::string_view info, Callback<> okfunc, Callback<> cancelfunc,
                        LogPanelType panelType, bool showIsTipBtn, std::string_view isTipBtnType,
                        bool closeOnClick) {
  ShowNotice({.text = std::string(info),
              .ok = std::move(okfunc),
              .cancel = std::move(cancelfunc),
              .panelType = panelType,
              .remindType = std::string(showIsTipBtn ? isTipBtnType : ""),
              .closeOnClick = closeOnClick});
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
