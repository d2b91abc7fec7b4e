#pragma once

namespace game {

struct ActivityTemplateVO;

struct ActivityTemplateVOExpand {
  // Whether the row's function is open for the role and not switched off by the server.
  static bool IsFunctionOpen(const ActivityTemplateVO& row);
};

}  // namespace game
