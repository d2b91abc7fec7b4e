#include <algorithm>
#include <bit>
#include <cstring>
#include <new>

#include "engine/text.h"
#include "tables/arena.h"
#include "tables/table.h"
#include "tables/text.h"

namespace game {
namespace {

static_assert(std::endian::native == std::endian::little, "numbers are copied from the asset as they lie");

size_t FixedSize(ColumnType type) {
  switch (type) {
    case ColumnType::Int:
    case ColumnType::Float: return 4;
    case ColumnType::Long:
    case ColumnType::Double: return 8;
    default: return 0;
  }
}

// One thing to do for every row. Numbers that lie side by side in the asset and in the struct are one copy.
struct Step {
  const Column* column;
  size_t offset;
  size_t copied;  // bytes; 0 for what must be decoded
};

std::vector<Step> Plan(std::span<const Column> columns) {
  std::vector<Step> steps;
  for (const Column& column : columns) {
    const size_t size = FixedSize(column.type);
    if (size && !steps.empty() && steps.back().copied &&
        steps.back().offset + steps.back().copied == column.offset) {
      steps.back().copied += size;
    } else {
      steps.push_back({&column, column.offset, size});
    }
  }
  return steps;
}

// What lies between `at` and `end` is still to be read; every function returns where it stopped. The place is
// passed on by value, because a member would be read again after every write into a row.
struct Decoder {
  const char* end;
  Arena& arena;

  const char* Need(const char* at, size_t size) const {
    if (size > static_cast<size_t>(end - at)) throw GameError("the asset ends here");
    return at;
  }

  const char* Copy(const char* at, std::byte* to, size_t size) const {
    Need(at, size);
    const char* stop = at + size;
    for (; size >= 16; size -= 16, at += 16, to += 16) std::memcpy(to, at, 16);
    for (; size >= 4; size -= 4, at += 4, to += 4) std::memcpy(to, at, 4);
    return stop;
  }

  // A short text of ASCII, which most are; null for any other.
  const char* PlainText(const char* at, std::byte* to) const {
    // Eight letters are looked at together, also beyond the text's end. A letter with its top bit set is no
    // ASCII.
    if (end - at < 0x80 + 8) return nullptr;
    const auto size = static_cast<uint8_t>(*at++);
    if (size >= 0x80) return nullptr;
    uint64_t seen = 0;
    for (size_t i = 0; i < size; i += 8) {
      uint64_t letters;
      std::memcpy(&letters, at + i, 8);
      if (size - i < 8) letters &= (uint64_t{1} << (size - i) * 8) - 1;
      seen |= letters;
    }
    if (seen & 0x8080808080808080u) return nullptr;
    new (to) std::string_view(at, size);
    return at + size;
  }

  const char* Decode(const char* at, ColumnType type, std::byte* to) const {
    if (type == ColumnType::Bool) {
      new (to) bool(*Need(at, 1) != 0);
      return at + 1;
    }
    size_t size;
    at = TextSize(at, size);
    if (size > static_cast<size_t>(end - at)) {
      throw GameError(Join("a text of ", size, " bytes where ", end - at, " are left"));
    }
    const std::string_view text = CleanUtf8({at, size}, arena);
    switch (type) {
      case ColumnType::Ints: new (to) std::span(List<int32_t>(text, ParseNumber<int32_t>)); break;
      case ColumnType::Floats: new (to) std::span(List<float>(text, ParseNumber<float>)); break;
      case ColumnType::Texts:
        new (to) std::span(List<std::string_view>(text, [](auto piece) { return std::optional(piece); }));
        break;
      default: new (to) std::string_view(text);
    }
    return at + size;
  }

  // Seven bits a byte, the lowest first; the top bit says that another byte follows.
  const char* TextSize(const char* at, size_t& size) const {
    size = 0;
    for (int shift = 0; shift < 35; shift += 7) {
      const auto byte = static_cast<uint8_t>(*Need(at, 1));
      ++at;
      size |= static_cast<size_t>(byte & 0x7F) << shift;
      if (byte < 0x80) return at;
    }
    throw GameError("the length of a text never ends");
  }

  template <class T>
  std::span<const T> List(std::string_view text, auto parse) const {
    if (text.empty()) return {};
    const auto list = arena.Take<T>(static_cast<size_t>(std::ranges::count(text, ',')) + 1);
    for (T& item : list) {
      const std::string_view piece = text.substr(0, text.find(','));
      const std::optional<T> value = parse(piece);
      if (!value) throw GameError(Join("\"", piece, "\" is no number"));
      new (&item) T(*value);
      text.remove_prefix(std::min(piece.size() + 1, text.size()));
    }
    return list;
  }
};

}  // namespace

Rows Table::Read(std::string_view bytes, Arena& arena) const {
  const std::vector<Step> steps = Plan(columns_);
  size_t least = 0;  // bytes of the shortest possible row
  for (const Step& step : steps) least += step.copied ? step.copied : 1;

  const Decoder decoder{bytes.data() + bytes.size(), arena};
  const char* at = bytes.data();
  Rows rows;
  const Column* column = nullptr;
  size_t row = 0;
  try {
    int32_t count;
    at = decoder.Copy(at, reinterpret_cast<std::byte*>(&count), sizeof count);
    const auto left = static_cast<size_t>(decoder.end - at);
    if (count < 0 || static_cast<size_t>(count) > left / least) {
      throw GameError(Join(count, " rows cannot lie in ", left, " bytes"));
    }
    rows.count = static_cast<size_t>(count);
    rows.first = static_cast<std::byte*>(arena.Take(rows.count * row_size_, alignof(std::max_align_t)));
    for (std::byte* to = rows.first; row < rows.count; ++row, to += row_size_) {
      for (const Step& step : steps) {
        column = step.column;
        std::byte* const field = to + step.offset;
        if (step.copied) {
          at = decoder.Copy(at, field, step.copied);
          continue;
        }
        const char* next = nullptr;
        if (column->type == ColumnType::Text) next = decoder.PlainText(at, field);
        at = next ? next : decoder.Decode(at, column->type, field);
      }
    }
  } catch (const GameError& error) {
    if (!column) throw GameError(Join(name_, ": ", error.what()));
    throw GameError(Join(name_, " row ", row + 1, ", ", column->name, ": ", error.what()));
  }
  return rows;
}

}  // namespace game
