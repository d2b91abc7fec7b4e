/*
 * Sets a hero up on his post and answers the player's orders to him. Init ties him to an entry of
 * the setup and to a tower, Build fills in his attributes, looks, buffs and skills, and StartBorn
 * sends him to his guard position. Build and StartBorn run again at each rebirth, while what Init
 * has set stays. The Check methods return the reason for a refusal without changing anything, and
 * SetAssemblePos builds on one of them before it moves him.
 */
#include "battle/sim/actors/hero.h"

#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/geometry.h"
#include "battle/sim/paths/pathfinding_center.h"
#include "battle/sim/posts.h"
#include "battle/sim/report.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/modifiers.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/world.h"
#include "enums/battle.h"
#include "protocol/shown_skin.h"
#include "protocol/war.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/rows/skins.h"
#include "tables/rows/waves.h"
#include "tables/rules/shares.h"
#include "tables/rules/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {

HeroAI::HeroAI(BattleWorld& owner) : ActorAIBase(owner, kKind) {
  skillAI = std::make_unique<SkillAIHero>(*this);
  way_points_.reserve(16);
  dataList.dataList.reserve(16);
}

const HeroAttributeBean& HeroAI::GetHeroAttributeBean() const { return *world.setup.heroes[entry].heroBean; }

void HeroAI::Init(int32_t heroEntry, const TowerCtrl& post) {
  entry = heroEntry;
  const HeroAttributeBean& bean = GetHeroAttributeBean();
  playerKey = world.setup.heroes[entry].roleKey;
  heroKey = bean.key;
  heroLevel = bean.lv;
  heroTemp = StaticDataCenter::GetHeroTemplate(bean.heroId);
  heroSkillTemp = HeroSkillTemplateVODataCenter::GetTemplateVO(bean.heroId, true);
  level_up_cost_ = FirstId(heroTemp->lvupRes);

  towerID = post.towerID;
  position = towerPos = post.position;
  // Needs heroTemp and towerPos, which are set above.
  guardPosition = ClampToMoveRange(post.guardPos);
  forward = guard_direction_ = {0, 0, -1};
  if (guardPosition.x != towerPos.x && guardPosition.z != towerPos.z)
    guard_direction_ = Flat(guardPosition - towerPos).Unit();
  Build();
  ChangeState(ActorStatus::Born);
  StartBorn();
}

// Starts a life from the setup data, so a level-up bought in an earlier life is gone, along with
// the sum paid for it that would count when he is sold.
void HeroAI::Build() {
  InitData();
  isLevelUp = false;
  paidForLevelUp = 0;
  const Shared<WarReportHero> record = world.record->GetHero(playerKey, heroTemp->heroID, heroKey);
  record->towerIndex = Saturate<int16_t>(towerID);
  report = record->reportActor;
  BuildActorInfo();
  ReadLooks();
  // This copy is taken before the modifiers and buffs below get to work. LevelUp scales from it
  // and not from the current values.
  actorInfoBackUp = actorInfo;
  world.modifiers->ProcessPveEffect(*this);
  buffManager.InitBuffMgr(*this);
  skillAI->InitSkillData();
  InitAtt();
  // Comes last, because it scales the copy made above and sets up passive skills on skillAI.
  if (playerKey == 0) LevelUp();  // a hero of the guide, or an assistant
}

