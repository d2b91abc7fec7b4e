#pragma once

#include <string>
#include <string_view>

#include "protocol/send.h"
#include "shell/notices.h"

namespace game::club {

// The club's notice over the grounds.
class ClubNoticeBoard {
 public:
  virtual ~ClubNoticeBoard() = default;
  virtual void ShowNotice() = 0;
};

std::string NoticeText();                 // or the usual one, if the club has none
bool CheckNotice(std::string_view text);  // tells the player what is wrong with it
bool IsNewNotice(std::string_view text);  // false if it is the club's already
KXTask<Outcome<>> SaveNotice(std::string_view text);

}  // namespace game::club
