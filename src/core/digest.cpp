/*
 * Computes MD5 digests as hexadecimal text and derives the shortened and capital forms from it.
 * The MUtils functions turn the digits back into bytes and write those out again in the wanted
 * form.
 */
#include "core/digest.h"

#include <openssl/evp.h>

#include "core/strings/parsing.h"
#include "core/strings/writing.h"
#include "engine/base/error.h"

namespace game {

std::string Md5(std::string_view bytes) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned int size = 0;
  if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr))
    throw GameError("no MD5 digest");
  std::string text;
  for (unsigned int i = 0; i < size; ++i) {
    text += "0123456789abcdef"[digest[i] >> 4];
    text += "0123456789abcdef"[digest[i] & 15];
  }
  return text;
}

bool IsMd5(std::string_view text) {
  return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

std::string MUtils::Get16Md5Capitals(std::string_view text) {
  return StringUtility::bytesToHEXString(StringUtility::hexStringToBytes(Get16Md5Str(text)), false);
}

std::string MUtils::GetMd5WithoutZeros(std::string_view text) {
  std::string digits;
  // A byte below 16 is written with a leading zero, which is cut here: the bytes 0x0A 0xB1 give
  // "AB1", not "0AB1".
  for (const uint8_t byte : StringUtility::hexStringToBytes(Md5(text)))
    digits += StringUtility::byteToHEXString(byte).substr(byte < 16 ? 1 : 0);
  return digits;
}

}  // namespace game
