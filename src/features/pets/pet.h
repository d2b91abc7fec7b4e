#pragma once

#include "data/items/cost.h"
#include "data/pets/pet_data_center.h"
#include "engine/scene/node.h"
#include "enums/items.h"
#include "features/pets/public/wishes.h"
#include "tables/rows/pets.h"

// What the pet's screens share. The player feeds his only pet; each meal fills its "wishes" further, and full
// ones bring it a star or a new form. A skin changes its look alone.
namespace game::pets {

enum class PetUpSuccessType { PetStarUp = 1, PetAdvance };
constexpr int32_t kSold = 1;  // how a skin is unlocked; others come with a rank of the pet
enum UpgradeType { kFullyGrown, kStarUp, kAdvance };  // of a row: what full wishes bring the pet

Ptr<const PetTemplateVO> CurrentPet();  // null without a pet
std::vector<Ptr<const PetTemplateVO>> Skins();
inline Cost PriceOf(const PetTemplateVO& skin) {
  return {EItemType::NormalItem, skin.parameter1, skin.parameter2};
}
bool CanUnlock(const PetTemplateVO& skin);      // with what the player has
int32_t StarsOfRank(const PetTemplateVO& pet);  // how many this rank can earn

// Shows the attributes of a row on the attribute lines below a node; with a next row, what it adds, of which
// `part` has been counted.
void ShowAttributes(const Node& lines, const PetTemplateVO& pet, Ptr<const PetTemplateVO> next = nullptr,
                    float part = 1);
int64_t CountedTo(float part, int64_t from, int64_t to);  // a difference shows from the first moment on

}  // namespace game::pets
