#pragma once

#include "core/strings/editing.h"

// Paths as texts. Backslashes count as slashes and are returned as such, except by getFileSuffix.
namespace game::StringUtility {

inline std::string toSlashes(Text str) { return replaceAll(str, "\\", "/"); }
inline std::string removeSuffix(Text str) { return std::string(str.substr(0, str.find('.'))); }

std::string getFirstFolderName(Text str);
std::string getFolderName(Text str);  // "b" of "a/b/c.txt", but "c" of "a/b/c"
std::string getFilePath(Text fileName);
std::string getFileName(Text str);
std::string getFileSuffix(Text file);                               // from the name's first dot on
std::string getFileNameNoSuffix(Text str, bool removeDir = false);  // up to the name's last dot
std::string replaceSuffix(Text fileName, Text suffix);
void removeEndSlash(std::string& path);
void addEndSlash(std::string& path);

}  // namespace game::StringUtility
