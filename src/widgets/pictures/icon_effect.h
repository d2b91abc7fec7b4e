#pragma once

#include <string>
#include <string_view>

#include "engine/scene/component.h"
#include "engine/scene/template.h"
#include "shell/asset_provider.h"

namespace game {

class UIIconCtrl;
class UIImageCtrl;

// An effect that is drawn right above an icon. A newer request replaces one that is still loading.
class HeadIconEffectCtrl : public Component {
 public:
  // The drawing order is tied to the icon after `waitFrame` frames. An empty name removes the effect.
  void LoadEffect(std::string_view effectName, UIImageCtrl& dep, int waitFrame);
  void ClearEffect();
  void SetScale(float pscale);
  void SetActive();  // shows one that was hidden
  const std::string& effectName() const { return name_; }

  void OnUpdate() override;

 private:
  void Place(const Ref<Asset>& asset);
  void FollowIcon();

  AssetUse template_{ClassOf<Template>()};
  std::string name_;
  Ref<UIImageCtrl> icon_;
  Ref<Node> effect_;
  float scale_ = 1;
  int frames_to_wait_ = 0;
};

class ArtifactIconEffectCtrl : public HeadIconEffectCtrl {};

// All of these do nothing for a null control.
namespace MUtils {

// Frame 0 is the default frame. It ends up drawn above `headIcon`, if that is given.
void SetHeadIconFrame(int32_t headFrameId, const Ref<UIImageCtrl>& dep, float scaleSize = 1,
                      const Ref<UIImageCtrl>& headIcon = {});
void SetHeadIcon(int32_t headIconId, const Ref<UIImageCtrl>& dep, bool loadEffect = true,
                 float scaleSize = 1);

// The glow of an artifact: the common one of its grade, one by its name, or the one that it has for itself.
void SetArtifaceEffect(int32_t grade, const Ref<UIImageCtrl>& dep, float scale, int waitFrame);
void SetArtifactEffect(int32_t grade, UIIconCtrl& dep, float scale);
void SetArtifactEffectByEffectName(std::string_view effectName, const Ref<UIImageCtrl>& dep, float scale,
                                   int waitFrame);
void SetArtifactEffectById(int32_t artifactTempId, int32_t grade, const Ref<UIImageCtrl>& dep, int waitFrame);
void StopArtifactEffect(const Ref<UIImageCtrl>& dep);

}  // namespace MUtils
}  // namespace game
