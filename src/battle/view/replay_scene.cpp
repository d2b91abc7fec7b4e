/*
 * Plays a stored fight on screen. Load fetches the level file, builds the Fight from it and
 * reports once the art is there too. From then on OnUpdate turns frame time into whole ticks, and
 * after each tick Dispatch hands the new events to the stage, the sounds, the overlay and the
 * listeners. Time runs only between Start and Hold or Stop, while drawing goes on.
 */
#include "battle/view/replay_scene.h"

#include "battle/sim/tick.h"
#include "battle/view/camera_move_effect.h"
#include "battle/view/input/background_drag.h"
#include "battle/view/replay_stage.h"
#include "battle/view/stage_camera.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/package.h"
#include "engine/scene/world.h"
#include "shell/audio_manager.h"
#include "shell/screen_slot.h"
#include "tables/rows/pvp.h"

namespace game::replay {
namespace {

const ComponentClass<ReplayScene> kReplaySceneClass;

// While a cast skill effect is shown, the fight runs at a fifth of its speed.
constexpr float kCastSkillPace = 0.2f;
constexpr double kMaxTicksPerFrame = 16;  // after a longer stall the show does not hurry to catch up
constexpr double kTickSlack = 1e-3;       // a frame of exactly one tick must not fall short by rounding
constexpr float kRaised = 36;             // the camera, so that the overlay's plates hide nobody
constexpr int32_t kCritSound = 300008, kBlockSound = 300015;

}  // namespace

// The order of the members matters: the replay needs the level's rules, the stage needs replay,
// level and art, and the tips need the stage. The optionals let Restart build replay and stage
// anew in the same storage, so their addresses stay the same.
struct ReplayScene::Fight {
  Fight(std::string_view levelFile, FightRecord record)
      : level(battle::LevelInfo::Read(levelFile)), replay(std::in_place, std::move(record), level.rules) {}

