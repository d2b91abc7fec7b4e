/*
 * Completes a battle's setup for the modes that bring their own heroes, buffs or strengths.
 * FillDungeonSetup picks the mode by battle type and leaves other types untouched. It works on a
 * setup that already holds heroes and remembered posts: modes with lent heroes replace these,
 * while the labyrinth and the expedition keep them and add effects. The two labyrinth lists also
 * serve the team rules outside a battle.
 */
#include "app/dungeon_battles.h"

#include "battle/view/player_setup.h"
#include "data/club/club_battle_data_center.h"
#include "data/expedition/elite_copy_manager.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/mirror.h"
#include "data/team_fights/team_fighting_data_center.h"
#include "data/war_highest/warhighest_data_center.h"
#include "enums/battle.h"
#include "tables/rows/club_dungeon.h"
#include "tables/rows/expedition.h"
#include "tables/rows/war_highest.h"

namespace game {
namespace {

// Drops the player's own heroes together with their posts, which would name heroes that are not in
// this fight. Posts for the lent ones must be added after this call.
void UseLentHeroes(battle::BattleSetup& setup, const std::vector<LentTowerHero>& heroes) {
  setup.heroes.clear();
  setup.placement.clear();
  for (const LentTowerHero& hero : heroes) {
    setup.heroes.push_back({.roleKey = hero.roleKey,
                            .xyKey = hero.xyKey,
                            .attack = battle::TowerAttackOf(*hero.heroBean),
                            .heroBean = hero.heroBean});
  }
}

void FillLabyrinthSetup(battle::BattleSetup& setup) {
  setup.buffBoxes = LabyrinthBuffs();
  setup.debuffBoxes = LabyrinthDebuffs();
  if (const auto run = EliteTranscriptDataCenter::EliteTranscriptDatas())
    setup.elitePower = run->kxAttackPower;
}

// A card's monsters grow from layer to layer, and the omens that lie open change the fight.
void FillExpeditionSetup(battle::BattleSetup& setup) {
  // FillSetup checks for this type before it calls FillDungeonSetup, so changing it here brings in
  // no debuffs of a trial.
  setup.battleType = BattleType::NEWNIGHTMARE_BATTLE;  // the kind that takes both from outside
  setup.nightmareHpRatio = EliteCopyManager::GetCurrentHpRatio();
  setup.attackRatio = EliteCopyManager::GetCurrentAtkRatio();
  setup.armorRatio = EliteCopyManager::GetCurrentArmorRatio();
  setup.magicResistanceRatio = EliteCopyManager::GetCurrentMagicResistanceRatio();
  // Each open omen adds its parameter as one more debuff id.
  for (const auto& [kind, omen] : EliteCopyManager::State().EliteCopySpecialEventList)
    setup.debuffBoxes.push_back(omen->EventParameter);
}

// The castle's lent heroes stand where the player last placed them.
void FillClubSetup(battle::BattleSetup& setup) {
  setup.heroes.clear();
  setup.placement.clear();
  for (const auto& help : ClubBattleDataCenter::GetCastleHeroList(kNoCastle)) {
    // The attack is computed from the details, so a helper without them cannot take part.
    if (!help->heroDetailed) continue;
    setup.heroes.push_back({.roleKey = help->rolekey,
                            .xyKey = help->rolekey,
                            .attack = battle::TowerAttackOf(*help->heroDetailed),
                            .heroBean = help->heroDetailed});
  }
  const auto castle = ClubBattleDataCenter::GetMyCastleInfo();
  // Without a castle the lent heroes stay in the setup, but with no posts and an unchanged fight
  // ratio.
  if (!castle) return;
  for (const auto& post : ItemsOf(castle->heroXYInfoPveList))
    setup.placement.push_back({post->key, post->coordId});
  if (const auto row = ClubBattleTemplateVODataCenter::GetTemplateVO(castle->castleId, true))
    setup.fightRatio = row->PVEFightRatio;
}

void FillWarhighestSetup(battle::BattleSetup& setup) {
  const WarhighestState& state = WarhighestDataCenter::State();
  UseLentHeroes(setup, WarhighestDataCenter::GetCurLevelHeroTowerList());
  // Comes after UseLentHeroes, which clears the placement.
  for (const auto& post : ItemsOf(WarhighestDataCenter::HeroPositions(state.curEnterLevelID)))
    setup.placement.push_back({post->key, post->coordId});
  // Without a current wave, or without a row for its index, the fight ratio stays as it was.
  if (!state.curEnterWaveData) return;
  if (const auto row =
          WarhighestFightRatioTemplateVODataCenter::GetTemplateVO(state.curEnterWaveData->waveIndex, true))
    setup.fightRatio = row->fightRatio;
}

}  // namespace

std::vector<int32_t> LabyrinthBuffs() {
  std::vector<int32_t> ids;
  // An expedition card shares the labyrinth's battle type, so the labyrinth's buffs must stay out
  // of it.
  if (EliteCopyManager::IsFighting()) return ids;
  if (const auto run = EliteTranscriptDataCenter::EliteTranscriptDatas()) {
    for (const auto& buff : ItemsOf(run->buffs)) ids.push_back(buff->id);
  }
  return ids;
}

std::vector<int32_t> LabyrinthDebuffs() {
  std::vector<int32_t> ids;
  if (EliteCopyManager::IsFighting()) return ids;
  if (const auto run = EliteTranscriptDataCenter::EliteTranscriptDatas()) {
    for (const auto& debuff : run->deBuffs) {
      // The run also lists debuffs that are not selected; only the selected ones count.
      if (debuff->isSelect) ids.push_back(debuff->id);
    }
  }
  return ids;
}

void FillDungeonSetup(battle::BattleSetup& setup) {
  switch (setup.battleType) {
    case BattleType::ELITE_BATTLE:
      // One battle type stands for two modes, and only IsFighting tells them apart.
      return EliteCopyManager::IsFighting() ? FillExpeditionSetup(setup) : FillLabyrinthSetup(setup);
    case BattleType::CLUB_BATTLE: return FillClubSetup(setup);
    case BattleType::WARHIGHEST_BATTLE: return FillWarhighestSetup(setup);
    case BattleType::TEAMFIGHTING_BATTLE:
      // Team fights get no posts here, so the placement stays empty.
      return UseLentHeroes(setup, TeamFightingDataCenter::GetCurLevelHeroTowerList());
    default: return;
  }
}

}  // namespace game
