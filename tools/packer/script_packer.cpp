#include "script_packer.h"

#include <cstdlib>

#include "core/script_package.h"
#include "engine/base/error.h"
#include "engine/files.h"
#include "engine/text.h"

namespace game {

std::string ScriptSigningKey(const Path& out) {
  const char* named = std::getenv("SCRIPT_KEY_FILE");
  const Path file = named ? Path(named) : std::filesystem::absolute(out / "").parent_path().concat(".key");
  if (!named && !FileExists(file)) WriteFile(file, NewPrivateKey(), Readers::OwnerOnly);
  const auto key = ReadFile(file);
  if (!key) throw GameError(Join("cannot read the signing key ", file.string()));
  return *key;
}

std::vector<PackedFile> PackScripts(const std::map<std::string, Path>& files, const Path& out) {
  const auto stated = files.find("version.txt");
  const auto version =
      stated == files.end() ? std::nullopt : ParseNumber<int32_t>(ReadText(stated->second).value_or(""));
  if (!version) throw GameError("scripts/version.txt holds no version number");
  ScriptPackage scripts{ScriptPackage::Kind::Scripts, *version, {}},
      patch{ScriptPackage::Kind::Patch, *version, {}};
  for (const auto& [name, file] : files) {
    if (name.ends_with(".lua"))
      (name.starts_with("patch/") ? patch : scripts).sources.push_back({name, ReadText(file).value()});
  }
  const std::string key = ScriptSigningKey(out);
  std::vector<PackedFile> assets = {{kScriptsAsset, scripts.Sign(key)}};
  if (!WriteFile(out / kShippedScriptsFile, scripts.Sign(key)) ||
      !WriteFile(out / kScriptKeyFile, PublicKeyOf(key)))
    throw GameError("cannot write the shipped scripts");
  if (!patch.sources.empty()) assets.push_back({kPatchAsset, patch.Sign(key)});
  return assets;
}

}  // namespace game
