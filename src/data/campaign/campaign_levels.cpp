/*
 * Keeps the campaign's levels, with their waves, stars and star gifts, in one CampaignState per
 * login, and changes it as messages come in. RequireLevel asks for a level that isn't held yet,
 * and SetBattleFieldLevelInfo stores the answer. Battle results, taken gifts and resets are then
 * written into the held records, which are shared, so code that keeps a level or wave sees the
 * change as well. The message handlers end by publishing a data type, except the one for first
 * kills.
 */
#include <algorithm>

#include "core/lifetime.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/role_follower.h"
#include "data_types/BATTLE_FIELD_LEVEL_INFO.h"
#include "data_types/BATTLE_FIELD_WAR_INFO.h"
#include "framework/prefs/player_prefer_entries.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kGiftsPerLevel = 3;
// Derived from the first wave, so that the level StartFirstBattle waits for is the one that holds
// the wave FirstBattle starts.
constexpr int32_t kFirstLevel = LevelOfWave(BattleFieldDataCenter::kFirstWave);

PerLogin<CampaignState> campaign_state;

// Appends without looking for the id, so the caller must know that the level isn't held: FindLevel
// returns the first match and would hide a second record.
Shared<GC_War_Info_Msg> AddLevel(int32_t levelID) {
  auto level = MakeShared<GC_War_Info_Msg>();
  level->LevelId = levelID;
  return campaign_state->battleFieldLevelInfoList.emplace_back(std::move(level));
}

// Takes a null level, so a result of FindLevel can be passed on unchecked. Null back means that
// either the level or the wave isn't held.
Shared<WaveInfo> WaveIn(const Shared<GC_War_Info_Msg>& level, int32_t waveID) {
  if (!level) return nullptr;
  return FirstWhere(*level->WaveInfoList, [&](const auto& wave) { return wave->waveId == waveID; });
}

// Finds the gift or adds it with only its id set. The list holds shared objects, so the reference
// stays good when the list grows.
GiftInfo& GiftIn(GC_War_Info_Msg& level, int32_t giftId) {
  for (const auto& gift : *level.GiftInfoList) {
    if (gift->giftId == giftId) return *gift;
  }
  GiftInfo& gift = *level.GiftInfoList->emplace_back(MakeShared<GiftInfo>());
  gift.giftId = giftId;
  return gift;
}

void ShowStarGift(int32_t levelID, int32_t giftId) {
  const auto row = BattleLevelInfoVODataCenter::GetTemplateVO(levelID, false);
  // The id is checked before it is used as an index: ids count from 1, so gift 3 reads gifts[2].
  // During a battle no panel opens.
  if (!row || giftId < 1 || giftId > kGiftsPerLevel || GameStateManager::Instance().IsInBattle()) return;
  const std::string_view gifts[] = {row->starGift1, row->starGift2, row->starGift3};
  const Rewards rewards = Rewards::Parse(gifts[giftId - 1], '|');
  if (!rewards.empty()) CommonRewardPanel::Show(rewards.ToRewardData());
}

// With that of the last stage that was won: a level that has just begun has none to sweep.
void RequireNewestLevels() {
  // A wave of 0 or less has no level to ask for. If both waves lie in the same level, RequireLevel
  // finds it held or already requested the second time, so one request goes out.
  const RoleWarBean& war = RoleDataCenter::War();
  for (const int32_t wave : {war.maxWave, war.maxTongguanWave}) {
    if (wave > 0) BattleFieldDataCenter::RequireLevel(LevelOfWave(wave));
  }
}
void EnterCampaign() {
  BattleFieldDataCenter::EnterGameInit();
  RequireNewestLevels();
}
const Registered<RoleFollower> kLevelsFollowRole{
    {.loaded = EnterCampaign, .level_reached = RequireNewestLevels}};

}  // namespace

CampaignState& BattleFieldDataCenter::State() { return *campaign_state; }

// True means that the level can be read now. False means that a request is under way, begun by
// this call or an earlier one; requiringLevelList keeps a second one from being sent meanwhile.
bool BattleFieldDataCenter::RequireLevel(int32_t levelID) {
  if (FindLevel(levelID)) return true;
  if (Contains(State().requiringLevelList, levelID)) return false;
  State().requiringLevelList.push_back(levelID);
  WarCGMessage::CG_War_Info(levelID, true, [levelID](const RequestEnd& end) {
    // Any end but Dropped takes the id off the list, so that a level whose request brought no
    // answer can be asked for again. After an answer the id may be gone already, and erasing it
    // twice does no harm.
    if (end != RequestEnd::Dropped) std::erase(State().requiringLevelList, levelID);
  });
  return false;
}

