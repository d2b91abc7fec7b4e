/*
 * Looks for the current server's id in a comma-separated table value, as 12 is found in "7,12".
 * Pieces that do not parse match no server.
 */
#include "data/role/store_review.h"

#include <algorithm>

#include "core/split.h"
#include "data/role/role_screens.h"
#include "engine/text.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {

bool IsIOSAuditServer() {
  const auto servers = Split(StaticDataCenter::GetConstVO()->auditServiceID_IOS, ',', EmptyPieces::Dropped);
  return std::ranges::any_of(
      servers, [](std::string_view id) { return ParseNumber<int32_t>(id) == RolePort::Get().ServerId(); });
}

}  // namespace game
