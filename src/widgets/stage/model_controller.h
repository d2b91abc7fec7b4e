#pragma once

#include "widgets/stage/display_info.h"
#include "widgets/stage/model.h"

namespace game {

using CheckModelAnimTime = Callback<float>;  // receives how long the entrance lasts, once the model stands
constexpr float kModelEntranceSeconds = 2.5f;

struct ModelOptions {
  CheckModelAnimTime callback = {};
  bool niceModel = true;
  bool isPlayAni = true;  // a model that stands there already starts its clips anew
  bool ignoreTimeScale = false;
  bool showEffect = true;
};

// One place of a stage: shows a model as a display record says, and plays its clips. The piece is
// `ModelPlace`.
class DisplayModelController : public Component {
 public:
  Field<UIModel> modelObj{"modelObj"};
  Field<Node> bossAura{"bossAura"};
  Field<Node> gradeParts{"gradeParts"};  // of artifacts
  Field<Node> modelEffect{"modelEffect"};
  bool ShowEffect = true;
  bool isModelGray = false;

  // An id below 1 removes the model; one without a row changes nothing.
  void LoadModel(int32_t modelID, const ModelDisplayInfo& display, ModelOptions options = {});
  void LoadArtifactModel(int32_t modelID, int32_t grade, bool niceModel, const ModelDisplayInfo& display);
  void Release();
  void CancelLoad();  // a model that stands already stays

  // An artifact in the hand of this model and the next ones; grade 0 empties it.
  void Hold(int32_t grade, int32_t model);
  void AddButterflyInMode(const Node& butterflyObj);

  void SetModelGray(bool isGray);
  void SetModelAlpha(float val) { modelObj->SetAlpha(val); }
  void SetAnimaArray(std::span<const ModelAnimation> list) { animator_.SetList(list); }
  void AniReset();
  bool isPlayAni(std::string_view aniName) const { return modelObj->IsPlaying(aniName); }

  void OnUpdate() override;

 private:
  void OnModelLoaded(bool loaded);
  void FillHand();
  void ShowExtras();

  ModelAnimator animator_;
  CheckModelAnimTime ready_;
  bool has_aura_ = false;
  bool isShowEffect_ = true;
  int32_t uiModelArtifactGrade_ = -1;
  int32_t artifactGrade_ = 0;
  std::string artifactName_;  // empty for none
  Ref<Node> ButterflyObj_;
};

// A model of this asset as the last child of `parent`.
UIModel& AddModel(Node& parent, std::string_view asset, Callback<bool> loaded = {});

}  // namespace game
