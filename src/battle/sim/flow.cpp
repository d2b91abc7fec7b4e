/*
 * Drives a battle from the placing of heroes to its verdict. StartLevel chooses the first phase,
 * and Step then does the work of the current phase once a tick, followed by the actors and the
 * effects. The phases run from ANIMATION, if there is an opening, through FORMATIONS, PREPARING
 * and FIGHTING to END. UpdateGoals and CheckEnemyDieWinLose look for a verdict, and WinLose
 * carries it out once: it stops the level, tells the actors, closes the record and reports the
 * end.
 */
#include "battle/sim/actors/monster.h"
#include "battle/sim/boxes.h"
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/posts.h"
#include "battle/sim/report.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/modifiers.h"
#include "battle/sim/snapshot.h"
#include "battle/sim/wave_spawn.h"
#include "battle/sim/world.h"
#include "enums/battle.h"
#include "tables/rows/base.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"

namespace game::battle {
namespace {

constexpr int32_t kOpeningFadeTicks = TicksOfMilliseconds(600);
constexpr int32_t kOpeningShakeTick = kTicksPerSecond;
constexpr int32_t kAutoStartTicks = 5;
constexpr int32_t kFightStartSound = 27;

EBattleGameMode GameModeOf(const BattleNormalSetVO& wave) {
  return static_cast<EBattleGameMode>(wave.gameMode);
}

// In parts of 10000; an actor that is gone counts as 0.
int32_t HpShareOf(ActorRef actor) { return actor ? actor->actorInfo.hpPer10000() : 0; }

}  // namespace

void BattleWorld::SetPhase(EBattleState phase) {
  battleSceneState = phase;
  Emit({.kind = EventKind::PhaseChanged, .id = static_cast<int32_t>(phase)});
}

void BattleWorld::StartLevel() {
  modifiers->ProcessPveBattleEffect(*this);
  posts->SendHeroToTower();
  // Whoever comes before the fight: in the tutorial at once, elsewhere with its first tick.
  waveSpawn->UpdateWave(0, /*onePerFrame=*/waveData.waveID != kTutorialWave);
  // Whole units only: a cgTime of 3500 with a time of 1000 gives 3 s, and one of 900 gives no
  // opening. The test guards the division against a zero in the table.
  const int32_t seconds = constants.time > 0 ? waveData.cgTime / constants.time : 0;
  // The fade is added to the seconds, so that it starts when they are over. A restart skips the
  // opening.
  opening_ticks_ = seconds > 0 && !setup.isRestart ? seconds * kTicksPerSecond + kOpeningFadeTicks : 0;
  SetPhase(opening_ticks_ > 0 ? EBattleState::ANIMATION : EBattleState::FORMATIONS);
}

void BattleWorld::Step() {
  ++tick;
  // The phase is read once a tick, so a phase set by one of these calls does its own work from the
  // next tick on.
  switch (battleSceneState) {
    case EBattleState::ANIMATION: UpdateOpening(); break;
    case EBattleState::FORMATIONS: UpdateFormations(); break;
    case EBattleState::PREPARING: StartBattle(); break;
    case EBattleState::FIGHTING: UpdateFight(); break;
    default: break;
  }
  // This runs in every phase, so actors animate during the opening and effects play on after the
  // end.
  for (const ActorList* list : {&heroList, &monsterList, &objectList, &endPointList}) TickActors(*list);
  effects->Update();
}

void BattleWorld::TickActors(const ActorList& list) {
  // A tick may add or remove actors, so the walk goes over a copy whose references turn null for
  // those that are gone.
  for (const ActorRef actor : Snapshot(*this, list)) {
    if (!actor || IsFrozen(*actor)) continue;
    // Comes before the test of canUpdate: an actor stopped by StopLevel still finishes its
    // animation, while a frozen one stands still altogether.
    actor->actorAnim.Update();
    if (actor->canUpdate) actor->Tick();
  }
}

void BattleWorld::UpdateOpening() {
  if (tick == kOpeningShakeTick) Emit({.kind = EventKind::OpeningShake});
  // With an opening of 3 s the count starts at 3 s plus the fade and reaches the fade's length
  // after exactly 3 s.
  if (--opening_ticks_ == kOpeningFadeTicks) Emit({.kind = EventKind::OpeningFade});
  if (opening_ticks_ > 0) return;
  SetPhase(EBattleState::FORMATIONS);
  AutoStartTutorial();
}

void BattleWorld::AutoStartTutorial() {
  if (waveData.waveID == kTutorialWave) auto_start_ticks_ = kAutoStartTicks;
}

void BattleWorld::UpdateFormations() {
  // Once the fight is called only this countdown runs; the automatic start no longer matters.
  if (IsStarting()) {
    if (--prepare_ticks_ == 0) SetPhase(EBattleState::PREPARING);
  } else if (auto_start_ticks_ > 0 && --auto_start_ticks_ == 0) {
    StartPrepare();
  }
}

void BattleWorld::StartPrepare() {
  // A second call during the countdown must neither restart it nor announce the fight again.
  if (!IsFormation() || IsStarting()) return;
  prepare_ticks_ = kPrepareTicks;
  Emit({.kind = EventKind::FightCalled});
}

void BattleWorld::StartBattle() {
  SetPhase(EBattleState::FIGHTING);
  PlaySound(kFightStartSound);
  // The wave starts before the lists are copied, so a monster that it adds is told of the start
  // along with the others.
  waveSpawn->StartWave();
  for (const ActorList* list : {&objectList, &monsterList, &heroList, &endPointList}) {
    for (const ActorRef actor : Snapshot(*this, *list)) {
      if (actor) actor->StartBattle();
    }
  }
}

void BattleWorld::UpdateFight() {
  LandBalls();
  // During the screen effect of an active skill coins and mana on their way still land, but the
  // battle's clock stands: no growth, no waves, no boxes and no verdict from UpdateGoals.
  if (inCastSkillScreenEffect) return;
  UpdateResGrowth();
  ++battleCounter;
  waveSpawn->UpdateWave(kTickSeconds, /*onePerFrame=*/true);
  if (boxManager) boxManager->UpdateBoxGeneration(BattleTime());
  UpdateTriggerMarks();
  UpdateManaRecover();
  const bool announces =
      setup.battleType != BattleType::DAILY_BATTLE && !IsAmongFirstStages(waveData.waveID, 2);
  if (announces && !last_wave_shown_ && waveSpawn->IsLastMonsterGroup()) {
    // Set before anything else can ask again, so the last wave is announced once in a battle.
    last_wave_shown_ = true;
    Emit({.kind = EventKind::LastWave, .value = EnumCollection::IsNormalBoss(&waveData)});
  }
  UpdateGoals();
}

void BattleWorld::UpdateResGrowth() {
  // The whole amount is paid once every res_interval_ ticks; an interval of 0 turns the growth
  // off.
  if (res_interval_ <= 0 || ++res_ticks_ < res_interval_) return;
  res_ticks_ = 0;
  ChangeRes(values.recoverResPerSecond);
}

void BattleWorld::UpdateManaRecover() {
  // The test for a recovery comes first, so the ticks do not add up while there is none.
  if (values.recoverManaPersecond <= 0 || ++mana_ticks_ < TicksOfMilliseconds(waveData.norRestMpInterval))
    return;
  mana_ticks_ = 0;
  ChangeMana(values.recoverManaPersecond);
}

void BattleWorld::UpdateTriggerMarks() {
  if (!npcAI) return;
  // A mark is removed when the NPC reaches it and so calls monsters only once. Two marks reached
  // in the same tick call twice, after the list has been cleaned up.
  const auto reached = std::erase_if(trigger_marks_, [&](Vec3 mark) { return npcAI->IsOnPosition(mark); });
  for (size_t i = 0; i < reached; ++i) waveSpawn->SpawnNow();
}

void BattleWorld::UpdateGoals() {
  using enum EBattleGameMode;
  const EBattleGameMode mode = GameModeOf(waveData);
  // Where only counts what was beaten, the end of the time is no defeat.
  if (limitTime > 0 && limitTime <= BattleTime()) {
    // The verdict sets the phase to END, so the checks below can no longer change it within this
    // tick.
    WinLose(mode == DAILY_SILVER || mode == DAILY_EXP || mode == DAILY_BOSS);
  }
  // In this mode the column holds the share of hit points below which the boss is beaten.
  if (mode == BOSS_HP && curBossAI && HpShareOf(curBossAI) < waveData.defenseModeNPC) WinLose(true);
  // The last monsters of a script may have had no row, so that no death asks.
  if (monsterList.empty() && waveSpawn->TotalSpawnCount() > 0) CheckEnemyDieWinLose(nullptr);
}

bool BattleWorld::IsMonsterCloseToEnd(int32_t dist) const {
  return std::any_of(monsterList.begin(), monsterList.end(), [&](const ActorAIBase* actor) {
    const auto* monster = actor->As<MonsterAI>();
    // Objects of another type in the list give null here and are passed over.
    return monster && monster->RemainPathDistance() < static_cast<float>(dist);
  });
}

void BattleWorld::SpawnEnemyClicked(Vec3 clickPos) {
  // nextWaveReward counts in thousandths: 2500 from SpawnNow at 200 gives 500. The product is
  // formed in 64 bits and only the result is cut to the range of 32.
  const auto reward = Saturate<int32_t>(int64_t{waveSpawn->SpawnNow()} * constants.nextWaveReward / 1000);
  if (ChangeRes(reward)) Emit({.kind = EventKind::EarlyWaveReward, .value = reward, .position = clickPos});
}

void BattleWorld::CheckEnemyDieWinLose(const MonsterAI* monster) {
  // Both halves are needed: between two waves all monsters may be dead while more are to come.
  const bool cleared = waveSpawn->IsCompleted() && enemySpawnedNum <= enemyDiedNum;
  // A caller without a monster passes null, which must not match an empty curBossAI.
  const bool boss_fell = monster && monster == curBossAI.Get() && waveData.isBossToWin == 1;
  // A hunt for boxes is won by its score alone.
  if (cleared || boss_fell) WinLose(!EnumCollection::IsBox(&waveData));
}

void BattleWorld::WinLose(bool isWin) {
  // StopLevel leaves FIGHTING before the actors are told, so a verdict that they cause in turn
  // ends here and the first one stands.
  if (!IsFighting()) return;
  outcome.isWin = isWin;
  StopLevel();
  for (const ActorRef monster : Snapshot(*this, monsterList)) {
    // The monsters win when the player loses; after a victory those still there are told nothing.
    if (monster && !isWin) monster->WinLose(true);
  }
  for (const ActorRef hero : Snapshot(*this, heroList)) {
    if (hero) hero->WinLose(isWin);
  }
  // The outcome must be complete before the event below announces it.
  CloseRecord();
  Emit({.kind = EventKind::BattleEnded, .value = isWin});
}

void BattleWorld::StopLevel() {
  // Whatever is still switched on is switched off for the view, with the default value 0. This
  // must come before the fields are cleared, as they tell what is on.
  if (inCastSkillScreenEffect) Emit({.kind = EventKind::ScreenEffect, .actor = caster_});
  if (dyingBosses > 0) Emit({.kind = EventKind::SlowMotion});
  inCastSkillScreenEffect = false;
  dyingBosses = prepare_ticks_ = 0;
  // Coins and mana still on their way are dropped and not booked.
  balls_.clear();
  for (const ActorList* list : {&heroList, &monsterList, &objectList}) {
    // The end points are not in this list and go on ticking.
    for (ActorAIBase* actor : *list) actor->canUpdate = false;
  }
  SetPhase(EBattleState::END);
}

void BattleWorld::CloseRecord() {
  using enum EBattleGameMode;
  const auto war_report = [&](int64_t end_value, int32_t gold) {
    record->BattleEnd(BattleTime(), end_value, gold);
    outcome.report = BattleOutcome::Report::WarReport;
  };
  const auto daily_end = [&](int32_t value) {
    outcome.dailyValue = value;
    outcome.report = BattleOutcome::Report::DailyEnd;
  };
  // The tutorial leaves no report, and a hunt for boxes reports its score whatever its mode says.
  if (waveData.waveID == kTutorialWave) return;
  if (EnumCollection::IsBox(&waveData)) return war_report(boxScore, 0);
  constexpr int32_t kCountsKills = 1;
  switch (GameModeOf(waveData)) {
    case NORMAL:
    case BOSS_HP:
      // Where kills count, the report holds their number and no coins; otherwise it holds the
      // hearts and coins left.
      return waveData.skyLevelType == kCountsKills ? war_report(enemyKilledNum, 0)
                                                   : war_report(values.heart, values.heroRes);
    case DAILY_SILVER:
    case DAILY_EXP: return daily_end(record->GetScoreMonsterDead());
    case DAILY_NPC: return daily_end(HpShareOf(npcAI));
    // A boss that has left the field would read as 0, as if beaten, so the share kept for it is
    // used instead.
    case DAILY_BOSS: return daily_end(curBossAI ? HpShareOf(curBossAI) : gone_boss_share_);
    case NPC: return war_report(HpShareOf(npcAI), 0);
    default: return;
  }
}

}  // namespace game::battle
