/*
 * Builds a hero out of four models under one node and steps their clips together. LoadModel() asks
 * for the hero's own model first; OnModelLoaded() then adds artifact, suit effect, horse and
 * harness, because the hand and the height are known only from then on. UpdateAnimArray() has to
 * run each frame, or the list of clips stands still. The parts outlive ReleaseModel() and go with
 * Destroy().
 */
#include "widgets/stage/load_controller.h"

#include "data/heroes/hero_skins.h"
#include "engine/scene/world.h"
#include "tables/rows/skills.h"

namespace game {

LoadDisplayModelInfoData GenerateLoadInfoData::GenerateInfoData(const GenerateLoadParamsNormal& params) {
  // A skin found in the list takes the suit effect away, unless hideSkin is 1: suit 7 with a skin
  // gives 0, and with hideSkin 1 it gives 7.
  const bool wears_skin = params.hideSkin != 1 && HeroSkins::GetSkinTemplateVOBySkinList(params.skinList);
  return {.modelID = params.modelId, .suitEffectId = params.isShowSuit && !wears_skin ? params.suitId : 0};
}

void LoadDisplayModelController::LoadModel(const LoadDisplayModelInfoData& infoData, Node& root,
                                           Callback<> loadBaseFinishCallback) {
  info_ = infoData;
  loadBaseFinishCallback_ = std::move(loadBaseFinishCallback);
  if (!parent_) {
    parent_ = &root.world().NewNode("model", &root);
    for (Ref<UIModel>* part : {&suit_, &horse_, &harness_, &base_}) *part = &AddModel(*parent_, "");
  }
  parent_->SetParent(&root);
  parent_->SetPosition({});
  parent_->SetActive(true);
  base_->castsShadow = info_.isShowShadow;
  // Comes last, since a model that stands already calls back inside Load(), and OnModelLoaded()
  // reads what is stored above.
  base_->Load(ModelAssetOf(info_.modelID, true), {this, &LoadDisplayModelController::OnModelLoaded});
}

void LoadDisplayModelController::OnModelLoaded(bool loaded) {
  constexpr float kSaddleHeight = 70;
  if (!loaded) return bornAnimCallback_(kModelEntranceSeconds);
  loadBaseFinishCallback_();
  // The callback may have called Destroy(), which leaves no parts to go on with.
  if (!parent_) return;
  const WarHorseLoadInfo& mount = info_.warHorseLoadInfo;
  base_->SetShown(mount.modelId < 1);  // a rider waits for the horse
  base_->node().SetPosition({0, mount.modelId > 0 && mount.isUseHd ? kSaddleHeight : 0, 0});
  LoadArtifact();
  LoadSuitEffect();
  LoadMount(*horse_, mount.modelId);
  LoadMount(*harness_, mount.harnessId);
  SetArtifactOnOffByGrade(base_->node(), info_.artifactLoadInfo.artifactGrade);
  animator_.SetList(info_.displayInfo ? info_.displayInfo->animationArray
                                      : std::span<const ModelAnimation>());
  SetModelGray(info_.isGray);
  if (animator_.List().empty()) return;
  const ModelAnimation& first = animator_.List().front();
  // An entrance that plays once lasts as long as its clip, so ChuSheng01 reports 0.9 seconds; a
  // looping or unknown first clip reports 2.5.
  const float birth = first.isOnce ? UIModel::ClipLength(first.animtion) : 0;
  bornAnimCallback_(birth > 0 ? birth : kModelEntranceSeconds);
}

void LoadDisplayModelController::LoadArtifact() {
  const Ref<Node> hand = base_->PointWeapon();
  if (!hand) return;
  while (!hand->Children().empty()) hand->Children().back()->Destroy();
  for (const int32_t id : info_.artifactLoadInfo.artifactIdList) {
    const std::string_view asset = ModelAssetOf(id, true);
    // AddModel() creates its node at once, so the hand is no longer empty and later ids are passed
    // over.
    if (!asset.empty() && hand->Children().empty()) AddModel(*hand, asset);
  }
}

void LoadDisplayModelController::LoadSuitEffect() {
  const auto row =
      info_.suitEffectId != 0 ? EffectTemplateVODataCenter::GetTemplateVO(info_.suitEffectId, true) : nullptr;
  suit_->SetShown(false);  // until the idle clip plays
  suit_->node().SetPosition({0, base_->NaturalSize().y / 2, 0});
  suit_->Load(row ? row->release : "");
}

void LoadDisplayModelController::LoadMount(UIModel& mount, int32_t modelId) {
  const Vec3 kBehindHero = {-90, 24, 0};
  const bool rides = info_.warHorseLoadInfo.isUseHd;
  mount.node().SetPosition(rides || !info_.displayInfo ? Vec3() : kBehindHero);
  // An id below 1 loads nothing and does not run OnMountLoaded(); an id without an asset still
  // calls back, with false, and so reveals the hero.
  if (modelId < 1) return mount.Load("");
  mount.Load(ModelAssetOf(modelId, rides), {this, &LoadDisplayModelController::OnMountLoaded});
}

// Also without the horse, so that a failed load does not hide the hero for good.
void LoadDisplayModelController::OnMountLoaded(bool /*loaded*/) {
  base_->SetShown(true);
  animator_.Rewind();
}

void LoadDisplayModelController::UpdateAnimArray() {
  constexpr float kOverlap = 0.2f;
  constexpr std::string_view kReadyToFight = "ZhanDouDaiJi01";  // the only clip of a horse without a rider
  if (!base_ || !base_->IsLoaded() || info_.isGray) return;
  const auto entry = animator_.Step(base_->world().Clock().delta, kOverlap);
  if (!entry) return;
  // A time of 0 plays the clip once, another time loops it.
  base_->Play(entry->animtion, entry->time != 0);
  for (const Ref<UIModel>& mount : {horse_, harness_}) {
    mount->Play(info_.warHorseLoadInfo.isUseHd ? entry->animtion : kReadyToFight, entry->time != 0);
  }
  if (info_.suitEffectId > 0 && base_->IsPlaying("DaiJi01")) suit_->SetShown(true);
}

void LoadDisplayModelController::SetModelGray(bool isGray) {
  if (!base_) return;
  info_.isGray = isGray;
  for (const Ref<UIModel>& part : {base_, horse_, harness_}) {
    part->SetGray(isGray);
    if (!isGray) continue;
    // Play() before Stop() puts the part at the start of the idle clip and freezes it there.
    part->Play("DaiJi01", false);
    part->Stop();
  }
  if (!isGray) return;
  suit_->SetShown(false);
  animator_.Rewind(1);  // the entrance is over
}

void LoadDisplayModelController::ReleaseModel() {
  if (parent_) parent_->SetActive(false);
}

void LoadDisplayModelController::Destroy() {
  if (base_) {
    // An empty name also replaces the callbacks that point to this controller, so that a late
    // arrival does not reach it.
    for (const Ref<UIModel>& part : {suit_, horse_, harness_, base_}) part->Load("");
  }
  if (parent_) parent_->Destroy();
  parent_ = nullptr;
  suit_ = horse_ = harness_ = base_ = nullptr;
  info_ = {};
}

}  // namespace game
