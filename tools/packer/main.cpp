#include "content_packer.h"
#include "engine/base/error.h"

// packer CONTENT OUT: packs the folder of content; says nothing when nothing changed.
int main(int count, char** words) {
  if (count != 3) {
    game::LogError("packer CONTENT OUT");
    return 2;
  }
  game::PackingResult result;
  const bool done = game::Guarded("packing content", [&] { result = game::PackContent(words[1], words[2]); });
  if (result.packed > 0) game::LogInfo("packed ", result.packed, ", unchanged ", result.unchanged);
  return done && result.failed == 0 ? 0 : 1;
}
