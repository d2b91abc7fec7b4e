#include <archive.h>
#include <archive_entry.h>

#include <ctime>
#include <memory>

#include "core/archives/zip_conf.h"
#include "core/archives/zip_utils.h"
#include "engine/base/error.h"
#include "engine/files.h"

namespace game {
namespace {

class ArchiveWriter {
 public:
  ArchiveWriter(ArchiveKind type, const ZipUtils::ZipInfo& info, ZipUtils::ZipCallback& callback)
      : is_zip_(type == ArchiveKind::Zip), callback_(callback) {
    const std::string file = info._outputPath + info._outputName;
    if (file.empty()) throw GameError("no archive to write");
    Check(is_zip_ ? archive_write_set_format_zip(Handle()) : archive_write_set_format_gnutar(Handle()));
    if (is_zip_) Check(archive_write_set_options(Handle(), "compression=store"));
    if (is_zip_ && !info._password.empty()) {
      Check(archive_write_set_options(Handle(), "encryption=aes256"));
      Check(archive_write_set_passphrase(Handle(), info._password.c_str()));
    }
    Check(archive_write_open_filename(Handle(), file.c_str()));
  }

  void Add(Path source, const std::string& parent) {
    if (!source.has_filename()) source = source.parent_path();
    const std::string name = parent + source.filename().string();
    std::filesystem::is_directory(source) ? AddDirectory(source, name + "/") : AddFile(source, name);
  }
  void Close() { Check(archive_write_close(Handle())); }

 private:
  void AddFile(const Path& source, const std::string& name) {
    const ArchiveEntry entry{name};
    if (ZipConf::IsDescriptionFile(name) || !callback_.OnPreZip(entry)) return;
    const auto bytes = ReadFile(source);
    if (!bytes) throw GameError(Join("can't read ", source.string()));
    Write(entry, *bytes);
    callback_.OnPostZip(entry);
  }

  // Only a zip has entries for folders.
  void AddDirectory(const Path& source, const std::string& name) {
    const ArchiveEntry entry{name, true};
    if (is_zip_ && !callback_.OnPreZip(entry)) return;
    if (is_zip_) Write(entry, "");
    for (const std::string& path : ZipConf::ListFolder(source.string())) Add(path, name);
    if (is_zip_) callback_.OnPostZip(entry);
  }

  void Write(const ArchiveEntry& entry, std::string_view bytes) {
    const std::unique_ptr<archive_entry, void (*)(archive_entry*)> header(archive_entry_new(),
                                                                          archive_entry_free);
    archive_entry_set_pathname(header.get(), entry.name.c_str());
    archive_entry_set_mode(header.get(), entry.isDirectory ? AE_IFDIR | 0755 : AE_IFREG | 0644);
    archive_entry_set_size(header.get(), std::ssize(bytes));
    archive_entry_set_mtime(header.get(), std::time(nullptr), 0);
    Check(archive_write_header(Handle(), header.get()));
    if (!bytes.empty()) Check(archive_write_data(Handle(), bytes.data(), bytes.size()));
  }

  archive* Handle() { return archive_.get(); }
  void Check(la_ssize_t result) {
    if (result >= 0) return;
    const char* reason = archive_error_string(Handle());
    throw GameError(reason ? reason : "can't write the archive");
  }

  bool is_zip_;
  ZipUtils::ZipCallback& callback_;
  std::unique_ptr<archive, int (*)(archive*)> archive_{archive_write_new(), archive_write_free};
};

bool PackArchive(ArchiveKind type, const ZipUtils::ZipInfo& info, std::string_view log_prefix) {
  ZipUtils::ZipCallback defaults;
  ZipUtils::ZipCallback& callback = info._zipCallback ? *info._zipCallback : defaults;
  try {
    ArchiveWriter writer(type, info, callback);
    for (const std::string& path : info._fileOrDirectoryArray) {
      if (!ZipUtils::mayGoOn) throw GameError("stopped");
      writer.Add(path, "");
    }
    writer.Close();
  } catch (const std::exception& error) {
    LogError(log_prefix, error.what());
    callback.OnFinished(false, nullptr);
    return false;
  }
  callback.OnFinished(true, &info);
  return true;
}

}  // namespace

bool ZipUtils::Zip(const ZipInfo& info) {
  return PackArchive(ArchiveKind::Zip, info, "[ZipUtility.ZipFile]: ");
}
bool ZipUtils::Tar(const ZipInfo& info) {
  return PackArchive(ArchiveKind::Tar, info, "[ZipUtils.TarFile]: ");
}

}  // namespace game
