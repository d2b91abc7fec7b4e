#include "features/advert_game/game_scene.h"

#include "data/publish.h"
#include "engine/animation/easing.h"
#include "engine/scene/world.h"
#include "panels/FbJieSuanUIpanel.h"
#include "protocol/war.h"
#include "shell/audio_manager.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "ui/framework/panels/open_panel.h"

namespace game::advert_game {
namespace {

const ComponentClass<ADGameMonster> kMonsterClass("ADGameMonster");
const ComponentClass<ADGameStage> kStageClass("ADGameStage");
const ComponentClass<LevelManagerADGame> kControllerClass("LevelManagerADGame");
const SceneControllerClass<LevelManagerADGame> kAdGameController(SceneController::ADGame);

constexpr std::string_view kFigures[] = {"monsters/slime", "bosses/oni"};
constexpr float kScales[] = {1.1f, 0.9f};
constexpr std::string_view kStrike = "GongJi01";
constexpr float kTick = 1.0f / 30, kLongestFrame = 0.2f, kWayOfRound = 420;
constexpr double kBeforeFight = 2;
constexpr int32_t kMusic = 100005;

// The result is a fixed victory, which brings nothing.
Shared<GC_War_End_Msg> Victory() {
  const auto end = MakeShared<GC_War_End_Msg>();
  end->win = 1;
  end->star = 3;
  return end;
}

}  // namespace

void ADGameMonster::Show(const Shooting::Monster& monster) {
  node().SetActive(true);
  node().SetPosition({monster.at.x * ADGameStage::kUnit, monster.at.y * ADGameStage::kUnit});
  if (std::exchange(shown_, monster.id) != monster.id) {
    figure_->Load(kFigures[monster.kind]);
    figure_->Play("ZhanDouDaiJi01", true);
    figure_->node().SetScale(kScales[monster.kind]);
  }
  constexpr float kUnfoldSeconds = 0.22f;
  const float unfolded = Ratio(Shooting::kMonsterSeconds - monster.left, kUnfoldSeconds);
  node().SetScale({1, std::max(unfolded, 0.01f), 1});
  hp_->node().SetActive(monster.heart < monster.maxHeart);
  hp_->SetValue(Ratio(monster.heart, monster.maxHeart));
}

void ADGameStage::Show(const Shooting& game) {
  hero_->node().SetPosition({Shooting::kHero.x * kUnit, Shooting::kHero.y * kUnit - 60});
  const float rounds = static_cast<float>(std::max(game.Round() - 1, 0));
  const float on_the_way = game.ChangeProgress() < 1 ? game.ChangeProgress() : 0;
  walk_->SetPosition({-(rounds + Ease(Easing::EaseInOut, on_the_way)) * kWayOfRound, 0});
  for (size_t i = 0; i < game.Monsters().size(); ++i) monsters_.At(i, monster_).Show(game.Monsters()[i]);
  monsters_.HideFrom(game.Monsters().size());
  for (size_t i = 0; i < game.Bullets().size(); ++i) {
    const Shooting::Bullet& bullet = game.Bullets()[i];
    Node& shot = bullets_.At(i, bullet_).node();
    shot.SetActive(true);
    shot.SetPosition({bullet.at.x * kUnit, bullet.at.y * kUnit});
    shot.SetAngles({0, 0, std::atan2(bullet.direction.y, bullet.direction.x) / kDegrees});
  }
  bullets_.HideFrom(game.Bullets().size());
}

void ADGameStage::Show(const Shooting::Event& event) {
  if (event.what == Shooting::Happened::Volley) hero_->Play(kStrike, false);
  if (event.what == Shooting::Happened::LevelUp) level_up_->Play();
}

Ref<LevelManagerADGame> LevelManagerADGame::instance() {
  return ScenePort::Get().LevelManager(std::nullopt).As<LevelManagerADGame>();
}

void LevelManagerADGame::InitializeLevel() {
  const Ref<Node> level = LevelNode();
  stage_ = level ? level->GetComponentInChildren<ADGameStage>(Inactive::Include) : Ref<ADGameStage>();
  if (!stage_) throw GameError("the advert game has no stage");
  random_ = Random(static_cast<uint64_t>(world().Chance().Int(1, std::numeric_limits<int32_t>::max())));
  game_.Clear();
  slot_ = ScreenSlot<results::AdGameScene>::Fill(*this);
}

void LevelManagerADGame::StartLevel() {
  AudioMgr::PlayBackGround(kMusic);
  ShowAtOnce();
  CallLater(&LevelManagerADGame::StartFight, kBeforeFight);
}

void LevelManagerADGame::Release(bool half) {
  VisitedScene::Release(half);
  CancelCalls();
  Clear();
  slot_ = nullptr;
  stage_ = nullptr;
}

void LevelManagerADGame::OnUpdate() {
  VisitedScene::OnUpdate();
  if (!stage_) return;
  between_ = std::min(between_ + world().Clock().delta, kLongestFrame);
  for (; between_ >= kTick; between_ -= kTick) game_.Step(kTick);
  for (const Shooting::Event& event : game_.TakeEvents()) Tell(event);
  stage_->Show(game_);
}

void LevelManagerADGame::Tell(const Shooting::Event& event) {
  using enum Shooting::Happened;
  stage_->Show(event);
  const Vec3 at = stage_->ToWorld(event.at);
  switch (event.what) {
    case Hit: return Publish(EmDataType::ADGameUpdateDmg, {event.damage, at});
    case Death: return Publish(EmDataType::ADGameUpdateLoot, {at});
    case LevelUp:
    case RoundBegan:
    case RoundOver: return Publish(EmDataType::ADGameUpdateData);
    case Won: return MUtils::OpenPanel(UIPanelDefine::FbJieSuanUIpanel, {Victory()});
    case Volley: return;
  }
}

void LevelManagerADGame::NextRound() { game_.NextRound(); }
void LevelManagerADGame::PlayerLvUp() { game_.LevelUp(); }
void LevelManagerADGame::Clear() { game_.Clear(); }

}  // namespace game::advert_game
