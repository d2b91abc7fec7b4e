/*
 * Replays a fight between two teams from the record stored in PvpDataCenter. InitializeLevel turns
 * that record into a FightRecord and loads a ReplayScene; OnUpdate opens the overlay panel when
 * the load, StartLevel and the panel's pictures are all done, and the scene starts after it. Its
 * events then drive the guide, the boss's talk, the statue panels and the reports of differing hit
 * points. After Ended, OnUpdate waits for the assets and the result before ShowEnd. Replay runs
 * the loaded scene again, while Release discards it.
 */
#include "battle/view/level_manager_pvp.h"

#include "battle/view/battle_ports.h"
#include "battle/view/replay_result.h"
#include "battle/view/replay_scene.h"
#include "battle/view/stage_art.h"
#include "battle/view/wave_dialogues.h"
#include "core/lifetime.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/feedback/feedback_data_center.h"
#include "data/mirror.h"
#include "data/pantheon/pantheon_data_center.h"
#include "data/pvp/pvp_data_center.h"
#include "engine/scene/world.h"
#include "enums/battle.h"
#include "enums/guide.h"
#include "enums/modes.h"
#include "framework/operation_log.h"
#include "framework/panels/panel_class.h"
#include "framework/ui_context.h"
#include "panels/AirshipPvpPanel.h"
#include "panels/PvpPanel.h"
#include "panels/StatueBattleStartSkillPanel.h"
#include "panels/StatueBattleStartSkillReleasePanel.h"
#include "protocol/ornament.h"
#include "shell/audio_manager.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/main_root.h"
#include "shell/resource_facade.h"
#include "shell/screen_slot.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/pantheon.h"
#include "tables/rows/skills.h"
#include "tables/rows/year_boss.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using replay::Side;

const ComponentClass<LevelManagerPVP> kLevelManagerPvpClass;
const SceneControllerClass<LevelManagerPVP> kPvpController(SceneController::PVP);

constexpr int32_t kCurtainSound = 34, kReplayMusic = 100003;
constexpr int64_t kBossPower = -1;  // marks the anniversary boss
constexpr double kLongestWait = 5;  // for assets and the result, before it opens all the same

// The weather that comes with a side's statues: those that fight, and those that only watch.
std::vector<int32_t> SceneEffectsOf(const std::vector<replay::HeroEntry>& team,
                                    const std::vector<Shared<StatueSimpleInfoNData>>& statues) {
  std::vector<int32_t> effects;
  const auto add = [&](int32_t skillId) {
    const auto skill = SkillTemplateVODataCenter::GetTemplateVO(skillId, true);
    // Skills without a row or with no effect add nothing. Two statues with the same effect add it
    // twice.
    if (skill && skill->sceneEffects > 0) effects.push_back(skill->sceneEffects);
  };
  for (const replay::HeroEntry& hero : team) {
    if (hero.IsStatue()) add(hero.sceneSkillId);
  }
  // Watching statues carry no skill id here, so theirs is looked up by statue and level.
  for (const auto& statue : statues) {
    const auto row = PantheonDataCenter::GetStatueLvTmpl(statue->statueId, statue->statueLv);
    if (row) add(row->skill);
  }
  return effects;
}

// The anniversary boss stands for a hero of the record.
void DressBoss(std::vector<replay::HeroEntry>& team) {
  const auto boss = HitPlannnerDataCenter::GetCurPlannnerVO();
  // Stays null if there is no current boss or no hero row for it; the team then keeps its looks.
  const auto row = boss ? StaticDataCenter::GetHeroTemplate(boss->heroId) : nullptr;
  for (replay::HeroEntry& hero : team) {
    if (!row || hero.fightCap != kBossPower) continue;
    hero.model = boss->model;
    hero.faces = {boss->faceID1, boss->faceID2, boss->faceID3, boss->faceID4};
    // A scale of 0 means unscaled. With a high of 150 and a percentage of 1.5 the height is 225.
    hero.height = TruncTo<int32_t>(static_cast<float>(boss->high) *
                                   (boss->scale == 0 ? 1 : StaticDataCenter::GetPercent(boss->scale)));
  }
}

