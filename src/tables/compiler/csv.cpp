#include "tables/compiler/csv.h"

#include "engine/base/error.h"

namespace game {

std::vector<CsvLine> ReadCsv(std::string_view text) {
  if (text.starts_with("\uFEFF")) text.remove_prefix(3);  // spreadsheets put it there
  std::vector<CsvLine> lines;
  CsvLine line;
  std::string cell;
  bool quoted = false;
  const auto end_line = [&] {
    if (line.empty() && cell.empty()) return;  // a blank line
    line.push_back(std::move(cell));
    lines.push_back(std::move(line));
    line.clear();
    cell.clear();
  };
  for (size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (c == '"') {
      if (quoted && i + 1 < text.size() && text[i + 1] == '"') {
        cell += text[++i];
      } else {
        quoted = !quoted;
      }
    } else if (quoted || (c != ',' && c != '\n' && c != '\r')) {
      cell += c;
    } else if (c == ',') {
      line.push_back(std::move(cell));
      cell.clear();
    } else if (c == '\n') {
      end_line();
    }
  }
  if (quoted) throw GameError(Join("line ", lines.size() + 1, ": a quote is never closed"));
  end_line();
  return lines;
}

std::string WriteCsv(const std::vector<CsvLine>& lines) {
  std::string text;
  for (const CsvLine& line : lines) {
    for (size_t i = 0; i < line.size(); ++i) {
      if (i) text += ',';
      if (line[i].find_first_of(",\"\n\r") == std::string::npos) {
        text += line[i];
        continue;
      }
      text += '"';
      for (const char c : line[i]) text.append(c == '"' ? 2 : 1, c);
      text += '"';
    }
    text += '\n';
  }
  return text;
}

}  // namespace game
