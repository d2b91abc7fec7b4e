/*
 * Checks a file against an expected MD5 digest, compared as text.
 */
#include "core/file_checker.h"

#include "core/digest.h"
#include "engine/base/log.h"
#include "engine/files.h"

namespace game {

std::string FileChecker::GetMD5HashFromFile(std::string_view fileName) {
  constexpr std::string_view kScheme = "file://";
  if (fileName.starts_with(kScheme)) fileName.remove_prefix(kScheme.size());
  const auto bytes = ReadFile(fileName);
  if (!bytes) LogWarning("cannot read ", fileName);
  return bytes ? Md5(*bytes) : "";
}

bool FileChecker::Equals(std::string_view fileName, std::string_view standeredMD5) {
  // An unreadable file yields an empty digest, so without the first test it would match an empty
  // expectation.
  return !standeredMD5.empty() && GetMD5HashFromFile(fileName) == standeredMD5;
}

}  // namespace game
