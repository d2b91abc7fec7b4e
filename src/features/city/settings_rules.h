#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"

namespace game {
struct GameServerVO;
class GameServers;
}  // namespace game

namespace game::login {
enum class NoticeType : int32_t;
}

namespace game::city {

// A question of the help with its answer.
struct HelpEntry : Record {
  std::string info;  // or its key; the first line is the question
  int32_t index = 0;
  login::NoticeType type = {};  // its mark, as the news have them
  bool expanded = true;
};
// "unused&text[&index[&type[&image]]]|...", the highest index first. Broken entries are skipped.
std::vector<Shared<HelpEntry>> ReadHelp(std::string_view text);

// The server in use, then those with a role, each part with the highest id first.
std::vector<Shared<GameServerVO>> ServersForSwitch(const GameServers& servers);

enum class NameFault { None, Blank, TooLong, Unchanged };
// On a merged server the current name begins with its first server and a dot.
NameFault CheckNewName(std::string_view name, std::string_view current, int32_t maxLength, bool mergedServer);

}  // namespace game::city
