/*
 * Turns the text list of content files into entries and back. ReadFrom adds one entry per line
 * until it meets the marked line, whose Base64 block holds two name lists for each package. The
 * block names no owners: the lists belong to the non-raw entries in the order of bundles_, so
 * Write and ReadFrom must walk that vector alike. Entries are shared objects, and the name index
 * holds views and plain pointers into them. A GameError thrown below ReadFrom leaves it with the
 * line number in front.
 */
#include "resources/bundle_map.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "core/base64.h"
#include "engine/base/error.h"

namespace game {
namespace {

// Reads counts and texts of the binary line; nothing is allocated beyond the bytes that are left.
class BlockReader {
 public:
  // Holds a view only, so the decoded block must outlive the reader. The names it returns are
  // copies.
  explicit BlockReader(std::string_view bytes) : left_(bytes) {}

  std::vector<std::string> Names() {
    std::vector<std::string> names;
    const int32_t count = Int32();
    if (count <= 0) return names;
    // A name takes at least the one byte of its length, so a count above the bytes left cannot be
    // true. Refusing it here keeps a damaged count from reserving huge memory.
    if (static_cast<size_t>(count) > left_.size()) throw GameError(Join(count, " names announced"));
    names.reserve(static_cast<size_t>(count));
    for (int32_t i = 0; i < count; ++i) names.emplace_back(Take(Length()));
    return names;
  }

 private:
  int32_t Int32() {
    uint32_t value = 0;
    const std::string_view bytes = Take(4);
    // The lowest byte comes first: 01 02 00 00 gives 1 + 2 * 256 = 513. The step through uint8_t
    // matters, since a char may be signed and a byte above 127 would then fill the upper bits with
    // ones.
    for (size_t i = 0; i < 4; ++i) value |= static_cast<uint32_t>(static_cast<uint8_t>(bytes[i])) << 8 * i;
    return static_cast<int32_t>(value);
  }
  // Seven bits a byte, the lowest first; the top bit says that another byte follows.
  size_t Length() {
    size_t length = 0;
    for (int shift = 0; shift < 35; shift += 7) {
      const auto byte = static_cast<uint8_t>(Take(1)[0]);
      // The bytes AC 02 give 44 + (2 << 7) = 300.
      length |= static_cast<size_t>(byte & 127) << shift;
      if (byte < 128) return length;
    }
    throw GameError("a length of more than five bytes");
  }
  std::string_view Take(size_t count) {
    // Callers index into the result without looking at its size; substr alone would quietly return
    // fewer bytes.
    if (count > left_.size()) throw GameError("the list of assets ends early");
    const std::string_view taken = left_.substr(0, count);
    left_.remove_prefix(count);
    return taken;
  }

  std::string_view left_;
};

// A count of four bytes, then each name behind its length, which takes seven bits of a byte.
void WriteNames(std::string& out, const std::vector<std::string>& names) {
  for (size_t shift = 0; shift < 32; shift += 8) out += static_cast<char>(names.size() >> shift);
  for (const std::string& name : names) {
    size_t length = name.size();
    // The reverse of Length(): 300 goes out as AC, its low seven bits with the top bit set, then
    // as 02.
    for (; length > 127; length >>= 7) out += static_cast<char>(length | 128);
    out += static_cast<char>(length);
    out += name;
  }
}

int32_t ReadSize(std::string_view text) {
  constexpr std::string_view kBlanks = " \t";
  // For text of blanks only, begin becomes the size and the substring is empty, which from_chars
  // then refuses.
  const size_t begin = std::min(text.find_first_not_of(kBlanks), text.size());
  text = text.substr(begin, text.find_last_not_of(kBlanks) + 1 - begin);
  // from_chars takes a minus but no plus.
  if (text.starts_with('+')) text.remove_prefix(1);
  int32_t size = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), size);
  // Refuses a number that does not fit, such as 3000000000, and one with something behind it, such
  // as "12kb", where end stops early.
  if (error != std::errc() || end != text.data() + text.size() || size < 0)
    throw GameError(Join("\"", text, "\" is no file size"));
  return size;
}

