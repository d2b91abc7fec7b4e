#include "text_packer.h"

#include "engine/base/error.h"
#include "engine/files.h"

namespace game {

Dictionary ReadTexts(const std::filesystem::path& folder) {
  Dictionary texts, topics;
  if (!std::filesystem::exists(folder)) return texts;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (entry.path().extension() != ".txt") continue;
    const std::string file = entry.path().string();
    const auto lines = ReadFile(entry.path());
    if (!lines) throw GameError(Join("cannot read ", file));
    for (const auto& [key, text] : ReadDictionary(*lines)) {
      if (texts.emplace(key, text).first->second != text) {
        throw GameError(Join("the key ", key, " has different texts in ", topics[key], " and ", file));
      }
      topics[key] = file;
    }
  }
  return texts;
}

std::filesystem::path EnglishTextsFor(const std::filesystem::path& folder) {
  const bool startup = folder.filename().string().ends_with("_GameUpdate");
  return folder.parent_path() / (startup ? "English_GameUpdate" : "English");
}

std::string PackTexts(const std::filesystem::path& folder) {
  Dictionary texts = ReadTexts(folder);
  texts.merge(ReadTexts(EnglishTextsFor(folder)));
  std::string lines;
  for (const auto& [key, text] : texts) {
    lines += key + " = ";
    for (const char& letter : text) lines += letter == '\n' ? "\\n" : std::string_view(&letter, 1);
    lines += '\n';
  }
  return lines;
}

}  // namespace game
