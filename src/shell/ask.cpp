/*
 * Turns the two buttons of a notice into a task of bool; the shorter forms end in Ask(Notice).
 */
#include "shell/ask.h"
#include "enums/items.h"

namespace game {

KXTask<bool> Ask(std::string_view text, std::optional<Amount> cost) {
  return Ask(Notice{.text = std::string(text), .cost = cost});
}

KXTask<bool> AskForGems(std::string_view text, const Amount& cost) {
  // A price of 0 gems is agreed to without a notice, like any price in another currency.
  return cost.kind == EItemType::Diamond && cost.count > 0 ? Ask(text, cost) : KXTask<bool>(true);
}

KXTask<bool> Ask(Notice notice) {
  const KXTaskProducer<bool> choice;
  for (const auto& [button, agreed] : {std::pair(&notice.ok, true), std::pair(&notice.cancel, false)}) {
    *button = [choice, own = *button, agreed = agreed] {
      own();
      // The first press settles the task; a further one changes nothing.
      choice->TrySetResult(agreed);
    };
  }
  // The buttons have to be wrapped before this, as the notice is moved away.
  MUtils::ShowNotice(std::move(notice));
  return choice->Task();
}

}  // namespace game
