/*
 * Searches and edits byte strings. Comparisons that may ignore case work on folded copies, whose
 * positions and lengths are those of the originals, so results can be applied to the original
 * text. Most edits build a new string, while removeLast and insertNumberComma change theirs in
 * place. The keep functions filter out the characters of a number, and the number readers in
 * parsing.cpp build on them.
 */
#include "core/strings/editing.h"

#include <algorithm>

#include "core/strings/parsing.h"
#include "engine/base/error.h"
#include "engine/text.h"

namespace game::StringUtility {
namespace {

constexpr Text kDecimalDigits = "0123456789";

// Changes single bytes and never the length; with `sensitive` set it is a plain copy.
std::string Folded(Text text, bool sensitive) {
  std::string folded(text);
  for (char& c : folded) c = !sensitive && c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
  return folded;
}

int32_t Position(size_t found) { return found == Text::npos ? -1 : static_cast<int32_t>(found); }

}  // namespace

bool startWith(Text oriString, Text pattern, bool sensitive) {
  return Folded(oriString, sensitive).starts_with(Folded(pattern, sensitive));
}

bool endWith(Text oriString, Text pattern, bool sensitive) {
  return Folded(oriString, sensitive).ends_with(Folded(pattern, sensitive));
}

int32_t findFirstSubstr(Text res, Text pattern, int32_t startPos, bool returnEndIndex, bool sensitive) {
  const auto start = static_cast<size_t>(std::max(startPos, 0));
  const size_t found = Folded(res, sensitive).find(Folded(pattern, sensitive), start);
  // npos is the largest size_t, so this comparison covers "not found" as well as an empty pattern
  // matched at the very end. Finding "bc" in "abcabc" gives 1, or 3 with `returnEndIndex`.
  return found >= res.size() ? -1 : Position(found + (returnEndIndex ? pattern.size() : 0));
}

int32_t findLastSubstr(Text res, Text pattern, bool sensitive, int32_t startPos) {
  const int32_t found = Position(Folded(res, sensitive).rfind(Folded(pattern, sensitive)));
  // `startPos` does not steer the search; it only rejects a last match that begins before it.
  return found >= startPos ? found : -1;
}

// Entry j tells which pattern index to try next after a mismatch at j; -1 means to move on in the
// text and begin the pattern anew. "abab" gives -1, 0, -1, 0.
std::vector<int32_t> generateNextIndex(Text pattern) {
  std::vector<int32_t> next(pattern.size(), -1);
  for (int32_t j = 0, k = -1; j + 1 < std::ssize(pattern);) {
    if (k == -1 || pattern[j] == pattern[k]) {
      ++j, ++k;
      // Where both characters are equal, falling back to k would fail on the same text character
      // again, so the entry of k is taken over.
      next[j] = pattern[j] == pattern[k] ? next[k] : k;
    } else {
      k = next[k];
    }
  }
  return next;
}

int32_t KMPSearch(Text str, Text pattern, std::span<const int32_t> nextIndex) {
  if (pattern.empty()) return -1;
  // A table of another size, such as the empty default, is replaced by a fresh one. A table of the
  // right size is used unchecked, so it must come from the same pattern.
  if (nextIndex.size() != pattern.size()) return KMPSearch(str, pattern, generateNextIndex(pattern));
  int32_t i = 0, j = 0;
  // The signed sizes matter: j may be -1, which would turn into a huge number beside an unsigned
  // size.
  while (i < std::ssize(str) && j < std::ssize(pattern)) {
    if (j == -1 || str[i] == pattern[j]) {
      ++i, ++j;
    } else {
      j = nextIndex[j];
    }
  }
  return j == std::ssize(pattern) ? i - j : -1;
}

int32_t getFirstNumberPos(Text str) { return Position(str.find_first_of(kDecimalDigits)); }
int32_t getLastNonDigitPos(Text str) { return Position(str.find_last_not_of(kDecimalDigits)); }
std::string getNotNumberSubString(Text str) {
  // With digits only, the position is -1 and the + 1 makes it an empty result.
  return std::string(str.substr(0, getLastNonDigitPos(str) + 1));
}

int32_t getLastNumber(Text str) {
  // "abc12" has its last non-digit at 2, so "12" is read. An empty text gives -1, like one of
  // digits only.
  const int32_t last = getLastNonDigitPos(str);
  return last < 0 ? -1 : stringToInt(str.substr(last + 1));
}

std::string format(Text format, const std::vector<Text>& args) {
  std::string text(format);
  for (size_t i = 0;; ++i) {
    const std::string placeholder = Join("{", i, "}");
    // Tested before the argument count, so surplus arguments are ignored.
    if (text.find(placeholder) == text.npos) return text;
    if (i == args.size()) throw GameError(Join("no argument for ", placeholder));
    text = replaceAll(text, placeholder, args[i]);
  }
}

std::string replace(Text str, size_t begin, size_t end, Text reStr) {
  return Join(str.substr(0, begin), reStr, str.substr(std::min(end, str.size())));
}

std::string replaceAll(Text str, Text key, Text newWords) {
  std::string text;
  // The search goes on behind each match and never looks at inserted words, so replacing "a" by
  // "aa" ends. An empty key would be found at 0 forever, hence the test.
  for (size_t found; !key.empty() && (found = str.find(key)) != str.npos;) {
    text.append(str.substr(0, found)).append(newWords);
    str.remove_prefix(found + key.size());
  }
  return text.append(str);
}

std::string removeEndString(Text originStr, Text endString, bool sensitive) {
  // The folded texts are as long as the originals, so the pattern's size fits even when the case
  // differs.
  if (endWith(originStr, endString, sensitive)) originStr.remove_suffix(endString.size());
  return std::string(originStr);
}

std::string removeStartString(Text originStr, Text startString, bool sensitive) {
  if (startWith(originStr, startString, sensitive)) originStr.remove_prefix(startString.size());
  return std::string(originStr);
}

void removeLast(std::string& stream, char key) {
  if (const size_t found = stream.rfind(key); found != stream.npos) stream.erase(found, 1);
}

void insertNumberComma(std::string& str) {
  const size_t sign = str.starts_with('-') ? 1 : 0;
  // Works from the back, so that an insertion does not shift the positions still to come.
  // "-1234567" becomes "-1234,567", then "-1,234,567"; counting the sign keeps "-123" from
  // becoming "-,123".
  for (size_t end = str.size(); end > sign + 3; end -= 3) str.insert(end - 3, ",");
}

// Goes by whole characters and not by bytes, so one of several bytes is kept or dropped as a unit.
std::string keepOnly(Text str, Text valid) {
  std::string kept;
  while (!str.empty()) {
    std::string character;
    AppendCharacter(character, NextCharacter(str));
    if (valid.find(character) != valid.npos) kept += character;
  }
  return kept;
}

// Each of these three widens the set of the one before. Only the kind of character counts, not its
// place: keepIntCharacters leaves "1-2" as it is.
std::string keepUIntCharacters(Text str, Text valid) { return keepOnly(str, Join(kDecimalDigits, valid)); }
std::string keepIntCharacters(Text str, Text valid) { return keepUIntCharacters(str, Join("-", valid)); }
std::string keepFloatCharacters(Text str, Text valid) { return keepIntCharacters(str, Join(".", valid)); }

std::string checkNickName(Text name, QuerySigns signs) {
  if (signs == QuerySigns::Removed) return removeAll(removeAll(name, "&"), "\\");
  // The second pass looks for backslashes only, so it leaves the percent sign of "%26" alone.
  return replaceAll(replaceAll(name, "&", "%26"), "\\", "%5C%5C");
}

std::string colorString(Text color, Text str) {
  return str.empty() ? "" : Join("<color=#", color, ">", str, "</color>");
}

}  // namespace game::StringUtility
