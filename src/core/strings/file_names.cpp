/*
 * Takes paths apart as plain texts, without asking the file system. The functions build on each
 * other: getFileName cuts behind the last slash, and the folder and suffix functions work on its
 * result.
 */
#include "core/strings/file_names.h"

namespace game::StringUtility {
namespace {

std::string PathBefore(Text path, size_t slash) {
  return slash == Text::npos ? "" : toSlashes(path.substr(0, slash));
}

}  // namespace

std::string getFirstFolderName(Text str) { return PathBefore(str, str.find_first_of("/\\")); }
std::string getFilePath(Text fileName) { return PathBefore(fileName, fileName.find_last_of("/\\")); }
// Without a slash, npos + 1 wraps around to 0 and the whole text is the name.
std::string getFileName(Text str) { return std::string(str.substr(str.find_last_of("/\\") + 1)); }

std::string getFolderName(Text str) {
  const std::string name = getFileName(str);
  // A last part with a dot in it is taken for a file, so its parent is the folder.
  return name.find('.') == name.npos ? name : getFileName(getFilePath(str));
}

std::string getFileSuffix(Text file) {
  // Starting behind the last slash keeps dots in folder names out: "a.b/c.tar.gz" gives ".tar.gz".
  const size_t dot = file.find('.', file.rfind('/') + 1);
  return dot == file.npos ? "" : std::string(file.substr(dot));
}

std::string getFileNameNoSuffix(Text str, bool removeDir) {
  const std::string name = getFileName(str);
  const Text folder = removeDir ? "" : str.substr(0, str.size() - name.size());
  return toSlashes(folder) + name.substr(0, name.rfind('.'));
}

std::string replaceSuffix(Text fileName, Text suffix) { return getFileNameNoSuffix(fileName).append(suffix); }

void removeEndSlash(std::string& path) {
  if (path.ends_with('/')) path.pop_back();
}

// An empty path stays empty, as a lone slash would make it the root.
void addEndSlash(std::string& path) {
  if (!path.empty() && !path.ends_with('/')) path += '/';
}

}  // namespace game::StringUtility
