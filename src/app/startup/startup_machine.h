#pragma once

#include "app/startup/download_condition.h"
#include "app/startup/sync_handler.h"
#include "app/startup/update_version.h"
#include "app/table_loading.h"
#include "shell/download_manager.h"

namespace game {

class Scenes;

// Walks from the splash to the login scene. A state's steps follow each other within a frame until one has to
// wait; what a state asked for counts only while that state lasts.
class StartupMachine : public Object, public DownloadManager {
 public:
  StartupMachine(GameContent& content, Scenes& scenes) : content_(content), scenes_(scenes) {}

  // Reads the settings file. An address that is not empty takes the place of its centre server's.
  void Init(std::string center_override);
  void SetState(State newState) override;
  void Update();

  void RequestCenterServer(RequestTextCallBack callback) override;
  bool SetServerInfos(std::string_view strResponse) override;
  bool NeedsUpdate() const { return version_.CheckIfAppShouldUpdate(); }
  void RequestGameServer(Callback<> accepted = {});
  void RetryDownLoadServerInfo();

  RemoteSyncHandler& SyncHandler() { return sync_; }
  DownloadCondition& Downloads() { return downloads_; }
  Signal<State> entered;

 private:
  void Enter();
  void Step();
  void CheckDevice();
  void LoadSetting();
  void LoadGameData();
  void MarkGameAwake();
  void BeginLogin();
  void Stop(std::string text);
  // Moves on to the step that waits, and returns the call that ends the wait.
  Callback<> NextStep();
  void OfferRetry(std::string text = {});  // without a text: the server is not reached
  void LoadText(std::string url, std::string_view addressTemplate, RequestTextCallBack callback);

  GameContent& content_;
  Scenes& scenes_;
  int step_ = 0;
  double state_began_ = 0;
  int entries_ = 0;  // counts SetState
  UpdateVersionManager version_;
  RemoteSyncHandler sync_;
  DownloadCondition downloads_;
  KXTask<> tables_;
  bool untrusted_ = false;   // the last server that was asked
  bool new_region_ = false;  // whose centre has not seen the player yet
};

}  // namespace game
