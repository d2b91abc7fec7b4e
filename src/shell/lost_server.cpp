/*
 * Prefers what ServerWatch finds wrong; the key's text serves when that is empty.
 */
#include "shell/lost_server.h"

#include "shell/texts.h"

namespace game {

std::string LostServerText(std::string_view key) {
  std::string trouble = ServerWatch::Get().FindTrouble();
  return trouble.empty() ? TextOf(key) : trouble;
}

}  // namespace game
