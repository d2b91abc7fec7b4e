#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "engine/package_writer.h"

namespace game {

// The private key that signs scripts: in the file that SCRIPT_KEY_FILE names, or else beside the folder
// `out`, where a developer's is made at the first use.
std::string ScriptSigningKey(const std::filesystem::path& out);

// The signed assets from the files of content/scripts, by their paths there: version.txt, the scripts, and
// those of a patch in patch/. Writes the shipped package and the public key into `out`.
std::vector<PackedFile> PackScripts(const std::map<std::string, std::filesystem::path>& files,
                                    const std::filesystem::path& out);

}  // namespace game
