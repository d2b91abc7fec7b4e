#pragma once

#include "widgets/pictures/sprite_ctrl.h"

namespace game {

// Shows icons by their numbers, as tables and servers name them. The old image goes at once; the new one
// comes when its atlas is there.
class UIImageCtrl : public UISpriteCtrl {
 public:
  // -1 leaves what is there; 0 shows nothing; another number that no table knows shows a question mark.
  void SetImage(int imageID);
  void ShowPlaceholder();
  void HideImage();
  void OnLocalize();

 private:
  bool Load(int imageID);
  void Show(const Ref<Asset>& atlas);

  int imageID_ = -1;
};

}  // namespace game
