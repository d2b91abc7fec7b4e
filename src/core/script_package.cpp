/*
 * Writes and reads a byte package: a 64-byte Ed25519 signature, followed by a body of
 * length-prefixed fields. Sign builds the body and puts its signature in front. Verify checks that
 * signature over everything behind it and then hands the same bytes to ReadTrusted, which skips
 * the signature and parses the fields. Writer and reader must agree on the order of the fields,
 * since these carry no names.
 */
#include "core/script_package.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>

#include "core/base64.h"
#include "engine/base/error.h"
#include "engine/text.h"

namespace game {
namespace {

// The signature, then fields as "length:bytes": kind, version, and a name and a text for each source.
constexpr size_t kSignatureSize = 64;
constexpr size_t kSigningKeySize = 32;

using SigningKey = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using SigningContext = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>;

const unsigned char* Octets(std::string_view bytes) {
  return reinterpret_cast<const unsigned char*>(bytes.data());
}
unsigned char* Room(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

// `make` decides whether the bytes are taken as a private or a public key; both have the same
// size. The holder frees the key, also when the check below throws.
SigningKey ReadSigningKey(std::string_view text, decltype(&EVP_PKEY_new_raw_public_key) make) {
  const std::string raw = FromBase64(TrimBlanks(text));
  SigningKey key(make(EVP_PKEY_ED25519, nullptr, Octets(raw), raw.size()), EVP_PKEY_free);
  if (raw.size() != kSigningKeySize || !key) throw GameError("there is no usable key");
  return key;
}

// "abc" becomes "3:abc". As the length stands in front, a field may itself contain colons or any
// other byte.
void PutField(std::string& to, std::string_view field) { to += Join(field.size(), ':', field); }

// Cuts the field off the front of `from`: of "3:abc1:x" it returns "abc" and leaves "1:x". The
// result is a view into the same bytes.
std::string_view TakeField(std::string_view& from) {
  const size_t colon = from.find(':');
  const auto size = ParseNumber<size_t>(from.substr(0, colon));
  // The size is compared with what is left behind the colon, not added to a position, so a huge
  // one cannot overflow.
  if (colon == from.npos || !size || *size > from.size() - colon - 1)
    throw GameError("the package is broken");
  const std::string_view field = from.substr(colon + 1, *size);
  from.remove_prefix(colon + 1 + *size);
  return field;
}

}  // namespace

std::string ScriptPackage::Sign(std::string_view private_key) const {
  std::string body;
  PutField(body, Join(static_cast<int>(kind)));
  PutField(body, Join(version));
  for (const Source& source : sources) {
    PutField(body, source.name);
    PutField(body, source.text);
  }
  const SigningKey key = ReadSigningKey(private_key, EVP_PKEY_new_raw_private_key);
  const SigningContext context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  std::string signature(kSignatureSize, '\0');
  size_t size = signature.size();
  // Ed25519 does its own hashing, so no digest is named and the whole body goes in with one call.
  // `size` enters as the room and returns as the length written.
  if (EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
      EVP_DigestSign(context.get(), Room(signature), &size, Octets(body), body.size()) != 1) {
    throw GameError("signing failed");
  }
  return signature + body;
}

ScriptPackage ScriptPackage::Verify(std::string_view bytes, std::string_view public_key) {
  const SigningKey key = ReadSigningKey(public_key, EVP_PKEY_new_raw_public_key);
  const SigningContext context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  // The size check comes first, as the subtraction below would wrap around for shorter input.
  // OpenSSL reports failures as 0 or a negative value, so only 1 counts as a match.
  if (bytes.size() < kSignatureSize ||
      EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
      EVP_DigestVerify(context.get(), Octets(bytes), kSignatureSize, Octets(bytes) + kSignatureSize,
                       bytes.size() - kSignatureSize) != 1) {
    throw GameError("the signature is wrong");
  }
  return ReadTrusted(bytes);
}

ScriptPackage ScriptPackage::ReadTrusted(std::string_view bytes) {
  // Input shorter than a signature becomes empty here, and the first TakeField then throws.
  bytes.remove_prefix(std::min(bytes.size(), kSignatureSize));
  ScriptPackage package;
  package.kind = static_cast<Kind>(ParseNumber<uint8_t>(TakeField(bytes)).value_or(0));
  package.version = ParseNumber<int32_t>(TakeField(bytes)).value_or(0);
  // A name with no text behind it throws, as TakeField finds no colon in what is left.
  while (!bytes.empty()) {
    const std::string_view name = TakeField(bytes);
    package.sources.push_back({std::string(name), std::string(TakeField(bytes))});
  }
  return package;
}

std::string NewPrivateKey() {
  std::string raw(kSigningKeySize, '\0');
  // Any 32 bytes can serve as an Ed25519 private key, so the random ones are used as they are.
  if (RAND_priv_bytes(Room(raw), kSigningKeySize) != 1) throw GameError("no random bytes for a key");
  return ToBase64(raw);
}

std::string PublicKeyOf(std::string_view private_key) {
  // OpenSSL derives the public half when it builds the key object from the private one.
  const SigningKey key = ReadSigningKey(private_key, EVP_PKEY_new_raw_private_key);
  std::string raw(kSigningKeySize, '\0');
  size_t size = raw.size();
  EVP_PKEY_get_raw_public_key(key.get(), Room(raw), &size);
  return ToBase64(raw);
}

}  // namespace game
