#pragma once

#include <optional>
#include <string_view>

#include "core/deadline.h"
#include "shell/notices.h"

namespace game::global {

// Shows notices one after the other in "Global/UILogPanel", fatal ones first.
class NoticeDialog : public NoticePort {
 public:
  void Show(Notice notice) override;
  void ShowDownload(int64_t cur, int64_t total, std::string_view progressText,
                    std::string_view displayText) override;
};

// A question of which both buttons do something. A cross and the back key leave it open what the player
// wants.
void OfferChoice(Notice notice);

// Takes back the notice with this `ok`, unanswered: what it told of is over.
void WithdrawNotice(const Callback<>& ok);

// Tells with this text that the connection is lost, and lets the player try again; after a few vain tries he
// goes back to the title instead.
void OpenReconnectPanel(std::string_view text);
bool ReconnectPanelIsOpen();
void NoteConnection();  // the server has answered, so the tries are counted anew

// What a player who leaves is warned of: when the treasure hunt's luck and the pet's wish value are emptied;
// nothing while the value is 0.
class LuckPort : public Port<LuckPort> {
 public:
  virtual std::optional<Deadline> TreasureLuckEnd() { return std::nullopt; }
  virtual std::optional<Deadline> PetWishEnd() { return std::nullopt; }
};

}  // namespace game::global
