#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "framework/panels/subscriptions.h"

namespace game::campaign {

// What the map advertises: the first purchase, limited offers, and the function that the next stages open.
class MapOffers : public Component {
 public:
  void Begin();  // with each opening of its panel
  void End() {
    subscriptions_.End();
    counts_stars_ = false;
  }
  // Nothing pops up over stars that are being counted, nor while they wait for that.
  void SetCountsStars(bool counts);
  void Redraw();
  void OnFirstRechargeClick();
  void OnClickDetailBtn();

 private:
  void ShowNextFunction();
  bool AwaitsStars() const;
  void PopUp();
  void CheckOfferLater();
  void PopUpLimitedOffer();
  void PopUpFirstPurchase();

  Field<Node> firstRechargeBtn{"firstRechargeBtn"};
  Field<Node> FbNewFunctionPanel{"FbNewFunctionPanel"};
  Field<UILabel> newFunctionName{"newFunctionName"};
  Field<UILabel> waveLevel{"waveLevel"};
  Subscriptions subscriptions_;
  bool counts_stars_ = false;
};

}  // namespace game::campaign
