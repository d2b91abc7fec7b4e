#pragma once

#include "engine/ui/sprite.h"
#include "shell/asset_provider.h"

namespace game {

// Shows a texture, or a part of it, by the number that tables give it. The old one stays until the new one is
// there.
class UITextureCtrl : public Component {
 public:
  UITextureCtrl();

  Field<bool> spriteSize{"spriteSize", false};                // as large as what it shows
  Field<bool> clearBeforeChange{"clearBeforeChange", false};  // rather nothing than the old one
  Field<int> fixImageID{"fixImageID", -1};                    // shown from the start

  // False if no table knows the number. Asked for what it shows already, it runs its callback again.
  bool SetTexture(int textureID);
  // In two steps: loads now, shows when the moment has come.
  void LoadTexture(int textureID);
  void SetPreLoadTextureInfo();
  void ReleaseTexture();

  bool isLoadComplete() const { return isLoadComplete_; }
  bool preLoadReady() const { return early_.Held() != nullptr; }

  // The widget beside it, which is added if there is none.
  UITexture& uiTexture();
  bool Gray() { return uiTexture().Gray(); }
  void SetGray(bool gray) { uiTexture().SetGray(gray); }

  void OnStart() override;
  void OnLocalize();

 protected:
  // Around each SetTexture(). Who overrides them calls the base first.
  virtual void StartLoadCallback() {}
  virtual void LoadFinishedCallback();

 private:
  // Notes what is to be shown for a number. False if no table knows it.
  bool Choose(int textureID);
  void LoadTextureFileOver(const Ref<Asset>& texture);
  void LoadTextureFileOverReadyToSet(const Ref<Asset>& texture);
  void Show();

  int originId_ = -1;
  std::string name_;  // of the texture asked for last
  Rect part_;
  AssetUse texture_;
  AssetUse early_;  // waits for its moment
  Ref<UITexture> uiTexture_;
  bool isLoadComplete_ = false;
};

}  // namespace game
