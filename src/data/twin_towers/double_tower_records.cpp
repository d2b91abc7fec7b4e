/*
 * Joins rows of the double tower's tables with the progress kept by DoubleClimbTowerDataCenter
 * into objects that screens can draw. A record points to its table row and reads most values
 * through it at each call, while buffs, idle rewards and chapter lists are built once, in the
 * constructors. A chapter is completed in steps: after construction, SetLevelListData and
 * SetChapterAwardData fetch its levels and reward state, so the store must hold those first.
 */
#include "data/twin_towers/double_tower_records.h"

#include "data/items/rewards.h"
#include "data/pvp/robot_heroes.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/rows/twin_towers.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using DoubleTower = DoubleClimbTowerDataCenter;
using TowerDifficulty = DoubleTowerDifficuTemplateVO;

constexpr int32_t kHeroTeam = 1, kBossTeam = 2;

// Taking the column as a pointer to member lets the three getters that use it share one null
// check.
int32_t ColumnOf(Ptr<const TowerDifficulty> row, int32_t TowerDifficulty::*column) {
  return row ? (*row).*column : 0;
}

// Builds one enemy team's card. The team's id serves both as the card's roleId and as the key of
// its row in the robot table.
Shared<MineralMaster> EnemyCard(int32_t level, std::string_view name_key, int32_t type, int32_t team) {
  auto card = MakeShared<MineralMaster>();
  card->roleId = team;
  card->roleName = TextOf(name_key, DoubleTower::GetChapterLevelName(level));
  // A type that is neither of the two still gives a card with id and name, so the caller has
  // something to draw.
  if (type != kHeroTeam && type != kBossTeam) return card;
  const auto robots = DoubleTower::GetDoubleTowerRobotTemplate(team);
  if (!robots) return card;
  if (type == kHeroTeam) {
    for (const int32_t hero : robots->heroes()) card->heroBeanList->push_back(RobotHeroBean(hero));
  }
  // Both types take their picture from the first robot. hero1 holds a robot's id, so HeroOfRobot
  // must turn it into a hero's id before the hero table is asked; below 1 the slot is empty and
  // the image keeps its default.
  if (robots->hero1 >= 1) {
    if (const auto first = StaticDataCenter::GetHeroTemplate(HeroOfRobot(robots->hero1)))
      card->image = first->piture;
  }
  return card;
}

}  // namespace

// The flag decides which table is searched, so at most one of the two pointers is set. The getters
// test the pointers, not the flag, and thus cope with a missing row.
DoubleTowerBuffData::DoubleTowerBuffData(int32_t skillOrBuffId, bool isSkillOrBuff, bool isPlayer)
    : skillOrBuffID(skillOrBuffId), isSkill(isSkillOrBuff), isBelongPlayer(isPlayer) {
  if (isSkill) {
    skillTemplate = SkillTemplateVODataCenter::GetTemplateVO(skillOrBuffID, true);
  } else {
    buffTemplate = DoubleTower::GetBuffTemplate(skillOrBuffID);
  }
}

int32_t DoubleTowerBuffData::GetIconID() const {
  return skillTemplate ? skillTemplate->iconId : buffTemplate ? buffTemplate->icon : 0;
}

std::string DoubleTowerBuffData::GetName() const {
  return skillTemplate ? TextOf(skillTemplate->nameId) : buffTemplate ? TextOf(buffTemplate->key1) : "";
}

std::string DoubleTowerBuffData::GetDesc() const {
  return skillTemplate ? TextOf(skillTemplate->descId) : buffTemplate ? TextOf(buffTemplate->key2) : "";
}

// The chapter's difficultyLv is the ID of its difficulty's row. Without that row the chapter still
// exists, but with no buffs.
DoubleTowerChapterData::DoubleTowerChapterData(const DoubleTowerChapteTemplateVO& row)
    : chapterTemplate(&row), difficultTemplate(DoubleTower::GetDifficultTemplate(row.difficultyLv)) {
  if (!difficultTemplate) {
    LogError("DoubleTowerChapterData DoubleTowerChapterData() difficultTemplate is null");
    return;
  }
  // The order of the calls is the order of the list: the player's skills and effects, then the
  // enemy's. With playerLimit {11, 12} and robotLimit {30} alone, it holds 11 and 12 for the
  // player, then 30 for the enemy.
  const auto add = [this](const auto& ids, bool is_skill, bool is_player) {
    for (const int32_t id : ids) buffList.push_back(MakeShared<DoubleTowerBuffData>(id, is_skill, is_player));
  };
  add(difficultTemplate->playerLimit, true, true);
  add(difficultTemplate->playerLimitSpecially, false, true);
  add(difficultTemplate->robotLimit, true, false);
  add(difficultTemplate->robotLimitSpecially, false, false);
}

void DoubleTowerChapterData::SetLevelListData() {
  levelListData = DoubleTower::GetLevelDataList(GetChapterID());
}

// The pointer is kept, not looked up at each read, so this must run again once the store has taken
// new reward states.
void DoubleTowerChapterData::SetChapterAwardData() {
  chapterAwardData = DoubleTower::GetChapterAwardData(GetChapterID());
}

