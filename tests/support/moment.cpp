#include "support/moment.h"

#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <string>

namespace game {
namespace {

constexpr const char* kNamed = "TEST_MOMENT";

// Before anything of the program asks for the time. tests/gameserver/fixtures.py does the same for the
// server's tests.
const bool kHasBegun = [] {
  setenv("TZ", "TEST-8", 1);
  tzset();
  const char* named = std::getenv(kNamed);
  std::tm moment = {};
  if (!strptime(named ? named : "2026-11-11 12:00", "%Y-%m-%d %H:%M", &moment)) {
    std::fprintf(stderr, "%s is no moment such as 2027-01-10 21:30: %s\n", kNamed, named);
    std::exit(2);
  }
  setenv("CLOCK_AHEAD", std::to_string(std::mktime(&moment) - std::time(nullptr)).c_str(), 1);
  return true;
}();

}  // namespace

bool BeginsAsUsual() { return !std::getenv(kNamed); }

}  // namespace game
