/*
 * Puts models, props, backgrounds and effects on the stage that is in sight, which instance()
 * finds. A hero shown by Show() goes through NoteEntrance(), then GetDisplayInfo(), which picks
 * the clips by what was noted, then Apply(), which places the stand and the background, and last
 * to the controller that loads the model. live_stages holds the stages that are switched on; the
 * hero's entrance and the pauses between birth sounds are shared by all of them. Release() and
 * OnDisable() take things down through Clear().
 */
#include "widgets/stage/display_model_manager.h"

#include <algorithm>
#include <map>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/missing_rows.h"
#include "engine/draw/screen.h"
#include "engine/draw/texture.h"
#include "engine/scene/world.h"
#include "engine/ui/tween.h"
#include "framework/panels/panel.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "widgets/parts/show.h"

namespace game {
namespace {

const ComponentClass<DisplayModelManager> kDisplayManagerClass;

// Also the limit for one call of ShowModels(), so a batch can't push out its own controllers in
// GetController().
constexpr size_t kMaxLoadControllers = 16;

// Outlives the login: each stage leaves the list when it is switched off.
std::vector<Ref<DisplayModelManager>> live_stages;

struct StageMemory {
  int32_t entrance = 0;  // of the hero shown last, as its row says: 0 for none, 1 for one with effects
  std::map<int32_t, int64_t> next_birth_sound;  // by hero, a server time
};
PerLogin<StageMemory> stage_memory;

Ref<UIPanelCtrlBase> ScreenOf(const DisplayModelManager& stage) {
  return stage.node().GetComponentInParent<UIPanelCtrlBase>();
}

bool IsStageInSight(const DisplayModelManager& stage) {
  return !ScreenOf(stage) || ScreenOf(stage)->isUIActive();
}

// The hero's row says whether it makes an entrance, which GetDisplayInfo() then takes into the clips.
void NoteEntrance(Ptr<const HeroTemplateVO> hero, EmModelDisplayType type) {
  using enum EmModelDisplayType;
  // The two reveal types go by showBirthAction, the others by showNromalAction. The value stays
  // until the next hero is noted, so it also affects records asked for in between.
  const bool is_reveal = type == RecruitModelDisplayInfo || type == HeightStarModelDisplayInfo;
  stage_memory->entrance = !hero ? 0 : is_reveal ? hero->showBirthAction : hero->showNromalAction;
}

void DestroyProp(Ref<Node>& prop) {
  if (const Ref<Node> shown = std::exchange(prop, nullptr)) shown->Destroy();
}

}  // namespace

Ref<DisplayModelManager> DisplayModelManager::instance() {
  Ref<DisplayModelManager> topmost;
  uint64_t latest = 0;
  for (const Ref<DisplayModelManager>& stage : live_stages) {
    if (!stage || !IsStageInSight(*stage)) continue;
    const uint64_t opened = ScreenOf(*stage) ? ScreenOf(*stage)->OpenOrder() : 0;
    // Of several stages in sight, the one whose screen opened last wins; at a tie, the one
    // switched on later, since it stands further back in the list. A stage without a screen counts
    // as 0: orders 3, 7 and 0 give the stage with 7.
    if (opened < latest) continue;
    topmost = stage;
    latest = opened;
  }
  return topmost;
}

void DisplayModelManager::OnEnable() { live_stages.emplace_back(this); }

void DisplayModelManager::OnDisable() {
  // Leaves the list first, so that instance() no longer finds it. In a tree that is being
  // destroyed nothing is cleared, as the nodes go with it.
  std::erase(live_stages, Ref(this));
  if (showModelCtrl && !node().DyingInTree()) Clear();
}

void DisplayModelManager::OnUpdate() {
  // Release() needs the last known state, because a closing screen may be out of sight by the time
  // it calls.
  was_in_sight_ = IsStageInSight(*this);
  for (const auto& controller : loadModelCtrls_) {
    if (controller->firParent() && controller->firParent()->IsActive()) controller->UpdateAnimArray();
  }
}

Ptr<ModelDisplayInfo> DisplayModelManager::GetDisplayInfo(EmModelDisplayType displayType) {
  const Ptr<ModelDisplayInfo> display = DisplayInfoOf(displayType);
  if (!display) return nullptr;
  const bool lively = stage_memory->entrance > 0;
  // Written into the shared record, so each call replaces the clips chosen before. With an
  // entrance of 0 the list is that of DaiJi, whatever the record's order says.
  display->animationArray = AnimationListOf(lively ? display->animationOrder : EmModelAnimationOrder::DaiJi);
  return display;
}

void DisplayModelManager::ShowModel(int32_t modelID, bool niceModel, EmModelDisplayType displayType,
                                    ShowModelOptions options) {
  if (const auto stage = instance()) stage->Show(modelID, niceModel, displayType, std::move(options));
}

void DisplayModelManager::Show(int32_t modelID, bool niceModel, EmModelDisplayType displayType,
                               ShowModelOptions options) {
  // Has to come before GetDisplayInfo(), which reads what is noted here.
  NoteEntrance(options.heroData, displayType);
  Ptr<ModelDisplayInfo> display = GetDisplayInfo(displayType);
  // The name stays in the record and so serves later calls without a customBgName too.
  if (display && !options.customBgName.empty()) display->bgName = options.customBgName;
  Apply(display);
  // For a type without a record, the model goes by the record of the type shown last. After
  // Clear() that type is None, and nothing is loaded.
  if (!display) display = DisplayInfoOf(curryDisplayType_);
  if (!display) return;
  if (DisplayInfoOf(displayType)) curryDisplayType_ = displayType;
  curryShowModelId_ = std::max(modelID, 0);
  if (modelID > 0) showModelCtrl->isModelGray = options.isModelGray;
  const auto held = ArtifactDataCenter::GetLoadArtifactInfo(options.wearer);
  showModelCtrl->Hold(held.grade, held.modelID);
  // Formation pets use the heroes' record, so their smaller size has to come from the node. It is
  // set each time, as the same stand serves the other types.
  showModelCtrl->node().SetScale(displayType == EmModelDisplayType::FormationPetDisplayInfo ? 0.6f : 1);
  showModelCtrl->LoadModel(modelID, *display,
                           {std::move(options.callback), niceModel, options.isPlayAni,
                            options.ignoreTimeScale, stage_memory->entrance == 1});
}

void DisplayModelManager::SetDisplayInfo(Ptr<const ModelDisplayInfo> display) {
  if (const auto stage = instance()) stage->Apply(display);
}

void DisplayModelManager::Apply(Ptr<const ModelDisplayInfo> display) {
  if (!display) return part::Show(bgRender, false);
  // Set here as well, so that Release() finds the stage even when its screen closes before the
  // next OnUpdate().
  was_in_sight_ = true;
  showModelRoot->SetActive(true);
  const Vec2 screen = MainScreen().Size();
  const Vec3 place(display->PositionAt(screen.x / screen.y));
  showModelCtrl->node().SetPosition(place);
  for (const auto& effect : {Ref(heroLevelUpEffect), Ref(heroEquipEffect)}) {
    if (effect) effect->node().SetPosition(place);
  }
  ShowBackground(*display);
}

void DisplayModelManager::ShowBackground(const ModelDisplayInfo& display) {
  const bool has_picture = bgRender && display.isShowBackground && !display.bgName.empty();
  // The same picture stays up while it is asked for again; another one is taken down first, so the
  // old one isn't seen while the new one loads.
  if (!has_picture || !background_.Holds(display.bgName)) ClearBackground();
  if (has_picture) {
    background_.Ask(display.bgName, {this, [this](const Ref<Asset>& texture) {
                                       bgRender->SetTexture(texture.As<Texture>());
                                       part::Show(bgRender, texture != nullptr);
                                     }});
  }
  std::string effect = display.bgEffectName;
  for (const MultilanguageRes& entry : display.multilanguageBgEffectName) {
    // A later entry for the same language wins; without a match, bgEffectName stands.
    if (entry.language == Localization::curLanguage()) effect = entry.effectName;
  }
  DestroyProp(bgEffectGo_);
  if (effect.empty()) return background_effect_.Drop();
  AskForEffect(background_effect_, effect, {this, [this](const Ref<Asset>& form) {
                                              if (!form) return;
                                              bgEffectGo_ =
                                                  &form.As<Template>()->Instantiate(showModelRoot.Get());
                                              bgEffectGo_->SetSiblingIndex(0);
                                              LayerEffect(*bgEffectGo_, nullptr);
                                            }});
}

void DisplayModelManager::ClearBackground() {
  if (bgRender) bgRender->SetTexture({});
  part::Show(bgRender, false);
  background_.Drop();
}

void DisplayModelManager::ShowArtifactModel(int32_t modelID, int32_t grade, bool niceModel,
                                            EmModelDisplayType displayType) {
  const auto stage = instance();
  const auto display = GetDisplayInfo(displayType);
  SetDisplayInfo(display);
  if (stage && display) stage->showModelCtrl->LoadArtifactModel(modelID, grade, niceModel, *display);
}

// Sets only place, background and clips; the model on the stand isn't loaded anew.
void DisplayModelManager::ShowModelNextArtifact(EmModelDisplayType displayType) {
  SetDisplayInfo(GetDisplayInfo(displayType));
}

// Takes hero ids and reads the models from the heroes' rows. The background comes from the record
// of the first place alone.
void DisplayModelManager::ShowCompetitionHero(int32_t hero1, int32_t hero2, int32_t hero3) {
  const auto stage = instance();
  if (!stage) return;
  using enum EmModelDisplayType;
  const std::pair<int32_t, EmModelDisplayType> places[] = {{hero1, competitionDisplayInfoTop1},
                                                           {hero2, competitionDisplayInfoTop2},
                                                           {hero3, competitionDisplayInfoTop3}};
  stage->Apply(GetDisplayInfo(competitionDisplayInfoTop1));
  stage->showModelCtrl->Release();
  for (size_t i = 0; i < std::size(places); ++i) {
    Ref<DisplayModelController>& place = stage->champions_[i];
    // Stands are cloned on first use and kept; ClearChampions() only releases them.
    if (!place) {
      place = stage->showModelCtrl->node()
                  .Clone(stage->showModelRoot.Get())
                  .GetComponent<DisplayModelController>();
    }
    const auto hero = places[i].first > 0 ? RowLoggedOnce<HeroTemplateVO>(places[i].first) : nullptr;
    // Switched off for an id of 0 or less, or one without a row, so that an earlier champion
    // doesn't stay in view.
    place->node().SetActive(hero != nullptr);
    if (!hero) continue;
    const ModelDisplayInfo& display = *GetDisplayInfo(places[i].second);
    place->node().SetPosition(Vec3(display.modelPosition));
    place->LoadModel(hero->model, display);
  }
}

void DisplayModelManager::ShowModels(std::span<const LoadDisplayModelInfoData> infos, EmModelDisplayType type,
                                     std::span<const CheckModelAnimTime> bornCallList) {
  constexpr float kBetweenModels = 220;
  const auto stage = instance();
  const auto display = GetDisplayInfo(type);
  if (!stage || !display) return;
  stage->showModelCtrl->Release();
  for (const auto& controller : stage->loadModelCtrls_) controller->ReleaseModel();
  stage->Apply(display);
  infos = infos.first(std::min(infos.size(), kMaxLoadControllers));
  for (size_t i = 0; i < infos.size(); ++i) {
    if (infos[i].modelID < 1) continue;
    LoadDisplayModelInfoData info = infos[i];
    info.displayInfo = display;
    // Centres the row on the record's position: three models are shifted by -220, 0 and 220, two
    // by -110 and 110. An entry without a model keeps its gap.
    const float along = static_cast<float>(i) - static_cast<float>(infos.size() - 1) / 2;
    stage->Stand(std::move(info), infos.size(), along * kBetweenModels,
                 i < bornCallList.size() ? bornCallList[i] : CheckModelAnimTime());
  }
}

void DisplayModelManager::ShowSecondModel(int32_t modelID, EmModelDisplayType displayType,
                                          Ptr<const HeroTemplateVO> heroData) {
  const auto stage = instance();
  if (!stage) return;
  // Comes before the check of modelID, so an id of 0 just lets the second model go. The one on the
  // main stand isn't touched.
  for (const auto& controller : stage->loadModelCtrls_) controller->ReleaseModel();
  NoteEntrance(heroData, displayType);
  const auto display = GetDisplayInfo(displayType);
  if (modelID < 1 || !display) return;
  stage->showModelRoot->SetActive(true);
  stage->Stand({.modelID = modelID, .isShowShadow = true, .displayInfo = display}, 1, 0, {});
}

void DisplayModelManager::Stand(LoadDisplayModelInfoData info, size_t modelCount, float shift,
                                CheckModelAnimTime born) {
  const ModelDisplayInfo& display = *info.displayInfo;
  info.warHorseLoadInfo.isUseHd = display.animationOrder != EmModelAnimationOrder::DaiJi;
  LoadDisplayModelController& controller = GetController(modelCount, info);
  controller.SetBornAnimCallback(std::move(born));
  controller.LoadModel(info, *showModelRoot);
  controller.firParent()->SetPosition(Vec3(display.modelPosition + Vec2{shift, 0}));
  controller.firParent()->SetScale(display.modelScale);
}

LoadDisplayModelController& DisplayModelManager::GetController(size_t modelCount,
                                                               const LoadDisplayModelInfoData& infoData) {
  // For a single model the id alone decides; with several the key must match too, which tells
  // entries with the same model apart.
  const auto parked = std::ranges::find_if(loadModelCtrls_, [&](const auto& controller) {
    const LoadDisplayModelInfoData& held = controller->infoData();
    return held.modelID == infoData.modelID && (modelCount < 2 || held.key == infoData.key) &&
           !controller->firParent()->IsActive();
  });
  if (parked != loadModelCtrls_.end()) {
    // Moves the controller to the back, which keeps the list in order of last use. The front one
    // is therefore the longest unused, and the one to drop when 16 are held.
    std::rotate(parked, parked + 1, loadModelCtrls_.end());
  } else {
    if (loadModelCtrls_.size() >= kMaxLoadControllers) loadModelCtrls_.erase(loadModelCtrls_.begin());
    loadModelCtrls_.push_back(std::make_unique<LoadDisplayModelController>());
  }
  // The list holds pointers, so the reference survives a growing vector, but not the removal of
  // its controller.
  return *loadModelCtrls_.back();
}

Ref<Node> DisplayModelManager::ShowProp(Ref<Node>& prop, std::string_view asset) {
  if (prop) return prop;
  showModelCtrl->Release();
  ClearBackground();
  was_in_sight_ = true;
  showModelRoot->SetActive(true);
  prop = &AddModel(*showModelRoot, asset).node();
  prop->SetPosition({0, 110, 0});
  prop->SetScale(2.4f);
  return prop;
}

Ref<Node> DisplayModelManager::ShowFortuneCup() {
  const auto stage = instance();
  return stage ? stage->ShowProp(stage->qianTongObject_, "props/fortune_cup") : nullptr;
}

Ref<Node> DisplayModelManager::ShowShaiZi() {
  const auto stage = instance();
  return stage ? stage->ShowProp(stage->shaiZiObject_, "items/dice") : nullptr;
}

void DisplayModelManager::SetModelGray(bool isGray) {
  if (const auto stage = instance()) stage->showModelCtrl->SetModelGray(isGray);
}

void DisplayModelManager::SetModelAlpha(float val) {
  if (const auto stage = instance()) stage->showModelCtrl->SetModelAlpha(val);
}

void DisplayModelManager::SetBgColor(Color clr) {
  if (const auto stage = instance(); stage && stage->bgRender) stage->bgRender->SetColor(clr);
}

void DisplayModelManager::SetLoginBgName(std::string_view bgName) {
  // The defaults include a record for this type, so the pointer isn't null. The new picture shows
  // when the type is applied next.
  if (!bgName.empty()) DisplayInfoOf(EmModelDisplayType::LoginMalrunDisplayInfo)->bgName = bgName;
}

void DisplayModelManager::PlayHeroBornSound(int32_t heroID) {
  constexpr int64_t kPause = 10000;  // milliseconds
  const auto row = HeroSkillTemplateVODataCenter::GetTemplateVO(heroID, true);
  // A hero not heard yet gets 0 here, so no pause holds back the first sound.
  int64_t& next = stage_memory->next_birth_sound[heroID];
  if (!row || ServerNow() < next || AudioMgr::CheckSoundIsPlaying(row->chusheng)) return;
  next = ServerNow() + kPause;
  AudioMgr::PlaySound(row->chusheng);
}

void DisplayModelManager::PlayEffect(const Ref<UIParticleEffect>& effect) {
  constexpr float kLongestEffect = 2.5f;  // seconds
  if (effect) effect->Play(kLongestEffect, {});
}

void DisplayModelManager::ClearLoadingResName() {
  const auto stage = instance();
  if (!stage) return;
  stage->showModelCtrl->CancelLoad();
  stage->background_.Cancel();
}

void DisplayModelManager::Release() {
  // A screen that calls from its hook is out of sight already; the one beneath it keeps its model.
  bool cleared = false;
  for (const Ref<DisplayModelManager>& stage : live_stages) {
    // The flag is read only for stages out of sight and reset at the same time, so a stage isn't
    // cleared twice for one departure.
    if (!stage || IsStageInSight(*stage) || !std::exchange(stage->was_in_sight_, false)) continue;
    stage->Clear();
    cleared = true;
  }
  // The topmost stage is cleared only when none has just left the view.
  if (const auto stage = cleared ? nullptr : instance()) stage->Clear();
  // Lets birth sounds play again without waiting out the rest of their 10 seconds.
  stage_memory->next_birth_sound.clear();
}

void DisplayModelManager::Clear() {
  for (const auto& effect : {Ref(heroLevelUpEffect), Ref(recruitEffect), Ref(heroEquipEffect)}) {
    if (effect) effect->Stop();
  }
  showModelCtrl->Release();
  // Undoes SetModelAlpha(), so that the next model doesn't start faded.
  showModelCtrl->SetModelAlpha(1);
  ClearBackground();
  background_effect_.Drop();
  for (Ref<Node>* prop : {&bgEffectGo_, &qianTongObject_, &shaiZiObject_}) DestroyProp(*prop);
  ClearChampions();
  // These controllers are destroyed, while the champions' stands are kept for reuse.
  loadModelCtrls_.clear();
  // None has no record, so Show() finds no old type to fall back on.
  curryDisplayType_ = {};
}

void DisplayModelManager::ClearChampions() {
  for (const Ref<DisplayModelController>& place : champions_) {
    if (place) place->Release();
  }
}

void DisplayModelManager::HideModel() {
  // The model isn't released, and the next Apply() switches the root on again.
  if (const auto stage = instance()) stage->showModelRoot->SetActive(false);
}

void DisplayModelManager::DestoryModel() {
  if (const auto stage = instance()) stage->showModelCtrl->Release();
}

int32_t DisplayModelManager::CurrentShowModelId() {
  const auto stage = instance();
  return stage ? stage->curryShowModelId_ : 0;
}

EmModelDisplayType DisplayModelManager::CurrentDisplayType() {
  const auto stage = instance();
  return stage ? stage->curryDisplayType_ : EmModelDisplayType::None;
}

}  // namespace game
