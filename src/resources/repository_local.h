#pragma once

#include "resources/repository_base.h"

namespace game {

// The content inside the application.
class LocalAssetRepository : public BaseAssetRepository {
 public:
  LocalAssetRepository(ContentPlatform& platform, std::string folder, std::string_view map_file_name,
                       int32_t priority)
      : BaseAssetRepository(platform, std::move(folder), map_file_name), priority_(priority) {}

  int32_t Priority() const override { return priority_; }
  bool IsLocal() const override { return true; }
  // Reads the map. A missing or malformed one fails the task, and nothing of it is registered.
  KXTask<IAssetRepository*> Initialize() override;

 private:
  const int32_t priority_;
};

}  // namespace game
