/*
 * Drives one fight against a wave from loading to its result. InitializeLevel makes the
 * BattleScene, and step_ goes from Loading through Loaded and OpeningPanel to Running, or ends at
 * Failed; OnUpdate opens the panel once the level is loaded, StartLevel has been called and the
 * panel's pictures are finished. From then on the scene's commands and events are passed to the
 * server, the mode, the story and the guide. SendBattleRecord reports the end, the answer waits in
 * result_, and ContinuePlayBattleRecord takes it out to show it. Release brings the whole back to
 * Idle.
 */
#include "battle/view/level_manager_battle.h"

#include "battle/sim/battle.h"
#include "battle/sim/posts.h"
#include "battle/sim/report.h"
#include "battle/sim/world.h"
#include "battle/view/battle_scene.h"
#include "battle/view/player_setup.h"
#include "battle/view/stage_art.h"
#include "battle/view/wave_dialogues.h"
#include "core/lifetime.h"
#include "data/publish.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data_types/HeroLvUpInBattle.h"
#include "engine/preferences.h"
#include "enums/battle.h"
#include "enums/guide.h"
#include "framework/ui_context.h"
#include "panels/BattlePanel.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "tables/rules/waves.h"

namespace game {
namespace {

using battle::BattleModePort;
using battle::BattleStep;
using battle::BattleStoryPort;
using battle::EmDialogueType;

const ComponentClass<LevelManagerBattle> kLevelManagerBattleClass;
const SceneControllerClass<LevelManagerBattle> kBattleController(SceneController::Battle);

constexpr int32_t kScriptTicks = 6;  // from one look of the story at the fight to the next
constexpr int32_t kFirstCampaignWave = 10101;

// Outlives the login: the reports of one run of the program are numbered through.
int16_t last_report_code = 0;

// Where this is false, the story isn't told of the entry or of new monsters and sends no hero by
// itself.
bool HasStory() { return CurrentFight().type != BattleType::NEWNIGHTMARE_BATTLE; }

}  // namespace

bool battle::UsesResultPanel() {
  using enum BattleType;
  const BattleType type = CurrentFight().type;
  return type == NORMAL_BATTLE || type == ELITE_BATTLE || type == DAILY_BATTLE || type == NEWNIGHTMARE_BATTLE;
}

// The static handlers below test the result before using it, as an answer can arrive when no such
// controller is there.
Ref<LevelManagerBattle> LevelManagerBattle::instance() {
  return ScenePort::Get().LevelManager(std::nullopt).As<LevelManagerBattle>();
}

void LevelManagerBattle::InitUIPanel() {
  UIPanelManagerLocal::Release();
  if (scene_) scene_->Stop();  // its panel is gone
}

void LevelManagerBattle::InitializeLevel() {
  // Removes the scene, the flags and the result of an earlier fight; without it their leftovers
  // would mix with the new one.
  Release(false);
  wave_id_ = GameStateManager::Instance().WaveID;
  // Set before Load, so that a callback arriving during that call isn't overwritten.
  step_ = Step::Loading;
  JudgeFirstPlay();
  scene_ = &battle::BattleScene::Make(world(), LevelNode().Get());
  scene_->commanding.Add(this, &LevelManagerBattle::OnCommand);
  scene_->happened.Add(this, &LevelManagerBattle::OnEvent);
  scene_->resultWanted.Add({this, [] { ContinuePlayBattleRecord(); }});
  // The wave is captured by value, so the setup belongs to the wave that was asked for even if the
  // level arrives later. Each setup takes the next report code.
  const auto make_setup = [wave = wave_id_](battle::Level level) {
    auto setup = battle::PlayerSetup(wave, CurrentFight().type, std::move(level));
    setup.reportCode = ++last_report_code;
    return setup;
  };
  scene_->Load(wave_id_, make_setup,
               {this, [this](bool loaded) { step_ = loaded ? Step::Loaded : Step::Failed; }});
}

// The role's data clears the preference when a new level is reached.
void LevelManagerBattle::JudgeFirstPlay() {
  constexpr std::string_view kPlayed = "IsNewNormalWavePlayed";
  isFirstPlay = wave_id_ == kTutorialWave;
  if (isFirstPlay || wave_id_ != RoleDataCenter::War().maxWave) return;
  // A missing preference reads as -1 and counts as a first play. As 1 is stored at once, a second
  // entry into the same highest wave no longer does, even if the first was lost.
  isFirstPlay = Preferences::Current().GetInt(kPlayed, -1) != 1;
  Preferences::Current().SetInt(kPlayed, 1);
}

// The largest panel of all takes a frame of its own.
void LevelManagerBattle::PreLoadUI() {
  UIPanelManagerLocal::Instance().GetPanel(std::string(panels::BattlePanel), false);
}

void LevelManagerBattle::StartLevel() {
  if (step_ == Step::Idle) InitializeLevel();  // a fast load has no steps
  // Comes after InitializeLevel, whose Release clears the flag.
  start_wanted_ = true;
}

// What prevents a fight has been logged.
bool LevelManagerBattle::StartLevelOver() {
  // A failed load also counts as over, so that the wait ends; the player is led out instead.
  if (step_ == Step::Failed) BattleModePort::Get().LeadOut("Battle_CannotBegin");
  return step_ == Step::Running || step_ == Step::Failed;
}

void LevelManagerBattle::OnUpdate() {
  if (step_ == Step::Loaded && start_wanted_ && battle::FinishPanelPictures()) OpenPanelAndStart();
  if (step_ != Step::Running || !HasStory()) return;
  const battle::BattleWorld& fight = scene_->Sim().World();
  if (!fight.IsFighting() || fight.battleCounter < next_script_tick_) return;
  // Counted from the present tick: a look at tick 20 is followed by one at 26, and those missed in
  // between aren't made up for.
  next_script_tick_ = fight.battleCounter + kScriptTicks;
  BattleStoryPort::Get().UpdateAutoSendHero(wave_id_);
}

KXTask<> LevelManagerBattle::OpenPanelAndStart() {
  // Changed before the wait, so that the next OnUpdate doesn't open the panel a second time.
  step_ = Step::OpeningPanel;
  const Ref<battle::BattleScene> scene = scene_;
  const auto opening = UIPanelManagerLocal::Instance().OpenPanelAwait(std::string(panels::BattlePanel));
  const Ref<UIPanelCtrlBase> panel = co_await opening;
  // Release or another InitializeLevel may have replaced scene_ during the wait. step_ then
  // belongs to the new fight and must not be touched.
  if (!scene || scene != scene_) co_return;
  step_ = panel ? Step::Running : Step::Failed;
  if (!panel) co_return;
  panel_ = &panel->node();
  // The entry is reported before Start, so events that Start raises reach the server and the mode
  // after it.
  WarCGMessage::CG_GetInto_Fight_Scene(wave_id_, false);
  BattleModePort::Get().Reached(BattleStep::Entered, wave_id_);
  scene_->Start();
  CheckBeginnersGuide();
}

void LevelManagerBattle::Release(bool) {
  // scene_ is emptied first, so code that runs during Stop or Destroy no longer finds the old
  // scene as the current one.
  if (const auto scene = std::exchange(scene_, nullptr)) {
    scene->Stop();
    scene->node().Destroy();
    ResetPerBattle();
    // OnDestroy comes through here as well, at a time when the preferences may already be gone.
    if (Preferences::Exists()) Preferences::Current().Save();
  }
  step_ = Step::Idle;
  start_wanted_ = was_opening_ = UseSkillAtFirstLevel = false;
  marked_wave_ = 0;
  result_.reset();
}

void LevelManagerBattle::CheckBeginnersGuide() {
  if (!HasStory()) return;
  BattleStoryPort::Get().EnterScene(wave_id_);
  TryOpenDialog(EmDialogueType::enterBattleDlg);
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::EnterInstance, wave_id_);
}

