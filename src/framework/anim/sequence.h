#pragma once

#include <optional>
#include <vector>

#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/panel.h"
#include "engine/ui/widget.h"

namespace game {

// What an animation does to its node. The numbers are percents of its size: PopUp100_120_100 grows it a
// little and brings it back.
enum class UIAnimType : int32_t {
  Animation,  // the default clip of the ClipPlayer there
  LeftIn,
  RightIn,
  TopIn,
  BottomIn,
  PopUpWidth0_100,
  PopUpHeight0_100,
  PopUp0_100,
  PopUp100_120_100,
  PanelPopUp,
  BeatIn,
  FadeIn,
  FadeOut,
  FadeBreath,
  PosToPosFlat,
  PopUp100_300,
  PopUpBounce,
  PosToPosElastic = 20,
};
template <>
struct EnumNames<UIAnimType> {
  static constexpr std::pair<std::string_view, UIAnimType> kAll[] = {
      {"Animation", UIAnimType::Animation},
      {"LeftIn", UIAnimType::LeftIn},
      {"RightIn", UIAnimType::RightIn},
      {"TopIn", UIAnimType::TopIn},
      {"BottomIn", UIAnimType::BottomIn},
      {"PopUpWidth0_100", UIAnimType::PopUpWidth0_100},
      {"PopUpHeight0_100", UIAnimType::PopUpHeight0_100},
      {"PopUp0_100", UIAnimType::PopUp0_100},
      {"PopUp100_120_100", UIAnimType::PopUp100_120_100},
      {"PanelPopUp", UIAnimType::PanelPopUp},
      {"BeatIn", UIAnimType::BeatIn},
      {"FadeIn", UIAnimType::FadeIn},
      {"FadeOut", UIAnimType::FadeOut},
      {"FadeBreath", UIAnimType::FadeBreath},
      {"PosToPosFlat", UIAnimType::PosToPosFlat},
      {"PopUp100_300", UIAnimType::PopUp100_300},
      {"PopUpBounce", UIAnimType::PopUpBounce},
      {"PosToPosElastic", UIAnimType::PosToPosElastic}};
};

// One animation of a panel's entrance. A panel has as many as it wants beside its UIAnimManager, which plays
// them in their order.
class UIAnimInfo : public Component {
 public:
  Field<Node> transTarget{"transTarget"};
  Field<UIAnimType> animType{"animType", UIAnimType::FadeIn};
  Field<float> delayTime{"delayTime", 0};  // after the start of the one before it, or after its end
  Field<bool> isWaitForLast{"isWaitForLast", false};
  Field<float> animTime{"animTime", 1};
  Field<bool> isLoop{"isLoop", false};
  Field<Vec3> fromPos{"fromPos"};
  Field<Vec3> toPos{"toPos"};

  // Brings the target to where the animation begins.
  void InitAnim();
  void PlayAnim();
  void Clear();
  void CallBack() { isPlayOver = true; }

  bool isPlayOver = false;
  // Fixed by the first play, so that a replay starts and ends alike: places, or scales for PopUpWidth0_100
  // and PopUpHeight0_100; and the alpha that a fade leads to or begins at.
  std::optional<Vec3> constFromPos, constToPos;
  std::optional<float> alphaFade;

  UIWidget& Widget();
};

// Plays the entrance of its panel: the animations beside it, one after another.
class UIAnimManager : public Component {
 public:
  static constexpr UpdateGroup kUpdateGroup = UpdateGroup::UiAnimation;

  Field<bool> isAutoPlay{"isAutoPlay", false};  // whenever it is enabled
  Callback<> playOverCallBack;                  // when the last one has ended

  void Play();  // from the first one
  void Stop();

  void OnEnable() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  bool TryAnimPlay();

  std::vector<Ref<UIAnimInfo>> sequence_;
  size_t current_ = 0;
  float timer_ = 0;
  bool playing_ = false;
};

// Plays what has its own time: a clip, or a clipped panel that opens from its middle to the width of the
// screen.
class UIAnimCtrl : public Component {
 public:
  void Begin(UIAnimInfo& info);
  void OnUpdate() override;

 private:
  Ref<UIAnimInfo> info_;
  Ref<UIPanel> panel_;  // that opens
  float timer_ = 0;
  float duration_ = 0;
  float clip_ = 0;
};

}  // namespace game
