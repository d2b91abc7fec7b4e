/*
 * Gathers the percentage bonuses that act on a hero's own values, from six sources, into one flat
 * list. Each helper reads its source and appends what it finds, and adds nothing where the source
 * is missing. Gear, artifact, skin and bonds depend on the hero, while companions and the beast
 * give the same shares to whichever hero is asked about. Sources that name plain attack go through
 * General first, so that their share reaches both kinds.
 */
#include "features/heroes/shares.h"

#include "core/numbers.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/bag/refine.h"
#include "data/beasts/god_beast_data_center.h"
#include "data/companions/harem_data_center.h"
#include "data/role/role_data_center.h"
#include "data/talents/equip_gifts_data_center.h"
#include "enums/heroes.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/base.h"
#include "tables/rows/beasts.h"
#include "tables/rows/companions.h"
#include "tables/rows/skins.h"
#include "tables/rules/harem.h"
#include "tables/static_data_center.h"

namespace game::heroes {
namespace {

using Shares = std::vector<Share>;  // what raises a hero's values by a part of them

// Where no kind of attack is named, both are meant.
int32_t General(int32_t attribute) {
  // Attributes other than Attack pass through unchanged.
  return static_cast<int32_t>(EmHeroAttributes{attribute} == EmHeroAttributes::Attack
                                  ? EmHeroAttributes::ATTACKPERCENT
                                  : EmHeroAttributes{attribute});
}

void AddGear(const HeroData& hero, Shares& shares) {
  for (const auto& piece : BagDataCenter::GetEquipsOnHero(hero.Key())) {
    if (!piece) continue;
    const EquipBagInfo& info = *piece->equipBagInfo;
    // The row depends on both the piece and how far it is refined; without one, only the gifts
    // below count.
    if (const auto row =
            StaticDataCenter::GetAdvanceTemplateVO(info.equipId, EquipRefine::GetEquipRefineLev(info.key)))
      shares.push_back({row->succinct, row->value});
    // Takes just the percent part of the gifts. They are looked up by the type of the piece, so a
    // type with nothing worn adds nothing.
    for (const auto& [attribute, bonus] :
         EquipGiftsDataCenter::GetTotalAttributeBonusByGroupType(piece->equipTemplateVO->equipType).percent)
      shares.push_back({attribute, bonus.value});
  }
}

void AddArtifact(const HeroData& hero, Shares& shares) {
  const auto artifact = ArtifactDataCenter::GetArtifactOnHero(hero.Key());
  if (!artifact) return;
  // Generic because the two tables below have different row types.
  const auto add = [&](const auto& row) {
    if (row) shares.push_back({row->pro1, row->value1});
  };
  for (const auto& slot : ItemsOf(artifact->artifactBagInfo->succinctPropList)) {
    // The type decides in which table propKind is looked up, so the same number can mean two
    // different rows.
    if (slot->exclusiveType == StaticDataCenter::GetConstVO()->exclusiveValue) {
      add(ExclusiveTemplateVODataCenter::GetTemplateVO(slot->propKind, false));
    } else {
      add(ArtifactRefineTemplateVODataCenter::GetTemplateVO(slot->propKind, false));
    }
  }
}

void AddSkin(const HeroData& hero, Shares& shares) {
  const auto skin = skinTemplateVODataCenter::GetTemplateVO(hero.heroServerData->skinId, false);
  if (!skin) return;
  for (const int32_t id : skin->values()) {
    const auto row = valueTemplateVODataCenter::GetTemplateVO(id, false);
    // Amounts must stay out, as the list is read in ten-thousandths: an amount of 500 would count
    // as 5 percent.
    const bool is_share = row && row->show == 1;  // others are amounts
    if (is_share) shares.push_back({row->attributeType, row->value});
  }
}

void AddBonds(const HeroData& hero, Shares& shares) {
  // Bonds are kept as a comma-separated text of ids; an id without a row is passed over.
  for (const int32_t id : MUtils::SplitToIntList(hero.heroServerData->finishFateIds, ",")) {
    if (const auto row = StoryTemplateVODataCenter::GetTemplateVO(id, false))
      shares.push_back({General(row->attribute1), row->attributeNum1});
  }
}

void AddCompanions(Shares& shares) {
  constexpr int32_t kPercentages = 100;  // kinds of skills above it
  for (const auto& held : HaremDataCenter::State().HaremListdata) {
    const auto row = HaremTemplateVODataCenter::GetTemplateVO(held->haremId, false);
    if (!row) continue;
    for (const auto& skill : row->skills()) {
      // The attribute is what remains above 100, so a kind of 103 raises attribute 3. HaremBonus
      // still gets the full kind, with the favor of this companion and the player's own level.
      if (skill.skillType > kPercentages)
        shares.push_back({General(skill.skillType - kPercentages),
                          HaremBonus(*row, skill.skillType, held->favor, RoleDataCenter::GetLevel())});
    }
  }
}

void AddBeast(Shares& shares) {
  const auto& beast = GodBeastDataCenter::Beast();
  // Without a beast, or a row for it, the worn souls do not count either.
  const auto row = beast ? SacredTemplateVODataCenter::GetTemplateVO(beast->petid, false) : nullptr;
  if (!row) return;
  shares.push_back({General(row->propertyType1), row->propertyValue1});
  shares.push_back({General(row->propertyType2), row->propertyValue2});
  for (const int32_t id : GodBeastDataCenter::WornSouls()) {
    if (const auto soul = FlagTemplateVODataCenter::GetTemplateVO(id, false))
      shares.push_back({General(soul->effectType), soul->effectValue});
  }
}

}  // namespace

// An attribute may appear several times and is not summed up here. NextLevelGain rounds each share
// by itself, so merging them would change its result: on a value of 101, two shares of 1000 give
// 11 + 11, but one of 2000 gives 21.
std::vector<Share> SharesOf(const HeroData& hero) {
  Shares shares;
  AddGear(hero, shares);
  AddArtifact(hero, shares);
  AddSkin(hero, shares);
  AddBonds(hero, shares);
  AddCompanions(shares);
  AddBeast(shares);
  return shares;
}

}  // namespace game::heroes
