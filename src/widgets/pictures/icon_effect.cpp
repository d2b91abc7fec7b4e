/*
 * Loads an effect template for an icon and places an instance of it under the icon's node. The
 * MUtils functions choose an effect name from a table row or a grade, and ShowIconEffect() finds
 * or adds the component that takes it. LoadEffect() asks for the template, Place() instantiates it
 * on arrival, and OnUpdate() ties its drawing order to the icon when the wait is over.
 */
#include "widgets/pictures/icon_effect.h"

#include "core/split.h"
#include "data/lists.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/base.h"
#include "tables/rows/role.h"
#include "tables/static_data_center.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {
namespace {

constexpr int32_t kFirstGlowingGrade = 2, kLastGlowingGrade = 6;

const ComponentClass<HeadIconEffectCtrl> kHeadIconEffectClass;
const ComponentClass<ArtifactIconEffectCtrl> kArtifactIconEffectClass;

template <class Effect>
void ShowIconEffect(UIImageCtrl& icon, std::string_view name, float scale, int wait_frames) {
  Ref<Effect> effect = icon.node().GetComponent<Effect>();
  // There is nothing to show or remove, so no component is added.
  if (!effect && name.empty()) return;
  if (!effect) effect = &icon.node().AddComponent<Effect>();
  // The scale comes first: an effect kept for its unchanged name still takes it here, and a new
  // one gets it in Place().
  effect->SetScale(scale);
  effect->LoadEffect(name, icon, wait_frames);
}

}  // namespace

void HeadIconEffectCtrl::LoadEffect(std::string_view effectName, UIImageCtrl& dep, int waitFrame) {
  // The name is already set while the template loads, so a repeated request changes neither the
  // icon nor the wait.
  if (effectName == name_) return;
  ClearEffect();
  if (effectName.empty()) return;
  name_ = effectName;
  icon_ = &dep;
  frames_to_wait_ = waitFrame;
  AskForEffect(template_, name_, {this, &HeadIconEffectCtrl::Place});
}

void HeadIconEffectCtrl::ClearEffect() {
  if (effect_) effect_->Destroy();
  effect_ = {};
  name_.clear();
  template_.Drop();
}

void HeadIconEffectCtrl::SetScale(float pscale) {
  scale_ = pscale;
  if (effect_) effect_->SetScale(scale_);
}

void HeadIconEffectCtrl::SetActive() {
  if (effect_) effect_->SetActive(true);
}

void HeadIconEffectCtrl::OnUpdate() {
  // Counting starts once the instance exists: a wait of 2 ends at the second update after Place().
  if (effect_ && frames_to_wait_ > 0 && --frames_to_wait_ == 0) FollowIcon();
}

void HeadIconEffectCtrl::Place(const Ref<Asset>& asset) {
  // Forgetting the name lets a later request for the same effect pass the test in LoadEffect().
  if (!asset || !icon_) return name_.clear();
  effect_ = &asset.As<Template>()->Instantiate(&icon_->node());
  effect_->SetActive(true);
  effect_->SetPosition({});
  effect_->SetScale(scale_);
  // While frames are left to wait no sprite is passed; FollowIcon() passes it later.
  LayerEffect(*effect_, frames_to_wait_ < 1 ? &icon_->uiSprite() : nullptr);
}

void HeadIconEffectCtrl::FollowIcon() {
  if (icon_) LayerEffect(*effect_, &icon_->uiSprite());
}

void MUtils::SetHeadIconFrame(int32_t headFrameId, const Ref<UIImageCtrl>& dep, float scaleSize,
                              const Ref<UIImageCtrl>& headIcon) {
  if (!dep) return;
  if (headFrameId == 0) headFrameId = StaticDataCenter::GetConstVO()->default_avatar_box;
  if (const auto row = HeadPortraitFrameTemplateVODataCenter::GetTemplateVO(headFrameId, false)) {
    dep->SetImage(row->pictureID);
    ShowIconEffect<HeadIconEffectCtrl>(*dep, row->effectname, scaleSize, 0);
  }
  if (!headIcon) return;
  const int icon_depth = headIcon->uiSprite().Depth(), frame_depth = dep->uiSprite().Depth();
  // The two depths are only shared out anew: icon 7 and frame 5 become icon 5 and frame 7.
  headIcon->uiSprite().SetDepth(std::min(icon_depth, frame_depth));
  dep->uiSprite().SetDepth(std::max(icon_depth, frame_depth));
}

void MUtils::SetHeadIcon(int32_t headIconId, const Ref<UIImageCtrl>& dep, bool loadEffect, float scaleSize) {
  if (headIconId == 0 || !dep) return;
  const auto row = PlayerHeadPortraitTemplateVODataCenter::GetTemplateVO(headIconId, true);
  if (!row) return;
  dep->SetImage(row->imageID);
  // Without `loadEffect` the empty name also removes an effect that was set earlier.
  ShowIconEffect<HeadIconEffectCtrl>(*dep, loadEffect ? row->effectName : "", scaleSize, 0);
}

void MUtils::SetArtifaceEffect(int32_t grade, const Ref<UIImageCtrl>& dep, float scale, int waitFrame) {
  const bool glows = grade >= kFirstGlowingGrade && grade <= kLastGlowingGrade;
  // Grade 2 gives the name ending in BG01 and grade 6 the one ending in BG05.
  SetArtifactEffectByEffectName(glows ? Join("ArtifactDetailsPanel_SpecialEffects_ShenqiBG0", grade - 1) : "",
                                dep, scale, waitFrame);
}

void MUtils::SetArtifactEffect(int32_t grade, UIIconCtrl& dep, float scale) {
  SetArtifaceEffect(grade, dep.iconImg, scale, 0);
}

void MUtils::SetArtifactEffectByEffectName(std::string_view effectName, const Ref<UIImageCtrl>& dep,
                                           float scale, int waitFrame) {
  if (dep) ShowIconEffect<ArtifactIconEffectCtrl>(*dep, effectName, scale, waitFrame);
}

void MUtils::SetArtifactEffectById(int32_t artifactTempId, int32_t grade, const Ref<UIImageCtrl>& dep,
                                   int waitFrame) {
  const auto row = ArtifactTemplateVODataCenter::GetTemplateVO(artifactTempId, true);
  if (!row) return StopArtifactEffect(dep);
  const auto names = Split(row->effect, ';', EmptyPieces::Kept);
  // The names start at grade 2, so grade 4 takes index 2, the third name. Empty pieces are kept
  // above so that a gap does not shift the later ones.
  const int32_t index = grade - kFirstGlowingGrade;
  if (row->effect.empty() || index < 0 || index >= std::ssize(names)) return;
  SetArtifactEffectByEffectName(EntryAt(names, index), dep, 1, waitFrame);
}

void MUtils::StopArtifactEffect(const Ref<UIImageCtrl>& dep) { SetArtifactEffectByEffectName("", dep, 1, 0); }

}  // namespace game
