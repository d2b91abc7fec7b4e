#pragma once

#include "engine/packed_content.h"
#include "shell/asset_door.h"

namespace game {

// The packages that the build has made.
struct BuiltContent : AssetDoor {
  KXTask<Ref<Asset>> Load(const std::string& name, const ClassInfo& type) override {
    return Package::Find(name, type);
  }
  PackedContent packages{"content"};
};

}  // namespace game
