#pragma once

#include <string>
#include <string_view>

#include "core/singleton_behaviour.h"

namespace game {

// What the player did lately, for feedback reports: in two files that take turns.
class OperationLog : public KXCore::SingletonBehaviour<OperationLog> {
 public:
  // Without the component both do nothing. A line that can't be written is lost in silence.
  static void WriteLog(std::string_view content);
  static std::string GetLog();        // the current file
  static int32_t GetAppUsedMemory();  // in megabytes

  void OnWake() override;
  void OnUpdate() override;

 private:
  void NoteTap();
  void Append(const std::string& line);
  std::string FileName() const;

  int32_t current_file_index_ = 0;
};

}  // namespace game