void HeroAI::BuildActorInfo() {
  const HeroTemplateVO& row = *heroTemp;
  const HeroAttributeBean& bean = GetHeroAttributeBean();
  const bool daily_boss =
      static_cast<EBattleGameMode>(world.waveData.gameMode) == EBattleGameMode::DAILY_BOSS;
  ActorInfo& info = actorInfo;
  info.name = row.nameType;
  info.myId = row.heroID;
  info.myKey = heroKey;
  info.camp = CampType::Hero;
  info.moveSpeed = static_cast<float>(row.moveSpeed);
  info.warning = row.warning;
  info.range = row.range;
  info.mobile = row.mobile;
  info.rebornTime = row.resurrection;
  info.taunt = row.taunt;
  info.tauntPriority = row.tauntPriority;
  info.blockValue = row.blockValue;
  // At least 1, so that he starts alive and the health shares have a maximum to divide by.
  info.curHp = info.maxHp = std::max(bean.hp, 1);
  // The daily boss mode takes the attack of the bean itself, the other modes the one stored beside
  // it in the setup.
  info.attack = daily_boss ? bean.attack : world.setup.heroes[entry].attack;
  info.attackCd = StaticDataCenter::GetTime(bean.attackSpeed);
  info.armor = bean.armor;
  info.magicResistance = bean.magicResistance;
  info.hit = bean.hit;
  info.dodge = bean.dodge;
  info.crit = bean.crit;
  info.critDamage = bean.critDamage;
  info.tenacity = bean.tenacity;
  info.block = bean.block;
  info.rudov = bean.rudov;
  info.realDamage = bean.realDamage;
  info.realAvoid = bean.realAvoid;
  SetType(row.heroType, TargetBoth);
  for (size_t i = 0; i < keyTimes.size(); ++i) {
    keyTimes[i] = StaticDataCenter::GetFrameTime(heroSkillTemp->keyFrames()[i]);
    attackEffectIds[i] = heroSkillTemp->attackEffects()[i];
  }
  soundAttack = heroSkillTemp->gongji;
}

// The looks come from the row of the skin if he shows one and it is found, otherwise from the
// hero's own row. It must follow BuildActorInfo, which fills attackEffectIds; the skin then
// replaces the first of them.
void HeroAI::ReadLooks() {
  // Generic, because the hero and skin rows are different types that share these field names.
  const auto read = [&](const auto& row) {
    model = row.model;
    // A scale of 0 means unscaled, and kWholeShare stands for 1, so half of it gives 0.5.
    modelScale = row.scale != 0 ? static_cast<float>(row.scale) / kWholeShare : 1;
    actorHeight = modelScale * static_cast<float>(row.high);
    actorInfo.colliderRadius = row.colliderRadius;
    actorSize = static_cast<float>(row.colliderRadius);
  };
  const int32_t skin = ShownSkin(GetHeroAttributeBean());
  skinTemp = skin != 0 ? skinTemplateVODataCenter::GetTemplateVO(skin, false) : nullptr;
  if (!skinTemp) return read(*heroTemp);
  read(*skinTemp);
  if (skinTemp->attackEffects1 > 0) attackEffectIds[0] = skinTemp->attackEffects1;
}

void HeroAI::StartBorn() {
  // A ranged hero guards the post itself. A melee one is forced towards his guard position, which
  // skips the checks, so only a missing path can fail here and is merely logged.
  if (!isMelee) {
    guardPosition = towerPos;
  } else if (SetAssemblePos(guardPosition, true) != Refusal::None) {
    LogInfo("Wave:", world.waveData.waveID, " Tower:", towerID, " guardPosition is illegal: (",
            guardPosition.x, ", ", guardPosition.y, ", ", guardPosition.z, ")");
  }
  // One who is placed or reborn in the middle of a fight joins it at once.
  if (world.IsFighting()) StartBattle();
}

void HeroAI::StartBattle() {
  // Only a ranged hero is turned and set to Idle; a melee one may still be walking to his guard
  // position.
  if (!isMelee) {
    forward = guard_direction_;
    ChangeState(ActorStatus::Idle);
  }
  Offer(SkillTriggerConditions::Always);
}

void HeroAI::LevelUp() {
  // A second call does nothing, so the factors apply once in a life.
  if (std::exchange(isLevelUp, true)) return;
  const constantTemplateVO& constants = world.constants;
  // What buffs have added to the base value stays.
  const auto raise = [&](int32_t ActorInfo::*attribute, int64_t factor) {
    // With `chance` at 10000 and a factor of 12000, a base of 200 becomes 240, and a current value
    // of 250 rises by the same 40 to 290. The factor is 64 bits wide, so the product can't
    // overflow before it is divided.
    const int32_t base = actorInfoBackUp.*attribute;
    const auto raised = Saturate<int32_t>(constants.chance != 0 ? base * factor / constants.chance : 0);
    actorInfoBackUp.*attribute = raised;
    CountUp(actorInfo.*attribute, int64_t{raised} - base);
  };
  // These two constants hold the factors, whatever their names say.
  raise(&ActorInfo::attack, constants.artifactenhanceitemid);
  raise(&ActorInfo::range, constants.standbyApplication01);
  raise(&ActorInfo::warning, constants.standbyApplication01);
  skillAI->InitPassiveSkillData();
  if (world.IsFighting()) Offer(SkillTriggerConditions::Always);
  ++world.record->upLvNum;
}

