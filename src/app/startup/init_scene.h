#pragma once

#include <functional>
#include <string>

#include "engine/scene/component.h"
#include "engine/ui/label.h"

namespace game {

// The image and the texts of the alternative start scene, "InitScene".
class InitPictureShow : public Component {
 public:
  void ChangeImage() { fading_ = 0; }  // fades the image out and in again
  void ShowClickLabel(Callback<> clickCallback);
  void ShowPercentLabel(std::string_view percent);
  void OnClick();
  void OnUpdate() override;

 private:
  Field<UIWidget> textureCtrl{"textureCtrl"};
  Field<UILabel> labelCtrl{"labelCtrl"};
  Field<UILabel> percentLabelCtrl{"percentLabelCtrl"};
  float fading_ = 1;  // seconds
  Callback<> click_;
};

// Runs the alternative start scene: unpacks the archives behind two images and then asks for a tap. An
// edition that wants the scene sets the two functions before its first frame.
class InitScripts : public Component {
 public:
  enum State {
    State_CheckSwitch,
    State_Start,
    State_Image1,
    State_Image2,
    State_WaitForClick,
    State_EnterGame
  };

  std::function<void(Callback<int, int> progress, Callback<> finish)> unpack;
  Callback<const std::string&> loadScene;

  void ChangeState(State state);
  State curState() const { return state_; }
  // Lets the centre server choose the next scene if the setting "shadowGame" is on; "shadowServer" is its
  // address template.
  void ShadowProcedure();

  void OnStart() override { ChangeState(State_Start); }
  void OnUpdate() override;

 private:
  void RequestSwitch();
  void TakeSwitch(std::string_view answer);

  Field<InitPictureShow> pictures{"pictures"};
  State state_ = State_Start;
  float stateTimer_ = 0;
  bool unZipProgressEnd_ = false;
};

}  // namespace game
