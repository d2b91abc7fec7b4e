#pragma once

#include "features/artifacts/card.h"

namespace game::artifacts {

// A page of the artifact screen. It is opened anew whenever the artifact may have changed.
class UIArtifactTabContentBase : public Component {
 public:
  virtual void Open(const Artifact& artifact) = 0;
  virtual void Close() {}
  virtual bool IsBusy() const { return false; }   // an effect plays, which ends with onChanged
  virtual bool CanTurn() const { return false; }  // to another artifact

  Callback<> onChanged;
  Callback<ArtifactDetailIndex> onLeave;  // for another page
};

}  // namespace game::artifacts