  battle::LevelInfo level;
  std::optional<Replay> replay;
  battle::StageArt art;
  std::optional<ReplayStage> stage{std::in_place, *replay, level, art};
  battle::StageTips tips{stage->tips, stage->table};
  Shared<Record> tip_slot = ScreenSlot<battle::TipScreen>::Fill(tips);
  double between = 0;         // ticks of time that are not stepped yet
  std::vector<Event> events;  // the room for those that are handed out
};

Ptr<RunningReplay> RunningReplay::Get() { return ScreenSlot<RunningReplay>::Get(); }

ReplayScene::ReplayScene() : level_file_(ClassOf<TextAsset>()) {}
ReplayScene::~ReplayScene() = default;

ReplayScene& ReplayScene::Make(World& world, Node* parent) {
  Node& root = world.NewNode("Replay", parent);
  const battle::StageCamera stage = battle::AddStageCamera(root, EmSceneType::PVPBattle);
  auto& scene = root.AddComponent<ReplayScene>();
  scene.camera_ = stage.camera;
  stage.camera->node().SetPosition({0, kRaised, -100});
  scene.shake_ = stage.shake;
  return scene;
}

void ReplayScene::Load(std::string_view level, FightRecord record, Callback<bool> loaded) {
  // Set before the request, because the answer may come inside Ask.
  loaded_ = std::move(loaded);
  level_file_.Ask(Join(level, ".level"), [this, record = std::move(record)](const Ref<Asset>& file) {
    if (file)
      Guarded("replay", [&] { fight_ = std::make_unique<Fight>(file.As<TextAsset>()->Bytes(), record); });
    FinishLoading();
  });
}

void ReplayScene::FinishLoading() {
  // Runs after the file's answer and again in every frame, since the art may take longer than the
  // file. Without a waiting callback it does nothing.
  if (!loaded_ || level_file_.Waiting() || (fight_ && !fight_->art.FinishLoading())) return;
  if (fight_) {
    fight_->stage->tips.InitFont(fight_->art.NumberFont());
    camera_->node().GetComponent<UIScreenBackgroundDrag>()->background = fight_->stage->table.Background();
    slot_ = ScreenSlot<RunningReplay>::Fill(*this);
  }
  // Emptied before the call, so the callback runs once and may itself start another Load.
  std::exchange(loaded_, {})(fight_ != nullptr);
}

void ReplayScene::Start() { started_ = true; }
void ReplayScene::Hold() { started_ = false; }

void ReplayScene::Restart() {
  if (!fight_) return;
  // A copy, because emplace destroys the replay that holds the record. The stage goes first, as it
  // was built on that replay. started_ is left alone, so a held replay stays held.
  FightRecord record = Show().Source();
  fight_->stage.reset();
  fight_->replay.emplace(std::move(record), fight_->level.rules);
  fight_->stage.emplace(*fight_->replay, fight_->level, fight_->art);
  fight_->stage->tips.InitFont(fight_->art.NumberFont());
  fight_->between = 0;
  fight_->replay->SkipEntrance();
  ScreenSlot<ReplayHud>::Call(&ReplayHud::OnRestart);
}

void ReplayScene::Stop() {
  started_ = false;
  slot_ = nullptr;
  // A load that is still under way no longer reports. fight_ is kept, because the last frame is
  // drawn from it.
  loaded_ = {};
}

// Needs a loaded fight, as do SkipBattle, ToScreen and HeadOf.
const Replay& ReplayScene::Show() const { return *fight_->replay; }

void ReplayScene::SkipBattle() {
  fight_->replay->Skip();
  Dispatch();
}

void ReplayScene::OnUpdate() {
  camera_->size = MainScreen().height / 2;
  FinishLoading();
  if (!fight_) return;
  const FrameClock& clock = world().Clock();
  Replay& replay = *fight_->replay;
  float seconds = 0;
  if (started_ && clock.delta > 0) {
    const float pace = replay.InCastSkillScreenEffect() ? kCastSkillPace : 1;
    // A replay that keeps its pace goes by real time, untouched by the game's speed and the
    // slowdown.
    seconds = replay.KeepsPace() ? clock.real_delta : clock.delta * pace;
  }
  double& between = fight_->between;
  between = std::min(between + double{seconds} * battle::kTicksPerSecond, kMaxTicksPerFrame);
  // With 2.4 ticks gathered, two are stepped and 0.4 stays for the next frame. 0.9995 also counts
  // as one tick and leaves -0.0005, which is why the stage gets at least 0. started_ is asked each
  // time, as a listener may hold or stop the replay in between.
  for (; started_ && between >= 1 - kTickSlack; --between) {
    replay.Step();
    fight_->stage->AfterTick();
    Dispatch();
  }
  fight_->stage->Update(clock.real_delta, seconds, static_cast<float>(std::max(between, 0.0)));
}

// A listener may skip the rest, which hands out events of its own.
void ReplayScene::Dispatch() {
  if (Show().Events().empty()) return;
  // The loop owns the list while it runs, and the replay's events are cleared before it. A nested
  // Dispatch thus fills a list of its own and repeats nothing. Afterwards the list goes back, so
  // its memory is used again.
  std::vector<Event> events = std::exchange(fight_->events, {});
  events.assign(Show().Events().begin(), Show().Events().end());
  fight_->replay->ClearEvents();
  for (const Event& event : events) {
    // A failure in one event is contained here, so the listeners and the later events still get
    // their turn.
    Guarded("replay event", [&] {
      fight_->stage->Show(event);
      React(event);
      ScreenSlot<ReplayHud>::Call(&ReplayHud::OnReplayEvent, event);
    });
    happened(event);
  }
  fight_->events = std::move(events);
}

void ReplayScene::React(const Event& event) {
  // The meaning of id depends on the kind: a sound, a set of flags for damage, or a row of the
  // shake table. A hit that is both critical and blocked plays both sounds.
  switch (event.kind) {
    case EventKind::Sound:
      if (event.id > 0) AudioMgr::PlaySound(event.id);
      return;
    case EventKind::Damage:
      if (event.id & IS_CRIT) AudioMgr::PlaySound(kCritSound);
      if (event.id & IS_BLOCK) AudioMgr::PlaySound(kBlockSound);
      return;
    case EventKind::CameraShake:
      if (event.id == 0)
        return shake_->ShakeCamera({.type = ShakeType::UpDown, .range = 200, .duration = 200, .growth = 4});
      // Any id but 0 must have a row, as the result is used unchecked.
      return shake_->ShakeCamera(*PvpShowTemplateVODataCenter::GetTemplateVO(event.id, true));
    default: return;
  }
}

Rect ReplayScene::View() const { return Rect::Around(camera_->node().Position().Xy(), MainScreen().Size()); }

Vec2 ReplayScene::ToScreen(Vec3 point) const {
  // Counts from the corner of the view. On a screen of 1000 by 600 with the camera at (0, 36),
  // that corner is (-500, -264), so the stage point (0, 0) lands on (500, 264).
  return fight_->stage->table.ToStage(point) - Vec2{View().x, View().y};
}

Vec2 ReplayScene::HeadOf(Place hero) const { return fight_->stage->HeadOf(hero) - Vec2{View().x, View().y}; }

void ReplayScene::Draw(Painter& painter) {
  // A waiting callback means that the art may be incomplete, so nothing is drawn yet.
  if (fight_ && !loaded_) fight_->stage->Draw(painter, View());
}

}  // namespace game::replay
