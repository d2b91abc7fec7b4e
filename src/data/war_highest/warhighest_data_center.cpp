/*
 * Keeps the war-highest mode's levels, ranking, waves and lent heroes for one login. Server
 * answers go to the handlers, which store the new values and then publish the matching data type,
 * so that screens read the state after the change. A level names only a pool of heroes;
 * SetHerolist builds the heroes themselves from the tables when the levels arrive. Waves and hero
 * posts come separately for each level, and later updates replace single waves. The end of a fight
 * comes through a route of its own and opens the result panel.
 */
#include "data/war_highest/warhighest_data_center.h"

#include "core/lifetime.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/war_end.h"
#include "data/heroes/guide_hero_datas.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/WarHighestLevelDataList.h"
#include "data_types/WarHighestMyRank.h"
#include "data_types/WarHighestMyScore.h"
#include "data_types/WarHighestRankInfo.h"
#include "data_types/WarHighestWaveDataList.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "panels/FbJieSuanUIpanel.h"
#include "protocol/answers.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "tables/rows/war_highest.h"

namespace game {
namespace {

using Warhighest = WarhighestDataCenter;

constexpr int32_t kPlaceholderLevels = 7;

PerLogin<WarhighestState> war_highest;

// Uses find and not the map's [], which would add an empty entry for each unknown level that is
// asked for.
template <class Entry>
Entry OfWarLevel(const std::map<int32_t, Entry>& entries, int32_t levelID) {
  const auto found = entries.find(levelID);
  return found == entries.end() ? nullptr : found->second;
}

template <class Answer>
void SetWarStanding(const Shared<Answer>& msg) {
  Warhighest::SetMyRank(msg->rank);
  Warhighest::SetMyTotalScore(msg->totleScore);
}

// The level's score has no event of its own here. It is written before the rank and total are
// published, so whoever reads the levels on those events finds it in place. An unlisted level is
// skipped, but the rank and total are still taken.
void GC_WarHighest_Update(const Shared<GC_WarHighest_Update_Msg>& msg) {
  if (const auto level = Warhighest::GetWarhighestLevelDataByLevelID(msg->levelId))
    level->levelScore = msg->levelScore;
  SetWarStanding(msg);
}

void GC_WarHighest_Enter(const Shared<GC_WarHighest_Enter_Msg>& msg) {
  SetWarStanding(msg);
  Warhighest::SetCurWeekonlist(ItemsOf(msg->warhighestList));
}

// The level and wave come from the answer, not from what the screens have set in the state.
void GC_WarHighest_Start(const Shared<GC_WarHighest_Start_Msg>& msg) {
  GameStateManager::Instance().StartFight(SceneStart::WarHighestPVE, BattleType::WARHIGHEST_BATTLE,
                                          msg->waveId, msg->levelId);
}

// This answer is used for the rank alone, so the total score stays as it was.
void GC_WarHighest_Rank(const Shared<GC_WarHighest_Rank_Msg>& msg) {
  Warhighest::SetWarhighestRankList(ItemsOf(msg->warhighestRank));
  Warhighest::SetMyRank(msg->rank);
}

const AnswerHandlers kWarhighestHandlers{GC_WarHighest_Enter,
                                         GC_WarHighest_Update,
                                         Warhighest::UpdateWarhighestWaveList,
                                         Warhighest::UpdateWarhighestWaveData,
                                         GC_WarHighest_Start,
                                         GC_WarHighest_Rank};

const WarEndRoute kWarhighestEnd({GameState::GS_WARHIGHEST_PVE}, Warhighest::ReceiveWarEnd);

}  // namespace

WarhighestState& WarhighestDataCenter::State() { return *war_highest; }

void WarhighestDataCenter::SetMyRank(int32_t myRank) {
  State().rank = myRank;
  Publish(EmDataType::WarHighestMyRank);
}

void WarhighestDataCenter::SetMyTotalScore(int32_t myScore) {
  State().totalScore = myScore;
  Publish(EmDataType::WarHighestMyScore);
}

// The heroes are built before the event goes out, so that a screen drawing the new levels can
// already get them.
void WarhighestDataCenter::SetCurWeekonlist(Levels warList) {
  State().warhighestList = std::move(warList);
  for (const auto& level : State().warhighestList) SetHerolist(level->levelId, level->heroId);
  Publish(EmDataType::WarHighestLevelDataList);
}

void WarhighestDataCenter::SetWarhighestRankList(std::vector<Shared<WarhighestRankBean>> list) {
  State().warhighestRankList = std::move(list);
  Publish(EmDataType::WarHighestRankInfo);
}

// The lists are shared with the message, not copied. An answer replaces the level's former waves
// and posts as a whole.
void WarhighestDataCenter::UpdateWarhighestWaveList(const Shared<GC_WarHighest_Wave_Msg>& msg) {
  State().warWaveinfoMap[msg->levelId] = msg->warhighestWaveList;
  State().warLevelHeroPostMap[msg->levelId] = msg->heroXYInfoList;
  Publish(EmDataType::WarHighestWaveDataList);
}

// Waves are matched by id through all the levels held. If wave 12 changes, each entry with id 12
// is replaced; a wave that no level holds is not added.
void WarhighestDataCenter::UpdateWarhighestWaveData(const Shared<GC_WarHighest_Wave_Update_Msg>& msg) {
  std::map<int32_t, Shared<WarhighestWaveBean>> changed;
  for (const auto& wave : ItemsOf(msg->warhighestWave)) changed[wave->waveId] = wave;
  for (const auto& [level, waves] : State().warWaveinfoMap) {
    for (auto& wave : *waves) {
      // `wave` must be a reference, or only a local pointer would change. The entry gets a new
      // object, so pointers taken earlier, such as curEnterWaveData, still show the old values.
      if (const auto newer = changed.find(wave->waveId); newer != changed.end()) wave = newer->second;
    }
  }
  Publish(EmDataType::WarHighestWaveDataList);
}

// The message is kept even when the player is no longer in this mode's fight; only the panel
// depends on that.
void WarhighestDataCenter::ReceiveWarEnd(const Shared<GC_War_End_Msg>& msg) {
  State().warEndmsg = msg;
  if (!GameStateManager::Instance().IsIn(GameState::GS_WARHIGHEST_PVE)) return;
  // The result is shown with full stars, whatever the message held. The state keeps the same
  // object, so warEndmsg changes too.
  msg->star = BattleFieldDataCenter::kMaxStars;
  Open(panels::FbJieSuanUIpanel, msg);
}

void WarhighestDataCenter::SetHerolist(int32_t levelID, int32_t heropoolID) {
  // The new list is stored before the pool is looked up. An unknown pool thus leaves the level
  // with an empty list, not with its former heroes.
  const auto heroes = State().levelHeroDict[levelID] = MakeShared<List<Shared<HeroAttributeBean>>>();
  const auto pool = WarhighestHeroIDTemplateVODataCenter::GetTemplateVO(heropoolID, true);
  if (!pool) return;
  for (const int32_t id : pool->heroes()) {
    // A hero that cannot be built is logged and left out; the rest of the pool still follows.
    if (const auto hero = GuideHeroDatas::CreateHeroAttributeBeanFromTemplate(id)) {
      heroes->emplace_back(hero)->key = id;
    } else {
      LogError("hero ", id, " of the war-highest pool ", heropoolID, " cannot be built");
    }
  }
}

Warhighest::Levels WarhighestDataCenter::LevelsToShow() {
  if (!State().warhighestList.empty()) return State().warhighestList;
  // The map has its bosses before the answer comes.
  Levels placeholders;
  for (int32_t index = 0; index < kPlaceholderLevels; ++index) {
    // These are returned without being stored, so the real levels take their place as soon as they
    // come.
    WarhighestBean& level = *placeholders.emplace_back(MakeShared<WarhighestBean>());
    level.bossId = index + 1;
    // Bosses 1 to 7 get 0, 1, 0, 1, 0, 1, 0: the second, fourth and sixth appear open.
    level.isOpen = index % 2;
  }
  return placeholders;
}

Shared<WarhighestBean> WarhighestDataCenter::GetWarhighestLevelDataByIndex(int32_t levelIndex) {
  return EntryAt(State().warhighestList, levelIndex);
}

Shared<WarhighestBean> WarhighestDataCenter::GetWarhighestLevelDataByLevelID(int32_t levelID) {
  return FirstWhere(State().warhighestList, [&](const auto& level) { return level->levelId == levelID; });
}

Shared<List<Shared<WarhighestWaveBean>>> WarhighestDataCenter::GetCurLevelWaveInfo(int32_t levelID) {
  return OfWarLevel(State().warWaveinfoMap, levelID);
}

Shared<List<Shared<HeroXYInfo>>> WarhighestDataCenter::HeroPositions(int32_t levelID) {
  return OfWarLevel(State().warLevelHeroPostMap, levelID);
}

Shared<List<Shared<HeroAttributeBean>>> WarhighestDataCenter::GetHerolist(int32_t levelID) {
  return OfWarLevel(State().levelHeroDict, levelID);
}

// The level is needed besides the key: keys are hero ids, so a hero lent in two levels has the
// same key in both.
Shared<HeroAttributeBean> WarhighestDataCenter::GetHeroBean(int64_t rolekey, int32_t levelID) {
  return LentHeroWithKey(ItemsOf(GetHerolist(levelID)), rolekey);
}

// Reads the level set by EnterLevel, which must therefore be called first; until then the id is 0.
std::vector<LentTowerHero> WarhighestDataCenter::GetCurLevelHeroTowerList() {
  return LentTowerHeroes(ItemsOf(GetHerolist(State().curEnterLevelID)));
}

}  // namespace game
