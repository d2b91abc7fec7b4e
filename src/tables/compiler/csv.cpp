/*
 * Turns CSV text into lines of cells and back. A reader eats the text from the front and counts
 * lines on the way, so that lines and errors carry their place in the text. Reading without
 * numbers is the numbered reading with the numbers thrown away. The writer puts a cell in quotes
 * where it holds a comma, a quote or a line end.
 */
#include "tables/compiler/csv.h"

#include <algorithm>

#include "engine/base/error.h"

namespace game {
namespace {

class CsvReader {
 public:
  explicit CsvReader(std::string_view text) : rest_(text) {
    Take("\uFEFF");  // spreadsheets put it there
  }

  bool AtEnd() const { return rest_.empty(); }

  NumberedCsvLine ReadLine() {
    // The number is taken before the cells are read, because a quoted cell with line ends in it
    // moves line_ on.
    NumberedCsvLine line{line_, {}};
    do {
      line.cells.push_back(Take("\"") ? QuotedCell() : PlainCell());
    } while (Take(","));
    // The last line may lack its line end. "\r\n" is tried before "\r", or one line end would
    // count as two.
    if (!AtEnd() && !Take("\r\n") && !Take("\n") && !Take("\r")) {
      throw GameError(Join("line ", line_, ": text follows a closing quote"));
    }
    ++line_;
    return line;
  }

 private:
  bool Take(std::string_view start) {
    if (!rest_.starts_with(start)) return false;
    rest_.remove_prefix(start.size());
    return true;
  }

  std::string PlainCell() {
    std::string cell(rest_.substr(0, rest_.find_first_of(",\r\n")));
    rest_.remove_prefix(cell.size());
    return cell;
  }

  std::string QuotedCell() {
    std::string cell;
    // A quote followed by another one adds a single quote and goes on: "a""b" is read as a, then a
    // quote, then b.
    for (;; cell += '"') {
      const size_t quote = rest_.find('"');
      if (quote == std::string_view::npos) throw GameError(Join("line ", line_, ": a quote is never closed"));
      cell += rest_.substr(0, quote);
      rest_.remove_prefix(quote + 1);
      if (!Take("\"")) break;
    }
    line_ += static_cast<int>(std::ranges::count(cell, '\n'));
    return cell;
  }

  std::string_view rest_;
  int line_ = 1;
};

}  // namespace

std::vector<NumberedCsvLine> ReadNumberedCsv(std::string_view text) {
  std::vector<NumberedCsvLine> lines;
  for (CsvReader reader(text); !reader.AtEnd();) {
    NumberedCsvLine line = reader.ReadLine();
    if (!std::ranges::all_of(line.cells, &std::string::empty)) lines.push_back(std::move(line));
  }
  return lines;
}

std::vector<CsvLine> ReadCsv(std::string_view text) {
  std::vector<CsvLine> lines;
  for (NumberedCsvLine& line : ReadNumberedCsv(text)) lines.push_back(std::move(line.cells));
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
