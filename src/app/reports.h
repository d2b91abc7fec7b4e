#pragma once

#include <set>
#include <string>

#include "engine/base/ref.h"
#include "shell/main_root.h"

namespace game {

// Reports exceptions and the player's way into the game to the statistics server. Nobody waits for an
// answer.
class Reports : public Object, public ReportPort {
 public:
  void SendException(LogKind type, std::string_view errorInfo) override;
  void SendMarkPointInfo(EmMarkPoint markPoint) override;
  // Reports and records an exception of this run; equal ones only once.
  void ReportException(std::string_view condition);
  // Sends the last exception of the file, unless this run has done so.
  void SendLastException();

 private:
  bool IsNew(std::string_view text);

  std::set<std::string, std::less<>> reported_;
};

}  // namespace game
