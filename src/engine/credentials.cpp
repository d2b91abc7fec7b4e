/*
 * Keeps named secrets in memory and, if a folder is given, also in the user keyring of the Linux
 * kernel. Key names begin with the absolute folder, which keeps the secrets of different folders
 * apart. Get asks memory first and the keyring second; Set writes to both.
 */
#include "engine/credentials.h"

#include <linux/keyctl.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "engine/text.h"

namespace game {
namespace {

constexpr char kKind[] = "user";

template <class... Args>
long Keyring(int command, Args... args) {
  return syscall(SYS_keyctl, command, args...);
}

long FindKey(const std::string& name) {
  return Keyring(KEYCTL_SEARCH, KEY_SPEC_USER_KEYRING, kKind, name.c_str(), 0);
}

std::string ReadKey(const std::string& name) {
  const long key = FindKey(name);
  const long size = key < 0 ? 0 : Keyring(KEYCTL_READ, key, nullptr, 0);
  std::string secret(size > 0 ? size : 0, '\0');
  // The first read only asked for the size. If the key is missing or its size changed in between,
  // the results differ and the text is empty.
  return Keyring(KEYCTL_READ, key, secret.data(), secret.size()) == size ? secret : "";
}

void WriteKey(const std::string& name, std::string_view secret) {
  if (!secret.empty()) {
    // Replaces the content where a key of that name exists already.
    syscall(SYS_add_key, kKind, name.c_str(), secret.data(), secret.size(), KEY_SPEC_USER_KEYRING);
  } else if (const long key = FindKey(name); key >= 0) {
    Keyring(KEYCTL_UNLINK, key, KEY_SPEC_USER_KEYRING);
  }
}

}  // namespace

Credentials::Credentials(const Path& folder) {
  if (folder.empty()) return;
  folder_ = std::filesystem::absolute(folder).lexically_normal().string();
  // Only what hangs on a keyring of the program's own may be read.
  Keyring(KEYCTL_LINK, KEY_SPEC_USER_KEYRING, KEY_SPEC_PROCESS_KEYRING);
}

std::string Credentials::Get(std::string_view name) const {
  const auto found = secrets_.find(name);
  if (found != secrets_.end()) return found->second;
  return folder_.empty() ? "" : ReadKey(Join(folder_, ":", name));
}

void Credentials::Set(std::string_view name, std::string_view secret) {
  if (Get(name) == secret) return;
  // An empty secret is kept here too, so Get finds it without asking the keyring.
  secrets_.insert_or_assign(std::string(name), secret);
  if (!folder_.empty()) WriteKey(Join(folder_, ":", name), secret);
}

}  // namespace game
