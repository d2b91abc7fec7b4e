/*
 * Rethrows the exception being handled to sort it by type; outside a catch block this would
 * terminate.
 */
#include "engine/base/error.h"

namespace game {

void LogCurrentException(std::string_view where) {
  try {
    throw;
  } catch (const std::exception& error) {
    Log(LogKind::Exception, Join(where, ": ", error.what()));
  } catch (...) {
    Log(LogKind::Exception, Join(where, ": unknown exception"));
  }
}

}  // namespace game
