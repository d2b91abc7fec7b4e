#include <archive.h>
#include <archive_entry.h>

#include <algorithm>
#include <fstream>
#include <memory>

#include "core/archives/zip_conf.h"
#include "core/archives/zip_utils.h"
#include "engine/base/error.h"
#include "engine/files.h"
#include "engine/text.h"

namespace game {
namespace {

class ArchiveReader {
 public:
  ArchiveReader(ArchiveKind type, const std::string& file, const std::string& password) {
    constexpr size_t kBlockSize = 64 << 10;
    type == ArchiveKind::Zip ? archive_read_support_format_zip(Handle())
                             : archive_read_support_format_tar(Handle());
    if (!password.empty()) archive_read_add_passphrase(Handle(), password.c_str());
    Check(archive_read_open_filename(Handle(), file.c_str(), kBlockSize));
  }

  std::optional<ArchiveEntry> Next() {
    archive_entry* entry = nullptr;
    const int result = archive_read_next_header(Handle(), &entry);
    if (result == ARCHIVE_EOF) return std::nullopt;
    if (result != ARCHIVE_WARN) Check(result);
    const char* name = archive_entry_pathname(entry);
    if (!name) throw GameError("an entry's name is unreadable");
    const auto kind = archive_entry_filetype(entry);
    if (archive_entry_hardlink(entry) || (kind != AE_IFREG && kind != AE_IFDIR))
      throw GameError(Join(name, " is neither a file nor a folder"));
    return ArchiveEntry{name, kind == AE_IFDIR};
  }

  // Leaves no half of a file behind.
  void CopyTo(const Path& target) {
    std::ofstream out(target, std::ios::binary);
    if (!out) throw GameError(Join("can't create ", target.string()));
    char buffer[1024];
    la_ssize_t count = 0;
    while (out && (count = archive_read_data(Handle(), buffer, sizeof buffer)) > 0) out.write(buffer, count);
    out.close();
    if (count < 0 || !out) DeleteFile(target);
    Check(count);
    if (!out) throw GameError(Join("can't write ", target.string()));
  }

 private:
  archive* Handle() { return archive_.get(); }
  void Check(la_ssize_t result) {
    if (result >= 0) return;
    const char* reason = archive_error_string(Handle());
    throw GameError(reason ? reason : "the archive is damaged");
  }

  std::unique_ptr<archive, int (*)(archive*)> archive_{archive_read_new(), archive_read_free};
};

Path TargetWithin(const Path& folder, std::string name) {
  std::ranges::replace(name, '\\', '/');
  const Path path = Path(name).lexically_normal();
  if (path.has_root_path() || *path.begin() == "..")
    throw GameError(Join(name, " lies outside the output folder"));
  return folder / path;
}

// Returns false if it was stopped; throws after a failure.
bool UnpackEntries(ArchiveKind type, const ZipUtils::UnZipInfo& info, ZipUtils::UnzipCallback& callback) {
  std::string file = info._filePath + info._fileName;
  // Names may come from a list with their line ends.
  std::erase_if(file, [](char letter) { return letter == '\r' || letter == '\n'; });
  if (file.empty() || info._outputPath.empty()) throw GameError("no archive or no output folder");
  ArchiveReader reader(type, file, info._password);
  std::filesystem::create_directories(info._outputPath);
  while (const auto entry = reader.Next()) {
    if (!ZipUtils::mayGoOn) return false;
    if (entry->name.empty() || !callback.OnPreUnzip(*entry)) continue;
    const Path target = TargetWithin(info._outputPath, entry->name);
    std::filesystem::create_directories(entry->isDirectory ? target : target.parent_path());
    if (entry->isDirectory) continue;
    reader.CopyTo(target);
    callback.OnPostUnzip(*entry);
  }
  return true;
}

bool UnpackArchive(ArchiveKind type, const ZipUtils::UnZipInfo& info, std::string_view log_prefix) {
  ZipUtils::UnzipCallback defaults;
  ZipUtils::UnzipCallback& callback = info._unzipCallback ? *info._unzipCallback : defaults;
  try {
    if (!UnpackEntries(type, info, callback)) return false;
  } catch (const std::exception& error) {
    LogError(log_prefix, error.what());
    callback.OnFinished(false, "");
    return false;
  }
  callback.OnFinished(true, info._fileName);
  return true;
}

}  // namespace

std::string ZipUtils::PackagedVersion() {
  return ParseVersion(ReadText(PackagedFolder() / (ZipConf::VersionFileName() + ".txt")).value_or(""));
}

std::string ZipUtils::ParseVersion(std::string_view content) {
  const size_t begin = content.find('<'), end = content.find('>');
  if (end == content.npos || end < begin) return {};
  std::string version(content.substr(begin, end - begin));
  std::erase(version, '<');
  return std::string(TrimBlanks(version));
}

bool ZipUtils::UnzipFile(const UnZipInfo& info) {
  return UnpackArchive(ArchiveKind::Zip, info, "[ZipUtility.UnzipFile]: ");
}
bool ZipUtils::UnTarFile(const UnZipInfo& info) {
  return UnpackArchive(ArchiveKind::Tar, info, "[ZipUtils.UnTarFile]: ");
}

}  // namespace game