int32_t DoubleTowerChapterData::GetChapterID() const { return chapterTemplate->ID; }
int32_t DoubleTowerChapterData::GetCurrentDifficultLevel() const { return chapterTemplate->difficultyLv; }
int32_t DoubleTowerChapterData::GetBoxIcon() const {
  return ColumnOf(difficultTemplate, &TowerDifficulty::icon);
}

int32_t DoubleTowerChapterData::GetFirstTeamLimitNum() const {
  return ColumnOf(difficultTemplate, &TowerDifficulty::teamNum1);
}

int32_t DoubleTowerChapterData::GetSecondTeamLimitNum() const {
  return ColumnOf(difficultTemplate, &TowerDifficulty::teamNum2);
}

// Takes the last element, not the highest number, and so relies on the order of the list.
int32_t DoubleTowerChapterData::GetLastLevelID() const {
  return levelListData.empty() ? 0 : levelListData.back()->GetLevelShowID();
}

Shared<List<Shared<RewardData>>> DoubleTowerChapterData::GetChapterReward() const {
  return Rewards(chapterTemplate->rewards()).ToRewardData();
}

int32_t DoubleTowerLevelData::GetLevelID() const { return towerTemplate->ID; }
int32_t DoubleTowerLevelData::GetChapterID() const { return towerTemplate->chapter; }
int32_t DoubleTowerLevelData::GetLevelShowID() const { return towerTemplate->checkpoint; }
int32_t DoubleTowerLevelData::GetCurrentIconID() const { return towerTemplate->CheckpointTex; }
int32_t DoubleTowerLevelData::GetIconBgID() const { return towerTemplate->CheckpointTex1; }
int32_t DoubleTowerLevelData::GetTasIconID() const { return towerTemplate->CheckpointTex2; }
bool DoubleTowerLevelData::IsCurrentLevel() const { return GetLevelID() == DoubleTower::GetCurrentLevelID(); }
Shared<OtherHeroBean> DoubleTowerLevelData::GetHeroBean(int32_t heroId) { return RobotHeroBean(heroId); }

int32_t DoubleTowerLevelData::GetCurrentDifficultLevel() const {
  const auto chapter = GetChapterData();
  return chapter ? chapter->GetCurrentDifficultLevel() : 0;
}

// Looks the chapter up at each call and may return null after logging, so callers must check, as
// GetCurrentDifficultLevel does.
Shared<DoubleTowerChapterData> DoubleTowerLevelData::GetChapterData() const {
  auto chapter = DoubleTower::GetChapterData(GetChapterID());
  if (!chapter)
    LogError("DoubleTowerLevelData GetChapterData() chapterData is null  leveld = ", GetLevelID());
  return chapter;
}

// The constants name the last level, not the end of the level table. Without them no level counts
// as last.
bool DoubleTowerLevelData::IsLastLevel() const {
  const auto constants = DoubleTower::GetConstantTemplate();
  return constants && GetLevelID() == constants->maxImum;
}

// With level 25 current, 24 is passed and 25 is not. The last level has no successor that could
// become current, so the comparison could not show it as passed; the flag in the status decides
// instead.
bool DoubleTowerLevelData::IsPassed() const {
  return IsLastLevel() ? DoubleTower::IsCurrentLevelPassed()
                       : GetLevelID() < DoubleTower::GetCurrentLevelID();
}

Shared<List<Shared<RewardData>>> DoubleTowerLevelData::GetLevelReward() const {
  return Rewards(towerTemplate->rewards()).ToRewardData();
}

// Later calls return the same card, so a change made to it by one caller is seen by the others.
Shared<MineralMaster> DoubleTowerLevelData::GetFirstTeamMonster() {
  if (!firstTeamMonster_)
    firstTeamMonster_ =
        EnemyCard(GetLevelID(), "doubleTower45", towerTemplate->teamType1, towerTemplate->teamId1);
  return firstTeamMonster_;
}

Shared<MineralMaster> DoubleTowerLevelData::GetSecondMonster() {
  if (!secondTeamMonster_)
    secondTeamMonster_ =
        EnemyCard(GetLevelID(), "doubleTower46", towerTemplate->teamType2, towerTemplate->teamId2);
  return secondTeamMonster_;
}

// A missing box is logged and leaves a list without rewards.
DoubleTowerDifficultData::DoubleTowerDifficultData(const DoubleTowerDifficuTemplateVO& row)
    : difficultTemplate(&row) {
  const auto box = DoubleTower::GetDifficultRewardTemplate(row.hangReward);
  if (!box)
    LogError("DoubleClimbTowerDataCenter SetRewardList() reawrdTemplate is null  boxId = ", row.hangReward);
  rewardList = (box ? Rewards(box->rewards()) : Rewards()).ToRewardData();
}

int32_t DoubleTowerDifficultData::GetIcon() const { return difficultTemplate->difficultyIcon; }
int32_t DoubleTowerDifficultData::GetDifficultLevel() const { return difficultTemplate->ID; }

// The chapters are fetched here once, so the store's chapters must have been built before.
DoubleTowerDifficultShowData::DoubleTowerDifficultShowData(const DoubleTowerDifficuTemplateVO& row)
    : difficultTemplate(&row), chapterList(DoubleTower::GetChapterDataList(row.ID)) {}

}  // namespace game
