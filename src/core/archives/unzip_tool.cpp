#include "core/archives/unzip_tool.h"

#include "core/archives/zip_conf.h"
#include "core/split.h"
#include "engine/files.h"
#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<UnZipTool> kUnZipToolClass;

}  // namespace

void UnZipTool::UnZipAllFiles(ArchiveKind type, ProgressDelegate progress, Callback<> finish) {
  CloseThread();
  LogInfo("开始解压：", world().Clock().real_time);
  ZipConf::InitPath();
  version_ = ZipUtils::PackagedVersion();
  if (ReadFile(ZipConf::DoneMarkFile(version_)) == version_) {
    LogInfo("不存在压缩记录文件，结束");
    return finish();
  }
  const std::string list = ReadText(ZipConf::GetZipNameFileFullPath()).value_or("");
  const auto lines = SplitAtAny(list, "\r\n", EmptyPieces::Dropped);
  progress_ = std::move(progress);
  finish_ = std::move(finish);
  total_ = static_cast<int32_t>(lines.size());
  done_ = 0;
  failed_ = false;
  ZipUtils::mayGoOn = true;
  worker_ = std::jthread([this, type, names = std::vector<std::string>(lines.begin(), lines.end()),
                          password = type == ArchiveKind::Zip ? ZipConf::GetPassword() : ""] {
    SubThreadUnZip(type, names, password);
  });
}

void UnZipTool::SubThreadUnZip(ArchiveKind type, const std::vector<std::string>& zipNames,
                               const std::string& password) {
  const auto unpack = type == ArchiveKind::Zip ? ZipUtils::UnzipFile : ZipUtils::UnTarFile;
  for (const std::string& name : zipNames) {
    if (!ZipUtils::mayGoOn) return;
    if (!unpack({ZipConf::GetBaseZipPath(), name, ZipConf::GetOutputPath(), password})) failed_ = true;
    ++done_;
  }
}

void UnZipTool::OnUpdate() {
  if (!worker_.joinable()) return;
  const int32_t done = done_;
  progress_(done, total_);
  if (done < total_) return;
  CloseThread();
  if (!failed_ && WriteFile(ZipConf::DoneMarkFile(version_), version_))
    LogInfo("解压完成：", world().Clock().real_time, "资源版本 ", version_, " 已写入");
  std::exchange(finish_, {})();
}

void UnZipTool::CloseThread() {
  if (!worker_.joinable()) return;
  ZipUtils::mayGoOn = false;
  worker_.join();
}

}  // namespace game