int32_t HeroAI::GetLevelUpRes() const {
  return world.modifiers->GetModifyValue(level_up_cost_, PVEEffectType::PVEET_LevelUpCost);
}

// Before the fight he sells for the full price, during it for battleSellPercent. The two costs are
// cut to whole numbers separately: at one half, 75 and 45 give 37 + 22 = 59 and not 60.
int32_t HeroAI::GetHeroSellGold() const {
  const float share =
      world.IsFighting() ? static_cast<float>(world.constants.battleSellPercent) / kWholeShare : 1;
  const auto refund = [&](int32_t cost) { return TruncTo<int32_t>(share * static_cast<float>(cost)); };
  return refund(world.posts->DeployCost(entry)) + refund(paidForLevelUp);
}

// A point too far out is pulled straight towards the post: with `mobile` 300, one 500 away ends up
// 300 away. Unit never gets a zero vector here, as the distance is then greater than the reach.
Vec3 HeroAI::ClampToMoveRange(Vec3 pos) const {
  const auto reach = static_cast<float>(heroTemp->mobile);
  return SquaredGroundDistance(pos, towerPos) <= reach * reach ? pos
                                                               : towerPos + (pos - towerPos).Unit() * reach;
}

Refusal HeroAI::CheckAssemblePos(Vec3 newGuardPos) const {
  if (!isMelee) return Refusal::NotMelee;
  if (!IsAlive()) return Refusal::HeroDead;
  // The tolerance forgives an order slightly outside the circle, which SetAssemblePos then pulls
  // in: with `mobile` 300, a point 350 away is accepted and becomes 300, while one 401 away is
  // refused.
  const auto reach = static_cast<float>(heroTemp->mobile + MOVE_RANGE_TOLERANCE);
  return SquaredGroundDistance(newGuardPos, towerPos) > reach * reach ? Refusal::OutOfReach : Refusal::None;
}

Refusal HeroAI::SetAssemblePos(Vec3 newGuardPos, bool force) {
  if (const Refusal refusal = CheckAssemblePos(newGuardPos); !force && refusal != Refusal::None)
    return refusal;
  const Vec3 spot = ClampToMoveRange(Flat(newGuardPos));
  // The guard position changes only once a path is found, so a failed order leaves him guarding
  // the old place.
  if (world.paths->CalculatePath(Flat(position), spot, way_points_) != EmPathfindingError::success)
    return Refusal::NoPath;
  guardPosition = spot;
  if (!force) world.PlaySound(heroSkillTemp->yidong);
  // If he can't walk right now, the order still counts: the new guard position is where
  // AssaultBack takes him later.
  if (IsAvailable() && !in_screen_effect_ && !CannotMove()) ChangeState(ActorStatus::Move);
  return Refusal::None;
}

// He may use a skill he owns or one that his skill row grants. The owned list and its entries may
// be null, and id 0 is never usable.
bool HeroAI::CanUseSkill(int32_t skillId) const {
  if (skillId == 0) return false;
  if (const auto& skills = GetHeroAttributeBean().heroSkillList) {
    for (const Shared<HeroSkill>& skill : *skills) {
      if (skill && skill->skillId == skillId) return true;
    }
  }
  const auto& granted = heroSkillTemp->verificationSkill;
  return std::find(granted.begin(), granted.end(), skillId) != granted.end();
}

// The first obstacle in this order is the one reported, so a dead hero whose skill is cooling down
// gets HeroDead. The last test asks the world and not the hero: the screen effect of one hero
// holds back the active skills of the others.
Refusal HeroAI::CheckActiveSkill() const {
  const Shared<SkillManager>& skill = skillAI->skill1;
  if (!skill) return Refusal::NoSkill;
  if (!world.IsFighting()) return world.IsEnd() ? Refusal::Over : Refusal::NotBegun;
  if (!IsAlive()) return Refusal::HeroDead;
  if (skill->CDTime > 0) return Refusal::SkillCoolingDown;
  if (world.CurrentMana() < skill->consumeMana()) return Refusal::NotEnoughMana;
  if (CannotCastSkill()) return Refusal::CannotCast;
  return world.inCastSkillScreenEffect ? Refusal::ScreenEffect : Refusal::None;
}

}  // namespace game::battle
