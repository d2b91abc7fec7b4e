#pragma once

#include <cstdint>

#include "engine/base/shared.h"

namespace game {

struct strengthResumeTemplateVO;

// The free stamina of certain hours. Times are milliseconds since the device's midnight.
class StrengthRaiseDataCenter {
 public:
  // As the server last sent them.
  static int32_t Stamina();
  static int32_t Energy();

  static int64_t GetCurDayTimeJavaLong();
  // The period that runs at that time, and the next one; null where there is none.
  static Ptr<const strengthResumeTemplateVO> GetCurStrengthResumeTmpl(int64_t time);
  static Ptr<const strengthResumeTemplateVO> GetNextStrengthResumeTmpl(int64_t time);
};

}  // namespace game
