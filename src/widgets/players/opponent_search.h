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
class OpponentSearch : public Component {
 public:
  Callback<> onAsk;     // sends the request
  Callback<> onCancel;  // the player or the end of the panel; not after Stop()
  Callback<> onFight;   // once the player has seen that there is somebody

  // Counts up, and asks after some seconds between these, both included. Again: begins anew.
  void Start(int32_t least, int32_t most);
  void ShowFound();
  void Stop();

  void OnCancelClick() { node().SetActive(false); }
  void OnDisable() override;

 private:
  void Show(bool found);
  Routine Count(int32_t seconds);
  Routine Celebrate();

  bool goes_on_ = false;
  Field<Node> searching_{"searching"}, found_{"found"};
  Field<UILabel> time_{"time"};
};

}  // namespace game
