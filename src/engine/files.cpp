/*
 * Reads, writes and deletes whole files, and keeps the two folders that the rest of the program
 * builds its paths on. SetFolders has to run before the folder getters return anything but empty
 * paths. Reading goes through SDL and ends in ReadFile, on which ReadText builds; replacing a file
 * goes through plain system calls, so that its bytes can be forced to the disk. What goes wrong
 * with a file comes back as false, 0 or null.
 */
#include "engine/files.h"

#include <SDL.h>
#include <fcntl.h>
#include <unistd.h>

#include <fstream>

#include "engine/base/log.h"
#include "engine/text.h"

namespace game {
namespace {

Path persistent;
Path packaged;

// write() may take fewer bytes than it was offered: if it takes 4 of 10, the next round offers the
// other 6. An interrupted call is repeated. After false, part of the bytes may already be in the
// file.
bool WriteAll(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno != EINTR) return false;
    if (written > 0) bytes.remove_prefix(static_cast<size_t>(written));
  }
  return true;
}

std::string FromUtf16(std::string_view bytes, bool big_endian) {
  std::u16string units;
  for (size_t i = 0; i + 1 < bytes.size(); i += 2) {
    const auto first = static_cast<unsigned char>(bytes[i]),
               second = static_cast<unsigned char>(bytes[i + 1]);
    // Little-endian 41 00 gives 0x0041. The bytes were made unsigned first, as a negative char
    // would spoil the upper half. An odd byte at the end is dropped.
    units += static_cast<char16_t>(big_endian ? first << 8 | second : second << 8 | first);
  }
  return ToUtf8(units);
}

}  // namespace

const Path& PersistentFolder() { return persistent; }
const Path& PackagedFolder() { return packaged; }

void SetFolders(Path new_persistent, Path new_packaged) {
  persistent = std::filesystem::absolute(new_persistent);
  packaged = std::filesystem::absolute(new_packaged);
}

std::string AddressOf(const Path& file) { return "file://" + file.string(); }

bool FileExists(const Path& file) {
  std::error_code ignored;
  return std::filesystem::is_regular_file(file, ignored);
}

int64_t FileSize(const Path& file) {
  std::error_code error;
  const auto size = std::filesystem::file_size(file, error);
  // A missing file and an empty one both give 0.
  return error ? 0 : static_cast<int64_t>(size);
}

std::optional<std::string> ReadFile(const Path& file) {
  std::error_code ignored;
  if (std::filesystem::is_directory(file, ignored)) return std::nullopt;
  // SDL also reads what lies inside a phone's program package.
  SDL_RWops* stream = SDL_RWFromFile(file.c_str(), "rb");
  if (!stream) return std::nullopt;
  std::string bytes(static_cast<size_t>(std::max<Sint64>(0, SDL_RWsize(stream))), '\0');
  const size_t read = SDL_RWread(stream, bytes.data(), 1, bytes.size());
  SDL_RWclose(stream);
  // A short read gives null, so callers never get half a file.
  if (read != bytes.size()) return std::nullopt;
  return bytes;
}

std::optional<std::string> ReadText(const Path& file) {
  auto text = ReadFile(file);
  if (!text) return text;
  if (text->starts_with("\xEF\xBB\xBF")) return text->substr(3);
  if (text->starts_with("\xFF\xFE")) return FromUtf16(std::string_view(*text).substr(2), false);
  if (text->starts_with("\xFE\xFF")) return FromUtf16(std::string_view(*text).substr(2), true);
  return text;
}

bool WriteFile(const Path& file, std::string_view bytes, Readers readers) {
  std::error_code error;
  std::filesystem::create_directories(file.parent_path(), error);
  Path fresh = file;
  fresh += "." + std::to_string(getpid()) + ".new";  // two processes may write the same file
  const int out =
      open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC, readers == Readers::OwnerOnly ? 0600 : 0644);
  if (out < 0) {
    LogError("can't write ", file.string());
    return false;
  }
  // On the disk before it takes the old one's place: a power cut leaves one of them whole.
  bool good = WriteAll(out, bytes) && fsync(out) == 0;
  // Closes even after a failed write, and counts an error that shows only now.
  good = close(out) == 0 && good;
  if (good) std::filesystem::rename(fresh, file, error);
  if (good && !error) return true;
  LogError("can't write ", file.string());
  std::filesystem::remove(fresh, error);
  return false;
}

bool AppendToFile(const Path& file, std::string_view bytes) {
  std::error_code ignored;
  std::filesystem::create_directories(file.parent_path(), ignored);
  std::ofstream out(file, std::ios::app | std::ios::binary);
  return static_cast<bool>(out.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush());
}

bool DeleteFile(const Path& file) {
  std::error_code error;
  std::filesystem::remove(file, error);
  // A file that was never there is no error, so it counts as deleted.
  return !error;
}

}  // namespace game
