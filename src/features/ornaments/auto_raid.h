#pragma once

#include "data/ornaments/ornament_screens.h"
#include "net/request_sink.h"

namespace game::ornaments {

// Raids for one missing piece of an ornament after the other. The run ends when all are there, when a request
// fails, when no automaton can be raided, and with the page that it belongs to.
class AutoRaid : public AutoGrabScreen {
 public:
  void Start();
  void Update();  // each frame
  void Stop() { step_ = kStopped; }
  bool IsRunning() const { return step_ != kStopped; }

  int32_t autoStep() override { return step_; }
  void SetAutoGrabRoleInfoList(const Shared<GC_Grab_RoleInfoList_Msg>& msg) override;
  void SetAutoGrabResult(const Shared<GC_Grab_Result_Msg>& msg) override;

 private:
  static constexpr int32_t kStopped = 0, kLooksForPiece = 1;

  void Finish();  // and shows what was won
  RequestEnded FinishUnlessDone();

  int32_t step_ = kStopped;
  // Ends with the run's owner, so that a late failure concerns nobody.
  std::shared_ptr<AutoRaid*> self_ = std::make_shared<AutoRaid*>(this);
};

// Whether a fight brought the piece that is being raided for: in its spoils, or on the card that the winner
// draws.
bool HasWantedPiece(const Shared<List<Shared<RewardData>>>& rewards);
bool CardHasWantedPiece(int32_t card);

}  // namespace game::ornaments
