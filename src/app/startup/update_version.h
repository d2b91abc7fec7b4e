#pragma once

#include <string>
#include <string_view>

#include "engine/task.h"

namespace game {

// Ends the program if the centre server names a newer version, and offers its download first.
class UpdateVersionManager : public Object {
 public:
  // True if the player is asked to update.
  bool SetUpdateInfo(std::string version, std::string_view size, std::string downloadUrl,
                     std::string_view desc);
  bool CheckIfAppShouldUpdate() const;

 private:
  KXTask<> OfferUpdate(std::string question);
  void UpdateNewVersion();

  std::string appVersion_;
  std::string downloadPackageUrl_;
};

// Versions compare as texts, so 1.10 is older than 1.9: the operator keeps their parts equally wide.
bool IsOlderVersion(std::string_view own, std::string_view newest);
// The address that a channel file gives for the application; empty if it gives none.
std::string ChannelAddress(std::string_view file, std::string_view packageId);

}  // namespace game
