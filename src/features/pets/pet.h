#pragma once

#include "data/pets/pet_data_center.h"
#include "engine/scene/node.h"
#include "features/pets/public/wishes.h"
#include "tables/rows/pets.h"

// What the pet's screens share.
namespace game::pets {

enum class PetUpSuccessType { PetStarUp = 1, PetAdvance };

Ptr<const PetTemplateVO> CurrentPet();  // null without a pet
std::vector<Ptr<const PetTemplateVO>> Skins();
int32_t StarsOfRank(const PetTemplateVO& pet);  // how many this rank can earn

// Shows the attributes of a row on the attribute lines below a node; with a next row, what it adds.
void ShowAttributes(const Node& lines, const PetTemplateVO& pet, Ptr<const PetTemplateVO> next = nullptr);

}  // namespace game::pets
