/*
 * Puts one model on its place, with aura, effect and graded parts around it, and steps it through
 * the clips of a display record. LoadModel() stores the settings and starts the load;
 * OnModelLoaded() then sets the gray state, fills the hand and answers the caller; from there
 * OnUpdate() starts each clip as it falls due. What Hold() was given outlasts the model, so the
 * next doll gets the same artifact.
 */
#include "widgets/stage/model_controller.h"

#include "engine/scene/world.h"
#include "widgets/parts/show.h"

namespace game {

static const ComponentClass<DisplayModelController> kModelControllerClass;

UIModel& AddModel(Node& parent, std::string_view asset, Callback<bool> loaded) {
  // Without a slash rfind() gives npos, and adding 1 wraps to 0, so the whole name is used.
  auto& model = parent.world().NewNode(asset.substr(asset.rfind('/') + 1), &parent).AddComponent<UIModel>();
  model.Load(asset, std::move(loaded));
  return model;
}

void DisplayModelController::LoadModel(int32_t modelID, const ModelDisplayInfo& display,
                                       ModelOptions options) {
  if (modelID < 1) return Release();
  const std::string_view asset = ModelAssetOf(modelID, options.niceModel);
  if (asset.empty()) return;
  const bool stands_already = asset == modelObj->AssetName() && modelObj->IsLoaded();
  // Release() drops the waiting callback and the butterfly, so it has to run before the new
  // options are stored.
  if (!stands_already) Release();
  has_aura_ = display.displayType == EmModelDisplayType::WorldBossModelDisplayInfo ||
              display.displayType == EmModelDisplayType::ClubBossModelDisplayInfo;
  isShowEffect_ = options.showEffect;
  uiModelArtifactGrade_ = -1;
  ready_ = std::move(options.callback);
  modelObj->ignoreTimeScale = options.ignoreTimeScale;
  modelObj->node().SetScale(display.modelScale);
  modelObj->node().SetAngles(display.modelRotate);
  if (!stands_already || options.isPlayAni) animator_.SetList(display.animationArray);
  modelObj->Load(asset, {this, &DisplayModelController::OnModelLoaded});
}

void DisplayModelController::LoadArtifactModel(int32_t modelID, int32_t grade, bool niceModel,
                                               const ModelDisplayInfo& display) {
  if (modelID < 1) return;
  LoadModel(modelID, display, {.niceModel = niceModel, .showEffect = false});  // its grade makes it glow
  // LoadModel() resets the grade to -1 and may call back before it returns, so the grade is set
  // here and the extras are shown again.
  uiModelArtifactGrade_ = grade;
  ShowExtras();
}

void DisplayModelController::OnModelLoaded(bool loaded) {
  if (loaded) {
    SetModelGray(isModelGray);
    // A model that stood already keeps what it holds; only an empty hand is filled.
    if (const Ref<Node> hand = modelObj->PointWeapon(); hand && hand->Children().empty()) FillHand();
    if (!isModelGray) {  // so that the first frame shows the first clip
      if (const auto entry = animator_.Step(0)) modelObj->Play(entry->animtion, entry->time != 0);
    }
  }
  std::exchange(ready_, {})(kModelEntranceSeconds);  // a screen that waits goes on without a model, too
}

void DisplayModelController::ShowExtras() {
  const bool lively = modelObj->IsLoaded() && !isModelGray;
  part::Show(bossAura, lively && has_aura_);
  part::Show(modelEffect, lively && isShowEffect_ && ShowEffect);
  // Unlike aura and effect, these stay visible on a gray model; the -1 that LoadModel() sets hides
  // them.
  part::Show(gradeParts, modelObj->IsLoaded() && uiModelArtifactGrade_ >= 0);
  if (gradeParts) SetArtifactOnOffByGrade(*gradeParts, uiModelArtifactGrade_);
}

void DisplayModelController::Release() {
  ready_ = {};
  modelObj->Load("");
  if (const Ref<Node> butterfly = std::exchange(ButterflyObj_, nullptr)) butterfly->Destroy();
  ShowExtras();
}

void DisplayModelController::CancelLoad() {
  if (!modelObj->IsLoaded()) Release();
}

void DisplayModelController::Hold(int32_t grade, int32_t model) {
  const std::string_view name = grade > 0 ? ModelAssetOf(model, true) : "";
  if (grade == artifactGrade_ && name == artifactName_) return;
  artifactGrade_ = grade;
  artifactName_ = name;
  FillHand();
}

void DisplayModelController::FillHand() {
  const Ref<Node> hand = modelObj->PointWeapon();
  // Without a doll there is nothing to fill yet; OnModelLoaded() comes back here once one stands.
  if (!hand) return;
  while (!hand->Children().empty()) hand->Children().back()->Destroy();
  if (artifactName_.empty()) return;
  if (gradeParts) {
    Node& glow = gradeParts->Clone(hand.Get());
    glow.SetActive(true);
    glow.SetScale(0.4f);
    SetArtifactOnOffByGrade(glow, artifactGrade_);
  }
  AddModel(*hand, artifactName_);
}

void DisplayModelController::AddButterflyInMode(const Node& butterflyObj) {
  // The butterfly is a copy that belongs to this place, and a second call replaces the first copy.
  if (ButterflyObj_) ButterflyObj_->Destroy();
  ButterflyObj_ = &butterflyObj.Clone(&node());
  ButterflyObj_->SetPosition({});
  ButterflyObj_->SetScale(1);
  ButterflyObj_->SetActive(true);
}

void DisplayModelController::SetModelGray(bool isGray) {
  isModelGray = isGray;
  modelObj->SetGray(isGray);
  ShowExtras();
  if (!isGray) return;
  modelObj->Play("DaiJi01", false);
  modelObj->Stop();
  animator_.Rewind(1);  // the entrance is over
}

void DisplayModelController::AniReset() {
  modelObj->Stop();
  animator_.Rewind();
}

void DisplayModelController::OnUpdate() {
  // A gray or absent model does not step the list, so no clip time passes before it can play.
  if (isModelGray || !modelObj->IsLoaded()) return;
  const FrameClock& clock = world().Clock();
  const auto entry = animator_.Step(modelObj->ignoreTimeScale ? clock.real_delta : clock.delta);
  if (entry) modelObj->Play(entry->animtion, entry->time != 0);
}

}  // namespace game
