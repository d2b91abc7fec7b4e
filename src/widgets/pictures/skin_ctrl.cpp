/*
 * Gives a sprite the atlas and picture of a skin number, but only while it has no atlas:
 * SetImage() tests this before the request and Fill() again on arrival.
 */
#include "widgets/pictures/skin_ctrl.h"

#include "engine/scene/node.h"
#include "framework/layout/completion.h"
#include "tables/static_data_center.h"

namespace game {

static const ComponentClass<UISkinCtrl, &UISkinCtrl::OnLocalize> kSkinCtrlClass;
static const FieldPiece kSkinPiece(ClassOf<UISkinCtrl>(), ClassOf<UISprite>());

static constexpr std::string_view kHeroHeads = "atlas_yingxiongtouxiang";

void UISkinCtrl::OnStart() {
  if (fitMode && spriteSize) {
    LogWarning("fitMode and spriteSize are mutually exclusive");
    // With both set, `spriteSize` wins.
    fitMode = false;
  }
  SetImage(myImageId);
}

void UISkinCtrl::SetImage(int imageID) {
  const auto skin = StaticDataCenter::GetUISkinInfo(imageID);
  if (!skin || uiSprite().GetAtlas()) return;
  Init();
  myImageId = imageID;
  node().SetActive(true);
  std::string atlas = skin->atlasName;
  // Only atlas names containing kHeroHeads get a suffix; an IconShaper other than 1 or 2 leaves
  // them plain.
  if (atlas.find(kHeroHeads) != std::string::npos) {
    if (IconShaper == 1) atlas += "_yuan";
    if (IconShaper == 2) atlas += "_ling";
  }
  if (atlas.empty() || skin->spriteName.empty()) return;
  sprite_name_ = skin->spriteName;
  atlas_.Ask(atlas, {this, &UISkinCtrl::Fill});
}

void UISkinCtrl::Fill(const Ref<Asset>& atlas) {
  UISprite& sprite = uiSprite();
  // The sprite may have been given an atlas while this one was loading.
  if (!atlas || sprite.GetAtlas()) return;
  // A sprite name that is already set is kept.
  if (sprite.SpriteName().empty()) sprite.SetSprite(sprite_name_);
  sprite.SetAtlas(atlas.As<Atlas>());
  FitToPicture(*atlas.As<Atlas>());
}

}  // namespace game