void BattleFieldDataCenter::StartFirstBattle() {
  // If the first level isn't held, the battle is only noted in isStartFirstBattle, and
  // SetBattleFieldLevelInfo starts it once that level arrives.
  if (RequireLevel(kFirstLevel)) return FirstBattle();
  State().isStartFirstBattle = true;
}

void BattleFieldDataCenter::FirstBattle() {
  WarCGMessage::CG_War_Start(/*isFast=*/0, kFirstWave, /*num=*/1, true);
}

bool BattleFieldDataCenter::StartScanWave(int32_t waveId, int64_t time) {
  if (PlayerPreferEntries::ScanWave.Get(waveId)) return false;
  // The wave is marked when the timer fires, not when it starts, so calls made before then still
  // return true.
  StartLoginTimer("StartScanWave", time, [waveId] { PlayerPreferEntries::ScanWave.Set(waveId, true); });
  return true;
}

Shared<GC_War_Info_Msg> BattleFieldDataCenter::FindLevel(int32_t levelID) {
  return FirstWhere(State().battleFieldLevelInfoList,
                    [&](const auto& level) { return level->LevelId == levelID; });
}

// The wave's table row decides where its record is looked up: elite and nightmare waves have
// lookups of their own, the others are found in the level that holds them.
Shared<WaveInfo> BattleFieldDataCenter::FindWave(int32_t waveID) {
  const auto row = BattleNormalSetVODataCenter::GetTemplateVO(waveID, false);
  if (EnumCollection::IsElite(row)) return GetSpecialBattleWaveInfoByID(waveID);
  if (EnumCollection::IsNightmare(row)) return GetNightmareBattleWaveInfoByID(waveID);
  return WaveIn(FindLevel(LevelOfWave(waveID)), waveID);
}

int32_t BattleFieldDataCenter::StarsOf(int32_t waveID) {
  const auto wave = FindWave(waveID);
  return wave ? wave->star : 0;
}

// Null only if the level isn't held. A wave that is missing is added to the level with just its
// id, so even a caller that only wants to read can make the record longer.
Shared<WaveInfo> BattleFieldDataCenter::GetOrAddWave(int32_t levelid, int32_t waveID) {
  const auto level = FindLevel(levelid);
  if (!level) return nullptr;
  if (auto known = WaveIn(level, waveID)) return known;
  auto wave = MakeShared<WaveInfo>();
  wave->waveId = waveID;
  return level->WaveInfoList->emplace_back(std::move(wave));
}

void BattleFieldDataCenter::SetNormalBattleInfo(const Shared<GC_War_Level_Msg>& msg) {
  State().normalBattleInfoList = ItemsOf(msg->WaveInfoList);
  Publish(EmDataType::BATTLE_FIELD_LEVEL_INFO);
}

void BattleFieldDataCenter::UpdateNormalBattleInfo(const Shared<WaveLevelInfo>& newInfo) {
  Upsert(State().normalBattleInfoList, newInfo, &WaveLevelInfo::levelId);
  Publish(EmDataType::BATTLE_FIELD_LEVEL_INFO);
}

void BattleFieldDataCenter::SetBattleFieldLevelInfo(const Shared<GC_War_Info_Msg>& msg) {
  std::erase(State().requiringLevelList, msg->LevelId);
  Upsert(State().battleFieldLevelInfoList, msg, &GC_War_Info_Msg::LevelId);
  // The flag is cleared as it is read, so a later message for the first level doesn't start the
  // battle again. The id is compared first, so that the answer for another level leaves the flag
  // set.
  if (msg->LevelId == kFirstLevel && std::exchange(State().isStartFirstBattle, false)) FirstBattle();
  Publish(EmDataType::BATTLE_FIELD_WAR_INFO);
}

