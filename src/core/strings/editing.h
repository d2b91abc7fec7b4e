#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Searching and editing. Positions count bytes, -1 is "not found", and only ASCII letters have a case.
namespace game::StringUtility {

using Text = std::string_view;

inline bool isEmpty(Text str) { return str.empty(); }
bool startWith(Text oriString, Text pattern, bool sensitive = true);
bool endWith(Text oriString, Text pattern, bool sensitive = true);
// With `returnEndIndex` the position behind what was found.
int32_t findFirstSubstr(Text res, Text pattern, int32_t startPos = 0, bool returnEndIndex = false,
                        bool sensitive = true);
int32_t findLastSubstr(Text res, Text pattern, bool sensitive = true, int32_t startPos = 0);
// Knuth-Morris-Pratt; many searches for one pattern share its table.
std::vector<int32_t> generateNextIndex(Text pattern);
int32_t KMPSearch(Text str, Text pattern, std::span<const int32_t> nextIndex = {});

int32_t getFirstNumberPos(Text str);
int32_t getLastNonDigitPos(Text str);
std::string getNotNumberSubString(Text str);  // without its trailing digits
int32_t getLastNumber(Text str);              // 0 without trailing digits, -1 if there are only digits

// Fills {0}, {1} and so on, up to the first that is missing; too few arguments throw GameError.
std::string format(Text format, const std::vector<Text>& args);
std::string replace(Text str, size_t begin, size_t end, Text reStr);
std::string replaceAll(Text str, Text key, Text newWords);  // an empty key changes nothing
inline std::string remove(Text str, size_t begin, size_t end) { return replace(str, begin, end, ""); }
inline std::string removeAll(Text str, Text key) { return replaceAll(str, key, ""); }
std::string removeEndString(Text originStr, Text endString, bool sensitive = true);
std::string removeStartString(Text originStr, Text startString, bool sensitive = true);
void removeLast(std::string& stream, char key);
inline void removeLastComma(std::string& stream) { removeLast(stream, ','); }
void insertNumberComma(std::string& str);

// These keep the characters of such a number and those in `valid`, and drop all others.
std::string keepOnly(Text str, Text valid);
std::string keepUIntCharacters(Text str, Text valid = "");
std::string keepIntCharacters(Text str, Text valid = "");
std::string keepFloatCharacters(Text str, Text valid = "");
// What becomes of "&" and backslashes, which would break a query that a player's name stands in.
enum class QuerySigns { Removed, Escaped };
std::string checkNickName(Text name, QuerySigns signs);
std::string colorString(Text color, Text str);  // "<color=#ff0000>text</color>"

}  // namespace game::StringUtility
