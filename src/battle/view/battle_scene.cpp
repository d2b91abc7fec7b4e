/*
 * Runs a battle in the scene: turns frame time into simulation ticks, hands the resulting events
 * to picture, sound and HUD, and turns taps into commands. Load reads the level file and builds a
 * Fight, and FinishLoading answers its callback once the art is in; an answer of false means there
 * is no fight. After Start, OnUpdate calls Tick as often as the time allows. Tick and Do pass new
 * events on through Dispatch, which shows each one and has React answer it. Selection and aim live
 * in the stage, and each change of phase clears them.
 */
#include "battle/view/battle_scene.h"

#include "battle/sim/auto_player.h"
#include "battle/sim/geometry.h"
#include "battle/sim/posts.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/wave_spawn.h"
#include "battle/sim/world.h"
#include "battle/view/battle_stage.h"
#include "battle/view/camera_move_effect.h"
#include "battle/view/input/background_drag.h"
#include "battle/view/stage_camera.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/package.h"
#include "engine/scene/world.h"
#include "shell/audio_manager.h"
#include "shell/guide.h"
#include "shell/main_root.h"
#include "shell/screen_slot.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/rows/waves.h"

namespace game::battle {
namespace {

const ComponentClass<BattleScene> kBattleSceneClass;

constexpr float kBossDieSlowScale = 0.5f;
constexpr double kMaxTicksPerFrame = 8;  // after a longer stall the fight does not hurry to catch up
constexpr double kTickSlack = 1e-3;      // a frame of exactly one tick must not fall short by rounding
constexpr float kPostReach = 70;
constexpr Vec2 kRoomBeside = {40, 40};  // for a finger that just misses what is small and soon gone
constexpr int32_t kCritSound = 300008, kBlockSound = 300015;
constexpr int32_t kWaveSound = 300028, kBossWaveSound = 300029, kFewHeartsSound = 300032;
constexpr int32_t kFewHearts = 3;

void LoadSkillSounds(int32_t skill) {
  const auto control = SkillControlTemplateVODataCenter::GetTemplateVO(skill, false);
  if (!control) return;
  for (const int32_t sound : {control->SoundID, control->hitSoundID}) AudioMgr::LoadSound(sound);
}

// The columns are named after what sounds: a birth (chusheng), an attack (gongji), a death (siwang), a move
// (yidong) and a skill (jineng).
void LoadHeroSounds(const HeroTemplateVO& hero) {
  const auto row = HeroSkillTemplateVODataCenter::GetTemplateVO(hero.heroID, false);
  if (!row) return;
  for (const int32_t sound : {row->chusheng, row->gongji, row->siwang, row->yidong, row->jineng})
    AudioMgr::LoadSound(sound);
  for (const int32_t skill : row->skills()) LoadSkillSounds(skill);
}

// A chest, or a shrine that can be used again.
bool IsReadyObject(const ActorAIBase& actor) {
  return actor.kind != ActorKind::EndPoint && actor.AcceptsClick();
}

// Runs at the END phase, before a restart, and in Stop when a started fight is not over.
void EndFightPace() {
  Main::SetGameSpeed(1);
  AudioMgr::ClearAudioMgr();
}

}  // namespace

// The order of the members matters: `battle` is made from `level.rules`, `stage` refers to
// `battle`, `level` and `art`, and `tips` to the stage. They are destroyed in reverse, so
// `tip_slot` goes before the tips it was filled with.
struct BattleScene::Fight {
  Fight(std::string_view levelFile, const MakeSetup& makeSetup)
      : level(LevelInfo::Read(levelFile)), battle(makeSetup(level.rules)) {
    events.reserve(1024);
  }

