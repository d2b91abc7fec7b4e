#pragma once

namespace game {

class GameNoticeRequest {
 public:
  // Fetches the announcement and, at the login, shows it. With `needWait`, touches are blocked and the
  // account's greeting has its time first.
  static void OpenGameNotice(bool needWait);
};

}  // namespace game
