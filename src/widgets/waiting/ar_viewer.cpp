/*
 * Shows a hero over the camera picture and lets the player put him down by touch. OpenGame clears
 * the last session, starts the camera and loads the model, which is parked far away once it has
 * arrived. The first touch brings it into view and, through onFirstPlaced, starts the entrance
 * with its sound; later touches only move it. CloseGame ends the camera alone, close() also lets
 * go of the model.
 */
#include "widgets/waiting/ar_viewer.h"

#include "engine/app_events.h"
#include "engine/draw/camera.h"
#include "engine/draw/particle_system.h"
#include "engine/scene/world.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "tables/rows/skills.h"

namespace game {
namespace {

const ComponentClass<ArModelHit> kArModelHitClass;
const ComponentClass<ArGameManager, &ArGameManager::close, &ArGameManager::onTestClick> kArGameManagerClass;

// The viewer always plays the entrance, whichever hero a stage has shown last.
const ModelDisplayInfo& ArDisplay() {
  // This is the shared entry for the display type, not a copy, so its list is set anew before each
  // use.
  ModelDisplayInfo& display = *DisplayInfoOf(EmModelDisplayType::ArModelHit);
  display.animationArray = AnimationListOf(display.animationOrder);
  return display;
}

}  // namespace

void ArModelHit::Park(Node& model) {
  hitTransform = &model;
  model.SetWorldPosition({10000, 10000, 10000});
  parked_ = true;
}

void ArModelHit::OnUpdate() {
  const auto touch = hitTransform ? Input::Current().Primary() : nullptr;
  // A touch counts when it begins and while it moves. One that is held still or just ending
  // changes nothing.
  if (!touch || (!touch->began && (touch->ended || touch->delta == Vec2()))) return;
  // Buttons that lie above the view keep their touches.
  if (PointerEvents::Current().HitAt(touch->position).node != &node()) return;
  LogInfo("touch position (", touch->position.x, ", ", touch->position.y, ")");
  TouchScreen(touch->position);
}

void ArModelHit::TouchScreen(Vec2 touchPos) {
  const Ref<Camera> camera = Camera::ByLayer(node().Layer());
  if (!hitTransform || !camera) return;
  // Only x and y follow the finger; the depth is that of this node.
  hitTransform->SetWorldPosition(Vec3(camera->ScreenToWorld(Vec3(touchPos)).Xy(), node().WorldPosition().z));
  // The mark is cleared before the call, so the entrance starts once for each Park().
  if (std::exchange(parked_, false)) onFirstPlaced();
}

Ref<ArGameManager> ArGameManager::GetInstance() { return World::Current().FindComponent<ArGameManager>(); }

void ArGameManager::OnWake() {
  if (AppEvents::Exists()) AppEvents::Current().paused.Add(this, &ArGameManager::OnApplicationPause);
}

void ArGameManager::OpenGame(int32_t modelId, bool niceModel, int32_t heroId) {
  // Must come before the load, since ShowArModel refuses while an earlier model is still there.
  close();
  isInArGame_ = true;
  m_heroId_ = heroId;
  arCarmera->SetTexture(ArCameraPort::Get().Start());
  // Without a camera picture the model is loaded all the same, only the prompt differs.
  ShowText(TextOf(arCarmera->MainTexture() ? "Ar_TapToPlace" : "Ar_NoCamera"));
  ShowArModel(modelId, niceModel);
}

void ArGameManager::CloseGame() {
  // Makes a second call harmless: close() and OnDestroy may both come here, but the camera is
  // stopped once.
  if (!std::exchange(isInArGame_, false)) return;
  if (arCarmera) arCarmera->SetTexture(nullptr);
  ArCameraPort::Get().Stop();
}

void ArGameManager::close() {
  modelController->Release();
  // Without a target ArModelHit ignores touches.
  arModelHit->hitTransform = nullptr;
  CloseGame();
}

void ArGameManager::ShowArModel(int32_t modelId, bool niceModel) {
  // Refuses an ID that isn't positive and a second model while one is named in modelObj or already
  // handed to ArModelHit.
  if (modelId <= 0 || !modelController->modelObj->AssetName().empty() || arModelHit->hitTransform) return;
  modelController->isModelGray = false;
  modelController->LoadModel(modelId, ArDisplay(),
                             {.callback = {this, &ArGameManager::OnModelLoaded}, .niceModel = niceModel});
}

void ArGameManager::OnModelLoaded(float time) {
  if (!modelController->modelObj->IsLoaded()) return;
  modelBornTime_ = time;
  for (auto* particles : modelController->node().GetComponentsInChildren<ParticleSystem>()) {
    particles->node().SetActive(false);
  }
  arModelHit->onFirstPlaced = {this, &ArGameManager::RePlayModelAnimation};
  arModelHit->Park(modelController->node());
}

void ArGameManager::RePlayModelAnimation() {
  // The test button may call this before a model has arrived.
  if (!arModelHit->hitTransform) return;
  modelController->SetAnimaArray(ArDisplay().animationArray);
  if (const auto row = HeroSkillTemplateVODataCenter::GetTemplateVO(m_heroId_, true)) {
    AudioMgr::PlaySound(row->chusheng);
  }
  hideText();
  isModelInBorn_ = true;
  // Drops the end scheduled by an earlier run. With an entrance of 3 seconds replayed after 2,
  // isModelInBorn_ would otherwise end at 3 instead of 5.
  CancelCalls();
  CallLater(&ArGameManager::ModelBornOver, modelBornTime_);
}

void ArGameManager::ShowText(std::string_view content) {
  promptText->SetText(content);
  promptText->node().SetActive(true);
}

void ArGameManager::OnApplicationPause(bool paused) {
  // Shown on leaving, so that the prompt is already there when the player comes back.
  if (paused && isInArGame_) ShowText(TextOf("resume_ar"));
}

void ArGameManager::OnClick() { arClickEvent(Input::Current().Position()); }

}  // namespace game
