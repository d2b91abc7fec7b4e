#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/asset.h"
#include "engine/task.h"

namespace game {

// A package that the engine has open.
class ContentPackage : public Record {
 public:
  // Null if it is missing or broken. Never completes inside the call.
  virtual KXTask<Ref<Asset>> LoadAsset(std::string_view name) = 0;
  virtual std::vector<Ref<Asset>> LoadAllAssets() = 0;  // at once, in stored order
  // Without its assets it leaves them in memory.
  virtual void Unload(bool with_assets) = 0;
};

// What the resource system asks of the engine. Tests stand in for it and complete its tasks by hand.
class ContentPlatform {
 public:
  virtual ~ContentPlatform() = default;

  // Null if the file is missing or no package. Never completes inside the call.
  virtual KXTask<Shared<ContentPackage>> OpenPackage(const std::string& path) = 0;
  // Adds the scene to the open ones or replaces them. `progress` runs from 0 to 1.
  virtual KXTask<> LoadScene(const std::string& name, bool additive, std::shared_ptr<float> progress) = 0;
  // Whether loading in the background may take a larger share of each frame.
  virtual void SetHighPriorityLoading(bool high) = 0;
};

}  // namespace game
