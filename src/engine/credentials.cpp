#include "engine/credentials.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <array>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>

namespace game {
namespace {

using nlohmann::json;

constexpr size_t kKeySize = 32, kNonceSize = 12, kTagSize = 16;

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;
Cipher NewCipher() { return {EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free}; }

// AES-256 in counter mode with a seal: nonce, seal, content.
std::string Seal(std::string_view plain, std::string_view key) {
  std::string sealed = RandomBytes(kNonceSize) + std::string(kTagSize + plain.size(), '\0');
  const Cipher cipher = NewCipher();
  int size = 0;
  EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(sealed));
  EVP_EncryptUpdate(cipher.get(), Bytes(sealed) + kNonceSize + kTagSize, &size, Bytes(plain),
                    static_cast<int>(plain.size()));
  EVP_EncryptFinal_ex(cipher.get(), Bytes(sealed) + kNonceSize + kTagSize + size, &size);
  EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, kTagSize, Bytes(sealed) + kNonceSize);
  return sealed;
}

std::optional<std::string> Unseal(std::string sealed, std::string_view key) {
  if (sealed.size() < kNonceSize + kTagSize) return std::nullopt;
  std::string plain(sealed.size() - kNonceSize - kTagSize, '\0');
  const Cipher cipher = NewCipher();
  int size = 0;
  EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(sealed));
  EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, kTagSize, Bytes(sealed) + kNonceSize);
  EVP_DecryptUpdate(cipher.get(), Bytes(plain), &size, Bytes(sealed) + kNonceSize + kTagSize,
                    static_cast<int>(plain.size()));
  if (EVP_DecryptFinal_ex(cipher.get(), Bytes(plain) + size, &size) != 1) return std::nullopt;
  return plain;
}

}  // namespace

std::string RandomBytes(size_t count) {
  std::string bytes(count, '\0');
  if (RAND_bytes(Bytes(bytes), static_cast<int>(count)) != 1)
    throw GameError("the system gives no random bytes");
  return bytes;
}

Credentials::Credentials(const Path& folder)
    : file_(folder / "credentials"), key_file_(folder / "credentials.key") {
  Load();
}

std::string Credentials::Get(std::string_view name) const {
  const auto found = secrets_.find(name);
  return found == secrets_.end() ? "" : found->second;
}

void Credentials::Set(std::string_view name, std::string_view secret) {
  if (Get(name) == secret) return;
  if (secret.empty()) {
    secrets_.erase(secrets_.find(name));
  } else {
    secrets_.insert_or_assign(std::string(name), secret);
  }
  Save();
}

// Half of the key lies beside the store, the other half is this machine.
std::string Credentials::Key() const {
  std::string own = ReadFile(key_file_).value_or("");
  if (own.size() != kKeySize) {
    own = RandomBytes(kKeySize);
    WriteFile(key_file_, own, Readers::OwnerOnly);
  }
  own += ReadFile("/etc/machine-id").value_or("");
  std::string key(kKeySize, '\0');
  EVP_Digest(own.data(), own.size(), Bytes(key), nullptr, EVP_sha256(), nullptr);
  return key;
}

void Credentials::Load() {
  auto sealed = ReadFile(file_);
  if (!sealed) return;
  const auto plain = Unseal(*std::move(sealed), Key());
  const json all = json::parse(plain.value_or(""), nullptr, false);
  if (!all.is_object()) {
    LogWarning("the stored passwords belong to another device and are forgotten");
    return;
  }
  for (const auto& [name, secret] : all.items()) secrets_[name] = secret.get<std::string>();
}

void Credentials::Save() const {
  WriteFile(file_, Seal(json(secrets_).dump(-1, ' ', false, json::error_handler_t::replace), Key()),
            Readers::OwnerOnly);
}

}  // namespace game
