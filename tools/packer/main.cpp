#include "content_packer.h"
#include "engine/base/error.h"
#include "layout_check.h"

// packer CONTENT SOURCES OUT: packs the folder of content and checks its layouts; says nothing when nothing
// changed.
int main(int count, char** words) {
  if (count != 4) {
    game::LogError("packer CONTENT SOURCES OUT");
    return 2;
  }
  game::PackingResult result;
  const bool done = game::Guarded("packing content", [&] {
    result = game::PackContent(words[1], words[3]);
    for (const std::string& error : game::CheckLayouts(words[1], words[2])) {
      game::LogError(error);
      ++result.failed;
    }
  });
  if (result.packed > 0) game::LogInfo("packed ", result.packed, ", unchanged ", result.unchanged);
  return done && result.failed == 0 ? 0 : 1;
}
