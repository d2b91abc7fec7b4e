#include "shell/ask.h"

namespace game {

KXTask<bool> Ask(std::string_view text, std::optional<Amount> cost) {
  return Ask(Notice{.text = std::string(text), .cost = cost});
}

KXTask<bool> Ask(Notice notice) {
  const KXTaskProducer<bool> choice;
  for (const auto& [button, agreed] : {std::pair(&notice.ok, true), std::pair(&notice.cancel, false)}) {
    *button = [choice, own = *button, agreed = agreed] {
      own();
      choice->TrySetResult(agreed);
    };
  }
  MUtils::ShowNotice(std::move(notice));
  return choice->Task();
}

}  // namespace game
