#pragma once

#include <string>

#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "protocol/flag.h"
#include "widgets/pictures/image_ctrl.h"

// Parts for the overlay of a replayed fight. They wait for a script that puts them there.
namespace game::replay_hud {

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

// A row of buffs by their numbers, as many as it has places. The piece is `PvpBuffRow`.
class PvpPanelBuff : public Component {
 public:
  void UpdateBuff(const Shared<List<Value>>& buffList);  // null for none

 private:
  Field<std::vector<Ref<UIImageCtrl>>> buffIcons_{"buffIcons"};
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

// A list that a button folds and unfolds. The piece is `PvpFoldingList`.
class PvpHeroListEffect : public Component {
 public:
  void OnStart() override { ShowList(0); }
  void OnUpdate() override;
  void ShowList(int32_t percent);
  void OnBtnClicked();

 private:
  Field<UIWidget> list_{"panelList"};
  Field<Node> arrow_{"icon"};
  int32_t percent_ = 0;
  bool unfolds_ = false, moves_ = false;
};

// Anger in two layers of 60. The second covers the first. The piece is `PvpAnger`.
class SliderEffectCtrl : public Component {
 public:
  static constexpr int32_t VALUE_MAX = 120, VALUE_MAX_CELL = 60;

  void SetValue(int32_t curMp, int32_t maxMp, bool now);  // `maxMp` marks how far it can rise
  void OnUpdate() override;

 private:
  void Show(float value);

  Field<UIProgressBar> first_{"uiForegroundBg"};
  Field<UIProgressBar> second_{"uiForeground"};
  Field<UIProgressBar> limit_{"uiBackground"};
  float wanted_ = 0, shown_ = 0;
};

}  // namespace game::replay_hud
