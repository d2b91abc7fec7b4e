#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace game {

// One content file: a package with its assets, or a raw file that is delivered unchanged.
struct BundleMapItem {
  std::string Name;
  std::string FinalName;  // the file that holds it, relative to the folder
  int32_t Size = 0;
  std::string MD5;
  bool IsRaw = false;
  std::vector<std::string> Assets;
  std::vector<std::string> Dependencies;  // names of packages

  std::string ToString() const { return Name + ":" + FinalName; }
};

// The list of content files that the packer writes and a repository reads: a line
// "name:final name:size:MD5:1 if raw" for each, then one line of Base64 with the assets and dependencies of
// all packages.
class BundleMap {
 public:
  static constexpr std::string_view BUNDLE_INFO_PREFIX = "&BundleInfo%";

  // Throws GameError, naming the line, for a malformed map, and for a file name that would leave the folder.
  enum class Lists { Read, Skip };  // of assets and dependencies
  void ReadFrom(std::string_view text, Lists lists = Lists::Read);
  std::string Write() const;
  // False for a map that was cut off before the assets of its packages.
  bool IsWhole() const;

  void Add(std::shared_ptr<BundleMapItem> item);
  // Entries of this map win over those of the other.
  void AppendBundMap(const BundleMap& append);
  // The last entry of that name, or null.
  const BundleMapItem* BundleMapItemFromName(std::string_view name) const;
  const std::vector<std::shared_ptr<BundleMapItem>>& Bundles() const { return bundles_; }

 private:
  bool has_lists_ = false;
  std::vector<std::shared_ptr<BundleMapItem>> bundles_;
  std::unordered_map<std::string_view, BundleMapItem*> by_name_;  // keys live in the items
};

// Whether a relative file name stays below the folder that it is joined to.
bool StaysInFolder(std::string_view file_name);

}  // namespace game
