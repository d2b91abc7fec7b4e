#pragma once

#include "engine/files.h"
#include "support/temp_folder.h"

namespace game {

// Empty persistent and packaged folders, for as long as the object lives.
struct OwnFolders {
  OwnFolders() { SetFolders(persistent.Path(), packaged.Path()); }
  ~OwnFolders() { SetFolders(persistent_before.lexically_normal(), packaged_before.lexically_normal()); }

  // Without folders so far, the current one.
  const Path persistent_before = PersistentFolder() / ".", packaged_before = PackagedFolder() / ".";
  TempFolder persistent, packaged;
};

}  // namespace game
