#pragma once

#include <string>

#include "engine/ui/label.h"
#include "protocol/flag.h"
#include "ui/widgets/pictures/image_ctrl.h"

namespace game::replay_hud {

// What only scripts put into an overlay.

// Up to three skills in a row, one of which can pulse. The piece is `PvpSkillChain`.
class PvpPanelSkill : public Component {
 public:
  void Init(int32_t skillNum);
  void ScaleSkillIcon(int32_t index);  // from 1; any other is the last
  void ScaleSkillIconOver();

 private:
  Field<Node> skill1_{"skill1"}, arrow2_{"arrow2"}, skill2_{"skill2"}, arrow3_{"arrow3"}, skill3_{"skill3"};
  Ref<Node> current_;
};

// A side's sacred beast with its souls. A tap tells what they give. The piece is `PvpGodBeast`.
class PvpPanelGodBeast : public Component {
 public:
  void InitInfo(const Shared<Pet>& pet);
  void OnClick();
  const std::string& Tip() const { return tip_; }

 private:
  Field<UIImageCtrl> picture_{"textureCtrl"};
  Field<std::vector<Ref<UIImageCtrl>>> souls_{"imageCtrlFlags"};
  std::string tip_;
};

}  // namespace game::replay_hud
