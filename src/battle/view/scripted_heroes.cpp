/*
 * Sends heroes into the fight by the rows of the wave's table, without the player. AddTempHeroes
 * first puts their records into the setup, since CreateHero finds only heroes that are there. Init
 * gathers the wave's rows; after that a reported moment, the battle time or a monster near the end
 * fires them. A fired row becomes an ordinary command to the running battle, and its dialogue
 * plays only if the hero got in.
 */
#include "battle/view/scripted_heroes.h"

#include <algorithm>

#include "battle/sim/actors/hero.h"
#include "battle/sim/battle.h"
#include "battle/sim/posts.h"
#include "battle/sim/world.h"
#include "battle/view/player_setup.h"
#include "battle/view/running_battle.h"
#include "core/lifetime.h"
#include "data/guide/dialogue_logic.h"
#include "data/heroes/guide_hero_datas.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "enums/battle.h"
#include "enums/items.h"
#include "tables/by_column.h"
#include "tables/rows/guide.h"
#include "tables/rows/heroes.h"

namespace game::battle {
namespace {

using Moment = EmAutoSendHeroToBattleType;

// The pointers lead to table rows. The list by time shrinks as its rows fire, while rows stays
// whole for the wave.
struct WaveScript {
  std::vector<const GMTemplateVO*> rows, autoSendHeroByTimeList;
  // Empty if no row waits for a near monster, or once those rows have fired.
  std::optional<int32_t> enemyEndDistCheckPoint;
};
PerBattle<WaveScript> wave_script;

Moment MomentOf(const GMTemplateVO& row) { return Moment{row.heroAutoEnterBattleType}; }

// In an elite battle the first assistant of the run lends his own record if he is the hero of the
// row. Otherwise a guide record is created and then fetched, in that order.
Shared<HeroAttributeBean> ScriptedRecord(const GMTemplateVO& row, BattleType type) {
  const auto& run = EliteTranscriptDataCenter::State().run;
  if (MomentOf(row) == Moment::ElitCopy && type == BattleType::ELITE_BATTLE && run &&
      !run->assistantHeros.empty()) {
    const Shared<HeroAttributeBean>& assistant = run->assistantHeros.front()->heroData->heroServerData;
    if (assistant->heroId == row.itemID) return assistant;
  }
  GuideHeroDatas::CreateHeroServerDataByID(row.itemID);
  return GuideHeroDatas::GetHeroServerData(row.itemID);
}

// In whatever form the player has him.
bool HasJoined(int32_t hero) {
  // Forms are matched by their common baseheroID. A hero without a row counts as not joined.
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(hero, true);
  return row &&
         std::ranges::any_of(RunningBattle::Get()->Sim().World().heroList, [&](const ActorAIBase* actor) {
           const auto* other = actor->As<HeroAI>();
           return other && other->heroTemp->baseheroID == row->baseheroID;
         });
}

// Whoever is there already, or finds his post taken, stays away and says nothing.
void FireRow(const GMTemplateVO& row) {
  if (!HasJoined(row.itemID) && AutoSendHeroToBattle::CreateHero(row.towerID, row.itemID))
    DialogueLogic::PlayDialog(row.speakID, true);
}

}  // namespace

void AutoSendHeroToBattle::AddTempHeroes(BattleSetup& setup) {
  for (const GMTemplateVO* row : AllBy<&GMTemplateVO::wave>(setup.waveId)) {
    if (EItemType{row->itemType} != EItemType::Hero || row->heroAutoEnterBattleType <= 0) continue;
    // A row without a record adds no entry, so CreateHero will not find its hero.
    if (const auto record = ScriptedRecord(*row, setup.battleType))
      setup.heroes.push_back({.scripted = true, .attack = TowerAttackOf(*record), .heroBean = record});
  }
}

void AutoSendHeroToBattle::Init(int32_t waveID) {
  // Drops what was left of an earlier wave.
  WaveScript& script = *wave_script = {};
  for (const GMTemplateVO* row : AllBy<&GMTemplateVO::wave>(waveID)) {
    script.rows.push_back(row);
    if (MomentOf(*row) == Moment::TimeCountdown) script.autoSendHeroByTimeList.push_back(row);
    // The first such row sets the distance for all of them.
    if (MomentOf(*row) == Moment::EnemyCloseToEn && !script.enemyEndDistCheckPoint)
      script.enemyEndDistCheckPoint = row->heroAutoEnterBattleArg;
  }
}

void AutoSendHeroToBattle::TryAutoSendHeroToBattle(Moment type, int32_t arg) {
  for (const GMTemplateVO* row : wave_script->rows) {
    // Rows of the ElitCopy moment answer to whichever moment is reported.
    if (MomentOf(*row) != type && MomentOf(*row) != Moment::ElitCopy) continue;
    // The argument counts only when a monster is created, and then for ElitCopy rows too.
    if (type == Moment::CreateMonster && arg != row->heroAutoEnterBattleArg) continue;
    // Cleared before firing, so that Update stops asking on the following frames.
    if (MomentOf(*row) == Moment::EnemyCloseToEn) wave_script->enemyEndDistCheckPoint.reset();
    FireRow(*row);
  }
}

void AutoSendHeroToBattle::TryAutoSendHeroToBattleByTime(int32_t battleTime) {
  auto& waiting = wave_script->autoSendHeroByTimeList;
  for (size_t i = 0; i < waiting.size();) {
    const GMTemplateVO* row = waiting[i];
    if (row->heroAutoEnterBattleArg > battleTime) {
      ++i;
      continue;
    }
    // Taken out before it fires, so it is tried only once, even if the hero is turned away. The
    // next row slides to the same index, which is why i stays.
    std::erase(waiting, row);
    FireRow(*row);
  }
}

void AutoSendHeroToBattle::Update() {
  const BattleWorld& world = RunningBattle::Get()->Sim().World();
  const std::optional<int32_t> near = wave_script->enemyEndDistCheckPoint;
  if (near && world.IsMonsterCloseToEnd(*near)) TryAutoSendHeroToBattle(Moment::EnemyCloseToEn);
  // The table's times are in milliseconds: an argument of 5000 fires at five seconds.
  TryAutoSendHeroToBattleByTime(static_cast<int32_t>(world.BattleTime() * 1000));
}

// True only if the command was carried out.
bool AutoSendHeroToBattle::CreateHero(int32_t towerMarkID, int32_t heroID) {
  RunningBattle& fight = *RunningBattle::Get();
  const std::vector<HeroEntry>& heroes = fight.Sim().World().setup.heroes;
  for (size_t i = 0; i < heroes.size(); ++i) {
    // Only scripted entries count, so the player's own copy of the hero is not sent.
    if (!heroes[i].scripted || heroes[i].heroBean->heroId != heroID) continue;
    const Command send{
        .kind = CommandKind::AutoSendHero, .post = towerMarkID, .hero = static_cast<int32_t>(i)};
    // An entry that the check refuses is passed over for the next one of the same hero; the first
    // that passes decides the result.
    if (fight.Sim().Check(send) == Refusal::None) return fight.Do(send) == Refusal::None;
  }
  const auto post = fight.Sim().World().posts->GetTowerByTowerId(towerMarkID);
  if (post && post->myHero) LogWarning("there is a hero on tower stage");
  return false;
}

}  // namespace game::battle
