/*
 * Encrypts a text and wraps it in Base64, or does the reverse. Both ways share `RunAes`, which
 * takes whole blocks only. `AESHelper::iv` must be set before either is called.
 */
#include "core/aes_text.h"

#include <openssl/evp.h>

#include <memory>

#include "core/base64.h"
#include "engine/base/error.h"

namespace game {
namespace {

constexpr size_t kAesBlock = 16;

std::string RunAes(std::string bytes, std::string key, std::string iv, bool encrypt) {
  // The cipher reads 16 bytes through each bare pointer, so shorter texts must be filled up first.
  key.resize(kAesBlock);
  iv.resize(kAesBlock);
  const auto raw = [](std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); };
  const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> cipher(EVP_CIPHER_CTX_new(),
                                                                          EVP_CIPHER_CTX_free);
  int written = 0;
  // With whole blocks and padding off, the update writes everything in place and no final step is
  // needed.
  const bool done =
      cipher && bytes.size() % kAesBlock == 0 &&
      EVP_CipherInit_ex(cipher.get(), EVP_aes_128_cbc(), nullptr, raw(key), raw(iv), encrypt) &&
      EVP_CIPHER_CTX_set_padding(cipher.get(), 0) &&
      EVP_CipherUpdate(cipher.get(), raw(bytes), &written, raw(bytes), static_cast<int>(bytes.size()));
  if (!done) throw GameError("the text is no AES cipher");
  return bytes;
}

}  // namespace

std::string AESHelper::EncodeAES(std::string_view text, std::string_view key) {
  std::string padded(text);
  // Rounds up to whole blocks: 20 bytes become 32, while 16 and 0 stay.
  padded.resize((text.size() + kAesBlock - 1) / kAesBlock * kAesBlock);
  return ToBase64(RunAes(std::move(padded), std::string(key), iv, true));
}

std::string AESHelper::DecodeAES(std::string_view text, std::string_view key) {
  std::string plain = RunAes(FromBase64(text), std::string(key), iv, false);
  std::erase(plain, '\0');
  return plain;
}

}  // namespace game
