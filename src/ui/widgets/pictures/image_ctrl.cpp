/*
 * Shows a picture by its number: the number gives an atlas and a sprite name, the atlas is asked
 * for, and Show puts the sprite in once it is there. A change of language runs the same lookup
 * again.
 */
#include "ui/widgets/pictures/image_ctrl.h"

#include "engine/scene/node.h"
#include "tables/rows/images.h"
#include "tables/static_data_center.h"
#include "ui/framework/layout/completion.h"

namespace game {

static const ComponentClass<UIImageCtrl> kImageCtrlClass("UIImageCtrl",
                                                         {{"OnLocalize", &UIImageCtrl::OnLocalize}});
static const FieldPiece kImagePiece(ClassOf<UIImageCtrl>(), ClassOf<UISprite>());

void UIImageCtrl::SetImage(int imageID) {
  if (!Load(imageID)) return;
  node().SetActive(true);
  uiSprite().SetEnabled(true);
}

// Returns whether there is an image of that number.
bool UIImageCtrl::Load(int imageID) {
  // HideImage leaves -1 behind, so a hidden image stays hidden when the language changes.
  if (imageID == -1) return false;
  const auto image = StaticDataCenter::GetIconImageData(imageID);
  if (!image || image->atlasName.empty() || image->imageName.empty()) {
    HideImage();
    return false;
  }
  imageID_ = imageID;
  // While an atlas is awaited, that one is compared, otherwise the one held. If the sprite name
  // matches too, nothing is loaded again.
  const bool asked = atlas_.Waiting() ? atlas_.WaitsFor(image->atlasName) : atlas_.Holds(image->atlasName);
  if (asked && sprite_name_ == image->imageName) return true;
  Init();
  // Keeps the old picture from standing there until the new atlas comes.
  uiSprite().SetSprite("");
  // Show reads this name, so it is set before the atlas is asked for.
  sprite_name_ = image->imageName;
  atlas_.Ask(std::string(image->atlasName), {this, &UIImageCtrl::Show});
  return true;
}

void UIImageCtrl::Show(const Ref<Asset>& atlas) {
  if (!atlas) return;
  uiSprite().SetAtlas(atlas.As<Atlas>());
  uiSprite().SetSprite(sprite_name_);
  FitToPicture(*atlas.As<Atlas>());
}

void UIImageCtrl::HideImage() {
  imageID_ = -1;
  atlas_.Drop();
  uiSprite().SetSprite("");
  uiSprite().SetAtlas({});
}

// The language may have another picture of that number.
void UIImageCtrl::OnLocalize() { Load(imageID_); }

}  // namespace game