std::shared_ptr<BundleMapItem> ReadMeta(std::string_view line) {
  std::array<std::string_view, 5> fields;
  for (size_t i = 0; i < fields.size(); ++i) {
    const size_t end = std::min(line.find(':'), line.size());
    // The first four fields need a colon behind them. The fifth ends at the next colon or with the
    // line, and what follows it is ignored.
    if (end == line.size() && i + 1 < fields.size()) throw GameError("fewer than five fields");
    fields[i] = line.substr(0, end);
    line.remove_prefix(std::min(end + 1, line.size()));
  }
  auto item = std::make_shared<BundleMapItem>();
  item->Name = fields[0];
  item->FinalName = fields[1];
  item->Size = ReadSize(fields[2]);
  item->MD5 = fields[3];
  // Anything but exactly "1" makes a package, for which ReadFrom then expects two lists in the
  // block.
  item->IsRaw = fields[4] == "1";
  if (!StaysInFolder(item->FinalName))
    throw GameError(Join("\"", item->FinalName, "\" is no file name inside the folder"));
  return item;
}

}  // namespace

bool StaysInFolder(std::string_view name) {
  // The length is given because the third character is a zero, which would otherwise end the
  // literal.
  if (name.empty() || name.front() == '/' || name.find_first_of(std::string_view("\\:\0", 3)) != name.npos)
    return false;
  while (!name.empty()) {
    const size_t end = std::min(name.find('/'), name.size());
    const std::string_view step = name.substr(0, end);
    if (step.empty() || step == "." || step == "..") return false;
    name.remove_prefix(end);
    // Refuses a slash at the end: for "a/" the next line would leave nothing, and the loop would
    // end as if the name were "a".
    if (name == "/") return false;
    if (!name.empty()) name.remove_prefix(1);
  }
  return true;
}

void BundleMap::ReadFrom(std::string_view text, Lists lists) {
  // The UTF-8 byte order mark would otherwise become part of the first entry's name.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  for (int line_number = 1; !text.empty(); ++line_number) {
    // A line ends with a line feed, a carriage return, or both.
    std::string_view line = text.substr(0, text.find('\n'));
    line = line.substr(0, line.find('\r'));
    const size_t end = line.size();
    // For "ab\r\ncd" end is 2 and four characters go, which leaves "cd". The limit serves a last
    // line without any ending.
    text.remove_prefix(std::min(end + (text.substr(end).starts_with("\r\n") ? 2 : 1), text.size()));
    // An empty line ends the map, whatever comes after it.
    if (line.empty()) return;
    try {
      if (!line.starts_with(BUNDLE_INFO_PREFIX)) {
        Add(ReadMeta(line));
        continue;
      }
      if (lists == Lists::Skip) return;
      // One character after the mark is skipped, whatever it is.
      const std::string block = FromBase64(line.substr(std::min(BUNDLE_INFO_PREFIX.size() + 1, line.size())));
      BlockReader reader(block);
      // Pairs lists and packages by position alone, so it presumes that the map held no packages
      // before this text.
      for (const auto& item : bundles_) {
        if (item->IsRaw) continue;
        item->Assets = reader.Names();
        item->Dependencies = reader.Names();
      }
      // Reached only when all names were read; a block that ends early leaves the flag unset.
      has_lists_ = true;
      return;
    } catch (const GameError& error) {
      throw GameError(Join("content map, line ", line_number, ": ", error.what()));
    }
  }
}

bool BundleMap::IsWhole() const {
  // Raw files have no lists to miss, so a map of raw files alone is whole, and so is an empty one.
  // A map with packages read with Lists::Skip is not.
  return has_lists_ || std::ranges::all_of(bundles_, [](const auto& item) { return item->IsRaw; });
}

std::string BundleMap::Write() const {
  std::string text, block;
  for (const auto& item : bundles_) {
    text += Join(item->Name, ":", item->FinalName, ":", item->Size, ":", item->MD5, ":", item->IsRaw, "\n");
    if (item->IsRaw) continue;
    WriteNames(block, item->Assets);
    WriteNames(block, item->Dependencies);
  }
  // The colon is the one character that ReadFrom skips behind the mark.
  return text + std::string(BUNDLE_INFO_PREFIX) + ":" + ToBase64(block) + "\n";
}

void BundleMap::Add(std::shared_ptr<BundleMapItem> item) {
  // Assigning would keep the old entry's text as key.
  by_name_.erase(item->Name);
  // The key is a view of the item's own name, so that name must not change from here on. An older
  // entry of the same name stays in bundles_ and is merely no longer found.
  by_name_.emplace(item->Name, item.get());
  bundles_.push_back(std::move(item));
}

void BundleMap::AppendBundMap(const BundleMap& append) {
  for (const auto& item : append.bundles_) {
    // The item itself is shared, not copied: a later change to it shows in both maps.
    if (!by_name_.contains(item->Name)) Add(item);
  }
}

const BundleMapItem* BundleMap::BundleMapItemFromName(std::string_view name) const {
  const auto found = by_name_.find(name);
  return found == by_name_.end() ? nullptr : found->second;
}

}  // namespace game