// The player sees what his own heroes hold.
void HandOutArtifacts(std::vector<replay::HeroEntry>& team, const std::vector<Shared<HeroBean>>& heroes) {
  for (replay::HeroEntry& hero : team) {
    const auto bean = std::ranges::find(heroes, hero.heroKey, [](const auto& each) { return each->heroKey; });
    // The test for the end comes before bean is dereferenced. A row below therefore implies a
    // valid bean, which the grade relies on.
    const auto row = bean == heroes.end()
                         ? nullptr
                         : ArtifactTemplateVODataCenter::GetTemplateVO((*bean)->artifactId, false);
    const int32_t grade = row ? (*bean)->artifactGrade : 0;
    if (row && ArtifactDataCenter::GetArtifactGradeInMode(grade, row->artifactID) > 0)
      hero.artifactModel = ArtifactDataCenter::GetShowOnHeroModelID(grade, *row);
  }
}

// Both sides' lists are read once; the left one serves again for the artifacts, which the right
// team doesn't get. The changes to the teams come after ReadRecord, since they work on the entries
// it has made. A side without a god beast has pet 0.
replay::FightRecord StoredRecord() {
  const PvpState& fight = PvpDataCenter::State();
  const auto pet = [](const PvpPlayerInfo& side) { return side.godBeast ? side.godBeast->petId : 0; };
  const auto left = ItemsOf(fight.leftInfo.heroBeanList), right = ItemsOf(fight.rightInfo.heroBeanList);
  replay::FightRecord record = replay::ReadRecord({left, right}, ItemsOf(fight.pvpBattleList),
                                                  {pet(fight.leftInfo), pet(fight.rightInfo)});
  HandOutArtifacts(record.teams.left, left);
  record.isAirfight = PvpDataCenter::IsAirfight();
  record.isClubBoss = CurrentFight().type == BattleType::CLUBBOSS_BATTLE;
  if (PvpDataCenter::pvpType() == EmPVPType::HitPlannner) DressBoss(record.teams.right);
  record.sceneEffects = {SceneEffectsOf(record.teams.left, fight.myStatueInfo),
                         SceneEffectsOf(record.teams.right, fight.otherStatueInfo)};
  return record;
}

// A result that hasn't arrived counts as not won, so the guide's tests for a lost fight pass then
// too.
bool IsFightWon() {
  const auto& result = PvpDataCenter::State().pvpBattleResult;
  return result && result->result == 1;
}

// Used both for preloading and for opening, so that the panel prepared is the one shown. An
// airfight falls back to the common panel if its own has no class.
std::string OverlayPanel() {
  const std::string_view own = panels::AirshipPvpPanel;
  return std::string(PvpDataCenter::IsAirfight() && PanelClasses::Find(own) ? own : panels::PvpPanel);
}

}  // namespace

Ref<LevelManagerPVP> LevelManagerPVP::instance() {
  return ScenePort::Get().LevelManager(std::nullopt).As<LevelManagerPVP>();
}

void LevelManagerPVP::InitUIPanel() {
  UIPanelManagerLocal::Release();
  if (scene_) scene_->Stop();  // its panel is gone
}

void LevelManagerPVP::InitializeLevel() {
  // Clears the previous replay and its flags. It has to come before step_ is set, as it puts that
  // back to Idle.
  Release(false);
  step_ = Step::Loading;
  const Ref<Node> level = LevelNode();
  scene_ = &replay::ReplayScene::Make(world(), level.Get());
  scene_->happened.Add(this, &LevelManagerPVP::OnEvent);
  // Makes this controller reachable as the PvpReplayScene; Release empties the slot again.
  slot_ = ScreenSlot<PvpReplayScene>::Fill(*this);
  scene_->Load(level ? level->Name() : "PVPBattle", StoredRecord(),
               {this, [this](bool loaded) { step_ = loaded ? Step::Loaded : Step::Failed; }});
}

void LevelManagerPVP::PreLoadUI() { UIPanelManagerLocal::Instance().GetPanel(OverlayPanel(), false); }

