#pragma once

#include "widgets/pictures/sprite_ctrl.h"

namespace game {

// Gives an empty sprite widget the one that the list of skins has for its number. What the sprite shows
// already is never changed.
class UISkinCtrl : public UISpriteCtrl {
 public:
  Field<int> myImageId{"myImageId", -1};
  Field<int> IconShaper{"IconShaper", 0};  // hero heads: 1 round, 2 cut to a diamond

  void SetImage(int imageID);
  void OnStart() override;
  void OnLocalize() { SetImage(myImageId); }

 private:
  void Fill(const Ref<Asset>& atlas);
};

}  // namespace game