bool LevelManagerBattle::TryOpenDialog(EmDialogueType type, int32_t monsterID, Callback<> ended) {
  const int32_t id = battle::WaveDialogueOf(wave_id_, type, monsterID);
  // ended is handed on just when there is a dialogue to play. On false the caller has to carry on
  // by itself.
  return id > 0 && BattleStoryPort::Get().PlayDialog(id, std::move(ended));
}

void LevelManagerBattle::OnCommand(const battle::Command& command) {
  if (command.kind == battle::CommandKind::Restart) WarCGMessage::CG_Restart_Fight(wave_id_, false);
  if (command.kind != battle::CommandKind::Leave) return;
  // Leaving outside the fighting phase saves a changed placement and sends no leave message.
  if (!scene_->Sim().World().IsFighting()) return SendHeroXyToServer();
  WarCGMessage::CG_Leave_Fight_Scene(wave_id_);
  BattleModePort::Get().Reached(BattleStep::Left, wave_id_);
}

void LevelManagerBattle::OnEvent(const battle::Event& event) {
  using enum battle::EventKind;
  switch (event.kind) {
    case PhaseChanged: return OnPhase(event);
    case FightCalled: SendHeroXyToServer(); return ReportStartFight();
    case BattleEnded: return SendBattleRecord();
    case GuardMoved: return battle::SaveGuardPos(wave_id_, event.id, event.position);
    case HeroLevelledUp: return Publish(EmDataType::HeroLvUpInBattle);
    // Once set the flag stays: later orders can't clear it, and Release does.
    case SkillOrdered: UseSkillAtFirstLevel |= wave_id_ == kFirstCampaignWave; return;
    case WaveChanged:
      // Tells the story of a wave once: with marked_wave_ at 3, events for 2 and 3 are dropped and
      // 4 goes through.
      if (event.id <= marked_wave_) return;
      marked_wave_ = event.id;
      return BattleStoryPort::Get().WaveBegan(wave_id_, event.id);
    case Restarted:
      // The restarted fight has a code of its own. Taking it over keeps the numbering going: after
      // a restart with 8, the next load gets 9.
      last_report_code = scene_->Sim().World().setup.reportCode;
      marked_wave_ = 0;
      result_.reset();
      return CheckBeginnersGuide();
    case CoinsChanged:
      if (BeginnersGuideLogic::IsBeginnersGuideFinished()) return;
      return BeginnersGuideLogic::ProcessEvent(EmGuideEvent::BattleResourcesChanged,
                                               static_cast<int32_t>(event.value));
    case MonsterCreated:
      if (!HasStory()) return;
      TryOpenDialog(EmDialogueType::battlingDlg, event.id);
      return BattleStoryPort::Get().MonsterCreated(wave_id_, event.id);
    default: return;
  }
}

