/*
 * Looks up the atlas and sprite name of an image number and takes the cheapest way to show them:
 * keep what is there, reuse the held atlas, use a shared one, or request the atlas and finish in
 * Show(). The last number with an image is remembered so that a change of language can load it
 * again.
 */
#include "widgets/pictures/image_ctrl.h"

#include <set>

#include "core/lifetime.h"
#include "engine/scene/node.h"
#include "framework/layout/completion.h"
#include "tables/rows/images.h"
#include "tables/static_data_center.h"

namespace game {

static const ComponentClass<UIImageCtrl, &UIImageCtrl::OnLocalize> kImageCtrlClass;
static const FieldPiece kImagePiece(ClassOf<UIImageCtrl>(), ClassOf<UISprite>());

void UIImageCtrl::SetImage(int imageID) {
  if (!Load(imageID)) return;
  // Only a number with an image wakes the node, and it does so even while the atlas is still
  // loading.
  node().SetActive(true);
  uiSprite().SetEnabled(true);
}

// Returns whether there is an image of that number.
bool UIImageCtrl::Load(int imageID) {
  if (imageID == -1) return false;
  static PerLogin<std::set<int>> unknown;  // each is logged once
  const auto image = unknown->contains(imageID) ? nullptr : StaticDataCenter::GetIconImageData(imageID);
  if (!image && imageID > 0) {
    unknown->insert(imageID);
    ShowPlaceholder();
    return false;
  }
  if (!image || image->atlasName.empty() || image->imageName.empty()) {
    HideImage();
    return false;
  }
  imageID_ = imageID;
  // Others may have written to the sprite since.
  const bool asked = atlas_.Waiting()
                         ? atlas_.WaitsFor(image->atlasName)
                         : atlas_.Holds(image->atlasName) && uiSprite().SpriteName() == sprite_name_;
  // Another sprite of the same atlas goes on; if that atlas is held, the branch below shows it
  // without a request.
  if (asked && sprite_name_ == image->imageName) return true;
  Init();
  uiSprite().SetSprite("");
  uiSprite().SetAtlas({});
  sprite_name_ = image->imageName;
  if (atlas_.Holds(image->atlasName)) {
    // A request still under way for another atlas must not arrive later and replace this picture.
    atlas_.Cancel();
    Show(atlas_.Held());
  } else if (uiSprite().HasSprite(sprite_name_)) {  // in a shared atlas, so nothing is loaded or allocated
    atlas_.Drop();
    uiSprite().SetSprite(sprite_name_);
    FitToSprite();
  } else {
    atlas_.Ask(std::string(image->atlasName), {this, &UIImageCtrl::Show});
  }
  return true;
}

void UIImageCtrl::Show(const Ref<Asset>& atlas) {
  if (!atlas) return;
  uiSprite().SetAtlas(atlas.As<Atlas>());
  uiSprite().SetSprite(sprite_name_);
  FitToPicture(*atlas.As<Atlas>());
}

void UIImageCtrl::ShowPlaceholder() {
  constexpr std::string_view kPlaceholder = "marks/glyph_question";
  HideImage();
  if (uiSprite().HasSprite(kPlaceholder)) uiSprite().SetSprite(kPlaceholder);
}

void UIImageCtrl::HideImage() {
  // After this OnLocalize() changes nothing, as Load() returns at once for -1.
  imageID_ = -1;
  atlas_.Drop();
  uiSprite().SetSprite("");
  uiSprite().SetAtlas({});
}

// The language may have another image of that number.
void UIImageCtrl::OnLocalize() { Load(imageID_); }

}  // namespace game
