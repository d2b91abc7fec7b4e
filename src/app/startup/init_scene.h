#pragma once

#include <string>

#include "core/archives/unzip_tool.h"
#include "core/singleton_behaviour.h"
#include "engine/ui/label.h"

namespace game {

// The image and the texts of the alternative start scene, "InitScene".
class InitPictureShow : public KXCore::SingletonBehaviour<InitPictureShow> {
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

// Runs the alternative start scene: unpacks the archives behind two images, asks for a tap and goes on to the
// game. An edition that wants it names it in the setting "startScene".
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

  Callback<const std::string&> loadScene;

  void ChangeState(State state);
  State curState() const { return state_; }
  // Lets the centre server choose the next scene if the setting "shadowGame" is on; "shadowServer" is its
  // address template.
  void ShadowProcedure();

  void OnStart() override { ChangeState(State_Start); }
  void OnUpdate() override;

 private:
  void ShowUnZipProgress(int32_t cur, int32_t total);
  void UnzipFinish() { unZipProgressEnd_ = true; }
  void RequestSwitch();
  void TakeSwitch(std::string_view answer);

  Field<UnZipTool> unZipTool{"unZipTool"};
  State state_ = State_Start;
  float stateTimer_ = 0;
  bool unZipProgressEnd_ = false;
};

}  // namespace game
