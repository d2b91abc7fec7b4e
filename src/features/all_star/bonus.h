#pragma once

#include <string>

#include "data/items/rewards.h"

// What is special about an edition of the World Championship.
namespace game::all_star {

// The rows of what the crowd's three favourites gain, the most popular one first.
constexpr int32_t kFavouriteBlessings[] = {301, 401, 501};

// What cheering or a reward brings while the edition's bonus is on it.
enum EditionBonus : int32_t { kMoreForCheering = 1, kMoreForBets, kMoreForPlaces };
int64_t WithBonus(int64_t count, EditionBonus bonus);
Rewards WithBonus(Rewards rewards, EditionBonus bonus);
std::string BonusText(int32_t bonus);  // with what the three favourites of the crowd gain

}  // namespace game::all_star
