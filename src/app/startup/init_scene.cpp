/*
 * Drives the alternative start scene by a timer, the unpacking and the player's tap. Unpacking
 * starts first and runs behind two images; the tap is asked for once the second image has had its
 * time and the archives are done. The tap leads either straight to the game or to a state that
 * keeps asking a server which scene to load. InitScripts holds the state, and InitPictureShow only
 * draws and passes the tap back.
 */
#include "app/startup/init_scene.h"

#include "core/split.h"
#include "core/url_util.h"
#include "engine/device.h"
#include "engine/format.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "shell/download_manager.h"
#include "shell/texts.h"

namespace game {
namespace {

const ComponentClass<InitPictureShow, &InitPictureShow::OnClick> kInitPicturesClass;
const ComponentClass<InitScripts> kInitScriptsClass;

}  // namespace

void InitPictureShow::ShowClickLabel(Callback<> clickCallback) {
  click_ = std::move(clickCallback);
  labelCtrl->SetText("点击继续\n CLICK TO CONTINUE");
  ShowPercentLabel("");
}

void InitPictureShow::ShowPercentLabel(std::string_view percent) { percentLabelCtrl->SetText(percent); }

void InitPictureShow::OnClick() {
  if (!click_) return;
  labelCtrl->SetText("");
  // Emptied before the call, so a second tap does nothing and the callback may ask for another
  // one.
  std::exchange(click_, {})();
}

void InitPictureShow::OnUpdate() {
  fading_ = std::min(fading_ + world().Clock().delta, 1.0f);
  // One second takes the image out and in again: fading_ 0 gives alpha 1, 0.5 gives 0, and 1 gives
  // 1, where it rests.
  textureCtrl->SetAlpha(std::abs(1 - 2 * fading_));
}

void InitScripts::ChangeState(State state) {
  state_ = state;
  stateTimer_ = 0;
  switch (state) {
    case State_CheckSwitch: return RequestSwitch();
    // Passes on to the first image at once; the end of the unpacking is only noted in
    // unZipProgressEnd_ and read by OnUpdate.
    case State_Start:
      unZipTool->UnTarAll({this, &InitScripts::ShowUnZipProgress}, {this, &InitScripts::UnzipFinish});
      return ChangeState(State_Image1);
    case State_Image1:
    case State_Image2: return InitPictureShow::Instance()->ChangeImage();
    case State_WaitForClick:
      return InitPictureShow::Instance()->ShowClickLabel({this, &InitScripts::ShadowProcedure});
    case State_EnterGame: return loadScene("Game");
  }
}

void InitScripts::ShowUnZipProgress(int32_t cur, int32_t total) {
  InitPictureShow::Instance()->ShowPercentLabel(Join(cur, "/", total));
}

void InitScripts::OnUpdate() {
  constexpr int kFramesARequest = 90;
  constexpr float kFirstImageTime = 2, kSecondImageTime = 1;  // seconds at least
  stateTimer_ += world().Clock().delta;
  // Asks again every 90 frames without waiting for the previous answer; TakeSwitch drops those
  // that come after the choice.
  if (state_ == State_CheckSwitch && world().Clock().frame % kFramesARequest == 0) RequestSwitch();
  if (state_ == State_Image1 && stateTimer_ > kFirstImageTime) ChangeState(State_Image2);
  // ChangeState has set the timer to 0, so this cannot follow the first image within the same
  // frame.
  if (state_ == State_Image2 && stateTimer_ > kSecondImageTime && unZipProgressEnd_)
    ChangeState(State_WaitForClick);
}

void InitScripts::ShadowProcedure() {
  DownloadManager& settings = DownloadManager::Instance();
  ChangeState(settings.Setting("shadowGame") == "true" ? State_CheckSwitch : State_EnterGame);
}

void InitScripts::RequestSwitch() {
  if (Device::Current().Reachability() == Network::None)
    return InitPictureShow::Instance()->ShowPercentLabel(TextOf("NO_network"));
  const DownloadManager& settings = DownloadManager::Instance();
  const std::string& branch = settings.setting.branchNumber;
  const std::string pattern = settings.Setting("shadowServer");
  std::string url =
      Format(pattern, branch, settings.gameCode, settings.Sign(Join(branch, settings.gameCode)));
  const HttpFields form = URLUtil::EncryptQuery(url, settings.dictionary);
  const auto answered = [this, pattern](const HttpReply& reply) {
    if (!reply.Ok()) {
      LogInfo("LoadText error: ", reply.message);
      return InitPictureShow::Instance()->ShowPercentLabel(TextOf("InternetDisable"));
    }
    TakeSwitch(URLUtil::DecryptAnswer(reply.body, pattern, DownloadManager::Instance().dictionary));
  };
  Http::Current().Send(form.empty() ? HttpRequest{.url = url} : HttpRequest::Form(url, form),
                       {this, answered});
}

void InitScripts::TakeSwitch(std::string_view answer) {
  constexpr size_t kSceneField = 8;
  // Empty pieces are kept because the scene is found by position: "a;;b" has b at index 2. An
  // answer with fewer than nine fields changes nothing, and the asking goes on.
  const auto fields = Split(answer, ';', EmptyPieces::Kept);
  if (state_ != State_CheckSwitch || fields.size() <= kSceneField) return;
  // "Init" is this very scene; the game's own follows it.
  if (fields[kSceneField] == "Init") return ChangeState(State_EnterGame);
  // Set directly, since ChangeState would load "Game" instead of the named scene.
  state_ = State_EnterGame;
  loadScene(std::string(fields[kSceneField]));
}

}  // namespace game
