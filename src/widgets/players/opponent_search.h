#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/routine.h"
#include "engine/ui/label.h"

namespace game {

// Looks for an opponent before the player's eyes, until there is one or the player has had enough. It ends
// with its panel. The piece is `OpponentSearch`.
//
//   search_->onAsk = Arena::StartMatching;
//   search_->onCancel = Arena::CancelMatching;
//   search_->onFight = Arena::StartFight;
//   search_->Start(5, 8);
//   void OnPause() override { search_->GiveUp(); }
class OpponentSearch : public Component {
 public:
  Callback<> onAsk;     // sends the request
  Callback<> onCancel;  // by the player, or at the end of the panel
  Callback<> onFight;   // once the player has seen that there is somebody

  // Counts up, and asks after some seconds between these, both included. Again: begins anew.
  void Start(int32_t least, int32_t most);
  void ShowFound();
  void Stop();

  // Ends a search, but not a match that has been found. A panel does so when it goes out of sight.
  void GiveUp() {
    if (stage_ == Stage::Searching) node().SetActive(false);
  }
  void OnEnable() override { Run(); }
  void OnDisable() override;

 private:
  enum class Stage { None, Searching, Found };
  void Enter(Stage stage);
  void Run();
  Routine Count();
  Routine Celebrate();

  Stage stage_ = Stage::None;
  int32_t seconds_ = 0;  // until it asks
  Field<Node> searching_{"searching"}, found_{"found"};
  Field<UILabel> time_{"time"};
};

}  // namespace game
