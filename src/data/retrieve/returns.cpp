/*
 * Works out the list of things a hero gives back, for a reset and for a rebirth. Both start from
 * the hero's key and share BelongingsOf, which gathers gear, artifact, skin and level costs. The
 * reset puts the hero in front of that list, while the rebirth merges it into the materials of its
 * own table row.
 */
#include "data/retrieve/returns.h"

#include "data/artifacts/artifact_data_center.h"
#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_rebirth.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/resonance/resonance_crystal.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "enums/items.h"
#include "tables/rows/retrieve.h"
#include "tables/rules/heroes.h"

namespace game {
namespace {

RewardDataList BelongingsOf(const HeroData& hero) {
  const HeroAttributeBean& record = *hero.heroServerData;
  RewardDataList things;
  const auto add = [&](EItemType kind, int32_t id, int32_t count) {
    things.push_back(MakeRewardData({kind, id, count}));
  };
  for (const auto& piece : BagDataCenter::GetEquipsOnHero(hero.Key())) {
    if (piece) add(EItemType::EquipmentAndDebris, piece->equipTemplateVO->equipID, 1);
  }
  if (const auto artifact = ArtifactDataCenter::GetArtifactOnHero(hero.Key())) {
    // The artifact goes in with count 0, unlike the other belongings, and is the one entry that
    // also carries a quality.
    add(EItemType::Artifact, artifact->artifactBagInfo->artifactId, 0);
    things.back()->quality = artifact->artifactBagInfo->artifactGrade;
  }
  for (const auto& gear : YuHunDataCenter::GetHeroYuHun(hero.Key()))
    add(EItemType::Yuhun, gear->serverData->yuhunCode, 1);
  if (record.skinId > 0) add(EItemType::Skin, record.skinId, 1);
  // The levels that a crystal lends were never paid for.
  const bool lent = ResonanceCrystalDataCenter::JudgeHeroInTheSlot(hero.Key());
  // A hero raised from level 40 to 100 by a slot gives back the costs of level 40, taken from
  // originalLv.
  for (const Reward& cost : LevelCosts(lent ? record.originalLv : record.lv))
    things.push_back(MakeRewardData(cost));
  return things;
}

}  // namespace

Shared<RewardDataList> ReturnsOfReset(int64_t heroKey) {
  const auto hero = HeroQueries::GetHeroDataByHeroKey(heroKey);
  if (!hero) return nullptr;
  auto returns = MakeShared<RewardDataList>(BelongingsOf(*hero));
  returns->insert(returns->begin(), MakeRewardData({EItemType::Hero, hero->heroTmpl->heroID, 1}));
  return returns;
}

Shared<RewardDataList> ReturnsOfRebirth(int64_t heroKey) {
  auto returns = MakeShared<RewardDataList>();
  const auto hero = HeroQueries::GetHeroDataByHeroKey(heroKey);
  const auto row = HeroRebirthControl::GetTemplate(hero);
  // Without a rebirth row the result is an empty list, not null as in ReturnsOfReset. This test
  // also comes before the hero is dereferenced.
  if (!row) return returns;
  for (const Reward& reward : RebirthReturns(*hero->heroTmpl, *row))
    returns->push_back(MakeRewardData(reward));
  for (const auto& thing : BelongingsOf(*hero)) {
    // Entries of the same kind and id become one: two equal pieces of gear, each with count 1,
    // show as one entry with count 2. A reset lists them separately.
    const auto same = FirstWhere(*returns, [&](const auto& each) {
      return each->rewardKind == thing->rewardKind && each->rewardId == thing->rewardId;
    });
    same ? void(same->rewardCount += thing->rewardCount) : returns->push_back(thing);
  }
  return returns;
}

}  // namespace game
