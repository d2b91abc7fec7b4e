#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Script sources under one Ed25519 signature. Keys are 32 bytes in Base64.
struct ScriptPackage {
  enum class Kind : uint8_t { Scripts = 1, Patch };
  struct Source {
    std::string name, text;
  };
  Kind kind = Kind::Scripts;
  int32_t version = 0;
  std::vector<Source> sources;  // in the order in which they run

  std::string Sign(std::string_view private_key) const;
  // Checks the signature before it parses anything. Throws GameError with the reason.
  static ScriptPackage Verify(std::string_view bytes, std::string_view public_key);
  // For the package that was installed with the program, and is trusted as the program is.
  static ScriptPackage ReadTrusted(std::string_view bytes);
};

std::string NewPrivateKey();
std::string PublicKeyOf(std::string_view private_key);

// Assets that newer content may replace.
inline constexpr char kScriptsAsset[] = "scripts.bytes";
inline constexpr char kPatchAsset[] = "patch.bytes";
// Files among the installed settings, which no download replaces.
inline constexpr char kShippedScriptsFile[] = "ShippedScripts.bytes";
inline constexpr char kScriptKeyFile[] = "ScriptKey.txt";

}  // namespace game
