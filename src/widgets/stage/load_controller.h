#pragma once

#include "widgets/stage/model_controller.h"

namespace game {

struct HeroSkin;

struct ArtifactLoadInfo {
  int32_t artifactGrade = 0;
  std::vector<int32_t> artifactIdList = {};  // model ids; the first that has an asset is held
};

struct WarHorseLoadInfo {
  int32_t modelId = 0;
  int32_t harnessId = 0;
  bool isUseHd = false;  // the hero rides; otherwise the horse stands behind
};

// The parts of one hero on a stage.
struct LoadDisplayModelInfoData {
  int32_t key = 0;  // the caller's place
  int32_t modelID = 0;
  bool isGray = false;
  bool isShowShadow = false;
  int32_t suitEffectId = 0;
  ArtifactLoadInfo artifactLoadInfo = {};
  WarHorseLoadInfo warHorseLoadInfo = {};
  Ptr<const ModelDisplayInfo> displayInfo = nullptr;
};

// What a hero's parts follow from: the model, its suit and the skins that he wears, or the model alone.
struct GenerateLoadParamsNormal {
  int32_t modelId = 0;
  bool isShowSuit = true;
  int32_t suitId = 0;
  int32_t hideSkin = 0;  // 1: the player wants to see no skins
  std::span<const Shared<HeroSkin>> skinList = {};
};
struct GenerateLoadParamsSynth {
  int32_t modelId = 0;
};
struct GenerateLoadInfoData {
  static LoadDisplayModelInfoData GenerateInfoData(const GenerateLoadParamsNormal& params);
  static LoadDisplayModelInfoData GenerateInfoData(const GenerateLoadParamsSynth& params) {
    return {.modelID = params.modelId};
  }
};

// Assembles a hero from model, artifact, suit effect, horse and harness, which arrive in any order.
class LoadDisplayModelController : public Object {
 public:
  ~LoadDisplayModelController() override { Destroy(); }

  void LoadModel(const LoadDisplayModelInfoData& infoData, Node& root,
                 Callback<> loadBaseFinishCallback = {});
  void SetBornAnimCallback(CheckModelAnimTime callback) { bornAnimCallback_ = std::move(callback); }
  void UpdateAnimArray();  // once a frame
  void SetModelGray(bool isGray);
  void ReleaseModel();  // hides it; the next LoadModel() finds its parts loaded
  void Destroy();

  const LoadDisplayModelInfoData& infoData() const { return info_; }
  Ref<Node> firParent() const { return parent_; }

 private:
  void OnModelLoaded(bool loaded);
  void OnMountLoaded(bool loaded);
  void LoadArtifact();
  void LoadSuitEffect();
  void LoadMount(UIModel& mount, int32_t modelId);

  LoadDisplayModelInfoData info_;
  Callback<> loadBaseFinishCallback_;
  CheckModelAnimTime bornAnimCallback_;
  ModelAnimator animator_;
  Ref<Node> parent_;
  Ref<UIModel> suit_, horse_, harness_, base_;
};

}  // namespace game
