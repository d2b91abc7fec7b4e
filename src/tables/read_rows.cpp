#include <bit>
#include <cstring>
#include <new>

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

class Reader {
 public:
  Reader(std::string_view bytes, Arena& arena) : at_(bytes.data()), end_(at_ + bytes.size()), arena_(arena) {}

  size_t Left() const { return static_cast<size_t>(end_ - at_); }

  void Copy(std::byte* to, size_t size) {
    if (size > Left()) throw GameError("the asset ends here");
    std::memcpy(to, at_, size);
    at_ += size;
  }

  void Decode(ColumnType type, std::byte* to) {
    if (type == ColumnType::Bool) {
      Copy(to, 1);
      *to = std::byte{*to != std::byte{0}};
      return;
    }
    const std::string_view text = Text();
    switch (type) {
      case ColumnType::Ints: new (to) std::span(List<int32_t>(text, ParseInt)); break;
      case ColumnType::Floats: new (to) std::span(List<float>(text, ParseFloat)); break;
      case ColumnType::Texts:
        new (to) std::span(List<std::string_view>(text, [](auto piece) { return std::optional(piece); }));
        break;
      default: new (to) std::string_view(text);
    }
  }

 private:
  std::string_view Text() {
    const size_t size = TextSize();
    if (size > Left()) throw GameError(Join("a text of ", size, " bytes where ", Left(), " are left"));
    const std::string_view text(at_, size);
    at_ += size;
    return CleanUtf8(text, arena_);
  }

  // Seven bits a byte, the lowest first; the top bit says that another byte follows.
  size_t TextSize() {
    uint64_t size = 0;
    for (int shift = 0; shift < 35; shift += 7) {
      if (at_ == end_) throw GameError("the asset ends here");
      const auto byte = static_cast<uint8_t>(*at_++);
      size |= static_cast<uint64_t>(byte & 0x7F) << shift;
      if (byte < 0x80) return size;
    }
    throw GameError("the length of a text never ends");
  }

  template <class T>
  std::span<const T> List(std::string_view text, auto parse) {
    if (text.empty()) return {};
    const auto list = arena_.Take<T>(static_cast<size_t>(std::count(text.begin(), text.end(), ',')) + 1);
    for (T& item : list) {
      const std::string_view piece = text.substr(0, text.find(','));
      const std::optional<T> value = parse(piece);
      if (!value) throw GameError(Join("\"", piece, "\" is no number"));
      new (&item) T(*value);
      text.remove_prefix(std::min(piece.size() + 1, text.size()));
    }
    return list;
  }

  const char* at_;
  const char* end_;
  Arena& arena_;
};

}  // namespace

Rows Table::Read(std::string_view bytes) const {
  const std::vector<Step> steps = Plan(columns_);
  Arena arena;
  Reader reader(bytes, arena);
  Rows rows;
  const Column* column = nullptr;
  size_t row = 0;
  try {
    int32_t count;
    reader.Copy(reinterpret_cast<std::byte*>(&count), sizeof count);
    size_t least = 0;  // bytes of the shortest possible row
    for (const Step& step : steps) least += step.copied ? step.copied : 1;
    if (count < 0 || static_cast<size_t>(count) > reader.Left() / least) {
      throw GameError(Join(count, " rows cannot lie in ", reader.Left(), " bytes"));
    }
    rows.count = static_cast<size_t>(count);
    rows.first = static_cast<std::byte*>(arena.Take(rows.count * row_size_, alignof(std::max_align_t)));
    for (std::byte* at = rows.first; row < rows.count; ++row, at += row_size_) {
      for (const Step& step : steps) {
        column = step.column;
        if (step.copied) {
          reader.Copy(at + step.offset, step.copied);
        } else {
          reader.Decode(column->type, at + step.offset);
        }
      }
    }
  } catch (const GameError& error) {
    if (!column) throw GameError(Join(name_, ": ", error.what()));
    throw GameError(Join(name_, " row ", row + 1, ", ", column->name, ": ", error.what()));
  }
  Lasting().Join(std::move(arena));
  return rows;
}

}  // namespace game
