#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace game {

using Path = std::filesystem::path;

// What the player's device keeps between runs, and what was installed with the program.
const Path& PersistentFolder();
const Path& PackagedFolder();
void SetFolders(Path persistent, Path packaged);
// The folder's address for web requests, which read installed files as well.
std::string AddressOf(const Path& file);

// The folder in which each system's content lies on the resource server. Desktops share one.
#if defined(__ANDROID__)
inline constexpr std::string_view kPlatformFolder = "Android";
#elif defined(__APPLE__)
inline constexpr std::string_view kPlatformFolder = "IOS";
#else
inline constexpr std::string_view kPlatformFolder = "Windows";
#endif

bool FileExists(const Path& file);
int64_t FileSize(const Path& file);  // 0 if there is none
// Null if it can't be read. Works for installed files wherever the system keeps them.
std::optional<std::string> ReadFile(const Path& file);
// As UTF-8, whatever the mark at its beginning says it is; without a mark it is that already.
std::optional<std::string> ReadText(const Path& file);

enum class Readers { Everybody, OwnerOnly };
// Writes the whole file or leaves the old one as it was. Makes its folder.
bool WriteFile(const Path& file, std::string_view bytes, Readers readers = Readers::Everybody);
bool AppendToFile(const Path& file, std::string_view bytes);
bool DeleteFile(const Path& file);  // true if it is gone

}  // namespace game
