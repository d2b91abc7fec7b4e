/*
 * Reads and changes single entries of an INI file, which is loaded anew for each call. Both
 * directions look up the section and key with FindInIni(); writing then replaces the line found,
 * or adds one at the place it reports, and writes the whole file back.
 */
#include "core/config_ini.h"

#include "core/split.h"
#include "core/strings/editing.h"
#include "engine/base/log.h"
#include "engine/files.h"
#include "engine/text.h"

namespace game {
namespace {

// Where a key stands in the lines of a file, or would have to be added.
struct IniPlace {
  std::optional<size_t> line;         // of the key
  std::optional<size_t> section_end;  // behind its last line that is not empty; null without the section
};

bool IsSameName(std::string_view written, std::string_view name) {
  written = TrimBlanks(written);
  return written.size() == name.size() && StringUtility::startWith(written, name, false);
}

IniPlace FindInIni(const std::vector<std::string_view>& lines, std::string_view section,
                   std::string_view key) {
  IniPlace place;
  for (size_t i = 0; i < lines.size() && !place.line; ++i) {
    const std::string_view line = TrimBlanks(lines[i]);
    if (line.starts_with('[')) {
      // The next header ends the search, so a second section of the same name is not looked at.
      if (place.section_end) break;
      // Without a "]" the count stays huge, and the rest of the line is the name.
      if (IsSameName(line.substr(1, line.find(']') - 1), section)) place.section_end = i + 1;
    } else if (place.section_end && !line.empty()) {
      // For "[a]", "x=1", "" and "[b]" this ends at 2, so a new key of "a" goes before the empty
      // line.
      place.section_end = i + 1;
      const size_t sign = line.find('=');
      if (sign != line.npos && IsSameName(line.substr(0, sign), key)) place.line = i;
    }
  }
  return place;
}

}  // namespace

bool ConfigIni::FileThere() const { return FileExists(path_); }

std::string ConfigIni::ReadIniContent(std::string_view section, std::string_view key) const {
  constexpr size_t kMaxLength = 254;
  const std::string text = ReadText(path_).value_or("");
  const auto lines = SplitLines(text);
  const auto found = FindInIni(lines, section, key).line;
  if (!found) return {};
  // Cut at the first "=", so the value may contain others.
  return std::string(CutText(TrimBlanks(lines[*found].substr(lines[*found].find('=') + 1)), 0, kMaxLength));
}

bool ConfigIni::WriteIniContent(std::string_view section, std::string_view key,
                                std::string_view value) const {
  const std::string header = Join("[", section, "]"), entry = Join(key, "=", value);
  // A line end inside a name or value would split the entry into lines of their own.
  if ((header + entry).find_first_of("\r\n") != entry.npos) return false;
  const auto text = ReadText(path_);
  // A file that exists but can't be read must not be replaced by one that holds just this entry.
  if (!text && FileThere()) return false;
  auto lines = text ? SplitLines(*text) : std::vector<std::string_view>();
  const IniPlace place = FindInIni(lines, section, key);
  if (place.line) {
    // The lines are views, so `text`, `header` and `entry` have to live until the file is put
    // together.
    lines[*place.line] = entry;
  } else if (place.section_end) {
    lines.insert(lines.begin() + *place.section_end, entry);
  } else {
    lines.insert(lines.end(), {header, entry});
  }
  std::string written;
  for (const std::string_view line : lines) written.append(line) += '\n';
  return WriteFile(path_, written);
}

}  // namespace game
