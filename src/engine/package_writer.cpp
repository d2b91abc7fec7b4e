/*
 * Builds a zip archive from named byte strings, adding the entries in the given order and closing
 * the archive at the end. Once the archive is open, failures go through one lambda that discards
 * it and throws.
 */
#include "engine/package_writer.h"

#include <zip.h>

#include <array>
#include <string_view>

#include "engine/base/error.h"

namespace game {
namespace {

// Packing these again would only cost time.
bool IsPackedAlready(std::string_view name) {
  constexpr std::array<std::string_view, 3> kEndings = {".png", ".ogg", ".mp4"};
  for (const std::string_view ending : kEndings) {
    if (name.ends_with(ending)) return true;
  }
  return false;
}

}  // namespace

void WritePackage(const std::string& path, const std::vector<PackedFile>& files) {
  int error = 0;
  zip_t* package = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &error);
  if (!package) throw GameError(Join("cannot write ", path));
  const auto check = [&](bool done) {
    if (done) return;
    // The text is copied first, as discarding frees the archive that owns it.
    const std::string what = zip_strerror(package);
    zip_discard(package);
    throw GameError(Join(path, ": ", what));
  };
  for (const PackedFile& file : files) {
    // The 0 leaves the bytes with the caller: libzip reads them as late as zip_close, so `files`
    // must stay unchanged until then.
    zip_source_t* source = zip_source_buffer(package, file.bytes.data(), file.bytes.size(), 0);
    check(source);
    const zip_int64_t place = zip_file_add(package, file.name.c_str(), source, ZIP_FL_ENC_UTF_8);
    // A source belongs to the archive only once it was added.
    if (place < 0) zip_source_free(source);
    check(place >= 0);
    const auto index = static_cast<zip_uint64_t>(place);
    check(zip_set_file_compression(package, index, IsPackedAlready(file.name) ? ZIP_CM_STORE : ZIP_CM_DEFLATE,
                                   0) == 0);
    // A DOS date holds the month from bit 5 and the day below it, with years counted from 1980: 1
    // << 5 | 1 is January 1. A fixed date keeps the clock out of the bytes.
    constexpr zip_uint16_t kNoTime = 0, kFirstOf1980 = 1 << 5 | 1;
    check(zip_file_set_dostime(package, index, kNoTime, kFirstOf1980, 0) == 0);
  }
  check(zip_close(package) == 0);
}

}  // namespace game
