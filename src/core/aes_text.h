#pragma once

#include <string>
#include <string_view>

namespace game {

// Encrypts what the game says to its web servers, and reads their answers: AES-128 in CBC mode with zero
// padding, as Base64. The key text is cut or zero-filled to 16 bytes.
struct AESHelper {
  // The initial vector, likewise 16 bytes, which the servers share; the setting "aesIV".
  static inline std::string iv;

  static std::string EncodeAES(std::string_view text, std::string_view key);
  // Without NUL characters. Throws GameError unless the text is Base64 of whole blocks.
  static std::string DecodeAES(std::string_view text, std::string_view key);
};

}  // namespace game
