#pragma once

#include "engine/app_events.h"
#include "engine/audio/audio.h"
#include "engine/credentials.h"
#include "engine/device.h"
#include "engine/packed_content.h"
#include "engine/preferences.h"
#include "shell/asset_door.h"
#include "support/temp_folder.h"

namespace game {

// What the program offers to its screens: the packages that the build has made, and services without a
// device.
struct Program : AssetDoor {
  KXTask<Ref<Asset>> Load(const std::string& name, const ClassInfo& type) override {
    return Package::Find(name, type);
  }

  PackedContent packages{"content"};
  TempFolder folder;
  AppEvents events;
  Preferences preferences{folder.Path(), events};
  Credentials credentials{folder.Path()};
  Device device{folder.Path()};
  Audio audio{World::Current(), events, preferences, Audio::Output::None};
};

}  // namespace game
