#pragma once

#include <cstdlib>
#include <ctime>
#include <optional>
#include <string>

namespace game {

// The device stands in this zone, given as a POSIX rule, for as long as the object lives.
class InTimeZone {
 public:
  explicit InTimeZone(const char* rule) {
    if (const char* before = std::getenv("TZ")) before_ = before;
    setenv("TZ", rule, 1);
    tzset();
  }
  ~InTimeZone() {
    before_ ? setenv("TZ", before_->c_str(), 1) : unsetenv("TZ");
    tzset();
  }

 private:
  std::optional<std::string> before_;
};

}  // namespace game
