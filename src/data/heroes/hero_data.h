#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "protocol/heronew.h"
#include "tables/rows/heroes.h"

namespace game {

struct skinTemplateVO;

struct BattleProperties {
  int64_t Attack = 0, Defense = 0, Hp = 0, KXAttack = 0;
};

// One hero, owned or only shown. An owned hero stays the same object; answers replace its record.
struct HeroData : Record {
  HeroData() = default;
  // Looks the row up; a missing one is logged and stays null.
  explicit HeroData(Shared<HeroAttributeBean> record);

  int64_t sortValue = 0;
  Ptr<const HeroTemplateVO> heroTmpl;
  Shared<HeroAttributeBean> heroServerData;
  // What another player's hero wears. Null: he is the player's, whose own things tell it.
  Shared<List<Shared<EquipInfoNData>>> shownEquipment;
  Shared<List<Shared<YuhunInfoBean>>> shownSoulGear;

  int64_t Key() const { return heroServerData->key; }
  bool IsTrial() const { return heroServerData->isTrial == 1; }
  BattleProperties GetProperties() const {
    return {.Attack = heroServerData->attack, .Defense = heroServerData->armor, .Hp = heroServerData->hp};
  }
};
using HeroList = std::vector<Shared<HeroData>>;

// One stack of hero fragments.
struct HeroDebrisData : Record {
  int64_t sortValue = 0;
  bool couldCompound = false;
  int32_t fragmentType = 0;
  Shared<HeroFragmentMsgBean> heroDebrisServerData;
  Ptr<const HeroFragmentTemplateVO> heroDebrisTmpl;  // null if the table lacks the id
};
using HeroDebrisList = std::vector<Shared<HeroDebrisData>>;

// How one skill of a hero is shown.
struct HeroSkillInfo : Record {
  int32_t heroId = 0, heroLv = 0, skillId = 0, skillIndex = 0;
  bool isOpen = false;
  int32_t skillLv = 0;
  bool isPVESkill = false;
  int32_t iconID = 0;
  std::string skillName, skillDesc, skillTypeDesc, cooldown, consume, openCondition, skillTrigger,
      skillTriggerTitle;
  bool IsHideSkillLevel = false;
};

// One line of the skin screen.
struct HeroSkinInfo : Record {
  int64_t heroKey = 0;
  Shared<HeroSkin> skinServer;  // null: not owned
  Ptr<const skinTemplateVO> skinTemp;
  int32_t index = 0;
};

// One bond of a hero with other heroes or with equipment.
struct FateItemData : Record {
  int32_t id = 0;
  Ptr<const StoryTemplateVO> fateTmpl;
  bool hasGot = false;
};
using FateList = List<Shared<FateItemData>>;

// The values of a hero id at a level, computed from the tables alone.
struct HeroStaticData : Record {
  int32_t HeroId = 0;
  Ptr<const HeroTemplateVO> HeroTempl;
  int32_t Lv = 0, StepLv = 0;
  int64_t FightPower = 0;
  int32_t hp = 0, kxAttack = 0, attack = 0, attackSpe = 0, armor = 0, magicResistance = 0, hit = 0, dodge = 0,
          crit = 0, critDamage = 0, tenacity = 0, block = 0, rudov = 0, realDamage = 0, realAvoid = 0,
          hoktDamage = 0, holyDefense = 0, angerBack = 0, speed = 0;
};

using RewardDataList = List<Shared<RewardData>>;

constexpr int32_t kLegendaryQuality = 3;          // HeroTemplateVO::heroQuality
constexpr int32_t kLabyrinthHeroSource = 999999;  // sourceId of the heroes of the labyrinth

}  // namespace game
