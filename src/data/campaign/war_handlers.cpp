/*
 * Takes the answers about the campaign and passes them to the stores or starts a fight. Each of
 * the three fight starts goes through ForNewBattle, which clears what the last fight left behind.
 * Most others unpack a list and hand it to BattleFieldDataCenter, NightmareCopy or
 * HangUpDataCenter. Where a handler writes single records or the state itself, it publishes the
 * change; the merging of whole elite and nightmare lists does that on its own. kWarHandlers
 * gathers them all, so a new handler has to be added there.
 */
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/campaign/nightmare_copy.h"
#include "data/campaign/war_end.h"
#include "data/dots/dots.h"
#include "data/heroes/hero_queries.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/pvp/fight.h"
#include "data_types/BATTLE_FIELD_LEVEL_INFO.h"
#include "enums/battle.h"
#include "panels/FbIdleRewardPanel.h"
#include "protocol/answers.h"
#include "shell/game_state.h"
#include "tables/rows/campaign.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using Campaign = BattleFieldDataCenter;

// The last result must go, or a second fight of the same wave would look like a repeated answer. So must the
// heroes who were lent for the last one.
GameStateManager& ForNewBattle() {
  Campaign::State().battleJieSuanMsg = nullptr;
  // A start that brings helpers, as GC_War_Start does, must set them after this call, or they
  // would be cleared again.
  HeroQueries::SetHeroHelpList(nullptr);
  return GameStateManager::Instance();
}

void GC_Lamp_War_Start(const Shared<GC_Lamp_War_Start_Msg>& msg) {
  ForNewBattle().StartFight(SceneStart::EliteCopyBattle, BattleType::ELITE_BATTLE, msg->waveId);
}

// Every check comes before ForNewBattle, so an answer that cannot be used leaves the last result
// and the helpers untouched.
void GC_Relation_War_Start(const Shared<GC_Relation_War_Start_Msg>& msg) {
  const auto step = hardConfigureTemplateVODataCenter::GetTemplateVO(msg->waveId, true);
  if (!step) return LogInfo("WarGCHandler.GC_Relation_War_Start() hardTemp is null, waveid : ", msg->waveId);
  // A step can borrow another wave for the fight itself: with waveID 20 and otherWave 35 wave 35
  // is fought, with otherWave 0 it is 20. Only a borrowed wave is looked up in the battle table
  // here.
  const bool fights_other = step->otherWave > 0;
  if (fights_other && !StaticDataCenter::GetBattleNormalTemplate(step->otherWave))
    return LogInfo("WarGCHandler.GC_Relation_War_Start() temp is null, waveid : ", step->otherWave);
  // The answer may come after its request was given up.
  if (CurrentFight().trial != msg->waveId) PrepareFight(NightmareCopy::FightOfTrial(msg->waveId));
  // The trial stays known by the message's waveId, even when the scene is started with the
  // borrowed wave.
  ForNewBattle().StartFight(SceneStart::NewNightmareCopyBattle, BattleType::NEWNIGHTMARE_BATTLE,
                            fights_other ? step->otherWave : step->waveID);
}

void GC_UpdateWar_Xtreme_Info(const Shared<GC_UpdateWar_Xtreme_Info_Msg>& msg) {
  Campaign::UpdateEliteBattleInfo(ItemsOf(msg->WaveInfoList));
}

// A template because two answers of different types, the hard wave update and the quick garrison,
// carry the same WaveInfoList and are merged alike.
template <class Answer>
void MergeNightmareWaves(const Shared<Answer>& msg) {
  Campaign::UpdateNightmareBattleInfo(ItemsOf(msg->WaveInfoList));
}

// Unlike GC_Update_WavePvp, which replaces a record quietly, this asks for the tip text.
void GC_Reset_WaveInfo(const Shared<GC_Reset_WaveInfo_Msg>& msg) {
  Campaign::ReplaceWaveRecord(msg->WaveInfo, /*showTipText=*/true);
}

// No publishing here, as UpdateEliteWaveGiftInfo does it after merging and has the dot checked
// too.
void GC_UpdateEliteWar_Gift_Info(const Shared<GC_UpdateEliteWar_Gift_Info_Msg>& msg) {
  Campaign::UpdateEliteWaveGiftInfo(ItemsOf(msg->eliteWaveGiftList));
}

void GC_UpdateHardWave_Gift_Info(const Shared<GC_UpdateHardWave_Gift_Info_Msg>& msg) {
  Campaign::UpdateNightmareWaveGiftInfo(ItemsOf(msg->hardWaveGiftList));
}

