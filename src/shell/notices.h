#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/port.h"
#include "engine/base/signal.h"
#include "shell/amount.h"

namespace game {

class Node;

enum class LogPanelType : int32_t { type_01, type_02 };  // only the first shows a cost
enum class ENoticPanelType : int32_t { SingleBtn, DoubleBtn };

// One message or question, whole. Notices wait for each other, and each is answered at most once.
struct Notice {
  std::string text;  // or its key
  Callback<> ok = {};
  Callback<> cancel = {};
  ENoticPanelType buttons = ENoticPanelType::DoubleBtn;
  std::string okText = {};  // empty: the usual word
  std::string cancelText = {};
  std::optional<Amount> cost = {};  // on the OK button, instead of its word
  LogPanelType panelType = LogPanelType::type_01;
  // The id of the screen for which "don't remind me" is offered; OK reports whether it was ticked.
  std::string remindType = {};
  Callback<bool> remind = {};
  bool closeOnClick = true;
  bool fatal = false;  // the game cannot go on: shown before all others
};

// The screen that shows notices; until there is one they are only logged.
class NoticePort : public Port<NoticePort> {
 public:
  virtual void Show(Notice notice) { LogInfo("notice: ", notice.text); }
  virtual void ShowDownload(int64_t /*cur*/, int64_t /*total*/, std::string_view /*progressText*/,
                            std::string_view /*displayText*/) {}
};

namespace MUtils {

inline void ShowNotice(Notice notice) { NoticePort::Get().Show(std::move(notice)); }
void ShowNoticeWithoutCancel(std::string_view info, Callback<> okfunc = {}, bool closeOnClick = true,
                             std::string_view confirmText = "");

// `progressText` is a format for the percentage, or its key.
inline void ShowDownload(int64_t cur, int64_t total, std::string_view progressText,
                         std::string_view displayText) {
  NoticePort::Get().ShowDownload(cur, total, progressText, displayText);
}

}  // namespace MUtils

// The notice whose buttons send methods to a node.
Notice NoticeFor(std::string_view info, const Ref<Node>& handler, std::string_view okMethod,
                 std::string_view cancelMethod);

}  // namespace game
