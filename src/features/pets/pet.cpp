/*
 * Answers what the pet's screens ask about the current pet, its wishes, its skins and its
 * attributes. The functions combine the pet's state in `PetDataCenter` with the rows of the pet
 * table and change neither. `ShowAttributes` is the one that draws: it walks a fixed list of
 * attributes and lets `CountedTo` work out how far each has been counted.
 */
#include "features/pets/pet.h"

#include <algorithm>
#include <cmath>

#include "data/lists.h"
#include "enums/heroes.h"
#include "widgets/texts/attribute_line.h"

// What the screens of the player's pet share.
namespace game::pets {
namespace {

// The order in which the screens list them.
constexpr std::pair<EmHeroAttributes, int32_t PetTemplateVO::*> kAttributes[] = {
    {EmHeroAttributes::HP, &PetTemplateVO::hp},
    {EmHeroAttributes::Attack, &PetTemplateVO::attack},
    {EmHeroAttributes::PhyDefense, &PetTemplateVO::armor},
    {EmHeroAttributes::MagDefense, &PetTemplateVO::magicResistance},
    {EmHeroAttributes::Dodge, &PetTemplateVO::dodge},
    {EmHeroAttributes::HitRate, &PetTemplateVO::hit},
    {EmHeroAttributes::Critical, &PetTemplateVO::crit},
    {EmHeroAttributes::FinalAttack, &PetTemplateVO::critDamage},
    {EmHeroAttributes::Tenacity, &PetTemplateVO::tenacity},
    {EmHeroAttributes::Parry, &PetTemplateVO::block},
    {EmHeroAttributes::FinalDefense, &PetTemplateVO::blockValue},
    {EmHeroAttributes::Rudov, &PetTemplateVO::rudov}};

}  // namespace

Ptr<const PetTemplateVO> CurrentPet() {
  // An id of 0 means that the player has no pet.
  const int32_t id = PetDataCenter::State().curPetID;
  return id == 0 ? nullptr : PetTemplateVODataCenter::GetTemplateVO(id, true);
}

// A worn skin has a time of its own.
std::optional<Deadline> WishEnd() {
  const auto& pet = PetDataCenter::State();
  const auto row = pet.curPetID == 0 ? nullptr : PetDataCenter::GetPetTempVO(pet.curPetID, pet.curUnrealID);
  // No end without a pet, for a fully grown one, or with no wishes that could be lost.
  if (!row || row->upgradeType == kFullyGrown || pet.openWishValue < 1) return std::nullopt;
  // Counted from `lastTime`: with 1000 there and a cleaning time of 600, the wishes end at 1600.
  // An end that has passed is reported as none.
  const Deadline end = Deadline::At(pet.lastTime + row->cleaningTime);
  return end.Passed() ? std::nullopt : std::optional(end);
}

std::vector<Ptr<const PetTemplateVO>> Skins() {
  constexpr int32_t kPetItself = 1;
  std::vector<Ptr<const PetTemplateVO>> skins;
  for (const PetTemplateVO& row : PetTemplateVODataCenter::All()) {
    if (row.sacredType != kPetItself) skins.emplace_back(&row);
  }
  return skins;
}

bool CanUnlock(const PetTemplateVO& skin) {
  // The price is tested last, for a skin that is sold and not yet owned.
  return skin.unlock == kSold && !Contains(PetDataCenter::State().ownPetUnrealList, skin.ID) &&
         PriceOf(skin).Enough();
}

int32_t StarsOfRank(const PetTemplateVO& pet) {
  for (const PetTemplateVO& row : PetTemplateVODataCenter::All()) {
    // The row that ends a rank is the first of that rank that isn't a star-up. Its `sacredStar` is
    // one above the stars earned, so 6 there means 5 stars.
    if (row.sacredLv == pet.sacredLv && row.upgradeType != kStarUp) return row.sacredStar - 1;
  }
  return 0;
}

int64_t CountedTo(float part, int64_t from, int64_t to) {
  constexpr float kFirst = 1e-6f;
  const double way = static_cast<double>(to - from) * std::max(part, kFirst);
  // Rounds away from `from`, so a change is seen at once: from 100 to 110, part 0 already gives
  // 101, a quarter gives 103 and 1 gives 110. Downwards, 110 to 100 starts with 109. Equal values
  // stay as they are.
  return from + static_cast<int64_t>(way < 0 ? std::floor(way) : std::ceil(way));
}

void ShowAttributes(const Node& lines, const PetTemplateVO& pet, Ptr<const PetTemplateVO> next, float part) {
  size_t i = 0;
  for (AttributeLine* line : lines.GetComponentsInChildren<AttributeLine>(Inactive::Include)) {
    // Lines beyond the list are left as they were; with fewer lines, the last attributes go
    // unshown.
    if (i == std::size(kAttributes)) break;
    const auto& [attribute, column] = kAttributes[i++];
    const int32_t now = pet.*column;
    line->Show(attribute, now, next ? std::optional(CountedTo(part, now, (*next).*column)) : std::nullopt);
  }
}

}  // namespace game::pets
