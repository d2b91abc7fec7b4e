#pragma once

#include <filesystem>
#include <string>

#include "core/dictionary.h"

namespace game {

// The texts of all topics in one folder of content/texts. Throws GameError for a key with two different
// texts.
Dictionary ReadTexts(const std::filesystem::path& folder);

// The English folder that stands in for texts which this one lacks.
std::filesystem::path EnglishTextsFor(const std::filesystem::path& folder);

// The one file that the game reads for the folder.
std::string PackTexts(const std::filesystem::path& folder);

}  // namespace game