void LevelManagerPVP::StartLevel() {
  if (step_ == Step::Idle) InitializeLevel();  // a fast load has no steps
  // Set after InitializeLevel because its Release clears the flag.
  start_wanted_ = true;
}

// The loader answers an exception with a notice and the way back to the city.
bool LevelManagerPVP::StartLevelOver() {
  if (step_ == Step::Failed) throw GameError("the fight cannot be replayed");
  return step_ == Step::Running;
}

KXTask<> LevelManagerPVP::OpenPanelAndStart() {
  // Keeps OnUpdate from opening the panel again during the wait.
  step_ = Step::OpeningPanel;
  const Ref<replay::ReplayScene> scene = scene_;
  const auto opening = UIPanelManagerLocal::Instance().OpenPanelAwait(OverlayPanel());
  const Ref<UIPanelCtrlBase> panel = co_await opening;
  // If the scene was released or replaced during the wait, this opening is out of date and must
  // leave the new step_ alone.
  if (!scene || scene != scene_) co_return;
  step_ = panel ? Step::Running : Step::Failed;
  if (!panel) co_return;
  AudioMgr::PlaySound(kCurtainSound);
  AudioMgr::PlayBackGround(kReplayMusic);
  // Reset before the scene starts, so that its first hits meet a fresh talk.
  boss_talk_.Start();
  scene_->Start();
  if (PvpDataCenter::pvpType() != EmPVPType::PVE) co_return;
  const int32_t dialogue =
      battle::WaveDialogueOf(GameStateManager::Instance().WaveID, battle::EmDialogueType::startBattleDlg);
  if (dialogue > 0) battle::BattleStoryPort::Get().PlayDialog(dialogue, {});
}

void LevelManagerPVP::OnUpdate() {
  if (step_ == Step::Loaded && start_wanted_ && battle::FinishPanelPictures()) OpenPanelAndStart();
  if (step_ != Step::Running) return;
  // The guide may end in another way than by its tips.
  if (guided_ && GuidePort::Get().Position().groupID == 0) JumpToFight();
  // With the clock standing still neither the boss's talk nor the opening of the result goes on.
  if (world().Clock().delta <= 0) return;
  boss_talk_.Advance(Main::standardDeltaTime);
  // Measured in real time: a fight that ended at 100 shows its end after 105 even if an asset is
  // still loading or the result is missing.
  const bool waited = world().Clock().real_time > ended_at_ + kLongestWait;
  const bool ready = ResourceManagerNew::Instance().NoAssetLoading() && !replay::IsResultAwaited();
  if (ended_ && (waited || ready)) ShowEnd();
}

void LevelManagerPVP::Release(bool) {
  // Emptying scene_ first also tells a waiting OpenPanelAndStart that its scene is no longer
  // current.
  if (const auto scene = std::exchange(scene_, nullptr)) {
    scene->Stop();
    scene->node().Destroy();
    ResetPerBattle();
  }
  slot_ = nullptr;
  step_ = Step::Idle;
  start_wanted_ = guided_ = ended_ = false;
}

void LevelManagerPVP::Replay() {
  if (step_ != Step::Running) return;
  // Drops an end that is still waiting, which would otherwise open the result over the new run.
  ended_ = guided_ = false;
  boss_talk_.Start();
  scene_->Restart();
  AudioMgr::PlaySound(kCurtainSound);
  AudioMgr::PlayBackGround(kReplayMusic);
}

void LevelManagerPVP::JumpToFight() {
  // Cleared first, or OnUpdate would call this again at the next frame once the guide is over.
  // Start then lets the held scene go on.
  guided_ = false;
  if (scene_) scene_->Start();
}

bool LevelManagerPVP::GuideTakesOver() const {
  using enum BattleType;
  const BattleType type = CurrentFight().type;
  if (type == ELITE_BATTLE) return BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::FirstEnterEliteCopyPVP);
  // TryOpenGuide stands last because it may open the guide; a won tower fight must not get that
  // far.
  return type == CLIMBTOWER_BATTLE && !IsFightWon() &&
         BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::FirstEnterClimbTowerPVP);
}