// The row of the wave decides which list gets the kill; a kill whose row fits none of the three
// kinds is dropped. Publishing waits until the loop is done, as the elite and nightmare updates
// are silent.
void GC_UpdateFirstKill_Info(const Shared<GC_UpdateFirstKill_Info_Msg>& msg) {
  for (const auto& kill : ItemsOf(msg->warFirstKillInfoList)) {
    const auto row = StaticDataCenter::GetBattleNormalTemplate(kill->waveId);
    if (EnumCollection::IsNightmare(row)) Campaign::UpdateNightmareFirstKillInfo(kill);
    if (EnumCollection::IsElite(row)) Campaign::UpdateEliteFirstKillInfo(kill);
    if (EnumCollection::IsNormalBoss(row)) Campaign::UpdateNormalFirstKillInfo(kill);
  }
  Publish(EmDataType::BATTLE_FIELD_LEVEL_INFO);
}

// Whatever is neither nightmare nor elite is treated as a normal wave. The first two branches only
// change their list, which is why the event and the dot check follow here.
void GC_Update_WavePvp(const Shared<GC_Update_WavePvp_Msg>& msg) {
  const auto row = StaticDataCenter::GetBattleNormalTemplate(msg->WaveInfo->waveId);
  if (EnumCollection::IsNightmare(row)) {
    Campaign::UpdateNightmareBattleWaveInfoSingle(msg->WaveInfo);
  } else if (EnumCollection::IsElite(row)) {
    Campaign::UpdateSpecialBattleWaveInfoSingle(msg->WaveInfo);
  } else {
    Campaign::ReplaceWaveRecord(msg->WaveInfo, /*showTipText=*/false);
  }
  Publish(EmDataType::BATTLE_FIELD_LEVEL_INFO);
  TouchDots(CheckSpecialWaves);
}

void GC_War_Update_Level(const Shared<GC_War_Update_Level_Msg>& msg) {
  Campaign::UpdateNormalBattleInfo(msg->WaveInfo);
}

void GC_Show_War_Star_Reward(const Shared<GC_Show_War_Star_Reward_Msg>& msg) {
  // The ids replace the former ones whole, so an empty answer clears them.
  Campaign::State().starRewardGotIds = ItemsOf(msg->ids);
  Publish(EmDataType::BATTLE_FIELD_LEVEL_INFO);
}

void GC_On_Hook_Info(const Shared<GC_On_Hook_Info_Msg>& msg) { HangUpDataCenter::State().Refresh(*msg); }

void GC_Get_On_Hook_Reward(const Shared<GC_Get_On_Hook_Reward_Msg>& msg) {
  // Sorted before the panel opens, because the panel is given this same list. The time passed is
  // read when the answer arrives, not when the reward was asked for.
  SortIdleRewards(*msg->rewardDataList);
  Open(panels::FbIdleRewardPanel, msg->rewardDataList, HangUpDataCenter::State().HangUpTimePassed());
}

// clang-format off
const AnswerHandlers kWarHandlers{
    WarGCHandler::GC_War_Start, GC_Lamp_War_Start, GC_Relation_War_Start, WarGCHandler::GC_War_End,
    Campaign::SetBattleFieldLevelInfo, Campaign::SetNormalBattleInfo, GC_War_Update_Level, GC_Reset_WaveInfo,
    Campaign::OnStarGiftTaken, GC_Show_War_Star_Reward,
    GC_UpdateFirstKill_Info, GC_Update_WavePvp,
    Campaign::SetEliteBattleInfo, GC_UpdateWar_Xtreme_Info, GC_UpdateEliteWar_Gift_Info,
    Campaign::SetNightmareBattleInfo, MergeNightmareWaves<GC_UpdateWar_HardWave_Info_Msg>, GC_UpdateHardWave_Gift_Info,
    MergeNightmareWaves<GC_QuickGarrison_StationedInfo_Msg>, Campaign::UpdateNightmareStationGetReward,
    NightmareCopy::SetNewNightmareInfo, NightmareCopy::UpdateNewNightmareInfo,
    NightmareCopy::UpdateNightmareChallengeTimesInfo,
    GC_On_Hook_Info, GC_Get_On_Hook_Reward};
// clang-format on

}  // namespace

// Stands outside the unnamed namespace because war_end.h declares it for others, and kWarHandlers
// above refers to that declaration.
void WarGCHandler::GC_War_Start(const Shared<GC_War_Start_Msg>& msg) {
  GameStateManager& game = ForNewBattle();
  // The place between the two calls matters: ForNewBattle has just emptied the helper list, and
  // the fight should start with the new one in place.
  HeroQueries::SetHeroHelpList(msg->heroHelpInfoList);
  game.StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, msg->waveId);
}

}  // namespace game
