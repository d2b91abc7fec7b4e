#pragma once

namespace game {

// Every test program begins at noon of Wednesday, 11 November 2026, in a zone 8 hours ahead of universal
// time, and so do the servers and games that it starts. TEST_MOMENT names another moment, as "2027-01-10
// 21:30": what is right at the usual one only isn't checked then.
bool BeginsAsUsual();

}  // namespace game
