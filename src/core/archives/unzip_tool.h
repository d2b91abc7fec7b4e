#pragma once

#include <atomic>
#include <thread>

#include "core/archives/zip_utils.h"
#include "engine/scene/component.h"

namespace game {

// Unpacks the archives of "zipNames.txt" into the persistent folder, on a thread, once for each version of
// the content. After an archive has failed the run still finishes, and the next start tries again.
class UnZipTool : public Component {
 public:
  using ProgressDelegate = Callback<int32_t, int32_t>;  // every frame: archives done, of how many

  // With nothing left to do, `finish` runs inside the call.
  void UnZipAll(ProgressDelegate progress, Callback<> finish) {
    UnZipAllFiles(ArchiveKind::Zip, std::move(progress), std::move(finish));
  }
  void UnTarAll(ProgressDelegate progress, Callback<> finish) {
    UnZipAllFiles(ArchiveKind::Tar, std::move(progress), std::move(finish));
  }
  void CloseThread();  // waits for the entry that is being written

  void OnUpdate() override;
  void OnDestroy() override { CloseThread(); }

 private:
  void UnZipAllFiles(ArchiveKind type, ProgressDelegate progress, Callback<> finish);
  void SubThreadUnZip(ArchiveKind type, const std::vector<std::string>& zipNames,
                      const std::string& password);

  ProgressDelegate progress_;
  Callback<> finish_;
  std::string version_;
  int32_t total_ = 0;
  std::atomic<int32_t> done_ = 0;
  std::atomic<bool> failed_ = false;
  std::jthread worker_;  // joinable while a run is under way
};

}  // namespace game
