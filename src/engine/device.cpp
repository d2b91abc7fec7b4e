/*
 * Answers questions about the machine from system files, libc and SDL, asking anew at each call;
 * the id alone is remembered once found. Id() reads two files in the data folder, repairs one from
 * the other and has KeepNewId() make the first. OpenAddress() searches PATH and hands the
 * browser's starter to StartProgram(), which leaves it running on its own. If the system can't
 * tell, FreeSpace() and Reachability() give the answer that holds nothing up.
 */
#include "engine/device.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <malloc.h>
#include <net/if.h>
#include <sys/random.h>
#include <sys/resource.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <limits>
#include <memory>
#include <sstream>

#include "engine/text.h"

namespace game {
namespace {

// Chinese is missing, since Language() needs the country to choose between its two forms. Codes
// may share a name, as no, nb and nn do.
constexpr std::pair<std::string_view, std::string_view> kLanguages[] = {
    {"af", "Afrikaans"},     {"ar", "Arabic"},        {"eu", "Basque"},    {"be", "Belarusian"},
    {"bg", "Bulgarian"},     {"ca", "Catalan"},       {"cs", "Czech"},     {"da", "Danish"},
    {"nl", "Dutch"},         {"en", "English"},       {"et", "Estonian"},  {"fo", "Faroese"},
    {"fi", "Finnish"},       {"fr", "French"},        {"de", "German"},    {"el", "Greek"},
    {"he", "Hebrew"},        {"hu", "Hungarian"},     {"is", "Icelandic"}, {"id", "Indonesian"},
    {"it", "Italian"},       {"ja", "Japanese"},      {"ko", "Korean"},    {"lv", "Latvian"},
    {"lt", "Lithuanian"},    {"no", "Norwegian"},     {"nb", "Norwegian"}, {"nn", "Norwegian"},
    {"pl", "Polish"},        {"pt", "Portuguese"},    {"ro", "Romanian"},  {"ru", "Russian"},
    {"hr", "SerboCroatian"}, {"sr", "SerboCroatian"}, {"sk", "Slovak"},    {"sl", "Slovenian"},
    {"es", "Spanish"},       {"sv", "Swedish"},       {"th", "Thai"},      {"tr", "Turkish"},
    {"uk", "Ukrainian"},     {"vi", "Vietnamese"},
};

// A file that can't be read counts as empty. Without a line break find() gives npos, and substr()
// then takes the whole text.
std::string FirstLine(const Path& file) {
  const std::string text = ReadFile(file).value_or("");
  return std::string(TrimBlanks(std::string_view(text).substr(0, text.find('\n'))));
}

constexpr std::string_view kHexDigits = "0123456789abcdef";

// Capital letters fail too: an id is accepted only in the form that NewId() writes.
bool IsId(std::string_view text) {
  return text.size() == 32 && text.find_first_not_of(kHexDigits) == std::string_view::npos;
}

// Each of the 16 bytes becomes two digits, upper half first: 0xA7 gives 10 and 7, so "a7". That
// makes the 32 characters that IsId() asks for.
std::string NewId() {
  unsigned char bytes[16];
  if (getentropy(bytes, sizeof bytes) != 0) throw GameError("the system gives no random bytes");
  std::string id;
  for (const unsigned char byte : bytes) id += {kHexDigits[byte >> 4], kHexDigits[byte & 15]};
  return id;
}

}  // namespace

// A game that starts at the same moment on the same folder has the same id: of the two files, each whole
// before it gets its name, the first one stays.
static void KeepNewId(const Path& file) {
  const std::string id = NewId();
  // The id in the name keeps two starts from writing the same temporary file.
  Path fresh = file;
  fresh += "." + id;
  if (!WriteFile(fresh, id, Readers::OwnerOnly)) return;
  std::error_code error;
  // Unlike a rename, making a link fails if the name is taken, so an id that another start has put
  // there stays.
  std::filesystem::create_hard_link(fresh, file, error);
  if (error && !FileExists(file)) std::filesystem::rename(fresh, file, error);  // where there are no links
  DeleteFile(fresh);
}

// Kept twice, so that one damaged file costs nothing.
const std::string& Device::Id() {
  if (!id_.empty()) return id_;
  const Path file = IdFile(), copy = folder_ / "device_id.copy";
  const std::string kept = FirstLine(file), spare = FirstLine(copy);
  std::string id = IsId(kept) ? kept : spare;
  if (!IsId(id)) {
    // A damaged file without a good copy is left alone; a new id is made only where there is no
    // file.
    if (!FileExists(file)) KeepNewId(file);
    // Read back instead of taken from KeepNewId(), since another start may have been first.
    id = FirstLine(file);
    // Still empty here, so the next call tries again.
    if (!IsId(id)) return id_;
  } else if (kept != id) {
    WriteFile(file, id, Readers::OwnerOnly);
  }
  // Writes the first copy too, and lets the main file win where both are valid but differ.
  if (spare != id) WriteFile(copy, id, Readers::OwnerOnly);
  return id_ = id;
}

std::string Device::Model() const {
  const Path about = "/sys/devices/virtual/dmi/id";
  // If one part is missing, the blank ends up at an edge and is trimmed; if both are, only the
  // blank is left.
  const std::string model = FirstLine(about / "sys_vendor") + " " + FirstLine(about / "product_name");
  return model == " " ? "PC" : std::string(TrimBlanks(model));
}

std::string Device::System() const {
  utsname names = {};
  uname(&names);
  return Join(names.sysname, " ", names.release, " ", names.machine);
}

int Device::Processors() const { return SDL_GetCPUCount(); }
int Device::MemoryMegabytes() const { return SDL_GetSystemRAM(); }

int64_t Device::UsedHeap() const {
  const auto info = mallinfo2();
  // malloc maps large blocks separately and counts them in hblkhd, not in uordblks.
  return static_cast<int64_t>(info.uordblks + info.hblkhd);
}

int64_t Device::FreeSpace() const {
  std::error_code error;
  // space() fails on a missing folder, so the loop climbs to the nearest one that exists:
  // /data/game/saves may end at /data. The root has no relative path, which stops it.
  Path folder = folder_;  // which the first start has yet to make
  while (!std::filesystem::exists(folder, error) && folder.has_relative_path()) folder = folder.parent_path();
  const auto space = std::filesystem::space(folder, error);
  return error ? std::numeric_limits<int64_t>::max() : static_cast<int64_t>(space.available);
}

int64_t Device::ReachedFileLimit() const {
  constexpr int kSpare = 8;  // the failure that somebody asks about has closed a few
  // Tries to open kSpare more descriptors. With 5 left, the sixth dup() fails and count stays 5.
  int opened[kSpare], count = 0;
  while (count < kSpare && (opened[count] = dup(STDERR_FILENO)) >= 0) ++count;
  // errno means something only after a failed dup(), and must be read before close() can change
  // it.
  const bool is_reached = count < kSpare && errno == EMFILE;
  while (count > 0) close(opened[--count]);
  rlimit limit = {};
  getrlimit(RLIMIT_NOFILE, &limit);
  return is_reached ? static_cast<int64_t>(limit.rlim_cur) : 0;
}

std::string Device::Language() const {
  // One block holds the whole list, so the views below are valid until it is freed on return.
  const std::unique_ptr<SDL_Locale, void (*)(void*)> locales(SDL_GetPreferredLocales(), SDL_free);
  if (!locales || !locales->language) return "English";
  const std::string_view language = locales->language, country = locales->country ? locales->country : "";
  // Without a country, plain "zh" counts as simplified.
  if (language == "zh") {
    const bool traditional = country == "TW" || country == "HK" || country == "MO";
    return traditional ? "ChineseTraditional" : "ChineseSimplified";
  }
  for (const auto& [code, name] : kLanguages) {
    if (code == language) return std::string(name);
  }
  return "Unknown";
}

std::vector<std::pair<std::string, std::string>> Device::Properties() const {
  return {
      {"deviceModel", Model()},
      {"operatingSystem", System()},
      {"processorCount", std::to_string(Processors())},
      {"systemMemorySize", std::to_string(MemoryMegabytes())},
      {"systemLanguage", Language()},
  };
}

Network Device::Reachability() const {
  if (network_assumed_) return Network::Local;
  ifaddrs* first = nullptr;
  // If the interfaces can't be listed, a network is assumed.
  if (getifaddrs(&first) != 0) return Network::Local;
  bool connected = false;
  for (const ifaddrs* at = first; at; at = at->ifa_next) {
    const bool has_address =
        at->ifa_addr && (at->ifa_addr->sa_family == AF_INET || at->ifa_addr->sa_family == AF_INET6);
    // The loopback interface is left out, as it runs even on a machine without any connection.
    connected |= has_address && (at->ifa_flags & IFF_RUNNING) && !(at->ifa_flags & IFF_LOOPBACK);
  }
  freeifaddrs(first);
  return connected ? Network::Local : Network::None;
}

void Device::AllowSleep(bool allow) { allow ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver(); }

std::string Device::Clipboard() const {
  const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

// SDL wants a terminating zero, which a view need not have.
void Device::SetClipboard(std::string_view text) { SDL_SetClipboardText(std::string(text).c_str()); }

bool Device::IsWebAddress(std::string_view url) {
  return url.starts_with("https://") || url.starts_with("http://");
}

// SDL would do the same, but report success where there is no such program.
bool Device::OpenAddress(std::string_view url) {
  if (!IsWebAddress(url)) {
    LogWarning("not opened, since it is no web address: ", url);
    return false;
  }
  // Without PATH there is no folder to search and the answer is false. Empty entries, which would
  // mean the current folder, are skipped.
  const char* path = std::getenv("PATH");
  std::istringstream folders(path ? path : "");
  for (std::string folder; std::getline(folders, folder, ':');) {
    if (!folder.empty() && StartProgram(Path(folder) / "xdg-open", std::string(url))) return true;
  }
  return false;
}

bool Device::StartProgram(const Path& program, const std::string& argument) {
  // Asked beforehand, because a failing execl() in the grandchild could not be reported any more.
  if (access(program.c_str(), X_OK) != 0) return false;
  const pid_t between = fork();  // ends at once, so that nobody has to wait for the program
  if (between == 0) {
    // The grandchild gets here past execl() only if that failed. _exit() leaves out the game's
    // exit handlers and buffered output, which belong to the parent.
    if (fork() == 0) execl(program.c_str(), program.c_str(), argument.c_str(), nullptr);
    _exit(0);
  }
  // True means that the process in between was started and collected, not that the program itself
  // succeeded.
  return between > 0 && waitpid(between, nullptr, 0) == between;
}

}  // namespace game