void LevelManagerBattle::OnPhase(const battle::Event& event) {
  const battle::EBattleState phase{event.id};
  const bool opening = phase == battle::EBattleState::ANIMATION;
  if (panel_) panel_->SetUiHidden(opening);
  // The exchange stands first so that it runs at each phase change. The dialogue thus follows a
  // step straight from ANIMATION to FORMATIONS, and not a later return to FORMATIONS.
  if (std::exchange(was_opening_, opening) && phase == battle::EBattleState::FORMATIONS) {
    TryOpenDialog(EmDialogueType::animEndDlg);
  }
  if (phase != battle::EBattleState::FIGHTING) return;
  fight_began_ = world().Clock().real_time;
  // The first look is due at tick 6 of the fight; without this a restarted fight would wait for
  // the old one's tick.
  next_script_tick_ = kScriptTicks;
  TryOpenDialog(EmDialogueType::startBattleDlg);
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::StartBattle, wave_id_);
}

void LevelManagerBattle::SendHeroXyToServer() {
  const battle::BattleWorld& fight = scene_->Sim().World();
  if (fight.posts->IsPlacementChanged())
    BattleModePort::Get().SavePlacement(fight.setup, fight.posts->CurrentPlacement());
}

void LevelManagerBattle::ReportStartFight() {
  List<int32_t> held;
  for (const battle::TowerCtrl& post : scene_->Sim().World().posts->Towers()) {
    if (post.myHero) held.push_back(post.towerID);
  }
  WarCGMessage::CG_Start_Fight(wave_id_, static_cast<int32_t>(held.size()), held, false);
  BattleModePort::Get().Reached(BattleStep::Begun, wave_id_);
}

void LevelManagerBattle::SendBattleRecord() {
  using Report = battle::BattleOutcome::Report;
  const battle::BattleWorld& fight = scene_->Sim().World();
  BattleModePort& mode = BattleModePort::Get();
  // Precedes the branches below, so the mode hears of the outcome even where no report goes to the
  // server.
  mode.Reached(fight.outcome.isWin ? BattleStep::Won : BattleStep::Lost, wave_id_);
  if (wave_id_ == kTutorialWave) return mode.EndTutorialWave();
  if (fight.outcome.report == Report::DailyEnd) return mode.CG_WarDaily_End(fight.outcome.dailyValue);
  if (fight.outcome.report == Report::Nothing) return mode.LeadOut("Result_NotConfirmed");
  const auto seconds = static_cast<float>(world().Clock().real_time - fight_began_);
  fight.record->warReportInfo->realBattleTime = battle::WaveRecord::GetShortTime(seconds);
  mode.CG_War_Report(*fight.record);
}

void LevelManagerBattle::OnReceivePveBattleRecord(bool win) {
  const Ref<LevelManagerBattle> self = instance();
  // The answer to a fight that has been restarted meanwhile must not cover the new one.
  if (!self || self->step_ != Step::Running || !self->scene_->Sim().IsOver()) return;
  self->result_ = win;
  // If the battle panel is still playing its ending it holds the result back, and resultWanted
  // calls ContinuePlayBattleRecord later.
  if (battle::UsesResultPanel() && ScreenSlot<battle::BattleHud>::Call(&battle::BattleHud::HoldBackResult))
    return;
  ContinuePlayBattleRecord();
}

void LevelManagerBattle::ContinuePlayBattleRecord() {
  const Ref<LevelManagerBattle> self = instance();
  if (!self || !self->result_) return;
  // Taking the result out makes a second call return above, so it isn't shown twice.
  const bool win = *std::exchange(self->result_, std::nullopt);
  BeginnersGuideLogic::ProcessEvent(win ? EmGuideEvent::MissionCompleted : EmGuideEvent::FirstBattleFiled,
                                    win ? self->wave_id_ : 0);
  if (win && BattleStoryPort::Get().HoldsResult()) return;
  const Callback<> open_result = {self->scene_.Get(), [] { BattleModePort::Get().OpenResult(); }};
  // A victory dialogue takes open_result along as its ending; without one the code goes on below.
  if (win && self->TryOpenDialog(EmDialogueType::battleWinDlg, 0, open_result)) return;
  if (battle::UsesResultPanel()) open_result();
}

}  // namespace game
