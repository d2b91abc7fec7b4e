/*
 * Looks up a texture's name and part by its number, asks for the texture and shows it in the
 * widget once it has come. SetTexture() goes straight through to Show(), while LoadTexture() stops
 * with the texture held in early_, until SetPreLoadTextureInfo() moves it to texture_ and shows
 * it. Both ways share originId_, name_ and part_, which speak of the number chosen last.
 */
#include "widgets/pictures/texture_ctrl.h"

#include "data_types/LoadTextureComplete.h"
#include "engine/draw/texture.h"
#include "engine/scene/node.h"
#include "framework/layout/completion.h"
#include "shell/data_hub.h"
#include "tables/rows/images.h"
#include "tables/static_data_center.h"
#include "widgets/pictures/fit_picture.h"

namespace game {

static const ComponentClass<UITextureCtrl, &UITextureCtrl::OnLocalize> kTextureCtrlClass;
static const FieldPiece kTexturePiece(ClassOf<UITextureCtrl>(), ClassOf<UITexture>());

UITextureCtrl::UITextureCtrl() : texture_(ClassOf<Texture>()), early_(ClassOf<Texture>()) {}

UITexture& UITextureCtrl::uiTexture() {
  if (!uiTexture_) uiTexture_ = node().GetComponent<UITexture>();
  if (!uiTexture_) uiTexture_ = &node().AddComponent<UITexture>();
  return *uiTexture_;
}

void UITextureCtrl::OnStart() {
  if (fixImageID > 0) SetTexture(fixImageID);
}

bool UITextureCtrl::SetTexture(int textureID) {
  isLoadComplete_ = false;
  StartLoadCallback();
  early_.Drop();
  if (!Choose(textureID)) {
    texture_.Cancel();
    uiTexture().SetEnabled(false);
    return false;
  }
  node().SetActive(true);
  // The request under way ends in Show(), which reads part_ only then, so another part of the same
  // texture needs no second request.
  if (texture_.WaitsFor(name_)) return true;
  // Only a different texture leaves a gap; another part of the one already held replaces the old
  // part directly.
  if (clearBeforeChange && !texture_.Holds(name_)) uiTexture().SetTexture({});
  if (name_.empty()) {
    texture_.Cancel();
    return true;
  }
  texture_.Ask(name_, {this, &UITextureCtrl::LoadTextureFileOver});
  return true;
}

void UITextureCtrl::LoadTextureFileOver(const Ref<Asset>& texture) {
  if (texture) {
    // Comes before Show(), so an override runs while the widget still has its earlier picture.
    // After a failed load isLoadComplete_ stays false.
    LoadFinishedCallback();
    Show();
  } else {
    LogWarning("LoadTextureFileOver: Convert ", name_, " to Texture failed.");
  }
}

bool UITextureCtrl::Choose(int textureID) {
  originId_ = textureID;
  const auto data = StaticDataCenter::GetTextureData(textureID);
  name_ = data ? data->textureName : "";
  if (data) part_ = data->bWhole ? Rect{0, 0, 1, 1} : Rect{data->x, data->y, data->w, data->h};
  return data != nullptr;
}

void UITextureCtrl::LoadFinishedCallback() {
  isLoadComplete_ = true;
  DynamicDataCenter::Current().ReceiveData(EmDataType::LoadTextureComplete, {Value(texture_.Held())});
}

void UITextureCtrl::Show() {
  UITexture& widget = uiTexture();
  widget.SetEnabled(true);
  widget.SetTexture(texture_.Held().As<Texture>());
  widget.SetUvRect(part_);
  if (spriteSize) widget.MakePixelPerfect();
  FitPicture(widget);
}

void UITextureCtrl::LoadTexture(int textureID) {
  texture_.Cancel();
  early_.Drop();
  if (!Choose(textureID) || name_.empty()) return;
  early_.Ask(name_, {this, &UITextureCtrl::LoadTextureFileOverReadyToSet}, LoadPriority::LowLoad);
}

void UITextureCtrl::LoadTextureFileOverReadyToSet(const Ref<Asset>& texture) {
  if (!texture) LogWarning("LoadTextureFileOver: Convert ", name_, " to Texture failed.");
}

void UITextureCtrl::SetPreLoadTextureInfo() {
  // If the early load has not arrived or has failed, the same number goes the ordinary way.
  if (preLoadReady()) {
    texture_.TakeFrom(early_);
    Show();
  } else {
    SetTexture(originId_);
  }
}

void UITextureCtrl::ReleaseTexture() {
  // With -1 there is nothing to clear, and uiTexture() isn't called, which could add a widget for
  // nothing.
  if (originId_ != -1) uiTexture().SetTexture({});
  texture_.Drop();
  early_.Drop();
  originId_ = -1;
  isLoadComplete_ = false;
}

// The language may have another texture of that number.
void UITextureCtrl::OnLocalize() {
  if (originId_ != -1) SetTexture(originId_);
}

}  // namespace game
