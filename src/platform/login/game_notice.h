#pragma once

namespace game {

class GameNoticeRequest {
 public:
  // Fetches the announcement and, at the login, shows it. With `needWait` it opens only if it is new, and
  // whoever enters the game waits for it.
  static void OpenGameNotice(bool needWait);
};

}  // namespace game
