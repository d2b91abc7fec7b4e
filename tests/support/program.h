#pragma once

#include "engine/app_events.h"
#include "engine/audio/audio.h"
#include "engine/credentials.h"
#include "engine/device.h"
#include "engine/preferences.h"
#include "shell/game_content.h"
#include "support/temp_folder.h"

namespace game {

// What the program offers to its screens: the content that the build has made, and services without a device.
// Whatever was asked for is there a frame later.
struct Program {
  Program() { World::Current().At(Phase::Poll).Add(&content, &GameContent::FinishLoads); }

  GameContent content{World::Current(), "content"};
  TempFolder folder;
  AppEvents events;
  Preferences preferences{folder.Path(), events};
  Credentials credentials;
  Device device{folder.Path()};
  Audio audio{World::Current(), events, preferences, Audio::Output::None};
};

}  // namespace game
