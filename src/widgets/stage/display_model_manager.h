#pragma once

#include <array>
#include <memory>

#include "engine/draw/texture.h"
#include "engine/scene/template.h"
#include "engine/ui/sprite.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/stage/load_controller.h"

namespace game {

struct HeroTemplateVO;

struct ShowModelOptions {
  CheckModelAnimTime callback = {};
  bool isModelGray = false;
  Ptr<const HeroTemplateVO> heroData = nullptr;  // says whether the hero makes an entrance
  bool isPlayAni = true;
  bool ignoreTimeScale = false;
  std::string_view customBgName = {};
  int64_t wearer = 0;  // the key of the hero whose artifact the model holds; its hand is empty without one
};

// A stage for models: the piece `ModelStage`, or `HeroTheatre` around it. Each screen has its own. The static
// operations go to the stage of the topmost screen in sight, and do nothing without one.
//
//   DisplayModelManager::ShowModel(row.model, true, EmModelDisplayType::HeroPanelHeroDisplayInfo);
class DisplayModelManager : public Component {
 public:
  static Ref<DisplayModelManager> instance();

  static void ShowModel(int32_t modelID, bool niceModel, EmModelDisplayType displayType,
                        ShowModelOptions options = {});
  static void ShowArtifactModel(int32_t modelID, int32_t grade, bool niceModel,
                                EmModelDisplayType displayType);
  static void ShowModelNextArtifact(EmModelDisplayType displayType);  // only its background
  static void ShowCompetitionHero(int32_t hero1, int32_t hero2, int32_t hero3);
  // Beside the main model, where its own display type places it. An id below 1 removes it.
  static void ShowSecondModel(int32_t modelID, EmModelDisplayType displayType,
                              Ptr<const HeroTemplateVO> heroData = nullptr);
  static void ShowOnlyBackGround(EmModelDisplayType type) { ShowModels({}, type); }
  // Several heroes side by side.
  static void ShowModels(std::span<const LoadDisplayModelInfoData> infos, EmModelDisplayType type,
                         std::span<const CheckModelAnimTime> bornCallList = {});
  static Ref<Node> ShowFortuneCup();
  // A dice.
  static Ref<Node> ShowShaiZi();
  static Ptr<ModelDisplayInfo> GetDisplayInfo(EmModelDisplayType displayType);  // with its clips chosen
  static void SetDisplayInfo(Ptr<const ModelDisplayInfo> display);

  static void SetModelGray(bool isGray);
  static void SetModelAlpha(float val);
  static void SetBgColor(Color clr);
  static void SetLoginBgName(std::string_view bgName);
  static void PlayHeroBornSound(int32_t heroID);  // at most once in ten seconds
  static void ClearLoadingResName();

  // Clears a stage that has just gone out of sight, or else the current one. A screen need not call it: a
  // stage clears itself when its screen is closed.
  static void Release();
  static void HideModel();
  static void DestoryModel();

  // What the stage shows at present.
  static int32_t CurrentShowModelId();
  static EmModelDisplayType CurrentDisplayType();

  void Show(int32_t modelID, bool niceModel, EmModelDisplayType displayType, ShowModelOptions options = {});
  void Clear();
  // Each effect begins anew.
  void PlayLevelUpEffect() { PlayEffect(heroLevelUpEffect); }
  void PlayRecruitEffect() { PlayEffect(recruitEffect); }
  void PlayEquipEffect() { PlayEffect(heroEquipEffect); }

  Field<DisplayModelController> showModelCtrl{"showModelCtrl"};

  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;

 private:
  static void PlayEffect(const Ref<UIParticleEffect>& effect);
  void Apply(Ptr<const ModelDisplayInfo> display);
  void ShowBackground(const ModelDisplayInfo& display);
  void ClearBackground();
  Ref<Node> ShowProp(Ref<Node>& prop, std::string_view asset);
  void ClearChampions();
  void Stand(LoadDisplayModelInfoData info, size_t modelCount, float shift, CheckModelAnimTime born);
  LoadDisplayModelController& GetController(size_t modelCount, const LoadDisplayModelInfoData& infoData);

  Field<Node> showModelRoot{"showModelRoot"};
  Field<UITexture> bgRender{"bgRender"};
  Field<UIParticleEffect> heroLevelUpEffect{"heroLevelUpEffect"};
  Field<UIParticleEffect> recruitEffect{"recruitEffect"};
  Field<UIParticleEffect> heroEquipEffect{"heroEquipEffect"};

  AssetUse background_{ClassOf<Texture>()};
  AssetUse background_effect_{ClassOf<Template>()};
  Ref<Node> bgEffectGo_, qianTongObject_, shaiZiObject_;
  std::array<Ref<DisplayModelController>, 3> champions_;
  std::vector<std::unique_ptr<LoadDisplayModelController>> loadModelCtrls_;  // least recently shown first
  bool was_in_sight_ = false;                                                // in the last frame
  int32_t curryShowModelId_ = 0;
  EmModelDisplayType curryDisplayType_ = {};
};

}  // namespace game
