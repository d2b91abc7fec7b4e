#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace game {

enum class ArchiveKind { Zip, Tar };

struct ArchiveEntry {
  std::string name;
  bool isDirectory = false;
};

// Packs and unpacks zip and tar archives. A failure is logged and returns false. Callbacks run on the
// calling thread; false from an OnPre one skips the entry.
struct ZipUtils {
  // Work stops before the next entry while this is off.
  static inline std::atomic<bool> mayGoOn = false;

  // The version of the content that was installed with the program; empty if there is none.
  static std::string PackagedVersion();
  static std::string ParseVersion(std::string_view content);  // of a list that names it as "<1.2.3>"

  struct UnzipCallback {
    virtual ~UnzipCallback() = default;
    virtual bool OnPreUnzip(const ArchiveEntry&) { return true; }
    virtual void OnPostUnzip(const ArchiveEntry&) {}
    virtual void OnFinished(bool /*result*/, std::string_view /*zipName*/) {}  // not after a stop
  };
  struct UnZipInfo {
    std::string _filePath;  // ends in "/"
    std::string _fileName;
    std::string _outputPath;
    std::string _password = {};
    UnzipCallback* _unzipCallback = nullptr;
  };
  // A link, or an entry that would leave the output folder, fails. The entries before a failure stay.
  static bool UnzipFile(const UnZipInfo& info);
  static bool UnTarFile(const UnZipInfo& info);

  struct ZipInfo;
  struct ZipCallback {
    virtual ~ZipCallback() = default;
    virtual bool OnPreZip(const ArchiveEntry&) { return true; }
    virtual void OnPostZip(const ArchiveEntry&) {}
    virtual void OnFinished(bool /*result*/, const ZipInfo* /*null after a failure*/) {}
  };
  struct ZipInfo {
    std::vector<std::string> _fileOrDirectoryArray;
    std::string _outputPath;  // ends in "/"
    std::string _outputName;
    std::string _password = {};  // zip only
    ZipCallback* _zipCallback = nullptr;
  };
  // Neither compresses.
  static bool Zip(const ZipInfo& info);
  static bool Tar(const ZipInfo& info);
};

}  // namespace game