  LevelInfo level;
  Battle battle;
  StageArt art;
  BattleStage stage{battle, level, art};
  StageTips tips{stage.tips, stage.table};
  Shared<Record> tip_slot = ScreenSlot<TipScreen>::Fill(tips);
  std::optional<AutoPlayer> player;
  double between = 0;         // ticks of time that are not stepped yet
  std::vector<Event> events;  // being handed out; a listener's command appends to them
  size_t next_event = 0;
};

Ptr<RunningBattle> RunningBattle::Get() { return ScreenSlot<RunningBattle>::Get(); }

BattleScene::BattleScene() : level_file_(ClassOf<TextAsset>()) {}
BattleScene::~BattleScene() = default;

BattleScene& BattleScene::Make(World& world, Node* parent) {
  Node& root = world.NewNode("Battle", parent);
  const StageCamera stage = AddStageCamera(root, EmSceneType::PVEBattle);
  auto& scene = root.AddComponent<BattleScene>();
  scene.camera_ = stage.camera;
  scene.shake_ = stage.shake;
  world.NewNode("Background", &root).AddComponent<UIScreenBackgroundMessage>();
  return scene;
}

void BattleScene::Load(int32_t waveId, MakeSetup makeSetup, Callback<bool> loaded) {
  loaded_ = std::move(loaded);
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(waveId, true);
  if (!wave) return std::exchange(loaded_, {})(false);
  level_file_.Ask(Join(wave->mapID, ".level"), [this, makeSetup, wave](const Ref<Asset>& file) {
    Guarded("battle", [&] {
      // A throw here or in the Fight's constructor leaves `fight_` null, which FinishLoading
      // reports as false.
      if (!file) throw GameError(Join("There is no battlefield ", wave->mapID));
      Prepare(file.As<TextAsset>()->Bytes(), makeSetup);
    });
    FinishLoading();
  });
}

void BattleScene::Prepare(std::string_view levelFile, const MakeSetup& makeSetup) {
  fight_ = std::make_unique<Fight>(levelFile, makeSetup);
  camera_->node().GetComponent<UIScreenBackgroundDrag>()->background = fight_->stage.table.Background();
  LoadSoundFile();
}

void BattleScene::FinishLoading() {
  // Reached from the file's answer and from each frame, and returns until the file and the art are
  // both in. Without a fight there is no art to wait for.
  if (!loaded_ || level_file_.Waiting() || (fight_ && !fight_->art.FinishLoading())) return;
  if (fight_) {
    fight_->stage.tips.InitFont(fight_->art.NumberFont());
    slot_ = ScreenSlot<RunningBattle>::Fill(*this);
  }
  std::exchange(loaded_, {})(fight_ != nullptr);
}

void BattleScene::Start() {
  started_ = true;
  // Events from the making of the battle, and from commands given before the start, have waited
  // for this.
  Dispatch();
}

void BattleScene::PlayAutomatically() { fight_->player.emplace(fight_->battle); }

void BattleScene::Stop() {
  // `started_` comes first because Sim needs a fight, which a failed load does not leave.
  // Exchanging it makes a second Stop skip this step.
  if (std::exchange(started_, false) && !Sim().IsOver() && !world().Closing()) EndFightPace();
  slot_ = nullptr;
  loaded_ = {};
}

const Battle& BattleScene::Sim() const { return fight_->battle; }

void BattleScene::OnUpdate() {
  camera_->size = MainScreen().height / 2;
  FinishLoading();
  if (!started_) return;
  const FrameClock& clock = world().Clock();
  const float seconds = clock.delta * Pace();
  double& between = fight_->between;
  // With 0.4 ticks left over, a frame worth 1.3 gives 1.7: one tick runs and 0.7 stays, which the
  // stage gets as the part of the next tick.
  between = std::min(between + double{seconds} * kTicksPerSecond, kMaxTicksPerFrame);
  // A handler may call Stop during a tick, so `started_` is asked again each time. With the slack,
  // 0.9995 counts as a tick and leaves -0.0005, hence the floor of 0 below.
  for (; started_ && between >= 1 - kTickSlack; --between) Tick();
  fight_->stage.Update(clock.real_delta, seconds, static_cast<float>(std::max(between, 0.0)));
}

float BattleScene::Pace() {
  // A token with one owner is held by this list alone: whoever asked for the slowdown has dropped
  // it.
  std::erase_if(slowness_, [](const Shared<Slowness>& token) { return token->Owners() == 1; });
  float pace = Sim().World().dyingBosses > 0 ? kBossDieSlowScale : 1;
  // The slowest one counts, they do not multiply: a falling boss's 0.5 and a token's 0.2 give 0.2.
  for (const Shared<Slowness>& token : slowness_) pace = std::min(pace, token->scale);
  return pace;
}

// The slowdown lasts as long as the caller keeps the returned token; Pace removes it afterwards.
Shared<Record> BattleScene::SlowDown(float scale) {
  return slowness_.emplace_back(MakeShared<Slowness>(scale));
}

void BattleScene::Tick() {
  if (fight_->player && !Sim().IsOver()) fight_->player->Play();
  fight_->battle.Step();
  fight_->stage.AfterTick();
  Dispatch();
}

Refusal BattleScene::Do(const Command& command) {
  // Listeners hear of a command before it is carried out, and only if Check accepts it.
  if (Sim().Check(command) == Refusal::None) commanding(command);
  if (command.kind == CommandKind::Restart) {
    EndFightPace();
    // Nothing may keep a handle of the world that is about to go.
    SelectPost(std::nullopt);
    fight_->stage.Clear();
    // Drops events of the old world that were not handed out yet. The earlier ones stay, because a
    // Dispatch under way goes on counting from `next_event`.
    fight_->events.resize(fight_->next_event);
  }
  const Refusal refusal = fight_->battle.Do(command);
  if (command.kind == CommandKind::Restart) LoadSoundFile();  // their end has given them back
  if (started_) Dispatch();
  return refusal;
}

// Can be called from within itself. A handler's command appends its events and returns, as
// `next_event` is already above 0, and the outer loop reaches them in their order.
void BattleScene::Dispatch() {
  Fight& fight = *fight_;
  fight.events.insert(fight.events.end(), Sim().Events().begin(), Sim().Events().end());
  fight.battle.ClearEvents();
  if (fight.next_event > 0) return;  // the outer call goes on with them
  while (fight.next_event < fight.events.size()) {
    // A copy, since a nested call may grow the vector and move its elements.
    const Event event = fight.events[fight.next_event++];
    Guarded("battle event", [&] {
      fight.stage.Show(event);
      React(event);
      ScreenSlot<BattleHud>::Call(&BattleHud::OnBattleEvent, event);
    });
    happened(event);
  }
  // Both go back together: a `next_event` left above 0 would make the next call take itself for a
  // nested one.
  fight.events.clear();
  fight.next_event = 0;
}

void BattleScene::React(const Event& event) {
  using enum EventKind;
  switch (event.kind) {
    case ActorAdded: return LoadActorSounds(event.actor);
    case Sound: AudioMgr::PlaySound(event.id); return;
    case CritDamage: AudioMgr::PlaySound(kCritSound); return;
    case BlockedDamage: AudioMgr::PlaySound(kBlockSound); return;
    case WaveChanged: return AnnounceWave(event.id == event.value);
    case EndPointHurt: return ShowLostHearts(event.value);
    case BossChanged:  // one that arrives stamps its foot
      if (event.value)
        shake_->ShakeCamera({.type = ShakeType::UpDown, .range = 100, .duration = 450, .growth = -120});
      return;
    case SlowMotion:  // a boss falls
      if (event.value)
        shake_->ShakeCamera({.type = ShakeType::UpDown, .range = 220, .duration = 700, .growth = -140});
      return;
    case OpeningShake:
      return shake_->ShakeCamera({.type = ShakeType::UpDown, .range = 5, .duration = 20000, .growth = 40});
    case CameraShake:
      return shake_->ShakeCamera(*SkillControlTemplateVODataCenter::GetTemplateVO(event.id, true));
    case HeroLeft:
      // By the time this is handled another hero may stand on the post; the selection then stays.
      if (SelectedPost() == event.id && !Sim().World().posts->GetTowerByTowerId(event.id)->myHero)
        SelectPost({});
      return;
    case PhaseChanged: return EnterPhase(EBattleState{event.id});
    default: return;
  }
}

// The fight's own start has the horn of the first wave.
void BattleScene::AnnounceWave(bool last) {
  const BattleWorld& battle = Sim().World();
  if (battle.waveSpawn->WaveIndex() == 1 || battle.waveSpawn->IsInInterval()) return;
  AudioMgr::PlaySound(last && EnumCollection::IsNormalBoss(&battle.waveData) ? kBossWaveSound : kWaveSound);
}

void BattleScene::ShowLostHearts(int64_t lost) {
  shake_->ShakeCamera({.type = ShakeType::LeftRight, .range = 70, .duration = 250, .growth = -100});
  const int32_t left = Sim().World().values.heart;
  // Sounds on crossing the limit: from 5 hearts a loss of 2 leaves 3 and plays; from 3 to 2, `left
  // + lost` is 3 and it stays silent.
  if (left > 0 && left <= kFewHearts && left + lost > kFewHearts) AudioMgr::PlaySound(kFewHeartsSound);
}

void BattleScene::EnterPhase(EBattleState phase) {
  SelectPost(std::nullopt);
  HideAim();
  camera_->node().GetComponent<UIScreenBackgroundDrag>()->Enable(phase != EBattleState::ANIMATION);
  if (phase == EBattleState::FORMATIONS) {
    // The opening shake has a long duration of its own and is cut off here.
    shake_->Reset();
    // Whoever comes from the city still hears its music.
    if (AudioMgr::CurrentMusic() == 0) AudioMgr::PlayBackGround(AudioMgr::MUSIC_CITY);
  }
  if (phase == EBattleState::FIGHTING) AudioMgr::PlayBackGround(music_);
  if (phase == EBattleState::END) EndFightPace();
}

// Runs for a new fight and again after a restart, each time with a fresh draw of music. A level
// without a list keeps the `music_` it had.
void BattleScene::LoadSoundFile() {
  const auto level = BattleLevelInfoVODataCenter::GetTemplateVO(Sim().World().waveData.levelID, false);
  if (level && !level->soundID2.empty()) {
    music_ = level->soundID2[world().Chance().Int(0, static_cast<int32_t>(level->soundID2.size()))];
  }
  for (const int32_t id :
       {music_, AudioMgr::SOUND_PVE_START, AudioMgr::SOUND_ENDPOINT_HURT, AudioMgr::LEVELUP_INBATTLE,
        kCritSound, kBlockSound, kWaveSound, kBossWaveSound, kFewHeartsSound})
    AudioMgr::LoadSound(id);
  for (const TowerHeroData& hero : Sim().World().posts->Heroes()) {
    if (hero.heroTemp) LoadHeroSounds(*hero.heroTemp);
  }
  for (const int32_t id : Sim().World().waveSpawn->GetMonsterIDs()) {
    const auto row = MonsterTemplateVODataCenter::GetTemplateVO(id, false);
    if (!row) continue;
    for (const int32_t sound : {row->chusheng, row->gongji, row->siwang}) AudioMgr::LoadSound(sound);
    for (const int32_t skill : {row->skill1, row->skill2, row->skill3, row->skill4}) LoadSkillSounds(skill);
  }
}

void BattleScene::LoadActorSounds(ActorId id) {
  const ActorAIBase* actor = Sim().World().FindActor(id);
  const HeroAI* hero = actor ? actor->As<HeroAI>() : nullptr;
  if (!hero) return;  // a monster's are loaded with its wave
  const HeroSkillTemplateVO& row = *hero->heroSkillTemp;
  for (const int32_t sound : {row.gongji, row.siwang, row.yidong, row.jineng}) AudioMgr::LoadSound(sound);
  if (hero->skillAI->skill1) LoadSkillSounds(hero->skillAI->skill1->SkillId());
  hero->skillAI->ForEachPassive([](const SkillManager& skill) { LoadSkillSounds(skill.SkillId()); });
}

std::optional<int32_t> BattleScene::SelectedPost() const { return fight_->stage.selectedPost; }

// Nullopt clears the selection. An unknown post, or a locked or hidden one without a hero, is
// refused and leaves the selection as it was.
void BattleScene::SelectPost(std::optional<int32_t> id) {
  const LevelTowerHero& posts = *Sim().World().posts;
  const auto post = id ? posts.GetTowerByTowerId(*id) : nullptr;
  if (id && (!post || (post->isLockOrHide() && !post->myHero))) return;
  // The guide keeps a newcomer from opening a choice in which nothing can be paid for.
  if (post && !post->myHero && !BeginnersGuideLogic::IsPlayerFree() && !posts.CanSendInHero()) return;
  // A new selection ends the picking of a guard position, so PickGuardPosition has to come after
  // it.
  picks_guard_ = false;
  fight_->stage.selectedPost = id;
  ScreenSlot<BattleHud>::Call(&BattleHud::OnPostSelected, id);
}

void BattleScene::PickGuardPosition(bool picks) {
  const auto post =
      picks && SelectedPost() ? Sim().World().posts->GetTowerByTowerId(*SelectedPost()) : nullptr;
  // Becomes true only with a melee hero on the selected post; OnSceneClick counts on that
  // selection when it moves the guard.
  picks_guard_ = post && post->myHero && post->myHero->isMelee;
}

// A tap is tried in turn as a hero or ready object exactly there, a post, a ready object close by,
// a new guard position, and last an object that just answers. The first that fits takes it.
void BattleScene::OnSceneClick(Vec2 screen) {
  if (!started_) return;
  const BattleWorld& battle = Sim().World();
  const std::optional<Vec3> ground = ToGround(screen);
  if (!ground || !(battle.IsFighting() || (battle.IsFormation() && !battle.IsStarting()))) return;
  const BattleStage& stage = fight_->stage;
  const Vec2 point = ToStage(screen);
  // Who is seen in front is meant, also where he hides a post. To that one a card can still be dragged.
  ActorRef actor = stage.ActorAt(
      point, [](const ActorAIBase& each) { return each.kind == ActorKind::Hero || IsReadyObject(each); });
  const HeroAI* hero = actor ? actor->As<HeroAI>() : nullptr;
  const std::optional<int32_t> post = hero ? hero->towerID : actor ? std::nullopt : PostAt(screen);
  if (!actor && !post) actor = stage.ActorAt(point, IsReadyObject, kRoomBeside);
  // Both are read first, because clearing the selection resets them.
  const std::optional<int32_t> selected = SelectedPost();
  const bool moves_guard = picks_guard_;
  SelectPost(std::nullopt);
  if (post) return SelectPost(post);
  if (!actor && moves_guard) {
    const Refusal refusal = Do({.kind = CommandKind::MoveGuard, .post = *selected, .point = *ground});
    if (refusal != Refusal::None) AudioMgr::PlaySound(AudioMgr::SOUND_CLICKFEED);
    return;
  }
  // An object that is not ready says so.
  const auto answers = [](const ActorAIBase& each) {
    return each.AcceptsClick() || each.kind == ActorKind::Interactive;
  };
  if (!actor) actor = stage.ActorAt(point, answers);
  if (actor) Do({.kind = CommandKind::ClickActor, .actor = actor.Id()});
}

std::optional<int32_t> BattleScene::PostAt(Vec2 screen) const {
  if (const std::optional<Vec3> ground = ToGround(screen)) {
    std::optional<int32_t> nearest;
    // Compared as squares: 60 units away is 3600, below 4900, while 70 is just out of reach.
    float least = kPostReach * kPostReach;
    for (const TowerCtrl& post : Sim().World().posts->Towers()) {
      const float distance = SquaredGroundDistance(post.position, *ground);
      if ((!post.myHero && post.isLockOrHide()) || distance >= least) continue;
      nearest = post.towerID;
      least = distance;
    }
    if (nearest) return nearest;
  }
  // With no post in reach, the figure of a hero under the point leads to his.
  return HeroAt(screen);
}

std::optional<int32_t> BattleScene::HeroAt(Vec2 screen) const {
  const auto is_hero = [](const ActorAIBase& actor) { return actor.kind == ActorKind::Hero; };
  const ActorRef hero = fight_->stage.ActorAt(ToStage(screen), is_hero);
  return hero ? std::optional(hero->As<HeroAI>()->towerID) : std::nullopt;
}

Rect BattleScene::View() const { return Rect::Around(camera_->node().Position().Xy(), MainScreen().Size()); }

// ToStage({}) is where the screen's origin lies on the stage; taking it away undoes the shift from
// screen to stage.
Vec2 BattleScene::ToScreen(Vec3 point) const { return fight_->stage.table.ToStage(point) - ToStage({}); }

std::optional<Vec3> BattleScene::ToGround(Vec2 screen) const {
  return fight_->stage.table.ToGround(ToStage(screen));
}

void BattleScene::ShowScore(Vec3 point, int32_t value) {
  fight_->stage.tips.Show(battleTipsType::Score, fight_->stage.table.ToStage(point), value);
}

// Stays until HideAim or the next change of phase.
void BattleScene::ShowAim(const AimMark& mark) { fight_->stage.aim = mark; }

void BattleScene::HideAim() { fight_->stage.aim.reset(); }

void BattleScene::Draw(Painter& painter) {
  // `loaded_` is set until FinishLoading has answered, so a fight still waiting for its art is not
  // drawn.
  if (fight_ && !loaded_) fight_->stage.Draw(painter, View());
}

}  // namespace game::battle