void LevelManagerPVP::OnEvent(const replay::Event& event) {
  using enum replay::EventKind;
  switch (event.kind) {
    case FightBegan:
      guided_ = GuideTakesOver();
      // The fight stands still while the guide explains it, until JumpToFight starts it again.
      if (guided_) scene_->Hold();
      return;
    case HpCorrected: return ReportDifference(event);
    case Damage:
    case Dodge: return TalkAsBoss(event);
    case SkillCast: return TellGuide(event.id);
    case StatueSkill: {
      constexpr int64_t kOpening = 1;
      // For this event the value chooses the panel, and shield holds a number in thousandths: 1500
      // is passed on as 1.5.
      return Open(event.value == kOpening ? panels::StatueBattleStartSkillPanel
                                          : panels::StatueBattleStartSkillReleasePanel,
                  event.id, event.who.side == Side::Left, static_cast<float>(event.shield) / 1000);
    }
    case Ended:
      // The end effect and the result are shown at normal speed, whatever speed the fight was
      // watched at.
      Main::SetGameSpeed(1);
      ended_ = true;
      ended_at_ = world().Clock().real_time;
      return;
    default: return;
  }
}

void LevelManagerPVP::TellGuide(int32_t skillId) const {
  constexpr int32_t kActive = 1;
  const auto skill = SkillTemplateVODataCenter::GetTemplateVO(skillId, false);
  // Skills of other types, and ids without a row, don't concern the guide.
  if (!skill || skill->skillType != kActive) return;
  const BattleType type = CurrentFight().type;
  if (type == BattleType::ELITE_BATTLE)
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::FirstEliteCopyPVPCastSkill);
  if (type == BattleType::CLIMBTOWER_BATTLE && !IsFightWon())
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::FirstClimbTowerCastSkill);
}

void LevelManagerPVP::ReportDifference(const replay::Event& event) const {
  const replay::Replay& show = scene_->Show();
  const int64_t battle = PvpDataCenter::State().battleID;
  const auto& heroes = show.Source().duels[show.DuelIndex()].heroes;
  // The replay counts heroes from 0 and the report from 1, so the first pair is sent as 1 and 1.
  const auto left = static_cast<uint8_t>(heroes.left + 1), right = static_cast<uint8_t>(heroes.right + 1);
  FeedbackDataCenter::SendBattleInfoException(battle, static_cast<int16_t>(event.id), left, right,
                                              event.value, event.shield);
  // The event's value is the client's figure and its shield the server's. left is widened to int
  // because a uint8_t would be written as a character.
  OperationLog::WriteLog(Join("battleid = ", battle, ", round = ", event.id, ", heroIndex = ", int{left},
                              ", clientHp = ", event.value, ", serverHp = ", event.shield));
}

void LevelManagerPVP::TalkAsBoss(const replay::Event& event) {
  const replay::Fighter& hero = scene_->Show().At(event.who);
  if (PvpDataCenter::pvpType() != EmPVPType::HitPlannner || hero.entry.fightCap != kBossPower) return;
  const bool dodged = event.kind == replay::EventKind::Dodge;
  // A hit that leaves him at 0 hit points gets no remark about damage; a dodge isn't held to this.
  if (!dodged && hero.hp == 0) return;
  const auto type = dodged ? EmHitPlannnerPopType::DODGE : EmHitPlannnerPopType::TAKEDAMAGE;
  if (boss_talk_.Tries(type, world().Chance()))
    ScreenSlot<replay::ReplayHud>::Call(&replay::ReplayHud::ShowPlannnerTalk, type);
}

void LevelManagerPVP::ShowEnd() {
  // Cleared before the effect, so that OnUpdate doesn't come here again while it plays.
  ended_ = false;
  const Callback<> open_result = {this, [] { replay::ShowResultOfReplay(); }};
  // The panel opens the result when its effect is over. If the call returns false, as when no
  // panel takes it, the result opens at once.
  if (!ScreenSlot<replay::ReplayHud>::Call(&replay::ReplayHud::PlayEndEffect, replay::IsWonReplay(),
                                           open_result))
    open_result();
}

}  // namespace game
