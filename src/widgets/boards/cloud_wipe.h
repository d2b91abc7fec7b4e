#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/widget.h"
#include "shell/tokens.h"

namespace game {

// Two banks of clouds that lie over a map or leave it open. The piece is `CloudWipe`.
class CloudWipe : public Component {
 public:
  // They close, hide the map's change, and part again. Touches wait meanwhile. `change` runs behind the
  // clouds, also if another wipe takes over before they have closed.
  void ChangeBehindClouds(Callback<> change);
  void Stop();  // without the change

  void Cover(bool covered) { Reach(covered ? 1 : 0); }  // at once
  // For the caller to await.
  Routine Close();
  Routine Part();

  void OnLateUpdate() override;

 private:
  Routine Wipe();
  void Reach(float part);  // 0: the map lies open

  Field<UIWidget> objYunLeft{"objYunLeft"};
  Field<UIWidget> objYunRight{"objYunRight"};
  Callback<> change_;
  BlockToken blocked_;
  float part_ = 0;
  Vec2 place_;
};

}  // namespace game