// Writes a battle's result into the wave's record and creates the level and wave if they aren't
// held. A special wave whose level is unknown changes nothing here and is only published.
void BattleFieldDataCenter::UpdateWaveInfo(const GC_War_End_Msg& msg) {
  const int32_t levelID = LevelOfWave(msg.waveId);
  const auto known_level = FindLevel(levelID);
  if (!known_level) {
    // Only a normal wave opens a level.
    if (NumberInLevel(msg.waveId) >= ELITE_WAVE_ID) return Publish(EmDataType::BATTLE_FIELD_LEVEL_INFO);
    const auto level = AddLevel(levelID);
    // The gifts are added with the level because UnlockStarGifts goes through the gifts in the
    // list and adds none itself.
    for (int32_t gift = 1; gift <= kGiftsPerLevel; ++gift) GiftIn(*level, gift);
    LogInfo("Create new level info ", levelID);
  }
  if (!WaveIn(known_level, msg.waveId)) LogInfo("Create new wave data ", msg.waveId);
  // Needs no null check: the level was either found above or has just been added.
  WaveInfo& wave = *GetOrAddWave(levelID, msg.waveId);
  wave.num = msg.num;
  // A win can only raise the stars: with 3 held, a win with 2 leaves 3. A lost battle changes num
  // alone.
  if (msg.win == 1) wave.star = std::max(wave.star, msg.star);
  if (known_level) UnlockStarGifts(*known_level);
  Publish(EmDataType::BATTLE_FIELD_LEVEL_INFO);
}

// Adds up the stars of the level's normal waves and makes claimable each locked gift whose
// threshold they reach. A threshold of 12 is met by exactly 12 stars.
void BattleFieldDataCenter::UnlockStarGifts(GC_War_Info_Msg& info) {
  const auto row = BattleLevelInfoVODataCenter::GetTemplateVO(info.LevelId, false);
  if (!row) return;
  int32_t stars = 0;
  for (const auto& wave : *info.WaveInfoList) {
    if (EnumCollection::IsNormal(BattleNormalSetVODataCenter::GetTemplateVO(wave->waveId, false)))
      stars += wave->star;
  }
  const int32_t needed[] = {row->levelGiftSet1, row->levelGiftSet2, row->levelGiftSet3};
  for (const auto& gift : *info.GiftInfoList) {
    // Gifts that are claimable or taken are passed over, so a taken one isn't offered again when
    // more stars come in. The range check protects the index into needed.
    if (gift->giftId < 1 || gift->giftId > kGiftsPerLevel || gift->state != kGiftLocked) continue;
    if (stars >= needed[gift->giftId - 1]) gift->state = kGiftClaimable;
  }
  Publish(EmDataType::BATTLE_FIELD_LEVEL_INFO);
}

void BattleFieldDataCenter::OnStarGiftTaken(const Shared<GC_War_getReward_Msg>& msg) {
  // The gift is marked only if its level is held; ShowStarGift works from the table and doesn't
  // need the level.
  if (const auto level = FindLevel(msg->LevelId)) GiftIn(*level, msg->rewardId).state = kGiftTaken;
  ShowStarGift(msg->LevelId, msg->rewardId);
  Publish(EmDataType::BATTLE_FIELD_LEVEL_INFO);
}

void BattleFieldDataCenter::ReplaceWaveRecord(const Shared<WaveInfo>& msg, bool showTipText) {
  if (showTipText) Toast("FB_ResetOK");
  const auto row = StaticDataCenter::GetBattleNormalTemplate(msg->waveId);
  if (EnumCollection::IsElite(row)) {
    auto& elite = State().eliteBattleFieldList;
    // The message itself takes the place of the old record and goes to the end of the list. If no
    // record was erased, none is added.
    if (std::erase(elite, GetSpecialBattleWaveInfoByID(msg->waveId)) > 0) elite.push_back(msg);
  } else if (const auto wave = row ? WaveIn(FindLevel(row->levelID), msg->waveId) : nullptr) {
    // Copied into the held record, so that those who share it see the reset. The stars are set
    // outright and can fall here, unlike in UpdateWaveInfo.
    wave->num = msg->num;
    wave->resetTimes = msg->resetTimes;
    wave->star = msg->star;
    wave->isPvp = msg->isPvp;
  }
  Publish(EmDataType::BATTLE_FIELD_LEVEL_INFO);
}

void BattleFieldDataCenter::UpdateNormalFirstKillInfo(const Shared<WarFirstKillInfo>& msg) {
  // With both flags false the search is in the level's own list. A known kill gets the new name,
  // an unknown one is added, and if the level isn't held the message is dropped.
  if (const auto known = GetFirstKillInfoByWaveID(msg->waveId, false, false)) {
    known->roleName = msg->roleName;
  } else if (const auto level = FindLevel(LevelOfWave(msg->waveId))) {
    level->warFirstKillInfoList->push_back(msg);
  }
}

}  // namespace game
