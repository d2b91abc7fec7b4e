#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/widget.h"
#include "shell/tokens.h"

namespace game::campaign {

// Two banks of clouds close over the map, hide its change, and part again. Touches wait meanwhile.
class FbLevelChangeAnimation : public Component {
 public:
  // `change` runs behind the clouds, also if another wipe takes over before they have closed.
  void PlayCloseAnimation(Callback<> change);
  void Stop();  // without the change

 private:
  Routine Wipe();
  void Cover(float part);

  Field<UIWidget> objYunLeft{"objYunLeft"};
  Field<UIWidget> objYunRight{"objYunRight"};
  Callback<> change_;
  BlockToken blocked_;
};

}  // namespace game::campaign
