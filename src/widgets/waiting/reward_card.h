#pragma once

#include "engine/pointer.h"
#include "engine/scene/routine.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/icon_ctrl.h"

namespace game {

// Turns a card over: its back narrows, then its front widens.
class TurnCardCtrl : public Component {
 public:
  static constexpr float TURNCARD_BACKTURN_TIME = 0.3f, TURNCARD_FRONTTURN_TIME = 0.3f;
  Field<Node> cardBack{"cardBack"};
  Field<Node> cardFront{"cardFront"};

  void InitUI();  // lays it on its face
  void PlayTurnCardAni();

 private:
  Routine Turn();
};

// A card that turns over to show what is on it. Until then it lies on its face and pulses now and then. The
// piece is `RewardCard`.
//
//   card->onChosen = [this](OrnamentPickResultCard& card) { card.OpenCard(answer->cardId); };
class OrnamentPickResultCard : public Component, public PointerTarget {
 public:
  Field<UIIconCtrl> awardItem{"awardItem"};
  Field<TurnCardCtrl> turning{"turning"};
  Field<UIParticleEffect> openedEffect{"openedEffect"};  // for the card that the player has chosen
  Field<int> index{"index", 0};                          // in its row, so that they pulse one after the other
  Callback<OrnamentPickResultCard&> onChosen;

  void InitUI();                                 // lays it on its face again
  void OpenCard(int32_t card, float delay = 0);  // a row of CardTemplateVO; once until it is laid down
  void Stop();
  bool isOpen() const { return open_; }

  void OnClick() override;
  void OnEnable() override { InitUI(); }

 private:
  Routine Pulse();
  Routine Turn(float delay);

  bool open_ = false;
  bool chosen_ = false;
};

}  // namespace game
