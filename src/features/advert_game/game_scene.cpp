/*
 * Steps the shooting game at a fixed rate and turns its state into figures, sounds and messages.
 * In each frame the controller advances the game by whole ticks, tells the events that arose, and
 * then has the stage draw the result. The stage gives each monster a copy that remembers what it
 * last showed, from which it works out hits and deaths. InitializeLevel has to find the stage
 * before anything is drawn, and the fight itself starts two seconds after StartLevel.
 */
#include "features/advert_game/game_scene.h"

#include "data/publish.h"
#include "data_types/ADGameUpdateData.h"
#include "data_types/ADGameUpdateDmg.h"
#include "data_types/ADGameUpdateLoot.h"
#include "engine/animation/easing.h"
#include "engine/scene/world.h"
#include "panels/FbJieSuanUIpanel.h"
#include "protocol/war.h"
#include "shell/audio_manager.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"

namespace game::advert_game {
namespace {

const ComponentClass<ADGameMonster> kMonsterClass;
const ComponentClass<ADGameStage> kStageClass;
const ComponentClass<LevelManagerADGame> kControllerClass;
const SceneControllerClass<LevelManagerADGame> kAdGameController(SceneController::ADGame);

// By the kind of monster.
constexpr struct {
  // The kind serves directly as the index of the row, so a new kind needs its row here first.
  std::string_view figure;
  float scale, height;
  int32_t death;
} kLooks[] = {{"monsters/slime", 1.1f, 108, 300019}, {"bosses/oni", 0.9f, 194, 300023}};

constexpr std::string_view kStrike = "GongJi01";
constexpr float kStepSeconds = 0.32f, kHop = 6, kTilt = 4;
constexpr float kReelSeconds = 0.18f, kReel = 8, kFoldSeconds = 0.26f, kUnfoldSeconds = 0.22f;
// A monster's copy is its id modulo this number, so two monsters share one only if their ids
// differ by a multiple of 12.
constexpr size_t kMonsters = 12;  // more than ever live or fall at a time
constexpr int32_t kShotSound = 300006, kHitSound = 300007, kLevelUpSound = 200003;
constexpr int32_t kRoundSound = 300028, kBossSound = 300029;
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

float ADGameMonster::HeightOf(int32_t kind) { return kLooks[kind].height; }

void ADGameMonster::Show(const Shooting::Monster& monster) {
  const auto& look = kLooks[monster.kind];
  lives_ = true;
  node().SetActive(true);
  // Sets the plain position anew in every frame; the hop is added further down and so can't pile
  // up.
  node().SetPosition({monster.at.x * ADGameStage::kUnit, monster.at.y * ADGameStage::kUnit});
  // A new id means that the copy has passed to another monster. Its heart is taken over before the
  // comparison below, so the change is not mistaken for a hit. Id 0 stands for a free copy and
  // must not belong to a monster.
  if (std::exchange(shown_, monster.id) != monster.id) {
    figure_->Load(look.figure);
    figure_->node().SetScale(look.scale);
    flash_->node().SetPosition({0, look.height / 2});
    hp_->node().SetPosition({0, look.height});
    heart_ = monster.heart;
    reels_ = 0;
  }
  if (std::exchange(heart_, monster.heart) > monster.heart) reels_ = kReelSeconds;
  const float age = Shooting::kMonsterSeconds - monster.left;
  // Each half wave is one hop of 0.32 seconds. At 0.16 the figure is 6 up and tilted by 4 degrees,
  // at 0.48 it is 6 up again and tilted the other way.
  const float step = std::sin(age / kStepSeconds * kPi);
  const float reel = std::sin(reels_ / kReelSeconds * 2 * kPi) * kReel;
  figure_->node().SetAngles({0, 0, step * kTilt + reel});
  node().SetPosition(node().Position() + Vec3{0, std::abs(step) * kHop, 0});
  // A new monster unfolds by its age: after 0.11 of the 0.22 seconds it is half upright.
  stands_ = Ratio(age, kUnfoldSeconds);
  hp_->node().SetActive(monster.heart < monster.maxHeart);
  hp_->SetValue(Ratio(monster.heart, monster.maxHeart));
}

// Must follow Show in the same frame. Show sets `lives_` and this takes it back, so a monster that
// was not shown again begins to fold.
void ADGameMonster::EndFrame(float seconds) {
  if (!std::exchange(lives_, false)) {
    if (shown_ == 0) return;
    // The killing blow is never drawn by Show, as the monster is gone by then. Setting the heart
    // to 0 afterwards makes it reel just once.
    if (heart_ > 0) reels_ = kReelSeconds;  // the last hit
    heart_ = 0;
    hp_->node().SetActive(false);
    stands_ -= seconds / kFoldSeconds;
    if (stands_ <= 0) {
      shown_ = 0;
      return node().SetActive(false);
    }
  }
  // The height stays at 0.01 or more, so the scale never becomes zero.
  node().SetScale({1, std::max(stands_, 0.01f), 1});
  flash_->SetShown(reels_ > 0);
  flash_->SetAlpha(reels_ / kReelSeconds);
  reels_ = std::max(reels_ - seconds, 0.0f);
}

void ADGameStage::Show(const Shooting& game) {
  const float seconds = world().Clock().delta;
  const float rounds = static_cast<float>(std::max(game.Round() - 1, 0));
  // A finished change counts as no way walked. In round 3, halfway through a change, the scenery
  // stands at -(2 + 0.5) * 420 = -1050.
  const float on_the_way = game.ChangeProgress() < 1 ? game.ChangeProgress() : 0;
  for (const auto& passing : walk_)
    passing->SetPosition({-(rounds + Ease(Easing::EaseInOut, on_the_way)) * kWayOfRound, 0});
  perch_->SetPosition({0, std::abs(std::sin(on_the_way * 2 * kPi)) * 2 * kHop});
  // Once the strike has ended the hero goes back to idling, and at normal speed, since Shoot has
  // changed it.
  if (!hero_->IsPlaying(kStrike) && !hero_->IsPlaying(UIModel::kIdle)) {
    hero_->speed = 1;
    hero_->Play(UIModel::kIdle, true);
  }
  // Going by id instead of by place in the list keeps a monster in its copy when others vanish,
  // and leaves a dead one there to fold.
  for (const Shooting::Monster& monster : game.Monsters())
    monsters_.At(monster.id % kMonsters, monster_).Show(monster);
  for (const auto& monster : monsters_) monster->EndFrame(seconds);
  // Bullets need no memory between frames, so they go by place and the surplus copies are hidden.
  for (size_t i = 0; i < game.Bullets().size(); ++i) {
    const Shooting::Bullet& bullet = game.Bullets()[i];
    Node& shot = bullets_.At(i, bullet_).node();
    shot.SetActive(true);
    shot.SetPosition({bullet.at.x * kUnit, bullet.at.y * kUnit});
    shot.SetAngles({0, 0, std::atan2(bullet.direction.y, bullet.direction.x) / kDegrees});
  }
  bullets_.HideFrom(game.Bullets().size());
}

void ADGameStage::Shoot(int32_t level) {
  // The strike is played faster the shorter the volley: 0.5 seconds give a speed of 2.
  hero_->speed = 1 / Shooting::VolleySeconds(level);
  hero_->Play(kStrike, false);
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
  // Release cancels this call, so a level left early doesn't start a fight.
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
  // There is no stage before InitializeLevel or after Release.
  if (!stage_) return;
  // Time is saved up and spent in ticks of 1/30 second: a frame of 0.05 gives one tick and leaves
  // about 0.017 for the next. The cap drops what a long stall adds, so at most 6 ticks run in one
  // frame.
  between_ = std::min(between_ + world().Clock().delta, kLongestFrame);
  for (; between_ >= kTick; between_ -= kTick) game_.Step(kTick);
  // Told after all the ticks, so the level and round that Tell reads are those at the end of the
  // frame's last tick.
  for (const Shooting::Event& event : game_.TakeEvents()) Tell(event);
  stage_->Show(game_);
}

void LevelManagerADGame::Tell(const Shooting::Event& event) {
  using enum Shooting::Happened;
  switch (event.what) {
    case Volley:
      stage_->Shoot(game_.Level());
      AudioMgr::PlaySound(kShotSound);
      return;
    case Hit:
      AudioMgr::PlaySound(kHitSound);
      // The number starts at the height of the monster's bar, while loot starts from the ground.
      return Publish(EmDataType::ADGameUpdateDmg,
                     {event.damage, stage_->ToWorld(event.at, ADGameMonster::HeightOf(event.kind))});
    case Death:
      AudioMgr::PlaySound(kLooks[event.kind].death);
      // Only the place is sent; the panel fetches the pieces from the game itself.
      return Publish(EmDataType::ADGameUpdateLoot, {stage_->ToWorld(event.at, 0)});
    case LevelUp:
      stage_->ShowLevelUp();
      AudioMgr::PlaySound(kLevelUpSound);
      // A level gained, a round begun and a round over all send this same message, which the panel
      // answers by collecting the loot.
      return Publish(EmDataType::ADGameUpdateData);
    case RoundBegan:
      AudioMgr::PlaySound(game_.Round() == Shooting::kRounds ? kBossSound : kRoundSound);
      return Publish(EmDataType::ADGameUpdateData);
    case RoundOver: return Publish(EmDataType::ADGameUpdateData);
    case Won: return Open(panels::FbJieSuanUIpanel, Victory());
  }
}

void LevelManagerADGame::NextRound() { game_.NextRound(); }
void LevelManagerADGame::PlayerLvUp() { game_.LevelUp(); }
void LevelManagerADGame::Clear() { game_.Clear(); }

}  // namespace game::advert_game
