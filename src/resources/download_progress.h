#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "resources/bundle_info.h"

namespace game {

// How far one package has come.
struct BundleProgressInfo {
  BundleInfo* Bundle = nullptr;
  int32_t CurrentBytes = 0;
  int32_t TotalBytes = 0;
  bool NeedDownload = false;
};

// How far the download of some assets and packages, with all that they need, has come.
struct DoweloadProgressInfo {
  std::vector<std::string> RequestedAssets;
  std::vector<std::string> RequestedBundles = {};

  std::vector<BundleProgressInfo> IncludedBundles = {};
  int64_t TotalBytes = 0;    // of what was missing when it was first asked
  int64_t CurrentBytes = 0;  // of that, what is there now
  int64_t TotalBytesAll = 0;
  int64_t CurrentBytesAll = 0;
  bool Initialized = false;
};

}  // namespace game
